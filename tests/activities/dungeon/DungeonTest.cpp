/*
 * Plays a dungeon season through taps, clock jumps and restarts, and compares windows, coins and
 * the activity's record with what should be there. DungeonTest starts the game before each test
 * body and waits for the greeting, so its tests begin with that window open. The common path leads
 * through EnterMap to the map, through StartLevel into a level, and out again by ClearLevel or
 * GiveUp. Where only the progress matters, PassLevels writes it straight into the activity.
 * Expected coins are worked out before a chest is paid, so a double or lost payment shows as a
 * difference.
 */
#include "activities/core/ActivityManager.h"
#include "activities/dungeon/ActivityDungeon.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/Keys.h"
#include "engine/gui/List.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/ServerPlayTest.h"
#include "tests/support/StandInActivity.h"
#include "ui/GUIDungeon/UI_DungeonPopUICom.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/PopupQueue.h"
#include <fstream>
#include <nlohmann/json.hpp>

// The first dungeon runs from 19 to 26 January 2026; the next begins on 16 February.
struct DungeonTest : ServerPlayTest
{
    // The chest window is not the dungeon's alone: the home screen opens the same one for the star
    // chest. A dungeon chest still due after its season comes in lateChest instead.
    static constexpr UISortingOrder map = UISortingOrder::DungeonUI_UIView, greeting = UISortingOrder::DungeonPopUI_UIView,
                                    beforeLevel = UISortingOrder::DungeonPlayPopUI_UIView,
                                    gate = UISortingOrder::DungeonChangeSceneUI_UIView, chest = UISortingOrder::OpenChestUI_UIView,
                                    survey = UISortingOrder::DungeonFeedbackUI_UIView, thanks = UISortingOrder::DungeonTanksUI_UIView,
                                    lateChest = UISortingOrder::FullSCreenRewardUI_UIView, rules = UISortingOrder::DungeonTipUI_UIView;

    explicit DungeonTest(int level = 45, std::set<ActivityType> activities = {ActivityType::ActivityDungeon})
        : ServerPlayTest({.level = level, .now = Noon(2026, 1, 20), .activities = std::move(activities)})
    {
    }
    void SetUp() override
    {
        // A fatal failure in SetUp keeps the test body from running, so no body has to check for
        // the greeting first.
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(Appears(greeting));
    }

