/*
 * Runs the album page inside the home screen. The selected tab decides what is filled:
 * InitCollectPage runs on a tab change and on entering, and hands over to ShowPlaces, ShowSeries
 * or OnCardLis. Clicks that choose a background or claim a reward change the collection data first
 * and then fill the list again from it. The exchange of debris and the reward flights run as tasks
 * beside this, and OnDisable cancels them.
 */
#include "ui/screens/home/album/CollectPage.h"
#include "data/config/ConfigManager.h"
#include "data/player/RewardGetData.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ModelCollectionInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Contains.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_ListBGButton.h"
#include "ui/GuiGameStage/UI_ListTileButton.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/album/TipBubble.h"
#include <algorithm>

using GuiGameStage::UI_ListBGButton, GuiGameStage::UI_ListTileButton;

static std::string Say(const std::string &key) { return GameEntry::LanguageData().GetLocalization(key); }

CollectPage::CollectPage(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_CollectUI &page)
    : screen(screen), page(page), collection(GameEntry::DataManager().Get<CollectionData>())
{
    page.m_PageCtrl.Changed().Add(this, [this] { InitCollectPage(); });
    AwakeCardPage();
}

CollectPage *CollectPage::Showing()
{
    const auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>();
    return home && home->AlbumPage().isDisplay ? &home->AlbumPage() : nullptr;
}

void CollectPage::InitCollectPage()
{
    ShowTabBadges();
    if(page.m_PageCtrl.PageName() == "places")
        return ShowPlaces();
    if(page.m_PageCtrl.PageName() == "goods")
        return ShowSeries();
    // While an exchange runs, the bar is left alone. Otherwise an old tween is stopped first, as
    // it would go on overwriting the value set here.
    if(exchange.Done())
    {
        gui::StopTweens(page.m_CardBar);
        page.m_CardBar.SetValue(float(collection.CardDebris));
    }
    OnCardLis();
}

// Unlike InitCollectPage, lets the bar glide to its new value, and leaves the lists of the other
// tabs alone.
void CollectPage::CardRefresh()
{
    if(CanExchange())
        page.m_PageCtrl.Select("cards");
    ShowTabBadges();
    if(page.m_PageCtrl.PageName() != "cards")
        return;
    if(exchange.Done())
        TweenDebrisBar();
    OnCardLis();
}

void CollectPage::OnEnterCollectPage()
{
    isDisplay = true;
    packsLeft = 10;
    // newCard is read here, before ClearNewCardMark below.
    if(collection.newCard > 0 || collection.IsBookGuideDue() || CanExchange())
        page.m_PageCtrl.Select("cards");
    if(collection.IsBookGuideDue())
        GameEntry::UIManager().OpenUI(UISortingOrder::CardHelpUI_UIView);
    ClearNewCardMark();
    // Needed even after a Select, because the tab may not have changed above.
    InitCollectPage();
}

void CollectPage::OnDisable()
{
    exchange.Cancel();
    flights.Cancel();
    StopBookItemGuide();
}

void CollectPage::OnLeaveCollectPage()
{
    isDisplay = false;
    StopBookItemGuide();
    page.m_ModelTipCom.SetVisible(false);
    page.m_RewardTipCom.SetVisible(false);
    collection.UnlockLevelId = 0;
    for(const int id : collection.GetUnViewedModeIds())
        collection.SetViewedModeId(id);
}

int CollectPage::NewThings()
{
    // New cards take precedence over goods and the two are not added: 2 cards and 5 goods give 2.
    const CollectionData &collection = GameEntry::DataManager().Get<CollectionData>();
    return collection.newCard > 0 ? collection.newCard : int(collection.GetUnViewedModeIds().size());
}

// Shows on the other tabs how many new things they have.
void CollectPage::ShowTabBadges()
{
    // The selected tab gets no badge, as its new things are already in view.
    const auto show = [this](gui::Label &badge, const char *tab, int count) {
        badge.SetVisible(count > 0 && page.m_PageCtrl.PageName() != tab);
        badge.SetTitle(ToText(count));
    };
    show(page.m_GoodsNew, "goods", int(collection.GetUnViewedModeIds().size()));
    show(page.m_CardsNew, "cards", NewCards());
}

// ---- places ----

