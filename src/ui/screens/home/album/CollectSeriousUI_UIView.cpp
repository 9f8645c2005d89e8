/*
 * Shows the goods of one series with their progress and reward. OnOpen reads the collection once,
 * keeps the unlocked goods in unLockList and draws a cell for each good that the table knows.
 * Tapping an unlocked good marks it as viewed, and closing the window does the same for the whole
 * unLockList, then refreshes the album page if it is showing.
 */
#include "data/config/ConfigManager.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ModelCollectionInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Contains.h"
#include "engine/base/Text.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_CollectSeriousUI.h"
#include "ui/GuiGameStage/UI_TileItemButton.h"
#include "ui/screens/home/album/CollectPage.h"
#include "ui/screens/home/album/GoodPictures.h"
#include "ui/screens/home/album/TipBubble.h"
#include <algorithm>

using GuiGameStage::UI_TileItemButton;

// The goods of one series. An unlocked good opens the viewer; a locked one shows how to get it.
class CollectSeriousUI_UIView final : public ScreenOf<GuiGameStage::UI_CollectSeriousUI>
{
public:
    void OnOpen(int series);

private:
    void OnCloseHandle() override;
    void SetItem(UI_TileItemButton &item, const GoodModelInfo &good, bool known, bool isNew);

    static std::string UnlockHint(const GoodModelInfo &good);

    std::vector<int> unLockList; // the unlocked goods of the series
    // Has to live as long as the window, since it fills the frames over later frames of the game.
    GoodPictures pictures;
};

static const Screen<CollectSeriousUI_UIView> screen(UISortingOrder::CollectSeriousUI_UIView);

// The level that unlocks the good, or 0 if none does.
static int LevelOf(int model)
{
    // Callers read 0 as "no level unlocks it", so a row with the key 0 is reported as level 1.
    for(const auto &[passed, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(Contains(row.unlockModes, model))
            return std::max(passed, 1);
    return 0;
}

void CollectSeriousUI_UIView::OnOpen(int id)
{
    const ModelCollectionInfo &series = GameEntry::ConfigManager().modelCollectionInfoDic[id];
    const CollectionData &collection = GameEntry::DataManager().Get<CollectionData>();
    const std::vector<int> known = collection.GetUnlockModelIds(), unseen = collection.GetUnViewedModeIds();
    // Works on a copy, because the full series is still needed for the progress: with five goods
    // and three of them unlocked, the bar stands at 3 of 5 and the series is not finished.
    unLockList = series.modeSeries;
    std::erase_if(unLockList, [&](int model) { return !Contains(known, model); });

    auto &window = ui().m_PiggyBankCom;
    window.m_Series.Select(CollectPage::SeriesLook(series));
    window.m_Text_Title.SetText(GetLang(series.titleName));
    window.m_Btn_Cancel.OnClick([this] { Close(); });
    window.m_progress.SetMaximum(float(series.modeSeries.size()));
    window.m_progress.SetValue(float(unLockList.size()));
    window.m_finished.Select(unLockList.size() == series.modeSeries.size() ? "yes" : "no");
    window.m_RewardCount.SetText(CollectPage::RewardText(series, window.m_RewardIcon));
    std::vector<const GoodModelInfo *> goods;
    for(const int model : series.modeSeries)
        if(const GoodModelInfo *good = GameEntry::GoodModels().FindGood(model))
            goods.push_back(good);
    window.m_ItemList.Show<UI_TileItemButton>(int(goods.size()), [&, this](int index, UI_TileItemButton &item) {
        SetItem(item, *goods[index], Contains(known, goods[index]->id), Contains(unseen, goods[index]->id));
    });
    // The renderer refers to goods, known and unseen, which end with this method. It is removed
    // here so that the list cannot call it later.
    window.m_ItemList.SetRenderer({});
}

void CollectSeriousUI_UIView::SetItem(UI_TileItemButton &item, const GoodModelInfo &good, bool known, bool isNew)
{
    item.m_Lock.Select(known ? "no" : "yes");
    item.m_Limited.Select(good.isRare ? "yes" : "no");
    item.m_isNew.Select(isNew ? "yes" : "no");
    pictures.Show(item.m_icon, good.modeName);
    const int level = LevelOf(good.id);
    // Level 0 hides the tag, so the text set below is not seen then.
    item.m_LevelTag.SetVisible(level > 0);
    item.m_Level.SetText(Format(GetLang("Level {0}"), level));
    // The value of known is the one from opening; the good is a reference into the table and the
    // item belongs to the list.
    item.OnClick([this, &item, &good, known] {
        item.m_Click.Play();
        if(!known)
            return ShowTip(ui().m_ModelTipCom, item, UnlockHint(good));
        item.m_isNew.Select("no");
        GameEntry::DataManager().Get<CollectionData>().SetViewedModeId(good.id);
        GameEntry::UIManager().OpenUI(UISortingOrder::CollectModeShowUI_UIView, good.modeName);
    });
}

std::string CollectSeriousUI_UIView::UnlockHint(const GoodModelInfo &good)
{
    // A level takes precedence over the good's own getWay text.
    if(const int level = LevelOf(good.id))
        return Format(GetLang("Opens at level {0}"), level);
    return GetLang(good.getWay.empty() ? "activity unlock" : good.getWay);
}

void CollectSeriousUI_UIView::OnCloseHandle()
{
    // Goods that were never tapped lose their "new" mark too. This comes before the refresh, so
    // that the album page already finds them viewed.
    for(const int id : unLockList)
        GameEntry::DataManager().Get<CollectionData>().SetViewedModeId(id);
    if(CollectPage *album = CollectPage::Showing())
        album->RefreshCollectUI();
}
