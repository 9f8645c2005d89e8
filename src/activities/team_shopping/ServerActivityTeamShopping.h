#pragma once
#include "activities/core/Roles.h"
#include "activities/core/ServerActivity.h"
#include "team/TeamManager.h"

namespace PlayerSettingEnum
{
inline constexpr Text ServerActivityTeamShopping = Record("ServerActivityTeamShopping");
inline constexpr Text ActivityTeamShopping = Record("ActivityTeamShopping"); // older, read once
}

struct ServerReply;

// The part of a period's record that older versions of the game saved too.
struct OldActivityTeamShopping
{
    bool hasPoped = false;   // the window has opened by itself in this period
    int ShowAddProgress = 0; // won levels that have not jumped into the home button yet

    static void Members(auto &&member)
    {
        member("hasPoped", &OldActivityTeamShopping::hasPoped);
        member("ShowAddProgress", &OldActivityTeamShopping::ShowAddProgress);
    }
};

struct ActivityTeamShoppingServerData : ActivityData, OldActivityTeamShopping
{
    void Clamp() override;
    static void Members(auto &&member)
    {
        ActivityData::Members(member);
        OldActivityTeamShopping::Members(member);
    }
};

enum class RewardState
{
    CanGet = 0,
    NeedContribute = 1,
    LoseQualification = 2 // the player's wins count for another club
};

// The club treasure. Every level that a member wins is a point for the club, and three boxes open at three totals. The server counts the
// points and decides on claims; this class holds its latest answer and pays the boxes.
class ServerActivityTeamShopping final : public ServerActivity<ActivityTeamShoppingServerData>, public TeamShoppingRole
{
public:
    static constexpr int boxes = 3;

    TreasureInfo treasureInfo; // not saved; Id is 0 until the server has named a cycle
    bool isUIPoping = false;   // a window is about to open, or the player has followed it to the club page

    void Load() override;
    void PostLoginCheck() override;
    ActivityType GetActivityType() const override { return ActivityType::ActivityTeamShopping; }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override;
    std::int64_t EndTime() const { return GetActivityEndTime(); }

    // ---- the treasure ----

    Later<bool> GetTreasureInfo(bool showWait); // a failure keeps the previous state
    void GetTreasureInfoNeedActCanShow(bool showWait);
    void DownloadTeamShoppingData() override;
    bool AwaitsFirstAnswer() const { return readAtLogin && !readAtLogin->Arrived(); }
    RewardState GetRewardState() const;
    bool HasStagesRewardNeedRecieve() const;
    std::vector<int> UnlockedBoxes() const;

    // Claims these boxes under the wait overlay. The request is repeated until the server answers, after a restart too, and the boxes are
    // paid with the answer. That may still happen after the result was false.
    TeamManager::Outcome GetTreasureRewardInfo(const std::vector<int> &indexes);
    bool IsUIPopingReward() const { return latestClaim && !latestClaim->Arrived(); } // a claim is under way

    struct PaidBox
    {
        int index, rewardId;
    };
    std::vector<PaidBox> unshownBoxes; // paid, and waiting for the chest window

    // ---- the home screen ----

    bool SelectOpenUI() override; // reads the treasure, then opens its window or the introduction
    ButtonProgress TakeButtonProgress() override;
    void OnEnterHomePage() override { isUIPoping = false; }
    bool AutoPopUp() const { return ActivityCanShow() && !Data().hasPoped; }
    void SetHasPoped();
    void ResetShowProgress();
    bool IsUIPoping() const;

private:
    const PlayerSetting<std::string> &SaveKey() const override;
    void MergeOldData() override;
    void OnOpenActivity() override;
    void OnEndActivity() override;
    void OnLevelComplete(const GameWinData &) override;
    void ResetPeriod();

    Task<> ReadTreasure(bool showWait, Later<bool> outcome);
    Task<> ReadAtLogin();
    Task<> ReadAfterUpload();
    bool TakeTreasure(const ServerReply &reply);
    Task<> OpenWindow();
    void OnClaimAnswered(const std::string &request, const ServerReply &reply);
    void OpenRewardBox(std::int64_t cycle, PaidBox box);

    std::optional<Later<bool>> readAtLogin;
    std::optional<TeamManager::Outcome> latestClaim;
    Task<> opening;
    Scope routines;
};

inline ServerActivityTeamShopping &TeamShopping() { return GameEntry::DataManager().Get<ServerActivityTeamShopping>(); }
