/*
 * Builds the hanging shelves from the level's boards, assigns goods to them, and moves shelves
 * when one is emptied or restored. OnRemoveBlock takes an empty shelf out of the container and
 * lets those above fall, while OnRevertBlock puts it back and lifts whatever rests in its place.
 * Rows count upwards, and a shelf's goods stand one row above it. Removed shelves stay in the
 * deque and are listed in dropLineRecoders, so a good's shelfLine can still lead back to its
 * shelf.
 */
#include "game/props/GameDropLineLogicUtils.h"
#include "game/board/Board.h"
#include <algorithm>

// Shelves that touch support each other.
static bool IsLineCross(const ShelfLine &a, const ShelfLine &b) { return a.x <= b.x + b.width && b.x <= a.x + a.width; }

static bool IsBlockOnLine(const Block &block, const ShelfLine &line)
{
    return line.x <= block.ract.x && block.ract.Right() <= float(line.x + line.width) && block.Row() == line.y + 1;
}

GameDropLineLogicUtils::GameDropLineLogicUtils(Board &board)
{
    const MapData &map = board.mapData;
    const std::vector<LogicBlock> &shelves = map.logicMap[0].blocks;
    // Boards of type ShelfBlock do not hang and are skipped. Missing angles and axes default to 0.
    for(std::size_t i = 0; i < shelves.size(); ++i)
        if(const Rect &r = shelves[i].ract; shelves[i].type != LogicBlockType::ShelfBlock)
            AddShelfLine({.x = int(r.x),
                          .y = int(r.y),
                          .width = int(r.width),
                          .angle = i < map.boardAngles.size() ? float(map.boardAngles[i]) : 0,
                          .axis = i < map.boardAxis.size() ? map.boardAxis[i] : 0});
    if(Empty())
        return;
    shelfLineContainer.InitShelfLineComplated();
    InitBlockComplated(board);
}

void GameDropLineLogicUtils::InitBlockComplated(Board &board)
{
    const std::vector<ShelfLine *> &standing = Standing();
    Goods covered; // goods whose places magnets have taken
    // Going backwards lets the erase at k leave the indices still to be visited unchanged.
    for(std::size_t layer = 0; layer < board.blocks.size(); ++layer)
        for(std::size_t k = board.blocks[layer].size(); k-- > 0;)
        {
            Block &block = *board.blocks[layer][k];
            const auto line = std::find_if(standing.begin(), standing.end(), [&](const ShelfLine *l) { return IsBlockOnLine(block, *l); });
            if(line == standing.end())
                continue;
            if(block.isExtrusion)
            {
                covered.push_back(&block);
                board.blocks[layer].erase(board.blocks[layer].begin() + k);
                continue;
            }
            (*line)->Add(block, int(layer));
            block.shelfLine = *line;
        }
    PlaceCovered(std::move(covered), board);
    shelfLineContainer.InitShelfColor();
}

ShelfLine &GameDropLineLogicUtils::AddShelfLine(const ShelfLine &like)
{
    // A deque keeps its elements in place when it grows at the end, which the pointers held by
    // goods and by the lists of shelves depend on.
    ShelfLine &line = all.emplace_back(like);
    shelfLineContainer.Add(line);
    return line;
}

// Moves the goods that magnets have displaced to new shelves above the others.
void GameDropLineLogicUtils::PlaceCovered(Goods covered, Board &board)
{
    if(covered.empty() || board.blocks.empty())
        return;
    board.blocks[0].insert(board.blocks[0].end(), covered.begin(), covered.end());
    // Each pass builds on the highest row, which the previous pass may have just created, and the
    // loop ends when a pass places nothing. Above a shelf of width 9 at row 16, a new one hangs at
    // row 24 and takes three goods of width 3 at x + 0, x + 3 and x + 6, standing in row 25. The
    // width check before AddShelfLine ensures that a new shelf gets at least one good.
    for(bool placed = true; placed && !covered.empty();)
    {
        placed = false;
        for(ShelfLine *below : shelfLineContainer.GetRow(shelfLineContainer.MaxRow()))
        {
            if(covered.empty() || covered.back()->Width() > below->width)
                continue;
            ShelfLine &line =
                AddShelfLine({.x = below->x, .y = below->y + intervalY, .width = below->width, .angle = below->angle, .axis = below->axis});
            for(int x = line.x; !covered.empty() && x + covered.back()->Width() <= line.x + line.width;)
            {
                Block &block = *covered.back();
                covered.pop_back();
                block.ract.x = float(x);
                block.ract.y = float(line.y + 1);
                line.Add(block, 0);
                block.shelfLine = &line;
                x += block.Width();
                placed = true;
            }
        }
    }
}

