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
    const Texture &Page() const; // uploaded when it is first drawn

private:
    std::shared_ptr<const Package> package;
    const PictureData *picture = nullptr;
};

// The loaded UI packages: their pictures, components and generated classes. A package that is removed while it is in use is freed with its
// last user.
namespace Packages
{
bool Add(const std::shared_ptr<const Bundle> &bundle); // logs and returns false if there is no package in the bundle
bool Add(PackageData data);                            // the same without pictures, for tests
void Remove(std::string_view name);
bool Has(std::string_view name);

// Called with the name of a package that is needed and not loaded. The source adds the package, or does nothing.
void SetSource(std::function<void(std::string_view package)> source);

using Maker = std::function<std::unique_ptr<Component>(Parts &)>;
void SetClass(std::string_view url, Maker maker); // "Package/Name"; registered once for the whole program

std::unique_ptr<Component> Create(std::string_view url);
const ComponentData *FindComponent(std::string_view url); // "Package/Name", or a name that any package has
Sprite FindPicture(std::string_view url);                 // "Package/name", or a name that any package has
}
}
