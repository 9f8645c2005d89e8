/*
 * Plays short-lived pieces over the board and keeps the counters of stars and gold in step with
 * them. A stationary piece is removed by the end of its own transition or after a fixed time. A
 * flight is a coroutine in `flights` that starts tweens, waits for as long as they last and then
 * removes its piece, so each wait must match the tweens before it. The counters change when a
 * piece lands, not when it sets off.
 */
#include "ui/screens/level/hud/HudEffects.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "ui/GuiGameStage/UI_AddOneZoneFlashAnimation.h"
#include "ui/GuiGameStage/UI_ComboStarEffectCom.h"
#include "ui/GuiGameStage/UI_EliminateAnimation.h"
#include "ui/GuiGameStage/UI_GoldBreakAnimation.h"
#include "ui/GuiGameStage/UI_GoldStarFlashAnimation.h"
#include "ui/GuiGameStage/UI_HammerAnimation.h"
#include "ui/GuiGameStage/UI_IceBreakAnimation.h"
#include "ui/GuiGameStage/UI_RevertAnimation.h"
#include "ui/screens/level/hud/HudSpace.h"
#include <algorithm>

using namespace GuiGameStage;
using gui::Ease;
using gui::PlayEffect;
using gui::Property;
using gui::Tween;

// Needs a piece whose m_t0 comes to an end, because that end is what removes it.
template <class UI> static void PlayAndRemove(UI &piece)
{
    piece.m_t0.Play([&piece] { piece.RemoveFromParent(); });
}

static Tween Move(gui::Object &piece, Vec2 to) { return Tween(piece, Property::Position, {.x = to.x, .y = to.y}); }

HudEffects::HudEffects(UI_GameStageUI &ui, const Hud::Look &look) : ui(ui), lookType(look.lookType)
{
    ui.m_StarCom.SetVisible(look.mode == GameMode::normal);
    ui.m_StarCom.m_starTypeCtrl.Select(look.mode == GameMode::daily ? "daily" : "normal");
    ui.m_StarCom.m_Title.SetText("0");
    ui.m_TargetCom.SetVisible(look.gold > 0);
    // The leading x is part of the text, and PropFlyAnimation skips it when it reads the number
    // back.
    ui.m_TargetCom.m_Title.SetText("x0");
}

// ---- stationary effects ----

void HudEffects::PlayEliminateAnimation(Vec2 place)
{
    auto &burst = PutInto<UI_EliminateAnimation>(ui, place);
    // Theme 3 asks for "EliminateStarInstance3". A theme without an effect of its own falls back
    // to the common one.
    const std::string themed = Format("EliminateStarInstance{0}", lookType);
    PlayEffect(burst.m_EffectLoader, Effect::Exists(themed) ? themed : "EliminateStar_2");
    PlayAndRemove(burst);
}

void HudEffects::PlayRevertAnimation(Vec2 place)
{
    auto &sparkle = PutInto<UI_RevertAnimation>(ui, place);
    PlayEffect(sparkle.m_EffectLoader, "RevertEffect");
    PlayAndRemove(sparkle);
}

void HudEffects::PlayBreakBoardAnimation(Vec2 place)
{
    auto &hammer = PutInto<UI_HammerAnimation>(ui, place);
    if(place.x > ui.Size().x / 2) // swings towards the middle of the screen, where there is room
        hammer.SetScale({-1, 1});
    // The splinters start at the label "Strike" inside m_t0, so the hook has to be set before the
    // transition is played.
    hammer.m_t0.SetHook("Strike", [&hammer] { PlayEffect(hammer.m_EffectLoader, "PlankEffect").effect.scale *= 2; });
    PlayAndRemove(hammer);
}

Task<> HudEffects::Burst(Vec2 place, std::string effect, float seconds)
{
    // The piece serves merely as a holder for the effect. Its picture is hidden and its transition
    // is not played, so the given time decides when it is removed and should cover the whole
    // effect.
    auto &burst = PutInto<UI_EliminateAnimation>(ui, place);
    burst.m_n0.SetVisible(false);
    PlayEffect(burst.m_EffectLoader, effect);
    co_await Seconds(seconds);
    burst.RemoveFromParent();
}

// ---- stars ----

