/*
 * Flies rewards to the counters and keeps the shown gold in step with the flight. The player's
 * gold is raised at once elsewhere; a GoldInAir object adds its coins to goldInAir, and ShownGold
 * subtracts that sum until LandAllBut lets them land. BurstOut presents a group of rewards,
 * Present handles one of them, Send brings it to its counter, and coins go through FlyGold and
 * GoldFlight. Flights run in the member flights, so callers only wait for a signal that they have
 * arrived.
 */
#include "ui/screens/common/AnimationController.h"
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_MainMenuGoldButton.h"
#include "ui/GuiGameStage/UI_RewardFlyItem.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/flights/Counters.h"
#include "ui/screens/common/flights/RewardPlaces.h"
#include <algorithm>
#include <optional>

using gui::Ease;
using gui::Property;
using gui::Tween;

// The window that GoldFlight opens when no gold counter is in sight, and closes after the last
// gold flight.
static constexpr UISortingOrder purse = UISortingOrder::RewardFlyUIWin_UIView;

AnimationController::AnimationController(gui::Stage &stage) : sky(stage) {}

AnimationController::~AnimationController()
{
    Forget();
    flights.Cancel();
}

static Task<> Arrive(Task<> flight, Later<bool> arrived)
{
    // Reports the arrival even if the flight is cancelled, so that nothing waits forever.
    struct Arrival
    {
        Later<bool> &arrived;
        ~Arrival() { arrived.Set(true); }
    } arrival{arrived};
    co_await flight;
}

// The flight belongs to this class; the returned task only waits for it.
Task<> AnimationController::Launch(Task<> flight)
{
    // Shared with the copy inside Arrive. A caller that is dropped loses only this wait; the
    // flight goes on.
    const Later<bool> arrived;
    flights.Run(Arrive(std::move(flight), arrived));
    co_await arrived;
}

// ---- coins ----

int AnimationController::ShownGold() const { return std::max(0, GameEntry::DataManager().PlayerGameData.GoldCnt - goldInAir); }

void AnimationController::ShowGoldOn(GuiGameStage::UI_MainMenuGoldButton &counter) const
{
    counter.m_Text_Cnt.SetText(ToText(ShownGold()));
}

AnimationController::GoldInAir::GoldInAir(AnimationController &sky, int count) : sky(sky) { LandAllBut(count); }

// Several gold entries add up in one hold: 100 and 50 hold back 150.
AnimationController::GoldInAir::GoldInAir(AnimationController &sky, const RewardCounts &rewards) : sky(sky)
{
    for(const auto &[type, count] : rewards)
        if(type == RewardType::GoldCnt)
            LandAllBut(left + count);
}

void AnimationController::GoldInAir::LandAllBut(int count)
{
    // Works in both directions. From 0 to 100, landed is -100 and goldInAir rises by 100; from 100
    // to 40, landed is 60 and goldInAir falls by 60. A negative count is taken as 0.
    const int landed = std::exchange(left, std::max(count, 0)) - std::max(count, 0);
    if(!sky || !landed)
        return;
    sky->goldInAir -= landed;
    sky->goldChanged.Start();
}

void AnimationController::ShowGold()
{
    // The counters are still drawn below after the stop, so that they end on the full amount.
    if(!goldInAir)
        goldChanged.Stop();
    for(auto *counter : Counters::GoldCounters())
        ShowGoldOn(*counter);
}

Task<> AnimationController::FlyGold(GoldInAir coins, Vec2 from)
{
    ItemFly shower;
    shower.start = from;
    return FlyGold(std::move(coins), shower);
}

// Nothing to fly means no wait. Otherwise the wait ends when GoldFlight sets arrived, which can be
// before the counter has finished counting.
Task<> AnimationController::FlyGold(GoldInAir coins, ItemFly shower, GoldButton goldUI)
{
    if(coins.Count() < 1)
        co_return;
    const Later<bool> arrived;
    flights.Run(GoldFlight(std::move(coins), std::move(shower), goldUI, arrived));
    co_await arrived;
}

