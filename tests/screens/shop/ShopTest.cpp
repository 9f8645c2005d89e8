/*
 * Plays the game through its windows and checks that coins, lives and rewards reach the player
 * exactly once. A test sets up a balance or a reward, acts through hand and Press, lets game time
 * run with Pass or WaitFor, and then compares two things: what the player owns (Wallet(), Lives())
 * and what the screen shows (ShownCoins(), Shows()). The two differ for a while by design, since a
 * reward is owned at once but the counter follows when the coins have flown. The last test builds
 * its own games instead of using the fixture, because it has to start several of them on copied
 * folders.
 */
#include "tests/support/ShopTest.h"
#include "data/config/ConfigManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "tests/support/StandInActivity.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/home/chests/FullSCreenRewardUIPram.h"
#include "ui/screens/home/chests/OpenedChest.h"

TEST_F(ShopTest, ARefillLeadsBackIntoTheLevel)
{
    LoseTheLastLife();
    // The refill costs 100 coins, so 130 leaves the 30 that is checked below, and a refill charged
    // twice could not pass.
    Own(130);
    See("lives-level");
    // A tap outside closes the lives window and leads back to the level window, so the player can
    // press play again and meet the lives window a second time.
    hand.Tap({540, game.app.stage.Size().y - 60}); // beside it
    game.Pass(1);
    ASSERT_TRUE(Shows(before) && !Shows(lives));
    Press(before, "GainUICom.PlayBtn");
    game.Pass(1);
    Press(lives, "PurchaseLivesCom.Btn_Refill");
    EXPECT_EQ(Wallet().GoldCnt, 30);
    EXPECT_EQ(Lives().hp, 5);
    game.Pass(1);
    ASSERT_TRUE(Shows(before)) << "the try that waited for lives";
    // Starting the level takes one life, which is why the five lives just bought become four.
    Press(before, "GainUICom.PlayBtn");
    game.Pass(2);
    EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    EXPECT_EQ(Lives().hp, 4);
}

TEST_F(ShopTest, LivesAreBoughtAtHomeToo)
{
    ASSERT_TRUE(GoHome(24));
    // Exactly the price of a refill: the purchase must succeed at the limit and leave the counter
    // at 0.
    Own(100);
    Press(home, "Btn_PlayerHp");
    See("lives-home");
    Press(lives, "PurchaseLivesCom.Btn_Refill");
    game.Pass(1);
    EXPECT_EQ(Lives().hp, 5);
    EXPECT_EQ(ShownCoins(), "0");
    EXPECT_FALSE(Shows(lives));
}

