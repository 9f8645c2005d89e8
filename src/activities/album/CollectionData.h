#pragma once
#include "data/player/DataManager.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Random.h"
#include <map>
#include <optional>
#include <string>
#include <vector>

struct BGCollectionInfo;
struct CardCcollectGroupInfo;
struct FestivalInfo;

// The kinds of card pack.
enum class CardRewardType
{
    common = 0,
    rare = 1,
    legendary = 2
};
CardRewardType ToCardRewardType(RewardType pack); // common for a reward that is not a pack
RewardType ToRewardType(CardRewardType pack);

// The saved record of the album: unlocked goods (which also fill the levels), home backgrounds and cards. It tracks which of them the
// player has viewed and which rewards were claimed.
class CollectionData final : public PlayerPart, public RewardCollector, public Trackable
{
public:
    // Goods and backgrounds
    int SelectBgID = 1;         // the background outside festivals
    int SelectFestivalBgID = 1; // the background during a festival
    int UnlockLevelId = 0;      // row of UnlockModesInfo that the home screen has not announced yet
    std::vector<int> ActivityModels;
    std::vector<int> awardLists; // series whose reward was claimed
    std::vector<int> viewedModels;
    bool isViewedModelsInited = false;
    int FestivalTypeInt = 0; // the festival at the previous launch

    // Cards
    int TotalGetCardCount = 0; // duplicates included
    std::vector<int> haveCardLis;
    int cardId = 0; // the most recent new card
    std::vector<int> unViewCard, unViewCardGroup, receiveCardGroupLis;
    int CardDebris = 0;
    std::vector<int> newCardCountLst; // new cards of the packs not shown yet
    int newCard = 0;                  // new cards since the album was last open
    bool isEnterCollectCard = false, isEnterCardGroup = false;
    bool isFirstGetCardReward = false, isGetFirstCard = true, FirstPlayCardGuideEnd = false;
    std::vector<int> newCardsThisTimeLst, viewNewCardCount;
    std::vector<int> haveCardReward, playerCardGroupLst; // groups whose reward was claimed; completed groups

    CollectionData();
    void Load() override;
    void Save() const { SaveJson(PlayerSettingEnum::CollectionData, *this); }
    std::string DataToString() const;
    void SyncToLocal(const std::string &serverString);

    // Goods
    std::vector<int> GetUnlockModelIds(int passedLevels = -1) const; // -1: up to the player's current level
    std::vector<int> GetUnViewedModeIds() const;
    void SetViewedModeId(int modeId);
    void GetActivityModels(const std::vector<int> &models) override;
    void OnGetCollectAward(int id);

    // Backgrounds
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

    // Cards. DrawCard grants them at once and returns their ids; a negative id is a duplicate that became debris.
    std::vector<int> DrawCard(int count, CardRewardType pack, int activityId = -1);
    void DrawCard(int count, RewardType rarity, int activityId) override;
    static constexpr int DebrisForCard = 200;
    void AddCardDebris(int count); // the caller saves
    bool CardDebrisDrawCard();     // false when there is not enough debris
    bool IsHaveCard(int card) const;
    bool IsViewCard(int card) const;
    void ViewCard(int card);
    void ViewGroup(int card);
    void AddCardGroupId(int id);
    void SaveHaveCardGroupReward(int id);
    void SetFirstGuide();
    void SetHomeCardGuide();

    // Draws that the draw window has not shown yet, oldest first. They are not saved; their cards are.
    std::vector<int> GetWaitTweenCard(CardRewardType pack) const; // empty when there is none
    std::optional<CardRewardType> NextWaitingPack() const;
    void RemoveWaitTweenCardDic(CardRewardType pack);

    // The card groups in the album's order: by level, with unscheduled groups (level -1) last.
    static std::vector<const CardCcollectGroupInfo *> CardGroups();
    static bool IsReached(const CardCcollectGroupInfo &group);
    bool IsBookGuideDue() const { return !isFirstGetCardReward && !haveCardLis.empty() && FirstPlayCardGuideEnd; }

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

    // Reserved: nothing in the game calls these.
    void AddCards(const std::vector<int> &cards);
    std::vector<int> GetUnlockModelSeries(const std::vector<int> &models) const;
    const FestivalInfo *GetFestivalInfo() const { return festivalInfo; }
    int GetBGIDByIndexOfList(int index) const;
    void ClearWaitTweenCardDic() { waitTweenCardDic.clear(); }

private:
    struct CollectServerData;
    void InitedViewedModels();
    void OnLevelComplete();
    void EnterCollectCardPage();
    void InitFestivalInfo();

    std::vector<int> Candidates(int star, const std::vector<const CardCcollectGroupInfo *> &groups) const;
    std::vector<const CardCcollectGroupInfo *> ReachedGroups(int activityId) const;
    std::vector<int> DrawableCards(int star, CardRewardType pack, int activityId) const;
    int DrawStartCard(int star, CardRewardType pack, int activityId, std::vector<int> &drawn);
    int AddCard(int card, CardRewardType pack, int activityId);
    void CardToDebris(int card);

    std::map<CardRewardType, std::vector<std::vector<int>>> waitTweenCardDic; // holds no empty lists
    Random random;
    const FestivalInfo *festivalInfo = nullptr; // fixed at launch
    int festivalBG = 0;
};
