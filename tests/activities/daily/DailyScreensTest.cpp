/*
 * Plays the daily calendar and the weekday task through their windows: buttons are tapped, levels
 * won or lost, and the visible texts, cells and coins compared with the stored data. CalendarTest
 * supplies the shared steps, usually OpenCalendar, then WinSelectedDay, then OpenChests where a
 * box is due. DailyServerTest restarts the game to check what comes back from a save, and
 * WeekdayTest runs one scenario for three different days. Many waits are timed, because coins,
 * chests and windows follow one another at home and in the calendar.
 */
#include "activities/weekday/ActivityDayOfWeek.h"
#include "data/player/GameConfigData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/ServerPlayTest.h"
#include "tests/support/ShopTest.h"
#include "tests/support/StandInActivity.h"
#include "ui/screens/activities/daily/DailyActivityUI_UIView.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/PopupQueue.h"

using namespace std::chrono_literals;

static constexpr UISortingOrder calendar = UISortingOrder::DailyActivityUI_UIView, chest = UISortingOrder::OpenChestUI_UIView,
                                taskWindow = UISortingOrder::DayOfWeekActivityUI_UIView;

// The default clock is taken as day 10, so day 31 is 21 days of 86400 seconds later.
static double NoonOfJanuary(int day) { return TestGame::defaultNow + (day - 10) * 86400; }
// Dereferences the window at once, so call it only while the main menu is showing.
static MainMenu_UIView &Home() { return *GameEntry::UIManager().GetShowingUI<MainMenu_UIView>(); }
static HomePage &HomeScreen() { return Home().Middle(); }
// Gives a null pointer when home has no such button. The weekday test relies on that; callers that
// dereference it must know the button is there.
static auto *HomeButton(ActivityType type) { return HomeScreen().buttons.GetButtonByType(type); }

// A player at home on Saturday, 31 January 2026.
struct CalendarTest : ShopTest
{
    explicit CalendarTest(int level = 14)
        : ShopTest(
              {.level = level, .now = NoonOfJanuary(31), .services = "store=yes,300 ads=yes", .activities = {ActivityType::DailyChallenge}})
    {
    }

    static ActivityDailyChallengeNew &Daily() { return GameEntry::DataManager().Get<ActivityDailyChallengeNew>(); }
    static int CoinsOfAWin() { return GameEntry::DataManager().GameConfigData.GoldRewardPerDailyLevel; }
    // Reads January's first box, but the tests also count with this amount for February 2026 and
    // January 2023.
    static int CoinsOfTheFirstBox()
    {
        return GameEntry::ConfigManager().rewardSetInfoDic[Daily().GetThisMonthRewardIdList(2026y / 1)[0]].GoldCnt;
    }
    // Fetched anew on every call, because the calendar closes for a level and a reference kept
    // from before could be stale.
    GuiActivityDaily::UI_DailyComMainUI &Page() { return static_cast<GuiActivityDaily::UI_DailyComMainUI &>(Part(calendar, "DailyCom")); }
    // The place counts the blank cells in front of the first of the month: in January 2026 four
    // come first, so place 4 is the 1st.
    GuiActivityDaily::UI_DailyCell &Cell(int place)
    {
        return static_cast<GuiActivityDaily::UI_DailyCell &>(*Page().m_CellList.RowAt(place));
    }
    std::string PlayTitle() { return Page().m_PlayBtn.m_title.GetText(); }
    // The first letter of each cell's state: blank, locked, selected, future, passed; o for an open day.
    std::string Cells()
    {
        // The state's page number picks the letter from the string below: 0 is s, 3 is p, 5 is b.
        std::string letters;
        for(int place = 0; place < Page().m_CellList.Count(); ++place)
            letters += "slfpob"[Cell(place).m_DailyCellState.Page()];
        return letters;
    }
    void TapAndWait(gui::Object &button, double seconds = 0.6)
    {
        hand.Tap(button);
        game.Pass(seconds);
    }
    void OpenCalendar()
    {
        ASSERT_TRUE(game.Start());
        // Marks the calendar's guide as seen, so that it does not take over the first visit.
        Daily().UpdateTipPropted();
        ReturnHome();
        TapAndWait(*HomeButton(ActivityType::DailyChallenge));
        ASSERT_TRUE(Shows(calendar));
    }
    void WinSelectedDay()
    {
        hand.Tap(Page().m_PlayBtn);
        // Waits until the level accepts input, since clearing it earlier would have nothing to act
        // on. A failed assertion here leaves just the helper, which is why tests wrap the call in
        // ASSERT_NO_FATAL_FAILURE.
        ASSERT_TRUE(WaitFor([&] { return !Shows(calendar) && Levels().CanPropClick(); }));
        ClearLevel();
        ASSERT_TRUE(WaitFor([&] { return Shows(calendar); }));
    }
    void OpenChests()
    {
        ASSERT_TRUE(WaitFor([&] { return Shows(chest); }));
        // The limit of 30 taps turns a chest that never closes into a failure instead of an
        // endless loop.
        for(int taps = 0; taps < 30 && Shows(chest); ++taps)
        {
            hand.Tap({540, 1500});
            game.Pass(1);
        }
        ASSERT_FALSE(Shows(chest));
    }
};

