/*
 * Exercises two treasure chains, first on the activity objects inside a LiveGame, then by touch on
 * their screens. Both kinds of test turn on UnlockCount, the number of nodes already taken: the
 * reward list is read from its front, so raising the count by hand brings a later node to the top.
 * The day given to a fixture decides which chain and screen the test meets. The touch tests must
 * reach the home page before they tap a button there, and the taking of nodes runs through
 * TakeNodes, which compares the count and the wallet with values read beforehand.
 */
#include "activities/treasure_chains/ActivityEndlessTreasure.h"
#include "activities/treasure_chains/ActivityNewTreasure.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/gui/Button.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "tests/support/LiveGame.h"
#include "tests/support/PlayTest.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

using enum UISortingOrder;

static ActivityEndlessTreasure &Endless() { return GameEntry::DataManager().Get<ActivityEndlessTreasure>(); }
static ActivityNewTreasure &WithChests() { return GameEntry::DataManager().Get<ActivityNewTreasure>(); }
static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
static int CoinsIn(int rewardSetId) { return DataManager::GetGoldCntByRewardSetId(rewardSetId); }
// The front of the list is the node to take next, not the first of the round. With UnlockCount at
// 3 this is node 4. On an empty list at() throws instead of reading past the end.
static TreasureNode NextNode(const TreasureChain &chain) { return chain.GetCurrentRoundRewardList().at(0); }

// Day 10 becomes newYear plus nine and a half days in ChainScreen, so days count from 1 and a
// screen test starts half a day away from the change of date.
static constexpr int rowsDay = 10, chestsDay = 24, trailDay = 45; // of 2026
static const std::set<ActivityType> chains = {ActivityType::EndlessTreasure, ActivityType::NewTreasure};

TEST(TreasureChain, TheTableFollowsWhatWasSpentAndRepeatsEndlessly)
{
    // The upper bound belongs to the lower table: 15 spent still gives table 2, and 15.5 gives
    // table 3. The smallest payment, 0.99, is already enough to leave table 1.
    const struct
    {
        float spent;
        int table;
    } cases[] = {{0, 1}, {0.99f, 2}, {15, 2}, {15.5f, 3}};
    for(const auto &one : cases)
    {
        // A game is built for each amount, because the sum comes from the saved purchase record
        // and not from a call made while playing.
        LiveGame live({.day = chestsDay, .level = 40, .activities = chains}, [&](PlayerGame &game) {
            game.preferences.SetText("InPurchaseData", Format(R"({"InPurchaseMoneyCnt":{0}})", one.spent));
        });
        EXPECT_EQ(WithChests().CurrentRewardType, one.table) << one.spent;
    }
    LiveGame live({.day = chestsDay, .level = 40, .activities = chains});
    const int first = NextNode(WithChests()).rewardSetId;
    // A round has 16 nodes, so with 16 taken the seventeenth must carry the same reward set as the
    // first.
    WithChests().UnlockCount = 16;
    EXPECT_EQ(NextNode(WithChests()).rewardSetId, first);
}

TEST(TreasureChain, AChainLastsOnePeriodAndARestoredOneGoesOn)
{
    LiveGame live({.day = rowsDay, .level = 40, .activities = chains});
    // The order matters: the chain is asked whether it pops up while it is untouched, and only
    // then is the first node taken, which brings UnlockCount to 1.
    EXPECT_TRUE(Endless().AutoPopUp() && Endless().GetRewardNow());
    const std::string copy = Endless().DataToString();
    live.GoTo(rowsDay + 1);
    // One day later the period is the same, so the taken node still counts and the chain no longer
    // pops up by itself.
    EXPECT_TRUE(Endless().UnlockCount == 1 && !Endless().AutoPopUp());

    Endless().UnlockCount = Endless().CurrentPeriodIndex = Endless().CurrentRewardType = 0; // another device
    Endless().SyncToLocal(copy);
    // Text that cannot be parsed must leave the state alone. The count of 1 checked below comes
    // from the good copy restored just before.
    Endless().SyncToLocal("{broken");
    EXPECT_TRUE(Endless().UnlockCount == 1 && Endless().ActivityCanShow());

    // This is 35 days after the start and in another period, so the count falls back to 0, the
    // other screen is offered and the chain may pop up again.
    live.GoTo(trailDay);
    live.game.Pass(1);
    EXPECT_TRUE(Endless().UnlockCount == 0 && Endless().GetOfferScreen() == EndlessTreasure2UI_UIView && Endless().AutoPopUp());
}

