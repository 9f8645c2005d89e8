/*
 * Opens and closes the strip that shows the reward. isOpen holds the wanted state, while the
 * animations may still be catching up. Show starts a timed task that ends in Hide.
 */
#include "ui/screens/level/hud/HudPrize.h"
#include "engine/gui/Stage.h"
#include "ui/screens/common/RewardStrip.h"

HudPrize::HudPrize(GuiGameStage::UI_GameStageUI &ui, const RewardSetInfo &prize) : strip(ui.m_DisposableLevelRewardCom)
{
    gui::Object &box = ui.m_DisposableBoxBtn;
    ShowRewardStrip(strip.m_RewardLoader, prize);
    box.SetVisible(true);
    box.OnClick([this] { isOpen ? Hide() : Show(); });
    // The box is left out because its own click toggles the strip: a touch that closed it would
    // let the click open it again.
    gui::Stage::Current().AnyTouch().Add(this, [this, &box](gui::Touch &touch) {
        if(!gui::Stage::Current().Reaches(touch.position, box))
            Hide();
    });
}

// The handler captures `this`, so it must not outlive the object.
HudPrize::~HudPrize() { gui::Stage::Current().AnyTouch().Remove(this); }

void HudPrize::Show()
{
    isOpen = true;
    // A hiding animation that ran on would make the reopened strip invisible at its end.
    strip.m_Hide.Stop();
    strip.SetVisible(true);
    hideDisposableLevelRewardCo = HideLater();
}

Task<> HudPrize::HideLater()
{
    co_await strip.m_Show.Played();
    co_await Seconds(2);
    Hide();
}

void HudPrize::Hide()
{
    // Every touch outside the box comes here, so a closed strip has to ignore the call.
    if(!std::exchange(isOpen, false))
        return;
    hideDisposableLevelRewardCo.Cancel();
    strip.m_Show.Stop();
    strip.m_Hide.Play([&strip = strip] { strip.SetVisible(false); });
}
