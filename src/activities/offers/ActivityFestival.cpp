/*
 * Runs a festival's bundle offer in timed stages. Each tick, TimeCountDown asks
 * IsNewFestivalBundle whether a stage is due, lets CheckInfo reset the record if the festival type
 * has changed, and has AddFestivalStage open the next stage, whose products SetFestivalRewardsInfo
 * appends to festivalRewards. Purchases enter through OnPurchased, which grants the goods and may
 * close the stage early through UpdateProduct. The steps share the saved timestamps, and the order
 * matters: the type must be settled before a stage is added, and the stage number before its
 * products are chosen.
 */
#include "activities/offers/ActivityFestival.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/AnalysisData.h"
#include "data/player/Countdown.h"
#include "data/player/GameConfigData.h"
#include "data/tables/FestivalBundleInfo.h"
#include "data/tables/FestivalInfo.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SharedNames.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include <algorithm>
#include <charconv>

static const RegisterActivity<ActivityFestival> activity(LoadOrder::Festival);

static constexpr const char *timeUp = "ActivityFestivalTimeUp";
static constexpr float priceStep = 0.5f, startPriceWithoutPurchases = 2.99f;

static const GameConfigData &Settings() { return GameEntry::DataManager().GameConfigData; }
// Both ends are exclusive: a row is not yet open in its start second and is already closed in its
// end second.
static bool IsOpen(const FestivalInfoDecorator &row) { return row.startTime < TimeComponent::Ts() && TimeComponent::Ts() < row.endTime; }
// Stages count from 1 but columns from 0. With the column {3, 1}, stage 2 gives 1, while stage 0
// and stage 3 give 0, which callers read as "no such stage".
static int OfStage(const std::vector<int> &column, int stage) { return stage >= 1 && stage <= int(column.size()) ? column[stage - 1] : 0; }

// The lowest and the highest price among the products.
static std::pair<float, float> PriceRange(const std::vector<int> &products)
{
    // minmax must not be given an empty range. No products yields the prices 0 and 0.
    if(products.empty())
        return {};
    // The projection compares by price but the results are product ids, so the prices are looked
    // up once more.
    const auto [cheapest, dearest] = std::ranges::minmax(products, {}, Offers::PriceOf);
    return {Offers::PriceOf(cheapest), Offers::PriceOf(dearest)};
}

// ---- loading ----

void ActivityFestival::Load()
{
    // A start time in the future has to be dropped before CheckInfo runs, since the final end time
    // is computed from it.
    ReadJson(PlayerSettingEnum::ActivityFestival, *this);
    LeaveFutureFestival();
    CheckInfo();
    SaveToLocal();
    GameEntry::DataManager().StartTimeCountDown(*this);
}

// Handles a clock that now reads earlier than the moment the player entered. Clearing festivalType
// makes an open row look like a new festival, and a final end of 0 means "not fixed yet". The
// stage and the product lists stay until CheckInfo starts the new record.
void ActivityFestival::LeaveFutureFestival()
{
    if(!BeganInFuture(bundlePropTime, TimeComponent::Ts()))
        return;
    festivalType = festivalIndex = 0;
    bundlePropTime = festivalBundleNextTime = festivalBundleEndTime = festivalBundleFinalEndTime = 0;
}

void ActivityFestival::ClampValues()
{
    // GetFestivalBundleReward loops up to the stage number, so this bound limits its work too.
    ClampTo(festivalStage, 0, 1000);
    ClampTo(buyCount, 0, 1000);
    ClampTime(bundlePropTime, festivalBundleNextTime, festivalBundleEndTime, festivalBundleFinalEndTime, PropUpTime);
}

// ---- the calendar ----

const std::vector<FestivalInfoDecorator> &ActivityFestival::GetFestivals() { return GameEntry::ConfigManager().GetFestivalSales(); }

// If several rows are open at once, the first in table order decides.
std::int64_t ActivityFestival::GetEndTimeInTable()
{
    for(const FestivalInfoDecorator &row : GetFestivals())
        if(IsOpen(row))
            return row.endTime;
    return -1;
}

