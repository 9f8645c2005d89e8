#include "ui/screens/home/ProgressFlights.h"
#include "data/ActivityAnswers.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/tables/Activity_StreakRankConfigInfo.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/SoundComponent.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/home/ActivityButtons.h"
#include <algorithm>

using Button = ActivityButtons::Button;

// ---- what a button does besides ----

static void Pulse(Button &button, const ButtonProgress &) { button.m_Ef_Scale.Play(); }
static void Nothing(Button &, const ButtonProgress &) {}
static void SpeedUp(Button &button, const ButtonProgress &) { button.m_Ef_SpeedUp.Play(); }

static void Overtake(Button &button, const ButtonProgress &progress)
{
    GameEntry::Event().Fire(RaceUpdateRankEventArg());
    SpeedUp(button, progress);
}

static void Climb(Button &button, const ButtonProgress &progress)
{
    Pulse(button, progress);
    if(auto *floor = button.Find<gui::Text>("StreakClimbIcon.Jewel.Text_Index"))
        floor->SetText(ToText(progress.streakNow));
}

static std::string StreakValue(int wins)
{
    const Activity_StreakRankConfigInfo *config = GameEntry::ConfigManager().activity_StreakRankConfigInfoDic->Find(1);
    if(!config || config->StreakValue.empty())
        return "";
    return Format("x{0}", config->StreakValue[std::size_t(std::clamp(wins, 0, int(config->StreakValue.size()) - 1))]);
}

// What a win counted before the level, turning into what it counts now; at the top it stays.
static Task<> ShowStreakValue(Button &button, ButtonProgress progress)
{
    const auto *icon = button.Find<gui::Component>("StreakRankIcon");
    if(!icon)
        co_return;
    gui::Text &value = *icon->Find<gui::Text>("Text_StreakValue");
    gui::Transition &show = *icon->FindTransition("Tr_StreakValue"), &change = *icon->FindTransition("Tr_StreakValueScale");
    const int wins = progress.streakNow;
    value.SetText(StreakValue(progress.streakBefore));
    show.SetHook("HookValueScale", [&change, wins] {
        if(wins <= 4)
            change.Play();
    });
    change.SetHook("HookChangeColor", [icon, &value, wins] {
        value.SetText(StreakValue(wins));
        icon->FindController("Ctrl_Win")->Select(wins < 1 ? 1 : 0);
    });
    co_await show.Played();
}

// ---- who gets what ----

namespace
{
struct Flight
{
    ActivityType type;
    int collectType; // the picture of what jumps
    bool mirrored;   // in the left column, so that it looks where it goes
    bool awaited;
    void (*landed)(Button &, const ButtonProgress &);
    Task<> (*meanwhile)(Button &, ButtonProgress) = nullptr;
};
}

// clang-format off
static constexpr Flight flights[] = {
    {ActivityType::StarChest,            0, false, true,  Pulse},
    {ActivityType::BattlePass,           4, false, true,  Pulse},
    {ActivityType::LittlePig,            2, false, false, Pulse},
    {ActivityType::Race,                 1, false, true,  Overtake},
    {ActivityType::ActivityTeamShopping, 7, true,  true,  Nothing},
    {ActivityType::ActivityModeRace,     3, true,  true,  SpeedUp},
    {ActivityType::DayOfWeek,            2, false, true,  Pulse},
    {ActivityType::ActivityStreakClimb,  6, false, true,  Climb},
    {ActivityType::StreakRank,           5, false, true,  Nothing, ShowStreakValue},
    {ActivityType::TreasureHunting,      8, false, false, Pulse},
    {ActivityType::ActivityInstance,     9, true,  true,  Pulse},
};
// clang-format on

// The jump belongs to the button: it lands also when the queue is stopped meanwhile.
static gui::Transition &Jump(const Flight &flight, Button &button, bool onTheRight, const ButtonProgress &progress)
{
    auto &item = button.m_Com_Collection;
    item.m_collectType.Select(flight.collectType);
    if(!progress.icon.empty())
        item.m_icon.SetUrl(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, progress.icon));
    item.m_icon.SetScale({flight.mirrored && !onTheRight ? -1.f : 1.f, 1});
    item.m_title.SetVar("count", progress.count);
    gui::Transition &jump = onTheRight ? button.m_Ef_ItemJumpLeft : button.m_Ef_ItemJump;
    jump.Play([&flight, &button, progress] {
        GameEntry::SoundComponent().PlaySound(SoundType::get_star);
        for(const Vec2 corner : {Vec2{-50, -50}, Vec2{50, -50}, Vec2{-50, 50}, Vec2{50, 50}})
            if(button.OnScreen())
                GameEntry::AnimationController().sky.Burst("CoinFX", button.m_PrefabPivot.Center() + corner);
        flight.landed(button, progress);
        GameEntry::DataManager().activities->OnButtonProgressLanded(flight.type);
    });
    return jump;
}

Task<> FlyProgressToButtons(ActivityButtons &buttons, int starChestCnt)
{
    std::vector<Task<>> awaited;
    for(const Flight &flight : flights)
    {
        Button *button = buttons.GetButtonByType(flight.type);
        if(!button)
            continue;
        ButtonProgress progress;
        if(flight.type == ActivityType::StarChest)
            progress.count = starChestCnt;
        else
            progress = GameEntry::DataManager().activities->TakeButtonProgress(flight.type);
        if(progress.count < 1)
            continue;
        const gui::Transition &jump = Jump(flight, *button, buttons.GetLeftOrRightByActivityType(flight.type) == 1, progress);
        if(flight.awaited)
            awaited.push_back(Until([&jump] { return !jump.Playing(); }));
        if(flight.meanwhile)
            awaited.push_back(flight.meanwhile(*button, progress));
    }
    for(const Task<> &one : awaited)
        co_await one;
}
