/*
 * Shows the level's HUD and passes the game's calls on to the helpers that draw it. OnOpen stores
 * the Look, builds the helpers in Parts, sets up the interface for the mode and only then
 * registers with the game controller; OnDisable undoes this in reverse. Most forwarding methods
 * use parts without a check, so they may be called only between these two. Titles, the entrance
 * and the combo plate are handled here directly.
 */
#include "ui/screens/level/GameStageUI_UIView.h"
#include "activities/daily/ActivityDailyChallengeNew.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/level/GuideOverlay.h"
#include "ui/screens/level/hud/HudClock.h"
#include "ui/screens/level/hud/HudEffects.h"
#include "ui/screens/level/hud/HudPrize.h"
#include "ui/screens/level/hud/HudProps.h"
#include "ui/screens/level/hud/HudSpace.h"
#include "ui/screens/level/hud/HudTargets.h"
#include <algorithm>
#include <optional>

using gui::Property;
using gui::Tween;

static const Screen<GameStageUI_UIView> screen(UISortingOrder::GameStageUI_UIView);

// Holds the helpers for one level, so that resetting a single pointer ends them all. The prize is
// optional and is added by InitUI, in normal mode only.
struct GameStageUI_UIView::Parts
{
    Parts(GuiGameStage::UI_GameStageUI &ui, const Look &look)
        : guides(ui), props(ui, look), clock(ui, look), targets(ui, look), effects(ui, look)
    {
    }

    GuideOverlay guides;
    HudProps props;
    HudClock clock;
    HudTargets targets;
    HudEffects effects;
    std::optional<HudPrize> prize;
};

GameStageUI_UIView::GameStageUI_UIView() = default;
// Defined here, where Parts is a complete type; destroying the pointer to it requires that.
GameStageUI_UIView::~GameStageUI_UIView() = default;

// ---- start of the level ----

void GameStageUI_UIView::OnOpen(const Look &shown)
{
    look = shown;
    // Look comes first, since Parts and InitUI read it, and SetHud last, so that the controller
    // gets a HUD whose helpers exist.
    parts = std::make_unique<Parts>(ui(), look);
    InitUI();
    GameEntry::GameController().SetHud(this);
}

void GameStageUI_UIView::OnDisable()
{
    // Unregistered before parts goes, or the controller could still call into helpers that are
    // destroyed.
    GameEntry::GameController().SetHud(nullptr);
    GameEntry::UIController().isRetrying = false;
    parts.reset();
}

void GameStageUI_UIView::InitUI()
{
    auto &hud = ui();
    hud.m_PauseBtn.OnClick([] {
        if(const auto *level = GameEntry::GameController().GetLevel(); level && !level->IsWon()) // a won level cannot be given up
            GameEntry::UIManager().OpenUI(UISortingOrder::PauseUIWin_UIView);
    });
    hud.m_LevelCom.OnClick([] { GameEntry::GameController().SkipGameLevel(); });
    hud.m_ComboCom.OnClick([this] { ToggleDebugInfo(); });
    // The plate takes taps only while a combo is shown in test mode; until then they should reach
    // the level sign.
    hud.m_ComboCom.SetTouchable(false);
    hud.m_ComboCom.SetVisible(look.mode == GameMode::normal);
    hud.m_LevelCom.m_LevelHard.Select(look.levelHard);

    // Normal mode is always plain and daily never; dungeon and instance are plain only with a drop
    // board.
    const bool isPlain = look.mode == GameMode::normal || (look.mode != GameMode::daily && look.isDropBoardMode);
    hud.m_IsDaily.Select(isPlain ? "normal" : "daily");
    switch(look.mode)
    {
    case GameMode::normal:
        // A level without such a reward leaves prize empty, which TweenStartUIPos checks.
        if(const RewardSetInfo *prize = GameEntry::GameController().GetDisposableLevelRewardInfo(0, true))
            parts->prize.emplace(hud, *prize);
        break;
    case GameMode::daily:
        hud.m_LevelCom.m_Rings.SetVisible(true);
        break;
    case GameMode::dungeon:
        InitUiLookType(look.lookType);
        break;
    case GameMode::instance:
        InitActInsUILookType(look.difficulty);
        break;
    }
}

void GameStageUI_UIView::InitUiLookType(int lookType)
{
    // Themes run from 1 to 5: 3 selects page "3" and the badge badges/dungeon_3, while 0 or 6
    // selects page "0" and shows no badge.
    if(lookType < 1 || lookType > 5) // there is no such theme
        return SelectLookType("0");
    SelectLookType(ToText(lookType));
    ui().m_DungeonBadge.SetUrl(Format("badges/dungeon_{0}", lookType));
    ui().m_DungeonBadge.SetVisible(true);
}

void GameStageUI_UIView::InitActInsUILookType(int difficulty)
{
    SelectLookType(difficulty > 0 ? "ActIns1" : "ActIns0");
    ui().m_ActInsBox.m_Difficulty.Select(difficulty > 0 ? "hard" : "normal");
    ui().m_ActInsBox.SetVisible(true);
}

