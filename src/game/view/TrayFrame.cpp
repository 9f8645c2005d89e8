/*
 * Shows the tray's frame and its padlocks and keeps both in step with the level's rules. Refresh
 * compares what is displayed with those rules and starts animations for the difference. An opening
 * lock leaves the list at once but stays in the count of held locks until its animation ends, so
 * its place is not free too early. Goods and locks share one coordinate system, whose spacing
 * shrinks when an eighth place is added.
 */
#include "game/view/TrayFrame.h"
#include "game/play/Level.h"
#include "game/view/LevelStage.h"

using scene::Node;

namespace
{
constexpr float pitch = 1.56f; // distance between two places
constexpr float frameScale = 1.6f, lockScale = 1.15f;
}

TrayFrame::TrayFrame(const LevelStage &stage, Node &plane, const char *lockModel)
    : stage(stage), holder(plane.Add("Contaner")), places(plane.Add("Places"))
{
    holder.SetScale(frameScale);
    stage.Create("hechengkuang", holder);
    places.SetPosition(Vec3(0, 0.6f, 0));
    // The slot of a lock is its index in the list, so the last lock in the list is also the
    // rightmost one. Time 0 is used because nothing has to be seen moving yet.
    for(; held < stage.level.GetUnCollectedGoodShowNum(); ++held)
        PlaceLock(*bottomLocksGo.emplace_back(&stage.Create(lockModel, places)), held, 0);
}

TrayFrame::~TrayFrame()
{
    holder.Destroy();
    places.Destroy();
}

// Eight places at 7/8 of the width take up as much room as seven at full width.
float TrayFrame::GetAddOneZoneScale() const { return stage.level.isAddOneZonePropUsed ? 7.f / 8 : 1; }

Vec3 TrayFrame::GetBottomGameObjectWorldPosition(int slot) const
{
    // The middle of the tray is at 0. With seven places, slot 0 is at 1.56 * (0.5 - 3.5) = -4.68
    // and slot 6 at 4.68. With eight, slot 7 is at 1.56 * (7/8 * 7.5 - 3.5), about 4.78, and slot
    // 0 at the same distance to the left.
    return places.ToWorld(Vec3(pitch * (GetAddOneZoneScale() * (float(slot) + 0.5f) - 3.5f), 0, 0));
}

Vec3 TrayFrame::ToWorld(Vec3 onTray) const { return places.ToWorld(onTray); }
Vec3 TrayFrame::FromWorld(Vec3 place) const { return places.FromWorld(place); }

void TrayFrame::PlaceLock(Node &lock, int slot, float time)
{
    stage.tweens.TweenPositionFunction(
        lock, places.FromWorld(GetBottomGameObjectWorldPosition(slot)) + Vec3(0, -0.64f * GetAddOneZoneScale(), 0), time);
    stage.tweens.TweenScaleFunction(lock, Vec3(lockScale * (stage.level.isAddOneZonePropUsed ? 0.8f : 1)), time);
}

void TrayFrame::Refresh()
{
    // The exchange sets the flag while testing it, so later refreshes do not play the animation
    // again.
    if(stage.level.isAddOneZonePropUsed && !std::exchange(hasEight, true))
        PlayAddOneZoneAnimation();
    // Each call removes one lock from the list immediately, which lets this loop end although the
    // animations are still running.
    while(int(bottomLocksGo.size()) > stage.level.GetUnCollectedGoodShowNum())
        PlayBottomUnLockAnimation();
}

// While a lock is opening, the rules already count one less, but the held number still covers its
// place: with 2 held and 1 in the rules, 2 places are locked.
int TrayFrame::Locked() const { return std::max(held, stage.level.GetUnCollectedGoodShowNum()); }

// The tray swells and returns with eight places, and the new one glows briefly.
void TrayFrame::PlayAddOneZoneAnimation()
{
    for(std::size_t slot = 0; slot < bottomLocksGo.size(); ++slot)
        PlaceLock(*bottomLocksGo[slot], int(slot), 0.21f);
    PulseEffect();
    // The frames are exchanged at the peak of the swelling, where the old frame's children can be
    // destroyed and replaced by the wider model before the holder shrinks back.
    stage.tweens.TweenScaleFunction(holder, Vec3(1.15f * frameScale), 0.21f, Curve::easeInOutCirc, [this] {
        holder.DestroyChildren();
        Node &frame = stage.Create("AddOneZoneKuang", holder), &shine = *frame.Find("shine");
        frame.SetRotation(Vec3(90, 0, 0));
        stage.tweens.Motion(
            shine, 1, [&shine](float t) { shine.material.color.a = 1 - t; }, [&shine] { shine.Destroy(); });
        stage.tweens.TweenScaleFunction(holder, Vec3(frameScale), 0.14f, Curve::easeInOutBack,
                                        [this] { stage.world.Play("AddOneZoneEffect", places.WorldPosition()); });
    });
}

// Shows a glow behind the tray that swells with it and fades.
void TrayFrame::PulseEffect()
{
    constexpr float time = 0.175f;
    NodeTweens &tweens = stage.tweens;
    Node &glow = stage.Create("AddOneZoneEffect", places);
    const auto fade = [&tweens, &glow] {
        tweens.Motion(
            glow, 0.3f, [&glow](float t) { glow.material.color.a = 1 - t; }, [&glow] { glow.Destroy(); });
    };
    // The callbacks run after this function has returned, so the local fade is captured by value.
    tweens.TweenScaleFunction(glow, Vec3(1.1f), time, Curve::smooth,
                              [&tweens, &glow, fade] { tweens.TweenScaleFunction(glow, Vec3(1), time, Curve::easeOutBack, fade); });
}

static void ChangeBottomLockMode(Node &lock)
{
    lock.Find("closed")->SetActive(false);
    lock.Find("open")->SetActive(true);
    lock.Find("hechengsuopian")->SetActive(false);
}

// The lock springs open, tilts, swells and disappears.
void TrayFrame::PlayBottomUnLockAnimation()
{
    if(bottomLocksGo.empty())
        return;
    Node &lock = *bottomLocksGo.back();
    // Leaving the list first means that the next call takes the next lock, and that a later
    // refresh does not move this one.
    bottomLocksGo.pop_back();
    ChangeBottomLockMode(lock);
    stage.tweens.TweenRotationFunction(lock, FromEuler(Vec3(0, 0, -20)), LevelStage::time1);
    stage.tweens.TweenScaleFunction(lock, 1.1f * lock.Scale(), LevelStage::time1, Curve::easeInBack, [this, &lock] {
        lock.Destroy();
        // The count falls before the event fires, so listeners that ask for the locked places get
        // the new number.
        --held;
        freed.Fire();
    });
}
