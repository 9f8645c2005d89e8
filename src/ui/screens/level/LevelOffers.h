#pragma once
#include "activities/core/Roles.h"

class Random;
struct PurchaseEventArg;
namespace GuiGameStage
{
class UI_LevelOverBox;
}

// The offers beside a lost level, as cards that can be swiped: products of activities and a personal offer.
class LevelOffers
{
public:
    // Returns false if there are no offers.
    bool Show(GuiGameStage::UI_LevelOverBox &box, Random &random);
    bool CountDown(GuiGameStage::UI_LevelOverBox &box) const; // call once a second; returns false when an offer has expired
    void OnPurchase(const PurchaseEventArg &purchase);

private:
    void TraceOpening(int index) const;

    std::vector<LevelOffer> offers;
    bool hasBoughtGift = false; // no limited gift is offered directly after a purchase
};
