#include "engine/graphics/Texture.h"
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include "tests/CupboardDemo.h"
#include "tests/Drawing.h"
#include <epoxy/gl.h>
#include <gtest/gtest.h>

using namespace scene;

// Draws all goods on sheets, and a full cupboard on three shapes of screen, to look at.
class Goods : public testing::Test
{
protected:
    Goods() : models((OffScreen(), Models::Load(CONTENT_DIR "/goods.bundle"))) {}

    Camera &AddCamera(Vec2 screen)
    {
        Camera &camera = static_cast<Camera &>(world.root.Add(std::make_unique<Camera>("camera")));
        camera.screen = screen;
        return camera;
    }

    static void Save(Scene &world, const Camera &camera, const std::string &name)
    {
        RenderTarget target(camera.screen.x, camera.screen.y, true, 4);
        target.Begin();
        glClearColor(1, 0.94f, 0.83f, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        world.Draw(camera);
        target.End();
        SavePicture(target.Read(), name);
    }

    // As a level does it: a holder in the good's box turns it to the player.
    Node &Place(const ModelData &good, Vec3 corner, int layer)
    {
        static constexpr Color tints[] = {{1, 1, 1}, {0.74f, 0.64f, 0.66f}, {0.52f, 0.43f, 0.47f}};
        const float w = good.width, h = good.height;
        Node &view = shelf.Add(good.node.name);
        view.SetPosition(corner);
        Node &holder = view.Add("Contaner");
        holder.SetPosition(Vec3(w / 2, 0, w / 2));
        holder.SetRotation(Vec3(0, 180, 0));
        Node &model = *models->Create(good.node.name, holder);
        model.material.color = tints[layer];
        model.material.shininess = layer ? 0 : 1;

        Node &shadow = *models->Create("Shadow", view);
        shadow.SetPosition(Vec3(w / 2 + 0.4f, 0.07f, w / 2 - 0.2f));
        shadow.SetScale(Vec3(w * 0.6f, h, w * 0.55f));
        shadow.material.color.a = 0.8f;
        return view;
    }

    std::shared_ptr<const Models> models;
    Scene world;
    Node &shelf = world.root.Add("shelf");
};

TEST_F(Goods, OnSheets)
{
    constexpr float unit = 26;
    Camera &camera = AddCamera({1280, 976});
    camera.height = 976 / unit;
    camera.SetPosition(Vec3(1280 / unit / 2 - 1.5f, 17.5f + 13, -100));
    camera.SetRotation(Vec3(7.4f, 0, 0));
    int sheet = 0, row = 0;
    float x = 0;
    std::string series;
    for(const ModelData &good : models->List())
    {
        if(good.series.empty())
            continue;
        if(series != good.series && !series.empty())
        {
            x = 0;
            if(++row == 4)
            {
                Save(world, camera, "goods-" + std::to_string(++sheet));
                shelf.DestroyChildren();
                row = 0;
            }
        }
        series = good.series;
        Place(good, Vec3(x, (3 - row) * 9.3f, 0), 0);
        x += good.width + 1.3f;
    }
    Save(world, camera, "goods-" + std::to_string(++sheet));
}

TEST_F(Goods, InACupboardOnEveryScreen)
{
    for(const auto &[width, height] : {std::pair{1080, 1920}, {1280, 1920}, {1080, 2640}})
    {
        CupboardDemo level(*models, width, height);
        Save(level.world, level.camera, "level-" + std::to_string(width) + "x" + std::to_string(height));
        EXPECT_LE(level.world.DrawCalls(), level.kinds + 15); // a real level has at most 37 kinds
    }
}
