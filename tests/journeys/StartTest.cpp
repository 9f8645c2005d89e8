/*
 * Starts the whole game with missing bundles, damaged tables, odd records, wrong clocks or no
 * server, and checks that it becomes playable or stops with a notice. Tests that need their own
 * files prepare a TemporaryFolder, with Copy and CopyWithTables for content, and a second TestGame
 * on the same folder acts as the next start. The tests of saving lock the database or damage
 * records on either side, then compare the wallet after a restart.
 */
#include "activities/album/CollectionData.h"
#include "activities/sign_in/ActivitySignIn.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Database.h"
#include "engine/base/Log.h"
#include "engine/gui/Text.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "net/UserInfo.h"
#include "net/protocol/ServerKey.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "platform/store/PlayerDataManager.h"
#include "tests/support/ServerPlayTest.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestGame.h"
#include "ui/GuiChangeScene/UI_ChangeSceneUI.h"
#include "ui/GuiGameStage/UI_CreateCom.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <regex>

using namespace PlayerSettingEnum;
namespace fs = std::filesystem;

TEST(Start, LeadsToTheHomeScreen)
{
    TestGame game({.level = 2});
    // Constructing the game is enough to show the loading screen; Start then carries on until the
    // outcome is known.
    EXPECT_TRUE(GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView));
    ASSERT_TRUE(game.Start());
    // The loading screen may still be fading when Start returns.
    game.Pass(1);
    EXPECT_FALSE(GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView));
    const auto &settings = GameEntry::PlayerSettingComponent();
    EXPECT_EQ(settings.ReadSetting(IsNewInstalled), 0);
    EXPECT_EQ(settings.ReadSetting(ClientLaunchTimes), 1);
}

// The packed content with one file missing, or cut off in the middle.
static void Copy(const fs::path &to, const std::string &file, bool damaged)
{
    // The links need absolute targets, because a relative one would be looked up from the
    // temporary folder. The named file never gets a link, as writing its damaged form through one
    // would cut the real content.
    for(const auto &entry : fs::directory_iterator(fs::absolute(CONTENT_DIR)))
        if(entry.path().filename() != file)
            fs::create_symlink(entry.path(), to / entry.path().filename());
    Bytes bytes;
    // Without damage the file is simply missing. With damage its first half is written: 1000 bytes
    // become 500.
    if(damaged && ReadFile(std::string(CONTENT_DIR "/") + file, bytes))
        WriteFile(to / file, bytes.data(), bytes.size() / 2);
}

TEST(Start, SurvivesWhateverIsMissing)
{
    struct Case
    {
        const char *file;
        bool damaged;
    } cases[] = {
        {"sounds.bundle", false},
        {"uiteamicon.bundle", true},
        {"home_cornershop.bundle", false},
        {"bgm_home.bundle", true},
    };
    for(const auto &[file, damaged] : cases)
    {
        // Declared before the game, so the folder is deleted only after the game that reads from
        // it has ended.
        const TemporaryFolder folder;
        Copy(folder / "", file, damaged);
        TestGame game({.level = 2, .content = folder / ""});
        EXPECT_TRUE(game.Start()) << file;
    }
}

// Windows consist of parts from several packages.
TEST(Start, RefusesAWindowWithoutOneOfItsPackages)
{
    using enum UISortingOrder;
    const std::pair<const char *, std::vector<UISortingOrder>> cases[] = {
        {"uiactivityendlesstreasurecommon.bundle", {EndlessTreasureUI_UIView, EndlessTreasure2UI_UIView, NewTreasureUI_UIView}},
        {"uiactivitylimitgift.bundle", {BreakIceUI_UIView, ActivityFestivalUI_UIView}},
    };
    for(const auto &[file, windows] : cases)
    {
        const TemporaryFolder folder;
        Copy(folder / "", file, true);
        TestGame game({.level = 60, .content = folder / "", .allActivities = true});
        // The damage must not stop the start; only the windows that need the package are refused.
        ASSERT_TRUE(game.Start());
        game.Pass(5);
        for(const UISortingOrder window : windows)
            EXPECT_FALSE(GameEntry::UIManager().OpenUI(window)) << int(window);
    }
}

using Damage = std::function<void(const std::string &name, Bytes &table)>;

