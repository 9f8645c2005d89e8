#pragma once
#include "engine/gui/Picture.h"
#include "engine/scene/Portrait.h"

class RenderTarget;

namespace scene
{
// A good that turns in the UI, at a graph's place.
class Showcase final : public gui::Graph::Guest
{
public:
    Showcase(std::shared_ptr<const Models> models, std::string_view name);
    ~Showcase() override;

    float speed = 20; // degrees a second
    void Turn(float degrees);
    float Turned() const { return turned; }

    void Step(float seconds) override { Turn(speed * seconds); }
    void Draw(Canvas &canvas, const gui::Graph &host) override;

private:
    float turned = 0, drawn = NAN; // in the target
    Portrait portrait;
    std::unique_ptr<RenderTarget> target;
};

// From the first touch of the area on, the good in this graph turns only with the finger.
void ManualRotation(gui::Graph &host, gui::Object &area);
}
