/*
 * Draws the fair's map as four lists lying over each other, which share one table of rows and one
 * scroll position. OnShow fills the table, then the labels and lists, and finally starts the
 * playback that works on them. The cloud list receives the scrolling and passes its offset on to
 * the other three. Update closes the map when the season's id changes, and OnDisable stops the
 * playback before the home screen takes over again.
 */
#include "ui/screens/activities/instance/ActivityInstanceUI_UIView.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/RefreshCounters.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/MainMenu_UIView.h"

static const Screen<ActivityInstanceUI_UIView> screen(UISortingOrder::ActivityInstanceUI_UIView);

static void OpenWindow(UISortingOrder window) { GameEntry::UIManager().OpenUI(window); }

void ActivityInstanceUI_UIView::OnOpen(const std::string &reason)
{
    ui().m_Btn_Home.OnClick([this] { Close(); });
    ui().m_Btn_Tip.OnClick([] { OpenWindow(UISortingOrder::ActInsTipUI_UIView); });
    ui().m_Btn_Tickets.OnClick([] { OpenWindow(UISortingOrder::ActInsGetMoreTicketsWin_UIView); });
    ui().m_Btn_Play.OnClick([this] { OnClickBtnPlay(); });
    ui().m_Btn_Test.OnClick([this] { OnClickBtnTest(); }); // hidden unless the developer tools show it
    TraceEvent(reason);
}

void ActivityInstanceUI_UIView::TraceEvent(const std::string &reason)
{
    if(!reason.empty())
        AnalysisHelper::TraceEventWithData(
            "newinstance_in",
            {{"dungeon_reason", reason}, {"dungeon_level", Fair().CurrentLevel()}, {"dungeon_theme", Fair().CurActivityID()}});
}

void ActivityInstanceUI_UIView::OnShow()
{
    // Update compares against this id, so it has to be taken anew at each showing; an old one
    // would close the map at once.
    seasonId = Fair().CurActivityID();
    // Cleared at each showing and read again in OnDisable, so a request to hold back the home
    // screen's pop-ups lasts for one visit only.
    Fair().DoNotStartPopCoroutine = false;
    ui().m_ShowBtns.Select(Fair().HasGuide());
    // Must precede InitLists, whose rows look up their components in this table.
    SetGlistItemInfo();
    InitHeadInfo();
    InitLists();
    InitBottomInfo();
    // Kept in a member so that OnDisable can cancel it.
    playback = AniEnumerator();
}

// Lets the play button rest while the map fades away.
void ActivityInstanceUI_UIView::OnCloseHandle()
{
    if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->StartAutoPopWindow();
}

void ActivityInstanceUI_UIView::OnDisable()
{
    // The playback is stopped first, then the touch lock is released. The lock is a member and
    // would outlive a playback cut short halfway, leaving the screen dead to touches.
    playback.Cancel();
    untouchable.reset();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
    RefreshCounters();
    if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        Fair().DoNotStartPopCoroutine ? home->StopAutoPopWindow() : home->StartAutoPopWindow();
}

// A season that has merely ended can still be looked at. Once the next one has replaced its record, there is nothing left to show.
void ActivityInstanceUI_UIView::Update()
{
    if(seasonId == Fair().CurActivityID())
        return;
    GameEntry::UIManager().CloseUI(UISortingOrder::ActInsChanllengeLevelWin_UIView);
    CloseNoAni();
}

// ---- the four layers ----

void ActivityInstanceUI_UIView::SetGlistItemInfo()
{
    itemInfoDic.clear();
    // Filled from the top of the map downwards. With 30 levels, row 0 is level 30 and row 29 is
    // level 1, which is what RowOf and LevelOf reckon with.
    for(int level = Fair().LevelCount(); level > 0; --level)
        itemInfoDic.emplace_back(Fair().GetLevelInfo(level));
}

