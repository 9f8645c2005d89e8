/*
 * Builds the property lists of the analytics events for a level's start and end, and sends them.
 * TraceStart and Describe choose by mode and join the shared properties from MainRoad, Day or
 * Stage with those of the single event. Describe sends nothing, so its result can be kept while
 * the game goes on; TraceEnd sends it later. Values are read from the RunningLevel at the moment
 * of the call, so it matters when a report is made. TraceMilestones stands apart: it needs no
 * running level, only the number of the level won.
 */
#include "game/flow/LevelReports.h"
#include "activities/core/LevelHosts.h"
#include "activities/core/Roles.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "data/player/TableVariants.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "game/view/RunningLevel.h"
#include <algorithm>

// merge takes over only the keys that `some` lacks, so the left operand wins when both have a key.
// Both are copies, and the caller's lists stay as they are.
static AnalysisProperties operator+(AnalysisProperties some, AnalysisProperties more)
{
    some.merge(more);
    return some;
}

static bool WasMadeEasier() { return !GameEntry::DataManager().LevelData.diffAdaptId.empty(); }

// ---- properties of both events ----

AnalysisProperties LevelReports::MainRoad() const
{
    const DataManager &data = GameEntry::DataManager();
    const auto &cup = ActivityBase::Ask<StreakRankRole>();
    const LevelEntry &entry = game.entry;
    return {{"level_type", "1"},
            {"if_restart", entry.entryType},
            {"if_onemore", entry.expandEliminateBarPropState > 0},
            {"if_supermagnet", entry.magnetPropState == 2},
            {"streakclimb_level", ActivityBase::Ask<StreakTowerRole>().GetClimbLevel()},
            {"streakrank_level", cup.GetWinStreakCount()},
            {"streakrank_rank", cup.GetStreakRank()},
            {"if_onepass", game.disposableLevelRewardID != 0},
            {"table_level", Format("LevelInfo{0}", data.TableVariants.LevelType)},
            {"filename_level", ToText(game.levelInfo.mapDataIndex)}};
}

AnalysisProperties LevelReports::Day() const
{
    const DateTime &day = game.entry.currentDateTime;
    return {{"level_date", Format("{0}-{1}-{2}", day.year, day.month, day.day)},
            {"level_type", "2"},
            {"limit_duration", game.levelInfo.gameTime},
            {"if_restart", game.entry.entryType}};
}

AnalysisProperties LevelReports::Stage() const
{
    const DungeonHost &dungeon = ActivityBase::Ask<DungeonHost>();
    // The index counts from 0 and the stages from 1. At index 3 the record is 4: stages 1 to 3 are
    // reported as passed, and stage 4 is not, even in the report of its first win, because
    // LevelWin describes the win before it moves the index.
    const int stage = game.entry.id, record = dungeon.GetRecoreCurentIndex() + 1;
    return {{"if_passed", stage < record}, {"chal_id", record}, {"inst_id", stage}, {"inst_theme", dungeon.GetSeason().dungeonName}};
}

// ---- the start ----

void LevelReports::TraceStart() const
{
    const DataManager &data = GameEntry::DataManager();
    switch(game.entry.mode)
    {
    case GameMode::normal:
        return AnalysisHelper::TraceEventWithData("level_start",
                                                  MainRoad() + AnalysisProperties{{"if_superlive", game.isInfiniteHp},
                                                                                  {"if_magnet", game.entry.magnetPropState == 1},
                                                                                  {"if_changehard", WasMadeEasier()}});
    case GameMode::daily:
        return AnalysisHelper::TraceEventWithData(
            "daily_start",
            Day() + AnalysisProperties{{"start_onemore1", data.PlayerGameData.AddOneTileCnt}, {"if_superlive", game.isInfiniteHp}});
    case GameMode::dungeon:
        // This is the hp at the moment of the call, so the place of TraceStart in the opening of a
        // level decides whether a life already paid is missing from it.
        return AnalysisHelper::TraceEventWithData("instance_start", Stage() + AnalysisProperties{{"lives_start", data.PlayerHpData.hp}});
    case GameMode::instance: // reported by the activity
        return;
    }
}

