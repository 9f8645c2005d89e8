/*
 * Offers one personal gift at a time and moves the player along a ladder of table rows according
 * to what they buy. CheckInfo, run on each tick and on refocus, starts a gift once
 * ActivityNextTime is reached: NewLimitGifts picks a row with ChooseNextId and StartGift fills in
 * its times and products. Purchases come in through OnPurchased for the gift's own products and
 * OnAnyPurchase for others, and both lead to UpdateProduct. That method leaves State and
 * PerProductId behind for the next ChooseNextId, so they must survive until the row is chosen.
 */
#include "activities/offers/ActivityLimitedGifts.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Registry.h"
#include "activities/offers/ActivityFestival.h"
#include "activities/offers/ActivityNewPlayerBundle.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/Countdown.h"
#include "data/player/GameConfigData.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/LimitGiftInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SharedNames.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include <algorithm>

static const RegisterActivity<ActivityLimitedGifts> activity(LoadOrder::LimitedGifts);

static constexpr int topRung = 10; // rows 1 to 10 rise in price

static DataManager &Data() { return GameEntry::DataManager(); }
static const LimitGiftInfo *FindRow(int id) { return GameEntry::ConfigManager().limitGiftInfoDic.OrEmpty().Find(id); }
static std::string TitleKey(const LimitGiftInfo &row) { return Format("限时礼包{0}标题", row.lookType); }
// A row may list fewer discounts than products; the rest count as 0.
static int Discount(const LimitGiftInfo &row, int index) { return index < int(row.subDiscounts.size()) ? row.subDiscounts[index] : 0; }

// A row is priced by its first product. A missing or empty row costs 0.
static float PriceOfRow(int id)
{
    const LimitGiftInfo *row = FindRow(id);
    return row && !row->giftIDs.empty() ? Offers::PriceOf(row->giftIDs[0]) : 0;
}

static const ActivityNewPlayerBundle *ShowingNewPlayerBundle()
{
    const auto *bundle = ActivityBase::Find<ActivityNewPlayerBundle>();
    return bundle && bundle->ActivityCanShow() ? bundle : nullptr;
}

// ---- loading ----

void ActivityLimitedGifts::Load()
{
    // A record is written at once if none could be read.
    if(!ReadJson(PlayerSettingEnum::ActivityLimitGifts, *this))
        SaveToLocal();
    random.Seed(std::uint64_t(TimeComponent::Ts()));
    if(GameConfig::IsLimitGiftTest)
        StartGift(GameConfig::TestLimitGiftID, GameConfig::LimitRefreshWaitingTime);
    GameEntry::Event().Subscribe<ReFocusEventArg>(*this, &ActivityLimitedGifts::CheckInfo);
    // Purchases of products outside the gift arrive by this event, and they influence which row
    // comes next.
    GameEntry::Event().Subscribe(*this, &ActivityLimitedGifts::OnAnyPurchase);
    Data().StartTimeCountDown(*this);
}

void ActivityLimitedGifts::ClampValues()
{
    ClampTime(ActivityStartTime, ActivityEndTime, ActivityNextTime, PropUpTime);
    // InPurchaseList and PurchaseTime are used with the same index and must have equal length.
    // Added entries are 0, which means not bought.
    PurchaseTime.resize(InPurchaseList.size());
}

// ---- the ladder ----

const LimitGiftInfo *ActivityLimitedGifts::CurrentRow() const { return FindRow(CurentLimitedGiftId); }

// In these looks the last product buys all the others.
bool ActivityLimitedGifts::HasBuyAll() const { return CurrentRow() && CurrentRow()->lookType >= 6 && CurrentRow()->lookType <= 8; }

bool ActivityLimitedGifts::ActivityInShow() const
{
    const std::int64_t now = TimeComponent::Ts();
    // Both ends are inclusive. Callers such as GetSale use CurrentRow without a check after this
    // returns true. The gift also stays hidden while the new-player bundle is on show, although
    // its time keeps running.
    return ActivityStartTime <= now && now <= ActivityEndTime && State != LimitedState::BoughtOut && !InPurchaseList.empty() &&
           CurrentRow() && Activity::ActivityCanShow() && !ShowingNewPlayerBundle();
}

ActivityFace ActivityLimitedGifts::Face() const
{
    return {.endTime = ActivityEndTime, .discount = Format("{0}%", CurrentRow() ? CurrentRow()->mainDiscount : 0)};
}

