#pragma once
#include "net/UserInfo.h"
#include <cstdint>
#include <string>
#include <vector>

// What the server says about clubs, rankings and the club treasure. None of it is saved.

namespace pb
{
class Club;
class Player;
class Rank;
class Season;
class Treasure;
}

struct MemberInfo
{
    std::int64_t PlayerId = 0;
    std::string Name;
    std::int64_t ClubId = 0; // in a treasure: the club that the member's points count for
    bool IsLeader = false;
    int HelpCount = 0; // lives given
    int Level = 0;     // in a treasure: the member's points

    static MemberInfo GetMemberInfo(const pb::Player &player);
};

struct TeamInfo
{
    static constexpr int badges = 50;

    std::int64_t TeamId = 0; // 0: no club
    std::string Name;
    int BadgeId = 0; // from 0 to badges - 1
    std::string Description;
    int LevelLimit = 0; // needed to join
    int MembersNumber = 0;
    int Score = 0;
    int HelpCount = 0; // lives given this week
    std::vector<MemberInfo> MembersData;

    static TeamInfo GetTeamInfo(const pb::Club &club);
};

// A row of a ranking. In the club ranking, Id and PlayerName are those of the club.
struct RankInfo
{
    std::int64_t Id = 0;
    std::string PlayerName, TeamName;
    int BadgeId = 0;
    std::int64_t Score = 0;
};

struct TotalRankInfo
{
    std::int64_t PlayerRank = 0; // the player's own row, from 1; 0: not listed
    std::vector<RankInfo> RankInfoList;

    static TotalRankInfo GetRankInfo(const pb::Rank &rank, std::int64_t playerId);
};

struct SeasonInfo
{
    std::int64_t SeasonID = 0;               // 0: no season
    std::int64_t startTime = 0, endTime = 0; // Unix seconds
    std::int64_t reaminingSeconds = 0;
    std::int64_t SeasonLevel = 0;      // levels that the player won in it
    std::int64_t PlayerSeasonRank = 0; // from 1; 0: not listed
    std::vector<RankInfo> SeasonRankInfoList;

    static SeasonInfo GetSeasonInfo(const pb::Season &season, std::int64_t playerId);
};

// A season's ranking within one country. The server offers none yet.
struct LocalRankInfo
{
    std::int64_t SeasonLevel = 0, PlayerSeasonRank = 0;
    std::vector<RankInfo> SeasonRankInfoList;
};

// A whole account, under the names that it has on the wire.
struct PlayerInfo
{
    std::string token;
    std::int64_t ts = 0, id = 0;
    std::string name;
    int photo = 0;
    std::string device_id;
    int level = 0, help_count = 0;
    std::string data;
    std::int64_t create_time = 0, club_id = 0;
    bool club_leader = false;
    std::int64_t last_ask_time = 0;
    std::vector<LifeInfo> bank;
    std::string chat_addr;
    int season_level = 0, photo_frame = 0;
    std::string country;
};

enum class RewardStatus
{
    Locked = 0,
    Unlocked = 1,
    Opened = 2
};

// The treasure that a club fills together. Stages, rewards and RewardStatus have one entry for each box, as far as the server sent them.
struct TreasureInfo
{
    std::int64_t Id = 0; // of the cycle; 0: none
    std::int64_t RemainingSeconds = 0;
    std::vector<int> Stages;
    std::int64_t Level = 0;            // the club's points
    std::vector<std::int64_t> rewards; // ids of reward sets
    std::vector<::RewardStatus> RewardStatus;
    std::vector<MemberInfo> members;
    std::int64_t PlayerLevel = 0, PlayerRank = 0, PlayerClubID = 0; // of the player's own row; all 0 without one

    static TreasureInfo GetTreasureInfo(const pb::Treasure &treasure, std::int64_t playerId);
};
