/*
 * Shows the start-up progress, the device id and a notice about damaged files. SetProgress changes
 * the bar, and Update derives the percentage text and the basket's place from the bar's current
 * value each frame.
 */
#include "frame/start/LoadingUI_UIView.h"
#include "frame/Device.h"
#include "frame/ui/UISortingOrder.h"

static const Screen<LoadingUI_UIView> screen(UISortingOrder::LoadingUI_UIView);

void LoadingUI_UIView::OnOpen()
{
    ui().m_BG.SetUrl("Home_CornerShop");
    SetProgress(0, false);
    const std::string id = GameEntry::Device().GetShownId();
    ui().m_txt_UserDeviceID.SetVar("id", id);
    ui().m_txt_UserDeviceID.SetVisible(!id.empty());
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
    // Puts the basket's middle at the end of the filled part: value 50, width 400 and a basket of
    // 60 give 200 - 30 = 170.
    progress.m_Basket.SetX(progress.Value() / 100 * progress.Width() - progress.m_Basket.Width() / 2);
}

void LoadingUI_UIView::ShowDamage()
{
    // OnOpen hides this text when there is no id.
    ui().m_txt_UserDeviceID.SetVisible(true);
    ui().m_txt_UserDeviceID.SetText(GetLang("Some files of the game are damaged. Please install it again."));
}
