/*
 * Registers the home buttons of the two races and what they do when collected progress lands on
 * them. The first also keeps a rank on its icon, refreshed by the tick hook.
 */
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

using Button = ActivityLook::Button;

static void ShowRank(Button &button, const ActivityFace &face)
{
    // A rank of 0 or less means there is no place to show, so the text is emptied and its
    // background hidden together.
    button.m_RaceIcon.m_Text_Rank.SetText(face.rank > 0 ? ToText(face.rank) : "");
    button.m_RaceIcon.m_RankBG.SetVisible(face.rank > 0);
}

static void Overtake(Button &button)
{
    // Fired from the landing hook, so the news of the rank goes out along with the effect.
    GameEntry::Event().Fire(RaceUpdateRankEventArg());
    button.m_RaceIcon.m_Ef_SpeedUp.Play();
}

static void SpeedUp(Button &button) { button.m_Ef_SpeedUp.Play(); }

static const RegisterLook race({.type = ActivityType::Race,
                                .time = "Text_RaceTime",
                                .tick = ShowRank,
                                .rankIcon = "RaceIcon",
                                .progress = {.collectType = 1, .landed = Overtake}});
// Has no rank to refresh, so its landing only plays an effect of the button and fires no event.
static const RegisterLook modeRace({.type = ActivityType::ActivityModeRace,
                                    .time = "Text_ModeRaceTime",
                                    .motions = {"ModeRaceIcon.Ef_Chest"},
                                    .progress = {.collectType = 3, .mirrored = true, .landed = SpeedUp}});
