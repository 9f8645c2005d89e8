#pragma once

// How much help the player had in a main level. Fired right before LevelCompleteEventArg and LevelGiveUpEventArg, but not for a level that
// was abandoned by quitting the game.
struct LevelHelpEventArg
{
    int props = 0;        // hints, undos, shuffles and the extra slot
    bool revived = false; // after a full tray
};
