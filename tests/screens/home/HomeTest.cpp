/*
 * Plays the way between levels and the home screen with the game's own activities, and checks that
 * whatever was earned is shown and paid once. A test leaves the first level through GoHome, writes
 * rewards, progress or a level into the player's data, and then hides and shows the home screen,
 * since its return is what makes it pay and open windows. What was earned waits in RewardGetData
 * until then and is back at zero afterwards. The tests compare the coins, the chests and the
 * windows, and several also make sure that the input lock has been released.
 */
#include "activities/album/CollectionData.h"
#include "activities/chests/ActivityCollect.h"
#include "activities/chests/ActivityLoopChest.h"
#include "data/config/ConfigManager.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_SignInInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/Button.h"
#include "engine/gui/Controller.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/Belongings.h"
#include "tests/support/PlayTest.h"

// The player between levels.
struct HomeTest : PlayTest
{
    HomeTest() = default;
    // For fixtures that start the game with other options, as OffersTest does.
    explicit HomeTest(const TestGame::Options &options) : PlayTest(options) {}

    static constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView, won = UISortingOrder::LevelSuccessUIWin_UIView;

    DataManager &Data() { return GameEntry::DataManager(); }
    // Starts from a level that is opening and waits up to 30 seconds until it can be played. The
    // new level index is set before the level closes, so the home screen already appears with it.
    // A failed ASSERT leaves only this method, and the test goes on.
    void GoHome(int level)
    {
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
        Data().LevelData.SetLevelIndex(level);
        Levels().CloseGame();
        ArriveHome();
    }
    void ArriveHome()
    {
        // The home screen can already show beneath the change of scenes, so both conditions are
        // needed before anything is tapped.
        ASSERT_TRUE(WaitFor([&] { return Shows(home) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    }
    // The rows of the list are the pages in the order of the bar: 0 is the shop, 2 the home page,
    // 3 the club and 4 the ranks. The home screen has to be showing.
    gui::Component &HomePage() { return *static_cast<gui::List &>(Part(home, "MenuList")).RowAt(2); }
    int Page() { return Shows(home)->GetRootGcom()->FindController("MenuType")->Page(); }
};

TEST_F(HomeTest, FromHomeIntoALevelAndBackWithItsStars)
{
    GoHome(9);
    game.Pass(1);
    hand.TakePicture("home");
    hand.Tap(*HomePage().Find("Main"));
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GainUI_UIView); }));
    game.Pass(1);
    Press(UISortingOrder::GainUI_UIView, "GainUICom.PlayBtn");
    ASSERT_TRUE(WaitFor([&] { return Levels().GetPlayLevelIndex() == 9 && Levels().CanPropClick(); }));
    Win();
    ASSERT_TRUE(WaitFor([&] { return Shows(won); }));
    game.Pass(3);
    // Read while the stars still wait to be paid. Once the home screen has given them to the
    // chest, this counter is 0, as the last check says.
    const int stars = Data().RewardGetData.StarChestCnt;
    EXPECT_GT(stars, 0);
    Levels().CloseGame();
    GameEntry::UIManager().CloseUI(won);
    ArriveHome();
    game.Pass(0.5);
    hand.TakePicture("home-star");
    // The first picture is taken while the stars are on their way, and the checks come after these
    // three seconds, when they have arrived.
    game.Pass(3);
    hand.TakePicture("home-after-level");
    const ActivityStarChest &chest = Data().Get<ActivityStarChest>();
    EXPECT_EQ(chest.GetTotalStar(), stars);
    EXPECT_FALSE(chest.IsInfoDiff());
    EXPECT_EQ(Data().RewardGetData.StarChestCnt, 0);
}

