#pragma once
#include "platform/analytics/AnalysisHelper.h"
#include <string>

class GameController;

// Sends the analytics events for a level's start and end. Each mode has its own events.
class LevelReports
{
public:
    enum class End
    {
        success,
        failure, // the level knows which; it may still go on
        quit,
        retry
    };

    explicit LevelReports(const GameController &game) : game(game) {}

    void TraceStart() const;
    void FireHelpUsed() const; // LevelHelpEventArg
    void TraceEnd(End end) const { TraceEnd(Describe(end)); }

    // A win changes the streaks and the difficulty that its report speaks of: it is described first and told afterwards.
    AnalysisProperties Describe(End end) const;
    void TraceEnd(const AnalysisProperties &description) const;

    static void TraceMilestones(int levelWon); // to those who count where players come from

private:
    AnalysisProperties DescribeNormal(End end) const;
    AnalysisProperties DescribeDaily(End end) const;
    AnalysisProperties DescribeDungeon() const;
    AnalysisProperties DescribeInstance() const;
    AnalysisProperties MainRoad() const; // these three: what start and end say alike
    AnalysisProperties Day() const;
    AnalysisProperties Stage() const;
    std::string Reason(End end) const;
    int UsedOneMore() const;
    bool UsedProp() const;

    const GameController &game;
};