// ---- the end ----

std::string LevelReports::Reason(End end) const
{
    // Indexed by End, so the texts must keep the order of that enum. In the same way `failures`
    // depends on the numeric values of failedType, which is read only after a failure on the main
    // road. A failure in another mode gets the general text ends[1].
    static constexpr const char *ends[] = {"success", "out_of_space", "quit", "retry"};
    static constexpr const char *failures[] = {"out_of_space", "BombExplode", "out_of_time", "lock_shelf"};
    const bool tellsWhich = end == End::failure && game.entry.mode == GameMode::normal;
    return tellsWhich ? failures[int(game.level->failedType)] : ends[int(end)];
}

// Added space travels as a flag of its own because UsedProps leaves it out.
void LevelReports::FireHelpUsed() const { GameEntry::Event().FireNow(LevelHelpEventArg{UsedProps(), game.counts.addSpaceCount > 0}); }

// Counts the prop, not the booster with the same effect.
int LevelReports::UsedOneMore() const { return game.entry.expandEliminateBarPropState == 0 && game.level->isAddOneZonePropUsed; }

// UsedOneMore adds 1 at most. Two hints, one undo and the prop for the eighth place give 4.
int LevelReports::UsedProps() const
{
    const LevelCounts &counts = game.counts;
    return counts.useHintCount + counts.useWithdrawCount + counts.useMessCount + UsedOneMore();
}

// Joins the parts from the general to the particular. A key that is already in `all` or `most`
// cannot be replaced by the mode's part, since + keeps the left value.
AnalysisProperties LevelReports::Describe(End end) const
{
    const LevelCounts &counts = game.counts;
    const AnalysisProperties all = {{"if_restart", game.entry.entryType}, {"if_pass", end == End::success},
                                    {"end_reason", Reason(end)},          {"add_space_num", counts.addSpaceCount},
                                    {"use_hint", counts.useHintCount},    {"user_withdraw", counts.useWithdrawCount}};
    // Daily levels leave here, so their event has no use_onemore1, user_mess or level_time.
    if(game.entry.mode == GameMode::daily)
        return all + DescribeDaily(end);
    const AnalysisProperties most = {
        {"use_onemore1", UsedOneMore()}, {"user_mess", counts.useMessCount}, {"level_time", game.clock.passWatchTime}};
    if(game.entry.mode == GameMode::normal)
        return all + most + DescribeNormal(end);
    return all + most + (game.entry.mode == GameMode::dungeon ? DescribeDungeon() : DescribeInstance());
}

AnalysisProperties LevelReports::DescribeNormal(End end) const
{
    const bool pass = end == End::success;
    // Stars and gold are 0 unless the level was won, while combo_max is reported for any end. Here
    // if_magnet is true for a free magnet too; in the start event only state 1 sets it.
    AnalysisProperties event = {{"if_magnet", game.entry.magnetPropState > 0},  {"combo_max", game.combo.maxComboCount},
                                {"pass_star", pass ? game.combo.starCount : 0}, {"get_gold", pass ? game.level->collectGoldCount : 0},
                                {"streak_num", game.entry.winStreakCount},      {"if_prop", UsedProps() > 0},
                                {"map_index", game.levelInfo.mapDataIndex}};
    if(pass)
        event.insert(
            {{"level_id", ToText(game.entry.id)}, {"if_changehard", WasMadeEasier()}, {"if_Auto", game.levelInfo.DynamicDifficult != -1}});
    // The key's presence is also the signal for TraceEnd to clear the stored value. After a quit
    // or a retry the key is missing, so the value stays and goes out with a later pass or failure.
    if(pass || end == End::failure)
        event.emplace("use_free", GameEntry::DataManager().AnalysisData.use_free);
    // Reported for a quit alone on the main road; daily and dungeon levels report it for any end.
    if(end == End::quit)
        event.emplace("add_time_num", game.counts.addTimeCount);
    return MainRoad() + event;
}

