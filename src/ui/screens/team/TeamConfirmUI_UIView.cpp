#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_TeamConfirmUI.h"
#include "ui/screens/team/ConfirmData.h"

// Asks yes or no before the player leaves a club, hands it over or removes a member.
class TeamConfirmUI_UIView final : public ScreenOf<GuiGameStage::UI_TeamConfirmUI>
{
public:
    void OnOpen(const ConfirmData &data)
    {
        confirmData = data;
        auto &window = ui().m_TeamConfirmCom;
        window.m_TipText.SetText(data.tip);
        window.m_CloseBtn.OnClick([this] { Close(); });
        window.m_NoBtn.OnClick([this] { Close(); });
        window.m_YesBtn.OnClick([this] { OnClickYes(); });
    }

private:
    void OnClickYes()
    {
        if(const auto action = std::exchange(confirmData.YseCallback, nullptr))
            action();
        Close();
    }

    ConfirmData confirmData;
};

static const Screen<TeamConfirmUI_UIView> screen(UISortingOrder::TeamConfirmUI_UIView);
