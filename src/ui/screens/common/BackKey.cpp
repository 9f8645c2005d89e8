#include "ui/screens/common/BackKey.h"
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "engine/gui/Component.h"
#include "engine/gui/Stage.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include <algorithm>

static gui::Object *FindWayOut(gui::Component &component)
{
    static constexpr std::string_view buttons[] = {"GuiGameStage/CloseButton", "GuiGameStage/Btn_Close", "GuiGameStage/Btn_Cancel",
                                                   "GuiGameStage/BtnBackHome"};
    for(int i = 0; i < component.ChildCount(); ++i)
        if(auto *child = dynamic_cast<gui::Component *>(&component.ChildAt(i)))
        {
            if(std::ranges::count(buttons, child->Url()) && gui::Stage::Current().Reaches(child->Center(), *child))
                return child;
            if(gui::Object *found = FindWayOut(*child))
                return found;
        }
    return nullptr;
}

static gui::Object *FindMask()
{
    gui::Stage &stage = gui::Stage::Current();
    gui::Component &screens = stage.Root();
    const Vec2 foot = {stage.Size().x / 2, stage.Size().y - 10};
    for(int i = 0; i < screens.ChildCount(); ++i)
        if(auto *screen = dynamic_cast<gui::Component *>(&screens.ChildAt(i)))
            if(gui::Object *mask = screen->Find("CloseMask"); mask && stage.Reaches(foot, *mask))
                return mask;
    return nullptr;
}

// In these windows the X gives up a level, a streak or prizes, so only a finger may tap it.
static bool GivesUp(const gui::Object &way)
{
    using enum UISortingOrder;
    static constexpr UISortingOrder windows[] = {LevelFailedUIWin_UIView, ActInsLevelFailedUIWin_UIView, DungeonFailedUI_UIView,
                                                 StreakClimbFailedUI_UIView};
    const gui::Object *screen = &way;
    while(screen->Parent() && screen->Parent() != &gui::Stage::Current().Root())
        screen = screen->Parent();
    const auto window = UISortingOrder(screen->SortingOrder());
    if(window == TreasureHuntingUI_UIView) // an ended dig is left for good
        return GameEntry::DataManager().Get<ActivityTreasureHunting>().HasEnded();
    const Level *level = GameEntry::GameController().GetLevel();
    if(window == StreakLeaveUI_UIView && level) // a level that still runs goes on
        return level->isGameOver;
    return std::ranges::count(windows, window);
}

void GoBack()
{
    if(gui::InputLock::Held())
        return;
    gui::Object *way = FindWayOut(gui::Stage::Current().Root());
    if(!way)
        way = FindMask();
    if(way && !GivesUp(*way))
        way->Click();
}
