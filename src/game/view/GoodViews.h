#pragma once
#include "engine/base/Space.h"
#include "game/board/Block.h"
#include "game/view/GoodView.h"
#include <functional>
#include <unordered_map>

class ShelfViews;
struct LevelStage;

// Displays the visible goods: the first three layers, the first good of each box, and goods in motion. Updates the position and brightness
// of goods on the board. Taken goods are moved by the tray or a magnet.
class GoodViews
{
public:
    static constexpr float ringTime = 0.2f;

    GoodViews(const LevelStage &stage, ShelfViews &shelves) : stage(stage), shelves(shelves) {}

    GoodView &ViewOf(Block &block); // creates the view if the good was not visible before
    GoodView *FindBlockGo(const Block &block);
    GoodView Release(Block &block); // the caller now owns the nodes
    void Destroy(const Block &block);
    int Count() const { return int(logicFindGo.size()); }

    void Raise();                   // holds the goods slightly above their shelves until DropIn
    void DropIn(float curtainTime); // each row when the rising curtain uncovers it; the goods can be tapped meanwhile
    void RefreshNormalBlock();      // updates all goods from the rules
    GoodView &Take(Block &block);   // the good can no longer be tapped
    GoodView &Loosen(Block &block); // the same, and detaches it from its shelf
    void Revert(Block &block);      // moves it back to its place with the next refresh
    void PopUp(scene::Node &holder, float wait = 0) const; // lets a good grow from small to a little too large, and settle
    // Moves the holder of a good that leaves the tray. `goal` returns the place in world coordinates, which may move.
    void FlyFromTray(scene::Node &holder, std::function<Vec3()> goal, std::function<void()> done) const;
    void Remap(const Goods &front);                      // the goods vanish from their old places; then these land at their new ones
    bool IsLanding() const { return landingEndsIn > 0; } // shuffled goods are still vanishing or landing
    void GatherInRings(const Goods &goods);              // moves goods in front of the board within ringTime
    void PlayBombExplodeAnimation(Block &block);
    void TweenGoodPosition(const Block &block, bool up);
    void Wobble(const Block &block); // answers a tap on a good that cannot be taken yet
    void TweenGoodScale(Block &block, float scale, float time);
    void LockAllBlock(bool isUnLock); // false: none of the goods on the board can be tapped
    void Step(float seconds);

    Block *At(Vec2 pixel) const;
    bool IsMouseSuspensionBlock(const Block &block, Vec2 pixel) const;

private:
    struct Pose
    {
        scene::Node *parent;
        Vec3 position, rotation = Vec3(0);
    };
    Pose Home(const Block &block, float depth) const;
    void InitNormalBlockGameObject(Block &block, int layer, const Pose &pose);
    void InitBoxBlockGameObject(Block &block);
    void Vanish(GoodView &view);
    void PlayRemapAnimation(const Block &block, GoodView &view, const Pose &pose);
    void GlideHome(GoodView &view);
    void StopReturn(GoodView &view);
    void RefreshGoodColor(const Block &block, GoodView &view, int layer);
    void BomoResurgence();

    const LevelStage &stage;
    ShelfViews &shelves;
    std::unordered_map<const Block *, GoodView> logicFindGo;
    Goods remapBlocks, reverted, explodeBlockGos;
    bool isFirst = true; // the level is still being built
    float time = 0, vanishEndsIn = 0, landingEndsIn = 0, dropEndsIn = 0;
};
