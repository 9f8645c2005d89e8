/*
 * Follows a purchase that is paid for but not delivered, once because the server does not answer
 * and once because the game never learned of the payment. Both tests note the coins beforehand,
 * let the goods arrive by a different route, and end in ExpectOnce, which proves that they were
 * credited a single time and survive a restart.
 */
#include "data/config/ConfigManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/assets/Bundle.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "tests/support/ServerPlayTest.h"
#include "tools/play/WindowCloser.h"
#include "ui/GuiGameStage/UI_TipItemCom.h"
#include "ui/GuiGameStage/UI_TipUI.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

// The player pays, but the goods cannot be delivered at once. The player plays on.
struct LatePurchaseTest : ServerPlayTest
{
    static constexpr int coins = 1; // row of InPurchaseConfig

    LatePurchaseTest() : ServerPlayTest({.level = 24, .services = "store=yes"}) {}
    static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
    static const InPurchaseConfig &Product() { return GameEntry::ConfigManager().inPurchaseConfigDic[coins]; }
    // Looks for a toast whose whole text equals the given one. Without a toast window the list
    // stays null, the loop does not run and the answer is false, so it can be polled from WaitFor.
    bool Says(const std::string &text)
    {
        BaseUIView *toasts = Shows(UISortingOrder::TipUI_UIView);
        const auto *list = toasts ? &static_cast<GuiGameStage::UI_TipUI &>(*toasts->GetRootGcom()).m_List : nullptr;
        for(int line = 0; list && line < list->Count(); ++line)
            if(static_cast<GuiGameStage::UI_TipItemCom *>(list->RowAt(line))->m_TipContent1.GetText() == text)
                return true;
        return false;
    }
    // Compares with the exact reward, not just with more coins than before, so a double delivery
    // fails. The second look comes 8 seconds after the restart, which gives a purchase that was
    // wrongly kept as open the time to be delivered again.
    void ExpectOnce(int before)
    {
        const int after = before + DataManager::GetGoldCntByRewardSetId(Product().RewardSetID);
        EXPECT_EQ(Coins(), after);
        ASSERT_TRUE(Restart());
        game.Pass(8);
        EXPECT_EQ(Coins(), after);
        EXPECT_EQ(GameEntry::DataManager().InPurchaseData.InPurchaseCnt, 1);
    }
};

TEST_F(LatePurchaseTest, ArrivesDuringTheLevelOnceTheServerAnswersAgain)
{
    ASSERT_TRUE(game.Start());
    game.Pass(2);
    const int before = Coins();
    // A million is far more than the test can send, so requests stay lost until the faults are set
    // back to None below.
    server->faults.Next(Faults::Kind::RequestLost, 1'000'000);
    InAppPurchaseHelper::BuyGood(coins, InAppPurchaseHelper::PayPosition::Else);
    ASSERT_TRUE(WaitFor([&] { return Says("Payment received. Your purchase will arrive soon."); }));
    game.Pass(20);
    EXPECT_EQ(Coins(), before);

    server->faults.Next(Faults::Kind::None, 0);
    Levels().Open({});
    ASSERT_TRUE(WaitFor([&] { return Coins() > before; }, 8));
    EXPECT_TRUE(WaitFor([&] { return Says("Your purchase has arrived!"); }, 1));
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    Levels().CloseGame();
    game.Pass(5);
    ExpectOnce(before);
}

// The store has the money, but the game did not hear of it.
TEST_F(LatePurchaseTest, ArrivesWithTheNextReturnAndPlayAnswersOnceItHasLanded)
{
    ASSERT_TRUE(game.Start());
    game.Pass(2);
    const int before = Coins();
    Levels().Open({});
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    const std::string store =
        R"({"unconsumed":[{"product":")" + Product().productId + R"(","token":"sim-0123456789abcdef","order":"order-1"}]})";
    // Written while the level is running, so that the return to the home screen is the first
    // occasion to find the unconsumed purchase.
    WriteFile(saveFolder / "store.json", store.data(), store.size());
    Levels().CloseGame();
    ASSERT_TRUE(WaitFor([&] { return Coins() > before; }));
    EXPECT_TRUE(
        WaitFor([] { return PlaceToTap(GameEntry::UIManager().GetShowingUI<MainMenu_UIView>()->Middle().page.m_Main).has_value(); }, 3));
    ExpectOnce(before);
}
