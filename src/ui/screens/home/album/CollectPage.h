#pragma once
#include "activities/collection/CollectionData.h"
#include "ui/GuiGameStage/UI_CollectUI.h"
#include "ui/screens/home/album/GoodPictures.h"
#include <vector>

struct CardCcollectGroupInfo;
struct ModelCollectionInfo;
namespace GuiGameStage
{
class UI_CardGroupBookitem;
class UI_ListBGButton;
class UI_ListTileButton;
}

// The album, a page of the home screen: places to choose from, the goods that levels have brought, series by series, and books of
// cards.
class CollectPage
{
public:
    explicit CollectPage(GuiGameStage::UI_CollectUI &page);
    void InitCollectPage(); // the part of it that is open
    void CardRefresh();     // the books, if they are
    void OnEnterCollectPage();
    void OnLeaveCollectPage(); // what was new has been seen
    static int NewThings();    // for the badge of its button

    static std::string SeriesLook(const ModelCollectionInfo &series); // page of the pictures' controllers
    static std::string RewardText(const ModelCollectionInfo &series, gui::Loader &icon);

private:
    struct Series
    {
        const ModelCollectionInfo *row;
        int known = 0, unseen = 0;
    };
    void ShowPlaces();
    void SetBgItem(GuiGameStage::UI_ListBGButton &item, const BGCollectionInfo &place);
    void OnBgListSelect(GuiGameStage::UI_ListBGButton &item, int id);
    void ShowSeries();
    void SetTile(GuiGameStage::UI_ListTileButton &tile, const Series &one);
    void OnTilesListSelect(GuiGameStage::UI_ListTileButton &tile, const Series &one);

    void ShowCards();
    void SetBook(GuiGameStage::UI_CardGroupBookitem &book, const CardCcollectGroupInfo &group);
    void TakePrize(GuiGameStage::UI_CardGroupBookitem &book, const CardCcollectGroupInfo &group);
    void ChangePieces();

    GuiGameStage::UI_CollectUI &page;
    CollectionData &collection;
    std::vector<const BGCollectionInfo *> places;
    std::vector<Series> series;
    GoodPictures pictures;
};
