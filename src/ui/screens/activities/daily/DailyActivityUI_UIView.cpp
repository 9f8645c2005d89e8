/*
 * Runs the daily challenge's calendar. OnOpen pays a won day, then ShowMonth sets currentMonth and
 * rebuilds the cells, the selection and the progress bar from it. InitDailyList sets emptyDay and
 * playDay, on which cell lookup, cell states, titles and the play button depend. A click on a day
 * changes playDay and redraws through ShowSelection; a purchase comes back as an event and redraws
 * the cells in a wave.
 */
#include "ui/screens/activities/daily/DailyActivityUI_UIView.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/guides/Guides.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "platform/store/InAppPurchaseInfo.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/home/UIController.h"
#include <algorithm>

static const Screen<DailyActivityUI_UIView> screen(UISortingOrder::DailyActivityUI_UIView);

using Challenge = ActivityDailyChallengeNew;

static constexpr int daysInWeek = 7;

static CalendarMonth ThisMonth() { return Challenge::MonthOf(Challenge::Today()); }
static int Number(CalendarDay date) { return int(unsigned(date.day())); }
static bool OwnsNoAds() { return GameEntry::DataManager().PlayerGameData.DailyNoAd; }

// The month of the daily level that was played last, or else the current one.
static CalendarMonth StartMonth()
{
    const CalendarMonth last = Challenge::MonthOf(Challenge::ToDay(GameEntry::GameController().GetCurrentPlayDateTime()));
    // A date before the first month cannot be shown, so the current month takes its place; a date
    // after the current month is capped to it.
    return last < Challenge::firstMonth ? ThisMonth() : std::min(last, ThisMonth());
}

void DailyActivityUI_UIView::OnOpen()
{
    // Opening the screen again while it shows does nothing, unless a passed day is waiting to be
    // paid.
    if(IsShowing() && !Daily().CheckPassDate())
        return;
    Page().m_ReturnBtn.OnClick([this] { Close(); });
    Page().m_LeftBtn.OnClick([this] { LeftOrRightBtnClick(-1); });
    Page().m_RightBtn.OnClick([this] { LeftOrRightBtnClick(1); });
    Page().m_PlayBtn.OnClick([this] { PlayBtnClick(); });
    Page().m_BuyNoAdCom.m_Btn_NoAdBuy.OnClick([this] { OnClickBuyNoAd(); });
    for(int box = 0; box < int(Challenge::boxThresholds.size()); ++box)
        BoxAt(box).OnClick([this, box] { OnClickBox(box); });
    GameEntry::Event().Subscribe<DailyNoAdSuccessEventArg>(*this, &DailyActivityUI_UIView::OnBuyNoAd);
    InitBuyNoAdPrice();

    // Paying comes before ShowMonth, so that cells and progress are drawn from the paid state. The
    // celebration then needs the paid day's month on display, because it looks up that day's cell.
    const std::optional<Payment> payment = Daily().PayPassedDay();
    ShowMonth(payment ? Challenge::MonthOf(payment->day) : StartMonth());
    if(payment)
        Run(InitProgressWithTween(*payment));

    const bool canOpen = Daily().ActivityCanOpen();
    Page().m_Ctrl_CanOpen.Select(canOpen ? "open" : "locked");
    if(canOpen && !Daily().Data.DailyTipPropted)
        PlayDailyGuideTipAnimation();
}

void DailyActivityUI_UIView::OnLanguage()
{
    UIController::PreViewBtnLanguage(Page().m_LockBtn, ActivityType::DailyChallenge);
    ShowTitles();
}

// ---- months ----

void DailyActivityUI_UIView::ShowMonth(CalendarMonth month)
{
    // Must come first: InitDailyList and InitProgress both read currentMonth.
    currentMonth = month;
    Page().m_LeftBtn.SetVisible(month > Challenge::firstMonth);
    Page().m_RightBtn.SetVisible(month < ThisMonth());
    InitDailyList();
    InitProgress();
}

void DailyActivityUI_UIView::LeftOrRightBtnClick(int step)
{
    // Adding months carries over the year: December plus one is January of the next year. Only the
    // limit in the direction of the step is tested.
    const CalendarMonth month = currentMonth + std::chrono::months(step);
    if(step < 0 ? month < Challenge::firstMonth : month > ThisMonth())
        return;
    ShowMonth(month);
    Page().m_Turn.Play();
}