// Once the player's offer has ended, only another row can take over.
int ActivityFestival::GetActivityOpenInfo() const
{
    // A final end of 0 means that no offer was ever fixed, so it does not count as ended.
    const bool hasEnded = festivalBundleFinalEndTime != 0 && festivalBundleFinalEndTime < TimeComponent::Ts();
    for(const FestivalInfoDecorator &row : GetFestivals())
        if(IsOpen(row) && (!hasEnded || row.festivalInfo->id != festivalIndex))
            return row.festivalInfo->id;
    // With no suitable open row the player's own row stays chosen. This keeps the type and
    // products of a stage available when it outlasts its row in the table.
    return festivalIndex;
}

// Null if the id is 0 or has left the table, so callers check the result or rely on an earlier
// check.
const FestivalInfo *ActivityFestival::ChosenRow() const
{
    return GameEntry::ConfigManager().festivalInfoDic.OrEmpty().Find(GetActivityOpenInfo());
}

// The later of the table's end and the player's final end counts. If the row ends at 1000 and the
// final end is 1300, it is still festival time at 1100.
bool ActivityFestival::NotFestivalTime() const
{
    const std::int64_t now = TimeComponent::Ts();
    const int chosen = GetActivityOpenInfo();
    return std::ranges::none_of(GetFestivals(), [&](const FestivalInfoDecorator &row) {
        return row.festivalInfo->id == chosen && row.startTime < now && now < std::max(row.endTime, festivalBundleFinalEndTime);
    });
}

bool ActivityFestival::FestivalIsEnd() const { return !ActivityCanShow() && TimeComponent::Ts() >= festivalBundleFinalEndTime; }

void ActivityFestival::SetActivityEnd(std::int64_t ts)
{
    SetFinalEndTime(ts - 10);
    Offers::RefreshScreens("ActivityFestivalTimeEnd");
}

// Writes the record only when the value really changes, because IsNewFestivalBundle can call this
// again and again with the same time.
void ActivityFestival::SetFinalEndTime(std::int64_t time)
{
    if(std::exchange(festivalBundleFinalEndTime, time) != time)
        SaveToLocal();
}

bool ActivityFestival::ActivityCanShow() const
{
    // The earlier end wins, so moving only the final end time forward also closes a running stage.
    // Before the first stage the stage end is 0, which hides the offer.
    if(std::min(festivalBundleEndTime, festivalBundleFinalEndTime) < TimeComponent::Ts() || !Activity::ActivityCanShow())
        return false;
    // A stage that is bought out has buyCount equal to its count and disappears. One whose
    // products are all unknown is not shown either.
    return !NotFestivalTime() && buyCount < GetFestivalBundleCount() &&
           std::ranges::any_of(GetFestivalBundleReward(0), Offers::FindProduct);
}

ActivityFace ActivityFestival::Face() const { return {.endTime = festivalBundleEndTime, .theme = festivalType, .discount = GetBtnOff()}; }

// ---- stages ----

void ActivityFestival::TimeCountDown()
{
    LeaveFutureFestival();
    // The order of the operands matters: IsNewFestivalBundle can change the final end time, so it
    // is not asked while a stage is still running.
    if(festivalBundleEndTime < TimeComponent::Ts() && IsNewFestivalBundle())
    {
        // CheckInfo must come first. AddFestivalStage refuses a row whose type differs from
        // festivalType, and CheckInfo is what brings the two into line.
        CheckInfo();
        AddFestivalStage();
        Offers::RefreshScreens(timeUp);
        GameEntry::Event().Fire(ReFocusEventArg{});
    }
    // The exchange stores the new state and returns the old one, so the screens are refreshed
    // once, on the tick when the offer vanishes.
    const bool shows = ActivityCanShow();
    if(std::exchange(wasShowing, shows) && !shows)
        Offers::RefreshScreens(timeUp);
}