TEST(TreasureChain, APurchaseTakesTheNextNodeOnlyIfItIsThatNodesProduct)
{
    LiveGame live({.day = chestsDay, .level = 40, .activities = chains});
    const InPurchaseConfig &product = GameEntry::ConfigManager().inPurchaseConfigDic[411];
    // Nothing is taken yet, so the front node is node 1, which this product does not pay for. The
    // purchase is refused instead of unlocking whatever comes next.
    EXPECT_FALSE(WithChests().OnPurchased(product)) << "verified late, in a new chain";
    // With three nodes taken, node 4 is next and this product belongs to it, so the same call now
    // succeeds and moves the count to 4.
    WithChests().UnlockCount = 3;
    EXPECT_TRUE(WithChests().OnPurchased(product));
    EXPECT_EQ(WithChests().UnlockCount, 4);
}

TEST(TreasureChain, TheBarJumpsToEachChest)
{
    ActivityNewTreasure chain;
    // The chained assignment fills both lists with the same numbers. Only the thresholds matter
    // for the values below; the reward ids just need the same length.
    chain.CurrentBoxThresholdList = chain.CurrentBoxRewardIdList = {5, 10, 20};
    // A chest stands at every 100 of the bar, however many nodes lead to it. From count 4 to 5 the
    // bar leaps from 66 to 100, where even steps would have given 80 at count 4. Past the last
    // threshold it stays at 300, as 21 shows.
    for(const auto &[count, value] : std::map<int, int>{{0, 10}, {4, 66}, {5, 100}, {7, 140}, {10, 200}, {15, 252}, {20, 300}, {21, 300}})
        EXPECT_EQ(chain.GetProgressValue(count), value);
}

// The day is a template argument so that each alias below is a fixture type of its own, which
// TEST_F needs, while they share the touch helpers.
template <int day> struct ChainScreen : PlayTest
{
    explicit ChainScreen(const char *services = "store=yes ads=yes")
        : PlayTest({.level = 40, .now = LiveGame::newYear + day * 86400 - 43200, .services = services, .activities = chains})
    {
    }
    void TapHomeButton(ActivityType type)
    {
        // The main menu is used without a check, so the home page has to be showing when this is
        // called.
        gui::Object *button = GameEntry::UIManager().GetShowingUI<class MainMenu_UIView>()->Middle().buttons.GetButtonByType(type);
        ASSERT_TRUE(button);
        hand.Tap(*button);
        game.Pass(1);
    }
    // Taps the first node's button twice in a row and waits for the list to settle.
    void DoubleTap(UISortingOrder screen, const std::string &picture = "")
    {
        // The position is kept before the first tap, because the list moves once a node is taken.
        // The second tap then lands on the same spot, as an impatient finger would, and must not
        // take or buy another node.
        const Vec2 button = Part(screen, "RewardList.Node0.ExchangeButton").Center();
        hand.Tap(button);
        hand.Tap(button);
        // After this short wait the list is still moving, which is what the picture is meant to
        // catch. The longer wait below lets it come to rest.
        game.Pass(0.3);
        if(!picture.empty())
            hand.TakePicture(picture);
        game.Pass(5);
    }
    // Takes nodes by touch, whatever they cost, and checks the wallet after each.
    void TakeNodes(UISortingOrder screen, TreasureChain &chain, int count)
    {
        for(int taken = 0; taken < count; ++taken)
        {
            // Node and wallet are read before the tap, since afterwards the front of the list is
            // already the following node.
            const TreasureNode node = NextNode(chain);
            const int coins = Coins();
            // For a video node, data is the number of videos to watch; for a bought one it is the
            // key of the product. Hence the test of the unlock kind before data is used as a
            // count.
            for(int video = 0; node.unlock == TreasureNode::Unlock::Videos && video < node.data; ++video)
            {
                Press(screen, "RewardList.Node0.ExchangeButton");
                ASSERT_TRUE(WaitFor([&] { return chain.VideosWatched() == video + 1; }));
                game.Pass(1);
            }
            DoubleTap(screen);
            // Node numbers start at 1, so after node 3 the count must be 3. A value of 4 would
            // mean that the second tap also took something.
            ASSERT_EQ(chain.UnlockCount, node.number);
            // A chest adds its own reward to the wallet, so the simple sum does not hold while one
            // is open. The caller has to check that total.
            if(!Shows(OpenChestUI_UIView))
            {
                EXPECT_EQ(Coins(), coins + CoinsIn(node.rewardSetId));
            }
        }
    }
};
using RowsScreen = ChainScreen<rowsDay>;
using TrailScreen = ChainScreen<trailDay>;
using ChestsScreen = ChainScreen<chestsDay>;

