/*
 * Checks the drawing of outlines and highlights: first the directions that a smoothed mesh gets,
 * then whole pictures. The picture test draws one model plain, with an outline and with a
 * highlight, and counts the changed pixels on and off the mesh. It does so once through a texture
 * and once through the window.
 */
#include "engine/assets/Bundle.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/CameraPostScript.h"
#include "engine/scene/Models.h"
#include "engine/scene/SmoothNormals.h"
#include "tests/support/Drawing.h"
#include <epoxy/gl.h>
#include <gtest/gtest.h>

using namespace scene;

TEST(SmoothNormals, GiveAllVerticesAtOnePositionTheSameDirection)
{
    // Two faces of a cube with separate vertices. They share the edge along x.
    SmoothNormals::Geometry mesh;
    mesh.triangles = {0, 1, 2, 3, 4, 5};
    mesh.positions = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 0}, {1, 0, 0}, {0, 0, 1}};
    mesh.normals = {{0, 0, 1}, {0, 0, 1}, {0, 0, 1}, {0, 1, 0}, {0, 1, 0}, {0, 1, 0}};
    mesh.tangents.assign(6, Vec4(1, 0, 0, 1));
    // The result is relative to the tangent frame of each vertex. Vertices 0 and 3 share a
    // position, so both average (0, 0, 1) and (0, 1, 0) to (0, half, half). The bitangent of
    // vertex 3 points along -z, though, which turns its result into (0, -half, half). Vertex 2 is
    // alone and keeps its normal.
    const std::vector<Vec3> smoothed = SmoothNormals::SmoothNormal(mesh);
    const float half = std::sqrt(0.5f);
    EXPECT_LT(glm::length(smoothed[0] - Vec3(0, half, half)), 1e-5f);
    EXPECT_LT(glm::length(smoothed[3] - Vec3(0, -half, half)), 1e-5f);
    EXPECT_LT(glm::length(smoothed[2] - Vec3(0, 0, 1)), 1e-5f);
    mesh.tangents.clear();
    EXPECT_THROW(SmoothNormals::SmoothNormal(mesh), std::invalid_argument);
}

// Searches depth first, a node before its children, and returns null if there is no mesh.
static Node *FirstMesh(Node &node)
{
    Node *found = node.mesh ? &node : nullptr;
    for(int i = 0; !found && i < node.ChildCount(); ++i)
        found = FirstMesh(node.Child(i));
    return found;
}

TEST(CameraPostScript, DrawsTheOutlineAroundAMeshAndTheHighlightOverIt)
{
    Window &window = OffScreen();
    const auto models = Models::Load(CONTENT_DIR "/goods.bundle");
    Scene world;
    Camera &camera = world.root.AddNew(std::make_unique<Camera>());
    camera.screen = {float(window.Width()), float(window.Height())};
    camera.height = 32;
    camera.SetPosition(Vec3(0, 2, -60));
    Node *good = models->Create("tomato_sauce", world.root);
    ASSERT_TRUE(good);
    const OutlineObject drawer{*FirstMesh(*good)};
    CameraPostScript effect;
    const auto add = [&](CameraPostScript::CommandBuffer &buffer) { drawer.OnRenderEvent(buffer); };
    const auto draw = [&] {
        world.Draw(camera);
        effect.OnRenderImage(camera);
    };
    const auto drawToTexture = [&] {
        RenderTarget target(window.Width(), window.Height(), true);
        target.Begin();
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        draw();
        target.End();
        return target.Read();
    };
    const auto drawToWindow = [&] {
        window.Begin();
        draw();
        return window.Read();
    };

    // Taken before a command is set and over alpha 0, so alpha above 0 marks the mesh. It is the
    // mask for both rounds.
    const Picture mesh = drawToTexture();
    for(const auto &take : {std::function<Picture()>(drawToTexture), std::function<Picture()>(drawToWindow)})
    {
        // The second round starts with the highlight of the first still set, which would spoil the
        // plain picture.
        effect.OutlineRenderEvent.Clear();
        effect.HighLightRenderEvent.Clear();
        const Picture plain = take();
        const auto changedPixels = [&](const Picture &picture, bool onMesh) {
            int count = 0;
            // Four bytes make a pixel. Byte 1, green, tells a change, and byte 3 of the mask,
            // alpha, tells whether the mesh is there.
            for(std::size_t i = 0; i < plain.pixels.size(); i += 4)
                count += (mesh.pixels[i + 3] > 0) == onMesh && picture.pixels[i + 1] != plain.pixels[i + 1];
            return count;
        };

        effect.OutlineRenderEvent.Set(add);
        const Picture outlined = take();
        SavePicture(outlined, "outline");
        EXPECT_GT(changedPixels(outlined, false), 100);
        EXPECT_EQ(changedPixels(outlined, true), 0);

        effect.OutlineRenderEvent.Clear();
        effect.HighLightRenderEvent.Set(add);
        const Picture highlighted = take();
        EXPECT_EQ(changedPixels(highlighted, false), 0);
        EXPECT_GT(changedPixels(highlighted, true), 100);
    }
}
