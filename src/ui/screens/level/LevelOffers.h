#pragma once
#include "data/ports/ActivityAnswers.h"

class Random;
struct PurchaseEventArg;
namespace GuiGameStage
{
class UI_LevelOverBox;
}

// The offers beside a lost level, on cards to swipe through: what activities sell, and one that is personal.
class LevelOffers
{
public:
    // False: there are none.
    bool Show(GuiGameStage::UI_LevelOverBox &box, Random &random);
    bool CountDown(GuiGameStage::UI_LevelOverBox &box) const; // once a second; false: one has run out
    void OnPurchase(const PurchaseEventArg &purchase);

private:
    std::vector<LevelOffer> offers;
    bool hasBoughtGift = false; // nobody is offered a limited one right after it
};
