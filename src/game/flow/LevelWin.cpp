/*
 * Runs the steps that follow a won level, as coroutines. Both fix the analytics report before they
 * tell the activities of the win, and both wait in Celebrate until the targets are counted and the
 * win effect has closed. Main then opens a result window, perhaps after an interstitial ad, while
 * Activity leaves the game. The order matters, because the report and the GameWinData are
 * snapshots of values that later steps can change.
 */
#include "game/flow/LevelWin.h"
#include "activities/core/LevelHosts.h"
#include "activities/core/Roles.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerHpData.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/FestivalRoom.h"
#include "game/flow/GameController.h"
#include "game/flow/LevelReports.h"
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "net/NetManager.h"
#include "platform/analytics/AnalysisHelper.h"

using End = LevelReports::End;

static Task<> Celebrate(const GameController &controller)
{
    const RunningLevel &game = controller.Running();
    UIManager &ui = GameEntry::UIManager();
    while(!controller.AreTargetsCounted())
        co_await NextFrame();
    game.hud->StopFrostAnimation();
    game.hud->HideCombo();
    ui.OpenUI(UISortingOrder::GameWinEffUI_UIView, game.picture->SlotPlace(1));
    // The loop below ends as soon as the window is not showing, so the window gets one frame to
    // appear. If it never opens, the win goes on without it.
    co_await NextFrame();
    while(ui.GetShowingUI(UISortingOrder::GameWinEffUI_UIView))
        co_await NextFrame();
}

static GameWinData Describe(const RunningLevel &game)
{
    const int level = game.entry.id, last = GameController::GetLastMaxNum(level);
    GameWinData win;
    win.levelIndex = level;
    win.DynamicDifficult = game.levelInfo.DynamicDifficult;
    win.levelHard = game.levelInfo.levelHard;
    win.hp = GameEntry::DataManager().PlayerHpData.hp;
    win.goldCollect = game.level->collectGoldCount;
    win.starCount = game.combo.starCount;
    win.stopWatchTime = game.stopWatchTime;
    win.starPigCount = ActivityBase::Ask<PiggyBankRole>().PigProgress();
    // Both numbers are relative to the end of the previous stretch: with bounds 10 and 20, level
    // 13 shows 3 of 10.
    win.collectMax = GameController::GetCollectMaxNum(level) - last;
    win.collectCurent = level - last;
    // Without a row that may be shown, unlockModes stays empty and Main skips the collect window.
    if(const UnlockModesInfo *row = GameEntry::ConfigManager().unlockModesInfoDic->Find(level); row && row->isCanShow == 1)
        win.unlockModes = row->unlockModes;
    return win;
}

Task<> LevelWin::Main(GameController &controller)
{
    const RunningLevel &game = controller.Running();
    DataManager &data = GameEntry::DataManager();
    // Taken before the completion event, so hp and the piggy bank's progress are those from before
    // its listeners run.
    GameWinData win = Describe(game);
    if(game.disposableLevelRewardID)
        data.LevelData.SetDisposableLevelRewardID(game.disposableLevelRewardID); // the home screen pays it
    FestivalRoom::AddFestivalBgModelCount();
    if(win.levelIndex >= GameConfig::WinStreakOpenLevel)
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsWinStreakAniPlayed, false);
    LevelReports::TraceMilestones(win.levelIndex);
    const LevelReports reports(game);
    const AnalysisProperties report = reports.Describe(End::success);
    if(win.levelIndex == 1 || win.levelIndex == 2 || win.levelIndex == 5)
        GameEntry::NetManager().PostCampaignInfo();
    reports.FireHelpUsed();
    GameEntry::Event().FireNow(LevelCompleteEventArg{win, GameMode::normal});

    // No wait stands above this line, so the win is settled in one go and does not depend on the
    // animation.
    co_await Celebrate(controller);
    reports.TraceEnd(report);
    AnalysisHelper::S2SReport(false);
    // Read again now that the completion event has been handled; starPigCount keeps the earlier
    // progress, so the window has both ends.
    win.endPigCount = ActivityBase::Ask<PiggyBankRole>().PigProgress();
    // If the collect window opens, it takes over and neither the ad nor the success window follows
    // from here. If it fails to open, the usual result is shown.
    if(!win.unlockModes.empty() && GameEntry::UIManager().OpenUI(UISortingOrder::GameWinCollectUI_UIView, win))
        co_return;
    // Holds its own copy of `win`, since the ad may call it after this coroutine has ended. The
    // controller is only referred to and must still exist then. If the window cannot open, closing
    // the game keeps the player from being stuck in a finished level.
    const auto showResult = [&controller, win] {
        if(!GameEntry::UIManager().OpenUI(UISortingOrder::LevelSuccessUIWin_UIView, win))
            controller.CloseGame();
    };
    if(data.ClassifyData.IsNormalInterAdVariation())
    {
        controller.StartLevelInterstitialAd(showResult);
        Log::Info("主线关卡插屏提前1");
    }
    else
        showResult();
}

Task<> LevelWin::Activity(GameController &controller)
{
    const RunningLevel &game = controller.Running();
    const LevelReports reports(game);
    const AnalysisProperties report = reports.Describe(End::success);
    if(game.entry.mode == GameMode::daily)
    {
        ActivityBase::Ask<DailyHost>().DailyGameVictory(game.entry.currentDateTime);
        GameEntry::Event().FireNow(DailyLevelCompleteEventArg{});
        co_await Celebrate(controller);
        reports.TraceEnd(report);
    }
    else
    {
        // Sent before the activity advances, while a daily level sends its report after the
        // celebration.
        reports.TraceEnd(report);
        if(game.entry.mode == GameMode::instance)
            ActivityBase::Ask<InstanceHost>().PassLevel();
        else if(auto &dungeon = ActivityBase::Ask<DungeonHost>(); game.entry.id - 1 == dungeon.GetRecoreCurentIndex())
            dungeon.PassedLevel(); // a level that was already passed earns nothing
        co_await Celebrate(controller);
    }
    controller.LeaveGame(false);
}
