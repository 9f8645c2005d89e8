/*
 * Lays a mask with a hole over a screen and keeps hole, tap area, hand and words aligned with a
 * target. The constructor builds the cover and places it once, then a ticker repeats Follow. The
 * target is looked up anew for each placement and each tap, so it may be replaced or vanish in
 * between.
 */
#include "ui/screens/common/GuideCover.h"
#include "engine/gui/Button.h"
#include "engine/gui/Stage.h"
#include "frame/LanguageDataComponent.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_GuideCover.h"
#include "ui/screens/common/GuideHand.h"
#include "ui/screens/common/TypeOut.h"

static constexpr int above = 100; // sorting order within the screen

GuideCover::GuideCover(gui::Component &screen, FindTarget findTarget, const std::string &tip) : findTarget(std::move(findTarget))
{
    auto &cover = screen.AddNew(GuiGameStage::UI_GuideCover::CreateInstance());
    ui = cover;
    cover.SetName("GuideCover");
    cover.SetSortingOrder(above);
    cover.m_Btn_Target.SetSortingOrder(1); // above the mask
    cover.m_Btn_Target.OnClick([this] { Tap(); });
    cover.m_Tip.m_Speaker.SetTexture(GameEntry::GoodModels().GetPicture("teddy"));
    TypeOut(cover.m_Tip.m_n1, GameEntry::LanguageData().GetLocalization(tip));
    cover.m_FadeIn.Play();
    Follow();
    following.Start();
}

GuideCover::~GuideCover()
{
    // The screen owns the cover and may have destroyed it already, which leaves this pointer null.
    if(ui)
        ui->RemoveFromParent();
}

void GuideCover::Tap()
{
    // The target may be only a part of the button, such as its icon, so the search climbs to the
    // enclosing button. Without one the tap does nothing.
    gui::Object *object = findTarget();
    while(object && !dynamic_cast<gui::Button *>(object))
        object = object->Parent();
    if(object)
        object->Click();
}

void GuideCover::Follow()
{
    constexpr float margin = 20, hand = GuideHand::length, tip = 480; // the height of the words
    if(!ui)
        return;
    const gui::Object *target = findTarget();
    ui->SetVisible(target && target->OnScreen());
    if(!ui->Visible())
        return;
    // The stage's origin in the cover's own coordinates, from which the mask spans the whole
    // window.
    const Vec2 screen = gui::Stage::Current().Size(), top = ui->FromStage({0, 0});
    ui->m_Mask.SetSize(screen);
    ui->m_Mask.SetPosition(top);

    // Converting both corners gives a size in the cover's units even where the target is scaled.
    const Vec2 corner = ui->FromStage(target->ToStage({0, 0})), size = ui->FromStage(target->ToStage(target->Size())) - corner;
    const Vec2 edge = {margin, margin};
    ui->m_Btn_Target.SetSize(size + edge * 2);
    ui->m_Btn_Target.SetPosition(corner - edge);
    ui->m_Mask.m_Hole.SetSize(size + edge * 2);
    // The hole is placed relative to the mask, hence without the mask's own offset.
    ui->m_Mask.m_Hole.SetPosition(corner - edge - top);

    // The hand comes from below, or from above at the lower edge, and from the side with more room.
    const Vec2 middle = corner + size / 2;
    // In a window 1920 high with its top at 0, a target centred at 1700 would need 1990 for the
    // hand.
    const bool isLow = middle.y + hand > top.y + screen.y;
    const float side = GuideHand::Turn(ui->m_Hand, middle.x, top.x + screen.x, isLow ? -90 : 0);
    ui->m_Hand.SetPosition(isLow ? Vec2{middle.x, corner.y + 20} : middle + Vec2{side * size.x * 0.4f, size.y * 0.2f});
    const bool isAbove = middle.y > top.y + screen.y / 2;
    ui->m_Tip.SetPosition({(screen.x - ui->m_Tip.Width()) / 2, isAbove ? corner.y - tip - (isLow ? 90 : 20) : middle.y + hand});
}
