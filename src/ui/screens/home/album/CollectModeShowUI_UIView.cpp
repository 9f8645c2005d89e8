#include "engine/scene/Showcase.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_CollectModeShowUI.h"

// Shows one good in 3D. It turns slowly until the first touch, and from then on follows the finger.
class CollectModeShowUI_UIView final : public ScreenOf<GuiGameStage::UI_CollectModeShowUI>
{
public:
    void OnOpen(const std::string &modeName)
    {
        ui().SetOpaque(true);
        ui().m_CloseBtn.OnClick([this] { Close(); });
        if(const auto &models = GameEntry::GoodModels().Get())
            ui().m_ModePosition.SetGuest(std::make_unique<scene::Showcase>(models, modeName));
        scene::ManualRotation(ui().m_ModePosition, ui());
    }
};

static const Screen<CollectModeShowUI_UIView> screen(UISortingOrder::CollectModeShowUI_UIView);
