/*
 * Plays a level with the cheat console attached and works the console by taps and typing, as a
 * player would. The fixture builds the console on the running game; a test opens the window with
 * the FPS button of the compact view and closes it with the window's own. Checks read the texts
 * and row counts of the lists, and compare pixels of the game where a setting has to show in the
 * scene. The pages share m_Rows, so a row index means something only for the page opened last.
 */
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include "tests/support/PlayTest.h"
#include "tests/support/TestMaps.h"
#include "tools/console/Cheat.h"
#include "ui/GuiConsole/UI_CheatAction.h"
#include "ui/GuiConsole/UI_CheatCompact.h"
#include "ui/GuiConsole/UI_CheatLine.h"
#include "ui/GuiConsole/UI_CheatTunable.h"
#include "ui/GuiConsole/UI_CheatWindow.h"

using namespace GuiConsole;

struct ConsoleTest : PlayTest
{
    // The cast is to a reference, so a row of another kind throws std::bad_cast and fails the test
    // instead of being read wrongly. The row has to exist, as the result of RowAt is dereferenced
    // at once.
    template <class Row> static Row &RowOf(const gui::List &list, int index) { return dynamic_cast<Row &>(*list.RowAt(index)); }
    std::string Line(const gui::List &list, int index) { return RowOf<UI_CheatLine>(list, index).m_Text.GetText(); }
    // The number of the log type serves as row index, so the buttons have to stand in the order of
    // LogType.
    std::string Toggle(LogType type) { return RowOf<UI_CheatButton>(window.m_Types, int(type)).Title(); }

    // Selecting everything first makes the typed text replace the old value instead of joining it.
    // The row is returned so that the caller can check what became of the input.
    UI_CheatTunable &Tune(int index, const std::string &text)
    {
        auto &row = RowOf<UI_CheatTunable>(window.m_Rows, index);
        hand.Tap(row.m_Field);
        row.m_Field.SelectAll();
        hand.Type(text);
        hand.Tap(row.m_Change);
        return row;
    }

    // How much of the screen a tapped good changes early in its flight to the tray, in pixels for each column of its width.
    int PixelsOfFlight()
    {
        const auto picture = [this] {
            game.app.Draw();
            return game.app.window.Read().pixels;
        };
        Block &good = *Next();
        const auto before = picture();
        Levels().GetLevel()->BlockClick(good);
        // Two frames catch the good early on its way, where a faster flight has already moved it
        // further and changed more pixels.
        game.Pass(2 * Hand::frame);
        const auto after = picture();
        int changed = 0;
        // One value of each four is compared, and small differences are ignored: 100 against 116
        // does not count, 100 against 117 does.
        for(std::size_t i = 0; i < before.size(); i += 4)
            changed += std::abs(before[i] - after[i]) > 16;
        // Dividing by the width makes goods of different widths comparable: 900 changed pixels at
        // width 3 give 300.
        return changed / good.Width();
    }

    Cheat console{game.app, CONTENT_DIR};
    // Members are initialised in the order of their declaration, so console has to stand before
    // this reference into it.
    UI_CheatWindow &window = console.window;
};

TEST_F(ConsoleTest, AChangedTunableChangesTheNextFlight)
{
    Enter(2);
    hand.TakePicture("console-compact");
    const int usual = PixelsOfFlight();
    game.Pass(1);
    hand.Tap(console.compact.m_FPS);
    // An ASSERT, because the rows below are reached by their index and a different list would make
    // those checks meaningless.
    ASSERT_EQ(window.m_Rows.Count(), 27);
    constexpr int moveScale = 1, redTime = 0;
    // A number that is too low is raised to 0.01, whereas text that is no number leaves the value
    // at 0.75 and puts the complaint in place of the name. The next good value brings the name
    // back.
    EXPECT_EQ(Tune(redTime, "-4").m_Value.GetText(), "0.01");
    EXPECT_EQ(Tune(moveScale, "large").m_Value.GetText(), "0.75");
    EXPECT_EQ(RowOf<UI_CheatTunable>(window.m_Rows, moveScale).m_Name.GetText(), "\"large\" is no value here");
    hand.TakePicture("console-refused");
    EXPECT_EQ(Tune(moveScale, "3").m_Value.GetText(), "3");
    EXPECT_EQ(RowOf<UI_CheatTunable>(window.m_Rows, moveScale).m_Name.GetText(), "Flight to the tray: scale (default 0.75)");
    hand.TakePicture("console-tunables");
    hand.Tap(window.m_FPS);
    EXPECT_FALSE(window.OnScreen());
    // The scale went from 0.75 to 3, four times as much. Asking for more than three times the
    // pixels leaves some room.
    EXPECT_GT(PixelsOfFlight(), 3 * usual);
}

