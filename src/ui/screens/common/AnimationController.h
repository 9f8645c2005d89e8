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

// Animates rewards flying to their counters, above all screens. Rewards are granted before they fly, so a flight never changes data.
// Each returned task ends when its flight has landed. The flight continues if the caller stops waiting.
class AnimationController : public Trackable
{
public:
    explicit AnimationController(gui::Stage &stage);
    ~AnimationController();

    // ---- coins ----

    // The value that coin counters show: the player's coins minus those still in flight.
    int ShownGold() const;
    void ShowGoldOn(GuiGameStage::UI_MainMenuGoldButton &counter) const; // writes ShownGold into the counter
    bool GoldFlying() const { return goldFlights > 0; }

    // Keeps granted coins off the counters until they have flown there. Destroying it shows them at once.
    class GoldInAir
    {
    public:
        GoldInAir(AnimationController &sky, int count);
        GoldInAir(AnimationController &sky, const RewardCounts &rewards); // holds back only the coins
        GoldInAir(GoldInAir &&other) noexcept : sky(other.sky), left(std::exchange(other.left, 0)) {}
        ~GoldInAir() { LandAllBut(0); }
        void LandAllBut(int count);
        int Count() const { return left; }

    private:
        Weak<AnimationController> sky;
        int left = 0;
    };

    // Flies coins to `goldUI`, or else to the counter that is showing. Opens a temporary counter if there is none.
    using GoldButton = Weak<GuiGameStage::UI_MainMenuGoldButton>;
    Task<> FlyGold(GoldInAir coins, ItemFly shower, GoldButton goldUI = {});
    Task<> FlyGold(GoldInAir coins, Vec2 from);
    Task<> FlyGold(int count, Vec2 from) { return FlyGold(GoldInAir(*this, count), from); }

    // Flies `itemFlyCnt` coin icons from `item` to `goldUI`, which counts up by `itemCnt`.
    Task<> MoveExistedGold(const gui::Object &item, GoldButton goldUI, int itemCnt, int itemFlyCnt = 8, bool showNum = true);

    // ---- any reward ----

    // Takes `flyItem` out of its screen and flies it to the counter. A coin icon bursts into a shower of coins.
    Task<> FlyRewardToUI(gui::Object &flyItem, RewardType rewardType, int rewardCnt);
    Task<> FlyRewardToUI(Vec2 place, float size, RewardType rewardType, int rewardCnt); // flies a new icon instead

    enum class CardPacks
    {
        FlyToAlbum,
        Open // Where they hover, once everything else has landed. Without the home screen they fly to the album.
    };

    // Spreads the rewards out, pauses, then flies them one by one, coins last.
    Task<> FlyRewards(RewardCounts rewards, Vec2 from);
    // For purchases. Blocks input meanwhile.
    Task<> FlyRewardEff(RewardCounts rewards, CardPacks packs = CardPacks::FlyToAlbum);
    // For gifts at home. Also opens their card packs.
    Task<> HomeUIFlyItems(RewardCounts rewards);
    Task<> HomeUIFlyItems(RewardCounts rewards, Vec2 from);

    FlightLayer sky;

private:
    using Flying = FlightLayer::Flying;
    Task<> Launch(Task<> flight);
    Task<> GoldFlight(GoldInAir coins, ItemFly shower, GoldButton goldUI, Later<bool> arrived);
    Task<> AddRewardUI(GoldInAir coins, GoldButton goldUI);
    void ShowGold();
    Task<> Send(Flying item, RewardType type, int count, bool bought);
    Task<> BurstOut(RewardCounts rewards, Vec2 from, bool bought, CardPacks packs);
    Flying Rise(RewardType type, int count, Vec2 from, Vec2 over);
    Task<> Present(RewardType type, int count, Vec2 from, Vec2 over, float rest, bool bought);

    int goldInAir = 0, goldFlights = 0;
    gui::Ticker goldChanged{[this](float) { ShowGold(); }}; // runs at the end of each frame while coins are in flight
    Scope flights;
    GameEntry::Registered<AnimationController> registered{*this};
};