// Compares with the positions in the level file, so it finds a shelf only while that shelf hangs
// where it started. Returns null for a board without goods.
ShelfLine *GameDropLineLogicUtils::GetShelfLineByRact(const LogicBlock &shelf) const
{
    const std::vector<ShelfLine *> &standing = Standing();
    const auto line = std::find_if(standing.begin(), standing.end(), [&](const ShelfLine *l) {
        return l->x == int(shelf.ract.x) && l->y == int(shelf.ract.y) && l->Count() > 0;
    });
    return line == standing.end() ? nullptr : *line;
}

int GameDropLineLogicUtils::IsLineCanDrop(const ShelfLine &line) const
{
    // Only rows with the same remainder modulo 8 matter. For row 26 these are 2, 10 and 18, and
    // the lowest occupied one becomes the floor. If that is 10, the shelf falls 16 rows when
    // nothing touches it on the way, but only 8 when a shelf in row 10 does.
    int floor = line.y % intervalY;
    while(floor < line.y && !shelfLineContainer.HasRow(floor))
        floor += intervalY;
    if(floor >= line.y) // nothing is below, so it falls to the ground
        floor = line.y % intervalY;
    int row = line.y;
    while(row - intervalY >= floor)
    {
        const auto below = shelfLineContainer.GetRow(row - intervalY);
        if(std::any_of(below.begin(), below.end(), [&](const ShelfLine *other) { return IsLineCross(*other, line); }))
            break;
        row -= intervalY;
    }
    return line.y - row;
}

bool GameDropLineLogicUtils::OnRemoveBlock(Block &block)
{
    block.isRemoved = true;
    // The shelf must record the removal before the test below asks whether it is empty.
    if(block.shelfLine)
        block.shelfLine->OnBlockRemoved(block);
    if(!IsBlockCanDropLine(block))
        return false;
    DropUpwardLine(*block.shelfLine);
    return true;
}

bool GameDropLineLogicUtils::IsBlockCanDropLine(const Block &block) const
{
    // Stands keeps a shelf that has already gone from being removed a second time.
    return block.shelfLine && block.shelfLine->IsAllBlockRemoved() && Stands(*block.shelfLine);
}

void GameDropLineLogicUtils::DropUpwardLine(ShelfLine &line)
{
    dropLineRecoders.push_back(&line);
    // Removed first, so that it no longer supports those above. The rows are then handled from the
    // bottom up, because each shelf's fall depends on where the lower ones have come to rest. The
    // first row without shelves ends the loop.
    shelfLineContainer.Remove(line);
    for(int row = line.y + intervalY; shelfLineContainer.HasRow(row); row += intervalY)
        for(ShelfLine *above : shelfLineContainer.GetRow(row))
            above->Drop(IsLineCanDrop(*above));
}

void GameDropLineLogicUtils::OnRevertBlock(Block &block)
{
    // Must be determined before OnBlockRevert, after which the shelf no longer counts as empty.
    ShelfLine *const line = block.shelfLine;
    const bool wasGone =
        line && line->IsAllBlockRemoved() && std::find(dropLineRecoders.begin(), dropLineRecoders.end(), line) != dropLineRecoders.end();
    block.isRemoved = false;
    if(!line)
        return;
    line->OnBlockRevert(block);
    if(!wasGone)
        return;

    line->Drop(IsLineCanDrop(*line)); // the rows below may have emptied in the meantime
    std::erase(dropLineRecoders, line);

    // Collects the shelves that touch the restored one in its own row, then those in the next row
    // that touch any of these, and so on. With the restored shelf at row 8 and touching shelves at
    // 8 and 16, these rise to 16 and 24. Lifting waits until the search is over, or a raised shelf
    // would turn up again in the next row.
    std::vector<ShelfLine *> under = {line}, lift;
    for(int row = line->y; !under.empty(); row += intervalY)
    {
        std::vector<ShelfLine *> next = shelfLineContainer.GetRow(row);
        std::erase_if(next, [&](const ShelfLine *other) {
            return std::none_of(under.begin(), under.end(), [&](const ShelfLine *u) { return IsLineCross(*u, *other); });
        });
        lift.insert(lift.end(), next.begin(), next.end());
        under = std::move(next);
    }
    for(ShelfLine *above : lift)
        above->RiseUp(intervalY);
    // Added last, since the search above would otherwise find the shelf in its own row and lift it
    // too.
    shelfLineContainer.Add(*line);
}
