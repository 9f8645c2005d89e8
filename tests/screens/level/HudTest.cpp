/*
 * Plays real levels and compares what the HUD shows with the rules, the wallet and the clock
 * behind it. The tests put the player into a state through Own, LeaveSeconds or direct calls to
 * the rules, act with the finger, and read texts, pages and visibility from the HUD's parts. Rules
 * change at once while the shown counters wait for goods and sparks in flight, so many checks
 * depend on how much time has passed. Player data is written directly, and the buttons learn of it
 * through RefreshProp.
 */
#include "game/view/Hud.h"
#include "data/player/ClassifyData.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RegionData.h"
#include "data/tables/DungeonLevelInfo.h"
#include "frame/ui/UISortingOrder.h"
#include "game/view/LevelScene.h"
#include "tests/support/PlayTest.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"
#include "ui/GuiGameStage/UI_TargetEliminateItem.h"
#include <fstream>

using namespace GuiGameStage;

// The HUD over real levels.
struct HudTest : PlayTest
{
    static constexpr UISortingOrder hud = UISortingOrder::GameStageUI_UIView;

    explicit HudTest(const std::string &services = "ads=yes") : PlayTest({.services = services}) {}

    // Valid only while the HUD is open, as the result of Shows is dereferenced without a check.
    // The reference must not be used after the HUD has closed.
    UI_GameStageUI &Ui() { return static_cast<UI_GameStageUI &>(*Shows(hud)->GetRootGcom()); }
    // Row 0 is the count of goods that are left; the wishes follow from row 1.
    UI_TargetEliminateItem &Item(int row)
    {
        return static_cast<UI_TargetEliminateItem &>(*Ui().m_TargetEliminateCom.m_TargetList.RowAt(row));
    }
    static DataManager &Data() { return GameEntry::DataManager(); }
    static PlayerGameData &Wallet() { return Data().PlayerGameData; }
    Level &Rules() { return *Levels().GetLevel(); }

    // Takes away the whole stock before adding, so the count is exact: with 5 owned and 2 asked
    // for, 5 go and 2 come. The coins are written past the HUD, so the buttons must be refreshed
    // afterwards or they would show the old offer.
    void Own(PropType prop, int count, int coins)
    {
        Wallet().CostProp(prop, Wallet().GetProp(prop));
        Wallet().AddProp(prop, count);
        Wallet().GoldCnt = coins;
        Levels().GetHud().RefreshProp();
    }
    void Open(const LevelEntry &entry)
    {
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
        Data().PlayerHpData.hp = 5;
        Levels().Open(entry);
        // Gives the old level time to go, so that the wait below is not met by it.
        game.Pass(1);
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    }
    // Clicks through the rules and not with the finger, so nothing waits for a flight. At least
    // three goods of the kind must be left, since the result of the search is dereferenced.
    void TakeThree(int kind) // wherever they stand
    {
        for(int i = 0; i < 3; ++i)
            Rules().BlockClick(*Rules().GetBlockById(kind));
    }
    // Adds the difference to what is left: with 100 seconds on the clock and 31.5 asked for, it
    // adds -68.5. The cast is needed because the level hands out its clock as const.
    void LeaveSeconds(float seconds) { const_cast<LevelClock &>(Levels().Clock()).AddTime(seconds - Levels().Clock().Left()); }
    std::string Reports()
    {
        // A report made by the last tap gets a tenth of a second to reach the file.
        game.Pass(0.1);
        std::ifstream file(game.data.path / "analytics.jsonl");
        return {std::istreambuf_iterator<char>(file), {}};
    }
    static bool IsDimmed(const gui::Object &button) { return button.Alpha() < 1; }
};

