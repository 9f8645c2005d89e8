#pragma once
#include "engine/base/Task.h"
#include "frame/ActivityType.h"
#include "ui/GuiGameStage/UI_HomeUI.h"
#include <array>
#include <map>
#include <vector>

// The two columns of activities on the home page: who stands where, what each button shows, and what a tap opens.
class ActivityButtons
{
public:
    using Button = GuiGameStage::UI_HomeUIActivityButton;
    explicit ActivityButtons(GuiGameStage::UI_HomeUI &page);

    void InitActivityPosition();
    void InitActivitiesButtonLockLanguage();
    void UpdateActivitiesUIByShowingData();

    Button *GetButtonByType(ActivityType type) const;                   // null: it has none
    int GetLeftOrRightByActivityType(ActivityType type) const;          // 0 left, 1 right, -1: no button
    static gui::ProgressBar *GetBar(Button &button, ActivityType type); // of a chest
    static void OpenActivityUIByType(ActivityType type);

    // Now and then one after the other hops, for who has not seen them yet.
    Task<> ActivityIconAniCoroutine();

private:
    using Column = std::array<Button *, 7>;
    using Types = std::vector<ActivityType>;
    static void GetLeftAndRightActivities(Types &left, Types &right);
    void Fill(const Column &column, const Types &types, const char *warning);
    void SetActivitiesButtonIsUnlock(Button &button, ActivityType type);
    void SetActivityBtnScale(int count);
    static void PlayActivityIconAni(Button &button, bool play);

    GuiGameStage::UI_HomeUI &page;
    Column left, right;
    float top;
    std::map<ActivityType, Button *> ActivityBtnDic;
};
