/*
 * Checks the treasure hunt, in which hammers dig gems out of a map and a finished round opens a
 * box. The tests without a screen drive the activity directly or start it from a prepared record;
 * the DigScreen tests tap cells and boxes and restart the game at awkward moments. CurrentProgress
 * holds the hammers and falls by one with each dig, while RoundGemArea counts the gem cells still
 * covered. Five rounds make a run, and a box may pay only once, whatever interrupts it. Most
 * screen tests begin with StartAfterTheGuide, since the guide uses up hammers and cells of its
 * own.
 */
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/TreasureHuntingInfo.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/LiveGame.h"
#include "tests/support/ServerPlayTest.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

using enum UISortingOrder;

static ActivityTreasureHunting &Hunt() { return GameEntry::DataManager().Get<ActivityTreasureHunting>(); }
static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
// Adds up the coins of the rounds' reward sets, which is what a whole run may pay. Cards and other
// rewards in the boxes are left out.
static int CoinsOfAllBoxes()
{
    int coins = 0;
    for(const auto &[round, row] : *GameEntry::ConfigManager().TreasureHuntingInfoDic)
        coins += GameEntry::ConfigManager().rewardSetInfoDic[row.RewardSetID].GoldCnt;
    return coins;
}

// The two periods start 28 days apart; day 41 is the tenth of February.
static constexpr int firstPeriod = 13, nextPeriod = 41; // days of 2026
static LiveGame::Start Player(int level = 40, const std::string &file = "", double day = firstPeriod)
{
    return {.file = file, .day = day, .level = level, .activities = {ActivityType::TreasureHunting}};
}

// Returns a copy, gem by gem, so that callers can dig while they walk through it. Cells dug
// earlier are left out, which is why it also works in the middle of a round and after the guide.
static std::vector<int> CoveredGemCells()
{
    std::vector<int> cells;
    for(const GemInfo &gem : Hunt().gemInfos)
        for(const int cell : gem.Areas)
            if(!Hunt().GetMapLatticeInfo(cell))
                cells.push_back(cell);
    return cells;
}

TEST(GemPlacement, GemsNeverOverlapAndAnImpossibleMapIsRefused)
{
    // A fixed seed makes the 200 layouts the same on every run, so a failure can be repeated.
    Random random(3);
    for(int attempt = 0; attempt < 200; ++attempt) // they fill the map, which needs backtracking and the right turns
    {
        std::vector<GemInfo> gems = {{.width = 1, .height = 2}, {.width = 2, .height = 2}, {.width = 1, .height = 3}};
        ASSERT_TRUE(PlaceGems(gems, 3, 3, random));
        std::set<int> covered;
        for(const GemInfo &gem : gems)
            covered.insert(gem.Areas.begin(), gem.Areas.end());
        // The gems need 2 + 4 + 3 = 9 cells, exactly the size of the map. If all nine cells are
        // covered, no two gems can share one.
        ASSERT_EQ(covered, (std::set{0, 1, 2, 3, 4, 5, 6, 7, 8}));
        // The 2 by 2 gem was second in the list and is first afterwards: PlaceGems reorders its
        // argument, so a caller must not rely on the old indexes.
        EXPECT_EQ(gems[0].Areas.size(), 4u);
    }
    // Nineteen gems of two cells need 38, but the map has only 36, so no search can succeed.
    std::vector<GemInfo> tooMany(19, {.width = 1, .height = 2});
    EXPECT_FALSE(PlaceGems(tooMany, 6, 6, random));
}

TEST(TreasureHunting, WinsEarnHammersFromTheLevelAfterTheUnlockUpToTheCellsLeft)
{
    LiveGame live(Player(29));
    live.Win(1);
    EXPECT_EQ(Hunt().CurrentProgress, 2) << "the win that unlocks it earns none";
    live.Win(1);
    EXPECT_EQ(Hunt().CurrentProgress, 3);
    // With the double buff running a win brings two hammers instead of one, from 3 to 5.
    live.game.wallet.AddDoubleBuffTime(600);
    live.Win(1);
    EXPECT_EQ(Hunt().CurrentProgress, 5);
    Hunt().CurrentProgress = 126;
    live.Win(1);
    // The five maps have 127 cells together. 126 and two hammers would make 128, so the last win
    // is cut off at the number that can still be used.
    EXPECT_EQ(Hunt().CurrentProgress, 16 + 20 + 25 + 30 + 36);
    EXPECT_TRUE(Hunt().IsFullProp());
}