bool ActivityLimitedGifts::IsNewLimitGifts() const
{
    const std::int64_t now = TimeComponent::Ts();
    // A fresh record has ActivityNextTime 0 and is due immediately. A start that lies in the
    // future, as after the clock is set back, also makes a new gift due, as the stored times no
    // longer fit.
    return (ActivityNextTime <= now || BeganInFuture(ActivityStartTime, now)) && Activity::ActivityCanShow();
}

void ActivityLimitedGifts::CheckInfo()
{
    if(!IsNewLimitGifts())
        return;
    // An ActivityNextTime of 0 means that no gift has been scheduled yet. In that case the first
    // one waits for the new-player bundle to end; once a time is set, this branch is not taken
    // again.
    if(const ActivityNewPlayerBundle *bundle = ShowingNewPlayerBundle(); bundle && ActivityNextTime == 0)
        FillFirstWaitingTime(bundle->ActivityEndTime);
    else
        NewLimitGifts();
}

void ActivityLimitedGifts::TimeCountDown()
{
    // Goes first because it may start a new gift, which clears IsTimeUp and moves the end time
    // ahead.
    CheckInfo();
    // IsTimeUp makes the expiry a single event per gift. An end time of 0 means there was no gift,
    // and a gift that was bought out did not expire.
    if(IsTimeUp || ActivityEndTime < 1 || ActivityEndTime >= TimeComponent::Ts() || State == LimitedState::BoughtOut)
        return;
    IsTimeUp = true;
    SaveToLocal();
    Log::Debug("ActivityLimitedGifts ActivityLimitedGiftsTimeUp");
    Offers::RefreshScreens("ActivityLimitedGiftsTimeUp");
}

void ActivityLimitedGifts::NewLimitGifts()
{
    const bool wasBought = State == LimitedState::BoughtOut || State == LimitedState::PartlyBought,
               isTest = State == LimitedState::TestStart;
    // This pause follows the gift about to start, but its length depends on how the previous one
    // ended. After a test start it is 1000 times the usual waiting time.
    const std::int64_t pause =
        wasBought ? GameConfig::LimitAfterBuyLimitGiftsSeconds : GameConfig::LimitRefreshWaitingTime * (isTest ? 1000 : 1);
    // The row is chosen before StartGift runs, which resets PerProductId. On failure State and
    // times stay as they are, so the next check tries again.
    if(!StartGift(ChooseNextId(), pause))
        return;
    State = isTest ? LimitedState::NoGiftYet : LimitedState::Unbought;
    SaveToLocal();
    Offers::RefreshScreens();
}

// If the current row has left the table, the ladder starts afresh.
int ActivityLimitedGifts::ChooseNextId()
{
    const LimitGiftInfo *row = CurrentRow();
    if(row && (State == LimitedState::BoughtOut || State == LimitedState::PartlyBought))
        return row->giftIDs.size() > 1 && PerProductId == row->giftIDs[0] ? row->id : row->levelUpID;
    if(row && State == LimitedState::Unbought)
        return row->levelDownIDs.empty() ? 0 : random.Pick(row->levelDownIDs);
    if(State == LimitedState::TestStart)
        return 1;
    if(State == LimitedState::BoughtSomethingElse)
    {
        // Takes the first of rows 1 to 9 that costs more than the product bought elsewhere. If the
        // first rows cost 0.99, 1.99 and 4.99, a purchase of 1.99 leads to row 3. If none is
        // dearer, or the product is unknown, the top rung is used.
        for(int id = 1; id < topRung && Offers::FindProduct(PerProductId); ++id)
            if(PriceOfRow(id) > Offers::PriceOf(PerProductId))
                return id;
        return topRung;
    }
    // Reached when there is no gift result to build on. The stored highest price comes first, then
    // the average purchase, and without either the configured default row.
    const float dearest = Data().AnalysisData.Inapp_Last_One_Max, usual = dearest > 0 ? dearest : Offers::AveragePurchase();
    return usual > 0 ? GetNearestId(usual) : Data().GameConfigData.LimitGiftsIDDefault;
}

int ActivityLimitedGifts::GetNearestId(float price)
{
    int nearest = 1;
    // Starting at the price itself admits only rows that cost less than twice as much. For a price
    // of 3, a row at 1.99 is too cheap and 9.99 too far, so 4.99 is taken. If no row fits, the
    // result is row 1.
    float best = price;
    for(int id = 1; id < int(GameEntry::ConfigManager().limitGiftInfoDic.OrEmpty().Size()); ++id)
        if(const float distance = PriceOfRow(id) - price; distance >= 0 && distance < best)
        {
            nearest = id;
            best = distance;
        }
    return nearest;
}

