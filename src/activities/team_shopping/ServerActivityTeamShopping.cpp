/*
 * Keeps a team's treasure in step with the server and pays out its boxes. Reads go through
 * GetTreasureInfo to ReadTreasure, and TakeTreasure then replaces treasureInfo, on which the home
 * button and the windows depend. A claim goes out in GetTreasureRewardInfo but is paid in
 * OnClaimAnswered, from the request that comes back with the reply. The saved bits of paid boxes
 * join the two paths: OpenRewardBox sets them, and TakeTreasure uses them to correct a reply that
 * is older than a claim.
 */
#include "activities/team_shopping/ServerActivityTeamShopping.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SharedNames.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "net/NetManager.h"
#include "net/protocol/Messages.pb.h"
#include "platform/analytics/AnalysisHelper.h"
#include "team/GameUrl.h"
#include <algorithm>

static const RegisterActivity<ServerActivityTeamShopping> activity(LoadOrder::TeamShopping);

// The boxes that this device has paid, one bit each, and their cycle. They outlive the period's record, as claims do.
static constexpr PlayerSetting<std::int64_t> paidCycle{"TeamShoppingPaidCycle"};
static constexpr PlayerSetting<int> paidBoxes{"TeamShoppingPaidBoxes"};

static std::string Url(const char *path) { return GameEntry::NetManager().GameUrl.rootUrl + path; }
static const UserInfo &User() { return GameEntry::NetManager().User(); }

// Bits saved for another cycle count as none. A value of 5 means that boxes 0 and 2 are paid.
static int PaidBoxes(std::int64_t cycle)
{
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    return settings.ReadSetting(paidCycle) == cycle ? settings.ReadSetting(paidBoxes) : 0;
}

static bool HasRewardSets(const TreasureInfo &treasure)
{
    for(const std::int64_t id : treasure.rewards)
        if(!GameEntry::ConfigManager().rewardSetInfoDic->Find(int(id)))
        {
            Log::Error("There is no reward set {0}", id);
            return false;
        }
    return true;
}

// ---- the period ----

void ActivityTeamShoppingServerData::Clamp() { ShowAddProgress = std::clamp(ShowAddProgress, 0, 9999); }

void ServerActivityTeamShopping::Load()
{
    // Registered once at loading, not with a claim, since the answer may belong to a claim from an
    // earlier run. The weak pointer covers an answer that arrives after this object is gone.
    const Weak<ServerActivityTeamShopping> self(this);
    GameEntry::NetManager().Answered(Url(GameUrl::TreasureReward)).Add(this, [self](const std::string &request, const ServerReply &reply) {
        if(self)
            self->OnClaimAnswered(request, reply);
    });
}

const PlayerSetting<std::string> &ServerActivityTeamShopping::SaveKey() const { return PlayerSettingEnum::ServerActivityTeamShopping; }

void ServerActivityTeamShopping::MergeOldData()
{
    TakeOldSave<OldActivityTeamShopping>(PlayerSettingEnum::ActivityTeamShopping, "ActivityTeamShopping's");
}

bool ServerActivityTeamShopping::ActivityCanShow() const { return ServerActivity::ActivityCanShow() && treasureInfo.Id > 0; }

void ServerActivityTeamShopping::OnOpenActivity()
{
    Data().opening = true;
    ResetPeriod();
    if(readAtLogin) // the period began while the game was open, so the known treasure is that of the last one
        GetTreasureInfo(false);
}

// The final state tells the home screen which boxes are left to claim.
void ServerActivityTeamShopping::OnEndActivity()
{
    ResetPeriod();
    GetTreasureInfo(false);
}

// The cast limits the reset to hasPoped and ShowAddProgress; the fields of ActivityData, such as
// opening, keep their values.
void ServerActivityTeamShopping::ResetPeriod() { static_cast<OldActivityTeamShopping &>(Data()) = {}; }

void ServerActivityTeamShopping::OnLevelComplete(const GameWinData &)
{
    if(IsAtLevelUnlocked() || User().TeamId == 0)
        return;
    ++Data().ShowAddProgress;
    SaveToLocal();
}

// ---- reading the treasure ----

void ServerActivityTeamShopping::PostLoginCheck()
{
    if(User().PlayerId != 0)
        routines.Run(ReadAtLogin());
}

Task<> ServerActivityTeamShopping::ReadAtLogin()
{
    const Later<bool> outcome = GetTreasureInfo(false);
    // Stored before the wait, so that AwaitsFirstAnswer can tell that the read is still under way.
    readAtLogin = outcome;
    const bool known = co_await outcome;
    LogOutcome("Start Game GetTreasureInfo", known);
}

