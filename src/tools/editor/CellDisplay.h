#pragma once
#include "data/levels/MapData.h"

namespace GuiEditor
{
class UI_Cell;
}

// How the editor draws blocks: their colours, and the texts on their cells.
namespace GameEditor
{
constexpr int cellSize = 20; // units of the board

// What a shelf has besides its rectangle.
struct ShelfSettings
{
    int angle = 0, axis = 0;
    ShelfFunctionRecord record;
};

// The grid. Its cells are clear, so that none covers the line of its neighbour.
constexpr Color fillColor = Color::Hex(0xffffff, 0), lineColor = Color::Hex(0xeee3d0), overScreenLineColor = Color::Hex(0xbfe2f7);
constexpr Color chosenColor{0, 1, 0, 1};
Color SelectBlockColor(LogicBlockType type);
Color LevelBlockColor(int layer);
Color WidthGroupColor(int group);
constexpr int widthGroupColors = 5;

bool IsGoods(LogicBlockType type);
void FillCell(GuiEditor::UI_Cell &cell, Color color);
void ClearCell(GuiEditor::UI_Cell &cell); // back to one empty grid cell
void RefreshCellDisplay(const LogicBlock &block, GuiEditor::UI_Cell &cell, int layer, const ShelfSettings &shelf);
}
