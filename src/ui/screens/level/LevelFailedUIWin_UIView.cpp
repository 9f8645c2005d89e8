/*
 * Runs the window of a lost level, from the reason for the failure to going on or giving up. The
 * failure type selects the page, the offers and, through HowToRevive, the call that continues the
 * game. Coins, a video, an undo or a free revive all end in GoOn; giving up may first pass through
 * a question about streaks. Videos and questions can answer late, so the first answer sets
 * isAnswered and their callbacks check it. The variant switches single offers on and off.
 */
#include "ui/screens/level/LevelFailedUIWin_UIView.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardAdInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "engine/scene/Portrait.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "game/view/Hud.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/level/GainUI_UIView.h"
#include "ui/screens/level/LevelLosses.h"
#include "ui/screens/level/StreakQuestions.h"

static const Screen<LevelFailedUIWin_UIView> screen(UISortingOrder::LevelFailedUIWin_UIView);

struct LevelFailedUIWin_UIView::Revive // by FailedType
{
    // Called by GoOn on the game controller to continue the level.
    void (GameController::*go)();
    const char *changeReason, *adPosition; // adPosition is null if no video is offered
};

const LevelFailedUIWin_UIView::Revive &LevelFailedUIWin_UIView::HowToRevive() const
{
    // The order must follow the values of FailedType, which index this table. Being static, it
    // outlives the returned reference.
    static constexpr Revive revives[] = {
        {&GameController::ReviveRevertBlock, "超格复活", "格子满复活"},
        {&GameController::BombRestartGame, "炸弹复活", "炸弹复活"},
        {&GameController::TimeRestartGame, "超时复活", "超时复活"},
        {&GameController::LockBoardRestartGame, "破碎木板复活", nullptr},
    };
    return revives[int(failedType)];
}

// Holds until UndoBomb stores the setting, so one bomb is undone for free.
static bool IsBombFree() { return !GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::isNewPlayerFreeBombRevived); }

// ---- contents ----

void LevelFailedUIWin_UIView::OnOpen(FailedType type)
{
    // Set before the rest, because HowToRevive and the choices below depend on it.
    failedType = type;
    isAnswered = false;
    const GameController &game = GameEntry::GameController();
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    auto &window = ui().m_LevelFailedCom.m_Com_LevelFailed;
    auto &present = ui().m_LevelFailedCom.m_NewPlayerLevelFailedUI;
    // The free revive is for a full tray in the normal mode, as long as ReviveForFree has not
    // stored its setting.
    const bool isPresent = game.GetCurentGameMode() == GameMode::normal && failedType == FailedType::out_of_space &&
                           !settings.ReadSetting(PlayerSettingEnum::isNewPlayerFreeRevived);
    ui().m_LevelFailedCom.m_IsNewPlayerLevelFailed.Select(isPresent);
    window.m_FailType.Select(int(failedType));
    window.m_GameMode.Select(int(game.GetCurentGameMode()));
    window.m_com_DungeonType.m_DungeonType.Select(game.Entry().GetUiContorllerIndex());
    window.m_ctrl_CostHP.Select(game.IsCostHp() && !game.Running().isInfiniteHp);
    const bool isFreeAnyway = failedType == FailedType::BombExplode && IsBombFree();
    // A video needs the variant, an ad position and an available reward. It is left out where the
    // undo is free anyway.
    window.m_IsAd.Select(variant.hasVideo && HowToRevive().adPosition && !isFreeAnyway &&
                         GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::OutOfSpace));
    offers = {};
    // The price depends on the number of failures so far. CostGoldRestartGame works it out again
    // in the same way when the player pays.
    window.m_Btn_Pay.m_Text_Num.SetText(ToText(GameEntry::DataManager().GameConfigData.GetRebornCost(game.GetLevelFailedCount())));
    ShowGoods(isPresent ? present.m_Tray : window.m_Tray);
    ShowLosses(window.m_Com_FailedUIInfo);
    window.m_com_LevelProgress.SetVisible(variant.showsProgress);
    // Only some variants sell a way out of a locked shelf.
    window.m_Btn_Pay.SetEnabled(variant.opensLock || failedType != FailedType::lock_shelf);

    window.m_Btn_Pay.OnClick([this] { CostGoldRestartGame(); });
    window.m_btn_WatchADRevive.OnClick([this] { WatchAd(); });
    window.m_UndoBtn.OnClick([this] { UndoBomb(); });
    window.m_btn_GiveUp.OnClick([this] { GiveUp(); });
    window.m_Btn_Cancel.OnClick([this] { GiveUp(); });
    present.m_NewPlayerReviveBtn.OnClick([this] { ReviveForFree(); });
}

