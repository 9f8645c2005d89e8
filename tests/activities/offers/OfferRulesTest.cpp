/*
 * Checks by which rules timed sales open, follow one another, choose their prices and pay out,
 * using the offers' data and no windows. Shopper runs a game together with a store whose purchase
 * events the test fires itself; Wait moves the clock and then runs the game so that the offers
 * notice. The short accessors below it find the offers of the running game, so they need a living
 * Shopper. A test typically sets up a player, lets time pass or pays, and compares sales and
 * belongings with expected row and product numbers.
 */
#include "OfferTests.h"
#include "activities/offers/Offers.h"
#include "data/tables/LimitGiftInfo.h"
#include "frame/GameEvents.h"
#include "platform/ads/AdManager.h"
#include "platform/store/PlayerDataManager.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>

using Ids = std::vector<int>;
using LimitedState = ActivityLimitedGifts::LimitedState;
using PopReason = ActivityNewPlayerBundle::PopReason;
static constexpr double hour = 3600, day = 24 * hour;
static constexpr double aMonday = 12, beforeChristmas = 348, christmas = 353; // Days of 2026. The festival runs from day 352 to day 368.

// A game with all offers and a store that reports purchases when the test says so.
struct Shopper : LiveGame
{
    explicit Shopper(int level, double startDay = aMonday, const std::string &file = "",
                     const std::function<void(PlayerGame &)> &prepare = nullptr)
        : LiveGame({.file = file,
                    .day = startDay,
                    .level = level,
                    .activities = {ActivityType::NoAd, ActivityType::NoAdBundle, ActivityType::NewPlayerBundle, ActivityType::LimitedGifts,
                                   ActivityType::ActivityFestival, ActivityType::ActivityBreakIce, ActivityType::ActivitySurprise,
                                   ActivityType::ActivityPreroundBuff}},
                   prepare)
    {
        Activities::ConnectStore(store.inAppPurchaseInfo);
    }

    void Wait(double seconds)
    {
        // The offers react while the game runs, so 3.2 of game time follow the clock change. That
        // is why Wait(0) is useful: it lets them respond to what a test has just changed.
        game.device.Pass(seconds);
        game.Pass(3.2, 0.2);
    }
    void StartPurchase(int product) { store.inAppPurchaseInfo.TellPurchase(0, product, false, 1, ""); }
    void Pay(int product)
    {
        // The purchase is recorded before the offers are told of it. The counter gives each
        // payment of this shopper its own receipt, so two purchases of one product stay distinct.
        game.data.InPurchaseData.Count(product, Format("receipt {0}", ++receipts));
        store.inAppPurchaseInfo.OnInAppPurchase(product, false, 1, "");
        game.Frame();
    }

    PlayerDataManager store;
    int receipts = 0;
};

static ActivityLimitedGifts &Gifts() { return The<ActivityLimitedGifts>(); }
static ActivityFestival &Festival() { return The<ActivityFestival>(); }
static ActivityBreakIce &BreakIce() { return The<ActivityBreakIce>(); }
static ActivityNewPlayerBundle &Starter() { return The<ActivityNewPlayerBundle>(); }

// ---- two weeks ----

// Plays from level 13 through two weeks around Christmas and notes each new sale. A paying player buys from each once a day.
struct TwoWeeks
{
    explicit TwoWeeks(bool pays)
    {
        Shopper live(13, beforeChristmas);
        Belongings paidFor = Belongings::Owned();
        for(int hours = 0; hours < 14 * 24 + 20; ++hours)
        {
            const Belongings beforeWin = Belongings::Owned();
            if(hours % 3 == 0)
                live.Win(0);
            // Winning adds to counts[0] as well. With that gain in the expectation, the final
            // comparison shows any product that was granted twice or not at all.
            paidFor.counts[0] += Belongings::Owned().counts[0] - beforeWin.counts[0];
            live.Wait(hour);
            Note();
            // The payer buys in hours 5, 29, 53 and so on. The list is made once before the first
            // payment, so a sale that opens because of a payment waits until the next day.
            for(const int product : pays &&hours % 24 == 5 ? FirstProducts() : Ids())
            {
                live.Pay(product);
                paidFor = paidFor.PlusProduct(product);
            }
        }
        EXPECT_EQ(Belongings::Owned().counts, paidFor.counts);
    }

