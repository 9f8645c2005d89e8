/*
 * Collects what the player would lose by leaving the running level and puts it into the failure
 * window's info panel. Losses() builds a list of picture and text pairs from the game controller
 * and the activities, and InitLoseResCom lays that list out as one row of cells.
 * InitDisposableLevelRewardCom works on the same panel afterwards and switches it to the reward
 * strip when the level has such a prize, so it has to run second.
 */
#include "ui/screens/level/LevelLosses.h"
#include "activities/core/LevelHosts.h"
#include "activities/core/Roles.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "engine/base/Text.h"
#include "game/flow/GameController.h"
#include "ui/GuiGameStage/UI_Com_FailedUIInfo.h"
#include "ui/GuiGameStage/UI_LoseResCom.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardStrip.h"
#include "ui/screens/level/StreakQuestions.h"
#include <algorithm>

namespace
{
struct Loss
{
    std::string picture, text;
};
}

static constexpr float cellWidth = 126, usualGap = 70, widestRow = 740;
static constexpr int stonesOfTheRiver = 7;

static const GameController &Game() { return GameEntry::GameController(); }
static bool LosesLife() { return !Game().Running().isInfiniteHp && Game().IsCostHp(); }

static std::vector<Loss> Losses()
{
    std::vector<Loss> losses;
    // Zero or negative amounts add no cell, so callers can pass raw counts without checking them
    // first.
    const auto count = [&](const char *picture, int lost) {
        if(lost > 0)
            losses.push_back({picture, Format("x{0}", lost)});
    };
    count("体力", LosesLife());
    count("金皮", Game().GetCollectGoldCount());
    count("星星-消除飞行", Game().GetCombo().starCount);
    if(Game().GetCurentGameMode() == GameMode::normal)
    {
        if(const ActivityBase *dig = ActivityBase::Find(ActivityType::TreasureHunting); dig && dig->ActivityCanOpen())
            count("锤子", GameEntry::DataManager().PlayerGameData.DoubleBuffTime >= 1 ? 2 : 1);
        // Round 0 is a real state and appears as 0/7; only a negative round leaves the entry out.
        if(const int round = ActivityBase::Ask<CrossRiverRole>().CrossRiverRound(); round >= 0)
            losses.push_back({"洞穴标", Format("{0}/{1}", round, stonesOfTheRiver)});
        count("入场券", ActivityBase::Ask<InstanceHost>().GetTicketsAtStake(Game().GetLevelHardIndex()));
    }
    else if(Game().GetCurentGameMode() == GameMode::instance)
        count("入场券", ActivityBase::Ask<InstanceHost>().GetCurrentTry().tickets);
    return losses;
}

void InitLoseResCom(GuiGameStage::UI_Com_FailedUIInfo &info)
{
    const std::vector<Loss> losses = Losses();
    const int count = int(losses.size());
    // The streak page is chosen only when the list is empty, so concrete losses take precedence
    // over the streak warning.
    info.m_loseRes.Select(!losses.empty() ? "some" : RisksStreak() ? "streak" : "nothing");
    info.m_com_LoseResInfo.m_DisposableLevel.Select("no");
    gui::List &list = info.m_com_LoseResInfo.m_LoseResList;
    // The gap shrinks so that the row stays within widestRow. Four cells would allow (740 - 504) /
    // 3 = 78.7 and get the usual 70; five get (740 - 630) / 4 = 27.5. A single cell must skip the
    // division by count - 1, which would be zero.
    list.SetGap({count > 1 ? std::min(usualGap, (widestRow - cellWidth * float(count)) / float(count - 1)) : 0, 0});
    // The list is captured by value, so the cell callback does not depend on this function's local
    // vector.
    list.Show<GuiGameStage::UI_LoseResCom>(count, [losses](int index, GuiGameStage::UI_LoseResCom &cell) {
        cell.m_Icon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, losses[std::size_t(index)].picture));
        cell.m_NumText.SetText(losses[std::size_t(index)].text);
    });
}

// Without a prize, or outside the normal mode, the panel stays as InitLoseResCom left it. Calling
// that function later would select "no" again and hide the strip.
void InitDisposableLevelRewardCom(GuiGameStage::UI_Com_FailedUIInfo &info)
{
    const RewardSetInfo *prize = Game().GetDisposableLevelRewardInfo(0, true);
    if(!prize || Game().GetCurentGameMode() != GameMode::normal)
        return;
    info.m_loseRes.Select("some");
    info.m_com_LoseResInfo.m_DisposableLevel.Select("yes");
    ShowRewardStrip(info.m_com_LoseResInfo.m_WinningStreakCom, *prize,
                    {.fontColor = 1,
                     .showCross = true,
                     .loseHeart = LosesLife(),
                     .collectGoldCount = Game().GetCollectGoldCount(),
                     .starCount = Game().GetCombo().starCount});
}
