/*
 * Plays through the windows of the offers by touch, in a running game whose store and ads are set
 * by a services string. OfferTest prepares the player; a test then brings a window up through the
 * popup queue, the end of a level or the home button, and Buy compares the belongings before and
 * after with one reward set. Tests that walk through whole tables overwrite the live offer between
 * purchases, which is why OpenFromButton refreshes the home screen first. A jump of the device's
 * clock is followed by a short run of the game, so that the offers can notice it.
 */
#include "OfferTests.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/tables/FestivalBundleInfo.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/LimitGiftInfo.h"
#include "engine/gui/Package.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/ads/AdManager.h"
#include "platform/store/InAppPurchaseInfo.h"
#include "tests/support/ShopTest.h"
#include "ui/GuiActivityLimitGift/UI_GiftPanel.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/UIController.h"

using Type = ActivityType;
using enum UISortingOrder;
// Dates are counted from the test game's default moment, so moving that moment shifts them
// together and can put them on other weekdays than their names say.
static constexpr double day = TimeComponent::day, saturday = TestGame::defaultNow, tuesday = saturday + 3 * day,
                        christmas = saturday + 343 * day;

// A player at home whose account is three days old.
struct OfferTest : ShopTest
{
    // The number is the store's delay in milliseconds: SlowStoreTest uses 1500, and its taps at
    // 1.2 and 1.6 seconds fall on either side of the answer.
    static constexpr const char *quickStore = "store=yes,300 ads=yes";

