#pragma once
#include "data/RewardType.h"
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include <vector>

namespace gui
{
class Component;
class Stage;
}
namespace GuiGameStage
{
class UI_MainMenuGoldButton;
}

// Rewards on their way to the counters that hold them, over all screens. All that flies is the player's already: it is only a picture, and
// one that finds no counter any more changes nothing. Places are those of the stage.
class AnimationController
{
public:
    explicit AnimationController(gui::Stage &stage);
    ~AnimationController();

    // What a coin counter says: the player's coins, less those that are still in the air.
    int ShownGold() const;

    // Coins that are not shown yet: to be held from the moment they are earned until they fly.
    class GoldInAir
    {
    public:
        GoldInAir(AnimationController &sky, int count) : sky(&sky), left(count) { sky.goldInAir += count; }
        GoldInAir(GoldInAir &&other) noexcept : sky(other.sky), left(std::exchange(other.left, 0)) {}
        ~GoldInAir() { LandAllBut(0); }
        void LandAllBut(int count)
        {
            sky->goldInAir -= left - count;
            left = count;
        }
        int Count() const { return left; }

    private:
        AnimationController *sky;
        int left;
    };

    struct ShownReward // which a screen shows somewhere, and hides now
    {
        RewardType type;
        int count;
        Vec2 place;
        float size;
    };

    // Each ends when it has arrived, and arrives also when nobody waits for it.
    Task<> FlyGold(GoldInAir coins, Vec2 from);
    Task<> FlyGold(int count, Vec2 from) { return FlyGold(GoldInAir(*this, count), from); }
    Task<> FlyRewardToUI(std::vector<ShownReward> rewards); // all at once
    Task<> FlyRewards(RewardCounts rewards, Vec2 from);     // burst out there, then fly one after the other
    void NumFloat(int count, Vec2 place);

private:
    struct Target;
    static Target FindTarget(RewardType type);
    static GuiGameStage::UI_MainMenuGoldButton *FindGoldCounter();
    Task<> GoldFlight(GoldInAir coins, Vec2 from, Later<bool> arrived);
    Task<> CoinFlight(Vec2 from, Weak<GuiGameStage::UI_MainMenuGoldButton> counter, float after);
    Task<> ItemFlight(RewardType type, int count, Vec2 from, Vec2 over, float size, float wait, Later<bool> arrived);

    void DimBehind(float seconds);

    Weak<gui::Component> layer;
    int goldInAir = 0;
    Scope flights;
    GameEntry::Registered<AnimationController> registered{*this};
};
