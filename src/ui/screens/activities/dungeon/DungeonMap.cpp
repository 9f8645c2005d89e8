/*
 * Builds the dungeon's map in one tall row of a list and marks the player's progress on it.
 * AddPieces stacks the background pieces and collects the centres of their placeholders, and
 * AddButtons then puts levels and chests on those centres. The look methods only change the state
 * of buttons that exist already, and the offset methods turn a button's place into a scroll
 * position for ScrollTo.
 */
#include "ui/screens/activities/dungeon/DungeonMap.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/List.h"
#include "engine/gui/Tween.h"
#include "ui/GUIDungeon/UI_DungeonUIBottom.h"
#include "ui/GUIDungeon/UI_DungeonUILookType.h"
#include "ui/GUIDungeon/UI_DungeonUIMid.h"
#include "ui/GUIDungeon/UI_DungeonUIPlayBtnParticle.h"
#include "ui/GUIDungeon/UI_DungeonUITop.h"
#include <algorithm>

using namespace GUIDungeon;

static constexpr int fixedLevels = 10, fixedChests = 2; // what DungeonUILookType seats
static constexpr int endSlots = 4, midSlots = 4;        // of the bottom and top pieces together, and of a middle piece

// The path is drawn pale and tinted by theme.
static const Color pathColours[] = {
    {0.96f, 0.7f, 0.38f, 1}, {1, 0.88f, 0.6f, 1}, {1, 0.95f, 0.8f, 1}, {0.8f, 0.68f, 1, 1}, {0.94f, 0.98f, 1, 1}};

// The map keeps references to the list and the dungeon, so both must outlive it. AddPieces has to
// run first, since AddButtons indexes the slots it collects.
DungeonMap::DungeonMap(gui::List &pane, const ActivityDungeon &dungeon) : pane(pane), content(pane.AddRow()), dungeon(dungeon)
{
    AddPieces();
    AddButtons();
}

// A dungeon that does not fit the fixed map is built from pieces, whatever its row says.
bool DungeonMap::IsFixedLayout() const
{
    return !dungeon.IsAutoBuildUI() && dungeon.GetLevelCount() <= fixedLevels && dungeon.GetRewardCount() <= fixedChests;
}

static void CollectSlots(const gui::Component &piece, const std::string &name, std::vector<Vec2> &centres)
{
    // Placeholders are numbered from 1, and the first missing number ends the search, so a gap
    // would hide the rest. The piece must have its final position by now, because the centres are
    // in the content's coordinates.
    for(int slot = 1; const gui::Object *place = piece.Find(name + ToText(slot)); ++slot)
        centres.push_back(piece.Position() + place->Position() + place->Size() / 2);
}

void DungeonMap::AddPieces()
{
    std::vector<gui::Component *> pieces;
    if(IsFixedLayout())
        pieces.push_back(&content.AddNew(UI_DungeonUILookType::CreateInstance()));
    else
    {
        pieces.push_back(&content.AddNew(UI_DungeonUIBottom::CreateInstance()));
        // For 10 levels, seats goes 4, 8, 12, which adds two middle pieces. Up to 4 levels need
        // none.
        for(int seats = endSlots; seats < dungeon.GetLevelCount(); seats += midSlots)
            pieces.push_back(&content.AddNew(UI_DungeonUIMid::CreateInstance()));
        pieces.push_back(&content.AddNew(UI_DungeonUITop::CreateInstance()));
    }

    float height = 0;
    for(const gui::Component *piece : pieces)
        height += piece->Height();
    // A path shorter than the pane still fills it: the pieces stand at the bottom and the spare
    // room is above them.
    float y = std::max(height, pane.Height());
    content.SetHeight(y);
    pane.SetRowHeight(0, y);
    for(gui::Component *piece : pieces)
    {
        // Positions count from the top, so going down from the full height puts the first piece
        // lowest and collects the slots from the bottom up.
        y -= piece->Height();
        piece->SetPosition({0, y});
        // The theme index must be 0 to 4, as there are five colours, and each piece needs a child
        // named "Line".
        piece->Find("Line")->SetTint(pathColours[dungeon.GetUiContorllerIndex()]);
        CollectSlots(*piece, "PlayPlaceholder", playBtnPositons);
        CollectSlots(*piece, "RewardPlaceholder", rewardBtnPositons);
    }
}

template <class Button> static Button &AddCentred(gui::Component &parent, const std::string &name, Vec2 centre)
{
    Button &button = parent.AddNew(Button::CreateInstance());
    button.SetName(name);
    button.SetPosition(centre - button.Size() / 2);
    return button;
}

