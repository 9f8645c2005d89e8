#pragma once

namespace scene
{
class Node;
}

// The nodes of one good.
struct GoodView
{
    scene::Node *root = nullptr;   // the box that a finger hits
    scene::Node *holder = nullptr; // carries the model and flies with it
    scene::Node *model = nullptr;
    bool isOnBoard = true;   // rather than taken, or on its way
    int layer = 0;           // whose light it has, or is taking on
    float risesIn = 0;       // seconds that a box's next good stays hidden
    float liftEndsIn = 0;    // seconds until the finger has lifted it
    bool isExploded = false; // and unseen until the level goes on
};
