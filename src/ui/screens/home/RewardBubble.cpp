/*
 * Builds a bubble with a row of reward cells, sized to the number of rewards, and places it next
 * to a chest. The overload with an id looks up the reward set and passes it to the main one, which
 * creates the bubble, fills it and hands it to PointAt for the position. From then on the focus
 * decides how long the bubble lives.
 */
#include "ui/screens/home/RewardBubble.h"
#include "data/config/ConfigManager.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "ui/GuiGameStage/UI_RewardBubble.h"
#include "ui/screens/home/UIController.h"
#include <algorithm>

using GuiGameStage::UI_RewardBubble;

static constexpr float cellPitch = 160, screenMargin = 16, cornerWidth = 100;

// Keeps the bubble on the screen and its arrow on the chest.
static void PointAt(UI_RewardBubble &bubble, const gui::Object &chest)
{
    const gui::Component &screen = *bubble.Parent();
    const Vec2 top = chest.ToOther(screen, {chest.Width() / 2, 0}), bottom = chest.ToOther(screen, {chest.Width() / 2, chest.Height()});
    // A bubble 300 high over a chest whose top is at y = 310 would begin at 10, inside the margin
    // of 16, so it goes below.
    const bool below = top.y - bubble.Height() < screenMargin;
    // The bubble is centred on the chest and then pushed inside the margins. On a screen 1080
    // wide, a bubble of 600 for a chest centred at 1000 moves from x = 700 to 464. The arrow would
    // then be at 536, but is held at 500 to stay off the rounded corner.
    const float x = std::max(screenMargin, std::min(top.x - bubble.Width() / 2, screen.Width() - screenMargin - bubble.Width()));
    const float arrowX = std::clamp(top.x - x, cornerWidth, bubble.Width() - cornerWidth);
    bubble.SetPosition({x, below ? bottom.y : top.y - bubble.Height()});
    bubble.SetPivot({arrowX / bubble.Width(), below ? 0.f : 1.f});
    bubble.m_Side.Select(below ? "below" : "above");
    for(gui::Object *arrow : {&bubble.m_ArrowUp, &bubble.m_ArrowDown})
        arrow->SetX(arrowX - arrow->Width() / 2);
}

void ShowRewardBubble(gui::Component &screen, const gui::Object &chest, const RewardSetInfo &rewards)
{
    const std::size_t count = rewards.ModelUnlock.size() + GetRewardTypeCnt(rewards).size();
    if(count == 0)
        return;
    auto &bubble = screen.AddNew(UI_RewardBubble::CreateInstance());
    bubble.SetName("RewardBubble");
    // Three rewards give a row of 640 and a bubble of 560. The row is built 40 wider than the
    // bubble on both sides, so part of its empty ends lies outside.
    const float rowWidth = cellPitch * float(count + 1), overhang = cellPitch / 4; // the row has half a cell of air at each end
    bubble.SetWidth(std::min(rowWidth - 2 * overhang, screen.Width() - 2 * screenMargin));
    auto &row = bubble.AddNew(UIController::GetRewardShowUI(rewards, {bubble.Width() + 2 * overhang, bubble.m_ImageBG.Height()}));
    row.SetPosition({-overhang, bubble.m_ImageBG.Y() - 4});
    // PointAt reads the parent and the final width, so it must come after AddNew and SetWidth.
    PointAt(bubble, chest);
    bubble.m_Show.Play();
    // The bubble has to own the focus, because losing it is what removes the bubble.
    bubble.TakeFocus();
    bubble.FocusOut().Add(&bubble, [&bubble] { bubble.RemoveFromParent(); });
}

void ShowRewardBubble(gui::Component &screen, const gui::Object &chest, int rewardSetId)
{
    if(const RewardSetInfo *rewards = GameEntry::ConfigManager().rewardSetInfoDic->Find(rewardSetId))
        ShowRewardBubble(screen, chest, *rewards);
    else
        Log::Error("There is no reward set {0}", rewardSetId);
}
