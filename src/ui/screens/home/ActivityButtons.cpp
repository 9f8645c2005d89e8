/*
 * Distributes the current activities over two columns of seven fixed slots and keeps the slots'
 * contents up to date. InitActivityPosition has to run first: it builds ActivityBtnDic, the map
 * from activity to slot that updates, clicks and animations rely on. Only activities with an
 * ActivityLook enter the map, so code that starts from a mapped button may use the look without a
 * null check. What a button shows comes from ActivityBase::Face(), which is read anew at each
 * update.
 */
#include "ui/screens/home/ActivityButtons.h"
#include "activities/core/Activity.h"
#include "activities/core/ActivityManager.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/Activity_UIPositionInfo.h"
#include "engine/base/Log.h"
#include "frame/GameUtils.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/ActivityLook.h"
#include <algorithm>

// An activity that lacks one of these would stay hidden without a message.
static void ReportIncompleteActivities()
{
    const ConfigManager &config = GameEntry::ConfigManager();
    for(const ActivityBase *activity : ActivityBase::All())
    {
        const ActivityType type = activity->GetActivityType();
        const ActivityUnlockInfo *rules = config.activityUnlockInfoDic->Find(int(type));
        const Activity_UIPositionInfo *place = config.activity_UIPositionInfoDic->Find(int(type));
        // The name must lead back to the same type, so a row whose number and name belong to
        // different activities is reported too.
        if(!rules || ToActivityType(rules->name) != type)
            Log::Error("Activity {0} never opens: ActivityUnlockInfo.csv needs a row with its number and its name in ActivityType.cpp",
                       int(type));
        // leftRight 0 and 1 are the two columns. Activities with a higher value get no slot in
        // them and therefore need no look.
        if(!place)
            Log::Error("Activity {0} has no button: Activity_UIPositionInfo.csv needs a row with its number", int(type));
        else if(place->leftRight < 2 && !ActivityLook::Find(type))
            Log::Error("Activity {0} has no button: it needs a RegisterLook", int(type));
    }
}

ActivityButtons::ActivityButtons(GuiGameStage::UI_HomeUI &page)
    : page(page), leftActivitiesButton{&page.m_ActivitySlot00, &page.m_ActivitySlot01, &page.m_ActivitySlot02, &page.m_ActivitySlot03,
                                       &page.m_ActivitySlot04, &page.m_ActivitySlot05, &page.m_ActivitySlot06},
      rightActivitiesButton{&page.m_ActivitySlot10, &page.m_ActivitySlot11, &page.m_ActivitySlot12, &page.m_ActivitySlot13,
                            &page.m_ActivitySlot14, &page.m_ActivitySlot15, &page.m_ActivitySlot16}
{
    ReportIncompleteActivities();
    for(const Column &column : {leftActivitiesButton, rightActivitiesButton})
        for(Button *button : column)
        {
            // The type is looked up at the click, because a new layout can give the slot to
            // another activity.
            button->OnClick([this, button] { clicked.Fire(TypeOf(*button)); });
            auto &cup = button->m_StreakRankIcon;
            cup.m_Tr_CupJump.SetHook("HookLight", [&cup] { cup.m_Com_Cup.m_Tr_Light.Play(); });
        }
}

// ---- layout ----

// Sorts by rank. This is not a stable sort: the resulting order of equal ranks must stay, because players are used to it.
static void SortByRank(std::vector<ActivityType> &types)
{
    // Needs a row for each type. GetLeftAndRightActivities has already dropped the types without
    // one.
    const auto rank = [](ActivityType type) { return GameEntry::ConfigManager().activity_UIPositionInfoDic[int(type)].Rank; };
    // With ranks A2, B2, C1, the first pass swaps A and C, which gives C, B, A. A stable sort
    // would give C, A, B.
    for(std::size_t i = 0; i < types.size(); ++i)
        for(std::size_t j = i + 1; j < types.size(); ++j)
            if(rank(types[j]) < rank(types[i]))
                std::swap(types[i], types[j]);
}

// Appends to both lists, so they must be empty at the call.
void ActivityButtons::GetLeftAndRightActivities(Types &leftTypes, Types &rightTypes)
{
    currentActivities = Activity::GetCurrentActivities();
    for(const ActivityType type : currentActivities)
    {
        const auto *place = GameEntry::ConfigManager().activity_UIPositionInfoDic->Find(int(type));
        // Fill and SortByRank depend on this filter: they use the look and the table row of each
        // type that passes without checking.
        if(!place || !ActivityLook::Find(type) || !GameEntry::ActivityManager().IsPreviewLevelUnlocked(type))
            continue;
        if(place->leftRight == 0)
            leftTypes.push_back(type);
        else if(place->leftRight == 1)
            rightTypes.push_back(type);
    }
    SortByRank(leftTypes);
    SortByRank(rightTypes);
}

