#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/social/FacebookManager.h"
#include "ui/GuiGameStage/UI_FacebookLoginUI.h"

// A strip with one button that logs the player in, or out. It closes when a login succeeds.
class FacebookLoginUI_UIView final : public ScreenOf<GuiGameStage::UI_FacebookLoginUI>
{
public:
    void OnOpen()
    {
        ui().m_Com.m_Btn.OnClick(OnFacebookBtn);
        GameEntry::Event().Subscribe<FacebookLoginEventArg>(*this, &FacebookLoginUI_UIView::OnFacebookLogin);
    }

private:
    static void OnFacebookBtn()
    {
        if(FacebookManager::IsLogin)
            FacebookManager::LogOut();
        else
            FacebookManager::Login(FacebookManager::ByHand);
    }

    void OnFacebookLogin()
    {
        if(FacebookManager::IsLogin)
            Close();
    }
};

static const Screen<FacebookLoginUI_UIView> screen(UISortingOrder::FacebookLoginUI_UIView);
