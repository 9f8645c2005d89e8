/*
 * Lets the counters in the HUD trail behind the level, whose own numbers drop first. Start copies
 * the targets into counters; after that, each event finds a counter above the level's number,
 * lowers it in steps of three and runs a timed routine that ends in ShowTarget and may send a
 * spark to a lock on the way. Start must come before the events. Stop cancels the routines and
 * resets what they share.
 */
#include "game/flow/TargetCounting.h"
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "game/view/RunningLevel.h"

static constexpr float countTime = 3; // seconds from a triple until its target's tray place is free
static constexpr float lockOpeningTime = 1;

void TargetCounting::Start()
{
    Stop();
    Level &level = *game.level;
    std::vector<Hud::Target> targets;
    for(const auto &[kind, target] : level.conveyorTargets)
    {
        counters[kind] = target.logicNum;
        targets.push_back({level.board.modeNames[kind], target.logicNum});
    }
    locks = level.GetUnCollectedGoodShowNum();
    if(!targets.empty())
        game.hud->InitConveyorTargetUI(targets);
}

void TargetCounting::Stop()
{
    routines.Cancel();
    counters.clear();
    // A cancelled HoldEnding does not reach its decrement, so without this reset Settled would
    // stay false.
    pending = 0;
}

int TargetCounting::Index(int kind) const { return game.level->GetConceyorBlockIndex(kind); }

void TargetCounting::OnEliminate(int kind, Vec2 pixel)
{
    const auto found = counters.find(kind);
    // The level's number must be lowered before this call: with 6 shown and 3 left in the level,
    // the counter goes to 3. If both are equal, this triple was no progress.
    if(found == counters.end() || found->second <= game.level->conveyorTargets.Find(kind)->logicNum)
        return;
    const int left = found->second -= 3;
    game.hud->PlayConveyorEliminateAnimation(pixel, Index(kind), left);
    routines.Run(CountTriple(kind, left));
    routines.Run(HoldEnding(game.level->IsConveyorMode() ? 0.6f * countTime : countTime));
}

void TargetCounting::OnTargetsChanged()
{
    for(auto &[kind, left] : counters)
        while(left > game.level->conveyorTargets.Find(kind)->logicNum)
        {
            left -= 3;
            game.hud->RefreshConveyorTarget(Index(kind), left);
            routines.Run(CountMagnet(kind, left));
        }
}

Task<> TargetCounting::HoldEnding(float seconds)
{
    ++pending;
    co_await Seconds(seconds);
    --pending;
}

Task<> TargetCounting::CountTriple(int kind, int left)
{
    co_await Seconds(Hud::targetFlightTime);
    if(left <= 0 && locks > 0)
        routines.Run(OpenLock(kind));
    co_await Seconds(countTime - Hud::targetFlightTime);
    game.level->ShowTarget(kind);
}

Task<> TargetCounting::CountMagnet(int kind, int left)
{
    if(left <= 0 && locks > 0)
    {
        co_await OpenLock(kind);
        co_await Seconds(lockOpeningTime);
    }
    game.level->ShowTarget(kind);
}

// Locks open from right to left, whichever target was completed.
Task<> TargetCounting::OpenLock(int kind)
{
    // Callers check that locks is above zero. Three locks send their sparks to places 2, 1 and 0
    // in turn.
    game.hud->PlayTargetCollectAnimation(Index(kind), game.picture->SlotPlace(--locks));
    co_await Seconds(Hud::unlockFlightTime);
    game.picture->PlayBottomUnLockAnimation();
}
