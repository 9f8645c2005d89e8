/*
 * Drives a level from the curtain to its end. The app's callbacks feed it touches, frames and
 * draws, and the phase decides which of them take effect: the curtain events lead from Covered
 * through Opening to Running, where the clock, belt, touch and guides advance. When the rules
 * report the end and the picture has settled, one routine handles the win or the loss. A win moves
 * on to Over, while a loss stays in Running so that a revive can continue the same level. StopGame
 * ends the routines and helpers before it releases the level they read.
 */
#include "game/flow/GameController.h"
#include "activities/core/Roles.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "frame/AssetBundleManager.h"
#include "frame/EffectConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/start/Curtain.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "game/flow/LevelReports.h"
#include "game/flow/LevelWin.h"
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "net/NetManager.h"
#include "platform/ads/AdManager.h"

static Hud noHud; // while no screen shows the counters

GameController::GameController(App &app) : random(std::uint64_t(app.clock.Utc() * 1000)), app(app), game{random, &noHud}
{
    app.input.Add(this, [this](const InputEvent &event) {
        if(CanPropClick())
            touch.TakeInput(event, float(this->app.window.Height()));
        else
            touch.PutDown(); // the time may have run out during the touch
    });
    app.stepped.Add(this, [this](float seconds) { Step(seconds); });
    app.drawScene.Add(this, [this] { Draw(); });
    GameEntry::Event().Subscribe(*this, &GameController::OnCurtainOpens);
    GameEntry::Event().Subscribe<ChangeSceneEndEventArg>(*this, &GameController::OnStartAnimationComplete);
}

GameController::~GameController()
{
    // These three handlers capture this, so they must be gone before the object is.
    app.input.Remove(this);
    app.stepped.Remove(this);
    app.drawScene.Remove(this);
}

void GameController::SetHud(Hud *shown) { game.hud = shown ? shown : &noHud; }

bool GameController::HasBanner()
{
    const DataManager &data = GameEntry::DataManager();
    return data.GameConfigData.BannerSwitch() && !data.PlayerGameData.NoAd;
}

bool GameController::UseDynamicDifficulty() const
{
    // A DynamicDifficult of -1 excludes a single level, even for players who have the new
    // difficulty.
    return game.entry.mode == GameMode::normal && GameEntry::DataManager().ClassifyData.IsNewDynamicDifficulty() &&
           game.levelInfo.DynamicDifficult != -1;
}

int GameController::GetClearedPercent() const
{
    // Whole percent, rounded down: with 90 goods and 30 left, 100 * 60 / 90 gives 66. Without a
    // level or goods the result is 0, which also avoids dividing by zero.
    return game.level && game.allGoods ? 100 * (game.allGoods - game.level->GetCurrentAllBlockNum()) / game.allGoods : 0;
}

// ---- the start ----

void GameController::OnCurtainOpens(const CurtainOpensEventArg &curtain)
{
    if(phase == Phase::Covered)
        game.picture->DropIn(curtain.seconds);
}

void GameController::OnStartAnimationComplete()
{
    // Leaving Covered below makes a repeated event harmless: the opening cannot start twice for
    // one level.
    if(phase != Phase::Covered)
        return;
    phase = Phase::Opening;
    routines.Run(PlayOpeningAnimation());
}

Task<> GameController::PlayOpeningAnimation()
{
    if(const float seconds = game.picture->PlayOpeningAnimation(); seconds > 0)
        co_await Seconds(seconds);
    ShowUI();
}

void GameController::ShowUI()
{
    const Hud::Look look = {.level = game.entry.id,
                            .levelHard = game.levelInfo.levelHard,
                            .goods = game.allGoods,
                            .time = game.levelInfo.gameTime,
                            .gold = game.levelInfo.goldGoodNum,
                            .mode = game.entry.mode,
                            .month = currentDateTime.month,
                            .day = currentDateTime.day,
                            .lookType = game.entry.GetLookType(),
                            .difficulty = game.entry.difficulty,
                            .isDropBoardMode = game.level->IsDropBoardMode(),
                            .isBottomLockMode = game.level->IsBottomLockMode()};
    // Must come before the calls on game.hud below. Until the screen has called SetHud, they would
    // go to noHud and the counters would not slide in.
    GameEntry::UIManager().OpenUI(UISortingOrder::GameStageUI_UIView, look); // the screen calls SetHud
    targets.Start();
    // The callback runs later, when the controller may be gone or the level already stopped, so it
    // checks both before it starts the next routine.
    game.hud->TweenStartUIPos([self = Weak<GameController>(this)] {
        if(self && self->game.level)
            self->routines.Run(self->PlayWinStreakAnimation());
    });
}

Task<> GameController::PlayWinStreakAnimation()
{
    if(game.entry.winStreakCount > 0)
        game.hud->PlayWinStreakAnimation(game.entry.winStreakCount);
    while(game.hud->IsWinStreakAnimationPlay())
        co_await NextFrame();
    OnGameStart();
}