TEST(TreasureHunting, AFinishedRunWithSpareHammersMakesWayForTheNextPeriod)
{
    LiveGame live(Player());
    Hunt().SetGuild();
    Hunt().CurrentProgress = 100;
    for(int round = 1; round <= 5; ++round)
    {
        // OnClick returns the index of the gem under the cell, and only cells of gems are clicked
        // here, so the index is valid. Completing the gem is a separate call that goes by its
        // name.
        for(const int cell : CoveredGemCells())
            Hunt().SetGemComplete(Hunt().gemInfos[std::size_t(Hunt().OnClick(cell))].name);
        Hunt().ToNextLevel();
        EXPECT_FALSE(Hunt().ClaimBox(round).empty());
        // The second claim of the same box must come back empty, as the first one has used it up.
        EXPECT_TRUE(Hunt().ClaimBox(round).empty());
    }
    // Far fewer than 100 hammers were needed. The ones left over must not keep the finished run on
    // show, nor be carried into the next period, which starts with 2.
    EXPECT_FALSE(Hunt().ActivityCanShow());
    live.GoTo(nextPeriod);
    live.game.Pass(2);
    EXPECT_TRUE(Hunt().ActivityCanOpen() && Hunt().Rounds == 1 && Hunt().CurrentProgress == 2);
}

TEST(TreasureHunting, ABoxWithoutItsRewardSetWaitsForIt)
{
    LiveGame live(Player());
    auto &row = GameEntry::ConfigManager().TreasureHuntingInfoDic.Change()[1];
    // Points the first round at a reward set that is not in the table and keeps the real id for
    // later.
    const int set = std::exchange(row.RewardSetID, 99'999);
    // SetBoxState counts boxes from 0 while ClaimBox takes the round from 1, so both calls here
    // mean the same box.
    Hunt().SetBoxState(0, ActivityTreasureHunting::claimable);
    EXPECT_TRUE(Hunt().ClaimBox(1).empty());
    EXPECT_EQ(Hunt().GetBoxNotClaimed(), 0) << "it would keep the next run from starting";
    // The failed claim did not use the box up: once the row is whole again the box is counted and
    // can be claimed.
    row.RewardSetID = set;
    EXPECT_EQ(Hunt().GetBoxNotClaimed(), 1);
    EXPECT_FALSE(Hunt().ClaimBox(1).empty());
}

TEST(TreasureHunting, ADamagedMapIsLaidOutAgainAndTheBoxesStay)
{
    LiveGame live(Player(), [](PlayerGame &game) {
        // The record is sound JSON with impossible values: fewer than no hammers, and a gem on
        // cell 900, far outside the map. Round and box are plausible and must survive.
        game.preferences.SetText("ActivityTreasureHunting",
                                 R"({"Rounds":2,"totalRounds":5,"ActivityEndTime":1768608000,"CurrentProgress":-3,
            "rewardInfos":[0],"gemInfos":[{"width":1,"height":1,"Areas":[900]}]})");
    });
    // The gem in the record covers a single cell, so 13 shows that round 2 was laid out anew.
    EXPECT_EQ(CoveredGemCells().size(), 13u);
    EXPECT_EQ(Hunt().GetBoxNotClaimed(), 1);
    EXPECT_EQ(Hunt().CurrentProgress, 0);
    live.game.Pass(2);
    EXPECT_EQ(Hunt().ActivityEndTime, Hunt().Face().endTime) << "it ends with the period";
}

