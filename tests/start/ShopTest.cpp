/*
 * Follows coins and lives through the windows where they are spent and won. Two tests begin with
 * LoseTheLastLife, which ends at the window that sells lives, and go on with a purse set by Own:
 * one can pay, the other cannot. The last test starts from the home screen and opens the windows
 * that show rewards, comparing the wallet with the number on the screen.
 */
#include "data/ConfigManager.h"
#include "data/InPurchaseData.h"
#include "data/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "tests/start/PlayTest.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/UIController.h"
#include "ui/screens/chests/FullSCreenRewardUIPram.h"
#include "ui/screens/chests/OpenedChest.h"

// Where the player pays, and where it is paid back.
struct ShopTest : PlayTest
{
    static constexpr UISortingOrder lives = UISortingOrder::PurchaseLivesUIWin_UIView, shop = UISortingOrder::ShopUI_UIView,
                                    freeCoins = UISortingOrder::FreeCoinWin_UIView, before = UISortingOrder::GainUI_UIView,
                                    failed = UISortingOrder::LevelFailedUIWin_UIView;

    // The free coins below are earned with a video, which needs the ads switched on.
    ShopTest() : PlayTest({.services = "store=yes ads=yes"}) {}

    PlayerGameData &Wallet() { return GameEntry::DataManager().PlayerGameData; }
    PlayerHpData &Lives() { return GameEntry::DataManager().PlayerHpData; }
    void Own(int coins)
    {
        // Spends what is too much, then adds what is missing, so one of the two steps changes
        // nothing. From 500, Own(130) spends 370 and adds 0. From 100 it adds 30.
        if(coins < Wallet().GoldCnt)
            Wallet().CostGold(Wallet().GoldCnt - coins);
        Wallet().AddGold(coins - Wallet().GoldCnt);
    }
    void See(const std::string &picture)
    {
        game.Pass(1);
        hand.TakePicture(picture);
    }
    // A lost level that is given up with no life left for another try.
    void LoseTheLastLife()
    {
        Enter(21);
        // Marks the newcomer's free revival as used, so that it does not come between the loss and
        // the window for it.
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
        Lose();
        ASSERT_TRUE(WaitFor([&] { return Shows(failed); }));
        game.Pass(2);
        // Emptied only now, because the level had to be entered first. The next press on play then
        // finds no life and has to offer some.
        while(Lives().hp)
            Lives().CostHp();
        Press(failed, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
        ASSERT_TRUE(WaitFor([&] { return Shows(before); }));
        game.Pass(1);
        Press(before, "GainUICom.PlayBtn");
        ASSERT_TRUE(WaitFor([&] { return Shows(lives); }));
    }
};

TEST_F(ShopTest, ARefillLeadsBackIntoTheLevel)
{
    LoseTheLastLife();
    // A refill costs 100, so 30 must be left.
    Own(130);
    See("lives-level");
    Press(lives, "PurchaseLivesCom.Btn_Refill");
    EXPECT_EQ(Wallet().GoldCnt, 30);
    EXPECT_EQ(Lives().hp, 5);
    game.Pass(1);
    // Whoever buys lives comes back to the window where the level was about to start, and need not
    // look for it again.
    ASSERT_TRUE(Shows(before)) << "the try that waited for lives";
    Press(before, "GainUICom.PlayBtn");
    game.Pass(2);
    EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    // The refill gave 5, and entering the level takes one of them.
    EXPECT_EQ(Lives().hp, 4);
}

TEST_F(ShopTest, WhoHasNeitherLivesNorCoinsIsNeverStuck)
{
    LoseTheLastLife();
    // Ten less than the refill costs. The press must take nothing and lead to the free coins.
    Own(90);
    Press(lives, "PurchaseLivesCom.Btn_Refill");
    ASSERT_TRUE(WaitFor([&] { return Shows(freeCoins); }));
    EXPECT_EQ(Wallet().GoldCnt, 90);
    See("free-coins");
    Press(freeCoins, "n0.BtnVideo");
    ASSERT_TRUE(WaitFor([&] { return Shows(lives); })) << "back where the coins were missing";
    // The video brings 25. With 90 + 25 = 115 the refill can now be paid.
    EXPECT_EQ(Wallet().GoldCnt, 115);
    See("lives-again");
    game.Pass(2);

    // The other way out, without buying: cancel leads to the shop, closing the shop leads back to
    // the window before the level, and closing that leads home.
    Press(lives, "PurchaseLivesCom.Btn_Cancel");
    ASSERT_TRUE(WaitFor([&] { return Shows(shop); }));
    See("shop-level");
    Press(shop, "Btn_Close");
    game.Pass(1);
    EXPECT_FALSE(Shows(shop));
    ASSERT_TRUE(Shows(before));
    Press(before, "GainUICom.CloseBtn");
    EXPECT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView); }));
}

