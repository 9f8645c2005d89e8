#include "ui/screens/level/GameStageUI_UIView.h"
#include "data/ClassifyData.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/LevelData.h"
#include "data/PlayerGameData.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "game/GameController.h"
#include "platform/AnalysisHelper.h"
#include <algorithm>
#include <cmath>

using gui::Ease;
using gui::Property;
using gui::Tween;

static const Screen<GameStageUI_UIView> screen(UISortingOrder::GameStageUI_UIView);

std::array<GameStageUI_UIView::PropButton, 5> GameStageUI_UIView::Props() const
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    return {{{PropType::AddOneTile, ui().m_Prop5, config.AddOneZoneLevel},
             {PropType::Tip, ui().m_Prop1, config.TipLevel},
             {PropType::Revert, ui().m_Prop2, config.RetreatLevel},
             {PropType::Refresh, ui().m_Prop3, config.RemapLevel},
             {PropType::StopTime, ui().m_Prop4, config.FreezeLevel}}};
}

void GameStageUI_UIView::OnOpen()
{
    GameEntry::GameController().SetHud(this);
    ui().m_PauseBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::PauseUIWin_UIView); });
    for(const PropButton &prop : Props())
        prop.button.OnClick([this, type = prop.prop] { UseProp(type); });
}

void GameStageUI_UIView::OnDisable() { GameEntry::GameController().SetHud(nullptr); }

// ---- the level begins ----

void GameStageUI_UIView::InitUI(const Look &shown)
{
    look = shown;
    shownSeconds = -1;
    auto &screen = ui();
    screen.m_LevelCom.m_Title.SetText(Format("{0} {1}", GetLang("Level"), look.level));
    screen.m_LevelCom.m_LevelHard.Select(std::clamp(look.levelHard, 0, 2));
    screen.m_LevelCom.m_HardText.SetText(GetLang(look.levelHard > 1 ? "Super hard" : "Hard"));
    screen.m_IsDaily.Select(look.isDaily ? "daily" : "normal");
    screen.m_TimeCom.SetVisible(look.time > 0);
    screen.m_TargetCom.SetVisible(look.gold > 0);
    screen.m_TargetCom.m_Title.SetText("0");
    screen.m_StarCom.SetVisible(!look.isDaily);
    screen.m_StarCom.m_Title.SetText("0");
    screen.m_GameStageProgressBar.SetLimits(0, float(std::max(1, look.goods)));
    screen.m_GameStageProgressBar.SetValue(0);
    RefreshTimeCom(look.time);
    RefreshProp();
}

// The counters come from above and the props from below.
void GameStageUI_UIView::TweenStartUIPos(std::function<void()> done)
{
    gui::Object &top = ui().m_Top, &props = ui().m_PropsGroup;
    const float above = top.Y(), below = props.Y();
    top.SetY(above - 300);
    props.SetY(below + 500);
    Tween(top, Property::Y, {.x = above}).In(0.5f);
    Tween(props, Property::Y, {.x = below}).In(0.5f).Then(std::move(done));
}

// ---- counters ----

void GameStageUI_UIView::RefreshProgressBar(int left)
{
    auto &bar = ui().m_GameStageProgressBar;
    bar.TweenValue(float(look.goods - left), 0.25f);
    bar.m_t0.Play();
}

void GameStageUI_UIView::RefreshTimeCom(float left)
{
    const int seconds = int(std::ceil(left));
    if(seconds == shownSeconds || look.time <= 0)
        return;
    shownSeconds = seconds;
    const auto two = [](int number) { return (number < 10 ? "0" : "") + ToText(number); };
    auto &clock = ui().m_TimeCom;
    clock.m_Title.SetText(two(seconds / 60) + ":" + two(seconds % 60));
    const bool hurry = seconds < 31;
    if(clock.m_Look.PageName() != "frozen")
        clock.m_Look.Select(hurry ? "hurry" : "running");
    if(hurry != ui().m_CountTime.Visible())
    {
        ui().m_CountTime.SetVisible(hurry);
        if(hurry)
            Tween(ui().m_CountTime, Property::Alpha, {.x = 0.2f}).From({.x = 1}).In(0.5f, Ease::SineInOut).Repeat(-1, true);
    }
}

Vec2 GameStageUI_UIView::FromPixel(Vec2 pixel) const
{
    const gui::Stage &stage = gui::Stage::Current();
    return {pixel.x / stage.PixelsPerUnit(), stage.Size().y - pixel.y / stage.PixelsPerUnit()};
}

// A picture on its way to a counter, which hops when it lands.
void GameStageUI_UIView::Fly(const char *picture, Vec2 from, const gui::Object &to, std::function<void()> landed)
{
    auto &flying = ui().AddNew(std::make_unique<gui::Image>(picture));
    flying.SetTouchable(false);
    flying.SetSize({90, 90});
    flying.SetPivot({0.5f, 0.5f}, true);
    flying.SetPosition(ui().FromStage(from));
    Tween(flying, Property::Scale, {.x = 1, .y = 1}).From({.x = 0.3f, .y = 0.3f}).In(0.2f, Ease::BackOut);
    Tween(flying, Property::Position, {.x = ui().FromStage(to.Center()).x, .y = ui().FromStage(to.Center()).y})
        .After(0.15f)
        .In(0.45f, Ease::QuadIn)
        .Then([picture = Weak<gui::Object>(flying), landed = std::move(landed)] {
            if(picture)
                picture->RemoveFromParent();
            landed();
        });
}

