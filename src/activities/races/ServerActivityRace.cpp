/*
 * Gives the player a point for each level won during a round and gives each robot points at its
 * own due times. Starting a round draws a first due time for each robot and launches a routine
 * that checks twice a second whether one has passed. Both that routine and a level win go through
 * UpdateRoundData, so the robots advance by the same rules either way. Each sorting of the
 * unfinished entrants stores their places and fires an event.
 */
#include "activities/races/ServerActivityRace.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/tables/RaceAward.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include <algorithm>

static const RegisterActivity<ServerActivityRace> activity(LoadOrder::Race);

static constexpr RaceKind duckRace = {.type = ActivityType::Race,
                                      .saveKey = PlayerSettingEnum::ServerActivityRace,
                                      .oldSaveKey = PlayerSettingEnum::ActivityRace,
                                      .logName = "Race",
                                      .analyticsName = "飞艇",
                                      .rewardReason = "飞艇奖励",
                                      .rewardActivityId = int(ActivityType::Race),
                                      .trackScreen = UISortingOrder::RaceUI_UIView,
                                      .roundScreen = UISortingOrder::RaceOpenRoundUI_UIView,
                                      .rulesScreen = UISortingOrder::RaceTipUI_UIView};

// Robots occupy indexes 1 to this number in PlayerList; index 0 is the player.
static constexpr int robots = ActivityRaceRound::entrants - 1;

ServerActivityRace::ServerActivityRace() : RaceActivity(duckRace) {}

// ---- the table ----

static const auto &Rows() { return GameEntry::ConfigManager().raceAwardDic.OrEmpty(); }

const RaceAward &ServerActivityRace::Row() const
{
    static const RaceAward missing;
    const RaceAward *row = Rows().Find(GetRowId());
    return row ? *row : missing;
}

// Each robot needs a lower and an upper bound for its interval, so four robots take eight numbers.
bool ServerActivityRace::HasCompleteRow(int id) const
{
    const RaceAward *row = Rows().Find(id);
    return row && row->StarNum > 0 && row->RewardSetID.size() >= ActivityRaceRound::prizes &&
           row->RobotIntervalSeconds.size() >= 2 * robots;
}

int ServerActivityRace::GetRoundCount() const { return int(Rows().Size()); }
int ServerActivityRace::GetStarNum() const { return Row().StarNum; }
const std::vector<int> &ServerActivityRace::GetRewardSets() const { return Row().RewardSetID; }

// Robot 1 uses bounds 0 and 1, robot 4 uses bounds 6 and 7. The access is checked: a row with too
// few numbers, such as the blank one, makes at() throw.
int ServerActivityRace::GetRobotActionIntervalSeconds(int index)
{
    const std::vector<int> &bounds = Row().RobotIntervalSeconds;
    return random.Range(bounds.at(2 * index - 2), bounds.at(2 * index - 1) + 1);
}

// ---- the player ----

// The win that starts a round does not count for it.
void ServerActivityRace::OnLevelComplete(const GameWinData &win)
{
    if(!RaceRound())
        return RaceActivity::OnLevelComplete(win);
    // The robots catch up before the player's point is added, so points that fell due before this
    // win are counted ahead of it.
    UpdateRoundData();
    UpdatePlayerProgress(1);
}

void ServerActivityRace::UpdatePlayerProgress(int num)
{
    if(!AddPlayerPoints(num))
        return;
    // Sorting before saving puts the new places into the record along with the points.
    SortIncompleteList(*RaceRound());
    SaveToLocal();
}

void ServerActivityRace::SortIncompleteList(ActivityRaceRound &round)
{
    using enum ActivityFace::UpdateType;
    // The old Rank must be compared before it is overwritten. A smaller place is better, so going
    // from 3 to 2 is Up. Only the player gets a direction, and the event fires even if no place
    // has changed.
    round.SortByPoints();
    for(const int index : round.IncompleteIndexSortList)
    {
        ActivityRacePlayer &entrant = round.PlayerList[index];
        const int place = round.PlaceOf(index);
        if(!entrant.IsRobot())
            entrant.UpdateType = place == entrant.Rank ? Same : place < entrant.Rank ? Up : Down;
        entrant.Rank = place;
    }
    GameEntry::Event().Fire(RaceUpdateRankEventArg());
}

// ---- the robots ----

void ServerActivityRace::OnRoundStarted()
{
    for(int index = 1; index <= robots; ++index)
        RaceRound()->PlayerList[index].NextActionTime = TimeComponent::Ts() + GetRobotActionIntervalSeconds(index);
    StartRandomUpdate();
}

// A robot makes up every point that it missed while the game was closed.
void ServerActivityRace::CalculateRobot(ActivityRaceRound &round)
{
    for(int index = 1; index <= robots && !round.IsFull(); ++index)
    {
        ActivityRacePlayer &robot = round.PlayerList[index];
        // The next due time builds on the previous one, not on the current time, so no waiting
        // time is lost. With a due time of 1000, a clock at 1070 and draws of 60 and 50, the robot
        // scores for 1000 and 1060 and is next due at 1110. Reaching the distance draws no further
        // time.
        while(!round.Finish(robot) && TimeComponent::Ts() >= robot.NextActionTime)
            if(++robot.PassValue < round.Distance())
                robot.NextActionTime += GetRobotActionIntervalSeconds(index);
        CheckFinish(index);
    }
}

// Finished robots must be left out: their due time stays in the past after the last point, and
// they would otherwise look due at every check.
bool ServerActivityRace::IsRobotDue() const
{
    const ActivityRaceRound &round = Data().RaceRound;
    return std::ranges::any_of(round.PlayerList, [&round](const ActivityRacePlayer &entrant) {
        return entrant.IsRobot() && !round.Finish(entrant) && TimeComponent::Ts() >= entrant.NextActionTime;
    });
}

Task<> ServerActivityRace::MoveRobots()
{
    for(;;)
    {
        // The round is fetched again after each wait, because it may have been settled in the
        // meantime.
        co_await RealSeconds(0.5);
        if(!ActivityCanShow() || !RaceRound() || RaceRound()->IsFull())
            co_return;
        if(IsRobotDue())
            UpdateRoundData();
    }
}
