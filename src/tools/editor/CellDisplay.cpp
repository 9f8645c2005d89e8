/*
 * Turns the data of a block into the look of its cell: a fill colour by block type or layer, and
 * short texts for group, function, angle and axis. RefreshCellDisplay is the entry point and runs
 * the small refresh steps in a fixed order, because the later ones may overwrite the fill and the
 * function text of the earlier ones. Each text is written even when it is empty, so a cell that
 * showed another block before keeps none of its words.
 */
#include "tools/editor/CellDisplay.h"
#include "data/tables/ToolTexts.h"
#include "engine/base/Text.h"
#include "ui/GuiEditor/UI_Cell.h"

using GuiEditor::UI_Cell;

namespace GameEditor
{
// Goods are translucent, so that the layers behind them show.
static constexpr Color selectBlockColor[] = {Color::Hex(0x35b9b1), Color::Hex(0x35b9b1), Color::Hex(0x8a4a1c), Color::Hex(0xf7bd6b),
                                             Color::Hex(0xd9780e)};
// The first two entries are for layers 0 and 1, which hold shelves and boxes, and are opaque. The
// rest are for layers of goods.
static constexpr Color levelBlockColor[] = {Color::Hex(0x8a4a1c),        Color::Hex(0xe59a49),        Color::Hex(0x17898f, 0.88f),
                                            Color::Hex(0xf9605f, 0.88f), Color::Hex(0x8f5cf0, 0.88f), Color::Hex(0x1f7ce0, 0.88f),
                                            Color::Hex(0x3db021, 0.88f), Color::Hex(0x7482a8, 0.88f)};
// The index is a group from 0 to widthGroupColors - 1, and it is not checked on access.
static constexpr Color widthGroupColor[widthGroupColors] = {Color::Hex(0x0f6670), Color::Hex(0xb92a45), Color::Hex(0x4b2599),
                                                            Color::Hex(0x1759ab), Color::Hex(0xb9550b)};
static constexpr Color lockColor{0, 0, 1, 1}, linkColor{0.5f, 0.5f, 0.5f, 1}, curtainColor{1, 0, 1, 1};
static constexpr Color pooledColor{1, 0.92156863f, 0.015686275f, 1};

// The number of the enum value is the index, so a new block type needs its colour at the matching
// place in the table.
Color SelectBlockColor(LogicBlockType type) { return selectBlockColor[int(type)]; }
Color WidthGroupColor(int group) { return widthGroupColor[group]; }

Color LevelBlockColor(int layer)
{
    // With 8 entries, 6 are for goods: layers 2 to 7 have their own, layer 8 gives 2 + 6 % 6 = 2
    // and starts again, and layer 10 gives 2 + 8 % 6 = 4.
    constexpr int goodsColors = int(std::size(levelBlockColor)) - 2; // they repeat on deeper layers
    return levelBlockColor[layer < 2 ? layer : 2 + (layer - 2) % goodsColors];
}

bool IsGoods(LogicBlockType type) { return type == LogicBlockType::FullBlock || type == LogicBlockType::NotFullBlock; }

void FillCell(UI_Cell &cell, Color color)
{
    cell.m_gBg.SetShape({.shape = gui::Shape::Rectangle, .fill = color, .line = Color::Hex(0xffffff), .lineWidth = 2, .corner = 6});
}

void ClearCell(UI_Cell &cell)
{
    // Size, texts and shape are all reset, since a block may have changed each of them.
    cell.SetSize({cellSize, cellSize});
    for(gui::Text *text : {&cell.m_txtFunc, &cell.m_txtAxis, &cell.m_txtGroupId, &cell.m_txtAngle, &cell.m_txtName})
        text->SetText("");
    cell.m_gBg.SetShape({.shape = gui::Shape::Rectangle, .fill = pooledColor, .line = {0, 0, 0, 1}, .lineWidth = 1});
}

static void RefreshFixedGroupDisplay(const LogicBlock &block, UI_Cell &cell)
{
    // Group 0 means that the block belongs to no group.
    cell.m_txtGroupId.SetText(IsGoods(block.type) && block.fixedGroupId ? Format("g:{0}", block.fixedGroupId) : "");
}

static void RefreshCellFunctionDisplay(const LogicBlock &block, UI_Cell &cell)
{
    using enum BlockFunctionType;
    // Shelves and boxes count as having no block function, which empties the text. A shelf's own
    // function may fill the same text afterwards.
    const BlockFunctionType function = IsGoods(block.type) ? block.blockFunctionType : NoFunction;
    cell.m_txtFunc.SetFontSize(IsGoods(block.type) ? 19 : 16);
    cell.m_txtFunc.SetText(function == NoFunction  ? ""
                           : function == BombBlock ? Format(English("炸弹{0}"), block.blockFunctionNum)
                           : function == IceBlock  ? English("冰")
                                                   : English("未知"));
}

static void RefreshAngleDisplay(int angle, UI_Cell &cell) { cell.m_txtAngle.SetText(angle ? ToText(angle) : ""); }

static void RefreshAxisDisplay(int axis, UI_Cell &cell)
{
    // "R" is measured from the right edge: a cell 100 wide with a text 10 wide puts it at 100 - 10
    // - 4 = 86. The cell therefore needs its final size before this call.
    constexpr float margin = 4;
    cell.m_txtAxis.SetText(axis == 1 ? "L" : axis == 2 ? "R" : "");
    cell.m_txtAxis.SetX(axis == 2 ? cell.Width() - cell.m_txtAxis.Width() - margin : margin);
}

static void RefreshShelfFunctionTypeDisplay(const ShelfFunctionRecord &record, UI_Cell &cell)
{
    const auto show = [&](const std::string &text, Color color) {
        cell.m_txtFunc.SetText(text);
        FillCell(cell, color);
    };
    switch(record.shelfFunctionType)
    {
    // Keeps the fill and the empty function text that the earlier steps have set.
    case ShelfFunctionType::NoFunction:
        return;
    case ShelfFunctionType::LockShelf:
        return show(Format(English("锁链{0}"), record.shelfFunctionNum), lockColor);
    case ShelfFunctionType::LinkShelf:
        return show(English("粘连"), linkColor);
    // Here the number is a flag: 0 is a closed curtain, anything else an open one.
    case ShelfFunctionType::CurtainShelf:
        return show(record.shelfFunctionNum ? English("窗帘:开") : English("窗帘:关"), curtainColor);
    }
}

void RefreshCellDisplay(const LogicBlock &block, UI_Cell &cell, int layer, const ShelfSettings &shelf)
{
    const bool isShelf = !IsGoods(block.type) && block.type != LogicBlockType::BoxBlock;
    // Goods and boxes get default settings whatever the caller passes, so no angle, axis or shelf
    // function appears on them.
    const ShelfSettings shown = isShelf ? shelf : ShelfSettings();
    // The fill comes first, because a shelf with a function replaces it with the colour of that
    // function in the last step.
    FillCell(cell, IsGoods(block.type) ? LevelBlockColor(layer) : SelectBlockColor(block.type));
    RefreshFixedGroupDisplay(block, cell);
    RefreshCellFunctionDisplay(block, cell);
    RefreshAngleDisplay(shown.angle, cell);
    RefreshAxisDisplay(shown.axis, cell);
    RefreshShelfFunctionTypeDisplay(shown.record, cell);
}
}
