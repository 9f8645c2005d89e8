/*
 * Keeps the progress of one dungeon period and decides what is due: the next level, a chest, a
 * greeting, the survey or the farewell. PassedLevel sets a flag in the real progress, and
 * SnycCurentToShowing later copies it to the progress that the map has shown; the difference
 * between the two drives the animation. Chests depend on the real flags and on the list of levels
 * already rewarded. The level range and the chests come from the DungeonInfo row of the period,
 * and without that row there are no levels and the activity is hidden.
 */
#include "activities/dungeon/ActivityDungeon.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ResBundleEnum.h"
#include "frame/TimeComponent.h"
#include <algorithm>
#include <cstdio>

static const RegisterActivity<ActivityDungeon> activity(LoadOrder::Dungeon);

static constexpr int farewellTime = 5 * TimeComponent::day; // after the period's end
static constexpr int surveyAfterLevels = 5;

// An index outside the list gives 0, so the -1 of GetRewardIndex and a table column that is too
// short need no check by the callers.
static int At(const std::vector<int> &values, int index)
{
    return index >= 0 && index < std::ssize(values) ? values[std::size_t(index)] : 0;
}

static std::string DeviceTimeText()
{
    const DateTime now = TimeComponent::GetDateTime(TimeComponent::GetUnixTimeStamp());
    char text[80];
    std::snprintf(text, sizeof text, "%02d/%02d/%04d %02d:%02d:%02d", now.day, now.month, now.year, now.hour, now.minute, now.second);
    return text;
}

// ---- the record ----

void ActivityDungeonServerData::Clamp()
{
    const int levels = int(currentLevelPassed.size());
    // Both lists must have the same length, and a level cannot be shown as passed before it is.
    // With real flags 1,0,0, shown flags 1,1 become 1,0,0.
    showingLevelPassed.resize(currentLevelPassed.size());
    for(std::size_t i = 0; i < currentLevelPassed.size(); ++i)
        showingLevelPassed[i] = showingLevelPassed[i] && currentLevelPassed[i];
    std::erase_if(rewardedLevels, [levels](int level) { return level < 1 || level > levels; });
    // The inner max keeps the upper bound at 0 when there are no levels, since clamp needs its
    // bounds in order.
    currentSelectLevelIndex = std::clamp(currentSelectLevelIndex, 0, std::max(0, levels - 1));
}

const PlayerSetting<std::string> &ActivityDungeon::SaveKey() const { return PlayerSettingEnum::ServerActivityDungeon; }

void ActivityDungeon::MergeOldData()
{
    OldActivityDungeonData old;
    // ReadJson has to run before the comparison because it fills the old record. Progress from
    // another dungeon is not taken over.
    if(!IsInCalendar() || !ReadJson(PlayerSettingEnum::ActivityDungeon, old) || old.dungeonInfoId != dungeonInfoId())
        return;
    // The cast limits the assignment to the progress, so the period's own ActivityData members
    // stay as they are.
    static_cast<DungeonProgress &>(Data()) = old;
    KeepOldSave(PlayerSettingEnum::ActivityDungeon);
}

void ActivityDungeon::OnOpenActivity()
{
    ActivityDungeonServerData &data = Data();
    data.isSayGoodBye = false;
    data.isFirstIn = true;
    // A date in the year 1 differs from today's, so the next IsPassDay returns true.
    data.lastPopUiDay = "01/01/0001 00:00:00";
    if(LevelsInTable() == 0)
        return Log::Debug("副本配表内没配当前活动开启日期");
    Log::Debug("副本初始化");
    ResetLevels();
    GameEntry::DataManager().AnalysisData.SaveTotalDungeonOpenNum();
    data.opening = true;
    SaveToServer();
}

// A table that gives the dungeon another number of levels restarts the chain.
void ActivityDungeon::OnUpdateActivity()
{
    // A missing table row must not wipe the progress, hence the test for 0. Only the number of
    // levels is compared: other level ids in a range of the same length keep the flags.
    if(!Data().opening || LevelsInTable() == 0 || LevelsInTable() == GetLevelCount())
        return;
    ResetLevels();
    SaveToServer();
}

void ActivityDungeon::OnResumeActivity() { Data().isSayGoodBye = false; }

void ActivityDungeon::ResetLevels()
{
    Data().currentLevelPassed.assign(std::size_t(LevelsInTable()), false);
    Data().showingLevelPassed = Data().currentLevelPassed;
    Data().rewardedLevels.clear();
}

// ---- the period ----

