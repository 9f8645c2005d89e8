#pragma once
#include "game/guides/Lessons.h"

// Shows a new player what there is to tap: each guide once, and one a level at most. It runs the steps of a lesson, and all that it holds
// up follows from the step that runs, so nothing stays held when there is none.
class Guides
{
public:
    explicit Guides(GameController &game) : game(game) {}

    static bool IsGuideTypeGuideOver(Guide guide); // it has been shown
    static void MakeGuideTypeGuideOver(Guide guide);
    static void TraceGuide(const std::string &name); // reports one, also of the home screen, with the props that the player has

    // What happens in the level
    void OnGameStart();
    void OnTake(const Block &block); // by the player's finger
    void OnGoodEliminate() { GuideUser(GuideTimeType::OnGoodEliminate); }
    void OnPropUsed(PropType prop); // or tried
    void OnGuideClick(GuideTimeType guideType) { GuideUser(guideType); }
    void Step();
    void Stop();

    // What the player may do now
    bool HoldsClock() const { return Held() == GuideStep::Hold::FingerAndClock; }
    bool HurriesBelt() const { return Held() == GuideStep::Hold::Finger; }
    bool Allows(const Block &block) const { return Held() == GuideStep::Hold::Nothing || AskedGood() == &block; }
    bool Allows(PropType prop) const { return Held() == GuideStep::Hold::Nothing || AskedProp() == prop; }
    const Block *AskedGood() const { return Runs() ? lesson.steps.front().good : nullptr; } // the only thing that can be tapped
    std::optional<PropType> AskedProp() const { return shown.prop; }
    bool HoldsAll() const { return Held() != GuideStep::Hold::Nothing && !AskedGood() && !AskedProp(); } // until a tap anywhere

private:
    void GuideUser(GuideTimeType stage);
    bool IsCurrentGuideType(Guide guide); // claims the level for this guide; false: another one has
    void StartGuideWatchAD(int propPrice);
    bool Runs() const { return !lesson.steps.empty(); }
    GuideStep::Hold Held() const { return Runs() ? lesson.steps.front().hold : GuideStep::Hold::Nothing; }
    void Begin(const Curriculum::Entry &entry);
    void ShowStep();
    void Count() const;

    GameController &game;
    Guide currentGuideType = Guide::None; // has claimed this level
    Lesson lesson;                        // its steps that are left
    GuideLook shown;
    bool isStepOver = false; // it goes with the next frame: the tap that ends a step takes no good
    int spentPrice = 0;      // of the prop that was used in this frame
};
