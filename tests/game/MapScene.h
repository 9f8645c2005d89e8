/*
 * Plays levels in an off-screen view, so that tests can advance time by hand, count sounds and
 * search the scene tree. Build clears the old picture, deals a level and shows it; Start also lets
 * the opening finish and forgets its sounds. Seen and HolderOf look only at what is drawn at that
 * moment.
 */
#pragma once
#include "engine/assets/Bundle.h"
#include "engine/graphics/Effect.h"
#include "engine/graphics/Texture.h"
#include "game/view/LevelScene.h"
#include "tests/game/Accounts.h"
#include "tests/game/RealMaps.h"
#include "tests/support/Drawing.h"
#include <epoxy/gl.h>

inline void SaveScene(LevelScene &view, const std::string &name)
{
    const Vec2 screen = view.Camera().screen;
    RenderTarget target(int(screen.x), int(screen.y), true, 4);
    target.Begin();
    glClearColor(1, 0.94f, 0.83f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    view.Draw();
    target.End();
    SavePicture(target.Read(), name);
}

// A map of the game with its picture and its sounds, but without the game around it.
struct MapScene : testing::Test, RealMaps
{
    // The comma makes OffScreen() run before the models are loaded.
    MapScene() : view((OffScreen(), scene::Models::Load(CONTENT_DIR "/goods.bundle")))
    {
        Effect::Load(Bundle::Load(CONTENT_DIR "/particleeffect.bundle"));
        view.InitCamera({720, 1280}, false);
        view.sounded.Set([this](SoundType sound) { sounds.push_back(sound); });
    }
    ~MapScene() override { view.Clear(); }

    Level &Build(int index, MapData map, const LevelLook &look = {}, const LevelGroups &groups = {})
    {
        // Scene nodes hold pointers to the blocks of the old level, so they must go before that
        // level is replaced.
        view.Clear();
        view.Open(map);
        // Reseeding by index makes the deal independent of what was built before.
        random.Seed(std::uint64_t(index));
        level = std::make_unique<Level>(std::move(map), levels.at(index), rules, groups, random, view);
        view.Show(*level, levels.at(index), look);
        return *level;
    }
    Level &Start(int index, const LevelLook &look = {})
    {
        Build(index, Load(index), look);
        Wait(view.PlayOpeningAnimation() + 1);
        sounds.clear();
        return *level;
    }
    void Wait(float seconds)
    {
        // Rounds up to whole frames: 0.01 seconds still makes one step, 0 makes none.
        for(float passed = 0; passed < seconds; passed += 1 / 60.f)
            view.Step(1 / 60.f);
    }
    int Heard(SoundType sound) const { return int(std::ranges::count(sounds, sound)); }

    // Those of this name that are drawn.
    std::vector<scene::Node *> Seen(std::string_view name) const
    {
        std::vector<scene::Node *> found, open = {view.Camera().Parent()};
        while(!open.empty())
        {
            scene::Node &node = *open.back();
            open.pop_back();
            if(!node.Active())
                continue;
            // A match is not searched further, so nodes of the same name inside it do not count.
            // An inactive node hides its whole branch.
            if(node.name == name)
                found.push_back(&node);
            else
                for(int i = 0; i < node.ChildCount(); ++i)
                    open.push_back(&node.Child(i));
        }
        return found;
    }
    scene::Node *HolderOf(const Block &block) const // nothing: it is not drawn
    {
        for(scene::Node *root : Seen("AABBBox"))
            if(std::any_cast<Block *>(root->data) == &block)
                return root->Find("Contaner");
        return nullptr;
    }

    void Save(const std::string &name) { SaveScene(view, "mechanic-" + name); }

    Random random;
    AccountsOf<LevelScene> view;
    std::unique_ptr<Level> level;
    std::vector<SoundType> sounds;
};