Task<> AnimationController::MoveExistedGold(const gui::Object &item, GoldButton goldUI, int itemCnt, int itemFlyCnt, bool showNum)
{
    ItemFly shower;
    shower.start = item.Center();
    shower.flyItemCnt = itemFlyCnt;
    shower.showNum = showNum;
    return FlyGold(GoldInAir(*this, itemCnt), shower, goldUI);
}

Task<> AnimationController::GoldFlight(GoldInAir coins, ItemFly shower, GoldButton goldUI, Later<bool> arrived)
{
    UIManager &screens = GameEntry::UIManager();
    if(!goldUI && (Counters::GoldCounters().empty() || screens.GetShowingUI(purse))) // also if the temporary counter is about to close
        screens.OpenUI(purse);
    // Asked again, because opening the purse may have added a counter. A counter named by the
    // caller is kept.
    if(const auto counters = Counters::GoldCounters(); !goldUI && !counters.empty())
        goldUI = counters.front();
    if(!goldUI)
    {
        // Without a counter the coins land at once and the caller is released, so that neither
        // hangs on a flight that never starts.
        coins.LandAllBut(0);
        co_return arrived.Set(true);
    }

    // Flights can overlap and share the purse; this count tells which of them is the last and may
    // close it.
    ++goldFlights;
    ShowGoldOn(*goldUI);
    shower.numText = coins.Count();
    shower.end = goldUI->m_Gold.Center();
    shower.actionEach = [this, goldUI] {
        // The counter may have gone while the coins were on their way.
        if(!goldUI || !goldUI->OnScreen())
            return;
        sky.Burst("CoinFX", goldUI->m_PrefabPivot.Center());
        goldUI->m_Ef_Scale.Play();
    };
    GameEntry::SoundComponent().PlaySound(SoundType::get_coins);
    co_await sky.InitItemThenFly(std::move(shower));

    // Counting and the half second run side by side. With a lasting counter the caller goes on
    // halfway through the count; with the purse, only after the count, when the purse has been
    // told to close if no other flight needs it.
    const Task<> counting = AddRewardUI(std::move(coins), goldUI);
    co_await Seconds(0.5);
    if(!screens.GetShowingUI(purse)) // it stays until its animation is complete
        arrived.Set(true);
    co_await counting;
    --goldFlights;
    if(BaseUIView *open = goldFlights ? nullptr : screens.GetShowingUI(purse))
        open->Close();
    arrived.Set(true);
}

// The counter counts up for one second.
Task<> AnimationController::AddRewardUI(GoldInAir coins, GoldButton goldUI)
{
    const int addCnt = coins.Count();
    // A single coin starts at 1 and lands in the first round. For 100 coins, part 0.25 leaves 75
    // in the air. The min makes part end at exactly 1, which the test below relies on and which
    // leaves no rounding rest.
    for(double part = addCnt > 1 ? 0 : 1;; part = std::min(part + Scheduler::Current().FrameTime(), 1.))
    {
        coins.LandAllBut(addCnt - int(addCnt * part));
        if(goldUI)
            ShowGoldOn(*goldUI);
        if(part == 1)
            co_return;
        co_await NextFrame();
    }
}

// ---- one reward ----

static std::string Say(const char *key) { return GameEntry::LanguageData().GetLocalization(key); }

// "x3", "30min", "1.5h"
static std::string FlyItemText(RewardType type, int count)
{
    using enum RewardType;
    if(type == GoldCnt)
        return ToText(count);
    // Types that are not a time get a plain number of pieces; the four others are counted in
    // minutes.
    if(type != InfiniteHpTime && type != AutoClearTime && type != ClockTime && type != DoubleCollectTime)
        return Format("x{0}", count);
    if(count <= 60)
        return Format(Say("{0}min"), count);
    // Rounds minutes to tenths of an hour: 100 gives 103 / 6 = 17, so 1.7h, and 61 gives 10, so 1h
    // without a decimal.
    const int tenths = (count + 3) / 6;
    return Format(Say("{0}h"), tenths % 10 ? Format(Say("{0}.{1}"), tenths / 10, tenths % 10) : ToText(tenths / 10));
}

