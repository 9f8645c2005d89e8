/*
 * Draws the next nodes of a treasure chain and plays the taking of the first one. InitRewardList
 * rebuilds the nodes from the chain's current round, and a tap on the first goes through
 * OnGetReward to the chain. CatchUp then compares the first number shown with the chain's
 * UnlockCount and chooses between nothing, the animation and a plain rebuild. EfPlay ends in a
 * rebuild too, so changes made during the animation appear then. While isAnimating is set, both
 * entry points return at once, because a rebuild would remove nodes that the animation still uses.
 */
#include "ui/screens/activities/treasure_chains/ChainView.h"
#include "data/config/ConfigManager.h"
#include "data/player/RewardGetData.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/LanguageDataComponent.h"
#include "ui/GuiActivityEndlessTreasureCommon/UI_TreasureNodeCom.h"
#include "ui/GuiGameStage/UI_PropItemCom.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/home/UIController.h"

using GuiGameStage::UI_PropItemCom;

// Of the seven trail nodes the last is drawn at alpha 0. It fades in when the others move up by
// one place.
static constexpr int colours = 7, trailNodes = 7;
static constexpr float moveTime = 0.3f;

static RewardCounts RewardsOf(const TreasureNode &link) { return RewardGetData::GetRewards(link.rewardSetId); }

// Lays rewards out side by side around the middle of `holder`, no wider than it. Coins and lives are drawn larger than props.
static std::vector<UI_PropItemCom *> AddRewards(gui::Component &holder, const RewardCounts &rewards)
{
    static constexpr float cellWidth = 156, small = 0.85f, big = 1.1f;
    // Depends on the order of RewardType: everything up to and including InfiniteHpTime is drawn
    // big, so a type inserted before it becomes big as well.
    const auto scaleOf = [](RewardType type) { return type <= RewardType::InfiniteHpTime ? big : small; };
    float width = 0;
    for(const auto &reward : rewards)
        width += cellWidth * scaleOf(reward.first);
    // One big and one small reward need 156 * 1.1 + 156 * 0.85 = 304.2, so a holder 200 wide
    // shrinks them by about 0.66. A single reward may grow to 1.15, while several are never
    // enlarged.
    const float fit = std::min(holder.Width() / width, rewards.size() == 1 ? 1.15f : 1.f);

    std::vector<UI_PropItemCom *> cells;
    float left = (holder.Width() - width * fit) / 2;
    for(const auto &[type, count] : rewards)
    {
        const float scale = scaleOf(type) * fit;
        UI_PropItemCom &cell = holder.AddNew(UI_PropItemCom::CreateInstance());
        cell.m_Ctrl_Style.Select(scaleOf(type) == big ? 10 : 11);
        UIController::SetPropItem(cell, type, count);
        cell.SetPivot({0.5f, 0.5f}, true);
        cell.SetScale(scale);
        // The pivot is the centre, so the cell sits half its scaled width to the right of `left`.
        cell.SetPosition({left + cellWidth * scale / 2, holder.Height() / 2});
        left += cellWidth * scale;
        cells.push_back(&cell);
    }
    return cells;
}

// Draws the list at once. The member chainStartTime is initialised from the member `chain`, so
// `chain` has to stay declared before it.
ChainView::ChainView(TreasureChain &chain, gui::Component &screen, gui::Component &holder, Layout layout, int ornament)
    : chain(chain), screen(screen), holder(holder), layout(layout), ornament(ornament)
{
    InitRewardList();
}

// The leading :: selects the free function, which this member's name would otherwise hide.
std::string ChainView::TimeLeft() const { return ::TimeLeft(chain.Face().endTime); }

// The trail runs left to right, right to left and left to right again. The seventh node waits below its end.
Vec2 ChainView::PlaceOf(int index) const
{
    if(layout == Layout::Rows)
        return {0, 290.f * float(index)};
    // Odd rows run backwards: indexes 2 and 3 are in row 1 at columns 1 and 0. Index 6 gets row 3,
    // column 1, directly below index 5.
    const int row = index / 2, column = (index + row) % 2;
    return {496.f * float(column), 440.f * float(row)};
}

// ---- drawing ----

