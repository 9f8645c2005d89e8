/*
 * Hides the change between home and level behind a curtain. Enter and Leave describe its look and
 * pass the work as its close action; Lower opens the screen or, if that fails, does the work
 * directly. Opened lets a coroutine wait until the player can see the scene again.
 */
#include "game/flow/LevelCurtain.h"
#include "data/config/ConfigManager.h"
#include "data/config/FestivalManager.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/LevelInfo.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/start/ChangeSceneUIPram.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"

using enum UISortingOrder;

// The loading screen stays until the first level is there, and the windows of a dungeon or an instance map lower a curtain themselves and
// open the level from its close action.
bool LevelCurtain::IsCovered(GameMode mode)
{
    const UIManager &ui = GameEntry::UIManager();
    // The loading screen counts only while the home screen is not showing.
    return (ui.GetShowingUI(LoadingUI_UIView) && !ui.GetShowingUI(MainMenu_UIView)) ||
           (mode == GameMode::dungeon && ui.GetShowingUI(DungeonChangeSceneUI_UIView)) ||
           (mode == GameMode::instance && ui.GetShowingUI(ChangeSceneUI_UIView));
}

// Takes the function by value, so that the coroutine owns its copy even if the curtain is gone.
static Task<> Do(std::function<void()> work)
{
    work();
    co_return;
}

static ChangeSceneUIPram Describe(const LevelEntry &level, int levelId, std::function<void()> behind)
{
    ChangeSceneUIPram curtain;
    // Only main levels have their difficulty looked up; other modes keep the default look.
    if(levelId && level.mode == GameMode::normal)
        curtain.changeType = GameEntry::ConfigManager().GetLevelInfoByPlayerLevel(levelId, true).levelHard;
    if(const FestivalInfo *festival = GameEntry::FestivalManager().GetFestivalInfoByModeType(ModeType::ChangeScene))
        curtain.Festival = festival->ChangeScene;
    curtain.IsActIns = level.mode == GameMode::instance;
    curtain.ActInsDifficulty = level.difficulty;
    // 0 means no dungeon, so the index is shifted by one: index 0 becomes 1.
    curtain.dungeonLookType = level.mode == GameMode::dungeon ? level.GetUiContorllerIndex() + 1 : 0;
    curtain.closeAction = [behind = std::move(behind)] { return Do(behind); };
    return curtain;
}

// If the curtain cannot be shown, the scene changes without it.
static void Lower(UISortingOrder screen, const ChangeSceneUIPram &curtain)
{
    if(GameEntry::UIManager().OpenUI(screen, curtain))
        return;
    // The work comes first, so that those who wait for the end of the change find the new scene in
    // place.
    GameEntry::Run(curtain.closeAction());
    GameEntry::Event().Fire(ChangeSceneEndEventArg{});
}

void LevelCurtain::Enter(const LevelEntry &level, std::function<void()> behind)
{
    Lower(ChangeSceneUI_UIView, Describe(level, level.id, std::move(behind)));
}

void LevelCurtain::Leave(const LevelEntry &level, int levelId, std::function<void()> behind)
{
    Lower(level.mode == GameMode::dungeon ? DungeonChangeSceneUI_UIView : ChangeSceneUI_UIView,
          Describe(level, levelId, std::move(behind)));
}

Task<> LevelCurtain::Opened()
{
    const UIManager &ui = GameEntry::UIManager();
    // Waits at least one frame before looking, which gives a curtain or window now being changed
    // time to do so.
    do
        co_await NextFrame();
    while(ui.GetShowingUI(ChangeSceneUI_UIView) || ui.GetShowingUI(DungeonChangeSceneUI_UIView) || ui.GetShowingUI(LoadingUI_UIView));
}
