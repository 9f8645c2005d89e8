/*
 * Starts the automatic measuring of levels with the key u and checks its report, the player's
 * data, and the way back to the menu from various starting points. The AutoGame object has to
 * exist before the key is pressed. The scheduler's speed tells the tests where they are: above 1
 * while measuring, 1 again when it is over.
 */
#include "tools/play/AutoGame.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/play/WindowCloser.h"
#include <fstream>

TEST_F(PlayTest, TheKeyUMeasuresLevelsAndThePlayerOwnsNothingMoreOrLess)
{
    TemporaryFolder folder;
    const AutoGame tester(game.app, folder.path.string(), {.first = 50, .last = 51, .runs = 3});
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    const DataManager &data = GameEntry::DataManager();
    // Copied now, because data is a reference and would show the later values.
    const int coins = data.PlayerGameData.GoldCnt, level = data.LevelData.levelIndex, lives = data.PlayerHpData.hp;
    for(int press = 0; press < 2; ++press) // the second one finds a test already running
        game.app.input.Fire({.kind = InputEvent::Kind::KeyDown, .key = 'u'});
    // Level 51 is awaited first, so that the wait for normal speed can't be met before the run has
    // got going.
    ASSERT_TRUE(WaitFor([&] { return Levels().GetPlayLevelIndex() == 51; }, 300));
    ASSERT_TRUE(WaitFor([&] { return game.app.scheduler.speed == 1; }, 300));

    std::ifstream report(folder.path / "自动通关数据.csv");
    std::vector<std::string> lines;
    for(std::string line; std::getline(report, line);)
        lines.push_back(line);
    // Two lines of heading and one for each of the two levels. The size is asserted because the
    // lines are indexed next.
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_TRUE(lines[2].starts_with("50,50,3,")) << lines[2];
    EXPECT_TRUE(lines[3].starts_with("51,51,3,")) << lines[3];
    EXPECT_EQ(data.PlayerGameData.GoldCnt, coins);
    EXPECT_EQ(data.LevelData.levelIndex, level);
    EXPECT_EQ(data.PlayerHpData.hp, lives);
    EXPECT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Levels().GetLevel(); }));
}

TEST_F(PlayTest, ALevelThatCannotBeBuiltEndsTheMeasuringAtNormalSpeed)
{
    TemporaryFolder folder;
    const AutoGame tester(game.app, folder.path.string(), {.first = 50, .last = 51, .runs = 1});
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    // The level is spoiled before the key is pressed, so that the measuring itself runs into a map
    // it can't build.
    GameEntry::ConfigManager().levelInfoDic.Change()[50].mapDataIndex = 9999;
    GameEntry::ConfigManager().levelInfoDic.Change()[50].refLevelInfoId = 0;
    const Log::Watch log;
    hand.Press('u');
    // Seeing the raised speed first makes the wait below prove a return to 1 and not a run that
    // never began.
    EXPECT_EQ(game.app.scheduler.speed, 8);
    EXPECT_TRUE(WaitFor([&] { return game.app.scheduler.speed == 1; }));
    EXPECT_NE(log.text.find("level 50 does not start"), std::string::npos);
}

TEST_F(PlayTest, MeasuringStartsWithoutWindowsWhateverWasGoingOn)
{
    TemporaryFolder folder;
    const AutoGame tester(game.app, folder.path.string(), {.first = 50, .last = 50, .runs = 1});
    // Each entry brings the game into one state, and its name marks the failures. Every round ends
    // at the menu, where the next one begins.
    const std::pair<const char *, std::function<void()>> states[] = {
        {"a lost level",
         [this] {
             Enter(2);
             FailLevel();
             WaitFor([this] { return Shows(UISortingOrder::LevelFailedUIWin_UIView); });
             game.Pass(2);
         }},
        {"a won level",
         [this] {
             Enter(2);
             ClearLevel();
             WaitFor([this] { return Shows(UISortingOrder::LevelSuccessUIWin_UIView); });
         }},
        {"a falling curtain",
         [this] {
             Enter(2);
             Levels().Open({.id = 3});
             // Just a moment passes, so the key comes while the change to level 3 is still under
             // way.
             game.Pass(0.1);
         }},
        {"settings at home", [] { GameEntry::UIManager().OpenUI(UISortingOrder::SettingWin_UIView); }},
    };
    const Log::Watch log;
    for(const auto &[name, prepare] : states)
    {
        prepare();
        hand.Press('u');
        ASSERT_TRUE(WaitFor([this] {
            // The speed alone could rise while the old level is still there, so the level's number
            // and its readiness are awaited too.
            return game.app.scheduler.speed > 1 && Levels().GetPlayLevelIndex() == 50 && Levels().CanPropClick();
        })) << name;
        EXPECT_FALSE(WindowCloser::TopWindow()) << name;
        ASSERT_TRUE(WaitFor([this] { return game.app.scheduler.speed == 1 && Shows(UISortingOrder::MainMenu_UIView); }, 300)) << name;
        // Gives a window that opens late the time to appear before the check.
        game.Pass(3);
        EXPECT_FALSE(WindowCloser::TopWindow()) << name;
    }
    EXPECT_EQ(log.errors, 0) << log.text;
}
