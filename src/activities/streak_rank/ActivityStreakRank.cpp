/*
 * Runs the player's side of the streak cup: joining, scoring levels, ranking, settling and paying
 * the prize. The first win after an invitation calls InitActivity, and later levels change the
 * player's score. CheckInfo is the centre: it puts away a run of another period, settles an ended
 * one, or lets the rivals catch up with the clock. Settling stores the prize in FinishRewardId,
 * which blocks further settling until ClaimReward or ManualFinish clears the run. PastPeriods
 * keeps a copy of the run, so that ResumeRun can bring it back when a wrong date had ended it.
 */
#include "activities/streak_rank/ActivityStreakRank.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/PastPeriods.h"
#include "activities/core/ReadRecord.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_StreakRankConfigInfo.h"
#include "data/tables/Activity_StreakRankInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>

static const RegisterActivity<ActivityStreakRank> activity(LoadOrder::StreakRank);

// ---- loading ----

void ActivityStreakRank::Init()
{
    if(!ReadJsonOrWarn("ActivityStreakRank", PlayerSettingEnum::ActivityStreakRank, *this))
        SaveToLocal();
    // The list of playing rivals is not part of the record, so it has to be rebuilt after loading.
    ListPlayingRivals();
    random.Seed(std::uint64_t(TimeComponent::Ts()));
    // ActivityCanShow is false until hasTables is set, so ResumeIfEndedEarly and CheckInfo would
    // do nothing if they ran before this.
    hasTables = CheckTables();
    if(!hasTables)
        Log::Error("Activity_StreakRankInfo or Activity_StreakRankConfigInfo is incomplete");
    ResumeIfEndedEarly();

    EventComponent &events = GameEntry::Event();
    events.Subscribe<LevelCompleteEventArg>(*this, &ActivityStreakRank::OnLevelComplete);
    events.Subscribe<LevelGiveUpEventArg>(*this, &ActivityStreakRank::OnLevelGiveUp);
    events.Subscribe<ManualFinishedActivityEndEventArg>(*this, &ActivityStreakRank::CheckInfo);
    CheckInfo();
    if(!FinishRewardId) // the final standings keep their arrows
        SortPlayerList();
    GameEntry::DataManager().StartTimeCountDown(*this);
}

void ActivityStreakRankPlayer::ClampValues()
{
    ClampCount(Value, WinStreakCount, LasetWinStreakCount, Weight, Index);
    ClampTo(BadgeId, 0, 50);
    // Face casts this number to ActivityFace::UpdateType, so it has to stay within the enum.
    ClampTo(UpdateType, 0, 2);
    ClampTime(UpdateTimeStamp);
}

void ActivityStreakRank::ClampValues()
{
    ClampCount(RandomizedCount, RewardGroupIndex, ConfigGroupIndex, FinishRewardId, ShowAddProgress);
    ClampTime(OpenActivityTimeStamp, LastStreakRankPopTime);
    // A damaged run is dropped as a whole, because ids serve as positions in PlayerList.
    // LastStreakRankPopTime survives, so the player stays invited.
    if(!HasJoined() || !IsRecordWhole())
        ForgetRun();
    // The weights are taken from the entrants again, so the two lists cannot disagree in length or
    // order.
    WeightList.clear();
    for(const Player &player : PlayerList)
        WeightList.push_back(player.Weight);
}

bool ActivityStreakRank::IsRecordWhole() const
{
    if(PlayerList.size() != entrants || SortedPlayerIdList.size() != entrants || PlayerId < 1 || PlayerId > entrants)
        return false;
    // Entrant finds id 7 at position 6, so each id must sit in its own place. As the sorted list
    // has as many entries as there are entrants, finding each id once also rules out strangers in
    // it.
    for(int id = 1; id <= entrants; ++id)
        if(PlayerList[std::size_t(id - 1)].Id != id || std::ranges::count(SortedPlayerIdList, id) != 1)
            return false;
    return true;
}

// ---- time ----

bool ActivityStreakRank::HasEnded() const { return TimeComponent::Ts() >= EndTime(); }

