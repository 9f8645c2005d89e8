#include "frame/GameEntry.h"

GameEntry *GameEntry::instance = nullptr;

GameEntry::GameEntry() { instance = this; }

GameEntry::~GameEntry()
{
    routines.Cancel();
    if(instance == this)
        instance = nullptr;
}

void GameEntry::Run(Task<> routine)
{
    assert(instance && "no game is running");
    instance->routines.Run(std::move(routine));
}
