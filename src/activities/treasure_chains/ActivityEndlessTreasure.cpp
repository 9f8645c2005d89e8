/*
 * Supplies TreasureChain with the periods, tables and nodes of a chain that can also ask for
 * videos, and counts the videos watched. A purchase or a watched video changes the state first and
 * then fires an event. Start time, unlock count and pop-up count also travel as JSON with the
 * server's user record: DataToString writes them, and SyncToLocal takes them back and checks the
 * activity again. Load reads the local record before it registers these two, so that they work on
 * the loaded values.
 */
#include "activities/treasure_chains/ActivityEndlessTreasure.h"
#include "activities/core/ReadRecord.h"
#include "activities/core/Registry.h"
#include "data/config/FestivalManager.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/Activity_ETLayerAD.h"
#include "data/tables/Activity_EndlessTreasureLayer.h"
#include "data/tables/Activity_EndlessTreasureTheme.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/RewardADController.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/ads/RewardedVideo.h"
#include "platform/store/InAppPurchaseInfo.h"

static const RegisterActivity<ActivityEndlessTreasure> activity(LoadOrder::EndlessTreasure);

// The part of the record that the server keeps.
struct ActivityEndlessTreasureServerData
{
    std::int64_t LastStartTime = 0;
    int UnlockCount = 0, AutoPopUpCount = 0;

    static void Members(auto &&member)
    {
        member("LastStartTime", &ActivityEndlessTreasureServerData::LastStartTime);
        member("UnlockCount", &ActivityEndlessTreasureServerData::UnlockCount);
        member("AutoPopUpCount", &ActivityEndlessTreasureServerData::AutoPopUpCount);
    }
};

void ActivityEndlessTreasure::Load()
{
    if(!ReadJsonOrWarn("ActivityEndlessTreasure", PlayerSettingEnum::ActivityEndlessTreasure, *this))
        SaveToLocal();
    SubscribeEvents();
    GameEntry::NetManager().User().Saved.Add(
        "EndlessTreasureString", [this] { return DataToString(); }, [this](const std::string &text) { SyncToLocal(text); });
}

void ActivityEndlessTreasure::ClampValues()
{
    TreasureChain::ClampValues();
    ClampCount(CurrentWatchCnt);
}

std::string ActivityEndlessTreasure::DataToString() const
{
    // CurrentWatchCnt is left out, so it stays on this device.
    return Json::Write(ActivityEndlessTreasureServerData{LastStartTime, UnlockCount, AutoPopUpCount});
}

// Values in the text replace the local ones, even larger ones. With a local UnlockCount of 5, a
// text that holds 3 sets 3, and one without the field leaves 5. Empty text changes nothing.
void ActivityEndlessTreasure::SyncToLocal(const std::string &text)
{
    if(text.empty())
        return;
    ActivityEndlessTreasureServerData copy{LastStartTime, UnlockCount, AutoPopUpCount}; // what the text lacks stays
    // Parsing into a copy means that an error halfway leaves this object as it was.
    try
    {
        Json::Read(text, copy);
    }
    catch(const std::runtime_error &error)
    {
        return Log::Error("EndlessTreasureString: {0}", error.what());
    }
    LastStartTime = copy.LastStartTime;
    UnlockCount = copy.UnlockCount;
    AutoPopUpCount = copy.AutoPopUpCount;
    // The values are limited before they are saved and before CheckInitActivity runs.
    ClampValues();
    SaveToLocal();
    CheckInitActivity();
}

// ---- tables ----

std::vector<TreasurePeriodInfo> ActivityEndlessTreasure::InitPeriodInfo() const
{
    std::vector<TreasurePeriodInfo> periods;
    for(const auto &[id, row] : GameEntry::ConfigManager().activity_EndlessTreasureThemeDic.OrEmpty())
        periods.push_back(MakePeriod(id, row.TimeRange, row.ThemeType));
    return periods;
}

// Players who are offered videos get a chain with video nodes; all others are sorted by what they have spent.
int ActivityEndlessTreasure::GetRewardType()
{
    const ConfigManager &config = GameEntry::ConfigManager();
    const auto tableOf = [this](const auto &row) { return GetCurrentPeriodThemeType() == 2 ? row.RewardConfigId2 : row.RewardConfigId; };
    // A video controller decides alone: if no layer names it, the result is table 1, without a
    // look at the spending layers below.
    if(const RewardADController *videos = GameEntry::DataManager().RewardAdInfo.GetRewardAdControllerData(RewardADType::EndlessTreasure))
    {
        for(const auto &[id, row] : config.activity_EndlessTreasureLayerADDic.OrEmpty())
            if(row.RewardADControllerID == videos->id)
                return tableOf(row);
        return 1;
    }
    // The first layer that fits wins, so the order of the rows matters if their ranges overlap.
    for(const auto &[id, row] : config.activity_EndlessTreasureLayerDic.OrEmpty())
        if(IsInLayer(row.inPurchaseRange, row.installationTime))
            return tableOf(row);
    return 1;
}

