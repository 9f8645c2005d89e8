/*
 * Fills the shop's list items from the rows that ShopList builds. GetURL names the component for a
 * row type, and Render casts the item to that same component and passes it to the renderer for the
 * type, so the two must agree. Renderers look up rewards and price, fill the slots and select the
 * layout that fits the number of slots used. The take callback supplied by the caller runs on a
 * tap; this code does not buy anything itself. ShowTimeLeft can be called again later to move the
 * clock of a featured row on.
 */
#include "ui/screens/home/shop/ShopRows.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/RewardAdInfo.h"
#include "data/player/RewardGetData.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "frame/GameUtils.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "ui/GuiGameStage/UI_ShopItem.h"
#include "ui/GuiGameStage/UI_ShopItemBundle.h"
#include "ui/GuiGameStage/UI_ShopItemSpecialBundle.h"
#include "ui/GuiGameStage/UI_ShowMoreItem.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include <algorithm>

using namespace GuiGameStage;
using Take = std::function<void()>;

static constexpr float betweenLights = 3; // seconds

static std::string GetLang(const std::string &key) { return key.empty() ? key : GameEntry::LanguageData().GetLocalization(key); }
static std::string Coins(int count) { return RewardAmountText(RewardType::GoldCnt, count); }
static std::string Picture(const std::string &name) { return GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, name); }

// The name of a coin pack is its number of coins, in all languages.
static std::string NameOf(const InPurchaseConfig &product)
{
    // "1200" is formatted as a number of coins, while "1,200" or a word is used as a language key.
    // The check for empty is needed because find_first_not_of returns npos for an empty text too.
    const bool isNumber = !product.dsc.empty() && product.dsc.find_first_not_of("0123456789") == std::string::npos;
    return isNumber ? Coins(int(ToInteger(product.dsc))) : GetLang(product.dsc);
}

// The button is inside the row, so a tap on it must not count as a tap on the row too.
static void SetPrice(gui::Button &item, UI_PurchaseBtn &button, const std::string &price, bool forVideo, const Take &take)
{
    button.m_Video.Select(forVideo ? "yes" : "no");
    button.SetTitle(price);
    item.OnClick(take);
    // Copies take into the handler, because the reference is only good for this call.
    button.Clicked().Set([take](gui::Touch &touch) {
        touch.Stop();
        take();
    });
}

// ---- the featured offer ----

// Coins and unlimited lives are shown above, all other rewards in a row below.
static void ShopItemSpecialBundleRenderer(UI_ShopItemSpecialBundle &item, const InPurchaseConfig &product, const SpecialBundleData &offer,
                                          const Take &take)
{
    UI_RewardItemCom *const up[] = {&item.m_com_Up1, &item.m_com_Up2};
    UI_RewardItemCom *const down[] = {&item.m_com_Bottom1, &item.m_com_Bottom2, &item.m_com_Bottom3,
                                      &item.m_com_Bottom4, &item.m_com_Bottom5, &item.m_com_Bottom6};
    // These count the slots filled and later select the layout. Only two reward types go into the
    // two upper slots, so each may occur just once per product. Rewards beyond the sixth in the
    // lower row are not shown.
    std::size_t large = 0, small = 0;
    for(const auto &[type, count] : RewardGetData::GetRewards(product.RewardSetID))
        if(type == RewardType::GoldCnt || type == RewardType::InfiniteHpTime)
            ShowReward(*up[large++], type, count, "SpecialUp");
        else if(small < std::size(down))
            ShowReward(*down[small++], type, count, "Special");
    // Looks at the first upper slot only, and has to follow the loop, which decides what that slot
    // holds.
    if(item.m_com_Up1.m_ItemType.Page() == int(RewardType::GoldCnt)) // a single coin would look poor at this size
        item.m_com_Up1.m_icon.SetUrl(Picture("图标2"));
    item.m_ctrl_UpCnt.Select(int(large));
    item.m_ctrl_DownCnt.Select(int(small));
    item.m_Text_BundleName.SetText(offer.title);
    SetPrice(item, item.m_PurchaseBtn, GameUtils::GetPriceFormat(product), false, take);
    ShopRows::ShowTimeLeft(item, offer);
}

// The item must be a featured row, because the cast is unchecked. Changes nothing but the clock,
// so it suits repeated calls. The clock depends on whether the item is touchable, so call this
// again after changing that.
void ShopRows::ShowTimeLeft(gui::Component &item, const SpecialBundleData &offer)
{
    auto &row = static_cast<UI_ShopItemSpecialBundle &>(item);
    // An offer that ended 5 seconds ago gives -5, which becomes 0, so the clock never runs below
    // zero.
    const std::int64_t remainTime = std::max<std::int64_t>(offer.endTime - TimeComponent::Ts(), 0);
    // An endTime of 0 means no limit and hides the clock.
    const bool counts = offer.endTime && item.Touchable(); // a clock on a sold one would promise that it comes back
    row.m_n57.SetVisible(counts);
    row.m_Time_Txt.SetText(counts ? TimeComponent::GetTimeStringLimitTime(double(remainTime)) : "");
}

// ---- bundles ----

