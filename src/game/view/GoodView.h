#pragma once

namespace scene
{
class Node;
}

// The nodes of one good.
struct GoodView
{
    scene::Node *root = nullptr;   // has the box for hit tests
    scene::Node *holder = nullptr; // carries the model and moves with it
    scene::Node *model = nullptr;
    bool isOnBoard = true;    // false once it is taken
    int layer = 0;            // layer whose brightness it has, or is changing to
    float risesIn = 0;        // seconds until the next good of a box appears
    float liftEndsIn = 0;     // seconds until the lift is complete
    bool isExploded = false;  // hidden until the level continues
    bool isReturning = false; // on its way from the tray to its place, after an undo
};
