/*
 * Plays the home screen's queue of reward windows in a running game. Rewards are first booked in
 * the data, ComeHome or StartAutoPopWindow sets the queue going, and taps carry it on, mostly
 * through SitThrough, which returns the windows as a string of letters. Coins are booked before
 * their window opens, so the tests compare the booked sum with the one the counter shows. Progress
 * and settings live in the game's shared data, which is why loops set them back before they earn
 * again. The last tests give fake activities a gain and watch it jump into its button on the home
 * page.
 */
#include "ui/screens/home/PopupQueue.h"
#include "activities/album/CollectionData.h"
#include "activities/chests/ActivityCollect.h"
#include "activities/chests/ActivityLoopChest.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/Activity_UIPositionInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/Keys.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/FakeActivity.h"
#include "tests/support/RewardTest.h"
#include "tools/play/WindowCloser.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

// Gold alone; other things a reward set may hold do not enter the sums of the tests.
static int GoldOf(int rewardId) { return GameEntry::ConfigManager().rewardSetInfoDic[rewardId].GoldCnt; }
// Dereferences the view that is showing, so the main menu has to be open when this is called.
static MainMenu_UIView &Menu() { return *GameEntry::UIManager().GetShowingUI<MainMenu_UIView>(); }

struct PopupQueueTest : RewardTest
{
    ActivityCollect &Goal() { return Data().Get<ActivityCollect>(); }
    ActivityStarChest &Stars() { return Data().Get<ActivityStarChest>(); }
    static auto &Button(ActivityType type) { return *Menu().Middle().buttons.GetButtonByType(type); }
    auto &GoalBar() { return Menu().Middle().GoalBar(); }
    // Cuts both numbers to whole ones: a bar that is on its way from 3 to 4 of 20 still reads
    // "3/20".
    static std::string Says(const gui::ProgressBar &bar) { return Format("{0}/{1}", int(bar.Value()), int(bar.Maximum())); }

    // Taps until the queue has ended, while the page is refreshed all the time. Returns the windows: g goal, c chest, f full screen.
    std::string SitThrough(const std::function<void()> &eachFrame = [] {})
    {
        // A letter stands for one opening, not for one frame: the states g, g, none, g give "gg".
        // Two windows of the same kind therefore count as two when a frame without them lies
        // between.
        std::string windows;
        char showing = 0;
        // The limit of 6000 frames ends the wait for a queue that hangs, and the check below the
        // loop then fails. `showing` keeps the loop alive while a counted window is still open
        // although the queue has already ended.
        for(int frame = 0; frame < 6000 && (Menu().Popups().Running() || showing); ++frame)
        {
            const char now = Shows(goal) ? 'g' : Shows(chest) ? 'c' : Shows(UISortingOrder::FullSCreenRewardUI_UIView) ? 'f' : 0;
            if(std::exchange(showing, now) != now && now)
                windows += now;
            // Refreshes fall on frames 0, 7, 14 and taps on 0, 20, 40, so the two mostly meet the
            // queue at different moments, and at the same one in frames divisible by 140.
            if(frame % 7 == 0)
                GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
            // Cards are tapped away too, or they would stay in the way, but they leave no letter
            // in the result.
            if((showing || Shows(cards)) && frame % 20 == 0)
                TapAnywhere();
            game.Pass(Hand::frame);
            // Runs after the frame has passed, so the callback sees a new window before its letter
            // is added at the top of the next round.
            eachFrame();
        }
        EXPECT_FALSE(Menu().Popups().Running());
        return windows;
    }

    // Needs both activities at the start of their first step. The goal then gets its first two
    // steps and one more, so two chests are due and 1 is left; of the 210 stars the first chest
    // takes 200 and 10 are left.
    void EarnEverything()
    {
        Data().AnalysisData.ReturnPlayer = true;
        Earn(&RewardGetData::CoinGet, 30);
        Earn(&RewardGetData::CollectActivityCnt, Goal().GetMaxCntByID(1) + Goal().GetMaxCntByID(2) + 1);
        Earn(&RewardGetData::StarChestCnt, 200 + 10);
        Data().LevelData.SetDisposableLevelRewardID(401);
    }
    // Has to match EarnEverything: the sets 101 and 401, the 30 plain coins, two goal prizes and
    // the first star chest. A reward that is added there needs its gold added here.
    int CoinsOfEverything()
    {
        return GoldOf(101) + 30 + GoldOf(Goal().GetRewardIDByID(1)) + GoldOf(Goal().GetRewardIDByID(2)) +
               GoldOf(Stars().GetRewardIDByID(1)) + GoldOf(401);
    }
};