// A new record needs two calls: the first fixes the final end time, the second reports the first stage.
bool ActivityFestival::IsNewFestivalBundle()
{
    bool isRunning = false;
    for(const FestivalInfoDecorator &row : GetFestivals())
    {
        if(!IsOpen(row))
            continue;
        // The old value is kept because SetFinalEndTime may replace it below, and the tests for a
        // running offer must use the value from before this call.
        const std::int64_t finalEnd = festivalBundleFinalEndTime;
        // Someone who entered late still gets a full stage. If the row ends at 1000, the player
        // entered at 900 and a stage lasts 300, the final end becomes 1200.
        const std::int64_t newEnd = std::max(row.endTime, bundlePropTime + Settings().FestivalBundleLastTime);
        // A final end before the row's own end marks an offer that is finished. For the same
        // festival type this blocks further stages; for another type it is left over from an older
        // offer and is replaced.
        const bool isOver = finalEnd != 0 && finalEnd < row.endTime;
        if(row.festivalInfo->FestivalType != festivalType) // the player has not entered this festival yet
        {
            SetFinalEndTime(newEnd);
            if(isOver)
                return true;
            isRunning |= finalEnd == row.endTime;
        }
        else if(!isOver && festivalStage < int(row.festivalInfo->Bundles.size()))
        {
            if(finalEnd <= row.endTime)
                SetFinalEndTime(newEnd);
            isRunning |= finalEnd >= row.endTime;
        }
    }
    const std::int64_t now = TimeComponent::Ts();
    // The pause between stages is enforced here: nothing is due until festivalBundleNextTime has
    // passed.
    return isRunning && festivalBundleNextTime < now && now < festivalBundleFinalEndTime && Activity::ActivityCanShow();
}

// Rows are compared by type, not by id, so another row of the same FestivalType continues the old
// record with its stage number and products. A reset leaves the stage at 0; AddFestivalStage then
// makes it 1.
void ActivityFestival::CheckInfo()
{
    const FestivalInfo *row = IsNewFestivalBundle() ? ChosenRow() : nullptr;
    if(!row || row->FestivalType == festivalType)
        return;
    festivalIndex = row->id;
    festivalType = row->FestivalType;
    festivalStage = buyCount = 0;
    festivalRewards.clear();
    buyBundles.clear();
    bundlePropTime = TimeComponent::Ts();
    SaveToLocal();
}

// Does nothing if the row is missing, has another type or has no stage left, or if the whole offer
// has ended.
void ActivityFestival::AddFestivalStage()
{
    const std::int64_t now = TimeComponent::Ts();
    const FestivalInfo *row = ChosenRow();
    if(!row || row->FestivalType != festivalType || festivalBundleFinalEndTime < now || festivalStage >= int(row->Bundles.size()))
        return;
    festivalIndex = row->id;
    ++festivalStage;
    // Must be read before buyBundles is cleared, as it records whether the stage that just ended
    // sold anything. SetFestivalRewardsInfo sets the new prices by it.
    isbuy = !buyBundles.empty();
    buyBundles.clear();
    buyCount = 0;

    // With a stage length of 100 and a pause of 50, a stage opened at 1000 ends at 1100 and the
    // next may start after 1150.
    festivalBundleEndTime = now + Settings().FestivalBundleLastTime;
    festivalBundleNextTime = festivalBundleEndTime + Settings().FestivalBundlePopCD;
    const std::int64_t tableEnd = GetEndTimeInTable();
    if(festivalStage == int(row->Bundles.size()) || (tableEnd != -1 && tableEnd < festivalBundleEndTime))
        festivalBundleFinalEndTime = festivalBundleEndTime; // a stage may outlast the festival
    // Comes after the stage number and isbuy are updated, since the choice of products reads both.
    SetFestivalRewardsInfo();
    SaveToLocal();
}

int ActivityFestival::GetFestivalBundleType() const
{
    const FestivalInfo *row = ChosenRow();
    return row ? OfStage(row->BundlesType, festivalStage) : 0;
}