AnalysisProperties LevelReports::DescribeDaily(End end) const
{
    AnalysisProperties event = {{"add_time_num", game.counts.addTimeCount}, {"map_index", game.levelInfo.mapDataIndex}};
    if(end != End::quit)
        event.emplace("start_onemore1", GameEntry::DataManager().PlayerGameData.AddOneTileCnt);
    return Day() + event;
}

AnalysisProperties LevelReports::DescribeDungeon() const
{
    return Stage() + AnalysisProperties{{"limit_duration", game.levelInfo.gameTime},
                                        {"add_time_num", game.counts.addTimeCount},
                                        {"use_frozen", game.counts.useFrozenCount},
                                        {"if_prop", UsedProps() > 0},
                                        {"map_index", game.levelInfo.mapDataIndex}};
}

AnalysisProperties LevelReports::DescribeInstance() const
{
    // LevelWin describes the win before it calls PassLevel, so this is still the try from before
    // that call.
    const InstanceHost::Try current = ActivityBase::Ask<InstanceHost>().GetCurrentTry();
    return {{"dungeon_level", game.entry.id},
            {"dungeon_type", game.entry.difficulty ? "困难" : "普通"},
            {"tickets_use", current.tickets},
            {"dungeon_theme", current.activityId}};
}

void LevelReports::TraceEnd(const AnalysisProperties &description) const
{
    // Indexed by the numeric value of GameMode: a mode that is added or moved there needs the same
    // change here. The event instance_end belongs to dungeons, just as instance_start does.
    static constexpr const char *events[] = {"level_end", "daily_end", "instance_end", "newinstance_end"};
    AnalysisHelper::TraceEventWithData(events[int(game.entry.mode)], description);
    // Cleared after sending, so that the next event does not report the same use again.
    if(description.contains("use_free"))
        GameEntry::DataManager().AnalysisData.use_free.clear();
}

// ---- milestones ----

void LevelReports::TraceMilestones(int levelWon)
{
    using enum AnalysisPlatform;
    using enum DevicePlatform;
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    // `above` is exclusive: 7 means that the event is due from level 8 on.
    const struct
    {
        int above;
        const char *event;
        const PlayerSetting<bool> &sent;
    } shares[] = {{7, "passlv_75per", PlayerSettingEnum::ispasslv_75per},
                  {14, "passlv_50per", PlayerSettingEnum::ispasslv_50per},
                  {34, "passlv_25per", PlayerSettingEnum::ispasslv_25per}};
    // A saved setting lets each event go out once. The loop does not stop at the first hit, so a
    // player whose first check comes at level 40 sends all three, and one at level 8 only the
    // first.
    for(const auto &[above, event, sent] : shares)
        if(levelWon > above && !settings.ReadSetting(sent))
        {
            settings.SaveSetting(sent, true);
            AnalysisHelper::TraceEvent(event, AF, Android);
            AnalysisHelper::TraceEvent(event, FB, Android);
        }

    // Must stay sorted in ascending order, because binary_search depends on it.
    static constexpr int milestones[] = {10, 20, 30, 40, 50, 60, 80, 100, 200, 250, 300, 500, 600, 700, 800, 900, 1000, 1200, 1500};
    // Levels below 10 all count as milestones and skip the table. From 10 on only listed numbers
    // go further: 60 does, 70 returns.
    if(levelWon >= 10 && !std::ranges::binary_search(milestones, levelWon))
        return;
    // Pads to three digits: 7 gives levelpass_007, 40 gives levelpass_040 and 1200 gives
    // levelpass_1200.
    const std::string event = Format("levelpass_{0}{1}", levelWon < 10 ? "00" : levelWon < 100 ? "0" : "", levelWon);
    if(levelWon == 10)
        AnalysisHelper::TraceEvent("level_10", AF, Android);
    // Level 5 goes to AF on Android and to FB on iOS, level 20 to AF on both and to FB on iOS,
    // level 40 to AF on Android alone.
    AnalysisHelper::TraceEvent(event, AF, levelWon >= 10 && levelWon <= 30 ? Both : Android);
    if(levelWon <= 30)
        AnalysisHelper::TraceEvent(event, FB, IOS);
}
