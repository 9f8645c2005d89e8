/*
 * Runs a map of levels whose tries cost tickets. StartGame takes the price and remembers the
 * attempt, PassLevel turns that attempt into an unpaid chest and raises the level, and SendReward
 * or SendLateReward pays the chest out. Progress lives in the season's record, while unpaid chests
 * live in a setting of their own that is rewritten as a whole with each change. Tickets from main
 * levels wait in RewardGetData until TakeButtonProgress moves them into the record. PopWindow()
 * drops the attempt, so a win must be recorded before it is called.
 */
#include "activities/instance/ServerActivityInstance.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/Clamp.h"
#include "data/player/Countdown.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_InstanceAdmInfo.h"
#include "data/tables/Activity_InstanceLvlInfo.h"
#include "data/tables/InstanceLevel.h"
#include "engine/base/Log.h"
#include "frame/GameTypes.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>

static const RegisterActivity<ServerActivityInstance> activity(LoadOrder::Instance);

static constexpr int autoPopInterval = 1200; // seconds
// This key holds a list of chests. The one below holds a single chest, which Load moves into the
// list.
static constexpr PlayerSettingEnum::Text unpaidChestsKey{"InstanceUnpaidChests", PlayerSettingEnum::StringNew};
static constexpr PlayerSettingEnum::Text oldUnpaidChestKey{"InstanceUnpaidChest", PlayerSettingEnum::StringNew};

// A level without an entry gives T(): zero, a null pointer or a state with its flags down.
// operator[] would insert an entry and does not work on a const map.
template <class T> static T ValueOf(const std::map<int, T> &byLevel, int level)
{
    const auto entry = byLevel.find(level);
    return entry == byLevel.end() ? T() : entry->second;
}

// The chests that have been won and not been opened yet, the oldest first.
static std::vector<InstanceChest> UnpaidChests()
{
    // The caller gets a copy. A change to it counts only once SaveJson has written the whole list
    // back under the same key.
    std::vector<InstanceChest> chests;
    ReadJson(unpaidChestsKey, chests);
    return chests;
}

// Season and level together identify a chest, as every season counts its levels from 1. The id is
// captured by value, so the predicate does not depend on the lifetime of the string passed in.
static auto IsChest(const std::string &seasonId, int level)
{
    return [seasonId, level](const InstanceChest &chest) { return chest.seasonId == seasonId && chest.level == level; };
}

// Returns a copy of the set, so that a chest can carry its contents with it. A missing set gives
// an empty one with id 0, which Grant refuses.
static RewardSetInfo FindReward(const Activity_InstanceLvlInfo &level, bool isHard)
{
    const int id = isHard ? level.DifficultRewardSetID : level.NormalRewardSetID;
    const RewardSetInfo *reward = GameEntry::ConfigManager().rewardSetInfoDic->Find(id);
    return reward ? *reward : RewardSetInfo();
}

// ---- the record ----

void ActivityInstanceServerData::Clamp()
{
    // levelPassed comes first because the range of currentLevel is built on it, and that of
    // currentShowingLevel on currentLevel.
    ClampCount(levelPassed, TicketsCount);
    // With 4 levels passed this allows 4, if that was the last level, or 5. With none passed it
    // allows only 1. The table is not consulted here; OnUpdateActivity does that.
    currentLevel = std::clamp(currentLevel, std::max(levelPassed, 1), levelPassed + 1);
    currentShowingLevel = std::clamp(currentShowingLevel, 1, currentLevel);
    for(auto &[level, tries] : TryTimesByLevel)
        ClampCount(tries);
    for(auto &[level, difficulty] : TryDifficultyByLevel)
        difficulty = difficulty != 0;
}

