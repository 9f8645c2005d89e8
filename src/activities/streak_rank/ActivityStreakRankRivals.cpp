/*
 * Simulates the rivals of a streak ranking. AddEntrants fills the lists, in which an entrant's id
 * is its position plus one. Time since the opening is cut into cycles of RandomDelay: a live cycle
 * gives drawn rivals an end time, after which UpdateIncompleteRandomValue plays their levels,
 * while UpdateDirectRandomValue plays the levels of missed cycles at once. RandomizedCount holds
 * the number of cycles accounted for in either way. CheckTables has to succeed first, because the
 * rest reads the tables without checks.
 */
#include "activities/core/RivalNames.h"
#include "activities/streak_rank/ActivityStreakRank.h"
#include "data/config/ConfigManager.h"
#include "data/tables/Activity_StreakRankConfigInfo.h"
#include "data/tables/Activity_StreakRankInfo.h"
#include "frame/TimeComponent.h"
#include <algorithm>
#include <numeric>

// ---- the tables ----

const Activity_StreakRankConfigInfo &ActivityStreakRank::Config() { return GameEntry::ConfigManager().activity_StreakRankConfigInfoDic[1]; }
const std::vector<int> &ActivityStreakRank::StreakValues() const { return Config().StreakValue; }

bool ActivityStreakRank::CheckTables()
{
    ConfigManager &tables = GameEntry::ConfigManager();
    const Activity_StreakRankConfigInfo *config = tables.activity_StreakRankConfigInfoDic->Find(1);
    // AddEntrants reads two entries of PlayerInitRank, CyclesEndedBy divides by RandomDelay, and
    // EntryOrLast cannot handle an empty list.
    if(!config || config->StreakValue.empty() || config->PlayerInitRank.size() < 2 || config->RandomDelay < 1)
        return false;
    for(int id = 1; id <= entrants; ++id)
    {
        const Activity_StreakRankInfo *row = tables.activity_StreakRankInfoDic->Find(id);
        if(!row || row->InitMinValue.empty() || row->InitMaxValue.empty() || row->Weight.empty())
            return false;
    }
    return true;
}

// The list must not be empty, or size() - 1 wraps around. With three entries, index 1 gives the
// second and index 7 the third.
static int EntryOrLast(const std::vector<int> &list, int index) { return list[std::min(std::size_t(index), list.size() - 1)]; }

// ---- the entrants ----

void ActivityStreakRank::AddEntrants()
{
    ConfigManager &tables = GameEntry::ConfigManager();
    // Range leaves out its upper bound, hence the + 1. The clamp makes sure that one of the
    // created entrants is the player.
    PlayerId = std::clamp(random.Range(Config().PlayerInitRank[0], Config().PlayerInitRank[1] + 1), 1, entrants);
    RewardGroupIndex = random.Range(0, int(Config().FirstRewards.size()));
    ConfigGroupIndex = random.Range(0, int(tables.activity_StreakRankInfoDic[1].InitMinValue.size()));
    const std::vector<std::string> names = ShuffledRivalNames(random);

    for(int id = 1; id <= entrants; ++id)
    {
        Player &player = PlayerList.emplace_back();
        player.Id = id;
        player.Index = id - 1;
        if(id != PlayerId)
        {
            const Activity_StreakRankInfo &row = tables.activity_StreakRankInfoDic[id];
            player.Value =
                random.Range(EntryOrLast(row.InitMinValue, ConfigGroupIndex), EntryOrLast(row.InitMaxValue, ConfigGroupIndex) + 1);
            player.Weight = EntryOrLast(row.Weight, ConfigGroupIndex);
            player.Name = names.empty() ? "?" : names[std::size_t(id) % names.size()];
            player.BadgeId = random.Chance(0.8f) ? random.Range(1, 51) : 0;
        }
        // Pushed for the player too, since GetRandomElements turns a position in this list into an
        // id.
        WeightList.push_back(player.Weight);
        SortedPlayerIdList.push_back(id);
    }
}