static void CopyWithTables(const fs::path &to, const Damage &damage)
{
    // Leaves tables.bundle out entirely, so that the repacked one below can take its place.
    Copy(to, "tables.bundle", false);
    std::map<std::string, Bytes> files = Bundle::Load(CONTENT_DIR "/tables.bundle")->Files();
    for(auto &[name, table] : files)
        damage(name, table);
    // The bundle itself is whole again and only the tables inside it are damaged, unlike the
    // bundles that Copy cuts in half.
    const Bytes damaged = Bundle::Pack(files);
    ASSERT_TRUE(WriteFile(to / "tables.bundle", damaged.data(), damaged.size()));
}

TEST(Start, StopsWithANoticeWhenEssentialFilesAreDamaged)
{
    // The first two names are bundles that are cut as files; the other two are tables cut inside
    // an intact bundle.
    for(const std::string file : {"gamestage.bundle", "tables.bundle", "ActivityUnlockInfo", "Activity_UIPositionInfo"})
    {
        const TemporaryFolder folder;
        if(file.ends_with(".bundle"))
            Copy(folder / "", file, true);
        else
            CopyWithTables(folder / "", [&](const std::string &name, Bytes &table) {
                if(name.find(file) != std::string::npos)
                    table.resize(table.size() / 2);
            });
        TestGame game({.level = 2, .content = folder / ""});
        EXPECT_FALSE(game.Start()) << file;
        const auto *loading = GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView);
        ASSERT_TRUE(loading) << file;
        // The notice takes over a text field of the loading screen. The cast to a reference throws
        // if that object is not a text.
        const auto &notice = dynamic_cast<const gui::Text &>(*loading->GetRootGcom()->Find("txt_UserDeviceID"));
        EXPECT_NE(notice.GetText().find("damaged"), std::string::npos) << file;
    }
    const TemporaryFolder folder;
    Copy(folder / "", "fonts.bundle", false);
    // Missing fonts are a harder case: the constructor itself throws, so there is no loading
    // screen to carry a notice.
    EXPECT_THROW(TestGame({.level = 2, .content = folder / ""}), std::runtime_error);
}

TEST(Start, OpensTheFirstLevelByItselfUntilItHasShownOnce)
{
    const TemporaryFolder folder;
    int closed = 0;
    // The count of starts also sets the delay: the first closes after 0 seconds, the sixth after
    // 0.5. All share one save, and the home screen must not show in any of them before the first
    // level has started.
    for(bool hasStarted = false; !hasStarted; ++closed) // each start is closed a little later
    {
        ASSERT_LT(closed, 100);
        TestGame game({.folder = folder / ""});
        game.Pass(closed * 0.1);
        EXPECT_FALSE(GameEntry::UIManager().GetShowingUI(UISortingOrder::MainMenu_UIView)) << closed;
        hasStarted = game.game.Started();
    }
    // The last round is the one that started, so more than 3 rounds mean that at least three games
    // were closed too early for that.
    EXPECT_GT(closed, 3);
    for(int start = 0; start < 2; ++start)
    {
        TestGame game({.folder = folder / ""});
        EXPECT_TRUE(game.Start());
        game.Pass(1);
        // Leaving the first level has cost one life, and the second start must not take another.
        EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 4);
    }
}

TEST(Start, PlaysALevelThatIsOpenedWhileTheLoadingScreenFades)
{
    TestGame game({.level = 24});
    ASSERT_TRUE(game.Start());
    // No frame passes after Start, so the level opens while the loading screen is still there.
    GameEntry::GameController().Open({});
    game.Pass(10);
    EXPECT_TRUE(GameEntry::GameController().CanPropClick());
}

TEST(Start, ReportsItselfWithTypedValues)
{
    TestGame game({.level = 2});
    ASSERT_TRUE(game.Start());
    Bytes bytes;
    ASSERT_TRUE(ReadFile(game.data / "analytics.jsonl", bytes));
    // Each event has its own line. Without a line break the search ends at the end of the file and
    // the whole text is taken.
    const std::string first(bytes.begin(), std::ranges::find(bytes, '\n'));
    // The patterns have true without quotes, so a value written as text would not match.
    for(const char *expected : {R"("name":"game_start")", R"("if_first":true)", R"("sent":true)"})
        EXPECT_NE(first.find(expected), std::string::npos) << first;
}

