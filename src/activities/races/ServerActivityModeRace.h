#pragma once
#include "activities/races/RaceActivity.h"
#include "frame/ResBundleEnum.h"

struct ModeRaceAward;

// The cart race. The player scores by clearing goods of the round's series, which main levels then deal more often. The robots move in
// random jumps, worked out from the elapsed time whenever the round is updated.
class ServerActivityModeRace final : public RaceActivity, public ModeRaceRole
{
public:
    ServerActivityModeRace();
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityModeRace}; }

    std::optional<RaceSeries> GetRaceSeries() const override;
    void AddModeRaceProgress(const std::string &modeName) override;
    void UpdatePlayerProgress(int modeId); // three goods of this model have vanished

    int GetStarNum() const override;
    int GetRobotAddMinNum() const;
    int GetRobotAddMaxNum() const;
    int GetTargetModeId() const;     // the row of ModelCollectionInfo that lists the goods that count
    int GetTargetGameModeId() const; // the series that levels favour
    float GetTargetModeProbability() const;

    std::vector<int> GetTargetModeIds() const;                    // empty between rounds
    int GetTargetModeIdByModeName(const std::string &name) const; // -1 if that good does not count

    // Reserved: nothing in the game calls these.
    int GetTargetModeNumByModeId(int id) const { return Data().RaceRound.Collected(id); } // collected in the running round
    std::vector<std::string> GetTargetModeNames() const;

private:
    int GetRoundCount() const override;
    const std::vector<int> &GetRewardSets() const override;
    bool HasCompleteRow(int id) const override;
    void OnRoundStarted() override { SortIncompleteList(*RaceRound()); }
    void OnUpdateActivity() override { UpdateRoundData(); }
    void CalculateRobot(ActivityRaceRound &round) override;
    void SortIncompleteList(ActivityRaceRound &round) override;

    const ModeRaceAward &Row() const; // of the current round; blank if it is missing
    void AddModeNum(int modeId);
    void JumpOneRobot(ActivityRaceRound &round);
};
