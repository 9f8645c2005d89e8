/*
 * Runs one season of a reward pass, from its opening to its settlement. Wins only add keys to a
 * pending counter in RewardGetData. BookPendingKeys later moves them into the saved record, where
 * AddProgress turns them into levels and, after the last level, into vault coins. Claims,
 * purchases and settlement all read that record, so FitRecordToTable has to bring it in line with
 * the config tables first. When the season is over, claiming stops, and what is left is gathered,
 * granted once and then closed by CheckEndPeriod.
 */
#include "activities/battle_pass/ServerActivityBattlePass.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/Countdown.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_BPLvlInfo.h"
#include "data/tables/Activity_BPMainInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/RefreshCounters.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/InAppPurchaseInfo.h"
#include "platform/store/PlayerDataManager.h"
#include <algorithm>

static const RegisterActivity<ServerActivityBattlePass> activity(LoadOrder::BattlePass);

static constexpr int freeTaken = 10, vipTaken = 1; // the digits of a claim code
static constexpr int vaultColumn = 1;              // Activity_BPLvlInfo::ColumnType

// Premium passes that were paid for while no season could take them.
static constexpr PlayerSetting<int> paidPasses{"BattlePassPaidPasses", 0};

// When the latest pass was bought. 0 once an earlier season has it, too.
static constexpr PlayerSetting<std::int64_t> lastPurchase{"BattlePassLastPurchase", 0};

// ---- the record ----

void ActivityBattlePassServerData::Clamp()
{
    // The shown values are clamped against the real ones below, so the real ones have to be in
    // range first. A negative CurrentChestID would also give std::clamp an upper bound below its
    // lower one.
    for(int *count : {&CurrentChestID, &CurrentProgress, &ShowingProgress, &CurTotalRewardCnt, &CurTotalLevelCompleteCnt, &FinalRewardCount,
                      &CurTotalCoinCnt})
        *count = std::clamp(*count, 0, 1'000'000);
    ShowingChestID = std::clamp(ShowingChestID, 0, CurrentChestID);
    ShowingTotalCoinCnt = std::clamp(ShowingTotalCoinCnt, 0, CurTotalCoinCnt);
    // Brings any stored number back to 0, 1, 10 or 11. For example, 25 becomes 10 + 1 = 11, 20
    // becomes 10, and a negative code becomes 0.
    for(int &code : RewardGetList)
        code = (code >= freeTaken ? freeTaken : 0) + (code % freeTaken > 0 ? vipTaken : 0);
}

// An update may have changed the table in the middle of a season.
void ServerActivityBattlePass::FitRecordToTable()
{
    // With fewer than two levels, last would be 0 or -1, and clamping to the range from 1 to last
    // would be undefined.
    if(!HasLevels())
        return;
    auto &season = Data();
    const int last = GetFinalRewardRowIndex();
    // The lower bound of 1 is what makes level 0 reached in a new record, since only levels below
    // CurrentChestID can be claimed.
    season.CurrentChestID = std::clamp(season.CurrentChestID, 1, last);
    season.ShowingChestID = std::clamp(season.ShowingChestID, 1, season.CurrentChestID);
    // The last step into the vault may overshoot its cap. With a cap of 100 and steps of 30, a
    // step can start from 99 at most, so 129 is the highest total that is kept.
    season.CurTotalCoinCnt = std::min(season.CurTotalCoinCnt, MaxVaultCoins() + GameConfig::AddCoinPerLevel - 1);
    season.ShowingTotalCoinCnt = std::min(season.ShowingTotalCoinCnt, season.CurTotalCoinCnt);
    // The list only grows. If the table became shorter, the codes of the dropped levels stay, and
    // new levels start at 0, which means nothing is taken. MarkTaken relies on there being an
    // entry for each level.
    season.RewardGetList.resize(std::max(season.RewardGetList.size(), std::size_t(last) + 1));
}

void ServerActivityBattlePass::MergeOldData()
{
    TakeOldSave<OldActivityBattlePass>(PlayerSettingEnum::ActivityBattlePass, "Activity BattlePass");
}

// ---- opening ----

bool ServerActivityBattlePass::ActivityCanInit() const
{
    if(!ServerActivity::ActivityCanInit())
        return false;
    if(!HasLevels())
        Log::Error("Activity_BPLvlInfo: group {0} needs at least two levels", GroupID());
    return HasLevels();
}

