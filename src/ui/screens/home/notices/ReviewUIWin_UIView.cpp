/*
 * Fills the window with three pictures of goods and connects its buttons: agreeing closes the
 * window and opens the store page, while the reject and cancel buttons only close it.
 */
#include "data/config/GameConfig.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "platform/device/PlatformUtilityManager.h"
#include "ui/GuiGameStage/UI_ReviewUIWin.h"

// Asks for a rating in the store.
class ReviewUIWin_UIView final : public ScreenOf<GuiGameStage::UI_ReviewUIWin>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_ReviewUICom;
        GoodModels &goods = GameEntry::GoodModels();
        window.m_Good1.SetTexture(goods.GetPicture("penguin"));
        window.m_Good2.SetTexture(goods.GetPicture("duck"));
        window.m_Good3.SetTexture(goods.GetPicture("teddy"));
        window.m_Btn_agree.OnClick([this] { OnClickAgreeBtn(); });
        window.m_Btn_reject.OnClick([this] { Close(); });
        window.m_Btn_Cancel.OnClick([this] { Close(); });
    }

private:
    // Phones name their own store; other platforms keep the description's text.
    void OnLanguage() override
    {
#if defined(__ANDROID__)
        ui().m_ReviewUICom.m_Text_hint.SetText(GetLang("评价页提示语安卓"));
#elif defined(__ENVIRONMENT_IPHONE_OS_VERSION_MIN_REQUIRED__)
        ui().m_ReviewUICom.m_Text_hint.SetText(GetLang("评价页提示语"));
#endif
    }

    void OnClickAgreeBtn()
    {
        // Closes before handing over to the store, so the window does not wait for the player's
        // return and goes away whether or not the page could be opened.
        Close();
        PlatformUtilityManager::OpenNativeUrl(GameConfig::StorePage);
    }
};

static const Screen<ReviewUIWin_UIView> screen(UISortingOrder::ReviewUIWin_UIView);
