/*
 * Keeps a running total of the player's purchases and derives the shop tier from it. Count adds a
 * purchase and looks up ShopLevel by the new total, while CountVisit lowers the tier again after
 * enough visits. Both start the visit counters afresh and save. Count does not check for repeats
 * itself, so callers must ask IsGranted first.
 */
#include "data/player/InPurchaseData.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/Ranges.h"
#include "data/tables/ShopRevealInfo.h"
#include "engine/base/Text.h"
#include "frame/CultureUtils.h"
#include "frame/GameTypes.h"
#include "net/protocol/ServerKey.h"
#include <algorithm>

static constexpr float priceOfNoAds = 5.99f;
static constexpr std::size_t rememberedReceipts = 200;

void InPurchaseData::SaveToLocal() const { SaveJson(PlayerSettingEnum::InPurchaseData, *this); }

void InPurchaseData::ClampValues()
{
    ClampCount(InPurchaseMoneyCnt, InPurchaseCnt, shopOpenCount, shopShowMoreCount);
    // Only the lower bound matters for lookups; CountVisit copes with a level that has no row.
    ClampTo(ShopLevel, 1, MaxStoredCount);
    for(auto &[product, count] : buyCounts)
        ClampCount(count);
}

bool InPurchaseData::IsNoAdInter(GameMode mode) const
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    if(InPurchaseMoneyCnt <= float(config.NoAdInPurchaseMoneyCnt))
        return true;
    switch(mode)
    {
    case GameMode::normal:
        return config.NoAdInterNormalSwitch;
    case GameMode::daily:
        return config.NoAdInterDailySwitch;
    default:
        return config.NoAdInterDungeonSwitch;
    }
}

float InPurchaseData::GetInPurchaseMoneyCnt_RemoveAD() const
{
    // With NoAd set, a total of 12.00 gives 6.01, and 3.00 gives 0 instead of a negative amount.
    return GameEntry::DataManager().PlayerGameData.NoAd ? std::max(0.f, InPurchaseMoneyCnt - priceOfNoAds) : InPurchaseMoneyCnt;
}

bool InPurchaseData::CanShowLimitGood(int id) const
{
    const InPurchaseConfig *good = GameEntry::ConfigManager().inPurchaseConfigDic->Find(id);
    const auto bought = buyCounts.find(id);
    // A product never bought is shown without a look at its row. Once bought, it needs a row:
    // limitBuy 2 still shows it after one purchase but not after two, and -1 sets no limit.
    return bought == buyCounts.end() || (good && (good->limitBuy == -1 || bought->second < good->limitBuy));
}

bool InPurchaseData::IsGranted(const std::string &purchaseToken) const
{
    return std::find(granted.begin(), granted.end(), Sha256(purchaseToken)) != granted.end();
}

void InPurchaseData::Count(int id, const std::string &purchaseToken)
{
    const InPurchaseConfig *good = GameEntry::ConfigManager().inPurchaseConfigDic->Find(id);
    // A product without a row adds no money, but its purchase and receipt are still recorded.
    InPurchaseMoneyCnt += good ? CultureUtils::ParsePrice(good->price) : 0;
    ++InPurchaseCnt;
    ++buyCounts[id];
    granted.push_back(Sha256(purchaseToken));
    // The 201st receipt pushes out the oldest, which IsGranted then no longer recognises.
    if(granted.size() > rememberedReceipts)
        granted.erase(granted.begin());
    // Needs the new total. If no row matches, the tier stays; if several do, the last one wins.
    for(const auto &[level, row] : *GameEntry::ConfigManager().shopRevealInfoDic)
        if(IsAtLeastAndBelow(InPurchaseMoneyCnt, row.inpurCost))
            ShopLevel = level;
    shopOpenCount = shopShowMoreCount = 0;
    SaveToLocal();
}

void InPurchaseData::AddShopOpenCount() { CountVisit(shopOpenCount, &ShopRevealInfo::shopOpen); }
void InPurchaseData::AddShopShowMoreCount() { CountVisit(shopShowMoreCount, &ShopRevealInfo::shopShowMore); }

void InPurchaseData::CountVisit(int &count, int ShopRevealInfo::*threshold)
{
    const auto &rows = *GameEntry::ConfigManager().shopRevealInfoDic;
    const ShopRevealInfo *row = rows.Find(ShopLevel);
    ++count;
    // With a threshold of 3, the third visit lowers the tier. On the lowest row the counter just
    // keeps growing.
    if(row && count >= row->*threshold && rows.Find(ShopLevel - 1))
    {
        --ShopLevel;
        shopOpenCount = shopShowMoreCount = 0;
    }
    SaveToLocal();
}