void GameController::OnGameStart()
{
    if(phase != Phase::Opening) // given up while the counters were sliding in
        return;
    phase = Phase::Running;
    GameEntry::SoundComponent().PlayGameMusic(IsDailyMode(), GameEntry::DataManager().LevelData.totalGameCnt);
    props.UseBoosters();
    game.hud->RefreshProp();
    if(HasBanner())
        AdManager::ShowBannerAd("GameStart");
    guides.OnGameStart();
    if(game.entry.tested)
        game.entry.tested(true);
}

// ---- while it runs ----

bool GameController::IsUIPauseEx() const
{
    const UIManager &ui = GameEntry::UIManager();
    return ui.GetShowingUI(UISortingOrder::PurchasePropUIWin_UIView) || ui.GetShowingUI(UISortingOrder::ShopUI_UIView);
}

bool GameController::IsUIPause() const { return pauses > 0 || AdManager::IsShowing() || IsUIPauseEx(); }
bool GameController::isAnimation() const { return props.IsAnimation() || (game.picture && game.picture->IsAnimation()); }
// The phase is tested first because game.level and game.picture may be null while no level is
// open.
bool GameController::CanPropClick() const { return phase == Phase::Running && !game.level->isGameOver && !isAnimation() && !IsUIPause(); }

void GameController::StopPauseGame()
{
    // A surplus call stays at 0. If the count fell to -1, the next PauseGame would only bring it
    // to 0 and pause nothing.
    pauses = std::max(0, pauses - 1);
    game.hud->RefreshProp(); // the number of coins may have changed
}

bool GameController::UseProp(PropType prop)
{
    // A refused prop returns before the touch is put down, so a touch in progress and the guide
    // carry on undisturbed.
    if(!CanPropClick() || !guides.Allows(prop))
        return false;
    touch.PutDown();
    const bool used = props.Use(prop);
    guides.OnPropUsed(prop); // also if the prop had no effect, so that the guide does not wait for it
    return used;
}

void GameController::RemapNormalBlockCircle()
{
    if(!CanPropClick() || !game.level->CanRefreshPropUse())
        return;
    touch.PutDown();
    props.ShuffleThroughRings();
}

// The picture moves in all phases, so that the opening and the celebration are animated;
// everything after the phase check needs a running level. The belt catches up by time, not by
// frames: at 60 frames a second the first 0.017 seconds are below the limit, and the second frame
// reaches 0.033 and moves it.
void GameController::Step(float seconds)
{
    if(!game.level)
        return;
    game.picture->Step(seconds);
    if(phase != Phase::Running)
        return;
    if(game.level->isGameOver)
        guides.Stop();
    guides.Step();
    // Set before the clock's step, so that a guide holds the time from this very frame.
    game.clock.isStopCountTime = guides.HoldsClock();
    // RunBelt gets this time below, so the extra seconds bring the belt forward. The combo's
    // remaining time is measured on it too and shortens with it.
    if(guides.HurriesBelt() && !IsUIPause())
        game.clock.gameRunTimeWithForzen += seconds;
    if(game.clock.Step(seconds, game.level->isGameOver, IsUIPause()))
        game.level->Fail(FailedType::out_of_time);
    // The belt is slow: 30 moves a second look smooth, and cost half as much to draw as 60.
    if(const double now = game.clock.gameRunTimeWithForzen; now - game.level->BeltClock() > 0.025)
        game.level->RunBelt(now);
    touch.Step();
    clockDisplay.Step(IsUIPause());

    // A win is saved as soon as the last goods have landed. Only its celebration waits for their counters.
    if(game.level->isGameOver && !isGameFailFire && game.picture->Settled() && (game.level->IsWon() || AreTargetsCounted()))
    {
        // Set before the routine starts, since the condition stays true in the following frames
        // and would announce the same end again. A revive or StopGame clears it.
        isGameFailFire = true;
        routines.Run(CheckGameOver());
    }
}

// Camera and belt both depend on the window's shape, so they are set together. The notch offset
// and the height of the counters are in UI units and are converted to pixels for the camera. A
// window of 1080 by 1920 gives the belt a ratio of 0.5625.
void GameController::FitPicture()
{
    const float counters = game.level->conveyorTargets.Empty() ? Hud::countersHeight : Hud::targetsHeight;
    const Vec2 pixels = {float(app.window.Width()), float(app.window.Height())};
    game.picture->InitCamera(pixels, HasBanner(), (GameEntry::UIManager().adapterOffsetY + counters) * app.stage.PixelsPerUnit());
    if(game.level->belt)
        game.level->belt->lead = Belt::LeadOn(pixels.x / pixels.y);
}

void GameController::Draw()
{
    // Stands before the check for a level, because the loading screen can show while there is
    // none.
    if(!app.dry && GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView) && GameEntry::Resource().IsInited())
        GameEntry::GoodModels().Preload();
    if(!game.level)
        return;
    // Comparing the sizes in each draw catches a resized window, and the picture is fitted before
    // it is drawn.
    if(game.picture->Camera().screen != Vec2{float(app.window.Width()), float(app.window.Height())})
        FitPicture();
    game.picture->Draw(app.dry);
}

