#include "game/flow/TargetCounting.h"
#include "game/flow/GameController.h"
#include "game/flow/Hud.h"

static constexpr float countTime = 3; // seconds from a triple until its target's tray place is free
static constexpr float lockOpeningTime = 1;

void TargetCounting::Start()
{
    Stop();
    Level &level = *game.GetLevel();
    std::vector<Hud::Target> targets;
    for(const auto &[kind, target] : level.conveyorTargets)
    {
        counters[kind] = {int(targets.size()), target.logicNum};
        targets.push_back({level.board.modeNames[kind], target.logicNum});
    }
    locks = level.GetUnCollectedGoodShowNum();
    if(!targets.empty())
        game.GetHud().InitConveyorTargetUI(targets);
}

void TargetCounting::Stop()
{
    routines.Cancel();
    counters.clear();
    pending = 0;
}

void TargetCounting::OnEliminate(int kind, Vec2 pixel)
{
    const auto found = counters.find(kind);
    if(found == counters.end() || found->second.left <= game.GetLevel()->conveyorTargets.Find(kind)->logicNum)
        return;
    Counter &counter = found->second;
    counter.left -= 3;
    game.GetHud().PlayConveyorEliminateAnimation(pixel, counter.index, counter.left);
    routines.Run(CountTriple(kind, counter));
    routines.Run(HoldEnding(game.GetLevel()->IsConveyorMode() ? 0.6f * countTime : countTime));
}

void TargetCounting::OnTargetsChanged()
{
    for(auto &[kind, counter] : counters)
        while(counter.left > game.GetLevel()->conveyorTargets.Find(kind)->logicNum)
        {
            counter.left -= 3;
            game.GetHud().RefreshConveyorTarget(counter.index, counter.left);
            routines.Run(CountMagnet(kind, counter));
        }
}

Task<> TargetCounting::HoldEnding(float seconds)
{
    ++pending;
    co_await Seconds(seconds);
    --pending;
}

Task<> TargetCounting::CountTriple(int kind, Counter counter)
{
    co_await Seconds(Hud::targetFlightTime);
    if(counter.left <= 0 && locks > 0)
        routines.Run(OpenLock(counter.index));
    co_await Seconds(countTime - Hud::targetFlightTime);
    game.GetLevel()->ShowTarget(kind);
}

Task<> TargetCounting::CountMagnet(int kind, Counter counter)
{
    if(counter.left <= 0 && locks > 0)
    {
        co_await OpenLock(counter.index);
        co_await Seconds(lockOpeningTime);
    }
    game.GetLevel()->ShowTarget(kind);
}

// Locks open from the right, whichever target was completed.
Task<> TargetCounting::OpenLock(int index)
{
    game.GetHud().PlayTargetCollectAnimation(index, game.PlaceOfSlot(--locks));
    co_await Seconds(Hud::unlockFlightTime);
    game.PlayBottomUnLockAnimation();
}