// ---- days ----

// Selects the latest day that can be played.
void DailyActivityUI_UIView::InitDailyList()
{
    const std::vector<CalendarDay> days = Challenge::GetThisMonthDays(currentMonth);
    // The encoding counts Sunday as 0, so a month that begins on a Wednesday gets 3 blank cells.
    // Index 3 then holds day 1, and indexes 0 to 2 get numbers below 1, which are not touchable.
    emptyDay = int(std::chrono::weekday(days.front()).c_encoding()); // weeks begin on Sunday
    Page().m_CellList.Show<Cell>(emptyDay + int(days.size()), [this](int index, Cell &cell) {
        const int number = index - emptyDay + 1;
        // Only a starting state: ShowSelection below gives each real day its own, and the cells
        // before day 1 stay blank.
        cell.m_DailyCellState.Select("blank");
        cell.m_DailyNum.SetText(ToText(number));
        cell.m_LitNum.SetText(ToText(number));
        cell.SetTouchable(number >= 1);
        cell.OnClick([this, number] { DailyCellClick(currentMonth / number); });
    });
    // Without the reset, a month with no playable day would keep the day chosen in another month.
    // The loop runs on to the end, so the last playable day wins.
    playDay.reset();
    for(const CalendarDay date : days)
        if(Daily().CanPlay(date))
            playDay = date;
    ShowSelection();
}

// The date must lie in the displayed month, since only its day number is used. With emptyDay 3,
// day 10 is in row 3 + 10 - 1 = 12.
DailyActivityUI_UIView::Cell &DailyActivityUI_UIView::CellOf(CalendarDay date) const
{
    return static_cast<Cell &>(*Page().m_CellList.RowAt(emptyDay + Number(date) - 1));
}

void DailyActivityUI_UIView::SetDailyCellItemType(CalendarDay date)
{
    gui::Controller &state = CellOf(date).m_DailyCellState;
    // The order decides: the selected day shows as selected whatever its record says. An empty
    // playDay equals no date.
    if(date == playDay)
        state.Select("selected");
    else if(Daily().GetDailyLevelRecord(date).IsPassed)
        state.Select("passed");
    else if(date > Challenge::Today())
        state.Select("future");
    else
        state.Select(Daily().NeedsVideo(date) ? "locked" : "playable");
}

void DailyActivityUI_UIView::DailyCellClick(CalendarDay date)
{
    if(!Daily().CanPlay(date))
        return;
    playDay = date;
    // Redraws the whole month, because the day selected before has to lose its mark as well.
    ShowSelection();
    CellOf(date).m_Tr_Refresh.Play();
}

void DailyActivityUI_UIView::ShowSelection()
{
    for(const CalendarDay date : Challenge::GetThisMonthDays(currentMonth))
        SetDailyCellItemType(date);
    // An empty playDay counts as needing no video, so the offer is hidden and m_IsWatchedAd shows
    // "True" although nothing can be played.
    const bool needsVideo = playDay && Daily().NeedsVideo(*playDay);
    Page().m_PlayBtn.SetTouchable(playDay.has_value());
    Page().m_PlayBtn.m_CanPlay.Select(playDay ? "yes" : "no");
    Page().m_PlayBtn.m_IsWatchedAd.Select(needsVideo ? "False" : "True");
    Page().m_Ctrl_NoAd.Select(needsVideo ? "offer" : "none");
    ShowTitles();
}

void DailyActivityUI_UIView::ShowTitles()
{
    // The name serves as a language key twice: alone for the title, and with " {0}" for the day.
    // In English, day 5 becomes "January 5" and then "Play January 5".
    const std::string month = Challenge::GetMonthString(int(unsigned(currentMonth.month())));
    Page().m_Title.SetText(Format(GetLang("Month {0} year {1}"), GetLang(month), int(currentMonth.year())));
    if(!playDay)
        return Page().m_PlayBtn.SetTitle(GetLang("Can Not Play!"));
    const std::string day = Number(*playDay) == 1 ? GetLang("First day of a month") : ToText(Number(*playDay)); // French "1er"
    Page().m_PlayBtn.SetTitle(Format(GetLang("Play {0}"), Format(GetLang(month + " {0}"), day)));               // "January {0}"
}