// This turns false as soon as the season awaits its settlement. Claiming, redeeming a paid pass
// and booking keys from the home button all stop with it.
bool ServerActivityBattlePass::ActivityCanShow() const { return ServerActivity::ActivityCanShow() && !IsTimeOver(); }

ActivityFace ServerActivityBattlePass::Face() const { return {.endTime = GetActivityEndTime(), .waiting = GetCanClaimCnt()}; }

// Level 0 counts as reached from the start.
void ServerActivityBattlePass::OnOpenActivity()
{
    Data().opening = true;
    // The update also prepares a fresh record: it raises CurrentChestID from 0 to 1, sizes the
    // claim list and redeems a pass that was paid for earlier.
    OnUpdateActivity();
}

void ServerActivityBattlePass::OnUpdateActivity()
{
    // The record has to fit the table before a pass is redeemed, because redeeming claims the
    // premium reward of level 0 at once.
    FitRecordToTable();
    RedeemPaidPass();
    // A wrong date may have taken the lives of the pass away, or the season was made longer.
    PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    // The hour of tolerance keeps small differences from renewing the lives. If they end at 10:00
    // and the season at 10:30, nothing happens; if the season ends at 11:30, they are set again.
    const bool endsEarly = lives.hpMax < VipHpMax() || lives.VipHpEndTimestamp + TimeComponent::hour < GetActivityEndTime();
    if(HasBuyVip() && !IsTimeOver() && endsEarly)
        lives.SetVipHp(VipHpMax(), GetActivityEndTime());
}

// ---- the season's tables ----

const Activity_BPMainInfo *ServerActivityBattlePass::MainInfo() const
{
    const auto &seasons = *GameEntry::ConfigManager().activity_BattlePassMainInfoDic;
    const int id = Data().activityClass;
    if(const Activity_BPMainInfo *row = seasons.Find(id))
        return row;
    // The exchange remembers the id, so the warning is repeated only when a different id is
    // missing. Without a Head() nothing is logged or remembered.
    if(Head() && std::exchange(reportedMissingId, id) != id)
        Log::Warning("ActivityBattlePass MainInfoID not found id:{0}", id);
    // An unknown id falls back to the first row of the table, so the result is null only if the
    // table is empty.
    return seasons.Size() > 0 ? &seasons.begin()->second : nullptr;
}

int ServerActivityBattlePass::MainInfoID() const { return MainInfo() ? MainInfo()->id : 0; }
int ServerActivityBattlePass::GroupID() const { return MainInfo() ? MainInfo()->GroupID : 0; }

// Reads one column of the season's row. The fallback is used only when there is no row at all; a
// value that is present is returned as it stands, even if it is 0.
template <class T> static T ColumnOr(const Activity_BPMainInfo *season, T Activity_BPMainInfo::*column, const char *name, T fallback)
{
    if(season)
        return season->*column;
    Log::Warning("ActivityBattlePass {0} MainInfoID:0 is null", name);
    return fallback;
}

int ServerActivityBattlePass::VipHpMax() const
{
    return ColumnOr(MainInfo(), &Activity_BPMainInfo::VipHpMax, "VipHpMax", GameConfig::VipHpMax);
}

int ServerActivityBattlePass::MaxVaultCoins() const
{
    return ColumnOr(MainInfo(), &Activity_BPMainInfo::MaxVaultCoins, "MaxVaultCoins", GameConfig::MaxVaultCoins);
}

int ServerActivityBattlePass::AddCoinPerLevel() const
{
    return ColumnOr(MainInfo(), &Activity_BPMainInfo::AddCoinPerLevel, "AddCoinPerLevel", GameConfig::AddCoinPerLevel);
}

EBattlePassSkinType ServerActivityBattlePass::SkinType() const
{
    const int skin = ColumnOr(MainInfo(), &Activity_BPMainInfo::SkinType, "SkinType", 0);
    // A number outside the enum, such as 5 or -1, gives the normal skin.
    return skin >= 0 && skin <= int(EBattlePassSkinType::Camping) ? EBattlePassSkinType(skin) : EBattlePassSkinType::Normal;
}