    // The defaults suit offers that depend on neither the weekday nor the level. Fixtures that do
    // depend on them pass their own.
    OfferTest(const std::set<Type> &offers, double now = tuesday, int level = 30, const char *services = quickStore)
        : ShopTest({.level = level, .now = now, .services = services, .activities = offers})
    {
    }
    // The player's data is changed only after the game has started, and the three seconds at the
    // end let the home screen react before a test begins.
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        // The age is relative to the clock of the game, so it stays three days whatever date the
        // fixture chose.
        GameEntry::DataManager().AnalysisData.CreateTime = TimeComponent::Ts() - 3 * TimeComponent::day;
        // Marks the free revival as used up, so that it does not come between a lost level and the
        // window that a test waits for.
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
        // Find gives null in fixtures that did not ask for the break-ice offer. Where it exists,
        // its end time is cleared so that the offer starts afresh.
        if(auto *breakIce = ActivityBase::Find<ActivityBreakIce>())
            breakIce->ActivityEndTime = 0;
        game.Pass(3);
    }

    // Valid only while the main menu is showing, because the result of the lookup is used at once.
    static HomePage &HomeScreen() { return GameEntry::UIManager().GetShowingUI<class MainMenu_UIView>()->Middle(); }
    // Null when the offer has no button at the moment. Tests use that as the sign that an offer
    // has gone.
    static gui::Object *HomeButton(Type type) { return HomeScreen().buttons.GetButtonByType(type); }
    // The limited-gift, festival and break-ice windows hold the same kind of panel, but break-ice
    // names it differently. The cast is unchecked, so pass only one of these three windows.
    GuiActivityLimitGift::UI_GiftPanel &Panel(UISortingOrder window)
    {
        return static_cast<GuiActivityLimitGift::UI_GiftPanel &>(
            Part(window, window == BreakIceUI_UIView ? "breakIceCom" : "LimitGiftCom"));
    }

    // Throws instead of using a fatal assertion, which would leave only this helper and let the
    // test go on tapping in a window that is not there. The picture is taken at the moment of
    // failure and its name goes into the message.
    void AwaitWindow(UISortingOrder window)
    {
        if(!WaitFor([&] { return Shows(window); }))
            throw std::runtime_error("The window did not open: " + hand.TakePicture("offers-missing"));
        game.Pass(0.8);
    }
    // Leaving the home screen and entering it again makes the popup queue run from its start, so
    // an offer that has become due since then gets its turn.
    void RunQueueUntil(UISortingOrder window)
    {
        GameEntry::UIManager().HideUI(home);
        GameEntry::UIManager().ShowUI(home);
        AwaitWindow(window);
    }
    // Goes the player's way to a window that does not open by itself. The refresh comes first
    // because tests change offers behind the screen's back, and the button is looked up only after
    // the screen has had 0.1 seconds to rebuild.
    void OpenFromButton(Type type, UISortingOrder window)
    {
        Offers::RefreshScreens();
        game.Pass(0.1);
        if(!HomeButton(type))
            throw std::runtime_error("The offer has no button");
        hand.Tap(*HomeButton(type));
        AwaitWindow(window);
    }
    void TapAndWait(gui::Object &button, double seconds = 1)
    {
        hand.Tap(button);
        game.Pass(seconds);
    }

    // Taps the button twice and waits for the window to close, opening any card packs. The wallet must gain this reward set once.
    void Buy(UISortingOrder window, gui::Object &button, int rewardSet)
    {
        // Must be counted before the first tap, since the reward may be booked while the window is
        // still open.
        const Belongings expected = Belongings::Owned().Plus(rewardSet);
        hand.Tap(button);
        hand.Tap(button);
        // Waits at most 120 turns of 0.25 seconds, that is 30 seconds. If a card pack opens
        // meanwhile, it is tapped on each turn until it has gone, because it would otherwise keep
        // the purchase from finishing.
        for(int turn = 0; turn < 120 && Shows(window); ++turn, game.Pass(0.25))
            if(Shows(CardDrewUI_UIView))
                hand.Tap({540, 1700});
        EXPECT_FALSE(Shows(window)) << "reward set " << rewardSet;
        EXPECT_EQ(Belongings::Owned().counts, expected.counts) << "reward set " << rewardSet;
        // The wallet changes before the number on the screen has caught up, and input may be
        // locked meanwhile. The next step of a test taps again, so both must have settled.
        EXPECT_TRUE(WaitFor([&] { return ShownCoins() == ToText(Wallet().GoldCnt) && !gui::InputLock::Held(); }));
    }

    // Buys the gift at this position of a gift window, which must show that product's price. Position 3 buys them all.
    void BuyGift(UISortingOrder window, int position, int productId)
    {
        // The page of the panel decides how its cards are named. On page 2, position 1 becomes
        // "Row2.BuyBtn", while position 3 is "BuyAllBtn" on any page and keeps its price in
        // "title1" instead of "title".
        auto &panel = Panel(window);
        const char *card = panel.m_Gifts.Page() == 0 ? "Wide" : panel.m_Gifts.Page() == 1 ? "Tall" : "Row";
        auto &button = *panel.Find<gui::Component>(position == 3 ? "BuyAllBtn" : Format("{0}{1}.BuyBtn", card, position + 1));
        const InPurchaseConfig &product = *Offers::FindProduct(productId);
        // A card wired to the wrong product is caught here by its price, before anything is
        // bought.
        EXPECT_EQ(button.Find<gui::Text>(position == 3 ? "title1" : "title")->GetText(), "$" + product.price);
        Buy(window, button, product.RewardSetID);
    }

    // The number to compare with after a walk through the tables: a product of this type that no
    // row offers makes the two differ.
    static std::size_t CountOf(InPurchaseType type) { return Offers::ProductsOfType(type).size(); }
    // Needs a life to start the level with. The list belongs to the window of the lost level and
    // is valid only as long as that window is open.
    gui::List &BoxesBesideALostLevel()
    {
        LoseLevel(failed);
        game.Pass(2);
        return static_cast<gui::List &>(Part(failed, "LevelFailedCom.Com_Box.Com_BoxList"));
    }
};

// ---- limited gifts ----

struct LimitedGiftsTest : OfferTest
{
    static constexpr UISortingOrder window = LimitGiftUI_UIView;
    explicit LimitedGiftsTest(const char *services = quickStore) : OfferTest({Type::LimitedGifts}, tuesday, 30, services) {}
    static ActivityLimitedGifts &Gifts() { return The<ActivityLimitedGifts>(); }

