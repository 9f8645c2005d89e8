/*
 * Trades a rewarded video for the planks of a locked shelf. AdBreakBoardLock checks the offer and
 * plays the video, whose callback starts BreakBoardLock in `routines`.
 */
#include "game/flow/LockBoardAd.h"
#include "data/player/DataManager.h"
#include "data/player/RewardAdInfo.h"
#include "frame/SoundComponent.h"
#include "game/flow/GameController.h"
#include "game/view/Hud.h"
#include "platform/ads/RewardedVideo.h"

static constexpr char placement[] = "破碎木板";

bool LockBoardAd::IsOffered(GameMode mode)
{
    return (mode == GameMode::normal || mode == GameMode::daily) &&
           GameEntry::DataManager().RewardAdInfo.GetRewardAdControllerData(RewardADType::UnlockBoard);
}

void LockBoardAd::AdBreakBoardLock(ShelfLine &line, Vec2 label)
{
    if(!IsOffered(game.GetCurentGameMode()))
        return;
    // The video can outlast the level, so the callback checks the Weak before it touches the
    // shelf.
    PlayRewardedVideo({.placement = placement, .traceRequest = false}, [self = Weak<LockBoardAd>(this), &line, label] {
        if(self)
            self->routines.Run(self->BreakBoardLock(label, &line));
    });
}

void LockBoardAd::Stop()
{
    // Both are needed: Forget cuts off a video that is still playing, and Cancel ends a hammer
    // that is already on its way.
    Forget();
    routines.Cancel();
}

// The level cannot be lost to a locked shelf while the hammer is on its way.
Task<> LockBoardAd::BreakBoardLock(Vec2 shelfPosition, ShelfLine *line)
{
    game.PauseGame();
    game.GetHud().PlayBreakBoardAnimation(shelfPosition);
    GameEntry::SoundComponent().PlaySound(SoundType::qiaomuban);
    co_await Seconds(Hud::hammerTime);
    game.GetLevel()->functions->BreakBoardLock(*line, true);
    game.StopPauseGame();
}
