/*
 * Runs a digging game in which won levels give hammers, hammers uncover cells, and uncovering all
 * gem cells of a round earns its box. Load restores the saved run and CheckInfo replaces it once
 * it is settled; InitData then starts at round 1 and InitMapInfo lays out each round. OnClick digs
 * and earns the box, SetGemComplete marks gems as finished, and ToNextLevel moves on only when all
 * are marked. The cells are the source of truth: CountCells derives the counters from them after
 * each layout, dig or load. After the end, IsSayGoodBye and SetSayGoodBye deal with what is left
 * over.
 */
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/GemInfos.h"
#include "data/tables/TreasureHuntingInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/RefreshCounters.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>

static const RegisterActivity<ActivityTreasureHunting> activity(LoadOrder::TreasureHunting);

static constexpr int startingHammers = 2, maxMapSide = 12, maxRounds = 5;

static const TreasureHuntingInfo *RowOf(int round)
{
    const TreasureHuntingInfo *row = GameEntry::ConfigManager().TreasureHuntingInfoDic->Find(round);
    // A row without both map sides counts as missing, so callers may read MapInfo[0] and
    // MapInfo[1] without a check of their own.
    return row && row->MapInfo.size() >= 2 ? row : nullptr;
}

// ---- loading ----

void ActivityTreasureHunting::Load()
{
    // Seeded before the record is read, because ReadRecord may have to lay out a new map.
    random.Seed(std::uint64_t(TimeComponent::Ts()));
    ReadRecord();
    CheckInfo();
    SaveToLocal();
    GameEntry::Event().Subscribe<LevelCompleteEventArg>(*this, &ActivityTreasureHunting::OnLevelComplete);
    GameEntry::DataManager().StartTimeCountDown(*this);
}

void ActivityTreasureHunting::ReadRecord()
{
    ReadJson(PlayerSettingEnum::ActivityTreasureHunting, *this);
    // With totalRounds 0 there is no run yet, so an empty map is left as it is.
    if(IsMapSound())
        CountCells();
    else if(totalRounds > 0) // the hammers and boxes stay, the round starts again
        InitMapInfo();
}

void ActivityTreasureHunting::ClampValues()
{
    ClampTo(totalRounds, 0, maxRounds);
    // The upper bound is at least 1, so the range stays valid before the first run, when
    // totalRounds is 0.
    ClampTo(Rounds, 1, std::max(totalRounds, 1));
    ClampTo(map_x, 1, maxMapSide);
    ClampTo(map_y, 1, maxMapSide);
    // The cap is every cell of five maps of the largest size, 5 * 12 * 12 = 720 hammers.
    ClampTo(CurrentProgress, 0, maxRounds * maxMapSide * maxMapSide);
    ClampTo(ShowingProgress, 0, CurrentProgress);
    ClampTime(ActivityEndTime, nextPopTime);
    // Must stand before the resize, which would fill the empty list and hide that the run was
    // dropped.
    if(rewardInfos.empty()) // an older version had dropped its leftovers
        ActivityEndTime = CurrentProgress = ShowingProgress = 0;
    rewardInfos.resize(std::size_t(totalRounds), notEarned);
    for(int &state : rewardInfos)
        ClampTo(state, notEarned, claimed);
}

bool ActivityTreasureHunting::IsMapSound() const
{
    // CountCells uses the gems' cells as indexes into maps, so one outside would read past its
    // end. On a 5 by 5 map the cells run from 0 to 24.
    const auto isInside = [this](int cell) { return cell >= 0 && cell < map_x * map_y; };
    const auto isPlaced = [&](const GemInfo &gem) {
        return gem.width > 0 && gem.width <= map_x && gem.height > 0 && gem.height <= map_y &&
               int(gem.Areas.size()) == gem.width * gem.height && std::all_of(gem.Areas.begin(), gem.Areas.end(), isInside);
    };
    return int(maps.size()) == map_x * map_y && !gemInfos.empty() && std::all_of(gemInfos.begin(), gemInfos.end(), isPlaced);
}

// The counters follow from the cells, so they cannot disagree with the map.
void ActivityTreasureHunting::CountCells()
{
    RoundArea = int(std::count_if(maps.begin(), maps.end(), [](const Lattice &cell) { return !cell.isExcavation; }));
    RoundGemCount = int(gemInfos.size());
    RoundGemArea = 0;
    for(GemInfo &gem : gemInfos)
    {
        gem.completCount = int(std::count_if(gem.Areas.begin(), gem.Areas.end(), [this](int cell) { return GetMapLatticeInfo(cell); }));
        // The mark can be taken away here but not given. A gem that is fully dug stays unmarked
        // until SetGemComplete.
        gem.isComplete = gem.isComplete && gem.IsDug();
        // Adds the cells still covered: a 2 by 3 gem with four cells dug adds 2.
        RoundGemArea += int(gem.Areas.size()) - gem.completCount;
    }
}

