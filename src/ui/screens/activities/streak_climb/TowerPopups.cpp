/*
 * Defines the tower's preview window and registers the tower's step in the home pop-up queue. Show
 * calls PopWindow and then waits until the tower's popping flag is down and GainUI is gone. The
 * preview lowers that flag when it is disabled, which is how a window tells the waiting step that
 * it has finished.
 */
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityStreakClimb/UI_PreviewStreakClimbUI.h"
#include "ui/screens/activities/streak_climb/Tower.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/UIController.h"

namespace
{
// Announces the tower to a player below its level.
class PreviewStreakClimbUI_UIView final : public ScreenOf<GuiActivityStreakClimb::UI_PreviewStreakClimbUI>
{
public:
    void OnOpen()
    {
        ui().m_PreviewStreakClimbCom.m_SkinType.Select(Tower().GetSkinType());
        ui().m_PreviewStreakClimbCom.m_Btn_Close.OnClick([this] { Close(); });
    }

private:
    void OnLanguage() override
    {
        auto &window = ui().m_PreviewStreakClimbCom;
        window.m_Text_SubTitle.SetText(GetLang(Tower().GetSubTitleText()));
        UIController::PreViewBtnLanguage(window.m_Text_TipPreview, ActivityType::ActivityStreakClimb);
    }
    // Show waits for this flag, so the queue would stay held up if the preview went away without
    // lowering it.
    void OnDisable() override { Tower().SetUIPoping(false); }
};
}

static const Screen<PreviewStreakClimbUI_UIView> preview(UISortingOrder::PreviewStreakClimbUI_UIView);

static bool IsDue(ActivityStreakClimb &tower) { return tower.CanPopWindow(); }

// The tower's play button leads to the pre-level window, so the queue waits for that too.
static Task<> Show(PopupQueue &queue, ActivityStreakClimb &tower)
{
    // This comes before the wait, because the condition below also holds when no window has been
    // opened yet.
    tower.PopWindow();
    return queue.WithInputEnabled(
        Until([&tower] { return !tower.IsUIPoping() && !GameEntry::UIManager().GetShowingUI(UISortingOrder::GainUI_UIView); }));
}

static const RegisterPopup step(PopupOrder::StreakClimb, IsDue, Show);