    static ActivityDungeon &Dungeon() { return GameEntry::DataManager().Get<ActivityDungeon>(); }
    // Coins that were won but not yet booked wait in CoinGet. Adding both keeps the total the same
    // when they move over to GoldCnt, so a test need not know when that happens.
    static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt + GameEntry::DataManager().RewardGetData.CoinGet; }
    // The index counts chests from 0, not levels: the chest after level 3 has index 0.
    static int CoinsOfChest(int index) { return GameEntry::ConfigManager().rewardSetInfoDic[Dungeon().GetRewardId(index)].GoldCnt; }
    // Dereferenced without a check, so the main menu has to be showing.
    static MainMenu_UIView &Home() { return *GameEntry::UIManager().GetShowingUI<MainMenu_UIView>(); }
    static auto *HomeButton() { return Home().Middle().buttons.GetButtonByType(ActivityType::ActivityDungeon); }
    auto &Greeting() { return static_cast<GUIDungeon::UI_DungeonPopUICom &>(Part(greeting, "DungeonPopUICom")); }
    gui::Object &OnMap(const std::string &name) { return *static_cast<gui::List &>(Part(map, "DungeonUILoader")).RowAt(0)->Find(name); }

    // The result is taken before the extra 0.8 passes. It says that the window came up within the
    // wait, not that it is still there afterwards.
    bool Appears(UISortingOrder window)
    {
        const bool shows = WaitFor([&] { return Shows(window); }, 40);
        game.Pass(0.8);
        return shows;
    }
    // A map that is merely showing may still hold an InputShield or lie under the gate, so the
    // tests wait for this before they tap its buttons.
    bool MapRests() { return Shows(map) && !Shows(map)->GetRootGcom()->Find("InputShield") && !Shows(gate); }
    bool HomeRests()
    {
        return WaitFor([&] { return !ActivityDungeon::IsDungeonUiOpened() && !Home().Popups().Running(); });
    }
    // Taps until the window has gone, so callers need not know how many taps it takes. It gives up
    // after 40 taps, 20 of game time, and the assertion reports a window that stays.
    void TapThrough(UISortingOrder window)
    {
        for(int tap = 0; tap < 40 && Shows(window); ++tap)
        {
            hand.Tap(Vec2{540, 1800});
            game.Pass(0.5);
        }
        ASSERT_FALSE(Shows(window));
    }
    void EnterMap()
    {
        hand.Tap(Greeting().m_PlayBtn);
        ASSERT_TRUE(WaitFor([&] { return MapRests(); }));
    }
    void PressPlay()
    {
        Press(beforeLevel, "DungeonPlayPopUICom.PlayBtn");
        ASSERT_TRUE(WaitFor([&] { return !Shows(beforeLevel) && !Shows(gate) && Levels().CanPropClick(); }));
    }
    // A failed ASSERT in here leaves only this helper, not the test. Callers that go on to use the
    // level wrap the call in ASSERT_NO_FATAL_FAILURE.
    void StartLevel(int number)
    {
        hand.Tap(OnMap(Format("PlayBtn{0}", number)));
        ASSERT_TRUE(Appears(beforeLevel));
        PressPlay();
    }
    // Returns right after the press. The window before the level comes up again next, and the
    // caller has to wait for it.
    void GiveUp()
    {
        FailLevel();
        ASSERT_TRUE(Appears(UISortingOrder::LevelFailedUIWin_UIView));
        game.Pass(1);
        Press(UISortingOrder::LevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
    }
    // As if the player had won these levels and seen them on the map.
    static void PassLevels(int count)
    {
        for(int level = 0; level < count; ++level)
            Dungeon().PassedLevel();
        // Marks the wins as already seen on the map. Leaving this out for one more PassedLevel is
        // how the tests get a chest that is due: PassLevels(2) and one more win reach level 3,
        // where chest 0 stands.
        Dungeon().SnycCurentToShowing();
    }
    // Goes through the whole log, one JSON object per line, and lets later matches overwrite
    // earlier ones. If the event was not written, the result is a null value, and a look-up in it
    // fails the comparison instead of throwing.
    nlohmann::json LastEvent(const std::string &name)
    {
        nlohmann::json found;
        std::ifstream file(saveFolder / "analytics.jsonl");
        for(std::string line; std::getline(file, line);)
            if(const auto event = nlohmann::json::parse(line); event["name"] == name)
                found = event["properties"];
        return found;
    }
    void ExpectCleanNextSeason()
    {
        // RelaunchAt leaves the start to the caller, so the popup steps to skip can be set before
        // the game runs.
        RelaunchAt(Noon(2026, 2, 17));
        PopupQueue::skippedSteps.insert(PopupOrder::ReturningPlayer); // its gift would change the coins
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(Appears(greeting));
        EXPECT_EQ(Greeting().m_LookType.PageName(), "start");
        EXPECT_EQ(Dungeon().GetLevelCount(), 12);
        EXPECT_EQ(Dungeon().GetPassedLevelNum(), 0);
        EXPECT_TRUE(Dungeon().Data().rewardedLevels.empty());
        EXPECT_FALSE(Dungeon().Data().isAfterFiveLevelPopFeedbackUI);
    }
};

