#include "activities/chests/ActivityLoopChest.h"
#include "data/player/DataManager.h"
#include "engine/base/Text.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_LevelChestUIWin.h"

// Explains the level chest and shows its progress.
class LevelChestUIWin_UIView final : public ScreenOf<GuiGameStage::UI_LevelChestUIWin>
{
public:
    void OnOpen()
    {
        ui().m_ChestCom.m_Btn_Cancel.OnClick([this] { Close(); });
        ui().m_ChestCom.m_Btn_Continue.OnClick([this] { Close(); });
        const auto &chest = GameEntry::DataManager().Get<ActivityLevelChest>();
        const int needed = std::max(1, chest.GetMaxCntByID(chest.CurrentChestID));
        auto &bar = ui().m_ChestCom.m_LevelPB;
        bar.SetLimits(0, float(needed));
        bar.SetValue(0);
        bar.TweenValue(float(chest.CurrentProgress), 0.4f);
        bar.m_n2.SetText(Format("{0}/{1}", chest.CurrentProgress, needed));
    }
};

static const Screen<LevelChestUIWin_UIView> screen(UISortingOrder::LevelChestUIWin_UIView);
