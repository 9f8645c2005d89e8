/*
 * Gives the cup's button on the home screen its look: the rank on the icon and the animated change
 * of a win's value. The registration at the end hands both functions to the button code.
 * ShowStreakValue writes the old value first and leaves the new one to hooks inside the
 * transition.
 */
#include "data/config/ConfigManager.h"
#include "data/tables/Activity_StreakRankConfigInfo.h"
#include "engine/base/Text.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"
#include <algorithm>

using Button = ActivityLook::Button;

// A rank of 0 or less means that there is none to show, so both the text and its background
// disappear.
static void ShowRank(Button &button, const ActivityFace &face)
{
    button.m_StreakRankIcon.m_Text_Rank.SetText(face.rank > 0 ? ToText(face.rank) : "");
    button.m_StreakRankIcon.m_RankBG.SetVisible(face.rank > 0);
}

static std::string StreakValue(int wins)
{
    const Activity_StreakRankConfigInfo *config = GameEntry::ConfigManager().activity_StreakRankConfigInfoDic->Find(1);
    if(!config || config->StreakValue.empty())
        return "";
    // The clamp keeps the index inside the table: with five values, 7 wins read the fifth and a
    // negative count reads the first.
    return Format("x{0}", config->StreakValue[std::size_t(std::clamp(wins, 0, int(config->StreakValue.size()) - 1))]);
}

// Changes the displayed value of a win from the old streak to the new one. At the maximum it stays the same.
static Task<> ShowStreakValue(Button &button, ButtonProgress progress)
{
    auto &icon = button.m_StreakRankIcon;
    const int wins = progress.streakNow;
    icon.m_Text_StreakValue.SetText(StreakValue(progress.streakBefore));
    // The hooks are set before Played starts the transition. They capture wins by value, because
    // progress is gone once this function returns.
    icon.m_Tr_StreakValue.SetHook("HookValueScale", [&icon, wins] {
        // With five values, the step from 3 to 4 wins is the last that changes the text. From 5
        // wins on the inner transition is skipped, and the old text is already right.
        if(wins <= 4)
            icon.m_Tr_StreakValueScale.Play();
    });
    icon.m_Tr_StreakValueScale.SetHook("HookChangeColor", [&icon, wins] {
        icon.m_Text_StreakValue.SetText(StreakValue(wins));
        icon.m_Ctrl_Win.Select(wins < 1 ? 1 : 0);
    });
    return icon.m_Tr_StreakValue.Played();
}

static const RegisterLook look({.type = ActivityType::StreakRank,
                                .time = "Text_StreakRank",
                                .tick = ShowRank,
                                .rankIcon = "StreakRankIcon",
                                .motions = {"StreakRankIcon.Tr_CupJump"},
                                .progress = {.collectType = 5, .landed = nullptr, .meanwhile = ShowStreakValue}});
