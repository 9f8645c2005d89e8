/*
 * Plays the same screens once per language and joins the pictures of each screen into one sheet.
 * The language is passed through the environment variable SPEAK, which has to be set before the
 * game is built. Pictures gather in a static map under the name of their screen, and the sheets
 * are written when the last test of a suite has ended.
 */
#include "data/player/PlayerGameData.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "net/UdpSocketManager.h"
#include "team/TeamManager.h"
#include "tests/support/Drawing.h"
#include "tests/support/PlayersWords.h"
#include "tests/support/ServerPlayTest.h"
#include "tests/support/Sheet.h"

// Sheets for native readers: pictures/languages-<screen>.png shows a screen in all ten languages.
namespace
{
constexpr Language languages[] = {Language::English, Language::French,  Language::German,  Language::Japanese,
                                  Language::Korean,  Language::Russian, Language::Italian, Language::TraditionalChinese,
                                  Language::Spanish, Language::Portugal};

struct Speaker : testing::WithParamInterface<Language>
{
    // Classes that derive from this one name it before PlayTest or ServerPlayTest. Bases are built
    // in that order, so the variable is set when the game's base is constructed, and removed only
    // after that base is gone.
    Speaker() { setenv("SPEAK", std::to_string(int(GetParam())).c_str(), 1); }
    ~Speaker() { unsetenv("SPEAK"); }

    static void Add(TestGame &game, const std::string &name)
    {
        // The window is read back right after drawing, so the picture shows the current state and
        // not an earlier frame.
        game.app.Draw();
        sheets[name].push_back(game.app.window.Read());
    }

    static void Save()
    {
        for(const auto &[name, pictures] : sheets)
            SavePicture(Sheet(pictures), "languages-" + name);
        // Both suites share the map, so it is emptied or the second suite would save the sheets of
        // the first again.
        sheets.clear();
    }

private:
    // Static because Google Test builds a new fixture for every language, while a sheet needs the
    // pictures of all of them.
    static inline std::map<std::string, std::vector<Picture>> sheets;
};

struct FirstLesson : Speaker, PlayTest
{
    FirstLesson() : PlayTest({.withGuides = true}) {}
    static void TearDownTestSuite() { Save(); }
};

struct MainScreens : Speaker, ServerPlayTest
{
    static constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView;

    MainScreens() : ServerPlayTest({.level = 62, .now = Noon(2026, 1, 9), .allActivities = true}) {}
    static void TearDownTestSuite() { Save(); }

    void See(const std::string &name)
    {
        game.Pass(1.5);
        Add(game, name);
    }
    // Ends at home again, so windows can be shown one after another without covering each other.
    void SeeWindow(UISortingOrder screen, const std::string &name)
    {
        GameEntry::UIManager().OpenUI(screen);
        EXPECT_TRUE(Shows(screen)) << name;
        See(name);
        ReturnHome();
    }
};
}

TEST_P(FirstLesson, IsShown)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    game.Pass(3);
    Add(game, "lesson");
}

TEST_P(MainScreens, AreShown)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    See("home");
    Press(home, "BottomCom.Btn_Bottom0");
    See("shop");

    GameEntry::DataManager().PlayerGameData.GoldCnt = 500;
    const auto founded = GameEntry::Team().CreateTeam("Night Shelf", 8, "", 20, 20);
    EXPECT_TRUE(WaitFor([] { return GameEntry::Team().MyTeamInfo.TeamId != 0; }));
    WaitFor([] { return !GameEntry::Team().ChatInfoList.empty(); }); // the notice that the player joined replaces the list
    for(const auto &[name, line] : playersWords)
    {
        // Added straight to the local list, after the wait above, so that the lines are not
        // replaced along with it.
        ChatInfo &message = GameEntry::Team().ChatInfoList.emplace_back();
        message.Name = name;
        message.ChatText = line;
    }
    Press(home, "BottomCom.Btn_Bottom3");
    See("club");
    Press(home, "BottomCom.Btn_Bottom2");
    game.Pass(1);

    SeeWindow(UISortingOrder::BattlePassActivityUI_UIView, "pass");
    SeeWindow(UISortingOrder::DailyActivityUI_UIView, "calendar");
    player.EnterNextLevel();
    See("level");
    FailLevel();
    See("lost");
}

// Each suite runs ten times, and the order of the array becomes the order of the pictures on a
// sheet.
INSTANTIATE_TEST_SUITE_P(All, FirstLesson, testing::ValuesIn(languages));
INSTANTIATE_TEST_SUITE_P(All, MainScreens, testing::ValuesIn(languages));
