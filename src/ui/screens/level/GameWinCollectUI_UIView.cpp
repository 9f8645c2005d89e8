#include "data/ClassifyData.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/scene/Showcase.h"
#include "frame/ui/ScreenOf.h"
#include "game/GameController.h"
#include "ui/GuiGameStage/UI_GameWinCollectUI.h"

namespace
{
// The goods that a won level has unlocked: a box fills and opens, and they turn on a shelf.
class GameWinCollectUI_UIView final : public ScreenOf<GuiGameStage::UI_GameWinCollectUI>
{
public:
    Task<> OnOpen(GameWinData win);

private:
    void ShowGoods();
    void OnClaimClick();
    GameWinData gameWinData;
};
}

static const Screen<GameWinCollectUI_UIView> screen(UISortingOrder::GameWinCollectUI_UIView);

Task<> GameWinCollectUI_UIView::OnOpen(GameWinData win)
{
    gameWinData = win;
    auto &goods = ui().m_GameWinCollectUICom;
    auto &box = ui().m_BoxOpenCom;
    goods.m_ClaimBtn.OnClick([this] { OnClaimClick(); });
    goods.m_Btn_Close.OnClick([this] { OnClaimClick(); });
    ShowGoods();

    box.m_BoxOpenAni.m_Gift.SetTexture(GameEntry::GameController().GetGoodPicture("gift"));
    box.m_BoxProgress.SetMaximum(float(win.collectMax));
    box.m_BoxProgress.SetValue(float(win.collectCurent - 1));
    gui::Transition &opening = box.m_BoxOpenAni.m_t0;
    opening.Play();
    co_await Seconds(0.6);
    box.m_BoxProgress.TweenValue(float(win.collectMax), 0.3f);
    co_await Until([&opening] { return !opening.Playing(); });

    ui().m_Flashing.Play();
    box.SetVisible(false);
    goods.SetVisible(true);
    goods.m_Enter.Play();
    gui::PlayEffect(goods.m_Burst, "GameWinStarEff");
}

// There are places for three, six and eight; other numbers take the first places of the next larger one.
void GameWinCollectUI_UIView::ShowGoods()
{
    auto &shelf = ui().m_GameWinCollectUICom;
    const std::vector<int> &ids = gameWinData.unlockModes;
    const auto &models = GameEntry::GameController().Models();
    const int places = ids.size() <= 3 ? 3 : ids.size() <= 6 ? 6 : 8;
    shelf.m_Count.Select(ToText(places));
    for(int i = 0; i < std::min(int(ids.size()), places); ++i)
        if(const GoodModelInfo *good = !models ? nullptr : GameEntry::ConfigManager().goodModelInfoDic->Find(ids[std::size_t(i)]))
            shelf.Find<gui::Graph>(Format("ModeLoader{0}_{1}", places, i + 1))
                ->SetGuest(std::make_unique<scene::Showcase>(models, good->modeName));
}

void GameWinCollectUI_UIView::OnClaimClick()
{
    const auto showResult = [win = gameWinData] {
        if(!GameEntry::UIManager().OpenUI(UISortingOrder::LevelSuccessUIWin_UIView, win))
            GameEntry::GameController().CloseGame();
    };
    if(GameEntry::DataManager().ClassifyData.IsNormalInterAdVariation())
        GameEntry::GameController().StartLevelInterstitialAd(showResult);
    else
        showResult();
    Close();
}