const Activity_EndlessTreasureInfo *ActivityEndlessTreasure::Row(int number) const
{
    const ConfigManager &config = GameEntry::ConfigManager();
    // In the order of their numbers, as RowOf is given nothing else to tell the tables apart.
    const ConfigTable<Activity_EndlessTreasureInfo> *const all[] = {
        &config.activity_EndlessTreasureInfoDic,  &config.activity_EndlessTreasureInfo2Dic, &config.activity_EndlessTreasureInfo3Dic,
        &config.activity_EndlessTreasureInfo4Dic, &config.activity_EndlessTreasureInfo5Dic, &config.activity_EndlessTreasureInfo6Dic,
        &config.activity_EndlessTreasureInfo7Dic, &config.activity_EndlessTreasureInfo8Dic, &config.activity_EndlessTreasureInfo9Dic};
    return RowOf(all, number);
}

std::optional<TreasureNode> ActivityEndlessTreasure::GetRewardId(int number) const
{
    const Activity_EndlessTreasureInfo *row = Row(number);
    if(!row)
        return {};
    // The UnlockType numbers in the table have to match those of TreasureNode::Unlock, as they are
    // cast directly.
    return TreasureNode{number, TreasureNode::Unlock(row->UnlockType), row->RewardSetID, row->Data};
}

// ---- taking nodes ----

// Videos watched in the last chain count towards the first video node of a new one.
void ActivityEndlessTreasure::OnChainMoved(bool isNew)
{
    // A move within the chain uses up the videos, so the next video node starts from 0.
    if(!isNew)
        CurrentWatchCnt = 0;
    CurrentEndlessTreasureInfoDic.clear();
    // A listed node needs a row here. GetRewardId makes nodes only for numbers that have one.
    for(const TreasureNode &node : GetCurrentRoundRewardList())
        CurrentEndlessTreasureInfoDic[node.number] = *Row(node.number);
}

std::optional<InPurchaseType> ActivityEndlessTreasure::GetPurchaseType() const { return InPurchaseType::EndlessTreasure; }

void ActivityEndlessTreasure::ShopItem()
{
    // Counts the purchase before the event, so that listeners find the new progress.
    UpdateUnlockCount();
    GameEntry::Event().Fire(EndlessTreasureInPurchaseSuccessEventArg{});
}

void ActivityEndlessTreasure::WatchVideo()
{
    // The video is counted in the callback, not when it is started.
    PlayRewardedVideo({.placement = "无尽宝藏看广告", .grantIfShowFails = true}, [this] { OnWatchVideoCallback(); });
}

void ActivityEndlessTreasure::OnWatchVideoCallback()
{
    ++CurrentWatchCnt;
    SaveToLocal();
    GameEntry::Event().Fire(EndlessTreasureWatchAdSuccessEventArg{});
}

void ActivityEndlessTreasure::RefreshRewardAdCount() const { GameEntry::Event().Fire(EndlessTreasureRewardAdSuccessEventArg{}); }

// ---- the home screen ----

int ActivityEndlessTreasure::GetFestivalType()
{
    const FestivalInfo *festival = GameEntry::FestivalManager().GetFestivalInfoByModeType(ModeType::EndlessTreasure);
    // A missing festival and types outside 1 to 3, such as 4, give 0.
    return festival && festival->FestivalType >= 1 && festival->FestivalType <= 3 ? festival->FestivalType : 0;
}

ActivityFace ActivityEndlessTreasure::Face() const { return {.endTime = Activity::Face().endTime, .theme = GetFestivalType()}; }

std::optional<UISortingOrder> ActivityEndlessTreasure::GetOfferScreen() const
{
    // GetRewardType tests the same theme type, so the window and the reward table change together.
    return GetCurrentPeriodThemeType() == 2 ? UISortingOrder::EndlessTreasure2UI_UIView : UISortingOrder::EndlessTreasureUI_UIView;
}

bool ActivityEndlessTreasure::SelectOpenUI()
{
    GameEntry::UIManager().OpenUI(*GetOfferScreen());
    return true;
}

bool ActivityEndlessTreasure::AutoPopUp()
{
    if(!ActivityCanShow() || AutoPopUpCount >= 1)
        return false;
    // Counted and saved before the caller opens anything, so a true result uses up the chance. The
    // server's copy holds the count too.
    ++AutoPopUpCount;
    SaveToLocal();
    return true;
}