int ActivityFestival::GetFestivalBundleCount() const
{
    const FestivalInfo *row = ChosenRow();
    return row ? OfStage(row->Bundles, festivalStage) : 0;
}

bool ActivityFestival::GetFestivalBundleInfo(int type)
{
    for(const auto &[id, group] : GameEntry::ConfigManager().FestivalBundleInfoDic.OrEmpty())
        if(group.BundlesType == type)
            return true;
    return false;
}

std::vector<int> ActivityFestival::GetFestivalBundleReward(int pre) const
{
    const FestivalInfo *row = ChosenRow();
    if(!row)
        return {};
    // Stages are not marked in festivalRewards, so the start is found by adding up the sizes of
    // the stages before it. If stage 1 was a group of 3, it takes 3 + 1 entries and stage 2 starts
    // at index 4. The clamp covers a list shorter than the table suggests.
    int skipped = 0;
    for(int stage = 1; stage < festivalStage - pre; ++stage)
        skipped += OfStage(row->Bundles, stage) + (GetFestivalBundleInfo(OfStage(row->BundlesType, stage)) ? 1 : 0);
    return {festivalRewards.begin() + std::clamp(skipped, 0, int(festivalRewards.size())), festivalRewards.end()};
}

// ---- choosing the products ----

static float StartPrice()
{
    // The higher of the two figures is used, plus one step: a highest figure of 4.99 starts the
    // search at 5.49.
    const float usual = std::max(GameEntry::DataManager().AnalysisData.Inapp_Last_One_Max, Offers::AveragePurchase());
    return usual > 0 ? usual + priceStep : startPriceWithoutPurchases;
}

// `prices` must not be empty.
static std::size_t ClosestIndex(const std::vector<float> &prices, float price, bool isMax)
{
    // The search stops before the last element, so the last one is the result when nothing is dear
    // enough. With {0.99, 2.99, 4.99}, a price of 2.50 gives index 1 and 5.49 gives index 2. The
    // list is taken in its given order, not sorted.
    if(isMax)
        return std::size_t(std::find_if(prices.begin(), prices.end() - 1, [price](float one) { return one >= price; }) - prices.begin());
    // The comparison is strict: with {0.99, 2.99, 4.99}, a price of 4.99 gives index 1. If nothing
    // is below the price, the cheapest is taken.
    for(std::size_t index = prices.size(); index-- > 0;)
        if(prices[index] < price)
            return index;
    return std::size_t(std::ranges::min_element(prices) - prices.begin());
}

void ActivityFestival::SetFestivalRewardsInfo()
{
    const bool isFirst = festivalStage == 1, isGroup = GetFestivalBundleInfo(GetFestivalBundleType());
    // The new stage has no entries yet, so asking for one stage back yields just the products of
    // the previous stage. In the first stage the list is empty and the price comes from StartPrice
    // instead.
    const auto [lowest, highest] = PriceRange(GetFestivalBundleReward(1));
    // Say the previous stage cost 1.99 to 4.99. After a purchase the target is 5.49; without one
    // it is 1.99 for a group and 1.49 for single products.
    const float price = isFirst ? StartPrice() : isbuy ? highest + priceStep : isGroup ? lowest : lowest - priceStep;
    const int count = std::max(GetFestivalBundleCount(), 0);
    if(isGroup)
    {
        // GetFestivalBundleReward counts on exactly count + 1 entries here, so a short group is
        // filled up with 0 and a long one is cut.
        std::vector<int> group = GetClosestRewardGroup(price, isFirst || isbuy);
        group.resize(std::size_t(count) + 1); // later stages are found by position
        festivalRewards.insert(festivalRewards.end(), group.begin(), group.end());
        return;
    }
    // Each product starts from the price of the one before: a step dearer after a purchase,
    // otherwise strictly cheaper where possible. An entry is added even when the search finds
    // nothing and returns 0, which keeps the positions right.
    for(int index = 0; index < count; ++index)
        festivalRewards.push_back(index == 0 ? GetClosestReward(price, isFirst || isbuy)
                                             : GetClosestReward(Offers::PriceOf(festivalRewards.back()) + (isbuy ? priceStep : 0), isbuy));
}

