#pragma once
#include "platform/analytics/AnalysisHelper.h"
#include <string>

struct RunningLevel;

// Sends the analytics events for a level's start and end. Each mode has its own events.
class LevelReports
{
public:
    enum class End
    {
        success,
        failure, // the level may still be continued; it knows the reason
        quit,
        retry
    };

    explicit LevelReports(const RunningLevel &game) : game(game) {}

    void TraceStart() const;
    void FireHelpUsed() const; // LevelHelpEventArg
    void TraceEnd(End end) const { TraceEnd(Describe(end)); }

    // Call this before the win changes the streaks and the difficulty that the event reports, and send the result afterwards.
    AnalysisProperties Describe(End end) const;
    void TraceEnd(const AnalysisProperties &description) const;

    static void TraceMilestones(int levelWon); // for attribution services

private:
    AnalysisProperties DescribeNormal(End end) const;
    AnalysisProperties DescribeDaily(End end) const;
    AnalysisProperties DescribeDungeon() const;
    AnalysisProperties DescribeInstance() const;
    AnalysisProperties MainRoad() const; // properties that the start and end events share, for each mode
    AnalysisProperties Day() const;
    AnalysisProperties Stage() const;
    std::string Reason(End end) const;
    int UsedOneMore() const;
    int UsedProps() const; // without the freeze

    const RunningLevel &game;
};
