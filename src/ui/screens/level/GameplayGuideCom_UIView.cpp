/*
 * Fills a page about boxes with pictures of four goods and starts its animation; the button tells
 * the guides that the page is finished and closes it.
 */
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_GameplayGuideCom.h"

// Explains boxes. The level is paused while it is open.
class GameplayGuideCom_UIView final : public ScreenOf<GuiGameStage::UI_GameplayGuideCom>
{
public:
    void OnOpen()
    {
        GoodModels &goods = GameEntry::GoodModels();
        ui().m_Good1.SetTexture(goods.GetPicture("duck"));
        ui().m_Good2.SetTexture(goods.GetPicture("apple"));
        ui().m_Good3.SetTexture(goods.GetPicture("cocoa"));
        ui().m_Speaker.SetTexture(goods.GetPicture("teddy"));
        ui().m_Btn.OnClick([this] {
            // The guides get the tap before the window begins to close.
            GameEntry::GameController().GetGuides().OnGuideClick(GuideTimeType::OnBoxGuideOver);
            Close();
        });
        ui().m_Play.Play();
    }
};

static const Screen<GameplayGuideCom_UIView> screen(UISortingOrder::GameplayGuideCom_UIView);
