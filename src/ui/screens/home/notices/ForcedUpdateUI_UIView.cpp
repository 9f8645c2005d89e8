#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/tables/ForcedUpdateInfo.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "platform/device/PlatformUtilityManager.h"
#include "ui/GuiGameStage/UI_ForcedUpdateUI.h"

namespace
{
// Sends the player to the store for a newer version. If the update is mandatory, the window cannot be closed.
class ForcedUpdateUI_UIView final : public ScreenOf<GuiGameStage::UI_ForcedUpdateUI>
{
public:
    void OnOpen();

private:
    bool IsOptional() const { return forcedUPdateInfo.ForcedUpdateBtn == 1; }
    void BtnJumpOnClick();

    ForcedUpdateInfo forcedUPdateInfo;
};
}

static const Screen<ForcedUpdateUI_UIView> screen(UISortingOrder::ForcedUpdateUI_UIView);

void ForcedUpdateUI_UIView::OnOpen()
{
    const ForcedUpdateInfo *row = GameEntry::ConfigManager().ForcedUpdateInfoDic->Find(1);
    forcedUPdateInfo = row ? *row : ForcedUpdateInfo{.ForcedUpdateBtn = 1};
    auto &window = ui().m_com_UI;
    GoodModels &goods = GameEntry::GoodModels();
    window.m_Good1.SetTexture(goods.GetPicture("cereal"));
    window.m_Good2.SetTexture(goods.GetPicture("teapot"));
    window.m_Good3.SetTexture(goods.GetPicture("gift"));
    window.m_btn_Close.SetVisible(IsOptional());
    window.m_btn_Close.OnClick([this] { Close(); });
    window.m_btn_Jump.OnClick([this] { BtnJumpOnClick(); });
}

// A table without a good link must not leave the player with a button that does nothing.
void ForcedUpdateUI_UIView::BtnJumpOnClick()
{
    if(!PlatformUtilityManager::OpenNativeUrl(forcedUPdateInfo.ForcedUpdateURL))
        PlatformUtilityManager::OpenNativeUrl(GameConfig::StorePage);
    if(IsOptional())
        Close();
}
