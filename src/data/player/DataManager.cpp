/*
 * Builds the player's records and fills them from local storage, each read before its event
 * subscription, so that no event reaches unread data. InitDataManager also connects the records to
 * the server backup and to analytics, then loads the added parts, which may rely on finished
 * records. Rewards arrive as a table row or as a list of counts; a row is turned into counts, and
 * both pass through Give, which picks the record or collector that receives each kind. Steps run
 * through Guard are logged when they throw, and the start goes on.
 */
#include "data/player/DataManager.h"
#include "data/config/ConfigManager.h"
#include "data/player/AdData.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/player/GameConfigData.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/NoticeNRewardData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RegionData.h"
#include "data/player/RewardAdInfo.h"
#include "data/player/RewardGetData.h"
#include "data/player/TableVariants.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "net/UserInfo.h"
#include "platform/analytics/AnalysisHelper.h"
#include <cassert>
#include <cstring>
#include <unordered_map>

// Holding the records here lets the header forward-declare their classes. Members are destroyed in
// reverse order, so the parts go before the records they may still refer to.
struct DataManager::Records
{
    ::GameConfigData config;
    ::TableVariants variants;
    ::PlayerHpData lives;
    ::PlayerGameData wallet;
    ::LevelData level;
    ::InPurchaseData purchases;
    ::RewardGetData earned;
    ::AnalysisData analysis;
    ::RegionData region;
    ::AdData ads;
    ::RewardAdInfo videos;
    ::RewardAdConfigData videoConfig;
    ::ClassifyData groups;
    ::NoticeNRewardData notice;

    // Owns the parts; its order is the order in which they are loaded.
    std::vector<std::unique_ptr<PlayerPart>> parts;
    // Borrowed pointers into `parts`. They stay valid when the vector grows, because the parts
    // themselves do not move.
    std::unordered_map<std::type_index, PlayerPart *> byType;
};

// `records` is declared before the references in the class and so is constructed first. Moving it
// below them would bind the references through a pointer that is not set yet.
DataManager::DataManager()
    : records(std::make_unique<Records>()), GameConfigData(records->config), TableVariants(records->variants), PlayerHpData(records->lives),
      PlayerGameData(records->wallet), LevelData(records->level), InPurchaseData(records->purchases), RewardGetData(records->earned),
      AnalysisData(records->analysis), RegionData(records->region), AdData(records->ads), RewardAdInfo(records->videos),
      RewardAdConfigData(records->videoConfig), ClassifyData(records->groups), NoticeNReward(records->notice)
{
    // This needs no record, so it also covers the events that are sent before loading.
    AnalysisHelper::RegionCanTrack = [] { return RegionData::IsTracked(RegionData::GetRegionCode()); };
}

DataManager::~DataManager()
{
    // CommonProperties captures `this`, so an event sent after this point must not find it.
    AnalysisHelper::CommonProperties = nullptr;
    AnalysisHelper::RegionCanTrack = nullptr;
}

void DataManager::AddPart(std::type_index type, std::unique_ptr<PlayerPart> part)
{
    // The pointer must be taken before the move, which leaves `part` empty. Adding a second part
    // of the same class redirects the lookup to it, while both stay in `parts` and are loaded.
    records->byType[type] = part.get();
    records->parts.push_back(std::move(part));
}

const std::vector<std::unique_ptr<PlayerPart>> &DataManager::Parts() const { return records->parts; }

PlayerPart &DataManager::GetPart(std::type_index type) const
{
    // The key is the exact class given to Add, so asking for a base class finds nothing.
    const auto part = records->byType.find(type);
    if(part == records->byType.end())
    {
        // Skips leading digits: "9StarChest" is logged as "StarChest", and a name without digits
        // is unchanged.
        const char *const name = type.name() + std::strspn(type.name(), "0123456789"); // compilers write its length in front
        Log::Error("This game has no {0}. Is it registered? If it is an activity, do the test's `activities` name it?", name);
    }
    // The part must have been added before. The log entry comes first so that the missing class is
    // named before the assertion stops the program.
    assert(part != records->byType.end());
    return *part->second;
}

// ---- loading ----

// A failing step is logged and does not stop the others.
static void Guard(const char *step, const std::function<void()> &work)
{
    try
    {
        work();
    }
    catch(...)
    {
        Log::Exception(step, std::current_exception());
    }
}