    // Brings a chosen row up through the offer's own succession. The current row gets the wanted
    // one as its only successor for an unbought gift, and NewLimitGifts then moves on to it.
    // Setting the state must come before that call, since it decides which successors count.
    void OpenRow(int id)
    {
        LimitGiftInfo &previous = *GameEntry::ConfigManager().limitGiftInfoDic.Change().Find(Gifts().CurentLimitedGiftId);
        previous.levelDownIDs = {id};
        Gifts().State = ActivityLimitedGifts::LimitedState::Unbought;
        Gifts().NewLimitGifts();
        OpenFromButton(Type::LimitedGifts, window);
    }
};

TEST_F(LimitedGiftsTest, EveryProductOfEveryRowIsBoughtByTouch)
{
    std::set<int> bought;
    // A product can stand in several rows, so the set lets it be bought only where it turns up
    // first. For example, a row whose first two gifts were met earlier is opened only for its
    // remaining ones.
    for(const auto &[id, row] : *GameEntry::ConfigManager().limitGiftInfoDic)
        for(int position = 0; position < int(row.giftIDs.size()); ++position)
            if(bought.insert(row.giftIDs[position]).second)
            {
                OpenRow(id);
                if(position + 1 == int(row.giftIDs.size()))
                    hand.TakePicture(Format("offers-limited-{0}", id));
                BuyGift(window, position, row.giftIDs[position]);
                EXPECT_FALSE(HomeButton(Type::LimitedGifts));
            }
    // Fixes the number of distinct products, so a row that is added to or lost from the table is
    // noticed.
    EXPECT_EQ(bought.size(), 19u);
}

TEST_F(LimitedGiftsTest, BuyingOneOfThreeGreysItAndTheBuyAllButton)
{
    OpenRow(11);
    // Row 11 has product 103 at position 1 and 101 at position 0. Position 1 is the card "Row2",
    // the one that is tapped again below.
    BuyGift(window, 1, 103);
    OpenFromButton(Type::LimitedGifts, window);
    hand.TakePicture("offers-partly-bought");
    const int coins = Wallet().GoldCnt;
    // Neither the sold card nor the button for the whole set may take a payment now. Unchanged
    // coins show that both taps did nothing, and the last purchase shows that the other gifts can
    // still be had.
    TapAndWait(Panel(window).m_Row2.m_BuyBtn);
    TapAndWait(Panel(window).m_BuyAllBtn);
    EXPECT_EQ(Wallet().GoldCnt, coins);
    BuyGift(window, 0, 101);
}

TEST_F(LimitedGiftsTest, PopsUpOnceIsQuietAfterAWinAndClosesWhenTheNextGiftHasBegun)
{
    RunQueueUntil(window);
    // Reported joins the values of the events so far, each followed by a space. One entry
    // therefore means one opening, and the same text after the won level below proves that no
    // second one happened.
    EXPECT_EQ(Reported("open_inpur", "giftskin"), "限时礼包2 ");
    // Two days outlast the running gift. The window must close by itself although nobody touches
    // it, and the next gift is then ready to pop up.
    game.device.Pass(2 * day);
    game.Pass(3);
    EXPECT_FALSE(Shows(window));
    ASSERT_TRUE(Gifts().CanAutoPopUp());
    WinLevel();
    EXPECT_EQ(Reported("open_inpur", "giftskin"), "限时礼包2 ");
    // The package is unloaded some time after its window has closed, hence the long limit. The
    // lost level that follows must load it again to show the offer.
    EXPECT_TRUE(WaitFor([] { return !gui::Packages::Has("GuiActivityLimitGift"); }, 65));
    LoseLevel(window);
}

TEST_F(LimitedGiftsTest, IsOfferedAfterDeclinedLivesInTheShopAndBesideALostLevel)
{
    // Without lives the player is offered to buy some, and it is declining them that brings up the
    // gift window.
    UseUpLives();
    GameEntry::UIManager().OpenUI(lives);
    game.Pass(1);
    Press(lives, "PurchaseLivesCom.Btn_Cancel");
    AwaitWindow(window);
    TapAndWait(Panel(window).m_CloseBtn);
    EXPECT_EQ(Seller::FindShowing(Type::LimitedGifts)->GetShopOffer().value().purchaseId, 104);

    // One life is needed to enter the level that is to be lost.
    Lives().AddHp(1);
    gui::List &boxes = BoxesBesideALostLevel();
    hand.TakePicture("offers-lost-level");
    // The box beside the lost level sells product 102, not the 104 that the shop had, so the
    // reward is looked up for that product.
    const Belongings expected = Belongings::Owned().PlusProduct(102);
    TapAndWait(*boxes.RowAt(0)->Find("Buy_Btn"), 6);
    EXPECT_EQ(Belongings::Owned().counts, expected.counts);
    EXPECT_FALSE(Gifts().ActivityCanShow());
}

