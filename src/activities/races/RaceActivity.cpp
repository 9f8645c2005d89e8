/*
 * Runs a series of race rounds against robots, from drawing the entrants to paying the prize.
 * AddPlayerPoints advances the player, UpdateRoundData brings the robots and the order up to date,
 * and CheckFinish records an arrival. The Settle methods close a round through EndRound, which
 * reports and clears it, and OnLevelComplete then starts the next one. The state is kept in
 * Data(), where an empty PlayerList means that no round is running, so RaceRound() must be tested
 * before use.
 */
#include "activities/races/RaceActivity.h"
#include "activities/core/RivalNames.h"
#include "data/player/RewardGetData.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>

// ---- the period ----

void RaceActivity::Load() { random.Seed(std::uint64_t(TimeComponent::Ts()) + std::uint64_t(kind.type)); }

bool RaceActivity::ActivityCanInit() const
{
    if(!ServerActivity::ActivityCanInit())
        return false;
    // Row 1 is checked even if the round count is 0. A single bad row keeps the whole activity
    // from starting.
    for(int id = 1; id <= std::max(GetRoundCount(), 1); ++id)
        if(!HasCompleteRow(id))
        {
            Log::Error("{0}Award: row {1} is missing or incomplete", kind.logName, id);
            return false;
        }
    return true;
}

void RaceActivity::SubscribeEvents()
{
    ServerActivity::SubscribeEvents();
    GameEntry::Event().Subscribe(*this, &RaceActivity::UpdatePlayerStartCount);
    GameEntry::Event().Subscribe<UpdatePlayerNameEventArg>(*this, &RaceActivity::UpdatePlayerName);
}

// An older version ran the races by the calendar and saved the same fields under another key.
void RaceActivity::MergeOldData()
{
    if(!IsInCalendar())
        return;
    ActivityRaceData old;
    if(!ReadJson(kind.oldSaveKey, old))
        return Log::Debug("Activity {0} old data is null", kind.logName);
    // Only the race's own fields come from the old record. The shared ones are replaced with those
    // of the current period.
    static_cast<ActivityData &>(old) = Data();
    old.IsTipPrompted = true;
    Data() = old;
    KeepOldSave(kind.oldSaveKey);
}

void RaceActivity::OnOpenActivity()
{
    Data().opening = true;
    // Must precede InitRound, which would overwrite an old round unreported and continue from its
    // RoundIndex.
    SettleLeftovers();
    if(ActivityCanOpen())
        InitRound();
}

// Pays a prize that was won but not yet shown. A running round stays in the record, in case a wrong date has ended the period.
void RaceActivity::OnEndActivity()
{
    // This clears a won round, so the report below, with rank 0, is only reached by a round that
    // was not won.
    SettleSuccessRound();
    if(RaceRound())
        ReportRound(0);
}

void RaceActivity::OnServerClosed()
{
    OnClientInit();
    if(!ActivityClosed)
        return;
    OnEndActivity();
    ManualFinish();
}

void RaceActivity::SettleLeftovers()
{
    if(RaceRound() || RoundIndex() != 0)
        SettleFinishRound();
}

// ---- a round ----

ActivityRaceRound *RaceActivity::RaceRound() const { return Data().RaceRound.PlayerList.empty() ? nullptr : &Data().RaceRound; }
const ActivityRacePlayer *RaceActivity::GetPlayerInfo() const { return RaceRound() ? &RaceRound()->PlayerList[0] : nullptr; }

int RaceActivity::GetAwardId(int index) const
{
    const std::vector<int> &sets = GetRewardSets();
    return index >= 0 && index < int(sets.size()) ? sets[index] : 0;
}

RewardCounts RaceActivity::GetAwardList(int index) const { return RewardGetData::GetRewards(GetAwardId(index)); }

void RaceActivity::OnLevelComplete(const GameWinData &)
{
    if(!RaceRound())
        InitRound();
}

void RaceActivity::InitRound()
{
    // The first round of a series opens the track by itself. In later rounds, an arrival has to
    // set this.
    Data().NewTopThree = RoundIndex() == 0;
    ActivityRaceRound &round = Data().RaceRound = {};
    round.StartTime = TimeComponent::Ts();
    round.TargetValue = GetStarNum();
    for(const std::string &name : DrawNames())
    {
        // The first name gets index 0, which marks the player. Without points the ranks follow the
        // index, just as SortByPoints breaks ties, so the list starts in order.
        const int index = int(round.PlayerList.size());
        round.PlayerList.push_back({.Id = index, .Name = name, .Rank = index + 1});
        round.IncompleteIndexSortList.push_back(index);
    }
    OnRoundStarted();
    SaveToLocal();
}

// The player's name, then a different one for each robot.
std::vector<std::string> RaceActivity::DrawNames()
{
    std::vector<std::string> names = ShuffledRivalNames(random);
    names.insert(names.begin(), GameEntry::NetManager().User().PlayerName);
    // Cuts surplus names or fills gaps, because ClampValues discards a round with any other number
    // of entrants.
    names.resize(ActivityRaceRound::entrants, "?");
    return names;
}

void RaceActivity::UpdateRoundData()
{
    ActivityRaceRound *round = RaceRound();
    if(!round)
        return;
    CalculateRobot(*round);
    SortIncompleteList(*round);
    SaveToLocal();
}

// Neither this method nor CheckFinish saves, so that is left to the caller.
bool RaceActivity::AddPlayerPoints(int points)
{
    ActivityRaceRound *round = RaceRound();
    if(!round || round->IsFull() || round->IsWon())
        return false;
    ++Data().RoundLevelPassCount;
    // The home button gets the full gain: at 9 of 10 points, a gain of 3 adds 3 here, while
    // CheckFinish cuts PassValue from 12 to 10.
    Data().ShowAddProgress += points;
    round->PlayerList[0].PassValue += points;
    CheckFinish(0);
    return true;
}