int ActivityFestival::GetClosestReward(float price, bool isMax) const
{
    const FestivalInfo *row = ChosenRow();
    if(!row || row->BundlesRange.size() < 2)
        return 0;
    // Holds what has already been picked for the stage being filled, so one stage does not offer a
    // product twice. Products of earlier stages may return.
    const std::vector<int> taken = GetFestivalBundleReward(0);
    std::vector<int> ids;
    std::vector<float> prices;
    for(const InPurchaseConfig *product : Offers::ProductsOfType(InPurchaseType::FestivalBundle))
        if(product->id >= row->BundlesRange[0] && product->id <= row->BundlesRange[1] && !std::ranges::count(taken, product->id))
        {
            ids.push_back(product->id);
            prices.push_back(Offers::PriceOf(product->id));
        }
    return ids.empty() ? 0 : ids[ClosestIndex(prices, price, isMax)];
}

std::vector<int> ActivityFestival::GetClosestRewardGroup(float price, bool isMax) const
{
    const int type = GetFestivalBundleType();
    std::vector<std::vector<int>> groups;
    std::vector<float> floors;
    for(const auto &[id, group] : GameEntry::ConfigManager().FestivalBundleInfoDic.OrEmpty())
        if(group.BundlesType == type)
        {
            groups.push_back(group.BundleGroup);
            // A group is judged by its cheapest product.
            floors.push_back(PriceRange(group.BundleGroup).first);
        }
    return groups.empty() ? std::vector<int>() : groups[ClosestIndex(floors, price, isMax)];
}

// ---- selling ----

std::optional<GiftSale> ActivityFestival::GetSale() const
{
    if(!ActivityCanShow())
        return {};
    const int count = GetFestivalBundleCount();
    GiftSale sale{GetFestivalBundleType(), count > 1 ? "Party gifts" : "Party gift", festivalBundleEndTime};
    std::vector<int> ids = GetFestivalBundleReward(0);
    // Unknown ids have to go before the loop, which uses the result of FindProduct without a
    // check.
    std::erase_if(ids, [](int id) { return !Offers::FindProduct(id); });
    // Sorting by price puts the product that buys the whole group behind the singles: in a group
    // of 3 it is at position 3 and becomes buyAll. It can be bought only while nothing else in the
    // stage has been.
    std::ranges::stable_sort(ids, {}, Offers::PriceOf);
    for(const int id : ids)
    {
        const int discount = Offers::FindProduct(id)->discount, position = int(sale.gifts.size());
        if(position < count) // of three gifts only the last has a tag
            sale.gifts.push_back({id, count < 3 || position == 2 ? discount : 0, CheckCanBuy(id)});
        else
            sale.buyAll = {id, discount, buyBundles.empty()};
    }
    return sale;
}

bool ActivityFestival::CheckCanBuy(int productId) const { return !std::ranges::count(buyBundles, productId); }

std::string ActivityFestival::GetBtnOff() const
{
    int largest = 0;
    for(const int id : GetFestivalBundleReward(0))
        if(const InPurchaseConfig *product = Offers::FindProduct(id))
            largest = std::max(largest, product->discount);
    return Format("{0}%", largest);
}

int ActivityFestival::GetModel() const
{
    int model = 0;
    // The column is text. from_chars leaves the 0 in place if it does not start with a number.
    if(const FestivalInfo *row = ChosenRow())
        std::from_chars(row->BundlesModel.data(), row->BundlesModel.data() + row->BundlesModel.size(), model);
    return model;
}

bool ActivityFestival::CanAutoPopUp() const
{
    const std::int64_t last = GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::LastFestivalPopUpTime);
    return ActivityCanShow() && HasPassed(GameConfig::LimitGiftsActivityTipCD, last, TimeComponent::Ts());
}