TEST_F(DungeonTest, IsPlayedToItsEndAndTheNextSeasonStartsClean)
{
    hand.TakePicture("dungeon-greeting");
    int expected = Coins();
    EnterMap();
    EXPECT_EQ(LastEvent("instance_in")["instance_reason"], "副本开始弹窗");
    hand.Tap(OnMap("PlayBtn2"));
    game.Pass(0.5);
    EXPECT_FALSE(Shows(beforeLevel)) << "it lies ahead";

    for(int level = 1; level <= 12; ++level)
    {
        SCOPED_TRACE(level);
        ASSERT_NO_FATAL_FAILURE(StartLevel(level));
        ClearLevel();
        // Each first win pays 5 coins. Over the season that makes 60, plus the chests after levels
        // 3, 6, 9 and 12.
        expected += 5;
        ASSERT_TRUE(WaitFor([&] { return Shows(map) && !Shows(gate); }));
        if(level % 3 == 0)
        {
            ASSERT_TRUE(Appears(chest));
            expected += CoinsOfChest(level / 3 - 1);
            TapThrough(chest);
        }
        ASSERT_TRUE(WaitFor([&] { return MapRests(); }));
        game.Pass(0.6);
        EXPECT_FALSE(Shows(map)->GetRootGcom()->Find("DungeonRewardFlyCom")) << "it would take the taps on the map";
        // Checked both ways: the survey must come after level 5 and after no other level.
        ASSERT_EQ(Shows(survey) != nullptr, level == 5);
        if(level == 5)
        {
            Press(survey, "DungeonFeedbackUICom.CloseBtn");
            game.Pass(0.5);
        }
        if(level == 4 || level == 12)
            hand.TakePicture(Format("dungeon-map-{0}", level));
        // GoldCnt alone, not Coins(): by now the coins must be booked, not just noted as won.
        EXPECT_EQ(GameEntry::DataManager().PlayerGameData.GoldCnt, expected);
    }
    EXPECT_TRUE(Dungeon().IsGetAllReward());
    EXPECT_FALSE(Dungeon().IsNeedAnimation());
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 5);

    ASSERT_NO_FATAL_FAILURE(StartLevel(12)); // a replay pays nothing
    ClearLevel();
    ASSERT_TRUE(WaitFor([&] { return MapRests(); }));
    EXPECT_EQ(Coins(), expected);

    SkipTo(Noon(2026, 1, 26)); // it ends under the open map
    // The same window serves as the farewell. It replaces the open map, and its play button then
    // leads home instead of into the dungeon.
    ASSERT_TRUE(Appears(greeting));
    EXPECT_FALSE(Shows(map));
    hand.TakePicture("dungeon-farewell");
    hand.Tap(Greeting().m_PlayBtn);
    ASSERT_TRUE(HomeRests());
    EXPECT_TRUE(Dungeon().Data().finished);
    EXPECT_FALSE(HomeButton());

    ExpectCleanNextSeason();
    EXPECT_EQ(Coins(), expected);
}

TEST_F(DungeonTest, ALostLevelIsTriedAgainOrLeftForTheMap)
{
    EnterMap();
    server.reset(); // the season goes on without it
    // With this set, starting a level takes a heart, so the hearts count the starts: 4 are left
    // after the first and 3 after the retry.
    Dungeon().Data().costHeart = true;
    hand.Tap(OnMap("PlayBtn1"));
    ASSERT_TRUE(Appears(beforeLevel));
    hand.TakePicture("dungeon-before-level");
    // The second press follows at once. If it started another level, the hearts below would be 3
    // and not 4.
    Press(beforeLevel, "DungeonPlayPopUICom.PlayBtn");
    Press(beforeLevel, "DungeonPlayPopUICom.PlayBtn");
    ASSERT_TRUE(WaitFor([&] { return Levels().GetLevel() != nullptr; }));
    hand.TakePicture("dungeon-gate");
    game.Pass(0.45);
    hand.TakePicture("dungeon-gate-opening");
    ASSERT_TRUE(WaitFor([&] { return !Shows(gate) && Levels().CanPropClick(); }));
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 4) << "a double tap starts one level";

    GiveUp();
    ASSERT_TRUE(Appears(beforeLevel));
    PressPlay();
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 3);
    GiveUp();
    ASSERT_TRUE(Appears(beforeLevel));
    Press(beforeLevel, "DungeonPlayPopUICom.CloseBtn");
    ASSERT_TRUE(WaitFor([&] { return MapRests(); }));
    EXPECT_EQ(Dungeon().GetPassedLevelNum(), 0);

    // With no heart left, the play button has to open the purchase of lives instead of a level.
    while(GameEntry::DataManager().PlayerHpData.hp > 0)
        GameEntry::DataManager().PlayerHpData.CostHp();
    hand.Tap(OnMap("PlayBtn1"));
    ASSERT_TRUE(Appears(beforeLevel));
    Press(beforeLevel, "DungeonPlayPopUICom.PlayBtn");
    EXPECT_TRUE(Appears(UISortingOrder::PurchaseLivesUIWin_UIView));
    EXPECT_FALSE(Shows(beforeLevel) || Levels().GetLevel());
}