TEST_F(HomeTest, PagesFollowTheFingerAndTheBar)
{
    GoHome(12);
    game.Pass(1);
    // A drag to the left leads to the next page, here from 2 to 3. The ten units downwards stand
    // for a finger that does not move quite level.
    hand.Drag({900, 1000}, {200, 1010});
    game.Pass(1);
    EXPECT_EQ(Page(), 3);
    hand.TakePicture("home-club");
    Press(home, "BottomCom.Btn_Bottom0");
    game.Pass(1);
    EXPECT_EQ(Page(), 0);
    hand.TakePicture("home-shop");
    Press(home, "BottomCom.Btn_Bottom4");
    game.Pass(1);
    // The page of the ranks opens this window by itself, and it has to be closed before the bar is
    // used again.
    Press(UISortingOrder::RenameTipUI_UIView, "RenameTipCom.CloseBtn");
    game.Pass(1);
    hand.TakePicture("home-ranks");
    Press(home, "BottomCom.Btn_Bottom2");
    game.Pass(1);
    EXPECT_EQ(Page(), 2);
}

// The home screen pays every reward exactly once, even if it is interrupted at any moment.
TEST_F(HomeTest, TellsOfEverythingAndPaysNothingTwice)
{
    GoHome(20);
    // Sets the amounts instead of adding to them, so a 0 also clears what an earlier call left.
    const auto earn = [&](int coins, int goods, int stars) {
        RewardGetData &earned = Data().RewardGetData;
        earned.Set(&RewardGetData::CoinGet, coins);
        earned.Set(&RewardGetData::CollectActivityCnt, goods);
        earned.Set(&RewardGetData::StarChestCnt, stars);
    };
    // This is the return that makes the home screen look for rewards. No time passes in between.
    const auto comeBack = [&] {
        GameEntry::UIManager().HideUI(home);
        GameEntry::UIManager().ShowUI(home);
    };
    game.Pass(1);
    const auto &goal = Data().Get<ActivityCollect>();
    // Enough goods to fill the first two chests with one left over. That is why two prize windows
    // are awaited below and the third chest ends at 1.
    earn(30, goal.GetMaxCntByID(1) + goal.GetMaxCntByID(2) + 1, 40);
    comeBack();
    // Repeats every 0.3 seconds without an end of its own, until the task is cancelled below. The
    // events come in as a parameter, which the coroutine keeps for itself.
    const auto refreshing = [](EventComponent *events) -> Task<> { // something else may change at any time
        for(;; co_await Seconds(0.3))
            events->Fire(UIInfoUpdatedEventArg{});
    };
    Task<> refresh = refreshing(&GameEntry::Event());
    game.Pass(0.9);
    hand.TakePicture("home-coins");
    game.Pass(1.7);
    hand.TakePicture("home-goods");
    // One window for each full chest. The second can only be awaited after a tap has closed the
    // first.
    for(int prizes = 0; prizes < 2; ++prizes)
    {
        ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GetCollectUI_UIView); }));
        game.Pass(2);
        hand.Tap({540, 900});
        ASSERT_TRUE(WaitFor([&] { return !Shows(UISortingOrder::GetCollectUI_UIView); }));
    }
    game.Pass(1.2);
    hand.TakePicture("home-stars");
    game.Pass(3);
    refresh.Cancel();
    // Taken when the first rewards are all paid, as the base for the second half of the test.
    const int coins = Data().PlayerGameData.GoldCnt;
    EXPECT_FALSE(gui::InputLock::Held());
    EXPECT_EQ(goal.ShowingProgress, 1) << "of the third chest";
    EXPECT_EQ(Data().Get<ActivityStarChest>().ShowingProgress, 40);

    hand.Tap(*HomePage().Find("Btn_PlayerGoal"));
    game.Pass(1);
    EXPECT_TRUE(Shows(UISortingOrder::CollectActivityUI_UIView));
    hand.TakePicture("home-goal");
    GameEntry::UIManager().CloseUI(UISortingOrder::CollectActivityUI_UIView);

    earn(30, 0, 0);
    // Twenty returns only 0.15 seconds apart cut off the payment again and again. The 30 coins may
    // neither be lost nor paid twice, so the sum has to be exactly 30 higher, in the data and in
    // the text on the screen.
    for(int i = 0; i < 20; ++i)
    {
        comeBack();
        game.Pass(0.15);
    }
    game.Pass(3);
    EXPECT_EQ(Data().PlayerGameData.GoldCnt, coins + 30);
    EXPECT_EQ(static_cast<gui::Text &>(Part(home, "Btn_PlayerGold.Text_Cnt")).GetText(), ToText(coins + 30));
    EXPECT_FALSE(gui::InputLock::Held());
}