// Returns false, and changes nothing, if the tables do not describe this gift.
bool ActivityLimitedGifts::StartGift(int id, std::int64_t pauseAfter)
{
    const LimitGiftInfo *row = FindRow(id);
    // All products are checked before any field changes, because InitRewardInfo uses FindProduct
    // without testing its result.
    if(!row || row->giftIDs.empty() || !std::ranges::all_of(row->giftIDs, Offers::FindProduct))
    {
        // A bad row is met again on later checks, so the error is logged only the first time.
        if(!std::exchange(hasLoggedBadRow, true))
            Log::Error("LimitGiftInfo: row {0}, which follows row {1}, is missing or has unknown products", id, CurentLimitedGiftId);
        return false;
    }
    CurentLimitedGiftId = id;
    ActivityStartTime = TimeComponent::Ts();
    // A gift started at 1000 with a duration of 600 and a pause of 300 ends at 1600, and the next
    // one is due at 1900.
    ActivityEndTime = ActivityStartTime + row->duration;
    ActivityNextTime = ActivityEndTime + pauseAfter;
    PerProductId = FestivalId = 0;
    IsTimeUp = InFestival = false;
    // Needs the new CurentLimitedGiftId, since it reads the products from CurrentRow. Setting
    // State and saving are left to the caller.
    InitRewardInfo();
    return true;
}

void ActivityLimitedGifts::InitRewardInfo()
{
    InPurchaseList.clear();
    for(const int id : CurrentRow()->giftIDs)
        InPurchaseList.push_back(*Offers::FindProduct(id));
    // One 0 for each product: nothing in the new gift has been bought.
    PurchaseTime.assign(InPurchaseList.size(), 0);
}

void ActivityLimitedGifts::FillFirstWaitingTime(std::int64_t endTime)
{
    // Start and end are both now, so no gift is on sale while waiting, and the start is not in the
    // future, which would make a gift due at once.
    ActivityStartTime = ActivityEndTime = TimeComponent::Ts();
    State = LimitedState::NoGiftYet;
    FillWaitingTime(endTime);
}

void ActivityLimitedGifts::FillWaitingTime(std::int64_t endTime)
{
    ActivityNextTime = endTime + GameConfig::LimitRefreshWaitingTime;
    SaveToLocal();
}

// ---- pausing for a festival ----

bool ActivityLimitedGifts::IsFestivalTime()
{
    const auto *festival = Find<ActivityFestival>();
    const std::int64_t now = TimeComponent::Ts(), finalEnd = festival ? festival->festivalBundleFinalEndTime : 0;
    // Gifts resume one festival pause after the last festival stage. With a final end of 1000 and
    // a pause of 200, that is 1200.
    const std::int64_t resume = finalEnd + Data().GameConfigData.FestivalBundlePopCD;
    for(const FestivalInfoDecorator &row : ActivityFestival::GetFestivals())
    {
        // A festival counts from some time before its start, and until the later of the table's
        // end and the player's own final end.
        const bool isNear = row.startTime - GameConfig::LimitRefreshBeforeEnd < now && now < std::max(row.endTime, finalEnd);
        if(row.festivalInfo->id != FestivalId && isNear)
        {
            // The row is noted so that the following calls recognise it and go on to the test for
            // its end.
            InFestival = true;
            FestivalId = row.festivalInfo->id;
            if(finalEnd > now)
                ActivityNextTime = resume;
            break;
        }
        if(row.festivalInfo->id != FestivalId || !InFestival)
            continue;
        // Still within the festival or the pause after it, so InFestival stays true.
        if(now < resume)
            break;
        // The festival and its pause are over. The next gift is dated from the resume time, which
        // has already been reached, so it is due at once.
        ActivityNextTime = resume;
        ActivityEndTime = finalEnd;
        InFestival = false;
        FestivalId = 0;
    }
    return InFestival;
}

void ActivityLimitedGifts::FestivalEnd(std::int64_t festivalBundleFinalEndTime)
{
    const auto *festival = Find<ActivityFestival>();
    ActivityEndTime = festivalBundleFinalEndTime - Data().GameConfigData.FestivalBundlePopCD;
    InFestival = false;
    // Keeping the id of the festival's row stops IsFestivalTime from entering the same festival
    // again: with InFestival false, it skips a row that is already noted.
    FestivalId = festival ? festival->GetActivityOpenInfo() : 0;
    UpdateFestivalEndTime(festivalBundleFinalEndTime);
}