static Task<> PlayStarScaleAnimation(UI_ComboStarEffectCom &star, bool spread)
{
    gui::Transition &light = spread ? star.m_Light6X : star.m_Light;
    PlayEffect(star.m_PrefabPivot, "ComboEndEff");
    // The light begins only after the landing movement has ended, and the caller removes the star
    // when both are done.
    co_await star.m_MoveEnd.Played();
    co_await light.Played();
}

// The star appears at the goods, turns once in flight and lands in the counter. Long combos make larger and brighter stars.
Task<> HudEffects::PlayOneAddStarAnimation(Vec2 start, int count, int endValue)
{
    constexpr float time = 0.7f;
    // The brighter light starts at a count of 6 and the colours at 10.
    const bool colourful = count > 9, spread = count > 5;
    // A count of 3 gives 0.8, and from 11 on the size stays at 1.6.
    const float size = std::min(float(count) * 0.1f + 0.5f, 1.6f);
    auto &star = PutInto<UI_ComboStarEffectCom>(ui, start);
    star.m_colorCtrl.Select(colourful ? "colourful" : "plain");
    star.SetScale(0);
    star.SetRotation(-120);
    // The raised point is used twice: as the goal of the first move and as the base of the bend in
    // the flight below.
    start.y -= 80;
    Move(star, start).In(0.2f);
    Tween(star, Property::Rotation, {.x = 0}).In(0.2f);
    Tween(star, Property::Scale, {.x = 1.1f * size}).In(0.25f);
    Tween(star, Property::Scale, {.x = size}).After(0.25f).In(0.1f);
    // This covers the growth of 0.25 seconds and the 0.1 seconds of settling back to the final
    // size.
    co_await Seconds(0.35);

    PlayEffect(star.m_PrefabPivot, colourful ? "ComboFlyColorfulEff" : "ComboFlyEff");
    Tween(star, Property::Rotation, {.x = 360}).In(time, Ease::QuadIn);
    // The move starts 0.1 seconds after the turn, which is why the wait below is longer than the
    // flight itself.
    Move(star, ui.FromStage(ui.m_StarCom.m_TargetLoader.Center())).Through({start - Vec2{80, 200}}).After(0.1f).In(time, Ease::SineOut);
    co_await Seconds(0.1 + time);

    // The flight size depended on the combo, but the landing plays at the same scale for all
    // stars.
    star.SetScale(1);
    UpdateStarNum(endValue);
    co_await PlayStarScaleAnimation(star, spread);
    star.RemoveFromParent();
}

// Starts counting from the displayed number.
void HudEffects::UpdateStarNum(int endValue)
{
    gui::Text &title = ui.m_StarCom.m_Title;
    const float start = float(std::atoi(title.GetText().c_str()));
    ui.m_StarCom.m_t0.Play();
    Tween(title, Property::Scale, {.x = 1}).From({.x = 1.25f}).In(0.2f, Ease::Linear).OnStep([&title, start, endValue](float part) {
        // From 10 to 16 the halfway step shows 13. The last step writes endValue itself, so
        // rounding cannot leave the counter short.
        title.SetText(ToText(part >= 1 ? endValue : int(start + part * (float(endValue) - start))));
    });
}

// ---- covers ----

void HudEffects::PlayGoldAnimation(Vec2 place, int goldCount, bool isIceBlock)
{
    auto &foil = PutInto<UI_GoldBreakAnimation>(ui, place - Vec2{0, 20});
    Effect &shards = PlayEffect(foil.m_EffectLoader, "GoldBreakEffect").effect;
    PlayAndRemove(foil);
    if(isIceBlock)
    {
        // An ice block reuses the foil's shards with another skin, hides the foil's picture and
        // breaks its own piece at the same place.
        shards.SetSkin("冰皮碎裂");
        foil.m_n0.SetVisible(false);
        PlayAndRemove(PutInto<UI_IceBreakAnimation>(ui, foil.Position()));
    }
    // goldCount is the total that the counter shall show on arrival, not the number of pieces that
    // fly. At 0 nothing flies.
    if(goldCount > 0)
        flights.Run(PropFlyAnimation(place, goldCount));
}