// Older versions kept a single chest, by the number of a reward set that may hold something else today. All seasons pay the same for a
// level.
void ServerActivityInstance::Load()
{
    InstanceChest old;
    if(!ReadJson(oldUnpaidChestKey, old))
        return;
    // The contents are looked up by level alone, in the rows of every group. If no row has the
    // level, the reward stays as it was read.
    for(const auto &[id, row] : *GameEntry::ConfigManager().Activity_InstanceLevelInfoDic)
        if(row.Level == old.level)
            old.reward = FindReward(row, old.isHard);
    std::vector<InstanceChest> unpaid = UnpaidChests();
    // The list runs from the oldest to the newest, so the old chest goes to the front. The list is
    // saved before the old key is deleted; in the other order, a stop between the two steps would
    // lose the chest.
    unpaid.insert(unpaid.begin(), old);
    SaveJson(unpaidChestsKey, unpaid);
    GameEntry::PlayerSettingComponent().DeleteSetting(oldUnpaidChestKey);
}

const PlayerSetting<std::string> &ServerActivityInstance::SaveKey() const { return PlayerSettingEnum::ServerActivityInstance; }

void ServerActivityInstance::MergeOldData()
{
    TakeOldSave<ActivityInstanceData>(PlayerSettingEnum::ActivityInstance, "ActivityInstance's");
}

// ---- opening and ending ----

bool ServerActivityInstance::ActivityCanInit() const
{
    // The base class is asked first, so the warning appears only for a season that could otherwise
    // start.
    if(!ServerActivity::ActivityCanInit())
        return false;
    if(!ActivityDataLegal())
        Log::Warning("大副本：无效的分组信息");
    return ActivityDataLegal();
}

bool ServerActivityInstance::ActivityCanShow() const { return ServerActivity::ActivityCanShow() && ActivityDataLegal(); }
ActivityFace ServerActivityInstance::Face() const
{
    return {.endTime = GetActivityEndTime(), .ready = ActivityCanOpen() && IsTicketsEnough()};
}

// The first try is a gift. Tickets that were won in the last season and not brought home yet are added at the next return home.
void ServerActivityInstance::OnOpenActivity()
{
    // The cast limits the reset to the progress fields. The ActivityData part, which holds the
    // season's id and group, must survive, since the ticket price below is looked up by that
    // group.
    static_cast<ActivityInstanceData &>(Data()) = {};
    Data().opening = true;
    // Must follow the reset: the price is then that of level 1 with no tries, its Admission1.
    Data().TicketsCount = GetTicketsNeed();
}

// An update may have changed the table in the middle of a season.
void ServerActivityInstance::OnUpdateActivity()
{
    // With no rows LevelCount is 0, and the limits below would wipe the player's progress.
    if(!ActivityDataLegal())
        return;
    auto &season = Data();
    // With 5 levels passed, a table that grows from 5 to 8 moves currentLevel from 5 to 6. If it
    // shrinks to 3, both numbers become 3, and Clamp then pulls the level shown on the map back as
    // well.
    season.levelPassed = std::min(season.levelPassed, LevelCount());
    season.currentLevel = std::min(season.levelPassed + 1, LevelCount());
    season.Clamp();
}

// Chests that were won are paid after the season's end, too, but this record may have missed that.
void ServerActivityInstance::OnResumeActivity()
{
    const std::vector<InstanceChest> unpaid = UnpaidChests();
    // PassLevel saves a chest before it raises levelPassed, and Grant removes it when paying. A
    // passed level without a waiting chest has therefore been paid.
    for(int level = 1; level <= LevelPassed(); ++level)
        if(std::ranges::none_of(unpaid, IsChest(CurActivityID(), level)))
            Data().UIStateInfoDic[level].RewardSended = true;
}

// ---- the season's levels ----

std::map<int, const Activity_InstanceLvlInfo *> ServerActivityInstance::CurGroupLevelInfo() const
{
    // Built anew from the whole table by each call, with pointers into that table. If two rows
    // share a level, emplace keeps the first. LevelCount is the size of this map, so a group's
    // levels must run from 1 without gaps.
    std::map<int, const Activity_InstanceLvlInfo *> levels;
    for(const auto &[id, row] : *GameEntry::ConfigManager().Activity_InstanceLevelInfoDic)
        if(row.GroupID == CurGroupID())
            levels.emplace(row.Level, &row);
    return levels;
}