TEST_F(ShopTest, WhoHasNeitherLivesNorCoinsIsNeverStuck)
{
    LoseTheLastLife();
    // Ten coins short of a refill, so the press below must offer free coins and leave the 90
    // untouched.
    Own(90);
    Press(lives, "PurchaseLivesCom.Btn_Refill");
    ASSERT_TRUE(WaitFor([&] { return Shows(freeCoins); }));
    EXPECT_EQ(Wallet().GoldCnt, 90);
    See("free-coins");
    Press(freeCoins, "n0.BtnVideo");
    ASSERT_TRUE(WaitFor([&] { return Shows(lives); })) << "back where the coins were missing";
    // The video gives 25 coins: 90 + 25 = 115, now enough for the refill that failed before.
    EXPECT_EQ(Wallet().GoldCnt, 115);
    See("lives-again");
    game.Pass(2);

    // Declining the lives leads to the shop, closing the shop to the level window, and closing
    // that to the home screen. Each step has a way on, which is what the test is about.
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
    ASSERT_TRUE(GoHome(24));
    static constexpr UISortingOrder chest = UISortingOrder::OpenChestUI_UIView;
    OpenedChest opened{.chestType = 1,
                       .rewards = {{RewardType::GoldCnt, 500},
                                   {RewardType::InfiniteHpTime, 90},
                                   {RewardType::AutoClearCnt, 2},
                                   {RewardType::RefreshCnt, 3},
                                   {RewardType::rareCard, 1}}};
    // Here before is a coin count and hides the window of the same name that other tests use. It
    // is read ahead of AddProp, because the counter must still show the old sum while the chest is
    // closed.
    const int before = Wallet().GoldCnt;
    // The coins are credited before the window opens. The chest merely displays them, so nothing
    // is lost if it is never opened.
    GameEntry::DataManager().AddProp({{RewardType::GoldCnt, 500}}, "chest");
    GameEntry::UIManager().OpenUI(chest, opened);
    See("chest-closed");
    EXPECT_EQ(ShownCoins(), std::to_string(before)) << "they have not flown yet";
    hand.Tap({540, 900});
    // Stops in the middle of the opening so that the picture catches the movement; a longer pass
    // would show the finished state.
    game.Pass(0.45);
    hand.TakePicture("chest-opening");
    See("chest-open");
    hand.Tap({540, 900});
    game.Pass(1);
    hand.TakePicture("chest-flight");
    // No further tap is made: after the second one the window has to go away without help.
    EXPECT_TRUE(WaitFor([&] { return !Shows(chest); }, 5));
    game.Pass(2);
    EXPECT_EQ(ShownCoins(), std::to_string(before + 500));

    GameEntry::UIManager().OpenUI(UISortingOrder::FullSCreenRewardUI_UIView,
                                  FullSCreenRewardUIPram{.RewardId = 312, .TipText = "回归介绍", .AnalyseText = "gift"});
    // Read right after opening and before any tap, so the check below proves that the reward is
    // owned as soon as its window appears, not when it closes.
    const int gift = Wallet().GoldCnt;
    EXPECT_GT(gift, before + 500);
    See("reward-full");
    hand.Tap({540, 900});
    EXPECT_TRUE(WaitFor([&] { return !Shows(UISortingOrder::FullSCreenRewardUI_UIView); }, 5));
    game.Pass(2);
    EXPECT_EQ(ShownCoins(), std::to_string(gift));

    GameEntry::UIManager().OpenUI(UISortingOrder::GetCollectUI_UIView, 2);
    game.Pass(1);
    See("collect-chest");
    hand.Tap({540, 900});
    EXPECT_TRUE(WaitFor([&] { return !Shows(UISortingOrder::GetCollectUI_UIView); }, 5));
    for(const auto &[window, picture] :
        {std::pair{UISortingOrder::LevelChestUIWin_UIView, "level-chest"}, std::pair{UISortingOrder::RemoveAdWin_UIView, "no-ads"}})
    {
        GameEntry::UIManager().OpenUI(window);
        See(picture);
        // These two windows have to close on a tap outside them, without a button being pressed.
        hand.Tap({540, game.app.stage.Size().y - 60}); // beside it
        game.Pass(1);
        EXPECT_FALSE(Shows(window));
    }
}

TEST_F(ShopTest, AFullChestWaitsOnTheHomeScreen)
{
    ASSERT_TRUE(GoHome(24));
    GameEntry::DataManager().RewardGetData.Set(&RewardGetData::StarChestCnt, 200);
    // Hiding and showing the home screen makes it look at the star count again, as it would when
    // the player returns from a level.
    GameEntry::UIManager().HideUI(home);
    GameEntry::UIManager().ShowUI(home);
    static constexpr UISortingOrder chest = UISortingOrder::OpenChestUI_UIView;
    ASSERT_TRUE(WaitFor([&] { return Shows(chest); }));
    game.Pass(1);
    hand.Tap({540, 900});
    game.Pass(1.5);
    hand.TakePicture("chest-home");
    hand.Tap({540, 900});
    ASSERT_TRUE(WaitFor([&] { return !Shows(chest); }));
    game.Pass(5);
    hand.TakePicture("chest-home-after");
    // The test does not know what the chest contained, so it compares the counter with the wallet
    // instead of with a fixed sum.
    EXPECT_EQ(ShownCoins(), std::to_string(Wallet().GoldCnt));
    // A lock left over from the flight would make the home screen deaf to touches.
    EXPECT_FALSE(gui::InputLock::Held());
}

// ---- the store ----

