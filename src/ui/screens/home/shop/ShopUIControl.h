#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "ui/screens/home/shop/ShopList.h"

namespace GuiGameStage
{
class UI_ShopUI;
}

// Controls the product list of the shop page and the shop window: keeps it up to date and starts the purchase or video when a row is
// tapped. Purchases are granted elsewhere.
class ShopUIControl : public Trackable
{
public:
    explicit ShopUIControl(GuiGameStage::UI_ShopUI &shopUI);
    void InitShopUI(); // shows the short list from the top
    void OnShopLanguage();

private:
    void OnUIInfoUpdated();
    void ShowMoreShopUI();
    void Fill(bool isLong);
    Task<> UpdateTimeCountDown();
    void Take(const ShopListData &row);
    void Buy(const ShopListData &row) const;
    static void OnClickWatchADFreeGold();

    const Weak<GuiGameStage::UI_ShopUI> shopUI; // empty once the screen has closed
    std::vector<ShopListData> rows;
    bool showMore = false;     // the player has tapped "Show More"
    double lastTapOnMore = -1; // on "Show More", or right after it on the row that took its place
    Task<> specialBundleTimeCountDownCo;
};
