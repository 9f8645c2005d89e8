#include "ui/screens/level/GuideOverlay.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "game/GameController.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"
#include "ui/GuiGameStage/UI_GuideHandAniCom.h"
#include "ui/screens/TypeOut.h"

using gui::Property;
using gui::Tween;

GuideOverlay::GuideOverlay(GuiGameStage::UI_GameStageUI &ui) : ui(ui)
{
    const float notch = GameEntry::UIManager().adapterOffsetY; // the mask reaches under it
    ui.m_GuideMask.SetY(ui.m_GuideMask.Y() - notch);
    ui.m_GuideMask.SetHeight(ui.m_GuideMask.Height() + notch);
    HideGuide();
}

GuideOverlay::~GuideOverlay() { SetUiOnClick({}); }

Vec2 GuideOverlay::FromPixel(Vec2 pixel) const
{
    const gui::Stage &stage = gui::Stage::Current();
    return ui.FromStage({pixel.x / stage.PixelsPerUnit(), stage.Size().y - pixel.y / stage.PixelsPerUnit()});
}

gui::Object &GuideOverlay::ButtonOf(PropType prop) const
{
    gui::Object *const buttons[] = {&ui.m_Prop1, &ui.m_Prop2, &ui.m_Prop3, &ui.m_Prop4, &ui.m_Prop5}; // as PropType counts
    return *buttons[int(prop)];
}

void GuideOverlay::ShowGuide(const GuideLook &guide)
{
    LockAllProp(!guide.isDark);
    const char *position = guide.prop ? "props" : guide.isDark ? "board" : "bottom";
    ui.m_GuideMask.SetVisible(guide.isDark);
    if(guide.prop)
    {
        gui::Object &button = ButtonOf(*guide.prop);
        button.SetTouchable(true);
        ShowGuideMask(ui.FromStage(button.Center()), button.Size() + Vec2{24, 24}, 52);
        PlayGuideAnimation(ui.FromStage(button.ToStage({button.Width() / 2, 20})), -90);
    }
    else if(guide.place)
    {
        ShowGuideMask(FromPixel(*guide.place), {200, 200}, 100);
        PlayGuideAnimation(FromPixel(*guide.place), 0);
        if(guide.isDark) // the words hide nothing that is pointed at
            position = FromPixel(*guide.place).y > ui.Height() / 2 - 60 ? "top" : "props";
    }
    else if(guide.area)
    {
        const Vec2 low = FromPixel(guide.area->Corner()), high = FromPixel({guide.area->Right(), guide.area->Bottom()});
        ShowGuideMask((low + high) / 2, Vec2{high.x - low.x, low.y - high.y} + Vec2{40, 40}, 40);
        PlayGuideAnimation({(low.x + high.x) / 2, high.y}, -90);
        position = high.y > 1350 ? "board" : low.y < 1130 ? "props" : "top"; // beside it
    }
    else if(guide.showsTargets)
    {
        const gui::Object &targets = ui.m_TargetEliminateCom.m_TargetList;
        const Vec2 middle = ui.FromStage(targets.Center());
        ShowGuideMask(middle, targets.Size() + Vec2{40, 20}, 40);
        PlayGuideAnimation(middle + Vec2{0, targets.Height() / 2}, 0);
    }
    else if(hand)
        hand->RemoveFromParent();
    PlayGuideTipAnimation(guide.tip, position);
}

void GuideOverlay::HideGuide()
{
    LockAllProp(true);
    ui.m_GuideMask.SetVisible(false);
    ui.m_GuideTipCom.SetVisible(false);
    shownTip.clear();
    if(hand)
        hand->RemoveFromParent();
}

void GuideOverlay::LockAllProp(bool isUnlock)
{
    for(const PropType prop : {PropType::Tip, PropType::Revert, PropType::Refresh, PropType::StopTime, PropType::AddOneTile})
        ButtonOf(prop).SetTouchable(isUnlock);
}

void GuideOverlay::ShowGuideMask(Vec2 middle, Vec2 size, float corner)
{
    gui::Graph &hole = ui.m_GuideMask.m_Hole;
    gui::GraphData shape = hole.Shape();
    shape.corner = corner;
    hole.SetShape(shape);
    hole.SetSize(size);
    hole.SetPosition(middle - ui.m_GuideMask.Position() - size / 2);
}

void GuideOverlay::PlayGuideAnimation(Vec2 place, float rotation)
{
    if(!hand)
    {
        hand = ui.AddNew(GuiGameStage::UI_GuideHandAniCom::CreateInstance());
        hand->SetTouchable(false);
        hand->SetSortingOrder(3);
        hand->SetPosition(place);
    }
    hand->SetRotation(rotation);
    Tween(*hand, Property::Position, {.x = place.x, .y = place.y}).In(0.25f);
}

// Typed out, unless it stands there already.
void GuideOverlay::PlayGuideTipAnimation(const std::string &tip, const char *position)
{
    auto &bubble = ui.m_GuideTipCom;
    ui.m_TipPosition.Select(position);
    bubble.SetTouchable(false);
    bubble.SetVisible(!tip.empty());
    if(tip == std::exchange(shownTip, tip))
        return;
    bubble.m_Speaker.SetTexture(GameEntry::GameController().GetGoodPicture("teddy"));
    TypeOut(bubble.m_n1, GameEntry::LanguageData().GetLocalization(tip));
}

void GuideOverlay::SetUiOnClick(std::function<void()> tapped)
{
    Event<gui::Touch &> &touched = gui::Stage::Current().AnyTouch();
    touched.Remove(this);
    if(tapped)
        touched.Add(this, [this, tapped = std::move(tapped)](gui::Touch &) {
            const std::function<void()> once = tapped;
            SetUiOnClick({});
            once();
        });
}
