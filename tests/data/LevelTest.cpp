/*
 * Follows a player's progress through wins and losses: which level comes next, how the victory
 * rate is reckoned, when a level gets easier and when a win leads to the main menu. The tests play
 * whole games with Win and Lose, or fire the events themselves and run a frame to have them
 * handled. Update brings tables to a game that already exists, so it reaches those that are read
 * after the call.
 */
#include "data/levels/MapData.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/LevelInfo.h"
#include "engine/assets/Preferences.h"
#include "frame/EffectConfig.h"
#include "tests/data/PlayerGame.h"
#include <gtest/gtest.h>

// Tables as an update would bring them.
static void Update(PlayerGame &game, std::map<std::string, std::string> tables)
{
    game.config.files.updated = [tables](const std::string &name) {
        const auto table = tables.find(name);
        return table == tables.end() ? std::nullopt : std::optional(EncryptUtils::AESEncrypt(table->second));
    };
}

TEST(Level, GoesOnWithEachWinAndRoundAgainAfterTheLast)
{
    PlayerGame game;
    EXPECT_TRUE(game.level.DoFirstEnterPlay());
    game.Win();
    game.Lose();
    game.Win();
    // Two wins lead from level 1 to 3. The loss in between adds to the games played, and the win
    // after it clears the count of failures.
    EXPECT_EQ(game.level.levelIndex, 3);
    EXPECT_FALSE(game.level.DoFirstEnterPlay());
    EXPECT_EQ(game.level.totalGameCnt, 3);
    EXPECT_EQ(game.level.failedTimesSinceLastLvl, 0);

    // Past row 600 the cases follow 300 + level % 300: 899 gives 300 + 299 = 599, and 900 starts
    // again at 300. Without the flag such a level throws.
    const std::pair<int, int> cases[] = {{1, 1}, {600, 600}, {601, 301}, {899, 599}, {900, 300}, {901, 301}};
    for(const auto &[level, row] : cases)
        EXPECT_EQ(game.config.GetLevelInfoByPlayerLevel(level, true).id, row) << level;
    EXPECT_THROW(game.config.GetLevelInfoByPlayerLevel(601, false), std::out_of_range);
}

TEST(Level, VictoryRateLooksBackOnTwentyWins)
{
    PlayerGame game;
    // Each of the wins is preceded by the given number of losses, so win(20, 1) plays 40 games.
    const auto win = [&](int times, int lostBefore) {
        for(int i = 0; i < times; ++i)
        {
            for(int k = 0; k < lostBefore; ++k)
                game.Lose();
            game.Win();
        }
    };
    win(19, 0);
    // Nineteen wins are too few for a rate, which -1 stands for.
    EXPECT_EQ(game.level.GetLastTwentyLvlVictoryRate(), -1);
    win(1, 0);
    EXPECT_EQ(game.level.GetLastTwentyLvlVictoryRate(), 100);
    win(20, 1);
    EXPECT_EQ(game.level.GetLastTwentyLvlVictoryRate(), 50);
    // The last twenty wins took 60 games: 20 / 60 is 33 percent, and the earlier wins no longer
    // count.
    win(20, 2);
    EXPECT_EQ(game.level.LastTwentyLevelVictoryRate, 33);

    Preferences tuned("");
    // The store is a shared pointer to a local object. It has to be set before the values are
    // written and cleared before tuned goes away at the end of the test.
    PreferenceData::store = &tuned;
    EffectConfig::VictoryRate.SetValue(35);
    // State 1 uses the rate that was set, 35; state 2 keeps to the one that was played, 33.
    for(const auto &[state, rate] : {std::pair(1, 35), std::pair(2, 33)})
    {
        EffectConfig::VictoryRateSwitch.SetValue(state);
        EXPECT_EQ(int(game.level.GetLastTwentyLvlVictoryRate()), rate);
    }
    PreferenceData::store = nullptr;
}