TEST_F(HudTest, EachModeHasItsTitleItsThemeAndItsCounters)
{
    const DateTime day = {.year = 2026, .month = 3, .day = 12};
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    const struct
    {
        LevelEntry entry;
        // The title follows the id and not the row: id 3 in row 5 is Level 3. The awning follows
        // lookType where it has such a page, and lookType 9 ends on page 0.
        std::string title, awning, picture;
    } cases[] = {
        {{.id = 39}, "Level 39", "0", "normal"},
        {{.mode = GameMode::daily, .row = GameController::GetLevelId(day), .currentDateTime = day}, "Mar 12", "daily", "daily"},
        {{.id = 4, .mode = GameMode::dungeon, .row = 4, .lookType = 2}, "Level 4", "2", "dungeon"},
        {{.id = 3, .mode = GameMode::dungeon, .row = 5, .lookType = 5}, "Level 3", "5", "dungeon-drop"},
        {{.id = 1, .mode = GameMode::dungeon, .row = 2, .lookType = 9}, "Level 1", "0", ""},
        {{.id = 2, .mode = GameMode::instance, .row = 103, .difficulty = 1}, "Level 2", "ActIns1", "instance"},
    };
    for(const auto &[entry, title, awning, picture] : cases)
    {
        SCOPED_TRACE(title);
        Open(entry);
        EXPECT_EQ(Ui().m_LevelCom.m_Title.GetText(), title);
        EXPECT_EQ(Ui().m_DailyTopBg.m_LookType.PageName(), awning);
        EXPECT_EQ(Ui().m_StarCom.Visible(), entry.mode == GameMode::normal);
        EXPECT_EQ(Ui().m_ActInsBox.Visible(), entry.mode == GameMode::instance);
        // Exactly one of the two is true: the progress bar is on screen, or the level is played
        // with locks on the tray.
        EXPECT_NE(Ui().m_GameStageProgressBar.OnScreen(), Rules().IsBottomLockMode());
        for(const UI_PropBtn *prop : {&Ui().m_Prop1, &Ui().m_Prop5})
            EXPECT_EQ(prop->m_IsLock.PageName(), "no") << "only the main road holds props back";
        for(int i = 0; i < 4; ++i, game.Pass(0.7))
            Levels().UseProp(PropType::Tip);
        game.Pass(0.25);
        if(!picture.empty())
            hand.TakePicture("hud-" + picture);
    }
}

TEST_F(HudTest, CountersComeToWhatTheRulesSayAndEffectsLeaveNothingBehind)
{
    Enter(24);
    // Remembered before anything flies. Effects put their own children into the HUD, and the count
    // must come back to this number when they are over.
    const int children = Ui().ChildCount(), goods = Rules().GetCurrentAllBlockNum();
    const float cart = Ui().m_GameStageProgressBar.m_n3.X();
    for(int i = 0; i < 8; ++i, game.Pass(0.5))
        ASSERT_TRUE(Levels().UseProp(PropType::Tip));
    hand.TakePicture("hud-combo");
    Hud &shown = Levels().GetHud();
    // The effects take places in screen pixels, while the numbers below are stage units.
    const float unit = game.app.stage.PixelsPerUnit();
    shown.PlayBreakBoardAnimation(Vec2{300, 700} * unit);
    shown.PlayStartAddOneZoneAnimation(Levels().Picture().SlotPlace(6));
    game.Pass(0.4);
    shown.PlayGoldAnimation(Vec2{200, 1300} * unit, 0, true);
    shown.PlayGoldAnimation(Vec2{850, 900} * unit, Rules().collectGoldCount, false);
    shown.PlayBombExplode(Vec2{800, 550} * unit);
    shown.PlayRevertAnimation(Vec2{200, 1000} * unit);
    game.Pass(0.12);
    hand.TakePicture("hud-effects");
    game.Pass(3);
    EXPECT_EQ(Ui().m_StarCom.m_Title.GetText(), "36");
    EXPECT_EQ(Ui().m_TargetCom.m_Title.GetText(), Format("x{0}", Rules().collectGoldCount));
    // The bar counts what has gone: the goods at the start less those that are still there.
    EXPECT_EQ(Ui().m_GameStageProgressBar.Value(), goods - Rules().GetCurrentAllBlockNum());
    EXPECT_GT(Ui().m_GameStageProgressBar.m_n3.X(), cart + 50);
    EXPECT_EQ(Ui().ChildCount(), children);
    // The pause that lets the combo run out, since a tip counts as a move of the combo too.
    game.Pass(2);
    EXPECT_EQ(Ui().m_ComboCom.m_Plate.Alpha(), 0) << "the combo has run out";
}

