/*
 * Shows the chests of the daily goal as a list, with the current chest's progress and the time
 * left above it. All of it is read from ActivityCollect; the window itself remembers only which
 * start time its list belongs to. UpdateBySecond renews the top part each time, but rebuilds the
 * list only when that start time has changed, so the player's scrolling is otherwise left alone.
 */
#include "activities/chests/ActivityCollect.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "engine/gui/EffectGuest.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_CollectActivityUI.h"
#include "ui/GuiGameStage/UI_CollectItem.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/common/TimeLeft.h"
#include <algorithm>

using GuiGameStage::UI_CollectItem;

// Shows all chests of the daily goal: opened ones, the current one and the following ones.
class CollectActivityUI_UIView final : public ScreenOf<GuiGameStage::UI_CollectActivityUI>
{
public:
    void OnOpen();

private:
    void UpdateBySecond() override;
    void ShowChests();
    void SetTopInfo();
    void SetITemList(UI_CollectItem &item, int id, int last) const;

    std::int64_t shownDay = 0; // when the chests in the list began
};

static const Screen<CollectActivityUI_UIView> screen(UISortingOrder::CollectActivityUI_UIView);

static const ActivityCollect &Goal() { return GameEntry::DataManager().Get<ActivityCollect>(); }

static std::string RewardText(const Activity_CollectInfo &chest)
{
    const RewardCounts rewards = RewardGetData::GetRewards(chest.RewardSetID);
    // Only the last reward of the set gives the text; a set without rewards gives an empty one.
    return rewards.empty() ? "" : RewardAmountText(rewards.back().first, rewards.back().second);
}

void CollectActivityUI_UIView::OnOpen()
{
    auto &window = ui().m_PiggyBankCom;
    window.m_Btn_Cancel.OnClick([this] { Close(); });
    ShowChests();
    SetTopInfo();
}

// Midnight starts the chests again.
void CollectActivityUI_UIView::UpdateBySecond()
{
    if(shownDay != Goal().ActivityStartTime)
        ShowChests();
    SetTopInfo();
}

void CollectActivityUI_UIView::ShowChests()
{
    auto &window = ui().m_PiggyBankCom;
    shownDay = Goal().ActivityStartTime;
    const int last = int(Goal().AllCollectInfoDic().Size());
    // Chests are numbered from 1 and the highest is on top: with ten chests, row 0 shows chest 10
    // and row 9 shows chest 1.
    window.m_List_Items.Show<UI_CollectItem>(last, [this, last](int row, UI_CollectItem &item) { SetITemList(item, last - row, last); });
    // With ten chests and chest 3 current, this is row 8, one below the current chest. Chest 1
    // would give row 10 and is held at 9. The inner max keeps the upper bound at 0 for an empty
    // list, as clamp needs bounds in order.
    window.m_List_Items.ScrollToRow(std::clamp(last - Goal().ShowingChestID + 1, 0, std::max(0, last - 1)));
}

void CollectActivityUI_UIView::SetTopInfo()
{
    const ActivityCollect &goal = Goal();
    // Has to come first, because the current chest is dereferenced below without a check.
    if(!goal.ActivityCanShow())
        return Close();
    auto &window = ui().m_PiggyBankCom;
    const Activity_CollectInfo &chest = *goal.GetCurrentShowingInfo();
    window.m_CollectedItem.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, chest.CollectItemIcon));
    window.m_RewardIcon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, chest.RewardIcon));
    const bool isOnlyReward = RewardGetData::GetRewards(chest.RewardSetID).size() == 1;
    window.m_RewardCount.SetText(isOnlyReward ? RewardText(chest) : "");
    window.m_ProgressBar.SetMaximum(float(goal.GetMaxCntByID(goal.ShowingChestID)));
    window.m_ProgressBar.SetValue(float(goal.ShowingProgress));
    window.m_Text_TimeLimit.SetText(TimeLeft(goal.ActivityEndTime));
}

void CollectActivityUI_UIView::SetITemList(UI_CollectItem &item, int id, int last) const
{
    const ActivityCollect &goal = Goal();
    // The current chest counts as done only once the whole activity is complete; otherwise only
    // the chests before it do.
    const bool done = id < goal.ShowingChestID || (id == goal.ShowingChestID && goal.ActivityComplete);
    item.m_state.Select(done ? "done" : id == goal.ShowingChestID ? "current" : "later");
    // The order matters for a single chest, which is both first and last and is shown as first.
    item.m_IndexType.Select(id == 1 ? "first" : id == last ? "last" : "between");
    item.m_levelText.SetText(ToText(id));
    gui::PlayEffect(item.m_ParticalSystemPivot, "TaskUIStar");
    if(const Activity_CollectInfo *chest = goal.GetInfoByChestId(id))
    {
        item.m_Loader_PropIcon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, chest->RewardIcon));
        item.m_propCount.SetText(RewardText(*chest));
    }
}
