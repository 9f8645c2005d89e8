/*
 * Draws the cup's rows from copies of its records and pays the prize at the end. StandingAt turns
 * a place in the ranking into a Standing, and StreakRankItemRenderer draws it, both in the lists
 * and in the player's separate row. The prize goes through OpenFinalChest, which is reached from
 * the closing result window or from the pop-up step. Opened lists are not refreshed; the tick by
 * second renews the time left and closes the standings when the cup is settled.
 */
#include "activities/streak_rank/ActivityStreakRank.h"
#include "engine/base/Text.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "ui/GuiActivityStreakRank/UI_StreakRankFinishUI.h"
#include "ui/GuiActivityStreakRank/UI_StreakRankItem.h"
#include "ui/GuiActivityStreakRank/UI_StreakRankOpenUI.h"
#include "ui/GuiActivityStreakRank/UI_StreakRankTipUI.h"
#include "ui/GuiActivityStreakRank/UI_StreakRankUI.h"
#include "ui/screens/activities/streak_rank/StreakSteps.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/home/chests/OpenedChest.h"

// The windows of the streak cup (invitation, standings, result and rules) and its pop-up step.

using namespace GuiActivityStreakRank;

namespace
{
class StreakRankOpenUI_UIView final : public ScreenOf<UI_StreakRankOpenUI>
{
public:
    void OnOpen();

private:
    void OnLanguage() override { UIController::PreViewBtnLanguage(ui().m_Com_StreakRankOpen.m_Btn_Lock, ActivityType::StreakRank); }
    void UpdateBySecond() override;
    void OnClickGo();
};

// Shows the standings as they were when it opened.
class StreakRankUI_UIView final : public ScreenOf<UI_StreakRankUI>
{
public:
    void OnOpen();

private:
    void UpdateBySecond() override;
};

class StreakRankFinishUI_UIView final : public ScreenOf<UI_StreakRankFinishUI>
{
public:
    void OnOpen(int type); // 1: closing it opens the chest; 0: the pop-up queue does that afterwards

private:
    void OnCloseHandle() override;

    // Kept from OnOpen, because the closing handler receives no type of its own.
    bool opensChest = false;
};

class StreakRankTipUI_UIView final : public ScreenOf<UI_StreakRankTipUI>
{
};

// What a row shows. It is a copy, because the record changes and is cleared under open windows.
struct Standing
{
    ActivityStreakRankPlayer player;
    // index counts from 0, and the row prints index + 1. A rewardSet of 0 means that the place has
    // no prize.
    int index = 0, rewardSet = 0;
    bool isOwn = false;
};
}

static const Screen<StreakRankOpenUI_UIView> invitation(UISortingOrder::StreakRankOpenUI_UIView);
static const Screen<StreakRankUI_UIView> board(UISortingOrder::StreakRankUI_UIView);
static const Screen<StreakRankFinishUI_UIView> result(UISortingOrder::StreakRankFinishUI_UIView);
static const Screen<StreakRankTipUI_UIView> rules(UISortingOrder::StreakRankTipUI_UIView);

static ActivityStreakRank &Cup() { return GameEntry::DataManager().Get<ActivityStreakRank>(); }
static void OnClickTip() { GameEntry::UIManager().OpenUI(UISortingOrder::StreakRankTipUI_UIView); }

// ---- shared parts ----

void ShowStreakSteps(UI_StreakRankSteps &steps, const ActivityStreakRank &cup)
{
    UI_StreakRankRadio1Button *const radioList[] = {&steps.m_Btn_Streak1, &steps.m_Btn_Streak2, &steps.m_Btn_Streak3, &steps.m_Btn_Streak4,
                                                    &steps.m_Btn_Streak5};
    const std::vector<int> &points = cup.StreakValues();
    // Buttons without a value are hidden below, and values beyond the fifth are ignored.
    const int count = int(std::min(points.size(), std::size(radioList)));
    for(int step = 0; step < int(std::size(radioList)); ++step)
    {
        radioList[step]->SetVisible(step < count);
        if(step < count)
            radioList[step]->m_title.SetText(Format("x{0}", points[std::size_t(step)]));
        // With five values, a streak of 0 selects the first flame, and a streak of 7 gives min(7,
        // 4) = 4, the fifth. Without values count - 1 is -1, which matches no step, so every flame
        // stays idle.
        radioList[step]->m_Ctrl_Style.Select(step == std::min(cup.GetPlayerWinStreakCount(), count - 1) ? "selected" : "idle");
    }
}

