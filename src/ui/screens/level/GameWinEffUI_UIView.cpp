#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "ui/GuiGameStage/UI_GameWinEffUI.h"
#include "ui/screens/level/GameStageUI_UIView.h"
#include "ui/screens/level/hud/HudSpace.h"

namespace
{
// The celebration over the cleared board, before the result is shown. It ends by itself, or earlier with a tap.
class GameWinEffUI_UIView final : public ScreenOf<GuiGameStage::UI_GameWinEffUI>
{
public:
    void OnOpen(Vec2 tray); // pixels from the lower left corner of the screen; the star starts there

private:
    static bool IsSpecialMode() { return GameEntry::GameController().GetCurentGameMode() != GameMode::normal; } // these modes earn no stars
    void OnShow() override;
    void SetEff();
    Task<> EndWithATap();
    void Finish();

    Vec2 trayPlace; // on this screen
};

struct Firework
{
    GuiGameStage::UI_EffCom &place;
    const char *effect;
    float scale = 0; // 0: the component's own scale
};
}

static const Screen<GameWinEffUI_UIView> screen(UISortingOrder::GameWinEffUI_UIView);

static void PlayEff(const Firework &firework)
{
    Effect &effect = gui::PlayEffect(firework.place.m_eff, firework.effect).effect;
    if(firework.scale > 0)
        effect.scale = firework.scale;
    effect.Play();
}

void GameWinEffUI_UIView::OnOpen(Vec2 tray) { trayPlace = FromPixel(ui(), tray); }

void GameWinEffUI_UIView::OnShow()
{
    ui().m_GameMode.Select(IsSpecialMode() ? "Special" : "normal");
    SetEff();
}

void GameWinEffUI_UIView::SetEff()
{
    GameEntry::SoundComponent().PlaySound(SoundType::levelsuccess);
    gui::PlayEffect(ui().m_TopEff, "GameWinRibbonEff");
    const Vec2 way = trayPlace - ui().FromStage(ui().m_Star.Center());
    ui().m_Play.SetValue("EffStart1", {.x = way.x, .y = way.y});

    const Firework fireworks[] = {{ui().m_Eff1, "FireworksEff", 50}, {ui().m_Eff2, "FireworksEff", 40}, {ui().m_Eff3, "FireworksEff", 70},
                                  {ui().m_Eff4, "Fireworks2Eff"},    {ui().m_Eff5, "FireworksEff"},     {ui().m_Eff6, "Fireworks2Eff"},
                                  {ui().m_Eff7, "Fireworks2Eff"}};
    for(int label = 0; const Firework &firework : fireworks)
        ui().m_Play.SetHook(Format("EffEnd{0}", ++label), [firework] { PlayEff(firework); });
    ui().m_Star.m_Play.SetHook("StarEff", [this] { gui::PlayEffect(ui().m_Star.m_Eff, "GameWinStarEff"); });
    ui().m_Play.Play([this] { Finish(); });
    Run(EndWithATap());
}

// A quick player is still tapping goods when the level is won.
Task<> GameWinEffUI_UIView::EndWithATap()
{
    co_await Seconds(0.3);
    ui().SetOpaque(true);
    ui().OnClick([this] { ui().m_Play.Stop(true); });
}

// Moves what outlasts this screen to the HUD: the fading dark background, the confetti, the last fireworks, and the star for the next
// window.
void GameWinEffUI_UIView::Finish()
{
    if(auto *hud = GameEntry::UIManager().GetShowingUI<GameStageUI_UIView>())
    {
        gui::Object &dusk = ui().m_BG;
        hud->GetRootGcom()->Adopt(dusk);
        gui::Tween(dusk, gui::Property::Alpha, {.x = 0}).In(0.4f, gui::Ease::QuadIn).Then([&dusk] { dusk.RemoveFromParent(); });
        for(gui::Object *effect : std::initializer_list<gui::Object *>{&ui().m_TopEff, &ui().m_Eff1, &ui().m_Eff2, &ui().m_Eff3,
                                                                       &ui().m_Eff4, &ui().m_Eff5, &ui().m_Eff6, &ui().m_Eff7})
            hud->GetRootGcom()->Adopt(*effect);
        if(!IsSpecialMode())
        {
            hud->EndStar = ui().m_Star.m_n1;
            hud->GetRootGcom()->Adopt(*hud->EndStar);
        }
    }
    Close();
}