Later<bool> ServerActivityTeamShopping::GetTreasureInfo(bool showWait)
{
    const Later<bool> outcome;
    // The routine sets the same Later that the caller gets, so the result can be awaited or
    // ignored.
    routines.Run(ReadTreasure(showWait, outcome));
    return outcome;
}

void ServerActivityTeamShopping::GetTreasureInfoNeedActCanShow(bool showWait)
{
    // The base class is asked, because this class's own ActivityCanShow needs a treasure and would
    // block the read that brings the first one.
    if(ServerActivity::ActivityCanShow())
        GetTreasureInfo(showWait);
}

void ServerActivityTeamShopping::DownloadTeamShoppingData() { routines.Run(ReadAfterUpload()); }

Task<> ServerActivityTeamShopping::ReadAfterUpload()
{
    co_await Seconds(0.2);
    GetTreasureInfoNeedActCanShow(false);
}

// Takes outcome by value, as the caller's variable is gone before the reply arrives. It is set
// after a failure too, or OpenWindow would go on waiting.
Task<> ServerActivityTeamShopping::ReadTreasure(bool showWait, Later<bool> outcome)
{
    const TeamManager::WaitOverlay overlay(showWait);
    const pb::Treasure request;
    const ServerReply reply = co_await GameEntry::NetManager().Ask(Url(GameUrl::Treasure), request);
    const bool succeeded = TakeTreasure(reply);
    if(succeeded)
        Log::Info("请求公会活动购物成功");
    else
        HandleErr(reply, "请求公会活动购物失败");
    outcome.Set(succeeded);
}

// False means that the reply was unusable and treasureInfo is unchanged. True also covers a
// readable treasure that is then discarded for a missing reward set.
bool ServerActivityTeamShopping::TakeTreasure(const ServerReply &reply)
{
    pb::Treasure treasure;
    if(reply.StatusCode != 200 || !reply.Read(treasure))
        return false;
    // Both values depend on treasureInfo, so they are taken before and after the change, and the
    // interface is refreshed when one differs.
    const auto button = [this] { return std::pair(ActivityCanShow(), HasStagesRewardNeedRecieve()); };
    const auto before = button();
    treasureInfo = TreasureInfo::GetTreasureInfo(treasure, User().PlayerId);
    for(const int box : UnlockedBoxes())
        if(PaidBoxes(treasureInfo.Id) >> box & 1) // a claim has overtaken this reply
            treasureInfo.RewardStatus[std::size_t(box)] = RewardStatus::Opened;
    // An empty treasure has Id 0, which makes ActivityCanShow false.
    if(!HasRewardSets(treasureInfo)) // the server would open a box that the game cannot pay
        treasureInfo = {};
    Log::Debug("公会活动购物是否有红点：{0}", HasStagesRewardNeedRecieve());
    if(button() != before)
        UpdateUIInfo();
    return true;
}

RewardState ServerActivityTeamShopping::GetRewardState() const
{
    // Comes first, since points won for a former club can leave PlayerLevel above zero. With
    // PlayerClubID 7 and TeamId 9 the state is LoseQualification; a PlayerClubID of 0 goes on to
    // the next test.
    if(treasureInfo.PlayerClubID > 0 && treasureInfo.PlayerClubID != User().TeamId)
        return RewardState::LoseQualification;
    return treasureInfo.PlayerLevel == 0 ? RewardState::NeedContribute : RewardState::CanGet;
}

std::vector<int> ServerActivityTeamShopping::UnlockedBoxes() const
{
    std::vector<int> unlocked;
    for(int box = 0; box < boxes && box < std::ssize(treasureInfo.RewardStatus); ++box)
        if(treasureInfo.RewardStatus[std::size_t(box)] == RewardStatus::Unlocked)
            unlocked.push_back(box);
    return unlocked;
}

bool ServerActivityTeamShopping::HasStagesRewardNeedRecieve() const
{
    return treasureInfo.Id > 0 && User().TeamId != 0 && GetRewardState() == RewardState::CanGet && !UnlockedBoxes().empty();
}

// ---- claiming ----

// The claim also names the reward of each box that it opens, and 0 for the others, so that a later run of the game can pay it.
TeamManager::Outcome ServerActivityTeamShopping::GetTreasureRewardInfo(const std::vector<int> &indexes)
{
    pb::Treasure claim;
    claim.set_id(treasureInfo.Id);
    for(std::size_t box = 0; box < treasureInfo.RewardStatus.size(); ++box)
    {
        // If box 1 is claimed and the rewards are 11, 12 and 13, the claim carries 0, 12 and 0,
        // and the other two statuses as they are. A box without an entry in rewards is not
        // claimed.
        const bool claimed = std::ranges::count(indexes, int(box)) > 0 && box < treasureInfo.rewards.size();
        claim.add_reward_status(claimed ? pb::OPENED : pb::RewardStatus(treasureInfo.RewardStatus[box]));
        claim.add_rewards(claimed ? treasureInfo.rewards[box] : 0);
    }
    // Kept so that IsUIPopingReward can tell when the answer is in. A newer claim takes its place.
    latestClaim = GameEntry::Team().PostOnce({GameUrl::TreasureReward, "请求公会活动购物领取奖励", true}, claim);
    return *latestClaim;
}

