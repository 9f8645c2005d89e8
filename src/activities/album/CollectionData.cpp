/*
 * Loads the album's saved record, exchanges part of it with the server and answers which goods and
 * backgrounds the player has unlocked. Load must run first: it reads the record, clamps damaged
 * counts, finds the current festival and then subscribes to events and registers the server
 * callbacks. Unlocks are not stored but worked out from the level tables and the player's level;
 * only goods from activities are kept in the record. Methods that change the record save it
 * themselves, except OnLevelComplete, which just notes the row to announce.
 */
#include "activities/album/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/config/FestivalManager.h"
#include "data/player/Clamp.h"
#include "data/player/LevelData.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/ModelCollectionInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Contains.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include <algorithm>

// levelIndex is the level being played, so at level 12 the player has passed 11.
static int PassedLevels() { return GameEntry::DataManager().LevelData.levelIndex - 1; }

// The album exchanges all debris pack by pack before the player can leave it, so a damaged amount must not mean packs without end.
static void ClampCardCounts(CollectionData &collection)
{
    // The limit is 50 packs, or 10000 debris. New cards cannot outnumber the owned ones.
    ClampTo(collection.CardDebris, 0, 50 * CollectionData::DebrisForCard);
    ClampTo(collection.newCard, 0, int(collection.haveCardLis.size()));
    ClampCount(collection.TotalGetCardCount);
}

CollectionData::CollectionData() = default;

void CollectionData::Load()
{
    // Seeded from the game's time, so the draws do not follow the seed in the game's options.
    random.Seed(std::uint64_t(TimeComponent::Ts()));
    if(!ReadJson(PlayerSettingEnum::CollectionData, *this)) // it is always saved
        UserInfo::AddLostRecord(PlayerSettingEnum::CollectionData.key);
    // The field is part of the saved record, but an unlock that was not announced before the game
    // closed is dropped here.
    UnlockLevelId = 0;
    ClampCardCounts(*this);
    // Must follow the reading of the record, which holds this flag. Without the flag, all goods
    // unlocked so far would count as new.
    if(!isViewedModelsInited)
        InitedViewedModels();
    InitFestivalInfo();
    GameEntry::Event().Subscribe<LevelCompleteEventArg>(*this, &CollectionData::OnLevelComplete);
    GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &CollectionData::EnterCollectCardPage);
    // The server's copy has no selected background, so after taking it over the background is
    // chosen anew from the player's level. That happens even when the text is empty and
    // SyncToLocal changes nothing.
    GameEntry::NetManager().User().Saved.Add(
        "CollectString", [this] { return DataToString(); },
        [this](const std::string &text) {
            SyncToLocal(text);
            SetLatestUnlockBG();
        });
}

// ---- what the server keeps ----

struct CollectionData::CollectServerData
{
    std::vector<int> ActivityModels, awardLists, viewedModels;
    bool isViewedModelsInited = false;
    std::vector<int> haveCardLis, receiveCardGroupLis;
    int cardId = 0, CardDebris = 0;
    bool isFirstGetCardReward = false, FirstPlayCardGuideEnd = false, isGetFirstCard = true;
    std::vector<int> haveCardReward;

    // Pairs each field of the server's copy with the field of the record.
    static void Pairs(auto &&pair)
    {
        // This one list drives writing, reading and copying. A field added to the struct but not
        // here would neither reach the server nor come back; the names are the keys in the JSON
        // text.
        pair("ActivityModels", &CollectServerData::ActivityModels, &CollectionData::ActivityModels);
        pair("awardLists", &CollectServerData::awardLists, &CollectionData::awardLists);
        pair("viewedModels", &CollectServerData::viewedModels, &CollectionData::viewedModels);
        pair("isViewedModelsInited", &CollectServerData::isViewedModelsInited, &CollectionData::isViewedModelsInited);
        pair("haveCardLis", &CollectServerData::haveCardLis, &CollectionData::haveCardLis);
        pair("receiveCardGroupLis", &CollectServerData::receiveCardGroupLis, &CollectionData::receiveCardGroupLis);
        pair("cardId", &CollectServerData::cardId, &CollectionData::cardId);
        pair("CardDebris", &CollectServerData::CardDebris, &CollectionData::CardDebris);
        pair("isFirstGetCardReward", &CollectServerData::isFirstGetCardReward, &CollectionData::isFirstGetCardReward);
        pair("FirstPlayCardGuideEnd", &CollectServerData::FirstPlayCardGuideEnd, &CollectionData::FirstPlayCardGuideEnd);
        pair("isGetFirstCard", &CollectServerData::isGetFirstCard, &CollectionData::isGetFirstCard);
        pair("haveCardReward", &CollectServerData::haveCardReward, &CollectionData::haveCardReward);
    }
    static void Members(auto &&member)
    {
        Pairs([&](const char *name, auto own, auto) { member(name, own); });
    }
};

