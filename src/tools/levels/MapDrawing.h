#pragma once
struct LevelRecipe;
struct MapData;

// Mechanics that are drawn into the maps. One that the game cannot play yet is off: its level then has the same goods on plain shelves.
struct Mechanics
{
    bool fallingShelves = true; // emptied ones vanish, and what stood above comes down
    bool belt = false;           // in place of the lowest shelf
    bool lockedShelves = true;  // these three need falling shelves
    bool tiedShelves = true;
    bool curtains = true;
    bool ice = true;
    bool bombs = true;
};

// Places boards, boxes and goods as the recipe asks. The same recipe always gives the same map. Throws, and says why, when it asks for
// more than there is room for.
MapData DrawMap(const LevelRecipe &recipe, const Mechanics &mechanics = {});
