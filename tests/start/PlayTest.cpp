/*
 * Plays the real game by tapping its screen: one test wins the first level, the other goes through
 * the home screen into level 11 and loses it on purpose. The fixture holds the game and the hand,
 * and lets game time pass until a condition holds. For the win, Next picks a block and Tap turns
 * its place into a point on the stage.
 */
#include "data/DataManager.h"
#include "data/LevelData.h"
#include "data/PlayerHpData.h"
#include "engine/base/Log.h"
#include "engine/gui/Stage.h"
#include "game/GameController.h"
#include "tests/start/TestGame.h"
#include <gtest/gtest.h>
#include <map>
#include <set>

// A finger on the real screen, from the first start on.
struct PlayTest : testing::Test
{
    TestGame game;
    Hand hand{game.app, "pictures"};

    GameController &Levels() { return GameEntry::GameController(); }
    bool Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

    template <class Condition> bool WaitFor(Condition condition, double atMost = 20)
    {
        // Counts the game's time and not real time. A condition that already holds lets no frame
        // pass.
        for(double passed = 0; passed < atMost && !condition(); passed += Hand::frame)
            game.Pass(Hand::frame);
        return condition();
    }
    void Tap(const Block &block)
    {
        // PlaceOf counts pixels up from the bottom, the hand counts units down from the top. With
        // 2 pixels to a unit and a stage 1920 high, pixel (540, 600) becomes (270, 1620).
        const gui::Stage &stage = game.app.stage;
        const Vec2 pixel = Levels().PlaceOf(block);
        hand.Tap({pixel.x / stage.PixelsPerUnit(), stage.Size().y - pixel.y / stage.PixelsPerUnit()});
    }
    // Takes three of a kind wherever they can be had, as a careful player would.
    Block *Next()
    {
        Level &level = *Levels().GetLevel();
        // Sorted by id, and only a better score replaces the best, so a tie goes to the lowest id
        // and the walk can be repeated.
        std::map<int, std::vector<Block *>> kinds;
        for(Block *block : level.board.FrontGoods())
            if(level.CanLift(*block))
                kinds[block->blockId].push_back(block);
        Block *best = nullptr;
        int bestScore = -1;
        for(const auto &[id, blocks] : kinds)
        {
            const int held = int(std::count_if(level.tray.bottomBlocks.begin(), level.tray.bottomBlocks.end(),
                                               [id = id](const Block *b) { return b->blockId == id; }));
            // A kind that can be completed now beats the others. Two in the tray and one open give
            // 10 + 6 + 1 = 17, none and three open give 13, one and one only 4. Started kinds go
            // first, which keeps the tray short.
            const int score = (held + int(blocks.size()) >= 3 ? 10 : 0) + held * 3 + int(blocks.size());
            if(score > bestScore)
                best = blocks[0], bestScore = score;
        }
        // Null when no block in front can be lifted.
        return best;
    }
};

TEST_F(PlayTest, TheFirstStartLeadsIntoTheFirstLevelWhichCanBeWon)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    EXPECT_FALSE(Shows(UISortingOrder::LoadingUI_UIView));
    hand.TakePicture("first-level");
    // The limit makes a level that does not end fail the check for the win and not run forever.
    for(int taps = 0; taps < 100 && !Levels().GetLevel()->isGameOver; ++taps)
    {
        Block *block = Next();
        ASSERT_TRUE(block);
        const int before = Levels().GetLevel()->board.Count();
        Tap(*block);
        game.Pass(0.1);
        // Compares the number on the board, so a tap that misses its block is noticed at once and
        // not only when the level goes wrong.
        EXPECT_LT(Levels().GetLevel()->board.Count(), before) << "a tap did not take its good";
    }
    EXPECT_TRUE(Levels().GetLevel()->IsWon());
    game.Pass(2);
    hand.TakePicture("first-win");
    EXPECT_EQ(GameEntry::DataManager().LevelData.levelIndex, 2);
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 5);
}

TEST_F(PlayTest, FromTheHomeScreenIntoALevelThatIsLost)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    // Set before the level is closed, so that play on the home screen already leads to level 11.
    GameEntry::DataManager().LevelData.SetLevelIndex(11); // has a clock, props, and goods in two layers
    Levels().CloseGame();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    game.Pass(1);
    hand.TakePicture("home");
    hand.Tap({540, 1572}); // play
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GainUI_UIView); }));
    game.Pass(1);
    hand.TakePicture("before-level");
    hand.Tap({540, 1314}); // play
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    hand.TakePicture("level-11");

    // The kinds tapped so far. Taking a new kind each time fills the tray with goods that do not
    // match, which loses the level.
    std::set<int> taken;
    while(!Levels().GetLevel()->isGameOver)
    {
        const Goods front = Levels().GetLevel()->board.FrontGoods();
        const auto other = std::find_if(front.begin(), front.end(), [&](const Block *block) { return !taken.contains(block->blockId); });
        // Once every kind in front has been taken before, any block will do. `front` must not be
        // empty here.
        Block &block = other == front.end() ? *front[0] : **other;
        taken.insert(block.blockId);
        Tap(block);
    }
    EXPECT_FALSE(Levels().GetLevel()->IsWon());
    game.Pass(2);
    hand.TakePicture("lost");
}
