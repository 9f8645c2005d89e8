/*
 * Turns today's calendar row into planned periods and moves them into the current ones once level,
 * time and country allow. CheckInfo drives this after loading: it runs when a level is completed
 * and after a login, and it is handed to the countdown. A kind that finishes itself has its period
 * replaced directly, while for the others the next period waits until the player has finished the
 * current one. Only the current periods are saved; the planned and waiting ones are rebuilt from
 * the calendar. Other code learns of changes through events.
 */
#include "activities/core/ActivityManager.h"
#include "activities/core/Roles.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/AnalysisData.h"
#include "data/player/LevelData.h"
#include "data/player/RegionData.h"
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/Ranges.h"
#include "data/tables/Record.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include <algorithm>

void ActivityManager::Load()
{
    ConfigManager &config = GameEntry::ConfigManager();
    config.ReplaceActivityUnlockInfo();
    for(const auto &[id, row] : *config.activityUnlockInfoDic)
        if(const auto type = ToActivityType(row.name))
            unlockInfo[*type] = &row;

    // The order matters. The plan needs unlockInfo, loading the saved periods needs today's row to
    // drop withdrawn ones, and opening compares the plan with what was loaded.
    ReadTodaysPlan();
    LoadCurrentPeriods();
    OpenDuePeriods();
    SaveData();
    GameEntry::DataManager().StartTimeCountDown(*this);
    GameEntry::Event().Subscribe<LevelCompleteEventArg>(*this, &ActivityManager::CheckInfo);
    GameEntry::NetManager().User().LoggedIn.Add(this, [self = Weak(this)] {
        if(self)
            self->OnServerAsync();
    });
}

