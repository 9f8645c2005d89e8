#include "ui/screens/home/shop/ShopList.h"
#include "data/config/ConfigManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "platform/store/PlayerDataManager.h"
#include "tests/support/ShopTest.h"
#include "tests/support/StandInActivity.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/home/UIController.h"

namespace
{
struct Sellers
{
    // Replaces the offers of all three sellers at once: a type missing from the map loses its
    // offer, so Sell({}) clears everything. An endTime of 0 stands for an offer without a clock.
    void Sell(const std::map<ActivityType, int> &products, std::int64_t endTime = 0)
    {
        for(StandInSeller *seller : {&starter, &ice, &gifts})
            seller->shopOffer =
                products.contains(seller->type)
                    ? std::optional(LevelOffer{.title = "Picnic feast", .purchaseId = products.at(seller->type), .endTime = endTime})
                    : std::nullopt;
    }
    StandInSeller starter{ActivityType::NewPlayerBundle}, ice{ActivityType::ActivityBreakIce}, gifts{ActivityType::LimitedGifts};
};

// The page of the shop, with a store that sells nothing: only what was asked for is of interest.
struct ShopListTest : ShopTest
{
    explicit ShopListTest(const char *services = "store=no ads=yes") : ShopTest({.level = 24, .services = services}) {}
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        game.Pass(2);
        // Comes after the start, so the sellers do not exist while the game is starting. If the
        // start fails, the optional stays empty.
        sellers.emplace();
    }
    void OpenPage(const char *tab = "BottomCom.Btn_Bottom0")
    {
        Press(home, tab);
        game.Pass(1);
    }
    void ComeAgain() // what is sold changes only between two visits
    {
        OpenPage("BottomCom.Btn_Bottom2");
        OpenPage();
    }
    void Refresh()
    {
        GameEntry::Event().Fire(UIInfoUpdatedEventArg());
        game.Pass(0.1);
    }
    // Taps the last row, which is the "more" row in the short list only. It therefore needs a page
    // that has just been opened; on the long list it would tap a product.
    void ShowMore()
    {
        hand.Tap(*Row(Shelf().Count() - 1).Find("Btn_Purchase"));
        game.Pass(0.5);
    }
    // Rows name their button in one of two ways, so the first name is tried before the second is
    // taken for granted. The result is dereferenced: the row must have one of them.
    static gui::Component &ButtonOf(const gui::Component &row)
    {
        return *row.Find<gui::Component>(row.Find("PurchaseBtn") ? "PurchaseBtn" : "Btn_Purchase");
    }
    static InPurchaseData &Bought() { return GameEntry::DataManager().InPurchaseData; }

    std::optional<Sellers> sellers;
};

// Writes the list as short text, one word a row: the letter of its kind, then the product if its
// number is above 0. A row of kind 1 with product 13 becomes "b13 ", and a row without a product
// is just "more " or "video ". The order of kinds must match the values of ShopListType.
std::string Listed(bool isLong)
{
    static constexpr const char *kinds[] = {"*", "b", "c", "more", "video"};
    std::string rows;
    for(const ShopListData &row : GetShopList(isLong))
        rows += kinds[int(row.ItemType)] + (row.InpurID > 0 ? ToText(row.InpurID) : "") + " ";
    return rows;
}
}

TEST_F(ShopListTest, FollowsWhatThePlayerHasBoughtAndWatched)
{
    EXPECT_EQ(Listed(false), "b13 b11 c1 c3 more ");
    EXPECT_EQ(Listed(true), "b13 b11 b12 video c1 c2 c3 c4 c5 ");

    // Product 13 gives way to 27 at the head of the list, and having watched a video takes the
    // video row away.
    Bought().Count(13, "receipt");
    GameEntry::DataManager().RewardAdInfo.WatchRewardAd(RewardADType::ShopCoin);
    EXPECT_EQ(Listed(true), "b27 b11 b12 c1 c2 c3 c4 c5 ") << "the first basket is sold once, and videos have a pause";

    Bought().Count(5, "another");
    EXPECT_EQ(Listed(false), "b12 b11 b14 c3 c4 c5 more ") << "who pays more sees larger things";
    for(int look = 0; look < 30; ++look)
        Bought().AddShopOpenCount();
    EXPECT_EQ(Listed(false), "b11 b12 c2 c3 c4 more ") << "and who only looks, smaller ones again";
}

