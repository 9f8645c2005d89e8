#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"

#include <functional>
#include <vector>

class ActivityTreasureHunting;
namespace gui
{
class Object;
}
namespace GuiActivityTreasureHunting
{
class UI_DigGem;
class UI_LatticeCom;
class UI_TopGemCom;
class UI_TreasureHuntingCom;
}

// The picture of one round: the covered cells, the gems under them and their slots in the target picture. It changes no data.
class DigMap
{
public:
    using Cell = GuiActivityTreasureHunting::UI_LatticeCom;

    DigMap(GuiActivityTreasureHunting::UI_TreasureHuntingCom &screen, const ActivityTreasureHunting &dig) : screen(screen), dig(dig) {}
    void Render(const std::function<void(int cell)> &onClickItem); // the current round, as the record has it
    const std::vector<Cell *> &Cells() const { return cells; }

    Task<> Strike(int cell);
    Task<> GemFlyToTarget(int gem);
    Task<> GemFlyToBox(const gui::Object &box); // a star from each slot
    void UncoverAll();

private:
    void RenderList(const std::function<void(int cell)> &onClickItem);
    void GemRender();
    void RenderSlots();
    Task<> FlyStar(Vec2 from, Vec2 to);
    Vec2 CellCorner(int cell) const;

    GuiActivityTreasureHunting::UI_TreasureHuntingCom &screen;
    const ActivityTreasureHunting &dig;
    float cellSize = 0;
    std::vector<Cell *> cells;
    std::vector<GuiActivityTreasureHunting::UI_DigGem *> gems; // these two in the order of gemInfos
    std::vector<GuiActivityTreasureHunting::UI_TopGemCom *> slots;
};