std::string CollectionData::DataToString() const
{
    CollectServerData copy;
    CollectServerData::Pairs([&](const char *, auto own, auto field) { copy.*own = this->*field; });
    return Json::Write(copy);
}

// The copy replaces the collection. A field that it lacks or that cannot be read keeps the value of this device, and the viewed goods of
// both are kept.
void CollectionData::SyncToLocal(const std::string &serverString)
{
    if(serverString.empty())
        return;
    CollectServerData copy;
    // Starting from this device's values is what lets a missing or unreadable field keep them.
    CollectServerData::Pairs([&](const char *, auto own, auto field) { copy.*own = this->*field; });
    for(const std::string &misfit : Json::Read(serverString, copy))
        Log::Warning("The server's copy of the collection is damaged: {0}", misfit);
    // Load fills viewedModels afresh when this flag is false, so an older false from the server
    // must not replace the device's value.
    copy.isViewedModelsInited = isViewedModelsInited;
    // With 3 and 5 viewed here and 5 and 8 on the server, the result is 5, 8, 3.
    for(const int id : viewedModels)
        if(!Contains(copy.viewedModels, id))
            copy.viewedModels.push_back(id);
    CollectServerData::Pairs([&](const char *, auto own, auto field) { this->*field = copy.*own; });
    // Load clamped the old values only; the server's amounts need the same limits, and newCard
    // depends on the size of the new card list.
    ClampCardCounts(*this);
    Save();
}

// ---- goods ----

std::vector<int> CollectionData::GetUnlockModelIds(int passedLevels) const
{
    // A caller can ask about another number of passed levels; goods from activities are added
    // whatever that number is. A good that comes from both a level and an activity appears twice.
    const int passed = passedLevels == -1 ? PassedLevels() : passedLevels;
    std::vector<int> ids;
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(level <= passed)
            ids.insert(ids.end(), row.unlockModes.begin(), row.unlockModes.end());
    ids.insert(ids.end(), ActivityModels.begin(), ActivityModels.end());
    return ids;
}

// Marks everything that the player already owns as viewed.
void CollectionData::InitedViewedModels()
{
    viewedModels = GetUnlockModelIds();
    isViewedModelsInited = true;
    Save();
}

std::vector<int> CollectionData::GetUnViewedModeIds() const
{
    std::vector<int> ids = GetUnlockModelIds();
    for(const int viewed : viewedModels)
        if(const auto one = std::find(ids.begin(), ids.end(), viewed); one != ids.end())
            ids.erase(one);
    return ids;
}

void CollectionData::SetViewedModeId(int modeId)
{
    if(Contains(viewedModels, modeId))
        return;
    viewedModels.push_back(modeId);
    Save();
}

// Gives goods to the player, skipping those already received from an activity. The record is saved
// before the event, so listeners find it complete.
void CollectionData::GetActivityModels(const std::vector<int> &models)
{
    for(const int id : models)
        if(!Contains(ActivityModels, id))
            ActivityModels.push_back(id);
    Save();
    GameEntry::Event().Fire(MainUIGetModelEventArg{});
}

std::vector<int> CollectionData::GetUnlockModelSeries(const std::vector<int> &models) const
{
    std::vector<int> series;
    for(const int model : models)
        for(const auto &[id, row] : *GameEntry::ConfigManager().modelCollectionInfoDic)
            if(Contains(row.modeSeries, model) && !Contains(series, id))
                series.push_back(id);
    return series;
}

void CollectionData::OnGetCollectAward(int id)
{
    // An unknown series or one already claimed is ignored. The series is marked only after the
    // reward was granted, so a failed grant does not use up the claim.
    const ModelCollectionInfo *series = GameEntry::ConfigManager().modelCollectionInfoDic->Find(id);
    if(!series || Contains(awardLists, id))
        return;
    if(!GameEntry::DataManager().AddRewardSet(series->reward, "收集模型"))
        return; // it can still be claimed once the table has it
    awardLists.push_back(id);
    Save();
}