std::vector<int> ServerActivityBattlePass::BattlePassValue() const
{
    const std::vector<int> fallback(std::begin(GameConfig::BattlePassValue), std::end(GameConfig::BattlePassValue));
    return ColumnOr(MainInfo(), &Activity_BPMainInfo::BattlePassValue, "BattlePassValue", fallback);
}

// A level's index is its position among the rows of the season's group, in the table's order, and
// not the row's id. The pointers refer to the rows in the config table. The list is built anew on
// each call and is empty if there is no season row.
std::vector<const Activity_BPLvlInfo *> ServerActivityBattlePass::CurBattlePassLevelInfoDic() const
{
    std::vector<const Activity_BPLvlInfo *> levels;
    if(const Activity_BPMainInfo *season = MainInfo())
        for(const auto &[id, row] : *GameEntry::ConfigManager().activity_BattlePassLevelInfoDic)
            if(row.GroupID == season->GroupID)
                levels.push_back(&row);
    return levels;
}

const Activity_BPLvlInfo *ServerActivityBattlePass::GetCurLevelInfoByChestId(int id) const
{
    const auto levels = CurBattlePassLevelInfoDic();
    return id >= 0 && id < int(levels.size()) ? levels[std::size_t(id)] : nullptr;
}

int ServerActivityBattlePass::GetMaxCntByID(int id) const
{
    const Activity_BPLvlInfo *level = GetCurLevelInfoByChestId(id);
    // The minimum of 1 matters to AddProgress: each turn of its loop has to use up at least one
    // key, or the loop might not end.
    return level ? std::max(level->TargetCnt, 1) : 1;
}

const RewardSetInfo *ServerActivityBattlePass::GetRewardSet(int id, PassSide side) const
{
    const Activity_BPLvlInfo *level = GetCurLevelInfoByChestId(id);
    const int setId = !level ? 0 : side == PassSide::Free ? level->NormalRewardSetID : level->VIPRewardSetID;
    return setId > 0 ? GameEntry::ConfigManager().rewardSetInfoDic->Find(setId) : nullptr;
}

int ServerActivityBattlePass::GetFinalBattlePassInfoIndex() const
{
    const auto levels = CurBattlePassLevelInfoDic();
    const auto vault = std::find_if(levels.begin(), levels.end(), [](const auto *level) { return level->ColumnType == vaultColumn; });
    // 0 can mean that the vault is the first row or that there is none. GetFinalBattlePassInfo
    // tells the two apart by checking the column type again.
    return vault == levels.end() ? 0 : int(vault - levels.begin());
}

const Activity_BPLvlInfo *ServerActivityBattlePass::GetFinalBattlePassInfo() const
{
    const Activity_BPLvlInfo *level = GetCurLevelInfoByChestId(GetFinalBattlePassInfoIndex());
    return level && level->ColumnType == vaultColumn ? level : nullptr;
}

const RewardSetInfo *ServerActivityBattlePass::GetFinalRewardInfo() const
{
    return GetFinalBattlePassInfo() ? GetRewardSet(GetFinalBattlePassInfoIndex(), PassSide::Vip) : nullptr;
}

// The result is -1 for an empty table. With ten rows it is 9: CurrentChestID stops there, so
// levels 0 to 8 can be claimed, and further keys go to the vault.
int ServerActivityBattlePass::GetFinalRewardRowIndex() const { return int(CurBattlePassLevelInfoDic().size()) - 1; }

// ---- progress ----

bool ServerActivityBattlePass::IsReachFinal() const { return Data().CurrentChestID >= GetFinalRewardRowIndex(); }
bool ServerActivityBattlePass::IsAllFinish() const { return IsReachFinal() && Data().CurTotalCoinCnt >= MaxVaultCoins(); }
bool ServerActivityBattlePass::IsShowingReachFinal() const { return Data().ShowingChestID >= GetFinalRewardRowIndex(); }
bool ServerActivityBattlePass::IsShowingAllFinish() const { return IsShowingReachFinal() && Data().ShowingTotalCoinCnt >= MaxVaultCoins(); }

void ServerActivityBattlePass::SubscribeEvents()
{
    ServerActivity::SubscribeEvents();
    GameEntry::Event().Subscribe<DungeonLevelCompleteEventArg>(*this, &ServerActivityBattlePass::OnDungeonLevelComplete);
}

