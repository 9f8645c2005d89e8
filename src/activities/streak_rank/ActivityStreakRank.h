#pragma once
#include "activities/core/Activity.h"
#include "activities/core/Roles.h"
#include "data/player/Countdown.h"
#include "engine/base/Random.h"
#include "frame/ResBundleEnum.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityStreakRank = Record("ActivityStreakRank");
}

struct Activity_StreakRankConfigInfo;

// One entrant of the streak cup.
struct ActivityStreakRankPlayer
{
    int Id = 0;
    std::string Name;
    int BadgeId = 0;                                 // of a club, from 1; 0: none
    int Value = 0;                                   // the score
    int WinStreakCount = 0, LasetWinStreakCount = 0; // now, and before the last level
    int Weight = 0;                                  // how often this rival plays
    std::int64_t UpdateTimeStamp = 0;                // when this rival ends a level; 0: not playing
    int Index = 0;                                   // rank at the last sort, from 0
    int UpdateType = 0;                              // an ActivityFace::UpdateType

    void ClampValues();
    static void Members(auto &&member)
    {
        using Self = ActivityStreakRankPlayer;
        member("Id", &Self::Id);
        member("Name", &Self::Name);
        member("BadgeId", &Self::BadgeId);
        member("Value", &Self::Value);
        member("WinStreakCount", &Self::WinStreakCount);
        member("LasetWinStreakCount", &Self::LasetWinStreakCount);
        member("Weight", &Self::Weight);
        member("UpdateTimeStamp", &Self::UpdateTimeStamp);
        member("Index", &Self::Index);
        member("UpdateType", &Self::UpdateType);
    }
};

// The streak cup: a leaderboard of the player and 49 simulated rivals, on which a win scores more the longer the streak is. A few rivals
// play in each cycle of some minutes, also while the game is closed. The standings are settled once when the period ends, and the period
// stays current until its prize is claimed.
class ActivityStreakRank final : public Activity, public ITime, public StreakRankRole
{
public:
    using Player = ActivityStreakRankPlayer;
    static constexpr int entrants = 50, paidRanks = 30;

    std::vector<Player> PlayerList; // by Id - 1; empty before joining
    std::vector<int> WeightList;
    std::vector<int> SortedPlayerIdList; // best first
    int RandomizedCount = 0;             // cycles started since joining
    int PlayerId = 0;
    std::int64_t OpenActivityTimeStamp = 0;         // when the player joined
    std::int64_t LastStreakRankPopTime = 0;         // 0 until the player has been invited once
    int RewardGroupIndex = 0, ConfigGroupIndex = 0; // which entry of the tables' lists this run uses
    int FinishRewardId = 0;                         // the reward set that waits to be claimed
    int ShowAddProgress = 0;                        // points that the home button has not shown
    bool IsPaid = false;                            // the prize of this run has been claimed

    ActivityType GetActivityType() const override { return ActivityType::StreakRank; }
    void Load() override { Init(); }
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityStreakRank, *this); }
    bool ActivityCanShow() const override { return Activity::ActivityCanShow() && hasTables; }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityStreakRank}; }
    void CheckInfo() override; // lets the rivals play up to now, or settles
    void TimeCountDown() override;

    ActivityFace Face() const override;
    ButtonProgress TakeButtonProgress() override;
    void OnButtonProgressLanded() override { SortPlayerList(); }
    void ResetInMainUITime() override { inMainUITime = 0; }
    bool AutoPop(); // true for the first invitation ever, and while a prize waits
    bool SelectOpenUI() override;
    void SelectOpenUI(int type); // 1: the result window pays the prize itself; 0: the pop-up queue does

    bool HasJoined() const { return OpenActivityTimeStamp > 0; }
    const Player &GetPlayerInfo() const { return PlayerList.at(std::size_t(PlayerId - 1)); } // only after joining
    int GetPlayerRankIndex() const;
    int GetPlayerRank() const; // these two: -1 while locked, 0 before joining
    int GetPlayerWinStreakCount() const;
    const std::vector<int> &StreakValues() const; // the points of a win by the streak before it
    int GetRewardId(int index) const;             // 0 if that rank wins nothing
    RewardCounts GetRewardList(int index) const;

    void InitActivity(); // joins, with one win counted
    void SortPlayerList();
    void ResetShowProgress();
    void UpdatePlayerName();
    bool IsPrizeDue() const; // false while its reward set is missing
    int ClaimReward();       // Pays the prize and finishes the period. Returns the reward set, or 0 if none was due.
    void ManualFinish();
    void ClearActivityData();

    bool LosesStreakOnLeaving() const override { return GetPlayerWinStreakCount() > 0 && !FinishRewardId; }
    int GetWinStreakCount() const override { return GetPlayerWinStreakCount(); }
    int GetStreakRank() const override { return GetPlayerRank(); }

    void ClampValues();
    static void Members(auto &&member)
    {
        using Self = ActivityStreakRank;
        Activity::Members(member);
        member("PlayerList", &Self::PlayerList);
        member("WeightList", &Self::WeightList);
        member("SortedPlayerIdList", &Self::SortedPlayerIdList);
        member("RandomizedCount", &Self::RandomizedCount);
        member("PlayerId", &Self::PlayerId);
        member("OpenActivityTimeStamp", &Self::OpenActivityTimeStamp);
        member("LastStreakRankPopTime", &Self::LastStreakRankPopTime);
        member("RewardGroupIndex", &Self::RewardGroupIndex);
        member("ConfigGroupIndex", &Self::ConfigGroupIndex);
        member("FinishRewardId", &Self::FinishRewardId);
        member("ShowAddProgress", &Self::ShowAddProgress);
        member("IsPaid", &Self::IsPaid);
    }

private:
    void Init();
    void ForgetRun();
    void ResumeIfEndedEarly();
    void ResumeRun();
    bool IsRecordWhole() const;
    std::int64_t EndTime() const { return Activity::Face().endTime; }
    bool HasEnded() const;
    void OnLevelComplete();
    void OnLevelGiveUp();
    void DropUnknownPrize();
    void FinishActivity();

    // The simulation: ActivityStreakRankRivals.cpp
    static const Activity_StreakRankConfigInfo &Config();
    static bool CheckTables();
    Player &Entrant(int id) { return PlayerList.at(std::size_t(id - 1)); }
    void AddEntrants();
    void UpdatePlayerValue(Player &player, bool isWin);
    void PlayLevel(Player &rival) { UpdatePlayerValue(rival, random.Chance(0.5f)); }
    std::vector<int> GetRandomElements(int count); // ids, by weight and without repetition
    int CyclesEndedBy(std::int64_t time) const;
    void RandomSelectPlayer();
    void ListPlayingRivals();
    void UpdateIncompleteRandomValue();
    void UpdateDirectRandomValue(std::int64_t endTime);

    std::vector<int> randomUpdatePlayerIdList; // the rivals who are playing a level, the last to finish first
    Random random;
    int inMainUITime = 0; // seconds since the last periodic sort
    bool hasTables = false;
};
