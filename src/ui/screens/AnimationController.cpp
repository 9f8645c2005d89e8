/*
 * Shows rewards as pictures that fly over the screens to the counter, button or tab that stands
 * for them. FlyRewards splits off the gold, bursts the other items out around a point and then
 * sends the coins after them; FlyRewardToUI starts from places where a screen already shows the
 * rewards. The flights run in `flights`, not in the caller, and report through a Later that the
 * public methods await. Gold is withheld from ShownGold by goldInAir until its flight lands it.
 * The layer and the targets can vanish during a wait, so the flights hold them weakly and test
 * them again afterwards.
 */
#include "ui/screens/AnimationController.h"
#include "data/DataManager.h"
#include "data/GameConfig.h"
#include "data/PlayerGameData.h"
#include "data/PlayerHpData.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/GameUtils.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "ui/GuiGameStage/UI_HomeUI.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/GuiGameStage/UI_NumFloat.h"
#include "ui/GuiGameStage/UI_RewardFlyItem.h"
#include "ui/GuiGameStage/UI_RewardFlyUIWin.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/GuiExtension.h"
#include <algorithm>
#include <cmath>
#include <numbers>

using gui::Ease;
using gui::Property;
using gui::Tween;

namespace
{
// However a flight ends, it has arrived: nobody waits for ever.
struct Arrival
{
    // A reference is enough, because it names the coroutine's own parameter, which outlives the
    // locals of its body.
    const Later<bool> &arrived;
    ~Arrival() { arrived.Set(true); }
};
}

// A gold flight has eight coin pictures whatever the amount; only the floating number tells the
// real count.
static constexpr int coinsOfAFlight = 8, overAllScreens = 801;
static constexpr float betweenCoins = 0.05f, betweenItems = 0.1f, restsInTheOpen = 0.35f;

AnimationController::AnimationController(gui::Stage &stage) : layer(stage.Root().AddNew(std::make_unique<gui::Component>()))
{
    // The layer lies over the other screens, so it must let touches through to them.
    layer->SetTouchable(false);
    layer->SetSortingOrder(overAllScreens);
}

AnimationController::~AnimationController()
{
    // Goes first, since the flights draw on the layer and their GoldInAir objects write to
    // goldInAir when they are destroyed.
    flights.Cancel();
    if(layer)
        layer->RemoveFromParent();
}

// Gold can be spent while some is still in the air: with 100 owned and 120 flying the counter says
// 0, not -20.
int AnimationController::ShownGold() const { return std::max(0, GameEntry::DataManager().PlayerGameData.GoldCnt - goldInAir); }

// ---- where to ----

// Everything in it is a part of the owner and goes with it.
struct AnimationController::Target
{
    // Test this before using the raw pointers below, and again after each wait. It is also null in
    // the empty Target that FindTarget returns when the main menu isn't showing.
    Weak<gui::Component> owner;
    gui::Object *place = nullptr, *effect = nullptr;
    gui::Transition *hop = nullptr;
    SoundType sound = SoundType::get_star;
};

// The cast is unchecked, so UI must be the type of that screen's root component. Null means that
// the screen isn't showing.
template <class UI> static UI *Showing(UISortingOrder screen)
{
    const BaseUIView *view = GameEntry::UIManager().GetShowingUI(screen);
    return view ? static_cast<UI *>(view->GetRootGcom()) : nullptr;
}

// Lives to their counter, cards to the album, the rest to the way into the next level.
AnimationController::Target AnimationController::FindTarget(RewardType type)
{
    using enum RewardType;
    auto *home = Showing<GuiGameStage::UI_MainMenu>(UISortingOrder::MainMenu_UIView);
    if(!home)
        return {};
    if(type == HpCnt || type == InfiniteHpTime)
    {
        auto &lives = home->m_Btn_PlayerHp;
        return {lives, &lives.m_Heart, &lives.m_PrefabPivot, &lives.m_Ef_Scale, SoundType::get_life};
    }
    const bool card = type == commonCard || type == rareCard || type == legendaryCard;
    if(!card && home->m_MenuType.PageName() == "home")
    {
        // The menu's page number doubles as the row index in its list.
        auto &page = static_cast<GuiGameStage::UI_HomeUI &>(*home->m_MenuList.RowAt(home->m_MenuType.Page()));
        return {page, &page.m_Main, &page.m_Main, &page.m_Ef_PlayBtnScale};
    }
    // Away from the home page the play button is out of view, so a tab of the bottom bar takes its
    // place. Cards go to their tab from any page.
    auto &tab = card ? home->m_BottomCom.m_Btn_Bottom1 : home->m_BottomCom.m_Btn_Bottom2;
    return {tab, &tab, &tab.m_Pivot, &tab.m_Ef_Scale};
}