// ---- a run and its rounds ----

bool ActivityTreasureHunting::HasEnded() const { return ActivityEndTime < TimeComponent::Ts(); }

void ActivityTreasureHunting::CheckInfo()
{
    // No run is replaced under the open screen. The base check is called by name because the
    // override wants gems, and before the first run there are none.
    if(closeOpening || !Activity::ActivityCanShow())
        return;
    const std::int64_t end = GameEntry::ActivityManager().Current(GetActivityType())->EndTime;
    // A run cannot normally end later than the calendar's current window, so a later end means the
    // clock was wrong.
    const bool wasClockAhead = ActivityEndTime > end; // when the run began
    const bool canStillDig = CurrentProgress > 0 && !IsMaxRound() && (Rounds < totalRounds || CurrentProgress > RoundGemArea);
    const bool isSettled = HasEnded() && !canStillDig && GetBoxNotClaimed() == 0;
    // A settled run is replaced only while the window is still open; one begun with the clock
    // ahead gets its end corrected in any case.
    if(!wasClockAhead && (!isSettled || end < TimeComponent::Ts()))
        return;
    ChangePeriod(PlayerSettingEnum::ActivityTreasureHunting, ActivityEndTime, end, end);
    // Set only now, because ChangePeriod is given the old end and StartPeriod depends on it
    // through HasEnded.
    ActivityEndTime = end;
    SaveToLocal();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void ActivityTreasureHunting::PayOwed()
{
    if(GetBoxNotClaimed() == 0)
        return;
    // Every round can be passed, since ClaimBox ignores a box that is not claimable.
    for(int round = 1; round <= totalRounds; ++round)
        ClaimBox(round);
    RefreshCounters();
}

void ActivityTreasureHunting::StartPeriod()
{
    if(HasEnded()) // a run that began while the clock was ahead goes on
        InitData();
}

void ActivityTreasureHunting::InitData()
{
    Rounds = 1;
    // Counts up to the first gap: with rows for rounds 1, 2 and 4, the run has two rounds.
    for(totalRounds = 0; totalRounds < maxRounds && RowOf(totalRounds + 1);)
        ++totalRounds;
    rewardInfos.assign(std::size_t(totalRounds), notEarned);
    // Both start equal, so the button does not present the first two hammers as newly won.
    CurrentProgress = ShowingProgress = startingHammers;
    isSayGoodBye = false;
    InitMapInfo();
}

void ActivityTreasureHunting::InitMapInfo()
{
    // Without a row the old size stays, and InitGemInfo then logs the error and leaves no gems.
    if(const TreasureHuntingInfo *row = RowOf(Rounds))
    {
        map_x = std::clamp(row->MapInfo[0], 1, maxMapSide);
        map_y = std::clamp(row->MapInfo[1], 1, maxMapSide);
    }
    // The order matters: InitGemInfo marks walls in the fresh cells, and CountCells needs both
    // cells and gems.
    maps.assign(std::size_t(map_x * map_y), {});
    InitGemInfo();
    CountCells();
}

// Without gems the activity is hidden.
void ActivityTreasureHunting::InitGemInfo()
{
    gemInfos.clear();
    for(const auto &[id, row] : *GameEntry::ConfigManager().GemInfosDic)
        if(row.Series == Rounds && row.Attribute.size() >= 2 && row.Attribute[0] > 0 && row.Attribute[1] > 0)
            gemInfos.push_back({.width = row.Attribute[0], .height = row.Attribute[1], .name = row.name});
    if(!RowOf(Rounds) || gemInfos.empty() || !PlaceGems(gemInfos, map_x, map_y, random))
    {
        // An empty list also makes IsMapSound fail, so the next load tries to lay out the round
        // again.
        gemInfos.clear();
        return Log::Error("TreasureHuntingInfo: round {0} has no map that its gems fit on", Rounds);
    }
    for(const GemInfo &gem : gemInfos)
        for(const int cell : gem.Areas)
            maps[std::size_t(cell)].isWall = true;
}

void ActivityTreasureHunting::ToNextLevel()
{
    // Looks at the marks rather than the dug cells, so the round does not change until
    // SetGemComplete was called for each gem.
    if(Rounds >= totalRounds || !std::all_of(gemInfos.begin(), gemInfos.end(), [](const GemInfo &gem) { return gem.isComplete; }))
        return;
    // Hammers that were not used carry over, as CurrentProgress is left alone.
    ++Rounds;
    InitMapInfo();
    SaveToLocal();
    GameEntry::Event().Fire(TreasureHuntingLevelCompleteEventArg{});
}

// ---- hammers ----

int ActivityTreasureHunting::CellsLeft() const
{
    // With 10 cells covered in this round and one later map of 6 by 6, the result is 10 + 36 = 46.
    int cells = RoundArea;
    for(int round = Rounds + 1; round <= totalRounds; ++round)
        if(const TreasureHuntingInfo *row = RowOf(round))
            cells += row->MapInfo[0] * row->MapInfo[1];
    return cells;
}

void ActivityTreasureHunting::OnLevelComplete()
{
    if(HasEnded() || IsMaxRound() || !ActivityCanOpen() || GameEntry::ActivityManager().IsAtLevelUnlocked(GetActivityType()))
        return;
    const int earned = GameEntry::DataManager().PlayerGameData.DoubleBuffTime > 0 ? 2 : 1;
    // Hammers beyond the cells left would be useless. At 45 hammers and 46 cells, a doubled win
    // gives 46, not 47.
    CurrentProgress = std::min(CurrentProgress + earned, CellsLeft());
    // The cap can also lower the count, and the shown one must not exceed it, or the button's
    // difference would be negative.
    ShowingProgress = std::min(ShowingProgress, CurrentProgress);
    SaveToLocal();
}

void ActivityTreasureHunting::SynchronousProgress()
{
    ShowingProgress = CurrentProgress;
    SaveToLocal();
}

int ActivityTreasureHunting::OnClick(int index)
{
    // The index must be a cell of the current map. Once the last gem cell is found, further
    // digging is refused and costs no hammer.
    if(GetMapLatticeInfo(index) || RoundGemArea == 0)
        return alreadyDug;
    maps[std::size_t(index)].isExcavation = true;
    CurrentProgress = std::max(CurrentProgress - 1, 0);
    // Recounted at once, since the test for the finished round below reads RoundGemArea.
    CountCells();
    // The state test keeps a box that is already earned or claimed from being offered again.
    if(RoundGemArea == 0 && GetBoxState(Rounds) == notEarned)
    {
        SetBoxState(Rounds - 1, claimable);
        // The hammers used are the dug cells: 25 cells with 7 still covered make 18.
        AnalysisHelper::TraceEventWithData("act_treasurehunt", {{"treasurehunt_round", Rounds}, {"use_hammer", map_x * map_y - RoundArea}});
    }
    SynchronousProgress();
    // Any cell of a gem gives its index, also while the rest of the gem is covered. Indexes start
    // at 0, so they cannot be mistaken for the two negative results.
    for(std::size_t gem = 0; gem < gemInfos.size(); ++gem)
        if(std::count(gemInfos[gem].Areas.begin(), gemInfos[gem].Areas.end(), index))
            return int(gem);
    return emptyCell;
}

void ActivityTreasureHunting::SetGemComplete(const std::string &name)
{
    // Gems may share a name, so the first one that is dug but unmarked is taken; a second call
    // with that name marks the next.
    const auto isFound = [&](const GemInfo &gem) { return gem.name == name && gem.IsDug() && !gem.isComplete; };
    if(const auto gem = std::find_if(gemInfos.begin(), gemInfos.end(), isFound); gem != gemInfos.end())
        gem->isComplete = true;
    SaveToLocal();
}

// ---- boxes ----

int ActivityTreasureHunting::GetBoxState(int round) const
{
    // Rounds outside the list read as not earned, which is also the answer for every round after
    // the leftovers were dropped.
    return round >= 1 && round <= int(rewardInfos.size()) ? rewardInfos[std::size_t(round - 1)] : notEarned;
}

void ActivityTreasureHunting::SetBoxState(int index, int value)
{
    if(index >= 0 && index < int(rewardInfos.size()))
        rewardInfos[std::size_t(index)] = value;
    SaveToLocal();
}

// A box without a reward set is not due, so that it cannot keep the next run from starting.
int ActivityTreasureHunting::GetBoxNotClaimed() const
{
    int due = 0;
    for(int round = 1; round <= int(rewardInfos.size()); ++round)
        due += GetBoxState(round) == claimable && GetReward(round);
    return due;
}

bool ActivityTreasureHunting::AllBoxGet() const
{
    return GetBoxNotClaimed() == 0 && std::count(rewardInfos.begin(), rewardInfos.end(), claimed) == Rounds;
}

// Double hammers are of no use after the end.
std::optional<RewardSetInfo> ActivityTreasureHunting::GetReward(int round) const
{
    const RewardSetInfo *row = RowOf(round) ? GameEntry::ConfigManager().rewardSetInfoDic->Find(RowOf(round)->RewardSetID) : nullptr;
    if(!row)
        return {};
    // Changed in a copy, so that the table row keeps its double time for other uses.
    RewardSetInfo reward = *row;
    if(HasEnded())
        reward.DoubleCollectTime = 0;
    return reward;
}

RewardCounts ActivityTreasureHunting::ClaimBox(int round)
{
    if(GetBoxState(round) != claimable)
        return {};
    const std::optional<RewardSetInfo> reward = GetReward(round);
    if(!reward) // the box stays until the table has one
    {
        Log::Error("TreasureHuntingInfo: round {0} has no reward set", round);
        return {};
    }
    // Marked and saved before the grant, so that a repeated call finds the box claimed and pays
    // nothing.
    SetBoxState(round - 1, claimed);
    GameEntry::DataManager().AddProp(*reward, "寻宝活动", int(GetActivityType()));
    return GetRewardTypeCnt(*reward);
}

// ---- the guide ----

void ActivityTreasureHunting::SetGuild()
{
    isGuild = true;
    SaveToLocal();
}

void ActivityTreasureHunting::SetGuildProgress(int step)
{
    bool *const steps[] = {&guideNeedClick, &guideNeedSlide, &guideNeedClickProp, &guideNeedClickBox};
    if(step >= 1 && step <= 4)
        *steps[step - 1] = true;
    SaveToLocal();
}

// ---- the home screen ----

ActivityFace ActivityTreasureHunting::Face() const
{
    return {.endTime = Activity::Face().endTime, .waiting = GetBoxNotClaimed(), .ready = CurrentProgress >= RoundGemArea};
}

// SetPopState stores the next day's timestamp. It matches until the day changes; then the function
// gives a later one and the window may pop again.
bool ActivityTreasureHunting::HasPoppedToday() const { return nextPopTime == TimeComponent::GetTimeStampOfNextDay(); }

bool ActivityTreasureHunting::CanPopWindow() const
{
    // One hammer for each covered gem cell is enough: 4 hammers for 4 cells count, 3 do not. A
    // round with no gem cells left does not count.
    const bool canFinishRound = RoundGemArea > 0 && CurrentProgress >= RoundGemArea;
    return ActivityCanShow() && (canFinishRound || GetBoxNotClaimed() > 0) && !HasPoppedToday();
}

bool ActivityTreasureHunting::MastReturnMain() const { return ActivityCanShow() && CurrentProgress >= RoundGemArea && !HasPoppedToday(); }

void ActivityTreasureHunting::SetPopState()
{
    nextPopTime = TimeComponent::GetTimeStampOfNextDay();
    SaveToLocal();
}

BaseUIView *ActivityTreasureHunting::PopWindow() const
{
    using enum UISortingOrder;
    return GameEntry::UIManager().OpenUI(ActivityCanOpen() ? TreasureHuntingUI_UIView : PreviewTreasureHuntingUI_UIView);
}

// ---- after the end ----

bool ActivityTreasureHunting::HasLeftovers() const { return GetBoxNotClaimed() > 0 || (CurrentProgress > 0 && !IsMaxRound()); }

bool ActivityTreasureHunting::IsSayGoodBye()
{
    if(isSayGoodBye || !HasEnded() || !HasLeftovers())
        return false;
    // The screen is shown only to a player who finished the guide, and only with a map to show.
    if(isGuild && !gemInfos.empty())
        return true;
    DropLeftovers();
    // With the end at 0 and no boxes the run is settled, so a new one can start at once if the
    // calendar has an open window.
    CheckInfo();
    return false;
}

void ActivityTreasureHunting::SetSayGoodBye()
{
    if(!HasEnded())
        return;
    // Stored by the save in DropLeftovers; InitData clears it for the next run.
    isSayGoodBye = true;
    DropLeftovers();
}

void ActivityTreasureHunting::DropLeftovers()
{
    // Has to come before the fields are cleared and saved, while the end time and the record are
    // still those of the old run.
    PastPeriods::Keep(PlayerSettingEnum::ActivityTreasureHunting, ActivityEndTime); // in case a wrong date has ended it
    CurrentProgress = ShowingProgress = ActivityEndTime = 0;
    rewardInfos.clear();
    SaveToLocal();
}