TEST(CalendarBar, ReachesItsThirdsAtTheBoxes)
{
    // The bar gives a third of its length to each stretch between boxes: 0 to 3 wins, 3 to 10 and
    // 10 to 28. Four wins are 33.33 + 33.33 / 7 = 38.10, eleven are 66.67 + 33.33 / 18 = 68.52,
    // and more than 28 stay at 100.
    const std::pair<int, float> cases[] = {{0, 0}, {1, 11.11f}, {3, 33.33f}, {4, 38.10f}, {10, 66.67f}, {11, 68.52f}, {28, 100}, {40, 100}};
    for(const auto &[wins, value] : cases)
        EXPECT_NEAR(DailyActivityUI_UIView::GetProgressUIValue(wins), value, 0.01) << wins;
}

TEST_F(CalendarTest, GuidesANewPlayerFromTheButtonToTheBoxes)
{
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(WaitFor([] { return HomeScreen().guides.Guided() == ActivityType::DailyChallenge; }));
    TapAndWait(*HomeButton(ActivityType::DailyChallenge));
    hand.TakePicture("daily-guide");
    TapAndWait(Page().m_DailyProgressCom.m_Box4);
    hand.TakePicture("daily-box-tip");
    // Both steps of the guide must be reported, once each and in order. Reported puts a space
    // after every value, hence the one at the end.
    EXPECT_EQ(Reported("click_guide", "click_type"), "每日挑战第一步指引 每日挑战第二步指引 ");
    TapAndWait(Page().m_ReturnBtn, 2);
    EXPECT_FALSE(Shows(calendar));
    EXPECT_FALSE(Home().Popups().Running());
}

TEST_F(CalendarTest, TheScriptedPlayerGetsPastTheGuide)
{
    ASSERT_TRUE(game.Start());
    WinLevel();
    EXPECT_TRUE(Daily().Data.DailyTipPropted);
}

TEST_F(CalendarTest, DaysAreWonAcrossAMonthsEndAndEachMonthOpensItsBox)
{
    ASSERT_NO_FATAL_FAILURE(OpenCalendar());
    // 1 January 2026 is a Thursday, so with weeks starting on Sunday there are four blanks. The 30
    // missed days are locked and today, the 31st, is selected.
    EXPECT_EQ(Cells(), "bbbb" + std::string(30, 'l') + "s");
    EXPECT_FALSE(Page().m_RightBtn.OnScreen());
    const int coins = Wallet().GoldCnt;
    ASSERT_NO_FATAL_FAILURE(WinSelectedDay());
    game.Pass(1.7);
    hand.TakePicture("daily-coins");
    ASSERT_NO_FATAL_FAILURE(OpenChests());
    hand.TakePicture("daily-won");
    // The first win of a month also reaches its first box, so both amounts arrive.
    EXPECT_EQ(Wallet().GoldCnt, coins + CoinsOfAWin() + CoinsOfTheFirstBox());
    EXPECT_EQ(PlayTitle(), "Play January 30");

    // Midnight passes while the calendar is open. 30 January stays selected and is won a day later
    // still, as a missed day that needs its video.
    game.device.Pass(86400);
    game.Pass(2);
    ASSERT_NO_FATAL_FAILURE(WinSelectedDay());
    game.Pass(7);
    // The second win of January reaches no threshold, as the next box needs three.
    EXPECT_FALSE(Shows(chest));
    EXPECT_TRUE(Daily().GetDailyLevelRecord(2026y / 1 / 30).IsWatchAd);
    EXPECT_EQ(Page().m_DailyProgressCom.m_DailyValueText.GetText(), "2");

    TapAndWait(Page().m_RightBtn);
    // 1 February 2026 is a Sunday, so there are no blanks, and the other 27 days lie ahead.
    EXPECT_EQ(Cells(), "s" + std::string(27, 'f'));
    ASSERT_NO_FATAL_FAILURE(WinSelectedDay());
    ASSERT_NO_FATAL_FAILURE(OpenChests());
    hand.TakePicture("daily-nothing-left");
    EXPECT_EQ(PlayTitle(), "Nothing to play today");
    // 29 empty days, then 3 for the 30th with video and win, then two days of 2 for 31 January and
    // 1 February: 29 + 1 + 2 + 333 = 365.
    EXPECT_EQ(Daily().Data.DailyRecordString, "2026-2026:0|29|3|1|2|2|0|333");
    TapAndWait(Page().m_ReturnBtn, 2);
    // Three wins and two first boxes, one for each month. Home must show the full sum after its
    // counting is done.
    EXPECT_EQ(ShownCoins(), ToText(coins + 3 * CoinsOfAWin() + 2 * CoinsOfTheFirstBox()));
}