Task<> AnimationController::FlyRewardToUI(gui::Object &flyItem, RewardType rewardType, int rewardCnt)
{
    // Takes the caller's own object up into the flight layer, while the overload below makes a new
    // picture.
    return Launch(Send(sky.Lift(flyItem), rewardType, rewardCnt, false));
}

Task<> AnimationController::FlyRewardToUI(Vec2 place, float size, RewardType rewardType, int rewardCnt)
{
    return Launch(Send(sky.NewItem(GuiExtension::GetRewardItemUrl(rewardType), "", place, size), rewardType, rewardCnt, false));
}

static Task<> Vanish(gui::Object &item)
{
    Tween shrink(item, Property::Scale, {.x = 0});
    return shrink.In(0.25f, Ease::BackIn).Done();
}

Task<> AnimationController::Send(Flying picture, RewardType type, int count, bool bought)
{
    const Flying item = std::move(picture); // a coroutine's argument would live longer than its body
    if(type == RewardType::GoldCnt)
    {
        // Starts the coins from the picture's place before the picture shrinks, then waits until
        // both are done.
        const Task<> shower = FlyGold(count, item->Center());
        co_await Vanish(*item);
        co_await shower;
        co_return;
    }
    // A type without a landing place shrinks where it is.
    const Counters::Landing landing = Counters::FindLanding(type, bought);
    if(landing.place)
        co_await FlightLayer::MoveExistedItem(*item, landing.place->Center(), item->Scale().x * 0.4f, Ease::BackIn,
                                              GameConfig::ItemScaleTime, GameConfig::ItemFlyTime);
    else
        co_await Vanish(*item);

    // Stands before the early return below, so that listeners hear of it even without a place to
    // land.
    if(type == RewardType::HpCnt || type == RewardType::InfiniteHpTime)
    {
        GameEntry::DataManager().PlayerHpData.UpdateHp = true;
        GameEntry::Event().Fire(TimeUpdateEventArg());
    }
    // Checked again after the flight, since the screen with the counter may have closed meanwhile.
    if(!landing.place || !landing.place->OnScreen())
        co_return;
    GameEntry::SoundComponent().PlaySound(landing.sound);
    sky.Burst("CoinFX", landing.place->Center());
    landing.hop->Play();
}

// ---- several rewards ----

static constexpr float popsUp = 0.3f, restsInTheOpen = 0.6f, betweenItems = 0.1f;

static Vec2 MiddleOfTheScreen() { return gui::Stage::Current().Size() / 2; }

FlightLayer::Flying AnimationController::Rise(RewardType type, int count, Vec2 from, Vec2 over)
{
    Flying item = sky.NewItem(GuiExtension::GetRewardItemUrl(type), FlyItemText(type, count), from, 200, true);
    // NewItem has already set the scale for the wanted size; the tween reads it as its goal and
    // starts from 0.
    Tween(*item, Property::Scale, {.x = item->Scale().x}).From({.x = 0}).In(popsUp, Ease::BackOut);
    Tween(*item, Property::Position, {.x = over.x, .y = over.y}).In(popsUp, Ease::BackOut);
    return item;
}

Task<> AnimationController::Present(RewardType type, int count, Vec2 from, Vec2 over, float rest, bool bought)
{
    // Holds the coins back while the picture rises and rests, before the flight has a hold of its
    // own.
    GoldInAir coins(*this, type == RewardType::GoldCnt ? count : 0);
    Flying item = Rise(type, count, from, over);
    co_await Seconds(popsUp + rest);
    // Send holds the same coins again. Without this release, 100 coins would lower the shown gold
    // by 200 during the flight.
    coins.LandAllBut(0);
    static_cast<GuiGameStage::UI_RewardFlyItem &>(*item).m_Ef_LightOff.Play();
    const Task<> flight = Send(std::move(item), type, count, bought);
    co_await flight;
}

static bool CanOpenPacks()
{
    const UIManager &screens = GameEntry::UIManager();
    return screens.GetShowingUI(UISortingOrder::MainMenu_UIView) && !screens.GetShowingUI(UISortingOrder::ChangeSceneUI_UIView);
}

