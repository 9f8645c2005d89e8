/*
 * Runs two endless chest ladders, one filled by levels and one by stars, on a common base. A Kind
 * holds what differs in constants, and virtual methods supply the table, the record and the amount
 * earned. A finished level goes into the kind's tally; AddProgress later turns the amount into
 * full chests, and ToNextLevel pays the reward and moves on. Lookups read the steps map, so Load
 * fills it before it restores or repairs progress.
 */
#include "activities/chests/ActivityLoopChest.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/ClassifyData.h"
#include "data/player/GameConfigData.h"
#include "data/player/RewardAdInfo.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_LevelChestInfo.h"
#include "data/tables/Activity_StarChestInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/analytics/AnalysisHelper.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityLevelChest = Record("ActivityLevelChest");
inline constexpr Text ActivityStarChest = Record("ActivityStarChest");
}

static const RegisterActivity<ActivityLevelChest> levelChestActivity(LoadOrder::LevelChest);
static const RegisterActivity<ActivityStarChest> starChestActivity(LoadOrder::StarChest);

void ActivityLoopChest::Load()
{
    steps = ReadSteps();
    if(!Read())
        InitInfo();
    ActivityComplete = steps.Empty(); // then it is hidden, and keeps its progress for a later table
    // CheckInfo would destroy the progress on an empty table: it would move the player to chest 1
    // and cut the progress to a target of 0.
    if(!ActivityComplete)
        CheckInfo();
    GameEntry::Event().Subscribe(*this, &ActivityLoopChest::OnLevelComplete);

    AsyncPlayerData &saved = GameEntry::NetManager().User().Saved;
    const std::string name = kind.server;
    // The server keys are the prefix plus a suffix, such as StarChestID and StarChestProgress.
    // They are stored apart, so each setter passes the other value along unchanged.
    // SetCurrentProgress also raises too small values and saves locally.
    saved.Add(
        name + "ID", [this] { return CurrentChestID; }, [this](int id) { SetCurrentProgress(id, CurrentProgress); });
    saved.Add(
        name + "Progress", [this] { return CurrentProgress; }, [this](int progress) { SetCurrentProgress(CurrentChestID, progress); });
}

void ActivityLoopChest::InitInfo() { SetCurrentProgress(steps.Empty() ? 1 : steps.begin()->first, 0); }

// Repairs a chest that has left the table, and progress that cannot be real.
void ActivityLoopChest::CheckInfo()
{
    // The chest is repaired first, because the progress is then measured against the target of the
    // new chest.
    if(!steps.Contains(CurrentChestID))
        SetCurrentProgress(steps.Contains(kind.loopStart) ? kind.loopStart : 1, CurrentProgress);
    // Up to about twice the target is accepted. With a target of 10, 21 stays because 21 / 2 is
    // 10, while 22 is cut to 10. Halving the progress avoids an overflow that doubling the target
    // could cause.
    if(const int target = GetMaxCntByID(CurrentChestID); CurrentProgress < 0 || CurrentProgress / 2 > target)
        SetCurrentProgress(CurrentChestID, CurrentProgress < 0 ? 0 : target);
}

// Tries the id itself, then its place in the loop, then falls back to the last step. The reference
// points into steps, so it must not be kept across a reload of that map.
const ActivityLoopChest::Step &ActivityLoopChest::GetStep(int id) const
{
    if(const Step *step = steps.Find(id))
        return *step;
    if(const Step *step = steps.Find(GameUtils::GetLoopRealID(id, kind.loopStart, int(steps.Size()))))
        return *step;
    // Its target of 0 means a chest that cannot fill: the loops in ActivityProgress stop at a
    // target that is not positive.
    static const Step none;
    Log::Warning("{0}：无效的id", kind.name);
    return steps.Empty() ? none : (steps.end() - 1)->second;
}

void ActivityLoopChest::OnLevelComplete(const LevelCompleteEventArg &level) { Earn(kind.tally, EarnedBy(level.gameWinData)); }

// Asks what the untaken tally would do without changing anything. Progress 8 of 10 with 3 in the
// tally gives at least one full chest.
bool ActivityLoopChest::NeedReturnToMainMenu() const { return GetLevelUpCount(GameEntry::DataManager().RewardGetData.*kind.tally) > 0; }

void ActivityLoopChest::AddProgress(int count)
{
    if(ActivityCanShow())
        ActivityProgress::AddProgress(count);
}