// The order of the steps matters. A run of another period goes first, since its prize and score
// must not be judged by this period's end. A waiting prize comes before HasEnded, or the run would
// be settled again on each call.
void ActivityStreakRank::CheckInfo()
{
    if(!ActivityCanShow())
        return;
    const ActivityTimeInfo &period = *GameEntry::ActivityManager().Current(GetActivityType());
    if(HasJoined() && (OpenActivityTimeStamp < period.StartTime || OpenActivityTimeStamp > period.EndTime))
    {
        PastPeriods::Keep(PlayerSettingEnum::ActivityStreakRank, OpenActivityTimeStamp); // a record of another period
        ClearActivityData();
        ResumeRun();
    }
    if(FinishRewardId)
        return DropUnknownPrize();
    if(HasEnded())
        return FinishActivity();
    if(!HasJoined())
        return;
    // Levels in progress are finished first, then the cycles that went by are played, and then
    // rivals are chosen for the new cycle. With 3 cycles started, the test below fails while 2
    // have ended and holds once the third has.
    UpdateIncompleteRandomValue();
    if(CyclesEndedBy(TimeComponent::Ts()) >= RandomizedCount)
    {
        UpdateDirectRandomValue(TimeComponent::Ts());
        RandomSelectPlayer();
    }
}

// The date may also be corrected while the game runs.
void ActivityStreakRank::ResumeIfEndedEarly()
{
    // Acts if the period is still running but its run is gone or already settled, which happens
    // when the clock had been ahead for a while.
    if(ActivityCanShow() && !HasEnded() && (!HasJoined() || FinishRewardId))
        ResumeRun();
}

// Goes on with the run of the current period, if a wrong date had ended it.
void ActivityStreakRank::ResumeRun()
{
    const ActivityTimeInfo &period = *GameEntry::ActivityManager().Current(GetActivityType());
    if(!PastPeriods::Restore(PlayerSettingEnum::ActivityStreakRank, period.StartTime, period.EndTime))
        return;
    ReadJson(PlayerSettingEnum::ActivityStreakRank, *this);
    // While the period runs, no prize may wait. After its end an unpaid prize stays claimable, but
    // a paid one is removed. IsPaid itself is kept, so FinishActivity grants nothing a second
    // time.
    if(IsPaid || !HasEnded())
        FinishRewardId = 0;
    ListPlayingRivals();
}

void ActivityStreakRank::TimeCountDown()
{
    CheckInfo();
    // The counter stands still while the cup is locked or a prize waits. With a SortDelay of 10,
    // the eleventh call sorts.
    if(ActivityCanOpen() && !FinishRewardId && ++inMainUITime > Config().SortDelay)
    {
        inMainUITime = 0;
        SortPlayerList();
    }
}

// ---- the player's levels ----

void ActivityStreakRank::OnLevelComplete()
{
    ResumeIfEndedEarly();
    if(!ActivityCanOpen() || HasEnded() || FinishRewardId)
        return;
    if(HasJoined())
    {
        UpdatePlayerValue(Entrant(PlayerId), true);
        SaveToLocal();
    }
    else if(LastStreakRankPopTime)
    {
        // InitActivity counts this win itself, so it must not be scored here as well.
        InitActivity();
        AnalysisHelper::TraceEventWithData("act_steakrank_join", {});
    }
}

void ActivityStreakRank::OnLevelGiveUp()
{
    if(!ActivityCanOpen() || !HasJoined())
        return;
    UpdatePlayerValue(Entrant(PlayerId), false);
    SaveToLocal();
}

void ActivityStreakRank::InitActivity()
{
    // ForgetRun also resets the join time and IsPaid, so it has to come first. The join time must
    // be set before UpdatePlayerName and SortPlayerList, which do nothing for a player who has not
    // joined. The final sort also saves the new run.
    ForgetRun();
    OpenActivityTimeStamp = TimeComponent::Ts();
    AddEntrants();
    UpdatePlayerName();
    UpdatePlayerValue(Entrant(PlayerId), true);
    RandomSelectPlayer();
    SortPlayerList();
}

void ActivityStreakRank::UpdatePlayerName()
{
    if(HasJoined())
        Entrant(PlayerId).Name = GameEntry::NetManager().User().PlayerName;
}

// ---- the standings ----

