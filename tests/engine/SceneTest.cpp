/*
 * Checks the geometry of the scene: how nodes turn, nest and keep their place in the world, how a
 * camera turns places into pixels and back, and which boxes a ray meets. Most tests go there and
 * back, or reach one result by two ways, and compare within a small distance. Places have x to the
 * right, y up and z ahead.
 */
#include "engine/scene/Scene.h"
#include "engine/base/Text.h"
#include <glm/ext/matrix_relational.hpp>
#include <glm/ext/quaternion_relational.hpp>
#include <glm/ext/vector_relational.hpp>
#include <glm/geometric.hpp>
#include <gtest/gtest.h>

using namespace scene;

static bool Near(Vec3 a, Vec3 b, float apart = 1e-3f) { return glm::distance(a, b) < apart; }
// A quaternion and its negative are the same turn, hence the absolute value. The dot product is
// the cosine of half the angle between them, so 0.99999 allows about half a degree.
static bool SameTurn(Quat a, Quat b) { return std::abs(glm::dot(a, b)) > 0.99999f; }
static std::string Say(Vec3 v) { return Format("({0}, {1}, {2})", v.x, v.y, v.z); }

TEST(Node, TurnsAsThePlayerSeesIt)
{
    struct Case
    {
        Vec3 degrees, ahead;
    } cases[] = {
        {{0, 90, 0}, {1, 0, 0}},   // to the right
        {{90, 0, 0}, {0, -1, 0}},  // down
        {{0, 0, 90}, {0, 0, 1}},   // rolls
        {{90, 90, 0}, {0, -1, 0}}, // looks down before it turns
    };
    // The last case shows the order: the turn about x takes ahead to straight down, and the one
    // about y leaves that alone. The other way round it would end at 1, 0, 0.
    for(const auto &[degrees, ahead] : cases)
        EXPECT_TRUE(Near(FromEuler(degrees) * Vec3(0, 0, 1), ahead)) << Say(degrees);
}

// Shelves, trims and curtains are stretched and mirrored; their children must still appear where they are placed.
TEST(Node, KeepsItsWorldPlaceUnderStretchedAndMirroredParents)
{
    Node root;
    // Mirrored in several ways, but by the same amount on all axes. Uneven scales over a turned
    // child would shear it, and no position, turn and scale could then keep its place.
    for(const Vec3 &scale : {Vec3(1), Vec3(-1, 1, 1), Vec3(2, -2, 2), Vec3(-3, -3, -3), Vec3(1, 1, -1)})
    {
        Node &parent = root.Add("parent");
        parent.SetPosition(Vec3(3, 4, 5));
        parent.SetRotation(Vec3(20, 130, 40));
        parent.SetScale(scale);
        Node &child = root.Add("child");
        child.SetPosition(Vec3(-1, 2, 7));
        child.SetRotation(Vec3(10, 20, 30));
        child.SetScale(Vec3(1, 2, -3));

        const Matrix before = child.World();
        child.SetParentInPlace(parent);
        EXPECT_TRUE(glm::all(glm::equal(before, child.World(), 1e-4f))) << Say(scale);
        child.SetParentInPlace(root);
        EXPECT_TRUE(glm::all(glm::equal(before, child.World(), 1e-4f))) << Say(scale);

        child.SetParent(parent);
        const Quat turn = FromEuler(Vec3(50, 60, 70));
        // A mirrored parent reverses turns, so the child's own rotation has to make up for that to
        // give the wanted one in the world.
        child.SetWorldRotation(turn);
        child.SetWorldPosition(Vec3(9, 8, 7));
        EXPECT_TRUE(SameTurn(child.WorldRotation(), turn)) << Say(scale);
        EXPECT_TRUE(Near(child.WorldPosition(), Vec3(9, 8, 7))) << Say(scale);
        EXPECT_TRUE(Near(child.FromWorld(child.ToWorld(Vec3(1, 2, 3))), Vec3(1, 2, 3))) << Say(scale);

        parent.SetPosition(Vec3(4, 4, 5)); // takes the child along
        // The parent moved by 1 along x, and so must the child: from 9 to 10.
        EXPECT_TRUE(Near(child.WorldPosition(), Vec3(10, 8, 7))) << Say(scale);
    }
}

TEST(Node, IsFlatWithoutHarm)
{
    Node root;
    Node &flat = root.Add("flat"), &child = flat.Add("child");
    flat.SetScale(Vec3(1, 0, 1));
    // Everything under the flat parent has the same height, so 2 cannot be reached, and undoing
    // the scale would divide by zero. Only finite numbers are asked for.
    child.SetWorldPosition(Vec3(1, 2, 3));
    child.SetParentInPlace(root);
    for(int i = 0; i < 3; ++i)
        EXPECT_TRUE(std::isfinite(child.WorldPosition()[i]));
}

