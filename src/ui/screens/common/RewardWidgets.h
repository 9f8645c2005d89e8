#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Geometry.h"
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

// A package that a reward cell shows in place of a single reward.
enum class RewardContainnerType
{
    None = 0,
    Coins = 1,
    commonCardSet = 2,
    rareCardSet = 3,
    legendaryCardSet = 4
};

// Fills the widgets that many screens share. Outside this folder the functions are called as UIController::SetPropItem and so on.
class RewardWidgets
{
public:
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
};