// The win that unlocks the pass earns nothing.
void ServerActivityBattlePass::OnLevelComplete(const GameWinData &win)
{
    if(IsAtLevelUnlocked())
        return;
    // The keys only wait in RewardGetData here; the level does not move until they are booked. A
    // full vault ends the earning, but the win is still counted below.
    if(!IsAllFinish())
        GameEntry::DataManager().RewardGetData.Add(&RewardGetData::BattlePassCnt, KeysFor(win.levelHard));
    ++Data().CurTotalLevelCompleteCnt;
    SaveToServer();
}

int ServerActivityBattlePass::KeysFor(int levelHard) const
{
    const std::vector<int> keys = BattlePassValue();
    if(levelHard >= 0 && levelHard < int(keys.size()))
        return keys[std::size_t(levelHard)];
    // A difficulty without an entry still earns one key.
    Log::Warning("AddBattlePassCnt levelHard: {0} not found in BattlePassValue or BattlePassValue is not available", levelHard);
    return 1;
}

void ServerActivityBattlePass::OnDungeonLevelComplete()
{
    DataManager &data = GameEntry::DataManager();
    // Dungeon keys stop once the last level is reached, while ordinary wins go on earning until
    // the vault is full.
    if(ActivityCanOpen() && !IsReachFinal())
        data.RewardGetData.Add(&RewardGetData::BattlePassCnt, data.GameConfigData.DungeonAddBattlePassNum);
}

ButtonProgress ServerActivityBattlePass::TakeButtonProgress()
{
    // While the pass cannot be shown, the keys are left pending, so that the settlement can still
    // book them.
    return {.count = ActivityCanShow() ? BookPendingKeys() : 0, .icon = HomeProgressIconName};
}

int ServerActivityBattlePass::BookPendingKeys()
{
    RewardGetData &earned = GameEntry::DataManager().RewardGetData;
    const int keys = earned.BattlePassCnt;
    if(keys <= 0)
        return 0;
    // The counter is emptied as the keys are handed over, so a second call finds 0 and cannot
    // count them twice. The caller gets the number of keys even if a full vault made AddProgress
    // ignore them.
    earned.Set(&RewardGetData::BattlePassCnt, 0);
    AddProgress(keys);
    return keys;
}

void ServerActivityBattlePass::AddProgress(int addCnt)
{
    if(!Head() || IsAllFinish())
        return;
    auto &season = Data();
    season.CurrentProgress = AddUp(season.CurrentProgress, addCnt);
    // One call can climb several levels. Say the current level needs 5 keys, the next one 10, and
    // 4 are held: adding 7 makes 11, the level takes 5, and the remaining 6 stay as progress
    // towards the next. At the last level, each further TargetCnt of keys buys one step of the
    // vault instead. The loop stops when the vault is full, and keys left over stay in
    // CurrentProgress.
    while(!IsAllFinish() && season.CurrentProgress >= GetMaxCntByID(season.CurrentChestID))
    {
        season.CurrentProgress -= GetMaxCntByID(season.CurrentChestID);
        // Makes CanPopWindow true again until PopWindow is called.
        season.levelUpPop = false;
        if(IsReachFinal())
            season.CurTotalCoinCnt += GameConfig::AddCoinPerLevel; // whatever the season's row tells the screens to show
        else
            ++season.CurrentChestID;
    }
    SaveToServer();
}

// ---- rewards ----

bool ServerActivityBattlePass::IsTaken(int id, PassSide side) const
{
    const std::vector<int> &codes = Data().RewardGetList;
    const int code = id >= 0 && id < int(codes.size()) ? codes[std::size_t(id)] : 0;
    // The tens digit stands for the free reward and the ones digit for the premium one, so 10 is
    // free only, 1 is premium only and 11 is both. An index outside the list reads as not taken.
    return side == PassSide::Free ? code >= freeTaken : code % freeTaken != 0;
}

void ServerActivityBattlePass::MarkTaken(int id, PassSide side)
{
    // This adds to the code instead of setting it, so the caller has to make sure that the reward
    // is not taken yet. An index outside the list throws; FitRecordToTable prevents that for
    // levels of the table.
    Data().RewardGetList.at(std::size_t(id)) += side == PassSide::Free ? freeTaken : vipTaken;
}