// The first screen found wins, in this order. Null makes GoldFlight open the purse window and ask
// again.
GuiGameStage::UI_MainMenuGoldButton *AnimationController::FindGoldCounter()
{
    if(auto *home = Showing<GuiGameStage::UI_MainMenu>(UISortingOrder::MainMenu_UIView))
        return &home->m_Btn_PlayerGold;
    if(auto *shop = Showing<GuiGameStage::UI_ShopUI>(UISortingOrder::ShopUI_UIView))
        return &shop->m_Btn_PlayerGold;
    if(auto *purse = Showing<GuiGameStage::UI_RewardFlyUIWin>(UISortingOrder::RewardFlyUIWin_UIView))
        return &purse->m_ReawrdFlyCom.m_GoldCom;
    return nullptr;
}

// ---- coins ----

static Vec2 Jitter(int coin)
{
    // Each coin turns 2.4 radians, about 137.5 degrees, further than the last, so no two of the
    // eight share a direction. The distance cycles through 30, 52.5 and 75.
    const float angle = float(coin) * 2.4f, distance = 30 + 45 * float(coin % 3) / 2;
    return {distance * std::cos(angle), distance * std::sin(angle)};
}

Task<> AnimationController::CoinFlight(Vec2 from, Weak<GuiGameStage::UI_MainMenuGoldButton> counter, float after)
{
    // The stage layer or the counter's screen may have gone during the delay.
    co_await Seconds(after);
    if(!layer || !counter)
        co_return;
    auto &coin = layer->AddNew(std::make_unique<gui::Image>(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, "FlyCoin")));
    coin.SetSize({100, 100});
    coin.SetPivot({0.5f, 0.5f}, true);
    coin.SetPosition(from);
    const Weak<gui::Object> flying(coin);
    // Recovers the coin's index from its delay: 0.15 / 0.05 + 0.5 gives 3. The half guards against
    // a quotient that falls just short of the whole number. The counter's place is read once,
    // here.
    const Vec2 over = from + Jitter(int(after / betweenCoins + 0.5f)), to = counter->m_Gold.Center();
    // The path bows through a point beside the middle of the straight line. From (400, 800) to
    // (100, 160) the bend is 640 / 16 = 40, and the middle (250, 480) becomes (210, 440).
    const float bend = std::abs(over.y - to.y) / 16;
    const Vec2 between = {(over.x + to.x) / 2 + (over.x >= to.x ? -bend : bend), (over.y + to.y) / 2 + (over.y < to.y ? bend : -bend)};
    Tween burst(coin, Property::Position, {.x = over.x, .y = over.y});
    co_await burst.In(GameConfig::GoldFlyTime0).Done();
    co_await Seconds(GameConfig::GoldWaitTime);
    if(!flying)
        co_return;
    Tween flight(coin, Property::Position, {.x = to.x, .y = to.y});
    flight.Through(std::vector(1, between)).In(GameConfig::GoldFlyTime1, Ease::Linear);
    co_await flight.Done();
    if(flying)
        coin.RemoveFromParent();
    if(!counter)
        co_return;
    gui::PlayEffect(counter->m_PrefabPivot, "CoinFX");
    counter->m_Ef_Scale.Play();
}

