#include "ui/screens/common/BackKey.h"
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "engine/gui/Button.h"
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
            const bool isWayOut = std::ranges::count(buttons, child->Url()) || child->Name() == "OKBtn"; // "New place!" has no X
            if(isWayOut && gui::Stage::Current().Reaches(child->Center(), *child))
                return child;
            if(gui::Object *found = FindWayOut(*child))
                return found;
        }
    return nullptr;
}

// What a tap at the foot of the screen hits, unless that is a button. Where a tap anywhere closes a page or continues, this does it.
static gui::Object *FindGround()
{
    gui::Stage &stage = gui::Stage::Current();
    gui::Object *const ground = stage.ObjectAt({stage.Size().x / 2, stage.Size().y - 10});
    for(const gui::Object *part = ground; part; part = part->Parent())
        if(dynamic_cast<const gui::Button *>(part))
            return nullptr;
    return ground;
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
        way = FindGround();
    if(way && !GivesUp(*way))
        way->Click();
}
