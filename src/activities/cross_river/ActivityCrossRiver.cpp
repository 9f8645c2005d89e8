/*
 * Runs a daily contest in which finished levels thin out a field of simulated rivals. InitActivity
 * fills the field, and OnLevelHelp notes the help used in a level. The win or give-up that follows
 * goes to EndRound, which draws the survivors and leaves a result for the board to show. A run
 * ends through one of the Settle methods, which share EndRun and then set what differs. Both
 * entrant maps must hold the same numbers, so entrants join through AddEntrant and leave through
 * Eliminate.
 */
#include "activities/cross_river/ActivityCrossRiver.h"
#include "activities/core/ReadRecord.h"
#include "activities/core/Registry.h"
#include "activities/core/RivalNames.h"
#include "data/config/ConfigManager.h"
#include "data/tables/Activity_CrossRiverConfig.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>

static const RegisterActivity<ActivityCrossRiver> activity(LoadOrder::CrossRiver);

static constexpr int waitAfterFailure = 1800; // seconds
static constexpr int protectedEntrants = 2;   // the player and the first of the others are never drawn for elimination

// ---- loading ----

void ActivityCrossRiver::Init()
{
    if(!ReadJsonOrWarn("ActivityCrossRiver", PlayerSettingEnum::ActivityCrossRiver, *this))
        SaveToLocal();
    random.Seed(std::uint64_t(TimeComponent::Ts()));
    // Must come before InitConfig: once a run that ended with its day is closed, InitConfig takes
    // the table's pot instead of keeping the old one.
    CheckActivityCrossDay();
    IsUIOpened = false;
    InitConfig();

    EventComponent &events = GameEntry::Event();
    events.Subscribe(*this, &ActivityCrossRiver::OnLevelHelp);
    events.Subscribe<LevelCompleteEventArg>(*this, &ActivityCrossRiver::OnLevelComplete);
    events.Subscribe<LevelGiveUpEventArg>(*this, &ActivityCrossRiver::OnLevelGiveUp);
    events.Subscribe<ActivityCrossDayEventArg>(*this, &ActivityCrossRiver::CheckActivityCrossDay);
}

void ActivityCrossRiver::InitConfig()
{
    if(const Activity_CrossRiverConfig *config = Config())
        TotalGoldCnt = IsOpened ? std::max(TotalGoldCnt, config->GoldCnt) : config->GoldCnt; // the pot of a run never falls
    else
        Log::Error("Activity_CrossRiverConfig: row 1 is missing or incomplete");
}

const Activity_CrossRiverConfig *ActivityCrossRiver::Config() const
{
    const Activity_CrossRiverConfig *row = GameEntry::ConfigManager().activity_CrossRiverConfigDic->Find(1);
    if(!row)
        return nullptr;
    // DrawSurvivorCount reads entries 0 and 1 of the ratio list it picks and indexes both
    // threshold lists by position in RoundIndex, without checks of its own. One short list
    // therefore rejects the whole row.
    const std::size_t ratios = std::min({row->UseZeroPropSurvivalRatio.size(), row->UseOnePropSurvivalRatio.size(),
                                         row->UsePluralPropSurvivalRatio.size(), row->RevivalSurvivalRatio.size()});
    const std::size_t thresholds = std::min(row->RoundSurvivalMinThreshold.size(), row->RoundSurvivalMaxThreshold.size());
    return ratios >= 2 && thresholds >= row->RoundIndex.size() ? row : nullptr;
}

void ActivityCrossRiver::ClampValues()
{
    ClampTo(RoundIndex, 0, rounds);
    ClampTo(ShownRoundIndex, 0, RoundIndex);
    ClampCount(OpenedCount, TotalGoldCnt);
    ClampTime(CurrentRoundEndTime, FailedNextCanStartTime, SuccessNextCanStartTime, LastAutoPopTime);
    for(Entrants *list : {&PlayerNameDic, &PlayerNameInitialDic, &EliminatePlayerNameInitialDic})
        std::erase_if(*list, [](const auto &entrant) { return entrant.first < 1 || entrant.first > entrants; });
    // A run without the player can only be one whose last round has not been shown.
    if(!IsPlayerIn() && !(IsNeedShowEliminate && ShownRoundIndex < RoundIndex))
        IsOpened = false;
}

// ---- the home screen ----

bool ActivityCrossRiver::ActivityCanShow() const
{
    return Activity::ActivityCanShow() && SuccessNextCanStartTime < TimeComponent::Ts() && Config();
}

ActivityFace ActivityCrossRiver::Face() const { return {.endTime = TimeComponent::GetUnixTimeStampOfNextDay(), .ready = CanStart()}; }

bool ActivityCrossRiver::SelectOpenUI()
{
    GameEntry::UIManager().OpenUI(IsOpened ? UISortingOrder::JumpOverCaveUI_UIView : UISortingOrder::JumpOverCaveStartUI_UIView);
    return true;
}