void GameStageUI_UIView::PlayEliminateAnimation(Vec2) {}

void GameStageUI_UIView::PlayAddStarAnimation(Vec2 pixel, int, int stars)
{
    auto &counter = ui().m_StarCom;
    Fly("star", FromPixel(pixel), counter.m_TargetLoader, [&counter, stars] {
        counter.m_Title.SetText(ToText(stars));
        Tween(counter.m_TargetLoader, Property::Scale, {.x = 1, .y = 1}).From({.x = 1.25f, .y = 1.25f}).In(0.2f);
    });
}

void GameStageUI_UIView::PlayGoldAnimation(Vec2 pixel, int count, bool)
{
    if(count <= 0)
        return;
    auto &counter = ui().m_TargetCom;
    GameEntry::SoundComponent().PlaySound(SoundType::gold);
    Fly("coin", FromPixel(pixel), counter.m_TargetLoader, [&counter, count] {
        counter.m_Title.SetText(ToText(count));
        counter.m_t0.Play();
    });
}

void GameStageUI_UIView::ShowComboNumAni(int combo)
{
    static constexpr int sounds = int(SoundType::combo6) - int(SoundType::combo1);
    if(combo < 2)
        return;
    GameEntry::SoundComponent().PlaySound(SoundType(int(SoundType::combo1) + std::min(combo - 2, sounds)));
    ui().m_ComboCom.m_ComboNumCom.m_Num.SetText("x" + ToText(combo));
    ui().m_ComboCom.m_ShowTr.Play();
}

void GameStageUI_UIView::ShowCombo(float whole, float left) { ui().m_ComboCom.m_CmoboProgress.m_progress.SetValue(100 * left / whole); }

void GameStageUI_UIView::HideCombo()
{
    if(ui().m_ComboCom.m_Plate.Alpha() > 0)
        ui().m_ComboCom.m_HideTr.Play();
}

// ---- frozen time ----

void GameStageUI_UIView::PlayFrostAnimation(float)
{
    ui().m_TimeCom.m_Look.Select("frozen");
    ui().m_t0.Play();
}

void GameStageUI_UIView::StopFrostAnimation()
{
    if(ui().m_TimeCom.m_Look.PageName() != "frozen")
        return;
    ui().m_t0.Stop();
    ui().m_TimeCom.m_Look.Select("running");
    shownSeconds = -1;
}

void GameStageUI_UIView::SetFrostPaused(bool paused) { ui().m_t0.SetPaused(paused); }

// ---- props ----

void GameStageUI_UIView::RefreshProp()
{
    const DataManager &data = GameEntry::DataManager();
    const Level *level = GameEntry::GameController().GetLevel();
    const bool inPacks = data.ClassifyData.IsPropBuyVariation();
    for(const auto &[prop, button, from] : Props())
    {
        const int owned = data.PlayerGameData.GetProp(prop);
        button.m_IsLock.Select(from >= 0 && data.LevelData.levelIndex < from ? 1 : 0);
        button.m_IsZero.Select(owned > 0 ? "owned" : inPacks ? "shop" : "none");
        button.m_title.SetText(ToText(owned));
        button.m_cost.SetText(ToText(GetPropCost(prop)));
        const bool dark = level && ((prop == PropType::Revert && !level->IsRevertUsable()) ||
                                    (prop == PropType::AddOneTile && level->isAddOneZonePropUsed));
        button.m_icon.SetTint(dark ? Color{0.65f, 0.65f, 0.65f, 1} : Color{});
    }
}

int GameStageUI_UIView::GetPropCost(PropType prop)
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    switch(prop)
    {
    case PropType::Tip:
        return config.TipPropCost;
    case PropType::Revert:
        return config.RevertPropCost;
    case PropType::Refresh:
        return config.GetRefreshPropCost();
    case PropType::StopTime:
        return 50;
    case PropType::AddOneTile:
        return config.AddOneTileCost;
    default:
        return 0;
    }
}

// One for coins, to be used at once. False: the player was led to where there are more.
bool GameStageUI_UIView::ButProp(PropType prop)
{
    DataManager &data = GameEntry::DataManager();
    if(data.ClassifyData.IsPropBuyVariation())
    {
        GameEntry::UIManager().OpenUI(UISortingOrder::PurchasePropUIWin_UIView, prop);
        return false;
    }
    const int price = GetPropCost(prop);
    if(!data.PlayerGameData.CostGold(price))
    {
        GameEntry::Event().Fire(InGameNoGoldEventArg());
        GameEntry::UIManager().OpenUI(UISortingOrder::ShopUI_UIView);
        return false;
    }
    data.PlayerGameData.AddProp(prop, 1);
    AnalysisHelper::TraceEventWithData("coin_consume", {{"change_reason", Format("buy_prop{0}_ingame", int(prop))},
                                                        {"change_amount", price},
                                                        {"amount_after", data.PlayerGameData.GoldCnt}});
    return true;
}

void GameStageUI_UIView::UseProp(PropType prop)
{
    GameController &game = GameEntry::GameController();
    PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    for(const PropButton &button : Props())
        if(button.prop == prop && button.button.m_IsLock.Page() == 1)
            return;
    if(!game.CanPropClick())
        return;
    if(wallet.GetProp(prop) <= 0 && !ButProp(prop))
        return;
    if(game.UseProp(prop))
        wallet.CostProp(prop, 1);
    else
        GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, GetLang("Can't be used now"));
    RefreshProp();
}
