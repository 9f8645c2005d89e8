/*
 * Registers a window that only informs: its cancel and continue buttons both just close it, and it
 * reads no progress or rewards.
 */
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_LevelChestUIWin.h"

// Explains the level chest.
class LevelChestUIWin_UIView final : public ScreenOf<GuiGameStage::UI_LevelChestUIWin>
{
public:
    void OnOpen()
    {
        ui().m_ChestCom.m_Btn_Cancel.OnClick([this] { Close(); });
        ui().m_ChestCom.m_Btn_Continue.OnClick([this] { Close(); });
    }
};

static const Screen<LevelChestUIWin_UIView> screen(UISortingOrder::LevelChestUIWin_UIView);