TEST_F(ShopTest, CoinsAndBundlesAreBoughtOnThePageAndOverALevel)
{
    ASSERT_TRUE(GoHome(24));
    const gui::Component &page = *static_cast<gui::List &>(Part(home, "MenuList")).RowAt(0);
    // Serves the shop page at home and the shop window over a level alike, as both have a
    // UI_ShopUI at their root. The cast is unchecked, so another component must not be passed.
    const auto row = [](const gui::Component &shelf, int index) -> gui::Object & {
        return *static_cast<const GuiGameStage::UI_ShopUI &>(shelf).m_List_ShopItem.RowAt(index);
    };
    Press(home, "BottomCom.Btn_Bottom0");
    See("shop-page");

    int coins = Wallet().GoldCnt;
    hand.Tap(row(page, 2)); // 200 coins
    // The wallet is awaited first and the counter checked only after the flight. With 500 coins,
    // the wallet reaches 700 here while the counter may still show less.
    ASSERT_TRUE(WaitFor([&] { return Wallet().GoldCnt == coins + 200; }));
    game.Pass(0.8);
    hand.TakePicture("shop-page-coins");
    game.Pass(4);
    EXPECT_EQ(ShownCoins(), std::to_string(coins + 200));

    // Read again, because the coins of the first purchase are already in the wallet.
    coins = Wallet().GoldCnt;
    const int hints = Wallet().TipCnt;
    // The basket holds 400 coins, two hints and a time of endless lives, and each part is checked
    // on its own.
    hand.Tap(row(page, 0)); // the first basket, which is sold once
    ASSERT_TRUE(WaitFor([&] { return Wallet().GoldCnt == coins + 400; }));
    EXPECT_EQ(Wallet().TipCnt, hints + 2);
    EXPECT_TRUE(Lives().IsInfiniteHP());
    game.Pass(0.5);
    hand.TakePicture("shop-page-basket");
    game.Pass(0.8);
    hand.TakePicture("shop-page-basket-flies");
    game.Pass(4);
    EXPECT_EQ(ShownCoins(), std::to_string(coins + 400));
    EXPECT_FALSE(gui::InputLock::Held());
    See("shop-page-after");

    Levels().Open({});
    game.Pass(1);
    // The shop is opened only once the level accepts touches, so that the last check proves a
    // return to that same state.
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    GameEntry::UIController().JumpToShopUI();
    game.Pass(1);
    coins = Wallet().GoldCnt;
    hand.Tap(row(*Shows(shop)->GetRootGcom(), 2));
    ASSERT_TRUE(WaitFor([&] { return Wallet().GoldCnt > coins; }));
    game.Pass(1.5);
    hand.TakePicture("shop-level-coins");
    // Over a level the shop closes by itself after the purchase, and the level must take touches
    // again soon afterwards.
    EXPECT_TRUE(WaitFor([&] { return !Shows(shop); }, 5)) << "back to the level";
    EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 1));
}