void ActivityButtons::InitActivityPosition()
{
    Types leftTypes, rightTypes;
    GetLeftAndRightActivities(leftTypes, rightTypes);
    // Must happen before the map is cleared, because Motions finds a button's look through it.
    // Otherwise the old activity's animation would run on in a slot that now shows another one.
    for(const auto &[type, button] : ActivityBtnDic)
        for(gui::Transition *motion : Motions(*button))
            motion->Stop();
    ActivityBtnDic.clear();
    Fill(leftActivitiesButton, leftTypes, "左侧按钮超出数量限制");
    Fill(rightActivitiesButton, rightTypes, "右侧按钮超出数量限制");
    // Both columns get the scale of the longer one, so that they stay level.
    SetActivityBtnScale(int(std::max(leftTypes.size(), rightTypes.size())));
}

void ActivityButtons::Fill(const Column &column, const Types &types, const char *warning)
{
    // The types are sorted by now, so those with the highest rank numbers lose their button.
    if(types.size() > column.size())
        Log::Warning("{0}", warning);
    for(std::size_t i = 0; i < column.size(); ++i)
    {
        const ActivityType type = i < types.size() ? types[i] : ActivityType::Null;
        // Null marks a slot that stays empty. A look without an icon means that the button has a
        // page of its own, chosen by the activity's number.
        const char *icon = type == ActivityType::Null ? nullptr : ActivityLook::Find(type)->icon;
        if(icon)
        {
            column[i]->m_ActType.Select("Other");
            column[i]->m_icon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, icon));
        }
        else
            column[i]->m_ActType.Select(int(type));
        // These two lines also apply to empty slots, which may still be touchable or locked from
        // the last layout.
        column[i]->SetTouchable(type != ActivityType::Null);
        column[i]->m_IsLock.Select("unlocked");
        if(type == ActivityType::Null)
            continue;
        ActivityBtnDic[type] = column[i];
        SetActivitiesButtonIsUnlock(*column[i], type);
    }
}

void ActivityButtons::SetActivitiesButtonIsUnlock(Button &button, ActivityType type)
{
    const ActivityManager &calendar = GameEntry::ActivityManager();
    const bool unlocked = calendar.IsLevelUnlocked(type);
    button.m_IsLock.Select(unlocked ? "unlocked" : "locked");
    if(!unlocked)
        GameUtils::SetLangFormat(button.m_Text_Lock, calendar.GetActivityUnlockLevel(type));
}

// Renews the lock and its level text on the existing buttons without a new layout.
void ActivityButtons::InitActivitiesButtonLockLanguage()
{
    for(const auto &[type, button] : ActivityBtnDic)
        SetActivitiesButtonIsUnlock(*button, type);
}

// Scales the buttons so that all of them fit above the start button.
void ActivityButtons::SetActivityBtnScale(int count)
{
    static constexpr float gap = 125;
    // A count of 0 would make `needed` -125 and the scale 0. Activities beyond the seventh have no
    // button and need no room.
    count = std::clamp(count, 1, int(leftActivitiesButton.size()));
    const float top = leftActivitiesButton[0]->Y(), height = leftActivitiesButton[0]->Height();
    // With height 150 and 7 buttons, `needed` is 1050 + 750 = 1800. If 1350 are available, the
    // scale is 0.75 and the buttons stand 206.25 apart.
    const float available = page.m_Main.Y() - top, needed = height * float(count) + gap * float(count - 1);
    // The upper limit keeps a few buttons at their normal size instead of enlarging them to fill
    // the column.
    const float scale = std::clamp(available / needed, 0.f, 1.f);
    for(const Column &column : {leftActivitiesButton, rightActivitiesButton})
        for(std::size_t i = 0; i < column.size(); ++i)
        {
            column[i]->SetScale(scale);
            // The gap shrinks with the buttons. Slot 0 stays at `top`, so the next call starts
            // from the same place.
            column[i]->SetY(top + scale * (height + gap) * float(i));
        }
}

ActivityType ActivityButtons::TypeOf(const Button &button) const
{
    // Searches the map by its values, which is cheap with at most 14 entries. A slot without an
    // activity gives Null.
    const auto entry = std::ranges::find(ActivityBtnDic, &button, [](const auto &one) { return one.second; });
    return entry == ActivityBtnDic.end() ? ActivityType::Null : entry->first;
}

ActivityButtons::Button *ActivityButtons::GetButtonByType(ActivityType type) const
{
    const auto button = ActivityBtnDic.find(type);
    return button == ActivityBtnDic.end() ? nullptr : button->second;
}

int ActivityButtons::GetLeftOrRightByActivityType(ActivityType type) const
{
    const Button *button = GetButtonByType(type);
    // Mapped buttons come from one of the two columns, so one that is not on the right is on the
    // left.
    return !button ? -1 : std::count(rightActivitiesButton.begin(), rightActivitiesButton.end(), button) ? 1 : 0;
}

// ---- contents ----

