/*
 * Takes a finished level from its outcome to the next screen. CheckGameOver filters out revived
 * and tested levels, hands a loss to Lose, and otherwise waits for the main or the activity win
 * before it uploads the player's data. A main win fires its events first, then celebrates, then
 * sends its report and opens a window. A loss keeps the level, so that one of the restart methods
 * can clear the announced flag and play on.
 */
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
#include "frame/EffectConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "game/flow/FestivalRoom.h"
#include "game/flow/GameController.h"
#include "game/flow/LevelReports.h"
#include "game/view/Hud.h"
#include "net/NetManager.h"
#include "platform/analytics/AnalysisHelper.h"

// The end of a level, after the last goods have landed.

using End = LevelReports::End;

Task<> GameController::CheckGameOver()
{
    if(!level->isGameOver) // the player was revived meanwhile
    {
        isGameFailFire = false;
        co_return;
    }
    // The callback gets false for a win as well, and nothing below is counted, granted or
    // uploaded.
    if(entry.tested)
    {
        entry.tested(false);
        co_return;
    }
    GameEntry::UIManager().CloseUI(UISortingOrder::PauseUIWin_UIView); // it was opened while the last goods were flying
    GameEntry::UIManager().CloseUI(UISortingOrder::ActInsPauseUIWin_UIView);
    if(!level->IsWon())
    {
        Lose();
        co_return;
    }
    // Cleared before the first co_await, since frames go on while the celebration runs.
    running = isOpenEnded = false;
    EffectConfig::LongestFailCount.SetValue(0);
    if(gameMode == GameMode::normal)
        co_await Win();
    else
        co_await WinActivityLevel();
    GameEntry::Run(GameEntry::NetManager().AsyncUploadPlayerDataCoroutine());
    ActivityBase::Ask<TeamShoppingRole>().DownloadTeamShoppingData();
}

Task<> GameController::Celebrate()
{
    UIManager &ui = GameEntry::UIManager();
    hud->StopFrostAnimation();
    hud->HideCombo();
    ui.OpenUI(UISortingOrder::GameWinEffUI_UIView, PlaceOfSlot(1));
    // The first check waits a frame, so that the window has time to appear. If it did not open at
    // all, the loop ends at once and the win continues without it.
    co_await NextFrame();
    while(ui.GetShowingUI(UISortingOrder::GameWinEffUI_UIView))
        co_await NextFrame();
}

// With shown rows at levels 5, 12 and 20, level 12 gives 12, level 13 gives 20, and level 21 gives
// 0. The whole table is searched, so the order of its rows does not matter.
int GameController::GetCollectMaxNum(int currentLevel)
{
    int next = 0;
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(row.isCanShow == 1 && level >= currentLevel && (!next || level < next))
            next = level;
    return next;
}

// Strictly below the level: with rows at 5 and 12, level 12 still gives 5, so the unlocking level
// completes the old stretch instead of starting a new one. Before the first row it gives 0.
int GameController::GetLastMaxNum(int currentLevel)
{
    int last = 0;
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(row.isCanShow == 1 && level < currentLevel)
            last = std::max(last, level);
    return last;
}

