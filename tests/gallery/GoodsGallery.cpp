/*
 * Renders goods, parts of the board, whole cupboards and rooms into pictures that are saved to be
 * looked at, with a few checks on colour, draw calls and portraits. Goods and parts hang under one
 * shelf node in the fixture's scene, with a camera beside it; a sheet is filled, saved, and the
 * shelf emptied for the next. Cupboards bring a scene and camera of their own. A cover must be set
 * before goods are placed, because placing copies it onto the model.
 */
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Stage.h"
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Showcase.h"
#include "tests/gallery/Chosen.h"
#include "tests/support/CupboardDemo.h"
#include "tests/support/Drawing.h"
#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>
#include <gtest/gtest.h>

using namespace scene;

// Draws all goods on sheets, and a full cupboard on three shapes of screen, to look at.
class Goods : public testing::Test
{
protected:
    // The comma makes OffScreen() run first, so the window exists before the models are loaded.
    Goods() : models((OffScreen(), Models::Load(CONTENT_DIR "/goods.bundle"))) {}
    void SetUp() override
    {
        if(std::getenv("SHOW")) // asks for a UI description
            GTEST_SKIP();
    }

    Camera &AddCamera(Vec2 screen)
    {
        // Beside the shelf, not on it, so that emptying the shelf keeps the camera.
        Camera &camera = world.root.AddNew(std::make_unique<Camera>("camera"));
        camera.screen = screen;
        return camera;
    }

    static void Save(Scene &world, const Camera &camera, const std::string &name, Color back = {1, 0.94f, 0.83f, 1})
    {
        SavePicture(Draw(world, camera, back), name);
    }