// The first coin to land sets the counter going.
Task<> AnimationController::GoldFlight(GoldInAir coins, Vec2 from, Later<bool> arrived)
{
    static constexpr UISortingOrder purse = UISortingOrder::RewardFlyUIWin_UIView;
    const Arrival end{arrived};
    // True only if no counter was showing and the purse did open; then this flight must close it
    // as well. The second search below finds the purse's counter.
    const bool purseOpened = !FindGoldCounter() && GameEntry::UIManager().OpenUI(purse);
    const Weak<GuiGameStage::UI_MainMenuGoldButton> counter = FindGoldCounter();
    const int count = coins.Count();
    const auto show = [this, counter] {
        if(counter)
            counter->m_Text_Cnt.SetText(ToText(ShownGold()));
    };
    show();
    GameEntry::SoundComponent().PlaySound(SoundType::get_coins);
    for(int coin = 0; coin < coinsOfAFlight; ++coin)
        flights.Run(CoinFlight(from, counter, float(coin) * betweenCoins));
    NumFloat(count, from);
    // This is the travel time of the first coin, which starts without a delay. The later ones land
    // while the counter is already running.
    co_await Seconds(GameConfig::GoldFlyTime0 + GameConfig::GoldWaitTime + GameConfig::GoldFlyTime1);
    // Counts up for about a second. Of 200 coins, 150 are still in the air at 0.25. A single coin
    // has nothing to count through and lands at once below.
    for(double time = 0; time < 1 && count > 1; time += Scheduler::Current().FrameTime())
    {
        coins.LandAllBut(count - int(count * time));
        show();
        // Half way through the count the caller may go on. With a purse of its own the flight
        // reports only at its end, through Arrival, after the purse is closed.
        if(time >= 0.5 && !purseOpened)
            arrived.Set(true);
        co_await NextFrame();
    }
    // The last frame falls short of a full second, so a rest is left: at 0.98, 4 of 200 coins.
    coins.LandAllBut(0);
    show();
    if(BaseUIView *view = purseOpened ? GameEntry::UIManager().GetShowingUI(purse) : nullptr)
    {
        co_await Seconds(0.3);
        view->Close();
    }
}

Task<> AnimationController::FlyGold(GoldInAir coins, Vec2 from)
{
    const Later<bool> arrived;
    // Without gold there is no sound and no purse window. The caller waits on `arrived` alone, so
    // giving up the wait doesn't stop the flight.
    if(coins.Count() < 1)
        co_return;
    flights.Run(GoldFlight(std::move(coins), from, arrived));
    co_await arrived;
}

void AnimationController::NumFloat(int count, Vec2 place)
{
    auto number = layer ? GuiGameStage::UI_NumFloat::CreateInstance() : nullptr;
    if(!number)
        return;
    auto &shown = layer->AddNew(std::move(number));
    shown.SetPosition(place - shown.Size() / 2);
    shown.m_Text_Num.SetVar("count", count);
    shown.m_Ef_Float.Play([&shown] { shown.RemoveFromParent(); });
}

// ---- everything else ----

// It pops up, rests where it can be seen, and shrinks into its counter.
Task<> AnimationController::ItemFlight(RewardType type, int count, Vec2 from, Vec2 over, float size, float wait, Later<bool> arrived)
{
    const Arrival end{arrived};
    auto made = layer ? GuiGameStage::UI_RewardFlyItem::CreateInstance() : nullptr;
    if(made)
    {
        auto &item = layer->AddNew(std::move(made));
        const Weak<gui::Object> flying(item);
        item.SetPivot({0.5f, 0.5f}, true);
        item.SetPosition(from);
        // Scales the item to the wanted width in stage units: 150 for an item 200 wide gives 0.75.
        item.SetScale(size / item.Width());
        item.m_Loader_Item.SetUrl(GuiExtension::GetRewardItemUrl(type));
        item.m_Text_Num.SetText(type == RewardType::GoldCnt ? ToText(count) : GuiExtension::GetRewardItemText(type, count));
        item.m_Tex_Light.SetVisible(wait > 0);
        // A wait of 0 means that a screen already showed the reward at this place and size, so it
        // leaves from there without popping up.
        if(wait > 0)
        {
            Tween(item, Property::Scale, {.x = item.Scale().x}).From({.x = 0, .y = 0}).In(0.25f, Ease::BackOut);
            Tween(item, Property::Position, {.x = over.x, .y = over.y}).In(0.25f, Ease::BackOut);
            // The wait includes the 0.25 s of the pop-up; 0.6 s leaves 0.35 s of rest.
            co_await Seconds(wait);
        }
        // Looked up only now, because the screen or menu page may have changed during the rest.
        const Target target = FindTarget(type);
        if(flying && target.owner)
        {
            item.m_Tex_Light.SetVisible(false);
            const Vec2 start = item.Position(), to = target.place->Center();
            Tween(item, Property::Scale, {.x = item.Scale().x * 0.4f}).In(GameConfig::ItemScaleTime, Ease::BackIn);
            Tween flight(item, Property::Position, {.x = to.x, .y = to.y});
            // The way leads through a point in line with the start at half the height: from (100,
            // 900) to (500, 100) it passes (100, 500).
            flight.Through(std::vector(1, Vec2{start.x, (start.y + to.y) / 2})).In(GameConfig::ItemFlyTime, Ease::BackIn);
            co_await flight.Done();
        }
        else if(flying)
        {
            // With no counter to go to, the item fades out where it is.
            Tween vanish(item, Property::Alpha, {.x = 0});
            co_await vanish.In(0.25f).Done();
        }
        if(flying)
            item.RemoveFromParent();
        // The target's screen may have closed during the flight, and its pointers with it.
        if(target.owner)
        {
            GameEntry::SoundComponent().PlaySound(target.sound);
            gui::PlayEffect(*target.effect, "CoinFX");
            target.hop->Play();
        }
    }
    GameEntry::DataManager().PlayerHpData.UpdateHp = true;
}