TEST_F(PopupQueueTest, AllIsToldInOrderAndTheCounterNeverRunsAhead)
{
    // Read before anything is earned, as the start of the queue may already book coins.
    const int before = Coins();
    EarnEverything();
    ComeHome();
    int shown = before, atTheChest = 0;
    const std::string windows = SitThrough([&] {
        // The counter may stand still or rise from one frame to the next, but not fall. A failed
        // ASSERT leaves just this lambda; SitThrough goes on.
        ASSERT_GE(ShownCoins(), shown);
        shown = ShownCoins();
        // Keeps the counter from the first frame with the chest; 0 means that it has not been seen
        // yet.
        if(Shows(chest) && !atTheChest)
            atTheChest = shown;
        if(Shows(goal))
        {
            // The bar has to stay on the step whose chest is being given, and may not move on to
            // the next one under the open window.
            ASSERT_EQ(GoalBar().Value(), GoalBar().Maximum());
        }
    });
    // One full screen window, two chests of the goal, one star chest. The set 401 is told without
    // one of these windows.
    EXPECT_EQ(windows, "fggc");
    EXPECT_EQ(Coins(), before + CoinsOfEverything());
    // When the star chest appears, the earlier rewards have landed on the counter. Its own gold
    // and that of 401 must still be missing there, though the sum on the right was booked long
    // ago.
    EXPECT_EQ(atTheChest, Coins() - GoldOf(Stars().GetRewardIDByID(1)) - GoldOf(401));
    EXPECT_EQ(Says(GoalBar()), Format("1/{0}", Goal().GetMaxCntByID(3)));
    EXPECT_TRUE(GoalBar().m_RewardItem.OnScreen());
    EXPECT_EQ(Says(Button(ActivityType::StarChest).m_StarChestPB), Format("10/{0}", Stars().GetMaxCntByID(2)));
    ExpectPeace();
}

TEST_F(PopupQueueTest, StartedAnewAgainAndAgainItPaysAllOnce)
{
    // Frames between two disturbances. The three numbers are odd, so their multiples alternate
    // between odd and even and both kinds of restart get their turn.
    for(const int every : {13, 97, 211})
    {
        SCOPED_TRACE(every);
        // Read anew in each round, since the coins of the earlier rounds stay in the purse.
        const int before = Coins();
        Goal().SetCurrentProgress(1, 0);
        Stars().SetCurrentProgress(1, 0);
        EarnEverything();
        Menu().Popups().StartAutoPopWindow();
        int frame = 0;
        SitThrough([&] {
            // With 97, frame 97 starts the queue directly and frame 194 comes home again. After
            // frame 1200 it is left alone, or it might not reach its end within the limit of
            // SitThrough.
            if(++frame % every == 0 && frame < 1200)
                frame % 2 ? Menu().Popups().StartAutoPopWindow() : ComeHome();
        });
        ExpectPeace();
        // A lost reward makes the sum too small, one paid again after a restart makes it too
        // large.
        EXPECT_EQ(Coins(), before + CoinsOfEverything());
        EXPECT_EQ(Says(GoalBar()), Format("1/{0}", Goal().GetMaxCntByID(3)));
        EXPECT_TRUE(GoalBar().m_RewardItem.OnScreen());
    }
}

// Quick fingers, or a button of one of its windows, lead there. A guide would point at a button that is not there, and cover all others.
TEST_F(PopupQueueTest, WhileAnotherPageIsShownItWaits)
{
    // Four seconds must pass without a window, and then a tap on the bottom bar has to get through
    // to the shop, which a held input lock would prevent. Goes back to the home page at the end,
    // so the queue may work again.
    const auto expectRest = [&] {
        game.Pass(4);
        EXPECT_FALSE(WindowCloser::TopWindow());
        hand.Tap(Home().m_BottomCom.m_Btn_Bottom0);
        EXPECT_EQ(Home().m_MenuType.PageName(), "shop") << "the other pages can be used";
        Menu().GoToPage(MainMenu_UIView::Home);
    };
    EarnEverything();
    ComeHome();
    // Left before the first window has opened; the second time, below, the page is left while a
    // window is open.
    Menu().GoToPage(MainMenu_UIView::Club);
    expectRest();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::FullSCreenRewardUI_UIView); }));
    Menu().GoToPage(MainMenu_UIView::Club);
    // The open window may be tapped away on the other page, but no next one may follow it there.
    ASSERT_TRUE(WaitFor([&] {
        TapAnywhere();
        return !WindowCloser::TopWindow();
    }));
    expectRest();
    // The full screen window has come and gone above, so its letter is missing here.
    EXPECT_EQ(SitThrough(), "ggc");
    ExpectPeace();
}