template <class Work> static void GuardEach(const std::vector<std::unique_ptr<PlayerPart>> &parts, Work work)
{
    for(const auto &pointer : parts)
    {
        // `part` is polymorphic, so typeid names the derived class in the log, and the call
        // through the member pointer reaches its override.
        PlayerPart &part = *pointer;
        Guard(typeid(part).name(), [&] { (part.*work)(); });
    }
}

// A new record is saved at once. If a later start does not find it, it was lost.
template <class T> static void Load(const PlayerSetting<std::string> &setting, T &record)
{
    // A successful read ends here. Otherwise the record keeps the values it was constructed with,
    // and these are what gets saved.
    if(ReadJson(setting, record))
        return;
    UserInfo::AddLostRecord(setting.key);
    SaveJson(setting, record);
}

void DataManager::InitDataManager()
{
    // Comes first because the records loaded below may ask for levels and prices. If it fails, the
    // defaults in the class still apply.
    Guard("GameConfigData", [&] { GameConfigData.Init(); });

    // Events reach the records in this order: a won level first counts as passed, then it earns.
    Load(PlayerSettingEnum::NoticeNRewardData, NoticeNReward);
    NoticeNReward.RemindOfGift();
    NoticeNReward.SubscribeEvents();
    Load(PlayerSettingEnum::PlayerGameData, PlayerGameData);
    PlayerGameData.SubscribeEvents();
    StartTimeCountDown(PlayerGameData);
    Load(PlayerSettingEnum::LevelData, LevelData);
    LevelData.SubscribeEvents();
    Load(PlayerSettingEnum::RegionData, RegionData);
    // The region is settled before the next step replaces reward rows according to it.
    RegionData.CheckRegionCode();
    Guard("RewardSetInfoRU", [] { GameEntry::ConfigManager().ReplaceRewardInfoRegion(); });
    Load(PlayerSettingEnum::InPurchaseData, InPurchaseData);
    Load(PlayerSettingEnum::RewardGetData, RewardGetData);
    RewardGetData.SubscribeEvents();
    // Without a stored record, lives start through Init, and the key is not added to the lost
    // records as Load would do.
    if(!ReadJson(PlayerSettingEnum::PlayerHpData, PlayerHpData))
        PlayerHpData.Init();
    PlayerHpData.SubscribeEvents();
    StartTimeCountDown(PlayerHpData);
    Load(PlayerSettingEnum::AdData, AdData);
    Load(PlayerSettingEnum::RewardAdData, RewardAdInfo);
    Load(PlayerSettingEnum::AnalysisData, AnalysisData);
    AnalysisData.OnClientLunch();
    // ReadJson runs first, as the argument: SetLoad learns whether stored groups were found, and
    // Init then works on what was read.
    ClassifyData.SetLoad(ReadJson(PlayerSettingEnum::ClassifyData, ClassifyData));
    ClassifyData.Init();

    ShareWithServer();
    ShareWithAnalytics();
    // The parts come after the records and after both connections, so a part may use any record
    // while it loads.
    GuardEach(records->parts, &PlayerPart::Load);

    Guard("ADGroup", [&] { TableVariants.CheckCampaignExisted(); });
    // Fired once the records and parts have subscribed, so they can all receive it. Pushed
    // messages are accepted last, because their handler changes records that must be loaded by
    // then.
    GameEntry::Event().Fire(ReFocusEventArg{});
    GameEntry::Event().Subscribe(*this, &DataManager::HandleShuShuPush);
}

void DataManager::PostLoginCheck()
{
    AnalysisData.GetServerInAppInfo();
    GuardEach(records->parts, &PlayerPart::PostLoginCheck);
}

static Task<> CountSeconds(ITime *itime)
{
    // The wait is the loop's step, so the first count comes before the first second has passed.
    // The guard is inside the loop: a count that throws is logged and the next one still follows.
    for(;; co_await RealSeconds(1))
        Guard("a count-down", [itime] { itime->TimeCountDown(); });
}

// The object holds its own coroutine, which is why the raw pointer in it does not outlive the
// object. Starting again replaces the earlier count-down.
void DataManager::StartTimeCountDown(ITime &itime) { itime.TimeCoroutine = CountSeconds(&itime); }