void ActivityInstanceUI_UIView::InitLists()
{
    ui().m_GList_Main.SetRenderer([this](int index, gui::Component &row) {
        const bool isDecorated = Fair().GetUIState(LevelOf(index)).DecoShowed;
        // The last argument is true for levels already reached but not yet decorated. With level 5
        // current and 1 to 4 decorated, that is level 5 alone.
        ShowHouseRow(row, isDecorated, !isDecorated && LevelOf(index) <= Fair().CurrentLevel());
    });
    ui().m_GList_Cloud.SetRenderer(
        [this](int index, gui::Component &row) { ShowCloudRow(row, LevelOf(index), Fair().GetUIState(LevelOf(index)).CloudOpened); });
    ui().m_GList_Cloud.SetReversedOrder(true); // the lower edge of a cloud lies over the next one
    InitList(ui().m_GList_Main, &InstanceListItemComInfo::HouseItemURL);
    InitList(ui().m_GList_Road, &InstanceListItemComInfo::RoadItemURL);
    InitList(ui().m_GList_Grass, &InstanceListItemComInfo::GrassItemURL);
    InitList(ui().m_GList_Cloud, &InstanceListItemComInfo::CloudItemURL);

    // Connected before the first scroll, so that the other layers can follow it.
    ui().m_GList_Cloud.Scrolled().Add(this, [this] { OnCloudListScroll(); });
    ScrollToLevel(Fair().CurrentShowingLevel());
}

// The member pointer names the field with the layer's component, which lets one method serve all
// four lists. The kinds are set before the count, because each row needs its kind when it is made.
void ActivityInstanceUI_UIView::InitList(gui::List &list, std::string InstanceListItemComInfo::*item)
{
    list.SetKinds([this, item](int index) { return itemInfoDic.at(std::size_t(index)).*item; });
    list.SetCount(int(itemInfoDic.size()));
}

void ActivityInstanceUI_UIView::OnCloudListScroll()
{
    const Vec2 offset = ui().m_GList_Cloud.Offset();
    ui().m_GList_Cloud.Content().SetPosition(-offset); // stretching beyond an end would pull the clouds off the shops
    for(gui::List *list : {&ui().m_GList_Main, &ui().m_GList_Grass, &ui().m_GList_Road})
        list->SetOffset(offset);
}

// The scroll position that centres the level's row, as far as the map's ends allow.
float ActivityInstanceUI_UIView::GetPosYByLevel(int level) const
{
    const gui::List &list = ui().m_GList_Cloud;
    const Rect row = list.PlaceOf(RowOf(level));
    // In a list 1000 high, a row 200 high at 1500 gives 1500 - 400 = 1100. A row at 100 would give
    // -300 and is held at 0, the upper end.
    return std::clamp(row.y - (list.Height() - row.height) / 2, 0.f, list.Range().y);
}

void ActivityInstanceUI_UIView::ScrollToLevel(int level)
{
    // A level beyond the last has no row: level 31 of 30 gives -1.
    if(RowOf(level) < 0)
        return Log::Error("超出列表限制");
    ui().m_GList_Cloud.SetOffset({0, GetPosYByLevel(level)});
}

// ---- buttons ----

void ActivityInstanceUI_UIView::InitHeadInfo() { ui().m_Btn_Tickets.m_Text_Num.SetText(ToText(Fair().Data().TicketsCount)); }

void ActivityInstanceUI_UIView::InitBottomInfo()
{
    const int held = Fair().Data().TicketsCount, need = Fair().GetTicketsNeed();
    const bool isComplete = Fair().IsAllPassed();
    ui().m_Complete.Select(isComplete);
    // Tickets beyond the need are not shown: 7 held with 5 needed reads 5/5, while 3 held reads
    // 3/5. On a finished map there is no level to pay for.
    ui().m_Btn_Play.m_Text_TicketsCount.SetText(isComplete ? "-/-" : Format("{0}/{1}", std::min(held, need), need));
    ui().m_Btn_Play.SetTouchable(!isComplete);
}

void ActivityInstanceUI_UIView::OnClickBtnPlay()
{
    // The map stays open after the season's end, so the button has to check for itself whether a
    // level may still start.
    if(!Fair().ActivityCanOpen())
    {
        TipUI_UIView::Tip(GetLang("Season over"));
        return Close();
    }
    // The guide has done its work with this tap. It is hidden only after fading out, while the
    // next window already opens.
    if(ui().m_GuideBG.Visible())
        ui().m_Ef_GuideFadeOut.Play([this] { ShowGuide(false); });
    OpenWindow(Fair().IsTicketsEnough() ? UISortingOrder::ActInsChanllengeLevelWin_UIView : UISortingOrder::ActInsGetMoreTicketsWin_UIView);
}

void ActivityInstanceUI_UIView::OnClickBtnTest()
{
    Fair().PassLevel();
    InitBottomInfo();
    // Passing a level changes the fair's record only; the playback then shows the result just as
    // after a real win.
    playback = AniEnumerator();
}

void ActivityInstanceUI_UIView::ShowGuide(bool visible)
{
    ui().m_GuideBG.SetVisible(visible);
    ui().m_GuideHand.SetVisible(visible);
}