TEST_F(PopupQueueTest, StoppedHalfWayItLeavesTheScreenFreeAndTrue)
{
    // Fills the first step and leaves 3 for the second, which is what the bar has to say after the
    // stop.
    Earn(&RewardGetData::CollectActivityCnt, Goal().GetMaxCntByID(1) + 3);
    ComeHome();
    game.Pass(1.8);
    Menu().Popups().StopAutoPopWindow();
    // Checked before another frame passes: the stop itself has to give the input back.
    EXPECT_FALSE(gui::InputLock::Held());
    game.Pass(0.1);
    // The bar must show the booked state even though the queue did not get to tell it.
    EXPECT_EQ(Says(GoalBar()), Format("3/{0}", Goal().GetMaxCntByID(2)));
    ExpectPeace();
}

TEST_F(PopupQueueTest, CoinsOnTheCounterStayThereUntilTheChestThatHeldThemOpens)
{
    const int before = Coins();
    Earn(&RewardGetData::StarChestCnt, 200);
    // The first round waits until the chest's coins are booked. The second then starts the queue
    // anew with a chest that is paid but not yet opened.
    for(int start = 0; start < 2; ++start)
    {
        ComeHome();
        ASSERT_TRUE(WaitFor([&] { return Coins() > before; }));
    }
    // Ends with whichever comes first, the chest or a counter that falls below the booked coins;
    // the next line tells which it was.
    ASSERT_TRUE(WaitFor([&] { return Shows(chest) || ShownCoins() < Coins(); }));
    EXPECT_TRUE(Shows(chest));
    SitThrough();
    ExpectPeace();
}

// Taps the play button six times a second, from the moment in which the curtain has opened.
TEST_F(PopupQueueTest, WhoKeepsTappingPlaySeesEveryWindowAndThenPlays)
{
    constexpr UISortingOrder beforeLevel = UISortingOrder::GainUI_UIView, curtain = UISortingOrder::ChangeSceneUI_UIView;
    using enum UISortingOrder;
    // `waiting` merely labels the output. `windows` is compared as a whole, so order and number
    // both count, and an empty list means that play has to answer at once.
    struct Case
    {
        const char *waiting;
        std::function<void()> earn;
        std::vector<UISortingOrder> windows;
    };
    const Case cases[] = {
        {"nothing", [] {}, {}},
        {"a star chest", [] { Earn(&RewardGetData::StarChestCnt, 200); }, {chest}},
        {"a level chest", [] { Earn(&RewardGetData::LevelChestCnt, 12); }, {chest}},
        {"a prize of the daily goal", [this] { Earn(&RewardGetData::CollectActivityCnt, Goal().GetMaxCntByID(1)); }, {goal}},
        {"a new background", [] { Data().Get<CollectionData>().UnlockLevelId = 12; }, {CollectUnLockUI_UIView}},
        {"all together",
         [this] {
             // EarnEverything brings no progress for the level chest, so it is added here.
             // Together with the star chest this gives the two chests in the list.
             EarnEverything();
             Earn(&RewardGetData::LevelChestCnt, 12);
             Data().Get<CollectionData>().UnlockLevelId = 20;
         },
         {FullSCreenRewardUI_UIView, goal, goal, chest, chest, CollectUnLockUI_UIView}},
    };
    Data().ClassifyData.N1 |= 1 << 5; // has a level chest
    // Keeps lives out of the matter while levels are opened and left again and again.
    Data().AddProp(RewardCounts{{RewardType::InfiniteHpTime, 3600}}, "test");
    for(const auto &[waiting, earn, windows] : cases)
    {
        SCOPED_TRACE(waiting);
        Stars().SetCurrentProgress(1, 0);
        Goal().SetCurrentProgress(1, 0);
        Data().Get<ActivityLevelChest>().SetCurrentProgress(2, 0); // holds no cards, whose guide would wait for another tap
        Levels().Open({});
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
        // Earned inside the level, so the rewards are already waiting when the home page appears.
        earn();
        Levels().CloseGame();
        // The curtain has to be seen first. Waiting just for its absence could succeed at once,
        // before it has come down.
        ASSERT_TRUE(WaitFor([&] { return Shows(curtain); }) && WaitFor([&] { return !Shows(curtain); }));

        const double start = game.app.scheduler.RealNow();
        std::vector<UISortingOrder> seen;
        std::optional<UISortingOrder> showing;
        double opened = 0, answers = 0;
        // Runs with each step of the app, so a window that comes and goes during a tap is noticed
        // too. It refers to locals of this round and has to be removed before they end.
        game.app.stepped.Add(this, [&](float) {
            // Overwritten as long as the input is locked, so in the end it holds the last locked
            // moment, counted from the opened curtain; 0 if there was none.
            if(gui::InputLock::Held())
                answers = game.app.scheduler.RealNow() - start;
            const auto now = WindowCloser::TopWindow();
            if(now == showing)
                return;
            // A window that opened at second 2 may not give way before 2.7, however fast the taps
            // come. The window before a level is exempt, as it may open over another.
            if(showing && now != beforeLevel)
                EXPECT_GE(game.app.scheduler.RealNow() - opened, 0.7) << int(*showing);
            if(now && now != beforeLevel)
                seen.push_back(*now);
            showing = now;
            opened = game.app.scheduler.RealNow();
        });
        // Sixty seconds at most, so a play button that stays dead fails the test instead of
        // hanging it.
        while(!Shows(beforeLevel) && game.app.scheduler.RealNow() < start + 60)
        {
            // Taps a point, not the button: whatever window lies over it gets the tap.
            hand.Tap(Menu().Middle().page.m_Main.Center());
            if(!Shows(beforeLevel))
                game.Pass(0.1);
        }
        // Has to come before the ASSERT below, which would leave the test with the handler still
        // attached to dead locals.
        game.app.stepped.Remove(this);
        std::cout << "Play answers after " << answers << " s: " << waiting << "\n";
        // The limit of half a second holds just for the case in which no window is due.
        EXPECT_TRUE(!windows.empty() || answers < 0.5);
        ASSERT_TRUE(Shows(beforeLevel));
        EXPECT_EQ(seen, windows);
        Screens().CloseUI(beforeLevel);
        ExpectPeace();
    }
}

