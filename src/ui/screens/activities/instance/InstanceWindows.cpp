/*
 * Holds the fair's simple windows: the season's start, its end, the source of more tickets and the
 * tips. Their buttons close them, and where another screen should follow, it is opened from a
 * close action that is set before Close is called. The start and end windows also tell the
 * activity that they have been opened.
 */
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiInstance/UI_ActInsEndWin.h"
#include "ui/GuiInstance/UI_ActInsGetMoreTicketsWin.h"
#include "ui/GuiInstance/UI_ActInsStartWin.h"
#include "ui/GuiInstance/UI_ActInsTipUI.h"
#include "ui/screens/activities/instance/InstanceScreens.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/level/GainUI_UIView.h"

using namespace GuiInstance;

// Announces a season, once, and leads to its map. For a player below the unlock level it is the preview.
class ActInsStartWin_UIView final : public InstanceScreen<UI_ActInsStartWin>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_ActInsStartUI;
        // The same condition picks the locked page here and decides below whether PopStartWindow
        // is called, so a preview does not count as the season's announcement.
        window.m_Locked.Select(!Fair().ActivityCanOpen());
        window.m_Btn_Start.OnClick([this] { OnStart(); });
        window.m_Btn_Close.OnClick([this] { Close(); });
        window.m_Btn_Preview.OnClick([this] { Close(); });
        if(Fair().ActivityCanOpen())
            Fair().PopStartWindow();
    }

private:
    void OnLanguage() override
    {
        UIController::PreViewBtnLanguage(ui().m_ActInsStartUI.m_Btn_Preview, ActivityType::ActivityInstance);
        // Fills in the time at once instead of leaving it until the next second.
        UpdateBySecond();
    }
    void UpdateBySecond() override { ui().m_ActInsStartUI.m_Time.SetTitle(Fair().GetLimitTimeStr()); }
    void OnStart()
    {
        // The condition is tested again when the window closes, because the season may have ended
        // while it was open; the map is then not opened.
        SetCloseAction([] {
            if(Fair().ActivityCanOpen())
                GameEntry::UIManager().OpenUI(UISortingOrder::ActivityInstanceUI_UIView, "弹窗进入");
        });
        Close();
    }
};

// Congratulates the player once, after the last level.
class ActInsEndWin_UIView final : public InstanceScreen<UI_ActInsEndWin>
{
public:
    void OnOpen()
    {
        ui().m_ActInsEndUI.m_Btn_Done.OnClick([this] { Close(); });
        Fair().PopEndWindow();
    }
};

// Says where tickets come from, and leaves the map for the next main level.
class ActInsGetMoreTicketsWin_UIView final : public InstanceScreen<UI_ActInsGetMoreTicketsWin>
{
public:
    void OnOpen()
    {
        ui().m_Com.m_Btn_Close.OnClick([this] { Close(); });
        ui().m_Com.m_Btn_GoToLevel.OnClick([this] { OnGoToLvlClicked(); });
    }

private:
    void OnGoToLvlClicked()
    {
        // Set before anything closes, so that the flag is already in place when the map goes.
        Fair().DoNotStartPopCoroutine = true;
        // The close action must be registered before Close, which is what sets it off. The map is
        // closed separately, since it lies under this window.
        SetCloseAction([] { GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView, GainState::FirstTry); });
        Close();
        GameEntry::UIManager().CloseUI(UISortingOrder::ActivityInstanceUI_UIView);
    }
};

// Adds no behaviour of its own. The map's playback opens it and waits until it is closed.
class ActInsTipUI_UIView final : public ScreenOf<UI_ActInsTipUI>
{
};

static const Screen<ActInsStartWin_UIView> start(UISortingOrder::ActInsStartWin_UIView);
static const Screen<ActInsEndWin_UIView> end(UISortingOrder::ActInsEndWin_UIView);
static const Screen<ActInsGetMoreTicketsWin_UIView> tickets(UISortingOrder::ActInsGetMoreTicketsWin_UIView);
static const Screen<ActInsTipUI_UIView> rules(UISortingOrder::ActInsTipUI_UIView);
