/*
 * Settles a finished level: CheckGameOver judges it and hands over to Win, WinOffTheRoad or Lose,
 * which report the result through TraceEnd and open the windows that follow. The two wins are
 * coroutines that wait for an effect window before going on to ads and results. A loss leaves the
 * level open, so one of the restart methods can resume it or GiveUp can close it. The flag
 * isOpenEnded ties these paths together: both wins clear it, and GiveUp acts just while it is set.
 */
#include "data/AnalysisData.h"
#include "data/ClassifyData.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/LevelData.h"
#include "data/PlayerHpData.h"
#include "data/tables/UnlockModesInfo.h"
#include "frame/EffectConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "game/FestivalRoom.h"
#include "game/GameController.h"
#include "game/Hud.h"
#include "net/NetManager.h"
#include "platform/AnalysisHelper.h"

// How a level ends, once the last goods have landed.

Task<> GameController::CheckGameOver()
{
    if(!level->isGameOver) // somebody helped meanwhile
    {
        // The same reset as in RestartGame, since the level goes on as if it had not ended.
        isGameFailFire = false;
        co_return;
    }
    // A set callback takes over the ending, won or lost: no trace, event or result window follows
    // from here.
    if(entry.tested)
    {
        entry.tested(false);
        co_return;
    }
    GameEntry::UIManager().CloseUI(UISortingOrder::PauseUIWin_UIView); // opened while the last goods flew
    if(level->IsWon())
    {
        if(gameMode == GameMode::normal)
            co_await Win();
        else
            co_await WinOffTheRoad();
    }
    else
        Lose();
}

// The next level that has new goods, and the last one that had.
static std::pair<int, int> CollectionLevels(const ConfigManager &config, int passed)
{
    // 0 stands for "none found yet". With showable rows at 5, 10 and 15, passed = 8 gives next 10
    // and last 5.
    int next = 0, last = 0;
    for(const auto &[level, row] : *config.unlockModesInfoDic)
        if(row.isCanShow == 1)
        {
            // The passed level itself counts as next, so winning level 10 still yields 10 here and
            // the progress comes out full.
            if(level >= passed && (!next || level < next))
                next = level;
            if(level < passed)
                last = std::max(last, level);
        }
    return {next, last};
}

// All that was won is the player's before the first picture of it.
Task<> GameController::Win()
{
    // With isOpenEnded cleared, a later GiveUp does nothing, so leaving a won level neither resets
    // the win streak nor fires the give-up event.
    running = isOpenEnded = false;
    EffectConfig::LongestFailCount.SetValue(0);
    DataManager &data = GameEntry::DataManager();
    UIManager &ui = GameEntry::UIManager();
    ConfigManager &config = GameEntry::ConfigManager();
    const auto [next, last] = CollectionLevels(config, levelIndex);
    GameWinData win;
    win.levelIndex = levelIndex;
    win.DynamicDifficult = levelInfo.DynamicDifficult;
    win.levelHard = levelInfo.levelHard;
    win.hp = data.PlayerHpData.hp;
    win.goldCollect = level->collectGoldCount;
    win.starCount = combo.starCount;
    // Progress between two levels with new goods: winning level 8 between 5 and 10 gives 3 of 5,
    // winning level 10 gives 5 of 5.
    win.collectMax = next - last;
    win.collectCurent = levelIndex - last;
    // Filled just when this very level has a showable row. Whether it is empty decides further
    // down if the collection window opens.
    if(const UnlockModesInfo *row = config.unlockModesInfoDic->Find(levelIndex); row && row->isCanShow == 1)
        win.unlockModes = row->unlockModes;

    if(disposableLevelRewardID)
        data.LevelData.SetDisposableLevelRewardID(disposableLevelRewardID); // the home screen pays it
    FestivalRoom::AddFestivalBgModelCount();
    GameEntry::Event().FireNow(LevelCompleteEventArg{win, gameMode});
    // TraceEnd compares with this exact word to tell a win from a loss.
    TraceEnd("success");
    if(levelIndex == 1 || levelIndex == 2 || levelIndex == 5)
        GameEntry::NetManager().PostCampaignInfo();
    // Started after the reward ID is stored and the completion event fired. It is not awaited, so
    // the windows do not wait for the network.
    GameEntry::Run(GameEntry::NetManager().AsyncUploadPlayerDataCoroutine());
    GameEntry::SoundComponent().PlaySound(SoundType::levelsuccess);

    hud->StopFrostAnimation();
    hud->HideCombo();
    ui.OpenUI(UISortingOrder::GameWinEffUI_UIView, PlaceOfSlot(1));
    // One frame passes before the first poll; the loop then looks again frame by frame until the
    // effect window is gone.
    co_await NextFrame();
    while(ui.GetShowingUI(UISortingOrder::GameWinEffUI_UIView))
        co_await NextFrame();
    // If the collection window opens, it takes over with the win data and neither ad nor result
    // window is started here. If it fails to open, the normal path goes on.
    if(!win.unlockModes.empty() && ui.OpenUI(UISortingOrder::GameWinCollectUI_UIView, win))
        co_return;
    // Without a result window the player would have no way on, so the game closes instead.
    const auto showResult = [this, win] {
        if(!GameEntry::UIManager().OpenUI(UISortingOrder::LevelSuccessUIWin_UIView, win))
            CloseGame();
    };
    if(data.ClassifyData.IsNormalInterAdVariation())
        StartLevelInterstitialAd(showResult);
    else
        showResult();
}