const DungeonInfo &ActivityDungeon::GetCurentDungeonInfo() const
{
    // The caller gets a reference, so the empty row has to outlive the call.
    static const DungeonInfo none;
    const DungeonInfo *row = GameEntry::ConfigManager().dungeonInfoDic->Find(dungeonInfoId());
    return row ? *row : none;
}

int ActivityDungeon::LevelsInTable() const
{
    const DungeonInfo &info = GetCurentDungeonInfo();
    // Both ends belong to the range: 101 to 110 makes 10 levels. A reversed range gives 0.
    return info.id ? std::max(0, info.levelEndId - info.levelStartId + 1) : 0;
}

bool ActivityDungeon::ActivityCanShow() const { return ServerActivity::ActivityCanShow() && !IsDungeonTimeOver() && LevelsInTable() > 0; }
ActivityFace ActivityDungeon::Face() const { return {.endTime = GetActivityEndTime(), .theme = GetUiContorllerIndex()}; }

std::vector<ResBundleEnum> ActivityDungeon::NeedAssetList() const
{
    using enum ResBundleEnum;
    static constexpr ResBundleEnum skins[] = {GUIDungeonGreen, GUIDungeonAutumn, GUIDungeonHalloween, GUIDungeonChristmas};
    // Themes 2 to 5 match the skins 0 to 3. With any other theme the common bundle is enough.
    if(const int theme = GetLookType(); theme >= 2 && theme <= 5)
        return {GUIDungeon, skins[theme - 2]};
    return {GUIDungeon};
}

DungeonHost::Season ActivityDungeon::GetSeason() const
{
    return {.dungeonName = GetDungeonName(),
            .lookType = GetLookType(),
            .lookSmallType = GetLookSmallType(),
            .costHeart = Data().costHeart,
            .showAD = Data().showAd,
            .isTimeOver = IsDungeonTimeOver()};
}

// The table counts from 1 and the controller from 0. Values outside the range go to the nearest
// end: 0 gives 0, and 7 gives 4.
int ActivityDungeon::GetUiContorllerIndex() const { return std::clamp(GetLookType() - 1, 0, 4); }
int ActivityDungeon::GetSmallUiContorllerIndex() const { return std::clamp(GetLookSmallType() - 1, 0, 4); }

std::int64_t ActivityDungeon::GetActivityRemainTime() const
{
    return IsDungeonTimeOver() ? 0 : std::max<std::int64_t>(0, GetActivityEndTime() - TimeComponent::Ts());
}

// ---- levels ----

const PassedFlags &ActivityDungeon::Flags(RecordType recordType) const
{
    return recordType == RecordType::current ? Data().currentLevelPassed : Data().showingLevelPassed;
}

static std::vector<int> IndexesOf(const PassedFlags &flags, bool value)
{
    std::vector<int> indexes;
    for(std::size_t i = 0; i < flags.size(); ++i)
        if(flags[i] == value)
            indexes.push_back(int(i));
    return indexes;
}

int ActivityDungeon::GetPassedLevelNum() const { return int(GetRecorePassedIndex(RecordType::current).size()); }
std::vector<int> ActivityDungeon::GetRecorePassedIndex(RecordType recordType) const { return IndexesOf(Flags(recordType), true); }

std::vector<int> ActivityDungeon::GetRecoreUnPassedIndex(RecordType recordType) const
{
    std::vector<int> open = IndexesOf(Flags(recordType), false);
    // When all levels are passed the current index is -1, which is not in the list, so nothing is
    // erased.
    std::erase(open, GetRecoreCurentIndex(recordType));
    return open;
}

int ActivityDungeon::GetRecoreCurentIndex(RecordType recordType) const
{
    const PassedFlags &flags = Flags(recordType);
    const auto first = std::find(flags.begin(), flags.end(), false);
    return first == flags.end() ? -1 : int(first - flags.begin());
}

// The range comes from the table, not from the saved flags. With levelStartId 101, index 2 gives
// 103, and an index outside the range gives 0.
int ActivityDungeon::GetLevelIdByIndex(int index) const
{
    return index >= 0 && index < LevelsInTable() ? GetCurentDungeonInfo().levelStartId + index : 0;
}

// Passes the first open level, whatever currentSelectLevelIndex says, which keeps the chain in
// order. Once all levels are passed, it does nothing.
void ActivityDungeon::PassedLevel()
{
    const int index = GetRecoreCurentIndex();
    if(index < 0)
        return;
    Data().currentLevelPassed[std::size_t(index)] = true;
    SaveToServer();
    // The flag is set before the event goes out, so a listener that asks for the progress gets the
    // new one.
    GameEntry::Event().FireNow(DungeonLevelCompleteEventArg{Data().costHeart});
    GameEntry::DataManager().AnalysisData.SaveTotalDungeonPassedLevelNum();
}

