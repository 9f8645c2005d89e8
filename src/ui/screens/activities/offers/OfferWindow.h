#pragma once
#include "data/player/RewardType.h"
#include "engine/gui/Transition.h"
#include "frame/ui/ScreenOf.h"

namespace GuiActivityLimitGift
{
class UI_CoinHeap;
}

namespace gui
{
class List;
}

// Shows an amount of coins in a container that suits it: three loose coins, a pile, and so on up to a chest.
void ShowCoins(GuiActivityLimitGift::UI_CoinHeap &heap, int coins);

// Fills a list of LimitGift4Item cells with all rewards but the coins, and returns the coins.
int ShowRewardsBesidesCoins(gui::List &list, RewardCounts rewards);

// Flies granted rewards to their counters, then opens their card packs.
Task<> FlyRewardsHome(RewardCounts rewards);

// The window of an offer. It steps aside while rewards fly but stays open, so the pop-up queue waits for the flight too.
template <class UI> class OfferWindow : public ScreenOf<UI>
{
protected:
    bool IsAside() const { return this->ui().Alpha() == 0; }

    // Shows the flight of rewards that are already granted. Afterwards the window closes, or returns if `reopen` is set.
    Task<> StepAsideFor(Task<> flight, bool reopen = false)
    {
        const BaseUIView::InputLock lock(*this);
        this->SetVisible(false);
        co_await flight;
        if(!reopen)
            co_return this->Close();
        this->SetVisible(true);
        this->ui().m_Open.Play();
    }
};
