#pragma once
#include "engine/base/Task.h"
#include "frame/ActivityType.h"
#include "ui/GuiGameStage/UI_HomeUI.h"
#include <array>
#include <map>
#include <vector>

// The two columns of activity buttons on the home page. Assigns the places and keeps the buttons up to date. An activity's
// ActivityLook defines what its button shows and opens.
class ActivityButtons
{
public:
    using Button = GuiGameStage::UI_HomeUIActivityButton;
    explicit ActivityButtons(GuiGameStage::UI_HomeUI &page);

    void InitActivityPosition();
    void InitActivitiesButtonLockLanguage();
    void UpdateActivitiesUIByShowingData();
    void UpdateActivityUI(ActivityType type); // updates one button: its bar, count and red dot
    void SetTimeInfo();
    void ShowRankChange(ActivityType type);

    Button *GetButtonByType(ActivityType type) const;                   // null if it has no button
    int GetLeftOrRightByActivityType(ActivityType type) const;          // 0 left, 1 right, -1 no button
    static gui::ProgressBar *GetBar(Button &button, ActivityType type); // null unless it is a chest

    // Plays the buttons' idle animations in turn until it is cancelled.
    Task<> ActivityIconAniCoroutine();

    std::vector<ActivityType> currentActivities; // at the last layout, including those without a button
    Event<ActivityType> clicked;

private:
    using Column = std::array<Button *, 7>;
    using Types = std::vector<ActivityType>;
    void GetLeftAndRightActivities(Types &left, Types &right);
    void Fill(const Column &column, const Types &types, const char *warning);
    ActivityType TypeOf(const Button &button) const;
    void SetActivitiesButtonIsUnlock(Button &button, ActivityType type);
    void SetActivityBtnScale(int count);
    std::vector<gui::Transition *> Motions(const Button &button) const;
    void PlayActivityIconAni(Button &button);

    GuiGameStage::UI_HomeUI &page;
    Column leftActivitiesButton, rightActivitiesButton;
    std::map<ActivityType, Button *> ActivityBtnDic;
};
