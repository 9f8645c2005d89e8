/*
 * Opens the levels and dungeons that bring in a mechanic and checks the guide that darkens the
 * screen there. A case marks its guide as unseen, opens the level, checks that the clock and the
 * tools are held, taps the guide away and checks that play runs on. The seen flags live in the
 * player settings, outside the level, so MakeNew comes before the opening and a flag outlasts the
 * level in which it was set.
 */
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "tests/support/TestMaps.h"

// Each new mechanic is explained once. Its guide pauses the level and releases it again.
struct MechanicGuideTest : PlayTest
{
    static constexpr UISortingOrder hud = UISortingOrder::GameStageUI_UIView;

    MechanicGuideTest() { UseTestMaps(GameEntry::ConfigManager().files); }
    bool IsDark() { return Part(hud, "GuideMask").Visible(); }
    static void MakeNew(int guide)
    {
        // Guides count from 1 and the settings from 0, so guide 9 is kept in element 8. False
        // means not yet explained.
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isPropGuide[std::size_t(guide - 1)], false);
    }
    void OpenDungeon(int row)
    {
        GameEntry::DataManager().PlayerHpData.hp = 5;
        Levels().Open({.id = row, .mode = GameMode::dungeon, .row = row});
        game.Pass(1);
        // ASSERT_TRUE leaves this helper and not the test that called it, so a caller runs on
        // after a failure here.
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick() && Levels().GetCurentGameMode() == GameMode::dungeon; }));
    }
    void ExpectHeld()
    {
        // The clock is compared exactly, because a held level must not lose even one frame of
        // time.
        const float clock = Levels().Clock().passWatchTime;
        game.Pass(0.5);
        EXPECT_EQ(Levels().Clock().passWatchTime, clock);
        EXPECT_FALSE(Levels().UseProp(PropType::Tip));
    }
    // The last check takes a good off the board, so call this when a case no longer needs the
    // level as it was.
    void ExpectFree()
    {
        EXPECT_FALSE(IsDark());
        EXPECT_FALSE(Part(hud, "GuideTipCom").Visible());
        const float clock = Levels().Clock().passWatchTime;
        game.Pass(0.5);
        EXPECT_GT(Levels().Clock().passWatchTime, clock);
        const int goods = Levels().GetLevel()->board.Count();
        Tap(*Next());
        EXPECT_LT(Levels().GetLevel()->board.Count(), goods);
    }
};

TEST_F(MechanicGuideTest, EveryMechanicIsExplainedOnceAndTheTapThatEndsThatTakesNothing)
{
    const struct
    {
        // A level of 0 means that the case opens the dungeon row instead: {8, 0, 7, 2} is guide 8
        // in dungeon 7, ended by two taps.
        int guide, level, dungeon;
        int taps = 1;
    } cases[] = {{9, 31, 0}, {10, 41, 0}, {17, 51, 0}, {8, 0, 7, 2}, {13, 0, 20}, {14, 0, 10}, {15, 0, 17}, {9, 0, 2}, {10, 0, 3}};
    for(const auto &[guide, level, dungeon, taps] : cases)
    {
        SCOPED_TRACE(guide);
        MakeNew(guide);
        level ? Enter(level) : OpenDungeon(dungeon);
        game.Pass(1);
        ASSERT_TRUE(IsDark());
        ExpectHeld();
        for(int tap = 1; tap <= taps; ++tap)
        {
            hand.TakePicture("guide-" + std::to_string(guide) + (level ? "" : "-dungeon") + (tap > 1 ? "-second" : ""));
            // The tap is aimed at a good that could be taken, so an unchanged count shows that the
            // guide used up the tap.
            const int goods = Levels().GetLevel()->board.Count();
            Tap(*Next());
            game.Pass(1);
            EXPECT_EQ(Levels().GetLevel()->board.Count(), goods);
        }
        ExpectFree();
        EXPECT_TRUE(Guides::IsGuideTypeGuideOver(Guide(guide)));
    }
    Enter(31);
    game.Pass(1);
    EXPECT_FALSE(IsDark()) << "once is enough";
}

TEST_F(MechanicGuideTest, TrayLocksCurtainsAndBombsAreExplainedInDungeonsOnly)
{
    for(const auto &[guide, level] : {std::pair(8, 61), {13, 71}, {14, 81}})
    {
        SCOPED_TRACE(level);
        MakeNew(guide);
        Enter(level);
        game.Pass(1);
        ExpectFree();
    }
}

TEST_F(MechanicGuideTest, TheBeltBringsTheThirdGoodOfATriple)
{
    MakeNew(7);
    Enter(14);
    const Level &level = *Levels().GetLevel();
    // Copied as a number, since the target itself changes: the tray's two goods and the one from
    // the belt make a triple, which lowers it by 3.
    const int wanted = (*level.conveyorTargets.begin()).second.logicNum;
    ASSERT_EQ(level.tray.GetBottomBlockNum(), 2);
    game.Pass(1);
    hand.TakePicture("guide-belt");
    EXPECT_TRUE(IsDark());
    ASSERT_TRUE(WaitFor([&] { return Levels().GetGuides().AskedGood(); }, 4));
    game.Pass(0.5);
    hand.TakePicture("guide-belt-take");
    ExpectHeld();
    Tap(*Levels().GetGuides().AskedGood());
    game.Pass(2);
    hand.TakePicture("guide-belt-targets");
    EXPECT_EQ(level.tray.GetBottomBlockNum(), 0);
    EXPECT_EQ((*level.conveyorTargets.begin()).second.logicNum, wanted - 3);
    ASSERT_TRUE(IsDark());
    hand.Tap({540, 1000});
    game.Pass(0.5);
    ExpectFree();
    EXPECT_TRUE(Guides::IsGuideTypeGuideOver(Guide::Conveyor));
}

TEST_F(MechanicGuideTest, WhoLeavesWhileTheBeltIsExplainedSeesItAgain)
{
    MakeNew(7);
    Enter(14);
    Levels().CloseGame();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    // Leaving early must not count as having seen the guide.
    EXPECT_FALSE(Guides::IsGuideTypeGuideOver(Guide::Conveyor));
    GameEntry::DataManager().LevelData.SetLevelIndex(13);
    Levels().Open({});
    game.Pass(1);
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    game.Pass(1);
    ExpectFree();
}