// Leaves out whether the season is still running, because the settlement and a resumed season need
// the same test after the end. Players' own claims go through CanClaim, which adds that check.
bool ServerActivityBattlePass::IsOpenToPlayer(int id, PassSide side) const
{
    return id >= 0 && id < Data().CurrentChestID && !IsTaken(id, side) && (side == PassSide::Free || HasBuyVip());
}

// Once the season is over, its settlement grants what is left.
bool ServerActivityBattlePass::CanClaim(int id, PassSide side) const { return ActivityCanShow() && IsOpenToPlayer(id, side); }

bool ServerActivityBattlePass::SetHasGetReward(int id, PassSide side)
{
    if(!CanClaim(id, side))
        return false;
    const RewardSetInfo *const reward = GetRewardSet(id, side);
    if(!reward) // it stays claimable until the table has one
    {
        Log::Error("The season pass has no reward set for level {0}", id);
        return false;
    }
    auto &season = Data();
    const bool isFree = side == PassSide::Free;
    ++season.CurTotalRewardCnt;
    MarkTaken(id, side);
    GameEntry::DataManager().AddProp(*reward, "通行证奖励", int(GetActivityType()));
    SaveToServer();
    AnalysisHelper::TraceEventWithData("act_battlepass", {{"license_vip", isFree ? "" : ToText(id)},
                                                          {"license_free", isFree ? ToText(id) : ""},
                                                          {"license_award", season.CurTotalRewardCnt},
                                                          {"if_buylicense", HasBuyVip()},
                                                          {"license_pass", season.CurTotalLevelCompleteCnt}});
    return true;
}

int ServerActivityBattlePass::GetCanClaimCnt() const
{
    // For a free player with CurrentChestID 3 and nothing taken, levels 0 to 2 give up to 3
    // claims; the premium pass makes that up to 6. Rewards without a reward set are not counted,
    // as claiming them would fail.
    int count = HasBuyVip() ? Data().FinalRewardCount : 0;
    for(int id = 0; id < Data().CurrentChestID; ++id)
        for(const PassSide side : {PassSide::Free, PassSide::Vip})
            count += IsOpenToPlayer(id, side) && GetRewardSet(id, side);
    return count;
}

// ---- the premium pass ----

const InPurchaseConfig *ServerActivityBattlePass::GetVipProduct()
{
    const InPurchaseConfig *product = nullptr;
    // The loop does not stop at a match, so the last row of this type wins.
    for(const auto &[id, row] : *GameEntry::ConfigManager().inPurchaseConfigDic)
        if(InPurchaseType(row.type) == InPurchaseType::BattlePass)
            product = &row;
    return product;
}

// When CanInPurchase() is false, everyone counts as premium. RedeemPaidPass then returns early and
// leaves the paid count as it is.
bool ServerActivityBattlePass::HasBuyVip() const { return !CanInPurchase() || Data().VipPurchaseTime != 0; }
std::optional<InPurchaseType> ServerActivityBattlePass::GetPurchaseType() const { return InPurchaseType::BattlePass; }

bool ServerActivityBattlePass::OnPurchased(const InPurchaseConfig &)
{
    PurchaseBattlePassVip();
    return true;
}

// The store may deliver a purchase after the season's end, or before the server has listed any season.
void ServerActivityBattlePass::PurchaseBattlePassVip()
{
    auto &settings = GameEntry::PlayerSettingComponent();
    // The purchase is counted before it is redeemed. If no season can take it now, the count stays
    // in the settings and OnUpdateActivity tries again.
    settings.SaveSetting(paidPasses, settings.ReadSetting(paidPasses) + 1);
    RedeemPaidPass();
}