void DailyActivityUI_UIView::PlayBtnClick()
{
    if(!playDay)
        return;
    const DateTime date{.year = int(playDay->year()),
                        .month = int(unsigned(playDay->month())),
                        .day = Number(*playDay),
                        .dayOfWeek = int(std::chrono::weekday(*playDay).c_encoding())};
    GameEntry::GameController().OpenDailyGame(date, false);
}

// ---- the no-ads offer ----

static const InPurchaseConfig *NoAdsProduct()
{
    // Takes the first product of this type it meets. Both callers handle null: the price stays
    // unset, or the click does nothing.
    for(const auto &[id, product] : *GameEntry::ConfigManager().inPurchaseConfigDic)
        if(InPurchaseType(product.type) == InPurchaseType::DailyNoAd)
            return &product;
    return nullptr;
}

void DailyActivityUI_UIView::InitBuyNoAdPrice()
{
    if(const InPurchaseConfig *product = NoAdsProduct())
        Page().m_BuyNoAdCom.m_Btn_NoAdBuy.SetTitle(GameUtils::GetPriceFormat(*product));
}

void DailyActivityUI_UIView::OnClickBuyNoAd()
{
    // A successful purchase is not handled here but in OnBuyNoAd, through the event subscribed in
    // OnOpen.
    if(const InPurchaseConfig *product = NoAdsProduct(); product && !OwnsNoAds())
        InAppPurchaseHelper::BuyGood(product->id, InAppPurchaseHelper::PayPosition::Else);
}

void DailyActivityUI_UIView::OnBuyNoAd()
{
    if(!OwnsNoAds()) // restoring the server's copy fires the event for either value
        return;
    gui::PlayEffect(Page().m_DailyLightCom.m_holder, "DailyStar");
    Page().m_DailyLightCom.m_Tr_Light.Play();
    // The offer goes at once, while the cells and the play button change during and after the
    // wave.
    Page().m_Ctrl_NoAd.Select("none");
    Run(DailyUnLockScale());
}

// A wave runs diagonally over the calendar, and each cell changes at the low point of its bounce.
Task<> DailyActivityUI_UIView::DailyUnLockScale()
{
    co_await Seconds(0.4);
    // One wave for each sum of row and column. 35 cells give 34 / 7 + 7 = 11 waves, 0 to 10, and
    // the last reaches row 4, column 6. With emptyDay 3, day 10 has place 12, row 1 and column 5,
    // so it bounces in wave 6.
    const int waves = (Page().m_CellList.Count() - 1) / daysInWeek + daysInWeek;
    for(int wave = 0; wave < waves; ++wave)
    {
        for(const CalendarDay date : Challenge::GetThisMonthDays(currentMonth))
            if(const int place = emptyDay + Number(date) - 1; place / daysInWeek + place % daysInWeek == wave)
            {
                gui::Transition &bounce = CellOf(date).m_Tr_Refresh;
                // The hook runs later, when the player may have turned the page. Without the month
                // test, CellOf would then find a cell of the other month.
                bounce.SetHook("Change", [this, date] {
                    if(Challenge::MonthOf(date) == currentMonth)
                        SetDailyCellItemType(date);
                });
                bounce.Play();
            }
        // The pauses add up to one second, however many rows the month has.
        co_await Seconds(1.0 / waves);
    }
    Page().m_PlayBtn.m_IsWatchedAd.Select("True");
}

// ---- the guide ----

void DailyActivityUI_UIView::PlayDailyGuideTipAnimation()
{
    Page().m_Guide.Select("shown");
    Page().m_GuideMask.OnClick([this] { StopDailyGuideTipAnimation(); });
    Page().m_DailyProgressCom.OnClick([this] { StopDailyGuideTipAnimation(); });
}

void DailyActivityUI_UIView::StopDailyGuideTipAnimation()
{
    // OnClickBox calls this on each click, so the test makes sure that only a guide on display is
    // recorded and traced.
    if(Page().m_Guide.PageName() != "shown")
        return;
    Page().m_Guide.Select("hidden");
    Daily().UpdateTipPropted();
    Guides::TraceGuide("每日挑战第二步指引");
}