void ActivityStreakRank::SortPlayerList()
{
    using enum ActivityFace::UpdateType;
    if(!HasJoined())
        return;
    // The sort is stable, so a rival with an equal score does not overtake; it takes a higher one.
    std::ranges::stable_sort(SortedPlayerIdList, [this](int a, int b) { return Entrant(a).Value > Entrant(b).Value; });
    for(int index = 0; index < entrants; ++index)
    {
        Player &player = Entrant(SortedPlayerIdList[std::size_t(index)]);
        // Compares with the rank from the previous sort: moving from index 12 to 9 is Up. Sorting
        // again with unchanged scores turns every arrow into Same, so needless sorts are avoided
        // elsewhere.
        player.UpdateType = int(index == player.Index ? Same : index < player.Index ? Up : Down);
        player.Index = index;
    }
    SaveToLocal();
    GameEntry::Event().Fire(StreakRankUpdateRankEventArg{});
}

int ActivityStreakRank::GetPlayerRankIndex() const
{
    // The third place gives 2. Before joining the list is empty and the result is 0, the same as
    // for the leader, so callers test HasJoined first.
    return int(std::ranges::find(SortedPlayerIdList, PlayerId) - SortedPlayerIdList.begin());
}

int ActivityStreakRank::GetPlayerRank() const { return !ActivityCanOpen() ? -1 : HasJoined() ? GetPlayerRankIndex() + 1 : 0; }
int ActivityStreakRank::GetPlayerWinStreakCount() const
{
    return !ActivityCanOpen() ? -1 : HasJoined() ? GetPlayerInfo().WinStreakCount : 0;
}

// ---- the prize ----

int ActivityStreakRank::GetRewardId(int index) const
{
    // Table rows count ranks from 1, so index 0 reads row 1, and index 29 is the last that can
    // win. The row's RewardId selects one of the four lists, and RewardGroupIndex the set in it. A
    // group index of 5 in a list of 3 sets takes the last set.
    const Activity_StreakRankInfo *rank = GameEntry::ConfigManager().activity_StreakRankInfoDic->Find(index + 1);
    if(!rank || index >= paidRanks || rank->RewardId < 1 || rank->RewardId > 4)
        return 0;
    const Activity_StreakRankConfigInfo &config = Config();
    const std::vector<int> *tiers[] = {&config.FirstRewards, &config.SecondRewards, &config.ThirdRewards, &config.FourthRewards};
    const std::vector<int> &sets = *tiers[rank->RewardId - 1];
    return sets.empty() ? 0 : sets[std::min(std::size_t(RewardGroupIndex), sets.size() - 1)];
}

RewardCounts ActivityStreakRank::GetRewardList(int index) const { return RewardGetData::GetRewards(GetRewardId(index)); }

void ActivityStreakRank::FinishActivity()
{
    if(HasJoined())
    {
        // Keeps the run as it was before settling, so that it can go on if the date proves wrong.
        PastPeriods::Keep(PlayerSettingEnum::ActivityStreakRank, OpenActivityTimeStamp);
        UpdateIncompleteRandomValue();
        // Rivals play up to the end of the period and not up to now, however late the game is
        // opened.
        UpdateDirectRandomValue(EndTime());
        SortPlayerList();
        // The rank is read after the sort above, which includes the rivals' last levels. A rank
        // without a prize leaves 0, and the period is then finished at once.
        FinishRewardId = IsPaid ? 0 : GetRewardId(GetPlayerRankIndex());
        SaveToLocal();
    }
    if(!FinishRewardId)
        ManualFinish();
}

bool ActivityStreakRank::IsPrizeDue() const { return FinishRewardId && GameEntry::ConfigManager().rewardSetInfoDic->Find(FinishRewardId); }

// Waits a week for a table with the reward set. Then it must make room for the next cup.
void ActivityStreakRank::DropUnknownPrize()
{
    // A prize whose reward set exists has no time limit; the week applies to an unknown set.
    if(IsPrizeDue() || TimeComponent::Ts() < EndTime() + 7 * TimeComponent::day)
        return;
    Log::Error("The streak cup's reward set {0} does not exist", FinishRewardId);
    ManualFinish();
}