// Leaves 1.5 seconds between the tap and the store's answer, enough to close the window before it.
struct SlowStoreTest : LimitedGiftsTest
{
    SlowStoreTest() : LimitedGiftsTest("store=yes,1500") {}
};

TEST_F(SlowStoreTest, APurchasePaysOnceWheneverItsWindowCloses)
{
    for(const double moment : {0.1, 1.2, 1.6, 2., 2.6}) // before the store answers, during the flight, and after it
    {
        OpenRow(4);
        // Taken anew in each round, after the row is open and before the tap, because the rounds
        // before have already added their rewards.
        const Belongings expected = Belongings::Owned().PlusProduct(106);
        TapAndWait(Panel(window).m_Tall1.m_BuyBtn, moment);
        // Closes the window from outside at the chosen moment. The reward, the number on the
        // screen and the input lock must not depend on the window living on to finish its work.
        GameEntry::UIManager().CloseUI(window);
        game.Pass(8);
        EXPECT_EQ(Belongings::Owned().counts, expected.counts) << moment;
        EXPECT_EQ(ShownCoins(), ToText(Wallet().GoldCnt)) << moment;
        EXPECT_FALSE(gui::InputLock::Held()) << moment;
    }
}

// ---- festival ----

struct FestivalTest : OfferTest
{
    static constexpr UISortingOrder window = ActivityFestivalUI_UIView;
    FestivalTest() : OfferTest({Type::ActivityFestival}, christmas) {}
};

TEST_F(FestivalTest, EveryProductIsBoughtByTouch)
{
    ActivityFestival &festival = The<ActivityFestival>();
    PopupQueue::skippedSteps.insert(PopupOrder::CardGuide); // these gifts hold the player's first cards
    RunQueueUntil(window);
    hand.TakePicture("offers-festival-1");
    BuyGift(window, 0, 203);
    EXPECT_FALSE(HomeButton(Type::ActivityFestival));

    // Puts the festival at a stage without playing through the ones before. The list is padded
    // with a zero for each product of the earlier stages: stage 2 turns {a, b} into {0, a, b}, and
    // stage 5 puts six zeros in front. Purchases are cleared and the end is moved 100,000 seconds
    // ahead, so the stage neither counts as bought nor runs out.
    const auto open = [&](int stage, std::vector<int> products) {
        static constexpr int earlierProducts[] = {0, 1, 3, 4, 6};
        products.insert(products.begin(), earlierProducts[stage - 1], 0);
        festival.festivalStage = stage;
        festival.festivalRewards = products;
        festival.buyBundles.clear();
        festival.buyCount = 0;
        festival.festivalBundleEndTime = festival.festivalBundleFinalEndTime = TimeComponent::Ts() + 100'000;
        OpenFromButton(Type::ActivityFestival, window);
    };
    std::set<int> bought;
    // Holds the first and the last product id of this festival, both included.
    const std::vector<int> range = GameEntry::ConfigManager().festivalInfoDic[festival.festivalIndex].BundlesRange;
    int cheaper = 0;
    for(const InPurchaseConfig *product : Offers::ProductsOfType(InPurchaseType::FestivalBundle))
        if(product->id >= range[0] && product->id <= range[1])
        {
            // Stage 2 shows a pair, so the first product of the range has no partner yet and is
            // only recorded. From the second on, each is paired with the one before it. The new
            // product is passed first but bought at position 1, the second card.
            if(cheaper)
            {
                open(2, {product->id, cheaper});
                if(product->id == 205)
                    hand.TakePicture("offers-festival-2");
                BuyGift(window, 1, product->id);
            }
            cheaper = *bought.insert(product->id).first;
        }
    // The fourth entry of a group is the product that buys the whole group, which is why it is
    // bought at position 3. Groups that share this product are tried once.
    for(const auto &[id, row] : *GameEntry::ConfigManager().FestivalBundleInfoDic)
        if(bought.insert(row.BundleGroup[3]).second)
        {
            open(5, row.BundleGroup);
            hand.TakePicture("offers-festival-5");
            BuyGift(window, 3, row.BundleGroup[3]);
            EXPECT_FALSE(HomeButton(Type::ActivityFestival));
        }
    EXPECT_EQ(CountOf(InPurchaseType::FestivalBundle), bought.size());
}