void LevelFailedUIWin_UIView::ShowLosses(GuiGameStage::UI_Com_FailedUIInfo &info)
{
    InitLoseResCom(info);
    // These rewards are listed only when space or time ran out.
    if(failedType == FailedType::out_of_space || failedType == FailedType::out_of_time)
        InitDisposableLevelRewardCom(info);
}

// Shows the tray: its locks, then its goods. Those that the revive does not remove are pale.
void LevelFailedUIWin_UIView::ShowGoods(GuiGameStage::UI_FullTray &tray) const
{
    constexpr int width = 96, height = 120; // of a picture, in pixels; the usual ones would take too long to draw for a whole tray
    GoodModels &models = GameEntry::GoodModels();
    auto &window = ui().m_LevelFailedCom;
    window.m_Com_LevelFailed.m_Alarm.SetTexture(models.GetPicture("alarm_clock"));
    window.m_Com_LevelFailed.m_Locked1.SetTexture(models.GetPicture("penguin"));
    window.m_Com_LevelFailed.m_Locked2.SetTexture(models.GetPicture("teddy"));
    window.m_NewPlayerLevelFailedUI.m_Good.SetTexture(models.GetPicture("teddy"));
    const Level &level = *GameEntry::GameController().GetLevel();
    gui::Loader *const places[] = {&tray.m_Good1, &tray.m_Good2, &tray.m_Good3, &tray.m_Good4,
                                   &tray.m_Good5, &tray.m_Good6, &tray.m_Good7, &tray.m_Good8};
    gui::Object *const magnets[] = {&tray.m_Magnet1, &tray.m_Magnet2, &tray.m_Magnet3, &tray.m_Magnet4,
                                    &tray.m_Magnet5, &tray.m_Magnet6, &tray.m_Magnet7, &tray.m_Magnet8};
    tray.m_Places.Select(level.isAddOneZonePropUsed ? "eight" : "seven");
    const Goods &goods = level.tray.bottomBlocks;
    // The kinds that a revive would take away; their goods get a magnet and stay bright.
    const std::vector<int> rescued = level.KindsThatAReviveTakes();
    const auto locked = std::size_t(level.GetUnCollectedGoodLogicNum());
    for(std::size_t i = 0; i < std::size(places); ++i)
    {
        // Locks take the first places and shift the goods. With two locks, places 0 and 1 show
        // locks and place 2 shows goods[0]. Places beyond the last good get null and stay empty.
        const Block *good = i >= locked && i - locked < goods.size() ? goods[i - locked] : nullptr;
        const bool leaves = good && std::ranges::count(rescued, good->blockId);
        if(i < locked)
            places[i]->SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, "lock"));
        else
            places[i]->SetTexture(good ? scene::Portraits::Make(models.Get(), level.board.modeNames.at(good->blockId), width, height)
                                       : nullptr);
        // Empty places are pale as well, since no good leaves them.
        places[i]->SetAlpha(leaves || i < locked ? 1 : 0.6f);
        magnets[i]->SetVisible(leaves);
    }
}

void LevelFailedUIWin_UIView::ShowUndo()
{
    const DataManager &data = GameEntry::DataManager();
    auto &undo = ui().m_LevelFailedCom.m_Com_LevelFailed.m_UndoBtn;
    const int owned = data.PlayerGameData.GetProp(PropType::Revert);
    // The same order as in UndoBomb: free, then from stock, then for coins. With 3 undos the
    // button shows 3; with none it shows the price.
    undo.m_IsFree.Select(IsBombFree() ? "free" : owned ? "stock" : "coins");
    undo.m_Text_Num.SetText(ToText(owned ? owned : data.GameConfigData.RevertPropCost));
}

void LevelFailedUIWin_UIView::OnEnable()
{
    GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &LevelFailedUIWin_UIView::ShowBoxes);
    GameEntry::Event().Subscribe<GoldUpdateEventArg>(*this, &LevelFailedUIWin_UIView::ShowCoins);
    GameEntry::Event().Subscribe(*this, &LevelFailedUIWin_UIView::OnPurchase);
    // Catches up with changes made while the window was not subscribed. This also fills in the
    // coins and the undo button.
    ShowBoxes();
}

void LevelFailedUIWin_UIView::OnLanguage()
{
    ui().m_LevelFailedCom.m_Com_LevelFailed.m_com_LevelProgress.m_tex_Progress.SetVar(
        "per", Format("{0}%", GameEntry::GameController().GetClearedPercent()));
}

void LevelFailedUIWin_UIView::ShowCoins()
{
    ui().m_LevelFailedCom.m_Com_LevelFailed.m_Text_Gold.SetText(ToText(GameEntry::DataManager().PlayerGameData.GoldCnt));
}

