/*
 * Opens the race windows by themselves, the track when there is news and a chest when a round is
 * won. Both races share the templates, and what differs between them is mostly read from
 * `race.kind`. A step ends only when the windows it may lead to are closed, so the queue does not
 * go on behind them.
 */
#include "activities/races/ServerActivityModeRace.h"
#include "activities/races/ServerActivityRace.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/chests/OpenedChest.h"

// The track leads to the round window, and both can lead to the pre-level window.
static Task<> UntilRaceClosed(PopupQueue &queue, const RaceActivity &race)
{
    return queue.UntilAllClosed({race.kind.trackScreen, race.kind.roundScreen, UISortingOrder::GainUI_UIView});
}

template <class Race> static bool HasNews(Race &race) { return race.AutoPopUp(); }

template <class Race> static Task<> ShowTrack(PopupQueue &queue, Race &race)
{
    // The opening itself is not awaited; the returned task does the waiting, for the track and
    // what follows it.
    GameEntry::UIManager().OpenUI(race.kind.trackScreen);
    return UntilRaceClosed(queue, race);
}

// The order matters: the round is dereferenced without a test, so CheckRoundFinish must hold
// first.
template <class Race> static bool HasWon(Race &race) { return race.CheckRoundFinish() && race.RaceRound()->IsWon(); }

static OpenedChest ChestOf(const RaceActivity &race)
{
    static constexpr int modeRaceChests[] = {6, 3, 1};
    // Places count from 0 here, so rank 1 takes the first mode race chest, 6, and rank 3 the last,
    // 1. The rank must lie within the three prizes, which HasWon is there to ensure.
    const int place = race.GetPlayerInfo()->Rank - 1;
    if(race.kind.type == ActivityType::Race)
        return {.rewardId = race.GetAwardId(place), .chestType = ChestType::Race + place};
    return {.rewardId = race.GetAwardId(place), .newChestType = modeRaceChests[place]};
}

template <class Race> static Task<> ShowPrize(PopupQueue &queue, Race &race)
{
    // Taken first, because it reads the rank from the round that the next line settles.
    const OpenedChest chest = ChestOf(race);
    race.SettleSuccessRound();
    co_await queue.ShowWindow(UISortingOrder::OpenChestUI_UIView, chest);
    // Asked only after the chest is closed, as the activity may have ended in the meantime; then
    // the round window is not opened.
    if(!race.ActivityCanOpen())
        co_return;
    GameEntry::UIManager().OpenUI(race.kind.roundScreen);
    co_await UntilRaceClosed(queue, race);
}

static const RegisterPopup raceNews(PopupOrder::Race, HasNews<ServerActivityRace>, ShowTrack<ServerActivityRace>);
static const RegisterPopup racePrize(PopupOrder::RaceChest, HasWon<ServerActivityRace>, ShowPrize<ServerActivityRace>);
static const RegisterPopup modeRaceNews(PopupOrder::ModeRace, HasNews<ServerActivityModeRace>, ShowTrack<ServerActivityModeRace>);
static const RegisterPopup modeRacePrize(PopupOrder::ModeRaceChest, HasWon<ServerActivityModeRace>, ShowPrize<ServerActivityModeRace>);