TEST_F(ShopListTest, TheFirstActivityThatShowsIsFeatured)
{
    using enum ActivityType;
    // The order of precedence is NewPlayerBundle, ActivityBreakIce, LimitedGifts, whatever the
    // order in the map. An activity that shows but has product 0 still takes the place: with
    // LimitedGifts at 101 and ActivityBreakIce at 0 nothing is featured, and the 101 does not step
    // in.
    const struct
    {
        std::map<ActivityType, int> sell;
        int featured;
    } cases[] = {
        {{}, 0},
        {{{LimitedGifts, 101}}, 101},
        {{{LimitedGifts, 101}, {ActivityBreakIce, 121}}, 121},
        {{{ActivityBreakIce, 121}, {NewPlayerBundle, 24}}, 24},
        {{{LimitedGifts, 101}, {ActivityBreakIce, 0}}, 0}, // all sold
        {{{NewPlayerBundle, 9999}}, 0},
    };
    for(const auto &[sell, featured] : cases)
    {
        sellers->Sell(sell);
        EXPECT_EQ(GetSpecialBundleData() ? GetSpecialBundleData()->buyID : 0, featured);
    }
}

TEST_F(ShopListTest, TheFeaturedOfferCountsDownToNothing)
{
    // Opening the page takes about one of the 65 seconds, so the clock passes 60 well within the 6
    // seconds allowed below.
    sellers->Sell({{ActivityType::LimitedGifts, 101}}, TimeComponent::Ts() + 65);
    OpenPage();
    const auto shown = [&] { return Shelf().RowAt(0)->Find<gui::Text>("Time_Txt")->GetText(); };
    const auto isShown = [&](double left) { return shown() == TimeComponent::GetTimeStringLimitTime(left); };
    hand.TakePicture("shop-page-small-offer");
    EXPECT_TRUE(WaitFor([&] { return isShown(60); }, 6));
    // Jumps beyond the end of the offer in one go; the clock must then stop at 0 and not run below
    // it.
    game.device.Pass(100); // as when the game slept
    EXPECT_TRUE(WaitFor([&] { return isShown(0); }, 3)) << shown();

    sellers->Sell({{ActivityType::LimitedGifts, 101}});
    ComeAgain();
    EXPECT_EQ(shown(), "") << "one that stays has no clock";
}

TEST_F(ShopListTest, ARefreshIsNoTapOnShowMore)
{
    OpenPage();
    const int few = Shelf().Count();
    Refresh();
    EXPECT_EQ(Shelf().Count(), few);

    Bought().ShopLevel = 2; // which ten of those taps would lower
    ShowMore();
    const int all = Shelf().Count();
    EXPECT_GT(all, few);
    // Twelve is more than the ten taps that would lower ShopLevel, so refreshes mistaken for taps
    // would show in the level as well as in the length of the list.
    for(int refresh = 0; refresh < 12; ++refresh)
        Refresh();
    EXPECT_EQ(Shelf().Count(), all);
    EXPECT_EQ(Bought().ShopLevel, 2);
    // One value means one report: the tap in ShowMore was counted and the refreshes were not.
    EXPECT_EQ(Reported("click_showmore", "level_id"), "24 ");

    ComeAgain();
    EXPECT_LT(Shelf().Count(), all) << "each visit begins with the short list";
}

