#include "data/config/ConfigManager.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ModelCollectionInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Text.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_CollectSeriousUI.h"
#include "ui/GuiGameStage/UI_TileItemButton.h"
#include "ui/screens/home/album/CollectPage.h"
#include "ui/screens/home/album/GoodPictures.h"
#include <algorithm>

using GuiGameStage::UI_TileItemButton;

// The goods of one series: what the player knows, and when the others will come.
class CollectSeriousUI_UIView final : public ScreenOf<GuiGameStage::UI_CollectSeriousUI>
{
public:
    void OnOpen(int series);

private:
    void SetItem(UI_TileItemButton &item, const GoodModelInfo &good, bool known, bool isNew);

    GoodPictures pictures;
};

static const Screen<CollectSeriousUI_UIView> screen(UISortingOrder::CollectSeriousUI_UIView);

static bool Contains(const std::vector<int> &list, int id) { return std::find(list.begin(), list.end(), id) != list.end(); }

// The level that is played when it is there; 0: no level brings it.
static int LevelOf(int model)
{
    for(const auto &[passed, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(Contains(row.unlockModes, model))
            return passed + 1;
    return 0;
}

void CollectSeriousUI_UIView::OnOpen(int id)
{
    const ModelCollectionInfo &series = GameEntry::ConfigManager().modelCollectionInfoDic[id];
    const CollectionData &collection = GameEntry::DataManager().Get<CollectionData>();
    const std::vector<int> known = collection.GetUnlockModelIds(), unseen = collection.GetUnViewedModeIds();
    const auto count = std::count_if(series.modeSeries.begin(), series.modeSeries.end(), [&](int model) { return Contains(known, model); });

    auto &window = ui().m_PiggyBankCom;
    window.m_Series.Select(CollectPage::SeriesLook(series));
    window.m_Text_Title.SetText(GetLang(series.titleName));
    window.m_Btn_Cancel.OnClick([this] { Close(); });
    window.m_progress.SetMaximum(float(series.modeSeries.size()));
    window.m_progress.SetValue(float(count));
    window.m_finished.Select(count == std::ptrdiff_t(series.modeSeries.size()) ? "yes" : "no");
    window.m_RewardCount.SetText(CollectPage::RewardText(series, window.m_RewardIcon));
    window.m_ItemList.Show<UI_TileItemButton>(int(series.modeSeries.size()), [&, this](int index, UI_TileItemButton &item) {
        const int model = series.modeSeries[index];
        SetItem(item, GameEntry::ConfigManager().goodModelInfoDic[model], Contains(known, model), Contains(unseen, model));
    });
    window.m_ItemList.SetRenderer({});
}

void CollectSeriousUI_UIView::SetItem(UI_TileItemButton &item, const GoodModelInfo &good, bool known, bool isNew)
{
    item.m_Lock.Select(known ? "no" : "yes");
    item.m_Limited.Select(good.isRare ? "yes" : "no");
    item.m_isNew.Select(isNew ? "yes" : "no");
    pictures.Show(item.m_icon, good.modeName);
    const int level = LevelOf(good.id);
    item.m_Level.SetText(level ? Format("{0} {1}", GetLang("Level"), level) : "???");
    item.OnClick([&item, known, id = good.id] {
        if(!known)
            return;
        item.m_Click.Play();
        item.m_isNew.Select("no");
        GameEntry::DataManager().Get<CollectionData>().SetViewedModeId(id);
    });
}
