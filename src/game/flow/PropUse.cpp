/*
 * Applies props and boosters to the running level and keeps count of them. Use returns true only
 * if the prop had an effect; a refusal comes before any sound or count. Counts go to the level's
 * own counters, which the reports read, and to the player's totals. The routines with an animation
 * change the board at its end and keep isPropAnimation true until then.
 */
#include "game/flow/PropUse.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "frame/SoundComponent.h"
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "game/view/RunningLevel.h"

static AnalysisData &Totals() { return GameEntry::DataManager().AnalysisData; }

void PropUse::Stop()
{
    // A cancelled routine never reaches the line that resets the flag, so it is reset here.
    routines.Cancel();
    isPropAnimation = false;
}

bool PropUse::Use(PropType prop)
{
    Level &level = *game.level;
    SoundComponent &sound = GameEntry::SoundComponent();
    switch(prop)
    {
    case PropType::Tip:
        if(!level.MagnetBlock(game.entry.mode == GameMode::daily))
            return false;
        ++game.counts.useHintCount;
        Totals().SaveTotalHint();
        break;
    case PropType::Revert:
        if(!level.IsRevertUsable() || !level.RevertBlock())
            return false;
        sound.PlaySound(SoundType::revoke);
        CountUndo();
        break;
    case PropType::Refresh:
        if(!level.CanRefreshPropUse())
            return false;
        level.RemapBlock();
        sound.PlaySound(SoundType::random);
        ++game.counts.useMessCount;
        Totals().SaveTotalMess();
        break;
    case PropType::StopTime:
        // A second freeze, or one in a level without a time limit, is refused so that the prop is
        // not spent for nothing.
        if(game.clock.IsFrozen() || !game.clock.IsTimed())
            return false;
        FreezeStopWatch();
        break;
    case PropType::AddOneTile:
        return AddOneZone(false);
    default:
        return false;
    }
    return true;
}

void PropUse::FreezeStopWatch()
{
    game.clock.PauseStopWatch(15);
    GameEntry::SoundComponent().PlaySound(SoundType::freeze);
    ++game.counts.useFrozenCount;
    Totals().SaveTotalFrozen();
}

bool PropUse::AddOneZone(bool isBooster)
{
    if(!game.level->AddOneZone())
        return false;
    // Only the totals are kept here; the reports learn of the prop from the level's
    // isAddOneZonePropUsed.
    isBooster ? Totals().SaveTotalOnemore() : Totals().SaveTotalOnemore1();
    return true;
}

void PropUse::CountUndo()
{
    ++game.counts.useWithdrawCount;
    Totals().SaveTotalWithdraw();
}

Task<> PropUse::GatherAndShuffle()
{
    Goods goods;
    for(const Goods &layer : game.level->board.blocks)
        goods.insert(goods.end(), layer.begin(), layer.end());
    for(const Goods &box : game.level->board.boxBlocks)
        goods.insert(goods.end(), box.begin(), box.end());
    // The list is a copy of pointers, so this mixes only the order for the rings. The board itself
    // changes in RemapBlock, after the animation, whose length GatherInRings returns.
    game.random.Shuffle(goods);
    isPropAnimation = true;
    co_await Seconds(game.picture->GatherInRings(goods));
    isPropAnimation = false;
    game.level->RemapBlock();
}

Task<> PropUse::AutoMagnetBlock()
{
    co_await NextFrame(); // the take is complete then
    game.level->AutoMagnetBlock();
}

// ---- boosters ----

void PropUse::UseBoosters()
{
    // The magnets for wins act at once, while the eighth place has to wait for its token.
    if(game.entry.winStreakCount > 0)
    {
        GameEntry::SoundComponent().PlaySound(SoundType::magnet);
        game.level->AutoMagnetBlock(game.entry.winStreakCount);
    }
    if(game.entry.expandEliminateBarPropState > 0)
        routines.Run(PlayStartAddOneZoneAnimation());
}

// The eighth slot opens when the booster's token arrives.
Task<> PropUse::PlayStartAddOneZoneAnimation()
{
    isPropAnimation = true;
    game.hud->PlayStartAddOneZoneAnimation(game.picture->SlotPlace(6));
    co_await Seconds(Hud::tokenFlightTime);
    AddOneZone(true);
    isPropAnimation = false;
}
