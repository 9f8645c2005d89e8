/*
 * Plays the guides of the level screen with a simulated finger and checks that a guide holds the
 * level, can be followed to its end and then leaves the level free. A typical test marks a guide
 * as unseen with MakeNew, opens its level with Open, and ends the guide by obeying it, losing,
 * quitting or reviving before ExpectFree looks at clock, mask and buttons. Whether a guide was
 * seen is kept in the player's settings, which the turns of a loop share, so MakeNew must come
 * before Open. Wallet and level number are shared in the same way, and the Open for a Case sets
 * the stock anew.
 */
#include "data/config/GameConfig.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RegionData.h"
#include "engine/app/Window.h"
#include "engine/base/Random.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "tests/support/TestMaps.h"
#include <SDL2/SDL_video.h>
#include <fstream>
#include <sstream>

namespace
{
// A dungeon other than 0 decides the mode and level is then ignored: {Guide::Curtain, 0, 20} opens
// dungeon 20, while {Guide::Box, 10} opens level 10 of the main road.
struct Case
{
    Guide guide;
    int level, dungeon = 0;
};

// The eighth place is shown before its level, and no level deals stopwatches.
constexpr Case cases[] = {{Guide::Tip, 3},           {Guide::Retreat, 5},     {Guide::Remap, 7},         {Guide::FreezeTime, 9},
                          {Guide::AddOneZone, 13},   {Guide::AutoMagnet, 12}, {Guide::Box, 10},          {Guide::WatchAD, 20},
                          {Guide::Conveyor, 14},     {Guide::LinkBoard, 31},  {Guide::IceBlock, 41},     {Guide::LockBoardNormal, 51},
                          {Guide::BottomLock, 0, 7}, {Guide::Curtain, 0, 20}, {Guide::LockBoard, 0, 17}, {Guide::Bomb, 0, 10}};

// Each guide with a player who does not follow it.
struct EveryGuideTest : PlayTest
{
    static constexpr UISortingOrder hud = UISortingOrder::GameStageUI_UIView, boxes = UISortingOrder::GameplayGuideCom_UIView;