TEST_F(DungeonTest, DeclinedLivesLeadHomeByWayOfAnOfferThatCanBeClosed)
{
    constexpr UISortingOrder lives = UISortingOrder::PurchaseLivesUIWin_UIView, offer = UISortingOrder::RemoveAdWin_UIView;
    const StandInSeller seller(ActivityType::LimitedGifts, offer);
    DataManager &data = GameEntry::DataManager();
    Dungeon().Data().costHeart = true;
    EnterMap();
    Home().Middle().LastGameStateUseByLimitGift = true; // there is no pause before its next window
    // Gives the home screen a chest of its own to show, which must wait until the offer is closed.
    data.RewardGetData.Set(&RewardGetData::StarChestCnt, 200);
    while(data.PlayerHpData.hp > 0)
        data.PlayerHpData.CostHp();
    hand.Tap(OnMap("PlayBtn1"));
    ASSERT_TRUE(Appears(beforeLevel));
    Press(beforeLevel, "DungeonPlayPopUICom.PlayBtn");
    ASSERT_TRUE(Appears(lives));
    Press(lives, "PurchaseLivesCom.Btn_Cancel");
    ASSERT_TRUE(Appears(offer));
    game.Pass(2);
    EXPECT_FALSE(Shows(map) || Shows(chest));
    hand.Press(Key::Escape);
    ASSERT_TRUE(Appears(chest)) << "what the home screen has to show follows";
    EXPECT_FALSE(Shows(offer));
    TapThrough(chest);
    // An input lock left over from this chain of windows would keep the home screen from taking
    // taps.
    EXPECT_TRUE(HomeRests() && !gui::InputLock::Held());
}

TEST_F(DungeonTest, AChestThatWasWonBeforeAKillIsPaidOnce)
{
    EnterMap();
    PassLevels(2);
    Dungeon().PassedLevel();
    const int expected = Coins() + CoinsOfChest(0);
    game.Pass(0.1);
    // In the first round the chest is due, and its coins already count while its window shows. The
    // next restart cuts that window short, and the second round must find the map at rest with the
    // same total.
    for(const bool isDue : {true, false}) // the second kill comes while the chest's window shows
    {
        ASSERT_TRUE(Restart());
        ASSERT_TRUE(HomeRests());
        game.Pass(1);
        ASSERT_TRUE(HomeButton());
        hand.Tap(*HomeButton());
        ASSERT_TRUE(isDue ? Appears(chest) : WaitFor([&] { return MapRests(); }));
        EXPECT_EQ(Coins(), expected);
    }
    EXPECT_FALSE(Dungeon().IsNeedAnimation());
}

