/*
 * Sells one gift offer at a time, picked from a table by the account's age, its play and pay
 * figures and whether it owns no-ads. CheckInfo starts a new period when the old one is over, and
 * TimeCountDown also picks again when no-ads ownership changes. buyInfos runs parallel to
 * breakIceInfo.RewardSetID, one flag for each set, and the two must keep the same length. A
 * purchase enters through OnPurchased, is granted and marked in ShopItem, and is then announced to
 * the screens.
 */
#include "activities/offers/ActivityBreakIce.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/Ranges.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "frame/TimeComponent.h"
#include <algorithm>

static const RegisterActivity<ActivityBreakIce> activity(LoadOrder::BreakIce);

static DataManager &Data() { return GameEntry::DataManager(); }

// ---- loading ----

void ActivityBreakIce::Load()
{
    ReadJson(PlayerSettingEnum::ActivityBreakIce, *this);
    // Taken before the countdown starts, so that TimeCountDown sees a change only when ownership
    // really changes later.
    ownedNoAd = Data().PlayerGameData.NoAd;
    SubscribeEvents();
    CheckInfo();
    Data().StartTimeCountDown(*this);
}

void ActivityBreakIce::ClampValues()
{
    ClampTime(ActivityEndTime, LastNoGoldTime, LastFailTime, LastPurchaseFailTime);
    // Flags beyond the row's sets are dropped and lacking ones are added as not bought, so that
    // one index fits both lists.
    buyInfos.resize(breakIceInfo.RewardSetID.size());
}

void ActivityBreakIce::SubscribeEvents()
{
    GameEntry::Event().Subscribe<InGameNoGoldEventArg>(*this, &ActivityBreakIce::InGameNoGoldEvent);
    GameEntry::Event().Subscribe<LevelGiveUpEventArg>(*this, &ActivityBreakIce::OnLevelFailed);
    GameEntry::Event().Subscribe<PurchaseFailEventArgs>(*this, &ActivityBreakIce::OnPurchaseFailed);
}

// ---- choosing the row ----

// The day on which the account was created is day 0. Days beyond the table repeat its rows from the first one with isLoop.
static int LifeDay()
{
    // Measures from midnight to midnight, not in hours since creation. An account created on
    // Monday at 23:00 is on day 1 by Tuesday at 01:00.
    const std::int64_t age =
        TimeComponent::GetTimeStampOfNextDay() - TimeComponent::GetTimeStampOfNextDay(Data().AnalysisData.GetCreateTime());
    // Half a day is added to round to the nearest day: 23 hours give (23 + 12) / 24 = 1, where
    // plain division would give 0.
    const int day = int((age + TimeComponent::day / 2) / TimeComponent::day); // summer time makes one day an hour shorter
    std::optional<int> loopStart;
    int lastDay = 0;
    for(const auto &[id, row] : GameEntry::ConfigManager().BreakIceInfoDic.OrEmpty())
    {
        // Ends up as the day of the last row visited, so the rows must come in rising order of
        // dataLife.
        lastDay = row.dataLife;
        if(row.isLoop && !loopStart)
            loopStart = row.dataLife;
    }
    // With rows for days 0 to 6 and the first isLoop on day 3, the cycle is 4 days: day 7 maps to
    // 3, day 10 to 6 and day 11 to 3 again. Without a loop row the whole table repeats. The lower
    // limit of 1 keeps the modulo from dividing by zero.
    const int first = loopStart.value_or(0), cycle = std::max(lastDay + 1 - first, 1);
    return day > lastDay ? first + (day - lastDay - 1) % cycle : day;
}

bool ActivityBreakIce::IsDiscontinuedInterval(const BreakIceInfo &row)
{
    return IsAtLeastAndBelow(Data().AnalysisData.GetDuring_Time(), row.Discontinued);
}

bool ActivityBreakIce::IsTotalPayInterval(const BreakIceInfo &row)
{
    // A negative total counts as nothing paid.
    return IsAtLeastAndBelow(std::max(Data().InPurchaseData.GetInPurchaseMoneyCnt_RemoveAD(), 0.f), row.totalPay);
}