void LevelFailedUIWin_UIView::ShowBoxes()
{
    auto &window = ui().m_LevelFailedCom;
    ShowUndo(); // the player may have bought undos or coins in the shop
    ShowCoins();
    // offers.Show is called only if the variant has offers for this failure, because the condition
    // below stops at the first false.
    const bool hasOffers = (failedType == FailedType::out_of_space && variant.offersWhenFull) ||
                           (failedType == FailedType::out_of_time && variant.offersWhenTimeIsUp);
    window.m_ShowBox.Select(hasOffers && offers.Show(window.m_Com_Box, GameEntry::GameController().random));
}

void LevelFailedUIWin_UIView::UpdateBySecond()
{
    // When the countdown reports that it is over, the boxes are chosen again.
    if(!offers.CountDown(ui().m_LevelFailedCom.m_Com_Box))
        ShowBoxes();
}

void LevelFailedUIWin_UIView::OnPurchase(const PurchaseEventArg &purchase)
{
    // Only a purchase with both values at 1 reaches the offers; others change nothing here.
    if(purchase.statusCode != 1 || purchase.trackEvent != 1)
        return;
    offers.OnPurchase(purchase);
    ShowBoxes();
}

// ---- animations ----

void LevelFailedUIWin_UIView::OnShow() { Run(Appear()); }
// CountBomb loops without end, so it has to be stopped from outside.
void LevelFailedUIWin_UIView::OnDisable() { bomb.Cancel(); }

Task<> LevelFailedUIWin_UIView::Appear()
{
    const gui::InputLock lock; // also blocks the HUD, which is still visible
    co_await ui().m_MyOpen.Played();
    // Kept as a task and not awaited: it never returns, and the input lock above would never be
    // released.
    if(failedType == FailedType::BombExplode)
        bomb = CountBomb();
    auto &window = ui().m_LevelFailedCom.m_Com_LevelFailed;
    window.m_Tray.m_Hop.Play();
    ui().m_LevelFailedCom.m_NewPlayerLevelFailedUI.m_Tray.m_Hop.Play();
    window.m_Ring.Play();
    window.m_Rattle.Play();
}

// Repeats the bomb's last seconds.
Task<> LevelFailedUIWin_UIView::CountBomb()
{
    auto &box = ui().m_LevelFailedCom.m_Com_LevelFailed.m_BombFailedBoxCom;
    auto &bombCom = box.m_BombAinCom.m_BombCom;
    gui::PlayEffect(bombCom.m_ParticleLoader, "BombParticle");
    // One round takes 6.5 seconds. The numbers 5 to 1 stand for 0.75 each, 3.75 in total; the fuse
    // animation and the pause after it share the remaining 2.75. With an animation of 1 second,
    // the pause is 1.75.
    for(bool isRepeated = false;; isRepeated = true)
    {
        box.m_IsExplode.Select("no");
        bombCom.m_n4.SetText("5");
        if(isRepeated) // the window opens with the number
            gui::Tween(bombCom.m_n4, gui::Property::Alpha, {.x = 1}).From({.x = 0}).In(0.75f);
        co_await Seconds(0.75);
        for(int left = 4; left >= 0; --left)
        {
            bombCom.m_n4.SetText(ToText(left));
            // The 0 is not held, as the animation follows at once.
            co_await Seconds(left ? 0.75 : 0);
        }
        co_await box.m_BombAinCom.m_t0.Played();
        gui::PlayEffect(box.m_Explosion, "BombExplodeAni");
        box.m_IsExplode.Select("yes");
        co_await Seconds(6.5 - 5 * 0.75 - box.m_BombAinCom.m_t0.Length());
    }
}

// ---- continuing ----

bool LevelFailedUIWin_UIView::Pay(int price, const std::string &reason)
{
    // Indexed by GameMode and appended to the reason under which the coins are spent. The first
    // two modes add nothing.
    static constexpr const char *modes[] = {"", "", "-副本", "-大副本"};
    // For a bomb, the mode is named only if the variant asks for it.
    const bool namesMode = variant.undoNamesMode || failedType != FailedType::BombExplode;
    const char *mode = namesMode ? modes[int(GameEntry::GameController().GetCurentGameMode())] : "";
    if(GameEntry::DataManager().PlayerGameData.Spend(price, reason + mode))
        return true;
    // Without enough coins the window stays open. Callers must not revive when this returns false.
    TipUI_UIView::Tip(GetLang(TextKey::NotEnoughCoins));
    GameEntry::UIController().NoGold(NoGoldFrom::Level);
    return false;
}

