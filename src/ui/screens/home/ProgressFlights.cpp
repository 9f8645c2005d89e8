#include "ui/screens/home/ProgressFlights.h"
#include "activities/core/ActivityBase.h"
#include "data/config/ConfigManager.h"
#include "data/tables/Activity_StreakRankConfigInfo.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/home/ActivityButtons.h"
#include <algorithm>

using Button = ActivityButtons::Button;

// ---- additional animations ----

static void Nothing(Button &) {}
static void Pulse(Button &button) { button.m_Ef_Scale.Play(); }
static void SpeedUp(Button &button) { button.m_Ef_SpeedUp.Play(); }

static void Overtake(Button &button)
{
    GameEntry::Event().Fire(RaceUpdateRankEventArg());
    button.m_RaceIcon.m_Ef_SpeedUp.Play();
}

static std::string StreakValue(int wins)
{
    const Activity_StreakRankConfigInfo *config = GameEntry::ConfigManager().activity_StreakRankConfigInfoDic->Find(1);
    if(!config || config->StreakValue.empty())
        return "";
    return Format("x{0}", config->StreakValue[std::size_t(std::clamp(wins, 0, int(config->StreakValue.size()) - 1))]);
}

// Changes the displayed value of a win from the old streak to the new one. At the maximum it stays the same.
static Task<> ShowStreakValue(Button &button, ButtonProgress progress)
{
    auto &icon = button.m_StreakRankIcon;
    const int wins = progress.streakNow;
    icon.m_Text_StreakValue.SetText(StreakValue(progress.streakBefore));
    icon.m_Tr_StreakValue.SetHook("HookValueScale", [&icon, wins] {
        if(wins <= 4)
            icon.m_Tr_StreakValueScale.Play();
    });
    icon.m_Tr_StreakValueScale.SetHook("HookChangeColor", [&icon, wins] {
        icon.m_Text_StreakValue.SetText(StreakValue(wins));
        icon.m_Ctrl_Win.Select(wins < 1 ? 1 : 0);
    });
    return icon.m_Tr_StreakValue.Played();
}

// ---- flights ----

namespace
{
struct Flight
{
    ActivityType type;
    int collectType; // page with the picture of the flying item
    bool mirrored;   // for the left column, so that it faces its direction
    bool awaited;
    bool redrawn;     // the button is refreshed from the activity's face on landing
    bool alwaysSaves; // saves the earned progress even without a button; the others keep it until it can be shown
    void (*landed)(Button &);
    Task<> (*meanwhile)(Button &, ButtonProgress) = nullptr;
};
}

// clang-format off
static constexpr Flight flights[] = {
    //                                   page mirrored awaited redrawn alwaysSaves
    {ActivityType::StarChest,            0,   false,   true,   false,  false,       Pulse},
    {ActivityType::BattlePass,           4,   false,   true,   true,   true,        Pulse},
    {ActivityType::LittlePig,            2,   false,   false,  true,   true,        Pulse},
    {ActivityType::Race,                 1,   false,   true,   false,  false,       Overtake},
    {ActivityType::ActivityTeamShopping, 7,   true,    true,   false,  false,       Nothing},
    {ActivityType::ActivityModeRace,     3,   true,    true,   false,  false,       SpeedUp},
    {ActivityType::DayOfWeek,            2,   false,   true,   false,  false,       Pulse},
    {ActivityType::ActivityStreakClimb,  6,   false,   true,   true,   false,       Pulse},
    {ActivityType::StreakRank,           5,   false,   true,   false,  false,       Nothing, ShowStreakValue},
    {ActivityType::TreasureHunting,      8,   false,   false,  true,   false,       Pulse},
    {ActivityType::ActivityInstance,     9,   true,    true,   true,   true,        Pulse},
};
// clang-format on

// The animation belongs to the button, so it also ends correctly if the queue is stopped.
static gui::Transition &Jump(const Flight &flight, ActivityButtons &buttons, Button &button, const ButtonProgress &progress)
{
    const bool onTheRight = buttons.GetLeftOrRightByActivityType(flight.type) == 1;
    auto &item = button.m_Com_Collection;
    item.m_collectType.Select(flight.collectType);
    if(!progress.icon.empty())
        item.m_icon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, progress.icon));
    item.m_icon.SetScale({flight.mirrored && !onTheRight ? -1.f : 1.f, 1});
    item.m_title.SetText(Format("+{0}", progress.count));
    gui::Transition &jump = onTheRight ? button.m_Ef_ItemJumpLeft : button.m_Ef_ItemJump;
    jump.Play([&flight, &buttons, &button] {
        GameEntry::SoundComponent().PlaySound(SoundType::get_star);
        for(const Vec2 corner : {Vec2{-50, -50}, Vec2{50, -50}, Vec2{-50, 50}, Vec2{50, 50}})
            if(button.OnScreen())
                GameEntry::AnimationController().sky.Burst("CoinFX", button.m_PrefabPivot.Center() + corner);
        if(ActivityBase *activity = ActivityBase::Find(flight.type))
            activity->OnButtonProgressLanded();
        if(flight.redrawn)
            buttons.UpdateActivityUI(flight.type);
        flight.landed(button);
    });
    return jump;
}

Task<> FlyProgressToButtons(ActivityButtons &buttons, int starChestCnt)
{
    std::vector<Task<>> awaited;
    for(const Flight &flight : flights)
    {
        Button *button = buttons.GetButtonByType(flight.type);
        ActivityBase *activity = ActivityBase::Find(flight.type);
        const bool shows = std::count(buttons.currentActivities.begin(), buttons.currentActivities.end(), flight.type);
        if(!activity || !shows || (!button && !flight.alwaysSaves))
            continue;
        ButtonProgress progress;
        if(flight.type == ActivityType::StarChest)
            progress.count = starChestCnt;
        else
            progress = activity->TakeButtonProgress();
        if(!button || progress.count < 1)
            continue;
        const gui::Transition &jump = Jump(flight, buttons, *button, progress);
        if(flight.awaited)
            awaited.push_back(Until([&jump] { return !jump.Playing(); }));
        if(flight.meanwhile)
            awaited.push_back(flight.meanwhile(*button, progress));
    }
    for(const Task<> &one : awaited)
        co_await one;
}
