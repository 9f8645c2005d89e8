/*
 * Checks that losses take lives, that a life returns after 900 seconds up to a usual maximum of
 * five, and how endless lives, the season pass and a corrected clock change that. Time is moved on
 * with Pass or Sleep, and CorrectTime shifts the clock without time going by. Most expected
 * numbers are the seconds still left, so the order of these calls is part of each case.
 */
#include "tests/data/PlayerGame.h"
#include <gtest/gtest.h>

TEST(Lives, AreTakenGivenAndComeBack)
{
    PlayerGame game;
    auto &lives = game.lives;
    EXPECT_EQ(lives.hp, 5);

    for(int i = 0; i < 3; ++i)
        game.Lose();
    EXPECT_EQ(lives.hp, 2);
    // Three lives are missing, and 3 * 900 = 2700.
    EXPECT_NEAR(double(lives.hpFullTime - TimeComponent::Ts()), 2700, 1);
    game.Win();
    EXPECT_EQ(lives.hp, 2) << "a won level costs nothing";
    game.events.Fire(LevelStartEventArg{.GameMode = GameMode::instance});
    game.Frame();
    EXPECT_EQ(lives.hp, 2) << "nor does one that takes none";

    game.Pass(901, 1);
    EXPECT_EQ(lives.hp, 3) << "while the game runs";
    // Together with the 901 seconds before, 1601 have gone by. The second life is due at 1800, so
    // about 200 are left.
    game.Sleep(700);
    EXPECT_EQ(lives.hp, 3);
    EXPECT_NEAR(lives.timeRecover, 200, 3);
    game.Sleep(5000);
    EXPECT_EQ(lives.hp, 5);
    EXPECT_EQ(lives.timeRecover, 0);
    game.Lose();
    EXPECT_EQ(lives.timeRecover, 900) << "a full wait, and one life missing at its very beginning";
    EXPECT_EQ(lives.hp, 4);
}

TEST(Lives, WithoutEndTakeNoneAndFillUp)
{
    PlayerGame game;
    game.Lose();
    game.lives.AddInfiniteTime(1800);
    // Endless lives also fill up what was missing, here the one just lost.
    EXPECT_EQ(game.lives.hp, 5);
    game.Lose();
    EXPECT_EQ(game.lives.hp, 5);
    game.Sleep(1000);
    game.lives.AddInfiniteTime(1800);
    // 800 of the first 1800 seconds are left, and 800 + 1800 = 2600.
    EXPECT_NEAR(double(game.lives.infiniteHpTime), 2600, 2) << "a running time is made longer";
    game.Sleep(2601);
    EXPECT_FALSE(game.lives.IsInfiniteHP());
    game.Lose();
    EXPECT_EQ(game.lives.hp, 4);
}

TEST(Lives, WithoutEndCanBeEndedEarly)
{
    PlayerGame game;
    game.lives.AddInfiniteTime(1800);
    game.lives.SetNoInfiniteTime();
    game.lives.CheckInfo();
    game.Lose();
    EXPECT_EQ(game.lives.hp, 4);
    game.lives.AddInfiniteTime(600);
    // The 1800 seconds ended above would show here as about 2400.
    EXPECT_NEAR(double(game.lives.infiniteHpTime), 600, 2) << "the ended time does not come back";
}

TEST(Lives, MoreOfThemEndWithTheSeasonPass)
{
    // The numbers are the raised maximum, the losses, the lives at once, the lives after the pass
    // has ended, and those then missing from five. With a maximum of 8, two losses leave 6, which
    // is cut to 5; five losses leave 3, which stay.
    const struct
    {
        int max, lost, now, then, left;
    } cases[] = {{8, 0, 8, 5, 0}, {8, 2, 6, 5, 0}, {8, 5, 3, 3, 2}, {12, 1, 11, 5, 0}};
    for(const auto &[max, lost, now, then, missing] : cases)
    {
        PlayerGame game;
        game.lives.SetVipHp(max, TimeComponent::Ts() + 300);
        for(int i = 0; i < lost; ++i)
            game.Lose();
        EXPECT_EQ(game.lives.hp, now);
        game.Sleep(302);
        EXPECT_EQ(game.lives.hpMax, 5);
        EXPECT_EQ(game.lives.hp, then);
        // The pass took about 300 seconds, and these count towards the wait: for two missing lives
        // another 1500 are enough.
        game.Sleep(missing * 900 - 300);
        EXPECT_EQ(game.lives.hp, 5) << "those that are missing from the usual number come in their time";
    }
}

// The device's clock may be wrong until the server tells the time.
TEST(Lives, NeitherComeNorGoWhenTheClockIsCorrectedBack)
{
    PlayerGame game;
    game.clock.CorrectTime(TimeComponent::Ts() - 86400);
    game.Sleep(1);
    EXPECT_EQ(game.lives.hp, 5);
    EXPECT_FALSE(game.lives.IsInfiniteHP()) << "nobody has given any";

    game.Lose();
    game.Lose();
    game.wallet.AddDoubleBuffTime(600);
    // The clock goes back by a day while two lives and a buff are running. What was left must
    // stay: after about 100 seconds 800 of 900 and 500 of 600.
    game.clock.CorrectTime(TimeComponent::Ts() - 86400);
    game.Pass(1);
    game.Sleep(100);
    EXPECT_EQ(game.lives.hp, 3);
    EXPECT_NEAR(game.lives.timeRecover, 800, 2);
    EXPECT_NEAR(double(game.wallet.DoubleBuffTime), 500, 2);
    game.Sleep(1701);
    EXPECT_EQ(game.lives.hp, 5) << "the wait is not longer than it was";
}

TEST(TimedBuffs, GoOnAfterAStartWithADateThatWasAhead)
{
    PlayerGame game;
    game.lives.AddInfiniteTime(7200);
    game.wallet.AddDoubleBuffTime(600);
    // The pass of two seconds lets the game notice the new time before anything is checked.
    const auto turnClock = [&](int days) {
        game.clock.CorrectTime(TimeComponent::Ts() + days * TimeComponent::day);
        game.Pass(2);
    };
    // Twenty days ahead both buffs count as over, but their ends must not be forgotten. Once the
    // clock is back, just the 100 seconds slept are gone: 7200 becomes 7100, and 600 becomes 500.
    turnClock(20);
    EXPECT_FALSE(game.lives.IsInfiniteHP());
    EXPECT_EQ(game.wallet.DoubleBuffTime, 0);
    game.Sleep(100);
    turnClock(-20);
    EXPECT_NEAR(double(game.lives.infiniteHpTime), 7100, 5);
    EXPECT_NEAR(double(game.wallet.DoubleBuffTime), 500, 5);
    game.Sleep(600);
    // The buff has run out by now. Going back a day must not bring back more than the 500 seconds
    // last seen.
    turnClock(-1);
    EXPECT_LE(game.wallet.DoubleBuffTime, 500) << "no clock makes it longer";
}