bool ActivityCrossRiver::AutoPopUp()
{
    // Next midnight minus one day is the start of today. If today runs from 86400 to 172800, a
    // pop-up at 90000 blocks another one today, but one at 80000 does not.
    if(!ActivityCanOpen() || IsOpened || LastAutoPopTime >= TimeComponent::GetUnixTimeStampOfNextDay() - TimeComponent::day)
        return false;
    LastAutoPopTime = TimeComponent::Ts();
    SaveToLocal();
    return true;
}

// ---- joining ----

static std::string OwnName()
{
    const std::string &name = GameEntry::NetManager().User().PlayerName;
    return name.empty() ? GameEntry::LanguageData().GetLocalization("You") : name;
}

static std::string InitialOf(const std::string &name) { return ToUtf8(ToCharacters(name).substr(0, 1)); }

std::string ActivityCrossRiver::OwnInitial() { return InitialOf(OwnName()); }

bool ActivityCrossRiver::CanStart() const { return ActivityCanOpen() && !IsOpened && FailedNextCanStartTime <= TimeComponent::Ts(); }

void ActivityCrossRiver::InitActivity()
{
    if(!CanStart())
        return;
    // Runs while IsOpened is still false, so the new run gets the table's pot and not a larger one
    // left from an earlier run.
    InitConfig();
    IsOpened = true;
    ++OpenedCount;
    RoundIndex = ShownRoundIndex = 0;
    CurrentRoundInfo = {};
    PlayerNameDic = PlayerNameInitialDic = EliminatePlayerNameInitialDic = {};

    AddEntrant(player, OwnName());
    const std::vector<std::string> names = ShuffledRivalNames(random);
    // With 99 names, numbers 2 to 98 take the same index, 99 takes index 0 and 100 takes index 1,
    // so no index is used twice.
    for(int number = player + 1; number <= entrants; ++number) // a short table repeats its names
        AddEntrant(number, names.empty() ? "?" : names[std::size_t(number) % names.size()]);
    SaveToLocal();
}

void ActivityCrossRiver::AddEntrant(int number, const std::string &name)
{
    PlayerNameDic[number] = name;
    PlayerNameInitialDic[number] = InitialOf(name);
}

// ---- a round ----

void ActivityCrossRiver::OnLevelHelp(const LevelHelpEventArg &help) { endingLevel = {help.props, help.revived}; }

void ActivityCrossRiver::EndRound(bool won)
{
    // Taken before the checks, so help from a level played outside a run is dropped and cannot
    // count in a later round. The help event must arrive before the one that ends the level.
    const RoundInfo help = std::exchange(endingLevel, {});
    if(!ActivityCanOpen() || !IsOpened || !IsPlayerIn() || HasCrossed())
        return;
    ++RoundIndex;
    CurrentRoundInfo = help;
    // If the board has shown round 2 and round 4 has just ended, it skips to 3 and the entrants
    // lost in round 3 are forgotten, which leaves those of round 4 to show.
    if(ShownRoundIndex + 1 < RoundIndex) // the board shows only the latest round
    {
        ShownRoundIndex = RoundIndex - 1;
        EliminatePlayerNameInitialDic.clear();
    }
    // Rivals are drawn while the player is still in the map, because the draw spares its first two
    // positions. Without the player, those would belong to entrants 2 and 3.
    EliminateRobot();
    if(!won)
        Eliminate(player);
    IsNeedShowEliminate = true;
    SaveToLocal();
}

// Gives the size of the field after the round, the player included, before a give-up takes the
// player out. Config must not be null here.
int ActivityCrossRiver::DrawSurvivorCount()
{
    const Activity_CrossRiverConfig &config = *Config();
    const int props = CurrentRoundInfo.Item1;
    const std::vector<float> &ratio = CurrentRoundInfo.Item2 ? config.RevivalSurvivalRatio
                                      : props == 0           ? config.UseZeroPropSurvivalRatio
                                      : props == 1           ? config.UseOnePropSurvivalRatio
                                                             : config.UsePluralPropSurvivalRatio;
    // The fraction is cut off: a ratio of 0.55 with 37 entrants gives 20.35, hence 20.
    const int byRatio = int(random.Range(ratio[0], ratio[1]) * float(PlayerNameInitialDic.size()));
    const int survivors = std::max(byRatio, protectedEntrants);
    // A number above the round's minimum is drawn anew, even if it was within the limits. With
    // limits 40 and 50, both 60 and 45 are replaced by a number from 41 to 50, while 38 stays. A
    // round without an entry keeps the number from the ratio.
    for(std::size_t i = 0; i < config.RoundIndex.size(); ++i)
        if(config.RoundIndex[i] == RoundIndex && survivors > config.RoundSurvivalMinThreshold[i])
            return random.Range(config.RoundSurvivalMinThreshold[i] + 1, config.RoundSurvivalMaxThreshold[i] + 1);
    return survivors;
}

