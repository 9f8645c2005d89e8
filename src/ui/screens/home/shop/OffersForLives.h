#pragma once
#include "engine/base/Task.h"

class BaseUIView;

// Offers for a player at home who has no lives and does not buy any: alternately a bundle and the endless treasure.
class OffersForLives
{
public:
    Task<> ShowNext(); // ends when the window has closed

private:
    static BaseUIView *GetPurchaseLivesCloseUI(); // opens the first available offer; null if there is none

    bool flag = true; // a bundle is next
};