// A button that answers for a moment and then pales looks broken.
TEST_F(PopupQueueTest, PlayIsPaleFromTheFirstFrameOfHomeAndBrightensOnce)
{
    constexpr UISortingOrder beforeLevel = UISortingOrder::GainUI_UIView;
    std::string looks;
    game.app.stepped.Add(this, [&](float) {
        // Time away from home wipes the record, so a new stay starts with an empty one.
        if(!Shows(home))
            return looks.clear();
        const float pale = Page().m_Main.m_Pale.Alpha();
        // Values between the two ends belong to the fade and give no letter. Alphas of 0.6, 0.6,
        // 0.3, 0, 0 read "pb"; a button that was bright for one frame before it paled would read
        // "bpb".
        const char look = pale == 0 ? 'b' : pale > 0.59f ? 'p' : 0;
        if(look && !looks.ends_with(look))
            looks += look;
    });
    const auto goOnFromAChest = [&] {
        Stars().SetCurrentProgress(1, 0);
        Earn(&RewardGetData::StarChestCnt, 200);
        ComeHome();
        ASSERT_TRUE(WaitFor([&] { return Shows(chest); }));
        // Opened before the chest is closed, so that the queue finds no moment without a window in
        // which it could go on.
        Screens().OpenUI(beforeLevel);
        Screens().CloseUI(chest);
        game.Pass(1);
    };
    const struct
    {
        const char *from;
        std::function<void()> comeHome;
    } cases[] = {
        {"a won level", [&] { WinLevel(); }},
        {"a lost level", [&] { LoseLevel(); }},
        {"the window before a level", [&] { goOnFromAChest(), Press(beforeLevel, "GainUICom.CloseBtn"); }},
        {"there without a tap on its cross", [&] { goOnFromAChest(), Screens().CloseUI(beforeLevel); }},
    };
    for(const auto &[from, comeHome] : cases)
    {
        SCOPED_TRACE(from);
        looks.clear();
        comeHome();
        ExpectPeace();
        game.Pass(1);
        EXPECT_EQ(looks, "pb");
    }
    // The handler refers to `looks`, which ends with the test.
    game.app.stepped.Remove(this);
}

TEST_F(PopupQueueTest, NothingOpensWhileTheLastWindowLeadsIntoALevel)
{
    const auto wasAsked = [] { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::ReviewTipPropted); };
    Earn(&RewardGetData::StarChestCnt, 200);
    ComeHome();
    ASSERT_TRUE(WaitFor([&] { return Shows(chest); }));
    // Makes the question for a review due, but not before the chest is open, so that it is what
    // could come next.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, false);
    // No frame passes between closing the chest and opening the level; the queue has to notice the
    // level by itself.
    Screens().CloseUI(chest);
    Levels().Open({});
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    EXPECT_FALSE(wasAsked());
    Levels().CloseGame();
    EXPECT_TRUE(WaitFor([&] { return Shows(UISortingOrder::ReviewUIWin_UIView); })) << "it is due at the next return";
}

