#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "game/GameController.h"
#include "ui/GuiGameStage/UI_GameWinEffUI.h"

namespace
{
// A moment of joy over the cleared board, before anything is counted. It ends by itself, whatever becomes of its effects.
class GameWinEffUI_UIView final : public ScreenOf<GuiGameStage::UI_GameWinEffUI>
{
public:
    void OnOpen(Vec2 tray); // pixels from the lower left corner: there the star flies up
};
}

static const Screen<GameWinEffUI_UIView> screen(UISortingOrder::GameWinEffUI_UIView);

void GameWinEffUI_UIView::OnOpen(Vec2 tray)
{
    const gui::Stage &stage = gui::Stage::Current();
    const Vec2 place = ui().FromStage({tray.x / stage.PixelsPerUnit(), stage.Size().y - tray.y / stage.PixelsPerUnit()});
    ui().m_GameMode.Select(GameEntry::GameController().GetCurentGameMode() == GameMode::normal ? "normal" : "Special");
    gui::Object &star = ui().m_Star;
    const Vec2 home = star.Position();
    star.SetPosition(place - star.Size() / 2);
    gui::Tween(star, gui::Property::Position, {.x = home.x, .y = home.y}).In(0.5f);

    gui::PlayEffect(ui().m_TopEff, "GameWinRibbonEff");
    struct Firework
    {
        GuiGameStage::UI_EffCom &place;
        const char *effect;
        float scale;
    } fireworks[] = {{ui().m_Eff1, "FireworksEff", 50},  {ui().m_Eff2, "FireworksEff", 40}, {ui().m_Eff3, "FireworksEff", 70},
                     {ui().m_Eff4, "Fireworks2Eff", 50}, {ui().m_Eff5, "FireworksEff", 50}, {ui().m_Eff6, "Fireworks2Eff", 50},
                     {ui().m_Eff7, "Fireworks2Eff", 50}};
    for(int label = 0; const auto &[place, effect, scale] : fireworks)
        ui().m_Play.SetHook(Format("EffEnd{0}", ++label), [&graph = place.m_eff, effect = effect, scale = scale] {
            Effect &firework = gui::PlayEffect(graph, effect).effect;
            firework.scale = scale;
            firework.Play();
        });
    ui().m_Star.m_Play.SetHook("StarEff", [this] { gui::PlayEffect(ui().m_Star.m_Eff, "GameWinStarEff"); });
    ui().m_Play.Play([this] { Close(); });
}
