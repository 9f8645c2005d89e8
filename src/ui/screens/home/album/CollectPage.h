#pragma once
#include "activities/album/CollectionData.h"
#include "ui/GuiGameStage/UI_CollectUI.h"
#include "ui/screens/common/GuideCover.h"
#include "ui/screens/home/album/GoodPictures.h"
#include <optional>
#include <vector>

struct CardCcollectGroupInfo;
struct ModelCollectionInfo;
namespace GuiGameStage
{
class UI_Bookitem;
class UI_CardGroupBookitem;
class UI_ListBGButton;
class UI_ListTileButton;
class UI_MainMenu;
}

// The album page of the home screen, with three tabs: backgrounds, series of goods, and books of cards.
class CollectPage
{
public:
    CollectPage(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_CollectUI &page);
    static CollectPage *Showing(); // null unless the player is on this page

    void InitCollectPage(); // fills the selected tab
    void RefreshCollectUI() { InitCollectPage(); }
    void CardRefresh(); // refreshes the books after the player's data changed
    void OnEnterCollectPage();
    void OnLeaveCollectPage(); // marks all new goods as viewed
    void OnDisable();          // the home screen is hidden or closed
    static int NewThings();    // the number on the album button's red mark

    GuiGameStage::UI_CardLisBar &GetCarBar() const { return page.m_CardBar; }
    void TweenDebrisBar();

    // The last step of the first-card guide: dims everything but the first book. Does nothing unless the guide is due.
    void PlayBookItemGuide();
    void StopBookItemGuide() { bookGuide.reset(); }

    static std::string SeriesLook(const ModelCollectionInfo &series);                    // the page of the "Series" controllers
    static std::string RewardText(const ModelCollectionInfo &series, gui::Loader &icon); // also sets the icon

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
    Task<> GetSeriousAward(RewardCounts rewards, Vec2 from);

    void ShowTabBadges();
    int NewCards() const; // in the books that the player can open

    void AwakeCardPage();
    void OnCardLis();
    void SetBook(GuiGameStage::UI_CardGroupBookitem &book, const CardCcollectGroupInfo &group);
    void SetCover(GuiGameStage::UI_Bookitem &cover, const CardCcollectGroupInfo &group);
    void ShowRewardTip(const gui::Object &button, const RewardCounts &rewards);
    void ClaimBook(const gui::Object &button, const CardCcollectGroupInfo &group);
    Task<> FlyBookReward(RewardType type, int count, Vec2 from);
    void ClearNewCardMark();
    bool CanExchange() const;
    Task<> OpenDrew();

    GuiGameStage::UI_MainMenu &screen;
    GuiGameStage::UI_CollectUI &page;
    CollectionData &collection;
    std::vector<const BGCollectionInfo *> places;
    std::vector<Series> series;
    GoodPictures pictures;
    bool isDisplay = false;              // the player is on this page
    std::optional<GuideCover> bookGuide; // points at the first book
    int packsLeft = 0;                   // to be exchanged in this visit, so that a large stock does not hold the player up
    Task<> exchange;                     // of debris for a card
    Scope flights;
};