TEST_F(HudTest, GoodsCountDownAndAFinishedWishOpensOneLock)
{
    Open({.id = 7, .mode = GameMode::dungeon, .row = 7, .lookType = 4});
    ASSERT_EQ(Rules().GetUnCollectedGoodShowNum(), 2);
    // This is a copy, so wish.logicNum keeps the starting number while the rules count down in
    // their own entry.
    const auto [kind, wish] = *Rules().conveyorTargets.begin();
    // Goods go in threes, so a wish for 6 takes two rounds. They are taken without any time
    // passing, which leaves the HUD far behind the rules.
    for(int left = wish.logicNum; left > 0; left -= 3) // faster than anything flies
        TakeThree(kind);
    int shown = wish.logicNum;
    ASSERT_TRUE(WaitFor([&] {
        const int now = std::stoi(Item(1).m_TargetNum.GetText());
        // Compares each reading with the one before and stores it in the same step. 6, 5, 5, 3
        // passes; a 5 followed by a 6 fails, which would mean that a late flight had set the
        // counter back.
        EXPECT_LE(now, std::exchange(shown, now));
        return Item(1).m_IsClear.PageName() == "yes";
    }));
    EXPECT_EQ(shown, 0);
    game.Pass(0.25);
    hand.TakePicture("hud-spark");
    // The rules have finished the wish, but the number for showing falls only when the spark
    // reaches the lock. That is why it is still 2 here and 1 after the 2.4 seconds that follow.
    EXPECT_EQ(Rules().GetUnCollectedGoodShowNum(), 2) << "the spark is on its way";
    game.Pass(0.4);
    hand.TakePicture("hud-unlocked");
    game.Pass(2);
    EXPECT_EQ(Rules().GetUnCollectedGoodShowNum(), 1);
    EXPECT_EQ(Item(0).m_TargetNum.GetText(), ToText(Rules().GetCurrentAllBlockNum()));

    // Goods that a magnet takes count as well, and a lock opens even if the HUD has closed.
    while(Rules().GetUnCollectedGoodLogicNum() > 0)
        Rules().AutoMagnetBlock();
    EXPECT_EQ(Item(2).m_IsClear.PageName(), "yes");
    GameEntry::UIManager().CloseUI(hud);
    game.Pass(1.7);
    EXPECT_EQ(Rules().GetUnCollectedGoodShowNum(), 0);
}

TEST_F(HudTest, WishesAreShownFirstAndThenFitBetweenTheCounters)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    Data().LevelData.SetLevelIndex(64);
    Levels().Open({});
    // The introduction lies over the level with a mask. It is still there after 1.5 seconds and
    // gone after 2.2, and props stay closed until then.
    ASSERT_TRUE(WaitFor([&] { return Shows(hud) && Ui().m_Mask.Visible(); }));
    game.Pass(1.5);
    hand.TakePicture("hud-wishes-intro");
    EXPECT_FALSE(Levels().CanPropClick());
    game.Pass(0.7);
    EXPECT_TRUE(Levels().CanPropClick());
    EXPECT_FALSE(Ui().m_Mask.Visible());
    const gui::Object &board = Ui().m_TargetEliminateCom.m_Board;
    // The board has to fit between the counters: it may overlap the star counter by at most 4
    // units and must end before the gold counter begins.
    EXPECT_GE(board.ToStage({}).x, Ui().m_StarCom.ToStage(Ui().m_StarCom.Size()).x - 4);
    EXPECT_LE(board.ToStage(board.Size()).x, Ui().m_TargetCom.ToStage({}).x);
    EXPECT_LE(board.ToStage({}).x, Item(0).ToStage({}).x);
    hand.TakePicture("hud-wishes");
    // An object here would catch the finger before it reaches the goods behind the board.
    EXPECT_FALSE(game.app.stage.ObjectAt(board.ToStage({board.Width() / 2, board.Height() - 10}))) << "goods behind it can be taken";
    EXPECT_TRUE(game.app.stage.ObjectAt({310, 60})) << "those behind the awning cannot";

    Levels().GetHud().PlayConveyorEliminateAnimation({200, 200}, 1, 3);
    std::string counted;
    // Row 1 is read 0.7, 0.9, 1.1 and 1.3 seconds after three goods have set off: 6 before the
    // first arrives, then 5, 4 and 3.
    for(const double seconds : {0.7, 0.2, 0.2, 0.2})
    {
        game.Pass(seconds);
        counted += Item(1).m_TargetNum.GetText();
    }
    EXPECT_EQ(counted, "6543") << "each good counts when it arrives";
}