int ActivityStreakRank::ClaimReward()
{
    if(!FinishRewardId)
        return 0;
    const RewardSetInfo *prize = GameEntry::DataManager().AddRewardSet(FinishRewardId, "连胜排行榜", int(GetActivityType()));
    // On failure FinishRewardId stays, so the claim can be repeated.
    if(!prize)
        return 0;
    IsPaid = true; // also if the run goes on, because a wrong date had ended it
    // Keep receives the setting's key and not this object, so IsPaid must be saved before it.
    // ManualFinish comes last because it wipes the run.
    SaveToLocal();
    PastPeriods::Keep(PlayerSettingEnum::ActivityStreakRank, OpenActivityTimeStamp);
    ManualFinish();
    return prize->id;
}

// A settled period is over even if the clock has been set back since.
void ActivityStreakRank::ManualFinish()
{
    if(!HasEnded() && !FinishRewardId)
        return;
    ClearActivityData();
    if(Activity::ManualFinish() && ActivityCanShow()) // the next period has begun already
        ResumeRun();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void ActivityStreakRank::ClearActivityData()
{
    ForgetRun();
    SaveToLocal();
}

void ActivityStreakRank::ForgetRun()
{
    // LastStreakRankPopTime is left out on purpose of the reset: an invited player joins the next
    // cup with a win, without a new invitation. Nothing is saved here; ClearActivityData does
    // that.
    PlayerList.clear();
    WeightList.clear();
    SortedPlayerIdList.clear();
    randomUpdatePlayerIdList.clear();
    OpenActivityTimeStamp = RandomizedCount = PlayerId = RewardGroupIndex = ConfigGroupIndex = FinishRewardId = ShowAddProgress = 0;
    IsPaid = false;
}

// ---- the home screen ----

ActivityFace ActivityStreakRank::Face() const
{
    if(!HasJoined())
        return {.endTime = EndTime()};
    return {.endTime = EndTime(), .rank = GetPlayerRankIndex() + 1, .rankChange = ActivityFace::UpdateType(GetPlayerInfo().UpdateType)};
}

ButtonProgress ActivityStreakRank::TakeButtonProgress()
{
    if(!ActivityCanOpen() || ShowAddProgress <= 0)
        return {};
    const Player &player = GetPlayerInfo();
    // The numbers are copied before ResetShowProgress clears the points, so each gain is handed
    // out once.
    const ButtonProgress progress{.count = ShowAddProgress, .streakBefore = player.LasetWinStreakCount, .streakNow = player.WinStreakCount};
    ResetShowProgress();
    return progress;
}

void ActivityStreakRank::ResetShowProgress()
{
    ShowAddProgress = 0;
    SaveToLocal();
}

bool ActivityStreakRank::AutoPop()
{
    ResumeIfEndedEarly();
    CheckInfo();
    if(!ActivityCanOpen())
        return false;
    if(FinishRewardId)
        return IsPrizeDue();
    // This is the start of the current day. The stamp changes at most once a day, and the result
    // is true just when the old stamp was 0. A waiting prize returns earlier and does not use up
    // the stamp.
    const std::int64_t midnight = TimeComponent::GetUnixTimeStampOfNextDay() - TimeComponent::day;
    if(LastStreakRankPopTime == midnight)
        return false;
    const bool isFirst = std::exchange(LastStreakRankPopTime, midnight) == 0;
    SaveToLocal();
    return isFirst;
}

bool ActivityStreakRank::SelectOpenUI()
{
    AutoPop(); // a player who opens it is invited, and joins with the next win
    SelectOpenUI(1);
    return true;
}

void ActivityStreakRank::SelectOpenUI(int type)
{
    using enum UISortingOrder;
    // This may settle the run or drop its prize, so FinishRewardId is read afterwards.
    CheckInfo();
    UpdatePlayerName();
    if(FinishRewardId)
        GameEntry::UIManager().OpenUI(StreakRankFinishUI_UIView, type);
    else if(ActivityCanShow())
    {
        const auto score = [this](int id) { return Entrant(id).Value; };
        // Equal scores count as sorted. Skipping the sort then preserves the arrows of the last
        // one.
        if(!std::ranges::is_sorted(SortedPlayerIdList, std::greater(), score)) // rivals have scored since the last sort
            SortPlayerList();
        GameEntry::UIManager().OpenUI(HasJoined() ? StreakRankUI_UIView : StreakRankOpenUI_UIView);
    }
}
