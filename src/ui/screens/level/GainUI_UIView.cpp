/*
 * Runs the window in which the player picks boosters before a level, and starts or abandons that
 * level. OnOpen fills the window for a GainState and sets up two boosters, whose choices live in
 * magnetState and timeState. Selectors builds a fresh view of both, ShowSelector brings one button
 * in line with stock and free time, and events repeat this while the window is open. A guide may
 * point at a newly unlocked booster once the opening animation has ended. PlayBtnClick hands the
 * choices to OpenGame; closing in another way leads through OnCloseHandle to the home screen.
 */
#include "ui/screens/level/GainUI_UIView.h"
#include "activities/core/Roles.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_GuideHandAniCom.h"
#include "ui/screens/common/RewardStrip.h"
#include "ui/screens/common/TypeOut.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/UIController.h"
#include <algorithm>

// Also accepts the state as a number.
template <> void Screen<GainUI_UIView>::Open(BaseUIView &window, const std::any &data)
{
    // The pointer form of any_cast gives null for another type instead of throwing, so a GainState
    // passes through unchanged, while the int 2 becomes AfterGivingUp.
    const int *number = std::any_cast<int>(&data);
    Call(static_cast<GainUI_UIView &>(window), &GainUI_UIView::OnOpen, number ? std::any(GainState(*number)) : data);
}

static const Screen<GainUI_UIView> screen(UISortingOrder::GainUI_UIView);

void OfferNextTry(GainState state)
{
    ActivityBase::Ask<StreakTowerRole>().FailPopWindow();
    // If the window cannot be opened, nothing would lead on from the ended level, so it is closed
    // here.
    if(!GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView, state))
        GameEntry::GameController().CloseGame();
}

std::array<GainUI_UIView::Selector, 2> GainUI_UIView::Selectors()
{
    // Built anew on each call: freeTime and the levels are copies of the current values, but
    // button and choice are references. Writing to selector.choice therefore changes magnetState
    // or timeState, even through a const Selector. Don't keep a Selector to watch the free time.
    const DataManager &data = GameEntry::DataManager();
    auto &window = ui().m_GainUICom;
    const LevelEntry &before = GameEntry::GameController().Entry();
    return {{{PropType::PreMagnet, window.m_MagnetSelector, data.PlayerGameData.AutoClearTime, data.GameConfigData.AutoMagnetLevel,
              before.magnetPropState, magnetState},
             {PropType::PreAddOneTile, window.m_TimeSelector, data.PlayerGameData.ClockTime, data.GameConfigData.EliminateBarExtendLevel,
              before.expandEliminateBarPropState, timeState}}};
}

void GainUI_UIView::OnOpen(GainState opened)
{
    state = opened;
    auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>();
    if(home && state == GainState::FirstTry) // it may still be showing progress
        home->PauseAutoPopWindow();
    // Without the home screen, or when it reports 0, the player's own level index is used.
    const int typed = home ? home->GetLevelId() : 0;
    const int level = levelId = typed ? typed : GameEntry::DataManager().LevelData.levelIndex;
    const int hard = GameEntry::ConfigManager().GetLevelInfoByPlayerLevel(level, true).levelHard;
    auto &window = ui().m_GainUICom;
    // Pages 0 to 2 follow the level's difficulty; 3 and above fall back to page 0. A prize
    // replaces the page below.
    window.m_Hard.Select(hard < 3 ? hard : 0);
    const RewardSetInfo *prize = GameEntry::GameController().GetDisposableLevelRewardInfo(level, false);
    window.m_IsGameStreakVisable.Select(prize ? "yes" : "no");
    if(prize)
    {
        window.m_Hard.Select("reward");
        ShowRewardStrip(window.m_WinningStreakCom, *prize);
    }
    window.m_TipBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::WinStreakTipUI_UIView); });
    window.m_PlayBtn.OnClick([this] { PlayBtnClick(); });
    window.m_CloseBtn.OnClick([this] { Close(); });
    ShowGoods(level);

    for(const Selector &selector : Selectors())
    {
        // Only a booster taken from the stock (1) is kept for another try. One that was free (2)
        // is not carried over: ShowSelector sets it again if free time is left.
        const bool chosenBefore = state != GainState::FirstTry && selector.before == 1;
        selector.choice = chosenBefore ? Choice::Own : Choice::No;
        // With unlock level 10, the button is locked at level index 9 and usable from 10 on.
        selector.button.SetEnabled(selector.level <= GameEntry::DataManager().LevelData.levelIndex);
        selector.button.m_State.Select(selector.button.Touchable() ? "off" : "locked");
        ShowSelector(selector);
        // ShowSelector changes the page only when it changes the choice, so a kept Own would still
        // look "off". The choice is tested again because an empty stock has turned it into No by
        // now.
        if(selector.choice == Choice::Own)
            selector.button.m_State.Select("on");
    }
    // OnCloseHandle reads this flag, so it has to be cleared for each opening.
    playsOn = false;
    StopGuide();
    window.m_DoubleCom.SetVisible(false); // shown again while the buff is active
    Run(CountDouble());
}