Task<> AnimationController::BurstOut(RewardCounts rewards, Vec2 from, bool bought, CardPacks packs)
{
    // Only bought rewards block input, from here until the flights are over.
    std::optional<gui::InputLock> untouchable;
    if(bought)
        untouchable.emplace();
    // Entries without a count, models and NoAd have no flight. If nothing else is left, the caller
    // goes on at once.
    std::erase_if(rewards, [](const auto &reward) {
        return reward.second < 1 || reward.first == RewardType::Model || reward.first == RewardType::NoAd;
    });
    if(rewards.empty())
        co_return;
    if(rewards.size() == 1 && rewards[0].first == RewardType::GoldCnt) // coins alone need no presentation
        co_return co_await FlyGold(rewards[0].second, from);

    // Coins go last and so rest longest; the others keep their order. Gold, HpCnt, ClockTime
    // becomes HpCnt, ClockTime, gold.
    std::stable_partition(rewards.begin(), rewards.end(), [](const auto &reward) { return reward.first != RewardType::GoldCnt; });
    const std::vector<Vec2> places = RewardPlaces(int(rewards.size()), {250, 270}, 4);
    // Keeps the group 600 away from the top and bottom: a start at y 300 gives 600. std::clamp
    // needs a stage at least 1200 high for this.
    const Vec2 middle = {MiddleOfTheScreen().x, std::clamp(from.y, 600.f, gui::Stage::Current().Size().y - 600)};
    const bool opensPacks = packs == CardPacks::Open && CanOpenPacks();
    std::vector<Task<>> flying;
    std::vector<std::pair<RewardType, Flying>> hovering;
    for(std::size_t i = 0; i < rewards.size(); ++i)
    {
        const auto &[type, count] = rewards[i];
        const Vec2 over = middle + places[i];
        // Packs that will be opened only rise and hover. The others start their whole flight here,
        // each resting 0.1 seconds longer than the one before: 0.6, 0.7, 0.8.
        if(opensPacks && IsCardPack(type))
            hovering.emplace_back(type, Rise(type, count, from, over));
        else
            flying.push_back(Present(type, count, from, over, restsInTheOpen + betweenItems * float(i), bought));
    }
    sky.DimBehind(popsUp + restsInTheOpen + betweenItems * float(rewards.size()));
    // Also gives hovering packs their time in view when no other reward is flying.
    co_await Seconds(popsUp + restsInTheOpen);
    for(const Task<> &one : flying)
        co_await one;

    untouchable.reset(); // the player taps the cards
    for(const auto &pack : hovering)
        pack.second->SetVisible(false); // the draw window shows it from here on, below this layer
    // One pack at a time: the next waits until the draw window of the one before is done.
    for(const auto &pack : hovering)
    {
        if(!CanOpenPacks()) // the player has begun a level; the pop-up queue opens the pack later
            co_return;
        const CardTypeAndReward source{pack.first, static_cast<GuiGameStage::UI_RewardFlyItem &>(*pack.second).m_Loader_Item};
        co_await OpenCardDrewUI(source);
    }
}

Task<> AnimationController::FlyRewards(RewardCounts rewards, Vec2 from)
{
    // Leaves input free and sends card packs to their landing place like other rewards.
    return Launch(BurstOut(std::move(rewards), from, false, CardPacks::FlyToAlbum));
}

Task<> AnimationController::FlyRewardEff(RewardCounts rewards, CardPacks packs)
{
    // Starts from the middle of the screen and, as a purchase, blocks input while the rewards fly.
    return Launch(BurstOut(std::move(rewards), MiddleOfTheScreen(), true, packs));
}

Task<> AnimationController::HomeUIFlyItems(RewardCounts rewards) { return HomeUIFlyItems(std::move(rewards), MiddleOfTheScreen()); }
Task<> AnimationController::HomeUIFlyItems(RewardCounts rewards, Vec2 from)
{
    // Packs open only while CanOpenPacks holds; otherwise they fly like the rest.
    return Launch(BurstOut(std::move(rewards), from, false, CardPacks::Open));
}
