#pragma once
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include "frame/SoundType.h"
#include "game/play/LevelListener.h"
#include "game/view/LevelLook.h"
#include "game/view/LogicAnimationController.h"
#include "game/view/NodeTweens.h"
#include <optional>

class BoardGeometry;
class Level;
struct GameInfo;
struct LevelViews;

// The 3D display of a running level: the cupboard with its goods, and the tray. It follows the rules, which never wait for it, and finds
// the good under a finger. Delegates to the views in LevelViews.
class LevelScene : public LevelListener
{
public:
    explicit LevelScene(std::shared_ptr<const scene::Models> models);
    ~LevelScene() override;

    // Fits the level into screens from 3:2 to 22:9. coveredPixels: the upper part of the screen that goods must not reach.
    void InitCamera(Vec2 pixels, bool withBanner, float coveredPixels = 0);
    // Goods on hanging shelves above this position are behind the HUD and cannot be tapped.
    void UIPositionTo3DPosition(Vec2 screenPosition);
    void Show(Level &level, const GameInfo &levelInfo, const LevelLook &look = {});
    void Clear();
    void Step(float seconds);
    void DropIn(float curtainTime);   // call when the curtain starts to rise. Does nothing in a level with hanging shelves
    float PlayOpeningAnimation();     // lowers the hanging shelves, or drops the goods in; returns the seconds until the level may start
    void PlayBottomUnLockAnimation(); // opens the rightmost lock of the tray
    float GatherInRings(const Goods &goods);                                 // call before a shuffle; returns the duration in seconds
    void ChangeBoardTexture(std::string_view boards, std::string_view trim); // names of textures; unknown names are ignored
    bool IsAnimation() const; // a magnet or shuffle animation is running, which blocks taps and props
    bool Settled() const;     // no good is moving to the tray or a magnet

    // Touch input, in pixels from the lower left corner
    Block *GoodAt(Vec2 pixel) const;                                   // the nearest one
    bool IsMouseSuspensionBlock(const Block &block, Vec2 pixel) const; // even if other goods are in front of it
    void TweenGoodPosition(Block &block, bool up);                     // also lifts the goods that are tied to it
    void Wobble(const Block &block);                                   // answers a useless tap; the goods that cover this one join in
    void LockAllBlock(bool isUnLock);                                  // false: no good can be tapped
    ShelfLine *LockLabelAt(Vec2 pixel) const;                          // the locked shelf whose video label is at this position

    Vec2 ScreenPlace(const Block &block) const; // centre of the good in pixels
    Rect ScreenArea(const Goods &goods) const;
    Rect ScreenArea(const Rect &ract) const;
    Vec2 SlotPlace(int slot) const;              // of the tray
    Vec2 GetBottomPosition(bool isOffset) const; // the middle of the board's lower edge; isOffset: seven rows higher
    std::optional<Vec2> PlaceOfADIcon(const ShelfLine &line) const;
    scene::Camera &Camera() const { return camera; }
    void Draw(bool dry = false);
    int DrawCalls() const { return world.DrawCalls(); }

    LogicAnimationController tray;
    Event<SoundType> sounded;
    Event<Vec2> returned;  // an undone good has reached its place, at this position of the screen
    Event<Vec2> collected; // goods have reached a magnet, at this position of the screen

protected:
    void OnTake(Block &block, int box) override;
    void OnSpecialTake(Block &block) override;
    void OnCover(Block &block, Cover cover, int left) override;
    void OnGoldCollected(Block &block, int count) override;
    void OnBombExplode(Block &block) override;
    void OnBoardChanged() override;
    void OnTrayChanged(const std::vector<Tray::Triple> &triples, bool placesMoved, bool isRemind) override;
    void OnMagnet(Block &block, bool fromTray) override;
    void OnRevert(Block &block) override;
    void OnRemap(const Goods &front) override;
    void OnBelt(Block &block) override;
    void OnLock(ShelfLine &line, int left) override;
    void OnLinkBreak(ShelfLine &line) override;
    void OnAllCurtainsClosed() override;

private:
    scene::Node &InitGoodContiner(const BoardGeometry &geometry);
    void InitBGModel(const std::string &bgName);
    void HideCoveredSign();

    scene::Scene world;
    std::shared_ptr<const scene::Models> models;
    scene::Camera &camera;
    scene::Node &plane;          // the origin of the tray
    scene::Node *sign = nullptr; // of the room, above the cupboard
    float covered = 0;           // height in pixels that the HUD covers
    NodeTweens tweens;
    std::unique_ptr<LevelViews> views;
};
