/*
 * Checks the rules of the tools, magnets, clock and vibration at set moments of a level. Open
 * returns in the first frame in which the clock has moved, so the waits that follow measure the
 * animations from the level's start. Some tests change a block or a target in the open level to
 * get a rare case at once, then act through the level, the controller or a touch. The totals are
 * read from the player's data, which Totals hands out by reference, so they are always current.
 */
#include "data/player/AnalysisData.h"
#include "data/player/GameConfigData.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "platform/device/CrossPlatformManager.h"
#include "tests/support/PlayTest.h"
#include "tests/support/TestMaps.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

namespace
{
struct PropRules : PlayTest
{
    PropRules() : PlayTest({.level = 28}) { UseTestMaps(GameEntry::ConfigManager().files); }

    // Returns in the frame in which the level begins.
    Level &Open(LevelEntry entry)
    {
        EXPECT_TRUE(game.Start());
        game.Pass(2);
        Levels().Open(entry);
        EXPECT_TRUE(WaitFor([&] { return Levels().GetLevel() && Levels().Clock().passWatchTime > 0; }));
        return *Levels().GetLevel();
    }
    GuiGameStage::UI_GameStageUI &Ui()
    {
        // The level's window has to be showing, since the result of Shows is used without a check.
        return static_cast<GuiGameStage::UI_GameStageUI &>(*Shows(UISortingOrder::GameStageUI_UIView)->GetRootGcom());
    }
    static const AnalysisData &Totals() { return GameEntry::DataManager().AnalysisData; }
};
}

TEST_F(PropRules, EveryPropIsCountedAndNoneWorksDuringAShuffleOrAMagnet)
{
    Level &level = Open({});
    // Puts a good in the tray first, so that Revert has a take to undo.
    Tap(*Next());
    // Refresh comes last because its shuffle blocks the tools after it. The refused second one
    // must not be counted either, so its total stays 1.
    for(const PropType prop : {PropType::Revert, PropType::Tip, PropType::StopTime, PropType::AddOneTile, PropType::Refresh})
        EXPECT_TRUE(Levels().UseProp(prop)) << int(prop);
    EXPECT_FALSE(Levels().UseProp(PropType::Refresh));
    const AnalysisData &totals = Totals();
    for(const int total : {totals.TotalWithdraw, totals.TotalHint, totals.TotalFrozen, totals.Total_onemore1, totals.TotalMess})
        EXPECT_EQ(total, 1);
    game.Pass(0.3);
    hand.TakePicture("eighth-place-pulse");
    game.Pass(0.15);
    EXPECT_TRUE(Levels().CanPropClick());

    Levels().RemapNormalBlockCircle();
    game.Pass(0.3);
    EXPECT_FALSE(Levels().CanPropClick());
    game.Pass(1);
    level.AutoMagnetBlock();
    // A tap during the magnet must not bring a good into the tray.
    Tap(*Next());
    EXPECT_EQ(level.tray.GetBottomBlockNum(), 0);
    EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 2));
}

TEST_F(PropRules, TheStreaksMagnetsWorkAndTheBoostersPlaceOpensWhenItsTokenArrives)
{
    const Level &level = Open({.winStreakCount = 2, .expandEliminateBarPropState = 2});
    EXPECT_GT(Levels().GetClearedPercent(), 0);
    game.Pass(1.1);
    // The booster's place opens between 1.1 and 1.4 seconds after the start, and the tools stay
    // locked until then.
    EXPECT_EQ(level.GetGameOverNum(), 7);
    EXPECT_FALSE(Levels().CanPropClick());
    game.Pass(0.3);
    EXPECT_EQ(level.GetGameOverNum(), 8);
    EXPECT_TRUE(Levels().CanPropClick());
    // The booster taken along has a total of its own, apart from the one that AddOneTile raises
    // during play.
    EXPECT_EQ(std::pair(Totals().Total_onemore, Totals().Total_onemore1), std::pair(1, 0));
}

