#pragma once
#include "activities/core/LevelHosts.h"
#include "activities/core/ServerActivity.h"
#include "activities/instance/ActivityInstanceServerData.h"
#include "frame/ResBundleEnum.h"
#include <optional>

namespace PlayerSettingEnum
{
inline constexpr Text ServerActivityInstance = Record("ServerActivityInstance");
inline constexpr Text ActivityInstance = Record("ActivityInstance"); // older, read once
}

struct Activity_InstanceLvlInfo;

// The street fair: a map of levels that are passed in order. Won main levels earn tickets, and every try of a map level costs some. The
// player chooses a normal or a hard version and wins that version's chest.
class ServerActivityInstance final : public ServerActivity<ActivityInstanceServerData>, public InstanceHost
{
public:
    void Load() override;
    ActivityType GetActivityType() const override { return ActivityType::ActivityInstance; }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiInstance}; }
    bool ActivityCanInit() const override;
    bool ActivityCanShow() const override;
    ActivityFace Face() const override;
    bool SelectOpenUI() override;
    ButtonProgress TakeButtonProgress() override;

    // ---- the season's levels ----

    const std::string &CurActivityID() const { return Data().id; }
    int CurGroupID() const { return Data().activityClass < 1 ? -1 : Data().activityClass; }
    std::map<int, const Activity_InstanceLvlInfo *> CurGroupLevelInfo() const; // by level
    const Activity_InstanceLvlInfo &GetLevelInfo(int level) const;             // an empty row if the group lacks it
    const Activity_InstanceLvlInfo &CurLvlInfo() const { return GetLevelInfo(CurrentLevel()); }
    int LevelCount() const { return int(CurGroupLevelInfo().size()); }
    bool ActivityDataLegal() const { return LevelCount() > 0; }
    std::string GetLimitTimeStr() const;

    // ---- progress ----

    int LevelPassed() const { return Data().levelPassed; }
    int CurrentLevel() const { return Data().currentLevel; }
    int CurrentShowingLevel() const { return Data().currentShowingLevel; }
    bool IsAllPassed() const { return LevelPassed() >= LevelCount(); }
    bool IsActivityComplete() const; // and the map has shown and paid the last level
    const std::map<int, InstanceListItemInfoData> &UIStateInfoDic() const { return Data().UIStateInfoDic; } // lacks untouched levels
    InstanceListItemInfoData GetUIState(int level) const;

    // ---- tickets ----

    static int GetTicketCntByLevelHard(int levelHard);
    int InstanceTickets(int levelHard) const override;
    int GetTicketsAtStake(int levelHard) const override;
    void AddTickets(int count); // negative to spend
    int GetTicketsNeed() const { return GetTicketsNeedByLevelAndTryTimes(CurrentLevel(), GetTryTimes(CurrentLevel())); }
    int GetTicketsNeedByLevelAndTryTimes(int level, int tries) const;
    bool IsTicketsEnough() const { return !IsActivityComplete() && Data().TicketsCount >= GetTicketsNeed(); }

    // ---- playing a level ----

    const std::map<int, int> &CurTryTimesByLevel() const { return Data().TryTimesByLevel; }
    const std::map<int, int> &CurTryDifficultyByLevel() const { return Data().TryDifficultyByLevel; }
    int GetTryTimes(int level) const;
    int GetLevelTryDifficulty(int level) const;
    // Pays for a try of the current level and returns the InstanceLevel row that the caller must open. Returns nothing, and spends nothing,
    // if the season is over, the tickets are short or there is no such level.
    std::optional<int> StartGame(int difficulty);
    void TraceStart() const; // call when the level has been opened
    void CancelTry();        // returns the tickets and the try of a level that could not be opened
    Try GetCurrentTry() const override { return attempt ? attempt->paid : Try(); }
    void PassLevel() override;

    // These grant a chest and record that in one step. They return it for the chest window, or nothing if there was none to grant.
    std::optional<InstanceChest> SendReward(int level);
    std::optional<InstanceChest> SendLateReward();                 // the oldest one; call again for the next
    bool HasLateReward() const { return LateChest().has_value(); } // a level was passed, but its season ended before the map paid it

    // ---- what the screens have shown ----

    void PopWindow(const std::string &reason); // opens the start window the first time, later the map; `reason` is for analytics
    void PopWindow() override;
    bool IsUIPoping() const;
    bool CanAutoPop() const;
    void SetAutoPopCD();
    bool HasGuide() const { return Data().HasGuide; }
    void SetHasGuide(bool value) { Set(Data().HasGuide, value); }
    void PopStartWindow() { Set(Data().HasAutoPopStartWindow, true); }
    void PopEndWindow() { Set(Data().HasAutoPopEndWindow, true); }
    void PopFeedBackWindow() { Set(Data().HasAutoPopFeedBackWindow, true); }
    void SetCloudOpened(int level) { Set(Data().UIStateInfoDic[level].CloudOpened, true); }
    void SetDecoShowed(int level) { Set(Data().UIStateInfoDic[level].DecoShowed, true); }
    void SyncShowingInfo() { Set(Data().currentShowingLevel, CurrentLevel()); }

    bool HasAutoPop = false;             // a window has been opened since tickets were last added
    bool DoNotStartPopCoroutine = false; // the map is closing on the way to a main level, so the pop-up queue must stay stopped

    // Reserved: nothing in the game calls this.
    int GetCurLevelTryDifficulty() const { return GetLevelTryDifficulty(CurrentLevel()); }

private:
    const PlayerSetting<std::string> &SaveKey() const override;
    void MergeOldData() override;
    void OnOpenActivity() override;
    void OnUpdateActivity() override;
    void OnResumeActivity() override;
    void OnLevelComplete(const GameWinData &win) override;

    void AddTryTimes() { Set(Data().TryTimesByLevel[CurrentLevel()], GetTryTimes(CurrentLevel()) + 1); }
    void SetTryDifficulty(int difficulty) { Set(Data().TryDifficultyByLevel[CurrentLevel()], difficulty); }
    InstanceChest ChestOf(int level) const;
    std::optional<InstanceChest> LateChest() const;
    bool Grant(const InstanceChest &chest);
    // Changes a field of the record and saves that.
    template <class T> void Set(T &field, T value)
    {
        field = value;
        SaveToLocal();
    }

    // The level being played. Its season may end, and even be replaced, before it is won.
    struct Attempt
    {
        Try paid;
        InstanceChest chest;
    };
    std::optional<Attempt> attempt;
};
