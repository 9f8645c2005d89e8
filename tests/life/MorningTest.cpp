#include "activities/streak_rank/ActivityStreakRank.h"
#include "tests/life/LongLife.h"
#include "ui/screens/home/PopupQueue.h"

// The first start of a day, for players who know every activity. BeginDay limits the windows that open by themselves.

namespace
{
struct Visitor
{
    std::string name;
    int wins;                   // on each day
    int visits;                 // on one start in so many, all activities are opened by their buttons; 0 for never
    std::vector<int> pauses{1}; // days until the next start, in turn
};

struct Mornings : LongLife
{
    explicit Mornings(int month = 1) : LongLife("ads=no store=no", month, 120) { Log::SetLevel(Log::Level::Error); }

    void Spend(double morning, int wins, bool visits)
    {
        BeginDay(morning);
        if(visits)
            for(const ActivityType type : std::vector(Home().buttons.currentActivities))
                Visit(type);
        for(int level = 0; level < wins; ++level)
            WinLevel();
    }
};

struct AllYear : Mornings, testing::WithParamInterface<Visitor>
{
    AllYear() : Mornings(Setting("MONTH", 1)) {}
};
}

// A season of the pass ends on the day on which a cup or a dig ends. What is too much for the morning comes after the first level.
TEST_F(Mornings, HaveFiveWindowsAtMostAndTheRestComesLater)
{
    const struct
    {
        int month;
        std::string end;
    } cases[] = {{6, "GuiActivityStreakRank/StreakRankFinishUI"}, {8, "GuiActivityTreasureHunting/TreasureHuntingUI"}};
    for(const auto &[month, end] : cases)
    {
        const double morning = Noon(2026, month, 1) - 4 * hour;
        Spend(morning - day, 4, true);
        BeginDay(morning);
        player.EnterNextLevel();
        ClearLevel();
        std::ranges::copy(ComeHome(), std::back_inserter(greetings));
        for(const std::string &window : {end, std::string("GuiActivityBattlePass/BattlePassActivityUI")})
            EXPECT_EQ(std::ranges::count(greetings, window, &Greeting::name), 1) << window;
    }
}

// The queue is often full before it comes to an activity whose button shows already.
TEST_F(Mornings, AWindowThatThePlayerHasOpenedDoesNotOpenByItself)
{
    const struct
    {
        int day; // of January
        ActivityType type;
        std::string window;
    } cases[] = {{7, ActivityType::DayOfWeek, "GuiActivityDayOfWeek/DayOfWeekActivityUI"},
                 {8, ActivityType::StreakRank, "GuiActivityStreakRank/StreakRankOpenUI"},
                 {9, ActivityType::EndlessTreasure, "GuiActivityEndlessTreasure/EndlessTreasureUI"},
                 {15, ActivityType::ActivityTeamShopping, "GuiActivityTeamShopping/OpenTeamShoppingUI"},
                 {17, ActivityType::CrossRiver, "GuiActivityJumpOverCave/JumpOverCaveStartUI"}};
    for(const auto &[date, type, window] : cases)
    {
        RelaunchAt(Noon(2026, 1, date));
        for(const auto &[order, step] : PopupQueue::Steps())
            PopupQueue::skippedSteps.insert(order);
        ASSERT_TRUE(game.Start());
        game.Pass(1);
        hand.Tap(*Home().buttons.GetButtonByType(type));
        ASSERT_TRUE(WaitFor([] { return WindowCloser::TopWindow().has_value(); }));
        EXPECT_EQ(Shows(*WindowCloser::TopWindow())->GetRootGcom()->Url(), window);
        ComeHome();
        PopupQueue::skippedSteps.clear();
        for(int level = 0; level < 2; ++level)
        {
            player.EnterNextLevel();
            ClearLevel();
            EXPECT_EQ(std::ranges::count(ComeHome(), window, &Greeting::name), 0) << window;
            EXPECT_TRUE(type != ActivityType::StreakRank || Data().Get<ActivityStreakRank>().HasJoined());
        }
    }
}

// A player who never comes home from a level sees one offer a day at most.
TEST_F(Mornings, HaveAnotherOfferEachTime)
{
    std::set<std::string> offers;
    for(int today = 0; today < 10; ++today)
    {
        BeginDay(Noon(2026, 1, 6 + today));
        for(const Greeting &greeting : greetings)
            if(greeting.isOffer)
                offers.insert(greeting.name);
    }
    EXPECT_GE(offers.size(), 4) << testing::PrintToString(offers);
}

TEST_P(AllYear, HasFiveWindowsAtMostEachMorning)
{
    const Visitor &player = GetParam();
    const double first = game.device.utc - 4 * hour;
    std::size_t turn = 0;
    for(int today = 0; today < Setting("DAYS", 365); today += player.pauses[turn++ % player.pauses.size()])
    {
        Spend(first + today * day, player.wins, player.visits && int(turn) % player.visits == 0);
        if(today == 0 && player.visits)
            JoinAClub();
    }
}

// A year takes a quarter of an hour: YEAR=2028 MONTH=7 DAYS=40 selects a part of one.
INSTANTIATE_TEST_SUITE_P(DISABLED_Players, AllYear,
                         testing::Values(Visitor{"keen", 4, 1}, Visitor{"average", 3, 3}, Visitor{"hurried", 2, 0}, Visitor{"idle", 0, 0},
                                         Visitor{"seldom", 3, 2, {7, 1, 3, 12, 1, 5}}),
                         [](const auto &info) { return info.param.name; });
