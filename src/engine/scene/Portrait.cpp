/*
 * Renders a good with its shadow into a transparent picture and hands out shared icons made that
 * way. A portrait builds a small scene once, and each drawing fits the camera to the good and to
 * the target's shape. Make only wraps the painting in a texture, so the scene is built when that
 * texture runs the function. Drawing and Area both take their scale from VisibleHeight and must
 * keep sharing it.
 */
#include "engine/scene/Portrait.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Painter.h"
#include <algorithm>
#include <epoxy/gl.h>
#include <utility>

namespace scene
{
Portrait::Portrait(std::shared_ptr<const Models> library, std::string_view name)
    : models(std::move(library)), camera(world.root.AddNew(std::make_unique<Camera>())), good(models->Create(name, world.root))
{
    // An unknown name gets an empty node, so that Good() has something to refer to. The size stays
    // 1 by 1.
    if(!good)
    {
        good = &world.root.Add(std::string(name));
        return;
    }
    const ModelData &data = *models->Find(name);
    size = {float(std::max(data.width, 1)), float(std::max(data.height, 1))};
    good->SetRotation(Vec3(0, 180, 0)); // goods are modelled facing away; a level turns their parent
    if(Node *shadow = models->Create("Shadow", world.root))
    {
        shadow->SetPosition(Vec3(0.15f, 0, -0.15f));
        shadow->SetScale(Vec3(size.x * 0.56f, 1, size.x * 0.3f));
        shadow->material.color.a = 0.5f;
    }
}

static constexpr float middle = 0.42f; // height of the picture's middle above the floor, as a part of the picture
static constexpr int iconWidth = 288, iconHeight = 360;

// Height in units of a picture that shows a good of this size.
static float VisibleHeight(Vec2 good, float width, float height)
{
    constexpr float widest = 0.764f, highest = 0.811f; // parts of the picture
    // The tighter limit wins. In an icon of 288 by 360, a good of 2 by 3 needs 3 / 0.811 = 3.70
    // for its height and 2 / 0.764 * 1.25 = 3.27 for its width, so 3.70 units are shown.
    return std::max(good.y / highest, good.x / widest * height / width);
}

void Portrait::Draw(int width, int height)
{
    camera.screen = {float(width), float(height)};
    camera.height = VisibleHeight(size, camera.screen.x, camera.screen.y);
    camera.SetRotation(Vec3(9.1f, 0, 0));
    // Steps back 60 units along the view from the picture's middle. This reads the rotation, which
    // must therefore be set first.
    camera.SetPosition(Vec3(0, middle * camera.height, 0) - camera.Rotation() * Vec3(0, 0, 60));
    world.Draw(camera);
}

Portraits::Portraits(std::shared_ptr<const Models> models) : models(std::move(models)), painter(Painter::Shared()) {}

std::shared_ptr<const Texture> Portraits::Make(std::shared_ptr<const Models> models, std::string name, int width, int height)
{
    // The function owns its copies of the pointer and the name, since it can run after the caller
    // has gone.
    const auto paint = [models = std::move(models), name = std::move(name)](Texture &picture) {
        RenderTarget target(picture.width, picture.height, true, Quality::Samples());
        target.Begin();
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        Portrait(models, name).Draw(picture.width, picture.height);
        target.End();
        if(Quality::SoftwareDriver()) // its pixels are in main memory, and CopyTo would compile shaders
            picture.UpdateWithMipmaps(target.Read());
        else
            target.CopyTo(picture);
    };
    return std::make_shared<Texture>(width, height, Texture::Options{.mipmaps = true}, paint);
}

void Portraits::WarmUp()
{
    const auto good = std::ranges::find_if(models->List(), [](const ModelData &model) { return !model.series.empty(); });
    // The flag is set even if no good is found, so there is no second attempt.
    if(!std::exchange(warm, true) && good != models->List().end())
        Make(models, good->node.name, 36, 45)->Complete(); // not a power of two, for which drivers have other shaders
}

Rect Portraits::Area(const std::string &name) const
{
    const ModelData *good = models->Find(name);
    if(!good)
        return {0, 0, 1, 1};
    const Vec2 size = {float(good->width), float(good->height)};
    const float height = VisibleHeight(size, iconWidth, iconHeight), w = size.x / height * iconHeight / iconWidth, h = size.y / height;
    // The good of 2 by 3 from above gets w = 0.68 and h = 0.81, hence left 0.16 and top 0.11. Its
    // foot is at 0.92 of the height.
    return {0.5f - w / 2, 0.5f + middle - h, w, h};
}

std::shared_ptr<const Texture> Portraits::Get(const std::string &name)
{
    if(!models->Find(name) || !Texture::Possible())
        return nullptr;
    // The map holds no icon alive. When the last user lets go, the entry expires and the next
    // request makes a new picture.
    std::weak_ptr<const Texture> &known = shown[name];
    std::shared_ptr<const Texture> texture = known.lock();
    if(!texture)
        known = texture = Make(models, name, iconWidth, iconHeight);
    return texture;
}
}
