#pragma once
#include "engine/base/Random.h"
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include "game/board/BoardGeometry.h"
#include "game/play/LevelListener.h"
#include "game/view/NodeTweens.h"
#include "game/view/TrayAnimations.h"
#include <unordered_map>

class Level;
class ShelfViews;
struct GameInfo;

// What is seen of a running level: the cupboard, its goods in three layers, the tray below. It follows the rules, which never wait for it,
// and tells where a finger points.
class LevelScene : public LevelListener
{
public:
    explicit LevelScene(std::shared_ptr<const scene::Models> models);
    ~LevelScene() override;

    void SetScreen(Vec2 pixels, bool withBanner); // every shape from 3:2 to 22:10
    void Show(Level &level, const GameInfo &levelInfo);
    void Clear();
    void Step(float seconds);
    float PlayOpeningAnimation(); // hanging shelves come down, row after row; gives the seconds until the level may begin

    // The finger; pixels from the lower left corner.
    Block *GoodAt(Vec2 pixel) const;                   // the nearest one
    bool IsOver(const Block &block, Vec2 pixel) const; // also behind others
    void Lift(const Block &block, bool up);

    Vec2 ScreenPlace(const Block &block) const; // its middle
    Rect ScreenArea(const Goods &goods) const;
    Vec2 SlotPlace(int slot) const; // of the tray
    scene::Camera &Camera() const { return camera; }
    void Draw(bool dry = false);
    int DrawCalls() const { return world.DrawCalls(); }
    TrayAnimations tray;

protected:
    void OnTake(Block &block, int box) override;
    void OnSpecialTake(Block &block) override;
    void OnCover(Block &block, Cover cover, int left) override;
    void OnGoldCollected(Block &block, int count) override;
    void OnBoardChanged() override;
    void OnTrayChanged(const std::vector<Tray::Triple> &triples, bool placesMoved, bool isRemind) override;
    void OnMagnet(Block &block, bool fromTray) override;
    void OnRevert(Block &block) override;
    void OnRemap(const Goods &front) override;
    void OnBelt(Block &block) override;
    void OnShelfMoved(ShelfLine &line, bool falls) override;
    void OnShelfRemoved(ShelfLine &line) override;
    void OnShelfRestored(ShelfLine &line) override;
    void OnLock(ShelfLine &line, int left) override;
    void OnLinkBreak(ShelfLine &line) override;
    void OnCurtain(ShelfLine &line, bool open) override;

    NodeTweens tweens;

private:
    friend class TrayAnimations;
    void AddBoard(const LogicBlock &shelf, const GameInfo &levelInfo);
    void AddBox(int index, const GameInfo &levelInfo);
    void AddTray();
    void AddLocks();
    void OpenLocks();
    void RunBelt();
    void RunBombs(float seconds);
    GoodView &ViewOf(Block &block);
    void ShowGood(Block &block, int layer, Vec3 place, Vec3 rotation, float time);
    void SetTint(const Block &block, GoodView &view, int layer);
    void SetCovers(const Block &block, GoodView &view);
    void ShowBoxes(float time);

    mutable scene::Scene world;
    std::shared_ptr<const scene::Models> models;
    scene::Camera &camera;
    scene::Node &plane, &holder, &places; // the tray's corner of the view; the frame; the places of the goods
    scene::Node *container = nullptr, *others = nullptr;
    std::vector<scene::Node *> boxes, locks; // locks: of the tray's first places
    scene::Node *belt = nullptr;
    float bombTime = 0;
    float beltStep = 1; // seconds in which it moves by six units
    std::unique_ptr<BoardGeometry> geometry;
    std::unique_ptr<ShelfViews> shelves; // those that hang by themselves
    std::unordered_map<const Block *, GoodView> views;
    Goods remapBlocks, reverted; // land anew, come back from the tray
    Level *level = nullptr;
};