void GainUI_UIView::OnEnable()
{
    GameEntry::Event().Subscribe<UpdateGainCountdownEventArg>(*this, &GainUI_UIView::OnUpdateGainCountdown);
    GameEntry::Event().Subscribe(*this, &GainUI_UIView::OnUpdateGainSelect);
}

void GainUI_UIView::OnShow()
{
    const auto enableButtons = [this](bool touchable) {
        ui().m_GainUICom.m_PlayBtn.SetTouchable(touchable);
        ui().m_GainUICom.m_CloseBtn.SetTouchable(touchable);
    };
    // The buttons stay dead until the opening animation has ended. The guide waits for the same
    // moment, since it takes its position from where the booster's button is then.
    enableButtons(false);
    ui().m_Open.Play([this, enableButtons] {
        enableButtons(true);
        if(const auto booster = NewBooster())
            ShowGuide(*booster);
    });
    // AfterStars and FirstTry start no ad here.
    if(state == GainState::NextTry || state == GainState::AfterGivingUp)
        GameEntry::GameController().StartLevelInterstitialAd({});
}

void GainUI_UIView::OnLanguage()
{
    auto &window = ui().m_GainUICom;
    window.m_Title.SetText(Format(GetLang("Level {0}"), levelId));
    window.m_DifficultyLevelText.SetText(GetLang(window.m_Hard.Page() == 2 ? "Super hard" : "Hard"));
    window.m_PlayBtn.SetTitle(GetLang(state == GainState::AfterGivingUp ? TextKey::Restart : TextKey::Play));
    for(const Selector &selector : Selectors())
        selector.button.m_UnlockLelevText.SetText(Format(GetLang("Level {0}"), selector.level));
}

// Shows three unlocked goods behind the ribbon. Low ones would be hidden by it.
void GainUI_UIView::ShowGoods(int level)
{
    const ConfigManager &config = GameEntry::ConfigManager();
    std::vector<std::string> names;
    // The key must be below the level: goods under key 5 appear from level 6 on. Unknown goods and
    // those wider than high are left out.
    for(const auto &[passed, unlock] : *config.unlockModesInfoDic)
        for(const int id : unlock.unlockModes)
            if(const GoodModelInfo *good = passed < level ? GameEntry::GoodModels().FindGood(id) : nullptr;
               good && good->modeHeight >= good->modeWidth)
                names.push_back(good->modeName);
    auto &window = ui().m_GainUICom;
    int place = 3 * level; // varies with the level, but is always the same for one level
    // Takes three neighbours in the list and wraps at its end. With 5 names, level 4 starts from
    // 12 and uses 13, 14 and 15, which are the names 3, 4 and 0; level 5 goes on with 16. Fewer
    // than three names repeat, and with none the loaders are left alone.
    for(gui::Loader *loader : {&window.m_Good1, &window.m_Good2, &window.m_Good3})
        if(!names.empty())
            loader->SetTexture(GameEntry::GoodModels().GetPicture(names[std::size_t(++place) % names.size()]));
}

// ---- boosters ----

