#pragma once
#include "activities/core/LevelHosts.h"
#include "activities/core/ServerActivity.h"
#include "activities/dungeon/ActivityDungeonServerData.h"
#include "data/tables/DungeonInfo.h"

namespace PlayerSettingEnum
{
inline constexpr Text ServerActivityDungeon = Record("ServerActivityDungeon");
inline constexpr Text ActivityDungeon = Record("ActivityDungeon"); // older, read once
}

// A seasonal chain of special levels that are passed in order, with chests after some of them. The map hands a chest out when it shows the
// new progress. After the period's end the pop-up queue hands out what is left, says farewell and finishes the period.
// Indexes of levels and chests count from 0; DungeonInfo::rewardLevel and rewardedLevels count from 1.
class ActivityDungeon final : public ServerActivity<ActivityDungeonServerData>, public DungeonHost
{
public:
    enum class RecordType
    {
        current = 0, // the real progress
        showing = 1  // the progress that the map last showed
    };
    enum class DungeonUIOpenFrom
    {
        DungeonClickPop = 1,    // the home button
        DungeonStartPop = 2,    // the first greeting
        DungeonEveryDayPop = 3, // a later greeting
        DungeonRewardPop = 4,
        DungeonBackPop = 5 // back from a level
    };
    static constexpr const char *chestReason = "副本宝箱"; // for analytics

    ActivityType GetActivityType() const override { return ActivityType::ActivityDungeon; }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override;
    std::vector<ResBundleEnum> NeedAssetList() const override;
    void OnServerClosed() override { OnClientInit(); }

    // ---- the period ----

    int dungeonInfoId() const { return Data().activityClass; }
    const DungeonInfo &GetCurentDungeonInfo() const; // an empty row if the table has none
    Season GetSeason() const override;
    const std::string &GetDungeonName() const { return GetCurentDungeonInfo().dungeonName; }
    int GetLookType() const { return GetCurentDungeonInfo().lookTrueType; }  // the theme, 1 to 5
    int GetLookSmallType() const { return GetCurentDungeonInfo().lookType; } // picks the texts and the map's background, 1 to 5
    int GetUiContorllerIndex() const;
    int GetSmallUiContorllerIndex() const;
    bool IsAutoBuildUI() const { return GetCurentDungeonInfo().autoUI == 1; }
    bool IsDungeonLevelUnlock() const { return IsLevelUnlocked(); }
    bool IsDungeonTimeOver() const { return ActivityClosed || ActivityOutOfDate(); }
    std::int64_t GetActivityRemainTime() const;

    // ---- levels ----

    int GetLevelCount() const { return int(Data().currentLevelPassed.size()); }
    int GetPassedLevelNum() const;
    int GetRecoreCurentIndex(RecordType recordType) const; // the first level not passed; -1 if all are
    int GetRecoreCurentIndex() const override { return GetRecoreCurentIndex(RecordType::current); }
    std::vector<int> GetRecorePassedIndex(RecordType recordType) const;
    int GetLevelIdByIndex(int index) const override;
    void SetCurentPlayLevelIndex(int index) override { Data().currentSelectLevelIndex = index; }
    void PassedLevel() override;
    bool IsNeedAnimation() const { return Data().currentLevelPassed != Data().showingLevelPassed; }
    void SnycCurentToShowing();

    // ---- chests ----

    int GetRewardCount() const;
    bool IsRewarded(int index) const;
    bool IsGetAllReward() const;
    int GetRewardIndex() const; // the due chest: the first whose level is passed and that is still closed; -1 if there is none
    bool IsNeedReward() const { return GetRewardIndex() >= 0; }
    int GetRewardId(int index = -1) const; // a negative index means the due chest; 0 if there is no such chest
    int GetRewardUiType(int index = -1) const;
    void RewardPlayer(bool grant); // Records the due chest as handed out. Without `grant`, the caller grants it in the same frame.

    // ---- greetings and the survey ----

    bool IsPassDay(); // true once per day of the device's clock
    void SetFirstInOver();
    void SetSayGoodByeOver();
    bool IsNeedPopFeedbackUI() const;
    bool IsNeedOnlyClosePopFeedbackUI() const; // false if the map closes together with the survey

    // ---- windows (ActivityDungeonWindows.cpp) ----

    bool SelectOpenUI() override;
    void OpenUI();
    void OpenDungeonUI(DungeonUIOpenFrom dungeonUIOpenFrom);
    void OpenDungeonUI() override { OpenDungeonUI(DungeonUIOpenFrom::DungeonBackPop); }
    bool OpenPlayPopUI(int index) override;
    void OpenDungeonPopUI();
    void OpenDungeonPopUIFinishTip(); // opens the farewell, or skips it if it is too late for one
    void PopFeedbackUI();             // Opens the survey if it is due. Otherwise closes the windows of a period that is over.
    static bool IsDungeonUiOpened();
    static void CloseAllDungeonUI();
    static void CloseFeedbackUI();

    // Reserved: nothing in the game calls these.
    std::vector<int> GetRecoreUnPassedIndex(RecordType recordType) const; // without the first
    int GetCurentPlayLevelIndex() const { return Data().currentSelectLevelIndex; }

private:
    const PlayerSetting<std::string> &SaveKey() const override;
    void MergeOldData() override;
    void OnOpenActivity() override;
    void OnUpdateActivity() override;
    void OnResumeActivity() override;

    const PassedFlags &Flags(RecordType recordType) const;
    int LevelsInTable() const;
    void ResetLevels();
    bool IsInFarewellTime() const;
};
