/*
 * Turns the server's protobuf messages about clubs, rankings and the treasure into plain structs
 * that the rest of the game can use without protobuf. Each conversion is a static function that
 * builds a new value and keeps no state. Counts and badges pass through range checks on the way,
 * and both kinds of ranking share ReadRows. The player's own place is found by id while the rows
 * are copied, so it depends on the order in which the server lists them.
 */
#include "team/TeamRecords.h"
#include "net/protocol/Messages.pb.h"
#include <algorithm>
#include <limits>

// Limits before narrowing, because a bare cast could turn a large number into a negative one:
// 3000000000 becomes 2147483647, and -5 becomes 0.
static int ToCount(std::int64_t number) { return int(std::clamp<std::int64_t>(number, 0, std::numeric_limits<int>::max())); }
// Keeps the badge within 0 to 49, so a photo of 60 becomes 49 and -1 becomes 0.
static int ToBadge(int photo) { return std::clamp(photo, 0, TeamInfo::badges - 1); }

MemberInfo MemberInfo::GetMemberInfo(const pb::Player &player)
{
    return {player.id(), player.name(), player.club_id(), player.club_leader(), ToCount(player.help_count()), ToCount(player.level())};
}

TeamInfo TeamInfo::GetTeamInfo(const pb::Club &club)
{
    TeamInfo team;
    team.TeamId = club.id();
    team.Name = club.name();
    team.BadgeId = ToBadge(club.photo());
    team.Description = club.motto();
    team.LevelLimit = ToCount(club.entry_level());
    team.MembersNumber = ToCount(club.member_count());
    team.Score = ToCount(club.level());
    team.HelpCount = ToCount(club.help_count_weekly());
    for(const pb::Player &member : club.members())
        team.MembersData.push_back(MemberInfo::GetMemberInfo(member));
    return team;
}

static TotalRankInfo ReadRows(const google::protobuf::RepeatedPtrField<pb::Rankable> &rows, std::int64_t playerId)
{
    TotalRankInfo ranking;
    for(const pb::Rankable &row : rows)
    {
        ranking.RankInfoList.push_back({row.id(), row.name(), row.club_name(), ToBadge(row.club_photo()), row.level()});
        // The row has just been added, so the size of the list is its place counted from 1: a
        // match in the third row gives 3. Without a match PlayerRank stays 0.
        if(row.id() == playerId)
            ranking.PlayerRank = std::ssize(ranking.RankInfoList);
    }
    return ranking;
}

TotalRankInfo TotalRankInfo::GetRankInfo(const pb::Rank &rank, std::int64_t playerId) { return ReadRows(rank.rkas(), playerId); }

SeasonInfo SeasonInfo::GetSeasonInfo(const pb::Season &season, std::int64_t playerId)
{
    TotalRankInfo ranking = ReadRows(season.rkas(), playerId);
    SeasonInfo info;
    info.SeasonID = season.id();
    info.startTime = season.start_time().seconds();
    info.endTime = season.end_time().seconds();
    info.reaminingSeconds = season.remaining_seconds();
    info.SeasonLevel = season.season_level();
    info.PlayerSeasonRank = ranking.PlayerRank;
    info.SeasonRankInfoList = std::move(ranking.RankInfoList);
    return info;
}

TreasureInfo TreasureInfo::GetTreasureInfo(const pb::Treasure &treasure, std::int64_t playerId)
{
    TreasureInfo info;
    info.Id = treasure.id();
    info.RemainingSeconds = treasure.remaining_seconds();
    info.Stages.assign(treasure.stages().begin(), treasure.stages().end());
    info.Level = treasure.level();
    info.rewards.assign(treasure.rewards().begin(), treasure.rewards().end());
    // A status that the protocol does not know counts as Locked. The cast relies on both enums
    // using the same numbers. The leading colons are needed because the field RewardStatus hides
    // the type of that name.
    for(const int status : treasure.reward_status())
        info.RewardStatus.push_back(pb::RewardStatus_IsValid(status) ? ::RewardStatus(status) : ::RewardStatus::Locked);
    for(const pb::Player &player : treasure.members())
    {
        // The reference is good only until the next emplace_back, which may move the members, so
        // it is not kept beyond this round.
        const MemberInfo &member = info.members.emplace_back(MemberInfo::GetMemberInfo(player));
        if(member.PlayerId != playerId)
            continue;
        // As in ReadRows, the place is the position in the server's list; nothing is sorted here.
        info.PlayerRank = std::ssize(info.members);
        info.PlayerLevel = member.Level;
        info.PlayerClubID = member.ClubId;
    }
    return info;
}
