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
struct Package;

// A picture of a package, ready to be drawn. It keeps the package alive.
class Sprite
{
public:
    Sprite() = default;
    Sprite(std::shared_ptr<const Package> package, const PictureData &picture) : package(std::move(package)), picture(&picture) {}
    explicit operator bool() const { return picture; }
    const PictureData *operator->() const { return picture; }
    const Texture &Page() const; // comes to the graphics card when it is first drawn

private:
    std::shared_ptr<const Package> package;
    const PictureData *picture = nullptr;
};

// The UI packages that are loaded: their pictures, their components, and the classes that belong to these. A package that is removed
// while something of it is still in use goes when nothing is.
namespace Packages
{
bool Add(const std::shared_ptr<const Bundle> &bundle); // false, and a line in the log: there is no package in it
bool Add(PackageData data);                            // the same without pictures, for tests
void Remove(std::string_view name);
bool Has(std::string_view name);

// Whoever can fetch packages is asked for one that is named and not there; it adds the package, or does nothing.
void SetSource(std::function<void(std::string_view package)> source);

using Maker = std::function<std::unique_ptr<Component>(Parts &)>;
void SetClass(std::string_view url, Maker maker); // "Package/Name"; once for the whole program

std::unique_ptr<Component> Create(std::string_view url);
const ComponentData *FindComponent(std::string_view url); // "Package/Name", or a name that any package has
std::string FindUrl(std::string_view componentName);      // in whichever package; "" when there is none
Sprite FindPicture(std::string_view url);                 // "Package/name", or a name that any package has
}
}