TEST_F(ShopListTest, EachVisitBeginsAtTheTop)
{
    sellers->Sell({{ActivityType::LimitedGifts, 101}});
    OpenPage();
    const Vec2 top = Shelf().RowAt(0)->Center();
    hand.Drag({540, 1500}, {540, 300});
    game.Pass(1);
    ASSERT_GT(Shelf().Offset().y, 0);
    ComeAgain();
    EXPECT_NEAR(Shelf().RowAt(0)->Center().y, top.y, 1) << "not under the status bar";
}

// The prices stand where a right thumb scrolls.
TEST_F(ShopListTest, WhoStopsOrDragsTheListByAPriceBuysNothing)
{
    OpenPage();
    ShowMore();
    const gui::Component &price = ButtonOf(*Shelf().RowAt(2));
    // A short, fast drag leaves the list gliding, so the tap that follows lands on a moving list
    // and has to stop it without buying.
    hand.Drag({300, 1500}, {300, 1340}, 0.2);
    hand.Wait(0.1);
    hand.Tap(price);
    const float stopped = Shelf().Offset().y;
    game.Pass(1);
    // Unchanged after a second, so the tap really ended the glide.
    EXPECT_EQ(Shelf().Offset().y, stopped);
    // A slow drag that starts on the price itself: the list must move with it by about 100, and
    // letting go must not count as a tap.
    hand.Drag(price.Center(), price.Center() - Vec2{0, 100}, 1);
    EXPECT_NEAR(Shelf().Offset().y, stopped + 100, 20) << "it follows the finger";
    EXPECT_EQ(Reported("inapp_purchase", "goods_id"), "");

    game.Pass(3);
    hand.Tap(price);
    game.Pass(0.5);
    // With the list at rest the same button does sell. Row 2 of the long list is product 12, as
    // the list "b13 b11 b12 ..." above shows.
    EXPECT_EQ(Reported("inapp_purchase", "goods_id"), "12 ");
}

// Rows come and go and are used for others; each must sell what it says, once, by its button and beside it.
TEST_F(ShopListTest, EveryRowSellsWhatItShows)
{
    OpenPage();
    std::string products, positions;
    // Taps each product row from the bottom up and notes what should be reported. Rows with a
    // negative product, such as the one that shows more, are passed over. The GetShopList call
    // must use the same length as the page, or the count check stops the lambda; the test itself
    // would go on.
    const auto tapAll = [&](bool isLong) {
        const std::vector<ShopListData> rows = GetShopList(isLong);
        ASSERT_EQ(Shelf().Count(), int(rows.size()));
        for(int index = int(rows.size()); index-- > 0;)
        {
            const ShopListData &listed = rows[std::size_t(index)];
            if(listed.InpurID < 0)
                continue;
            gui::Component &row = Row(index), &button = ButtonOf(row);
            EXPECT_EQ(button.Find<gui::Text>("title")->GetText(),
                      GameUtils::GetPriceFormat(GameEntry::ConfigManager().inPurchaseConfigDic[listed.InpurID]));
            EXPECT_EQ(button.FindController("Video")->PageName(), "no");
            // Odd rows are tapped on the button and even ones on the row itself, so both ways of
            // buying are covered.
            hand.Tap(index % 2 ? button : row);
            game.Pass(0.3);
            products += Format("{0} ", listed.InpurID);
            // The expected position is 7 for the featured bundle and 4 for other rows, each one
            // less on the long list: 7 and 4 become 6 and 3.
            positions += Format("{0} ", (listed.ItemType == ShopListType::SpecialBundle ? 7 : 4) - isLong);
        }
    };
    tapAll(false);
    sellers->Sell({{ActivityType::LimitedGifts, 101}}); // moves all the others
    ComeAgain();
    tapAll(false);
    ShowMore();
    tapAll(true);
    sellers->Sell({});
    Bought().Count(13, "receipt");
    GameEntry::DataManager().RewardAdInfo.WatchRewardAd(RewardADType::ShopCoin);
    ComeAgain();
    ShowMore();
    tapAll(true);
    // The whole history is compared at the end, so a missing, doubled or swapped request in any of
    // the rounds fails here.
    EXPECT_EQ(Reported("inapp_purchase", "goods_id"), products);
    EXPECT_EQ(Reported("inapp_purchase", "pay_position"), positions);
}

