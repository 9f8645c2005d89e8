/*
 * Builds a still scene in the constructor: the camera is fitted to the picture's shape, then come
 * the room, the boards with their goods row by row, and a tray that hangs on the camera. Goods are
 * packed from front to back by column, with no rules of play. The counts of goods and kinds are
 * complete once the constructor ends.
 */
#pragma once
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include <algorithm>
#include <set>
#include <sstream>
#include <string>

// A level's scene without its rules: a full cupboard with three layers, the room behind it, and a tray with some goods. Used for pictures
// and measurements, with the same positions as in a level.
class CupboardDemo
{
public:
    CupboardDemo(const scene::Models &models, int width, int height, int rows = 5, std::string room = "")
        : models(models), room(std::move(room))
    {
        world.cupboard = {.left = 0, .width = 29, .floor = 1, .depth = 18, .shelves = 8};
        const float r = float(height) / width;
        camera.screen = {float(width), float(height)};
        // Taller pictures get a wider view from further away. With 540x960, r is 1.78, which gives
        // 26 degrees at distance 128; with r = 2 it is about 27.7 degrees at distance 130.
        camera.fieldOfView = std::max(7.7625f * r + 12.2f, 26.f);
        camera.nearest = 20;
        camera.farthest = 260;
        camera.SetPosition(Vec3(14.5f, 34, -std::max(128.f, 20 * r + 90)));
        camera.SetRotation(Vec3(7.6f, 0, 0));
        // Needs this->room, because the parameter of the same name has already been moved from.
        models.Create(this->room.empty() ? "DefaultBackgroundModel" : "Room" + this->room, world.root);
        for(int row = 0; row < rows; ++row)
        {
            // Boards and goods of a row share the height row * 8 + 1, so row 2 stands at 17.
            AddBoard(row * 8);
            FillShelf(row);
        }
        AddTray(r);
    }

    scene::Scene world;
    // Must stay below world, whose root takes ownership of the camera; this is only a reference to
    // it.
    scene::Camera &camera = world.root.AddNew(std::make_unique<scene::Camera>("Main Camera"));
    // Goods in the tray raise the first count but not the second, which follows the shelves alone.
    int goods = 0, kinds = 0;

private:
    void AddBoard(int row)
    {
        constexpr float edge = 0.3f;
        scene::Node &board = *models.Create("Board", world.root);
        // Here row is already a height in steps of 8, and only the lowest board, at 0, gets the
        // thickness 4.
        const Vec3 size(29, row ? 0.3f : 4, 18);
        board.SetPosition(Vec3(0, row + 1, 0));
        board.SetScale(size);
        board.Find("Cube")->material = *models.FindMaterial("ShelfWood" + room);
        const auto trim = [&](const char *name, Vec3 at, Vec3 scale, float turn = 0) {
            scene::Node &piece = *models.Create(name, board);
            piece.material = *models.FindMaterial("ShelfWoodEdge" + room);
            piece.SetPosition(at);
            piece.SetScale(scale);
            piece.SetRotation(Vec3(0, turn, 0));
        };
        // The trims are children of the scaled board, so dividing by its size cancels that scale:
        // 0.3 / 29 of a board 29 wide is 0.3 again. A negative scale mirrors the piece.
        trim("BoardOutLine", Vec3(1, 0, 0), Vec3(edge / size.x, 1, 1));
        trim("BoardOutLine", Vec3(0), Vec3(-edge / size.x, 1, 1));
        trim("BoardOutLine", Vec3(0), Vec3(1, 1, -edge / size.z));
        trim("Chamfer", Vec3(0), Vec3(edge / size.x, 1, edge / size.z));
        // After the quarter turn the piece's x axis lies along the board's depth, so the two
        // divisors change places.
        trim("Chamfer", Vec3(1, 0, 0), Vec3(edge / size.z, 1, edge / size.x), -90);
    }

    scene::Node &AddGood(const scene::ModelData &good, scene::Node &parent, int layer)
    {
        static constexpr Color tints[] = {{1, 1, 1}, {0.74f, 0.64f, 0.66f}, {0.52f, 0.43f, 0.47f}};
        const float w = good.width, h = good.height;
        scene::Node &view = *models.Create("AABBBox", parent);
        view.SetScale(Vec3(w, h, w));
        scene::Node &holder = *view.Find("Contaner");
        scene::Node &model = *models.Create(good.node.name, holder);
        // The box around the good is scaled to its size, and this undoes that for the model
        // inside, which would otherwise be stretched twice.
        model.SetScale(Vec3(1 / w, 1 / h, 1 / w));
        model.material.color = tints[layer];
        model.material.shininess = layer ? 0 : 1;
        ++goods;
        // The insertion must run before the size is read; a good that was seen before leaves the
        // number as it is.
        kinds = (seen.insert(good.node.name), int(seen.size()));
        return view;
    }