void ActivityLimitedGifts::UpdateFestivalEndTime(std::int64_t festivalBundleFinalEndTime)
{
    ActivityNextTime = festivalBundleFinalEndTime;
    SaveToLocal();
}

// ---- offering ----

std::optional<GiftSale> ActivityLimitedGifts::GetSale() const
{
    if(!ActivityInShow())
        return {};
    const LimitGiftInfo &row = *CurrentRow();
    GiftSale sale{row.lookType, TitleKey(row), ActivityEndTime};
    const int count = int(InPurchaseList.size());
    // In the looks with a buy-all product the last entry goes to buyAll and the single gifts get
    // no discount tag. In other looks each product is listed with its own discount.
    for(int index = 0; index < count; ++index)
        if(const InPurchaseConfig &product = InPurchaseList[index]; HasBuyAll() && index == count - 1)
            sale.buyAll = {product.id, product.discount, CheckCanBuy(index)};
        else
            sale.gifts.push_back({product.id, HasBuyAll() ? 0 : Discount(row, index), CheckCanBuy(index)});
    return sale;
}

// The index also applies to PurchaseTime, so -1 must be ruled out before it is used there.
int ActivityLimitedGifts::GetRewardIndex(const InPurchaseConfig &product) const
{
    const auto found = std::ranges::find(InPurchaseList, product.id, &InPurchaseConfig::id);
    return found == InPurchaseList.end() ? -1 : int(found - InPurchaseList.begin());
}

int ActivityLimitedGifts::GetRewardId(int index) const
{
    // The at call throws for an index outside the list. The reward set is read from the product
    // table, not from the copy in InPurchaseList.
    const InPurchaseConfig *product = Offers::FindProduct(InPurchaseList.at(std::size_t(index)).id);
    return product ? product->RewardSetID : 0;
}

bool ActivityLimitedGifts::CheckCanBuy(int index) const
{
    const std::int64_t now = TimeComponent::Ts();
    const ActivityTimeInfo *period = GameEntry::ActivityManager().Current(GetActivityType());
    // A product is open if its last purchase lies before the current period; 0, for never bought,
    // passes for a period with a positive start. Without a period nothing can be bought.
    return period && ActivityStartTime <= now && now <= ActivityEndTime && index >= 0 && index < int(PurchaseTime.size()) &&
           PurchaseTime[index] < period->StartTime;
}

int ActivityLimitedGifts::GetFailedUIBuyID() const
{
    const int count = int(PurchaseTime.size()), firstUnbought = int(std::ranges::find(PurchaseTime, 0) - PurchaseTime.begin());
    // A gift of four that is still untouched features its last product.
    if(count == 4 && std::ranges::count(PurchaseTime, 0) == count)
        return InPurchaseList[3].id;
    // Otherwise the first unbought single is featured: for four products with times {t, 0, 0, t}
    // that is index 1. Only the first three of four count as singles. A gift of three, or of more
    // than four, gives -1, as does one with no single left.
    const int singles = count == 4 ? 3 : count <= 2 ? count : 0;
    return firstUnbought < singles ? InPurchaseList[firstUnbought].id : -1;
}

int ActivityLimitedGifts::GetShopUIBuyID() const
{
    const int index = Offers::PickForShop({PurchaseTime.begin(), PurchaseTime.end()});
    return index < 0 ? -1 : InPurchaseList[index].id;
}

std::optional<LevelOffer> ActivityLimitedGifts::OfferOf(int productId) const
{
    if(!ActivityInShow())
        return {};
    return LevelOffer{.kind = FailedBoxType::Time,
                      .title = Offers::Translate(TitleKey(*CurrentRow())),
                      .purchaseId = productId,
                      .discount = Discount(*CurrentRow(), 0),
                      .endTime = ActivityEndTime};
}

std::vector<int> ActivityLimitedGifts::GetOfferedPurchases() const
{
    std::vector<int> ids;
    if(ActivityInShow())
        for(const InPurchaseConfig &product : InPurchaseList)
            ids.push_back(product.id);
    return ids;
}

std::optional<UISortingOrder> ActivityLimitedGifts::GetOfferScreen() const { return UISortingOrder::LimitGiftUI_UIView; }