TEST_F(PopupQueueTest, NothingCoversTheLivesWindowOfAPlayerWhoCannotPlay)
{
    constexpr UISortingOrder beforeLevel = UISortingOrder::GainUI_UIView, lives = UISortingOrder::PurchaseLivesUIWin_UIView;
    Earn(&RewardGetData::StarChestCnt, 200);
    ComeHome();
    ASSERT_TRUE(WaitFor([&] { return Shows(chest); }));
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, false);
    // Spends the lives, so that play leads to the lives window.
    for(int life = 0; life < 5; ++life)
        Data().PlayerHpData.CostHp();
    Screens().OpenUI(beforeLevel);
    game.Pass(1);
    dynamic_cast<gui::Button &>(Part(beforeLevel, "GainUICom.PlayBtn")).Click(); // the chest covers it
    ASSERT_TRUE(WaitFor([&] { return Shows(lives); }));
    // This frees the queue, and a review is due. It still has to stay back behind the lives
    // window.
    Screens().CloseUI(chest);
    game.Pass(2);
    EXPECT_FALSE(Shows(UISortingOrder::ReviewUIWin_UIView));
    EXPECT_TRUE(Shows(lives));
}

// ---- whatever happens, the player can go on ----

TEST_F(PopupQueueTest, AStepThatFailsHoldsNeitherThePlayerNorTheNextStep)
{
    // Both are static, so the lambdas below can use them without a capture.
    static const auto fail = []() -> bool { throw std::runtime_error("on purpose"); };
    static const auto always = [] { return true; };
    // A reference into the queue's own table: what is assigned to it below takes effect at the
    // next start, and the original has to be put back at the end.
    PopupQueue::Step &step = PopupQueue::Steps().at(PopupOrder::Announcement);
    const PopupQueue::Step original = step;
    // The three fail at different times: when asked whether they are due, when called to show
    // something, and later, while the queue waits for them with the input enabled.
    const PopupQueue::Step failing[] = {
        {false, fail, original.show},
        {false, always, [](PopupQueue &) { return fail(), Task<>(); }},
        {false, always, [](PopupQueue &queue) { return queue.WithInputEnabled(Until(fail)); }},
    };
    for(const PopupQueue::Step &one : failing)
    {
        step = one;
        Stars().SetCurrentProgress(1, 0);
        Earn(&RewardGetData::StarChestCnt, 200);
        ComeHome();
        // The star chest still gets its window and the queue its end, in spite of the exception.
        EXPECT_EQ(SitThrough(), "c");
        ExpectPeace();
    }
    step = original;
}

TEST_F(PopupQueueTest, AWindowThatOpensDuringTheFirstPauseCanBeClosed)
{
    constexpr UISortingOrder settings = UISortingOrder::SettingWin_UIView;
    Earn(&RewardGetData::StarChestCnt, 200);
    ComeHome();
    game.Pass(0.2);
    // Proves that the queue is in its opening pause, with the input locked, when the settings
    // open.
    ASSERT_TRUE(gui::InputLock::Held());
    Screens().OpenUI(settings);
    game.Pass(0.6);
    // Comes 0.6 seconds after the window and must have no effect; the one three seconds later
    // closes it. Until then the chest has to wait.
    hand.Press(Key::Escape);
    game.Pass(3);
    EXPECT_TRUE(Shows(settings) && !Shows(chest)) << "nobody closes what has just appeared";
    hand.Press(Key::Escape);
    ASSERT_TRUE(WaitFor([&] { return !Shows(settings); }));
    EXPECT_EQ(SitThrough(), "c");
    ExpectPeace();
}

// Their pictures stay in the air until the player has seen them.
TEST_F(PopupQueueTest, CardsThatArriveBeforeAGuideCanBeTapped)
{
    Data().Get<CollectionData>().AddCards({1});
    ComeHome();
    // Both flights are kept in variables, so their tasks live until the end of the test.
    const Task<> earlier = Flights().FlyRewards({{RewardType::TipCnt, 1}}, {540, 900});
    game.Pass(0.6);
    ASSERT_TRUE(Menu().Popups().Running());
    const RewardCounts pack = {{RewardType::commonCard, 1}};
    Data().AddProp(pack, "test");
    const Task<> flight = Flights().HomeUIFlyItems(pack);
    ASSERT_TRUE(WaitFor([&] { return Shows(cards); }));
    SeeCards();
    EXPECT_FALSE(Shows(cards));
    // The guide is due from the first card on, but may cover the screen just after the new cards
    // have been seen.
    EXPECT_TRUE(WaitFor([&] { return Home().Find("GuideCover"); }));
}