    void AddShadow(scene::Node &parent, Vec3 at, Vec3 size, float strength, int order = 0)
    {
        scene::Node &shadow = *models.Create("Shadow", parent);
        shadow.SetPosition(at);
        shadow.SetScale(size);
        shadow.material.color.a = strength;
        shadow.material.order = order;
    }

    // A number leaves that many columns free.
    void FillShelf(int row)
    {
        // One entry for each row, with its layers from front to back, so at most five rows can be
        // filled. The widths and gaps of a layer must fit into the 29 columns.
        static const char *const shelves[5][3] = {
            {"flamingo macarons beach_ball chocolate_cake spray_bottle 1 yarn sun_cream",
             "cereal gingerbread_house snowman 1 toy_bus apple duck", "alarm_clock gift whale honey bread"},
            {"watermelon milkshake 1 donut lantern telephone fir_tree ice_lolly", "duck gift piggy_bank robot honey balloon_dog",
             "teddy apple teapot pumpkin eggs"},
            {"nesting_doll teddy toy_bus sunflower popcorn 1 penguin crab", "piggy_bank watermelon fir_tree apple flamingo",
             "bread cheese cocoa honey whale"},
            {"teapot rocket snail cactus alarm_clock 1 cupcake toast", "bread snowman gift lantern apple 1 lamp",
             "watermelon apple cereal toy_bus"},
            {"sailing_boat tomato_sauce duck 1 party_hat snow_globe gift 1 olive_oil", "cereal honey steam_train teddy toy_bus",
             "teapot milk_carton cocoa pumpkin berry_soda piggy_bank"}};
        int depth[29] = {};
        for(int layer = 0; layer < 3; ++layer)
        {
            std::istringstream words(shelves[row][layer]);
            int x = 0;
            for(std::string word; words >> word;)
            {
                const scene::ModelData *good = models.Find(word);
                // Any word that is not a model is taken for a gap, so a misspelt good ends in an
                // exception from std::stoi.
                if(!good)
                {
                    x += std::stoi(word);
                    continue;
                }
                // A good is as deep as it is wide and starts behind the deepest column it covers.
                // With goods of widths 3 and 4 in front, a good of width 4 at column 0 covers
                // depths 3, 3, 3 and 4, so it starts at 4 and its columns become 8.
                const int w = good->width, before = *std::max_element(depth + x, depth + x + w); // behind all that stands in front
                std::fill(depth + x, depth + x + w, before + w);
                AddGood(*good, world.root, layer).SetPosition(Vec3(x, row * 8 + 1, before));
                x += w;
            }
        }
    }

    void AddTray(float r)
    {
        // As a child of the camera, the tray keeps its place in the picture wherever the camera
        // stands.
        scene::Node &plane = camera.Add("Plane");
        plane.SetPosition(Vec3(0, std::min(-3.6225f * r - 0.85f, -7.3f), std::max(9.05625f * r + 28.85f, 45.f)));
        scene::Node &holder = plane.Add("Contaner");
        holder.SetScale(1.6f);
        models.Create("hechengkuang", holder);
        scene::Node &places = plane.Add("Places");
        places.SetPosition(Vec3(0, 0.6f, 0));
        int place = 0;
        for(const char *name : {"duck", "duck", "apple", "rocket", "rocket"})
        {
            const scene::ModelData &good = *models.Find(name);
            const float w = good.width, h = good.height;
            // The longer side becomes 1.3, but goods as wide as high are reduced further: 3x3
            // gives 1.3 / 3 * 0.75 = 0.325, about 0.98 across, while 6x6 keeps the full 1.3.
            const float size = 1.3f / std::max(w, h) * (w != h ? 1 : w == 3 ? 0.75f : w == 4 ? 0.8f : w / 6);
            scene::Node &spot = places.Add("BottomGameObject");
            spot.SetPosition(Vec3((place++ - 3) * 1.56f, 0, 0));
            // Cancels the tilt inherited from the camera, so that the goods stand upright.
            spot.SetWorldRotation(Quat());
            scene::Node &model = *models.Create(name, spot);
            model.SetPosition(Vec3(0, -0.5f, 0));
            model.SetRotation(Vec3(0, 180 + 18, 0));
            model.SetScale(size);
            model.material.ground = 0;
            AddShadow(spot, Vec3(0.04f, -0.51f, 0), Vec3(w * size * 0.55f, 1, 0.22f), 0.7f, 3); // after the frame
            ++goods;
        }
    }

    // Only a reference is kept, so the models must outlive this object.
    const scene::Models &models;
    const std::string room; // its name in rooms.json
    std::set<std::string> seen;
};