    EveryGuideTest() : PlayTest({.level = 2, .services = "ads=yes"})
    {
        // Must stay before Start, so that whatever the start reads from these files already comes
        // from the test maps.
        UseTestMaps(GameEntry::ConfigManager().files);
        EXPECT_TRUE(game.Start());
        game.Pass(2);
        GameEntry::DataManager().RegionData.CurRegionCode = GameConfig::ADRegion[0]; // nowhere else do videos give props
    }
    static PlayerGameData &Wallet() { return GameEntry::DataManager().PlayerGameData; }
    static void MakeNew(Guide guide)
    {
        // The settings array begins with the guide of value 1, which sits at index 0. A guide of
        // value 0 must not be passed, as the unsigned subtraction would wrap to a huge index.
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isPropGuide[std::size_t(guide) - 1], false);
    }
    void Open(const LevelEntry &entry)
    {
        // Hearts are refilled at every opening, so that no case depends on what earlier ones have
        // used up.
        GameEntry::DataManager().PlayerHpData.hp = 5;
        // Only the main road moves the player's own level. A dungeon leaves it where the case
        // before has put it.
        if(entry.mode == GameMode::normal)
            GameEntry::DataManager().LevelData.SetLevelIndex(entry.id);
        Levels().Open(entry);
        // Props can still be clicked in the level before, so the first wait sees that one go.
        // Without it the second wait could end at once and the test would go on in the old level.
        // A failed ASSERT leaves only this helper, not the test that called it.
        ASSERT_TRUE(WaitFor([&] { return !Levels().CanPropClick(); }));
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
        game.Pass(0.3);
    }
    void Open(const Case &it)
    {
        Wallet().RevertCnt = Wallet().RefreshCnt = Wallet().StopTimeCnt = Wallet().AddOneTileCnt = 30;
        // The video guide needs a player with neither tips nor coins; the other guides find 30 of
        // each prop, so that a prop they ask for can really be used.
        Wallet().TipCnt = it.guide == Guide::WatchAD ? 0 : 30;
        Wallet().GoldCnt = 0;
        Open(it.dungeon ? LevelEntry{.id = it.dungeon, .mode = GameMode::dungeon, .row = it.dungeon, .lookType = 3, .lookSmallType = 3}
                        : LevelEntry{.id = it.level, .magnetPropState = it.guide == Guide::AutoMagnet ? 2 : 0});
    }
    void Resize(Vec2 pixels)
    {
        SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), int(pixels.x), int(pixels.y));
        // The new size arrives as window events, which are taken out and sent on by hand before
        // the next frame is passed.
        for(InputEvent &event : game.app.window.TakeEvents())
            game.app.Send(std::move(event));
        game.Pass(Hand::frame);
        game.app.Draw(); // fits the level into the window
    }
    // A guide can hold the level in three ways: it stops everything, waits for one good, or waits
    // for one prop.
    bool Holds()
    {
        const Guides &guides = Levels().GetGuides();
        return guides.HoldsAll() || guides.AskedGood() || guides.AskedProp();
    }
    // Does what the guide asks for, one step per turn. It gives up after 40 turns of 0.4 seconds,
    // about 16 seconds of play, so a guide that never ends shows up as a failure in ExpectFree and
    // not as an endless loop.
    void Obey() // with the finger only
    {
        for(int turn = 0; turn < 40 && Holds(); ++turn)
        {
            const Guides &guides = Levels().GetGuides();
            // The window comes first, then a prop that is owned, then a good that can be lifted.
            // What remains is a tap on the middle of the screen. The video guide ends by such a
            // tap, because the player has no tip and the second branch is passed over.
            if(Shows(boxes))
                Press(boxes, "Btn");
            else if(guides.AskedProp() && Wallet().GetProp(*guides.AskedProp()) > 0)
                Press(hud, Format("Prop{0}", int(*guides.AskedProp()) + 1));
            else if(guides.AskedGood() && Levels().GetLevel()->CanLift(*guides.AskedGood()))
                Tap(*guides.AskedGood());
            else
                hand.Tap({540, 1000});
            game.Pass(0.4);
        }
    }
    void ExpectFree()
    {
        // Taken before time passes: a level that a guide still holds would show the same value
        // after the 0.3 seconds.
        const float before = Levels().Clock().gameRunTimeWithForzen;
        game.Pass(0.3);
        EXPECT_FALSE(Holds());
        EXPECT_GT(Levels().Clock().gameRunTimeWithForzen, before);
        EXPECT_FALSE(Levels().Clock().isStopCountTime);
        EXPECT_FALSE(Shows(boxes));
        for(const char *part : {"GuideMask", "GuideTipCom", "GuideArrowAniCom"})
            EXPECT_FALSE(Part(hud, part).Visible()) << part;
        for(const char *prop : {"Prop1", "Prop2", "Prop3", "Prop4", "Prop5"})
            EXPECT_TRUE(Part(hud, prop).Touchable()) << prop;
    }
    // Origin and size in stage coordinates, so that parts under different parents, such as the
    // words and the hole in the mask, can be compared.
    Rect PlaceOf(const char *part)
    {
        const gui::Object &object = Part(hud, part);
        return {object.ToStage({}).x, object.ToStage({}).y, object.Width(), object.Height()};
    }
    // Reads the whole file anew at each call. A file that is missing or still empty gives an empty
    // string, in which no search finds anything.
    std::string Reports()
    {
        std::ostringstream all;
        all << std::ifstream(game.data.path / "analytics.jsonl").rdbuf();
        return all.str();
    }
};
}