TEST_F(PopupQueueTest, TheWindowBeforeALevelPausesItUntilItsCrossIsTapped)
{
    constexpr UISortingOrder beforeLevel = UISortingOrder::GainUI_UIView, lives = UISortingOrder::PurchaseLivesUIWin_UIView;
    // With lives, the cross is tapped right away. Without, the way leads through the lives window
    // first, and cancelling that one must not wake the queue either.
    for(const bool hasLives : {true, false})
    {
        SCOPED_TRACE(hasLives);
        Stars().SetCurrentProgress(1, 0);
        Goal().SetCurrentProgress(1, 0);
        Earn(&RewardGetData::CollectActivityCnt, Goal().GetMaxCntByID(1));
        Earn(&RewardGetData::StarChestCnt, 200);
        ComeHome();
        ASSERT_TRUE(WaitFor([&] { return Shows(goal); }));
        Screens().CloseUI(goal);
        Screens().OpenUI(beforeLevel); // as from the window of a race
        game.Pass(3);
        // Waiting means both: no next window, and no lock that would keep the player from using
        // this one.
        EXPECT_FALSE(Shows(chest) || gui::InputLock::Held());
        if(!hasLives)
        {
            while(Data().PlayerHpData.hp > 0)
                Data().PlayerHpData.CostHp();
            Press(beforeLevel, "GainUICom.PlayBtn");
            ASSERT_TRUE(WaitFor([&] { return Shows(lives); }));
            game.Pass(1);
            Press(lives, "PurchaseLivesCom.Btn_Cancel");
            game.Pass(3);
            EXPECT_FALSE(Shows(chest) || gui::InputLock::Held());
            // Play is tapped again so that the window before a level is there for its cross below.
            hand.Tap(Menu().Middle().page.m_Main);
            game.Pass(1);
        }
        Press(beforeLevel, "GainUICom.CloseBtn");
        game.Pass(1);
        if(!hasLives)
            ComeHome();
        // The goal's window was closed above, so the star chest is what remains.
        EXPECT_EQ(SitThrough(), "c");
        ExpectPeace();
    }
}

TEST_F(PopupQueueTest, EachStarChestHasItsWindowButAllLevelChestsHaveOne)
{
    Data().ClassifyData.N1 |= 1 << 5;
    auto &levels = Data().Get<ActivityLevelChest>();
    ASSERT_TRUE(levels.ActivityCanShow());
    // 200, 700 and 1300 stars fill three chests and 100 are left for the fourth. Below, 6 and 12
    // fill two level chests and 1 is left, yet these two share a window: three and one make
    // "cccc".
    Earn(&RewardGetData::StarChestCnt, 200 + 700 + 1300 + 100);
    Earn(&RewardGetData::LevelChestCnt, 6 + 12 + 1);
    ComeHome();
    std::set<std::string> fullAt;
    const std::string windows = SitThrough([&] {
        // A set keeps a text once, however many frames show it, so its size is the number of
        // different states of the bar.
        if(Shows(chest))
            fullAt.insert(Says(Button(ActivityType::StarChest).m_StarChestPB));
    });
    EXPECT_EQ(windows, "cccc");
    EXPECT_EQ(fullAt.size(), 4u) << "three full bars, and the one that is left while the level chest shows";
    EXPECT_EQ(Stars().CurrentChestID, 4);
    EXPECT_EQ(Says(Button(ActivityType::LevelChect).m_LevelChestPB), "1/18");
    ExpectPeace();

    ReturnHome();
    // After the queue, the button has to open its own window, and that window has to close again.
    hand.Tap(Button(ActivityType::LevelChect));
    game.Pass(1);
    Press(UISortingOrder::LevelChestUIWin_UIView, "ChestCom.Btn_Continue");
    EXPECT_TRUE(WaitFor([&] { return !Shows(UISortingOrder::LevelChestUIWin_UIView); }));
}

TEST_F(PopupQueueTest, AfterTheLastChestOfTheDayTheBarStaysFull)
{
    const int last = int(GameEntry::ConfigManager().activity_CollectInfoDic->Size());
    // Starts at the last step but one; 1000 is enough for both that remain.
    Goal().SetCurrentProgress(last - 1, 0);
    Earn(&RewardGetData::CollectActivityCnt, 1000);
    ComeHome();
    const std::string windows = SitThrough([&] {
        if(Shows(goal))
        {
            // The bar may not call the day complete while a prize is still being shown.
            ASSERT_EQ(GoalBar().m_Complete.PageName(), "no");
        }
    });
    EXPECT_EQ(windows, "gg");
    EXPECT_EQ(GoalBar().m_Complete.PageName(), "yes");
    EXPECT_EQ(GoalBar().Value(), GoalBar().Maximum());
    ExpectPeace();
}

