/*
 * Draws the edited map and keeps the layer list, the goods counts and the messages beside it in
 * step with the data. Redraw rebuilds all of these from currentMapData. GenerateBlocks makes one
 * pooled cell per block, so that UiMap[layer][i] shows logicMap[layer].blocks[i]. Other methods
 * find a block through its cell's index, so blocks and cells must be added and removed together.
 * The grid beneath has its own cells, which GenerateMapBg replaces only when the map's size
 * changes.
 */
#include "data/tables/ToolTexts.h"
#include "engine/base/Parse.h"
#include "game/board/LevelCheckUtils.h"
#include "tools/editor/GameEditorController.h"
#include "ui/GuiEditor/UI_KindInputItem.h"
#include "ui/GuiEditor/UI_LevelSelectItem.h"
#include "ui/GuiEditor/UI_MessageItem.h"

using namespace GuiEditor;

namespace GameEditor
{
static constexpr Color wrongColor = Color::Hex(0xdc3338), rightColor = Color::Hex(0x237a17), warningColor = Color::Hex(0xb9550b);

// ---- the board ----

Vec2 GameEditorController::ConverToGuiPosition(const Rect &ract) const
{
    // Logic rows count upwards while the board's y runs downwards; the result is the upper left
    // corner. With 20 rows in total, a block at y 3 with height 2 starts 20 - 3 - 2 = 15 cells
    // from the top.
    return Vec2{ract.x, float(mapSize.rows + mapSize.overScreenRows) - ract.y - ract.height} * cellSize;
}

Vec2 GameEditorController::ConverToLogicPosition(Vec2 point, int height) const
{
    // Takes the point as the upper left corner of a block of that height: row 15 from the top with
    // height 2 gives 20 - 2 - 15 = 3. The casts cut towards zero, so a point just left of the
    // board still yields column 0; bounds need a separate test.
    return {float(int(point.x / cellSize)), float(mapSize.rows + mapSize.overScreenRows - height - int(point.y / cellSize))};
}

void GameEditorController::Redraw()
{
    // Must come before GenerateBlocks, because CreateBlock reads these flags. Every redraw
    // therefore makes hidden layers visible again.
    currentLevelVisiable.assign(currentMapData->logicMap.size(), true);
    GenerateBlocks();
    InitLevelSelectList();
    RefreshFAndNFList();
}

// The board is scaled to fit its panel.
void GameEditorController::GenerateMapBg(GridSize size)
{
    constexpr float largestScale = 1.25f;
    if(std::exchange(mapSize, size) == size)
        return;
    const int total = size.rows + size.overScreenRows;
    const Vec2 board = Vec2{float(size.columns), float(total)} * cellSize, room = EditorUI.m_GameBoard.Size();
    // The tighter direction decides: a board of 1000 by 2000 in a room of 500 by 500 allows 0.5
    // and 0.25, so the scale is 0.25.
    const float scale = std::min({largestScale, room.x / board.x, room.y / board.y});
    m_GameBoard.SetSize(board);
    m_GameBoard.SetPivot({});
    m_GameBoard.SetScale(scale);
    m_GameBoard.SetPosition((room - board * scale) / 2);
    m_GameBoard.SetVisible(true);
    EditorUI.m_Hint.SetVisible(false);

    for(; !mapBgCells.empty(); mapBgCells.pop_back())
        ReleaseCell(*mapBgCells.back());
    for(int column = 0; column < size.columns; ++column)
        for(int row = 0; row < total; ++row)
        {
            UI_Cell &cell = CreateCell(Vec2{float(column), float(row)} * cellSize, {1, 1});
            cell.m_gBg.SetShape({.shape = gui::Shape::Rectangle,
                                 .fill = fillColor,
                                 .line = row < size.overScreenRows ? overScreenLineColor : lineColor,
                                 .lineWidth = row % 8 == 0 || column % 8 == 0 ? 2.f : 1.f});
            mapBgCells.push_back(&cell);
        }
}

ShelfSettings GameEditorController::SettingsOf(int shelf) const
{
    return {currentMapData->boardAngles[shelf], currentMapData->boardAxis[shelf], currentMapData->shelfFunctionRecords[shelf]};
}

void GameEditorController::GenerateBlocks()
{
    for(const std::vector<UI_Cell *> &layer : UiMap)
        for(UI_Cell *cell : layer)
            ReleaseCell(*cell);
    MapData &map = *currentMapData;
    UiMap.assign(map.logicMap.size(), {});
    const std::size_t shelves = map.logicMap[0].blocks.size();
    // SettingsOf indexes these three lists by shelf, so each must have one entry per shelf.
    // Missing entries are filled with defaults and surplus ones cut off.
    map.boardAngles.resize(shelves);
    map.boardAxis.resize(shelves);
    map.shelfFunctionRecords.resize(shelves);
    for(int layer = 0; layer < int(map.logicMap.size()); ++layer)
        for(int i = 0; i < int(map.logicMap[layer].blocks.size()); ++i)
            CreateBlock(map.logicMap[layer].blocks[i], layer, layer == 0 ? SettingsOf(i) : ShelfSettings());
    if(currentSelectMoveBoardBlock >= 0)
        FillCell(*UiMap[0][currentSelectMoveBoardBlock], chosenColor);
}

void GameEditorController::CreateBlock(const LogicBlock &block, int layer, const ShelfSettings &shelf)
{
    UI_Cell &cell = CreateCell(ConverToGuiPosition(block.ract), block.ract.Size());
    cell.SetSortingOrder(layer + 1);
    cell.SetVisible(currentLevelVisiable[layer]);
    cell.SetTouchable(true);
    // With a brush in hand a click chooses nothing, as the press is then meant for placing.
    cell.OnClick([this, layer, &cell] { SelectMoveBoardBlockUI(layer, selectBlock ? nullptr : &cell); });
    RefreshCellDisplay(block, cell, layer, shelf);
    UiMap[layer].push_back(&cell);
}

// The position is in board units, the size in cells. A pooled cell may still carry settings from
// its last use, so they are set anew. Cells start untouchable; CreateBlock makes those of blocks
// clickable.
UI_Cell &GameEditorController::CreateCell(Vec2 position, Vec2 size)
{
    UI_Cell &cell = cellPools.Get();
    cell.SetPosition(position);
    cell.SetSize(size * cellSize);
    cell.SetSortingOrder(0);
    cell.SetTouchable(false);
    cell.SetVisible(true);
    return cell;
}

void GameEditorController::ReleaseCell(UI_Cell &cell)
{
    // Otherwise a reused cell would still run the click handler of its former layer.
    cell.Clicked().Clear();
    cell.SetVisible(false);
    ClearCell(cell);
    cellPools.Release(cell);
}

// ---- layers ----

void GameEditorController::InitLevelSelectList()
{
    EditorUI.m_LevelText.SetText(Format("Layers ({0})", UiMap.size()));
    EditorUI.m_LevelSeletZone.Show<UI_LevelSelectItem>(int(UiMap.size()), [this](int layer, UI_LevelSelectItem &row) {
        row.m_LevelText.SetText(ToText(layer));
        row.m_LevelText.SetColor(LevelBlockColor(layer));
        row.m_Role.SetText(layer == 0 ? "shelves" : layer == 1 ? "boxes" : "goods");
        gui::GraphData ground = row.m_BG.Shape();
        ground.fill = Color::Hex(layer == currentLevelIndex ? 0xc9f1ea : 0xf7eedd);
        row.m_BG.SetShape(ground);
        row.m_BG.OnClick([this, layer] { ChangeLevelIndex(layer); });
        row.m_VisibleBtn.SetTitle(currentLevelVisiable[layer] ? English("可见") : English("不可见"));
        row.m_VisibleBtn.SetAlpha(currentLevelVisiable[layer] ? 1 : 0.5f);
        row.m_VisibleBtn.OnClick([this, layer] { ChangeLevleVisible(layer); });
    });
    // The map may have fewer layers than before: with 3 layers, a current layer of 4 becomes 2.
    ChangeLevelIndex(std::min(currentLevelIndex, int(UiMap.size()) - 1));
    // -1 flips no flag and only applies the present ones to the cells.
    ChangeLevleVisible(-1);
}

void GameEditorController::ChangeLevleVisible(int layer)
{
    if(layer >= 0)
        currentLevelVisiable[layer].flip();
    for(std::size_t i = 0; i < UiMap.size(); ++i)
        for(UI_Cell *cell : UiMap[i])
            cell->SetVisible(currentLevelVisiable[i]);
    EditorUI.m_LevelSeletZone.Refresh();
}

void GameEditorController::ChangeLevelIndex(int layer)
{
    currentLevelIndex = layer;
    Log::Debug("current layer: {0}", layer);
    // Goods cannot be placed on layers 0 and 1, so a goods brush is not kept there.
    if(layer < 2 && IsGoods(currentLogicBlockType))
        DropSelectBlock();
    RefreshSelectBlock();
    RefreshSelectZone();
    EditorUI.m_LevelSeletZone.Refresh();
}

// ---- summary and validation ----

static std::string FixedGroupsText(const OrderedMap<int, int> &groups)
{
    std::string text;
    // A count that is not a multiple of three is shown in red: 4 is red, 6 is green.
    for(const auto &[group, count] : groups)
        text += Format(count % 3 ? "[color=#dc3338]{0}:{1} [/color]" : "[color=#237a17]{0}:{1} [/color]", group, count);
    return text;
}

void GameEditorController::RefreshFAndNFList()
{
    struct Width
    {
        int width, count, group;
        std::string fixed;
    };
    const std::vector<LogicBlock> goods = LevelCheckUtils::FindAllGoodsBlock(*currentMapData);
    const OrderedMap<int, int> counts = LevelCheckUtils::CalculateBlockWidthCount(goods);
    auto fixed = LevelCheckUtils::CalculateFixedWidthCount(goods);
    // Walks over a copy because entries are removed on the way. A width that has no goods left
    // loses its number of kinds.
    for(const auto &[width, kinds] : OrderedMap<int, int>(currentMapData->blockTypeKinds))
        if(!counts.Contains(width))
            currentMapData->blockTypeKinds.Remove(width);
    std::vector<Width> widths;
    // The group number follows the order of counts, not the sorted widths, and starts again after
    // widthGroupColors groups.
    for(const auto &[width, count] : counts)
        widths.push_back({width, count, int(widths.size()) % widthGroupColors, FixedGroupsText(fixed[width])});
    std::sort(widths.begin(), widths.end(), [](const Width &a, const Width &b) { return a.width < b.width; });

    EditorUI.m_NFKindList.Show<UI_KindInputItem>(int(widths.size()), [this, widths](int index, UI_KindInputItem &row) {
        const Width &one = widths[index];
        row.m_Tittle.SetText(Format(English("{0}宽度{1}"), one.group, one.width));
        row.m_Tittle.SetColor(WidthGroupColor(one.group));
        row.m_Num.SetText(Format(English("{0}个"), one.count));
        row.m_Num.SetColor(one.count % 3 ? wrongColor : rightColor);
        row.m_Fixed.SetText(one.fixed);

        gui::TextInput &input = row.m_KindInput;
        // Each kind needs three goods, so 7 goods of one width allow 7 / 3 = 2 kinds.
        const int kinds = currentMapData->blockTypeKinds[one.width], most = one.count / 3;
        input.SetText(ToText(kinds));
        input.SetColor(kinds > most ? wrongColor : rightColor);
        input.Changed.Set([this, &input, most, width = one.width] {
            // Text that is no number counts as -1, and nothing below 0 is stored. A number above
            // the limit is stored but shown in red: with 7 goods, typing 3 still changes the map.
            const int typed = Parse<int>(input.GetText()).value_or(-1);
            if(typed >= 0)
                currentMapData->ChangeValue(width, typed);
            input.SetColor(typed < 0 || typed > most ? wrongColor : rightColor);
            RefreshMessages();
        });
    });
    RefreshMessages();
}

// Errors, then what the game's own rules add to them, then warnings.
void GameEditorController::RefreshMessages()
{
    std::vector<std::pair<std::string, Color>> lines;
    const auto add = [&](const std::string &text, Color color) {
        for(std::string &line : Split(text, '\n'))
            if(!line.empty())
            {
                // The cast is needed because toupper is undefined for negative values, which bytes
                // of UTF-8 text can have as char.
                line[0] = char(std::toupper(static_cast<unsigned char>(line[0])));
                lines.push_back({line, color});
            }
    };
    const LevelMessages messages = LevelCheckUtils::ExtractLevelMsg(*currentMapData);
    add(messages.errors, wrongColor);
    // The rules run only if there is a goods layer, that is layer 2 or above. A finding whose text
    // already occurs in the errors is left out, so that it does not show twice.
    if(currentMapData->logicMap.size() > 2)
        for(const LevelFinding &finding : LevelCheckUtils::Check(*currentMapData))
            if(finding.rule->weight != LevelRule::Warning && messages.errors.find(finding.text) == std::string::npos)
                add(finding.text, wrongColor);
    if(!messages.warnings.empty())
        add(Format("{0}\n{1}", English("警告信息为:"), messages.warnings), warningColor);
    if(lines.empty())
        add("No findings", rightColor);

    EditorUI.m_Messages.Show<UI_MessageItem>(int(lines.size()), [lines](int index, UI_MessageItem &row) {
        row.m_Text.SetWords(lines[index].first);
        row.m_Text.SetColor(lines[index].second);
        row.m_Text.SetHeight(row.m_Text.TextSize().y + 6);
        row.SetHeight(row.m_Text.Height());
    });
}
}