// A question about streaks may be open by now, because a video is paid with a delay. It closes with this window.
void LevelFailedUIWin_UIView::GoOn()
{
    (GameEntry::GameController().*HowToRevive().go)();
    // Leave runs on by itself while the event below is fired, and marks the window as answered
    // before its first wait.
    Run(Leave(true));
    if(GameEntry::GameController().GetCurentGameMode() == GameMode::normal)
        GameEntry::Event().Fire(StreakRankLeaveCloseEventArg());
}

Task<> LevelFailedUIWin_UIView::Leave(bool goesOn)
{
    const gui::InputLock lock;
    // Set before the closing animations, so that a video or a question that answers during them is
    // ignored.
    isAnswered = true;
    // The lock falls off only if the level goes on, not after giving up.
    if(goesOn && failedType == FailedType::lock_shelf)
        co_await ui().m_LevelFailedCom.m_Com_LevelFailed.m_FallOff.Played();
    co_await ui().m_MyClose.Played();
    Close();
}

void LevelFailedUIWin_UIView::CostGoldRestartGame()
{
    const int price = GameEntry::DataManager().GameConfigData.GetRebornCost(GameEntry::GameController().GetLevelFailedCount());
    // If the payment fails, Pay has already told the player, and the window keeps waiting for
    // another choice.
    if(Pay(price, HowToRevive().changeReason))
        GoOn();
}

void LevelFailedUIWin_UIView::WatchAd()
{
    // The window may be gone or answered by the time the video is over, hence the weak reference
    // and the check. The position is not null here, because the button is offered only with one.
    PlayRewardedVideo({.placement = HowToRevive().adPosition, .traceRequest = false}, [self = Weak<LevelFailedUIWin_UIView>(*this)] {
        if(!self || self->isAnswered)
            return;
        // Only a revive from a full tray is counted as a watched reward.
        if(self->failedType == FailedType::out_of_space)
            GameEntry::DataManager().RewardAdInfo.WatchRewardAd(RewardADType::OutOfSpace);
        self->GoOn();
    });
}

void LevelFailedUIWin_UIView::UndoBomb()
{
    DataManager &data = GameEntry::DataManager();
    // The free undo comes first and uses up no stock. Otherwise one undo is taken, and coins are
    // tried only if there is none. If that fails too, nothing is revived.
    if(IsBombFree())
    {
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeBombRevived, true);
        data.AnalysisData.use_free = "炸弾复活";
    }
    else if(!data.PlayerGameData.CostProp(PropType::Revert, 1) && !Pay(data.GameConfigData.RevertPropCost, HowToRevive().changeReason))
        return;
    GoOn();
    // An undo may have left the stock, so the HUD has to show the new number.
    GameEntry::GameController().GetHud().RefreshProp();
}

void LevelFailedUIWin_UIView::ReviveForFree()
{
    // Stored before the level goes on, so that the present is not offered a second time.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    GameEntry::DataManager().AnalysisData.use_free = HowToRevive().changeReason;
    GameEntry::GameController().FreeReviveReduceLevelFailedCount();
    GoOn();
}

// ---- giving up ----

void LevelFailedUIWin_UIView::GiveUp()
{
    // Wraps an answer for the question windows. It does nothing once this window is gone or has
    // been answered, for example by a video that finished in the meantime.
    const auto later = [self = Weak<LevelFailedUIWin_UIView>(*this)](void (LevelFailedUIWin_UIView::*answer)()) {
        return [self, answer] {
            if(self && !self->isAnswered)
                (*self.*answer)();
        };
    };
    const auto giveUp = later(&LevelFailedUIWin_UIView::FinalGiveUp);
    // Playing on from the question costs coins like the pay button. If no question is asked, the
    // level is given up at once.
    if(!AskAboutStreaks(UISortingOrder::LevelFailedUIWin_UIView,
                        {.PlayOnCallback = later(&LevelFailedUIWin_UIView::CostGoldRestartGame), .GiveUpCallback = giveUp},
                        {.E_StreakClimbFailedUI = StreakClimbFailedUIPramData::From::LevelFailedUIWin_UIView, .FinalQuitCallback = giveUp}))
        giveUp();
}

void LevelFailedUIWin_UIView::FinalGiveUp()
{
    GameController &game = GameEntry::GameController();
    // The controller gives up first; the mode then decides what follows. The normal mode offers
    // another try, a daily level closes the game, and the others show their restart window.
    game.GiveUp();
    if(game.GetCurentGameMode() == GameMode::normal)
        OfferNextTry(GainState::AfterGivingUp);
    else if(game.IsDailyMode())
        game.CloseGame();
    else
        game.PopRestartGameUI();
    // Closes this window in every mode, without the falling lock.
    Run(Leave(false));
}
