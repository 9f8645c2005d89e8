#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_OpenChestUI.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/chests/OpenedChest.h"
#include <optional>
#include <vector>

namespace GuiGameStage
{
class UI_RewardItemCom;
}

// A chest that the player opens with a tap. What is in it was given before: the window shows it and lets it fly to the counters, and closes
// by itself once it has arrived there.
class OpenChestUI_UIView final : public ScreenOf<GuiGameStage::UI_OpenChestUI>
{
public:
    Task<> OnOpen(OpenedChest chest);

private:
    void OnDisable() override { notYetShown.reset(); }
    void InitReward();
    void SpreadRewards();
    Task<> OpenChestEnumerator();
    Task<> PlayCloseAll();

    struct Cell
    {
        RewardType type;
        int count;
        GuiGameStage::UI_RewardItemCom *cell;
    };
    OpenedChest chest;
    std::vector<Cell> cells;
    std::optional<AnimationController::GoldInAir> notYetShown;
    Later<bool> tapped;
};