const Activity_InstanceLvlInfo &ServerActivityInstance::GetLevelInfo(int level) const
{
    // Static, so that the returned reference stays valid after the call. The map below is a
    // temporary, but its pointers lead to rows of the table.
    static const Activity_InstanceLvlInfo none;
    const Activity_InstanceLvlInfo *row = ValueOf(CurGroupLevelInfo(), level);
    return row ? *row : none;
}

std::string ServerActivityInstance::GetLimitTimeStr() const
{
    return TimeComponent::GetTimeStringLimitTime(double(std::max<std::int64_t>(GetActivityEndTime() - TimeComponent::Ts(), 0)));
}

InstanceListItemInfoData ServerActivityInstance::GetUIState(int level) const { return ValueOf(UIStateInfoDic(), level); }

bool ServerActivityInstance::IsActivityComplete() const
{
    // After the last win CurrentLevel stays where it is, so these are the flags of the last level
    // once IsAllPassed holds.
    const InstanceListItemInfoData last = GetUIState(CurrentLevel());
    return IsAllPassed() && last.CloudOpened && last.DecoShowed && last.RewardSended;
}

// ---- tickets ----

int ServerActivityInstance::GetTicketCntByLevelHard(int levelHard)
{
    // Only the first row is used, and an empty table has none to read. A levelHard of 1 or 2 picks
    // the harder counts; every other value counts as normal.
    const auto &table = *GameEntry::ConfigManager().Activity_InstanceAdmissionInfoDic;
    if(table.Size() == 0)
        return 0;
    const Activity_InstanceAdmInfo &row = table.begin()->second;
    return levelHard == 1 ? row.DifficultAdmCnt : levelHard == 2 ? row.VeryDifficultAdmCnt : row.NormalAdmCnt;
}

int ServerActivityInstance::GetTicketsAtStake(int levelHard) const
{
    return ActivityCanOpen() && !IsActivityComplete() ? GetTicketCntByLevelHard(levelHard) : 0;
}

// Asked after the win has raised the player's level. The win that unlocks the fair earns nothing.
int ServerActivityInstance::InstanceTickets(int levelHard) const { return IsAtLevelUnlocked() ? 0 : GetTicketsAtStake(levelHard); }

// The tickets are not added to the record here. They wait in RewardGetData, so that the button can
// show the gain when TakeButtonProgress collects them.
void ServerActivityInstance::OnLevelComplete(const GameWinData &win)
{
    GameEntry::DataManager().RewardGetData.Add(&RewardGetData::InstanceTicketsCnt, InstanceTickets(win.levelHard));
}

ButtonProgress ServerActivityInstance::TakeButtonProgress()
{
    RewardGetData &earned = GameEntry::DataManager().RewardGetData;
    const int tickets = earned.InstanceTicketsCnt;
    // If the activity cannot show now, the tickets are left waiting for a later call.
    if(tickets <= 0 || !ActivityCanShow())
        return {};
    // The waiting count is cleared before the tickets are added, so they cannot be collected
    // twice. New tickets also allow one more automatic pop-up.
    earned.Set(&RewardGetData::InstanceTicketsCnt, 0);
    HasAutoPop = false;
    AddTickets(tickets);
    return {.count = tickets};
}

void ServerActivityInstance::AddTickets(int count)
{
    const int held = Data().TicketsCount;
    // Spending stops at zero: 3 held and a count of -5 leave 0.
    Set(Data().TicketsCount, count < 0 ? std::max(held + count, 0) : AddUp(held, count));
}

// `tries` counts the tries already paid for: 0 gives Admission1, 1 gives Admission2, and 2 or more
// give Admission3.
int ServerActivityInstance::GetTicketsNeedByLevelAndTryTimes(int level, int tries) const
{
    const Activity_InstanceLvlInfo &row = GetLevelInfo(level);
    return tries < 1 ? row.Admission1 : tries == 1 ? row.Admission2 : row.Admission3;
}

// ---- playing a level ----

int ServerActivityInstance::GetTryTimes(int level) const { return ValueOf(CurTryTimesByLevel(), level); }
int ServerActivityInstance::GetLevelTryDifficulty(int level) const { return ValueOf(CurTryDifficultyByLevel(), level); }

