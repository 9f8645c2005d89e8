/*
 * Shows the star count for the current chest as it stands on opening; the values are read once,
 * and both buttons just close the window.
 */
#include "activities/chests/ActivityLoopChest.h"
#include "data/player/DataManager.h"
#include "engine/base/Text.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_StarChestUIWin.h"

// Shows the progress of the star chest.
class StarChestUIWin_UIView final : public ScreenOf<GuiGameStage::UI_StarChestUIWin>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_StarChestUICom;
        const auto &chest = GameEntry::DataManager().Get<ActivityStarChest>();
        // At least 1, so that a maximum of 0 still gives the bar a range above zero.
        const int needed = std::max(1, chest.GetMaxCntByID(chest.CurrentChestID));
        window.m_Btn_Cancel.OnClick([this] { Close(); });
        window.m_Btn_Continue.OnClick([this] { Close(); });
        window.m_StarPB.SetLimits(0, float(needed));
        // Starts empty so that the tween visibly fills the bar in 0.4 seconds.
        window.m_StarPB.SetValue(0);
        window.m_StarPB.TweenValue(float(chest.CurrentProgress), 0.4f);
        window.m_StarPB.m_n2.SetText(Format("{0}/{1}", chest.CurrentProgress, needed));
    }
};

static const Screen<StarChestUIWin_UIView> screen(UISortingOrder::StarChestUIWin_UIView);