gui::ProgressBar *ActivityButtons::GetBar(Button &button, ActivityType type)
{
    const ActivityLook *look = ActivityLook::Find(type);
    return look && look->bar ? button.Find<gui::ProgressBar>(look->bar) : nullptr;
}

void ActivityButtons::UpdateActivitiesUIByShowingData()
{
    for(const auto &[type, button] : ActivityBtnDic)
        UpdateActivityUI(type);
    SetTimeInfo();
}

void ActivityButtons::UpdateActivityUI(ActivityType type)
{
    Button *button = GetButtonByType(type);
    const ActivityBase *activity = ActivityBase::Find(type);
    // The caller may name an activity that has no slot, or one that no longer exists.
    if(!button || !activity)
        return;
    const ActivityFace face = activity->Face();
    if(gui::ProgressBar *bar = GetBar(*button, type))
    {
        bar->SetMaximum(float(face.limit));
        bar->SetValue(float(face.count));
    }
    const ActivityLook &look = *ActivityLook::Find(type);
    // Only buttons with an icon share the common red dot. The others draw their state in `show`.
    if(look.icon)
        ActivityLook::ShowRedDot(*button, face);
    if(look.show)
        look.show(*button, face);
}

void ActivityButtons::SetTimeInfo()
{
    for(const auto &[type, button] : ActivityBtnDic)
    {
        const ActivityLook &look = *ActivityLook::Find(type);
        const ActivityBase *activity = ActivityBase::Find(type);
        // Skips the activities that have no text or tick to renew.
        if(!activity || (!look.time && !look.tick && !look.icon))
            continue;
        const ActivityFace face = activity->Face();
        // An end time takes precedence over the count. Without one, count 3 and limit 10 give
        // "3/10", and without a limit just "3".
        if(look.icon)
            button->SetTitle(face.endTime ? TimeLeft(face.endTime)
                             : face.limit ? Format("{0}/{1}", face.count, face.limit)
                                          : ToText(face.count));
        // `time` must name a text that exists on the button, since the result is used unchecked.
        if(look.time)
            button->Find<gui::Text>(look.time)->SetText(TimeLeft(face.endTime));
        if(look.tick)
            look.tick(*button, face);
    }
}

// ---- animations ----

void ActivityButtons::ShowRankChange(ActivityType type)
{
    using enum ActivityFace::UpdateType;
    const Button *button = GetButtonByType(type);
    const ActivityBase *activity = ActivityBase::Find(type);
    if(!button || !activity)
        return;
    const ActivityFace face = activity->Face();
    // Nothing plays without a rank of at least 1 or when the rank is unchanged, so below this line
    // anything but Up means down.
    if(face.rank < 1 || face.rankChange == Same)
        return;
    // A look whose activity reports rank changes must set rankIcon to an existing component.
    const gui::Component &icon = *button->Find<gui::Component>(ActivityLook::Find(type)->rankIcon);
    // The enum's value is the page number, so the controller's pages must follow the order of
    // UpdateType.
    icon.FindController("Ctrl_Change")->Select(int(face.rankChange));
    icon.FindTransition(face.rankChange == Up ? "Tr_ChangeUp" : "Tr_ChangeDown")->Play();
}

std::vector<gui::Transition *> ActivityButtons::Motions(const Button &button) const
{
    std::vector<gui::Transition *> motions;
    if(const ActivityLook *look = ActivityLook::Find(TypeOf(button)))
        for(const std::string_view path : look->motions)
        {
            // Splits "a.b.Tr_X" into the owner "a.b" and the transition "Tr_X". Without a dot the
            // button itself is the owner, and npos + 1 wraps to 0, so the whole path is the name.
            const std::size_t dot = path.rfind('.');
            const gui::Component *owner = dot == path.npos ? &button : button.Find<gui::Component>(path.substr(0, dot));
            motions.push_back(owner->FindTransition(path.substr(dot + 1)));
        }
    return motions;
}

void ActivityButtons::PlayActivityIconAni(Button &button)
{
    for(gui::Transition *motion : Motions(button))
        motion->Play();
}

Task<> ActivityButtons::ActivityIconAniCoroutine()
{
    co_await Seconds(GameConfig::IconAniWaitTime);
    for(;;)
    {
        // Collected anew each round, so that a changed layout is noticed. If it changes during a
        // round, the slots remain valid, and PlayActivityIconAni looks up the current activity.
        std::vector<Button *> shown;
        for(const Column *column : {&rightActivitiesButton, &leftActivitiesButton})
            std::copy_if(column->begin(), column->end(), std::back_inserter(shown),
                         [](Button *button) { return button->m_ActType.Page() > 0; });
        for(Button *button : shown)
        {
            co_await Seconds(GameConfig::IconAniBetweenTime);
            PlayActivityIconAni(*button);
        }
        // With no button shown, this is the loop's only pause. Without it the coroutine would
        // never give up control.
        co_await Seconds(GameConfig::IconAniPlayBetweenTime);
    }
}