void GameStageUI_UIView::SelectLookType(const std::string &page)
{
    auto &hud = ui();
    // Each of these objects has its own controller for the theme, so they must be switched
    // together or the HUD would mix two looks. An object that gets a themed look has to be added
    // here.
    for(gui::Controller *themed : {&hud.m_DailyTopBg.m_LookType, &hud.m_TargetEliminateCom.m_LookType, &hud.m_Prop1.m_LookType,
                                   &hud.m_Prop2.m_LookType, &hud.m_Prop3.m_LookType, &hud.m_Prop4.m_LookType, &hud.m_Prop5.m_LookType})
        themed->Select(page);
}

void GameStageUI_UIView::OnLanguage()
{
    auto &sign = ui().m_LevelCom;
    if(look.mode == GameMode::daily)
    {
        const std::string day = look.day == 1 ? GetLang("First day of a month") : ToText(look.day); // French "1er"
        sign.m_Title.SetText(
            Format(GetLang("Month {0} day {1}"), GetLang(ActivityDailyChallengeNew::GetMonthStringInGame(look.month)), day));
    }
    else
        sign.m_Title.SetText(Format(GetLang("Level {0}"), look.level));
    // Set for each level: 2 and above read "super hard", everything else "hard", whether or not
    // the tag is visible.
    sign.m_HardText.SetText(GetLang(look.levelHard > 1 ? "super hard" : "hard"));
}

// The counters slide in from above and the props from below. Collect targets are shown first.
void GameStageUI_UIView::TweenStartUIPos(std::function<void()> done)
{
    gui::Object &top = ui().m_Top, &props = ui().m_PropsGroup;
    // Present returns the delay in seconds, and both slides wait for it, so they stay in step.
    const float wait = parts->targets.Present();
    // Both groups are moved away at once, before the delay, so they are not seen during it. With
    // an adapterOffsetY of 40 the top starts at -340. The empty target below brings them back to
    // offset 0.
    top.Apply({.property = Property::Offset, .y = -300 - GameEntry::UIManager().adapterOffsetY});
    props.Apply({.property = Property::Offset, .y = 500});
    Tween(props, Property::Offset, {}).After(wait).In(0.5f);
    // Both slides have the same delay and length, so one callback is enough for the two. The check
    // of parts comes after done(), as the HUD may have been disabled by then, which empties it.
    Tween(top, Property::Offset, {}).After(wait).In(0.5f).Then([this, done = std::move(done)] {
        done();
        if(parts && parts->prize)
            parts->prize->Show();
    });
}

void GameStageUI_UIView::PlayWinStreakAnimation(int wins)
{
    ui().m_WinStreakCount.SetVar("count", wins);
    ui().m_WinStreakAnimation.Play();
}

bool GameStageUI_UIView::IsWinStreakAnimationPlay() const { return ui().m_WinStreakAnimation.Playing(); }

// ---- combo ----

void GameStageUI_UIView::ShowComboNumAni(int combo)
{
    // Combos 1 to 6 have a sound each, counted from combo1: combo 4 adds 3, and combo 9 is held at
    // 6 and adds 5. Values below 1 use the first. The SoundType values must therefore stay
    // consecutive.
    GameEntry::SoundComponent().PlaySound(SoundType(int(SoundType::combo1) + std::clamp(combo, 1, 6) - 1));
    auto &plate = ui().m_ComboCom;
    plate.SetTouchable(GameEntry::DataManager().GameConfigData.ClientTestMode());
    ui().m_LevelCom.m_LevelHard.Select("normal"); // its tag would be visible below the plate
    // Has to be read before the Stop below, which ends the hiding animation this asks about. A
    // plate that is fading out counts as not shown and plays its whole entrance.
    const bool isShown = plate.m_Plate.Alpha() > 0 && !plate.m_HideTr.Playing();
    plate.m_HideTr.Stop();
    plate.m_ComboNumCom.m_Num.SetText("x" + ToText(combo));
    plate.m_ShowTr.Play({.from = isShown ? 0.15f : 0}); // a plate that is already there only bounces
}

void GameStageUI_UIView::ShowCombo(float whole, float left)
{
    auto &bar = ui().m_ComboCom.m_CmoboProgress.m_progress;
    bar.SetMaximum(whole);
    bar.SetValue(left);
}

void GameStageUI_UIView::HideCombo()
{
    auto &plate = ui().m_ComboCom;
    plate.SetTouchable(false); // the title is below it
    plate.m_debugInfo.Select(0);
    // Brings back the tag that ShowComboNumAni has hidden.
    ui().m_LevelCom.m_LevelHard.Select(look.levelHard);
    plate.m_ShowTr.Stop();
    // Repeated calls neither restart a running fade nor play one for a plate that is already
    // invisible.
    if(plate.m_Plate.Alpha() > 0 && !plate.m_HideTr.Playing())
        plate.m_HideTr.Play();
}

