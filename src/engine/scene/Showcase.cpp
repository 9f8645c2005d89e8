/*
 * Shows a turning good inside the UI by drawing its portrait into a render target and placing that
 * on the canvas. Turn adds up the angle, and Draw renders again only if the angle or the size in
 * pixels has changed. Touch handlers reach the showcase through their graph and take over the
 * turning.
 */
#include "engine/scene/Showcase.h"
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include <epoxy/gl.h>
#include <utility>

namespace scene
{
Showcase::Showcase(std::shared_ptr<const Models> models, std::string_view name) : portrait(std::move(models), name) {}
Showcase::~Showcase() = default;

void Showcase::Turn(float degrees)
{
    turned += degrees;
    Node &good = portrait.Good();
    // The new turn is applied after the present rotation, so it goes around the parent's vertical
    // axis even if the good is tilted.
    good.SetRotation(FromEuler(Vec3(0, degrees, 0)) * good.Rotation());
}

void ManualRotation(gui::Graph &host, gui::Object &area)
{
    static constexpr float unitsForADegree = 5;
    // Both handlers get a copy of this function, but share the last position through the pointer.
    // The graph is held weakly and may go first.
    const auto follow = [host = Weak(host), last = std::make_shared<float>()](const gui::Touch &touch, bool begins) {
        const float moved = touch.position.x - std::exchange(*last, touch.position.x);
        if(auto *showcase = host ? dynamic_cast<Showcase *>(host->GetGuest()) : nullptr)
        {
            showcase->speed = 0;
            // The first touch only records where the finger is, as there is nothing to compare it
            // with. Later, 10 units to the right turn the good by -2 degrees.
            showcase->Turn(begins ? 0 : -moved / unitsForADegree);
        }
    };
    area.TouchBegin().Add(&host, [follow](gui::Touch &touch) { follow(touch, true); });
    area.TouchMove().Add(&host, [follow](gui::Touch &touch) { follow(touch, false); });
}

void Showcase::Draw(Canvas &canvas, const gui::Graph &host)
{
    const float pixels = canvas.transform.Scale();
    const int width = int(host.Width() * pixels), height = int(host.Height() * pixels);
    if(canvas.dry || width < 1 || height < 1)
        return;
    if(!target || target->Result().width != width || target->Result().height != height)
    {
        canvas.Flush(); // pending calls may still use the old target
        target = std::make_unique<RenderTarget>(width, height, true, Quality::Samples());
        // NAN differs from every angle, so the new, empty target is certain to be drawn.
        drawn = NAN;
    }
    if(std::exchange(drawn, turned) != turned)
    {
        canvas.Flush();
        target->Begin();
        // A clipping area left by the canvas would also limit glClear and leave old pixels around
        // it.
        glDisable(GL_SCISSOR_TEST);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        portrait.Draw(width, height);
        target->End();
    }
    canvas.Quad(target->Result(), {0, 0, host.Width(), host.Height()}, {0, 1, 1, -1}); // the first row of a render target is at the bottom
}
}
