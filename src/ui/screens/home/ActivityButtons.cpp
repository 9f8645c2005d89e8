#include "ui/screens/home/ActivityButtons.h"
#include "activities/Activity.h"
#include "activities/ActivityLoopChest.h"
#include "activities/ActivityManager.h"
#include "activities/ActivityTurnTable.h"
#include "activities/ActivityWatchAds.h"
#include "data/ConfigManager.h"
#include "data/GameConfig.h"
#include "data/tables/Activity_UIPositionInfo.h"
#include "engine/base/Log.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include <algorithm>

namespace
{
// What is behind a button, and how its picture moves. An activity that gets one adds its row.
struct Look
{
    ActivityType type;
    UISortingOrder screen;
    std::vector<std::string> motions;
};
}

static const std::vector<Look> looks = {
    {ActivityType::StarChest, UISortingOrder::StarChestUIWin_UIView, {"StarChestIcon.Ef_Chest"}},
    {ActivityType::LevelChect, UISortingOrder::LevelChestUIWin_UIView, {"LevelChestIcon.Ef_Chest"}},
    {ActivityType::ActivityTurnTable, UISortingOrder::ActivityTurnTableUI_UIView, {"TurnTableIcon.Ef_Rotate"}},
    {ActivityType::ActivityWatchAds, UISortingOrder::WatchAdsWin_UIView, {}},
};

static const Look *FindLook(ActivityType type)
{
    const auto look = std::find_if(looks.begin(), looks.end(), [type](const Look &one) { return one.type == type; });
    return look == looks.end() ? nullptr : &*look;
}

ActivityButtons::ActivityButtons(GuiGameStage::UI_HomeUI &page)
    : page(page), left{&page.m_ActivitySlot00, &page.m_ActivitySlot01, &page.m_ActivitySlot02, &page.m_ActivitySlot03,
                       &page.m_ActivitySlot04, &page.m_ActivitySlot05, &page.m_ActivitySlot06},
      right{&page.m_ActivitySlot10, &page.m_ActivitySlot11, &page.m_ActivitySlot12, &page.m_ActivitySlot13,
            &page.m_ActivitySlot14, &page.m_ActivitySlot15, &page.m_ActivitySlot16},
      top(left[0]->Y())
{
    for(const Column &column : {left, right})
        for(Button *button : column)
            button->OnClick([button] { OpenActivityUIByType(ActivityType(button->m_ActType.Page())); });
}

// ---- who stands where ----

// By rank. Those of equal rank end up as this very exchange leaves them, and players know them there.
static void SortByRank(std::vector<ActivityType> &types)
{
    const auto rank = [](ActivityType type) { return GameEntry::ConfigManager().activity_UIPositionInfoDic[int(type)].Rank; };
    for(std::size_t i = 0; i < types.size(); ++i)
        for(std::size_t j = i + 1; j < types.size(); ++j)
            if(rank(types[j]) < rank(types[i]))
                std::swap(types[i], types[j]);
}