void ActivityStreakRank::UpdatePlayerValue(Player &player, bool isWin)
{
    // The streak before this win picks the points, so this has to run before the count goes up.
    // With StreakValue {1, 2, 3}, the wins of a streak bring 1, 2, 3, 3 and so on.
    const int points = isWin ? EntryOrLast(StreakValues(), player.WinStreakCount) : 0;
    player.LasetWinStreakCount = std::exchange(player.WinStreakCount, isWin ? player.WinStreakCount + 1 : 0);
    player.Value = AddUp(player.Value, points);
    player.UpdateTimeStamp = 0;
    if(player.Id == PlayerId)
        ShowAddProgress = AddUp(ShowAddProgress, points);
}

// ---- cycles ----

std::vector<int> ActivityStreakRank::GetRandomElements(int count)
{
    // A copy, because the weight of a drawn entrant is set to zero to keep it out of the next
    // draws. The result is shorter than count if Weighted returns a negative index.
    std::vector<float> weights(WeightList.begin(), WeightList.end());
    std::vector<int> ids;
    while(int(ids.size()) < count)
    {
        const int index = random.Weighted(weights);
        if(index < 0)
            break;
        weights[std::size_t(index)] = 0;
        ids.push_back(index + 1);
    }
    return ids;
}

// With a RandomDelay of 600, a time 1500 after the opening gives 2, as the cycle under way is not
// counted.
int ActivityStreakRank::CyclesEndedBy(std::int64_t time) const { return int((time - OpenActivityTimeStamp) / Config().RandomDelay); }

// Starts a cycle: a few rivals begin a level.
void ActivityStreakRank::RandomSelectPlayer()
{
    for(const int id : GetRandomElements(Config().RandomNumber))
        Entrant(id).UpdateTimeStamp = TimeComponent::Ts() + random.Range(Config().RandomUpdateStartTime, Config().RandomUpdateEndTime);
    ++RandomizedCount;
    ListPlayingRivals();
    SaveToLocal();
}

void ActivityStreakRank::ListPlayingRivals()
{
    randomUpdatePlayerIdList.clear();
    for(const Player &rival : PlayerList)
        if(rival.UpdateTimeStamp && rival.Id != PlayerId)
            randomUpdatePlayerIdList.push_back(rival.Id);
    // Latest end first, so that the next level to end is at the back, where it can be popped.
    std::ranges::sort(randomUpdatePlayerIdList, [this](int a, int b) { return Entrant(a).UpdateTimeStamp > Entrant(b).UpdateTimeStamp; });
}

// Ends the rivals' levels that are due.
void ActivityStreakRank::UpdateIncompleteRandomValue()
{
    // The cap keeps levels that end with the activity or after it from changing the ranking.
    const std::int64_t now = std::min(TimeComponent::Ts(), EndTime());
    while(!randomUpdatePlayerIdList.empty() && Entrant(randomUpdatePlayerIdList.back()).UpdateTimeStamp < now)
    {
        PlayLevel(Entrant(randomUpdatePlayerIdList.back()));
        randomUpdatePlayerIdList.pop_back();
        SaveToLocal();
    }
}

// Shares out by weight the levels of the cycles that passed while the game was closed.
void ActivityStreakRank::UpdateDirectRandomValue(std::int64_t endTime)
{
    const int missed = CyclesEndedBy(endTime) - RandomizedCount;
    const std::int64_t totalWeight = std::accumulate(WeightList.begin(), WeightList.end(), std::int64_t(0));
    if(missed <= 0)
        return;
    const std::int64_t levels = std::int64_t(Config().RandomNumber) * missed;
    std::int64_t played = 0;
    // Three levels for each of 4 missed cycles make 12. Weights 5, 3 and 2 then get 6, 3 and 2
    // levels, as the division rounds down, and the one left over is drawn below.
    for(Player &rival : PlayerList)
        for(std::int64_t share = totalWeight ? levels * rival.Weight / totalWeight : 0; share > 0; --share, ++played)
            PlayLevel(rival);
    for(const int id : GetRandomElements(int(levels - played)))
        PlayLevel(Entrant(id));
    RandomizedCount += missed;
}