void ChainView::InitRewardList()
{
    // Nothing is lost by returning here, since EfPlay calls this method again when it has
    // finished.
    if(isAnimating)
        return;
    holder.RemoveChildren();
    // EfPlay turns touch off for the whole holder, and this is where it comes back.
    holder.SetTouchable(true);
    nodes.clear();
    rewardIndexAndIdList = chain.GetCurrentRoundRewardList();
    for(const TreasureNode &link : rewardIndexAndIdList)
    {
        const int index = int(nodes.size());
        // Looks at the place before this one, so that one row beyond the edge is drawn and can
        // slide into view. With the edge at 1000, the row at 1160 is still made because the one
        // before it is at 870, and the next row ends the loop.
        const bool isBelowScreen = holder.ToStage(PlaceOf(index - 1)).y > screen.ToStage(screen.Size()).y;
        if(layout == Layout::Trail ? index == trailNodes : isBelowScreen)
            break;
        Node &node = holder.AddNew(Node::CreateInstance());
        node.SetName(Format("Node{0}", index));
        node.SetPosition(PlaceOf(index));
        node.SetAlpha(layout == Layout::Trail && index == trailNodes - 1 ? 0 : 1);
        RewardListItemRenderer(node, link, index == 0);
        nodes.push_back(&node);
    }
}

// A tile has room for one reward; several are shown as a chest that tells its contents when tapped.
void ChainView::RewardListItemRenderer(Node &node, const TreasureNode &link, bool isNext)
{
    const RewardCounts rewards = RewardsOf(link);
    const bool isChest = layout == Layout::Trail && rewards.size() > 1;
    node.m_Layout.SelectSilently(int(layout), true);
    node.m_Ornament.Select(ornament);
    // Numbers start at 1, so nodes 1 to 7 take pages 0 to 6 and node 8 starts again at 0. The
    // colour belongs to the node and not to its place, so it stays the same when the node moves
    // up.
    node.m_colorType.Select((link.number - 1) % colours);
    node.m_stateType.Select(isNext ? "current" : "locked");
    node.m_Btn_BoxInfo.SetVisible(isChest);
    // The set id is copied into the handler because `link` refers to an element of a list that the
    // next rebuild replaces.
    if(isChest)
        node.m_Btn_BoxInfo.OnClick([this, &node, set = link.rewardSetId] { ShowRewardBubble(screen, node.m_Btn_BoxInfo, set); });
    else
        AddRewards(node.m_RewardItemList, rewards);
    ShowButton(node, link, isNext);
    node.m_ExchangeButton.SetTouchable(isNext);
    if(isNext)
        node.m_ExchangeButton.OnClick([this] { OnGetReward(); });
}

// The meaning of link.data depends on the kind of unlock: a number of videos, or the key of a
// product whose price is shown. With 3 videos needed and 1 watched the title is "1/3", and at 3
// the button turns to "claim". Nodes further down count as 0 watched.
void ChainView::ShowButton(Node &node, const TreasureNode &link, bool isNext) const
{
    const auto show = [&button = node.m_ExchangeButton, isNext](const char *type, const char *ink, const std::string &title) {
        button.m_Ink.Select(isNext ? ink : "grey");
        button.m_type.Select(type);
        button.SetTitle(title);
    };
    const LanguageDataComponent &language = GameEntry::LanguageData();
    const int watched = isNext ? chain.VideosWatched() : 0;
    node.m_ExchangeButton.m_lock.Select(!isNext);
    if(link.unlock == TreasureNode::Unlock::Free)
        show("free", "green", language.GetLocalization(layout == Layout::Trail ? "Free" : "free"));
    else if(link.unlock == TreasureNode::Unlock::Videos && watched < link.data)
        show("video", "purple", Format("{0}/{1}", watched, link.data));
    else if(link.unlock == TreasureNode::Unlock::Videos)
        show("claim", "green", language.GetLocalization("CLAIM"));
    else if(const InPurchaseConfig *product = GameEntry::ConfigManager().inPurchaseConfigDic->Find(link.data))
        show("price", "orange", GameUtils::GetPriceFormat(*product));
}

// ---- taking a node ----

void ChainView::OnGetReward()
{
    if(!IsOutdated() && rewardIndexAndIdList.front().number == chain.UnlockCount + 1) // a late payment may have taken the node
        chain.GetRewardNow();
    // If the chain has granted the node by now, its count has risen and the animation starts. If
    // not, this call changes nothing, and a later event or tick brings the node up to date.
    CatchUp();
}

