#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_WaitNetUI.h"
#include "ui/GuiGameStage/UI_WaitUI.h"

namespace
{
// Over everything while a store or a login is at work; whoever opened it closes it.
class WaitUI_UIView final : public ScreenOf<GuiGameStage::UI_WaitUI>
{
};

// The same while the club's server is asked. The player may go on without waiting: a tap closes it.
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
