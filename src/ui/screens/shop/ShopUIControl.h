#pragma once
#include "data/ActivityAnswers.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "engine/gui/Component.h"
#include <functional>
#include <vector>

namespace GuiGameStage
{
class UI_PurchaseBtn;
class UI_ShopItem;
class UI_ShopItemBundle;
class UI_ShopItemSpecialBundle;
class UI_ShopUI;
}

// The list of all that is sold, on whichever screen shows it: a featured offer, bundles, coins, and more of them when asked. It starts
// purchases; what was bought is given elsewhere.
class ShopUIControl : public Trackable
{
public:
    explicit ShopUIControl(GuiGameStage::UI_ShopUI &shopUI);
    void InitShopUI(); // from its top, the short list

private:
    enum class ShopListType
    {
        SpecialBundle,
        Bundle,
        Normal,
        ShowMore,
        WatchGold
    };
    struct ShopListData
    {
        ShopListType ItemType;
        int InpurID = 0; // a product
    };

    void OnUIInfoUpdated();
    void ShowMoreShopUI();
    void Fill();
    void ShopItemRenderer(int index, gui::Component &item);
    void ShopItemSpecialBundleRenderer(GuiGameStage::UI_ShopItemSpecialBundle &item);
    void ShopItemBundleRenderer(GuiGameStage::UI_ShopItemBundle &item, int id);
    void ShopNormalItemBundleRenderer(GuiGameStage::UI_ShopItem &item, int id);
    void ShopWatchGoldRenderer(GuiGameStage::UI_ShopItem &item);
    void Buy(const ShopListData &row) const;
    static void OnClickWatchADFreeGold();
    Task<> CountDown();

    GuiGameStage::UI_ShopUI &shopUI;
    const Weak<gui::Component> shown; // the same: a closed screen leaves it behind
    std::vector<ShopListData> rows;
    LevelOffer specialBundle;
    bool showMore = false;
    Task<> countDown;
};
