/*
 * Two long scenarios are played here by taps, each checked against what the player should end up
 * with. The first takes a new player through two opening levels, a rescue, a loss and a change of
 * language within one run. The second restarts the game over three days on copies of its saved
 * files, killing it at awkward moments. Each run is a Sitting; the fixture tells a Ledger about
 * every present, win and purchase, and the Ledger works out from the tables what the wallet must
 * hold. An event has to reach the Ledger before the next Check, or the two sides differ.
 */
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/Activity_LevelChestInfo.h"
#include "data/tables/Activity_SignInInfo.h"
#include "data/tables/Activity_StarChestInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/common/AnimationController.h"

// Whole sessions of one player, played by touch only.

using enum UISortingOrder;

namespace
{
// One run of the game.
struct Sitting : PlayTest
{
    explicit Sitting(const TestGame::Options &options) : PlayTest(options) {}
    // Being concrete lets a test create a Sitting as a plain object, and replace it by another to
    // restart the game.
    void TestBody() override {}

    // Waits for the window, lets it open, and taps.
    void Answer(UISortingOrder screen, const std::string &path)
    {
        // An exception ends the whole test from inside a helper, where an ASSERT would only leave
        // the helper and let the later taps go on without their window.
        if(!WaitFor([&] { return Shows(screen); }))
            throw std::runtime_error(path + " does not come: " + hand.TakePicture("story"));
        game.Pass(2);
        Press(screen, path);
    }
    void LeaveLevel()
    {
        // Quitting takes two taps in the same window: the first asks, the second confirms.
        Press(GameStageUI_UIView, "PauseBtn");
        Answer(PauseUIWin_UIView, "PauseCom.Btn_Quit");
        Answer(PauseUIWin_UIView, "PauseCom.Btn_QuitConfirm");
        player.GoHome();
    }
    // The cast is unchecked, so this works only while the main menu is open and has a row of that
    // index.
    gui::Component &Page(int index) { return *static_cast<gui::List &>(Part(MainMenu_UIView, "MenuList")).RowAt(index); }
};

// These ask GameEntry on each call, so nothing read from an earlier run is kept across a restart.
PlayerGameData &Wallet() { return GameEntry::DataManager().PlayerGameData; }
PlayerHpData &Lives() { return GameEntry::DataManager().PlayerHpData; }
int NextLevel() { return GameEntry::DataManager().LevelData.levelIndex; }
}

