#pragma once
#include "activities/dungeon/ActivityDungeon.h"
#include "ui/GUIDungeon/UI_DungeonRewardBtn.h"
#include "ui/GUIDungeon/UI_DungeonUIPlayBtn.h"

namespace gui
{
class List;
}

// The scrolling path of the dungeon's map, with level 1 at the bottom. It builds its buttons inside a list and draws a record on them.
class DungeonMap
{
public:
    DungeonMap(gui::List &pane, const ActivityDungeon &dungeon);

    void InitPlayBtnLookType(ActivityDungeon::RecordType record); // passed, next or ahead
    void InitRewardBtnLookType();                                 // closed or open

    // Scroll positions.
    float OffsetOfLevel(int index) const;
    float OffsetOfChest(int index) const;
    Task<> ScrollTo(float offset, float seconds);

    std::vector<GUIDungeon::UI_DungeonUIPlayBtn *> playBtns;
    std::vector<GUIDungeon::UI_DungeonRewardBtn *> rewardBtns;

private:
    bool IsFixedLayout() const;
    void AddPieces();
    void AddButtons();
    void ShowParticaleUI(int index);
    float OffsetOf(const gui::Object &button) const;

    gui::List &pane;
    gui::Component &content;
    const ActivityDungeon &dungeon;
    std::vector<Vec2> playBtnPositons, rewardBtnPositons; // centres of the pieces' slots, from the bottom up
    Weak<gui::Object> marker;                             // sparkles around the next level
};
