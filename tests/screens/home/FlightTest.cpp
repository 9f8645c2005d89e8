/*
 * Plays the flights that carry rewards to their places on the home screen. What is flown is first
 * added to the player's data, so the counter lags behind until the coins land and then runs up to
 * what is owned. The tests follow this through overlapping flights, coins spent on the way, a home
 * screen that closes, and card packs that open at the end. A flight is a Task: Done() tells when
 * whoever waits for it may go on, which need not be when the last item has landed.
 */
#include "frame/ui/UISortingOrder.h"
#include "tests/support/RewardTest.h"
#include "ui/GuiGameStage/UI_RewardFlyItem.h"

using enum RewardType;

struct FlightTest : RewardTest
{
    Task<> Pay(int coins)
    {
        // The coins are owned before they fly. The flight only shows them, so losing it costs the
        // player nothing.
        Data().PlayerGameData.AddGold(coins);
        return Flights().FlyGold(coins, {540, 1200});
    }
    Task<> Give(const RewardCounts &rewards)
    {
        Data().AddProp(rewards, "test");
        return Flights().FlyRewards(rewards, {540, 1200});
    }
};

TEST_F(FlightTest, EightCoinsLandOneAfterTheOther)
{
    int landed = 0;
    ItemFly shower{.start = {540, 1200}, .end = {400, 80}, .actionEach = [&] { ++landed; }};
    const Task<> first = Flights().sky.InitItemThenFly(shower);
    game.Pass(1.1);
    EXPECT_TRUE(landed == 0 && !first.Done());
    // The task is done with the first landing, not the last: one coin is down at this point, and
    // the other seven follow within 0.4 seconds.
    ASSERT_TRUE(WaitFor([&] { return first.Done(); }, 0.1));
    EXPECT_EQ(landed, 1);
    game.Pass(0.4);
    EXPECT_EQ(landed, 8);
    EXPECT_EQ(Flights().sky.Count(), 0);
}

TEST_F(FlightTest, TheCounterRunsFromTheFirstLandingToWhatIsOwned)
{
    for(const int coins : {1, 7, 100, 123456})
    {
        SCOPED_TRACE(coins);
        const int before = Coins();
        const Task<> flight = Pay(coins);
        game.Pass(1.1);
        EXPECT_EQ(ShownCoins(), before);
        game.Pass(0.15);
        EXPECT_EQ(ShownCoins() == Coins(), coins == 1) << "one coin needs no counting";
        EXPECT_FALSE(flight.Done());
        game.Pass(0.5);
        EXPECT_TRUE(flight.Done());
        ExpectPeace();
    }
}

TEST_F(FlightTest, OverlappingFlightsNeverCountBackOrTooFar)
{
    std::vector<Task<>> flights;
    for(int frame = 0, shown = Coins(); frame < 300; ++frame)
    {
        // Starts a flight at frames 0, 37, 74, 111 and 148: 51 coins at the even ones, 333 and a
        // tip at the odd ones, 819 coins in all. They overlap, so one flight's end must not set
        // the counter to a number that another has yet to bring.
        if(frame < 150 && frame % 37 == 0)
            flights.push_back(frame % 2 ? Give({{GoldCnt, 333}, {TipCnt, 1}}) : Pay(51));
        // Dropping the tasks of frames 0 and 37 must not stop their coins from being counted.
        if(frame == 60)
            flights.clear(); // nobody waits for those any more
        game.Pass(Hand::frame);
        ASSERT_GE(ShownCoins(), shown) << frame;
        ASSERT_LE(shown = ShownCoins(), Coins()) << frame;
    }
    ExpectPeace();
}

TEST_F(FlightTest, CoinsThatAreSpentMeanwhileAreMissingAtTheEnd)
{
    const Task<> flight = Pay(500);
    game.Pass(0.5);
    // 550 is more than the 500 in the air, so it also takes 50 of the coins the counter already
    // showed.
    ASSERT_TRUE(Data().PlayerGameData.CostGold(550));
    game.Pass(0.2);
    EXPECT_EQ(ShownCoins(), 0);
    ExpectPeace();
}

