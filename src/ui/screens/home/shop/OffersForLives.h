#pragma once
#include "engine/base/Task.h"

class BaseUIView;

// What a player at home is offered who has no life and would buy none: by turns a bundle and the endless treasure.
class OffersForLives
{
public:
    Task<> ShowNext(); // ends when its window has closed

private:
    static BaseUIView *GetPurchaseLivesCloseUI(); // opens the first one that may show

    bool flag = true; // it is the turn of the bundles
};