void ActivityDungeon::SnycCurentToShowing()
{
    Data().showingLevelPassed = Data().currentLevelPassed;
    SaveToServer();
}

// ---- chests ----

int ActivityDungeon::GetRewardCount() const { return int(GetCurentDungeonInfo().rewardLevel.size()); }

bool ActivityDungeon::IsRewarded(int index) const
{
    // Chests are matched by level number, not by their own index, so two chests on one level would
    // count as opened together.
    return std::ranges::count(Data().rewardedLevels, At(GetCurentDungeonInfo().rewardLevel, index)) > 0;
}

bool ActivityDungeon::IsGetAllReward() const
{
    for(int index = 0; index < GetRewardCount(); ++index)
        if(!IsRewarded(index))
            return false;
    return true;
}

int ActivityDungeon::GetRewardIndex() const
{
    for(int index = 0; index < GetRewardCount(); ++index)
    {
        const int level = At(GetCurentDungeonInfo().rewardLevel, index);
        // The level number is checked before it becomes an index. With rewardLevel 3, 6, 10 and
        // three levels passed, chest 0 is due; once it is recorded, chest 1 waits for flag 5.
        if(level >= 1 && level <= GetLevelCount() && Data().currentLevelPassed[std::size_t(level - 1)] && !IsRewarded(index))
            return index;
    }
    return -1;
}

int ActivityDungeon::GetRewardId(int index) const { return At(GetCurentDungeonInfo().rewardId, index < 0 ? GetRewardIndex() : index); }

int ActivityDungeon::GetRewardUiType(int index) const
{
    return At(GetCurentDungeonInfo().rewardUiType, index < 0 ? GetRewardIndex() : index);
}

void ActivityDungeon::RewardPlayer(bool grant)
{
    const int index = GetRewardIndex();
    if(index < 0)
        return;
    // Recording changes what GetRewardIndex returns, so the index taken above is used for the
    // reward id below. The chest is recorded and saved before the grant, so a repeated call cannot
    // pay it twice.
    Data().rewardedLevels.push_back(At(GetCurentDungeonInfo().rewardLevel, index));
    SaveToServer();
    if(!grant)
        return;
    const int rewardId = GetRewardId(index);
    Log::Debug("发放奖励{0}", rewardId);
    GameEntry::DataManager().AddRewardSet(rewardId, chestReason, int(GetActivityType()));
}

// ---- greetings and the survey ----

bool ActivityDungeon::IsPassDay()
{
    const std::string now = DeviceTimeText();
    // Only the date before the space is compared. Any other date counts as a new day, even an
    // earlier one after the clock was set back. A call that returns true uses up the day.
    if(Data().lastPopUiDay.starts_with(now.substr(0, now.find(' '))))
        return false;
    Data().lastPopUiDay = now;
    SaveToServer();
    return true;
}

void ActivityDungeon::SetFirstInOver()
{
    Data().isFirstIn = false;
    // The first visit counts as today's greeting, so IsPassDay stays false until the date changes.
    Data().lastPopUiDay = DeviceTimeText();
    SaveToServer();
}

void ActivityDungeon::SetSayGoodByeOver()
{
    Data().isSayGoodBye = true;
    SaveToServer();
}

// This is also true while the period still runs, because the difference is then negative. Four
// days after the end it is true, six days after it is false.
bool ActivityDungeon::IsInFarewellTime() const { return LevelsInTable() > 0 && TimeComponent::Ts() - GetActivityEndTime() <= farewellTime; }

bool ActivityDungeon::IsNeedPopFeedbackUI() const
{
    // The survey is due at exactly five passed levels. If it was not shown then, it waits until
    // all chests are handed out or the period has ended.
    return !Data().isAfterFiveLevelPopFeedbackUI &&
           (GetPassedLevelNum() == surveyAfterLevels || IsGetAllReward() || (IsDungeonTimeOver() && IsInFarewellTime()));
}

bool ActivityDungeon::IsNeedOnlyClosePopFeedbackUI() const
{
    // This case comes first, so it decides both during the period and after its end.
    if(IsGetAllReward() && !Data().isAfterAllLevelPopFeedbackUI)
        return false;
    return !IsDungeonTimeOver() || Data().isAfterFiveLevelPopFeedbackUI;
}
