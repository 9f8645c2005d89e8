#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "game/view/GuideDisplay.h"

namespace gui
{
class Object;
}
namespace GuiGameStage
{
class UI_GameStageUI;
}

// Displays guides on the HUD: the dark mask with its hole, the hand, the arrow and the text bubble, which never covers what it explains.
// The pause button stays usable.
class GuideOverlay final : public GuideDisplay
{
public:
    explicit GuideOverlay(GuiGameStage::UI_GameStageUI &ui);
    ~GuideOverlay() override;

    void ShowGuide(const GuideLook &guide) override;
    void SetUiOnClick(GuideTimeType next, bool whenTyped) override;
    void HideGuide() override;
    bool HasMoved() const override;

private:
    Rect FromPixels(const Rect &pixels) const;
    gui::Object &ButtonOf(PropType prop) const;
    float PointAt(const GuideLook &guide); // returns the y position for the text

    void LockAllProp(bool isUnlock);
    void Darken(bool dark);
    void ShowGuideMask(const Rect &hole, float corner);
    void LightUp(const Rect &place); // a second hole; empty: none
    void PlayGuideAnimation(Vec2 place, float rotation);
    void StopPlayGuideAnimation();
    void PlayGuideArrowAnimation(bool shows);
    void SelectTipLayout(const GuideLook &guide);
    void PlayGuideTipAnimation(const std::string &tip, float y);

    Task<> AwaitTap(GuideTimeType next, float seconds);
    bool CountsAsTap(Vec2 place) const;

    GuiGameStage::UI_GameStageUI &ui;
    Weak<gui::Object> hand;
    bool isDark = false;
    Vec2 shownOn; // the size of the screen for which the guide was laid out
    Task<> waiting;
};