TEST_F(ConsoleTest, TheLogIsFilteredBoundedAndShowsNoTokens)
{
    Enter(2);
    hand.Tap(console.compact.m_FPS);
    hand.Tap(window.m_Console);
    // Whatever entering the level has logged must go first, or the count of exactly 600 below
    // would not hold.
    hand.Tap(window.m_Clear);
    for(int i = 0; i < 600; ++i)
        Log::Debug("line {0}", i);
    Log::Warning(R"(reply {"accessToken":"short"} for 0123456789abcdef0123456789abcdef, which is long enough to need a second line)");
    Log::Exception("loading", std::make_exception_ptr(std::runtime_error("no file")));
    hand.Wait(0.1);
    EXPECT_EQ(Toggle(LogType::Log), "Log[600] ");
    // With no kind chosen the list holds a single row with a hint, not the messages.
    ASSERT_EQ(window.m_Log.Count(), 1);
    EXPECT_EQ(Line(window.m_Log, 0), "Choose the kinds of messages to list");
    hand.TakePicture("console-log-closed");

    hand.Tap(*window.m_Types.RowAt(int(LogType::Warning)));
    hand.Tap(*window.m_Types.RowAt(int(LogType::Exception)));
    hand.Tap(window.m_Details);
    ASSERT_EQ(window.m_Log.Count(), 2);
    // Both the token's value and the long hexadecimal number have to appear as asterisks. A search
    // is enough here, as other text may surround the message.
    EXPECT_NE(Line(window.m_Log, 0).find(R"([reply {"accessToken":"***"} for ***,)"), std::string::npos) << Line(window.m_Log, 0);
    EXPECT_TRUE(Line(window.m_Log, 1).ends_with(" [no file] stackTrace: [loading] "));
    hand.Tap(*window.m_Types.RowAt(int(LogType::Log)));
    // 602 messages were written by now, 600 plain ones, a warning and an exception. The list stops
    // at its limit although the button counted all 600.
    EXPECT_EQ(window.m_Log.Count(), int(CheatLogInfo::mostMessages));
    hand.TakePicture("console-log");
    hand.Tap(window.m_Clear);
    EXPECT_EQ(Toggle(LogType::Log), "Log[0] ");
    // No hint this time: the kinds are still chosen, there is just nothing to list.
    EXPECT_EQ(window.m_Log.Count(), 0);
}

TEST_F(ConsoleTest, TheOtherPagesShowTheirLinesAndTheirButtonsWork)
{
    Enter(2);
    EXPECT_TRUE(console.compact.m_FPS.Title() == "FPS:60" || console.compact.m_FPS.Title() == "FPS:59");
    hand.Tap(console.compact.m_FPS);
    const std::pair<UI_CheatButton *, int> pages[] = {
        {&window.m_System, 14}, {&window.m_Screen, 3}, {&window.m_Environment, 5}, {&window.m_Memory, 3}, {&window.m_Quality, 3}};
    for(const auto &[tab, rows] : pages)
    {
        hand.Tap(*tab);
        EXPECT_EQ(window.m_Rows.Count(), rows) << tab->Name();
        hand.TakePicture("console-" + tab->Name());
    }
    // Rows 1 and 2 of this page carry buttons. Winning the level afterwards shows that the game
    // can still be played once they have been tapped.
    hand.Tap(window.m_Memory);
    for(const int action : {1, 2})
        hand.Tap(RowOf<UI_CheatAction>(window.m_Rows, action).m_Button);
    hand.Tap(window.m_FPS);
    Win();
}

TEST_F(ConsoleTest, TheQualityPageChangesTheShadowsAndStopsAtBothEnds)
{
    constexpr int lower = 1, higher = 2;
    // Opens the console, taps one of the two quality buttons twice and returns the picture of the
    // scene. Two taps lead from one end to the other, as the expected lines show, and a tap beyond
    // the end must change nothing.
    const auto pictureAfter = [this](int button, const char *line) {
        hand.Tap(console.compact.m_FPS);
        hand.Tap(window.m_Quality);
        for(int tap = 0; tap < 2; ++tap)
            hand.Tap(RowOf<UI_CheatAction>(window.m_Rows, button).m_Button);
        EXPECT_EQ(Line(window.m_Rows, 0), line);
        hand.Tap(window.m_FPS);
        game.app.stage.Root().SetVisible(false); // only the scene is compared
        game.app.Draw();
        // The picture is already drawn, so the gui can come back before it is read. The next call
        // needs it for its taps.
        game.app.stage.Root().SetVisible(true);
        return game.app.window.Read().pixels;
    };
    UseTestMaps(GameEntry::ConfigManager().files); // without ice, which glitters
    Enter(2);
    const auto high = pictureAfter(higher, "Graphics quality: High [highest]");
    // EXPECT_TRUE around the comparison keeps a failure from printing whole pictures. The last one
    // must equal the first in every pixel, so nothing in the scene may differ between the two.
    EXPECT_TRUE(pictureAfter(lower, "Graphics quality: Low [lowest]") != high);
    EXPECT_TRUE(pictureAfter(higher, "Graphics quality: High [highest]") == high);
}
