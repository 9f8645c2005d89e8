#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingComponent.h"
#include "net/protocol/ServerKey.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestGame.h"
#include <filesystem>
#include <gtest/gtest.h>

using namespace PlayerSettingEnum;
namespace fs = std::filesystem;

TEST(Start, LeadsToTheHomeScreen)
{
    TestGame game({.level = 2});
    EXPECT_TRUE(GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView));
    ASSERT_TRUE(game.Start());
    game.Pass(1);
    EXPECT_FALSE(GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView));
    const auto &settings = GameEntry::PlayerSettingComponent();
    EXPECT_EQ(settings.ReadSetting(IsNewInstalled), 0);
    EXPECT_EQ(settings.ReadSetting(ClientLaunchTimes), 1);
}

// The packed content with one file missing, or cut off in the middle.
static void Copy(const fs::path &to, const std::string &file, bool damaged)
{
    for(const auto &entry : fs::directory_iterator(fs::absolute(CONTENT_DIR)))
        if(entry.path().filename() != file)
            fs::create_symlink(entry.path(), to / entry.path().filename());
    Bytes bytes;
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
        {"tables.bundle", false},    {"tables.bundle", true},           {"sounds.bundle", false},  {"fonts.bundle", true},
        {"uiteamicon.bundle", true}, {"home_cornershop.bundle", false}, {"bgm_home.bundle", true},
    };
    for(const auto &[file, damaged] : cases)
    {
        const TemporaryFolder folder;
        Copy(folder / "", file, damaged);
        TestGame game({.level = 2, .content = folder / ""});
        EXPECT_TRUE(game.Start()) << file;
    }
}

TEST(Start, TellsThePlayerWhenThereIsNoHomeScreen)
{
    const TemporaryFolder folder;
    Copy(folder / "", "gamestage.bundle", true);
    TestGame game({.level = 2, .content = folder / ""});
    EXPECT_FALSE(game.Start());
    EXPECT_TRUE(GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView));
}

TEST(Start, NeedsNoServer)
{
    const TemporaryFolder folder;
    ServerKey::LoadOrMake(folder / "server.key");
    TestGame game({.level = 2, .server = "http://127.0.0.1:9", .serverKey = folder / "server.key"});
    EXPECT_TRUE(game.Start());
}

TEST(Start, MayEndAtAnyMoment)
{
    for(const double seconds : {0., 0.1, 1., 6.}) // the last one in the middle of the first level
    {
        TestGame game;
        game.Pass(seconds);
    }
}
