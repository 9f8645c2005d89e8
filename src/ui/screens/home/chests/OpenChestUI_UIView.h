#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_OpenChestUI.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include <list>
#include <vector>

namespace GuiGameStage
{
class UI_RewardItemCom;
}

// Shows rewards that were already granted. The first tap opens the chest, the second sends the rewards to their counters, and the window
// closes when they have landed. Chests opened while one is showing are queued.
class OpenChestUI_UIView final : public ScreenOf<GuiGameStage::UI_OpenChestUI>
{
public:
    void OnOpen(const OpenedChest &chest);

private:
    enum class Leaving
    {
        Fly,
        Fade,
        CloseAll
    };
    struct Waiting
    {
        OpenedChest chest;
        AnimationController::GoldInAir coins;
    };
    struct Cell
    {
        RewardType type;
        int count;
        GuiGameStage::UI_RewardItemCom *cell;
    };

    void OnDisable() override;
    Task<> Tell();
    void InitChestType(const OpenedChest &chest);
    void InitReward(const OpenedChest &chest);
    void SpreadRewards();
    Task<> Tap();
    Task<> OpenChestEnumerator();
    Task<> OpenLid();
    Leaving ChooseLeaving() const;
    Task<> CloseChestAni(Leaving leaving);
    void ShowNext();

    Weak<gui::Component> window;
    std::list<Waiting> chests; // the queue; the front one is showing
    std::vector<Cell> cells;
    Later<bool> tapped;
};
