#pragma once
#include "engine/base/Task.h"
#include "frame/ActivityType.h"
#include "ui/GuiGameStage/UI_HomeUI.h"
#include <array>
#include <map>
#include <vector>

// The two columns of activities on the home page: assigns the slots and keeps the buttons up to date. ActivityLooks.cpp says what each
// kind shows and opens.
class ActivityButtons
{
public:
    using Button = GuiGameStage::UI_HomeUIActivityButton;
    explicit ActivityButtons(GuiGameStage::UI_HomeUI &page);

    void InitActivityPosition();
    void InitActivitiesButtonLockLanguage();
    void UpdateActivitiesUIByShowingData();
    void UpdateActivityUI(ActivityType type); // one of them: its bar, its count, its red dot
    void SetTimeInfo();
    void ShowRankChange(ActivityType type);

    Button *GetButtonByType(ActivityType type) const;                   // null: it has none
    int GetLeftOrRightByActivityType(ActivityType type) const;          // 0 left, 1 right, -1: no button
    static gui::ProgressBar *GetBar(Button &button, ActivityType type); // of a chest

    // Plays the buttons' idle motions in turn, until it is cancelled.
    Task<> ActivityIconAniCoroutine();

    std::vector<ActivityType> currentActivities; // at the last layout, also those without a button
    Event<ActivityType> clicked;

private:
    using Column = std::array<Button *, 7>;
    using Types = std::vector<ActivityType>;
    void GetLeftAndRightActivities(Types &left, Types &right);
    void Fill(const Column &column, const Types &types, const char *warning);
    void SetActivitiesButtonIsUnlock(Button &button, ActivityType type);
    void SetActivityBtnScale(int count);
    static void PlayActivityIconAni(Button &button);
    static void StopActivityIconAni(Button &button);

    GuiGameStage::UI_HomeUI &page;
    Column leftActivitiesButton, rightActivitiesButton;
    std::map<ActivityType, Button *> ActivityBtnDic;
};