// ---- no ads and break-ice ----

struct BreakIceTest : OfferTest
{
    static constexpr UISortingOrder window = BreakIceUI_UIView;
    // Break-ice has no button of its own here: its window is reached through the no-ads button, so
    // both offers must be active.
    BreakIceTest() : OfferTest({Type::NoAd, Type::ActivityBreakIce}) {}
};

TEST_F(BreakIceTest, PopsUpAfterALossAndEveryProductIsBoughtFromTheNoAdsButton)
{
    ActivityBreakIce &offer = The<ActivityBreakIce>();
    LoseLevel(window);
    game.Pass(1);
    // Showing the window once after a loss uses up its popup. Later openings come from the button.
    EXPECT_FALSE(offer.NeedPopBreakIce());
    TapAndWait(Panel(window).m_CloseBtn, 2);

    std::set<int> bought;
    for(const auto &[id, row] : *GameEntry::ConfigManager().BreakIceInfoDic)
        for(int position = 0; position < int(row.RewardSetID.size()); ++position)
            if(bought.insert(row.RewardSetID[position]).second)
            {
                // Replaces the row of the live offer. The list of purchases must be as long as the
                // row, with one entry for each product, and starts with nothing bought.
                offer.breakIceInfo = row;
                offer.buyInfos.assign(row.RewardSetID.size(), false);
                OpenFromButton(Type::NoAd, window);
                hand.TakePicture(Format("offers-break-ice-{0}", row.buttonType));
                // Despite its name, RewardSetID holds product ids here: BuyGift looks the entry up
                // as a product and takes the reward set from that.
                BuyGift(window, position, row.RewardSetID[position]);
            }
    EXPECT_EQ(bought.size(), CountOf(InPurchaseType::BreakIce));
}

struct NoAdsTest : OfferTest
{
    // Both offers are active, and the date alone decides which of them is shown: the plain one on
    // a Tuesday, the bundle on a Saturday.
    explicit NoAdsTest(double now = tuesday) : OfferTest({Type::NoAd, Type::NoAdBundle}, now) {}
};

struct NoAdsWeekendTest : NoAdsTest
{
    NoAdsWeekendTest() : NoAdsTest(saturday) {}
};

TEST_F(NoAdsTest, ThePlainOfferFollowsAnInterstitialAndGoesWhenBought)
{
    // Reports the end of an interstitial directly, without playing one, since that is what makes
    // the offer due.
    AdManager::OnInterstitialAdHidden();
    RunQueueUntil(RemoveAdWin_UIView);
    TapAndWait(Part(RemoveAdWin_UIView, "n0.BtnRemoveAd"), 3);
    EXPECT_TRUE(Wallet().NoAd);
    EXPECT_FALSE(HomeButton(Type::NoAd));
}

TEST_F(NoAdsWeekendTest, TheBundleReplacesThePlainOffer)
{
    AdManager::OnInterstitialAdHidden();
    RunQueueUntil(NoAdBundleUIWin_UIView);
    hand.TakePicture("offers-no-ads-bundle");
    EXPECT_FALSE(HomeButton(Type::NoAd));
    Buy(NoAdBundleUIWin_UIView, Part(NoAdBundleUIWin_UIView, "NoAdBundleCom.Btn_Buy"), 323);
    EXPECT_TRUE(Wallet().NoAd);
    // Buying the bundle also settles the plain offer, so neither window nor button may come back.
    EXPECT_FALSE(Shows(RemoveAdWin_UIView) || HomeButton(Type::NoAd) || HomeButton(Type::NoAdBundle));
}

