/*
 * Lays a guide over the HUD by rearranging parts that the HUD already has; only the hand is
 * created when needed. ShowGuide sets the mask, the props and the arrow first, then lets PointAt
 * cut the hole and work out where the text goes. A guide can follow another without HideGuide in
 * between, so each step also undoes what the last guide left. SetUiOnClick then waits for one
 * valid tap and reports it to the guides.
 */
#include "ui/screens/level/GuideOverlay.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/LanguageDataComponent.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"
#include "ui/GuiGameStage/UI_GuideHandAniCom.h"
#include "ui/screens/common/GuideHand.h"
#include "ui/screens/common/TypeOut.h"
#include "ui/screens/level/hud/HudSpace.h"

using gui::Property;
using gui::Tween;

// Sorting orders above the rest of the HUD
static constexpr int maskOrder = 1, liftedOrder = 2, handOrder = 3;
// Distance from the top of the low bubble to the bottom of the screen: on a height of 1920 it
// stands at y 1670.
static constexpr float lowTipHeight = 250;
static constexpr PropType allProps[] = {PropType::Tip, PropType::Revert, PropType::Refresh, PropType::StopTime, PropType::AddOneTile};

static Rect Around(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }

GuideOverlay::GuideOverlay(GuiGameStage::UI_GameStageUI &ui) : ui(ui)
{
    // Transparent, to match isDark at the start; the first dark guide fades in from here.
    ui.m_GuideMask.SetAlpha(0);
    ui.m_GuideMask.SetSortingOrder(maskOrder);
    ui.m_GuideTipCom.SetSortingOrder(liftedOrder);
    ui.m_GuideTipCom.SetOpaque(true);
    ui.m_GuideArrowAniCom.SetSortingOrder(handOrder);
}

// The stage keeps a tap handler that captures this object, so it must not stay behind.
GuideOverlay::~GuideOverlay() { gui::Stage::Current().AnyTouch().Remove(this); }

Rect GuideOverlay::FromPixels(const Rect &pixels) const
{
    // The centre is converted instead of a corner, because pixels count up from the bottom of the
    // screen and y on the HUD counts down. The size only needs scaling.
    return Around(FromPixel(ui, pixels.Center()), pixels.Size() / gui::Stage::Current().PixelsPerUnit());
}

gui::Object &GuideOverlay::ButtonOf(PropType prop) const
{
    gui::Object *const buttons[] = {&ui.m_Prop1, &ui.m_Prop2, &ui.m_Prop3, &ui.m_Prop4, &ui.m_Prop5}; // by PropType
    return *buttons[int(prop)];
}

// True once the screen has another size than at the last ShowGuide, whose positions then no longer
// fit.
bool GuideOverlay::HasMoved() const { return ui.Size() != shownOn; }

void GuideOverlay::ShowGuide(const GuideLook &guide)
{
    shownOn = ui.Size();
    // Comes first, because PlayGuideTipAnimation reads the isDark that is set here.
    Darken(guide.isDark);
    // A dark guide locks all props, then frees the one it explains.
    LockAllProp(!guide.isDark);
    if(guide.prop)
        ButtonOf(*guide.prop).SetTouchable(true);
    PlayGuideArrowAnimation(guide.showsTargets);
    if(!guide.good && !guide.area && !guide.prop)
        StopPlayGuideAnimation();
    // The main hole goes to the prop in this case, so the area needs the second one.
    LightUp(guide.prop && guide.area ? FromPixels(*guide.area) : Rect());
    const float y = PointAt(guide);
    SelectTipLayout(guide);
    PlayGuideTipAnimation(guide.tip, guide.isDark ? y : ui.Height() - lowTipHeight);
}

void GuideOverlay::HideGuide()
{
    // Cancelled before the handler is removed; a wait that is still running could otherwise add it
    // again.
    waiting.Cancel();
    gui::Stage::Current().AnyTouch().Remove(this);
    Darken(false);
    LockAllProp(true);
    PlayGuideArrowAnimation(false);
    StopPlayGuideAnimation();
    // The empty tip also clears the stored text key, so the same tip is typed out again next time.
    PlayGuideTipAnimation("", 0);
}

