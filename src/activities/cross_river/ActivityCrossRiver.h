#pragma once
#include "activities/core/Activity.h"
#include "activities/core/PastPeriods.h"
#include "activities/core/Roles.h"
#include "engine/base/Random.h"
#include "frame/ResBundleEnum.h"
#include <map>

namespace PlayerSettingEnum
{
inline constexpr Text ActivityCrossRiver = Record("ActivityCrossRiver");
}

// Fired when pieces or numbers have arrived. Stage: 1 own piece, 2 others, 3 those who are out, 4 level, 5 players.
struct CrossRiverUIActionEventArg
{
    int Stage = 0;
};

// Fired when the round has run out of time.
struct CrossRiverTimeoutRoundEventArg
{
};

struct CrossRiverGuideTipCloseEventArg
{
};

struct Activity_CrossRiverConfig;
struct LevelHelpEventArg;

// A daily survival run of the player and 99 simulated entrants. Each main level ends a round and eliminates some of them; giving a level up
// eliminates the player. Those who survive seven rounds share a pool of coins.
class ActivityCrossRiver final : public Activity, public CrossRiverRole, private PeriodRecord
{
public:
    static constexpr int rounds = 7, entrants = 100;
    static constexpr int player = 1; // the player's entrant number

    using Entrants = std::map<int, std::string>; // by entrant number

    // The help used in the level that ended the last round.
    struct RoundInfo
    {
        int Item1 = 0;      // props
        bool Item2 = false; // revived
        static void Members(auto &&member)
        {
            member("Item1", &RoundInfo::Item1);
            member("Item2", &RoundInfo::Item2);
        }
    };

    int RoundIndex = 0, ShownRoundIndex = 0; // rounds played, and rounds that the board has shown
    int OpenedCount = 0;                     // runs since the last success or day change
    int TotalGoldCnt = 0;                    // the pool
    bool IsGuided = false;
    bool IsOpened = false; // a run is in progress
    bool IsUIOpened = false;
    bool IsNeedShowEliminate = false; // a round's result waits to be shown
    std::int64_t CurrentRoundEndTime = 0;
    std::int64_t FailedNextCanStartTime = 0;  // no new run before this; 0: no wait
    std::int64_t SuccessNextCanStartTime = 0; // the activity is hidden until then
    std::int64_t LastAutoPopTime = 0;
    RoundInfo CurrentRoundInfo;
    Entrants PlayerNameDic, PlayerNameInitialDic; // the survivors
    Entrants EliminatePlayerNameInitialDic;       // eliminated in the round that waits to be shown

    ActivityType GetActivityType() const override { return ActivityType::CrossRiver; }
    void Load() override { Init(); }
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityCrossRiver, *this); }
    bool ActivityCanShow() const override;
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityJumpOverCave}; }
    ActivityFace Face() const override;
    bool SelectOpenUI() override; // the board during a run, otherwise the start window

    int CrossRiverRound() const override { return ActivityCanOpen() && IsOpened ? RoundIndex : -1; }
    bool NeedReturnToMainMenu() const override { return UpdateRoundPopUp(); }

    bool AutoPopUp(); // true once a day while the player has not joined
    bool UpdateRoundPopUp() const { return ActivityCanOpen() && IsOpened && IsNeedShowEliminate; }

    static std::string OwnInitial(); // the letter on the player's avatar
    bool CanStart() const;
    void InitActivity(); // joins a run, if CanStart
    bool HasCrossed() const { return IsOpened && RoundIndex >= rounds && IsPlayerIn(); }
    bool IsPlayerIn() const { return PlayerNameInitialDic.contains(player); }
    int GetRewardGoldCnt() const;
    void SettleSuccessRound(); // pays the player's share, if HasCrossed
    void SettleFailRound();

    void UpdateShownRoundIndex();
    void ResetEliminateRobotDic();
    void SetGuided();
    void ResetFailedNextCanStartTime();
    void SetUIState(bool isOpen) { IsUIOpened = isOpen; }

    void ClampValues();
    static void Members(auto &&member)
    {
        using Self = ActivityCrossRiver;
        Activity::Members(member);
        member("RoundIndex", &Self::RoundIndex);
        member("OpenedCount", &Self::OpenedCount);
        member("ShownRoundIndex", &Self::ShownRoundIndex);
        member("TotalGoldCnt", &Self::TotalGoldCnt);
        member("IsGuided", &Self::IsGuided);
        member("IsOpened", &Self::IsOpened);
        member("IsUIOpened", &Self::IsUIOpened);
        member("IsNeedShowEliminate", &Self::IsNeedShowEliminate);
        member("CurrentRoundEndTime", &Self::CurrentRoundEndTime);
        member("FailedNextCanStartTime", &Self::FailedNextCanStartTime);
        member("SuccessNextCanStartTime", &Self::SuccessNextCanStartTime);
        member("LastAutoPopTime", &Self::LastAutoPopTime);
        member("CurrentRoundInfo", &Self::CurrentRoundInfo);
        member("PlayerNameDic", &Self::PlayerNameDic);
        member("PlayerNameInitialDic", &Self::PlayerNameInitialDic);
        member("EliminatePlayerNameInitialDic", &Self::EliminatePlayerNameInitialDic);
    }

private:
    void Init();
    void InitConfig();
    void CheckActivityCrossDay();
    void PayOwed() override { SettleSuccessRound(); } // of a run that was won but whose last round has not been shown
    void ReadRecord() override;
    void StartPeriod() override;
    void SettleTimeoutRound();
    void EndRun(bool success);

    void OnLevelHelp(const LevelHelpEventArg &help);
    void OnLevelComplete() { EndRound(true); }
    void OnLevelGiveUp() { EndRound(false); }
    void EndRound(bool won);
    int DrawSurvivorCount();
    void EliminateRobot();
    void Eliminate(int entrant);
    void AddEntrant(int number, const std::string &name);

    const Activity_CrossRiverConfig *Config() const; // null if the row is missing or incomplete
    RoundInfo endingLevel;
    Random random;
};
