#include "ui/screens/level/GameStageUI_UIView.h"
#include "data/ClassifyData.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/LevelData.h"
#include "data/PlayerGameData.h"
#include "data/RegionData.h"
#include "data/RewardAdInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "game/GameController.h"
#include "platform/AdHelper.h"
#include "platform/AdManager.h"
#include "platform/AnalysisHelper.h"
#include "ui/GuiGameStage/UI_ComboStarEffectCom.h"
#include "ui/screens/RewardStrip.h"
#include "ui/screens/UIController.h"
#include "ui/screens/level/TipUI_UIView.h"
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
    ui().m_LevelCom.OnClick([] { GameEntry::GameController().SkipGameLevel(); });
    for(const PropButton &prop : Props())
        prop.button.OnClick([this, type = prop.prop] { OnPropClick(type); });
    guideOverlay.emplace(ui());

    const float notch = GameEntry::UIManager().adapterOffsetY; // these reach under it
    for(gui::Object *ground : std::initializer_list<gui::Object *>{&ui().m_Mask, &ui().m_CountTime, &ui().m_Frost, &ui().m_DailyTopBg})
    {
        ground->SetY(ground->Y() - notch);
        ground->SetHeight(ground->Height() + notch);
    }
}

void GameStageUI_UIView::OnDisable()
{
    guideOverlay.reset();
    hidingReward.Cancel();
    GameEntry::GameController().SetHud(nullptr);
}

// ---- the level begins ----

void GameStageUI_UIView::InitUI(const Look &shown)
{
    look = shown;
    wanted.clear();
    shownSeconds = -1;
    auto &screen = ui();
    const GameController &game = GameEntry::GameController();
    const GameMode mode = game.GetCurentGameMode();
    screen.m_LevelCom.m_Title.SetText(Format("{0} {1}", GetLang("Level"), look.level));
    screen.m_LevelCom.m_LevelHard.Select(std::clamp(look.levelHard, 0, 2));
    screen.m_LevelCom.m_HardText.SetText(GetLang(look.levelHard > 1 ? "Super hard" : "Hard"));
    screen.m_IsDaily.Select(mode == GameMode::daily || (mode != GameMode::normal && !look.isDropBoardMode) ? "daily" : "normal");
    screen.m_TimeCom.SetVisible(look.time > 0);
    screen.m_TargetCom.SetVisible(look.gold > 0);
    screen.m_TargetCom.m_Title.SetText("x0");
    screen.m_StarCom.SetVisible(mode == GameMode::normal);
    screen.m_ActInsBox.SetVisible(mode == GameMode::instance);
    screen.m_StarCom.m_Title.SetText("0");
    screen.m_ComboCom.m_Plate.SetAlpha(0);
    screen.m_GameStageProgressBar.SetLimits(0, float(std::max(1, look.goods)));
    screen.m_GameStageProgressBar.SetValue(0);
    RefreshTimeCom(look.time);
    RefreshProp();

    prize = mode == GameMode::normal ? game.GetDisposableLevelRewardInfo(0, true) : nullptr;
    screen.m_DisposableBoxBtn.SetVisible(prize);
    if(GameController::HasBanner())
        screen.m_PropsGroup.SetY(screen.m_PropsGroup.Y() - 140);
}