TEST_F(ShopListTest, AFingerThatTapsOnAfterShowMoreBuysNothing)
{
    OpenPage();
    // Kept as a point and not as a button: after the first tap the list grows and product rows may
    // lie under the finger.
    const Vec2 more = ButtonOf(Row(Shelf().Count() - 1)).Center();
    for(int tap = 0; tap < 6; ++tap)
    {
        hand.Tap(more);
        game.Pass(0.2);
    }
    EXPECT_EQ(Reported("inapp_purchase", "goods_id"), "");
    // The protection must be short: half a second later a tap on a product has to work again.
    game.Pass(0.5);
    hand.Tap(ButtonOf(Row(1)));
    EXPECT_NE(Reported("inapp_purchase", "goods_id"), "");
}

namespace
{
struct SellingShopTest : ShopListTest
{
    SellingShopTest() : ShopListTest("store=yes,300 ads=yes") {}
};
}

// The finger stays where it has bought something, and taps on.
TEST_F(SellingShopTest, NoSecondTapAsksForAnotherProduct)
{
    GameEntry::PlayerDataManager().inAppPurchaseInfo.Bought.Add(this, [this](const InPurchaseConfig &good) {
        // Puts a different product into the featured row right after the purchase, the very moment
        // at which a second tap could buy the wrong thing.
        if(good.id == 12) // the offer goes on with its next step
            sellers->Sell({{ActivityType::LimitedGifts, 14}});
    });
    for(const bool isLong : {false, true})
        for(int index = 0, count = 1; index < count; ++index)
        {
            // Forgets earlier purchases, so that each row is tried on the same list and not on one
            // changed by the round before.
            Bought() = {};
            sellers->Sell({{ActivityType::LimitedGifts, 12}});
            ComeAgain();
            if(isLong)
                ShowMore();
            count = Shelf().Count();
            // The point is taken once, before the first tap, and stays fixed while rows change
            // beneath it.
            const Vec2 place = ButtonOf(Row(index)).Center();
            const std::string before = Reported("inapp_purchase", "goods_id");
            for(const double pause : {0.1, 0.3, 0.7, 1.2, 3., 0.})
            {
                hand.Tap(place);
                game.Pass(pause);
            }
            // Reported returns everything since the start, so the part known before this round is
            // cut off and only its own purchases are read.
            std::stringstream asked(Reported("inapp_purchase", "goods_id").substr(before.size()));
            std::set<int> products;
            for(int product = 0; asked >> product;)
                products.insert(product);
            // The same product may be asked for several times, and a row that sells nothing gives
            // an empty set; two different products are the failure.
            EXPECT_LE(products.size(), 1u) << index << (isLong ? " long: " : " short: ") << testing::PrintToString(products);
        }
    // The listener was added under this test's address and captures it, so it is taken off before
    // the test object goes away.
    GameEntry::PlayerDataManager().inAppPurchaseInfo.Bought.Remove(this);
}

TEST_F(SellingShopTest, ThePageIsSwipedInWithTheRowsOfTheNewVisit)
{
    OpenPage();
    hand.Tap(ButtonOf(Row(0))); // sold once
    // Once bought, the row can no longer be touched, which marks it as a row of the old visit.
    ASSERT_TRUE(WaitFor([&] { return !Row(0).Touchable(); }));
    game.Pass(5);
    OpenPage("BottomCom.Btn_Bottom1");
    // Checked after changing to another tab and before the shop is opened again: the rows must
    // already be renewed by then, or the old ones would be seen sliding in.
    EXPECT_TRUE(Row(0).Touchable());
}

// ---- the store ----

namespace
{
struct StoreCase
{
    const char *answer;
    bool sells;
};
struct StoreTest : ShopTest, testing::WithParamInterface<StoreCase>
{
    StoreTest() : ShopTest({.services = GetParam().answer}) {}
};
}