Task<> AnimationController::FlyRewardToUI(std::vector<ShownReward> rewards)
{
    // One Later for each reward; waiting for them in turn ends with the slowest flight.
    std::vector<Later<bool>> arrivals(rewards.size());
    for(std::size_t i = 0; i < rewards.size(); ++i)
    {
        const auto &[type, count, place, size] = rewards[i];
        flights.Run(type == RewardType::GoldCnt ? GoldFlight(GoldInAir(*this, count), place, arrivals[i])
                                                : ItemFlight(type, count, place, place, size, 0, arrivals[i]));
    }
    for(const Later<bool> &arrival : arrivals)
        co_await arrival;
}

// Adds up all gold entries and removes them from the list: gold 50, a life and gold 20 give 70 and
// leave the life.
static int TakeGold(RewardCounts &rewards)
{
    int gold = 0;
    for(const auto &[type, count] : rewards)
        gold += type == RewardType::GoldCnt ? count : 0;
    std::erase_if(rewards, [](const auto &reward) { return reward.first == RewardType::GoldCnt; });
    return gold;
}

// What lies under them steps back while they rest.
void AnimationController::DimBehind(float seconds)
{
    if(!layer)
        return;
    // Index 0 puts the dark ground beneath the items on the same layer.
    gui::Object &ground = layer->AddChild(std::make_unique<gui::Graph>(), 0);
    static_cast<gui::Graph &>(ground).SetShape({.shape = 1, .fill = Color::Hex(0x2a1440)});
    ground.SetSize(gui::Stage::Current().Size());
    ground.SetAlpha(0);
    // For 0.8 s it darkens in 0.2, holds until 0.8 and is gone at 1.1, when it removes itself.
    Tween(ground, Property::Alpha, {.x = 0.6f}).In(0.2f).Then([&ground, seconds] {
        Tween(ground, Property::Alpha, {.x = 0}).After(seconds - 0.2f).In(0.3f).Then([&ground] { ground.RemoveFromParent(); });
    });
}

Task<> AnimationController::FlyRewards(RewardCounts rewards, Vec2 from)
{
    // Held from the start, so that the counters don't show the gold while the items still rest. It
    // also has to leave the list before the circle is sized.
    GoldInAir gold(*this, TakeGold(rewards));
    std::vector<Later<bool>> arrivals(rewards.size());
    // A single item stays in the centre. Up to five share a radius of 150, and from six on it
    // grows to make room: 28 * 6 = 168.
    const float radius = rewards.size() == 1 ? 0.f : std::max(150.f, 28 * float(rewards.size()));
    for(std::size_t i = 0; i < rewards.size(); ++i)
    {
        // The quarter turn taken off puts the first item at (0, -radius) from the centre; four
        // items stand a quarter turn apart.
        const float angle = (float(i) / float(rewards.size()) - 0.25f) * 2 * std::numbers::pi_v<float>;
        const Vec2 over = from + Vec2{radius * std::cos(angle), radius * std::sin(angle)};
        const auto &[type, count] = rewards[i];
        flights.Run(ItemFlight(type, count, from, over, 150, 0.25f + restsInTheOpen + betweenItems * float(i), arrivals[i]));
    }
    if(!rewards.empty())
    {
        // One step after the last item leaves: three items go at 0.6, 0.7 and 0.8 s, and the gold
        // follows at 0.9.
        const double whole = 0.25f + restsInTheOpen + betweenItems * float(rewards.size());
        DimBehind(float(whole));
        co_await Seconds(whole);
    }
    co_await FlyGold(std::move(gold), from);
    for(const Later<bool> &arrival : arrivals)
        co_await arrival;
}