// The counters come from above and the props from below. What is to be found is shown large first, in the middle of the screen.
void GameStageUI_UIView::TweenStartUIPos(std::function<void()> done)
{
    gui::Object &top = ui().m_Top, &props = ui().m_PropsGroup;
    const float above = top.Y(), below = props.Y();
    float wait = 0;
    if(auto &targets = ui().m_TargetEliminateCom; targets.Visible())
    {
        wait = 1.6f;
        const float home = targets.Y();
        targets.SetHeight(250);
        targets.m_Tip.SetAlpha(1);
        ui().m_Mask.SetVisible(true);
        ui().m_Mask.SetAlpha(1);
        Tween(targets, Property::Y, {.x = ui().Height() / 2 - 125}).From({.x = ui().Height() / 2 - 325}).In(0.8f, Ease::BackOut);
        Tween(targets, Property::Alpha, {.x = 1}).From({.x = 0}).In(0.8f);
        Tween(targets, Property::Y, {.x = home}).After(wait).In(0.5f);
        Tween(targets, Property::Height, {.x = 160}).After(wait).In(0.5f);
        Tween(targets.m_Tip, Property::Alpha, {.x = 0}).After(wait).In(0.01f);
        Tween(ui().m_Mask, Property::Alpha, {.x = 0}).After(wait).In(0.5f).Then([&mask = ui().m_Mask] { mask.SetVisible(false); });
    }
    top.SetY(above - 300);
    props.SetY(below + 500);
    Tween(top, Property::Y, {.x = above}).After(wait).In(0.5f);
    Tween(props, Property::Y, {.x = below}).After(wait).In(0.5f).Then([this, done = std::move(done)] {
        done();
        InitDisposableLevelRewardCom();
    });
}

// ---- the prize for the first try ----

void GameStageUI_UIView::InitDisposableLevelRewardCom()
{
    if(!prize)
        return;
    auto &strip = ui().m_DisposableLevelRewardCom;
    ShowRewardStrip(strip.m_RewardLoader, *prize);
    ui().m_DisposableBoxBtn.OnClick([this] { ShowDisposableReward(!ui().m_DisposableLevelRewardCom.Visible()); });
    ShowDisposableReward(true);
}

void GameStageUI_UIView::ShowDisposableReward(bool visible)
{
    auto &strip = ui().m_DisposableLevelRewardCom;
    if(visible)
    {
        strip.SetVisible(true);
        strip.m_Show.Play();
        hidingReward = HideRewardLater();
    }
    else if(strip.Visible())
    {
        hidingReward.Cancel();
        strip.m_Hide.Play([&strip] { strip.SetVisible(false); });
    }
}

Task<> GameStageUI_UIView::HideRewardLater()
{
    co_await Seconds(2.25);
    ui().m_DisposableLevelRewardCom.m_Hide.Play([&strip = ui().m_DisposableLevelRewardCom] { strip.SetVisible(false); });
}

// ---- counters ----

void GameStageUI_UIView::RefreshProgressBar(int left)
{
    auto &bar = ui().m_GameStageProgressBar;
    bar.TweenValue(float(look.goods - left), 0.25f);
    bar.m_t0.Play();
    if(const Level *level = GameEntry::GameController().GetLevel();
       level && level->IsBottomLockMode() && ui().m_TargetEliminateCom.Visible())
        RefreshConveyorTarget(-1, left);
}

void GameStageUI_UIView::RefreshTimeCom(float left)
{
    timeLeft = left;
    const int seconds = int(left);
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
        gui::StopTweens(ui().m_CountTime);
        if(hurry)
            Tween(ui().m_CountTime, Property::Alpha, {.x = 1}).From({.x = 0}).In(0.5f, Ease::SineInOut).Repeat(-1, true);
    }
}

// ---- goods to be found ----

// In front of them stands the number of all goods, where that counts too.
void GameStageUI_UIView::InitConveyorTargetUI(const std::vector<Target> &targets)
{
    wanted = targets;
    const bool withAll = GameEntry::GameController().GetLevel()->IsBottomLockMode();
    ui().m_GameType.Select("conveyor");
    ui().m_TargetEliminateCom.SetVisible(true);
    gui::List &list = ui().m_TargetEliminateCom.m_TargetList;
    list.Show<GuiGameStage::UI_TargetEliminateItem>(
        int(targets.size()) + withAll, [&](int row, GuiGameStage::UI_TargetEliminateItem &item) {
            const int target = row - withAll;
            item.m_IsClear.Select("no");
            item.m_IsAllGoods.Select(target < 0 ? "yes" : "no");
            item.m_TargetNum.SetText(ToText(target < 0 ? look.goods : targets[std::size_t(target)].count));
            if(target >= 0)
                item.m_Loader.SetTexture(GameEntry::GameController().GetGoodPicture(targets[std::size_t(target)].model));
        });
    list.SetRenderer({});
}