// A pass that was bought after this season's end comes from a clock that was ahead, or the clock is behind now. The game cannot tell which,
// so the pass counts for both seasons, but for no third.
void ServerActivityBattlePass::RedeemPaidPass()
{
    auto &settings = GameEntry::PlayerSettingComponent();
    const int paid = settings.ReadSetting(paidPasses);
    // Suppose a pass was redeemed while the clock was ahead, and this season ends before that
    // moment. It gets the pass without using up a paid one, and lastPurchase becomes 0. The next
    // season then finds 0, which is not later than its end, and needs a pass that was paid for.
    const bool isFromLaterSeason = settings.ReadSetting(lastPurchase) > GetActivityEndTime();
    if((paid < 1 && !isFromLaterSeason) || !ActivityCanShow() || HasBuyVip())
        return;
    // This has to be set before the claim below, since the premium column opens only when
    // HasBuyVip is true.
    Data().VipPurchaseTime = TimeComponent::Ts();
    settings.SaveSetting(lastPurchase, isFromLaterSeason ? 0 : TimeComponent::Ts());
    if(!isFromLaterSeason)
        settings.SaveSetting(paidPasses, paid - 1);
    GameEntry::DataManager().PlayerHpData.SetVipHp(VipHpMax(), GetActivityEndTime());
    const bool hasGift = SetHasGetReward(0, PassSide::Vip);
    SaveToServer();
    GameEntry::Event().Fire(UpdateBattlePassUIEventArg{});
    // The claim succeeds only if the reward set exists, so hasGift also guards the dereference.
    if(hasGift)
        GameEntry::PlayerDataManager().inAppPurchaseInfo.ShopUIBuyOver.Fire(*GetRewardSet(0, PassSide::Vip));
}

// ---- what the screens have shown ----

bool ServerActivityBattlePass::CanPopWindow() const { return ActivityCanOpen() && (!Data().hasPopWindow || !Data().levelUpPop); }

// Sets both flags, after which CanPopWindow stays false until the next level-up. PopStartWindow
// alone leaves levelUpPop as it was, so the pass screen can still be due after the start window.
void ServerActivityBattlePass::PopWindow()
{
    Data().levelUpPop = true;
    PopStartWindow();
}

void ServerActivityBattlePass::PopStartWindow()
{
    Data().hasPopWindow = true;
    SaveToLocal();
}

// Until this is called, the Showing values keep the old state, and the difference from the current
// ones is what the screen has not shown yet.
void ServerActivityBattlePass::SyncShowingData()
{
    auto &season = Data();
    season.ShowingChestID = season.CurrentChestID;
    season.ShowingProgress = season.CurrentProgress;
    season.ShowingTotalCoinCnt = season.CurTotalCoinCnt;
    SaveToLocal();
}

void ServerActivityBattlePass::UpdateTipPropted(bool value)
{
    Data().BattlePassTipPropted = value;
    SaveToServer();
}

void ServerActivityBattlePass::UpdateIsNotFirstTimeReachFinal(bool value)
{
    Data().IsNotFirstTimeReachFinal = value;
    SaveToServer();
}

void ServerActivityBattlePass::UpdateIsNotFirstTimeFinish(bool value)
{
    Data().IsNotFirstTimeFinish = value;
    SaveToServer();
}

// ---- the season's end ----

bool ServerActivityBattlePass::IsTimeOver() const { return Data().WasOpened() && (ActivityClosed || ActivityOutOfDate()); }

void ServerActivityBattlePass::OnEndActivity()
{
    Data().opening = false;
    CheckEndPeriod();
    GameEntry::Event().Fire(ActivityEndEventArg{GetActivityType()});
}

// What the settlement has paid counts as taken, and a vault that was paid out is empty.
void ServerActivityBattlePass::OnResumeActivity()
{
    // The claim list must cover all reached levels before MarkTaken writes to it.
    FitRecordToTable();
    auto &season = Data();
    // This repeats the test that chose the rewards for the settlement, so it has to run before the
    // flags are cleared. A level without a reward set paid nothing and stays open.
    for(int id = 0; season.IsGainedUnclaimedReward && id < season.CurrentChestID; ++id)
        for(const PassSide side : {PassSide::Free, PassSide::Vip})
            if(IsOpenToPlayer(id, side) && GetRewardSet(id, side))
                MarkTaken(id, side);
    if(season.IsGainedFinalReward)
        season.CurTotalCoinCnt = season.ShowingTotalCoinCnt = 0;
    season.IsGainedFinalReward = season.IsGainedUnclaimedReward = season.checkedUnclaimedReward = false;
    season.UnclaimedReward.clear();
    season.UnclaimedRewardType.clear();
}

void ServerActivityBattlePass::OnServerClosed()
{
    // Read before the state changes below, so that the end event is fired only if the pass was on
    // show until now.
    const bool wasShowing = ActivityCanShow();
    OnClientInit();
    if(ActivityClosed)
        Data().ended = true; // so that it is resumed if it is listed again in the middle of its settlement
    CheckEndPeriod();
    if(wasShowing)
        GameEntry::Event().Fire(ActivityEndEventArg{GetActivityType()});
}