float GuideOverlay::PointAt(const GuideLook &guide)
{
    // The first match decides about the hole: band, good, prop, area. A band may come with a good,
    // which then only gets the hand.
    const float tip = ui.m_GuideTipCom.Height();
    if(guide.good)
        PlayGuideAnimation(FromPixel(ui, *guide.good), 0);
    if(guide.band)
    {
        const Rect band = FromPixels(*guide.band);
        ShowGuideMask({0, band.y, ui.Width(), band.height + 20}, 0);
        return band.y - tip - 40;
    }
    if(guide.good)
    {
        const Vec2 good = FromPixel(ui, *guide.good);
        ShowGuideMask(Around(good, {200, 200}), 100);
        const float below = good.y + GuideHand::length + 40;
        // Below the hand if 200 units stay free under the bubble, otherwise above. The hole
        // reaches 100 above the good, so 140 leaves a gap of 40.
        return below + tip < ui.Height() - 200 ? below : good.y - tip - 140;
    }
    if(guide.prop)
    {
        const gui::Object &button = ButtonOf(*guide.prop);
        const Rect place = Around(ui.FromStage(button.Center()), button.Size());
        ShowGuideMask(Around(place.Center(), place.Size() + Vec2{24, 24}), 52);
        PlayGuideAnimation({place.Center().x, place.y + 20}, -90);
        return guide.area ? FromPixels(*guide.area).y - tip - 40 : place.y - 570;
    }
    if(guide.area)
    {
        const Rect area = FromPixels(*guide.area);
        ShowGuideMask(Around(area.Center(), area.Size() + Vec2{40, 40}), 40);
        PlayGuideAnimation({area.Center().x, area.y}, -90);
        // An area at y 800 puts the text at 230. One at y 700 with height 300 has too little room
        // above, so the text goes to 1060.
        return area.y > 770 ? area.y - 570 : area.Bottom() + 60;
    }
    ShowGuideMask({}, 0);
    // Relies on PlayGuideArrowAnimation, which has already placed the arrow for this guide.
    return ui.m_GuideArrowAniCom.Y() + ui.m_GuideArrowAniCom.Height() + 90;
}

void GuideOverlay::LockAllProp(bool isUnlock)
{
    for(const PropType prop : allProps)
        ButtonOf(prop).SetTouchable(isUnlock);
}

// ---- the mask ----

void GuideOverlay::Darken(bool dark)
{
    // From one dark guide to the next the mask stays as it is, without another fade.
    if(dark == std::exchange(isDark, dark))
        return;
    gui::Object &mask = ui.m_GuideMask;
    gui::StopTweens(mask);
    mask.SetVisible(true);
    Tween(mask, Property::Alpha, {.x = dark ? 1.f : 0.f}).In(dark ? 0.2f : 0.15f).Then([&mask, dark] { mask.SetVisible(dark); });
}

void GuideOverlay::ShowGuideMask(const Rect &place, float corner)
{
    gui::Graph &hole = ui.m_GuideMask.m_Hole;
    gui::GraphData shape = hole.Shape();
    shape.corner = corner;
    hole.SetShape(shape);
    hole.SetSize(place.Size());
    // The hole is a child of the mask, so its position is relative to the mask.
    hole.SetPosition(place.Corner() - ui.m_GuideMask.Position());
}

void GuideOverlay::LightUp(const Rect &place)
{
    auto &shade = ui.m_GuideMask.m_Shade;
    const bool shows = place.width > 0;
    shade.m_SecondHole.SetVisible(shows);
    shade.SetMask(shows ? &shade.m_SecondHole : nullptr, true);
    shade.m_SecondHole.SetSize(place.Size());
    shade.m_SecondHole.SetPosition(place.Corner() - ui.m_GuideMask.Position());
}

// ---- hand, arrow and words ----

void GuideOverlay::PlayGuideAnimation(Vec2 place, float rotation)
{
    if(!hand)
    {
        hand = ui.AddNew(GuiGameStage::UI_GuideHandAniCom::CreateInstance());
        hand->SetTouchable(false);
        hand->SetSortingOrder(handOrder);
        // A new hand appears at its target. An existing one glides there from the previous guide.
        hand->SetPosition(place);
    }
    GuideHand::Turn(*hand, place.x, ui.Width(), rotation);
    Tween(*hand, Property::Position, {.x = place.x, .y = place.y}).In(0.25f);
}

