#pragma once
#include "data/player/RewardType.h"
#include "engine/gui/Ticker.h"
#include "frame/GameEntry.h"
#include "ui/screens/common/flights/FlightLayer.h"
#include <vector>

namespace GuiGameStage
{
class UI_MainMenuGoldButton;
}

// Rewards on their way to the counters that hold them, over all screens. All that flies is the player's already: it is only a picture, and
// one that finds no counter any more changes nothing. A flight ends when it has arrived, and arrives also when nobody waits for it.
class AnimationController : public Trackable
{
public:
    explicit AnimationController(gui::Stage &stage);
    ~AnimationController();

    // ---- coins ----

    // What a coin counter says: the player's coins, less those that are still in the air.
    int ShownGold() const;
    void ShowGoldOn(GuiGameStage::UI_MainMenuGoldButton &counter) const; // as all of them write it: plain digits
    bool GoldFlying() const { return goldFlights > 0; }

    // Coins that are not shown yet: to be held from the moment they are earned until they fly. Let go, they are shown at once.
    class GoldInAir
    {
    public:
        GoldInAir(AnimationController &sky, int count);
        GoldInAir(AnimationController &sky, const RewardCounts &rewards); // the coins among them
        GoldInAir(GoldInAir &&other) noexcept : sky(other.sky), left(std::exchange(other.left, 0)) {}
        ~GoldInAir() { LandAllBut(0); }
        void LandAllBut(int count);
        int Count() const { return left; }

    private:
        Weak<AnimationController> sky;
        int left = 0;
    };

    // To the counter that shows, unless a screen names its own; where there is none, a purse opens for them.
    using GoldButton = Weak<GuiGameStage::UI_MainMenuGoldButton>;
    Task<> FlyGold(GoldInAir coins, ItemFly shower, GoldButton goldUI = {});
    Task<> FlyGold(GoldInAir coins, Vec2 from);
    Task<> FlyGold(int count, Vec2 from) { return FlyGold(GoldInAir(*this, count), from); }

    // ---- any reward ----

    // The picture leaves its screen for good and flies; that of coins bursts into them.
    Task<> FlyRewardToUI(gui::Object &flyItem, RewardType rewardType, int rewardCnt);
    Task<> FlyRewardToUI(Vec2 place, float size, RewardType rewardType, int rewardCnt); // a new picture, for one that has to stay

    // They burst out, rest where they can be seen, and fly one after the other, the coins last.
    Task<> FlyRewards(RewardCounts rewards, Vec2 from);
    Task<> FlyRewardEff(RewardCounts rewards);   // what was bought; nothing can be touched meanwhile
    Task<> HomeUIFlyItems(RewardCounts rewards); // a present at home; ends when the player has seen its cards too

    FlightLayer sky;

private:
    using Flying = FlightLayer::Flying;
    Task<> Launch(Task<> flight);
    Task<> GoldFlight(GoldInAir coins, ItemFly shower, GoldButton goldUI, Later<bool> arrived);
    Task<> AddRewardUI(GoldInAir coins, GoldButton goldUI);
    void ShowGold();
    Task<> Send(Flying item, RewardType type, int count, bool bought);
    Task<> BurstOut(RewardCounts rewards, Vec2 from, bool bought);
    Task<> Present(RewardType type, int count, Vec2 from, Vec2 over, float rest, bool bought);

    int goldInAir = 0, goldFlights = 0;
    gui::Ticker goldChanged{[this](float) { ShowGold(); }}; // after all else that a frame does, while coins are in the air
    Scope flights;
    GameEntry::Registered<AnimationController> registered{*this};
};