TEST_F(FlightTest, LivesShowWhenTheirHeartHasLandedAndNotWithAnythingElse)
{
    const Task<> flight = Give({{TipCnt, 2}, {RevertCnt, 1}, {RefreshCnt, 1}, {InfiniteHpTime, 90}});
    const auto &air = *game.app.stage.Root().Find<gui::Component>("Flights");
    // The last item in the air is the endless lives: 90 minutes are written as 1.5h.
    EXPECT_EQ(static_cast<GuiGameStage::UI_RewardFlyItem &>(air.ChildAt(air.ChildCount() - 1)).m_Text_Num.GetText(), "1.5h");
    ASSERT_TRUE(WaitFor([&] { return Page().m_Ef_PlayBtnScale.Playing(); }));
    // The boosters reach the play button first, and lives must not turn infinite with them.
    game.Pass(0.2);
    EXPECT_NE(Home().m_Btn_PlayerHp.m_HpType.PageName(), "infinite");
    ASSERT_TRUE(WaitFor([&] { return Home().m_Btn_PlayerHp.m_Ef_Scale.Playing(); }, 0.5));
    game.Pass(0.05);
    EXPECT_EQ(Home().m_Btn_PlayerHp.m_HpType.PageName(), "infinite");
    ExpectPeace();
}

TEST_F(FlightTest, WhatWasBoughtGoesToTheBarAndHoldsTheScreenMeanwhile)
{
    const Task<> flight = Flights().FlyRewardEff({{TipCnt, 2}});
    EXPECT_TRUE(gui::InputLock::Held());
    EXPECT_TRUE(WaitFor([&] { return Home().m_BottomCom.m_Btn_Bottom2.m_Ef_Scale.Playing(); }, 3));
    ExpectPeace();
}

TEST_F(FlightTest, TheHomeScreenMayCloseAtAnyMomentOfAFlight)
{
    for(double moment = 0; moment < 3.4; moment += 0.3)
    {
        SCOPED_TRACE(moment);
        const Task<> flight = Give({{GoldCnt, 70}, {InfiniteHpTime, 30}, {TipCnt, 1}});
        game.Pass(moment);
        Screens().CloseUI(home);
        // The task must finish even when its target is gone, or whoever waits for it would wait
        // for ever.
        EXPECT_TRUE(WaitFor([&] { return flight.Done(); }, 4));
        Screens().OpenUI(home);
        ExpectPeace();
    }
}

TEST_F(FlightTest, WhereNoCounterShowsAPurseOpensUntilTheLastCoinIsCounted)
{
    static constexpr UISortingOrder purse = UISortingOrder::RewardFlyUIWin_UIView;
    const auto shown = [&] { return std::stoi(static_cast<gui::Text &>(Part(purse, "ReawrdFlyCom.GoldCom.Text_Cnt")).GetText()); };
    Screens().CloseUI(home);
    const int before = Coins();
    const Task<> first = Pay(300);
    game.Pass(1);
    EXPECT_EQ(shown(), before);
    // The second payment joins the purse that is already open, so the purse has to count to 320
    // more before it closes.
    const Task<> second = Pay(20);
    ASSERT_TRUE(WaitFor([&] { return second.Done(); }));
    EXPECT_EQ(shown(), before + 320);
    EXPECT_TRUE(WaitFor([&] { return !Shows(purse) && !gui::InputLock::Held(); }, 0.5));
}

TEST_F(FlightTest, APresentEndsWithItsCards)
{
    const RewardCounts present = {{GoldCnt, 10}, {rareCard, 1}};
    Data().AddProp(present, "test");
    const Task<> flight = Flights().HomeUIFlyItems(present);
    game.Pass(1);
    const auto &air = *game.app.stage.Root().Find<gui::Component>("Flights");
    Vec2 hovers;
    for(int i = 0; i < air.ChildCount(); ++i)
        if(const auto *item = dynamic_cast<const GuiGameStage::UI_RewardFlyItem *>(&air.ChildAt(i)); item && item->Center().x < 540)
            hovers = item->Center(); // the pack; coins are on the right
    ASSERT_TRUE(WaitFor([&] { return Shows(cards); }, 4));
    EXPECT_LT((Part(cards, "Card").Center() - hovers).Length(), 60) << "it opens where it was seen, and is on its way";
    EXPECT_FALSE(flight.Done() || gui::InputLock::Held());
    SeeCards();
    EXPECT_TRUE(WaitFor([&] { return flight.Done(); }, 0.1));
    ExpectPeace();
}

TEST_F(FlightTest, NoCardsOpenOverALevelThatBeganMeanwhile)
{
    const RewardCounts present = {{GoldCnt, 10}, {rareCard, 1}};
    Data().AddProp(present, "test");
    const Task<> flight = Flights().HomeUIFlyItems(present);
    game.Pass(1);
    Levels().Open({});
    // Runs until the level accepts boosters, for 600 frames at most. The flight has to end on the
    // way without its cards.
    for(int frame = 0; frame < 600 && !Levels().CanPropClick(); ++frame)
    {
        game.Pass(Hand::frame);
        ASSERT_FALSE(Shows(cards));
    }
    EXPECT_TRUE(flight.Done());
    Levels().CloseGame();
    EXPECT_TRUE(WaitFor([&] { return Shows(cards); })) << "they wait at home";
}
