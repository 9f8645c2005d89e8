/*
 * Finds a material look by its exact name and writes it into a node and down through its active
 * children; an inactive child is skipped with its whole subtree, and covers keep their look.
 */
#include "engine/scene/NodeScripts.h"

namespace scene
{
static void SetLook(Node &node, Material::Look look)
{
    node.material.look = look;
    for(int i = 0; i < node.ChildCount(); ++i)
        if(node.Child(i).Active())
            SetLook(node.Child(i), look);
}

bool ReLoadShader::Start(Node &node) const
{
    using Look = Material::Look;
    static constexpr std::pair<std::string_view, Look> looks[] = {
        {"Surface", Look::Surface}, {"Flat", Look::Flat}, {"Shadow", Look::Shadow}, {"Gold", Look::Gold}, {"Ice", Look::Ice}};
    for(const auto &[name, look] : looks)
        if(name == ShanderName)
        {
            SetLook(node, look);
            return true;
        }
    return false;
}
}