TEST_F(DungeonTest, ASeasonThatEndedWhileTheGameWasClosedIsSettledOnce)
{
    EnterMap();
    PassLevels(2);
    Dungeon().PassedLevel();
    const int expected = Coins() + CoinsOfChest(0);
    game.Pass(0.1);
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 28)));
    // The season is over, so the chest is not handed out on the map but after the start, and
    // before the farewell.
    ASSERT_TRUE(Appears(lateChest));
    TapThrough(lateChest);
    ASSERT_TRUE(Appears(greeting));
    EXPECT_EQ(Greeting().m_LookType.PageName(), "closed");

    ExpectCleanNextSeason(); // killed during the farewell, before the period was finished
    EXPECT_EQ(Coins(), expected);
}

TEST_F(DungeonTest, ADueChestIsPaidWhenTheGameIsNextStartedInALaterSeason)
{
    PassLevels(2);
    Dungeon().PassedLevel();
    const int expected = Coins() + CoinsOfChest(0);
    game.Pass(0.1);
    // Jumps from the first dungeon straight into the second. The old season gets no farewell, but
    // its chest must still be paid, and before the new greeting.
    RelaunchAt(Noon(2026, 2, 17));
    PopupQueue::skippedSteps.insert(PopupOrder::ReturningPlayer);
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(Appears(lateChest));
    TapThrough(lateChest);
    ASSERT_TRUE(Appears(greeting));
    EXPECT_EQ(Greeting().m_LookType.PageName(), "start") << "it is too late for a farewell";
    EXPECT_EQ(Dungeon().GetPassedLevelNum(), 0);
    EXPECT_EQ(Coins(), expected);
}

TEST_F(DungeonTest, OnlyAnOldSaveOfTheSameDungeonIsTakenOver)
{
    const int id = Dungeon().dungeonInfoId();
    // The foreign save comes first: it must give no progress and its text must stay stored. The
    // matching one gives its one passed level and is then emptied, so it cannot be taken over
    // again.
    for(const int savedId : {id + 1, id})
    {
        const ActivityTimeInfo window = {ActivityType::ActivityDungeon, std::int64_t(Noon(2026, 1, 19)), std::int64_t(Noon(2026, 1, 26))};
        OldActivityDungeonData old;
        old.dungeonInfoId = savedId;
        old.currentLevelPassed.assign(12, false);
        old.currentLevelPassed[0] = true;
        SaveJson(PlayerSettingEnum::ActivityTimeInfos, std::vector{window});
        SaveJson(PlayerSettingEnum::ActivityDungeon, old);
        game.Pass(0.1);
        ASSERT_TRUE(Restart());
        ASSERT_TRUE(Appears(greeting));
        EXPECT_EQ(Dungeon().GetPassedLevelNum(), savedId == id ? 1 : 0);
        EXPECT_EQ(ReadText(PlayerSettingEnum::ActivityDungeon).empty(), savedId == id);
    }
}

TEST_F(DungeonTest, ALevelWonAfterTheEndCountsAndTheSurveyIsSent)
{
    PassLevels(2);
    EnterMap();
    ASSERT_NO_FATAL_FAILURE(StartLevel(3));
    // Worked out inside the level, before the season ends: 5 for the win and the first chest,
    // which level 3 earns.
    const int expected = Coins() + 5 + CoinsOfChest(0);
    SkipTo(Noon(2026, 1, 26));
    ClearLevel();
    ASSERT_TRUE(Appears(chest));
    TapThrough(chest);
    // Only three levels are won, so the survey comes here because the season is over, not because
    // of level 5.
    ASSERT_TRUE(Appears(survey));
    // The second question gets 3 stars and then 1. The later tap replaces the earlier one, so
    // score_hard is 1.
    for(const char *part : {"StarCom1.Star4", "StarCom2.Star3", "StarCom2.Star1", "InputCom1.InputText"})
        Press(survey, std::string("DungeonFeedbackUICom.") + part);
    // Of the 300 characters only 200 may reach the event.
    hand.Type(std::string(300, 'a'));
    game.Pass(0.3);
    hand.TakePicture("dungeon-survey");
    Press(survey, "DungeonFeedbackUICom.PlayBtn");
    ASSERT_TRUE(Appears(thanks));
    hand.TakePicture("dungeon-thanks");
    auto answers = LastEvent("instance_rute");
    EXPECT_EQ(answers["if_submit"], true);
    EXPECT_EQ(answers["score_like"], 4);
    EXPECT_EQ(answers["score_hard"], 1);
    EXPECT_EQ(answers["change_to"], std::string(200, 'a'));

    game.Pass(3);
    EXPECT_FALSE(Shows(greeting)) << "the farewell waits for the thanks";
    Press(thanks, "UICom.PlayBtn");
    ASSERT_TRUE(Appears(greeting));
    hand.Tap(Greeting().m_CloseBtn);
    ASSERT_TRUE(HomeRests());
    EXPECT_TRUE(Dungeon().Data().finished);
    EXPECT_EQ(Coins(), expected);
}