// The activity that the level belongs to pays for it, and shows it on the home screen.
Task<> GameController::WinOffTheRoad()
{
    running = isOpenEnded = false;
    EffectConfig::LongestFailCount.SetValue(0);
    UIManager &ui = GameEntry::UIManager();
    // Modes other than daily and dungeon fire no completion event here.
    if(gameMode == GameMode::daily)
        GameEntry::Event().FireNow(DailyLevelCompleteEventArg{});
    else if(gameMode == GameMode::dungeon)
        GameEntry::Event().FireNow(DungeonLevelCompleteEventArg{entry.CostsHp()});
    TraceEnd("success");
    GameEntry::Run(GameEntry::NetManager().AsyncUploadPlayerDataCoroutine());
    GameEntry::SoundComponent().PlaySound(SoundType::levelsuccess);
    hud->StopFrostAnimation();
    ui.OpenUI(UISortingOrder::GameWinEffUI_UIView, PlaceOfSlot(1));
    co_await NextFrame();
    while(ui.GetShowingUI(UISortingOrder::GameWinEffUI_UIView))
        co_await NextFrame();
    // The ad may end after the controller is gone; the weak reference then turns the callback into
    // a no-op.
    StartLevelInterstitialAd([self = Weak<GameController>(this)] {
        if(self)
            self->CloseGame();
    });
}

// Leaves running and isOpenEnded as they are, because the level may still be continued. An end
// event goes out at each loss, so a level that runs out of time, is continued and then won reports
// both out_of_time and success.
void GameController::Lose()
{
    EffectConfig::LongestFailCount.SetValue(EffectConfig::LongestFailCount.Value() + 1);
    // An exploded bomb counts towards LongestFailCount but not towards levelFailedCount.
    if(level->failedType != FailedType::BombExplode)
        ++levelFailedCount;
    // Indexed by FailedType, so the order must follow that enum and a new type needs its own
    // entry.
    static constexpr const char *reasons[] = {"out_of_space", "BombExplode", "out_of_time", "lock_shelf"};
    TraceEnd(reasons[int(level->failedType)]);
    GameEntry::SoundComponent().PlaySound(SoundType::fail);
    if(!GameEntry::UIManager().OpenUI(UISortingOrder::LevelFailedUIWin_UIView, level->failedType))
        CloseGame();
}

// Told once for each level that is left unfinished, whoever leaves it and however.
void GameController::GiveUp(const std::string &reason)
{
    // Reads and clears the flag in one step, which makes further calls for the same level
    // harmless.
    if(!std::exchange(isOpenEnded, false))
        return;
    running = false;
    // An empty reason skips the end event, while the streak and the give-up event are still
    // handled.
    if(!reason.empty())
        TraceEnd(reason);
    // The streak ends here and not in Lose, so a loss that the player continues from does not
    // break it.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::WinStreakCount, 0);
    GameEntry::Event().Fire(LevelGiveUpEventArg{gameMode});
}

