/*
 * Holds three windows that share no state, each registered with its own Screen object. The preview
 * shows the unlock level and the time, and its start button swaps it for another window. The
 * firework is driven by its own timeline: hooks along it start one effect each through PlayEff,
 * and the end of the timeline closes the window.
 */
#include "activities/core/ActivityManager.h"
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityTreasureHunting/UI_PreviewTreasureHuntingUI.h"
#include "ui/GuiActivityTreasureHunting/UI_TreasureHuntingDescriptionUI.h"
#include "ui/GuiActivityTreasureHunting/UI_TreasureHuntingEffUI.h"
#include "ui/screens/activities/treasure_hunting/TreasureHuntingUI_UIView.h"
#include "ui/screens/common/TimeLeft.h"

// The small screens of the dig: rules, preview and firework.

using namespace GuiActivityTreasureHunting;

namespace
{
// Adds nothing to ScreenOf; the type is there so that Screen can register the layout under its
// sorting order.
class TreasureHuntingDescriptionUI_UIView final : public ScreenOf<UI_TreasureHuntingDescriptionUI>
{
};

// Tells a player below the unlock level when the dig opens, and leads to the next level.
class PreviewTreasureHuntingUI_UIView final : public ScreenOf<UI_PreviewTreasureHuntingUI>
{
public:
    void OnOpen()
    {
        ui().m_PreviewCom.m_Btn_Close.OnClick([this] { Close(); });
        ui().m_PreviewCom.m_Btn_Start.OnClick([this] {
            // After Close the handler uses no member of this screen, so it does not matter when
            // the screen is destroyed.
            Close();
            GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
        });
        // Fills in the time at once instead of leaving it blank until the next tick.
        UpdateBySecond();
    }

private:
    void OnLanguage() override
    {
        const int level = GameEntry::ActivityManager().GetActivityUnlockLevel(ActivityType::TreasureHunting);
        ui().m_PreviewCom.m_Text_TipPreview.SetText(Format(GetLang("Dig for gems from level {0} on"), level));
    }
    void UpdateBySecond() override
    {
        const std::int64_t end = GameEntry::DataManager().Get<ActivityTreasureHunting>().ActivityEndTime;
        ui().m_PreviewCom.m_TimeText.SetTitle(TimeLeft(end));
    }
};

// The firework after the last round. It closes itself.
class TreasureHuntingEffUI_UIView final : public ScreenOf<UI_TreasureHuntingEffUI>
{
public:
    Task<> OnOpen(Vec2 start); // on the stage

private:
    void PlayEff(int number);
};
}

static const Screen<TreasureHuntingDescriptionUI_UIView> rules(UISortingOrder::TreasureHuntingDescriptionUI_UIView);
static const Screen<PreviewTreasureHuntingUI_UIView> preview(UISortingOrder::PreviewTreasureHuntingUI_UIView);
static const Screen<TreasureHuntingEffUI_UIView> firework(UISortingOrder::TreasureHuntingEffUI_UIView);

// The length of this table sets the number of hooks. Entry 0 serves hook EffEnd1 and holder Eff1,
// entry 6 serves EffEnd7 and Eff7, so a new entry needs both in the layout.
static constexpr struct
{
    const char *effect;
    float scale; // 0: its own
} fireworks[] = {{"FireworksEff", 50}, {"FireworksEff", 40}, {"FireworksEff", 70}, {"Fireworks2Eff", 0},
                 {"FireworksEff", 0},  {"Fireworks2Eff", 0}, {"Fireworks2Eff", 0}};

Task<> TreasureHuntingEffUI_UIView::OnOpen(Vec2 start)
{
    GameEntry::SoundComponent().PlaySound(SoundType::levelsuccess);
    gui::PlayEffect(ui().m_TopEff, "GameWinRibbonEff");
    // Both points are converted to this window's coordinates before subtracting. A start at (300,
    // 900) and a rocket at (200, 500) give an offset of (100, 400).
    const Vec2 offset = ui().FromStage(start) - ui().FromStage(ui().m_Rocket.Center());
    ui().m_Play.SetStart("EffStart1", {.x = offset.x, .y = offset.y});
    // The hooks have to be set before Played starts the timeline that calls them.
    for(int number = 1; number <= int(std::size(fireworks)); ++number)
        ui().m_Play.SetHook(Format("EffEnd{0}", number), [this, number] { PlayEff(number); });
    co_await ui().m_Play.Played();
    Close();
}

void TreasureHuntingEffUI_UIView::PlayEff(int number)
{
    Effect &effect = gui::PlayEffect(*ui().Find(Format("Eff{0}", number)), fireworks[number - 1].effect).effect;
    if(fireworks[number - 1].scale > 0)
        effect.scale = fireworks[number - 1].scale;
    effect.Play();
    // Only the third effect brings up the dig's end text. If the dig is no longer showing, the
    // pointer is null and nothing happens. The cast relies on this sorting order being registered
    // for TreasureHuntingUI_UIView.
    if(BaseUIView *dig = number == 3 ? GameEntry::UIManager().GetShowingUI(UISortingOrder::TreasureHuntingUI_UIView) : nullptr)
        static_cast<TreasureHuntingUI_UIView *>(dig)->Tr_appear();
}
