#include "engine/scene/Showcase.h"
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Texture.h"
#include <epoxy/gl.h>

namespace scene
{
Showcase::Showcase(std::shared_ptr<const Models> models, std::string_view name) : portrait(std::move(models), name) {}
Showcase::~Showcase() = default;

void Showcase::Turn(float degrees)
{
    Node &good = portrait.Good();
    good.SetRotation(FromEuler(Vec3(0, degrees, 0)) * good.Rotation());
}

void Showcase::Draw(Canvas &canvas, const gui::Graph &host)
{
    const float pixels = canvas.transform.Scale();
    const int width = int(host.Width() * pixels), height = int(host.Height() * pixels);
    if(canvas.dry || width < 1 || height < 1)
        return;
    if(!target || target->Result().width != width || target->Result().height != height)
    {
        canvas.Flush(); // may still show the old one
        target = std::make_unique<RenderTarget>(width, height, true, 4);
    }
    canvas.Flush();
    target->Begin();
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    portrait.Draw(width, height);
    target->End();
    canvas.Quad(target->Result(), {0, 0, host.Width(), host.Height()}, {0, 1, 1, -1}); // what is drawn has its first row below
}
}
