/*
 * Keeps the registry of looks, one per activity type, and turns a tap into the screen to open.
 * RegisterLook objects fill it, and Find serves the buttons from it.
 */
#include "ui/screens/home/ActivityLook.h"
#include "activities/core/ActivityBase.h"
#include "data/player/AdData.h"
#include "engine/base/Text.h"
#include "frame/ui/UIManager.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"

void ProgressJump::Pulse(Button &button) { button.m_Ef_Scale.Play(); }

void ActivityLook::ShowRedDot(Button &button, const ActivityFace &face)
{
    button.m_RedTip.SetVisible(face.waiting > 0 || face.ready);
    button.m_RedTip.m_n1.SetText(face.waiting > 0 ? ToText(face.waiting) : "!");
}

// Created on first use, because static RegisterLook objects in different files are initialized in
// no fixed order.
static std::map<ActivityType, ActivityLook> &Looks()
{
    static std::map<ActivityType, ActivityLook> looks;
    return looks;
}

RegisterLook::RegisterLook(ActivityLook look)
{
    const ActivityType type = look.type;
    // For a duplicate type emplace keeps the first look, also in builds without asserts.
    [[maybe_unused]] const bool isNew = Looks().emplace(type, std::move(look)).second;
    assert(isNew && "two looks for one kind of activity");
}

const std::map<ActivityType, ActivityLook> &ActivityLook::All() { return Looks(); }

const ActivityLook *ActivityLook::Find(ActivityType type)
{
    const auto look = Looks().find(type);
    return look == Looks().end() ? nullptr : &look->second;
}

// A locked activity can be opened too, and shows a preview.
std::optional<UISortingOrder> ActivityLook::ScreenFor(const ActivityBase &activity) const
{
    if(const std::optional<UISortingOrder> other = instead ? instead() : std::nullopt)
        return other;
    // A locked activity without a preview gets its normal screen.
    return preview && !activity.ActivityCanOpen() ? preview : screen;
}

void ActivityLook::Open() const
{
    ActivityBase *activity = ActivityBase::Find(type);
    if(!activity)
        return;
    // If SelectOpenUI returns true it has handled the tap, and no screen is opened here.
    const std::optional<UISortingOrder> next = activity->SelectOpenUI() ? std::nullopt : ScreenFor(*activity);
    // The argument is meant for `screen` and is not passed to a different one.
    if(next && next == screen && openedWith)
        GameEntry::UIManager().OpenUI(*next, *openedWith);
    else if(next)
        GameEntry::UIManager().OpenUI(*next);
    if(adPosition)
        GameEntry::DataManager().AdData.TraceAdAdactivity(true, adPosition);
}
