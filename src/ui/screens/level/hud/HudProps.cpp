/*
 * Runs the prop buttons of the level HUD, from their locks and prices to taps and purchases. A tap
 * enters at OnPropClick, which uses an owned prop or passes on to PopPropShopUI, and there either
 * the shop opens or ButProp buys a single piece and uses it straight away. A prop is taken from
 * the stock only after the GameController has accepted its use. The buttons hold no state of their
 * own worth keeping: RefreshProp redraws them from the player's data and must follow each change
 * of the stock.
 */
#include "ui/screens/level/hud/HudProps.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RegionData.h"
#include "data/player/RewardAdInfo.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/UIController.h"

using gui::Ease;
using gui::Property;
using gui::Tween;
using GuiGameStage::UI_PropBtn;

// Other functions index this table with the number of the prop, so the rows must keep the order of
// PropType. The level is a pointer to a member, which lets each row read its own field of the
// configuration.
static constexpr struct
{
    PropType prop;
    int GameConfigData::*level; // unlock level on the main road
    int forVideo;               // number granted for a video; 0: no video
} props[] = {{PropType::Tip, &GameConfigData::TipLevel, 1},
             {PropType::Revert, &GameConfigData::RetreatLevel, 2},
             {PropType::Refresh, &GameConfigData::RemapLevel, 2},
             {PropType::StopTime, &GameConfigData::FreezeLevel, 0},
             {PropType::AddOneTile, &GameConfigData::AddOneZoneLevel, 0}}; // by PropType

static constexpr double doubleTap = 0.35; // in seconds; a quick second tap uses no second prop, nor does it buy one

static DataManager &Data() { return GameEntry::DataManager(); }
static void Tip(const std::string &key) { TipUI_UIView::Tip(GameEntry::LanguageData().GetLocalization(key)); }

HudProps::HudProps(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look) : ui(ui)
{
    const bool isFirstLevel = look.mode == GameMode::normal && look.level == 1; // its guide covers the locked props and shows them later
    for(const auto &row : props)
    {
        UI_PropBtn &button = Button(row.prop);
        const int unlockLevel = Data().GameConfigData.*row.level;
        // Locks exist on the main road only. A prop with unlock level 5 is locked at level 4 and
        // open at level 5.
        const bool isLocked = look.mode == GameMode::normal && look.level < unlockLevel;
        button.m_UnlockLevelText.SetText(Format(GameEntry::LanguageData().GetLocalization("Level {0}"), unlockLevel));
        button.m_IsLock.Select(isLocked ? "yes" : "no");
        button.SetTouchable(!isLocked);
        button.SetVisible(!isFirstLevel);
        button.OnClick([this, prop = row.prop] { OnPropClick(prop); });
    }
    const float spare = std::max(0.f, ui.Height() - 1920); // on tall screens, the props are placed between the tray and the lower edge
    // A height of 2120 leaves 200 to spare and moves the group by 20. A banner takes a further
    // 140, and at 1920 or less only the banner counts.
    ui.m_PropsGroup.SetY(ui.m_PropsGroup.Y() - spare / 10 - (GameController::HasBanner() ? 140 : 0));
    RefreshProp();
}

UI_PropBtn &HudProps::Button(PropType prop) const
{
    // Holds just the buttons on the HUD, in the order of PropType. A prop beyond them must not be
    // passed in.
    UI_PropBtn *const buttons[] = {&ui.m_Prop1, &ui.m_Prop2, &ui.m_Prop3, &ui.m_Prop4, &ui.m_Prop5};
    return *buttons[int(prop)];
}

// ---- contents ----

static void SetUIPropBtnLight(UI_PropBtn &button, float light) { button.SetAlpha(light); }

void HudProps::RefreshProp()
{
    for(const auto &row : props)
        InitPropBtn(row.prop);
    const Level *level = GameEntry::GameController().GetLevel();
    // The dimming below depends on the state of the level, while the numbers and prices above do
    // not.
    if(!level)
        return;
    // Dimming does not switch a button off: a tap still goes through OnPropClick, which can
    // explain why the prop is of no use.
    const bool nothingToUndo = !level->IsRevertUsable() && !IsLocked(PropType::Revert) && !Data().ClassifyData.IsN(29);
    const bool hasBooster = GameEntry::GameController().Entry().expandEliminateBarPropState > 0;
    // The extra place may come from this prop or from a booster brought into the level, and either
    // one dims the button.
    const bool hasEighthPlace = (level->isAddOneZonePropUsed || hasBooster) && !IsLocked(PropType::AddOneTile);
    SetUIPropBtnLight(Button(PropType::Revert), nothingToUndo ? 0.65f : 1);
    SetUIPropBtnLight(Button(PropType::AddOneTile), hasEighthPlace ? 0.65f : 1);
    const bool nothingToFreeze = !GameEntry::GameController().Clock().IsTimed() && !IsLocked(PropType::StopTime);
    SetUIPropBtnLight(Button(PropType::StopTime), nothingToFreeze ? 0.65f : 1);
}

void HudProps::InitPropBtn(PropType prop) const
{
    DataManager &data = Data();
    UI_PropBtn &button = Button(prop);
    const int owned = data.PlayerGameData.GetProp(prop), price = data.GameConfigData.GetPropCost(prop),
              forVideo = props[int(prop)].forVideo;
    // All three conditions must hold. At a price of 100, a player with 99 coins can get the offer
    // and one with 100 cannot.
    const bool offersVideo =
        forVideo > 0 && data.PlayerGameData.GoldCnt < price && data.RewardAdInfo.RewardAdCanShow(RewardADType::GetProp);
    button.m_IsZero.Select(owned > 0 ? "owned" : data.ClassifyData.IsPropBuyVariation() ? "shop" : "none");
    button.m_IsWatchAD.Select(offersVideo ? "yes" : "no");
    button.m_title.SetText(ToText(owned));
    button.m_cost.SetText(ToText(price));
    button.m_count.SetVar("count", forVideo);
}

