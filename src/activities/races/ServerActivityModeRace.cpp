/*
 * Scores the cart race by cleared goods and moves its robots by elapsed time. A model name enters
 * through AddModeRaceProgress, is matched against the series of the current round, and becomes
 * points plus a count for that model; then the robots catch up. All limits and targets are read
 * through Row(), so they change as soon as the round index does. Points, places and the time
 * already used by robots live in the shared ActivityRaceRound, which exists only during a round.
 */
#include "activities/races/ServerActivityModeRace.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ModeRaceAward.h"
#include "data/tables/ModelCollectionInfo.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include <algorithm>

static const RegisterActivity<ServerActivityModeRace> activity(LoadOrder::ModeRace);

// RaceActivity keeps a reference to this record, not a copy, so it needs static storage. Being
// constexpr, it is also ready before the registration above runs at start-up.
static constexpr RaceKind cartRace = {.type = ActivityType::ActivityModeRace,
                                      .saveKey = PlayerSettingEnum::ServerActivityModeRace,
                                      .oldSaveKey = PlayerSettingEnum::ActivityModeRace,
                                      .logName = "ModeRace",
                                      .analyticsName = "毛绒",
                                      .rewardReason = "模型竞速活动",
                                      .rewardActivityId = -1,
                                      .trackScreen = UISortingOrder::ModeRaceUI_UIView,
                                      .roundScreen = UISortingOrder::ModeRaceOpenRoundUI_UIView,
                                      .rulesScreen = UISortingOrder::ModeRaceTipUI_UIView};

// One cleared group adds this much both to the player's points and to the count of its model.
static constexpr int goodsPerGroup = 3;
static constexpr int shortestStretch = 210, longestStretch = 360; // seconds between two jumps

ServerActivityModeRace::ServerActivityModeRace() : RaceActivity(cartRace) {}

// ---- the table ----

static const ConfigManager &Config() { return GameEntry::ConfigManager(); }
static const auto &Rows() { return Config().modeRaceAwardDic.OrEmpty(); }

// GetRowId stops at the last row, so with 10 rows a RoundIndex of 12 still reads row 10. The blank
// row is static because callers such as GetRewardSets hand out references into the result.
const ModeRaceAward &ServerActivityModeRace::Row() const
{
    static const ModeRaceAward missing;
    const ModeRaceAward *row = Rows().Find(GetRowId());
    return row ? *row : missing;
}

// Checks what other methods take for granted: a reward set for each prize, a collection row for
// the target, and a model row for each good in it. GetTargetModeIds and GetTargetModeNames index
// those tables without a check of their own.
bool ServerActivityModeRace::HasCompleteRow(int id) const
{
    const ModeRaceAward *row = Rows().Find(id);
    if(!row || row->StarNum < 1 || row->RewardSetID.size() < ActivityRaceRound::prizes)
        return false;
    const ModelCollectionInfo *series = Config().modelCollectionInfoDic->Find(row->TargetModesID);
    return series && std::ranges::all_of(series->modeSeries, [](int model) { return Config().goodModelInfoDic->Find(model) != nullptr; });
}

int ServerActivityModeRace::GetRoundCount() const { return int(Rows().Size()); }
const std::vector<int> &ServerActivityModeRace::GetRewardSets() const { return Row().RewardSetID; }
int ServerActivityModeRace::GetStarNum() const { return Row().StarNum; }
int ServerActivityModeRace::GetRobotAddMinNum() const { return Row().RobotAddMin; }
int ServerActivityModeRace::GetRobotAddMaxNum() const { return Row().RobotAddMax; }
int ServerActivityModeRace::GetTargetModeId() const { return Row().TargetModesID; }
int ServerActivityModeRace::GetTargetGameModeId() const { return Row().TargetGameModesID; }
float ServerActivityModeRace::GetTargetModeProbability() const { return Row().TargetModesPobability; }

// ---- the goods that count ----

