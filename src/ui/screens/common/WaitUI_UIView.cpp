#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_WaitNetUI.h"
#include "ui/GuiGameStage/UI_WaitUI.h"

namespace
{
// Covers the screen during a purchase or login. The caller closes it.
class WaitUI_UIView final : public ScreenOf<GuiGameStage::UI_WaitUI>
{
};

// The same during requests to the club server, but a tap closes it and the player can continue.
class WaitNetUI_UIView final : public ScreenOf<GuiGameStage::UI_WaitNetUI>
{
public:
    void OnOpen()
    {
        gui::Object &wheel = ui().m_n0;
        wheel.FocusOut().Set([this] { Close(); });
        wheel.TakeFocus();
    }
};
}

static const Screen<WaitUI_UIView> waitUI(UISortingOrder::WaitUI_UIView);
static const Screen<WaitNetUI_UIView> waitNetUI(UISortingOrder::WaitNetUI_UIView);