// The levels that belong to a background, such as "Level 13-20". The last background reads "Level ???".
static std::string LevelsOf(int place)
{
    // One entry for each row that unlocks a background; the background's own levels start one
    // after the level of that row.
    std::vector<std::pair<int, int>> unlocks; // place, passed levels
    int last = 0;
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(row.unlockBG > 0)
        {
            unlocks.emplace_back(row.unlockBG, level);
            last = std::max(last, level);
        }
    // Sorting by place makes the next entry the next background, whose level ends this one's
    // range.
    std::stable_sort(unlocks.begin(), unlocks.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
    const auto own = std::find_if(unlocks.begin(), unlocks.end(), [place](const auto &one) { return one.first == place; });
    if(own == unlocks.end())
        return "";
    if(own + 1 == unlocks.end())
        return Format(Say("Level {0}"), "???");
    const int from = own->second + 1, next = (own + 1)->second;
    // Unlocks at 12 and 20 give 13-20. If the next unlock has the highest level of all, the range
    // ends at the next hundred above its start instead: 121 gives 121-200.
    return Format(Say("Level {0}"), Format("{0}-{1}", from, next == last ? from / 100 * 100 + 100 : next));
}

void CollectPage::ShowPlaces()
{
    // Kept as a member, since the filler captures only this and looks the rows up by index.
    places = collection.GetCollectionListInfo();
    page.m_BgList.Show<UI_ListBGButton>(int(places.size()), [this](int index, UI_ListBGButton &item) { SetBgItem(item, *places[index]); });
    page.m_BgList.ScrollToRow(collection.GetIndexOfListNow());
}

void CollectPage::SetBgItem(UI_ListBGButton &item, const BGCollectionInfo &place)
{
    const bool festival = collection.IsFestivalBGID(place.id);
    item.m_Icon.SetUrl(place.resName);
    item.m_Title.SetText(Say(place.titleName));
    item.m_Lock.Select(Contains(collection.GetUnlockBGIds(), place.id) ? "no" : "yes");
    item.m_Chosen.Select(collection.GetSelectBGID() == place.id ? "yes" : "no");
    item.m_Festival.Select(festival ? "yes" : "no");
    item.m_TextLevel.SetText(LevelsOf(place.id));
    if(festival)
    {
        item.m_FestivalDesc.SetText(Say(collection.GetFestivalBGDescByBGID(place.id)));
        item.m_Text_FestivalTag.SetText(Say(collection.GetFestivalBGTagByBGID(place.id)));
    }
    item.OnClick([this, &item, id = place.id] { OnBgListSelect(item, id); });
}

void CollectPage::OnBgListSelect(UI_ListBGButton &item, int id)
{
    if(id == collection.GetSelectBGID() || !Contains(collection.GetUnlockBGIds(), id))
        return;
    collection.ChangeBg(id);
    // Refreshing fills the items again, which moves the chosen mark from the old background to the
    // new one.
    page.m_BgList.Refresh();
    item.m_Choose.Play();
}

// ---- goods ----

std::string CollectPage::SeriesLook(const ModelCollectionInfo &series) { return series.bgName.substr(series.bgName.find('_') + 1); }

// Only the last reward of the set is shown. An empty set gives an empty text and leaves the icon
// as it was.
std::string CollectPage::RewardText(const ModelCollectionInfo &series, gui::Loader &icon)
{
    const RewardCounts rewards = RewardGetData::GetRewards(series.reward);
    if(rewards.empty())
        return "";
    icon.SetUrl(GuiExtension::GetRewardItemUrl(rewards.back().first));
    return RewardAmountText(rewards.back().first, rewards.back().second);
}

static void SetTotal(GuiGameStage::UI_ListTileTop &row, GuiGameStage::UI_TipsFrameCom &tip, const char *tipKey, int collected, int total)
{
    row.m_progres.SetText(Format("{0}/{1}", collected, total));
    // The text is made now and captured by value, so it keeps the counts of this fill.
    row.OnClick([&row, &tip, text = Format(Say(tipKey), collected, total)] { ShowTip(tip, row, text); });
}

// Series with an unlocked good come first.
void CollectPage::ShowSeries()
{
    const std::vector<int> known = collection.GetUnlockModelIds(), unseen = collection.GetUnViewedModeIds();
    int complete = 0, allKnown = 0, all = 0;
    series.clear();
    for(const auto &[id, row] : *GameEntry::ConfigManager().modelCollectionInfoDic)
    {
        Series one{&row};
        for(const int model : row.modeSeries)
        {
            one.known += Contains(known, model);
            one.unseen += Contains(unseen, model);
        }
        // A series of 4 goods counts as complete with 4 known, whether or not its reward has been
        // taken.
        complete += one.known == int(row.modeSeries.size());
        allKnown += one.known;
        all += int(row.modeSeries.size());
        series.push_back(one);
    }
    // Stable, so that both halves keep the table's order.
    std::stable_partition(series.begin(), series.end(), [](const Series &one) { return one.known > 0; });
    SetTotal(page.m_SeriesTop, page.m_ModelTipCom, "收集系列进度{0}/{1}", complete, int(series.size()));
    SetTotal(page.m_ModelsTop, page.m_ModelTipCom, "收集模型总进度{0}/{1}", allKnown, all);
    page.m_TilesList.Show<UI_ListTileButton>(int(series.size()),
                                             [this](int index, UI_ListTileButton &tile) { SetTile(tile, series[index]); });
}

void CollectPage::SetTile(UI_ListTileButton &tile, const Series &one)
{
    const ModelCollectionInfo &row = *one.row;
    const int count = int(row.modeSeries.size());
    // A full series is ready until its reward is taken: 4 of 4 known and unpaid gives "ready" and
    // "!", and once paid it is "complete". With 3 of 4 it is "open", with 0 "locked".
    const bool paid = Contains(collection.awardLists, row.id), ready = one.known == count && !paid;
    tile.m_Series.Select(SeriesLook(row));
    tile.m_State.Select(paid ? "complete" : ready ? "ready" : one.known ? "open" : "locked");
    tile.m_isNew.Select(ready || one.unseen ? "yes" : "no");
    tile.m_redText.SetText(ready ? "!" : ToText(one.unseen));
    tile.m_Title.SetText(Say(row.titleName));
    tile.m_Progress.SetMaximum(float(count));
    tile.m_Progress.SetValue(float(one.known));
    tile.m_RewardCount.SetText(RewardText(row, tile.m_RewardIcon));
    // The same tile may have been ready before, as after a claim, so the animation has to be
    // stopped explicitly.
    if(ready)
        tile.m_Ready.Play({.times = -1});
    else
        tile.m_Ready.Stop();

    // Every picture is filled by its good, so the smaller goods beside the middle one are scaled down.
    std::vector<const GoodModelInfo *> beside;
    float largest = 0;
    const auto sizeOf = [](const GoodModelInfo &good) {
        return float(good.modeHeight) / GameEntry::GoodModels().GetPictureArea(good.modeName).height; // of its picture
    };
    for(const int model : row.modeSeries)
        if(const GoodModelInfo *good = GameEntry::ConfigManager().goodModelInfoDic->Find(model))
        {
            // The good whose name is the series' iconName stands in the middle.
            if(good->modeName != row.iconName)
                beside.push_back(good);
            else
                largest = sizeOf(*good);
        }
    pictures.Show(tile.m_Icon, row.iconName);
    if(beside.size() >= 2)
    {
        // Of the other goods only the first and the last are drawn, one on each side.
        largest = std::max({largest, sizeOf(*beside.front()), sizeOf(*beside.back())});
        for(auto [picture, good] : {std::pair{&tile.m_Left, beside.front()}, {&tile.m_Right, beside.back()}})
        {
            pictures.Show(*picture, good->modeName);
            // Relative to the largest of the three, but no less than 0.7: with sizes 10 in the
            // middle, 8 and 5 beside it, the scales are 0.8 and 0.7.
            picture->SetScale(std::max(0.7f, sizeOf(*good) / largest));
        }
    }
    // The series is captured by value, because ShowSeries clears the vector it comes from.
    tile.OnClick([this, &tile, one] { OnTilesListSelect(tile, one); });
}

void CollectPage::OnTilesListSelect(UI_ListTileButton &tile, const Series &one)
{
    if(one.known == 0)
        return;
    // Unfinished and already rewarded series open their own window; only a full, unpaid one goes
    // on to the claim.
    if(one.known < int(one.row->modeSeries.size()) || Contains(collection.awardLists, one.row->id))
    {
        GameEntry::UIManager().OpenUI(UISortingOrder::CollectSeriousUI_UIView, one.row->id);
        return;
    }
    // Read before ShowSeries, which may give this tile to another series.
    const Vec2 from = tile.m_RewardIcon.Center();
    collection.OnGetCollectAward(one.row->id);
    // Without a table row for the reward there is no flight, but the list is still refreshed.
    if(const RewardSetInfo *prize = GameEntry::ConfigManager().rewardSetInfoDic->Find(one.row->reward))
        flights.Run(GetSeriousAward(GetRewardTypeCnt(*prize), from));
    // Has to stay last: it sets new click handlers on the tiles, and the reference "one" belongs
    // to the handler that is running now.
    ShowSeries();
}

// The rewards come by value, since the task outlives the caller's temporary. The input stays
// locked until the flight is over.
Task<> CollectPage::GetSeriousAward(RewardCounts rewards, Vec2 from)
{
    const gui::InputLock lock;
    co_await GameEntry::AnimationController().FlyRewards(std::move(rewards), from);
}
