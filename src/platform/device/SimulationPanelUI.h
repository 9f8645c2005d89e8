#pragma once
#include "platform/device/Simulation.h"

namespace gui
{
class Stage;
}

// The panel of the simulated services. It covers all screens and takes all touches until it is answered.
class SimulationPanelUI final : public SimulationPanel
{
public:
    explicit SimulationPanelUI(gui::Stage &stage) : stage(stage) {}
    Task<int> Ask(Question question) override;
    void ShowBanner(bool visible) override;

private:
    gui::Stage &stage;
    Task<> showingBanner;
};
