#pragma once
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"

// Shows the player's real coins, lives and timed rewards on their counters, after a grant that no flight has brought there.
inline void RefreshCounters()
{
    GameEntry::Event().Fire(GoldUpdateEventArg{});
    GameEntry::Event().Fire(TimeUpdateEventArg{});
}