// Older versions went on counting hammers for a run whose leftovers were dropped under a wrong date.
TEST(TreasureHunting, ARunThatAnOlderVersionHadDroppedGoesOnAsItWasKept)
{
    LiveGame live(Player(), [](PlayerGame &game) {
        game.preferences.SetText("ActivityTreasureHunting",
                                 R"({"totalRounds":5,"ActivityEndTime":1768608000,"CurrentProgress":2,"isSayGoodBye":true})");
        // The older record is JSON text inside JSON, hence the escaped quotes. Its id equals the
        // end time of the current record, which marks both as the same run. The line break in the
        // middle falls between two tokens, where JSON allows it.
        game.preferences.SetText("ActivityTreasureHuntingPast", R"([{"id":"1768608000","record":
            "{\"totalRounds\":5,\"ActivityEndTime\":1768608000,\"CurrentProgress\":7,\"rewardInfos\":[0]}"}])");
    });
    live.game.Pass(2);
    // The kept record wins over the running one, with 7 hammers instead of 2, and brings its box
    // along.
    EXPECT_EQ(Hunt().CurrentProgress, 7);
    EXPECT_EQ(Hunt().GetBoxNotClaimed(), 1);
}

struct DigScreen : ServerPlayTest
{
    static constexpr UISortingOrder dig = TreasureHuntingUI_UIView;

    explicit DigScreen(int level = 40)
        : ServerPlayTest({.level = level, .now = Noon(2026, 1, firstPeriod), .activities = {ActivityType::TreasureHunting}})
    {
    }
    gui::Object &OnDig(const std::string &path) { return Part(dig, "Com_TreasureHunting." + path); }
    void TapCell(int cell) { hand.Tap(OnDig(Format("MapCom.lIS.{0}", cell))); }
    void Open()
    {
        auto &buttons = GameEntry::UIManager().GetShowingUI<class MainMenu_UIView>()->Middle().buttons;
        gui::Object *button = buttons.GetButtonByType(ActivityType::TreasureHunting);
        ASSERT_TRUE(button);
        hand.Tap(*button);
        // The window needs this time to open before its cells can be tapped.
        game.Pass(2.2);
    }
    void KillAndOpen()
    {
        ASSERT_TRUE(Restart());
        ReturnHome();
        Open();
    }
    void StartAfterTheGuide(int hammers)
    {
        ASSERT_TRUE(game.Start());
        ReturnHome(); // follows the arrow and the guide
        ASSERT_TRUE(Hunt().isGuild);
        // Set only after the guide, because the guide digs with the hammers the player starts
        // with.
        Hunt().CurrentProgress = hammers;
        Hunt().SynchronousProgress();
        Open();
    }
};

TEST_F(DigScreen, TheGuideDigsUpOneGemAndExplainsHammersAndBoxes)
{
    ASSERT_TRUE(game.Start());
    ReturnHome(dig);
    game.Pass(1.5);
    hand.TakePicture("dig-guide-1");
    // The guide offers the last gem of the list, so a tap on the first one must not cost a hammer.
    TapCell(Hunt().gemInfos.front().Areas[0]);
    EXPECT_EQ(Hunt().CurrentProgress, 2) << "only the offered cell can be dug";
    // The offered gem has as many cells as the player has hammers, two, which is why none is left
    // for the attempt at the end of this test.
    for(const int cell : Hunt().gemInfos.back().Areas)
    {
        TapCell(cell);
        game.Pass(0.7);
    }
    hand.TakePicture("dig-guide-2");
    game.Pass(1.5);
    EXPECT_TRUE(Hunt().gemInfos.back().isComplete);
    // Two explanations follow one another, and a tap anywhere leads on. After the second the guide
    // is finished and the rules open.
    for(const char *picture : {"dig-guide-3", "dig-guide-4"})
    {
        hand.TakePicture(picture);
        hand.Tap({540, 1000});
        game.Pass(0.5);
    }
    EXPECT_TRUE(Hunt().isGuild && Shows(TreasureHuntingDescriptionUI_UIView));
    game.Pass(0.3);
    hand.TakePicture("dig-rules");
    hand.Tap({540, 1000});
    game.Pass(0.5);
    TapCell(CoveredGemCells()[0]);
    EXPECT_TRUE(Shows(TipUI_UIView)) << "no hammer is left";
    // Round 1 still has 9 gem cells covered, so the tap without a hammer has dug nothing.
    EXPECT_EQ(Hunt().RoundGemArea, 9);
}

