#pragma once
#include "engine/base/Weak.h"
#include "game/GuideDisplay.h"

namespace gui
{
class Object;
}
namespace GuiGameStage
{
class UI_GameStageUI;
}

// The guides' part of the HUD: the dark mask with its hole, the hand and the teddy's words. It lives as long as the HUD shows.
class GuideOverlay final : public GuideDisplay
{
public:
    explicit GuideOverlay(GuiGameStage::UI_GameStageUI &ui);
    ~GuideOverlay() override;

    void ShowGuide(const GuideLook &guide) override;
    void HideGuide() override;
    void SetUiOnClick(std::function<void()> tapped) override;

private:
    Vec2 FromPixel(Vec2 pixel) const;
    gui::Object &ButtonOf(PropType prop) const;
    void LockAllProp(bool isUnlock);
    void ShowGuideMask(Vec2 middle, Vec2 size, float corner);
    void PlayGuideAnimation(Vec2 place, float rotation);
    void PlayGuideTipAnimation(const std::string &tip, const char *position);

    GuiGameStage::UI_GameStageUI &ui;
    Weak<gui::Object> hand;
    std::string shownTip;
};
