/*
 * Turns what happens in a running level into sound, vibration and HUD animation. The constructor
 * hangs callbacks on the tray and the scene, and the overrides answer the decisions of the rules.
 * Where both the scene and the HUD react, the HUD gets the good's place in pixels. Vanished goods
 * reach the combo and the stars through the eliminated and collected callbacks, which both end in
 * GetComboAndStar.
 */
#include "game/flow/LevelDisplay.h"
#include "activities/core/Roles.h"
#include "engine/base/Log.h"
#include "frame/SoundComponent.h"
#include "game/flow/ClockDisplay.h"
#include "game/flow/GoodModels.h"
#include "game/flow/PropUse.h"
#include "game/flow/TargetCounting.h"
#include "game/guides/Guides.h"
#include "game/view/Hud.h"
#include "game/view/RunningLevel.h"
#include "platform/device/PlatformUtilityManager.h"

// The guides are not kept as a member: the eliminated callback holds the reference, so they must
// live as long as the tray can call it.
LevelDisplay::LevelDisplay(RunningLevel &game, Guides &guides, TargetCounting &targets, PropUse &props, ClockDisplay &clock)
    : LevelScene(GameEntry::GoodModels().Get()), game(game), targets(targets), props(props), clock(clock)
{
    tray.merging.Set([] { PlatformUtilityManager::Vibrator(); });
    tray.eliminated.Set([this, &guides](Vec2 pixel, int kind) {
        GameEntry::SoundComponent().PlaySound(SoundType::eliminate);
        guides.OnGoodEliminate();
        this->game.hud->PlayEliminateAnimation(pixel);
        GetComboAndStar(pixel);
        this->targets.OnEliminate(kind, pixel);
    });
    collected.Set([this](Vec2 pixel) {
        this->game.hud->PlayEliminateAnimation(pixel);
        GetComboAndStar(pixel);
    });
    returned.Set([&game](Vec2 pixel) { game.hud->PlayRevertAnimation(pixel); });
    sounded.Set([](SoundType sound) { GameEntry::SoundComponent().PlaySound(sound); });
}

void LevelDisplay::GetComboAndStar(Vec2 pixel)
{
    if(game.entry.mode != GameMode::normal)
        return;
    // Add comes first because the row it returns feeds both animations.
    const int row = game.combo.Add(game.clock.gameRunTimeWithForzen);
    game.hud->PlayAddStarAnimation(pixel, row, game.combo.starCount);
    game.hud->ShowComboNumAni(row);
}

void LevelDisplay::OnBlockClick() { PlatformUtilityManager::Vibrator(); }

void LevelDisplay::OnTriple(const Tray::Triple &triple)
{
    // The first good stands for the whole triple; its blockId is the index into modeNames.
    ActivityBase::Ask<ModeRaceRole>().AddModeRaceProgress(game.level->board.modeNames[triple[0]->blockId]);
}

void LevelDisplay::OnProgress(int left) { game.hud->RefreshProgressBar(left); }
void LevelDisplay::OnPropsChanged() { game.hud->RefreshProp(); }

void LevelDisplay::OnTargetsChanged()
{
    Log::Warning("!!!!!!!!"); // a magnet has reduced a collect target
    targets.OnTargetsChanged();
}

void LevelDisplay::OnCover(Block &block, Cover cover, int left)
{
    LevelScene::OnCover(block, cover, left);
    if(cover != Cover::Bomb)
        game.hud->PlayGoldAnimation(ScreenPlace(block), 0, cover == Cover::Ice);
}

void LevelDisplay::OnGoldCollected(Block &block, int count)
{
    LevelScene::OnGoldCollected(block, count);
    game.hud->PlayGoldAnimation(ScreenPlace(block), count, false);
}

void LevelDisplay::OnBombExplode(Block &block)
{
    LevelScene::OnBombExplode(block);
    game.hud->PlayBombExplode(ScreenPlace(block));
}

void LevelDisplay::OnSpecialTake(Block &block)
{
    // Read before the scene handles the take, which may move the good or remove it.
    const Vec2 pixel = ScreenPlace(block);
    LevelScene::OnSpecialTake(block);
    // A special block that is not a magnet is treated as a clock.
    const bool isMagnet = block.blockType == BlockType::magnetBlock;
    GameEntry::SoundComponent().PlaySound(isMagnet ? SoundType::magnet : SoundType::clock);
    isMagnet ? props.PullMagnet() : clock.AddBonus(pixel);
}
