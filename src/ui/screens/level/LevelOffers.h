#pragma once
#include "activities/core/Roles.h"

class Random;
struct PurchaseEventArg;
namespace GuiGameStage
{
class UI_LevelOverBox;
}

// The offers beside a lost level, as cards that can be swiped: products of activities and a personal offer. While the window is open, no
// card takes the place of one that was sold: a second tap must never ask for another product than the first.
class LevelOffers
{
public:
    // Returns false if nothing is on sale.
    bool Show(GuiGameStage::UI_LevelOverBox &box, Random &random);
    bool CountDown(GuiGameStage::UI_LevelOverBox &box) const; // call once a second; returns false when an offer has expired
    void OnPurchase(const PurchaseEventArg &purchase);

private:
    struct Card
    {
        LevelOffer offer;
        bool isOver = false; // sold, or its time is up
    };
    void TraceOpening(int index) const;

    std::vector<Card> cards;
    bool hasBoughtGift = false; // no limited gift is offered directly after a purchase
};