// ---- starter ----

struct StarterTest : OfferTest
{
    static constexpr UISortingOrder window = NewPlayerBundleUIWin_UIView;
    // Level 13 is one win short of the offer's start.
    StarterTest() : OfferTest({Type::NewPlayerBundle}, tuesday, 13) {}
    void SetUp() override
    {
        OfferTest::SetUp();
        // Comes after the common set-up, which brings the player home. Each test below therefore
        // begins with the window open.
        WinLevel(window);
        game.Pass(1);
    }
};

TEST_F(StarterTest, OpensWithItsLevelIsBoughtAndGoes)
{
    hand.TakePicture("offers-starter");
    Buy(window, Part(window, "NewPlayerBundleCom.Btn_Buy"), 324);
    EXPECT_TRUE(Lives().IsInfiniteHP());
    EXPECT_FALSE(HomeButton(Type::NewPlayerBundle));
}

TEST_F(StarterTest, IsSoldInTheShopsFeaturedRow)
{
    TapAndWait(Part(window, "NewPlayerBundleCom.Btn_Close"), 3);
    GameEntry::UIController().JumpToShopUI();
    game.Pass(2);
    hand.TakePicture("offers-shop");
    // The shop sells the bundle as product 24, and its reward must arrive as it does from the
    // window.
    const Belongings expected = Belongings::Owned().PlusProduct(24);
    TapAndWait(*Row(0).Find("PurchaseBtn"), 6);
    EXPECT_EQ(Belongings::Owned().counts, expected.counts);
    EXPECT_FALSE(Row(0).Touchable()) << "sold";
    // The sold row stays in the open shop, greyed out. It disappears only when the shop is left
    // and entered again, and the missing time text tells that another row has moved up.
    Press(home, "BottomCom.Btn_Bottom2");
    game.Pass(1);
    GameEntry::UIController().JumpToShopUI();
    game.Pass(1);
    EXPECT_FALSE(Row(0).Find("Time_Txt")) << "the featured row has gone";
}

TEST_F(StarterTest, RunsOutUnderItsOpenWindow)
{
    // Two days outlast the offer, which must take its open window and its button away.
    game.device.Pass(2 * day);
    game.Pass(3);
    EXPECT_FALSE(Shows(window) || HomeButton(Type::NewPlayerBundle));
}

// ---- surprise ----

struct SurpriseTest : OfferTest
{
    SurpriseTest() : OfferTest({Type::ActivitySurprise}) {}
};

TEST_F(SurpriseTest, EveryAbandonedProductReturnsWithItsLargerReward)
{
    static constexpr UISortingOrder window = ActivitySurpriseUIWin_View;
    for(const int product : {2, 3, 4, 11, 12})
    {
        // Tells the store's listener of a purchase that failed, as if the player had backed out of
        // paying. That is what brings the product back as a surprise.
        Offers::Store().TellPurchase(0, product, false, 1, "");
        RunQueueUntil(window);
        hand.TakePicture(Format("offers-surprise-{0}", product));
        // The reward comes from SurRewardSetID, not from the RewardSetID of a normal purchase.
        Buy(window, Part(window, "mainCom.Buy_Btn"), Offers::FindProduct(product)->SurRewardSetID);
        // Lets the offer rest before the next abandoned product calls for it again.
        game.device.Pass(5 * 3600);
    }
}

// ---- gifts for videos ----

struct VideoGiftTest : OfferTest
{
    VideoGiftTest() : OfferTest({Type::ActivityPreroundBuff}) {}
};