void ActivityFestival::SetPropUpTime()
{
    PropUpTime = TimeComponent::Ts();
    SaveToLocal();
}

std::optional<UISortingOrder> ActivityFestival::GetOfferScreen() const { return UISortingOrder::ActivityFestivalUI_UIView; }

std::string ActivityFestival::GetOfferName(const InPurchaseConfig &product) const
{
    return IsUnboughtInStage(product.id) ? Format("节日礼包{0}", GetFestivalBundleType()) : "";
}

bool ActivityFestival::IsUnboughtInStage(int productId) const
{
    // This checks the final end, not the stage end, so a payment that completes during the pause
    // still counts for the stage just closed.
    return TimeComponent::Ts() <= festivalBundleFinalEndTime && std::ranges::count(GetFestivalBundleReward(0), productId) &&
           CheckCanBuy(productId);
}

// A product of an earlier stage, or of the box beside a lost level, is granted but does not count for this stage.
bool ActivityFestival::OnPurchased(const InPurchaseConfig &product)
{
    // Decided once, before anything is recorded: UpdateProduct adds the product to buyBundles,
    // after which the same question would be answered with no.
    const bool ofThisStage = IsUnboughtInStage(product.id);
    ShopItem(product, ofThisStage);
    if(ofThisStage)
        UpdateProduct(product);
    return true;
}

void ActivityFestival::ShopItem(const InPurchaseConfig &product, bool ofThisStage)
{
    RewardSetInfo reward = Offers::CopyRewardSet(product.RewardSetID);
    if(ofThisStage && festivalStage == 1 && GetModel() > 0)
        reward.ModelUnlock.push_back(GetModel());
    // festivalRewards covers all stages so far, so a late purchase from an earlier stage is still
    // booked as a festival gift.
    if(std::ranges::count(festivalRewards, product.id))
        GameEntry::DataManager().AddProp(reward, OfferName::FestivalGift, int(GetActivityType()));
    else
        GameEntry::DataManager().AddProp(reward, OfferName::LostLevel);

    if(ofThisStage && isWindowShowing)
        GameEntry::Event().FireNow(FestivalCloseGetRewardEventArg{product.id});
    else
        Offers::Store().ShopUIBuyOver.Fire(reward);
}

void ActivityFestival::UpdateProduct(const InPurchaseConfig &product)
{
    const int count = GetFestivalBundleCount();
    // In a group stage the dearest product is the one that buys everything, and it is recognised
    // by its price alone.
    const bool buysAll =
        GetFestivalBundleInfo(GetFestivalBundleType()) && Offers::PriceOf(product.id) == PriceRange(GetFestivalBundleReward(0)).second;
    buyBundles.push_back(product.id);
    // In a group of 3, the dearest product sets the count to 3 at once, while three single
    // purchases reach it step by step. Either way the stage is then sold out.
    buyCount = buysAll ? count : buyCount + 1;
    if(buyCount >= count)
    {
        const std::int64_t now = TimeComponent::Ts(), next = now + Settings().FestivalBundleBuyPopCD;
        // The row exists here, because OnPurchased calls this only for a product found in the
        // current stage, and without a row that list is empty.
        const bool isLast = festivalStage == int(ChosenRow()->Bundles.size());
        // The minimum keeps a purchase made during the pause from moving the stage end later.
        festivalBundleEndTime = std::min(festivalBundleEndTime, now);
        if(!isLast)
            festivalBundleNextTime = next;
        // The offer also ends if the festival closes before the next stage could start. With a
        // pause until 1060, a table end of 1050 finishes it and 2000 does not. With no open
        // festival the table end is -1, which finishes it too.
        if(isLast || GetEndTimeInTable() < std::min(festivalBundleFinalEndTime, next))
        {
            isBuyEnd = true;
            festivalBundleFinalEndTime = next;
        }
    }
    SaveToLocal();
}