int GameController::GetClearedPercent() const
{
    // Multiplies before dividing to keep the fraction: 30 of 90 goods left gives 100 * 60 / 90 =
    // 66. Without a level or goods the result is 0, which also avoids a division by zero.
    return level && allGoods ? 100 * (allGoods - level->GetCurrentAllBlockNum()) / allGoods : 0;
}

// ---- on with it ----

void GameController::RestartGame()
{
    isGameFailFire = false;
    // Counts continuations after time, bomb and locked shelf alike; ReviveRevertBlock has its own
    // counter.
    ++addTimeCount;
    level->Continue();
}

void GameController::TimeRestartGame()
{
    // The time is added before the level goes on and is judged again.
    clock.AddTime(30);
    RestartGame();
    level->CheckGameOver();
}

void GameController::BombRestartGame()
{
    RestartGame();
    // Stands between continuing and the new check, so that the check judges the board as
    // RevertBlock leaves it.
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
    // Does not go through RestartGame, so addTimeCount stays unchanged and the level is resumed by
    // Revive instead of Continue.
    isGameFailFire = false;
    ++addSpaceCount;
    GameEntry::SoundComponent().PlaySound(SoundType::magnet);
    level->Revive();
}

// ---- what the makers hear of it ----

void GameController::TraceStart() const
{
    static constexpr const char *events[] = {"level_start", "daily_start", "instance_start", ""}; // by mode
    // A mode with an empty name sends no start event.
    if(!*events[int(gameMode)])
        return;
    AnalysisHelper::TraceEventWithData(events[int(gameMode)], {{"level_type", "1"},
                                                               {"if_restart", entry.isReOpen},
                                                               {"if_superlive", isInfiniteHp},
                                                               {"if_supermagnet", entry.magnetPropState == 2},
                                                               {"if_onemore", entry.expandEliminateBarPropState > 0},
                                                               {"if_magnet", entry.magnetPropState == 1},
                                                               {"if_onepass", disposableLevelRewardID != 0},
                                                               {"filename_level", ToText(levelInfo.mapDataIndex)},
                                                               {"if_changehard", !GameEntry::DataManager().LevelData.diffAdaptId.empty()}});
}

// Reads the level, combo and clock, so it must run while the level still exists.
void GameController::TraceEnd(const std::string &reason) const
{
    const bool pass = reason == "success";
    // The extra zone counts as used during play just when it was not brought along: with
    // expandEliminateBarPropState at 1, onemore is true and usedOnemore stays false. The latter
    // also feeds if_prop.
    const bool onemore = entry.expandEliminateBarPropState > 0, usedOnemore = !onemore && level->isAddOneZonePropUsed;
    AnalysisProperties event = {{"level_type", "1"},
                                {"if_restart", entry.isReOpen},
                                {"if_onemore", onemore},
                                {"if_magnet", entry.magnetPropState == 1},
                                {"if_supermagnet", entry.magnetPropState == 2},
                                {"use_onemore1", int(usedOnemore)},
                                {"combo_max", combo.maxComboCount},
                                {"if_pass", pass},
                                {"add_space_num", addSpaceCount},
                                {"end_reason", reason},
                                {"use_hint", useHintCount},
                                {"user_withdraw", useWithdrawCount},
                                {"user_mess", useMessCount},
                                {"pass_star", pass ? combo.starCount : 0},
                                {"get_gold", pass ? level->collectGoldCount : 0},
                                {"streak_num", entry.winStreakCount},
                                {"level_time", clock.passWatchTime},
                                {"if_onepass", disposableLevelRewardID != 0},
                                {"if_prop", useHintCount + useWithdrawCount + useMessCount + int(usedOnemore) > 0},
                                {"map_index", levelInfo.mapDataIndex},
                                {"filename_level", ToText(levelInfo.mapDataIndex)}};
    if(pass)
        event.emplace("level_id", ToText(levelIndex));
    // The number of continuations is sent just for levels that the player quits.
    if(reason == "quit")
        event.emplace("add_time_num", addTimeCount);
    // Indexed by GameMode, so the order must follow that enum.
    static constexpr const char *events[] = {"level_end", "daily_end", "instance_end", "newinstance_end"};
    AnalysisHelper::TraceEventWithData(events[int(gameMode)], event);
}