GuiGameStage::UI_TargetEliminateItem &GameStageUI_UIView::TargetItem(int target) const
{
    const bool withAll = GameEntry::GameController().GetLevel()->IsBottomLockMode();
    return static_cast<GuiGameStage::UI_TargetEliminateItem &>(*ui().m_TargetEliminateCom.m_TargetList.RowAt(target + withAll));
}

void GameStageUI_UIView::RefreshConveyorTarget(int target, int left)
{
    auto &item = TargetItem(target);
    item.m_TargetNum.SetText(ToText(std::max(0, left)));
    (target < 0 ? item.m_t1 : item.m_t0).Play();
    if(left > 0 || item.m_IsClear.Page() == 1)
        return;
    item.m_IsClear.Select("yes");
    GameEntry::SoundComponent().PlaySound(SoundType::target);
}

// Three goods fly to their number one after the other, and each lowers it by one.
void GameStageUI_UIView::PlayConveyorEliminateAnimation(Vec2 pixel, int target, int left)
{
    const auto &loader = TargetItem(target).m_Loader;
    const Vec2 from = FromPixel(pixel), to = ui().FromStage(loader.Center());
    for(int copy = 0; copy < 3; ++copy)
    {
        auto &good = ui().AddNew(std::make_unique<gui::Loader>());
        good.SetTouchable(false);
        good.SetTexture(GameEntry::GameController().GetGoodPicture(wanted[std::size_t(target)].model));
        good.SetSize(loader.Size());
        good.SetPivot({0.5f, 0.5f}, true);
        good.SetPosition(from);
        Tween(good, Property::Alpha, {.x = 1}).From({.x = 0}).After(0.2f * float(copy)).In(0.1f);
        Tween(good, Property::Position, {.x = to.x, .y = to.y})
            .After(0.2f * float(copy))
            .In(0.8f, Ease::BackIn)
            .Then([this, &good, target, left, copy] {
                good.RemoveFromParent();
                gui::PlayEffect(TargetItem(target).m_EffectLoader, "ConveyorEffect").effect.scale = 0.1f;
                RefreshConveyorTarget(target, left + 2 - copy);
            });
    }
}

// ---- effects: each goes by itself, and nothing waits for one ----

Vec2 GameStageUI_UIView::FromPixel(Vec2 pixel) const
{
    const gui::Stage &stage = gui::Stage::Current();
    return ui().FromStage({pixel.x / stage.PixelsPerUnit(), stage.Size().y - pixel.y / stage.PixelsPerUnit()});
}

// For whatever lies in the HUD for a moment
static Task<> RemoveAfter(Weak<gui::Object> object, float seconds)
{
    co_await Seconds(seconds);
    if(object)
        object->RemoveFromParent();
}

gui::Graph &GameStageUI_UIView::PlayEffect(Vec2 place, const char *name, float scale)
{
    gui::Graph &graph = ui().AddNew(std::make_unique<gui::Graph>());
    graph.SetTouchable(false);
    graph.SetPosition(place);
    gui::PlayEffect(graph, name).effect.scale = scale;
    Run(RemoveAfter(Weak<gui::Object>(graph), 3));
    return graph;
}

void GameStageUI_UIView::PlayEliminateAnimation(Vec2 pixel)
{
    PlayEffect(FromPixel(pixel), "EliminateStar_2", 0.2f);
    ui().m_GameStageProgressBar.m_t0.Play();
}

void GameStageUI_UIView::PlayBombExplode(Vec2 pixel) { PlayEffect(FromPixel(pixel), "BombExplodeAni", 1); }
void GameStageUI_UIView::PlayRevertAnimation(Vec2 pixel) { PlayEffect(FromPixel(pixel), "RevertEffect", 0.2f); }