TEST_F(CalendarTest, AWinThatWasNeverShownOpensTheCalendarAndClosingItLosesNothing)
{
    ASSERT_TRUE(game.Start());
    Daily().UpdateTipPropted();
    ReturnHome();
    const int coins = Wallet().GoldCnt;
    // Stored directly, as if the game had ended before the calendar could show it. The date
    // decides which month opens, and nothing earlier can be paged to.
    Daily().DailyGameVictory({.year = 2023, .month = 1, .day = 5});
    Home().Popups().StartAutoPopWindow();
    ASSERT_TRUE(WaitFor([&] { return Shows(calendar); }));
    game.Pass(0.8);
    EXPECT_EQ(Page().m_Title.GetText(), "January  2023");
    EXPECT_FALSE(Page().m_LeftBtn.OnScreen());
    // Closed after 0.8 seconds, while the payment is still being shown. The coins have to be
    // complete all the same.
    GameEntry::UIManager().CloseUI(calendar);
    game.Pass(4);
    EXPECT_EQ(ShownCoins(), ToText(coins + CoinsOfAWin() + CoinsOfTheFirstBox()));
    EXPECT_FALSE(Home().Popups().Running());
}

TEST_F(CalendarTest, TheQueueThatHasOpenedItWaitsForTheOfferForMissingLives)
{
    constexpr UISortingOrder offer = UISortingOrder::RemoveAdWin_UIView, question = UISortingOrder::ReviewUIWin_UIView;
    // Has to live for the whole test, so that the offer is available in both passes.
    const StandInSeller seller(ActivityType::LimitedGifts, offer);
    ASSERT_TRUE(game.Start());
    // The popup queue opens the calendar in two ways, by the guide and by an unshown win. In both,
    // the queue must go on only after the offer that follows the refused lives window has been
    // closed.
    for(const bool isGuide : {true, false})
    {
        SCOPED_TRACE(isGuide);
        if(isGuide)
        {
            ASSERT_TRUE(WaitFor([] { return HomeScreen().guides.Guided() == ActivityType::DailyChallenge; }));
            TapAndWait(*HomeButton(ActivityType::DailyChallenge));
            TapAndWait(Page().m_DailyProgressCom.m_Box4);
        }
        else
        {
            Daily().DailyGameVictory({.year = 2026, .month = 1, .day = 5});
            Home().Popups().StartAutoPopWindow();
            ASSERT_TRUE(WaitFor([&] { return Shows(calendar); }));
            ASSERT_NO_FATAL_FAILURE(OpenChests());
        }
        // Reset in both passes, since the question is the next item of the queue and serves as
        // proof that it went on.
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, false);
        UseUpLives();
        TapAndWait(Page().m_PlayBtn, 1);
        Press(lives, "PurchaseLivesCom.Btn_Cancel");
        ASSERT_TRUE(WaitFor([&] { return Shows(offer); }));
        game.Pass(1);
        EXPECT_FALSE(Shows(question));
        GameEntry::UIManager().CloseUI(offer);
        ASSERT_TRUE(WaitFor([&] { return Shows(question); }));
        GameEntry::UIManager().CloseUI(question);
        game.Pass(1);
    }
}