std::optional<int> ServerActivityInstance::StartGame(int difficulty)
{
    // Every check that can refuse comes before the first change to the record, so a refusal costs
    // nothing.
    if(!ActivityCanOpen() || IsAllPassed() || !IsTicketsEnough())
        return {};
    const bool isHard = difficulty != 0;
    const int levelId = isHard ? CurLvlInfo().DifficultLevelID : CurLvlInfo().NormalLevelID;
    if(!GameEntry::ConfigManager().InstanceLevelDic->Find(levelId))
    {
        Log::Error("InstanceLevel has no row {0}", levelId);
        return {};
    }

    // The price must be read before AddTryTimes. After a first try GetTicketsNeed already gives
    // Admission2, although Admission1 was paid.
    const int tickets = GetTicketsNeed();
    AddTickets(-tickets);
    AddTryTimes();
    SetTryDifficulty(isHard);
    const Try paid = {.activityId = CurActivityID(), .difficulty = isHard, .tickets = tickets};
    // ChestOf picks the normal or hard reward by the recorded difficulty, so SetTryDifficulty has
    // to run first. Fixing the chest now keeps its season and contents, even if another season has
    // begun by the time of the win.
    attempt = Attempt{paid, ChestOf(CurrentLevel())};
    return levelId;
}

void ServerActivityInstance::TraceStart() const
{
    // The counter already includes the try under way, hence the 1 taken off: a third try reports 2
    // failures. The ticket count is what is left after paying.
    const Try paid = GetCurrentTry();
    AnalysisHelper::TraceEventWithData("newinstance_start", {{"tickets_use", paid.tickets},
                                                             {"faild_number", GetTryTimes(CurrentLevel()) - 1},
                                                             {"dungeon_level", CurrentLevel()},
                                                             {"dungeon_theme", CurActivityID()},
                                                             {"dungeon_type", paid.difficulty ? "困难" : "普通"},
                                                             {"tickets_number", Data().TicketsCount}});
}

void ServerActivityInstance::CancelTry()
{
    if(!attempt)
        return;
    // Gives back the amount that was paid; GetTicketsNeed would now give the price of the next
    // try. Dropping the attempt at the end makes a second call do nothing.
    AddTickets(attempt->paid.tickets);
    Set(Data().TryTimesByLevel[CurrentLevel()], std::max(GetTryTimes(CurrentLevel()) - 1, 0));
    attempt.reset();
}

void ServerActivityInstance::PassLevel()
{
    const InstanceChest chest = attempt ? attempt->chest : ChestOf(CurrentLevel());
    const bool isThisSeason = chest.seasonId == CurActivityID();
    // A win reported twice stops here: once level 4 is passed, another chest for level 4 is not
    // added.
    if(isThisSeason && chest.level <= LevelPassed())
        return;
    // The chest is saved before the level is raised. In the other order, a stop in between would
    // leave a passed level without a chest, which OnResumeActivity takes as paid.
    std::vector<InstanceChest> unpaid = UnpaidChests();
    unpaid.push_back(chest);
    SaveJson(unpaidChestsKey, unpaid);
    // A win from a replaced season keeps its chest but must not move the new season forward.
    if(!isThisSeason)
        return;
    // levelPassed is set first, while CurrentLevel still names the level just won. With 10 levels,
    // winning the tenth leaves both at 10. The Set below saves both fields.
    Data().levelPassed = CurrentLevel();
    Set(Data().currentLevel, std::min(CurrentLevel() + 1, LevelCount()));
}

// ---- chests ----

// The one that was won, or the one that the level promises.
InstanceChest ServerActivityInstance::ChestOf(int level) const
{
    const std::vector<InstanceChest> unpaid = UnpaidChests();
    const auto won = std::ranges::find_if(unpaid, IsChest(CurActivityID(), level));
    // A waiting chest without a reward is passed over and built again below, so it gets its
    // contents once the table has them.
    if(won != unpaid.end() && won->reward.id != 0)
        return *won;
    const bool isHard = GetLevelTryDifficulty(level) != 0;
    return {CurActivityID(), GetActivityEndTime(), level, isHard, FindReward(GetLevelInfo(level), isHard)};
}