TEST_F(EveryGuideTest, ShowsOnceBesideWhatItSpeaksOfAndLetsGoWhateverIsTapped)
{
    // A fixed seed makes the stray taps the same in every run, so a failure can be repeated.
    Random random(5);
    for(const Case &it : cases)
    {
        SCOPED_TRACE(int(it.guide));
        MakeNew(it.guide);
        Open(it);
        ASSERT_TRUE(Holds());
        if(it.guide == Guide::Box || it.guide == Guide::WatchAD) // the others have theirs
        {
            game.Pass(1);
            hand.TakePicture(it.guide == Guide::Box ? "guide-boxes" : "guide-video");
        }
        if(it.guide != Guide::Box)
        {
            const Rect words = PlaceOf("GuideTipCom"), hole = PlaceOf("GuideMask.Hole");
            // The words must lie wholly above or wholly below the hole. Words from 200 to 400 with
            // a hole from 450 to 600 pass; words from 200 to 500 would cover its top and fail.
            EXPECT_TRUE(words.Bottom() <= hole.y || words.y >= hole.Bottom());
            EXPECT_TRUE(words.y >= 0 && words.Bottom() <= game.app.stage.Size().y);
            EXPECT_TRUE(hole.Center().y > 0 && hole.Center().y < game.app.stage.Size().y);

            // Escape and a visit to the pause window are not what the guide waits for, so it has
            // to be there still after the level resumes.
            hand.Press(Key::Escape);
            Press(hud, "PauseBtn");
            game.Pass(0.6);
            Press(UISortingOrder::PauseUIWin_UIView, "PauseCom.Btn_Resume");
            ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
            EXPECT_TRUE(Holds()) << "taps that were not meant for it have ended it";
        }
        for(int tap = 0; tap < 12 && Holds(); ++tap)
        {
            // Taps 0, 3, 6 and 9 go to a random prop button and the rest to random places. The
            // video guide gets no prop taps, since the button it points at would start the video.
            if(tap % 3 == 0 && it.guide != Guide::WatchAD)
                Press(hud, Format("Prop{0}", random.Range(1, 6)));
            else
                hand.Tap({float(random.Range(0, 1080)), float(random.Range(300, 1600))});
            game.Pass(0.1);
        }
        Obey();
        ExpectFree();
        EXPECT_TRUE(Guides::IsGuideTypeGuideOver(it.guide));
        // Opened again without MakeNew, so the seen flag from the first showing is what keeps the
        // guide away.
        Open(it);
        EXPECT_FALSE(Holds()) << "once is enough";
    }
}

TEST_F(EveryGuideTest, GoesOnInWhateverSizeTheWindowTakes)
{
    const Vec2 usual = {float(game.app.window.Width()), float(game.app.window.Height())}, wide = {960, 540}, tall = {540, 1260};
    for(const Case &it : cases)
        for(const auto &[before, after, seconds] : {std::tuple(wide, tall, 7.3), {wide, tall, 10}, {tall, wide, 10}})
        {
            SCOPED_TRACE(Format("{0}: {1} {2}", int(it.guide), after.x, seconds));
            Resize(before);
            MakeNew(it.guide);
            Open(it);
            game.Pass(seconds); // the belt is about to bring its good, or has brought it
            EXPECT_TRUE(Holds());
            Resize(after);
            Obey();
            ExpectFree();
        }
    // The loop ends in the wide size, so the size from the start is put back.
    Resize(usual);
}

TEST_F(EveryGuideTest, GoesWithALevelThatIsLostAndTheRevivedOneIsFree)
{
    for(const Case &it : cases)
    {
        SCOPED_TRACE(int(it.guide));
        MakeNew(it.guide);
        Open(it);
        ASSERT_TRUE(Holds());
        Levels().GetLevel()->Fail(FailedType::out_of_time);
        ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::LevelFailedUIWin_UIView); }));
        GameEntry::UIManager().CloseUI(UISortingOrder::LevelFailedUIWin_UIView);
        Levels().TimeRestartGame();
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
        ExpectFree();
        // These three are not marked as over by a showing that a loss has cut short, and they may
        // come again; the other guides count as seen.
        const bool comesAgain = it.guide == Guide::Conveyor || it.guide == Guide::BottomLock || it.guide == Guide::WatchAD;
        EXPECT_EQ(Guides::IsGuideTypeGuideOver(it.guide), !comesAgain);
        // Closes the three that would return, so that none of them can hold a later case.
        Guides::MakeGuideTypeGuideOver(it.guide);
    }
}

