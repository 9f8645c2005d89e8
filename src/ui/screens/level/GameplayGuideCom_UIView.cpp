#include "frame/ui/ScreenOf.h"
#include "game/flow/GameController.h"
#include "ui/GuiGameStage/UI_GameplayGuideCom.h"

// Explains boxes. The level is paused while it is open.
class GameplayGuideCom_UIView final : public ScreenOf<GuiGameStage::UI_GameplayGuideCom>
{
public:
    void OnOpen()
    {
        GameController &game = GameEntry::GameController();
        ui().m_Good1.SetTexture(game.GetGoodPicture("duck"));
        ui().m_Good2.SetTexture(game.GetGoodPicture("apple"));
        ui().m_Good3.SetTexture(game.GetGoodPicture("cocoa"));
        ui().m_Speaker.SetTexture(game.GetGoodPicture("teddy"));
        ui().m_Btn.OnClick([this, &game] {
            game.GetGuides().OnGuideClick(GuideTimeType::OnBoxGuideOver);
            Close();
        });
        ui().m_Play.Play();
    }
};

static const Screen<GameplayGuideCom_UIView> screen(UISortingOrder::GameplayGuideCom_UIView);