void HudProps::FlyToButton(PropType prop, Vec2 from)
{
    // Boosters have no button here, and their number would reach past the end of the array in
    // Button.
    if(int(prop) >= int(std::size(props))) // a booster
        return;
    gui::Loader &icon = Button(prop).m_icon;
    const Vec2 start = ui.FromStage(from), end = ui.FromStage(icon.Center());
    // A copy of the picture flies, so the icon on the button stays where it is and only bounces on
    // arrival.
    auto &flying = ui.AddNew(std::make_unique<gui::Image>(icon.PictureUrl()));
    flying.SetSize(icon.Size());
    // Both ends of the flight are centres, so the position of the copy has to mean its centre as
    // well.
    flying.SetPivot({0.5f, 0.5f}, true);
    flying.SetPosition(start);
    Tween(flying, Property::Scale, {.x = 1}).From({.x = 2.9f}).In(0.55f, Ease::QuadIn);
    Tween(flying, Property::Position, {.x = end.x, .y = end.y}).In(0.55f, Ease::BackIn).Then([&flying, &icon] {
        flying.RemoveFromParent();
        Tween(icon, Property::Scale, {.x = 1}).From({.x = 1.3f}).In(0.2f);
    });
}

// ---- taps ----

void HudProps::OnPropClick(PropType prop)
{
    const GameController &game = GameEntry::GameController();
    const bool isOwned = Data().PlayerGameData.GetProp(prop) > 0;
    // Only a successful use sets the time, and only the same prop is held back: 0.2 seconds after
    // a use a second tap is ignored, but another prop works at once.
    const bool isDoubleTap = prop == lastUsed && Scheduler::Current().Now() - lastUse < doubleTap;
    // Ownership is part of the exception, so that fast tapping stops when the stock is empty
    // instead of running into a purchase.
    const bool isMeant = prop == PropType::Revert && isOwned; // who takes back several moves taps quickly
    if(IsLocked(prop) || !game.CanPropClick() || (isDoubleTap && !isMeant))
        return;
    const bool stillWorks =
        (prop == PropType::StopTime && game.Clock().IsFrozen()) || (prop == PropType::AddOneTile && game.IsAddOneZonePropUsed());
    // The effect is already there, so the tap is dropped without a message and costs nothing.
    if(stillWorks)
        return;
    // Comes before the question of ownership, so that nobody is led to buy time for a level
    // without a clock.
    if(prop == PropType::StopTime && !game.Clock().IsTimed())
        Tip("Can't be used now");
    else if(isOwned)
        Use(prop);
    else
        PopPropShopUI(prop);
}

void HudProps::Use(PropType prop)
{
    // The use is tried first and paid for afterwards, so a refused prop stays in the stock.
    if(GameEntry::GameController().UseProp(prop))
    {
        Data().PlayerGameData.CostProp(prop, 1);
        lastUsed = prop;
        lastUse = Scheduler::Current().Now();
    }
    else
        Tip("Can't be used now");
    // Needed after a refusal too, because ButProp may just have added a piece.
    RefreshProp();
}

void HudProps::PopPropShopUI(PropType prop)
{
    if(Data().ClassifyData.IsPropBuyVariation())
        GameEntry::UIManager().OpenUI(UISortingOrder::PurchasePropUIWin_UIView, prop); // pauses the level
    else
        ButProp(prop);
}

void HudProps::ButProp(PropType prop)
{
    static constexpr const char *modes[] = {"", "-每日", "-副本", "-大副本"}; // by GameMode
    DataManager &data = Data();
    const int price = data.GameConfigData.GetPropCost(prop);
    // With enough coins the purchase would go through although there is no move to take back, so
    // it is stopped before the payment. A player short of coins goes on to the offers below.
    if(prop == PropType::Revert && data.PlayerGameData.GoldCnt >= price && !GameEntry::GameController().GetLevel()->IsRevertUsable())
        return Tip("Can't be used now");
    const char *mode = modes[int(GameEntry::GameController().GetCurentGameMode())];
    // The second part of the label comes from the mode: prop 1 with the empty entry gives
    // "buy_prop1_ingame".
    if(!data.PlayerGameData.Spend(price, Format("buy_prop{0}_ingame{1}", int(prop), mode)))
    {
        // The video needs a prop that grants something for it, a region with ads and a levelIndex
        // of at least 16. In all other cases the player is told about the missing coins.
        if(props[int(prop)].forVideo > 0 && data.RegionData.IsInADRegion() && data.LevelData.levelIndex > 15)
            OnClickWatchVideo(prop);
        else
            GameEntry::UIController().NoGold(NoGoldFrom::Level);
        return;
    }
    // The new piece passes through the stock, so Use can deduct it as usual. If the game refuses
    // it, the player keeps what was paid for.
    data.PlayerGameData.AddProp(prop, 1);
    Use(prop);
}

// Grants the prop even if the level has ended during the video. It is not used automatically.
void HudProps::OnClickWatchVideo(PropType prop)
{
    // The bar is held weakly because it may be gone when the video ends. The player's data is
    // reached without it, so only the refresh depends on it.
    const auto OnWatchVideoCallback = [bar = Weak<HudProps>(this), prop] {
        Data().PlayerGameData.AddProp(prop, props[int(prop)].forVideo);
        if(bar)
            bar->RefreshProp();
    };
    PlayRewardedVideo({.placement = Format("补充道具{0}", int(prop)), .grantIfShowFails = true}, OnWatchVideoCallback);
}
