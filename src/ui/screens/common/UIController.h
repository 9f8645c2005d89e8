#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include "ui/screens/home/shop/OffersForLives.h"

// Where coins are missing, and so where the player goes on once there are more.
enum class NoGoldFrom
{
    Home = 0,
    Level = 1, // or one that has just ended
    Lives = 2  // for a refill
};

// The ways that lead across screens: to more coins, to more lives, back to the level that waited for them, and from a purchase to the
// counters. Each decides by the screens that show at that moment.
class UIController : public Trackable
{
public:
    UIController();
    ~UIController();

    void NoGold(NoGoldFrom from); // to coins for a video, or to the shop
    void JumpToShopUI();          // the page at home, a window over a level
    void OpenHpWinUI();           // nothing when there is no life to buy
    void JumpToTeamUI();          // where free lives come from; only at home

    static void UpdateTimeUI(); // lives that were given have landed: their counter may show them

    // A level could not be tried again for want of a life.
    bool isRetrying = false;
    void ReturnToRetry(); // the window before the level is there again

    // The player is closing the window of lives and has none. Over a level the shop follows, at home an offer.
    void OnPurchaseLivesUIClosing();

    // Something was bought or earned, and is the player's: shows how it flies home. The shop over a level closes with it.
    void ShopUIBuyOver(const RewardSetInfo &reward);

    // The same for what activities give. Their window hears of it if it is a SellingWindow.
    void LittlePigBuyOver(int coin);
    void ShopNoAdOver(const RewardSetInfo &reward);
    void ShopNewPlayerOver(const RewardSetInfo &reward);
    void CrossRiverGetGold(int coin);

private:
    void OnLevelStart() { isRetrying = false; }
    Task<> AfterLivesWereDeclined();
    Task<> InPurShopItemFly(RewardCounts rewards);
    void FlyGoldHomeUI(int coin);

    OffersForLives offersForLives;
    Scope routines;
    GameEntry::Registered<UIController> registered{*this};
};
