/*
 * Takes the pending progress out of the activities on the home screen and plays it as a jump of
 * the collected item on each activity's button. FlyProgressToButtons goes through the activity
 * looks, collects the counts, starts every jump and only then waits, so the jumps overlap. Jump
 * prepares the picture and text and hangs the landing work on the end of the animation. That work
 * starts Scatter as a routine of its own, which nothing here waits for.
 */
#include "ui/screens/home/ProgressFlights.h"
#include "activities/core/ActivityBase.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/home/ActivityButtons.h"
#include "ui/screens/home/ActivityLook.h"
#include <algorithm>
#include <cmath>

using Button = ActivityButtons::Button;

// A few small pictures of what has landed jump out of the button.
static Task<> Scatter(std::string picture, Vec2 place)
{
    constexpr int count = 5;
    constexpr float distance = 85, size = 44, time = 0.35f;
    std::vector<FlightLayer::Flying> pieces;
    for(int i = 0; i < count; ++i)
    {
        // The quarter turn taken off puts the first piece straight up: for i = 0 the angle is
        // -1.5708, so y becomes place.y - 85. The others follow in steps of 72 degrees.
        const float angle = 6.2832f * (float(i) / count - 0.25f);
        pieces.push_back(GameEntry::AnimationController().sky.NewItem(picture, "", place, size));
        gui::Object &piece = *pieces.back();
        gui::Tween(piece, gui::Property::Position, {.x = place.x + distance * std::cos(angle), .y = place.y + distance * std::sin(angle)})
            .In(time);
        gui::Tween(piece, gui::Property::Alpha, {.x = 0}).After(time / 2).In(time / 2);
    }
    // The pieces are held by this coroutine's vector, so it has to live until both tweens have
    // ended. The fade waits 0.175 s and then takes 0.175 s, which together make up the same 0.35
    // s.
    co_await Seconds(time);
}

// The animation belongs to the button, so it also ends correctly if the queue is stopped.
static gui::Transition &Jump(const ActivityLook &look, ActivityButtons &buttons, Button &button, const ButtonProgress &progress)
{
    const bool onTheRight = buttons.GetLeftOrRightByActivityType(look.type) == 1;
    auto &item = button.m_Com_Collection;
    item.m_collectType.Select(look.progress.collectType);
    if(!progress.icon.empty())
        item.m_icon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, progress.icon));
    // A mirrored picture is flipped only for buttons that are not on the right.
    item.m_icon.SetScale({look.progress.mirrored && !onTheRight ? -1.f : 1.f, 1});
    item.m_title.SetText(Format("+{0}", progress.count));
    gui::Transition &jump = onTheRight ? button.m_Ef_ItemJumpLeft : button.m_Ef_ItemJump;
    // The callback keeps references to the look, the buttons and the button, so all three must
    // outlive the animation. The activity is looked up again by its type at landing and skipped if
    // it is gone by then.
    jump.Play([&look, &buttons, &button] {
        GameEntry::SoundComponent().PlaySound(SoundType::get_star);
        if(button.OnScreen())
            GameEntry::Run(Scatter(button.m_Com_Collection.m_icon.PictureUrl(), button.m_PrefabPivot.Center()));
        if(ActivityBase *activity = ActivityBase::Find(look.type))
            activity->OnButtonProgressLanded();
        buttons.UpdateActivityUI(look.type);
        if(look.progress.landed)
            look.progress.landed(button);
    });
    return jump;
}

Task<> FlyProgressToButtons(ActivityButtons &buttons, int starChestCnt)
{
    std::vector<Task<>> awaited;
    for(const auto &[type, look] : ActivityLook::All())
    {
        Button *button = buttons.GetButtonByType(type);
        ActivityBase *activity = ActivityBase::Find(type);
        const bool shows = std::count(buttons.currentActivities.begin(), buttons.currentActivities.end(), type);
        // With alwaysSaves an activity gets past this check even without a button. Its progress is
        // then taken below but not shown.
        if(!activity || !shows || (!button && !look.progress.alwaysSaves))
            continue;
        ButtonProgress progress;
        // The star chest's count comes from the caller, so TakeButtonProgress is not called for
        // it.
        if(type == ActivityType::StarChest)
            progress.count = starChestCnt;
        else
            progress = activity->TakeButtonProgress();
        if(!button || progress.count < 1)
            continue;
        const gui::Transition &jump = Jump(look, buttons, *button, progress);
        if(look.progress.awaited)
            awaited.push_back(Until([&jump] { return !jump.Playing(); }));
        if(look.progress.meanwhile)
            awaited.push_back(look.progress.meanwhile(*button, progress));
    }
    // The jumps are already playing here, so waiting for them in turn lasts about as long as the
    // slowest one, not as long as their sum. Jumps that are not marked as awaited may still be
    // playing when this function returns.
    for(const Task<> &one : awaited)
        co_await one;
}