// The good hops out of its foil and flies to the counter.
Task<> HudEffects::PropFlyAnimation(Vec2 start, int goldCount)
{
    constexpr float hop = 0.15f;
    auto &counter = ui.m_TargetCom;
    const Vec2 target = ui.FromStage(counter.m_TargetLoader.Center());
    // The time grows with the distance: 600 units take 0.24 seconds. Below 500 it stays at 0.2 and
    // above 1000 at 0.4.
    const float lifeTime = std::clamp((target - start).Length() * 0.0004f, 0.2f, 0.4f);
    auto &token = PutInto<UI_GoldStarFlashAnimation>(ui, start);
    PlayEffect(token.m_ParticleLoader, "GoldFlyEff");
    token.SetScale(0.3f);
    Tween(token, Property::Scale, {.x = 1.2f}).In(hop);
    Tween(token, Property::Scale, {.x = 1}).After(hop).In(hop);
    Tween(token, Property::Y, {.x = start.y - 50}).In(hop);
    Tween(token, Property::Y, {.x = start.y}).After(hop).In(hop, Ease::QuadIn);
    co_await Seconds(2 * hop);

    GameEntry::SoundComponent().PlaySound(SoundType::gold);
    // Different easing for X and Y bends the path, and BackIn makes the token draw back a little
    // before it shoots off.
    Tween(token, Property::X, {.x = target.x}).In(lifeTime, Ease::QuadIn);
    Tween(token, Property::Y, {.x = target.y}).In(lifeTime, Ease::BackIn);
    co_await Seconds(lifeTime);
    token.RemoveFromParent();
    // The + 1 skips the x. If x5 is displayed and a flight carrying 4 lands, the counter stays at
    // x5.
    const int shown = std::atoi(counter.m_Title.GetText().c_str() + 1); // a later one may have arrived earlier
    counter.m_Title.SetText("x" + ToText(std::max(shown, goldCount)));
    counter.m_t0.Play();
    co_await Burst(target, "GoldEndEff", 0.8f);
}

// ---- the tray ----

// A token shows the booster's icon and turns into the new slot.
Task<> HudEffects::FlyToken(Vec2 slot)
{
    auto &token = PutInto<UI_AddOneZoneFlashAnimation>(ui, {ui.Width() / 2, ui.Height() * 0.4f});
    PlayEffect(token.m_ParticleLoader, "GoldFlyEff");
    token.SetScale(0.3f);
    Tween(token, Property::Scale, {.x = 1.2f}).In(0.3f);
    Tween(token, Property::Scale, {.x = 1}).After(0.3f).In(0.15f);
    // The last 0.6 seconds of tokenFlightTime belong to the flight, so the token lands exactly
    // when that time is over. The rest must leave room for the 0.45 seconds of growing and
    // settling above.
    co_await Seconds(Hud::tokenFlightTime - 0.6f);
    Tween(token, Property::Scale, {.x = 0.3f}).In(0.6f);
    Tween(token, Property::X, {.x = slot.x}).In(0.6f, Ease::QuadIn);
    Tween(token, Property::Y, {.x = slot.y}).In(0.6f, Ease::BackIn);
    co_await Seconds(0.6);
    token.RemoveFromParent();
    co_await Burst(slot, "GoldEndEff", 0.8f);
}

Task<> HudEffects::FlyToLock(Vec2 start, Vec2 lock)
{
    auto &spark = PutInto<UI_EliminateAnimation>(ui, start);
    spark.m_n0.SetVisible(false);
    PlayEffect(spark.m_EffectLoader, "TargetOverEffect");
    Move(spark, lock).In(Hud::unlockFlightTime);
    // Move and wait share one constant, so the lock bursts open at the moment the spark arrives.
    co_await Seconds(Hud::unlockFlightTime);
    spark.RemoveFromParent();
    PlayLockOpenEffect(lock);
}

void HudEffects::PlayLockOpenEffect(Vec2 lock)
{
    const char *effect = lookType == 2   ? "LockOpenEffect"
                         : lookType == 4 ? "LockOpenEffect4"
                         : lookType == 5 ? "LockOpenEffect5"
                                         : "LockOpenEffect2";
    // Runs as a flight of its own, so the spark's coroutine does not have to wait for the burst.
    flights.Run(Burst(lock, effect, 1.2f));
}