TEST(Story, TheFirstSitting)
{
    // Declared before the run, so that errors while the game is created or torn down are counted
    // too.
    const Log::Watch log;
    Sitting first({.services = "ads=yes", .withGuides = true, .allPopups = true});
    first.player.EnterNextLevel();
    EXPECT_EQ(first.Levels().GetPlayLevelIndex(), 1) << "nothing stands before the first level";
    ASSERT_TRUE(first.player.PlayLevel());
    first.player.EnterNextLevel();
    // Taken inside the second level, so the later comparison covers just the rescue and the loss.
    const int coins = Wallet().GoldCnt;
    first.Lose();
    first.Answer(LevelFailedUIWin_UIView, "LevelFailedCom.NewPlayerLevelFailedUI.NewPlayerReviveBtn");
    // The level must accept play again before it can be lost a second time.
    ASSERT_TRUE(first.WaitFor([&] { return first.Levels().CanPropClick(); }));
    first.Lose();
    first.Answer(LevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
    first.player.GoHome();
    // Level 1 was won and level 2 given up, so level 2 is still next. Of the two losses only the
    // one given up costs a life: 5 - 1 = 4.
    EXPECT_EQ(NextLevel(), 2);
    EXPECT_EQ(Wallet().GoldCnt, coins) << "the first rescue is free";
    EXPECT_EQ(Lives().hp, 4);

    first.Answer(MainMenu_UIView, "Btn_Setting");
    first.Answer(SettingWin_UIView, "SettingCom.Btn_Language");
    first.game.Pass(1);
    // A reference cast throws if the part is no list. Row 2 must be German, which the check below
    // confirms.
    first.hand.Tap(*dynamic_cast<gui::List &>(first.Part(SettingWin_UIView, "SettingCom.List_Language")).RowAt(2));
    first.Answer(SettingWin_UIView, "SettingCom.Btn_LangClose");
    first.Answer(SettingWin_UIView, "SettingCom.Btn_SettingClose");
    first.game.Pass(1);
    EXPECT_EQ(GameEntry::LanguageData().CurLanguage(), Language::German);
    first.player.EnterNextLevel();
    EXPECT_TRUE(first.player.PlayLevel("story-german"));
    EXPECT_EQ(log.errors, 0) << log.text;
}

namespace
{
// What the player should own, computed from the tables and the events, independently of the game's records.
class Ledger
{
public:
    // Takes the present wallet as the opening balance, so a game must be running. A later call
    // would accept any earlier difference as correct. Check relies on the entries made here.
    void Open()
    {
        for(const auto &[type, owned] : counters)
            due[type] = Wallet().*owned;
    }
    void Earn(int rewardSet)
    {
        // Kinds of reward without a counter are summed as well, but Check does not compare them.
        for(const auto &[type, count] : GetRewardTypeCnt(Config().rewardSetInfoDic[rewardSet]))
            due[type] += count;
    }
    void Pay(int coins) { due[RewardType::GoldCnt] -= coins; }

    void NewDay()
    {
        // The number is raised before the lookup, so the first day reads row 1. Golden goods start
        // over each day, while star and level chests keep their progress.
        Earn(Config().activity_SignInInfo[++presents].RewardSetID);
        goldenGoods = {};
    }
    void Won(int level, int stars, int golden)
    {
        // Below the unlocking level a win adds nothing to that chest, not even progress. Golden
        // goods have no such limit here.
        if(level >= Config().GetActivityUnlockLevel(ActivityType::StarChest))
            Climb(starChest, stars, Config().activity_StarChestInoDic, &Activity_StarChestInfo::StarCnt);
        if(level >= Config().GetActivityUnlockLevel(ActivityType::LevelChect))
            Climb(levelChest, 1, Config().activity_LevelChestInoDic, &Activity_LevelChestInfo::levelCnt);
        Climb(goldenGoods, golden, Config().activity_CollectInfoDic, &Activity_CollectInfo::CollectCnt);
    }
    void WonAtTheFirstTry(int level)
    {
        // A nonzero value is the key of another row in the same table, and that row names the
        // reward set. Zero means no gift.
        if(const int gift = Config().levelInfoDic[level].refLevelInfoId)
            Earn(Config().levelInfoDic[gift].disposableLevelrewardID);
    }
    void Check(const char *when) const
    {
        for(const auto &[type, owned] : counters)
            EXPECT_EQ(Wallet().*owned, due.at(type)) << when << ", reward of kind " << int(type);
    }

    // The number of the last opened chest, and what has been gathered since towards the next one.
    struct Ladder
    {
        int opened = 0, progress = 0;
    } starChest, levelChest, goldenGoods;

private:
    static ConfigManager &Config() { return GameEntry::ConfigManager(); }
    template <class Table, class Row> void Climb(Ladder &ladder, int count, const Table &chests, int Row::*target)
    {
        // One win can open several chests, and the surplus carries over. If chests 1 and 2 need 10
        // and 20, progress 8 plus 25 gives 33: chest 1 leaves 23, chest 2 leaves 3, and opened is
        // 2.
        for(ladder.progress += count; ladder.progress >= chests[ladder.opened + 1].*target;)
        {
            const Row &chest = chests[++ladder.opened];
            ladder.progress -= chest.*target;
            Earn(chest.RewardSetID);
        }
    }

    // Pairs each compared reward kind with its wallet field, so Open and Check go through the same
    // list.
    static constexpr std::pair<RewardType, int PlayerGameData::*> counters[] = {
        {RewardType::GoldCnt, &PlayerGameData::GoldCnt},           {RewardType::TipCnt, &PlayerGameData::TipCnt},
        {RewardType::RevertCnt, &PlayerGameData::RevertCnt},       {RewardType::RefreshCnt, &PlayerGameData::RefreshCnt},
        {RewardType::StopTimeCnt, &PlayerGameData::StopTimeCnt},   {RewardType::AddOneTile, &PlayerGameData::AddOneTileCnt},
        {RewardType::AutoClearCnt, &PlayerGameData::AutoClearCnt}, {RewardType::PreAddOneTile, &PlayerGameData::PreAddOneTileCnt}};
    std::map<RewardType, int> due;
    int presents = 0;
};

struct ThreeDays : testing::Test
{
    static constexpr double hour = 3600, day = 24 * hour;
    static constexpr int welcomeBasket = 13; // the first thing in the shop

    // Starts with the files that the last run had written when it was killed.
    void Start(double after, const std::string &store = "yes")
    {
        // The copy is made while the old run still exists. Whatever that run writes on shutting
        // down lands in its own folder and is missing from the copy, as after a kill.
        auto next = std::make_unique<TemporaryFolder>();
        if(folder)
            std::filesystem::copy(folder->path, next->path, std::filesystem::copy_options::recursive);
        now.reset();
        // Only the first start picks level 6; later ones take their progress from the copied
        // files. The time counts from the default start, not from the previous run, so day + hour
        // comes one hour after day.
        now.emplace(TestGame::Options{.level = folder ? 1 : 6,
                                      .now = TestGame::Options().now + after,
                                      .services = "ads=yes store=" + store,
                                      .folder = next->path,
                                      .allPopups = true,
                                      .groups = 1 << 5}); // has the level chest
        // Replaced only now, when the old run is gone, so a folder outlives the run that uses it.
        folder = std::move(next);
        ASSERT_TRUE(now->game.Start());
    }
    // A lost level is retried.
    void WinALevel()
    {
        const int level = NextLevel();
        int losses = 0;
        // PlayLevel returns false for a loss. The window is then answered, the loss counted and
        // the level entered again.
        for(now->player.EnterNextLevel(); !now->player.PlayLevel(); ++losses, now->player.EnterNextLevel())
            now->Answer(LevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
        // The stars and golden goods are read from the level just won, so this must happen before
        // anything leaves it.
        ASSERT_TRUE(now->WaitFor([&] { return NextLevel() == level + 1; }));
        ledger.Won(level, now->Levels().GetCombo().starCount, now->Levels().GetLevel()->collectGoldCount);
        if(losses == 0)
            ledger.WonAtTheFirstTry(level);
    }
    void Check(const char *when)
    {
        now->player.GoHome();
        ledger.Check(when);
        std::string shown = static_cast<gui::Text &>(now->Part(MainMenu_UIView, "Btn_PlayerGold.Text_Cnt")).GetText();
        // Keeps the digits alone, so a text like 1,250 compares as 1250.
        std::erase_if(shown, [](char c) { return c < '0' || c > '9'; });
        EXPECT_EQ(shown, ToText(Wallet().GoldCnt)) << when;
    }

    // Members are destroyed in reverse order: the run goes before its folder, and the log watch
    // sees every restart.
    const Log::Watch log;
    std::unique_ptr<TemporaryFolder> folder;
    std::optional<Sitting> now;
    Ledger ledger;
};
}

TEST_F(ThreeDays, ThePlayerOwnsWhatWasEarnedAndPaid)
{
    Start(0);
    // Must come before the present is collected, or the present would be counted twice.
    ledger.Open();
    ledger.NewDay();
    Check("the first present");
    for(int i = 0; i < 3; ++i)
    {
        WinALevel();
        Check("a level on the first day");
    }
    // Proves that the three wins really tested a chest.
    EXPECT_GT(ledger.starChest.opened, 0);

    // Every level that is entered and left costs one life. At zero the refill can be bought.
    for(int lives = Lives().hp; lives > 0; --lives)
    {
        now->player.EnterNextLevel();
        now->LeaveLevel();
        EXPECT_EQ(Lives().hp, lives - 1);
    }
    now->Answer(MainMenu_UIView, "Btn_PlayerHp");
    now->Answer(PurchaseLivesUIWin_UIView, "PurchaseLivesCom.Btn_Refill");
    ledger.Pay(100);
    Check("the refill");
    EXPECT_EQ(Lives().hp, 5);

    Start(day, "crash");
    ledger.NewDay();
    Check("the second present");
    now->Press(MainMenu_UIView, "BottomCom.Btn_Bottom0");
    now->game.Pass(1);
    now->hand.Tap(*static_cast<GuiGameStage::UI_ShopUI &>(now->Page(0)).m_List_ShopItem.RowAt(0));
    now->game.Pass(0.5);
    // The Ledger is asked directly, because the fixture's Check would first go home. The wallet
    // must still lack the basket.
    ledger.Check("paid, and not heard of it");

    Start(day + hour);
    // The reward arrives only with this start, so it is entered now. No new day has begun, hence
    // no present.
    ledger.Earn(GameEntry::ConfigManager().inPurchaseConfigDic[welcomeBasket].RewardSetID);
    Check("the basket that was paid for");
    EXPECT_TRUE(Lives().IsInfiniteHP());
    for(const int chests = ledger.starChest.opened; ledger.starChest.opened == chests;)
    {
        // Going home comes first in each round, so the win that completes a chest leaves it
        // waiting for the next step.
        now->player.GoHome();
        WinALevel();
    }
    now->player.GoHome([] { return GameEntry::UIManager().GetShowingUI(OpenChestUI_UIView); });
    const AnimationController &flights = GameEntry::AnimationController();
    const int unopened = flights.ShownGold();
    // Taps until the first coins reach the counter. The bound keeps a chest that never pays from
    // looping for ever.
    for(int taps = 0; taps < 500 && flights.ShownGold() == unopened; ++taps)
        now->hand.Tap({540, 900});
    // The counter must still lag behind the wallet here, or the next start would not interrupt any
    // flight.
    ASSERT_LT(flights.ShownGold(), Wallet().GoldCnt) << "some of its coins are still in the air";

    Start(day + 3 * hour);
    Check("the chest whose coins never landed");
    EXPECT_FALSE(Lives().IsInfiniteHP());

    Start(2 * day);
    ledger.NewDay();
    Check("the third present");
    // The golden goods were reset with the new day, so their chest has to be earned again today.
    while(ledger.goldenGoods.opened == 0 || ledger.levelChest.opened == 0)
        WinALevel(); // one after the other, without going home
    Check("the third day");
    // Nothing new is entered, so a reward handed out twice would show.
    Start(2 * day + hour);
    Check("one more start");
    EXPECT_EQ(log.errors, 0) << log.text;
}