// A chest whose reward set is missing stays unpaid until the table is mended.
bool ServerActivityInstance::Grant(const InstanceChest &chest)
{
    if(chest.reward.id == 0)
    {
        Log::Error("大副本：找不到奖励组合ID");
        return false;
    }
    // The chest leaves the list before its contents are handed out, so a stop in between cannot
    // lead to a second payment.
    std::vector<InstanceChest> unpaid = UnpaidChests();
    std::erase_if(unpaid, IsChest(chest.seasonId, chest.level));
    SaveJson(unpaidChestsKey, unpaid);
    // A chest of an earlier season must not mark the level of the same number in the current one.
    if(chest.seasonId == CurActivityID())
        Data().UIStateInfoDic[chest.level].RewardSended = true;
    GameEntry::DataManager().AddProp(chest.reward, "大副本", int(GetActivityType()));
    SaveToServer();
    return true;
}

std::optional<InstanceChest> ServerActivityInstance::SendReward(int level)
{
    const InstanceChest chest = ChestOf(level);
    // Grant stands last because || stops at the first true condition: a level that is not passed
    // or already paid changes nothing.
    if(level > LevelPassed() || GetUIState(level).RewardSended || !Grant(chest))
        return {};
    return chest;
}

std::optional<InstanceChest> ServerActivityInstance::LateChest() const
{
    for(const InstanceChest &chest : UnpaidChests())
    {
        // While Head() holds, a chest is late if it belongs to another season or the record is
        // finished. Otherwise only its own finishTime can tell: one that ends at 1000 is late from
        // 1001 on.
        const bool isLate = Head() ? chest.seasonId != CurActivityID() || Data().finished : chest.finishTime < TimeComponent::Ts();
        // Chests without a reward are skipped, so that one of them cannot hold up those behind it.
        if(isLate && chest.reward.id != 0)
            return chest;
    }
    return {};
}

std::optional<InstanceChest> ServerActivityInstance::SendLateReward()
{
    const std::optional<InstanceChest> chest = LateChest();
    // The result needs no check: Grant refuses only a reward with id 0, and LateChest never
    // returns one.
    if(chest)
        Grant(*chest);
    return chest;
}

// ---- windows ----

bool ServerActivityInstance::SelectOpenUI()
{
    if(ActivityCanOpen())
        PopWindow("主动点击");
    else
        GameEntry::UIManager().OpenUI(UISortingOrder::ActInsStartWin_UIView); // as a preview
    return true;
}

void ServerActivityInstance::PopWindow(const std::string &reason)
{
    // Counts for windows the player opened as well, so CanAutoPop stays false until more tickets
    // are collected.
    HasAutoPop = true;
    if(Data().HasAutoPopStartWindow)
        GameEntry::UIManager().OpenUI(UISortingOrder::ActivityInstanceUI_UIView, reason);
    else
        GameEntry::UIManager().OpenUI(UISortingOrder::ActInsStartWin_UIView);
}

// If the season ended during the level, the player returns home instead, where the pop-up queue pays the chest.
void ServerActivityInstance::PopWindow()
{
    // Must be worked out before the reset, which discards the season that the level was started
    // in.
    const bool isThisSeason = attempt && attempt->chest.seasonId == CurActivityID();
    attempt.reset();
    if(isThisSeason && ActivityCanOpen())
        PopWindow("");
}

bool ServerActivityInstance::IsUIPoping() const
{
    const UIManager &screens = GameEntry::UIManager();
    return screens.GetShowingUI(UISortingOrder::ActivityInstanceUI_UIView) || screens.GetShowingUI(UISortingOrder::ActInsStartWin_UIView);
}

bool ServerActivityInstance::CanAutoPop() const
{
    // Both conditions are needed: no window since tickets were last added, and a pause since the
    // time that SetAutoPopCD recorded.
    return !HasAutoPop && HasPassed(autoPopInterval, Data().LastAutoPopTime, TimeComponent::Ts());
}
void ServerActivityInstance::SetAutoPopCD() { Set<std::int64_t>(Data().LastAutoPopTime, TimeComponent::Ts()); }