void GainUI_UIView::ShowSelector(const Selector &selector)
{
    auto &[prop, button, freeTime, level, before, choice] = selector;
    const int stock = GameEntry::DataManager().PlayerGameData.GetProp(prop);
    const bool locked = button.m_State.PageName() == "locked";
    // The click handler below outlives the Selector, so button and choice are captured as
    // references to the window's own objects, not to the Selector. A locked button keeps its
    // "locked" page whatever the choice.
    const auto choose = [&button = button, &choice = choice, locked](Choice now) {
        choice = now;
        if(!locked)
            button.m_State.Select(now == Choice::No ? "off" : "on");
    };
    button.m_IsInfinety.Select(freeTime > 0);
    if(freeTime > 0)
    {
        // Free time wins over the stock: an Own choice becomes Free here, and the handler for
        // toggling is replaced.
        choose(Choice::Free);
        button.m_LeftTime.SetText(TimeComponent::GetTimeStringLimitTime(double(freeTime)));
        button.OnClick([this] { EndGuide(); }); // a free booster is always used
        return;
    }
    // Own with stock left stays as it is, so a refresh does not undo the player's choice.
    if(choice == Choice::Free || (choice == Choice::Own && stock < 1)) // the buff has ended or the stock is empty
        choose(Choice::No);
    button.m_IsZero.Select(stock < 1);
    button.m_Num.SetText(ToText(stock));
    // With nothing in stock a tap leads to the purchase window and leaves the choice at No.
    if(stock < 1)
        button.OnClick([prop = prop] { GameEntry::UIManager().OpenUI(UISortingOrder::PurchasePropUIWin_UIView, prop); });
    else
        button.OnClick([this, &button = button, &choice = choice, choose] {
            // Switches between No and Own; Free cannot occur here, as that case has returned
            // above. The choice must change before EndGuide, which makes the buttons untouchable.
            choose(choice == Choice::No ? Choice::Own : Choice::No);
            if(choice != Choice::No)
                button.m_Pick.Play();
            EndGuide();
        });
}

void GainUI_UIView::OnUpdateGainCountdown()
{
    // Selectors reads the remaining times again, so this also catches the moment a free booster
    // runs out and its button must return to the stock.
    for(const Selector &selector : Selectors())
        ShowSelector(selector);
    if(!NewBooster()) // its free time is over while the guide points at it
        StopGuide();
}

void GainUI_UIView::OnUpdateGainSelect(const UpdateGainSelectEventArg &bought)
{
    // Click runs the handler that ShowSelector installed last. A booster already chosen is
    // skipped, because another click would take it off again.
    for(const Selector &selector : Selectors())
        if(selector.prop == bought.purchasePropType && selector.choice == Choice::No)
            selector.button.Click();
}

Task<> GainUI_UIView::CountDouble()
{
    for(;; co_await Seconds(0.25))
    {
        const DataManager &data = GameEntry::DataManager();
        // The buff counts as 0 while the activity is not shown, which hides the sign and ends the
        // task. It is started again only by OnOpen.
        const std::int64_t left = ActivityBase::Shows(ActivityType::TreasureHunting) ? data.PlayerGameData.DoubleBuffTime : 0;
        ui().m_GainUICom.m_DoubleCom.SetVisible(left > 0);
        if(left <= 0)
            co_return;
        ui().m_GainUICom.m_Time_txt.SetText(TimeComponent::GetTimeStringLimitTime(double(left)));
    }
}

// ---- guide to a new booster, on its unlock level ----

// The booster to explain: unlocked by this level, and in the player's hands.
std::optional<GainUI_UIView::Selector> GainUI_UIView::NewBooster()
{
    const DataManager &data = GameEntry::DataManager();
    for(const Selector &selector : Selectors())
    {
        const Guide guide = selector.prop == PropType::PreMagnet ? Guide::AutoMagnet : Guide::EliminateBarExtend;
        const bool owned = selector.freeTime > 0 || data.PlayerGameData.GetProp(selector.prop) > 0;
        // The level must match exactly: a booster unlocked at 12 is explained at level index 12,
        // no longer at 13. If both qualify, the magnet comes first.
        if(owned && data.LevelData.levelIndex == selector.level && !Guides::IsGuideTypeGuideOver(guide))
            return selector;
    }
    return {};
}

