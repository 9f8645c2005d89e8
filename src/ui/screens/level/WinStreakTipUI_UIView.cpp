#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_WinStreakTipUI.h"

// Explains the pre-level window. All texts are in its description.
class WinStreakTipUI_UIView final : public ScreenOf<GuiGameStage::UI_WinStreakTipUI>
{
};

static const Screen<WinStreakTipUI_UIView> screen(UISortingOrder::WinStreakTipUI_UIView);