void DungeonMap::AddButtons()
{
    const int levels = dungeon.GetLevelCount(), chests = dungeon.GetRewardCount(), lastSlot = int(rewardBtnPositons.size()) - 1;
    for(int chest = 0; chest < chests; ++chest)
    {
        const int level = dungeon.GetCurentDungeonInfo().rewardLevel[std::size_t(chest)];
        // A chest for the last level takes the topmost slot. Otherwise the fixed map seats chests
        // in their own order, while a built map puts them by their level: level 5 takes slot 4, or
        // the last slot if there are fewer.
        const int slot = level == levels ? lastSlot : IsFixedLayout() ? chest : std::clamp(level - 1, 0, lastSlot);
        auto &button = AddCentred<UI_DungeonRewardBtn>(content, Format("RewardBtn{0}", chest + 1), rewardBtnPositons[std::size_t(slot)]);
        button.m_ChestCom.m_ChestType.Select(dungeon.GetRewardUiType(chest));
        button.m_IsFinal.Select(chest == chests - 1);
        rewardBtns.push_back(&button);
    }
    for(int level = 1; level <= levels; ++level)
    {
        auto &button = AddCentred<UI_DungeonUIPlayBtn>(content, Format("PlayBtn{0}", level), playBtnPositons[std::size_t(level - 1)]);
        button.SetTitle(ToText(level));
        playBtns.push_back(&button);
    }
}

void DungeonMap::InitPlayBtnLookType(ActivityDungeon::RecordType record)
{
    const int next = dungeon.GetRecoreCurentIndex(record);
    const std::vector<int> passed = dungeon.GetRecorePassedIndex(record);
    // The next level is tested first, so it shows as selected even if the record also lists it as
    // passed.
    for(int index = 0; index < std::ssize(playBtns); ++index)
        playBtns[std::size_t(index)]->m_LookType.Select(index == next                       ? "Selected"
                                                        : std::ranges::count(passed, index) ? "Passed"
                                                                                            : "UnPassed");
    ShowParticaleUI(next);
}

void DungeonMap::ShowParticaleUI(int index)
{
    // The old marker goes before the range test, so an index without a button leaves the map with
    // no marker at all.
    if(marker)
        marker->RemoveFromParent();
    marker = {};
    if(index < 0 || index >= std::ssize(playBtns))
        return;
    auto &sparkles = AddCentred<UI_DungeonUIPlayBtnParticle>(content, "Marker", playBtnPositons[std::size_t(index)]);
    gui::PlayEffect(sparkles.m_Particle1, "DungeonPlayBtnEffect");
    gui::PlayEffect(sparkles.m_Particle2, "DungeonPlayBtnEffect");
    marker = sparkles;
}

void DungeonMap::InitRewardBtnLookType()
{
    // Draws the state at the time of the call, so it has to be called again after a chest has been
    // rewarded.
    for(int chest = 0; chest < std::ssize(rewardBtns); ++chest)
        rewardBtns[std::size_t(chest)]->m_ChestCom.m_IsOpen.Select(dungeon.IsRewarded(chest));
}

// Puts a button a little below the middle of the screen, so that the way ahead shows.
float DungeonMap::OffsetOf(const gui::Object &button) const
{
    // The button's centre comes to 62% of the pane's height. With a centre at 1500 and a pane of
    // 1000 the offset is 1500 - 620 = 880, kept within the scroll range.
    return std::clamp(button.Y() + button.Height() / 2 - pane.Height() * 0.62f, 0.f, pane.Range().y);
}

float DungeonMap::OffsetOfLevel(int index) const
{
    // An index without a button, such as -1, scrolls to the top of the map.
    return index < 0 || index >= std::ssize(playBtns) ? 0 : OffsetOf(*playBtns[std::size_t(index)]);
}
float DungeonMap::OffsetOfChest(int index) const
{
    // The last chest, or an index past it, also gives the top. The size is signed, so a map
    // without chests compares with -1 and is never indexed from 0 upwards.
    return index >= std::ssize(rewardBtns) - 1 ? 0 : OffsetOf(*rewardBtns[std::size_t(index)]);
}

Task<> DungeonMap::ScrollTo(float offset, float seconds)
{
    // The tween may outlive the list, so each step checks the weak reference and does nothing once
    // the list is gone.
    const auto step = [list = Weak<gui::List>(pane)](float y) {
        if(list)
            list->SetOffset({0, y});
    };
    return gui::Tween(pane.Offset().y, offset, step).In(seconds, gui::Ease::SineInOut).Done();
}