// At least one day, even for the empty row, so that a failed search is not repeated at every tick.
std::int64_t ActivityBreakIce::Length() const { return std::int64_t(std::max(breakIceInfo.duration, 1)) * TimeComponent::day; }

bool ActivityBreakIce::IsOver() const
{
    const std::int64_t left = ActivityEndTime - TimeComponent::Ts();
    // A period of 3 days may have at most 3 days and 1 hour left. An end time 10 days away
    // therefore counts as over, and the offer is picked anew.
    return left < 0 || left > Length() + TimeComponent::hour; // the clock was far ahead when the offer began
}

void ActivityBreakIce::CheckInfo()
{
    if(!IsOver())
        return;
    // Set here and not in InitData, so an offer that is picked again after a no-ads change keeps
    // the day on which its period began.
    lifedata = LifeDay();
    InitData();
}

// Without a matching row there is no offer for a day.
void ActivityBreakIce::InitData()
{
    // Cleared first, so that a search without a match leaves no trace of the previous offer. The
    // first matching row wins, which makes the table's order matter.
    breakIceInfo = {};
    for(const auto &[id, row] : GameEntry::ConfigManager().BreakIceInfoDic.OrEmpty())
        if(IsLifeInterval(row) && IsDiscontinuedInterval(row) && IsTotalPayInterval(row) && row.isNoAD == Data().PlayerGameData.NoAd)
        {
            breakIceInfo = row;
            break;
        }
    activityId = breakIceInfo.id;
    buyInfos.assign(breakIceInfo.RewardSetID.size(), false);
    // Length reads the chosen row, so this must come after the search.
    ActivityEndTime = TimeComponent::Ts() + Length();
    SaveToLocal();
}

void ActivityBreakIce::TimeCountDown()
{
    if(IsOver())
    {
        CheckInfo();
        Log::Debug("ActivityBreakIceTimeUp");
        Offers::RefreshScreens("ActivityBreakIceTimeUp");
    }
    // std::exchange stores the new value while comparing it with the old, so one change is handled
    // once. Rows are matched by isNoAD, so the offer is picked again, with fresh flags and a full
    // new period.
    if(const bool ownsNoAd = Data().PlayerGameData.NoAd; std::exchange(ownedNoAd, ownsNoAd) != ownsNoAd)
    {
        InitData();
        Offers::RefreshScreens();
    }
}

// ---- state ----

int ActivityBreakIce::IsBreakIceGift() const { return !ActivityCanShow() ? -1 : IsBuyAll() ? 0 : GetSkinType(); }

bool ActivityBreakIce::ActivityRealShow() const
{
    const ActivityBase *noAd = Find(ActivityType::NoAd); // the no-ads bundle hides by itself while this offer runs
    // IsBreakIceGift gives -1 when there is no offer and 0 when everything is bought, so only a
    // positive skin number means that something is on sale.
    return IsBreakIceGift() > 0 && noAd && noAd->ActivityCanShow();
}

// Also true for an empty list, so a period without a row counts as bought out.
bool ActivityBreakIce::IsBuyAll() const { return std::count(buyInfos.begin(), buyInfos.end(), false) == 0; }
// With allBuy, the bundle is open only until the first purchase: flags of true, false, false close
// it.
bool ActivityBreakIce::CanBuyAll() const { return !breakIceInfo.allBuy || std::count(buyInfos.begin(), buyInfos.end(), true) == 0; }

int ActivityBreakIce::GetShopUIBuyID() const
{
    const int index = Offers::PickForShop({buyInfos.begin(), buyInfos.end()});
    return index < 0 ? -1 : breakIceInfo.RewardSetID[index];
}

