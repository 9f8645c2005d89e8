#include "ui/screens/home/StatusBar.h"
#include "data/DataManager.h"
#include "data/PlayerGameData.h"
#include "data/PlayerHpData.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include <algorithm>

using gui::Ease;
using gui::Property;
using gui::Tween;

StatusBar::StatusBar(GuiGameStage::UI_MainMenu &screen) : screen(screen), playerHPUI(screen.m_Btn_PlayerHp), goldUI(screen.m_Btn_PlayerGold)
{
    playerHPUI.OnClick([this] { OnClickHPUI(); });
}

// ---- lives ----

void StatusBar::SetHPUIInfo()
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    if(!lives.UpdateHp)
        return;
    const std::size_t freeLives = GameEntry::NetManager().User().LivesBank.size();
    playerHPUI.m_HpType.SelectSilently(lives.IsInfiniteHP() ? 2 : lives.hp != lives.hpMax);
    playerHPUI.m_Text_HpLeftCnt.SetText(ToText(lives.hp));
    playerHPUI.m_Text_RecoverTime.SetText(TimeComponent::GetTimeStringInfiniteTime(lives.timeRecover));
    playerHPUI.m_Text_InfiniteTime.SetText(TimeComponent::GetTimeStringInfiniteTime(double(lives.infiniteHpTime)));
    playerHPUI.m_haveFreeLives.SelectSilently(freeLives ? 0 : 1);
    playerHPUI.m_FreeLivesNum.SetText(ToText(freeLives));
}

void StatusBar::OnClickHPUI()
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    const UserInfo &user = GameEntry::NetManager().User();
    UIManager &ui = GameEntry::UIManager();
    if(lives.hp == lives.hpMax)
        ui.OpenUI(user.LivesBank.empty() && !user.TeamId ? UISortingOrder::TeamTipUI_UIView : UISortingOrder::AcceptLivesUIWin_UIView);
    else if(!lives.IsInfiniteHP())
        ui.OpenUI(UISortingOrder::PurchaseLivesUIWin_UIView);
}

// ---- coins ----

void StatusBar::RefreshGoldCount()
{
    if(!goldFlying)
        goldUI.m_Text_Cnt.SetText(ToText(GameEntry::DataManager().PlayerGameData.GoldCnt));
}

Task<> StatusBar::FlyCoin(Vec2 from, Vec2 over, float after)
{
    auto &coin = screen.AddNew(std::make_unique<gui::Image>("coin"));
    coin.SetTouchable(false);
    coin.SetSize({100, 100});
    coin.SetPivot({0.5f, 0.5f}, true);
    coin.SetPosition(screen.FromStage(from));
    coin.SetAlpha(0);
    const Vec2 to = screen.FromStage(goldUI.m_Gold.Center()), middle = screen.FromStage(over);
    Tween(coin, Property::Alpha, {.x = 1}).After(after).In(0.1f);
    Tween spread(coin, Property::Position, {.x = middle.x, .y = middle.y});
    co_await spread.After(after).In(0.35f).Done();
    Tween flight(coin, Property::Position, {.x = to.x, .y = to.y});
    co_await flight.After(0.2f).In(0.45f, Ease::QuadIn).Done();
    coin.RemoveFromParent();
}

Task<> StatusBar::FlyGold(int count, Vec2 from, Vec2 over)
{
    static constexpr Vec2 places[] = {{0, -90}, {70, -60}, {100, 10}, {60, 80}, {0, 110}, {-70, 70}, {-100, 0}, {-60, -70}};
    static constexpr float apart = 0.06f;
    struct Flying
    {
        int &count;
        explicit Flying(int &count) : count(count) { ++count; }
        ~Flying() { --count; }
    };
    const int owned = GameEntry::DataManager().PlayerGameData.GoldCnt;
    {
        const Flying flying(goldFlying);
        float after = 0;
        goldUI.m_Text_Cnt.SetText(ToText(std::max(0, owned - count)));
        for(const Vec2 place : places)
            flights.Run(FlyCoin(from, over + place, after += apart));
        co_await Seconds(1 + apart);
        for(int landed = 1; landed <= int(std::size(places)); ++landed)
        {
            GameEntry::SoundComponent().PlaySound(SoundType::get_onecoins);
            goldUI.m_Text_Cnt.SetText(ToText(owned - count + int(std::int64_t(count) * landed / int(std::size(places)))));
            goldUI.m_Ef_Scale.Play();
            co_await Seconds(apart);
        }
        gui::PlayEffect(goldUI.m_PrefabPivot, "CoinFX");
    }
    RefreshGoldCount();
}
