#pragma once
#include "activities/core/ActivityData.h"
#include "activities/core/ActivityFace.h"
#include <map>
#include <vector>

// The saved records of the race and the model race.

struct ActivityRacePlayer
{
    int Id = 0; // its index in the round; 0 is the player
    std::string Name;
    int UIPassValue = 0, PassValue = 0;                                   // the points that the track has shown, and the real ones
    int Rank = 0;                                                         // from 1; the model race gives 0 to those without a prize
    std::int64_t NextActionTime = 0;                                      // race: when this robot gains its next point
    ActivityFace::UpdateType UpdateType = ActivityFace::UpdateType::Same; // race: how the player's place moved at the last sort

    bool IsRobot() const { return Id != 0; }

    static void Members(auto &&member)
    {
        member("Id", &ActivityRacePlayer::Id);
        member("Name", &ActivityRacePlayer::Name);
        member("UIPassValue", &ActivityRacePlayer::UIPassValue);
        member("PassValue", &ActivityRacePlayer::PassValue);
        member("Rank", &ActivityRacePlayer::Rank);
        member("NextActionTime", &ActivityRacePlayer::NextActionTime);
        member("UpdateType", &ActivityRacePlayer::UpdateType);
    }
};

// The player and four robots on their way to a number of points. The first three to arrive win a prize.
struct ActivityRaceRound
{
    static constexpr int entrants = 5, prizes = 3;

    std::vector<ActivityRacePlayer> PlayerList; // empty between rounds
    std::vector<int> CompleteIndexSortList;     // those who have arrived, in that order
    std::vector<int> IncompleteIndexSortList;   // the others, best first
    std::int64_t StartTime = 0;
    int BeginValue = 0, TargetValue = 0;
    int RobotActionCount = 0;           // model race: jumps made so far
    std::int64_t LastMoveTime = 0;      // model race: seconds after StartTime that jumps have used up
    std::map<int, int> modeCollectNums; // model race: goods collected, by model id

    int Distance() const { return TargetValue - BeginValue; }
    bool Finish(const ActivityRacePlayer &entrant) const { return entrant.PassValue >= Distance(); }
    bool UIFinish(const ActivityRacePlayer &entrant) const { return entrant.UIPassValue >= Distance(); }
    bool IsFull() const { return int(CompleteIndexSortList.size()) >= prizes; } // all prizes are taken
    bool IsWon() const { return Finish(PlayerList[0]); }
    bool IsLost() const { return IsFull() && !IsWon(); }
    std::vector<int> Standings() const; // the indices of all entrants, best first
    int PlaceOf(int index) const;       // 1 to 5
    int Collected(int modelId) const { return modeCollectNums.contains(modelId) ? modeCollectNums.at(modelId) : 0; }

    void SortByPoints(); // sorts IncompleteIndexSortList; the lower index wins a tie
    void ClampValues();

    static void Members(auto &&member)
    {
        member("PlayerList", &ActivityRaceRound::PlayerList);
        member("CompleteIndexSortList", &ActivityRaceRound::CompleteIndexSortList);
        member("IncompleteIndexSortList", &ActivityRaceRound::IncompleteIndexSortList);
        member("StartTime", &ActivityRaceRound::StartTime);
        member("BeginValue", &ActivityRaceRound::BeginValue);
        member("TargetValue", &ActivityRaceRound::TargetValue);
        member("RobotActionCount", &ActivityRaceRound::RobotActionCount);
        member("LastMoveTime", &ActivityRaceRound::LastMoveTime);
        member("modeCollectNums", &ActivityRaceRound::modeCollectNums);
    }
};

struct ActivityRaceData : ActivityData
{
    int RoundIndex = 0;                                    // of the running or the next round, from 0
    bool NewTopThree = false;                              // the track is due to open by itself
    int ShowAddProgress = 0;                               // points that have not yet jumped into the home button
    int RoundLevelStartCount = 0, RoundLevelPassCount = 0; // for analytics: main levels started, and times that the player scored
    bool IsTipPrompted = false;                            // the rules have been shown
    ActivityRaceRound RaceRound;

    void Clamp() override;

    static void Members(auto &&member)
    {
        ActivityData::Members(member);
        member("RoundIndex", &ActivityRaceData::RoundIndex);
        member("NewTopThree", &ActivityRaceData::NewTopThree);
        member("ShowAddProgress", &ActivityRaceData::ShowAddProgress);
        member("RoundLevelStartCount", &ActivityRaceData::RoundLevelStartCount);
        member("RoundLevelPassCount", &ActivityRaceData::RoundLevelPassCount);
        member("IsTipPrompted", &ActivityRaceData::IsTipPrompted);
        member("RaceRound", &ActivityRaceData::RaceRound);
    }
};
