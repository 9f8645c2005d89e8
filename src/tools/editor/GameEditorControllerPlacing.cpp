/*
 * Turns pointer and key input into changes of the map: placing, replacing, erasing and moving
 * blocks. OnPointer records the pointer and buttons, and Update uses them to move the brush and to
 * erase while Control and the right button are held. A press asks WhyNotHere first and calls
 * PutBlock only if there is no objection. Placing and removing change the map data, the shelf
 * settings and UiMap at the same index, while MoveMapCell changes the rectangles and redraws
 * everything.
 */
#include "engine/app/App.h"
#include "game/board/Block.h"
#include "tools/editor/GameEditorController.h"

namespace GameEditor
{
// ---- input ----

void GameEditorController::Update()
{
    FitToScreen();
    if(!currentMapData)
        return;
    OnSelectBlockMove();
    // Runs on each update while both are held, so dragging clears a trail; one update removes at
    // most one block.
    if(isControlDown && isRightDown && IsPointerOnBoard())
        Erase();
    const Vec2 cell = ConverToLogicPosition(GetMousePosition(), 1);
    EditorUI.m_Status.SetText(IsPointerOnBoard() ? Format("column {0}, row {1}", cell.x, cell.y) : "");
}

void GameEditorController::OnPointer(const InputEvent &event)
{
    using Kind = InputEvent::Kind;
    if(event.kind == Kind::TouchCancel)
        return;
    pointer = event.position / app.stage.PixelsPerUnit();
    isControlDown = event.control;
    if(event.kind == Kind::RightDown || event.kind == Kind::RightUp)
        isRightDown = event.kind == Kind::RightDown;
    if(event.kind == Kind::RightDown)
        OnRightClick();
    // typedIn holds the field that had the focus at the last touch, so only the first touch into a
    // field selects its text. A touch that leaves no text field focused resets it to null.
    if(event.kind == Kind::TouchEnd)
        if(auto *field = dynamic_cast<gui::TextInput *>(app.stage.Focus()); std::exchange(typedIn, field) != field && field)
            field->SelectAll(); // so that a typed number replaces the old one
    if(event.kind != Kind::TouchBegin)
        return;
    const bool isPlacing = selectBlock && IsPointerOnBoard();
    if(const std::string refusal = isPlacing ? WhyNotHere() : ""; isPlacing && refusal.empty())
        PutBlock();
    else
    {
        // A press that places nothing also clears the chosen shelf, before any refusal is shown.
        SelectMoveBoardBlockUI(0, nullptr);
        if(isPlacing)
            ShowMessage(refusal);
    }
}

void GameEditorController::OnKey(int key)
{
    const int dx = (key == Key::Right) - (key == Key::Left), dy = (key == Key::Up) - (key == Key::Down);
    if(dx || dy)
        MoveMapCell(dx, dy);
}

Vec2 GameEditorController::GetMousePosition() const { return m_GameBoard.FromStage(pointer); }

// False while something lies over the board there, such as an open combo box.
bool GameEditorController::IsPointerOnBoard() const
{
    // Climbs from the topmost object under the pointer to the board, its panel or the editor
    // itself. Something that belongs to none of them ends at null and hides the board.
    const gui::Object *object = app.stage.ObjectAt(pointer);
    while(object && object != &m_GameBoard && object != &EditorUI.m_GameBoard && object != &EditorUI)
        object = object->Parent();
    return object && currentMapData && Rect{0, 0, m_GameBoard.Width(), m_GameBoard.Height()}.Contains(GetMousePosition());
}

// ---- the brush ----

void GameEditorController::SelectBlock(Vec2 size, LogicBlockType type)
{
    // All checks come before DropSelectBlock, so a refused choice leaves the present brush in
    // hand.
    if(!currentMapData)
        return ShowMessage("Build or load a map first");
    if(IsGoods(type) && currentLevelIndex < 2)
        return ShowMessage("Goods go on layer 2 or above: add or choose one");
    if(size.x < 1 || size.x > float(mapSize.columns))
        return ShowMessage(Format("The length must be 1 to {0}", mapSize.columns));
    DropSelectBlock();
    currentSelectBlockSize = size;
    currentLogicBlockType = type;
    Log::Debug("选中{0}*{1}块!", size.x, size.y);
    selectBlock = &CreateCell(GetMousePosition(), size);
    RefreshSelectBlock();
    RefreshSelectZone();
}

void GameEditorController::DropSelectBlock()
{
    if(selectBlock)
        ReleaseCell(*std::exchange(selectBlock, nullptr));
    RefreshSelectZone();
}

int GameEditorController::BrushLayer() const
{
    // The comparison serves as a number: 1 for a box, 0 for a shelf.
    return IsGoods(currentLogicBlockType) ? currentLevelIndex : currentLogicBlockType == LogicBlockType::BoxBlock;
}

ShelfSettings GameEditorController::BrushSettings() const
{
    return currentLogicBlockType == LogicBlockType::ShelfBlock ? currentShelf : currentDropShelf;
}

LogicBlock GameEditorController::BlockAtPointer() const
{
    // The pointer holds the upper left corner, but a block is stored by its lower edge, so the
    // height goes in too. With 20 rows, row 5 from the top and height 2 give y = 13.
    const Vec2 size = currentSelectBlockSize, place = ConverToLogicPosition(GetMousePosition(), int(size.y));
    return {{place.x, place.y, size.x, size.y}, currentLogicBlockType, blockFunctionType, blockFunctionNum, fixedBlockGroupId};
}

void GameEditorController::RefreshSelectBlock()
{
    if(!selectBlock)
        return;
    selectBlock->SetSortingOrder(BrushLayer() + 1);
    RefreshCellDisplay(BlockAtPointer(), *selectBlock, BrushLayer(), BrushSettings());
}

void GameEditorController::OnSelectBlockMove()
{
    // Snaps to the grid where the block fits and follows the pointer freely elsewhere.
    if(selectBlock)
        selectBlock->SetPosition(IsBlockInMap() ? ConverToGuiPosition(BlockAtPointer().ract) : GetMousePosition());
}

// ---- placing ----

bool GameEditorController::IsBlockInMap() const
{
    constexpr float slack = cellSize / 2;
    // The end is measured from the raw pointer, but the block snaps left and up to a whole cell,
    // so half a cell too far still fits. On 10 columns, a block 2 wide held at 8.4 ends at 10.4
    // and lands on column 8; at 8.6 it is refused.
    const Vec2 corner = GetMousePosition(), end = corner + currentSelectBlockSize * cellSize;
    return corner.x > 0 && corner.y > 0 && end.x < m_GameBoard.Width() + slack && end.y < m_GameBoard.Height() + slack;
}

std::vector<int> GameEditorController::Overlapped(int layer, const Rect &ract) const
{
    std::vector<int> indexes;
    const std::vector<LogicBlock> &blocks = currentMapData->logicMap[layer].blocks;
    for(int i = 0; i < int(blocks.size()); ++i)
        if(IsRectCross(blocks[i].ract, ract))
            indexes.push_back(i);
    return indexes;
}

bool GameEditorController::CanPutContainer(const Rect &ract) const
{
    // Shelves and boxes need room on every layer, hidden ones included, so goods already there
    // block them too.
    for(int layer = 0; layer < int(UiMap.size()); ++layer)
        if(!Overlapped(layer, ract).empty())
            return false;
    return true;
}

bool GameEditorController::IsBlockCanPutIn() const { return WhyNotHere().empty(); }

// Goods keep clear of shelves, and stand wholly inside a box or outside it. With Control they may replace one good of their layer.
std::string GameEditorController::WhyNotHere() const
{
    if(!IsBlockInMap())
        return "It would reach over the edge: the pointer holds its upper left corner";
    const Rect ract = BlockAtPointer().ract;
    if(!IsGoods(currentLogicBlockType))
        return CanPutContainer(ract) ? "" : "Something is in the way here";
    if(!Overlapped(0, ract).empty())
        return "A shelf is in the way: click where the good's upper left corner belongs";
    const std::vector<int> boxes = Overlapped(1, ract);
    // One box must hold the good entirely. If a box spans x 2 to 6, a good 2 wide at x 5 ends at 7
    // and is refused.
    const auto holds = [&](int index) {
        const Rect &box = currentMapData->logicMap[1].blocks[index].ract;
        return ract.x >= box.x && ract.Right() <= box.Right() && ract.y >= box.y && Top(ract) <= Top(box);
    };
    if(!boxes.empty() && std::none_of(boxes.begin(), boxes.end(), holds))
        return "A good stands wholly inside a box or outside it";
    if(const std::size_t goods = Overlapped(currentLevelIndex, ract).size(); goods > (isControlDown ? 1u : 0u))
        return goods > 1 ? "Other goods are in the way here" : "A good is in the way: hold Control to replace it";
    return "";
}

void GameEditorController::PutBlock()
{
    const LogicBlock block = BlockAtPointer();
    const int layer = BrushLayer();
    const ShelfSettings shelf = BrushSettings();
    // WhyNotHere lets at most one overlapped block through, so the first is the only one to
    // replace.
    if(const std::vector<int> replaced = Overlapped(layer, block.ract); !replaced.empty())
        RemoveBlockUI(layer, *UiMap[layer][replaced[0]]);
    if(layer == 0)
    {
        // The settings are appended along with the shelf, so that its index is the same in all
        // lists.
        currentMapData->boardAngles.push_back(shelf.angle);
        currentMapData->boardAxis.push_back(shelf.axis);
        currentMapData->shelfFunctionRecords.push_back(shelf.record);
    }
    currentMapData->AddBlock(layer, block);
    CreateBlock(block, layer, shelf);
    RefreshFAndNFList();
}

// ---- removing ----

void GameEditorController::RemoveBlockUI(int layer, UI_Cell &cell)
{
    // The choice is an index, which the erasing below would shift to another shelf. It is cleared
    // first, while cells and blocks still match.
    SelectMoveBoardBlockUI(0, nullptr);
    MapData &map = *currentMapData;
    const int index = int(std::find(UiMap[layer].begin(), UiMap[layer].end(), &cell) - UiMap[layer].begin());
    const auto erase = [index](auto &list) { list.erase(list.begin() + index); };
    ReleaseCell(cell);
    erase(UiMap[layer]);
    map.RemoveBlock(layer, index);
    if(layer == 0)
    {
        erase(map.boardAngles);
        erase(map.boardAxis);
        erase(map.shelfFunctionRecords);
    }
    Log::Write(Log::Level::Debug, MapData_Json::ToMapData_Json(map));
}

// Puts the brush away; without one, removes the topmost visible block under the pointer.
void GameEditorController::OnRightClick()
{
    if(selectBlock)
        return DropSelectBlock();
    // With Control held, Update does the removing through Erase.
    if(isControlDown)
        return;
    const gui::Object *hit = app.stage.ObjectAt(pointer);
    for(int layer = 0; hit && layer < int(UiMap.size()); ++layer)
        for(UI_Cell *cell : UiMap[layer])
            if(cell == hit || cell == hit->Parent())
            {
                RemoveBlockUI(layer, *cell);
                // Must leave the loops at once, since the removal has changed the list they walk
                // over.
                return RefreshFAndNFList();
            }
}

void GameEditorController::Erase()
{
    const Vec2 cell = ConverToLogicPosition(GetMousePosition(), 1);
    int layer = 0, index = 0;
    if(!currentMapData->FindCurrentPositionBlockIndex(int(cell.x), int(cell.y), layer, index))
        return;
    RemoveBlockUI(layer, *UiMap[layer][index]);
    RefreshFAndNFList();
}

// ---- moving ----

// Only a cell of layer 0 can be chosen; any other leaves nothing chosen.
void GameEditorController::SelectMoveBoardBlockUI(int layer, const UI_Cell *cell)
{
    // Restores the look of the shelf chosen before, since FillCell had painted over it.
    if(const int before = std::exchange(currentSelectMoveBoardBlock, -1); before >= 0)
        RefreshCellDisplay(currentMapData->logicMap[0].blocks[before], *UiMap[0][before], 0, SettingsOf(before));
    if(layer != 0 || !cell)
        return;
    currentSelectMoveBoardBlock = int(std::find(UiMap[0].begin(), UiMap[0].end(), cell) - UiMap[0].begin());
    FillCell(*UiMap[0][currentSelectMoveBoardBlock], chosenColor);
}

bool GameEditorController::IsBlockInBoard(const Rect &shelf, const Rect &block)
{
    // Only the block's left edge and its height above the shelf count. For a shelf at x 2, y 3 and
    // 10 wide, a block at x 11, y 8 belongs to it; one at x 12 or at y 9 does not.
    return block.x >= shelf.x && block.x < shelf.Right() && block.y > shelf.y && block.y - shelf.y < 6;
}

// Moves the chosen shelf with everything on it, or the whole layout.
void GameEditorController::MoveMapCell(int dx, int dy, int dwidth, int dheight)
{
    if(!currentMapData)
        return;
    const LogicBlock *chosen = currentSelectMoveBoardBlock < 0 ? nullptr : &currentMapData->logicMap[0].blocks[currentSelectMoveBoardBlock];
    // A copy, because the loop moves the chosen shelf itself and later blocks must still be
    // compared with its old place.
    const Rect shelf = chosen ? chosen->ract : Rect();
    for(LogicLevel &layer : currentMapData->logicMap)
        for(LogicBlock &block : layer.blocks)
            if(Rect &r = block.ract; !chosen || &block == chosen || IsBlockInBoard(shelf, r))
                r = {r.x + float(dx), r.y + float(dy), r.width + float(dwidth), r.height + float(dheight)};
    Redraw();
}
}