TEST_F(HudTest, TheFrostLastsAsLongAsTheClockStandsAndTheAlarmComesBelow31Seconds)
{
    Enter(28);
    // After 0.1 seconds 31.4 are left, shown as 00:31 because the fraction is cut off, and there
    // is no alarm yet. After 0.9 more it is 30.5 and the alarm has to be there.
    LeaveSeconds(31.5f);
    game.Pass(0.1);
    EXPECT_EQ(Ui().m_TimeCom.m_Title.GetText(), "00:31");
    EXPECT_FALSE(Ui().m_CountTime.Visible());
    game.Pass(0.9);
    EXPECT_TRUE(Ui().m_CountTime.Visible());
    hand.TakePicture("hud-hurry");

    LeaveSeconds(5.5f);
    Own(PropType::StopTime, 2, 0);
    hand.Tap(Ui().m_Prop4);
    hand.Tap(Ui().m_Prop4);
    EXPECT_EQ(Wallet().StopTimeCnt, 1) << "a second one waits for the first";
    game.Pass(5);
    hand.TakePicture("hud-frost");
    // Time in a window does not use up the freeze. The two take 22 seconds, far longer than the
    // frost lasts, and it must still be there afterwards.
    for(const UISortingOrder window : {UISortingOrder::PauseUIWin_UIView, UISortingOrder::ShopUI_UIView})
    {
        GameEntry::UIManager().OpenUI(window);
        game.Pass(11);
        GameEntry::UIManager().CloseUI(window);
    }
    // With the 5 seconds from before the windows, 14 seconds of play have passed and the frost
    // stands. 1.3 more make 15.3, and it is gone. The clock has kept its five seconds throughout.
    game.Pass(9);
    EXPECT_TRUE(Ui().m_Frost.Visible());
    EXPECT_EQ(Ui().m_TimeCom.m_Title.GetText(), "00:05");
    game.Pass(1.3);
    EXPECT_FALSE(Ui().m_Frost.Visible());
    EXPECT_EQ(Ui().m_TimeCom.m_Look.PageName(), "hurry");
    EXPECT_TRUE(Ui().m_t1.Playing()) << "the clock pulses";
    EXPECT_FLOAT_EQ(Ui().m_t1.Length(), 10);

    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::LevelFailedUIWin_UIView); }));
    EXPECT_EQ(Ui().m_TimeCom.m_Title.GetText(), "00:00");
    EXPECT_FALSE(Ui().m_t1.Playing());
}

TEST_F(HudTest, FreezeIsNeitherUsedNorSoldWithoutAClock)
{
    Enter(24);
    // With 2 in stock the tap must not use one, and with none in stock it must not buy one,
    // although 500 coins would pay for it.
    for(const int stock : {2, 0})
    {
        Own(PropType::StopTime, stock, 500);
        hand.Tap(Ui().m_Prop4);
        game.Pass(0.5);
        EXPECT_EQ(std::pair(Wallet().StopTimeCnt, Wallet().GoldCnt), std::pair(stock, 500));
    }
    EXPECT_LT(Ui().m_Prop4.Alpha(), 1);
    EXPECT_FALSE(Ui().m_TimeCom.Visible());
    hand.TakePicture("hud-no-clock");
}

TEST_F(HudTest, TheFrostGoesWithALostLevelAndIsBackForItsRest)
{
    Enter(28);
    hand.Tap(Ui().m_Prop4);
    game.Pass(1);
    // The level is lost one second into the freeze, so most of it is left for the revived level.
    // The frost is hidden in between and must return fully opaque.
    Rules().Fail(FailedType::out_of_space);
    game.Pass(0.5);
    EXPECT_FALSE(Ui().m_Frost.Visible());
    GameEntry::UIManager().CloseUI(UISortingOrder::LevelFailedUIWin_UIView);
    Levels().ReviveRevertBlock();
    game.Pass(1);
    EXPECT_TRUE(Ui().m_Frost.Visible());
    EXPECT_EQ(Ui().m_Frost.Alpha(), 1);
    ASSERT_TRUE(WaitFor([&] { return !Levels().Clock().IsFrozen(); }));
    // No time is passed after the wait, so the frost has to end in step with the clock and not on
    // a timer of its own.
    EXPECT_FALSE(Ui().m_Frost.Visible());
}