TEST_F(RowsScreen, OpensByItselfAndNodesAreTakenFreeAndByVideo)
{
    ASSERT_TRUE(game.Start());
    ReturnHome(EndlessTreasureUI_UIView);
    // The window is already open with another table. It is closed and opened again below so that
    // its list is built from table 2.
    Endless().CurrentRewardType = 2;
    GameEntry::UIManager().CloseUI(EndlessTreasureUI_UIView);
    Endless().SelectOpenUI();
    game.Pass(1);
    hand.TakePicture("chain-rows");
    const std::vector<TreasureNode> round = Endless().GetCurrentRoundRewardList();
    const auto video =
        std::find_if(round.begin(), round.end(), [](const TreasureNode &node) { return node.unlock == TreasureNode::Unlock::Videos; });
    ASSERT_NE(video, round.end());
    // Starting from node 1, the number of the first video node is also how many nodes must be
    // taken to include it.
    TakeNodes(EndlessTreasureUI_UIView, Endless(), video->number);
    EXPECT_EQ(Endless().CurrentWatchCnt, 0);
}

TEST_F(TrailScreen, NodesAreTakenFreeAndByPurchaseAndClosingMidwayLosesNothing)
{
    ASSERT_TRUE(game.Start());
    ReturnHome(EndlessTreasure2UI_UIView);
    Endless().CurrentRewardType = 1;
    GameEntry::UIManager().CloseUI(EndlessTreasure2UI_UIView);
    Endless().SelectOpenUI();
    game.Pass(1);
    hand.TakePicture("chain-trail");
    DoubleTap(EndlessTreasure2UI_UIView, "chain-trail-taken");
    // Node 1 went with the double tap above, so these are nodes 2 to 4, and node 4 is bought.
    TakeNodes(EndlessTreasure2UI_UIView, Endless(), 3);
    // Node 5 is pressed and the window closed without waiting in between. The count of 5 below
    // shows that the node was still taken.
    Press(EndlessTreasure2UI_UIView, "RewardList.Node0.ExchangeButton");
    Press(EndlessTreasure2UI_UIView, "Head.CloseBtn");
    game.Pass(4);
    EXPECT_FALSE(Shows(EndlessTreasure2UI_UIView));
    EXPECT_EQ(Endless().UnlockCount, 5);
}

TEST_F(ChestsScreen, TheThirdNodeOpensTheFirstChestOnce)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    TapHomeButton(ActivityType::NewTreasure);
    DoubleTap(NewTreasureUI_UIView, "chain-chests-taken");
    TakeNodes(NewTreasureUI_UIView, WithChests(), 1);
    // Worked out before the third node is taken, because the wallet and the front of the list
    // change with it. It adds the node's coins and those of the first chest to the present sum.
    const int expected = Coins() + CoinsIn(NextNode(WithChests()).rewardSetId) + CoinsIn(WithChests().CurrentBoxRewardIdList[0]);
    TakeNodes(NewTreasureUI_UIView, WithChests(), 1);
    ASSERT_TRUE(Shows(OpenChestUI_UIView));
    ReturnHome();
    // Coming back to the chain must neither open the chest a second time nor pay it again, so the
    // wallet still has to equal the sum worked out above.
    TapHomeButton(ActivityType::NewTreasure);
    hand.TakePicture("chain-chests");
    EXPECT_FALSE(Shows(OpenChestUI_UIView));
    EXPECT_EQ(Coins(), expected);
    TakeNodes(NewTreasureUI_UIView, WithChests(), 1); // bought
}

