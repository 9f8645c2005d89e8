#pragma once
#include "activities/daily/ActivityDailyChallengeNew.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiActivityDaily/UI_DailyActivityUI.h"
#include "ui/GuiActivityDaily/UI_DailyCell.h"

// The calendar of the daily challenge: one month's days, its progress bar and its four boxes. Opening it pays a won day, which it then
// celebrates. GameController checks the lives and plays the video that a missed day needs.
class DailyActivityUI_UIView final : public ScreenOf<GuiActivityDaily::UI_DailyActivityUI>
{
public:
    void OnOpen();

    // In percent. The bar's thirds end at the second, third and fourth box.
    static float GetProgressUIValue(int wins);

private:
    using Cell = GuiActivityDaily::UI_DailyCell;
    using Payment = ActivityDailyChallengeNew::Payment;

    static ActivityDailyChallengeNew &Daily() { return GameEntry::DataManager().Get<ActivityDailyChallengeNew>(); }
    GuiActivityDaily::UI_DailyComMainUI &Page() const { return ui().m_DailyCom; }
    void OnLanguage() override;
    void Update() override;

    // ---- DailyActivityUI_UIView.cpp: days, the no-ads offer and the guide ----

    void ShowMonth(CalendarMonth month);
    void LeftOrRightBtnClick(int step);
    void InitDailyList();
    Cell &CellOf(CalendarDay date) const;
    void SetDailyCellItemType(CalendarDay date);
    void DailyCellClick(CalendarDay date);
    void ShowSelection();
    void ShowTitles();
    void PlayBtnClick();

    void InitBuyNoAdPrice();
    void OnClickBuyNoAd();
    void OnBuyNoAd();
    Task<> DailyUnLockScale();

    void PlayDailyGuideTipAnimation();
    void StopDailyGuideTipAnimation();

    // ---- DailyActivityUIProgress.cpp: the bar, the boxes and the celebration ----

    GuiActivityDaily::UI_DailyBox &BoxAt(int index) const;
    void InitProgress();
    void ShowProgress(int wins, int openBoxes);
    void OnClickBox(int index);
    Task<> InitProgressWithTween(Payment payment);
    void OpenBox(ActivityDailyChallengeNew::Box box);

    CalendarMonth currentMonth{};
    std::optional<CalendarDay> playDay; // empty if the month has no day left to play
    int emptyDay = 0;                   // blank cells before the first day
};