// ---- rewards ----

void DataManager::AddProp(const RewardSetInfo &reward, const std::string &reason, int activityId)
{
    // Relies on the order of RewardType: kinds from commonCard upwards count as cards. A row with
    // GoldCnt 100 and commonCard 2 gives goods {GoldCnt, 100} and cards {commonCard, 2}. Cards are
    // granted last, after the models, and only they receive the activity's id.
    RewardCounts goods, cards;
    for(const auto &entry : GetRewardTypeCnt(reward))
        (entry.first >= RewardType::commonCard ? cards : goods).push_back(entry);
    AddProp(goods, reason);
    // Set here because Give ignores NoAd, although the kind is in the list of counts and Granted
    // fires for it.
    if(reward.NoAd > 0)
        PlayerGameData.SetNoAd(true);
    if(!reward.ModelUnlock.empty() && collector)
        collector->GetActivityModels(reward.ModelUnlock);
    else if(!reward.ModelUnlock.empty())
        Log::Error("Reward set {0}: there is no collection for its models", reward.id);
    AddProp(cards, reason, activityId);
}

const RewardSetInfo *DataManager::AddRewardSet(int id, const std::string &reason, int activityId)
{
    const RewardSetInfo *reward = GameEntry::ConfigManager().rewardSetInfoDic->Find(id);
    if(reward)
        AddProp(*reward, reason, activityId);
    else
        Log::Error("{0}：奖励组合id错误 ({1})", reason, id);
    return reward;
}

void DataManager::AddProp(const RewardCounts &rewards, const std::string &reason, int activityId)
{
    // Zero counts are passed over silently and negative ones are logged, so a reward can never
    // take something away. Granted fires after Give, so listeners that read a prop or coin count
    // see the new amount.
    for(const auto &[type, count] : rewards)
        if(count > 0)
        {
            Log::Debug("Reward of kind {0}: {1} ({2})", int(type), count, reason);
            Give(type, count, reason, activityId);
            Granted.Fire(type, count, reason);
        }
        else if(count < 0)
            Log::Error("A reward of {0} is refused ({1})", count, reason);
}

void DataManager::Give(RewardType type, int count, const std::string &reason, int activityId)
{
    // Kinds that are simply a number of props are handled by this table and leave the method
    // before the switch.
    static constexpr std::pair<RewardType, PropType> props[] = {
        {RewardType::TipCnt, PropType::Tip},
        {RewardType::RevertCnt, PropType::Revert},
        {RewardType::RefreshCnt, PropType::Refresh},
        {RewardType::StopTimeCnt, PropType::StopTime},
        {RewardType::AddOneTile, PropType::AddOneTile},
        {RewardType::AutoClearCnt, PropType::PreMagnet},
        {RewardType::PreAddOneTile, PropType::PreAddOneTile},
    };
    for(const auto &[reward, prop] : props)
        if(reward == type)
            return PlayerGameData.AddProp(prop, count);

    // Timed rewards are counted in minutes: 30 becomes 1800 seconds. The product is formed in 64
    // bits and capped, because from 35791395 minutes on it would no longer fit into an int.
    const int seconds = int(std::min<std::int64_t>(std::int64_t(count) * 60, std::numeric_limits<int>::max()));
    switch(type)
    {
    case RewardType::GoldCnt:
        // The coins are added before the event is built, so that amount_after includes them.
        PlayerGameData.AddGold(count);
        return AnalysisHelper::TraceEventWithData(
            "coin_get", {{"change_reason", reason}, {"change_amount", count}, {"amount_after", PlayerGameData.GoldCnt}});
    case RewardType::HpCnt:
        return GiveLives(count);
    case RewardType::InfiniteHpTime:
        PlayerHpData.UpdateHp = false;
        return PlayerHpData.AddInfiniteTime(seconds);
    case RewardType::AutoClearTime:
        return PlayerGameData.AddAutoClearTime(seconds);
    case RewardType::ClockTime:
        return PlayerGameData.AddClockTime(seconds);
    case RewardType::DoubleCollectTime:
        return PlayerGameData.AddDoubleBuffTime(seconds);
    case RewardType::ClockCnt:
        return PlayerGameData.AddClockCnt(count);
    case RewardType::None:
    case RewardType::NoAd:
    case RewardType::Model:
        return; // only a reward set grants these
    case RewardType::commonCard:
    case RewardType::rareCard:
    case RewardType::legendaryCard:
        // Without a collector, cards fall through to the error below, as unknown kinds do.
        if(collector)
            return collector->DrawCard(count, type, activityId);
        break;
    default:
        break;
    }
    Log::Error("Rewards of kind {0} cannot be granted ({1})", type, reason);
}

