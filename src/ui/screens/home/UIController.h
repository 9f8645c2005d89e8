#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include "ui/screens/home/shop/OffersForLives.h"
#include <memory>

enum class ActivityType;
struct Activity_CollectInfo;
struct RewardSetInfo;
namespace gui
{
class Component;
class Controller;
class Object;
}
namespace GuiGameStage
{
class UI_ActivityCollectRewardCom;
class UI_PropItemCom;
}

// Where the player ran out of coins. Decides where the player returns after getting more.
enum class NoGoldFrom
{
    Home = 0,
    Level = 1, // also a level that has just ended
    Lives = 2  // the refill of lives
};

// A package that a reward cell shows in place of a single reward.
enum class RewardContainnerType
{
    None = 0,
    Coins = 1,
    commonCardSet = 2,
    rareCardSet = 3,
    legendaryCardSet = 4
};

// Leads from one screen to another (to the shop, to more lives, back to the level) and shows what was bought. Where it leads depends on
// the screens that are showing at the time of the call. It also fills the widgets that many screens share.
class UIController : public Trackable
{
public:
    UIController();
    ~UIController();

    // ---- navigation ----

    static bool AtHome(); // true while the home screen is open, also below other windows

    void NoGold(NoGoldFrom from); // offers coins for a video if possible, otherwise opens the shop
    void JumpToShopUI();          // opens the shop page at home, or the shop window over a level
    void OpenHpWinUI();           // does nothing while lives are full or unlimited
    void OpenFreeLivesUI();       // the lives bank, or the invitation to a club for a player with neither
    void JumpToTeamUI();          // Opens the club, the source of free lives. Works only at home.

    // True while a retry of the level waits for the player to get a life.
    bool isRetrying = false;
    void ReturnToRetry(); // reopens the pre-level window if a retry is waiting

    // Called when the player closes the lives window without a life. Opens the shop over a level, or an offer at home.
    void OnPurchaseLivesUIClosing();

    // ---- refreshing ----

    static void UpdateTimeUI(); // lets the lives counter show lives that have finished flying to it

    // ---- after a purchase ----

    // Animates a reward that has already been granted. Closes the shop if it is open over a level.
    void ShopUIBuyOver(const RewardSetInfo &reward);

    // The same for offers of activities. Their window is notified if it is a SellingWindow.
    void LittlePigBuyOver(int coin);
    void ShopNoAdOver(const RewardSetInfo &reward);
    void ShopNewPlayerOver(const RewardSetInfo &reward);
    void CrossRiverGetGold(int coin);

    // ---- shared widgets ----

    // Selects page 1 for rewards that last for a time and page 0 for counted ones.
    static void SetCntTypeController(gui::Controller &controller, RewardType rewardType);

    // Shows the prize of a step of the collection goal. A prize of several kinds has no amount.
    static void SetRewardItem(GuiGameStage::UI_ActivityCollectRewardCom &cell, const Activity_CollectInfo &step);

    // Shows a reward and its amount. For RewardType::Model, `count` is the id of the good.
    static void SetPropItem(GuiGameStage::UI_PropItemCom &item, RewardType type, int count,
                            RewardContainnerType container = RewardContainnerType::None);

    // Builds a row of the set's goods and rewards, evenly spaced and shrunk to fit `size`.
    static std::unique_ptr<gui::Component> GetRewardShowUI(const RewardSetInfo &rewardSetInfo, Vec2 size);

    // Writes the activity's unlock level into the "{0}" of a button's or text's translation. Call it from OnLanguage.
    static void PreViewBtnLanguage(gui::Object &btn, ActivityType activityType);

private:
    void OnLevelStart() { isRetrying = false; }
    Task<> AfterLivesWereDeclined();
    Task<> InPurShopItemFly(RewardCounts rewards);
    void FlyGoldHomeUI(int coin);

    OffersForLives offersForLives;
    Scope routines;
    GameEntry::Registered<UIController> registered{*this};
};
