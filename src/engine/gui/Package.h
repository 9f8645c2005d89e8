#pragma once
#include "engine/gui/Component.h"
#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Bundle;
class Texture;

namespace gui
{
// A picture ready to be drawn. It keeps its atlas page alive.
struct Sprite
{
    std::shared_ptr<const Texture> texture;
    PictureData data;
    explicit operator bool() const { return texture != nullptr; }
};

// The UI packages that are loaded: their pictures, their components, and the classes that belong to these. A package counts its
// users: one that is removed while something of it is still shown goes when that has gone.
namespace Packages
{
bool Add(const std::shared_ptr<const Bundle> &bundle);          // false, and a line in the log: there is no package in it
void Remove(std::string_view name);
bool Has(std::string_view name);

using Maker = std::function<std::unique_ptr<Component>(Parts &)>;
void SetClass(std::string_view url, Maker maker);               // "Package/Name"; once for the whole program

std::unique_ptr<Component> Create(std::string_view url);
const ComponentData *FindComponent(std::string_view url);
std::string FindUrl(std::string_view componentName);            // in whichever package; "" when there is none
Sprite FindPicture(std::string_view url);                       // "Package/name", or a name that any package has
}
}
