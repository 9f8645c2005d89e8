#include "frame/start/LoadingUI_UIView.h"
#include "frame/Device.h"
#include <algorithm>
#include <cctype>

static const Screen<LoadingUI_UIView> screen(UISortingOrder::LoadingUI_UIView);

// Enough for support to find the player. The whole of it is a key to the player's account.
static std::string ShownId()
{
    std::string id = GameEntry::Device().GetDeviceId().substr(0, 8);
    std::ranges::transform(id, id.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    return id;
}

void LoadingUI_UIView::OnOpen()
{
    ui().m_BG.SetUrl("Home_CornerShop");
    SetProgress(0, false);
    ui().m_txt_UserDeviceID.SetVar("id", ShownId());
    ui().m_txt_UserDeviceID.SetVisible(!ShownId().empty());
    ui().m_btn_ContactUs.OnClick([] { GameEntry::Device().OpenFeedbackEmail(); });
}

void LoadingUI_UIView::SetProgress(float percent, bool animated)
{
    if(animated)
        ui().m_Progress.TweenValue(percent, 0.25f);
    else
        ui().m_Progress.SetValue(percent);
}

void LoadingUI_UIView::Update()
{
    auto &progress = ui().m_Progress;
    progress.m_Text_Title.SetVar("per", int(progress.Value()));
    progress.m_Basket.SetX(progress.Value() / 100 * progress.Width() - progress.m_Basket.Width() / 2);
}

void LoadingUI_UIView::ShowDamage()
{
    ui().m_txt_UserDeviceID.SetVisible(true);
    ui().m_txt_UserDeviceID.SetText(GetLang("Some files of the game are damaged. Please install it again."));
}