TEST_F(CalendarTest, BuyingNoAdsUnlocksTheMissedDays)
{
    ASSERT_NO_FATAL_FAILURE(OpenCalendar());
    EXPECT_FALSE(Page().m_BuyNoAdCom.OnScreen());
    // Two months back is November 2025. Its 1st is a Saturday, so six blanks come first and place
    // 7 is the 2nd.
    TapAndWait(Page().m_LeftBtn);
    TapAndWait(Page().m_LeftBtn);
    TapAndWait(Cell(7));
    TapAndWait(Cell(2));
    hand.TakePicture("daily-missed");
    EXPECT_EQ(PlayTitle(), "Play November 2") << "a blank cell selects nothing";
    EXPECT_EQ(Cells(), "bbbbbbls" + std::string(28, 'l'));

    // The picture is taken 1.2 seconds after the purchase, while the cells are still changing; the
    // states are checked three seconds later.
    TapAndWait(Page().m_BuyNoAdCom.m_Btn_NoAdBuy, 1.2);
    hand.TakePicture("daily-wave");
    game.Pass(3);
    EXPECT_TRUE(Wallet().DailyNoAd);
    // The purchase turns the locked cells into open ones but keeps the selection, and the play
    // button no longer asks for a video.
    EXPECT_EQ(Cells(), "bbbbbbos" + std::string(28, 'o'));
    EXPECT_FALSE(Page().m_BuyNoAdCom.OnScreen());
    EXPECT_FALSE(Page().m_PlayBtn.m_Video.OnScreen());

    ASSERT_NO_FATAL_FAILURE(WinSelectedDay());
    ReturnHome();
    WinLevel();
    TapAndWait(*HomeButton(ActivityType::DailyChallenge));
    EXPECT_EQ(Page().m_Title.GetText(), "November  2025") << "the month of the last daily level";
}

TEST_F(CalendarTest, AMissedDayThatIsLostCostsOneLifeAndNeedsNoSecondVideo)
{
    ASSERT_NO_FATAL_FAILURE(OpenCalendar());
    TapAndWait(Cell(10));
    // Noted before the first tap so that the second hits the same spot, whatever the button does
    // by then. Two quick taps must start one level and cost one life.
    const Vec2 play = Page().m_PlayBtn.Center();
    hand.Tap(play);
    hand.Tap(play);
    ASSERT_TRUE(WaitFor([&] { return !Shows(calendar) && Levels().CanPropClick(); }));
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    FailLevel();
    // Enough stars for a chest to be due at home, which must hold it back until the calendar has
    // been left.
    GameEntry::DataManager().RewardGetData.Set(&RewardGetData::StarChestCnt, 200);
    ReturnHome(calendar);
    // Place 10 is 7 January. It was locked before, and its letter shows that the watched video
    // outlasts the lost level.
    EXPECT_EQ(Cells()[10], 'o') << "its video has been watched";
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 4);
    game.Pass(4);
    EXPECT_FALSE(Shows(chest)) << "home shows nothing on top of the calendar";
    TapAndWait(Page().m_ReturnBtn);
    EXPECT_TRUE(WaitFor([&] { return Shows(chest); }));
}

// A Thursday, whose task needs wins in a row.
struct DailyServerTest : ServerPlayTest
{
    DailyServerTest()
        : ServerPlayTest({.level = 21, .now = NoonOfJanuary(15), .activities = {ActivityType::DailyChallenge, ActivityType::DayOfWeek}})
    {
    }
    static ActivityDayOfWeek &Weekday() { return GameEntry::DataManager().Get<ActivityDayOfWeek>(); }
};

TEST_F(DailyServerTest, AnOlderSaveGetsItsDaysAndItsTaskBack)
{
    ASSERT_TRUE(game.Start());
    CalendarTest::Daily().DailyGameVictory({.year = 2026, .month = 1, .day = 2});
    CalendarTest::Daily().PayPassedDay();
    WinLevel();
    // Sets the local save back to level 21, before the win, and empties both records. What the
    // restart shows can then come only from the server's copy.
    game.app.preferences.SetText("LevelData", R"({"levelIndex":21,"showingLevelIndex":21})");
    for(const char *record : {"ActivityDailyChallengeNew", "ActivityDayOfWeek"})
        game.app.preferences.SetText(record, "");

    ASSERT_TRUE(Restart());
    EXPECT_EQ(CalendarTest::Daily().Data.DailyRecordString, "2026-2026:0|1|2|1|0|363");
    // The box is known to be opened, so the restored win doesn't pay it a second time.
    EXPECT_EQ(CalendarTest::Daily().GetThisMonthRewardCount(2026y / 1), 1);
    EXPECT_EQ(Weekday().RealProgress, 1);
}

