/*
 * Fills the reward widgets that several screens share, as the static part of UIController.
 * SetPropItem is the core: it turns a reward type, an amount and an optional package into the
 * pages, text and picture of one cell. GetRewardShowUI calls it for each good and reward of a set
 * and then spreads the cells over the requested size. The collection goal's cell and the unlock
 * level texts have their own functions.
 */
#include "data/config/ConfigManager.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/GameUtils.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_ActivityCollectRewardCom.h"
#include "ui/GuiGameStage/UI_PropItemCom.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/common/RewardStrip.h"
#include "ui/screens/home/UIController.h"

using GuiGameStage::UI_PropItemCom;

void UIController::SetCntTypeController(gui::Controller &controller, RewardType rewardType)
{
    controller.SelectSilently(IsTimedReward(rewardType));
}

void UIController::SetRewardItem(GuiGameStage::UI_ActivityCollectRewardCom &cell, const Activity_CollectInfo &step)
{
    cell.m_RewardItem.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, step.RewardIcon));
    const RewardCounts rewards = RewardGetData::GetRewards(step.RewardSetID);
    const bool one = rewards.size() == 1;
    // A set with no reward or with several kinds is treated as None with 0, which hides the banner
    // and empties both texts.
    const auto [type, count] = one ? rewards[0] : std::pair(RewardType::None, 0);
    SetCntTypeController(cell.m_CntType, type);
    cell.m_Banner.SetVisible(one);
    for(gui::Text *text : {&cell.m_Text_RewardNumCnt, &cell.m_Text_RewardTimeCnt})
        text->SetText(one ? RewardAmountText(type, count) : "");
}

void UIController::SetPropItem(UI_PropItemCom &item, RewardType type, int count, RewardContainnerType container)
{
    const bool packaged = container != RewardContainnerType::None;
    // Among packages only coins show a number, so a card set with count 3 shows none. A model's
    // count is an id and must not appear as an amount.
    const bool hasAmount = packaged ? container == RewardContainnerType::Coins
                                    : type != RewardType::None && type != RewardType::NoAd && type != RewardType::Model;
    // The enum values serve directly as page numbers here and for the reward type, so their order
    // has to match the pages of the widget.
    item.m_Ctrl_Container.Select(int(container));
    item.m_Ctrl_Prop.Select(packaged ? 0 : int(type));
    item.m_Ctrl_Count.Select(hasAmount ? "amount" : "none");
    item.m_Txt_FZ.SetText(RewardAmountText(type, count));
    if(type != RewardType::Model)
        return;
    // An id that is not in the table leaves the icon as it was.
    if(const GoodModelInfo *good = GameEntry::ConfigManager().goodModelInfoDic->Find(count))
        item.m_icon.SetTexture(GameEntry::GoodModels().GetPicture(good->modeName));
}

std::unique_ptr<gui::Component> UIController::GetRewardShowUI(const RewardSetInfo &rewardSetInfo, Vec2 size)
{
    auto strip = std::make_unique<gui::Component>();
    strip->SetSize(size);
    for(const int model : rewardSetInfo.ModelUnlock)
        SetPropItem(strip->AddNew(UI_PropItemCom::CreateInstance()), RewardType::Model, model);
    for(const auto &[type, count] : GetRewardTypeCnt(rewardSetInfo))
        SetPropItem(strip->AddNew(UI_PropItemCom::CreateInstance()), type, count);
    // Spreading works on the finished strip, so it comes after its size is set and the last cell
    // is added.
    SpreadCells(*strip);
    return strip;
}

void UIController::PreViewBtnLanguage(gui::Object &btn, ActivityType activityType)
{
    const auto *component = dynamic_cast<gui::Component *>(&btn);
    // Such a button passes the level on to its "title" child. If there is no such child, the
    // button itself is used.
    gui::Object *title = component && btn.textKey.empty() ? component->Find("title") : nullptr; // a button created by code has no key
    GameUtils::SetLangFormat(title ? *title : btn, GameEntry::ConfigManager().GetActivityUnlockLevel(activityType));
}
