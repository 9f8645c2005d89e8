#pragma once
#include "activities/core/Roles.h"
#include "activities/core/ServerActivity.h"
#include "activities/races/ActivityRaceData.h"
#include "data/player/RewardType.h"
#include "engine/base/Random.h"

namespace PlayerSettingEnum
{
inline constexpr Text ServerActivityRace = Record("ServerActivityRace");
inline constexpr Text ServerActivityModeRace = Record("ServerActivityModeRace");
inline constexpr Text ActivityRace = Record("ActivityRace");         // older, read once
inline constexpr Text ActivityModeRace = Record("ActivityModeRace"); // older, read once
}

struct LevelStartEventArg;

// The names under which one of the two races is saved, reported and shown.
struct RaceKind
{
    ActivityType type;
    const PlayerSetting<std::string> &saveKey, &oldSaveKey;
    const char *logName, *analyticsName, *rewardReason;
    int rewardActivityId; // for analytics
    UISortingOrder trackScreen, roundScreen, rulesScreen;
};

// What the race and the model race share: rounds against four robots, the order of arrival, and settling. A won round leads to the next
// row of the table, and a lost one is repeated. Subclasses say how the player scores and how the robots move.
class RaceActivity : public ServerActivity<ActivityRaceData>
{
public:
    explicit RaceActivity(const RaceKind &kind) : kind(kind) {}
    const RaceKind &kind;

    ActivityType GetActivityType() const override { return kind.type; }
    void Load() override;
    bool ActivityCanInit() const override;
    ActivityFace Face() const override;
    bool SelectOpenUI() override; // the track during a round, otherwise the round window
    ButtonProgress TakeButtonProgress() override;

    ActivityRaceRound *RaceRound() const; // Null between rounds. Do not keep it across frames.
    const ActivityRacePlayer *GetPlayerInfo() const;
    int RoundIndex() const { return Data().RoundIndex; }
    virtual int GetStarNum() const = 0; // the points that the round asks for
    int GetAwardId(int index) const;    // the reward set of place index + 1; 0 if there is none

    void UpdateRoundData();        // lets the robots catch up with the clock
    bool CheckRoundFinish() const; // the round is won or lost, and waits to be settled
    bool AutoPopUp();              // true once for each piece of news

    void SettleSuccessRound(); // pays the player's prize; does nothing unless the round is won
    void SettleFailRound();    // does nothing unless the round is lost
    void SettleFinishRound();  // abandons the round and goes back to the first

    bool CheckNeedMove() const;
    void SyncUIPassValue(int index);
    void ResetShowProgress();
    bool TakeTipPrompt(); // true the first time in a period

    // Reserved: nothing in the game calls this.
    RewardCounts GetAwardList(int index) const;

protected:
    virtual int GetRoundCount() const = 0;
    virtual const std::vector<int> &GetRewardSets() const = 0; // of the current round, by place
    virtual bool HasCompleteRow(int id) const = 0;
    virtual void OnRoundStarted() = 0;
    virtual void CalculateRobot(ActivityRaceRound &round) = 0;
    virtual void SortIncompleteList(ActivityRaceRound &round) = 0; // and gives out the places

    void OnLevelComplete(const GameWinData &) override; // starts a round if none runs
    int GetRowId() const { return std::min(RoundIndex() + 1, GetRoundCount()); }
    bool AddPlayerPoints(int points); // false if the player cannot score now; the caller sorts and saves
    void CheckFinish(int index);

    Random random;

private:
    const PlayerSetting<std::string> &SaveKey() const override { return kind.saveKey; }
    void SubscribeEvents() override;
    void MergeOldData() override;
    void OnOpenActivity() override;
    void OnEndActivity() override;
    void OnServerClosed() override;

    void InitRound();
    std::vector<std::string> DrawNames();
    void SettleLeftovers();
    void ReportRound(int rank) const; // for analytics; rank 0: no prize
    void EndRound(int rank, int nextRoundIndex);
    void UpdatePlayerStartCount(const LevelStartEventArg &level);
    void UpdatePlayerName();
};