TEST_F(HudTest, APropThatIsLockedOrCannotHelpCostsNothing)
{
    Enter(6);
    Own(PropType::Refresh, 0, 500);
    // Level 6 lies one before the level that teaches this prop, so it is still locked.
    EXPECT_EQ(Ui().m_Prop3.m_IsLock.PageName(), "yes");
    // Clicked directly and not through the finger, so the button itself has to refuse the sale.
    Ui().m_Prop3.Click();
    EXPECT_EQ(Wallet().GoldCnt, 500);

    // No good has been taken yet, so there is no move to take back and nothing may be bought for
    // it.
    Own(PropType::Revert, 0, 500);
    hand.Tap(Ui().m_Prop2);
    EXPECT_EQ(Wallet().GoldCnt, 500);
    game.Pass(1);
    Own(PropType::Revert, 2, 500);
    EXPECT_TRUE(IsDimmed(Ui().m_Prop2));
    hand.TakePicture("hud-props-locked");
    hand.Tap(Ui().m_Prop2);
    EXPECT_TRUE(Shows(UISortingOrder::TipUI_UIView));
    EXPECT_EQ(Ui().m_Prop2.m_title.GetText(), "2");
    // Gives the button one move to take back. Using the prop spends that move, and the button is
    // dimmed again although one prop is left.
    Tap(*Next());
    EXPECT_FALSE(IsDimmed(Ui().m_Prop2));
    hand.Tap(Ui().m_Prop2);
    EXPECT_EQ(Ui().m_Prop2.m_title.GetText(), "1");
    EXPECT_TRUE(IsDimmed(Ui().m_Prop2));
    // Groups are counted from 1 and bits from 0, so bit 28 stands for group 29, whose buttons are
    // not dimmed. RefreshProp is needed for the button to notice.
    Data().ClassifyData.N1 |= 1 << 28;
    Levels().GetHud().RefreshProp();
    EXPECT_FALSE(IsDimmed(Ui().m_Prop2)) << "never in group 29";

    // The extra place was brought into the level, so the prop that adds one cannot help: neither
    // the one in stock nor the coins may be spent.
    Open({.id = 24, .expandEliminateBarPropState = 2});
    EXPECT_TRUE(IsDimmed(Ui().m_Prop5));
    for(const int owned : {1, 0})
    {
        Own(PropType::AddOneTile, owned, 500);
        hand.Tap(Ui().m_Prop5);
        EXPECT_EQ(Wallet().AddOneTileCnt, owned);
        EXPECT_EQ(Wallet().GoldCnt, 500);
    }
}

TEST_F(HudTest, ADoubleTapUsesOnePropAndBuysNone)
{
    Enter(24);
    Own(PropType::Tip, 1, 500);
    hand.Tap(Ui().m_Prop1);
    // The first tap uses the last tip, so a second tap would count as a purchase. One that comes
    // 0.15 seconds later is still taken for a double tap and ignored.
    game.Pass(0.15);
    hand.Tap(Ui().m_Prop1);
    EXPECT_EQ(std::pair(Wallet().TipCnt, Wallet().GoldCnt), std::pair(0, 500));
    game.Pass(0.5);
    hand.Tap(Ui().m_Prop1);
    EXPECT_LT(Wallet().GoldCnt, 500) << "a later tap buys the next one";
}

TEST_F(HudTest, QuickTapsTakeBackOneMoveEach)
{
    Enter(24);
    Own(PropType::Revert, 2, 500);
    Tap(*Next());
    Tap(*Next());
    // Two moves, two props and four taps. The first two taps take back a move each; the last two
    // find nothing to take back and must leave the coins alone.
    for(int n = 0; n < 4; ++n)
    {
        hand.Tap(Ui().m_Prop2);
        game.Pass(0.2);
    }
    EXPECT_EQ(std::pair(Wallet().RevertCnt, Wallet().GoldCnt), std::pair(0, 500)) << "and buy none";
}

TEST_F(HudTest, APropThatIsBoughtIsUsedAtOnceAndReportedWithItsMode)
{
    // Gives this dungeon a clock, because a freeze is not sold in a level without one. It must
    // happen before Open, and the cast writes into the shared table.
    const_cast<DungeonLevelInfo &>(GameEntry::ConfigManager().dungeonLevelInfoDic[2]).gameTime = 60;
    Open({.id = 2, .mode = GameMode::dungeon, .row = 2});
    Own(PropType::StopTime, 0, 70);
    EXPECT_EQ(Ui().m_Prop4.m_IsZero.PageName(), "none");
    EXPECT_EQ(Ui().m_Prop4.m_cost.GetText(), "50");
    hand.Tap(Ui().m_Prop4);
    EXPECT_TRUE(Levels().Clock().IsFrozen());
    // The price on the button is 50, so 70 coins leave 20. The bought prop is used in the same tap
    // and never stays in stock.
    EXPECT_EQ(Wallet().GoldCnt, 20);
    EXPECT_EQ(Wallet().StopTimeCnt, 0);
    // Reports count props from 0: the freeze on button Prop4 is prop3 here.
    EXPECT_NE(Reports().find("buy_prop3_ingame-副本"), std::string::npos);
}

