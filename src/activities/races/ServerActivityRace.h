#pragma once
#include "activities/races/RaceActivity.h"
#include "frame/ResBundleEnum.h"

struct RaceAward;

// The duck race. Each won level is a point for the player, and each robot gains points on a clock of its own.
class ServerActivityRace final : public RaceActivity
{
public:
    ServerActivityRace();
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityRace}; }
    bool NeedReturnToMainMenu() const override { return CheckRoundFinish(); }

    int GetStarNum() const override;
    int GetRobotActionIntervalSeconds(int index); // draws the time until robot 1 to 4 gains its next point
    void UpdatePlayerProgress(int num);

    // While the game is open, a routine moves the robots when their time comes. It ends with the round or the period.
    void StartRandomUpdate() { robotRoutine = MoveRobots(); }

    // Reserved: nothing in the game calls this.
    void CancelRandomUpdate() { robotRoutine.Cancel(); }

private:
    int GetRoundCount() const override;
    const std::vector<int> &GetRewardSets() const override;
    bool HasCompleteRow(int id) const override;
    void OnRoundStarted() override;
    void OnUpdateActivity() override { StartRandomUpdate(); }
    void OnLevelComplete(const GameWinData &) override;
    void CalculateRobot(ActivityRaceRound &round) override;
    void SortIncompleteList(ActivityRaceRound &round) override;

    const RaceAward &Row() const; // of the current round; blank if it is missing
    bool IsRobotDue() const;
    Task<> MoveRobots();

    Task<> robotRoutine;
};