    void Note()
    {
        starterHours += Starter().ActivityCanShow();
        EXPECT_FALSE(Starter().ActivityCanShow() && Gifts().ActivityCanShow());
        if(Gifts().ActivityCanShow() && std::exchange(giftStart, Gifts().ActivityStartTime) != giftStart)
            giftRows.push_back(Gifts().CurentLimitedGiftId);
        // Stages count from 1, so the size falls behind the stage number once for each step: with
        // no entries, stage 1 is stored, and the next hour finds 1 < 1 false.
        if(Festival().ActivityCanShow() && int(stages.size()) < Festival().festivalStage)
            stages.push_back(Festival().GetFestivalBundleReward(0));
        if(BreakIce().ActivityRealShow() && !std::ranges::count(breakIceRows, BreakIce().activityId))
            breakIceRows.push_back(BreakIce().activityId);
    }

    static Ids FirstProducts()
    {
        Ids products = Starter().ActivityCanShow() ? Ids{24} : Ids();
        for(const auto &sale : {Gifts().GetSale(), Festival().GetSale(), BreakIce().GetSale()})
            if(sale && sale->gifts[0].canBuy)
                products.push_back(sale->gifts[0].productId);
        return products;
    }

    int starterHours = 0;
    Ids giftRows, breakIceRows;
    std::vector<Ids> stages;
    std::int64_t giftStart = 0;
};

TEST(OfferRules, APlayerWhoNeverPaysSeesPricesFall)
{
    const TwoWeeks seen(false);
    // The win in hour 0 begins the starter and Note follows the hour's wait, so it is seen at ages
    // of 1 to 47 hours; at 48 it has run out.
    EXPECT_EQ(seen.starterHours, 47);
    EXPECT_EQ(seen.stages, (std::vector<Ids>{{203}, {202, 201}, {201}, {201, 202}, {201, 202, 203, 221}}));
    EXPECT_EQ(seen.breakIceRows, (Ids{1, 7, 13}));
    ASSERT_GE(seen.giftRows.size(), 6u);
    EXPECT_EQ(seen.giftRows[0], 2);
    const Shopper tables(1);
    for(std::size_t i = 1; i < seen.giftRows.size(); ++i)
        EXPECT_TRUE(std::ranges::count(tables.game.config.limitGiftInfoDic[seen.giftRows[i - 1]].levelDownIDs, seen.giftRows[i]));
}

TEST(OfferRules, APlayerWhoPaysSeesPricesRiseAndOwnsWhatWasPaidFor)
{
    const TwoWeeks seen(true);
    // Hours 0 to 5 make 6, because in hour 5 Note runs before the payment that ends the starter.
    EXPECT_EQ(seen.starterHours, 6);
    ASSERT_EQ(seen.stages.size(), 5u);
    const Shopper tables(1);
    for(std::size_t stage = 1; stage < 4; ++stage)
        EXPECT_GT(Offers::PriceOf(seen.stages[stage].front()), Offers::PriceOf(seen.stages[stage - 1].back()));
    EXPECT_EQ(seen.stages[4], (Ids{204, 205, 206, 222}));
    ASSERT_GE(seen.giftRows.size(), 10u);
    EXPECT_EQ(Ids(seen.giftRows.begin(), seen.giftRows.begin() + 2), (Ids{3, 4})) << "the starter cost 1.99";
    ASSERT_FALSE(seen.breakIceRows.empty());
    EXPECT_EQ(seen.breakIceRows[0], 3);
}

// ---- limited gifts ----

// Starts a row of several products: it is offered again when its first product was the last one bought.
static void StartGiftRow(int row)
{
    Gifts().CurentLimitedGiftId = row;
    Gifts().State = LimitedState::PartlyBought;
    Gifts().PerProductId = GameEntry::ConfigManager().limitGiftInfoDic[row].giftIDs[0];
    Gifts().NewLimitGifts();
    ASSERT_EQ(Gifts().CurentLimitedGiftId, row);
}