void ServerActivityTeamShopping::OnClaimAnswered(const std::string &request, const ServerReply &reply)
{
    pb::Treasure claim;
    if(reply.StatusCode == 200 && claim.ParseFromString(request))
    {
        Log::Info("请求公会活动购物领取奖励成功");
        TakeTreasure(reply);
        // The cycle and the rewards come from the claim, because treasureInfo may hold another
        // cycle by now. A reward of 0 marks a box that this claim does not open.
        for(int box = 0; box < std::min(boxes, claim.rewards_size()); ++box)
            if(claim.rewards(box) != 0)
                OpenRewardBox(claim.id(), {box, int(claim.rewards(box))});
        GameEntry::NetManager().AsyncUploadPlayerData();
    }
    GetTreasureInfo(false); // a refusal means that the known state is out of date
}

// Two claims that were under way together may name the same box. It is paid once.
void ServerActivityTeamShopping::OpenRewardBox(std::int64_t cycle, PaidBox box)
{
    const int paid = PaidBoxes(cycle);
    if(paid >> box.index & 1)
        return;
    // Saved before the reward is added, so that an interruption between the two cannot lead to a
    // second payment. With box 0 paid, box 2 changes the bits from 1 to 5. In a new cycle paid is
    // 0, which drops the old bits.
    GameEntry::PlayerSettingComponent().SaveSetting(paidCycle, cycle);
    GameEntry::PlayerSettingComponent().SaveSetting(paidBoxes, paid | 1 << box.index);

    if(!GameEntry::DataManager().AddRewardSet(box.rewardId, Format("公会活动购物{0}号奖励", box.index), int(GetActivityType())))
        return;
    AnalysisHelper::TraceEventWithData("act_teamshopping", {{"chest_id", box.index},
                                                            {"team_name", GameEntry::Team().MyTeamInfo.Name},
                                                            {"team_score", treasureInfo.Level},
                                                            {"score", treasureInfo.PlayerLevel},
                                                            {"act_rank", treasureInfo.PlayerRank}});
    unshownBoxes.push_back(box);
}

// ---- the home screen ----

ActivityFace ServerActivityTeamShopping::Face() const
{
    // Unlocked boxes count here only if they can be claimed; a player who has lost the
    // qualification sees 0.
    return {.endTime = EndTime(), .waiting = HasStagesRewardNeedRecieve() ? int(UnlockedBoxes().size()) : 0};
}

bool ServerActivityTeamShopping::SelectOpenUI()
{
    // A tap while the previous one still waits for the server starts nothing more.
    if(opening.Done())
        opening = OpenWindow();
    return true;
}

Task<> ServerActivityTeamShopping::OpenWindow()
{
    using enum UISortingOrder;
    // Covers the wait for the server, when no window shows yet, so that IsUIPoping is already
    // true.
    isUIPoping = true;
    const bool known = co_await GetTreasureInfo(true);
    isUIPoping = false;
    UIManager &ui = GameEntry::UIManager();
    if(!known)
        ui.OpenUI(TipUI_UIView, GameEntry::LanguageData().GetLocalization(TextKey::NetworkError));
    else if(ActivityCanShow()) // the period may have ended meanwhile
        ui.OpenUI(User().TeamId != 0 && ActivityCanOpen() ? TeamShoppingUI_UIView : OpenTeamShoppingUI_View);
}

bool ServerActivityTeamShopping::IsUIPoping() const
{
    using enum UISortingOrder;
    const auto shows = [](UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen) != nullptr; };
    return isUIPoping || shows(TeamShoppingUI_UIView) || shows(OpenTeamShoppingUI_View) || shows(OpenChestUI_UIView);
}

ButtonProgress ServerActivityTeamShopping::TakeButtonProgress()
{
    if(!ActivityCanOpen() || Data().ShowAddProgress == 0)
        return {};
    // Copied before the reset, so that the same progress is handed out once.
    const int count = Data().ShowAddProgress;
    ResetShowProgress();
    return {.count = count};
}

void ServerActivityTeamShopping::ResetShowProgress()
{
    Data().ShowAddProgress = 0;
    SaveToLocal();
}

void ServerActivityTeamShopping::SetHasPoped()
{
    Data().hasPoped = true;
    SaveToLocal();
}