TEST_F(DailyServerTest, AKillInsideALevelBreaksTheRowAndOneAtHomeDoesNot)
{
    ASSERT_TRUE(game.Start());
    WinLevel();
    // This restart happens at home and must keep the win. The later one comes inside a level and
    // counts as a loss, which on a Thursday resets the row.
    ASSERT_TRUE(Restart());
    player.EnterNextLevel();
    EXPECT_EQ(Weekday().RealProgress, 1);
    ASSERT_TRUE(Restart());
    ReturnHome();
    EXPECT_EQ(Weekday().RealProgress, 0);
}

struct LockedCalendarTest : CalendarTest
{
    // One level below the 14 that the lock button names.
    LockedCalendarTest() : CalendarTest(13) {}
};

TEST_F(LockedCalendarTest, NamesItsLevelInsteadOfThePlayButton)
{
    ASSERT_NO_FATAL_FAILURE(OpenCalendar());
    hand.TakePicture("daily-locked");
    EXPECT_FALSE(Page().m_PlayBtn.OnScreen());
    EXPECT_EQ(Page().m_LockBtn.m_title.GetText(), "Level 14");
}

// ---- the weekday task ----

struct WeekdayCase
{
    const char *name;
    int day;            // of January 2026
    std::string levels; // won or lost; the last one finishes the task
};

struct WeekdayTest : ShopTest, testing::WithParamInterface<WeekdayCase>
{
    // GoogleTest sets the parameter before it constructs the fixture, so GetParam() may already
    // choose the date here.
    WeekdayTest() : ShopTest({.level = 21, .now = NoonOfJanuary(GetParam().day), .activities = {ActivityType::DayOfWeek}}) {}
};

TEST_P(WeekdayTest, IsFinishedPaidOnceAndLosesItsButton)
{
    const WeekdayCase &task = GetParam();
    const ActivityDayOfWeek &weekday = GameEntry::DataManager().Get<ActivityDayOfWeek>();
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(WaitFor([&] { return Shows(taskWindow); }));
    ReturnHome();
    // The last level is held back so that the task can be looked at one win short. For jar the
    // loss costs nothing and w, l, w, w, w make 4 of 5; for plant it restarts the row, leaving 3
    // of 4.
    for(const char level : task.levels.substr(0, task.levels.size() - 1))
        level == 'w' ? WinLevel() : LoseLevel();
    EXPECT_EQ(weekday.RealProgress, weekday.TargetNum - 1);
    hand.Tap(*HomeButton(ActivityType::DayOfWeek));
    game.Pass(1.5);
    hand.TakePicture(Format("weekday-{0}", task.name));

    ReturnHome();
    WinLevel(taskWindow);
    // A tap beside the window, which would normally dismiss it.
    hand.Tap({540, 1800});
    game.Pass(1.4);
    hand.TakePicture(Format("weekday-{0}-paid", task.name));
    EXPECT_TRUE(Shows(taskWindow)) << "the mask does not close it while it pays";
    ASSERT_TRUE(WaitFor([&] { return !Shows(taskWindow); }));
    ReturnHome();
    const std::string reasons = Reported("coin_get", "change_reason");
    // Equal positions from the front and from the back mean that the reason is not repeated. The
    // amount checked next shows that the reward was the last payment reported.
    EXPECT_EQ(reasons.find("周中日活动"), reasons.rfind("周中日活动"));
    EXPECT_TRUE(Reported("coin_get", "change_amount").ends_with(Format("{0} ", weekday.RewardCoinNum)));
    EXPECT_EQ(ShownCoins(), ToText(Wallet().GoldCnt));
    EXPECT_FALSE(HomeButton(ActivityType::DayOfWeek));
}

// The names become part of the test names, so they must differ and consist of letters, digits or
// underscores.
INSTANTIATE_TEST_SUITE_P(Tasks, WeekdayTest,
                         testing::Values(WeekdayCase{"jar", 14, "wlwwww"}, WeekdayCase{"plant", 15, "wlwwww"},
                                         WeekdayCase{"sunday", 18, "wlwwwwwww"}),
                         [](const auto &info) { return std::string(info.param.name); });
