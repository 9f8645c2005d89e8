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

// What is seen of a running level: the cupboard, its goods in three layers, the tray below. It follows the rules, which never wait for it,
// and tells where a finger points. Each thing in it has a view of its own (LevelViews); this is their face.
class LevelScene : public LevelListener
{
public:
    explicit LevelScene(std::shared_ptr<const scene::Models> models);
    ~LevelScene() override;

    // Every shape from 3:2 to 22:9. coveredPixels: those at the upper edge that no good may reach into.
    void InitCamera(Vec2 pixels, bool withBanner, float coveredPixels = 0);
    void UIPositionTo3DPosition(Vec2 screenPosition); // hanging shelves above this pixel are behind the HUD, and no finger finds them
    void Show(Level &level, const GameInfo &levelInfo, const LevelLook &look = {});
    void Clear();
    void Step(float seconds);
    float PlayOpeningAnimation();            // hanging shelves are away until then; gives the seconds until the level may begin
    void PlayBottomUnLockAnimation();        // the rightmost lock of the tray
    float GatherInRings(const Goods &goods); // until the next shuffle lands them; gives the seconds that they need
    void ChangeBoardTexture(std::string_view boards, std::string_view trim); // by name; an unknown one changes nothing
    bool IsAnimation() const; // a magnet works or shuffled goods land: taps and props have to wait
    bool Settled() const;     // no good is on its way to the tray or a magnet

    // The finger; pixels from the lower left corner.
    Block *GoodAt(Vec2 pixel) const;                                   // the nearest one
    bool IsMouseSuspensionBlock(const Block &block, Vec2 pixel) const; // also behind others
    void TweenGoodPosition(Block &block, bool up);                     // with all that is tied to it
    void LockAllBlock(bool isUnLock);                                  // false: it finds no good any more
    ShelfLine *LockLabelAt(Vec2 pixel) const;                          // the locked shelf that offers a video there

    Vec2 ScreenPlace(const Block &block) const; // its middle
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
    Event<Vec2> returned;  // an undone good has reached its shelf or box at this point of the screen
    Event<Vec2> collected; // goods stick to a magnet at this point of the screen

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

private:
    scene::Node &InitGoodContiner(const BoardGeometry &geometry);
    void InitBGModel(const std::string &bgName);

    scene::Scene world;
    std::shared_ptr<const scene::Models> models;
    scene::Camera &camera;
    scene::Node &plane; // the tray's corner of the view
    float covered = 0;  // by the HUD
    NodeTweens tweens;
    std::unique_ptr<LevelViews> views;
};