TEST_F(PopupQueueTest, AChestLeftUnopenedAtMidnightKeepsItsPrize)
{
    const auto fillTheFirst = [this] {
        // Read within the lambda, as the second call starts with the coins of the first.
        const int before = Coins();
        Earn(&RewardGetData::CollectActivityCnt, Goal().GetMaxCntByID(1));
        ComeHome();
        EXPECT_TRUE(WaitFor([&] { return Coins() > before; }));
    };
    fillTheFirst();
    Menu().Popups().StopAutoPopWindow(); // as by the play button
    // A whole day on the device's clock, then two seconds in which the game can notice it.
    game.device.Pass(24 * 3600);
    game.Pass(2);
    fillTheFirst();

    std::vector<std::string> prizes;
    bool isNew = true;
    const std::string windows = SitThrough([&] {
        // `isNew` says that the goal window was absent a frame ago. So a picture is noted in the
        // first frame of a window and not again until it has closed.
        if(std::exchange(isNew, !Shows(goal)) && Shows(goal))
            prizes.push_back(dynamic_cast<gui::Loader &>(Part(goal, "CollectReward.RewardItem")).PictureUrl());
    });
    EXPECT_EQ(windows, "gg");
    ASSERT_EQ(prizes.size(), 2u);
    // Both chests were filled on a first step, so the old one must not show the prize of a later
    // step.
    EXPECT_EQ(prizes[0], prizes[1]);
    ExpectPeace();
}

TEST_F(PopupQueueTest, AFirstPrizeThatNoTableKnowsIsForgottenAtOnce)
{
    Data().LevelData.SetDisposableLevelRewardID(98765);
    ComeHome();
    game.Pass(0.5);
    EXPECT_FALSE(Menu().Popups().Running());
    // Set back to 0, so the unknown number does not come up again at the next return.
    EXPECT_EQ(Data().LevelData.disposableLevelrewardID, 0);
}

TEST_F(PopupQueueTest, TheFirstCardsLeadToTheAlbumOnce)
{
    Data().Get<CollectionData>().AddCards({1});
    // The card is added once, before the loop. The second return finds it still there and may not
    // guide again.
    for(const bool guided : {true, false})
    {
        ComeHome();
        game.Pass(0.5);
        EXPECT_EQ(Home().Find("GuideCover") != nullptr, guided);
    }
}

// The game ends without warning while the queue is at work, and is started again.
TEST(PopupQueue, KilledAtAnyMomentItLosesNothingAndPaysNothingTwice)
{
    // Runs the game twice on one folder: first with rewards, cut off after about `until` seconds,
    // then again to the end of the queue. Returns coins, tips and stars, which must not depend on
    // the moment of the cut.
    const auto play = [](double until) {
        // Declared outside the loop, so what the first game has stored is still there for the
        // second.
        TemporaryFolder disk;
        for(const bool first : {true, false})
        {
            TestGame game({.level = first ? 24 : 1, .folder = disk.path.string()});
            Hand hand(game.app);
            EXPECT_TRUE(game.Start());
            DataManager &data = GameEntry::DataManager();
            if(first)
            {
                data.RewardGetData.Set(&RewardGetData::CoinGet, 30);
                data.RewardGetData.Set(&RewardGetData::CollectActivityCnt, 10);
                data.RewardGetData.Set(&RewardGetData::StarChestCnt, 210);
                data.LevelData.SetDisposableLevelRewardID(401);
                Menu().Popups().StartAutoPopWindow();
            }
            // Each round counts as a quarter of a second: 0.1 allows one round, 2.5 allows ten.
            // The second game gets up to 60 seconds to finish what was left.
            for(double time = 0; time < (first ? until : 60) && Menu().Popups().Running(); time += 0.25)
            {
                hand.Tap({540, 900});
                game.Pass(0.16);
            }
            if(!first)
                return std::tuple(data.PlayerGameData.GoldCnt, data.PlayerGameData.TipCnt, data.Get<ActivityStarChest>().GetTotalStar());
        }
        // Not reached, since the second round returns from within the loop.
        return std::tuple(0, 0, 0);
    };
    // With 60 seconds the first game can end its queue by itself, which gives the sums to compare
    // with.
    const auto undisturbed = play(60);
    for(const double killed : {0.1, 2.5, 5., 9.5, 12., 15.})
        EXPECT_EQ(play(killed), undisturbed) << "killed after " << killed;
    EXPECT_FALSE(gui::InputLock::Held());
}

// ---- activities ----

struct ProgressTest : PopupQueueTest
{
    // An activity with one gain to hand over. It counts how often the jump lands and how often the
    // main page reports its end, so the tests can ask for exactly one of each.
    struct Gainer : FakeActivity
    {
        Gainer(ActivityType type, int side, ButtonProgress progress) : FakeActivity(type), progress(std::move(progress))
        {
            // The tests use 0 and 1 for the two sides of the page and 2 for an activity without a
            // button.
            GameEntry::ConfigManager().activity_UIPositionInfoDic.Change()[int(type)].leftRight = side;
        }
        // Leaves an empty gain behind, so a second call has nothing to show, and a count of 0
        // tells the tests that it was taken.
        ButtonProgress TakeButtonProgress() override { return std::exchange(progress, {}); }
        // 77 is a mark that no gain in these tests has; on a button it proves that the landing has
        // refreshed it.
        void OnButtonProgressLanded() override { face.count = 77, ++landings; }
        void ResetInMainUITime() override { ++ends; }