void ActivityBreakIce::RequestPopup(std::int64_t &lastTime, bool &requested)
{
    // The limit follows the calendar, not 24 hours: a request at 23:50 does not block one at
    // 00:10.
    if(TimeComponent::GetTimeStampOfNextDay(lastTime) == TimeComponent::GetTimeStampOfNextDay()) // once a day
        return;
    // Set before SetPop, whose save then stores the time and the request together.
    lastTime = TimeComponent::Ts();
    SetPop(requested, true);
}

void ActivityBreakIce::SetPop(bool &requested, bool value)
{
    requested = value;
    SaveToLocal();
}

void ActivityBreakIce::ResetPopInfo()
{
    // The times of the last requests are kept, so a cleared pop-up cannot be requested again on
    // the same day.
    InGameNoGoldPop = FailPop = PurchaseFailPop = false;
    SaveToLocal();
}

// ---- selling ----

std::string ActivityBreakIce::TitleKey() const { return Format("破冰礼包标题{0}", GetSkinType()); }

std::optional<GiftSale> ActivityBreakIce::GetSale() const
{
    static constexpr int lookWithTags = 3;
    if(IsBreakIceGift() < 1)
        return {};
    GiftSale sale{GetSkinType(), TitleKey(), ActivityEndTime};
    for(int index = 0; index < GetRewardCount(); ++index)
    {
        const InPurchaseConfig *product = Offers::FindProduct(breakIceInfo.RewardSetID[index]);
        // With allBuy the last set is the bundle: of four sets, 0 to 2 become gifts and 3 becomes
        // buyAll. A set without a product is left out, while `index` still matches its flag in
        // buyInfos.
        if(product && breakIceInfo.allBuy && index == GetRewardCount() - 1)
            sale.buyAll = {product->id, product->discount, CanBuyAll()};
        else if(product)
            sale.gifts.push_back({product->id, GetSkinType() == lookWithTags ? product->discount : 0, CheckCanBuy(index)});
    }
    return sale;
}

std::optional<LevelOffer> ActivityBreakIce::GetShopOffer() const
{
    if(!ActivityRealShow())
        return {};
    // GetShopUIBuyID gives -1 when it finds nothing to sell, which becomes 0 here.
    return LevelOffer{.title = Offers::Translate(TitleKey()), .purchaseId = std::max(GetShopUIBuyID(), 0), .endTime = ActivityEndTime};
}

std::string ActivityBreakIce::GetOfferName(const InPurchaseConfig &product) const
{
    return InPurchaseType(product.type) == InPurchaseType::BreakIce ? Format("破冰礼包{0}", GetSkinType()) : "";
}

bool ActivityBreakIce::OnPurchased(const InPurchaseConfig &product)
{
    ShopItem(product);
    return true;
}

// A product of an earlier period is granted and marks nothing.
void ActivityBreakIce::ShopItem(const InPurchaseConfig &product)
{
    const RewardSetInfo reward = Offers::CopyRewardSet(product.RewardSetID);
    Data().AddProp(reward, OfferName::BreakIce, int(GetActivityType()));
    // An id that is not in the row makes find return the end, so the index equals the number of
    // sets and isOffered is false.
    const int index = int(std::ranges::find(breakIceInfo.RewardSetID, product.id) - breakIceInfo.RewardSetID.begin());
    const bool isOffered = index < GetRewardCount();
    if(isOffered)
    {
        buyInfos[index] = true;
        // Buying the bundle marks every set. Buying a single gift also marks the bundle, which can
        // no longer be sold: with four sets, buying index 1 gives false, true, false, true.
        // IsBuyAll thus holds once all the single gifts are bought.
        if(breakIceInfo.allBuy && index == GetRewardCount() - 1)
            buyInfos.assign(buyInfos.size(), true);
        else if(breakIceInfo.allBuy)
            buyInfos.back() = true;
        SaveToLocal();
    }
    // An open offer window is told through its own event, and the general shop notices below are
    // skipped.
    if(isOffered && isWindowShowing)
        return GameEntry::Event().FireNow(BreakIceCloseGetRewardEventArg{product.id});
    Offers::Store().ShopUIBuyOver.Fire(reward);
    Offers::RefreshScreens();
}