TEST_F(DungeonTest, ASeasonThatEndsUnderTheRetryWindowLeadsToTheFarewell)
{
    EnterMap();
    ASSERT_NO_FATAL_FAILURE(StartLevel(1));
    GiveUp();
    ASSERT_TRUE(Appears(beforeLevel));
    // The player stands between two tries here. The farewell has to replace the retry window and
    // leave no map or level behind it.
    SkipTo(Noon(2026, 1, 26));
    ASSERT_TRUE(Appears(greeting));
    EXPECT_EQ(Greeting().m_LookType.PageName(), "closed");
    EXPECT_FALSE(Shows(beforeLevel) || Shows(map) || Levels().GetLevel());
}

TEST_F(DungeonTest, EveryThemeAndLengthHasItsMap)
{
    auto &row = const_cast<DungeonInfo &>(Dungeon().GetCurentDungeonInfo());
    EnterMap();
    Press(map, "TipBtn");
    ASSERT_TRUE(Appears(rules));
    hand.TakePicture("dungeon-rules");
    TapThrough(rules);

    const struct
    {
        int theme, levels, autoUI;
    } cases[] = {{2, 10, 0}, {3, 7, 1}, {4, 14, 0}, {5, 16, 1}};
    // Each round starts with the map open, from EnterMap or from the round before, and closes it
    // before the row is changed.
    for(const auto &one : cases)
    {
        SCOPED_TRACE(one.theme);
        Press(map, "CloseBtn");
        EXPECT_EQ(Home().Middle().page.m_Main.m_Play.PageName(), "rests") << "already while the map fades away";
        ASSERT_TRUE(HomeRests());
        row.lookType = row.lookTrueType = one.theme;
        row.levelEndId = one.levels;
        row.autoUI = one.autoUI;
        row.rewardLevel = {5, one.levels};
        // Makes the activity take up the changed row, which has to be complete by then.
        Dungeon().OnActivityUpdate();
        EXPECT_EQ(Dungeon().GetPassedLevelNum(), 0) << "another length restarts the chain";
        // Three seen wins stay below the first chest, now at level 5, so none is due when the map
        // opens.
        PassLevels(3);
        hand.Tap(*HomeButton());
        ASSERT_TRUE(WaitFor([&] { return MapRests(); }));
        game.Pass(0.5);
        EXPECT_LT(OnMap(Format("PlayBtn{0}", one.levels)).Y(), OnMap(Format("PlayBtn{0}", one.levels - 1)).Y());
        hand.Tap(OnMap("RewardBtn1"));
        game.Pass(0.4);
        hand.TakePicture(Format("dungeon-theme-{0}", one.theme));
        Press(map, "TipBtn");
        ASSERT_TRUE(Appears(rules));
        hand.TakePicture(Format("dungeon-rules-{0}", one.theme));
        TapThrough(rules);
    }
}

