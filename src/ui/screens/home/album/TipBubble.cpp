/*
 * Places a bubble inside its parent next to a target and hides it at the next touch.
 */
#include "ui/screens/home/album/TipBubble.h"
#include "engine/gui/Stage.h"
#include "ui/GuiGameStage/UI_TipsFrameCom.h"
#include <algorithm>

static constexpr float screenMargin = 24, bottomBarHeight = 230, gap = 20, tailWidth = 100, cornerWidth = 40;

static void HideAtNextTouch(gui::Component &bubble)
{
    // The raw pointer serves only as the key for removing the listener; the weak one tells whether
    // the bubble still exists.
    gui::Stage::Current().AnyTouch().Add(&bubble, [owner = &bubble, shown = Weak(bubble)](gui::Touch &) {
        if(shown)
            shown->SetVisible(false);
        gui::Stage::Current().AnyTouch().Remove(owner);
    });
}

void PointTipAt(gui::Component &bubble, const gui::Object &target)
{
    const gui::Component &parent = *bubble.Parent();
    const Vec2 size = bubble.Find("Ground")->Size();
    const Vec2 top = target.ToOther(parent, {target.Width() / 2, 0});
    const Vec2 bottom = target.ToOther(parent, {target.Width() / 2, target.Height()});
    // In a parent 1920 high the limit is 1690: a target ending at 1500 with a bubble 200 high
    // would reach 1720, so the bubble goes above.
    const bool above = bottom.y + gap + size.y > parent.Height() - bottomBarHeight;
    const float left = std::clamp(top.x - size.x / 2, screenMargin, parent.Width() - screenMargin - size.x);

    bubble.SetPosition({left, above ? top.y - gap - size.y : bottom.y + gap});
    bubble.FindController("Side")->Select(above ? "above" : "below");
    // The tail follows the target even where the screen edge has shifted the bubble, but keeps off
    // the rounded corners.
    bubble.Find("Tail")->SetX(std::clamp(top.x - left - tailWidth / 2, cornerWidth, size.x - cornerWidth - tailWidth));
    bubble.SetVisible(true);
    bubble.FindTransition("Play")->Play();
    HideAtNextTouch(bubble);
}

void ShowTip(GuiGameStage::UI_TipsFrameCom &bubble, const gui::Object &target, const std::string &text)
{
    bubble.m_TipsText.SetText(text);
    PointTipAt(bubble, target);
}