// Builds the row for a place in the ranking. SortedPlayerIdList maps the place to a player id, and
// ids count from 1, so id 3 is read from PlayerList[2]. Both lookups use at, which throws when the
// index is out of range.
static Standing StandingAt(int index)
{
    const ActivityStreakRank &cup = Cup();
    const int id = cup.SortedPlayerIdList.at(std::size_t(index));
    Standing standing{cup.PlayerList.at(std::size_t(id - 1)), index, cup.GetRewardId(index), id == cup.PlayerId};
    // Other players are shown as recorded. Only the player's own copy is completed below, with the
    // current club and a fallback name; the record itself stays untouched.
    if(!standing.isOwn)
        return standing;
    const TeamInfo &club = GameEntry::Team().MyTeamInfo;
    // A row takes BadgeId 0 as having no club, so the club's own number is moved up by one: badge
    // 0 becomes 1, and a player without a club gets 0.
    standing.player.BadgeId = club.TeamId ? club.BadgeId + 1 : 0;
    if(standing.player.Name.empty())
        standing.player.Name = GameEntry::LanguageData().GetLocalization("You");
    return standing;
}

static void StreakRankItemRenderer(gui::Component &screen, UI_StreakRankItem &row, const Standing &standing)
{
    const ActivityStreakRankPlayer &player = standing.player;
    row.m_Ctrl_Self.Select(standing.isOwn);
    row.m_Ctrl_Team.Select(player.BadgeId != 0);
    // Places with a prize use pages 0 to 3, and every index from 3 on shares page 3. Page 4 is for
    // a place without a prize.
    row.m_Ctrl_Rank.Select(standing.rewardSet ? std::min(standing.index, 3) : 4);
    row.m_Ctrl_Change.Select(player.UpdateType);
    row.m_Text_Rank.SetText(ToText(standing.index + 1));
    row.m_Text_PlayerName.SetWords(player.Name);
    row.m_Text_Score.SetText(ToText(player.Value));
    if(player.BadgeId)
        row.m_Ldr_Badge.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiTeamIcon, Format("徽章-{0}", player.BadgeId)));
    // rewardSet is captured by value, because the caller may pass a temporary Standing that is
    // gone before the click. The screen and the row are captured by reference and must outlive the
    // handler.
    row.m_Ldr_Box.OnClick([&screen, &row, rewardSet = standing.rewardSet] { ShowRewardBubble(screen, row.m_Ldr_Box, rewardSet); });
}

static void ShowStandings(gui::Component &screen, gui::List &list)
{
    std::vector<Standing> standings;
    // The loop counts PlayerList but looks places up in SortedPlayerIdList, so the sorted list
    // must hold at least as many ids, or StandingAt throws.
    for(int index = 0; index < int(Cup().PlayerList.size()); ++index)
        standings.push_back(StandingAt(index));
    // The renderer holds its own copy of the standings, so it can run after this function has
    // returned and still draw the same rows.
    list.Show<UI_StreakRankItem>(int(standings.size()), [&screen, standings](int index, UI_StreakRankItem &row) {
        StreakRankItemRenderer(screen, row, standings[std::size_t(index)]);
    });
}

// Pays the prize, if one is due, and shows it.
static void OpenFinalChest()
{
    static constexpr int pictures[] = {4, 2, 3, 1}; // by rank
    // The rank is read before the claim, so a claim that changes the record cannot change the
    // picture. Index 0 gives streak_4, index 1 streak_2, index 2 streak_3, and index 3 or more
    // streak_1.
    const std::string picture = Format("streak_{0}", pictures[std::min(Cup().GetPlayerRankIndex(), 3)]);
    // A result of 0 means that nothing is due, and then no chest window opens.
    if(const int rewardSet = Cup().ClaimReward())
        GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView,
                                      OpenedChest{.rewardId = rewardSet, .chestType = ChestType::Streak, .picture = picture});
}