TEST(OfferRules, WhatIsBoughtDuringAGiftDecidesItsEndItsBoxesAndTheNextGift)
{
    // One gift and what is bought during it. besideLostLevel and inShop are the product ids still
    // offered in those two places, with -1 for none; nextRow is the row that follows. In the first
    // case 102 is bought from row 2, the gift closes, 104 stays on offer in both places and row 2
    // comes round again.
    struct Case
    {
        int row;
        Ids bought;
        bool stillShows;
        int besideLostLevel, inShop, nextRow;
    } cases[] = {
        {2, {102}, false, 104, 104, 2},  // the cheaper of two: the same gift again
        {2, {104}, false, 102, 102, 4},  // the dearer: one rung up
        {11, {101}, true, 103, 105, 11}, // closes only the buy-all product
        {11, {131}, false, -1, -1, 4},     {11, {101, 103, 105}, false, -1, -1, 4},
        {11, {3}, true, 131, 131, 7},      // coins for 4.99: the first dearer rung
        {11, {14}, true, 131, 131, 10},    // nothing is dearer
        {2, {104, 3}, false, 102, 102, 4}, // purchases after the end change nothing
    };
    for(const Case &one : cases)
    {
        SCOPED_TRACE(Format("row {0}, last bought {1}", one.row, one.bought.back()));
        Shopper live(25);
        live.Wait(day);
        StartGiftRow(one.row);
        for(const int product : one.bought)
            live.Pay(product);
        EXPECT_EQ(Gifts().ActivityCanShow(), one.stillShows);
        EXPECT_EQ(Gifts().GetFailedUIBuyID(), one.besideLostLevel);
        EXPECT_EQ(Gifts().GetShopUIBuyID(), one.inShop);
        live.Wait(one.stillShows ? 2 * day + 2 * hour : 2 * hour);
        EXPECT_TRUE(Gifts().ActivityCanShow());
        EXPECT_EQ(Gifts().CurentLimitedGiftId, one.nextRow);
    }
}

TEST(OfferRules, TheFirstGiftIsTheNearestRungAboveWhatWasPaid)
{
    const Shopper live(1);
    // 3 and 4.99 both lead to row 6, while 50, with no rung above it, falls back to row 1.
    for(const auto &[price, row] : {std::pair{4.99f, 6}, {3.f, 6}, {2.f, 4}, {0.4f, 1}, {50.f, 1}})
        EXPECT_EQ(ActivityLimitedGifts::GetNearestId(price), row) << price;
}

// ---- late purchases and damaged records ----

TEST(OfferRules, APurchaseVerifiedInTheNextPeriodIsGrantedAndLeavesThatPeriodAlone)
{
    Shopper live(30, christmas);
    live.Wait(day);
    ASSERT_EQ(Festival().GetFestivalBundleReward(0), Ids{203});
    live.Wait(2 * day + 2 * hour);
    ASSERT_EQ(Festival().festivalStage, 2);
    ASSERT_EQ(BreakIce().activityId, 1);
    // Product 203 belonged to the first festival stage, and stage 2 is now open. The player still
    // gets exactly what was paid for, but buyCount of the open stage stays 0 and the running sales
    // stay on offer.
    for(const int product : {203, 308, 116, 24})
    {
        const Belongings expected = Belongings::Owned().PlusProduct(product);
        live.Pay(product);
        EXPECT_EQ(Belongings::Owned().counts, expected.counts) << product;
    }
    EXPECT_EQ(Festival().buyCount, 0);
    EXPECT_TRUE(Festival().GetSale() && BreakIce().GetSale() && Gifts().GetSale());
}

TEST(OfferRules, DamagedRecordsNeitherCrashNorSellTheWrongThing)
{
    Shopper live(30, christmas, "", [](PlayerGame &fresh) {
        // The stage is far beyond the five that a festival has, the count is negative, and the end
        // times come close to the largest signed 64-bit value, about 9.22e18, so adding much to
        // them would overflow.
        fresh.preferences.SetText("ActivityFestival", R"({"festivalType":2,"festivalStage":77,"festivalIndex":19,"buyCount":-4,
            "festivalBundleEndTime":9000000000000000000,"festivalBundleFinalEndTime":9000000000000000000})");
        fresh.preferences.SetText("ActivityLimitGifts", R"({"CurentLimitedGiftId":999,"State":4,"PurchaseTime":[1,2,3]})");
        // The first of the five marks is set, so 301 counts as bought and the shop is expected to
        // offer 303, the second of the two sets.
        fresh.preferences.SetText("ActivityBreakIce", R"({"ActivityEndTime":4000000000,"buyInfos":[true,false,false,false,false],
            "breakIceInfo":{"buttonType":3,"duration":50000,"RewardSetID":[301,303]}})");
    });
    live.Wait(3 * day);
    EXPECT_FALSE(Festival().GetSale());
    EXPECT_EQ(Gifts().CurentLimitedGiftId, 2);
    EXPECT_EQ(BreakIce().GetShopUIBuyID(), 303);
}

TEST(OfferRules, GiftsSoldWhileTheClockWasAheadDoNotHoldTheNextOnesBack)
{
    const TemporaryFolder folder;
    {
        Shopper ahead(30, christmas, folder / "player.db");
        ahead.Wait(day);
        ASSERT_TRUE(Gifts().GetSale() && Festival().GetSale());
        GameEntry::TimeComponent().CorrectTime(std::int64_t(LiveGame::newYear + 39 * day)); // Valentine's festival
    }
    Shopper live(30, christmas + 1, folder / "player.db");
    live.Wait(hour);
    EXPECT_TRUE(Gifts().GetSale());
    EXPECT_TRUE(Festival().GetSale());
}

