#pragma once
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include <map>
#include <string>

struct Picture;
class Texture;

namespace scene
{
// One good on a clear ground, as large as its picture allows, with its shadow; a little from above.
class Portrait
{
public:
    Portrait(std::shared_ptr<const Models> models, std::string_view name);

    void Draw(int width, int height); // into the current target, over what is there
    Node &Good() const { return *good; }

private:
    std::shared_ptr<const Models> models;
    Scene world;
    Camera &camera;
    Node *good;
    Vec2 size = {1, 1};
};

// Pictures of goods for icons and albums. Each is drawn once and kept as long as somebody shows it.
class Portraits
{
public:
    explicit Portraits(std::shared_ptr<const Models> models) : models(std::move(models)) {}
    std::shared_ptr<const Texture> Get(const std::string &name); // nothing when there is no such good

    static Picture Draw(std::shared_ptr<const Models> models, std::string_view name, int width, int height);

private:
    std::shared_ptr<const Models> models;
    std::map<std::string, std::weak_ptr<const Texture>> shown;
};
}