void DataManager::GiveLives(int count)
{
    PlayerHpData.UpdateHp = false;
    // With a club bank the answer takes time, so the request runs as a routine owned by this
    // object. Otherwise the lives are added at once.
    if(GetBoxLives)
        routines.Run(ClaimLives(count));
    else
        PlayerHpData.AddHp(count);
}

Task<> DataManager::ClaimLives(int count)
{
    // False means that the request never reached the server, so adding the lives here cannot grant
    // them twice.
    const bool taken = co_await GetBoxLives(count);
    if(!taken)
        PlayerHpData.AddHp(count);
}

RewardCounts GetRewardTypeCnt(const RewardSetInfo &reward)
{
    // The order of this table is the order in which rewards are granted and announced. ModelUnlock
    // is a list rather than a count and has no entry.
    static constexpr std::pair<RewardType, int RewardSetInfo::*> columns[] = {
        {RewardType::GoldCnt, &RewardSetInfo::GoldCnt},
        {RewardType::HpCnt, &RewardSetInfo::HpCnt},
        {RewardType::InfiniteHpTime, &RewardSetInfo::InfiniteHpTime},
        {RewardType::AutoClearCnt, &RewardSetInfo::AutoClearCnt},
        {RewardType::AutoClearTime, &RewardSetInfo::AutoClearTime},
        {RewardType::ClockCnt, &RewardSetInfo::ClockCnt},
        {RewardType::ClockTime, &RewardSetInfo::ClockTime},
        {RewardType::RevertCnt, &RewardSetInfo::RevertCnt},
        {RewardType::RefreshCnt, &RewardSetInfo::RefreshCnt},
        {RewardType::TipCnt, &RewardSetInfo::TipCnt},
        {RewardType::StopTimeCnt, &RewardSetInfo::StopTimeCnt},
        {RewardType::AddOneTile, &RewardSetInfo::AddOneTileCnt},
        {RewardType::PreAddOneTile, &RewardSetInfo::PreAddOneTileCnt},
        {RewardType::DoubleCollectTime, &RewardSetInfo::DoubleCollectTime},
        {RewardType::NoAd, &RewardSetInfo::NoAd},
        {RewardType::commonCard, &RewardSetInfo::commonCard},
        {RewardType::rareCard, &RewardSetInfo::rareCard},
        {RewardType::legendaryCard, &RewardSetInfo::legendaryCard},
    };
    RewardCounts rewards;
    // Columns with 0 are left out: GoldCnt 50 and TipCnt 1 give exactly two entries. Negative
    // values are kept, and AddProp refuses them.
    for(const auto &[type, column] : columns)
        if(reward.*column)
            rewards.emplace_back(type, reward.*column);
    return rewards;
}

bool DataManager::HasNoAdReward(int rewardSetID)
{
    const RewardSetInfo *reward = GameEntry::ConfigManager().rewardSetInfoDic->Find(rewardSetID);
    return reward && reward->NoAd;
}

int DataManager::GetGoldCntByRewardSetId(int rewardSetID)
{
    const RewardSetInfo *reward = GameEntry::ConfigManager().rewardSetInfoDic->Find(rewardSetID);
    return reward ? reward->GoldCnt : 0;
}

std::pair<RewardType, int> DataManager::GetRewardInfoByRewardSetID(int rewardSetID)
{
    const RewardCounts rewards = GetRewardTypeCnt(GameEntry::ConfigManager().rewardSetInfoDic[rewardSetID]);
    // A row with only GoldCnt 200 gives {GoldCnt, 200}. With a TipCnt as well, or with no counts
    // at all, the result is {GoldCnt, 0}.
    return rewards.size() == 1 ? rewards[0] : std::pair(RewardType::GoldCnt, 0);
}