// ---- the invitation ----

void StreakRankOpenUI_UIView::OnOpen()
{
    auto &window = ui().m_Com_StreakRankOpen;
    window.m_Ctrl_CanOpen.Select(Cup().ActivityCanOpen() ? "open" : "locked");
    window.m_Btn_Close.OnClick([this] { Close(); });
    window.m_Btn_Tip.OnClick(OnClickTip);
    window.m_Btn_Go.OnClick([this] { OnClickGo(); });
    // Fills in the time left at once instead of leaving it to the first tick.
    UpdateBySecond();
}

void StreakRankOpenUI_UIView::UpdateBySecond() { ui().m_Com_StreakRankOpen.m_TimeText.SetTitle(TimeLeft(Cup().Face().endTime)); }

// The player joins by winning the next level.
void StreakRankOpenUI_UIView::OnClickGo()
{
    Close();
    GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
}

// ---- the standings ----

void StreakRankUI_UIView::OnOpen()
{
    auto &window = ui().m_Com_StreakRank;
    window.m_Btn_Close.OnClick([this] { Close(); });
    window.m_Btn_Tip.OnClick(OnClickTip);
    ShowStreakSteps(window.m_Steps, Cup());
    ShowStandings(ui(), window.m_List_Rank);
    // The player's own row is drawn by the same renderer as the list, so both show the same place,
    // badge and prize.
    StreakRankItemRenderer(ui(), window.m_Com_Self, StandingAt(Cup().GetPlayerRankIndex()));
    window.m_TimeText.SetTitle(TimeLeft(Cup().Face().endTime));
}

// Once the cup is settled, these standings are out of date.
void StreakRankUI_UIView::UpdateBySecond()
{
    ui().m_Com_StreakRank.m_TimeText.SetTitle(TimeLeft(Cup().Face().endTime));
    // A reward id other than 0 marks the cup as settled. The second test also closes the window
    // when the player no longer takes part.
    if(Cup().FinishRewardId || !Cup().HasJoined())
        Close();
}

// ---- the result ----

void StreakRankFinishUI_UIView::OnOpen(int type)
{
    auto &window = ui().m_Com_StreakRankFinish;
    opensChest = type != 0;
    window.m_Btn_Claim.OnClick([this] { Close(); });
    ShowStandings(ui(), window.m_List_Rank);
    // Scrolls so that up to two better places stand above the player's. Index 6 puts row 4 at the
    // top, while indexes 0 to 2 give row 0, because max keeps the result from going negative.
    window.m_List_Rank.SetOffset({0, window.m_List_Rank.PlaceOf(std::max(Cup().GetPlayerRankIndex() - 2, 0)).y});
}

void StreakRankFinishUI_UIView::OnCloseHandle()
{
    if(opensChest)
        OpenFinalChest();
}

// ---- the pop-up step ----

static bool IsDue(ActivityStreakRank &cup) { return cup.AutoPop(); }

// Runs the cup's turn in the queue: window, prize, chest. The queue and the cup are held by
// reference across the waits, so both must outlive the task.
static Task<> Show(PopupQueue &queue, ActivityStreakRank &cup)
{
    using Order = UISortingOrder;
    // GainUI is in the list because the invitation's play button closes the invitation and opens
    // GainUI. Without it the prize step would run while that window is still up.
    const std::vector<Order> windows = {Order::StreakRankOpenUI_UIView, Order::StreakRankUI_UIView, Order::StreakRankFinishUI_UIView,
                                        Order::GainUI_UIView};
    cup.SelectOpenUI(0);
    co_await queue.UntilAllClosed(windows);
    // This runs whichever window was shown. If no prize is due, no chest opens here and the last
    // wait has nothing of this step to wait for.
    OpenFinalChest();
    co_await queue.UntilClosed(Order::OpenChestUI_UIView);
}

static const RegisterPopup step(PopupOrder::StreakRank, IsDue, Show);