TEST(Level, GetsEasierForWhoStruggles)
{
    PlayerGame game;
    // The first three rows must not apply; each would take off 9 and so be noticed at once. Row 4
    // takes off 1 and can be used twice, row 5 takes off 3 without limit. The list of difficulties
    // leaves out 4.
    Update(game, {{"LevelAdaptInfo(ASS)_Json", R"({"data":[
        {"K":1,"V1":0,"V6":-1,"V13":-1,"V14":-9},
        {"K":2,"V1":-1,"V2":"other campaign","V6":-1,"V13":-1,"V14":-9},
        {"K":3,"V1":-1,"V6":2,"V13":-1,"V14":-9},
        {"K":4,"V1":-1,"V3":[3,5],"V6":-1,"V8":[0],"V13":2,"V14":-1},
        {"K":5,"V1":-1,"V3":[3,5],"V6":-1,"V8":[0],"V13":-1,"V14":-3}]})"},
                  {"DifficultyLevelConfig_Json", R"({"data":[{"K":2},{"K":3},{"K":5},{"K":6},{"K":7}]})"}});
    const auto difficulty = [&](int start) {
        // A fresh row for each call, so the result is the start less everything taken off since
        // the last win, not a change on top of the call before.
        LevelInfo info;
        info.DynamicDifficult = start;
        game.level.ModDynamicDifficultyLevel(MapData(), info);
        return info.DynamicDifficult;
    };
    game.level.levelIndex = 3;
    game.Lose();
    EXPECT_EQ(difficulty(7), 7) << "a range begins above its first number";
    game.level.levelIndex = 4;
    EXPECT_EQ(difficulty(7), 6);
    EXPECT_EQ(difficulty(7), 6) << "once for each time given up";
    game.Lose();
    // This call uses up the second turn of row 4 for the loss just made, which is why the next one
    // gives 7 - 2 = 5.
    EXPECT_EQ(difficulty(-1), -1) << "counts, though this level has no difficulty";
    EXPECT_EQ(difficulty(7), 5);
    game.Lose();
    EXPECT_EQ(difficulty(7), 2) << "the rule is used up, the next one goes on";
    game.Lose();
    EXPECT_EQ(difficulty(7), 2) << "never below the easiest";
    // By now 1 + 1 + 3 + 3 = 8 has been taken off. 12 - 8 = 4 is not in the list, so the first
    // entry, 2, is taken.
    EXPECT_EQ(difficulty(12), 2) << "4 is none: the first one";
    EXPECT_NE(game.level.levelAdapterDebugInfo.find("最终动态难度：2"), std::string::npos);
    game.Win();
    EXPECT_EQ(difficulty(7), 7);
}

TEST(Level, AWinCountsForNoOtherLevelThatALoginHasBroughtMeanwhile)
{
    PlayerGame game;
    game.level.SetLevelIndex(21);
    game.events.Fire(LevelStartEventArg{.CostHp = true});
    // The start has to be handled while the index is still 21, so that the level being played
    // differs from the one set next.
    game.Frame();
    game.level.SetLevelIndex(35);
    game.events.Fire(LevelCompleteEventArg{});
    game.Frame();
    EXPECT_EQ(game.level.levelIndex, 35);
    game.Win();
    EXPECT_EQ(game.level.levelIndex, 36);
}

TEST(Level, AWinLeadsHomeWhenSomethingWaitsOrOpensThere)
{
    // A part of the player's data whose answer the test can switch. It shows that the question is
    // passed on to parts added later.
    struct Prize final : PlayerPart
    {
        bool waits = false;
        void Load() override {}
        bool NeedReturnToMainMenu() const override { return waits; }
    };
    PlayerGame game;
    const auto &earned = game.data.RewardGetData;
    // The data takes over ownership; the reference stays in use to change the answer.
    Prize &prize = game.data.Add(std::make_unique<Prize>());
    EXPECT_FALSE(earned.NeedReturnToMainMenu());
    prize.waits = true;
    EXPECT_TRUE(earned.NeedReturnToMainMenu());
    prize.waits = false;
    // Reaching the level that opens an activity is a reason of its own, as the prize no longer
    // waits.
    game.level.levelIndex = game.config.GetActivityUnlockLevel(ActivityType::SignIn);
    EXPECT_TRUE(earned.NeedReturnToMainMenu());
}