        ButtonProgress progress;
        int landings = 0, ends = 0;
    };
    void SetUp() override
    {
        PopupQueueTest::SetUp();
        Data().LevelData.SetLevelIndex(100);
    }
};

TEST_F(ProgressTest, ItJumpsFromTheMiddleIntoItsButton)
{
    using enum ActivityType;
    // `mirrored` expects the picture turned around, `awaited` that the queue is still running
    // while the jump is in the air.
    const struct
    {
        ActivityType type;
        int side, page;
        bool mirrored, awaited;
    } cases[] = {{ActivityTeamShopping, 0, 7, true, true}, {ActivityTeamShopping, 1, 7, false, true}, {DayOfWeek, 0, 2, false, true},
                 {LittlePig, 1, 2, false, false},          {TreasureHunting, 0, 8, false, false},     {Race, 1, 1, false, true}};
    for(const auto &[type, side, page, mirrored, awaited] : cases)
    {
        SCOPED_TRACE(ToName(type));
        Gainer activity(type, side, {.count = 12});
        ComeHome();
        // Early enough to catch the item on its way from the middle to the button.
        game.Pass(0.8);
        auto &button = Button(type);
        auto &item = button.m_Com_Collection;
        // Coming from the middle, it is still to the left of a button on side 1, and not so on
        // side 0.
        EXPECT_EQ(item.Center().x < button.Center().x, side == 1);
        EXPECT_EQ(item.m_collectType.Page(), page);
        EXPECT_EQ(item.m_icon.Scale().x, mirrored ? -1 : 1);
        EXPECT_EQ(item.m_title.GetText(), "+12");
        EXPECT_EQ(Menu().Popups().Running(), awaited);
        game.Pass(1);
        // Holds for the gains that are not awaited as well: they land once, though the queue has
        // ended before.
        EXPECT_TRUE(activity.landings == 1 && activity.ends == 1);
    }
}

TEST_F(ProgressTest, AJumpLandsWithoutTheQueueAndNoneStartsWithoutAButton)
{
    // One has a button and two have none. Those two differ as in the `awaited` column above: the
    // little pig's gain is taken and dropped, the other is kept for later.
    Gainer tower(ActivityType::ActivityStreakClimb, 0, {.count = 1}), hidden(ActivityType::LittlePig, 2, {.count = 4}),
        later(ActivityType::DayOfWeek, 2, {.count = 3});
    ComeHome();
    game.Pass(0.8);
    // Stopped in mid-air; the jump has to finish without the queue and still refresh the button.
    Menu().Popups().StopAutoPopWindow();
    game.Pass(1);
    EXPECT_EQ(Button(tower.type).m_StreakClimbIcon.m_Jewel.m_Text_Index.GetText(), "77");
    EXPECT_TRUE(hidden.progress.count == 0 && hidden.landings == 0) << "booked without a jump";
    EXPECT_EQ(later.progress.count, 3) << "kept until it can be seen";
}

TEST_F(ProgressTest, TheWorthOfAWinTurnsFromTheOldToTheNew)
{
    // A streak of 2 is worth x20 and one of 3 x25, but 5 and 6 both give x30, so nothing turns
    // there. `lost` is the page expected after a streak has fallen to 0.
    const struct
    {
        int before, now;
        const char *first, *last;
        int lost;
    } cases[] = {{2, 0, "x20", "x10", 1}, {2, 3, "x20", "x25", 0}, {5, 6, "x30", "x30", 0}};
    for(const auto &[before, now, first, last, lost] : cases)
    {
        Gainer ranks(ActivityType::StreakRank, 1, {.count = 5, .streakBefore = before, .streakNow = now});
        ComeHome();
        // Looks before the turn, when the old worth must still be readable.
        game.Pass(0.6);
        const auto &icon = Button(ranks.type).m_StreakRankIcon;
        EXPECT_EQ(icon.m_Text_StreakValue.GetText(), first);
        ASSERT_TRUE(WaitFor([&] { return !Menu().Popups().Running(); }));
        EXPECT_FALSE(icon.m_Tr_StreakValue.Playing());
        EXPECT_EQ(icon.m_Text_StreakValue.GetText(), last);
        EXPECT_EQ(icon.m_Ctrl_Win.Page(), lost);
    }
}