TEST_F(ShopTest, TheLongListHasAnOfferAndCoinsForAVideo)
{
    ASSERT_TRUE(GoHome(24));
    // The seller and its offer have to exist before the shop page is opened, since the page is
    // expected to show them.
    StandInSeller seller(ActivityType::NewPlayerBundle);
    seller.shopOffer = {.title = "Picnic feast", .purchaseId = 12, .endTime = TimeComponent::Ts() + 18'720};
    Press(home, "BottomCom.Btn_Bottom0");
    game.Pass(1);
    auto &list = static_cast<GuiGameStage::UI_ShopUI *>(static_cast<gui::List &>(Part(home, "MenuList")).RowAt(0))->m_List_ShopItem;
    hand.TakePicture("shop-page-offer");
    // Scrolls to the end of the list, where the last row carries the button that is tapped next.
    hand.Drag({540, 1500}, {540, 300});
    game.Pass(1);
    hand.Tap(*list.RowAt(list.Count() - 1)->Find("Btn_Purchase"));
    See("shop-page-more");
    const int coins = Wallet().GoldCnt;
    // The video row is found by its label "30", as its index depends on the offer and on the rows
    // above. RowAt may give null for a row, hence the check before Find.
    for(int row = 0; row < list.Count(); ++row)
        if(const auto *text = list.RowAt(row) ? list.RowAt(row)->Find<gui::Text>("Text_Num") : nullptr; text && text->GetText() == "30")
            hand.Tap(*list.RowAt(row));
    EXPECT_TRUE(WaitFor([&] { return Wallet().GoldCnt == coins + 30; }, 5));
    See("shop-page-video");
}

namespace
{
struct BrokenVideoTest : ShopTest
{
    // The store is absent and the video service crashes, so the reward can't come from a video
    // that was watched.
    BrokenVideoTest() : ShopTest({.level = 24, .services = "store=no ads=crash"}) {}
};
}

TEST_F(BrokenVideoTest, FreeCoinsAreGivenOnceWhenTheVideoCannotBeShown)
{
    ASSERT_TRUE(game.Start());
    game.Pass(2);
    const int coins = Wallet().GoldCnt;
    Press(home, "Btn_PlayerGold");
    game.Pass(0.5);
    Press(freeCoins, "n0.BtnVideo");
    // Long enough for a second grant to show up: the sum must be 25 more, not 50.
    game.Pass(4);
    EXPECT_EQ(Wallet().GoldCnt, coins + 25);
    EXPECT_EQ(ShownCoins(), std::to_string(coins + 25));
    EXPECT_FALSE(Shows(freeCoins));
}

TEST_F(ShopTest, CoinsBoughtAtALostLevelRescueIt)
{
    Enter(21);
    // With the free revival marked as used, the rescue has to be paid for, which this test needs.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    // Too little for the rescue. The purchase makes it 10 + 200 = 210, and the rescue costs 100,
    // which leaves 110.
    Own(10);
    Lose();
    ASSERT_TRUE(WaitFor([&] { return Shows(failed); }));
    game.Pass(2);
    Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    ASSERT_TRUE(WaitFor([&] { return Shows(freeCoins); }));
    game.Pass(1);
    // Refusing the free coins leads on to the shop, so the player gets a second way to pay.
    Press(freeCoins, "n0.BtnClose");
    ASSERT_TRUE(WaitFor([&] { return Shows(shop); }));
    game.Pass(1);
    hand.Tap(*static_cast<GuiGameStage::UI_ShopUI *>(Shows(shop)->GetRootGcom())->m_List_ShopItem.RowAt(2));
    ASSERT_TRUE(WaitFor([&] { return Wallet().GoldCnt == 210; }));
    game.Pass(4);
    hand.TakePicture("shop-failed");
    // The shop may have closed by itself after the purchase, and Press needs a window that is
    // open.
    if(Shows(shop))
        Press(shop, "Btn_Close");
    game.Pass(1);
    Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    EXPECT_EQ(Wallet().GoldCnt, 110);
}

// Killed in the middle of a purchase, or while what was earned flies: the player owns all of it, and once.
TEST(Shop, IsExactWhereverTheGameIsKilled)
{
    // The moments lie on both sides of the payment: 0.05 and 0.4 come before it, 0.7, 1.3 and 2.5
    // after it.
    for(const double moment : {0.05, 0.4, 0.7, 1.3, 2.5})
    {
        const TemporaryFolder played, killed;
        int coins = 0;
        {
            TestGame game({.level = 24, .services = "store=yes,600 ads=yes", .folder = played.path});
            ASSERT_TRUE(game.Start());
            game.Pass(2);
            // Read before the 30 earned coins are set, so the expected sum can add them
            // explicitly.
            coins = GameEntry::DataManager().PlayerGameData.GoldCnt;
            GameEntry::DataManager().RewardGetData.Set(&RewardGetData::CoinGet, 30); // of the last levels
            // Showing the home screen again starts the collection of the 30 coins, which then
            // overlaps with the purchase.
            GameEntry::UIManager().HideUI(UISortingOrder::MainMenu_UIView);
            GameEntry::UIManager().ShowUI(UISortingOrder::MainMenu_UIView);
            InAppPurchaseHelper::BuyGood(1, InAppPurchaseHelper::PayPosition::Else);
            game.Pass(moment);
            // The copy is the kill: it holds what was on disk at that moment and misses whatever
            // the running game writes later, even when it shuts down at the end of this block.
            std::filesystem::copy(played.path, killed.path, std::filesystem::copy_options::recursive);
        }
        const bool paid = moment > 0.6;
        // The first start has to complete what was interrupted, and the second must not grant it
        // again. For 0.4 both expect coins + 30, for 0.7 both expect coins + 230.
        for(int start = 0; start < 2; ++start)
        {
            TestGame game({.services = "store=yes ads=yes", .folder = killed.path});
            ASSERT_TRUE(game.Start());
            game.Pass(4);
            EXPECT_EQ(GameEntry::DataManager().PlayerGameData.GoldCnt, coins + 30 + (paid ? 200 : 0)) << moment;
            const auto *screen = GameEntry::UIManager().GetShowingUI(UISortingOrder::MainMenu_UIView);
            EXPECT_EQ(static_cast<gui::Text *>(screen->GetRootGcom()->Find("Btn_PlayerGold.Text_Cnt"))->GetText(),
                      std::to_string(GameEntry::DataManager().PlayerGameData.GoldCnt));
        }
    }
}
