/*
 * Keeps the login calendar, the usage counters and the purchase statistics. OnClientLunch brings
 * the login days up to date and decides whether the player counts as returning. Each counter
 * method changes the record, saves it through Count and, for dungeons, then reports the new
 * totals. Purchase figures arrive later from the server through a coroutine.
 */
#include "data/player/AnalysisData.h"
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "engine/base/Log.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include "net/NetManager.h"
#include "net/protocol/Inapp.pb.h"
#include "net/protocol/Messages.pb.h"
#include "platform/analytics/AnalysisHelper.h"

void AnalysisData::SaveToLocal() const { SaveJson(PlayerSettingEnum::AnalysisData, *this); }

void AnalysisData::ClampValues()
{
    ClampTime(CreateTime, RegisterTs, LastPurchase);
    ClampCount(LastLoginDay, LastLoginDayRecord, TotalHint, TotalWithdraw, TotalFrozen, TotalMess, Total_onemore, Total_onemore1,
               TotalMessage, TotalHelps, TotalDungeons, DungeonLevels, TotalDungeonLevels);
}

void AnalysisData::OnClientLunch()
{
    // Set only once, so later launches keep the first time.
    if(!RegisterTs)
        RegisterTs = TimeComponent::Ts();
    // Must come first: it computes the LastLoginDayRecord tested below.
    CheckDay();
    // Widened because the seconds of a long absence can exceed an int. After a shorter absence
    // ReturnPlayer keeps its value, so a pending reward survives.
    if(std::int64_t(LastLoginDayRecord) * TimeComponent::day >= GameConfig::ReturnIntervalSeconds)
        ReturnPlayer = GameEntry::DataManager().LevelData.levelIndex >= GameConfig::ReturnOpenLevelIndex;
    SaveToLocal();
}

void AnalysisData::CheckDay()
{
    const int today = GameUtils::DaySince1970(TimeComponent::Now());
    // A first login, or a clock that was set back, gives 0.
    LastLoginDayRecord = LastLoginDay ? std::max(today - LastLoginDay, 0) : 0;
    LastLoginDay = today;
    // On day 100 this keeps 94 to 99. Today is dropped as well, so adding it below makes no
    // duplicate, and so are days noted while the clock was ahead.
    std::erase_if(WeekLoginInfo, [&](int day) { return day < today - 6 || day >= today; });
    WeekLoginInfo.push_back(today);
}

const std::vector<int> &AnalysisData::GetWeekLoginInfo()
{
    // Catches a game that stayed open past midnight.
    if(GameUtils::DaySince1970(TimeComponent::Now()) != LastLoginDay)
    {
        CheckDay();
        SaveToLocal();
    }
    return WeekLoginInfo;
}

// ---- what was done how often ----

void AnalysisData::Count(int &counter)
{
    ++counter;
    SaveToLocal();
}

void AnalysisData::SaveTotalDungeonOpenNum()
{
    // Reset before Count, which saves the whole record.
    DungeonLevels = 0;
    Count(TotalDungeons);
    AnalysisHelper::ChangeUserProperties(1, "instance_times", TotalDungeons);
}

void AnalysisData::SaveTotalDungeonPassedLevelNum()
{
    ++DungeonLevels;
    Count(TotalDungeonLevels);
    AnalysisHelper::ChangeUserProperties(1, "instance_now", DungeonLevels);
    AnalysisHelper::ChangeUserProperties(1, "instance_all", TotalDungeonLevels);
}

std::string AnalysisData::DataToString() const { return Json::Write(*this); }

// The device was emptied, or another one has gone further: its history is the player's.
void AnalysisData::SyncToLocal(const std::string &text)
{
    // The text brings its own login days, so the launch steps must run again on them.
    Json::Read(text, *this);
    OnClientLunch();
}

// ---- purchases ----

int AnalysisData::GetDuring_Time() const { return int(std::max<std::int64_t>(0, TimeComponent::Ts() - LastPurchase) / TimeComponent::day); }

// `data` is used after the reply arrives, so it must still exist then.
static Task<> AskForPurchases(AnalysisData *data)
{
    NetManager &net = GameEntry::NetManager();
    const pb::Empty question;
    const ServerReply reply = co_await net.Ask(net.GameUrl.rootUrl + "/event/inapp", question);
    pb::Inapp::InappInfo info;
    if(reply.StatusCode != 200 || !reply.Read(info))
    {
        HandleErr(reply, "GetServerInAppInfo failed");
        co_return;
    }
    data->Inapp_Last_One_Max = info.last_one_max();
    // Keeps a local purchase time that is newer than the server's.
    data->LastPurchase = std::max<std::int64_t>(data->LastPurchase, info.last_time());
    data->SaveToLocal();
}

void AnalysisData::GetServerInAppInfo() { GameEntry::Run(AskForPurchases(this)); }