TEST(Start, IgnoresWrongTypesInTheDevicesFiles)
{
    const TemporaryFolder folder;
    // A number stands where text or a list is expected, also inside the list of receipts, so each
    // reader meets a wrong type at its own depth.
    const std::string device = R"({"id":5})", store = R"({"unconsumed":[5,{"token":7}],"owned":5})";
    WriteFile(folder / "device.json", device.data(), device.size());
    WriteFile(folder / "store.json", store.data(), store.size());
    // Has to exist before the game, or messages from its construction would be missed.
    const Log::Watch log;
    TestGame game({.level = 2, .folder = folder / ""});
    EXPECT_TRUE(game.Start());
    game.Pass(2);
    // The JSON library puts this word into its error texts, so finding it means that a wrong type
    // went as far as an exception.
    EXPECT_EQ(log.text.find("json.exception"), std::string::npos) << log.text;
}

TEST(Start, RepairsRecordsWhoseValuesAreOutOfRange)
{
    const TemporaryFolder folder;
    {
        // The inner block closes this database before the game opens the same file.
        Preferences save(folder / "player.db");
        save.SetText("LevelData", R"({"levelIndex":30})");
        save.SetText("PlayerGameData", R"({"GoldCnt":-5,"TipCnt":-5})");
        // These are the largest values of 32 and 64 bits, so adding even 1 to one of them would
        // overflow.
        save.SetText("PlayerHpData", R"({"hpMax":2147483647,"hp":2147483647,"VipHpEndTimestamp":9223372036854775807})");
        // Paying out a billion chests would flood the wallet. The checks at the end want the star
        // chests gone and fewer than 100,000 coins, so counts like these must not be honoured.
        save.SetText("RewardGetData", R"({"StarChestCnt":1000000000,"LevelChestCnt":1000000000})");
        save.SetText("ActivityStarChest", R"({"CurrentChestID":1,"CurrentProgress":1000000000})");
    }
    TestGame game({.folder = folder / ""});
    ASSERT_TRUE(game.Start());
    const DataManager &data = GameEntry::DataManager();
    EXPECT_GE(data.PlayerGameData.GoldCnt, 0);
    EXPECT_GE(data.PlayerGameData.TipCnt, 0);
    EXPECT_LE(data.PlayerHpData.hp, 999);
    // The checks above see the records as they were loaded; the chests get time to be handed out
    // at home first.
    game.Pass(5);
    EXPECT_EQ(data.RewardGetData.StarChestCnt, 0);
    EXPECT_LT(data.PlayerGameData.GoldCnt, 100'000);
}

// With tables that were changed by `damage`.
static void ExpectPlayable(const Damage &damage, bool allActivities)
{
    const TemporaryFolder folder;
    CopyWithTables(folder / "", damage);
    const Log::Watch log;
    TestGame game({.level = 30, .content = folder / "", .groups = 1 << 4, .allActivities = allActivities});
    ASSERT_TRUE(game.Start());
    game.Pass(1);
    GameEntry::GameController().Open({});
    game.Pass(5);
    // A table that cannot be used may cost its feature but not the level, so it is enough that a
    // level exists.
    EXPECT_TRUE(GameEntry::GameController().GetLevel()) << log.text;
}

TEST(Start, PlaysLevelsWithoutTheSideTables)
{
    const auto cutSideTables = [](const std::string &name, Bytes &table) {
        // Losing half of any of these must not keep a level from opening, whereas a cut
        // ActivityUnlockInfo stops the start.
        for(const char *side : {"LevelAdaptInfo", "DifficultyLevelConfig", "FestivalInfo", "RewardADController", "CountryRegionInfo"})
            if(name.find(side) != std::string::npos)
                table.resize(table.size() / 2);
    };
    ExpectPlayable(cutSideTables, false);
}

TEST(Start, PlaysLevelsWithABillionInEachCellOfAllOtherTables)
{
    // The group keeps the cell's name, the colon and an opening quote, and the number after it is
    // replaced with its sign: "V3":"-12" becomes "V3":"1000000000". In a cell with several numbers
    // only the first one changes.
    const std::regex number(R"re(("V\d+":"?)-?\d+)re");
    const auto writeBillions = [&](const std::string &name, Bytes &table) {
        // Levels and goods must stay real for a level to be built. The parenthesis matches names
        // such as LevelInfo(ASS)_Json.
        if(name.find("LevelInfo(") != std::string::npos || name.find("GoodModelInfo") != std::string::npos)
            return;
        const std::string text = EncryptUtils::AESDecrypt(std::string(table.begin(), table.end()));
        // $01 is the group with two digits. A plain $1 before the 1 of the billion would be read
        // as group 11.
        const std::string changed = EncryptUtils::AESEncrypt(std::regex_replace(text, number, "$011000000000"));
        table.assign(changed.begin(), changed.end());
    };
    ExpectPlayable(writeBillions, true);
}

