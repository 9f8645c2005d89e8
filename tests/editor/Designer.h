/*
 * Turns the steps of a level designer into taps, keys and mouse events, so that a test goes
 * through the same handlers as a person. What acts sends events through Hand or App::Send, and
 * what looks reads the current map or the text of a label. Columns and rows are cells of the map,
 * with rows counted upwards.
 */
#pragma once
#include "engine/app/App.h"
#include "engine/app/Hand.h"
#include "tests/support/Drawing.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/editor/GameEditorController.h"
#include "ui/GuiEditor/UI_MessageItem.h"

// Works in the level editor with mouse and keyboard.
struct Designer
{
    using Kind = InputEvent::Kind;
    // Item takes the value as a row index, and RowOf throws std::bad_cast if that row has another
    // class.
    enum Brush // in the order of the select zone
    {
        Width3 = 1,
        Width4 = 2,
        Box = 5,
        Shelf = 6,
        DropShelf = 7
    };

    explicit Designer(const std::string &folder) : editor(app, CONTENT_DIR, folder) { hand.Wait(0.1); }

    template <class Row> static Row &RowOf(const gui::List &list, int index) { return dynamic_cast<Row &>(*list.RowAt(index)); }
    GuiEditor::UI_BlockSelectItem &Item(Brush brush) { return RowOf<GuiEditor::UI_BlockSelectItem>(ui.m_BlockSelectZone, brush); }
    const MapData &Map() const { return editor.CurrentMapData().value(); }
    std::vector<LogicBlock> Layer(int layer) const { return Map().logicMap.at(layer).blocks; }
    std::string Message() const { return ui.m_SaveAnimation.m_Tittle.GetText(); }
    std::string FirstFinding() const { return RowOf<GuiEditor::UI_MessageItem>(ui.m_Messages, 0).m_Text.GetText(); }

    void Enter(gui::TextInput &input, const std::string &text)
    {
        hand.Tap(input);
        // An empty text has no key to type, so one Backspace clears the field instead.
        text.empty() ? hand.Press(Key::Backspace) : hand.Type(text);
    }
    void Choose(gui::Button &comboBox, int index)
    {
        hand.Tap(comboBox);
        // The opened list is found as the last child of the root, so nothing may be added there
        // after the tap.
        const gui::Component &root = app.stage.Root(), &cover = dynamic_cast<gui::Component &>(root.ChildAt(root.ChildCount() - 1));
        hand.Tap(*dynamic_cast<gui::Component &>(cover.ChildAt(0)).Find<gui::List>("list")->RowAt(index));
    }
    void Load(int number)
    {
        Enter(ui.m_LevelNumInput, ToText(number));
        hand.Tap(ui.m_LoadLevelBtn);
    }
    void Save(int number) // also over another map
    {
        Enter(ui.m_LevelNumInput, ToText(number));
        hand.Tap(ui.m_SaveLevelBtn);
        // The second tap answers the question about replacing another map. Without the pause it
        // would count as a quick double click.
        hand.Wait(1);
        hand.Tap(ui.m_SaveLevelBtn);
    }
    void Pick(Brush brush) { hand.Tap(Item(brush).m_Cell); }

    // At the cell in this column and row
    void Mouse(Kind kind, float x, float y, bool control = false)
    {
        // The extra 5 units move the point from the corner of the cell into it.
        const Vec2 place = editor.m_GameBoard.ToStage(editor.ConverToGuiPosition({x, y, 1, 1}) + Vec2{5, 5});
        app.Send({.kind = kind, .time = app.scheduler.RealNow(), .position = place * app.stage.PixelsPerUnit(), .control = control});
        app.Step(Hand::frame);
    }
    void Click(float x, float y, bool control = false)
    {
        Mouse(Kind::TouchBegin, x, y, control);
        Mouse(Kind::TouchEnd, x, y, control);
    }
    void RightClick(float x, float y)
    {
        Mouse(Kind::RightDown, x, y);
        Mouse(Kind::RightUp, x, y);
    }
    // PutGood(1, 1) clicks row 5, and a good five rows high then covers rows 1 to 5.
    void PutGood(float x, float y, bool control = false) { Click(x, y + 4, control); } // the brush hangs from its top row

    // The order matters: app uses clock, hand and editor use app, and ui refers into editor.
    SettableClock clock;
    App app{OffScreen(1600, 900), "", clock};
    Hand hand{app, "pictures/editor"};
    GameEditor::GameEditorController editor;
    GuiEditor::UI_EditorUI &ui = editor.EditorUI;
};
