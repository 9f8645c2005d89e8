/*
 * Shows the price of the first product of type noAd and starts its purchase on a tap. The product
 * is looked up in the table at each use, so the window keeps no pointer to it. Closing does not
 * wait for the outcome of the purchase.
 */
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "platform/store/InAppPurchaseInfo.h"
#include "ui/GuiGameStage/UI_RemoveAdWin.h"
#include "ui/screens/common/GuiExtension.h"

// Sells "no ads".
class RemoveAdWin_UIView final : public ScreenOf<GuiGameStage::UI_RemoveAdWin>
{
public:
    void OnOpen()
    {
        ui().m_n0.m_BtnCancel.OnClick([this] { Close(); });
        ui().m_n0.m_BtnRemoveAd.OnClick([this] { OnClickPurchase(); });
    }

private:
    static const InPurchaseConfig *Product()
    {
        // Iterates by reference, because the address of the entry is returned and must point into
        // the table.
        for(const auto &[id, product] : *GameEntry::ConfigManager().inPurchaseConfigDic)
            if(product.type == int(InPurchaseType::noAd))
                return &product;
        return nullptr;
    }
    void OnLanguage() override
    {
        // Without such a product both price texts stay empty, and a tap only closes the window.
        const std::string price = Product() ? GameUtils::GetPriceFormat(*Product()) : "";
        ui().m_n0.m_Price.SetText(price);
        ui().m_n0.m_BtnRemoveAd.SetTitle(price);
    }
    void OnClickPurchase()
    {
        // A player who already has NoAd starts no second purchase.
        if(Product() && !GameEntry::DataManager().PlayerGameData.NoAd)
            InAppPurchaseHelper::BuyGood(Product()->id, InAppPurchaseHelper::PayPosition::HomePopup);
        Close();
    }
};

static const Screen<RemoveAdWin_UIView> screen(UISortingOrder::RemoveAdWin_UIView);