TEST_F(VideoGiftTest, EachBoosterIsGrantedOnceAndThenCoolsDown)
{
    static constexpr UISortingOrder window = PreroundBuffWin_UIView;
    AwaitWindow(window);
    // The booster is tapped twice at once and once more after it was granted. One grant is 1800
    // seconds, so a second would show as about 3600; the tolerance of 10 covers the seconds that
    // have run off meanwhile.
    hand.Tap(Part(window, "n0.WatchBtn2"));
    TapAndWait(Part(window, "n0.WatchBtn2"), 4);
    hand.TakePicture("offers-boosters");
    TapAndWait(Part(window, "n0.WatchBtn2"));
    EXPECT_NEAR(double(Wallet().ClockTime), 1800, 10);
    TapAndWait(Part(window, "n0.WatchBtn1"), 4);
    EXPECT_NEAR(double(Wallet().AutoClearTime), 1800, 10);
    // With both boosters taken there is nothing left to offer, and the window closes by itself.
    EXPECT_FALSE(Shows(window) || gui::InputLock::Held());
    EXPECT_FALSE(The<ActivityPreroundBuff>().CanAutoPopUp());

    OpenFromButton(Type::ActivityPreroundBuff, window);
    // Four hours are the whole wait, and the button must wake up in the window that is already
    // open.
    game.device.Pass(4 * 3600);
    game.Pass(2);
    EXPECT_TRUE(Part(window, "n0.WatchBtn1").Touchable());
}

// It comes back after four hours, but the day ends at midnight UTC.
TEST_F(VideoGiftTest, ABoosterCountsDownOnlyIfItComesBackBeforeTheDayEnds)
{
    static constexpr UISortingOrder window = PreroundBuffWin_UIView;
    AwaitWindow(window);
    // A booster taken at 19:30 is back at 23:30 and shows a countdown. One taken an hour later, at
    // 20:30, would be back at 00:30, after the day has ended, so it shows no countdown and stays
    // grey.
    game.device.Pass(7.5 * 3600); // to half past seven in the evening
    TapAndWait(Part(window, "n0.WatchBtn2"), 4);
    EXPECT_TRUE(Part(window, "n0.WatchBtn2.time_txt").OnScreen());
    game.device.Pass(3600);
    TapAndWait(Part(window, "n0.WatchBtn1"), 4);
    // Taking the second booster has closed the window, so it must be opened again to look at the
    // button.
    OpenFromButton(Type::ActivityPreroundBuff, window);
    EXPECT_FALSE(Part(window, "n0.WatchBtn1.time_txt").OnScreen() || Part(window, "n0.WatchBtn1").Touchable());
    hand.TakePicture("offers-booster-taken");
}

struct WelfareTest : OfferTest
{
    static constexpr UISortingOrder window = ADWelfareWin_UIView;
    // Needs no activity: this window is a step of the popup queue, which the tests leave out
    // unless it is taken off the skipped steps. That has to happen before the level is lost.
    WelfareTest() : OfferTest({}) {}
    void SetUp() override
    {
        OfferTest::SetUp();
        PopupQueue::skippedSteps.erase(PopupOrder::AdWelfare);
        LoseLevel(window);
        game.Pass(1);
    }
};

TEST_F(WelfareTest, PaysEachGiftOnceAndThenCloses)
{
    const int coins = Wallet().GoldCnt, shuffles = Wallet().RefreshCnt;
    hand.Tap(Part(window, "n0.FreeBtn"));
    TapAndWait(Part(window, "n0.FreeBtn"), 4);
    TapAndWait(Part(window, "n0.FreeBtn"));
    // Three taps on the free gift pay its 10 coins once. The video then adds 40 more and one
    // shuffle, which makes 50 in total.
    EXPECT_EQ(Wallet().GoldCnt, coins + 10);
    TapAndWait(Part(window, "n0.WatchBtn"), 6);
    EXPECT_EQ(ShownCoins(), ToText(coins + 50));
    EXPECT_EQ(Wallet().RefreshCnt, shuffles + 1);
    EXPECT_FALSE(Shows(window) || gui::InputLock::Held());
}

TEST_F(WelfareTest, TheFirstAttemptToCloseOnlyReminds)
{
    // The first tap only brings up the reminder and leaves the window open. The second one closes
    // it.
    TapAndWait(Part(window, "n0.CloseBtn"));
    hand.TakePicture("offers-welfare");
    EXPECT_TRUE(Part(window, "n0.CloseTipCom").OnScreen());
    TapAndWait(Part(window, "n0.CloseBtn"), 2);
    EXPECT_FALSE(Shows(window) || gui::InputLock::Held());
}