TEST_F(EveryGuideTest, GoesAtOnceWithALevelThatIsGivenUp)
{
    const UISortingOrder pause = UISortingOrder::PauseUIWin_UIView;
    for(const Case &it : cases)
    {
        if(it.guide == Guide::Box) // whose window covers the pause button
            continue;
        SCOPED_TRACE(int(it.guide));
        MakeNew(it.guide);
        Open(it);
        Press(hud, "PauseBtn");
        game.Pass(0.6);
        Press(pause, "PauseCom.Btn_Quit");
        game.Pass(1);
        // Btn_Quit only leads to the question, so the guide must survive it. The next button is
        // the one that gives the level up.
        ASSERT_TRUE(Holds());
        // On the main road the button named Btn_Stay is the one that leaves, in a dungeon it is
        // Btn_QuitConfirm. The guide has to be gone before any more time is passed.
        Press(pause, it.dungeon ? "PauseCom.Btn_QuitConfirm" : "PauseCom.Btn_Stay");
        EXPECT_FALSE(Holds());
        EXPECT_FALSE(Part(hud, "GuideTipCom").Visible());
        game.Pass(3);
        GameEntry::UIManager().CloseUI(UISortingOrder::GainUI_UIView);
        Guides::MakeGuideTypeGuideOver(it.guide);
    }
    // Level 13 belongs to Guide::AddOneZone, which the loop has marked as over, so it must open
    // without a guide.
    Open(LevelEntry{.id = 13});
    ExpectFree();
}

TEST_F(EveryGuideTest, TheButtonThatItPointsAtPlaysTheVideo)
{
    MakeNew(Guide::WatchAD);
    Open(Case{Guide::WatchAD, 20});
    ASSERT_EQ(Levels().GetGuides().AskedProp(), PropType::Tip);
    Press(hud, "Prop1");
    // The video adds one tip and does not use it, so the count goes from 0 to 1 and stays there.
    ASSERT_TRUE(WaitFor([&] { return Wallet().TipCnt == 1 && Levels().CanPropClick(); }));
    ExpectFree();
    EXPECT_TRUE(Guides::IsGuideTypeGuideOver(Guide::WatchAD));

    MakeNew(Guide::WatchAD);
    Wallet().TipCnt = 0;
    Wallet().GoldCnt = GameEntry::DataManager().GameConfigData.TipPropCost;
    // Opened with a LevelEntry, because the Open for a Case would set the coins back to 0. They
    // are exactly the price here, the smallest sum that keeps the guide away.
    Open(LevelEntry{.id = 20});
    EXPECT_FALSE(Levels().GetGuides().AskedProp()) << "the button takes coins from whoever has enough";
}

TEST_F(EveryGuideTest, TheBeltCompletesAWishThatTheMagnetsOfAStreakHaveLeft)
{
    for(int seed = 1; seed <= 6; ++seed)
    {
        SCOPED_TRACE(seed);
        MakeNew(Guide::Conveyor);
        // Set before Open, so that whatever the opening draws at random is the same for this seed.
        Levels().random = Random(seed);
        Open(LevelEntry{.id = 14, .winStreakCount = 7});
        // The magnets leave two goods of an unfinished three in the tray. The belt brings the
        // third, and the count drops from 2 to 0.
        EXPECT_EQ(Levels().GetLevel()->tray.GetBottomBlockNum(), 2);
        Obey();
        EXPECT_EQ(Levels().GetLevel()->tray.GetBottomBlockNum(), 0);
        if(!Levels().GetLevel()->IsWon()) // it may have been the last wish
            ExpectFree();
    }
}

