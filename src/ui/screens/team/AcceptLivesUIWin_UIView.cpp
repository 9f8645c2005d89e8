/*
 * Shows the lives that the bank holds and lets the player use them one by one. Opening draws what
 * is already known, then asks the server and draws again; after that Update redraws whenever the
 * number of rows differs from the bank. A click goes through OnClickUseLife to UseLife, which
 * waits for the server and then either animates the life into the counter or returns to the level.
 * The isUsing flag holds back further clicks and Update's redraws for that time.
 */
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/SharedNames.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "ui/GuiGameStage/UI_AcceptLivesItem.h"
#include "ui/GuiGameStage/UI_AcceptLivesUIWin.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/StatusBar.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/team/TeamWidgets.h"

using namespace TeamWidgets;
using GuiGameStage::UI_AcceptLivesItem;

// The lives bank. The player takes lives from it one at a time; a life is theirs with the server's reply, before it flies.
class AcceptLivesUIWin_UIView final : public ScreenOf<GuiGameStage::UI_AcceptLivesUIWin>
{
public:
    Task<> OnOpen();

private:
    // The rows hold text that was already translated when they were drawn, so a new language needs
    // them drawn again.
    void OnLanguage() override { InitAcceptLivesUI(); }
    void OnDisable() override { GameEntry::UIController().UpdateTimeUI(); } // a heart in flight ends with the window
    void Update() override;
    void InitAcceptLivesUI();
    void LivesItemListRenderer(UI_AcceptLivesItem &row, const LifeInfo &life);
    void OnClickUseLife(UI_AcceptLivesItem &row, std::int64_t helpId);
    Task<> UseLife(Weak<UI_AcceptLivesItem> row, std::int64_t helpId);
    Task<> FlyLife(Vec2 from, float size);
    void OnClickRequestBtn();

    // True from the request for a life until its row has folded. A redraw in between would reset
    // the row in the middle of its animation.
    bool isUsing = false;
};

static const Screen<AcceptLivesUIWin_UIView> screen(UISortingOrder::AcceptLivesUIWin_UIView);

static PlayerHpData &Lives() { return GameEntry::DataManager().PlayerHpData; }

Task<> AcceptLivesUIWin_UIView::OnOpen()
{
    isUsing = false;
    auto &window = ui().m_AcceptLivesCom;
    window.m_Btn_Cancel.OnClick([this] { Close(); });
    window.m_Request.OnClick([this] { OnClickRequestBtn(); });
    ui().m_State.Select(UIController::AtHome() ? "home" : "level");
    // Shows the counter and any rows at once, without waiting for the server.
    Update();

    const bool answered = co_await GameEntry::Team().GetLivesBankInfo();
    LogOutcome("OnGetBankInfo", answered);
    window.m_Net.Select(answered ? "online" : "offline");
    // Runs after a failed request too, so the rows then show the list as it stands.
    InitAcceptLivesUI();
}

// The bank also changes when a request is answered after its time-out.
void AcceptLivesUIWin_UIView::Update()
{
    StatusBar::ShowLives(ui().m_Btn_PlayerHp);
    // Only the counts are compared: 3 rows against 4 lives cause a redraw, while a change that
    // leaves the count equal does not.
    if(!isUsing && ui().m_AcceptLivesCom.m_LivesItemList.Count() != int(GameEntry::Team().LivesBankList.size()))
        InitAcceptLivesUI();
}

void AcceptLivesUIWin_UIView::InitAcceptLivesUI()
{
    auto &window = ui().m_AcceptLivesCom;
    const std::vector<LifeInfo> &bank = GameEntry::Team().LivesBankList;
    window.m_Team.Select(bank.empty() ? "empty" : "list");
    window.m_Text_TotalLivesNum.SetText(ToText(bank.size()));
    ShowRows<UI_AcceptLivesItem>(window.m_LivesItemList, bank,
                                 [this](UI_AcceptLivesItem &row, int, const LifeInfo &life) { LivesItemListRenderer(row, life); });
}

void AcceptLivesUIWin_UIView::LivesItemListRenderer(UI_AcceptLivesItem &row, const LifeInfo &life)
{
    // Undoes what Fold does to a row. One that was folded to a height scale of 0 would otherwise
    // stay invisible when it is drawn for another life.
    gui::StopTweens(row);
    row.SetScale(1);
    row.m_OriginText.SetWords(life.HelpName.empty() ? GetLang("免费体力") : Format(GetLang("{0} gives you a life"), life.HelpName));
    row.m_Btn_Add.OnClick([this, &row, helpId = life.HelpId] { OnClickUseLife(row, helpId); });
}

void AcceptLivesUIWin_UIView::OnClickUseLife(UI_AcceptLivesItem &row, std::int64_t helpId)
{
    // A use under way is checked first, then a full counter: with hpMax at 5, a player with 5
    // lives is refused and one with 4 goes on to UseLife.
    if(isUsing)
        Tip("操作频繁");
    else if(Lives().hp >= Lives().hpMax)
        Tip("体力已达最大值，无法使用");
    else
        Run(UseLife(row, helpId));
}

static Task<> Fold(gui::Object &row)
{
    gui::Tween fold(row, gui::Property::Scale, {.x = 1, .y = 0});
    return fold.In(0.15f, gui::Ease::QuadIn).Done();
}

// The row is held weakly because it may be gone by the time the server replies; the check of row
// comes after that wait.
Task<> AcceptLivesUIWin_UIView::UseLife(Weak<UI_AcceptLivesItem> row, std::int64_t helpId)
{
    isUsing = true;
    const bool used = co_await GameEntry::Team().UseLife(helpId);
    LogOutcome("OnUse", used);
    if(!used)
        Tip(TextKey::ActionFailed);
    else if(UIController::AtHome() && row)
    {
        // The flight is started without waiting for it, so the heart leaves while its row folds.
        // Its start is measured before the fold changes the row.
        Run(FlyLife(row->m_n3.Center(), row->m_n3.Width()));
        co_await Fold(*row);
    }
    else
        GameEntry::UIController().ReturnToRetry();
    // Cleared before the redraw and also after a refusal, since otherwise no further life could be
    // used until the window is opened again.
    isUsing = false;
    InitAcceptLivesUI();
}

Task<> AcceptLivesUIWin_UIView::FlyLife(Vec2 from, float size)
{
    // A local of the coroutine, so the lock lasts across the wait below and ends with the flight,
    // or with the task if that is dropped earlier.
    const gui::InputLock untouchable; // the counter would show the next life before it lands
    Lives().UpdateHp = false;         // until it lands
    co_await GameEntry::AnimationController().FlyRewardToUI(from, size, RewardType::HpCnt, 1);
    ui().m_Btn_PlayerHp.m_Ef_Scale.Play();
}

void AcceptLivesUIWin_UIView::OnClickRequestBtn()
{
    Close();
    GameEntry::UIController().JumpToTeamUI();
}