// The login may have brought another level or country.
void ActivityManager::OnServerAsync()
{
    // The update event follows even if no period opened or ended, because the level and country
    // also decide what a player sees.
    CheckInfo();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void ActivityManager::SaveData() const
{
    std::vector<ActivityTimeInfo> list;
    for(const auto &[type, window] : currentPeriods)
        list.push_back(window);
    // Waiting periods are not stored, since OpenDuePeriods finds them again from the plan.
    SaveJson(PlayerSettingEnum::ActivityTimeInfos, list);
}

// ---- the calendar ----

const ActivityOpenInfo *ActivityManager::GetTodayOpenInfo()
{
    return GameEntry::ConfigManager().FindActivityOpenInfo(TimeComponent::UTCNow());
}

static constexpr std::int64_t farFuture = 4102444800; // 2100

void ActivityManager::ReadTodaysPlan()
{
    today = GameUtils::DaySince1970(TimeComponent::UTCNow());
    TodayOpenInfo = GetTodayOpenInfo();
    // Cleared before the test for a missing row, so a day without a plan opens nothing new, while
    // periods that are already current go on.
    plannedPeriods.clear();
    if(!TodayOpenInfo)
        return Log::Warning("ActivityOpenInfo: nothing is planned for today");
    for(const auto &[type, rules] : unlockInfo) // a kind without a column in the calendar is always open
        plannedPeriods[type] = {type, 0, farFuture};
    for(const ColumnInfo &column : InfoOf<ActivityOpenInfo>().columns)
    {
        const auto type = ToActivityType(column.name);
        if(!type || column.type != CellType::Text)
            continue;
        // A column in the calendar overrides the always-open default. With the default gone, an
        // empty or malformed cell leaves the kind without a planned period today.
        plannedPeriods.erase(*type);
        if(column.In<std::string>(TodayOpenInfo).empty())
            continue;
        // A cell such as "2030,1,1,0/2030,1,8,0" splits at the slash into the start and the end;
        // any other number of parts is logged and skipped.
        const auto times = Split(column.In<std::string>(TodayOpenInfo), '/');
        if(times.size() == 2)
            plannedPeriods[*type] = {*type, TimeComponent::CfgStrToTimeStamp(times[0]), TimeComponent::CfgStrToTimeStamp(times[1])};
        else
            Log::Error("ActivityOpenInfo: row {0}: {1}: \"y,m,d,h/y,m,d,h\" is expected", TodayOpenInfo->id, column.name);
    }
}

void ActivityManager::LoadCurrentPeriods()
{
    std::vector<ActivityTimeInfo> saved;
    ReadJson(PlayerSettingEnum::ActivityTimeInfos, saved);
    for(const ActivityTimeInfo &window : saved)
    {
        // An expired period of a kind that is finished by hand is kept here, because the player
        // may still have something to settle. Dropping kinds without a table row lets
        // EndDuePeriods use Rules(type) unchecked.
        const ActivityUnlockInfo *rules = Rules(window.ActivityType);
        if(!rules || (rules->autoFinish && TimeComponent::Ts() > window.EndTime))
            Log::Debug("Activity:[{0}] Is finished", ToName(window.ActivityType));
        else
            currentPeriods[window.ActivityType] = window;
    }
    DropWithdrawn();
}

// An older calendar kept the instance map open from 1 March 2023 to 1 March 2028.
static constexpr std::int64_t withdrawnMapStart = 1677628800, withdrawnMapEnd = 1835481600;

// Drops saved periods of activities that were removed from the calendar.
void ActivityManager::DropWithdrawn()
{
    // Without a row for today, nothing shows that the race was withdrawn, so its saved period
    // stays.
    if(TodayOpenInfo && TodayOpenInfo->Race.empty())
        currentPeriods.erase(ActivityType::Race);
    const auto map = currentPeriods.find(ActivityType::ActivityInstance);
    // Both times must match, so an instance map period with any other window survives.
    if(map != currentPeriods.end() && map->second.StartTime == withdrawnMapStart && map->second.EndTime == withdrawnMapEnd)
        currentPeriods.erase(map);
}

// ---- opening and ending ----

void ActivityManager::CheckInfo()
{
    const bool isNewDay = today != GameUtils::DaySince1970(TimeComponent::UTCNow());
    if(isNewDay)
    {
        Log::Debug("ActivityManager:is new day");
        ReadTodaysPlan();
        DropWithdrawn();
    }
    // Opening comes first because it fills waitingPeriods, where EndDuePeriods looks for the
    // successor of a finished period.
    OpenDuePeriods();
    EndDuePeriods();
    if(!isNewDay)
        return;
    // Fired after the periods were brought up to date, so handlers see those of the new day.
    GameEntry::Event().Fire(ActivityCrossDayEventArg{});
    requests.Run(AskForTheNewDay());
}

bool ActivityManager::IsDue(const ActivityTimeInfo &window) const
{
    // A developer's switch: state 7 opens the limited gifts for every player.
    if(window.ActivityType == ActivityType::LimitedGifts && GameConfig::InitStateOfLimitGifts == 7)
        return Rules(window.ActivityType) != nullptr;
    const std::int64_t now = TimeComponent::Ts();
    // Both bounds are exclusive: a window from 100 to 200 is due from 101 to 199.
    return IsPreviewLevelUnlocked(window.ActivityType) && window.StartTime < now && now < window.EndTime &&
           IsRegionOpen(window.ActivityType);
}

void ActivityManager::OpenDuePeriods()
{
    // Built anew at each run, so a successor that is no longer due stops waiting.
    waitingPeriods.clear();
    // A period that has not begun yet was opened while the clock was ahead, or by a developer.
    std::erase_if(currentPeriods,
                  [this](const auto &entry) { return entry.second.StartTime > TimeComponent::Ts() && !IsDue(entry.second); });
    bool hasOpened = false;
    for(const auto &[type, window] : plannedPeriods)
    {
        if(!IsDue(window))
            continue;
        const auto current = currentPeriods.find(type);
        const bool isOpen = current != currentPeriods.end(), isSameStart = isOpen && current->second.StartTime == window.StartTime;
        // Rules(type) cannot be null here, because IsDue rejects kinds without a table row, even
        // under the developer's switch.
        const bool finishesItself = Rules(type)->autoFinish;
        // The start identifies a period. If the calendar moves its end from 200 to 300, a kind
        // that finishes itself takes the new window, but one finished by hand keeps the window it
        // was opened with. This also keeps a period marked ManualFinished from opening again.
        if(isSameStart && (!finishesItself || current->second.EndTime == window.EndTime))
            continue;
        if(isOpen && !finishesItself)
        {
            waitingPeriods[type] = window;
            continue;
        }
        currentPeriods[type] = window;
        hasOpened = true;
        if(finishesItself)
            GameEntry::Event().Fire(OpenActivityEventArg{type});
    }
    if(!hasOpened)
        return;
    SaveData();
    Log::Debug("有新活动开启");
    GameEntry::Event().Fire(ActivityStartEventArg{});
}

void ActivityManager::EndDuePeriods()
{
    std::vector<ActivityType> ended; // twice, when its time is over and its country is closed
    // This pass only collects, since erasing an entry would invalidate the walk over the map. A
    // period that is over but not finished by the player stays current, and its event fires again
    // at each check.
    for(const auto &[type, window] : currentPeriods)
        for(const bool over : {TimeComponent::Ts() > window.EndTime, !IsRegionOpen(type)})
            if(over && (Rules(type)->autoFinish || window.ManualFinished))
                ended.push_back(type);
            else if(over)
                GameEntry::Event().Fire(ManualFinishedActivityEndEventArg{type});
    for(const ActivityType type : ended)
    {
        // Only kinds finished by hand can have a successor here. If such a kind is in the list
        // twice, the first pass installs the successor and the second leaves it alone, because its
        // ManualFinished is still false.
        const auto next = waitingPeriods.find(type);
        if(next != waitingPeriods.end())
        {
            Log::Debug("Activity:[{0}] Is Start New", ToName(type));
            currentPeriods[type] = next->second;
            waitingPeriods.erase(next);
            GameEntry::Event().Fire(OpenActivityEventArg{type});
        }
        else if(const auto window = currentPeriods.find(type);
                window != currentPeriods.end() && (Rules(type)->autoFinish || window->second.ManualFinished))
        {
            Log::Debug(Rules(type)->autoFinish ? "Activity:[{0}] Is finished" : "Activity:[{0}] Is Finished", ToName(type));
            currentPeriods.erase(window);
        }
        GameEntry::Event().Fire(ActivityEndEventArg{type});
    }
    if(!ended.empty())
        SaveData();
}

bool ActivityManager::ManualFinishActivity(ActivityType type)
{
    if(const auto current = currentPeriods.find(type); current != currentPeriods.end())
    {
        // The period is marked, not erased. Until its time is over it stays in the map, where
        // Current() hides it and OpenDuePeriods recognizes its start and does not open it again.
        current->second.ManualFinished = true;
        SaveData();
        Log::Debug("Activity:[{0}] Is finished", ToName(type));
    }
    // Must be read before EndDuePeriods, which removes the waiting entry when it starts the next
    // period.
    const bool next = waitingPeriods.contains(type);
    EndDuePeriods();
    return next;
}

// ---- answers ----

ActivityManager::Windows ActivityManager::CurrentActivityTimeInfo() const
{
    Windows current = currentPeriods;
    std::erase_if(current, [](const auto &entry) { return entry.second.ManualFinished; });
    return current;
}

const ActivityTimeInfo *ActivityManager::Current(ActivityType type) const
{
    const auto current = currentPeriods.find(type);
    return current == currentPeriods.end() || current->second.ManualFinished ? nullptr : &current->second;
}

const ActivityUnlockInfo *ActivityManager::Rules(ActivityType type) const
{
    const auto row = unlockInfo.find(type);
    return row == unlockInfo.end() ? nullptr : row->second;
}

bool ActivityManager::IsRegionOpen(ActivityType type) const
{
    const ActivityUnlockInfo *rules = Rules(type);
    // A kind without a table row counts as closed in every country.
    return rules && IsAdmitted(GameEntry::DataManager().RegionData.CurRegionCode, rules->closeCountry, rules->openCountry);
}

static int PlayerLevel() { return GameEntry::DataManager().LevelData.levelIndex; }

bool ActivityManager::IsPreviewLevelUnlocked(ActivityType type) const
{
    const ActivityUnlockInfo *rules = Rules(type);
    return rules && PlayerLevel() >= rules->LevelPreview;
}

int ActivityManager::GetActivityUnlockLevel(ActivityType type) const { return GameEntry::ConfigManager().GetActivityUnlockLevel(type); }
bool ActivityManager::IsLevelUnlocked(ActivityType type) const { return PlayerLevel() >= GetActivityUnlockLevel(type); }
bool ActivityManager::IsAtLevelUnlocked(ActivityType type) const { return PlayerLevel() == GetActivityUnlockLevel(type); }

int ActivityManager::GetActivityCreateDays(ActivityType type) const
{
    const ActivityUnlockInfo *rules = Rules(type);
    return rules ? rules->dataLife : 0;
}

bool ActivityManager::IsCreateDaysReached(ActivityType type) const
{
    const std::int64_t days = GetActivityCreateDays(type);
    // An age of 0 or less means no minimum. Otherwise the account must be older than the limit:
    // with 3 days, one that is exactly 3 days old does not qualify yet.
    return days <= 0 || days * TimeComponent::day < TimeComponent::Ts() - GameEntry::DataManager().AnalysisData.GetCreateTime();
}

StreakLeavelType ActivityManager::GetStreakLeaveType()
{
    const bool climb = ActivityBase::Ask<StreakTowerRole>().LosesClimbOnLeaving();
    const bool rank = ActivityBase::Ask<StreakRankRole>().LosesStreakOnLeaving();
    // The two answers are the bits of the enum: losing only the rank streak gives 0 + 2 =
    // StreakRank, losing both gives 1 + 2 = StreakClimbNRank. Without such an activity the role's
    // default answers.
    return StreakLeavelType(int(climb) + 2 * int(rank));
}