// Grants all rewards before the first animation starts.
Task<> GameController::Win()
{
    DataManager &data = GameEntry::DataManager();
    UIManager &ui = GameEntry::UIManager();
    const int last = GetLastMaxNum(levelIndex);
    GameWinData win;
    win.levelIndex = levelIndex;
    win.DynamicDifficult = levelInfo.DynamicDifficult;
    win.levelHard = levelInfo.levelHard;
    win.hp = data.PlayerHpData.hp;
    win.goldCollect = GetCollectGoldCount();
    win.starCount = combo.starCount;
    win.stopWatchTime = stopWatchTime;
    // Read before the completion event is fired, and again as endPigCount after the celebration,
    // so the window gets the progress from both sides of the win.
    win.starPigCount = ActivityBase::Ask<PiggyBankRole>().PigProgress();
    // With unlocks at 5 and 12, level 8 shows 3 of 7, and level 12 shows 7 of 7.
    win.collectMax = GetCollectMaxNum(levelIndex) - last;
    win.collectCurent = levelIndex - last;
    if(const UnlockModesInfo *row = GameEntry::ConfigManager().unlockModesInfoDic->Find(levelIndex); row && row->isCanShow == 1)
        win.unlockModes = row->unlockModes;

    if(disposableLevelRewardID)
        data.LevelData.SetDisposableLevelRewardID(disposableLevelRewardID); // the home screen pays it
    FestivalRoom::AddFestivalBgModelCount();
    if(levelIndex >= GameConfig::WinStreakOpenLevel)
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsWinStreakAniPlayed, false);
    LevelReports::TraceMilestones(levelIndex);
    const LevelReports reports(*this);
    // Described now but sent after the celebration, so that the event's listeners cannot change
    // what it says about the win.
    const AnalysisProperties report = reports.Describe(End::success);
    if(levelIndex == 1 || levelIndex == 2 || levelIndex == 5)
        GameEntry::NetManager().PostCampaignInfo();
    reports.FireHelpUsed();
    GameEntry::Event().FireNow(LevelCompleteEventArg{win, gameMode});
    ActivityBase::Ask<DayOfWeekRole>().UpdatePlayerProgress(1);

    co_await Celebrate();
    reports.TraceEnd(report);
    AnalysisHelper::S2SReport(false);
    win.endPigCount = ActivityBase::Ask<PiggyBankRole>().PigProgress();
    // The window for unlocked goods replaces both the ad and the result below. If it cannot open,
    // the usual result follows.
    if(!win.unlockModes.empty() && ui.OpenUI(UISortingOrder::GameWinCollectUI_UIView, win))
        co_return;
    // Holds its own copy of win, because an ad may call it after this coroutine and its locals
    // have ended.
    const auto showResult = [this, win] {
        if(!GameEntry::UIManager().OpenUI(UISortingOrder::LevelSuccessUIWin_UIView, win))
            CloseGame();
    };
    // In this variation the ad comes before the result. The result appears even if no ad is shown,
    // since the callback is called either way.
    if(data.ClassifyData.IsNormalInterAdVariation())
    {
        StartLevelInterstitialAd(showResult);
        Log::Info("主线关卡插屏提前1");
    }
    else
        showResult();
}

// The activity of the level grants the reward and shows it on the home screen.
Task<> GameController::WinActivityLevel()
{
    const LevelReports reports(*this);
    // Described before the activity is told of the win, which may move its progress on.
    const AnalysisProperties report = reports.Describe(End::success);
    if(IsDailyMode())
    {
        ActivityBase::Ask<DailyHost>().DailyGameVictory(currentDateTime);
        GameEntry::Event().FireNow(DailyLevelCompleteEventArg{});
        co_await Celebrate();
        reports.TraceEnd(report);
    }
    else
    {
        reports.TraceEnd(report);
        // Dungeon ids are one ahead of the recorded index: level 4 counts only while the index is
        // 3.
        if(gameMode == GameMode::instance)
            ActivityBase::Ask<InstanceHost>().PassLevel();
        else if(auto &dungeon = ActivityBase::Ask<DungeonHost>(); entry.id - 1 == dungeon.GetRecoreCurentIndex())
            dungeon.PassedLevel(); // a level that was already passed earns nothing
        co_await Celebrate();
    }
    LeaveGame(false);
}

void GameController::Lose()
{
    UIManager &ui = GameEntry::UIManager();
    EffectConfig::LongestFailCount.SetValue(EffectConfig::LongestFailCount.Value() + 1);
    // Copied out of the level, because it is still asked for after the level is gone.
    failedType = level->failedType;
    if(failedType != FailedType::BombExplode) // undoing a bomb always costs the same
        ++levelFailedCount;
    LevelReports(*this).TraceEnd(End::failure);
    GameEntry::SoundComponent().PlaySound(SoundType::fail);
    ui.CloseUI(UISortingOrder::LevelFailedUIWin_UIView); // it may still be closing
    if(!ui.OpenUI(UISortingOrder::LevelFailedUIWin_UIView, failedType))
        CloseGame();
}

int GameController::GetClearedPercent() const
{
    // Rounded down, so 100 appears only when no goods are left: 59 of 60 cleared gives 98.
    return level && allGoods ? 100 * (allGoods - level->GetCurrentAllBlockNum()) / allGoods : 0;
}

// ---- continuing ----

void GameController::RestartGame()
{
    // Without this the next end of the level would not be announced.
    isGameFailFire = false;
    ++counts.addTimeCount;
    level->Continue();
}

void GameController::TimeRestartGame()
{
    clock.AddTime(30);
    RestartGame();
    level->CheckGameOver();
}

void GameController::BombRestartGame()
{
    RestartGame();
    // The bomb's trigger is put back after the level continues, and the check comes last, so that
    // it judges the restored board.
    CountUndo();
    level->RevertBlock();
    level->CheckGameOver();
}

void GameController::LockBoardRestartGame()
{
    RestartGame();
    level->LockBoardRestartGame();
}

void GameController::ReviveRevertBlock()
{
    // Clears the flag itself, as this revive does not use RestartGame and has its own count.
    isGameFailFire = false;
    ++counts.addSpaceCount;
    GameEntry::SoundComponent().PlaySound(SoundType::magnet);
    level->ReviveRevertBlockCo();
}