// ---- rewards ----

TEST_F(ShopTest, ChestsShowWhatIsOwnedAlreadyAndCloseByThemselves)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    GameEntry::DataManager().LevelData.SetLevelIndex(24);
    Levels().CloseGame();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    game.Pass(3);

    static constexpr UISortingOrder chest = UISortingOrder::OpenChestUI_UIView;
    // Reads the number on the home screen and not the wallet. The two differ as long as the coins
    // are still to fly.
    const auto shownCoins = [&] {
        return static_cast<gui::Text &>(Part(UISortingOrder::MainMenu_UIView, "Btn_PlayerGold.Text_Cnt")).GetText();
    };
    OpenedChest opened{.chestType = 1,
                       .rewards = {{RewardType::GoldCnt, 500},
                                   {RewardType::InfiniteHpTime, 90},
                                   {RewardType::AutoClearCnt, 2},
                                   {RewardType::RefreshCnt, 3},
                                   {RewardType::rareCard, 1}}};
    const int before = Wallet().GoldCnt;
    // The coins are in the wallet before the chest is shown, and the window is only told what to
    // show. If it paid as well, the total at the end would be more than 500 higher.
    GameEntry::DataManager().AddProp({{RewardType::GoldCnt, 500}}, "chest");
    GameEntry::UIManager().OpenUI(chest, opened);
    See("chest-closed");
    EXPECT_EQ(shownCoins(), std::to_string(before)) << "they have not flown yet";
    // The first tap opens the chest, the second sends the rewards on their way. After that it has
    // to close without another tap.
    hand.Tap({540, 900});
    game.Pass(0.45);
    hand.TakePicture("chest-opening");
    See("chest-open");
    hand.Tap({540, 900});
    game.Pass(1);
    hand.TakePicture("chest-flight");
    EXPECT_TRUE(WaitFor([&] { return !Shows(chest); }, 5));
    game.Pass(2);
    EXPECT_EQ(shownCoins(), std::to_string(before + 500));

    GameEntry::UIManager().OpenUI(UISortingOrder::FullSCreenRewardUI_UIView,
                                  FullSCreenRewardUIPram{.RewardId = 312, .TipText = "回归介绍", .AnalyseText = "gift"});
    // Already higher although the test added nothing: unlike the chest, this window pays out its
    // reward set itself, and does so on opening.
    const int gift = Wallet().GoldCnt;
    EXPECT_GT(gift, before + 500);
    See("reward-full");
    hand.Tap({540, 900});
    EXPECT_TRUE(WaitFor([&] { return !Shows(UISortingOrder::FullSCreenRewardUI_UIView); }, 5));
    game.Pass(2);
    // Only after the window has closed must the number on the screen have caught up with the
    // wallet.
    EXPECT_EQ(shownCoins(), std::to_string(gift));

    GameEntry::UIManager().OpenUI(UISortingOrder::GetCollectUI_UIView, 2);
    game.Pass(1);
    See("collect-chest");
    hand.Tap({540, 900});
    EXPECT_TRUE(WaitFor([&] { return !Shows(UISortingOrder::GetCollectUI_UIView); }, 5));
    // Both of these have to close when the tap lands outside them.
    for(const auto &[window, picture] :
        {std::pair{UISortingOrder::LevelChestUIWin_UIView, "level-chest"}, std::pair{UISortingOrder::RemoveAdWin_UIView, "no-ads"}})
    {
        GameEntry::UIManager().OpenUI(window);
        See(picture);
        hand.Tap({540, 1800}); // beside it
        game.Pass(1);
        EXPECT_FALSE(Shows(window));
    }
}
