/*
 * Checks that a payment in the simulated store is delivered once, can be restored, and costs
 * nothing when it fails. The tests call the static InAppPurchaseHelper, then poll with WaitFor
 * until the wallet or a failure event changes. A restart is played by ending one Customer and
 * building another on the same folder, where the store and the player's data are kept.
 * RequestUnconsumedProducts is what brings in payments left undelivered.
 */
#include "data/player/AnalysisData.h"
#include "data/tables/InPurchaseConfig.h"
#include "frame/GameEvents.h"
#include "tests/platform/Customer.h"

static constexpr int coins = 1, noAds = 22, personalOffer = 101; // rows of InPurchaseConfig

// Follows the good's row to its reward set and counts the gold in it, so expectations keep up with
// changes to the tables. The good must exist, as the result of Find is used unchecked.
static int CoinsOf(const Customer &customer, int good)
{
    return DataManager::GetGoldCntByRewardSetId(customer.config.inPurchaseConfigDic->Find(good)->RewardSetID);
}

// The game is killed at random moments, and the server loses or garbles replies. Each payment must be delivered exactly once.
TEST(Purchase, IsGivenOnceWhateverComesBetween)
{
    for(int moment = 0; moment < 8; ++moment)
    {
        TemporaryFolder folder;
        TestServer server(folder);
        int before = 0;
        {
            Customer customer(folder, "store=yes", server.server.Url());
            // Login is repeated until the player has an ID, and faults start only afterwards, so
            // they hit the purchase and not the login.
            while(customer.user.PlayerId == 0)
                customer.Finish(customer.net.LoginIEnumrator());
            before = customer.wallet.GoldCnt;
            server.server.faults.Often(0.4f, moment);
            InAppPurchaseHelper::BuyGood(coins, InAppPurchaseHelper::PayPosition::Else);
            // Moves the kill later with each round, from 3 frames to 3 + 7 * 5 = 38. The condition
            // is false that many times before it ends the wait.
            int frames = 3 + moment * 5;
            customer.WaitFor([&] { return --frames < 0; });
        }
        Customer customer(folder, "store=yes", server.server.Url());
        const int price = CoinsOf(customer, coins);
        ASSERT_GT(price, 0);
        // The request is repeated at each poll, so a reply lost to the faults is followed by
        // another try.
        EXPECT_TRUE(customer.WaitFor([&] {
            customer.shop.RequestUnconsumedProducts(); // as the home screen does
            return customer.wallet.GoldCnt != before;
        })) << moment;
        server.server.faults.Often(0);
        // Two more starts without faults would reveal a payment that is delivered again.
        for(int start = 0; start < 2; ++start)
        {
            Customer again(folder, "store=yes", server.server.Url());
            again.shop.RequestUnconsumedProducts();
            // The condition is never true, so this just gives a late second delivery time to
            // arrive.
            again.WaitFor([] { return false; }, 0.05);
            EXPECT_EQ(again.wallet.GoldCnt, before + price) << moment;
            EXPECT_EQ(again.data.InPurchaseData.InPurchaseCnt, 1) << moment;
        }
    }
}

TEST(Purchase, WhatIsBoughtForGoodComesBackToAnEmptiedDevice)
{
    TemporaryFolder folder;
    {
        Customer customer(folder, "store=yes");
        InAppPurchaseHelper::BuyGood(noAds, InAppPurchaseHelper::PayPosition::Else);
        EXPECT_TRUE(customer.WaitFor([&] { return customer.wallet.NoAd; }));
    }
    // The first customer has ended by now. Only the player's data is deleted; the rest of the
    // folder stays, so the store can still know the purchase.
    std::filesystem::remove(folder.path / "player.db");
    Customer emptied(folder, "store=yes");
    EXPECT_FALSE(emptied.wallet.NoAd);
    InAppPurchaseHelper::Restore();
    EXPECT_TRUE(emptied.WaitFor([&] { return emptied.wallet.NoAd; }));
    // A restored good is not counted as a new purchase.
    EXPECT_EQ(emptied.data.InPurchaseData.InPurchaseCnt, 0);
}

namespace
{
// Keeps the latest failure; the optional stays empty until one arrives, which is what the tests
// wait for. It has to be subscribed before the purchase starts.
struct Listener : Trackable
{
    void OnFailure(const PurchaseFailEventArgs &event) { failed = event; }
    std::optional<PurchaseFailEventArgs> failed;
};
}

TEST(Purchase, OneThatFailsCostsAndGivesNothing)
{
    for(const char *answer : {"store=no", "store=fail"})
    {
        TemporaryFolder folder;
        Customer customer(folder, answer);
        Listener listener;
        customer.events.Subscribe(listener, &Listener::OnFailure);
        const int before = customer.wallet.GoldCnt;
        InAppPurchaseHelper::BuyGood(personalOffer, InAppPurchaseHelper::PayPosition::HomePopup);
        EXPECT_TRUE(customer.WaitFor([&] { return listener.failed.has_value(); }));
        EXPECT_EQ(listener.failed->goodId, personalOffer);
        EXPECT_EQ(customer.wallet.GoldCnt, before);
        EXPECT_EQ(customer.data.InPurchaseData.InPurchaseCnt, 0);
    }
}

TEST(Purchase, ASecondAttemptCompletesTheFirstPaymentInsteadOfChargingAgain)
{
    TemporaryFolder folder;
    Customer customer(folder, "store=crash"); // every new payment would stay undelivered too
    Listener listener;
    customer.events.Subscribe(listener, &Listener::OnFailure);
    const int before = customer.wallet.GoldCnt;
    InAppPurchaseHelper::BuyGood(personalOffer, InAppPurchaseHelper::PayPosition::Else);
    ASSERT_TRUE(customer.WaitFor([&] { return listener.failed.has_value(); }));
    EXPECT_EQ(customer.wallet.GoldCnt, before);

    InAppPurchaseHelper::BuyGood(personalOffer, InAppPurchaseHelper::PayPosition::Else);
    // The listener still holds the first failure, so this wait has to watch the wallet instead.
    ASSERT_TRUE(customer.WaitFor([&] { return customer.wallet.GoldCnt != before; }));
    customer.shop.RequestUnconsumedProducts();
    customer.WaitFor([] { return false; }, 0.05);
    // One reward and a count of 1 together show that the two attempts led to a single delivery.
    EXPECT_EQ(customer.wallet.GoldCnt, before + CoinsOf(customer, personalOffer));
    EXPECT_EQ(customer.data.InPurchaseData.InPurchaseCnt, 1);
    EXPECT_EQ(customer.data.AnalysisData.GetDuring_Time(), 0) << "days since the last purchase, known without a server";
}