TEST_F(HudTest, WithoutCoinsAPropLeadsToAVideoOrToCoins)
{
    Enter(28);
    const struct
    {
        const char *region;
        int playerLevel;
        PropType prop;
        // How many props the video gives, where 0 means that no video is offered. It takes the
        // right region, player level 16 and a fitting prop together: the same tip gives nothing at
        // level 15, nor do the freeze and the extra place at 16.
        int gained;
    } cases[] = {{"RU", 16, PropType::Tip, 1},      {"RU", 16, PropType::Refresh, 2},    {"RU", 15, PropType::Tip, 0},
                 {"RU", 16, PropType::StopTime, 0}, {"RU", 16, PropType::AddOneTile, 0}, {"US", 16, PropType::Revert, 0}};
    const int goods = Rules().GetCurrentAllBlockNum();
    for(const auto &[region, playerLevel, prop, gained] : cases)
    {
        SCOPED_TRACE(Format("{0} {1} {2}", region, playerLevel, int(prop)));
        Data().RegionData.CurRegionCode = region;
        // Changes only the player's number. The level on screen stays the same for all rows.
        Data().LevelData.levelIndex = playerLevel;
        Own(prop, 0, 5);
        // The buttons are numbered from 1 and the props from 0, so Refresh with value 2 is Prop3.
        auto &button = static_cast<UI_PropBtn &>(Part(hud, Format("Prop{0}", int(prop) + 1)));
        EXPECT_EQ(button.m_IsWatchAD.PageName(), gained ? "yes" : "no") << "it promises what a tap does";
        hand.Tap(button);
        game.Pass(1);
        EXPECT_EQ(Wallet().GetProp(prop), gained);
        EXPECT_EQ(button.m_title.GetText(), ToText(gained));
        EXPECT_EQ(Wallet().GoldCnt, 5);
        // Exactly one way is open to a player with 5 coins: the video, or a window that leads to
        // coins.
        EXPECT_EQ(Shows(UISortingOrder::FreeCoinWin_UIView) || Shows(UISortingOrder::ShopUI_UIView), !gained);
        GameEntry::UIManager().CloseUI(UISortingOrder::FreeCoinWin_UIView);
        GameEntry::UIManager().CloseUI(UISortingOrder::ShopUI_UIView);
    }
    EXPECT_EQ(Rules().GetCurrentAllBlockNum(), goods) << "what a video gives is not used";
    Data().RegionData.CurRegionCode = "RU";
    Own(PropType::Tip, 0, 25);
    Own(PropType::Refresh, 0, 25);
    hand.TakePicture("hud-props");
}

TEST_F(HudTest, OneGroupBuysPropsInAWindowThatHoldsTheLevel)
{
    constexpr UISortingOrder window = UISortingOrder::PurchasePropUIWin_UIView;
    Enter(24);
    // Sets bit 1, which puts the player into group 2 when groups are counted from 1. For this
    // group the empty button leads to a window instead of buying at once.
    Data().ClassifyData.N1 |= 2;
    Own(PropType::Tip, 0, 250);
    EXPECT_EQ(Ui().m_Prop1.m_IsZero.PageName(), "shop");
    hand.Tap(Ui().m_Prop1);
    const float left = Levels().Clock().Left();
    game.Pass(1);
    hand.TakePicture("hud-buy-prop");
    // Neither the second passed with the window open nor its opening may take time from the level.
    EXPECT_EQ(Levels().Clock().Left(), left);
    hand.Tap(Part(window, "PurchasePropCom.Btn_Purchase"));
    hand.Tap(Part(window, "PurchasePropCom.Btn_Purchase")); // while it closes
    game.Pass(0.25);
    hand.TakePicture("hud-bought");
    game.Pass(1);
    // One purchase gives three tips for 240 coins, so 250 become 10. The second tap must add
    // nothing.
    EXPECT_EQ(Wallet().GoldCnt, 10);
    EXPECT_EQ(Ui().m_Prop1.m_title.GetText(), "3");
    EXPECT_TRUE(Levels().CanPropClick());
}

