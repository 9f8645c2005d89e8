#pragma once
#include "activities/battle_pass/ServerActivityBattlePass.h"

// The running season's pass.
ServerActivityBattlePass &BattlePass();

// What differs between the seasons' looks. Each skin's art is a UI package of its own, loaded when a loader first names it.
struct BattlePassSkin
{
    const char *titleUrl; // the art in the head of the pass screen
    const char *labelUrl; // the picture in the start and end windows

    static const BattlePassSkin &Current();
    static int Page();         // of the skin controllers
    static std::string Name(); // of the pass, in the player's language
};