void ActivityCrossRiver::EliminateRobot()
{
    // The floor is applied again because the limits can yield less than two, and the draw below
    // needs a position from 2 up. A number above the present field eliminates nobody.
    const int survivors = std::max(DrawSurvivorCount(), protectedEntrants);
    while(int(PlayerNameInitialDic.size()) > survivors)
        Eliminate(std::next(PlayerNameInitialDic.begin(), random.Range(protectedEntrants, int(PlayerNameInitialDic.size())))->first);
}

void ActivityCrossRiver::Eliminate(int entrant)
{
    // Moves the map node, so the board still has the initial. An absent entrant gives an empty
    // node, whose insertion does nothing.
    EliminatePlayerNameInitialDic.insert(PlayerNameInitialDic.extract(entrant));
    PlayerNameDic.erase(entrant);
}

// ---- what the screens record ----

void ActivityCrossRiver::UpdateShownRoundIndex()
{
    ShownRoundIndex = RoundIndex;
    SaveToLocal();
}

void ActivityCrossRiver::ResetEliminateRobotDic()
{
    EliminatePlayerNameInitialDic.clear();
    IsNeedShowEliminate = false;
    SaveToLocal();
}

void ActivityCrossRiver::SetGuided()
{
    IsGuided = true;
    SaveToLocal();
}

void ActivityCrossRiver::ResetFailedNextCanStartTime()
{
    FailedNextCanStartTime = 0;
    SaveToLocal();
}

// ---- the end of a run ----

int ActivityCrossRiver::GetRewardGoldCnt() const { return TotalGoldCnt / std::max(int(PlayerNameInitialDic.size()), 1); }

// Clears both waiting times and does not save, so callers set their own wait and save afterwards.
// OpenedCount is reported before a caller resets it.
void ActivityCrossRiver::EndRun(bool success)
{
    AnalysisHelper::TraceEventWithData("act_crossriver", {{"act_times", OpenedCount}, {"if_success", success}});
    RoundIndex = ShownRoundIndex = 0;
    IsOpened = IsNeedShowEliminate = false;
    PlayerNameDic = PlayerNameInitialDic = EliminatePlayerNameInitialDic = {};
    FailedNextCanStartTime = SuccessNextCanStartTime = 0;
}

void ActivityCrossRiver::SettleSuccessRound()
{
    if(!HasCrossed())
        return;
    // Paid before EndRun empties the field that the pot is divided by: 10000 coins among 3
    // survivors give 3333, and the remainder is not paid. EndRun then makes HasCrossed false, so a
    // second call pays nothing.
    GameEntry::DataManager().AddProp({{RewardType::GoldCnt, GetRewardGoldCnt()}}, "过河活动");
    EndRun(true);
    OpenedCount = 0;
    SuccessNextCanStartTime = CurrentRoundEndTime;
    SaveToLocal();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void ActivityCrossRiver::SettleFailRound()
{
    EndRun(false);
    FailedNextCanStartTime = TimeComponent::Ts() + waitAfterFailure;
    SaveToLocal();
}

void ActivityCrossRiver::SettleTimeoutRound()
{
    EndRun(false);
    OpenedCount = 0;
    SaveToLocal();
    GameEntry::Event().Fire(CrossRiverTimeoutRoundEventArg{});
}

void ActivityCrossRiver::CheckActivityCrossDay()
{
    const std::int64_t midnight = TimeComponent::GetUnixTimeStampOfNextDay();
    if(CurrentRoundEndTime != midnight)
    {
        // CurrentRoundEndTime keeps the old end until this call returns, because StartPeriod
        // compares the clock with it.
        ChangePeriod(PlayerSettingEnum::ActivityCrossRiver, CurrentRoundEndTime, midnight, midnight);
        CurrentRoundEndTime = midnight;
        SaveToLocal();
    }

    // Times stored under a clock that was ahead must not block the activity for longer than a run does.
    ClampTo<std::int64_t>(SuccessNextCanStartTime, 0, CurrentRoundEndTime);
    ClampTo<std::int64_t>(FailedNextCanStartTime, 0, TimeComponent::Ts() + waitAfterFailure);
    ClampTo<std::int64_t>(LastAutoPopTime, 0, TimeComponent::Ts());
}

void ActivityCrossRiver::ReadRecord()
{
    ReadJson(PlayerSettingEnum::ActivityCrossRiver, *this);
    GameEntry::Event().Fire(CrossRiverTimeoutRoundEventArg{}); // closes the screens of the other run
}

void ActivityCrossRiver::StartPeriod()
{
    // A wait after a failure ends with the day too: one begun at 23:50 is over at midnight, not at
    // 00:20. If the clock was set back, the stored end is still ahead and nothing is settled here.
    if(TimeComponent::Ts() >= CurrentRoundEndTime && (IsOpened || FailedNextCanStartTime))
        SettleTimeoutRound();
}