TEST_F(HudTest, ThePrizeOfTheFirstTryClosesByItselfOrOnAnyTouch)
{
    Enter(20);
    const gui::Object &strip = Ui().m_DisposableLevelRewardCom;
    // Passes the time first and then tells whether the strip is visible, so the calls below add
    // up.
    const auto isOpenAfter = [&](double seconds) { return game.Pass(seconds), strip.Visible(); };
    EXPECT_TRUE(isOpenAfter(2));
    hand.TakePicture("hud-prize");
    EXPECT_FALSE(isOpenAfter(0.6));
    // Opens the strip, closes it and opens it again before it has gone. The two seconds have to
    // start anew with the third tap; if the first tap's timer still ran, the strip would be closed
    // 1.9 seconds later.
    hand.Tap(Ui().m_DisposableBoxBtn);
    hand.Tap(Ui().m_DisposableBoxBtn);
    hand.Tap(Ui().m_DisposableBoxBtn); // while it closes
    EXPECT_TRUE(isOpenAfter(1.9)) << "the first tap's two seconds are forgotten";
    hand.Tap(Ui().m_DisposableBoxBtn);
    EXPECT_FALSE(isOpenAfter(0.3));
    hand.Tap(Ui().m_DisposableBoxBtn);
    // A touch away from the box closes the strip as well.
    hand.Tap({540, 1680});
    EXPECT_FALSE(isOpenAfter(0.3));
}

TEST_F(HudTest, DevelopersAloneHaveKeysForPropsAndWordsBehindTheCombo)
{
    Enter(24);
    Own(PropType::Tip, 2, 0);
    // Without the developers' mode the key does nothing. After the permission and the setting the
    // same key uses a tip.
    hand.Press('c');
    EXPECT_EQ(Wallet().TipCnt, 2);
    Data().GameConfigData.AllowClientTest("code");
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ClientTestMode, true);
    hand.Press('c');
    EXPECT_EQ(Wallet().TipCnt, 1);
    game.Pass(1.5);
    // A copy of the goods in their order, to compare with after the key has mixed them.
    const std::vector<Goods> before = Rules().board.blocks;
    hand.Press('r');
    EXPECT_NE(Rules().board.blocks, before);
    hand.Tap(Ui().m_ComboCom);
    EXPECT_TRUE(Ui().m_ComboCom.m_LevelDebugInfo.OnScreen());
    EXPECT_FALSE(Rules().isGameOver) << "the title under it skips the level";

    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    const auto tapGood = [&] {
        // The good's place comes in pixels with y counted from the bottom. It is divided into
        // stage units and turned over, as the finger counts y from the top: on a stage 1920 high,
        // 700 from the bottom becomes 1220.
        const Vec2 good = Levels().Picture().ScreenPlace(*Next()) / game.app.stage.PixelsPerUnit();
        hand.Tap({good.x, game.app.stage.Size().y - good.y});
        return Rules().board.Count();
    };
    const int all = Rules().board.Count(), left = tapGood();
    EXPECT_LT(left, all);
    hand.Press('l');
    EXPECT_EQ(tapGood(), left) << "no good can be touched any more";
}

// The other services text makes a video last long enough to be still running when the level closes
// under it.
struct HudWithSlowVideosTest : HudTest
{
    HudWithSlowVideosTest() : HudTest("ads=yes,3000") {}
};

TEST_F(HudWithSlowVideosTest, WhatRunsEndsWithTheScreenButAVideoStillPays)
{
    Enter(20);
    Data().RegionData.CurRegionCode = "RU";
    // Starts a freeze, the extra place and a tip, then the strip and a video, so that several
    // effects are under way when the screen is torn down.
    hand.Tap(Ui().m_Prop4);
    hand.Tap(Ui().m_Prop5);
    hand.Tap(Ui().m_Prop1);
    game.Pass(0.8);
    hand.Tap(Ui().m_DisposableBoxBtn);
    Own(PropType::Refresh, 0, 0);
    hand.Tap(Ui().m_Prop3);
    // Watches the HUD without keeping it alive. It must be empty later: an effect or the video
    // that still held the HUD would show up here.
    const Weak<gui::Object> old(Ui());
    Levels().CloseGame();
    game.Pass(6);
    hand.Tap({5, 900});
    EXPECT_FALSE(old);
    // The two Refresh props of the video reach the wallet although the button that started it no
    // longer exists.
    EXPECT_EQ(Wallet().RefreshCnt, 2);
}