TEST_F(HomeTest, ChestsThatAnUpdateHasMadeFullOpenOnceAtTheNextReturn)
{
    GoHome(20);
    game.Pass(1);
    auto &goal = Data().Get<ActivityCollect>();
    auto &stars = Data().Get<ActivityStarChest>();
    // One more than the chest can hold, which is the state after its size has been lowered. The
    // first chest opens and the one left over goes to the second, so both activities end at chest
    // 2 with 1.
    goal.SetCurrentProgress(1, goal.GetMaxCntByID(1) + 1);
    stars.SetCurrentProgress(1, stars.GetMaxCntByID(1) + 1);
    const int coins = Data().PlayerGameData.GoldCnt;
    // The coins of both prizes are read from the tables, so the test holds whatever amounts these
    // name.
    const int prizes =
        DataManager::GetGoldCntByRewardSetId(goal.GetRewardIDByID(1)) + DataManager::GetGoldCntByRewardSetId(stars.GetRewardIDByID(1));
    std::vector<UISortingOrder> opened;
    // The second return has nothing left to open. A chest opened again would show in the list of
    // windows or in the coins.
    for(int returns = 0; returns < 2; ++returns)
    {
        GameEntry::UIManager().HideUI(home);
        GameEntry::UIManager().ShowUI(home);
        // A hundred steps make ten seconds for each return, with a tap on an open window about
        // once a second.
        for(int step = 0; step < 100; ++step)
        {
            game.Pass(0.1);
            // A window that stays open over many steps is noted once, because only a change from
            // the last one noted is added.
            for(const UISortingOrder window : {UISortingOrder::GetCollectUI_UIView, UISortingOrder::OpenChestUI_UIView})
                if(Shows(window) && (opened.empty() || opened.back() != window))
                    opened.push_back(window);
            if(step % 10 == 9 && (Shows(UISortingOrder::GetCollectUI_UIView) || Shows(UISortingOrder::OpenChestUI_UIView)))
                hand.Tap({540, 900});
        }
    }
    // Says the order too: the goal's prize comes first and the star chest after it, never the
    // other way round.
    EXPECT_EQ(opened, (std::vector{UISortingOrder::GetCollectUI_UIView, UISortingOrder::OpenChestUI_UIView}));
    EXPECT_EQ(std::pair(goal.ShowingChestID, goal.ShowingProgress), std::pair(2, 1));
    EXPECT_EQ(std::pair(stars.ShowingChestID, stars.ShowingProgress), std::pair(2, 1));
    EXPECT_EQ(Data().PlayerGameData.GoldCnt, coins + prizes);
    EXPECT_FALSE(gui::InputLock::Held());
}

TEST_F(HomeTest, TheGoalsWindowNamesTheAmountOfASingleRewardOnly)
{
    constexpr UISortingOrder goals = UISortingOrder::CollectActivityUI_UIView;
    GoHome(20);
    // A reference to the row inside the table, so the change further down reaches the window while
    // it is open.
    RewardSetInfo &prize = GameEntry::ConfigManager().rewardSetInfoDic.Change()[Data().Get<ActivityCollect>().GetRewardIDByID(1)];
    // Empties the row first, so that the 80 coins are its only reward.
    prize = RewardSetInfo();
    prize.GoldCnt = 80;
    GameEntry::UIManager().OpenUI(goals);
    const auto &amount = static_cast<gui::Text &>(Part(goals, "PiggyBankCom.RewardCount"));
    EXPECT_EQ(amount.GetText(), "80");
    // With a second kind of reward no single number would be right, so the amount disappears. The
    // open window notices within the 1.1 seconds.
    prize.TipCnt = 2;
    game.Pass(1.1);
    EXPECT_EQ(amount.GetText(), "");
}