void GuideOverlay::StopPlayGuideAnimation()
{
    if(const Weak<gui::Object> gone = std::exchange(hand, {}))
        gone->RemoveFromParent();
}

// Raises the collect targets above the mask and points at them.
void GuideOverlay::PlayGuideArrowAnimation(bool shows)
{
    auto &arrow = ui.m_GuideArrowAniCom;
    gui::Object &targets = ui.m_TargetEliminateCom;
    targets.SetSortingOrder(shows ? liftedOrder : 0);
    // Placed even while hidden, because PointAt measures from the arrow when a guide has no
    // target.
    arrow.SetPosition({ui.Width() / 2, targets.Y() + targets.Height() + 36});
    if(shows && !arrow.Visible())
        arrow.m_Ef_FadeIn.Play();
    arrow.SetVisible(shows);
}

// A prop's tip shows the prop. A tip that leaves the board playable is lower and stands below the tray. All others share one layout.
void GuideOverlay::SelectTipLayout(const GuideLook &guide)
{
    auto &bubble = ui.m_GuideTipCom;
    bubble.m_TipPosition.Select(guide.prop ? "prop" : guide.isDark ? "board" : "bottom");
    if(guide.prop)
        bubble.m_PropIcon.SetUrl(static_cast<GuiGameStage::UI_PropBtn &>(ButtonOf(*guide.prop)).m_icon.PictureUrl());
}

// Types the text out, unless it is already shown. If the board stays playable, the bubble is lower and a tap closes it.
void GuideOverlay::PlayGuideTipAnimation(const std::string &tip, float y)
{
    auto &bubble = ui.m_GuideTipCom;
    bubble.SetPosition({(ui.Width() - bubble.Width()) / 2, y});
    bubble.SetTouchable(!isDark);
    bubble.SetVisible(!tip.empty());
    for(const PropType prop : allProps) // the low bubble covers the props
        ButtonOf(prop).SetVisible(isDark || tip.empty());
    // The exchange must run even for an empty tip, since it stores the new key.
    if(tip == std::exchange(bubble.m_n1.textKey, tip) || tip.empty())
        return;
    bubble.m_Speaker.SetTexture(GameEntry::GoodModels().GetPicture("teddy"));
    TypeOut(bubble.m_n1, GameEntry::LanguageData().GetLocalization(tip));
}

// ---- tap to continue ----

void GuideOverlay::SetUiOnClick(GuideTimeType next, bool whenTyped)
{
    gui::Stage::Current().AnyTouch().Remove(this);
    // A text of 80 characters holds taps back for 0.8 seconds.
    waiting = AwaitTap(next, whenTyped ? float(CountCharacters(ui.m_GuideTipCom.m_n1.GetText())) * 0.01f : 0);
}

Task<> GuideOverlay::AwaitTap(GuideTimeType next, float seconds)
{
    if(seconds > 0)
        co_await Seconds(seconds);
    gui::Stage::Current().AnyTouch().Add(this, [this, next](gui::Touch &touch) {
        if(!CountsAsTap(touch.position))
            return;
        GameEntry::GameController().GetGuides().OnGuideClick(next);
        gui::Stage::Current().AnyTouch().Remove(this);
    });
}

// Excludes taps on the pause button and in windows above the HUD. Taps on the board only count while it is dimmed. Those that come while it
// still darkens were meant for the goods.
bool GuideOverlay::CountsAsTap(Vec2 place) const
{
    if(isDark && ui.m_GuideMask.Alpha() < 0.9f)
        return false;
    const gui::Object *touched = gui::Stage::Current().ObjectAt(place);
    // A tap that hits nothing counts only while the board is dimmed.
    if(!touched)
        return isDark;
    // Climbs from the touched object to the HUD. Reaching the pause button first, or running out
    // of parents as in another window, rejects the tap.
    while(touched && touched != &ui && touched != &ui.m_PauseBtn)
        touched = touched->Parent();
    return touched == &ui;
}