TEST(OfferRules, PausesAndOffersThatBeganWhileTheClockWasAheadEndWithItsCorrection)
{
    using Buff = ActivityPreroundBuff::Buff;
    Shopper live(13, 40);
    live.Win(0); // the starter begins
    The<ActivityPreroundBuff>().Grant(Buff::AutoClear);
    live.game.Lose();
    BreakIce().ResetPopInfo();
    EXPECT_GT(The<ActivityPreroundBuff>().CoolDownLeft(Buff::AutoClear), 0);

    // Offers begun before this would otherwise end up to 22 days from now: 2 days of their own and
    // the 20 taken back. The checks below want them back within 2 days and the cooldown gone.
    GameEntry::TimeComponent().CorrectTime(TimeComponent::Ts() - std::int64_t(20 * day));
    live.Wait(0);
    EXPECT_EQ(The<ActivityPreroundBuff>().CoolDownLeft(Buff::AutoClear), 0);
    EXPECT_LE(BreakIce().ActivityEndTime, TimeComponent::Ts() + 2 * day);
    EXPECT_LE(Starter().ActivityEndTime, TimeComponent::Ts() + 2 * day);
    live.game.Lose();
    EXPECT_TRUE(BreakIce().FailPop);
}

// ---- festival ----

TEST(OfferRules, TheFestivalEndsWithItsLastStageAndTheNextOneStartsAfresh)
{
    const TemporaryFolder folder;
    {
        Shopper live(30, christmas, folder / "player.db");
        live.Wait(day);
        for(int stage = 1; stage <= 5; ++stage)
        {
            const std::optional<GiftSale> sale = Festival().GetSale();
            ASSERT_TRUE(sale) << stage;
            // Paying for the buy-all product, or for each gift where there is none, sells the
            // stage out. It then closes at once, and the next stage has to open within two hours.
            for(const GiftSale::Gift &gift : sale->buyAll ? std::vector{*sale->buyAll} : sale->gifts)
                live.Pay(gift.productId);
            EXPECT_FALSE(Festival().ActivityCanShow()) << stage;
            live.Wait(2 * hour);
        }
        live.Wait(3 * day);
        EXPECT_TRUE(Festival().FestivalIsEnd());
        EXPECT_EQ(Festival().festivalStage, 5);
    }
    // Day 37 of the following year, as 2026 has 365 days. The saved record comes from a festival
    // that ended at stage 5, and none of that may carry over.
    Shopper valentine(30, 365 + 37, folder / "player.db");
    valentine.Wait(0);
    ASSERT_TRUE(Festival().GetSale());
    EXPECT_EQ(Festival().GetSale()->look, 7); // the heart
    EXPECT_EQ(Festival().festivalRewards.size(), 1u);
}

// ---- break-ice and no ads ----

TEST(OfferRules, BreakIceDaysLoopAndOwningNoAdsChoosesTheRowAgain)
{
    Shopper live(30);
    live.Wait(28 * day);
    // Although 28 days have passed, lifedata stands at 14: the days start over instead of counting
    // on.
    EXPECT_EQ(BreakIce().lifedata, 14);
    EXPECT_EQ(BreakIce().activityId, 13);
    live.Pay(22);
    live.Wait(0);
    EXPECT_EQ(BreakIce().activityId, 14);
    EXPECT_TRUE(The<ActivityNoAd>().ActivityCanShow()) << "it keeps the button";

    // One product bought singly rules out the buy-all offer, and the shop moves on to 304. Once
    // 302 and 304 are bought too, nothing holds the button any longer.
    live.Pay(303);
    EXPECT_FALSE(BreakIce().CanBuyAll());
    EXPECT_EQ(BreakIce().GetShopUIBuyID(), 304);
    live.Pay(302);
    live.Pay(304);
    EXPECT_FALSE(The<ActivityNoAd>().ActivityCanShow());
}

TEST(OfferRules, ALostLevelAsksForTheBreakIceWindowOnceADay)
{
    Shopper live(30);
    live.Wait(3 * day);
    for(const auto &[wait, pops] : {std::pair{0., true}, {60., false}, {day, true}})
    {
        live.Wait(wait);
        live.game.Lose();
        EXPECT_EQ(The<ActivityNoAd>().ShouldPopBreakIceWindow(), pops) << wait;
        EXPECT_FALSE(The<ActivityNoAd>().ShouldPopNoAdWindow());
        BreakIce().ResetPopInfo();
    }
}