// Dims the window except for this booster, and points at it. Only a tap on the booster leads on.
void GainUI_UIView::ShowGuide(const Selector &selector)
{
    isGuide = true;
    auto &window = ui().m_GainUICom;
    // Layers from the bottom: the rest of the window, mask 1, booster 2, tip 3, hand 4. The mask
    // catches the taps meant for what lies below it, while the booster above it can still be
    // tapped.
    window.m_GuideMask.SetVisible(true);
    window.m_GuideMask.SetTouchable(true);
    gui::Tween(window.m_GuideMask, gui::Property::Alpha, {.x = 1}).From({.x = 0}).In(0.2f);
    window.m_GuideMask.SetSortingOrder(1);
    selector.button.SetSortingOrder(2);

    hand = window.AddNew(GuiGameStage::UI_GuideHandAniCom::CreateInstance());
    // The hand lies over the booster and would otherwise take its taps.
    hand->SetTouchable(false);
    hand->SetSortingOrder(4);
    // The button's centre is in stage coordinates, but the hand is a child of the window and needs
    // the window's own.
    hand->SetPosition(window.FromStage(selector.button.Center()) + Vec2{30, 60});

    window.m_GuideTipCom.m_Speaker.SetTexture(GameEntry::GoodModels().GetPicture("teddy"));
    window.m_GuideTipCom.SetSortingOrder(3);
    window.m_GuideTipCom.SetVisible(true);
    TypeOut(window.m_GuideTipCom.m_n1, GetLang(selector.prop == PropType::PreMagnet ? "局前磁铁选择指引" : "局前加一格选择指引"));
}

// The booster stays selected, so that the level can demonstrate it.
void GainUI_UIView::EndGuide()
{
    // Each tap on an owned or free booster comes through here, mostly without a guide. The check
    // keeps such taps from freezing the buttons.
    if(!isGuide)
        return;
    StopGuide();
    // Both boosters are frozen, not only the explained one, so the next tap cannot deselect it.
    for(const Selector &selector : Selectors())
        selector.button.SetTouchable(false);
}

void GainUI_UIView::StopGuide()
{
    // Clears the flag and tests its old value in one step, so repeated calls do nothing. OnOpen
    // relies on this.
    if(!std::exchange(isGuide, false))
        return;
    auto &window = ui().m_GainUICom;
    // Taps pass at once, while the mask is still fading for 0.15 seconds.
    window.m_GuideMask.SetTouchable(false);
    gui::Tween(window.m_GuideMask, gui::Property::Alpha, {.x = 0}).In(0.15f).Then([&window] { window.m_GuideMask.SetVisible(false); });
    window.m_GuideTipCom.SetVisible(false);
    for(const Selector &selector : Selectors())
        selector.button.SetSortingOrder(0);
    // The reference is weak and is empty if the hand has already been destroyed.
    if(hand)
        hand->RemoveFromParent();
}

// ---- starting and closing ----

void GainUI_UIView::PlayBtnClick()
{
    static constexpr int winStreak = 0; // no level begins with free magnets, whatever number an old save holds
    const bool isReOpen = state != GainState::FirstTry;
    if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->StopAutoPopWindow(); // its next window would cover the lives window
    // Must be set before Close: OnCloseHandle would otherwise treat this as leaving, resume the
    // home screen's windows and close the ended level.
    playsOn = true;
    Close();
    // The choices travel as numbers: an owned magnet and a free tray place give 1 and 2. If a
    // retry fails to open, isRetrying stays set; a first try never sets it.
    const bool opens = GameEntry::GameController().OpenGame(isReOpen, levelId, winStreak, int(magnetState), int(timeState));
    GameEntry::UIController().isRetrying = isReOpen && !opens;
}

// However the window is closed, a level below it has ended and the player returns home.
void GainUI_UIView::OnCloseHandle()
{
    GameController &game = GameEntry::GameController();
    if(playsOn)
        return;
    ActivityBase::Ask<StreakTowerRole>().StopTowerPoping();
    if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->ResumeAutoPopWindow();
    // From the home screen, or without a level, there is nothing to close.
    if(state == GainState::FirstTry || !game.GetLevel())
        return;
    // After the stars the level closes at once; in the other cases it closes in the ad's callback.
    // That callback captures the controller and not this window, so it does not need the window
    // any more.
    if(state == GainState::AfterStars)
        game.CloseGame();
    else
        game.StartLevelInterstitialAd([&game] { game.CloseGame(); });
}
