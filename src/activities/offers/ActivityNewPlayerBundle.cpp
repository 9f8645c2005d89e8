/*
 * Runs an offer that starts once and has a deadline. A normal-mode win at or past the unlock level
 * fixes its start and end and schedules the first limited gift after that end. From then on
 * activityAvailable is the switch: CheckInfo clears it when time is up, a purchase clears it
 * sooner, and both go through StopActivity. Whoever opens the window must call PopWindow, since
 * the pop-up rules measure from lastCoinPopTime.
 */
#include "activities/offers/ActivityNewPlayerBundle.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Registry.h"
#include "activities/offers/ActivityFestival.h"
#include "activities/offers/ActivityLimitedGifts.h"
#include "data/player/Countdown.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"

static const RegisterActivity<ActivityNewPlayerBundle> activity(LoadOrder::NewPlayerBundle);

static DataManager &Data() { return GameEntry::DataManager(); }

void ActivityNewPlayerBundle::Load()
{
    if(!ReadJson(PlayerSettingEnum::ActivityNewPlayerBundle, *this))
        SaveToLocal();
    GameEntry::Event().Subscribe<ReFocusEventArg>(*this, &ActivityNewPlayerBundle::CheckInfo);
    GameEntry::Event().Subscribe(*this, &ActivityNewPlayerBundle::OnLevelComplete);
    GameEntry::Event().Subscribe<LevelGiveUpEventArg>(*this, &ActivityNewPlayerBundle::OnLevelGiveUpEventArg);
    Data().StartTimeCountDown(*this);
}

const InPurchaseConfig *ActivityNewPlayerBundle::GetCurNewPlayerBundleInfo()
{
    const auto products = Offers::ProductsOfType(InPurchaseType::newPlayerBundle);
    // If the table lists several such products, the last one is sold.
    return products.empty() ? nullptr : products.back();
}

bool ActivityNewPlayerBundle::IsNewPlayerBundleCanShow() { return ActivityFestival::GetEndTimeInTable() < 0; }

bool ActivityNewPlayerBundle::ActivityCanShow() const
{
    return activityAvailable && Activity::ActivityCanShow() && GetCurNewPlayerBundleInfo();
}

// ---- start and end ----

// LevelData has already counted the win.
void ActivityNewPlayerBundle::OnLevelComplete(const LevelCompleteEventArg &win)
{
    // The saved start time stays nonzero after the offer ends, so later wins cannot start it
    // again.
    if(win.GameMode == GameMode::normal && ActivityStartTime == 0 && GameEntry::ActivityManager().IsAtLevelUnlocked(GetActivityType()))
        ActivityStart();
}

void ActivityNewPlayerBundle::ActivityStart()
{
    ActivityStartTime = TimeComponent::Ts();
    ActivityEndTime = ActivityStartTime + Data().GameConfigData.NewPlayerBundleLastTime;
    activityAvailable = true;
    SaveToLocal();
    if(auto *gifts = Find<ActivityLimitedGifts>())
        gifts->FillFirstWaitingTime(ActivityEndTime);
}

void ActivityNewPlayerBundle::CheckInfo()
{
    // The whole span moves back and keeps its length: a start of 5000 and an end of 9000, seen at
    // 2000, become 2000 and 6000.
    if(const std::int64_t ahead = ActivityStartTime - TimeComponent::Ts(); activityAvailable && ahead > 0)
    {
        ActivityStartTime -= ahead; // the clock was ahead when the offer began
        ActivityEndTime -= ahead;
        SaveToLocal();
    }
    // Before the offer has begun the end time is 0 and this holds too; StopActivity then returns
    // at once because activityAvailable is false.
    if(ActivityEndTime < TimeComponent::Ts())
        StopActivity(true);
}

void ActivityNewPlayerBundle::StopActivity(bool timeUp)
{
    if(!activityAvailable)
        return;
    activityAvailable = false;
    // An expiry may be noticed late, so the earlier time counts: with an end of 9000, a check at
    // 9500 stores 9000 and a purchase at 7000 stores 7000.
    CloseTime = std::min(TimeComponent::Ts(), ActivityEndTime);
    SaveToLocal();
    Offers::RefreshScreens(timeUp ? "NewPlayerBundleTimeUp" : "");
}

// ---- pop-ups ----

ActivityNewPlayerBundle::PopReason ActivityNewPlayerBundle::CanPopWindow() const
{
    static constexpr int fewCoins = 19;
    if(!activityAvailable)
        return PopReason::NoPop;
    // The order sets the priority: the day's first pop-up comes before low coins, and low coins
    // before a lost level.
    if(!GetHasPopToday())
        return PopReason::OpenGamePop;
    if(Data().PlayerGameData.GoldCnt <= fewCoins && HasPassed(GameConfig::NewPlayerBundleCoinPopCD, lastCoinPopTime, TimeComponent::Ts()))
        return PopReason::OutOfCoinPop;
    return defeatPop ? PopReason::Defeat : PopReason::NoPop;
}

bool ActivityNewPlayerBundle::GetHasPopToday() const
{
    // Both sides are the midnight that follows a moment, so they are equal when the last opening
    // was today.
    return TimeComponent::GetTimeStampOfNextDay(lastCoinPopTime) == TimeComponent::GetTimeStampOfNextDay();
}

void ActivityNewPlayerBundle::PopWindow()
{
    lastCoinPopTime = TimeComponent::Ts();
    DefeatPop(false);
    SaveToLocal();
}

void ActivityNewPlayerBundle::OnLevelGiveUpEventArg()
{
    // The request waits until PopWindow clears it, but it is not among the saved members, so a
    // restart drops it.
    if(ActivityCanShow() && HasPassed(openInterval, lastCoinPopTime, TimeComponent::Ts()))
        DefeatPop(true);
}

// ---- selling ----

bool ActivityNewPlayerBundle::OnPurchased(const InPurchaseConfig &product)
{
    ShopItem(Offers::CopyRewardSet(product.RewardSetID));
    return true;
}

void ActivityNewPlayerBundle::ShopItem(const RewardSetInfo &reward)
{
    Data().AddProp(reward, "新手礼包", int(GetActivityType()));
    // The offer closes before the event fires, so listeners find it already unavailable.
    StopActivity(false);
    Offers::Store().ShopNewPlayerOver.Fire(reward);
}

std::optional<LevelOffer> ActivityNewPlayerBundle::GetLevelOffer() const
{
    if(!ActivityCanShow())
        return {};
    // ActivityCanShow has checked that the product exists, so the pointer below is not null.
    return LevelOffer{.kind = FailedBoxType::NewPlayer,
                      .title = Offers::Translate("新手礼包标题"),
                      .purchaseId = GetCurNewPlayerBundleInfo()->id,
                      .discount = Data().GameConfigData.NewPlayerBundlePriceOff,
                      .endTime = ActivityEndTime};
}

std::optional<UISortingOrder> ActivityNewPlayerBundle::GetOfferScreen() const { return UISortingOrder::NewPlayerBundleUIWin_UIView; }
