#pragma once
#include "activities/battle_pass/ActivityBattlePassServerData.h"
#include "activities/core/Roles.h"
#include "activities/core/ServerActivity.h"

namespace PlayerSettingEnum
{
inline constexpr Text ServerActivityBattlePass = Record("ServerActivityBattlePass");
inline constexpr Text ActivityBattlePass = Record("ActivityBattlePass"); // older, read once
}

// Fired when the premium pass was bought.
struct UpdateBattlePassUIEventArg
{
};

struct Activity_BPLvlInfo;
struct Activity_BPMainInfo;
struct RewardSetInfo;

enum class EBattlePassSkinType
{
    Normal = 0,
    Halloween = 1,
    Christmas = 2,
    Seaside = 3,
    Camping = 4
};

// The column of a reward.
enum class PassSide
{
    Free = 0,
    Vip = 1
};

// The season pass. Won levels earn keys, and keys climb a ladder of levels that each hold a free and a premium reward. After the last level
// they fill a coin vault. Buying the premium pass unlocks the second column and the vault and raises the cap on lives. At the season's end
// the vault is paid out and rewards that were reached but not claimed are granted.
class ServerActivityBattlePass final : public ServerActivity<ActivityBattlePassServerData>, public Seller
{
public:
    static constexpr const char *HomeProgressIconName = "道具-钥匙";

    ActivityType GetActivityType() const override { return ActivityType::BattlePass; }
    bool ActivityCanInit() const override;
    bool ActivityCanShow() const override;
    ActivityFace Face() const override;
    ButtonProgress TakeButtonProgress() override; // books the keys that levels have earned
    void OnServerClosed() override;

    // ---- the season's tables ----

    int MainInfoID() const;
    int GroupID() const;
    EBattlePassSkinType SkinType() const;
    int VipHpMax() const;
    int MaxVaultCoins() const;
    int AddCoinPerLevel() const; // what the screens show for a step of the vault
    std::vector<int> BattlePassValue() const;
    std::vector<const Activity_BPLvlInfo *> CurBattlePassLevelInfoDic() const; // by level index
    const Activity_BPLvlInfo *GetCurLevelInfoByChestId(int id) const;          // null outside the table
    int GetMaxCntByID(int id) const;                                           // the keys that finish a level; at least 1
    const RewardSetInfo *GetRewardSet(int id, PassSide side) const;            // null if there is no such reward
    const Activity_BPLvlInfo *GetFinalBattlePassInfo() const;                  // the vault's row; null if the season has none
    int GetFinalBattlePassInfoIndex() const;
    const RewardSetInfo *GetFinalRewardInfo() const;
    int GetFinalRewardRowIndex() const; // the last level index

    // ---- progress ----

    void AddProgress(int addCnt);
    bool IsReachFinal() const;
    bool IsAllFinish() const; // the vault is full
    bool IsShowingReachFinal() const;

    // ---- rewards ----

    bool IsTaken(int id, PassSide side) const;
    bool CanClaim(int id, PassSide side) const;
    bool SetHasGetReward(int id, PassSide side); // Marks the reward as taken and grants it. Returns false if it cannot be claimed.
    int GetCanClaimCnt() const;

    // ---- the premium pass ----

    static const InPurchaseConfig *GetVipProduct(); // null if the store has none
    bool HasBuyVip() const;
    void PurchaseBattlePassVip(); // a purchase that no season can take now is kept for the next one
    std::optional<InPurchaseType> GetPurchaseType() const override;
    bool OnPurchased(const InPurchaseConfig &) override;

    // ---- what the screens have shown ----

    bool CanPopWindow() const;
    void PopWindow();
    void PopStartWindow();
    void SyncShowingData();
    void UpdateTipPropted(bool value);
    void UpdateIsNotFirstTimeReachFinal(bool value);
    void UpdateIsNotFirstTimeFinish(bool value);

    // ---- the season's end, in the order of the calls ----

    bool IsTimeOver() const;   // the season awaits its settlement
    int GainFinalReward();     // Grants the vault's coins to a premium player, once. Returns what the vault holds for the player.
    void AddUnclaimedReward(); // grants the rewards that were reached but not claimed, once
    bool IsUnclaimedRewardEmpty() const { return Data().UnclaimedReward.empty(); }
    RewardCounts GetUnclaimedRewards() const;
    void ReadyAndPopGainUnclaimedRewardUI(); // grants them and opens their window, or finishes the season if there are none
    void CheckEndPeriod();                   // Gathers the unclaimed rewards. After they have been granted, finishes the season.
    void UpdateIsGainedFinalReward(bool value);
    void UpdateIsGainUnclaimedReward(bool value);

    // Reserved: nothing in the game calls this.
    bool IsShowingAllFinish() const;

private:
    const PlayerSetting<std::string> &SaveKey() const override { return PlayerSettingEnum::ServerActivityBattlePass; }
    void MergeOldData() override;
    void OnOpenActivity() override;
    void OnUpdateActivity() override;
    void OnEndActivity() override;
    void OnResumeActivity() override;
    void SubscribeEvents() override;
    void OnLevelComplete(const GameWinData &win) override;
    void OnDungeonLevelComplete();

    const Activity_BPMainInfo *MainInfo() const;
    int KeysFor(int levelHard) const;
    bool HasLevels() const { return GetFinalRewardRowIndex() >= 1; }
    bool IsOpenToPlayer(int id, PassSide side) const;
    void MarkTaken(int id, PassSide side);
    void FitRecordToTable();
    void RedeemPaidPass();
    int BookPendingKeys();
    void GatherUnclaimedRewards();

    mutable std::optional<int> reportedMissingId; // so that a missing row is logged once
};