// Plays a light effect at random intervals while the row exists.
static void PlayRandomLight(UI_ShopItemBundle &item, Random random)
{
    gui::Transition *const lights[] = {&item.m_Ef_Light00, &item.m_Ef_Light01, &item.m_Ef_Light02, &item.m_Ef_Light03};
    // Stops every effect and hides the light images before choosing the next, so that a stopped
    // effect leaves no light on the row.
    for(gui::Transition *light : lights)
        light->Stop();
    for(gui::Image *light : {&item.m_light01, &item.m_light02, &item.m_light03})
        light->SetVisible(false);
    gui::Transition::Options later;
    // The delay is fixed; chance only decides which of the four effects comes next.
    later.delay = betweenLights;
    gui::Transition &next = *lights[random.Range(0, int(std::size(lights)))];
    // The lambda copies random after Range has advanced it, so the next round continues the
    // sequence. A copy taken before the draw would choose the same light each time.
    next.Play(later, [&item, random] { PlayRandomLight(item, random); });
}

static void SetItemBundleList(UI_ShopItemBundle &item, const RewardCounts &rewards)
{
    UI_RewardItemCom *const left[] = {&item.m_com_Left1, &item.m_com_Left2, &item.m_com_Left3,
                                      &item.m_com_Left4, &item.m_com_Left5, &item.m_com_Left6};
    std::size_t small = 0;
    // The loop sets these only for rewards that occur. Without the reset, an item rendered before
    // would keep the coins or unlimited lives of its former product.
    item.m_ctrl_HasInfiHp.Select("no");
    item.m_txt_CoinItem.SetText("");
    for(const auto &[type, count] : rewards)
        if(type == RewardType::GoldCnt)
            item.m_txt_CoinItem.SetText(Coins(count));
        else if(type == RewardType::InfiniteHpTime)
        {
            item.m_ctrl_HasInfiHp.Select("yes");
            ShowReward(item.m_com_Right, type, count, "BundleUp");
        }
        else if(small < std::size(left))
            ShowReward(*left[small++], type, count, "Bundle");
    // Counts only the slots on the left: coins, unlimited lives and three other rewards give 3.
    item.m_ctrl_LeftComCnt.Select(int(small));
}

static void ShopItemBundleRenderer(UI_ShopItemBundle &item, const InPurchaseConfig &product, const Take &take)
{
    SetItemBundleList(item, RewardGetData::GetRewards(product.RewardSetID));
    item.m_Text_BundleName.SetText(NameOf(product));
    item.m_ImgLoader_Coins.SetUrl(Picture(product.icon));
    item.m_TagCom.SetVisible(!product.tag.empty());
    item.m_TagCom.m_Text_Tag.SetText(GetLang(product.tag));
    SetPrice(item, item.m_PurchaseBtn, GameUtils::GetPriceFormat(product), false, take);
    // Adding the product id to the time gives bundles rendered in the same second different seeds,
    // so their lights need not run in step.
    PlayRandomLight(item, Random(std::uint64_t(TimeComponent::Ts() + product.id)));
}

// ---- coins ----

static void ShopNormalItemBundleRenderer(UI_ShopItem &item, const InPurchaseConfig &product, const Take &take)
{
    item.m_Text_Num.SetText(NameOf(product));
    item.SetIcon(Picture(product.icon));
    SetPrice(item, item.m_Btn_Purchase, GameUtils::GetPriceFormat(product), false, take);
}

static void ShopWatchGoldRenderer(UI_ShopItem &item, const Take &take)
{
    item.m_Text_Num.SetText(Coins(GameEntry::DataManager().RewardAdConfigData.ShopCoinCnt()));
    item.SetIcon(Picture("图标1"));
    SetPrice(item, item.m_Btn_Purchase, GetLang("FREE"), true, take);
}

static void ShopShowMoreRenderer(UI_ShowMoreItem &item, const Take &take)
{
    item.m_Btn_Purchase.SetTitle(GetLang("Show More"));
    // Here only the button reacts; in the rows with a price, a tap anywhere counts.
    item.m_Btn_Purchase.OnClick(take);
}

// ---- any row ----

std::string ShopRows::GetURL(ShopListType type)
{
    // Coins for money and coins for a video share UI_ShopItem through the default case. A new row
    // type with its own component needs a case here and a matching cast in Render.
    switch(type)
    {
    case ShopListType::SpecialBundle:
        return UI_ShopItemSpecialBundle::URL;
    case ShopListType::Bundle:
        return UI_ShopItemBundle::URL;
    case ShopListType::ShowMore:
        return UI_ShowMoreItem::URL;
    default:
        return UI_ShopItem::URL;
    }
}

void ShopRows::Render(gui::Component &item, const ShopListData &row, const Take &take)
{
    // An earlier call may have hidden this item because its product was missing.
    item.SetVisible(true);
    // This type and the next have no product. They must be handled before the lookup, which would
    // find nothing for their id of -1 and hide them.
    if(row.ItemType == ShopListType::WatchGold)
        return ShopWatchGoldRenderer(static_cast<UI_ShopItem &>(item), take);
    if(row.ItemType == ShopListType::ShowMore)
        return ShopShowMoreRenderer(static_cast<UI_ShowMoreItem &>(item), take);

    const InPurchaseConfig *product = GameEntry::ConfigManager().inPurchaseConfigDic->Find(row.InpurID);
    if(!product) // a table update has removed it
        return item.SetVisible(false);
    // These casts are unchecked: the item must have been created from GetURL for the same row
    // type.
    if(row.ItemType == ShopListType::SpecialBundle)
        ShopItemSpecialBundleRenderer(static_cast<UI_ShopItemSpecialBundle &>(item), *product, row.specialBundleData, take);
    else if(row.ItemType == ShopListType::Bundle)
        ShopItemBundleRenderer(static_cast<UI_ShopItemBundle &>(item), *product, take);
    else
        ShopNormalItemBundleRenderer(static_cast<UI_ShopItem &>(item), *product, take);
}
