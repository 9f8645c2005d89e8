/*
 * Gives the offers shared access to the product and reward tables, the player's spending and the
 * shop. A missing table row gives a null, zero or empty result, so callers must be ready for
 * these. Nothing here keeps state of its own.
 */
#include "activities/offers/Offers.h"
#include "data/config/ConfigManager.h"
#include "data/player/InPurchaseData.h"
#include "engine/base/Log.h"
#include "frame/CultureUtils.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "platform/store/PlayerDataManager.h"

const InPurchaseConfig *Offers::FindProduct(int productId) { return GameEntry::ConfigManager().inPurchaseConfigDic->Find(productId); }

std::vector<const InPurchaseConfig *> Offers::ProductsOfType(InPurchaseType type)
{
    // The pointers lead to the table's own rows, so they are valid only as long as those rows stay
    // in place.
    std::vector<const InPurchaseConfig *> products;
    for(const auto &[id, product] : *GameEntry::ConfigManager().inPurchaseConfigDic)
        if(InPurchaseType(product.type) == type)
            products.push_back(&product);
    return products;
}

float Offers::PriceOf(int productId)
{
    const InPurchaseConfig *product = FindProduct(productId);
    return product ? CultureUtils::ParsePrice(product->price) : 0;
}

RewardSetInfo Offers::CopyRewardSet(int setId)
{
    if(const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(setId))
        return *set;
    Log::Error("RewardSetInfo: no row {0} for an offer", setId);
    return {};
}

float Offers::AveragePurchase()
{
    const InPurchaseData &purchases = GameEntry::DataManager().InPurchaseData;
    const float paid = purchases.GetInPurchaseMoneyCnt_RemoveAD();
    // The tests avoid a division by zero. For example, 30 paid in 4 purchases gives 7.5.
    return paid > 0 && purchases.InPurchaseCnt > 0 ? paid / float(purchases.InPurchaseCnt) : 0;
}

int Offers::PickForShop(const std::vector<bool> &bought)
{
    static constexpr int buyAll = 3;
    int pick = -1;
    bool boughtEarlier = false;
    // boughtEarlier covers only the entries before index. Four unbought gifts give 3. If only gift
    // 1 is bought, index 3 is passed over and the result is 2. If just the first three are bought,
    // it is -1.
    for(int index = 0; index < int(bought.size()); ++index)
        if(bought[index])
            boughtEarlier = true;
        else if(index != buyAll || !boughtEarlier)
            pick = index;
    return pick;
}

InAppPurchaseInfo &Offers::Store() { return GameEntry::PlayerDataManager().inAppPurchaseInfo; }
void Offers::RefreshScreens(const std::string &reason) { GameEntry::Event().Fire(UIInfoUpdatedEventArg{reason}); }
std::string Offers::Translate(const std::string &key) { return GameEntry::LanguageData().GetLocalization(key); }