void CollectionData::OnLevelComplete()
{
    // Depends on levelIndex having moved on before the event arrives: with index 13, the row of
    // level 12 is used. A level that unlocks nothing leaves an earlier announcement in place.
    const UnlockModesInfo *row = GameEntry::ConfigManager().unlockModesInfoDic->Find(PassedLevels());
    if(!row || (row->unlockBG < 1 && row->unlockModes.empty()))
        return;
    UnlockLevelId = row->id;
    Log::Debug("OnLevelComplete Unlock {0}:{1}", row->unlockBG >= 1 ? "BG" : "unlockModes", row->id);
}

// ---- backgrounds ----

void CollectionData::InitFestivalInfo()
{
    festivalInfo = GameEntry::FestivalManager().GetFestivalInfoByModeType(ModeType::MainMenuBG);
    festivalBG = festivalInfo ? int(ToInteger(festivalInfo->BGPic)) : 0;
    // Must compare before the next statement overwrites the saved type. If 2 was saved and
    // festival 3 is running, its background is selected; at the next launch 3 equals 3 and the
    // player's own choice stays. A launch without a festival stores 0, so the same festival counts
    // as new when it returns.
    if(festivalInfo && FestivalTypeInt != festivalInfo->FestivalType) // a new one shows itself
        SelectFestivalBgID = festivalBG;
    FestivalTypeInt = festivalInfo ? festivalInfo->FestivalType : 0;
    Save();
}

// IsFestivalBGID is true only when festivalInfo is set, so the pointer is not read without a
// festival.
std::string CollectionData::GetFestivalBGDescByBGID(int id) const { return IsFestivalBGID(id) ? festivalInfo->BGPicDesc : ""; }
std::string CollectionData::GetFestivalBGTagByBGID(int id) const { return IsFestivalBGID(id) ? festivalInfo->BGTagStr : ""; }

void CollectionData::ChangeBg(int id)
{
    // A festival background leaves SelectBgID alone, so the former background returns when the
    // festival is over. Any other id sets both, so GetSelectBGID gives the chosen one during a
    // festival too.
    if(!IsFestivalBGID(id))
        SelectBgID = id;
    SelectFestivalBgID = id;
    Save();
    GameEntry::Event().Fire(MainUIBGEventArg{});
}

std::vector<int> CollectionData::GetUnlockBGIds() const
{
    std::vector<int> ids;
    if(festivalInfo)
        ids.push_back(festivalBG);
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(level <= PassedLevels() && row.unlockBG >= 1)
            ids.push_back(row.unlockBG);
    return ids;
}

void CollectionData::SetLatestUnlockBG()
{
    // Keeps the background of the highest passed level that has one, whatever the order of the
    // table. If levels 5, 20 and 35 unlock backgrounds 2, 4 and 6 and 30 levels are passed, it
    // picks 4. Background 1 is used when no level qualifies.
    int latest = -1, background = 1;
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(level <= PassedLevels() && row.unlockBG > 0 && level > latest)
        {
            latest = level;
            background = row.unlockBG;
        }
    ChangeBg(background);
}

std::vector<const BGCollectionInfo *> CollectionData::GetCollectionListInfo() const
{
    std::vector<const BGCollectionInfo *> list;
    // Two passes put the running festival's background first and the ordinary ones after it; rows
    // of other festivals are left out. The index methods below count in this order.
    for(const bool festival : {true, false})
        for(const auto &[id, row] : *GameEntry::ConfigManager().BGCollectionInfoDic)
            if((row.FestivalBG == 1) == festival && (!festival || IsFestivalBGID(id)))
                list.push_back(&row);
    return list;
}

int CollectionData::GetIndexOfListByBGID(int id) const
{
    const auto list = GetCollectionListInfo();
    const auto one = std::find_if(list.begin(), list.end(), [id](const BGCollectionInfo *row) { return row->id == id; });
    // An id that is not listed gives the first entry, so the result cannot be told apart from a
    // real index 0.
    return one == list.end() ? 0 : int(one - list.begin());
}

int CollectionData::GetBGIDByIndexOfList(int index) const
{
    const auto list = GetCollectionListInfo();
    return index >= 0 && index < int(list.size()) ? list[index]->id : 1;
}