// For developers: explains the difficulty of the level.
void GameStageUI_UIView::ToggleDebugInfo()
{
    auto &plate = ui().m_ComboCom;
    // Flips between pages 0 and 1; HideCombo puts it back to 0.
    plate.m_debugInfo.Select(1 - plate.m_debugInfo.Page());
    plate.m_LevelDebugInfo.SetText(GameEntry::DataManager().LevelData.GetDebuInfo());
}

// ---- forwarded to other classes ----

GuideDisplay &GameStageUI_UIView::GetGuideDisplay() { return parts->guides; }

// Reads the configuration only, so unlike its neighbours it does not need parts.
int GameStageUI_UIView::GetPropCost(PropType prop) { return GameEntry::DataManager().GameConfigData.GetPropCost(prop); }
void GameStageUI_UIView::RefreshProp() { parts->props.RefreshProp(); }
// The position is passed on as it is, whereas the methods with a pixel argument convert theirs
// with FromPixel first.
void GameStageUI_UIView::FlyToButton(PropType prop, Vec2 from) { parts->props.FlyToButton(prop, from); }
// Calls the helper's handler directly, without a tap on the button.
void GameStageUI_UIView::EditorUseTipProp() { parts->props.OnPropClick(PropType::Tip); }

void GameStageUI_UIView::RefreshTimeCom(float left) { parts->clock.RefreshTimeCom(left); }
void GameStageUI_UIView::PlayAddTimeAnimation(Vec2 pixel, float seconds)
{
    parts->clock.PlayAddTimeAnimation(FromPixel(ui(), pixel), seconds);
}
void GameStageUI_UIView::PlayTimeAddAnimation(int bonus) { parts->clock.PlayTimeAddAnimation(bonus); }
void GameStageUI_UIView::PlayFrostAnimation(float seconds) { parts->clock.PlayFrostAnimation(seconds); }
void GameStageUI_UIView::StopFrostAnimation() { parts->clock.StopFrostAnimation(); }
bool GameStageUI_UIView::IsGameFrozenPlaying() const { return parts->clock.IsGameFrozenPlaying(); }
void GameStageUI_UIView::PlayStopWatchAnimation(float seconds) { parts->clock.PlayStopWatchAnimation(seconds); }
void GameStageUI_UIView::SetFrostPaused(bool paused) { parts->clock.SetPaused(paused); }

void GameStageUI_UIView::RefreshProgressBar(int left) { parts->targets.RefreshProgressBar(left); }
void GameStageUI_UIView::InitConveyorTargetUI(const std::vector<Target> &targets) { parts->targets.InitConveyorTargetUI(targets); }
void GameStageUI_UIView::RefreshConveyorTarget(int target, int left) { parts->targets.RefreshConveyorTarget(target, left); }
void GameStageUI_UIView::PlayClearConveyorAnimation(Vec2 pixel) { parts->targets.PlayClearConveyorAnimation(FromPixel(ui(), pixel)); }

void GameStageUI_UIView::PlayConveyorEliminateAnimation(Vec2 pixel, int target, int left)
{
    parts->targets.PlayConveyorEliminateAnimation(FromPixel(ui(), pixel), target, left);
}

void GameStageUI_UIView::PlayTargetCollectAnimation(int target, Vec2 lock)
{
    // Only the lock's position is converted; the place of the target comes from the targets helper
    // and is handed over unchanged.
    parts->effects.PlayTargetCollectAnimation(parts->targets.PlaceOf(target), FromPixel(ui(), lock));
}

void GameStageUI_UIView::PlayEliminateAnimation(Vec2 pixel)
{
    // Two helpers take part: one plays the effect at the converted position, the other animates
    // the targets' side.
    parts->effects.PlayEliminateAnimation(FromPixel(ui(), pixel));
    parts->targets.PlayShopingCarAnimation();
}

void GameStageUI_UIView::PlayAddStarAnimation(Vec2 pixel, int combo, int stars)
{
    parts->effects.PlayAddStarAnimation(FromPixel(ui(), pixel), combo, stars);
}

void GameStageUI_UIView::PlayGoldAnimation(Vec2 pixel, int count, bool isIce)
{
    parts->effects.PlayGoldAnimation(FromPixel(ui(), pixel), count, isIce);
}

void GameStageUI_UIView::PlayBombExplode(Vec2 pixel) { parts->effects.PlayBombExplode(FromPixel(ui(), pixel)); }
void GameStageUI_UIView::PlayRevertAnimation(Vec2 pixel) { parts->effects.PlayRevertAnimation(FromPixel(ui(), pixel)); }
void GameStageUI_UIView::PlayBreakBoardAnimation(Vec2 pixel) { parts->effects.PlayBreakBoardAnimation(FromPixel(ui(), pixel)); }
void GameStageUI_UIView::PlayStartAddOneZoneAnimation(Vec2 pixel) { parts->effects.PlayStartAddOneZoneAnimation(FromPixel(ui(), pixel)); }