TEST_F(DigScreen, FiveRoundsAreDugWithQuickTapsAndEveryBoxPaysOnce)
{
    StartAfterTheGuide(100);
    // Closes the window and opens it once more, so that the run is played in a window that was not
    // the first.
    hand.Press(Key::Escape);
    game.Pass(0.5);
    ASSERT_FALSE(Shows(dig));
    Open();
    const int coins = Coins();
    hand.Tap(OnDig("ProgressCom.n1.n1"));
    game.Pass(0.5);
    hand.TakePicture("dig-box-tip");
    for(int round = 1; round <= 5; ++round)
    {
        if(!Shows(dig))
            Open();
        ASSERT_EQ(Hunt().Rounds, round);
        // The loop walks through a list made before the first tap, and the cells are tapped
        // without any wait, faster than their animations.
        for(const int cell : CoveredGemCells())
        {
            TapCell(cell);
            if(Hunt().RoundGemArea == 3)
                hand.TakePicture(Format("dig-round-{0}", round));
        }
        ASSERT_EQ(Hunt().RoundGemArea, 0);
        const std::string open = Format("ProgressCom.n{0}.OpenBrn", round);
        // The button of the box comes on screen only after the last gem, so it has to be awaited
        // before its position is read.
        ASSERT_TRUE(WaitFor([&] { return OnDig(open).OnScreen(); }));
        game.Pass(round == 5 ? 1.3 : 0.8);
        hand.TakePicture(Format("dig-done-{0}", round));
        EXPECT_EQ(Shows(TreasureHuntingEffUI_UIView) != nullptr, round == 5) << "fireworks follow the last round only";
        // The fireworks lie over the window after round 5 and would take the taps meant for the
        // box.
        ASSERT_TRUE(WaitFor([&] { return !Shows(TreasureHuntingEffUI_UIView); }));
        game.Pass(1);
        const Vec2 button = OnDig(open).Center();
        // Two taps on one spot, to show that a hurried finger claims the box once. The sum of
        // coins after the loop would reveal a second payment.
        hand.Tap(button);
        hand.Tap(button);
        game.Pass(0.5);
        hand.TakePicture(Format("dig-claim-{0}", round));
        game.Pass(5.5);
        if(!Shows(dig)) // the box held cards
            ReturnHome();
    }
    EXPECT_EQ(Coins(), coins + CoinsOfAllBoxes());
    EXPECT_FALSE(Hunt().ActivityCanShow());
}

TEST_F(DigScreen, AGuideKilledAfterEachDigGoesOnWhereItWas)
{
    ASSERT_TRUE(game.Start());
    // The cells are copied, because Restart replaces the game that holds them while the loop is
    // still running.
    for(const int cell : std::vector(Hunt().gemInfos.back().Areas))
    {
        ReturnHome(dig);
        game.Pass(1.5);
        TapCell(cell);
        // No time passes between tap and restart, so the dig has to be saved at once and not when
        // its animation ends.
        ASSERT_TRUE(Restart());
        EXPECT_TRUE(Hunt().GetMapLatticeInfo(cell));
    }
    ReturnHome();
    EXPECT_TRUE(Hunt().isGuild && Hunt().gemInfos.back().isComplete);
    EXPECT_EQ(Hunt().RoundGemArea, 9);
}

