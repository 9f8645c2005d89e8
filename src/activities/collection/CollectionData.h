#pragma once
#include "data/player/DataManager.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Random.h"
#include <map>
#include <string>
#include <vector>

struct BGCollectionInfo;
struct CardCcollectGroupInfo;
struct FestivalInfo;

// The packs that cards come in.
enum class CardRewardType
{
    common = 0,
    rare = 1,
    legendary = 2
};

// What the player has collected: goods, which the levels are then filled with, backgrounds for the home screen, and cards. It knows what
// was looked at and what was paid; the screens show it.
class CollectionData final : public PlayerPart, public RewardCollector, public Trackable
{
public:
    // Goods and backgrounds
    int SelectBgID = 1;         // of ordinary times
    int SelectFestivalBgID = 1; // while a festival decorates the home screen
    int UnlockLevelId = 0;      // row of UnlockModesInfo that the home screen has yet to tell of
    std::vector<int> ActivityModels;
    std::vector<int> awardLists; // series that were paid for
    std::vector<int> viewedModels;
    bool isViewedModelsInited = false;
    int FestivalTypeInt = 0; // of the last start

    // Cards
    int TotalGetCardCount = 0; // doubles included
    std::vector<int> haveCardLis;
    int cardId = 0; // the newest
    std::vector<int> unViewCard, unViewCardGroup, receiveCardGroupLis;
    int CardDebris = 0;
    std::vector<int> newCardCountLst; // of the packs that were not shown yet
    int newCard = 0;                  // since the album was last open
    bool isEnterCollectCard = false, isEnterCardGroup = false;
    bool isFirstGetCardReward = false, isGetFirstCard = true, FirstPlayCardGuideEnd = false;
    std::vector<int> newCardsThisTimeLst, viewNewCardCount;
    std::vector<int> haveCardReward, playerCardGroupLst; // groups that were paid for, and those that are complete

    CollectionData();
    void Load() override;
    void Save() const { SaveJson(PlayerSettingEnum::CollectionData, *this); }
    std::string DataToString() const;
    void SyncToLocal(const std::string &serverString);

    // Goods
    std::vector<int> GetUnlockModelIds(int passedLevels = -1) const; // -1: those that the player has passed
    std::vector<int> GetUnViewedModeIds() const;
    void SetViewedModeId(int modeId);
    void GetActivityModels(const std::vector<int> &models) override;
    std::vector<int> GetUnlockModelSeries(const std::vector<int> &models) const;
    void OnGetCollectAward(int id);

    // Backgrounds
    const FestivalInfo *GetFestivalInfo() const { return festivalInfo; }
    bool IsFestivalBGID(int id) const { return festivalInfo && id == festivalBG; }
    std::string GetFestivalBGDescByBGID(int id) const;
    std::string GetFestivalBGTagByBGID(int id) const;
    int GetSelectBGID() const { return festivalInfo ? SelectFestivalBgID : SelectBgID; }
    void ChangeBg(int id);
    std::vector<int> GetUnlockBGIds() const;
    void SetLatestUnlockBG();
    std::vector<const BGCollectionInfo *> GetCollectionListInfo() const;
    int GetIndexOfListByBGID(int id) const;
    int GetIndexOfListNow() const { return GetIndexOfListByBGID(GetSelectBGID()); }
    int GetBGIDByIndexOfList(int index) const;

    // Cards. A pack gives the ids of its cards, below 0 for one that the player had: it became debris.
    std::vector<int> DrawCards(int count, CardRewardType pack, int activityId = -1);
    void DrawCard(int count, RewardType rarity, int activityId) override;
    void AddCards(const std::vector<int> &cards);
    static constexpr int DebrisForCard = 200;
    bool CardDebrisDrawCard(); // false: there is not enough
    bool IsHaveCard(int card) const;
    bool IsViewCard(int card) const;
    void ViewCard(int card);
    void ViewGroup(int card);
    void AddCardGroupId(int id);
    void SaveHaveCardGroupReward(int id);
    void EnterCardPage();
    void SetFirstGuide();
    void SetHomeCardGuide();
    std::map<CardRewardType, std::vector<std::vector<int>>> waitTweenCardDic; // packs that nobody has shown yet, the oldest first

    static void Members(auto &&member)
    {
        member("SelectBgID", &CollectionData::SelectBgID);
        member("SelectFestivalBgID", &CollectionData::SelectFestivalBgID);
        member("UnlockLevelId", &CollectionData::UnlockLevelId);
        member("ActivityModels", &CollectionData::ActivityModels);
        member("awardLists", &CollectionData::awardLists);
        member("viewedModels", &CollectionData::viewedModels);
        member("TotalGetCardCount", &CollectionData::TotalGetCardCount);
        member("haveCardLis", &CollectionData::haveCardLis);
        member("cardId", &CollectionData::cardId);
        member("unViewCard", &CollectionData::unViewCard);
        member("unViewCardGroup", &CollectionData::unViewCardGroup);
        member("receiveCardGroupLis", &CollectionData::receiveCardGroupLis);
        member("CardDebris", &CollectionData::CardDebris);
        member("newCardCountLst", &CollectionData::newCardCountLst);
        member("newCard", &CollectionData::newCard);
        member("isEnterCollectCard", &CollectionData::isEnterCollectCard);
        member("isEnterCardGroup", &CollectionData::isEnterCardGroup);
        member("isFirstGetCardReward", &CollectionData::isFirstGetCardReward);
        member("isGetFirstCard", &CollectionData::isGetFirstCard);
        member("FirstPlayCardGuideEnd", &CollectionData::FirstPlayCardGuideEnd);
        member("newCardsThisTimeLst", &CollectionData::newCardsThisTimeLst);
        member("viewNewCardCount", &CollectionData::viewNewCardCount);
        member("haveCardReward", &CollectionData::haveCardReward);
        member("playerCardGroupLst", &CollectionData::playerCardGroupLst);
        member("isViewedModelsInited", &CollectionData::isViewedModelsInited);
        member("FestivalTypeInt", &CollectionData::FestivalTypeInt);
    }

private:
    struct CollectServerData;
    void InitedViewedModels();
    void OnLevelComplete();
    void InitFestivalInfo();

    std::vector<int> Candidates(int star, const std::vector<const CardCcollectGroupInfo *> &groups) const;
    std::vector<const CardCcollectGroupInfo *> ReachedGroups(int activityId) const;
    int DrawStartCard(int star, CardRewardType pack, int activityId, std::vector<int> &drawn);
    int AddCard(int card, CardRewardType pack, int activityId);
    void CardToDebris(int card);

    Random random;
    const FestivalInfo *festivalInfo = nullptr; // as of the start
    int festivalBG = 0;
};