Vec2 GameController::GetBottomPosition(bool isOffset) const { return game.picture->GetBottomPosition(isOffset); }
Rect GameController::GetScreenRactByLogicRact(const Rect &ract) const { return game.picture->ScreenArea(ract); }
void GameController::PlayBottomUnLockAnimation() { game.picture->PlayBottomUnLockAnimation(); }

// ---- the end, after the last goods have landed ----

Task<> GameController::CheckGameOver()
{
    if(!game.level->isGameOver) // the player was revived meanwhile
    {
        isGameFailFire = false;
        co_return;
    }
    // A tested level ends here, won or lost, before the failure count, the rewards or the upload
    // are touched.
    if(game.entry.tested)
    {
        game.entry.tested(false);
        co_return;
    }
    GameEntry::UIManager().CloseUI(UISortingOrder::PauseUIWin_UIView); // it was opened while the last goods were flying
    GameEntry::UIManager().CloseUI(UISortingOrder::ActInsPauseUIWin_UIView);
    if(!game.level->IsWon())
    {
        Lose();
        co_return;
    }
    // Set before the first co_await, because frames go on during the celebration. From here Step
    // moves only the picture, and props and goods take no more taps.
    phase = Phase::Over;
    isOpenEnded = false;
    EffectConfig::LongestFailCount.SetValue(0);
    if(game.entry.mode == GameMode::normal)
        co_await LevelWin::Main(*this);
    else
        co_await LevelWin::Activity(*this);
    // Runs outside the level's routines, which StopGame cancels.
    GameEntry::Run(GameEntry::NetManager().AsyncUploadPlayerDataCoroutine());
    ActivityBase::Ask<TeamShoppingRole>().DownloadTeamShoppingData();
}

// The phase stays Running, since the failure window may lead to one of the revive methods below.
// If that window cannot open, the level is closed, as the player would otherwise be stuck on a
// board that accepts no taps.
void GameController::Lose()
{
    UIManager &ui = GameEntry::UIManager();
    EffectConfig::LongestFailCount.SetValue(EffectConfig::LongestFailCount.Value() + 1);
    failedType = game.level->failedType;
    if(failedType != FailedType::BombExplode) // undoing a bomb always costs the same
        ++levelFailedCount;
    LevelReports(game).TraceEnd(LevelReports::End::failure);
    GameEntry::SoundComponent().PlaySound(SoundType::fail);
    ui.CloseUI(UISortingOrder::LevelFailedUIWin_UIView); // it may still be closing
    if(!ui.OpenUI(UISortingOrder::LevelFailedUIWin_UIView, failedType))
        CloseGame();
}

void GameController::SkipGameLevel()
{
    if(phase == Phase::Running && GameEntry::DataManager().GameConfigData.ClientTestMode())
        game.level->Skip();
}

void GameController::StopGame()
{
    // Comes first, while the level and its entry still exist.
    GiveUp();
    // The callback is taken out of the entry before it is called, so a second StopGame, even from
    // within the callback, finds none.
    if(const auto tested = std::exchange(game.entry.tested, {}))
        tested(false);
    // The routines and helpers use game.level, so they stop before it is reset at the end.
    routines.Cancel();
    clockDisplay.Stop();
    props.Stop();
    targets.Stop();
    lockBoardAd.Stop();
    touch.Stop();
    for(const UISortingOrder window : {UISortingOrder::PauseUIWin_UIView, UISortingOrder::LevelFailedUIWin_UIView})
        GameEntry::UIManager().CloseUI(window); // their buttons continue the level
    // These belong to the level that ends. A pause left over here would hold the next level from
    // its start.
    isGameFailFire = isLeaving = false;
    pauses = 0;
    if(game.picture)
        game.picture->Clear();
    game.level.reset();
}

// ---- continuing after a failure ----

void GameController::RestartGame()
{
    // Lets Step announce the next end of the same level. The count below rises for time, bomb and
    // locked shelf revives alike.
    isGameFailFire = false;
    ++game.counts.addTimeCount;
    game.level->Continue();
}

void GameController::TimeRestartGame()
{
    // The time is added before the level continues, so that the next clock step does not meet the
    // expired time again.
    game.clock.AddTime(30);
    RestartGame();
    game.level->CheckGameOver();
}

void GameController::BombRestartGame()
{
    RestartGame();
    props.CountUndo();
    game.level->RevertBlock();
    // Checked last, so that the board is judged with the bomb's trigger already back in its place.
    game.level->CheckGameOver();
}

void GameController::LockBoardRestartGame()
{
    RestartGame();
    game.level->LockBoardRestartGame();
}

void GameController::ReviveRevertBlock()
{
    // Does not go through RestartGame: a full tray counts as addSpaceCount, not as addTimeCount.
    isGameFailFire = false;
    ++game.counts.addSpaceCount;
    GameEntry::SoundComponent().PlaySound(SoundType::magnet);
    game.level->ReviveRevertBlockCo();
}
