/*
 * Presents the goods that a win has unlocked, in two steps that follow each other in one
 * coroutine. The box animation, which also fills the progress bar, must end before the shelf
 * appears and receives its goods. Both buttons start the same claim, which may show an
 * advertisement and then hands the stored win data to the next window. While this window is
 * enabled, the star that waits on the HUD is hidden.
 */
#include "data/config/ConfigManager.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Log.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "engine/scene/Showcase.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "game/flow/LevelAds.h"
#include "ui/GuiGameStage/UI_GameWinCollectUI.h"
#include "ui/screens/level/GameStageUI_UIView.h"
#include <cmath>

using gui::Ease;
using gui::Property;
using gui::Tween;

namespace
{
// Shows the goods that a won level has unlocked: a box fills and opens, and the goods rotate on a shelf.
class GameWinCollectUI_UIView final : public ScreenOf<GuiGameStage::UI_GameWinCollectUI>
{
public:
    Task<> OnOpen(GameWinData win);

private:
    void OnEnable() override { ShowStar(false); }
    void OnDisable() override { ShowStar(true); }
    static void ShowStar(bool visible);
    Task<> PlayOpenAnimation();
    void InitMode();
    Task<> OnClaimClick();

    GameWinData gameWinData;
};
}

static const Screen<GameWinCollectUI_UIView> screen(UISortingOrder::GameWinCollectUI_UIView);

Task<> GameWinCollectUI_UIView::OnOpen(GameWinData win)
{
    gameWinData = win;
    auto &goods = ui().m_GameWinCollectUICom;
    goods.m_ClaimBtn.OnClick([this] { Run(OnClaimClick()); });
    goods.m_Btn_Close.OnClick([this] { Run(OnClaimClick()); });
    co_await PlayOpenAnimation();
    ui().m_BoxOpenCom.SetVisible(false);
    goods.SetVisible(true);
    goods.m_Enter.Play();
    InitMode();
}

void GameWinCollectUI_UIView::ShowStar(bool visible)
{
    if(auto *hud = GameEntry::UIManager().GetShowingUI<GameStageUI_UIView>())
        hud->SetStartVis(visible);
}

Task<> GameWinCollectUI_UIView::PlayOpenAnimation()
{
    auto &box = ui().m_BoxOpenCom;
    auto &gift = box.m_BoxOpenAni;
    if(const auto &models = GameEntry::GoodModels().Get(); models && Texture::Possible())
    {
        // The picture is drawn at the size it has on the screen. Rounding up keeps it from falling
        // short: at 0.33 pixels per unit, 303.6 by 379.5 becomes 304 by 380.
        const Vec2 pixels = Vec2{920, 1150} * gui::Stage::Current().PixelsPerUnit();
        const auto picture = scene::Portraits::Make(models, "gift", int(std::ceil(pixels.x)), int(std::ceil(pixels.y)));
        gift.m_Lid.m_Gift.SetTexture(picture);
        gift.m_Body.m_Gift.SetTexture(picture);
    }
    box.m_BoxProgress.SetMaximum(float(gameWinData.collectMax));
    // The bar starts one short of collectCurent and runs to collectMax when the box lands. With
    // both at 5 it goes from 4 to 5.
    box.m_BoxProgress.SetValue(float(gameWinData.collectCurent - 1));
    gift.m_t0.SetHook("Landed", [this] { ui().m_BoxOpenCom.m_BoxProgress.TweenValue(float(gameWinData.collectMax), 0.3f); });
    gift.m_t0.SetHook("Opened", [this] { gui::PlayEffect(ui().m_Burst, "GameWinStarEff"); });
    ui().SetOpaque(true);
    ui().OnClick([&gift] { gift.m_t0.Stop(); }); // a tap opens it at once
    co_await gift.m_t0.Played();
    ui().m_Flashing.Play();
}

// There are layouts for two, three, six and eight goods. Other numbers use the first places of the next larger layout. The goods hop to
// their places one after the other.
void GameWinCollectUI_UIView::InitMode()
{
    auto &shelf = ui().m_GameWinCollectUICom;
    const std::vector<int> &ids = gameWinData.unlockModes;
    const auto &models = GameEntry::GoodModels().Get();
    // Four goods select the layout with six places and fill ModeLoader6_1 to ModeLoader6_4. With
    // more than eight, only the first eight are shown.
    const int places = ids.size() <= 2 ? 2 : ids.size() == 3 ? 3 : ids.size() <= 6 ? 6 : 8;
    shelf.m_Count.Select(ToText(places));
    for(int i = 0; models && i < std::min(int(ids.size()), places); ++i)
    {
        const GoodModelInfo *good = GameEntry::GoodModels().FindGood(ids[std::size_t(i)]);
        // An unknown good leaves its place empty; those after it keep their own places and delays.
        if(!good)
            continue;
        gui::Graph &place = *shelf.Find<gui::Graph>(Format("ModeLoader{0}_{1}", places, i + 1));
        place.SetNewGuest(std::make_unique<scene::Showcase>(models, good->modeName));
        const float after = 0.1f * float(i);
        // Hidden from the start, because the third good, for example, waits 0.2 seconds before it
        // fades in and drops.
        place.SetAlpha(0);
        Tween(place, Property::Alpha, {.x = 1}).After(after).In(0.12f);
        Tween(place, Property::Offset, {}).From({.y = -220}).After(after).In(0.5f, Ease::BounceOut);
    }
}

Task<> GameWinCollectUI_UIView::OnClaimClick()
{
    // Held until the coroutine ends, also during the advertisement, so that a second tap cannot
    // start another claim.
    const InputLock lock(*this);
    GameController &game = GameEntry::GameController();
    if(GameEntry::DataManager().ClassifyData.IsNormalInterAdVariation())
    {
        co_await LevelAds::InterstitialAd(game.GetCurentGameMode());
        Log::Debug("主线关卡插屏提前2");
    }
    // If the result window does not open, the game is closed here, because the player would
    // otherwise be left without a next step.
    if(!GameEntry::UIManager().OpenUI(UISortingOrder::LevelSuccessUIWin_UIView, gameWinData))
        game.CloseGame();
    Close();
}