TEST(OfferRules, NoAdsPopsUpAfterTheDaysFirstInterstitialAndAfterEachRunOfWins)
{
    for(const auto &[level, expected] : {std::pair{25, Ids{0, 10, 20}}, {60, Ids{0, 20}}})
    {
        Shopper live(level);
        ActivityNoAd &offer = The<ActivityNoAd>();
        live.Win(0);
        EXPECT_FALSE(offer.ShouldPopNoAdWindow());
        Ids poppedAfter;
        // The win sits in the loop's step, so wins holds how many came since the first
        // interstitial. At level 25 the window returns after runs of 10, at level 60 after runs of
        // 20; ResetInfo starts the next run.
        for(int wins = 0; wins <= 21; ++wins, live.Win(0))
        {
            AdManager::OnInterstitialAdHidden();
            if(offer.ShouldPopNoAdWindow())
            {
                poppedAfter.push_back(wins);
                offer.ResetInfo();
            }
        }
        EXPECT_EQ(poppedAfter, expected);
    }
}

// ---- starter and surprise ----

TEST(OfferRules, TheStarterPopsUpDailyWhenCoinsRunLowAndAfterALoss)
{
    Shopper live(13);
    EXPECT_EQ(Starter().CanPopWindow(), PopReason::NoPop);
    live.Win(0);
    EXPECT_EQ(Starter().CanPopWindow(), PopReason::OpenGamePop);
    Starter().PopWindow();
    live.game.Lose();
    EXPECT_EQ(Starter().CanPopWindow(), PopReason::NoPop);
    // The loss straight after the popup is held back; 31 minutes later the pause is over and a
    // loss counts again.
    live.Wait(31 * 60);
    live.game.Lose();
    EXPECT_EQ(Starter().CanPopWindow(), PopReason::Defeat);
    Starter().PopWindow();

    live.game.wallet.GoldCnt = 20;
    live.Wait(6 * hour);
    EXPECT_EQ(Starter().CanPopWindow(), PopReason::NoPop);
    // The limit lies between 20 and 19 coins. The wallet is read at the call, so no wait is
    // needed.
    live.game.wallet.GoldCnt = 19;
    EXPECT_EQ(Starter().CanPopWindow(), PopReason::OutOfCoinPop);
}

TEST(OfferRules, OnlyAPurchaseFromTheSurpriseWindowEarnsTheSurpriseAlsoAfterARestart)
{
    // Product 2 pays 650 coins and the surprise adds 200. So 850 are due when the buy button of
    // the surprise window was pressed, and 650 when the window was just shown.
    struct Case
    {
        bool pressedBuy;
        int thenStarted, paid, coins;
    } cases[] = {{true, 2, 2, 850}, {false, 2, 2, 650}, {true, 3, 3, 1150}};
    for(const auto &[pressedBuy, thenStarted, paid, coins] : cases)
    {
        const TemporaryFolder folder;
        {
            Shopper live(10, aMonday, folder / "player.db");
            live.StartPurchase(2);
            ASSERT_TRUE(The<ActivitySurprise>().CanPropSurpriseWin());
            The<ActivitySurprise>().SetProp(true);
            if(pressedBuy)
                The<ActivitySurprise>().SetTryBuy();
            live.StartPurchase(thenStarted);
            live.game.Frame();
        }
        Shopper live(10, aMonday + 1, folder / "player.db");
        const int before = live.game.wallet.GoldCnt;
        live.Pay(paid);
        EXPECT_EQ(live.game.wallet.GoldCnt - before, coins);
        live.StartPurchase(2);
        live.Pay(2);
        EXPECT_EQ(live.game.wallet.GoldCnt - before, coins + 650) << "the surprise comes once";
    }
}

TEST(OfferRules, APaidSurpriseOutlastsOtherPurchasesAndACancelledOneDoesNot)
{
    for(const bool cancelled : {false, true})
    {
        Shopper live(10);
        live.StartPurchase(2);
        The<ActivitySurprise>().SetProp(true);
        The<ActivitySurprise>().SetTryBuy();
        live.StartPurchase(2);
        // A cancelled purchase (1) ends the claim to the surprise. After another failure (0) the
        // payment can still arrive, and it then brings 650 + 200 = 850, even two hours and another
        // purchase later.
        GameEntry::Event().Fire(PurchaseFailEventArgs{cancelled ? 1 : 0, 2, ""});
        live.Wait(2 * hour);
        live.StartPurchase(3);
        live.Pay(3);
        const int before = live.game.wallet.GoldCnt;
        live.Pay(2);
        EXPECT_EQ(live.game.wallet.GoldCnt - before, cancelled ? 650 : 850);
    }
}