std::optional<RaceSeries> ServerActivityModeRace::GetRaceSeries() const
{
    // Levels get the series from TargetGameModesID, while points are matched against
    // TargetModesID. The columns are independent, so a change to one does not carry over to the
    // other.
    if(!ActivityCanOpen() || !RaceRound())
        return {};
    return RaceSeries{GetTargetGameModeId(), GetTargetModeProbability()};
}

std::vector<int> ServerActivityModeRace::GetTargetModeIds() const
{
    return RaceRound() ? Config().modelCollectionInfoDic[GetTargetModeId()].modeSeries : std::vector<int>();
}

std::vector<std::string> ServerActivityModeRace::GetTargetModeNames() const
{
    std::vector<std::string> names;
    for(const int id : GetTargetModeIds())
        names.push_back(Config().goodModelInfoDic[id].modeName);
    return names;
}

// Between rounds the list is empty, so every name gives -1. If two models share a name, the first
// in the series is taken.
int ServerActivityModeRace::GetTargetModeIdByModeName(const std::string &name) const
{
    for(const int id : GetTargetModeIds())
        if(Config().goodModelInfoDic[id].modeName == name)
            return id;
    return -1;
}

// ---- the player ----

void ServerActivityModeRace::AddModeRaceProgress(const std::string &modeName)
{
    const int modeId = ActivityCanOpen() ? GetTargetModeIdByModeName(modeName) : -1;
    if(modeId < 0)
        return;
    UpdatePlayerProgress(modeId);
    UpdateRoundData();
}

void ServerActivityModeRace::UpdatePlayerProgress(int modeId)
{
    if(!AddPlayerPoints(goodsPerGroup))
        return;
    // AddModeNum uses the round without a null check, so it may run only after AddPlayerPoints has
    // accepted the points.
    AddModeNum(modeId);
    SaveToLocal();
}

// Counts single goods, not groups: two groups of one model add 3 + 3 = 6.
void ServerActivityModeRace::AddModeNum(int modeId) { RaceRound()->modeCollectNums[modeId] += goodsPerGroup; }

// ---- the robots ----

// One jump for each whole stretch of time. The rest of the time is kept for the next update.
void ServerActivityModeRace::CalculateRobot(ActivityRaceRound &round)
{
    // LastMoveTime is the number of seconds since StartTime that jumps have used up, not a clock
    // time. With 700 seconds elapsed and none used, draws of 300 and 250 give two jumps and leave
    // 150, less than the shortest stretch, so the loop returns. A draw that does not fit is not
    // stored; the next update draws again. A full round ends the loop even if time is left.
    while(!round.IsFull())
    {
        const int stretch = random.Range(shortestStretch, longestStretch + 1);
        if(TimeComponent::Ts() - round.StartTime - round.LastMoveTime <= stretch)
            return;
        round.LastMoveTime += stretch;
        ++round.RobotActionCount;
        JumpOneRobot(round);
    }
}

void ServerActivityModeRace::JumpOneRobot(ActivityRaceRound &round)
{
    // Works on a copy, so that taking out the player, index 0, leaves the round's own list intact.
    std::vector<int> robots = round.IncompleteIndexSortList;
    std::erase(robots, 0);
    const int index = random.Pick(robots);
    round.PlayerList[index].PassValue += random.Range(GetRobotAddMinNum(), GetRobotAddMaxNum() + 1);
    CheckFinish(index);
}

void ServerActivityModeRace::SortIncompleteList(ActivityRaceRound &round)
{
    // Sorting comes first, since the places are read from the sorted round. Places beyond the last
    // prize are stored as rank 0, and entrants no longer in the list keep the rank they have.
    round.SortByPoints();
    for(const int index : round.IncompleteIndexSortList)
    {
        const int place = round.PlaceOf(index);
        round.PlayerList[index].Rank = place <= ActivityRaceRound::prizes ? place : 0;
    }
}
