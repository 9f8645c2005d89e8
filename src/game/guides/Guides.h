#pragma once
#include "game/guides/Lessons.h"

// Shows each tutorial guide once, and at most one per level. Runs the steps of a lesson; the current step decides what is paused or
// blocked, so nothing stays blocked when no step is running.
class Guides
{
public:
    explicit Guides(RunningLevel &game) : game(game) {}

    static bool IsGuideTypeGuideOver(Guide guide); // whether it has been shown
    static void MakeGuideTypeGuideOver(Guide guide);
    static void TraceGuide(const std::string &name); // reports a guide and the player's props to analytics

    // Events of the level
    void OnGameStart();
    void OnTake(const Block &block); // the player took a good by touch
    void OnGoodEliminate() { GuideUser(GuideTimeType::OnGoodEliminate); }
    void OnPropUsed(PropType prop); // also called if the prop had no effect
    void OnGuideClick(GuideTimeType guideType) { GuideUser(guideType); }
    void Step();
    void Stop();

    // Restrictions of the current step
    bool HoldsClock() const { return Held() == GuideStep::Hold::FingerAndClock; }
    bool HurriesBelt() const { return Held() == GuideStep::Hold::Finger; }
    bool Allows(const Block &block) const { return Held() == GuideStep::Hold::Nothing || AskedGood() == &block; }
    bool Allows(PropType prop) const { return Held() == GuideStep::Hold::Nothing || AskedProp() == prop; }
    // The only good or prop that can be used. Null or empty if there is no restriction.
    Block *AskedGood() const { return Runs() ? lesson.steps.front().good : nullptr; }
    std::optional<PropType> AskedProp() const { return shown.prop; }
    // True while all input waits for a tap anywhere.
    bool HoldsAll() const { return Held() != GuideStep::Hold::Nothing && !AskedGood() && !AskedProp(); }

private:
    void GuideUser(GuideTimeType stage);
    bool IsCurrentGuideType(Guide guide); // reserves the level for this guide; returns false if another guide has it
    void StartGuideWatchAD(int propPrice);
    bool Runs() const { return !lesson.steps.empty(); }
    GuideStep::Hold Held() const { return Runs() ? lesson.steps.front().hold : GuideStep::Hold::Nothing; }
    void Begin(const Curriculum::Entry &entry);
    void ShowStep();
    void Count() const;

    RunningLevel &game;
    Guide currentGuideType = Guide::None; // the guide that has reserved this level
    Lesson lesson;                        // the remaining steps
    GuideLook shown;
    bool isStepOver = false; // the step ends with the next frame, so that its last tap does not take a good
    int spentPrice = 0;      // cost of the prop that was used in this frame
};