void RaceActivity::CheckFinish(int index)
{
    ActivityRaceRound &round = *RaceRound();
    ActivityRacePlayer &entrant = round.PlayerList[index];
    // The erase also tests for a first arrival: an entrant who has left the list cannot take a
    // second place.
    if(!round.Finish(entrant) || !std::erase(round.IncompleteIndexSortList, index))
        return;
    entrant.PassValue = round.Distance();
    round.CompleteIndexSortList.push_back(index);
    entrant.Rank = int(round.CompleteIndexSortList.size());
    Data().NewTopThree = true;
    if(round.IsFull()) // the next sort then reports the runner-up as having dropped
        round.PlayerList[round.IncompleteIndexSortList.front()].Rank = 0;
}

void RaceActivity::UpdatePlayerStartCount(const LevelStartEventArg &level)
{
    if(!ActivityCanOpen() || !RaceRound() || level.GameMode != GameMode::normal)
        return;
    ++Data().RoundLevelStartCount;
    SaveToLocal();
}

void RaceActivity::UpdatePlayerName()
{
    if(ActivityRaceRound *round = RaceRound())
        round->PlayerList[0].Name = GameEntry::NetManager().User().PlayerName;
}

// ---- settling ----

bool RaceActivity::CheckRoundFinish() const { return ActivityCanOpen() && RaceRound() && (RaceRound()->IsWon() || RaceRound()->IsFull()); }

void RaceActivity::SettleSuccessRound()
{
    if(!RaceRound() || !RaceRound()->IsWon())
        return;
    // Read before EndRound clears the round, after which GetPlayerInfo would return null.
    const int rank = GetPlayerInfo()->Rank, awardId = GetAwardId(rank - 1);
    // With three rounds, index 0 leads to 1, 1 to 2, and 2 back to 0. The round is closed before
    // the prize is added, so another call finds nothing left to pay.
    EndRound(rank, RoundIndex() + 1 < GetRoundCount() ? RoundIndex() + 1 : 0);
    GameEntry::DataManager().AddRewardSet(awardId, kind.rewardReason, kind.rewardActivityId);
}

void RaceActivity::SettleFailRound()
{
    // A lost round is repeated at the same index.
    if(RaceRound() && RaceRound()->IsLost())
        EndRound(0, RoundIndex());
}

void RaceActivity::SettleFinishRound() { EndRound(0, 0); }

void RaceActivity::ReportRound(int rank) const
{
    const ActivityRaceData &data = Data();
    AnalysisHelper::TraceEventWithData("act_airship", {{"airship_rank", ToText(rank)},
                                                       {"airship_round", data.RoundIndex + 1},
                                                       {"airship_level", data.RoundLevelStartCount},
                                                       {"airship_pass", data.RoundLevelPassCount},
                                                       {"name_id", kind.analyticsName}});
}

void RaceActivity::EndRound(int rank, int nextRoundIndex)
{
    // Comes before the reset, because ReportRound reads the counters that are set to zero below.
    ReportRound(rank);
    ActivityRaceData &data = Data();
    data.RaceRound = {};
    data.RoundIndex = nextRoundIndex;
    data.NewTopThree = false;
    data.ShowAddProgress = data.RoundLevelStartCount = data.RoundLevelPassCount = 0;
    SaveToLocal();
}

// ---- the screens ----

ActivityFace RaceActivity::Face() const
{
    ActivityFace face = ServerActivity::Face();
    if(const ActivityRacePlayer *player = GetPlayerInfo())
    {
        face.rank = player->Rank;
        face.rankChange = player->UpdateType;
    }
    return face;
}

bool RaceActivity::SelectOpenUI()
{
    UpdateRoundData();
    GameEntry::UIManager().OpenUI(RaceRound() ? kind.trackScreen : kind.roundScreen);
    return true;
}

ButtonProgress RaceActivity::TakeButtonProgress()
{
    // The points stay stored while the activity cannot open. Otherwise they are handed over once.
    const int count = ActivityCanOpen() ? Data().ShowAddProgress : 0;
    if(count > 0)
        ResetShowProgress();
    return {.count = count};
}

void RaceActivity::ResetShowProgress()
{
    Data().ShowAddProgress = 0;
    SaveToLocal();
}

// Only the track settles a lost round, so such a round is news until it has been shown.
bool RaceActivity::AutoPopUp()
{
    if(!ActivityCanOpen() || !RaceRound())
        return false;
    UpdateRoundData();
    // Reading the flag clears it, so an arrival opens the track once. A lost round gives true on
    // each call until it is settled.
    if(!std::exchange(Data().NewTopThree, false) && !RaceRound()->IsLost())
        return false;
    SaveToLocal();
    return true;
}

bool RaceActivity::CheckNeedMove() const
{
    // Needs no test for a running round, since an empty list gives false.
    return std::ranges::any_of(Data().RaceRound.PlayerList, [](const auto &entrant) { return entrant.UIPassValue != entrant.PassValue; });
}

void RaceActivity::SyncUIPassValue(int index)
{
    if(ActivityRaceRound *round = RaceRound())
    {
        round->PlayerList[index].UIPassValue = round->PlayerList[index].PassValue;
        SaveToLocal();
    }
}

bool RaceActivity::TakeTipPrompt()
{
    // True only the first time. MergeOldData sets the flag, so players with an old record are not
    // prompted.
    if(std::exchange(Data().IsTipPrompted, true))
        return false;
    SaveToLocal();
    return true;
}
