#pragma once
#include "engine/base/Space.h"
#include "game/board/Block.h"
#include "game/view/GoodView.h"
#include <unordered_map>

class ShelfViews;
struct LevelStage;

// The goods that are seen: those of the first three layers, the first of each box, and whichever is on its way. It keeps those on the board
// in their places and their light; once one is taken, the tray or a magnet moves it.
class GoodViews
{
public:
    static constexpr float ringTime = 0.2f;

    GoodViews(const LevelStage &stage, ShelfViews &shelves) : stage(stage), shelves(shelves) {}

    GoodView &ViewOf(Block &block); // one that was not seen so far appears where it stands
    GoodView *FindBlockGo(const Block &block);
    GoodView Release(Block &block); // its nodes are the caller's from now on
    void Destroy(const Block &block);
    int Count() const { return int(logicFindGo.size()); }

    void RefreshNormalBlock();                           // as the rules have the board now
    GoodView &Take(Block &block);                        // no finger finds it any more
    GoodView &Loosen(Block &block);                      // and its shelf no longer carries it
    void Revert(Block &block);                           // it glides home with the next refresh
    void Remap(const Goods &front);                      // these land anew with it
    bool IsLanding() const { return landingEndsIn > 0; } // shuffled goods are still growing
    void GatherInRings(const Goods &goods);              // before the board, within ringTime
    void PlayBombExplodeAnimation(Block &block);
    void TweenGoodPosition(const Block &block, bool up);
    void TweenGoodScale(Block &block, float scale, float time);
    void LockAllBlock(bool isUnLock); // false: no finger finds those that are on the board now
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
    void PlayRemapAnimation(GoodView &view, const Pose &pose);
    void GlideHome(const GoodView &view);
    void RefreshGoodColor(const Block &block, GoodView &view, int layer);
    void BomoResurgence();

    const LevelStage &stage;
    ShelfViews &shelves;
    std::unordered_map<const Block *, GoodView> logicFindGo;
    Goods remapBlocks, reverted, explodeBlockGos;
    bool isFirst = true; // the level is being built
    float time = 0, landingEndsIn = 0;
};