TEST_F(PropRules, AStopwatchGoodAddsTenSecondsAndTakesNoTriple)
{
    Level &level = Open({});
    Block &watch = *level.board.blocks[0][0];
    watch.blockType = BlockType::timeBlock;
    const int goods = level.board.Count();
    const float left = Levels().Clock().Left();
    const std::string before = Ui().m_TimeCom.m_Title.GetText();
    level.BlockClick(watch);
    Levels().GetHud().PlayClearConveyorAnimation({100, 200});
    game.Pass(0.3);
    hand.TakePicture("stopwatch-flies");
    // The shown time must not jump ahead of the flying stopwatch.
    EXPECT_EQ(Ui().m_TimeCom.m_Title.GetText(), before);
    game.Pass(1);
    hand.TakePicture("stopwatch-counted");
    EXPECT_NE(Ui().m_TimeCom.m_Title.GetText(), before);
    // The clock stands still during the flight: 1.3 seconds have passed, yet the full 10 are
    // there. One second later it is running again, at about 9 above the old value.
    EXPECT_NEAR(Levels().Clock().Left(), left + 10, 0.05);
    EXPECT_EQ(level.board.Count(), goods);
    game.Pass(1);
    EXPECT_LT(Levels().Clock().Left(), left + 9.5);
}

TEST_F(PropRules, TheEndingWaitsForTheLastTargetToBeCounted)
{
    Level &level = Open({.id = 23});
    const int kind = level.conveyorTargets.begin()->first;
    // Leaves a single open target of 3, so that one triple wins the level.
    for(auto &[id, target] : level.conveyorTargets)
        target.logicNum = id == kind ? 3 : 0;
    level.BlockClick(*level.GetBlockById(kind));
    level.MagnetBlock(false);
    // The level counts as won at once, but the window may come only between 2.3 and 2.9 seconds
    // later.
    ASSERT_TRUE(level.IsWon());
    game.Pass(2.3);
    EXPECT_FALSE(Shows(UISortingOrder::GameWinEffUI_UIView));
    EXPECT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GameWinEffUI_UIView); }, 0.6));
}

TEST_F(PropRules, EveryTakeAndEveryTripleVibrates)
{
    struct Phone : PlatformHelper
    {
        void Vibrate(double, int) override { ++vibrations; }
        int vibrations = 0;
    };
    Open({});
    // Put in place after the level has opened, so that the count starts at 0 with the first tap.
    const CrossPlatformManager platform(std::make_unique<Phone>());
    const int &vibrations = static_cast<Phone &>(CrossPlatformManager::Helper()).vibrations;
    Tap(*Next());
    EXPECT_EQ(vibrations, 1);
    ASSERT_TRUE(Levels().UseProp(PropType::Tip));
    // The tap gave 1 and the tip takes the two goods that were missing, which makes 3. The triple
    // adds the fourth when it vanishes.
    EXPECT_EQ(vibrations, 3);
    game.Pass(3);
    EXPECT_EQ(vibrations, 4);
}

TEST_F(PropRules, AGoodHeldWhileTheTimeRunsOutIsPutDown)
{
    Level &level = Open({});
    game.Pass(1);
    const Vec2 pixel = Levels().Picture().ScreenPlace(*Next());
    const auto touch = [&](InputEvent::Kind kind) {
        // Window events count from the top and ScreenPlace from the bottom: in a window 1920 high,
        // 300 becomes 1620.
        game.app.Send({.kind = kind, .position = {pixel.x, float(game.app.window.Height()) - pixel.y}});
        game.Pass(Hand::frame);
    };
    touch(InputEvent::Kind::TouchBegin);
    // The level is lost between the touch and its release. The finger goes up only after play has
    // resumed, and that release must not take the good.
    level.Fail(FailedType::out_of_time);
    touch(InputEvent::Kind::TouchMove);
    Levels().TimeRestartGame();
    GameEntry::UIManager().CloseUI(UISortingOrder::LevelFailedUIWin_UIView);
    game.Pass(1);
    ASSERT_TRUE(Levels().CanPropClick());
    touch(InputEvent::Kind::TouchEnd);
    EXPECT_EQ(level.tray.GetBottomBlockNum(), 0);
}

TEST_F(PropRules, TheMagnetGuideFetchesAMagnetFromDeepInABox)
{
    Level &level = Open({.id = 30});
    // The third good of the box, so that it is not the one in front.
    Block &magnet = *level.board.boxBlocks.at(0).at(2);
    magnet.blockType = BlockType::magnetBlock;
    GameEntry::DataManager().GameConfigData.AutoMagnetLevel = 30;
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isPropGuide[std::size_t(Guide::AutoMagnet) - 1], false);
    // The level began before the block, the magnet level and the guide's flag were changed, so the
    // start is announced to the guides again.
    Levels().GetGuides().OnGameStart();
    game.Pass(1.5);
    ASSERT_EQ(Levels().GetGuides().AskedGood(), &magnet);
    hand.TakePicture("magnet-guide-in-box");
    Tap(magnet);
    game.Pass(0.5);
    EXPECT_FALSE(Levels().GetGuides().AskedGood());
}
