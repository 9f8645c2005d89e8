/*
 * Sells a fixed pack of one prop and passes the news to the other screens. OnOpen stores the prop
 * before it asks for the price, because GetPropCost depends on it. ButProp pays and grants, then
 * fires the events that update coins and selection, and over a level it also refreshes the HUD and
 * sends the icon to its button. The game is paused for as long as the window is enabled.
 */
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "ui/GuiGameStage/UI_PurchasePropUIWin.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/level/GameStageUI_UIView.h"

// Sells three of one prop for coins. Opened over a paused level or over the pre-level window.
class PurchasePropUIWin_UIView final : public ScreenOf<GuiGameStage::UI_PurchasePropUIWin>
{
public:
    void OnOpen(PropType prop)
    {
        purchasePropType = prop;
        auto &window = ui().m_PurchasePropCom;
        window.m_prop.Select(int(prop));
        window.m_Btn_Purchase.SetTitle(ToText(GetPropCost(pack)));
        window.m_Btn_Purchase.OnClick([this] { ButProp(); });
        window.m_Btn_Cancel.OnClick([this] { Close(); });
    }

private:
    // Both the price and the number granted use this constant, so they cannot drift apart.
    static constexpr int pack = 3;

    void OnEnable() override { GameEntry::GameController().PauseGame(); }
    void OnDisable() override { GameEntry::GameController().StopPauseGame(); }

    int GetPropCost(int count) const
    {
        const GameConfigData &prices = GameEntry::DataManager().GameConfigData;
        // Prices are per piece: at 50 coins each, a pack of 3 costs 150. The two pre-level props
        // have price fields of their own, the others share a lookup.
        return count * (purchasePropType == PropType::PreMagnet       ? prices.GainProp1Cost
                        : purchasePropType == PropType::PreAddOneTile ? prices.GainProp3Cost
                                                                      : prices.GetPropCost(purchasePropType));
    }

    void ButProp()
    {
        PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
        // The props are added in the callback of Spend, which ties the grant to the payment.
        if(!wallet.Spend(GetPropCost(pack), "购买局前增益道具", [&] { wallet.AddProp(purchasePropType, pack); }))
        {
            GameEntry::UIController().NoGold(NoGoldFrom::Level);
            // Over a level the window stays open, so the player can try again after getting coins.
            // Without the level HUD, the pre-level window below is closed too.
            if(!GameEntry::UIManager().GetShowingUI(UISortingOrder::GameStageUI_UIView))
            {
                GameEntry::UIManager().CloseUI(UISortingOrder::GainUI_UIView);
                Close();
            }
            return;
        }
        GameEntry::Event().Fire(GoldUpdateEventArg());
        GameEntry::Event().Fire(UpdateGainCountdownEventArg());
        GameEntry::Event().Fire(UpdateGainSelectEventArg{purchasePropType});
        // There is no HUD before a level, and then nothing has to be refreshed or flown to.
        if(auto *hud = GameEntry::UIManager().GetShowingUI<GameStageUI_UIView>())
        {
            hud->RefreshProp();
            hud->FlyToButton(purchasePropType,
                             ui().m_PurchasePropCom.m_Img_Tip.Center()); // the pictures of all props have the same position
        }
        Close();
    }

    PropType purchasePropType = PropType::Tip;
};

static const Screen<PurchasePropUIWin_UIView> screen(UISortingOrder::PurchasePropUIWin_UIView);