TEST_F(HomeTest, MidnightStartsTheDailyGoalAgainUnderItsOpenWindow)
{
    constexpr UISortingOrder goals = UISortingOrder::CollectActivityUI_UIView;
    GoHome(20);
    game.Pass(1);
    // Puts the player at the third chest, which leaves the first one done.
    Data().Get<ActivityCollect>().SetCurrentProgress(3, 0);
    GameEntry::UIManager().OpenUI(goals);
    game.Pass(1.1);
    // The first chest is in the last row of the list, so the list is scrolled to its end before
    // the row is read.
    const auto stateOfTheFirst = [this] {
        auto &list = dynamic_cast<gui::List &>(Part(goals, "PiggyBankCom.List_Items"));
        list.ScrollToRow(list.Count() - 1);
        return list.RowAt(list.Count() - 1)->FindController("state")->PageName();
    };
    EXPECT_EQ(stateOfTheFirst(), "done");
    // Moves the clock of the device by a whole day in one leap, without playing that day. The
    // window finds itself past midnight at its next step.
    game.device.Pass(24 * 3600);
    const auto &timeLeft = static_cast<gui::Text &>(Part(goals, "PiggyBankCom.Text_TimeLimit"));
    // Looks every tenth of a second for 2.2 seconds, because a negative time could show just
    // between the end of the old day and the start of the new one.
    for(int i = 0; i < 22; ++i)
    {
        game.Pass(0.1);
        EXPECT_EQ(timeLeft.GetText().find('-'), std::string::npos) << timeLeft.GetText();
    }
    EXPECT_EQ(stateOfTheFirst(), "current");
}

TEST_F(HomeTest, ANewPlaceIsShownOnce)
{
    GoHome(6);
    game.Pass(1);
    // The level index is now past the one noted as unlocked, and the return to the home screen
    // makes it show the new place.
    Data().LevelData.SetLevelIndex(7);
    Data().Get<CollectionData>().UnlockLevelId = 6;
    GameEntry::UIManager().HideUI(home);
    GameEntry::UIManager().ShowUI(home);
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::CollectUnLockUI_UIView); }));
    game.Pass(1.5);
    hand.TakePicture("new-place");
    Press(UISortingOrder::CollectUnLockUI_UIView, "OKBtn");
    game.Pass(1);
    EXPECT_FALSE(Shows(UISortingOrder::CollectUnLockUI_UIView));
    // The place just shown is also the one selected.
    EXPECT_EQ(Data().Get<CollectionData>().GetSelectBGID(), 2);
}

struct OffersTest : HomeTest
{
    // Lets the windows open that come up by themselves, which these tests are about.
    OffersTest() : HomeTest({.allPopups = true}) {}
};

TEST_F(OffersTest, APresentWaitsEachDay)
{
    static constexpr UISortingOrder signIn = UISortingOrder::SignInUI_UIView;
    GoHome(9);
    ASSERT_TRUE(WaitFor([&] { return Shows(signIn); }));
    game.Pass(1);
    hand.TakePicture("home-present");
    // Worked out before the button is pressed: what the player owns now and the reward set of the
    // first day on top.
    const Belongings presented = Belongings::Owned().Plus(GameEntry::ConfigManager().activity_SignInInfo[1].RewardSetID);
    Press(signIn, "SignInCom.ReceiveBtn");
    // Compared before any more time is given, so the present has to belong to the player at once
    // and not after its animation.
    EXPECT_EQ(Belongings::Owned().counts, presented.counts);
    ASSERT_TRUE(WaitFor([&] { return !Shows(signIn); }));
    game.Pass(4);
    EXPECT_FALSE(gui::InputLock::Held());
    // Comes back on the same day, when the present has already been taken.
    GameEntry::UIManager().HideUI(home);
    GameEntry::UIManager().ShowUI(home);
    game.Pass(1);
    EXPECT_FALSE(Shows(signIn)) << "one a day";
}
