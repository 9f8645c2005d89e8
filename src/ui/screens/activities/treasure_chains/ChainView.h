#pragma once
#include "activities/treasure_chains/TreasureChain.h"
#include "engine/base/Geometry.h"

namespace gui
{
class Component;
}
namespace GuiActivityEndlessTreasureCommon
{
class UI_TreasureNodeCom;
}

// The next nodes of a chain, as rows or as tiles along a trail. It hands the tap on the first node to the activity, and animates each node
// that the activity has granted.
class ChainView
{
public:
    using Node = GuiActivityEndlessTreasureCommon::UI_TreasureNodeCom;
    enum class Layout
    {
        Rows,
        Trail
    };

    // `ornament` is a page of the nodes' Ornament controller. Bubbles are shown on `screen`.
    ChainView(TreasureChain &chain, gui::Component &screen, gui::Component &holder, Layout layout, int ornament);

    void InitRewardList(); // shows the activity's state; waits for a running animation
    void CatchUp();        // animates a node that was just taken; any other change is shown at once
    void StopAnimation();  // call before the UI objects go
    std::string TimeLeft() const;
    // True once a new chain has started. That has its own look, prices and chests, so the screen should close.
    bool IsOutdated() const { return chain.LastStartTime != chainStartTime; }

    std::function<void(Node &taken)> onNodeTaken; // called when its animation starts
    bool rewardsFade = false;                     // on the taken node, instead of rising from it

private:
    Vec2 PlaceOf(int index) const;
    void RewardListItemRenderer(Node &node, const TreasureNode &link, bool isNext);
    void ShowButton(Node &node, const TreasureNode &link, bool isNext) const;
    void OnGetReward();
    Task<> EfPlay();
    Task<> PopRewards(Node &node, RewardCounts rewards);
    static Task<> FadeRewards(Node &node);

    TreasureChain &chain;
    gui::Component &screen, &holder;
    Layout layout;
    int ornament;
    const std::int64_t chainStartTime = chain.LastStartTime;
    std::vector<TreasureNode> rewardIndexAndIdList;
    std::vector<Node *> nodes;
    bool isAnimating = false;
    Task<> animation;
};
