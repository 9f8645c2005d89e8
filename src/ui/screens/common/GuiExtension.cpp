/*
 * Turns reward types, amounts and store products into icon URLs and texts. The table of looks
 * holds one row per type with its picture and whether it is timed. Icon and text functions both
 * read it through Find, so a new reward type needs a row here. A type without a row gets no icon,
 * and its amount is written as a plain count.
 */
#include "ui/screens/common/GuiExtension.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Log.h"
#include "frame/GameResConfig.h"
#include "frame/GameUtils.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "platform/device/PlatformHelper.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"

namespace
{
struct Look
{
    RewardType type;
    const char *picture;
    // The amount is a duration, not a number of pieces.
    bool lasts = false;
};
}

// clang-format off
static constexpr Look looks[] = {
    {RewardType::GoldCnt,           "道具-金币-大"},
    {RewardType::HpCnt,             "FlyHeart"},
    {RewardType::InfiniteHpTime,    "道具-无限体力-大", true},
    {RewardType::AutoClearCnt,      "道具-磁铁-大"},
    {RewardType::AutoClearTime,     "道具-磁铁-大", true},
    {RewardType::ClockCnt,          "道具-计时器-大"},
    {RewardType::ClockTime,         "道具-计时器-大", true},
    {RewardType::RevertCnt,         "道具-回退-大"},
    {RewardType::RefreshCnt,        "道具-随机道具-大"},
    {RewardType::TipCnt,            "道具-提示-大"},
    {RewardType::StopTimeCnt,       "道具-冰冻-大"},
    {RewardType::DoubleCollectTime, "rewards/double_collection", true},
    {RewardType::NoAd,              "rewards/no_ads"},
    {RewardType::AddOneTile,        "道具-加一格内-大"},
    {RewardType::PreAddOneTile,     "道具-加一格外-大"},
    {RewardType::commonCard,        "道具卡组合3"},
    {RewardType::rareCard,          "道具卡组合2"},
    {RewardType::legendaryCard,     "道具卡组合1"},
};
// clang-format on

static const Look *Find(RewardType type)
{
    for(const Look &look : looks)
        if(look.type == type)
            return &look;
    return nullptr;
}

std::string GuiExtension::GetRewardItemUrl(RewardType type)
{
    if(const Look *look = Find(type))
        return GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, look->picture);
    // None means that there is no reward, so it gets the empty URL without an error in the log.
    if(type != RewardType::None)
        Log::Error("奖励类型无对应图片：{0}", type);
    return "";
}

void GuiExtension::SetIcon(GuiGameStage::UI_RewardItemCom &uI_Reward, RewardType type) { uI_Reward.m_icon.SetUrl(GetRewardItemUrl(type)); }

std::string GuiExtension::GetRewardItemText(RewardType type, int num, bool ismin)
{
    const Look *look = Find(type);
    if(!look || !look->lasts)
        return Format("x{0}", num);
    // The amount is in minutes but the formatter gets seconds: 90 is passed on as 5400.
    return ismin ? Format(GameEntry::LanguageData().GetLocalization("{0}min"), num) : TimeComponent::GetRewardTimeString(num * 60.);
}

std::string GuiExtension::GetRewardTextString(RewardType type, const std::string &timeForm)
{
    const Look *look = Find(type);
    // StopTimeCnt takes the timed form here although its row is not marked as lasting, so
    // GetRewardItemText still writes it as "x3".
    return (look && look->lasts) || type == RewardType::StopTimeCnt ? "{count=1}" + timeForm : "x{count=1}";
}

std::string GuiExtension::GetItemUrl(ResBundleEnum bundle, std::string_view name)
{
    return Format("{0}/{1}", GameResConfig::BundleGUIPackageDic(bundle), name);
}

std::string GameUtils::GetPriceFormat(const InPurchaseConfig &purchaseConfig)
{
    const ProductDetail *product = GameEntry::InAppPurchase().GetProductDetail(purchaseConfig.id);
    // An unknown product and one with an empty price both fall back to the table: "4.99" becomes
    // "$4.99".
    return product && !product->priceFormatted.empty() ? product->priceFormatted : "$" + purchaseConfig.price;
}
