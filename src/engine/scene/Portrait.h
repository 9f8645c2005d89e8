#pragma once
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include <map>
#include <string>

class Texture;

namespace scene
{
// Draws one good with its shadow, seen from slightly above and as large as the picture allows. The background stays transparent.
class Portrait
{
public:
    Portrait(std::shared_ptr<const Models> models, std::string_view name);

    void Draw(int width, int height); // over the current target
    Node &Good() const { return *good; }

private:
    std::shared_ptr<const Models> models;
    Scene world;
    Camera &camera;
    Node *good;
    Vec2 size = {1, 1};
};

// Pictures of goods for icons and albums. A picture costs nothing until it first appears on the screen.
class Portraits
{
public:
    explicit Portraits(std::shared_ptr<const Models> models);

    // An icon, shared by all its users. Null if there is no such good.
    std::shared_ptr<const Texture> Get(const std::string &name);

    // The part of such an icon that the good fills, as shares of its size.
    Rect Area(const std::string &name) const;

    // A picture of any size in pixels, not shared.
    static std::shared_ptr<const Texture> Make(std::shared_ptr<const Models> models, std::string name, int width, int height);

    // Uploads the models and compiles the shaders, which the first portrait would otherwise do. Only the first call costs anything.
    void WarmUp();

private:
    bool warm = false;
    std::shared_ptr<const Models> models;
    std::shared_ptr<Painter> painter; // keeps the shaders compiled between portraits
    std::map<std::string, std::weak_ptr<const Texture>> shown;
};
}
