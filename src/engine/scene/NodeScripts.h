#pragma once
#include "engine/scene/Node.h"

// Reserved: nothing in the game uses these.
namespace scene
{
// Draws a node and its active descendants with the material look of the given name: "Surface", "Flat", "Shadow", "Gold" or "Ice".
struct ReLoadShader
{
    std::string ShanderName;

    // Returns false and changes nothing when no look has that name.
    bool Start(Node &node) const;
};

// Data for a good that breaks into chips: the node that holds them and the point they burst from.
struct BlockChips
{
    Weak<Node> content;
    Vec2 center;
};
}
