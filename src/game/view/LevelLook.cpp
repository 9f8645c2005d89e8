/*
 * Chooses names of models and effects from a level's mode, theme and difficulty.
 */
#include "game/view/LevelLook.h"

const char *LevelLook::BottomLock() const
{
    static constexpr const char *byTheme[] = {"BottomLockDefaultPrefab", "BottomLockPrefab", "AutumnBottomLockPrefab",
                                              "HalloweenBottomLockPrefab", "BottomLockPrefabChristmas"};
    if(mode == GameMode::dungeon && lookType >= 1 && lookType <= int(std::size(byTheme)))
        return byTheme[lookType - 1];
    // The comparison is the index: 1 for a normal instance, 0 for the rest, including a dungeon
    // with a theme outside 1 to 5.
    return byTheme[mode == GameMode::instance && difficulty == 0];
}

std::string LevelLook::HintEffect() const
{
    return lookType > 0 ? "EliminateStarInstanceBig" + std::to_string(lookType) : "EliminateStar_3";
}