// The star grows out of the goods, turns once on its way and lands in the counter. Long combos make larger ones.
void GameStageUI_UIView::PlayAddStarAnimation(Vec2 pixel, int combo, int stars)
{
    const bool colourful = combo > 9;
    const float size = std::min(float(combo) * 0.1f + 0.5f, 1.6f) * 0.7f;
    auto &star = static_cast<GuiGameStage::UI_ComboStarEffectCom &>(ui().AddNew(GuiGameStage::UI_ComboStarEffectCom::CreateInstance()));
    star.SetTouchable(false);
    star.m_colorCtrl.Select(colourful ? "colourful" : "plain");
    star.SetPivot({0.5f, 0.5f}, true);
    const Vec2 from = FromPixel(pixel), up = from - Vec2{0, 80};
    const Vec2 target = ui().FromStage(ui().m_StarCom.m_TargetLoader.Center());
    star.SetPosition(from);
    Tween(star, Property::Position, {.x = up.x, .y = up.y}).In(0.2f);
    Tween(star, Property::Scale, {.x = size}).From({.x = 0}).In(0.3f, Ease::BackOut);
    Tween(star, Property::Rotation, {.x = 360}).From({.x = -120}).In(1);
    Tween(star, Property::Position, {.x = target.x, .y = target.y})
        .Through({up - Vec2{80, 200}})
        .After(0.4f)
        .In(0.7f, Ease::SineOut)
        .Then([this, &star, stars] {
            gui::PlayEffect(star.m_PrefabPivot, "ComboEndEff").effect.scale = 0.4f;
            star.m_MoveEnd.Play();
            UpdateStarNum(stars);
        });
    gui::PlayEffect(star.m_PrefabPivot, colourful ? "ComboFlyColorfulEff" : "ComboFlyEff").effect.scale = 0.3f;
    Run(RemoveAfter(Weak<gui::Object>(star), 2.5f));
}

// Counts from the number that is seen now.
void GameStageUI_UIView::UpdateStarNum(int endValue)
{
    gui::Text &title = ui().m_StarCom.m_Title;
    const float start = float(std::atoi(title.GetText().c_str()));
    Tween(title, Property::Scale, {.x = 1}).From({.x = 1.25f}).In(0.2f).OnStep([&title, start, endValue](float part) {
        title.SetText(ToText(part >= 1 ? endValue : int(start + part * (float(endValue) - start))));
    });
}

void GameStageUI_UIView::PlayGoldAnimation(Vec2 pixel, int count, bool isIce)
{
    const Vec2 from = FromPixel(pixel);
    gui::Graph &burst = PlayEffect(from, "GoldBreakEffect", 0.2f);
    static_cast<gui::EffectGuest *>(burst.GetGuest())->effect.SetSkin(isIce ? "ice" : "gold");
    if(count <= 0)
        return;
    auto &counter = ui().m_TargetCom;
    GameEntry::SoundComponent().PlaySound(SoundType::gold);
    const Vec2 target = ui().FromStage(counter.m_TargetLoader.Center()), way = target - from;
    auto &flying = ui().AddNew(std::make_unique<gui::Image>("coin"));
    flying.SetTouchable(false);
    flying.SetSize({90, 90});
    flying.SetPivot({0.5f, 0.5f}, true);
    flying.SetPosition(from);
    Tween(flying, Property::Scale, {.x = 1}).From({.x = 0.3f}).In(0.2f, Ease::BackOut);
    Tween(flying, Property::Position, {.x = target.x, .y = target.y})
        .After(0.2f)
        .In(std::clamp(way.Length() * 0.0004f, 0.2f, 0.4f), Ease::QuadIn)
        .Then([&counter, &flying, count] {
            flying.RemoveFromParent();
            counter.m_Title.SetText("x" + ToText(count));
            counter.m_t0.Play();
        });
}