void ChainView::CatchUp()
{
    // An empty list counts as 0, which no node has, since numbers start at 1.
    const int shown = rewardIndexAndIdList.empty() ? 0 : rewardIndexAndIdList.front().number;
    if(isAnimating || IsOutdated() || shown == chain.UnlockCount + 1)
        return;
    // With node 5 in front, a count of 4 has already returned above, 5 means that exactly this
    // node was taken and animates, and 7 redraws at once. The test for 0 keeps EfPlay from reading
    // the front of an empty list. The task is stored so that StopAnimation can cancel it.
    if(shown && shown == chain.UnlockCount)
        animation = EfPlay();
    else
        InitRewardList();
}

// No node takes a tap until the list has been rebuilt.
Task<> ChainView::EfPlay()
{
    isAnimating = true;
    holder.SetTouchable(false);
    Node &taken = *nodes.front();
    const RewardCounts rewards = RewardsOf(rewardIndexAndIdList.front());
    if(onNodeTaken)
        onNodeTaken(taken);
    taken.m_stateType.Select("taken");
    // Started here but awaited further down, so the rewards leave while the node plays its own
    // transitions.
    const Task<> leaving = rewardsFade ? FadeRewards(taken) : PopRewards(taken, rewards);
    co_await taken.m_Ef_Complete.Played();
    if(layout == Layout::Trail)
        co_await Seconds(0.5 * double(rewards.size()));
    co_await taken.m_Ef_Out.Played();

    float delay = 0;
    for(int index = 1; index < int(nodes.size()); ++index)
    {
        const Vec2 place = PlaceOf(index - 1);
        // On a trail the tiles set off one after the other: index 1 at once, index 2 after 0.2 s,
        // index 6 after 0.9 s instead of 1.0. The last delay stays in the variable and sets the
        // wait below. Rows move together.
        delay = layout == Layout::Trail ? std::min(0.2f * float(index - 1), 0.9f) : 0;
        gui::Tween(*nodes[std::size_t(index)], gui::Property::Position, {.x = place.x, .y = place.y}).In(moveTime).After(delay);
        gui::Tween(*nodes[std::size_t(index)], gui::Property::Alpha, {.x = 1}).In(moveTime).After(delay);
    }
    co_await Seconds(delay + moveTime);
    // The rising rewards are children of the holder, so they must be done before the rebuild
    // removes them.
    co_await leaving;
    // Has to be cleared before the rebuild, which would otherwise return without doing anything.
    isAnimating = false;
    InitRewardList();
}

// The rewards rise from the node and fade.
Task<> ChainView::PopRewards(Node &node, RewardCounts rewards)
{
    static constexpr float riseTime = 0.8f;
    node.m_RewardItemList.RemoveChildren();
    node.m_Btn_BoxInfo.SetVisible(false);
    // The rewards are made anew in a layer of the holder, so that they are not children of the
    // node that is leaving.
    gui::Component &effects = holder.AddNew(std::make_unique<gui::Component>());
    effects.SetSize({500, 200});
    effects.SetPosition(holder.FromStage(node.m_RewardItemList.Center()) - effects.Size() / 2);
    float delay = 0;
    for(UI_PropItemCom *cell : AddRewards(effects, rewards))
    {
        gui::Tween(*cell, gui::Property::Y, {.x = cell->Y() - 130}).In(riseTime, gui::Ease::BackOut).After(delay);
        // The fade fills the last 0.2 s of the rise, from 0.6 s to 0.8 s after the cell's own
        // start.
        gui::Tween(*cell, gui::Property::Alpha, {.x = 0}).In(0.2f).After(delay + riseTime - 0.2f);
        delay += layout == Layout::Trail ? 0.2f : 0;
    }
    // The delay is already one step past the last cell. Three rewards on a trail wait 0.6 + 0.8 =
    // 1.4 s, and the last one ends at 1.2 s.
    co_await Seconds(delay + riseTime);
}

// All fades are started before the first is awaited, so they run together. The cast relies on the
// list holding nothing but the cells that AddRewards put there.
Task<> ChainView::FadeRewards(Node &node)
{
    std::vector<Task<>> fades;
    for(int i = 0; i < node.m_RewardItemList.ChildCount(); ++i)
        fades.push_back(static_cast<UI_PropItemCom &>(node.m_RewardItemList.ChildAt(i)).m_Tr_FadeOut.Played());
    for(const Task<> &fade : fades)
        co_await fade;
}

// The cancelled task cannot reset the flag itself, and while it stayed set CatchUp and
// InitRewardList would keep returning early.
void ChainView::StopAnimation()
{
    animation.Cancel();
    isAnimating = false;
}