TEST(Start, DecoratesTheCurtainDuringAFestival)
{
    TestGame game({.level = 5, .now = 1'798'113'600}); // 24 December 2026
    ASSERT_TRUE(game.Start());
    game.Pass(1);
    GameEntry::GameController().Open({});
    // Asked before a frame passes, while the curtain of the scene change is certain to be there.
    const auto *curtain = GameEntry::UIManager().GetShowingUI(UISortingOrder::ChangeSceneUI_UIView);
    ASSERT_TRUE(curtain);
    EXPECT_TRUE(static_cast<GuiChangeScene::UI_ChangeSceneUI &>(*curtain->GetRootGcom()).m_IconCom.m_Festival.PageName() == "Xmas");
}

// The store must show the receipt again if the game ends before the goods are saved.
TEST(Saving, AFailingSaveWarnsThePlayerAndKeepsTheReceipt)
{
    const TemporaryFolder folder;
    // Points into the tables of the first game and is used only while that game lives.
    const InPurchaseConfig *product = nullptr;
    int coins = 0;
    {
        TestGame game({.level = 2, .folder = folder / ""});
        ASSERT_TRUE(game.Start());
        game.Pass(1);
        const Log::Watch log;
        // Takes the first product that gives coins and can be granted, because the wallet is what
        // shows the delivery.
        for(const auto &[id, row] : *GameEntry::ConfigManager().inPurchaseConfigDic)
            if(!product && DataManager::GetGoldCntByRewardSetId(row.RewardSetID) > 0 &&
               GameEntry::PlayerDataManager().inAppPurchaseInfo.CanGrant(id))
                product = &row;
        ASSERT_TRUE(product);
        const std::string store = Format(R"({"unconsumed":[{"product":"{0}","token":"t","order":"o"}]})", product->productId);
        // Written after the start, so that the request below is what delivers the receipt, with
        // the lock already held.
        WriteFile(folder / "store.json", store.data(), store.size());
        const int before = GameEntry::DataManager().PlayerGameData.GoldCnt;

        // Another connection holds the write lock, so only the save fails and the store's file stays writable.
        Database other(folder / "player.db");
        const Database::Transaction lock(other);
        GameEntry::InAppPurchase().RequestUnconsumedProducts();
        game.Pass(1.5);
        coins = GameEntry::DataManager().PlayerGameData.GoldCnt;
        // The running game has the coins at once, although the save that should keep them fails.
        EXPECT_GT(coins, before);
        EXPECT_TRUE(game.app.preferences.SaveFailed());
        EXPECT_TRUE(GameEntry::UIManager().GetShowingUI(UISortingOrder::TipUI_UIView));
        Bytes kept;
        ReadFile(folder / "store.json", kept);
        EXPECT_EQ(std::string(kept.begin(), kept.end()), store);
    }
    TestGame game({.folder = folder / ""});
    ASSERT_TRUE(game.Start());
    GameEntry::InAppPurchase().RequestUnconsumedProducts();
    game.Pass(1);
    // The receipt is delivered again. With 100 coins before and a gift of 50, the result must be
    // 150: 100 would mean a lost purchase, 200 a double one.
    EXPECT_EQ(GameEntry::DataManager().PlayerGameData.GoldCnt, coins) << "paid exactly once";
}

struct SavingWithServer : ServerPlayTest
{
    SavingWithServer() : ServerPlayTest({.level = 5}) { game.Start(); }
};

// Otherwise the next login would find the server ahead and restore its older copy of the wallet.
TEST_F(SavingWithServer, TheServerHearsOfALevelOnlyOnceItIsSaved)
{
    game.Pass(1);
    // A second connection to the file of the running server shows what has really arrived there,
    // not what the game believes.
    Database accounts(serverFolder / "server.db");
    const auto serverLevel = [&] { return std::get<long long>(accounts.Run("SELECT level FROM players WHERE id > 1000")[0][0]); };
    GameEntry::DataManager().LevelData.SetLevelIndex(6);
    // A level that was sent too early gets the time to arrive; without this wait the next check
    // could pass by mere luck.
    GameEntry::NetManager().WaitForReplies();
    EXPECT_LT(serverLevel(), 6);
    // The save happens as frames pass, and only after it may the new level be sent.
    game.Pass(0.2);
    EXPECT_EQ(serverLevel(), 6);
}

TEST_F(SavingWithServer, ALostRecordComesBackBeforeTheGoodCopyIsReplaced)
{
    GameEntry::DataManager().PlayerGameData.AddGold(5000);
    GameEntry::DataManager().PlayerGameData.SetNoAd(true);
    GameEntry::DataManager().Get<::CollectionData>().AddCards({1, 2});
    const int coins = GameEntry::DataManager().PlayerGameData.GoldCnt;
    // Puts the good copy on the server, from which each round below has to restore the records.
    GameEntry::NetManager().AsyncUploadPlayerData();
    game.Pass(1);
    // One record is cut short, one is lost, and in one a digit changes by its lowest bit, as 5 to
    // 4. The last still reads as a number, so parsing alone cannot notice it.
    const std::function<void(std::string &)> damages[] = {
        [](std::string &text) { text.resize(20); }, [](std::string &text) { text.clear(); },
        [](std::string &text) { text[text.find_first_of("123456789")] ^= 1; }, // still a valid number
    };
    for(const auto &damage : damages)
    {
        for(const char *record : {"PlayerGameData", "CollectionData"})
        {
            std::string text = game.app.preferences.GetText(record);
            damage(text);
            // The record is removed first and written back only if text is left, so the cleared
            // case becomes a missing record, not an empty one.
            game.app.preferences.Delete(record);
            if(!text.empty())
                game.app.preferences.SetText(record, text);
        }
        // Each round damages what the previous restart restored, so the server's copy must survive
        // every restart unchanged.
        ASSERT_TRUE(Restart());
        EXPECT_EQ(GameEntry::DataManager().PlayerGameData.GoldCnt, coins);
        EXPECT_TRUE(GameEntry::DataManager().PlayerGameData.NoAd);
        EXPECT_EQ(GameEntry::DataManager().Get<::CollectionData>().haveCardLis, (std::vector<int>{1, 2}));
    }
}

TEST_F(SavingWithServer, ADamagedServerDatabaseCostsThePlayerNothing)
{
    GameEntry::DataManager().PlayerGameData.AddGold(630);
    game.Pass(1);
    // The server has to let go of its database before the file is overwritten.
    server.reset();
    const std::string damage(20'000, 'x');
    ASSERT_TRUE(WriteFile(serverFolder / "server.db", damage.data(), damage.size()));
    // The new server starts at the time of the device, so that no difference between the clocks
    // disturbs the login.
    StartServer(game.device.utc);
    ASSERT_TRUE(Restart());
    EXPECT_NE(GameEntry::NetManager().User().PlayerId, 0);
    // The 100 coins of a new wallet and the 630 added above. The server knows nothing any more, so
    // they can come only from the player's own save.
    EXPECT_EQ(GameEntry::DataManager().PlayerGameData.GoldCnt, 730);
    EXPECT_EQ(GameEntry::DataManager().LevelData.levelIndex, 5);
}

TEST(Start, TranslatesAScreenThatWasHiddenWhileTheLanguageChanged)
{
    TestGame game({.level = 2});
    ASSERT_TRUE(game.Start());
    UIManager &ui = GameEntry::UIManager();
    gui::Text &text = ui.GetShowingUI(UISortingOrder::MainMenu_UIView)->GetRootGcom()->AddNew(std::make_unique<gui::Text>());
    // With a key the text is translated; its content follows the language.
    text.Apply({.property = gui::Property::Key, .text = "Level"});
    ui.HideUI(UISortingOrder::MainMenu_UIView);
    GameEntry::LanguageData().OnChangeLanguage(Language::French);
    ui.ShowUI(UISortingOrder::MainMenu_UIView);
    // No frame has passed since ShowUI, so showing the screen has to translate it by itself.
    EXPECT_EQ(text.GetText(), "Niveau");
}

TEST(Start, LeavesLiteralTextsAloneWhenTheLanguageChanges)
{
    TestGame game({.level = 2});
    ASSERT_TRUE(game.Start());
    auto &form = static_cast<GuiGameStage::UI_CreateCom &>(GameEntry::UIManager()
                                                               .GetShowingUI(UISortingOrder::MainMenu_UIView)
                                                               ->GetRootGcom()
                                                               ->AddNew(GuiGameStage::UI_CreateCom::CreateInstance()));
    GameEntry::LanguageData().OnChangeLanguage(Language::French);
    // The title is no key, so the change of language must neither look it up nor clear it.
    EXPECT_EQ(form.m_ReduceBtn.Title(), "-");
}

TEST(Start, OffersTheDailyGiftAgainAfterAClaimWithTheClockFarAhead)
{
    TestGame game({.level = 10});
    ASSERT_TRUE(game.Start());
    auto &signIn = GameEntry::DataManager().Get<::ActivitySignIn>();
    // A claim up to a day ahead can be honest, so today's gift counts as taken. A claim a year
    // ahead can only come from a wrong clock, and honouring it would withhold the gift for that
    // whole year.
    signIn.lastSignInDay = TimeComponent::Ts() + TimeComponent::day; // as after a flight to the west
    EXPECT_FALSE(signIn.CanPopWindow());
    signIn.lastSignInDay = TimeComponent::Ts() + 365 * TimeComponent::day;
    EXPECT_TRUE(signIn.CanPopWindow());
}

TEST(Start, SaysWhenTheGamesOwnServerIsMissing)
{
    TestGame game({.level = 2, .serverFailed = true});
    // The missing server must not stop the start; the player only gets a tip.
    ASSERT_TRUE(game.Start());
    game.Pass(0.5);
    EXPECT_TRUE(GameEntry::UIManager().GetShowingUI(UISortingOrder::TipUI_UIView));
    Hand(game.app, "pictures").TakePicture("server-missing");
}

TEST(Start, TheDevicesClockMovesNeitherTheGameNorItsOwnServer)
{
    const TemporaryFolder folder;
    // Declared before the game, which keeps a reference to it through setServerTime. Both use the
    // same key file.
    Server server({.state = folder / "server.db", .key = folder / "server.key", .content = CONTENT_DIR "/server.bundle"});
    TestGame game({.level = 2, .server = server.Url(), .serverKey = folder / "server.key", .setServerTime = [&server](std::int64_t now) {
                       server.SetTime(now);
                   }});
    ASSERT_TRUE(game.Start());
    NetManager &net = GameEntry::NetManager();
    game.device.utc += 5 * 86400;
    // Read after the clock has leapt by 5 days, or 432,000 seconds, so the checks show whether the
    // server's answer moves the time.
    const std::int64_t before = TimeComponent::Ts();
    const Task<bool> answer = net.GetUnixTime();
    while(!answer.Done())
    {
        // The reply has to arrive and a frame has to pass before the task can finish, so both
        // happen in each round.
        net.WaitForReplies();
        game.Pass(0.1);
    }
    EXPECT_NEAR(double(TimeComponent::Ts() - before), 0, 5);
    // ServerTime counts milliseconds and Ts seconds, hence the division.
    EXPECT_NEAR(double(net.User().ServerTime() / 1000 - before), 0, 5);
}

TEST(Start, NeedsNoServer)
{
    const TemporaryFolder folder;
    // Makes the key in advance, so that the server is all that is missing.
    ServerKey::LoadOrMake(folder / "server.key");
    TestGame game({.level = 2, .server = "http://127.0.0.1:9", .serverKey = folder / "server.key"});
    EXPECT_TRUE(game.Start());
}

TEST(Start, MayEndAtAnyMoment)
{
    // Nothing is asserted: the test passes if the game can be destroyed at each of these moments,
    // with 0 seconds even before its first frame.
    for(const double seconds : {0., 0.1, 1., 6.}) // the last one in the middle of the first level
    {
        TestGame game;
        game.Pass(seconds);
    }
}