std::string ActivityLimitedGifts::GetOfferName(const InPurchaseConfig &product) const
{
    return ContainsId(product) ? Format("限时礼包{0}", CurentLimitedGiftId) : "";
}

bool ActivityLimitedGifts::CanAutoPopUp() const
{
    // The cooldown is measured from this separate setting, not from PropUpTime.
    const std::int64_t last = GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::LastLimitGiftPopUpTime);
    return ActivityCanShow() && HasPassed(GameConfig::LimitGiftsActivityTipCD, last, TimeComponent::Ts());
}

void ActivityLimitedGifts::SetPropUpTime()
{
    PropUpTime = TimeComponent::Ts();
    SaveToLocal();
}

// ---- purchases ----

// The store grants products that are not, or no longer, part of the gift.
bool ActivityLimitedGifts::OnPurchased(const InPurchaseConfig &product)
{
    if(!ContainsId(product))
        return false;
    // Must come before UpdateProduct, which counts the zeros left in PurchaseTime to tell a partly
    // bought gift from a finished one.
    ShopItem(product);
    UpdateProduct(product);
    return true;
}

void ActivityLimitedGifts::OnAnyPurchase(const PurchaseEventArg &purchase)
{
    const InPurchaseConfig *product = Offers::FindProduct(purchase.InPurchaseConfigID);
    // The gift's own products are left out because OnPurchased already reports them to
    // UpdateProduct.
    if(purchase.statusCode == 1 && purchase.trackEvent == 1 && product && !ContainsId(*product))
        UpdateProduct(*product);
}

void ActivityLimitedGifts::ShopItem(const InPurchaseConfig &product)
{
    const RewardSetInfo reward = Offers::CopyRewardSet(product.RewardSetID);
    Data().AddProp(reward, OfferName::LimitedGift, int(GetActivityType()));
    const int index = GetRewardIndex(product);
    const std::int64_t now = TimeComponent::Ts();
    // The product must be in the gift, as an index of -1 would reach outside the list. OnPurchased
    // checks this first.
    PurchaseTime[index] = now;
    // Buying the last of four marks all four as bought. Buying the one at index 1 gives {0, t, 0,
    // t}: the other singles stay open, but the product that buys everything is closed.
    if(HasBuyAll() && index == int(PurchaseTime.size()) - 1)
        std::ranges::fill(PurchaseTime, now);
    else if(HasBuyAll())
        PurchaseTime.back() = now;
    // The purchase is stored before the event handlers run.
    SaveToLocal();

    if(isWindowShowing)
        GameEntry::Event().FireNow(CloseGetRewardEventArg{index});
    else
        Offers::Store().ShopUIBuyOver.Fire(reward);
}

void ActivityLimitedGifts::UpdateProduct(const InPurchaseConfig &product)
{
    // After the gift is bought out, later purchases do not change PerProductId, so the purchase
    // that finished it decides the next row.
    if(State == LimitedState::BoughtOut)
        return;
    if(State == LimitedState::NoGiftYet) // buying the new-player bundle brings the first gift forward, except during a festival
    {
        const auto *bundle = Find<ActivityNewPlayerBundle>();
        if(InPurchaseType(product.type) != InPurchaseType::newPlayerBundle || !bundle || bundle->CloseTime == 0 ||
           ActivityFestival::GetEndTimeInTable() >= 0)
            return;
        // The wait is counted from the moment the bundle closed. A CloseTime of 1000 gives an end
        // of 999, and the next gift follows one waiting time later.
        ActivityEndTime = bundle->CloseTime - 1;
        FillWaitingTime(ActivityEndTime);
        return Offers::RefreshScreens();
    }

    PerProductId = product.id;
    // Such a purchase steers the choice of the next row but leaves the end time alone, so the
    // current gift stays on sale.
    if(!ContainsId(product))
        State = LimitedState::BoughtSomethingElse;
    else if(HasBuyAll() && std::ranges::count(PurchaseTime, 0) > 0 && TimeComponent::Ts() <= ActivityEndTime)
        State = LimitedState::PartlyBought;
    else
    {
        // In looks without a buy-all product, a single purchase is enough to get here. The gift
        // ends now, and the next one is due after the shorter or longer pause set for purchases,
        // counted from this moment.
        State = LimitedState::BoughtOut;
        ActivityEndTime = TimeComponent::Ts();
        ActivityNextTime = ActivityEndTime + GameConfig::LimitAfterBuyLimitGiftsSeconds;
    }
    SaveToLocal();
}
