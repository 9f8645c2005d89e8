#include "engine/gui/Stage.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_RewardFlyUIWin.h"
#include "ui/screens/common/AnimationController.h"

// A temporary coin counter for screens that have none. Opened and closed by the coin animation.
class RewardFlyUIWin_UIView final : public ScreenOf<GuiGameStage::UI_RewardFlyUIWin>
{
public:
    void OnOpen() { GameEntry::AnimationController().ShowGoldOn(ui().m_ReawrdFlyCom.m_GoldCom); }

private:
    void OnEnable() override { untouchable.emplace(); }
    void OnDisable() override { untouchable.reset(); }

    std::optional<gui::InputLock> untouchable;
};

static const Screen<RewardFlyUIWin_UIView> screen(UISortingOrder::RewardFlyUIWin_UIView);