// A token shows what was won and becomes the new place.
void GameStageUI_UIView::PlayStartAddOneZoneAnimation(Vec2 pixel)
{
    const Vec2 target = FromPixel(pixel), middle = {ui().Width() / 2, ui().Height() * 0.4f};
    auto &token = ui().AddNew(std::make_unique<gui::Image>("slot_add"));
    token.SetTouchable(false);
    token.SetSize({200, 200});
    token.SetPivot({0.5f, 0.5f}, true);
    token.SetPosition(middle);
    Tween(token, Property::Scale, {.x = 1}).From({.x = 0.3f}).In(0.4f, Ease::BackOut);
    Tween(token, Property::Scale, {.x = 0.3f}).After(0.6f).In(0.5f);
    Tween(token, Property::X, {.x = target.x}).After(0.6f).In(0.5f, Ease::QuadIn);
    Tween(token, Property::Y, {.x = target.y}).After(0.6f).In(0.5f, Ease::BackIn).Then([this, &token, target] {
        token.RemoveFromParent();
        PlayEffect(target, "GoldEndEff", 0.3f);
    });
}

// ---- combo ----

void GameStageUI_UIView::ShowComboNumAni(int combo)
{
    const int sound = std::min(combo, 6) - 1;
    GameEntry::SoundComponent().PlaySound(SoundType(int(SoundType::combo1) + sound));
    ui().m_ComboCom.m_HideTr.Stop();
    ui().m_ComboCom.m_ComboNumCom.m_Num.SetText("x" + ToText(combo));
    ui().m_ComboCom.m_ShowTr.Play();
}

void GameStageUI_UIView::ShowCombo(float whole, float left) { ui().m_ComboCom.m_CmoboProgress.m_progress.SetValue(100 * left / whole); }

void GameStageUI_UIView::HideCombo()
{
    ui().m_ComboCom.m_ShowTr.Stop();
    if(ui().m_ComboCom.m_Plate.Alpha() > 0)
        ui().m_ComboCom.m_HideTr.Play();
}

// ---- frozen time ----

void GameStageUI_UIView::PlayFrostAnimation(float)
{
    ui().m_t1.Stop();
    ui().m_TimeCom.m_Look.Select("frozen");
    ui().m_TimeCom.m_t0.Play();
    ui().m_t0.Play();
}

// The last seconds are counted with a shaking clock.
void GameStageUI_UIView::StopFrostAnimation()
{
    ui().m_t1.Stop();
    if(ui().m_TimeCom.m_Look.PageName() != "frozen")
        return;
    ui().m_t0.Stop();
    ui().m_TimeCom.m_Look.Select("running");
    shownSeconds = -1;
    if(timeLeft > 0 && timeLeft < 10 && GameEntry::GameController().CanPropClick())
        ui().m_t1.Play({.from = 10 - timeLeft});
}

void GameStageUI_UIView::SetFrostPaused(bool paused)
{
    ui().m_t0.SetPaused(paused);
    ui().m_t1.SetPaused(paused);
}

// ---- props ----

void GameStageUI_UIView::RefreshProp()
{
    const GameController &game = GameEntry::GameController();
    const Level *level = game.GetLevel();
    for(const PropButton &prop : Props())
    {
        InitPropBtn(prop);
        const bool useless = level && prop.button.m_IsLock.Page() == 0 &&
                             ((prop.prop == PropType::Revert && !level->IsRevertUsable()) ||
                              (prop.prop == PropType::AddOneTile && level->isAddOneZonePropUsed));
        SetUIPropBtnLight(prop.button, useless ? 0.65f : 1);
    }
}

void GameStageUI_UIView::InitPropBtn(const PropButton &prop) const
{
    DataManager &data = GameEntry::DataManager();
    auto &button = prop.button;
    const int owned = data.PlayerGameData.GetProp(prop.prop), price = GetPropCost(prop.prop);
    const bool locked = GameEntry::GameController().GetCurentGameMode() == GameMode::normal && look.level < prop.level;
    const bool forVideo = prop.prop != PropType::AddOneTile && data.PlayerGameData.GoldCnt < price &&
                          data.RewardAdInfo.RewardAdCanShow(RewardADType::GetProp);
    button.m_IsLock.Select(locked ? "yes" : "no");
    button.m_IsZero.Select(owned > 0 ? "owned" : data.ClassifyData.IsPropBuyVariation() ? "shop" : "none");
    button.m_IsWatchAD.Select(forVideo ? "yes" : "no");
    button.m_title.SetText(ToText(owned));
    button.m_cost.SetText(ToText(price));
    button.m_count.SetVar("count", prop.prop == PropType::Tip ? 1 : 2);
}

