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

// A chest that the player opens with a tap. What is in it was given before: the window shows it, sends it off with a second tap, and closes
// by itself once it has arrived. A chest that comes while another one shows waits for its turn.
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
    std::list<Waiting> chests; // the first one shows
    std::vector<Cell> cells;
    Later<bool> tapped;
};