    static Picture Draw(Scene &world, const Camera &camera, Color back)
    {
        RenderTarget target(camera.screen.x, camera.screen.y, true, 4);
        target.Begin();
        glClearColor(back.r, back.g, back.b, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        world.Draw(camera);
        target.End();
        return target.Read();
    }

    // As a level does it: a holder in the good's box turns it to the player.
    Node &Place(const ModelData &good, Vec3 corner)
    {
        const float w = good.width, h = good.height;
        Node &view = *models->Create("AABBBox", shelf);
        view.SetPosition(corner);
        // The box takes the good's size and the model the inverse, so the model keeps its own:
        // with w = 3 and h = 2 the factors are 3 * 1/3 and 2 * 1/2. Neither may be 0. What is
        // returned is the box; the model lies below it.
        view.SetScale(Vec3(w, h, w));
        Node &model = *models->Create(good.node.name, *view.Find("Contaner"));
        model.SetScale(Vec3(1 / w, 1 / h, 1 / w));
        if(cover)
            model.covers.push_back(*cover);
        return view;
    }

    void SaveSheets(const std::string &name);

    std::shared_ptr<const Models> models;
    const Material *cover = nullptr; // of all goods
    Scene world;
    Node &shelf = world.root.Add("shelf");
};

TEST_F(Goods, OnSheets) { SaveSheets("goods-"); }

// Also in gold foil, each good must be recognised at a glance.
TEST_F(Goods, GoldenOnSheets)
{
    cover = models->FindMaterial("GoldMaterial");
    SaveSheets("goods-golden-");
}

// A yellow or light brown good looks the same in gold, so its description must not allow that.
TEST_F(Goods, GoldenOnesDifferFromPlainOnes)
{
    constexpr int size = 96;
    constexpr double leastDifference = 70; // of red, green and blue, from 0 to 255
    Camera &camera = AddCamera({size, size});
    camera.height = 7;
    // Looking down by 7.4 degrees from 100 away lowers the view by 100 * tan(7.4°), about 13, so
    // the picture is centred at a height of 15.5 - 13 = 2.5. The sheets below add the same 13.
    camera.SetPosition(Vec3(0, 15.5f, -100));
    camera.SetRotation(Vec3(7.4f, 0, 0));
    for(const ModelData &good : models->List())
    {
        if(good.series.empty() || !good.gold)
            continue;
        Picture pictures[2];
        for(Picture &picture : pictures)
        {
            cover = &picture == pictures ? nullptr : models->FindMaterial("GoldMaterial");
            Place(good, Vec3(float(good.width) / -2, 0, 0));
            picture = Draw(world, camera, {0, 0, 0, 1});
            // Otherwise the plain good would still stand in the golden picture.
            shelf.DestroyChildren();
        }
        double difference = 0;
        int count = 0;
        for(int i = 0; i < size * size; ++i)
        {
            const std::uint8_t *const plain = pictures[0].At(i % size, i / size), *const golden = pictures[1].At(i % size, i / size);
            // The corner pixel stands for the background, so a good must not reach it. The plain
            // picture decides for both.
            if(std::equal(plain, plain + 3, pictures[0].At(0, 0)))
                continue; // the background
            // The distance of two colours: (200, 150, 50) and (230, 190, 50) are hypot(30, 40, 0)
            // = 50 apart, which would be too little as an average.
            difference += std::hypot(plain[0] - golden[0], plain[1] - golden[1], plain[2] - golden[2]);
            ++count;
        }
        // Averaged over the good's own pixels, so that empty space around a small one does not
        // count. If none were found, 0.0 / 0 is not a number and the check fails.
        EXPECT_GT(difference / count, leastDifference) << good.node.name;
    }
}

void Goods::SaveSheets(const std::string &name)
{
    constexpr float unit = 26;
    Camera &camera = AddCamera({1440, 976});
    camera.height = 976 / unit;
    // At 26 pixels a unit the sheet is about 55.4 units wide, so its edges lie at -1.5 and 53.9.
    camera.SetPosition(Vec3(1440 / unit / 2 - 1.5f, 17.5f + 13, -100));
    camera.SetRotation(Vec3(7.4f, 0, 0));
    int sheet = 0, row = 0;
    float x = 0;
    std::string series;
    for(const ModelData &good : models->List())
    {
        if(good.series.empty())
            continue;
        // Leaves 1.5 units free at the right as well: a good may end at about 52.4 at most.
        const bool full = x + float(good.width) > 1440 / unit - 3;
        if((series != good.series && !series.empty()) || full)
        {
            x = 0;
            // A sheet has four rows. It is saved when a fifth would begin, before the next good is
            // placed, so that good opens the new sheet.
            if(++row == 4)
            {
                Save(world, camera, name + std::to_string(++sheet));
                shelf.DestroyChildren();
                row = 0;
            }
        }
        series = good.series;
        // Row 0 is the top one, at 3 * 9.3 = 27.9, and row 3 stands at 0.
        Place(good, Vec3(x, (3 - row) * 9.3f, 0));
        x += good.width + 1.3f;
    }
    // The loop saves only when another good follows, so the last sheet, full or not, is still to
    // be saved.
    Save(world, camera, name + std::to_string(++sheet));
}

// The views that a good shows while it turns in the tray, as large as on a wide phone. Each must say which good it is.
// GOODS="duck teddy" draws only these, twice as large.
TEST_F(Goods, InTheTrayFromAllSides)
{
    Chosen wanted("GOODS");
    // Two goods share a row of 16 views, so three chosen goods need (3 + 1) / 2 = 2 rows. With all
    // goods a sheet is 1600 by 1700 pixels.
    const int views = 8, rows = wanted.All() ? 17 : (wanted.Count() + 1) / 2, cell = wanted.All() ? 100 : 200;
    constexpr float pitch = 1.56f;
    Camera &camera = AddCamera({float(2 * views * cell), float(rows * cell)});
    camera.height = rows * pitch;
    camera.SetPosition(Vec3((2 * views - 1) * pitch / 2, rows * pitch / 2 + 13, -100));
    camera.SetRotation(Vec3(7.4f, 0, 0));
    int sheet = 0, place = 0;
    const auto save = [&] {
        Save(world, camera, "goods-in-tray-" + std::to_string(++sheet), {0.66f, 0.45f, 0.29f, 1});
        shelf.DestroyChildren();
        place = 0;
    };
    for(const ModelData &good : models->List())
    {
        if(good.series.empty() || !wanted.Has(good.node.name))
            continue;
        if(place == 2 * rows)
            save();
        const int column = place % 2 * views, row = place / 2;
        ++place;
        const float w = good.width, h = good.height;
        for(int view = 0; view < views; ++view)
        {
            Node &model = *models->Create(good.node.name, shelf);
            model.SetPosition(Vec3(float(column + view) * pitch, (float(rows - row) - 0.85f) * pitch, 0));
            model.SetRotation(Vec3(0, 180 + 360.f * float(view) / views, 0));
            // The longer side becomes 1.3 units, within the pitch of 1.56. Square goods get a
            // further factor by their size: one of 3 by 3 gets 1.3 / 3 * 0.75 and is 0.975 wide,
            // one of 2 by 2 gets 1.3 / 2 * 2 / 6 and is about 0.43 wide, and one of 6 by 6 keeps
            // the full 1.3.
            model.SetScale(1.3f / std::max(w, h) * (w != h ? 1 : w == 3 ? 0.75f : w == 4 ? 0.8f : w / 6));
            model.material.ground = 0;
        }
    }
    save();
}

TEST_F(Goods, InACupboardOnEveryScreen)
{
    for(const auto &[width, height] : {std::pair{1080, 1920}, {640, 960}, {540, 1320}})
    {
        CupboardDemo level(*models, width, height);
        Save(level.world, level.camera, "level-" + std::to_string(width) + "x" + std::to_string(height));
        // Read after Save, which draws the scene. With 37 kinds the limit is 52.
        EXPECT_LE(level.world.DrawCalls(), level.kinds + 15); // a real level has at most 37 kinds
    }
}

// Each room on a long phone, where its sign is visible. ROOMS="Farm Pier" draws only these.
TEST_F(Goods, EveryRoom)
{
    Chosen wanted("ROOMS");
    for(const ModelData &model : models->List())
    {
        const std::string room = model.node.name.starts_with("Room") ? model.node.name.substr(4) : "";
        if(room.empty() || !wanted.Has(room))
            continue;
        CupboardDemo level(*models, 360, 800, 5, room);
        Save(level.world, level.camera, "room-" + room);
    }
}

// The shelves that a level's shelfMode can name. They replace the boards.
TEST_F(Goods, PrebuiltShelves)
{
    for(const ModelData &model : models->List())
        if(const std::string &name = model.node.name; name.ends_with("Shelf"))
        {
            CupboardDemo level(*models, 360, 640, 5);
            // Searched again from the root after each Destroy, since a destroyed node cannot be
            // used to go on. The loop ends when no board is left.
            for(scene::Node *board = level.world.root.Find("Board"); board; board = level.world.root.Find("Board"))
                board->Destroy();
            Node &shelf = *models->Create(name, level.world.root);
            shelf.SetPosition(Vec3(0, -0.5f, 0));
            shelf.SetRotation(Vec3(0, 180, 0));
            Save(level.world, level.camera, "shelf-" + name);
        }
}

TEST_F(Goods, PartsOfTheBoard)
{
    Camera &camera = AddCamera({1280, 960});
    camera.fieldOfView = 26;
    camera.SetPosition(Vec3(14.5f, 14, -75));
    camera.SetRotation(Vec3(5, 0, 0));
    const auto show = [&](const char *name, Vec3 place, Vec3 scale = Vec3(1)) -> Node & {
        Node &node = *models->Create(name, shelf);
        node.SetPosition(place);
        node.SetScale(scale);
        return node;
    };
    for(const auto &[x, width, layers] : {std::tuple{0.f, 9.f, false}, {10.f, 9.f, true}, {20.f, 9.f, false}})
        for(const float y : {1.f, 9.f})
        {
            Node &board = show("DropBoard", Vec3(x, y, 0));
            Node &frame = *models->Create("xialuo_full", *board.Find("LeftBottom/ModelContaner"));
            for(const char *part : {"tfRightDown", "tfRight", "tfRightUp"})
                frame.Find(part)->SetPosition(Vec3(-width, frame.Find(part)->Position().y, 0));
            for(const char *part : {"tfUp", "tfDown", "tfBack"})
                frame.Find(part)->SetScale(Vec3(width, 1, 1));
            if(layers)
            {
                frame.Find("tfBack")->material = *models->FindMaterial("matBlue");
                frame.Find("tfLayer")->SetActive(true);
            }
        }
    Place(*models->Find("duck"), Vec3(0, 1, 0));
    Place(*models->Find("penguin"), Vec3(5, 1, 0));
    show("BoardBreakAnimation", Vec3(0, 3, 0), Vec3(9 / 9.5f, 1, 1)).SetRotation(Vec3(0, 180, 0));
    show("BoxLock", Vec3(0, 1, 0));

    Place(*models->Find("teddy"), Vec3(12, 1, 0));
    Node &ribbon = show("LinkFlower", Vec3(10, 3.3f, -0.7f));
    ribbon.Find("line")->SetScale(Vec3(1, 0.6f, 1));
    ribbon.Find("flower")->SetPosition(Vec3(4.5f, 0, 0));

    Node &curtain = shelf.Add("Curtain");
    curtain.SetPosition(Vec3(20, 1, -0.9f));
    curtain.SetScale(Vec3(9, 7, 1));
    for(const bool right : {false, true})
    {
        Node &half = curtain.Add("half");
        half.SetPosition(Vec3(right, 0, 0));
        // In units of the curtain, the left half runs from 0 to 0.5 and the right one, mirrored by
        // the negative scale, from 1 back to 0.5. Both handles, at 1 in their half, meet in the
        // middle at x = 20 + 9 * 0.5 = 24.5.
        half.SetScale(Vec3(right ? -0.5f : 0.5f, 1, 1));
        models->Create("CurtainDoorBoard", half);
        Node &handle = *models->Create("CurtainDoorHandle", half);
        handle.SetPosition(Vec3(1, 0, 0));
        handle.SetScale(Vec3(11.2f / 9, 1, 1));
    }

    Node &box = show("Box", Vec3(0, 9, 0));
    models->Create("box1", *box.Find("Container"));
    box.Find("MyCanvas/Progress")->material.fill = 0.6f;
    // Four lines part a span of 1.5, centred on 0, into fifths: they stand at -0.45, -0.15, 0.15
    // and 0.45.
    for(int i = 1; i < 5; ++i)
        models->Create("BoxGoodsLine", *box.Find("MyCanvas/Progress"))->SetPosition(Vec3(1.5f * i / 5 - 0.75f, 0, 0));
    Place(*models->Find("gift"), Vec3(1, 9.7f, 1));

    // Covers: gold that tears, ice that cracks, a bomb
    int x = 10;
    for(const char *mask : {"金皮收缩-1", "金皮收缩-2", "金皮收缩-3"})
    {
        Node &good = *Place(*models->Find("rocket"), Vec3(x, 9, 0)).Find("Contaner")->Find("rocket");
        good.covers.push_back(*models->FindMaterial("GoldMaterial"));
        // The good has its own copy of the material, so this mask does not reach the other two.
        good.covers.back().mask = models->FindTexture(mask);
        x += 3;
    }
    x = 20;
    for(const char *mask : {"冰皮收缩-1", "冰皮收缩-2"})
    {
        const ModelData &duck = *models->Find("duck");
        Node &good = *Place(duck, Vec3(x, 9, 0)).Find("Contaner")->Find("duck");
        Node &ice = *models->Create("bingkuai", good);
        ice.SetRotation(Vec3(-90, 0, 0));
        // The ice is turned by 90 degrees about x, so its z axis stands upright and takes the
        // height; y takes the depth, for which the width is used.
        ice.SetScale(Vec3(duck.width - 0.05f, duck.width, duck.height - 0.05f));
        ice.material.mask = models->FindTexture(mask);
        x += 4;
    }

    show("Conveyor", Vec3(14.5f, 18, 0), Vec3(0.5f, 0.3f, 1)).material.tiling = Vec4(1.1f, 1, 0.3f, 0);
    x = 1;
    for(const char *name :
        {"BottomLockDefaultPrefab", "BottomLockPrefab", "AutumnBottomLockPrefab", "HalloweenBottomLockPrefab", "BottomLockPrefabChristmas"})
    {
        Node &lock = show(name, Vec3(x, 18, 3), Vec3(1.6f));
        lock.Find("closed")->SetActive(x % 4 == 1);
        lock.Find("open")->SetActive(x % 4 != 1);
        x += 2;
    }
    show("MagnetBloom", Vec3(14, 20, 6), Vec3(6));
    show("08_xitieshi_5×4_redblue", Vec3(14, 18, 3)).SetRotation(Vec3(0, 180, 0));
    Node &bomb = show("Bomb", Vec3(19, 18, 0), Vec3(3));
    bomb.Find("MyCanvas/ScaleCenter/MyUIFont/units")->SetActive(false);
    bomb.Find("MyCanvas/ScaleCenter/MyUIFont/tens")->SetActive(true);
    Node &tray = *models->Create("AddOneZoneKuang", shelf);
    tray.SetPosition(Vec3(14.5f, -2, -2));
    tray.SetRotation(Vec3(90, 0, 0));
    tray.SetScale(Vec3(2.5f));
    Save(world, camera, "board-parts");
}

TEST_F(Goods, InTheUi)
{
    constexpr int width = 540, height = 960;
    gui::Stage stage;
    stage.SetScreen(width, height);
    Portraits portraits(models);
    int place = 0;
    for(const ModelData &model : models->List())
    {
        const Vec2 corner = {float(place % 4) * 270, float(place / 4) * 300};
        const std::string &name = model.node.name;
        // A skipped model does not use up a place, so there are no gaps. After 24 places, six rows
        // of four, the rest is passed over.
        if(model.series.empty() || place == 24)
            continue;
        if(place++ < 8)
        {
            gui::Graph &turning = stage.Root().AddNew(std::make_unique<gui::Graph>());
            turning.SetPosition(corner);
            turning.SetSize({260, 290});
            // place has been raised already, so the eight goods turn from 1 * 12 - 48 = -36 to 8 *
            // 12 - 48 = 48.
            turning.SetNewGuest(std::make_unique<Showcase>(models, name)).Turn(float(place * 12 - 48));
            continue;
        }
        gui::Loader &icon = stage.Root().AddNew(std::make_unique<gui::Loader>());
        icon.SetPosition(corner);
        icon.SetSize({260, 290});
        icon.SetFill(gui::Fill::Fit);
        icon.SetTexture(portraits.Get(name));
        // Asking twice must give the same texture, not a second one.
        EXPECT_EQ(portraits.Get(name), portraits.Get(name));
    }
    EXPECT_FALSE(portraits.Get("nothing"));
    RenderTarget target(width, height, true);
    target.Begin();
    glClearColor(1, 0.94f, 0.83f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    Canvas canvas;
    canvas.Begin(width, height);
    stage.Step(0.1f);
    stage.Draw(canvas);
    canvas.End();
    target.End();
    SavePicture(target.Read(), "goods-in-ui");
}
