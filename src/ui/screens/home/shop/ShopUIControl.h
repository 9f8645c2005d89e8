#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "ui/screens/home/shop/ShopList.h"

namespace GuiGameStage
{
class UI_ShopUI;
}

// The list of all that is sold, on whichever screen shows it: keeps it up to date, and starts what a tap on a row asks for. What was
// bought is given elsewhere.
class ShopUIControl : public Trackable
{
public:
    explicit ShopUIControl(GuiGameStage::UI_ShopUI &shopUI);
    void InitShopUI(); // from its top, the short list
    void OnShopLanguage();

private:
    void OnUIInfoUpdated();
    void ShowMoreShopUI();
    void Fill(bool isLong);
    Task<> UpdateTimeCountDown();
    void Take(const ShopListData &row);
    void Buy(const ShopListData &row) const;
    static void OnClickWatchADFreeGold();

    const Weak<GuiGameStage::UI_ShopUI> shopUI; // a closed screen leaves its controller behind
    std::vector<ShopListData> rows;
    bool showMore = false; // was asked for, once
    Task<> specialBundleTimeCountDownCo;
};
