/*
 * Orders the entrants of a race round and repairs a round whose values do not fit together.
 * Standings puts those who have arrived before the others, and PlaceOf reads a place from that
 * order. ClampValues settles who has arrived before it corrects the entrants, since their point
 * limits and ranks depend on it.
 */
#include "activities/races/ActivityRaceData.h"
#include "data/player/Clamp.h"
#include <algorithm>

std::vector<int> ActivityRaceRound::Standings() const
{
    std::vector<int> standings = CompleteIndexSortList;
    standings.insert(standings.end(), IncompleteIndexSortList.begin(), IncompleteIndexSortList.end());
    return standings;
}

int ActivityRaceRound::PlaceOf(int index) const
{
    const std::vector<int> standings = Standings();
    // An index that is in neither list gets the place after the last one.
    return int(std::ranges::find(standings, index) - standings.begin()) + 1;
}

void ActivityRaceRound::SortByPoints()
{
    // Negated points sort downwards while the index sorts upwards: 5, 7 and 5 points for entrants
    // 0, 1 and 2 give the order 1, 0, 2.
    std::ranges::sort(IncompleteIndexSortList, {}, [this](int index) { return std::pair(-PlayerList[index].PassValue, index); });
}

// Rebuilds both lists, so that every entrant is in exactly one of them and only those listed as arrived have all points.
void ActivityRaceRound::ClampValues()
{
    if(PlayerList.size() != entrants || TargetValue < 1)
    {
        *this = {};
        return;
    }
    BeginValue = 0;
    ClampCount(TargetValue, RobotActionCount);
    ClampTime(StartTime, LastMoveTime);
    for(auto &[model, count] : modeCollectNums)
        ClampCount(count);

    std::vector<int> arrived;
    const auto hasArrived = [&arrived](int index) { return std::ranges::count(arrived, index) > 0; };
    for(const int index : CompleteIndexSortList)
        if(index >= 0 && index < entrants && Finish(PlayerList[index]) && !hasArrived(index) && arrived.size() < prizes)
            arrived.push_back(index);
    CompleteIndexSortList = arrived;
    IncompleteIndexSortList.clear();
    for(int index = 0; index < entrants; ++index)
    {
        ActivityRacePlayer &entrant = PlayerList[index];
        entrant.Id = index;
        // With a distance of 10, an entrant with 12 points who is not listed as arrived drops to 9
        // and must gain one more to arrive.
        ClampTo(entrant.PassValue, 0, hasArrived(index) ? Distance() : Distance() - 1);
        ClampTo(entrant.UIPassValue, 0, entrant.PassValue);
        ClampTo(entrant.Rank, 0, entrants);
        ClampTime(entrant.NextActionTime);
        entrant.UpdateType = std::clamp(entrant.UpdateType, ActivityFace::UpdateType::Same, ActivityFace::UpdateType::Down);
        // Those who have arrived come first in Standings, so this place is right although the
        // other list is still being filled.
        if(hasArrived(index))
            entrant.Rank = PlaceOf(index);
        else
            IncompleteIndexSortList.push_back(index);
    }
    SortByPoints();
}

void ActivityRaceData::Clamp() { ClampCount(RoundIndex, ShowAddProgress, RoundLevelStartCount, RoundLevelPassCount); }