TEST_F(EveryGuideTest, VideosAreShownToWhoSpendsHisLastPropWithoutCoinsUnlessTheLevelHadItsGuide)
{
    const int price = GameEntry::DataManager().GameConfigData.GetPropCost(PropType::Refresh);
    // Only the last row meets every condition. Level 15 shows no video guide even without coins,
    // the full price pays for the next prop, and level 41 has just had the guide of the ice; one
    // coin less than the price on level 20 is what brings the video guide.
    for(const auto &[level, coins, shows] : {std::tuple{15, 0, false}, {20, price, false}, {41, 0, false}, {20, price - 1, true}})
    {
        SCOPED_TRACE(level);
        MakeNew(Guide::WatchAD);
        MakeNew(Guide::IceBlock);
        // Guide::None gives the player 30 tips, so the video guide cannot come at the opening but
        // only after the last Refresh is spent below.
        Open(Case{Guide::None, level});
        Obey();
        Wallet().RefreshCnt = 1;
        Wallet().GoldCnt = coins;
        Press(hud, "Prop3");
        game.Pass(0.3);
        EXPECT_EQ(Levels().GetGuides().AskedProp() == PropType::Refresh, shows);
    }
}

TEST_F(EveryGuideTest, TheTraysLocksAreNamedAsTheirDungeonHasThem)
{
    MakeNew(Guide::BottomLock);
    Open(Case{Guide::BottomLock, 0, 7});
    EXPECT_TRUE(static_cast<gui::Text &>(Part(hud, "GuideTipCom.n1")).GetText().starts_with("Orange"));
}

TEST_F(EveryGuideTest, ATapThatWasMeantForTheOpeningBoardSkipsNoLesson)
{
    MakeNew(Guide::IceBlock);
    // Opened without the helper, which would wait until the opening is over. Here the tap has to
    // come as soon as the guide holds the level.
    Levels().Open(LevelEntry{.id = 41});
    ASSERT_TRUE(WaitFor([&] { return Holds(); }));
    hand.Tap({540, 1000});
    game.Pass(0.5);
    EXPECT_TRUE(Holds());
    Obey();
    ExpectFree();
}

TEST_F(EveryGuideTest, ADoubleTapSkipsOnlyTheFirstWordsAboutTheTraysLocks)
{
    MakeNew(Guide::BottomLock);
    Open(Case{Guide::BottomLock, 0, 7});
    hand.Tap({540, 1000});
    game.Pass(0.1);
    // A tenth of a second after the first tap. If it counted as well, it would also skip the step
    // with the arrow, which is looked for 0.7 seconds later.
    hand.Tap({540, 1000});
    game.Pass(0.7);
    EXPECT_TRUE(Part(hud, "GuideArrowAniCom").Visible());
    Obey();
    ExpectFree();
}

TEST_F(EveryGuideTest, TheEighthPlaceIsKnownOnceItWasTakenAlong)
{
    MakeNew(Guide::EliminateBarExtend);
    Open(LevelEntry{.id = 15});
    // Playing level 15 does not teach this one. It is taught in the window before a level and
    // counts as known once the level starts with the chosen place.
    EXPECT_FALSE(Guides::IsGuideTypeGuideOver(Guide::EliminateBarExtend));

    const UISortingOrder window = UISortingOrder::GainUI_UIView;
    Levels().CloseGame();
    game.Pass(3);
    GameEntry::UIManager().OpenUI(window);
    game.Pass(1.5);
    hand.TakePicture("guide-eighth-place");
    EXPECT_TRUE(Part(window, "GainUICom.GuideMask").Visible());
    Press(window, "GainUICom.TimeSelector");
    game.Pass(0.2);
    Press(window, "GainUICom.PlayBtn");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    EXPECT_TRUE(Guides::IsGuideTypeGuideOver(Guide::EliminateBarExtend));
}

TEST_F(EveryGuideTest, TheFirstLevelIsReportedWithItsLastGood)
{
    Open(LevelEntry{.id = 1});
    for(int goods = Levels().GetLevel()->board.Count(); goods > 0; --goods)
    {
        // Looked at before each tap, so the report may come with the last good but not with an
        // earlier one.
        EXPECT_EQ(Reports().find("click_guide"), std::string::npos);
        Tap(*Next());
        game.Pass(0.2);
    }
    game.Pass(0.3);
    EXPECT_NE(Reports().find("新手游戏指引"), std::string::npos);
    EXPECT_FALSE(Part(hud, "GuideTipCom").Visible());
}
