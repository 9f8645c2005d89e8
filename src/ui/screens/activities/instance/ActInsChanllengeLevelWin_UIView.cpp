/*
 * Shows the prizes of the chosen difficulty and starts the level behind a curtain. The choice is
 * kept only in the page of m_HardType: the reward list reads it after each tap, and the start
 * button copies it into the curtain's action. EnterLevel then takes a try from the fair, opens the
 * game, and gives the try back if no level came up. On the first opening a guide is shown as well,
 * which ends with the first tap on a difficulty.
 */
#include "data/config/ConfigManager.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_InstanceLvlInfo.h"
#include "engine/gui/Stage.h"
#include "frame/start/ChangeSceneUIPram.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "ui/GuiGameStage/UI_PropItemCom.h"
#include "ui/GuiInstance/UI_ActInsChanllengeLevelWin.h"
#include "ui/screens/activities/instance/InstanceScreens.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/UIController.h"

// Starts the map's current level. The player chooses normal or hard and sees the prize of each; both cost the same.
class ActInsChanllengeLevelWin_UIView final : public InstanceScreen<GuiInstance::UI_ActInsChanllengeLevelWin>
{
public:
    Task<> OnOpen();

private:
    // Page 0 is normal and any other page is hard, as InitRewardList reads it.
    int Difficulty() const { return ui().m_Com.m_HardType.Page(); }
    void InitRewardList();
    void OnBtnHardClicked();
    void OnBtnStartClicked();
    static Task<> EnterLevel(int difficulty);
};

static const Screen<ActInsChanllengeLevelWin_UIView> screen(UISortingOrder::ActInsChanllengeLevelWin_UIView);

Task<> ActInsChanllengeLevelWin_UIView::OnOpen()
{
    auto &window = ui().m_Com;
    window.m_Btn_Close.OnClick([this] { Close(); });
    window.m_Btn_Start.OnClick([this] { OnBtnStartClicked(); });
    window.m_Btn_Normal.OnClick([this] { OnBtnHardClicked(); });
    window.m_Btn_Hard.OnClick([this] { OnBtnHardClicked(); });
    InitRewardList();
    if(Fair().HasGuide())
        co_return;

    // Keeps the player from starting the level or closing the window before the guide has
    // appeared.
    const gui::InputLock lock;
    co_await Seconds(ui().m_Open.Length());
    Fair().SetHasGuide(true);
    ui().m_Guide.Select("yes");
    ui().m_Ef_Guide.Play();
}

void ActInsChanllengeLevelWin_UIView::OnBtnHardClicked()
{
    InitRewardList();
    ui().m_Com.m_Swap.Play();
    // The page turns to "no" only when the animation ends. Without the second test, another tap in
    // the meantime would start it over.
    if(ui().m_Guide.PageName() == "yes" && !ui().m_Ef_GuideOver.Playing())
        ui().m_Ef_GuideOver.Play([this] { ui().m_Guide.Select("no"); });
}

// Two rewards to a row, centred in the bubble and shrunk if they would not fit.
void ActInsChanllengeLevelWin_UIView::InitRewardList()
{
    const Activity_InstanceLvlInfo &level = Fair().CurLvlInfo();
    const RewardCounts rewards = RewardGetData::GetRewards(Difficulty() ? level.DifficultRewardSetID : level.NormalRewardSetID);
    // Three rewards give (3 + 1) / 2 = 2 rows. An empty list still counts as one row, which keeps
    // the division for the scale away from zero.
    const int count = int(rewards.size()), rows = std::max((count + 1) / 2, 1);

    auto &bubble = ui().m_Com.m_ActInsTipCom;
    gui::List &list = bubble.m_lis;
    list.SetSize({count == 1 ? 150.f : 320.f, 158.f * float(rows)});
    // With the pivot in the middle the list shrinks towards its centre, so the position below can
    // be worked out from the unscaled size.
    list.SetPivot(list.Size() / 2);
    // Up to two rows keep their full size. Five rewards make three rows, 474 high, and the scale
    // of 2/3 brings them back to 316, the height of two.
    list.SetScale(std::min(1.f, 2.f / float(rows)));
    list.SetPosition((bubble.Size() - list.Size()) / 2);
    list.Show<GuiGameStage::UI_PropItemCom>(count, [rewards](int index, GuiGameStage::UI_PropItemCom &cell) {
        UIController::SetPropItem(cell, rewards[std::size_t(index)].first, rewards[std::size_t(index)].second);
    });
}

void ActInsChanllengeLevelWin_UIView::OnBtnStartClicked()
{
    // A second tap while the curtain is falling would otherwise start the level twice.
    if(GameEntry::UIManager().GetShowingUI(UISortingOrder::ChangeSceneUI_UIView))
        return;
    ChangeSceneUIPram curtain;
    curtain.IsActIns = true;
    curtain.ActInsDifficulty = Difficulty();
    curtain.closeAction = [difficulty = Difficulty()] { return EnterLevel(difficulty); };
    GameEntry::UIManager().OpenUI(UISortingOrder::ChangeSceneUI_UIView, curtain);
}

// Runs behind the closed curtain. If the try is refused, the curtain opens on the map again.
Task<> ActInsChanllengeLevelWin_UIView::EnterLevel(int difficulty)
{
    if(!GameEntry::UIManager().GetShowingUI(UISortingOrder::ActInsChanllengeLevelWin_UIView))
        co_return; // the next season began while the curtain fell
    // Comes back empty if the fair refuses the try. The number it returns otherwise is the level
    // that the game has to load.
    const std::optional<int> levelId = Fair().StartGame(difficulty);
    if(levelId)
    {
        GameEntry::GameController().OpenInstanceGame(Fair().CurrentLevel(), *levelId, false);
        // Opening can fail, so the start is reported only when a level really exists.
        if(GameEntry::GameController().GetLevel())
        {
            Fair().TraceStart();
            co_return;
        }
        Fair().CancelTry(); // OpenInstanceGame has already shown the reason
    }
    // Reached by both failures: the refused try and the level that did not open. Only the first
    // still needs a message.
    GameEntry::UIManager().CloseUI(UISortingOrder::ActInsChanllengeLevelWin_UIView);
    if(!levelId)
        TipUI_UIView::Tip(GetLang(Fair().ActivityCanOpen() ? "This level cannot be opened" : "Season over"));
}