// Killed after every third dig of the first round and after the last dig of the others, each time in a different animation.
TEST_F(DigScreen, KilledAfterADigOrAClaimItOpensAgainAndEveryBoxPaysOnce)
{
    StartAfterTheGuide(100);
    const int coins = Coins();
    for(int round = 1; round <= 5; ++round)
    {
        ASSERT_EQ(Hunt().Rounds, round);
        for(const int cell : CoveredGemCells())
        {
            // Both are read before the tap. In round 1 the cells left run from 9 down to 1, so the
            // game is killed at 9, 6, 3 and 1.
            const int hammers = Hunt().CurrentProgress, left = Hunt().RoundGemArea;
            TapCell(cell);
            if((round == 1 && left % 3 == 0) || left == 1)
            {
                // After the last dig the wait grows with the round: 0, 0.9, 1.8, 2.7 and 3.6
                // seconds. Each kill thus meets a later moment of what follows the last gem.
                game.Pass(left == 1 ? (round - 1) * 0.9 : 0);
                // A failed ASSERT inside a helper only leaves that helper. This wrapper makes it
                // end the test as well.
                ASSERT_NO_FATAL_FAILURE(KillAndOpen());
            }
            // Exactly one hammer is gone, whether or not the game was killed in between: the dig
            // is neither lost nor paid for twice.
            ASSERT_EQ(Hunt().CurrentProgress, hammers - 1);
        }
        hand.Tap(OnDig(Format("ProgressCom.n{0}.OpenBrn", round)));
        // After the fifth box the run is over and the home page has no button to open it with, so
        // the game is only restarted below.
        if(round < 5)
        {
            ASSERT_NO_FATAL_FAILURE(KillAndOpen());
        }
    }
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Coins(), coins + CoinsOfAllBoxes());
    EXPECT_FALSE(Hunt().ActivityCanShow());
}

TEST_F(DigScreen, TheFarewellComesBackAfterABoxOfCards)
{
    StartAfterTheGuide(0);
    const auto holdsCards = [](int round) {
        const RewardCounts rewards = GetRewardTypeCnt(Hunt().GetReward(round).value());
        return std::ranges::any_of(rewards, IsCardPack, &RewardCounts::value_type::first);
    };
    // Searches from the last box downwards and stops at 2, because box 1 is needed as the other
    // one waiting. If box 2 holds no cards either, the assertion ends the test.
    int round = 5;
    while(round > 2 && !holdsCards(round))
        --round;
    ASSERT_TRUE(holdsCards(round));
    Hunt().SetBoxState(0, ActivityTreasureHunting::claimable);
    Hunt().SetBoxState(round - 1, ActivityTreasureHunting::claimable);
    // Eight days later the period is over, so the window now comes up by itself with the two
    // unclaimed boxes.
    ASSERT_TRUE(RestartAt(game.device.utc + 8 * 86400));
    ReturnHome(dig);
    game.Pass(1.5);
    hand.Tap(OnDig(Format("ProgressCom.n{0}.OpenBrn", round)));
    // A box of cards closes the window to make room for drawing them. The farewell must return
    // afterwards, as box 1 is still unclaimed.
    ASSERT_TRUE(WaitFor([&] { return !Shows(dig); }));
    EXPECT_TRUE(Shows(CardDrewUI_UIView));
    ReturnHome(dig);
    EXPECT_EQ(Hunt().GetBoxNotClaimed(), 1);
}

TEST_F(DigScreen, AfterTheEndLeftoversAreShownOnceAndClosingWarnsFirst)
{
    // The single hammer is the leftover that makes the farewell worth showing.
    StartAfterTheGuide(1);
    ReturnHome();
    game.device.Pass(8 * 86400);
    game.Pass(2);
    WinLevel(dig);
    game.Pass(1.5);
    hand.Press(Key::Escape); // gives up nothing, and does not count as the tap that is warned
    game.Pass(0.5);
    // The first tap on the button only warns, so the window must still be there. The second one
    // really closes it.
    hand.Tap(OnDig("CloseBtn"));
    game.Pass(0.5);
    hand.TakePicture("dig-farewell");
    ASSERT_TRUE(Shows(dig));
    hand.Tap(OnDig("CloseBtn"));
    game.Pass(0.5);
    // All three have to be over: the window, the farewell and the leftover hammer.
    EXPECT_FALSE(Shows(dig) || Hunt().IsSayGoodBye() || Hunt().CurrentProgress);
}

struct DigPreview : DigScreen
{
    // Low enough that the hunt is still locked, so its preview is shown instead of the map.
    DigPreview() : DigScreen(28) {}
};

TEST_F(DigPreview, NamesTheUnlockLevelAndLeadsToTheNextLevel)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    Hunt().PopWindow();
    game.Pass(0.6);
    hand.TakePicture("dig-preview");
    Press(PreviewTreasureHuntingUI_UIView, "PreviewCom.Btn_Start");
    EXPECT_TRUE(Shows(GainUI_UIView));
}