void ActivityLoopChest::ToNextLevel()
{
    // The reward is looked up before the id moves on. With ids 1 to 5 and a loop start of 3, chest
    // 5 would be followed by chest 3.
    GameEntry::DataManager().AddRewardSet(GetRewardIDByID(CurrentChestID), kind.name, int(kind.type));
    CurrentChestID = GetNextAvailID(CurrentChestID);
}

// The two tables name their target column differently, so the caller passes a pointer to the
// member to read.
template <class Row> static OrderedMap<int, ActivityLoopChest::Step> ReadTable(const ConfigTable<Row> &table, int Row::*target)
{
    OrderedMap<int, ActivityLoopChest::Step> steps;
    for(const auto &[id, row] : *table)
        steps[id] = {row.*target, row.RewardSetID};
    return steps;
}

// ---- levels ----

static constexpr ActivityLoopChest::Kind levelChest = {.type = ActivityType::LevelChect,
                                                       .setting = PlayerSettingEnum::ActivityLevelChest,
                                                       .tally = &RewardGetData::LevelChestCnt,
                                                       .loopStart = GameConfig::LevelChestLoopStartID,
                                                       .name = "等级宝箱",
                                                       .server = "LevelChest"};

// The base keeps a reference to the kind, not a copy, so the kind has to live as long as the
// activity. The static constants do.
ActivityLevelChest::ActivityLevelChest() : ActivityLoopChest(levelChest) {}
void ActivityLevelChest::SaveToLocal() const { SaveJson(levelChest.setting, *this); }
bool ActivityLevelChest::Read() { return ReadJson(levelChest.setting, *this); }
bool ActivityLevelChest::ActivityCanShow() const
{
    return GameEntry::DataManager().ClassifyData.IsN(6) && ActivityLoopChest::ActivityCanShow();
}
OrderedMap<int, ActivityLoopChest::Step> ActivityLevelChest::ReadSteps() const
{
    return ReadTable(GameEntry::ConfigManager().activity_LevelChestInoDic, &Activity_LevelChestInfo::levelCnt);
}

// ---- stars ----

static constexpr ActivityLoopChest::Kind starChest = {.type = ActivityType::StarChest,
                                                      .setting = PlayerSettingEnum::ActivityStarChest,
                                                      .tally = &RewardGetData::StarChestCnt,
                                                      .loopStart = GameConfig::StarChestLoopStartID,
                                                      .name = "星星宝箱",
                                                      .server = "StarChest"};

ActivityStarChest::ActivityStarChest() : ActivityLoopChest(starChest) {}
// Saving is done in the final class so that SaveJson sees this type and its own Members, which add
// two fields to those of the base.
void ActivityStarChest::SaveToLocal() const { SaveJson(starChest.setting, *this); }
bool ActivityStarChest::Read() { return ReadJson(starChest.setting, *this); }
OrderedMap<int, ActivityLoopChest::Step> ActivityStarChest::ReadSteps() const
{
    return ReadTable(GameEntry::ConfigManager().activity_StarChestInoDic, &Activity_StarChestInfo::StarCnt);
}

int ActivityStarChest::EarnedBy(const GameWinData &win) const { return win.starCount; }

int ActivityStarChest::GetMaxCntByID(int id) const
{
    const int target = GetStep(id).target;
    // A table target of 20 with an extra of 10 gives 30 from chest 2 on, and 20 for chest 1. A
    // target of 0 stays 0, or the empty step would become a chest that can fill.
    return target > 0 && id > 1 && HaveSuccessStarReward ? target + StarChestAddTarget : target;
}

int ActivityStarChest::GetTotalStar() const
{
    // Adds the table targets of the chests below the current one, without the extra. With targets
    // 10, 20 and 30, chest 3 and progress 5 give 35.
    int stars = CurrentProgress;
    for(const auto &[id, step] : steps)
        if(id < CurrentChestID)
            stars += step.target;
    return stars;
}

void ActivityStarChest::AddProgress(int count)
{
    // The base makes the same check, but without this one the user property would be sent for a
    // hidden activity too.
    if(!ActivityCanShow())
        return;
    ActivityLoopChest::AddProgress(count);
    AnalysisHelper::ChangeUserProperties(1, "total_star", GetTotalStar());
}

void ActivityStarChest::ToNextLevel()
{
    ActivityLoopChest::ToNextLevel();
    // The extra is fixed when a chest begins and stored with the record, so a video that comes or
    // goes does not move the target of a half-filled chest. The loop in AddProgress asks for the
    // next target after this, and so already uses the new values.
    HaveSuccessStarReward = GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::GetMoreStars);
    StarChestAddTarget = GameEntry::DataManager().GameConfigData.StarChestAddTarget;
}
