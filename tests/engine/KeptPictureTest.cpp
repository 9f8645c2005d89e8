/*
 * Compares pictures of a scene that was drawn over many frames, and so may reuse earlier drawings,
 * with pictures drawn without that past. The first test changes the scene at random and leaves the
 * comparison to PictureCheck; the second turns a single good and compares the window with a
 * separate render target. Both read the window after world.Draw, so the order in each frame is
 * Begin, Draw, Read.
 */
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include "tests/support/PictureCheck.h"

using namespace scene;

static Camera &AddCamera(Scene &world, const Window &window)
{
    Camera &camera = world.root.AddNew(std::make_unique<Camera>());
    camera.screen = {float(window.Width()), float(window.Height())};
    camera.fieldOfView = 26;
    camera.nearest = 20;
    camera.SetPosition(Vec3(0, 0, -90));
    return camera;
}

// Goods come, move, rest, change their looks and go. Some are transparent, and the camera jumps now and then.
TEST(KeptPicture, EqualsANewDrawingWhateverMovesOrRests)
{
    Window &window = OffScreen();
    const auto models = Models::Load(CONTENT_DIR "/goods.bundle");
    Scene world;
    Camera &camera = AddCamera(world, window);
    const PictureCheck check([&] { world.Draw(camera); });

    struct Thing
    {
        Node *node;
        Vec3 speed;
    };
    std::vector<Thing> things;
    // A fixed seed gives the same run each time, so a frame number in a failure can be found
    // again.
    Random random(7);
    const auto place = [&] { return Vec3(random.Range(-10.f, 10.f), random.Range(-18.f, 18.f), random.Range(0.f, 12.f)); };
    const auto add = [&] {
        static const std::vector<std::string> names = {"teddy", "tomato_sauce", "duck", "Shadow"};
        Node *node = models->Create(random.Pick(names), world.root);
        ASSERT_TRUE(node);
        node->SetPosition(place());
        node->SetScale(node->name == "Shadow" ? 6 : 1.5f);
        things.push_back({node, {}});
    };
    while(things.size() < 20)
        add();
    for(int frame = 0; frame < 240; ++frame)
    {
        // One change in three frames leaves the other things as they are, at rest or on their way.
        if(frame % 3 == 0)
        {
            Thing &thing = random.Pick(things);
            switch(random.Range(0, 12))
            {
            case 0:
                thing.node->Destroy();
                // The destroyed node goes to the end and is dropped there, so no later frame
                // follows its pointer. A new one is added at once, which keeps the number at 20.
                std::swap(thing, things.back());
                things.pop_back();
                add();
                break;
            case 1:
                thing.node->SetPosition(place());
                break;
            case 2:
                thing.node->SetActive(!thing.node->Active());
                break;
            case 3:
                camera.SetPosition(Vec3(random.Range(-1.f, 1.f), 0, -90));
                break;
            case 4:
            case 5:
                // Goes down through the first child of each node, because the visible part may lie
                // below the root. Each material on the way switches between half transparent and
                // opaque.
                for(Node *part = thing.node; part; part = part->ChildCount() ? &part->Child(0) : nullptr)
                    part->material.fade = !part->material.fade, part->material.color.a = part->material.fade ? 0.5f : 1;
                break;
            default:
                // A resting thing gets a speed that would carry it to a random place's distance in
                // 60 frames; a moving one stops.
                thing.speed = thing.speed == Vec3() ? place() / 60.f : Vec3();
            }
        }
        for(const Thing &thing : things)
            thing.node->SetPosition(thing.node->Position() + thing.speed);
        window.Begin();
        world.Draw(camera);
        const Picture picture = window.Read();
        // Frames 9, 19 and so on up to 239 are compared, 24 in all.
        if(frame % 10 == 9)
        {
            EXPECT_LE(check.CountWrongPixels(picture, Format("resting-{0}", frame)), PictureCheck::tolerated) << "frame " << frame;
        }
    }
}

TEST(KeptPicture, AGoodThatTurnsAloneHasSmoothEdges)
{
    Window &window = OffScreen();
    const auto models = Models::Load(CONTENT_DIR "/goods.bundle");
    Scene world;
    Camera &camera = AddCamera(world, window);
    Node &duck = *models->Create("duck", world.root);
    // The duck turns by one degree a frame, and the picture that counts is the one at 30 degrees,
    // still in motion.
    for(int degrees = 0; degrees < 30; ++degrees)
    {
        duck.SetRotation(Vec3(0, float(degrees), 0));
        window.Begin();
        world.Draw(camera);
        window.Read();
    }
    duck.SetRotation(Vec3(0, 30, 0));
    window.Begin();
    world.Draw(camera);
    const Picture kept = window.Read();

    // It has the size of the kept picture, since the loop below uses one index for both.
    RenderTarget target(kept.width, kept.height, true, 4);
    target.Begin();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    world.Draw(camera);
    target.End();
    const Picture smooth = target.Read();
    int rough = 0;
    for(std::size_t i = 0; i < kept.pixels.size(); ++i)
        rough += std::abs(kept.pixels[i] - smooth.pixels[i]) > 8;
    EXPECT_LT(rough, 10);
}