void GameStageUI_UIView::SetUIPropBtnLight(GuiGameStage::UI_PropBtn &button, float light)
{
    for(gui::Object *part :
        std::initializer_list<gui::Object *>{&button.m_BgLoader, &button.m_icon, &button.m_n8, &button.m_n9, &button.m_n11, &button.m_n12})
        part->SetTint({light, light, light, 1});
    for(gui::Object *text : std::initializer_list<gui::Object *>{&button.m_title, &button.m_cost})
        text->SetAlpha(light);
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

void GameStageUI_UIView::OnPropClick(PropType prop)
{
    GameController &game = GameEntry::GameController();
    PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    const auto props = Props();
    const bool locked = std::ranges::find(props, prop, &PropButton::prop)->button.m_IsLock.Page() == 1;
    const bool stillWorks = (prop == PropType::StopTime && game.Clock().IsFrozen()) ||
                            (prop == PropType::AddOneTile && game.GetLevel() && game.GetLevel()->isAddOneZonePropUsed);
    if(locked || stillWorks || !game.CanPropClick() || (wallet.GetProp(prop) < 1 && !ButProp(prop)))
        return;
    if(game.UseProp(prop))
        wallet.CostProp(prop, 1);
    else
        TipUI_UIView::Tip(GetLang("Can't be used now"));
    RefreshProp();
}

// One for coins, to be used at once. False: the player was led to where there are more.
bool GameStageUI_UIView::ButProp(PropType prop)
{
    static constexpr const char *modes[] = {"", "-每日", "-副本", "-大副本"}; // as GameMode counts
    DataManager &data = GameEntry::DataManager();
    if(data.ClassifyData.IsPropBuyVariation())
    {
        GameEntry::UIManager().OpenUI(UISortingOrder::PurchasePropUIWin_UIView, prop);
        return false;
    }
    const int price = GetPropCost(prop);
    if(!data.PlayerGameData.CostGold(price))
    {
        const bool forVideo = prop == PropType::Tip || prop == PropType::Revert || prop == PropType::Refresh;
        if(forVideo && data.RegionData.IsInADRegion() && data.LevelData.levelIndex > 15)
            OnClickWatchVideo(prop);
        else
            GameEntry::UIController().NoGold(NoGoldFrom::Level);
        return false;
    }
    data.PlayerGameData.AddProp(prop, 1);
    const char *mode = modes[int(GameEntry::GameController().GetCurentGameMode())];
    AnalysisHelper::TraceEventWithData("coin_consume", {{"change_reason", Format("buy_prop{0}_ingame{1}", int(prop), mode)},
                                                        {"change_amount", price},
                                                        {"amount_after", data.PlayerGameData.GoldCnt}});
    return true;
}

void GameStageUI_UIView::OnClickWatchVideo(PropType prop)
{
    const std::string placement = Format("补充道具{0}", int(prop));
    if(!AdHelper::CanPlayRewardAD(placement))
        return TipUI_UIView::Tip(GetLang("广告正在加载提示"));
    AnalysisHelper::TraceEventWithData("ads_request", {{"ad_type", "ads_reward"}, {"ad_positon", placement}});
    const auto earned = [hud = Weak<GameStageUI_UIView>(this), prop] {
        GameEntry::DataManager().PlayerGameData.AddProp(prop, prop == PropType::Tip ? 1 : 2);
        if(hud)
            hud->RefreshProp();
    };
    AdManager::ShowRewardedAd(earned, placement);
}