TEST_F(TrailScreen, EveryProductIsBoughtByTouch)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    Endless().CurrentRewardType = 1;
    TapHomeButton(ActivityType::EndlessTreasure);
    for(const int paidNode : {4, 7, 10, 13, 16})
    {
        // Skips the nodes in between: a count of 6, for example, makes node 7 the next one. The
        // wait that follows gives the open window time to show it.
        Endless().UnlockCount = paidNode - 1;
        game.Pass(1.5);
        const InPurchaseConfig &product = GameEntry::ConfigManager().inPurchaseConfigDic[NextNode(Endless()).data];
        EXPECT_EQ(static_cast<gui::Button &>(Part(EndlessTreasure2UI_UIView, "RewardList.Node0.ExchangeButton")).Title(),
                  "$" + product.price);
        EXPECT_EQ(NextNode(Endless()).rewardSetId, product.RewardSetID) << "a late payment gives the same";
        TakeNodes(EndlessTreasure2UI_UIView, Endless(), 1);
    }
    // Five nodes were bought with two taps on each button, so more than 5 here would mean that a
    // second tap was charged.
    EXPECT_EQ(GameEntry::DataManager().InPurchaseData.InPurchaseCnt, 5);
}

TEST_F(ChestsScreen, EveryProductIsBoughtByTouchAndANewChainClosesTheScreen)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    // Marks the chests as given already. Otherwise the jumps of UnlockCount below would pass their
    // thresholds and open them in the middle of the purchases.
    WithChests().CurrentPeriodBoxRewardCount = ActivityNewTreasure::boxes;
    TapHomeButton(ActivityType::NewTreasure);
    for(const int paidNode : {4, 7, 10, 13, 16})
    {
        WithChests().UnlockCount = paidNode - 1;
        game.Pass(1.5);
        TakeNodes(NewTreasureUI_UIView, WithChests(), 1);
    }
    EXPECT_EQ(GameEntry::DataManager().InPurchaseData.InPurchaseCnt, 5);

    // Lets the device clock run day by day, with a little play after each so that the game
    // notices, until the period changes and clears the count. The limit of 60 days keeps a chain
    // that does not end from hanging the test.
    for(int days = 0; days < 60 && WithChests().UnlockCount > 0; ++days)
    {
        game.device.Pass(86400);
        game.Pass(1.2);
    }
    game.Pass(2);
    EXPECT_EQ(WithChests().UnlockCount, 0);
    EXPECT_FALSE(Shows(NewTreasureUI_UIView));
}

struct LatePayment : ChainScreen<chestsDay>
{
    LatePayment() : ChainScreen("store=crash") {}
};

TEST_F(LatePayment, ANodeThatWasPaidForIsNotChargedAgain)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    // Node 4, a bought one, comes next, and the first chest counts as given because it belongs to
    // the third node.
    WithChests().UnlockCount = 3;
    WithChests().CurrentPeriodBoxRewardCount = 1;
    TapHomeButton(ActivityType::NewTreasure);
    Press(NewTreasureUI_UIView, "RewardList.Node0.ExchangeButton");
    game.Pass(4);
    // The press did not bring the node, so the same node is still at the front when TakeNodes
    // tries again.
    ASSERT_EQ(WithChests().UnlockCount, 3);
    TakeNodes(NewTreasureUI_UIView, WithChests(), 1);
    // Asks the store once more for purchases left open. The count of 1 shows that neither the
    // second try nor this request booked another purchase.
    GameEntry::InAppPurchase().RequestUnconsumedProducts();
    game.Pass(1);
    EXPECT_EQ(GameEntry::DataManager().InPurchaseData.InPurchaseCnt, 1);
}