// Compares the level's clock before the shop opens, after it has closed and one second later. It
// must stand still while the shop shows, although more than a second goes by there, and then run
// on at once.
TEST_P(StoreTest, TheLevelWaitsExactlyWhileTheShopShows)
{
    // An ASSERT inside Enter leaves only Enter, so the macro is needed to end this test too.
    ASSERT_NO_FATAL_FAILURE(Enter(28)); // has a clock
    Tap(*Next());
    game.Pass(1);
    const int coins = Wallet().GoldCnt;
    const float left = Levels().Clock().Left();
    GameEntry::UIController().JumpToShopUI();
    game.Pass(1);
    const Vec2 pack = Row(2).Center(); // 200 coins
    // Two extra taps while the store is busy must not buy again; the wallet check below allows for
    // a single pack of 200.
    for(int impatient = 0; impatient < (GetParam().sells ? 3 : 1); ++impatient)
        hand.Tap(pack);
    if(!GetParam().sells)
    {
        const bool isTold = WaitFor([&] { return Shows(UISortingOrder::TipUI_UIView) != nullptr; }, 3);
        EXPECT_EQ(isTold, std::string_view(GetParam().answer) != "store=no") << "who cancels knows it";
        Press(shop, "Btn_Close");
    }
    // After a sale nobody presses close: the shop has to go by itself. After a refusal the button
    // above has closed it.
    ASSERT_TRUE(WaitFor([&] { return !Shows(shop); }));
    EXPECT_NEAR(Levels().Clock().Left(), left, 0.05);
    EXPECT_EQ(Wallet().GoldCnt, coins + (GetParam().sells ? 200 : 0));
    game.Pass(1);
    EXPECT_NEAR(Levels().Clock().Left(), left - 1, 0.1);
    EXPECT_TRUE(Levels().CanPropClick());
    EXPECT_FALSE(gui::InputLock::Held() || Shows(UISortingOrder::WaitUI_UIView));
}

INSTANTIATE_TEST_SUITE_P(Shop, StoreTest,
                         testing::Values(StoreCase{"store=yes", true}, StoreCase{"store=yes,5000", true}, StoreCase{"store=no", false},
                                         StoreCase{"store=fail,1000", false}),
                         [](const auto &test) { return ToText(test.index); });

TEST_F(ShopTest, WhatArrivesInTheMiddleOfALevelDoesNotHoldTheFinger)
{
    ASSERT_NO_FATAL_FAILURE(Enter(21));
    const int hints = Wallet().TipCnt;
    InAppPurchaseHelper::BuyGood(13, InAppPurchaseHelper::PayPosition::Else);
    ASSERT_TRUE(WaitFor([&] { return Wallet().TipCnt == hints + 2; }));
    EXPECT_FALSE(gui::InputLock::Held());
}

TEST_F(ShopTest, NoAdsArePaidOnceAndComeBackByRestoring)
{
    static constexpr UISortingOrder noAds = UISortingOrder::RemoveAdWin_UIView;
    ASSERT_TRUE(GoHome(24));
    // Runs three times with the count of purchases expected to be 1 each time: while the flag is
    // set, and also when it was cleared but the store still knows of the purchase, buying must
    // succeed without being counted again.
    const auto buy = [&] {
        GameEntry::UIManager().OpenUI(noAds);
        game.Pass(0.5);
        Press(noAds, "n0.BtnRemoveAd");
        game.Pass(1);
        EXPECT_FALSE(Shows(noAds));
        EXPECT_TRUE(Wallet().NoAd);
        EXPECT_EQ(GameEntry::DataManager().InPurchaseData.InPurchaseCnt, 1);
    };
    buy();
    buy();
    Wallet().SetNoAd(false); // as on a new device
    buy();

    Wallet().SetNoAd(false);
    InAppPurchaseHelper::Restore();
    EXPECT_TRUE(WaitFor([&] { return Wallet().NoAd; }));
}