TEST(Node, IsFoundByPathAndGoesWithItsParent)
{
    Node root;
    Node &good = root.Add("good");
    Node &number = good.Add("MyCanvas").Add("MyUIFont");
    EXPECT_EQ(root.Find("good/MyCanvas/MyUIFont"), &number);
    // A path begins at the direct children; deeper nodes are not searched for.
    EXPECT_EQ(root.Find("MyCanvas"), nullptr);
    EXPECT_EQ(root.Find("good/MyCanvas/none"), nullptr);

    // Weak references become empty when their node is destroyed, also when it goes along with a
    // parent, so they may be asked where number and good may not.
    const Weak<Node> held = number, rest = good;
    number.Destroy();
    EXPECT_FALSE(held);
    EXPECT_TRUE(rest);
    EXPECT_EQ(root.Find("good/MyCanvas")->ChildCount(), 0);
    root.DestroyChildren();
    EXPECT_FALSE(rest);
}

TEST(Camera, FindsPixelsOfPlacesAndPlacesOfPixelsOnEveryScreen)
{
    for(const Vec2 screen : {Vec2{1280, 1920}, Vec2{1080, 1920}, Vec2{1080, 2640}})
        for(const float parallel : {0.f, 40.f})
        {
            Scene world;
            Camera &camera = world.root.AddNew(std::make_unique<Camera>());
            camera.screen = screen;
            camera.fieldOfView = 26;
            camera.height = parallel;
            camera.nearest = 20;
            camera.SetPosition(Vec3(14.5f, 34, -128));
            camera.SetRotation(Vec3(7.6f, 0, 0));
            for(const Vec3 &place : {Vec3(0, 1, 0), Vec3(29, 41, 18), Vec3(14.5f, 20, 3)})
            {
                const Vec3 pixel = camera.ToScreen(place);
                // The pixel's z carries the depth; without it a pixel would stand for a whole line
                // of places.
                EXPECT_TRUE(Near(camera.FromScreen(pixel), place, 0.01f));
                const Ray ray = camera.Through({pixel.x, pixel.y});
                const Vec3 way = place - ray.origin;
                // The dot product is how far along the ray the place lies, which holds only for a
                // direction of length 1. The point found there is the nearest to the place, so the
                // two agree only if the ray goes through it.
                EXPECT_TRUE(Near(ray.origin + ray.direction * glm::dot(way, ray.direction), place, 0.01f));

                const Vec4 drawn = camera.Projection() * camera.View() * Vec4(place, 1); // what the graphics card makes of it
                // After the division by w the screen runs from -1 to 1, so on a width of 1280 a
                // value of 0 becomes pixel 640.
                EXPECT_NEAR((drawn.x / drawn.w + 1) / 2 * screen.x, pixel.x, 0.1f);
                EXPECT_NEAR((drawn.y / drawn.w + 1) / 2 * screen.y, pixel.y, 0.1f);
            }
            EXPECT_LT(camera.ToScreen(Vec3(0, 1, 0)).x, camera.ToScreen(Vec3(29, 1, 0)).x);
            // Pixels are counted from the bottom, so what is higher in the world has the larger y;
            // z grows with the distance.
            EXPECT_LT(camera.ToScreen(Vec3(0, 1, 0)).y, camera.ToScreen(Vec3(0, 9, 0)).y);
            EXPECT_LT(camera.ToScreen(Vec3(0, 1, 0)).z, camera.ToScreen(Vec3(0, 1, 9)).z);
        }
}

TEST(Scene, RaysHitTurnedStretchedAndMirroredBoxesByLayer)
{
    Scene world;
    const Ray ahead{Vec3(0, 0, -10), Vec3(0, 0, 1)};
    Node &front = world.root.Add("front"), &back = world.root.Add("back");
    front.box = back.box = Node::Box{};
    back.SetPosition(Vec3(0.9f, 0, 5));
    back.layer = 3;
    // Boxes are 1 wide, so the back one covers x from 0.4 to 1.4 and the ray at 0 passes it.
    // Turned by 45 degrees it reaches 0.707 to the side, to 0.19; stretched by 1.5 it reaches 1.06
    // and crosses the ray.
    EXPECT_EQ(world.CastAll(ahead).size(), 1u);
    back.SetRotation(Vec3(0, 0, 45)); // now its corner reaches... not yet the ray
    EXPECT_EQ(world.CastAll(ahead).size(), 1u);
    back.SetScale(Vec3(-1.5f, 1.5f, 2)); // but so it does
    const std::vector<Hit> hits = world.CastAll(ahead);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].node, &front);
    EXPECT_NEAR(hits[0].distance, 9.5f, 1e-4f);
    // Scaled by 2 in depth, the box at 5 begins at 4, which is 14 from the ray's origin.
    EXPECT_TRUE(Near(hits[1].point, Vec3(0, 0, 4)));

    EXPECT_EQ(world.Cast(ahead)->node, &front);
    // One bit for each layer, so this ray passes through the front box and meets the back one on
    // layer 3.
    EXPECT_EQ(world.Cast(ahead, 1u << 3)->node, &back);
    // The reach of 13 ends before the box at 14.
    EXPECT_FALSE(world.Cast(ahead, 1u << 3, 13));
    // A box without depth is not hit, and must not upset the ray either.
    front.SetScale(Vec3(1, 1, 0));
    EXPECT_EQ(world.Cast(ahead)->node, &back);
    world.root.SetActive(false);
    EXPECT_FALSE(world.Cast(ahead));
}