void ActivityButtons::GetLeftAndRightActivities(Types &leftTypes, Types &rightTypes)
{
    for(const ActivityType type : Activity::GetCurrentActivities())
    {
        const auto *place = GameEntry::ConfigManager().activity_UIPositionInfoDic->Find(int(type));
        if(!place || !GameEntry::ActivityManager().IsPreviewLevelUnlocked(type))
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
    ActivityBtnDic.clear();
    Fill(left, leftTypes, "左侧按钮超出数量限制");
    Fill(right, rightTypes, "右侧按钮超出数量限制");
    SetActivityBtnScale(int(std::max(leftTypes.size(), rightTypes.size())));
}

void ActivityButtons::Fill(const Column &column, const Types &types, const char *warning)
{
    if(types.size() > column.size())
        Log::Warning("{0}", warning);
    for(std::size_t i = 0; i < column.size(); ++i)
    {
        const ActivityType type = i < types.size() ? types[i] : ActivityType::Null;
        column[i]->m_ActType.Select(int(type));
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

void ActivityButtons::InitActivitiesButtonLockLanguage()
{
    for(const auto &[type, button] : ActivityBtnDic)
        SetActivitiesButtonIsUnlock(*button, type);
}

// All of them fit above the start button.
void ActivityButtons::SetActivityBtnScale(int count)
{
    static constexpr float gap = 125;
    count = std::clamp(count, 1, int(left.size()));
    const float height = left[0]->Height();
    const float available = page.m_Main.Y() - top, needed = height * float(count) + gap * float(count - 1);
    const float scale = std::clamp(available / needed, 0.f, 1.f);
    for(const Column &column : {left, right})
        for(std::size_t i = 0; i < column.size(); ++i)
        {
            column[i]->SetScale(scale);
            column[i]->SetY(top + scale * (height + gap) * float(i));
        }
}

ActivityButtons::Button *ActivityButtons::GetButtonByType(ActivityType type) const
{
    const auto button = ActivityBtnDic.find(type);
    return button == ActivityBtnDic.end() ? nullptr : button->second;
}

int ActivityButtons::GetLeftOrRightByActivityType(ActivityType type) const
{
    const Button *button = GetButtonByType(type);
    return !button ? -1 : std::count(right.begin(), right.end(), button) ? 1 : 0;
}

// ---- what they show ----

gui::ProgressBar *ActivityButtons::GetBar(Button &button, ActivityType type)
{
    return type == ActivityType::StarChest ? &button.m_StarChestPB : type == ActivityType::LevelChect ? &button.m_LevelChestPB : nullptr;
}

void ActivityButtons::UpdateActivitiesUIByShowingData()
{
    for(const auto &[type, button] : ActivityBtnDic)
        if(gui::ProgressBar *bar = GetBar(*button, type))
        {
            const auto &chest = type == ActivityType::StarChest
                                    ? static_cast<ActivityLoopChest &>(GameEntry::DataManager().Get<ActivityStarChest>())
                                    : GameEntry::DataManager().Get<ActivityLevelChest>();
            bar->SetMaximum(float(chest.GetMaxCntByID(chest.ShowingChestID)));
            bar->SetValue(float(chest.ShowingProgress));
            PlayActivityIconAni(*button, false);
        }
        else if(type == ActivityType::ActivityWatchAds)
        {
            const auto &stairs = GameEntry::DataManager().Get<ActivityWatchAds>();
            button->m_Text_Progress.SetText(Format("{0}/{1}", stairs.watchProgress(), stairs.DailyMax()));
            button->m_Text_InWatchAds.SetText(
                TimeComponent::GetTimeStringLimitTime(double(TimeComponent::GetTimeStampOfNextDay() - TimeComponent::Ts())));
        }
        else if(type == ActivityType::ActivityTurnTable)
        {
            const auto &wheel = GameEntry::DataManager().Get<ActivityTurnTable>();
            button->m_Text_TurnTable.SetText(Format("{0}/{1}", std::max(0, wheel.DrawLimitCnt() - wheel.TryCnt()), wheel.DrawLimitCnt()));
        }
}

void ActivityButtons::OpenActivityUIByType(ActivityType type)
{
    if(const Look *look = FindLook(type))
        GameEntry::UIManager().OpenUI(look->screen);
}

// ---- motion ----

void ActivityButtons::PlayActivityIconAni(Button &button, bool play)
{
    const Look *look = FindLook(ActivityType(button.m_ActType.Page()));
    if(!look)
        return;
    for(const std::string &motion : look->motions)
    {
        const std::size_t dot = motion.rfind('.');
        const auto *owner = dot == std::string::npos ? &button : button.Find<gui::Component>(motion.substr(0, dot));
        gui::Transition *transition = owner ? owner->FindTransition(motion.substr(dot + 1)) : nullptr;
        if(transition && play)
            transition->Play();
        else if(transition)
            transition->Stop();
    }
}

Task<> ActivityButtons::ActivityIconAniCoroutine()
{
    co_await Seconds(GameConfig::IconAniWaitTime);
    for(;;)
    {
        std::vector<Button *> shown;
        for(const Column *column : {&right, &left})
            std::copy_if(column->begin(), column->end(), std::back_inserter(shown),
                         [](Button *button) { return button->m_ActType.Page() > 0; });
        for(Button *button : shown)
        {
            co_await Seconds(GameConfig::IconAniBetweenTime);
            PlayActivityIconAni(*button, true);
        }
        co_await Seconds(GameConfig::IconAniPlayBetweenTime);
    }
}