void ServerActivityBattlePass::CheckEndPeriod()
{
    if(!IsTimeOver())
        return;
    // Settlement takes two passes. Until the rewards are granted, a call only gathers them and
    // leaves the season unfinished; once IsGainedUnclaimedReward is set, the next call goes on to
    // finish it.
    if(!Data().IsGainedUnclaimedReward)
        return GatherUnclaimedRewards();
    ManualFinish();
    UpdateUIInfo();
    RefreshCounters();
}

// Keys that were won in time but not yet brought home still count. Gathering again gives the same result.
void ServerActivityBattlePass::GatherUnclaimedRewards()
{
    FitRecordToTable();
    // Booking can raise CurrentChestID and so add rewards, which is why it comes before the loop.
    // The counter is then empty, so gathering again adds no further keys.
    BookPendingKeys();
    auto &season = Data();
    season.UnclaimedReward.clear();
    season.UnclaimedRewardType.clear();
    for(int id = 0; id < season.CurrentChestID; ++id)
        for(const PassSide side : {PassSide::Free, PassSide::Vip})
            if(const RewardSetInfo *reward = IsOpenToPlayer(id, side) ? GetRewardSet(id, side) : nullptr)
                for(const auto &[type, count] : GetRewardTypeCnt(*reward))
                {
                    // The test has to come before the sum, because the map's operator[] inserts a
                    // missing type. If one level gives 50 of a type and another gives 100, the
                    // type is listed once with a count of 150.
                    if(!season.UnclaimedReward.contains(type))
                        season.UnclaimedRewardType.push_back(type);
                    season.UnclaimedReward[type] += count;
                }
    season.checkedUnclaimedReward = true;
    SaveToLocal();
}

int ServerActivityBattlePass::GainFinalReward()
{
    auto &season = Data();
    if(!IsTimeOver() || !HasBuyVip())
        return 0;
    // Keys are booked only before the payout. Afterwards the total stays as it was paid, and later
    // calls return the same number without granting it again.
    if(!season.IsGainedFinalReward)
        BookPendingKeys();
    if(season.CurTotalCoinCnt > 0 && !season.IsGainedFinalReward)
    {
        // The flag is set and saved before the coins are added, so a repeated call cannot pay
        // twice.
        UpdateIsGainedFinalReward(true);
        GameEntry::DataManager().AddProp(RewardCounts{{RewardType::GoldCnt, season.CurTotalCoinCnt}}, "通行证结束领取最终宝箱金币");
    }
    return season.CurTotalCoinCnt;
}

RewardCounts ServerActivityBattlePass::GetUnclaimedRewards() const
{
    RewardCounts rewards;
    for(const RewardType type : Data().UnclaimedRewardType)
        rewards.emplace_back(type, Data().UnclaimedReward[type]);
    return rewards;
}

void ServerActivityBattlePass::AddUnclaimedReward()
{
    if(!IsTimeOver() || Data().IsGainedUnclaimedReward)
        return;
    // Gathers afresh instead of relying on an earlier result, so that keys that were still pending
    // are included.
    GatherUnclaimedRewards();
    // Set even if nothing was gathered, because CheckEndPeriod finishes the season only with this
    // flag. The gathered rewards stay in the record, so the window can still list them after the
    // grant.
    UpdateIsGainUnclaimedReward(true);
    if(!IsUnclaimedRewardEmpty())
        GameEntry::DataManager().AddProp(GetUnclaimedRewards(), "通行证奖励补发");
}

void ServerActivityBattlePass::UpdateIsGainedFinalReward(bool value)
{
    Data().IsGainedFinalReward = value;
    SaveToServer();
}

void ServerActivityBattlePass::UpdateIsGainUnclaimedReward(bool value)
{
    Data().IsGainedUnclaimedReward = value;
    SaveToServer();
}

void ServerActivityBattlePass::ReadyAndPopGainUnclaimedRewardUI()
{
    if(!IsTimeOver())
        return;
    AddUnclaimedReward();
    // With nothing to show, or if the window does not open, the season is finished right here.
    // Otherwise it stays unfinished until CheckEndPeriod is called again.
    if(IsUnclaimedRewardEmpty() || !GameEntry::UIManager().OpenUI(UISortingOrder::BattlePassGainUnclaimedUI_UIView))
        CheckEndPeriod();
}
