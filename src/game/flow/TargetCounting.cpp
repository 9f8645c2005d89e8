#include "game/flow/TargetCounting.h"
#include "game/flow/GameController.h"
#include "game/flow/Hud.h"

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
}

void TargetCounting::OnEliminate(int kind, Vec2 pixel)
{
    const auto found = counters.find(kind);
    if(found == counters.end() || found->second.left <= game.GetLevel()->conveyorTargets.Find(kind)->logicNum)
        return;
    Counter &counter = found->second;
    counter.left -= 3;
    game.GetHud().PlayConveyorEliminateAnimation(pixel, counter.index, counter.left);
    routines.Run(ShowTarget(kind, counter, Hud::targetFlightTime));
}

void TargetCounting::OnTargetsChanged()
{
    for(auto &[kind, counter] : counters)
        while(counter.left > game.GetLevel()->conveyorTargets.Find(kind)->logicNum)
        {
            counter.left -= 3;
            game.GetHud().RefreshConveyorTarget(counter.index, counter.left);
            routines.Run(ShowTarget(kind, counter, 0));
        }
}

// Locks open from the right, whichever wish came true.
Task<> TargetCounting::ShowTarget(int kind, Counter counter, float after)
{
    co_await Seconds(after);
    if(counter.left <= 0 && locks > 0)
    {
        game.GetHud().PlayTargetCollectAnimation(counter.index, game.PlaceOfSlot(--locks));
        co_await Seconds(Hud::unlockFlightTime);
    }
    game.GetLevel()->ShowTarget(kind);
}