TEST_F(DungeonTest, ItsOwnFailureWindowRevivesForCoins)
{
    constexpr UISortingOrder failed = UISortingOrder::DungeonFailedUI_UIView;
    EnterMap();
    ASSERT_NO_FATAL_FAILURE(StartLevel(1));
    GameEntry::DataManager().PlayerGameData.AddGold(1000);
    Levels().GetLevel()->Fail(FailedType::out_of_time);
    ASSERT_TRUE(Appears(UISortingOrder::LevelFailedUIWin_UIView));
    // Losing opens the common failure window. It is swapped by hand for the dungeon's own, with
    // the same reason of failure.
    GameEntry::UIManager().CloseUI(UISortingOrder::LevelFailedUIWin_UIView);
    GameEntry::UIManager().OpenUI(failed, FailedType::out_of_time);
    game.Pass(1.6);
    EXPECT_FALSE(Part(failed, "LevelFailedCom.Com_Box").OnScreen());
    Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    ASSERT_TRUE(WaitFor([&] { return !Shows(failed) && Levels().CanPropClick(); }));
    EXPECT_EQ(LastEvent("coin_consume")["change_reason"], "超时复活-副本");
}

struct DungeonWithPassTest : DungeonTest
{
    // Runs before SetUp starts the game, so the windows of the pass are already skipped when the
    // greeting is awaited.
    DungeonWithPassTest() : DungeonTest(45, {ActivityType::ActivityDungeon, ActivityType::BattlePass})
    {
        PopupQueue::skippedSteps.insert({PopupOrder::BattlePassEnd, PopupOrder::BattlePass});
    }
};

TEST_F(DungeonWithPassTest, TheMapBooksTheKeyOfAWonLevel)
{
    EnterMap();
    ASSERT_NO_FATAL_FAILURE(StartLevel(1));
    ClearLevel();
    // A reference, so the later checks read the live counters: 1 while the key is only noted, 0
    // once it has been booked.
    const RewardGetData &earned = GameEntry::DataManager().RewardGetData;
    ASSERT_TRUE(WaitFor([&] { return earned.BattlePassCnt == 1; }));
    ASSERT_TRUE(WaitFor([&] { return Shows(map) && !Shows(gate); }));
    game.Pass(0.55);
    hand.TakePicture("dungeon-earned");
    EXPECT_EQ(earned.BattlePassCnt, 0);
    EXPECT_EQ(earned.CoinGet, 0);
}

struct LockedDungeonTest : DungeonTest
{
    LockedDungeonTest() : DungeonTest(40) {}
};

TEST_F(LockedDungeonTest, IsPreviewedOnceADayAndEndsSilently)
{
    EXPECT_EQ(Greeting().m_Tip.GetText(), "The cellar door opens at level 41");
    hand.TakePicture("dungeon-locked");
    hand.Tap(Greeting().m_PlayBtn);
    EXPECT_TRUE(Appears(UISortingOrder::GainUI_UIView));
    // Same day, so no greeting; the next day brings it once more. After the end on the 26th the
    // season is finished without a farewell for a player who was still locked out.
    ASSERT_TRUE(Restart());
    EXPECT_TRUE(HomeRests());
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 21)));
    EXPECT_TRUE(Appears(greeting));
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 27)));
    EXPECT_TRUE(WaitFor([&] { return Dungeon().Data().finished; }));
    EXPECT_FALSE(Shows(greeting));
}

TEST(DungeonRecord, IsClampedWhenItIsDamaged)
{
    ActivityDungeonServerData record;
    Json::Read(R"({"currentLevelPassed":[true,false,false],"showingLevelPassed":[true,true],"rewardedLevels":[0,1,9],
                   "currentSelectLevelIndex":7})",
               record);
    // The three entries of currentLevelPassed set the measure. showingLevelPassed has only two and
    // is replaced by them, of the rewarded levels 0, 1 and 9 only 1 lies within 1 to 3, and the
    // selected index 7 drops to 2, the last one.
    record.Clamp();
    EXPECT_EQ(record.showingLevelPassed, record.currentLevelPassed);
    EXPECT_EQ(record.rewardedLevels, std::vector{1});
    EXPECT_EQ(record.currentSelectLevelIndex, 2);
}
