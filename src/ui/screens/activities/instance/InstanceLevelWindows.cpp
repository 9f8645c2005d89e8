#include "activities/core/ActivityBase.h"
#include "activities/core/LevelHosts.h"
#include "data/player/DataManager.h"
#include "engine/base/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "ui/GuiGameStage/UI_LoseResCom.h"
#include "ui/GuiInstance/UI_ActInsPauseUIWin.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/level/LevelFailedUIWin_UIView.h"

// Lists the tickets that this try has cost, and nothing else.
static void InitResNum(GuiGameStage::UI_Com_FailedUIInfo &info)
{
    info.m_loseRes.Select("some");
    info.m_com_LoseResInfo.m_LoseResList.Show<GuiGameStage::UI_LoseResCom>(1, [](int, GuiGameStage::UI_LoseResCom &cell) {
        cell.m_Icon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, "入场券"));
        cell.m_NumText.SetText(Format("x{0}", ActivityBase::Ask<InstanceHost>().GetCurrentTry().tickets));
    });
}

// Asks before a level of the fair is left. It replaces the pause window and keeps the level paused.
class ActInsPauseUIWin_UIView final : public ScreenOf<GuiInstance::UI_ActInsPauseUIWin>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_PauseCom;
        InitResNum(window.m_Losses);
        window.m_Btn_Cancel.OnClick([this] { Close(); });
        window.m_Btn_Stay.OnClick([this] { Close(); });
        window.m_Btn_QuitConfirm.OnClick([this] { OnClickQuitConfirm(); });
    }

private:
    void OnEnable() override { GameEntry::GameController().PauseGame(); }
    void OnDisable() override { GameEntry::GameController().StopPauseGame(); }
    void OnClickQuitConfirm()
    {
        Close();
        GameEntry::GameController().PopRestartGameUI();
    }
};

// A plainer failure window for levels of the fair. The level flow opens the common window instead.
class ActInsLevelFailedUIWin_UIView final : public LevelFailedUIWin_UIView
{
public:
    ActInsLevelFailedUIWin_UIView()
        : LevelFailedUIWin_UIView(
              {.hasVideo = false, .showsProgress = false, .opensLock = false, .offersWhenTimeIsUp = false, .undoNamesMode = false})
    {
    }

private:
    void ShowLosses(GuiGameStage::UI_Com_FailedUIInfo &info) override { InitResNum(info); }
};

static const Screen<ActInsPauseUIWin_UIView> pauseScreen(UISortingOrder::ActInsPauseUIWin_UIView);
static const Screen<ActInsLevelFailedUIWin_UIView> failedScreen(UISortingOrder::ActInsLevelFailedUIWin_UIView);
