/*
 * Sends club and ranking requests and keeps the replies for the screens. A request passes through
 * Post and Start to Finish, which logs in first if needed, sends, applies the reply and only then
 * sets the outcome that the caller may await. Replies about the player's own club meet in
 * HandleMyTeamInfo, which updates MyTeamInfo, the user's club id and leader flag, and the chat,
 * and settles the price of a newly founded club. That price is kept in the settings from just
 * before sending, so it survives a lost reply or a restart.
 */
#include "team/TeamManager.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/gui/TouchKeyboard.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "net/NetManager.h"
#include "net/protocol/Messages.pb.h"
#include "platform/analytics/AnalysisHelper.h"
#include "team/GameUrl.h"
#include <algorithm>
#include <limits>

// The club whose creation was requested last, until a reply shows the player in a club.
static constexpr PlayerSetting<std::string> unpaidClub{"UnpaidClubName"};
// Saved and deleted together with unpaidClub, which alone decides whether a payment is open.
static constexpr PlayerSetting<int> unpaidPrice{"UnpaidClubPrice"};

static void OnKeyboard(TouchKeyboard::Status status)
{
    // Indexed by the value of Status, so the order must stay that of the enum.
    static constexpr const char *names[] = {"Visible", "Done", "Canceled", "LostFocus"};
    if(status != TouchKeyboard::Status::Done)
        return Log::Info("TeamManager键盘{0}取消", names[int(status)]);
    Log::Info("TeamManager键盘Done确定");
    GameEntry::Event().Fire(DoneChatEventArg());
}

// ChatInfoList and LivesBankList are references into the chat and the user data, so both must
// outlive this object, and changes made there show here at once.
TeamManager::TeamManager(NetManager &net, UdpSocketManager &chat, DataManager &data)
    : ChatInfoList(chat.ChatInfoList), LivesBankList(net.User().LivesBank), net(net), chat(chat), data(data), user(net.User())
{
    GameEntry::Event().Subscribe<UpdateTeamEventArg>(*this, &TeamManager::OnUpdateMyTeamInfo);
    TouchKeyboard::Reported.Add(this, OnKeyboard);
    InitLivesBank();
}

// Handlers and routines that could still reach this object are taken down here. The object's
// address is the key under which the handlers are removed.
TeamManager::~TeamManager()
{
    Forget();
    routines.Cancel();
    data.GetBoxLives = nullptr;
    TouchKeyboard::Reported.Remove(this);
    chat.LifeReceived.Remove(this);
    for(const char *path : {GameUrl::Ask, GameUrl::Help, GameUrl::Box, GameUrl::Use})
        net.Answered(Url(path)).Remove(this);
}

static Task<> LogTeamInfo(TeamManager::Outcome outcome)
{
    const bool succeeded = co_await outcome;
    LogOutcome("Start Game GetMyTeamInfo", succeeded);
}

// The club is fetched only if the login named one and it is not loaded yet, without overlay or
// forced refresh. Lives are claimed only for a player who is logged in.
void TeamManager::PostLoginCheck()
{
    if(user.TeamId == 0)
        Log::Info("未获取公会信息，TeamId == 0");
    else if(MyTeamInfo.TeamId == 0)
        routines.Run(LogTeamInfo(GetMyTeamInfo(true, false)));
    if(user.PlayerId != 0)
        ClaimOwedLives();
}

// ---- requests ----

TeamManager::WaitOverlay::WaitOverlay(bool show) : team(show ? &GameEntry::Team() : nullptr)
{
    if(!team)
        return;
    // Two overlapping requests take the count through 1, 2, 1, 0, and the screen is closed only at
    // 0.
    ++team->overlayUsers;
    GameEntry::UIManager().OpenUI(UISortingOrder::WaitNetUI_UIView);
}

TeamManager::WaitOverlay::~WaitOverlay()
{
    // The reference is empty if show was false or the manager has gone, and then there is nothing
    // to count down.
    if(team && --team->overlayUsers == 0)
        GameEntry::UIManager().CloseUI(UISortingOrder::WaitNetUI_UIView);
}

std::string TeamManager::Url(const char *path) const { return net.GameUrl.rootUrl + path; }

// When the reply is lost or garbled, the server may have carried the request out. It answers the same request again without repeating it,
// so one more attempt is safe. After a time-out there is none: the player has waited long enough.
static Task<ServerReply> SendWithRetry(std::string url, std::string request)
{
    constexpr double retryWithin = 5; // seconds
    NetManager &net = GameEntry::NetManager();
    const double sentAt = Scheduler::Current().RealNow();
    const ServerReply reply = co_await net.Send(url, request);
    // Only a missing answer is worth a second attempt. If it is noticed after 2 seconds the
    // request is sent again; after 6 seconds the failure is returned.
    if(reply.failure != HttpReply::Failure::NoAnswer || Scheduler::Current().RealNow() - sentAt > retryWithin)
        co_return reply;
    co_return co_await net.Send(url, request);
}

TeamManager::Outcome TeamManager::Start(Request request, const google::protobuf::MessageLite &message, ReplyStep step)
{
    const Outcome outcome;
    // The message is serialized now, so the caller's object need not live until the request is
    // sent. The routine and the caller share the outcome, and the routine goes on if the caller
    // drops it.
    routines.Run(Finish(request, message.SerializeAsString(), std::move(step), outcome));
    return outcome;
}

Task<> TeamManager::LogInLate()
{
    co_await net.LoginIEnumrator();
    if(user.PlayerId != 0)
        LoggedInLate.Fire();
}

// Explains a failure by the error message in the body. A body that cannot be read gives a failure
// with Refusal::None.
TeamManager::Result TeamManager::ReadResult(const ServerReply &reply)
{
    pb::Err err;
    if(reply.StatusCode == 200 || !reply.Read(err))
        return {reply.StatusCode == 200};
    switch(err.err_code())
    {
    case pb::Err::NameTaken:
        return {false, Refusal::NameTaken};
    case pb::Err::ClubFull:
        return {false, Refusal::ClubFull};
    case pb::Err::LevelTooLow:
        return {false, Refusal::LevelTooLow};
    default:
        // A server error or a bad token is nothing the player can act on, so it counts as no
        // refusal: an unlisted error code gives Other with status 400, but None with status 503.
        return {false, reply.StatusCode < 500 && err.err_code() != pb::Err::BadToken ? Refusal::Other : Refusal::None};
    }
}

Task<> TeamManager::Finish(Request request, std::string message, ReplyStep step, Outcome outcome)
{
    const WaitOverlay overlay(request.wait && net.HasServer());
    bool maySend = true;
    if(user.PlayerId == 0 && net.HasServer())
    {
        // Requests made while nobody is logged in share one login: the first starts it, and the
        // others find it running and wait below.
        if(loggingIn.Done())
            loggingIn = LogInLate();
        while(!loggingIn.Done())
            co_await NextFrame();
        // Founding a club would take the player out of one that the game did not know about.
        maySend = user.PlayerId != 0 && (user.TeamId == 0 || std::string_view(request.path) != GameUrl::Create);
    }
    ServerReply reply;
    // Runs after the login and only if the request will really be sent, so it leaves no trace of a
    // request that was held back.
    if(maySend && request.beforeSending)
        request.beforeSending();
    // The envelope is built once, so a second attempt sends exactly the same bytes and the server
    // can recognize the request.
    if(maySend)
        reply = co_await SendWithRetry(Url(request.path), net.Envelope(user.SyncTs()) + message);
    // The reply is applied here, before the outcome is set, so a caller that resumes already sees
    // the new state. An unreadable body makes step return false and the request fail despite
    // status 200.
    const bool succeeded = reply.StatusCode == 200 && step(reply);
    if(succeeded)
        Log::Info("{0}成功", request.name);
    else
        HandleErr(reply, Format("{0}失败", request.name));
    // Set on failure too, or a caller that awaits the outcome would wait forever.
    outcome.Set({succeeded, ReadResult(reply).refusal});
}

// ---- the player's own club ----

void TeamManager::HandleMyTeamInfo(const pb::Club &club, bool refresh)
{
    // A reply about the same club, or the first one after the start, does not clear anything, so
    // the chat is left only when the club really changes.
    if(club.id() == 0 || (MyTeamInfo.TeamId != 0 && MyTeamInfo.TeamId != club.id()))
        ClearMyTeam();
    if(club.id() != 0)
    {
        MyTeamInfo = TeamInfo::GetTeamInfo(club);
        // Summed in 64 bits and then capped, so that very high levels cannot overflow the int
        // score. Members of level 10, 20 and 30 give 60.
        std::int64_t levels = 0;
        for(const MemberInfo &member : MyTeamInfo.MembersData)
            levels += member.Level;
        MyTeamInfo.Score = int(std::min<std::int64_t>(levels, std::numeric_limits<int>::max()));
        user.TeamId = MyTeamInfo.TeamId;
        // Must come before PayForCreation, which charges only a club's leader.
        TakeOwnRole(MyTeamInfo);
        PayForCreation();
        Log::Info("获取公会信息，公会名为 {0}", MyTeamInfo.Name);
        // Once the list holds messages, a further reply about the club does not trigger this
        // again.
        if(chat.IsConnected && ChatInfoList.empty())
            chat.SendLatest();
    }
    CheckTeamNameChange();
    if(refresh)
        GameEntry::Event().Fire(UpdateTeamUIEventArg());
}

void TeamManager::HandleDismissMyTeam() { HandleMyTeamInfo(pb::Club(), true); }

void TeamManager::ClearMyTeam()
{
    MyTeamInfo = {};
    chat.LeaveClub();
    user.TeamId = 0;
    user.TeamLeader = false;
}

// If the player is not among the members, the flag keeps its value. That is why GetDetailTeamInfo
// can pass in a foreign club.
void TeamManager::TakeOwnRole(const TeamInfo &team)
{
    for(const MemberInfo &member : team.MembersData)
        if(member.PlayerId == user.PlayerId)
            user.TeamLeader = member.IsLeader;
}

// The chat reported that the player joined or left, perhaps by being expelled. A level is not interrupted by the overlay.
void TeamManager::OnUpdateMyTeamInfo() { GetMyTeamInfo(false, GameEntry::UIManager().GetShowingUI(UISortingOrder::MainMenu_UIView)); }

// Screens are always told when the player turns out to be in another club than they show.
TeamManager::Outcome TeamManager::GetMyTeamInfo(bool refresh, bool wait)
{
    // An empty club message asks for the player's own club; GetDetailTeamInfo sends an id to the
    // same address. The ids are compared before HandleMyTeamInfo runs, since it overwrites
    // user.TeamId.
    return Post<pb::Club>({GameUrl::MyTeam, "获取我的公会信息", wait}, pb::Club(),
                          [this, refresh](const pb::Club &club) { HandleMyTeamInfo(club, refresh || club.id() != user.TeamId); });
}

TeamManager::Outcome TeamManager::PostTeamChange(Request request, const google::protobuf::MessageLite &message, bool refresh,
                                                 const char *reason)
{
    // The pointer to reason is kept until the reply arrives, so it must be a literal or live as
    // long. Tracing follows the update, so the event carries the club name from the reply.
    return Post<pb::Club>(request, message, [this, refresh, reason](const pb::Club &club) {
        HandleMyTeamInfo(club, refresh);
        TraceTeamChange(reason);
    });
}

TeamManager::Outcome TeamManager::JoinTeam(std::int64_t teamId)
{
    pb::Club club;
    club.set_id(teamId);
    return PostTeamChange({GameUrl::Join, "加入公会", false}, club, true, "join");
}

TeamManager::Outcome TeamManager::LeaveTeam() { return PostTeamChange({GameUrl::Leave, "离开公会", false}, pb::Club(), true, "leave"); }

// The price is not sent to the server. It is charged on the device by PayForCreation when a reply
// shows the new club.
TeamManager::Outcome TeamManager::CreateTeam(const std::string &name, int badgeId, const std::string &description, int requiredLevel,
                                             int price)
{
    pb::Club club;
    club.set_name(name);
    club.set_photo(badgeId);
    club.set_motto(description);
    club.set_entry_level(requiredLevel);
    // Not earlier: a late login may first show a club of this name that the player has already paid for.
    const auto owe = [name, price] {
        // Saved before sending: if the reply is lost, the next GetMyTeamInfo that shows the club
        // still leads to the payment.
        GameEntry::PlayerSettingComponent().SaveSetting(unpaidClub, name);
        GameEntry::PlayerSettingComponent().SaveSetting(unpaidPrice, price);
    };
    return Post<pb::Club>({GameUrl::Create, "创建公会", true, owe}, club,
                          [this](const pb::Club &created) { HandleMyTeamInfo(created, true); });
}

// Charges for the club that the player asked for, whichever reply is the first to show it. The server trims the name.
void TeamManager::PayForCreation()
{
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    const std::string wanted = settings.ReadSetting(unpaidClub);
    if(wanted.empty())
        return;
    // A negative saved price counts as 0, so founding a club cannot add coins.
    const int price = std::max(0, settings.ReadSetting(unpaidPrice));
    // Deleted before the check below, so a club is charged at most once, and a reply that shows a
    // different club ends the matter.
    settings.DeleteSetting(unpaidClub);
    settings.DeleteSetting(unpaidPrice);
    // The saved name is as typed and may be longer than the server's: " Foxes " contains "Foxes"
    // and matches.
    if(!user.TeamLeader || wanted.find(MyTeamInfo.Name) == std::string::npos)
        return;
    PlayerGameData &wallet = data.PlayerGameData;
    // With a price of 100 and 60 coins left, 40 are added first, so that spending 100 ends at 0
    // and not below.
    wallet.AddGold(price - wallet.GoldCnt); // coins that were spent in the meantime are forgiven
    wallet.Spend(price, "创建公会");
    GameEntry::Event().Fire(GoldUpdateEventArg());
    // Traced here and not in CreateTeam, because the club may first show up in the reply to
    // another request.
    TraceTeamChange("create");
}

TeamManager::Outcome TeamManager::ModifyTeam(const std::string &description, int requiredLevel)
{
    pb::Club club;
    club.set_motto(description);
    club.set_entry_level(requiredLevel);
    return PostTeamChange({GameUrl::Modify, "修改公会信息", false}, club, true, "leadermes");
}

// Refresh is false here and in ExpelTeam: MyTeamInfo and the leader flag are updated, but a reply
// about the same club fires no UpdateTeamUIEventArg.
TeamManager::Outcome TeamManager::TransferTeam(std::int64_t playerId)
{
    pb::Club club;
    club.set_leader_id(playerId);
    return PostTeamChange({GameUrl::Transfer, "转让公会", false}, club, false, "leaderchange");
}

TeamManager::Outcome TeamManager::ExpelTeam(std::int64_t playerId)
{
    pb::Player member;
    member.set_id(playerId);
    return PostTeamChange({GameUrl::Expel, "踢出公会", false}, member, false, "leaderout");
}

// ---- other clubs ----

using Detail = TeamManager::Detail;

// Completes the detail when no usable reply came, so that its caller does not wait forever. After
// a success the reply step has already set it, since Finish applies the reply before it sets the
// outcome.
static Task<> EmptyOnFailure(TeamManager::Outcome outcome, Later<Detail> detail)
{
    const TeamManager::Result result = co_await outcome;
    detail.Set({result, {}}); // only the first value counts
}

Later<Detail> TeamManager::GetDetailTeamInfo(std::int64_t teamId)
{
    pb::Club wanted;
    wanted.set_id(teamId);
    const Later<Detail> detail;
    const Outcome outcome = Post<pb::Club>({GameUrl::MyTeam, "获取公会详细信息", true}, wanted, [this, detail](const pb::Club &club) {
        const TeamInfo team = TeamInfo::GetTeamInfo(club);
        TakeOwnRole(team);
        detail.Set({{true}, team});
    });
    routines.Run(EmptyOnFailure(outcome, detail));
    return detail;
}

static std::vector<TeamInfo> ReadTeams(const pb::Clubs &reply)
{
    std::vector<TeamInfo> teams;
    for(const pb::Club &club : reply.clubs())
        teams.push_back(TeamInfo::GetTeamInfo(club));
    return teams;
}

TeamManager::Outcome TeamManager::RecommendTeam()
{
    return Post<pb::Clubs>({GameUrl::Recommend, "获取推荐公会", true}, pb::Empty(),
                           [this](const pb::Clubs &reply) { RecommendList = ReadTeams(reply); });
}

TeamManager::Outcome TeamManager::SearchTeam(const std::string &teamName)
{
    pb::Club wanted;
    wanted.set_name(teamName);
    return Post<pb::Clubs>({GameUrl::Search, "获取搜索公会信息", true}, wanted,
                           [this](const pb::Clubs &reply) { SearchList = ReadTeams(reply); });
}

// ---- rankings ----

TeamManager::Outcome TeamManager::LocalRank()
{
    return Post<pb::Rank>({GameUrl::LocalRank, "获取本地排名", true}, pb::Empty(),
                          [this](const pb::Rank &rank) { LocalRankInfo = TotalRankInfo::GetRankInfo(rank, user.PlayerId); });
}

TeamManager::Outcome TeamManager::PlayerRank()
{
    return Post<pb::Rank>({GameUrl::PlayerRank, "获取玩家排名", true}, pb::Empty(),
                          [this](const pb::Rank &rank) { PlayerRankInfo = TotalRankInfo::GetRankInfo(rank, user.PlayerId); });
}

TeamManager::Outcome TeamManager::TeamRank()
{
    // No player is looked up for the club ranking: 0 is passed as the id and only the list is
    // kept.
    return Post<pb::Rank>({GameUrl::TeamRank, "获取公会排名", true}, pb::Empty(),
                          [this](const pb::Rank &rank) { TeamRankInfoList = TotalRankInfo::GetRankInfo(rank, 0).RankInfoList; });
}

TeamManager::Outcome TeamManager::SeasonRank()
{
    // The leading colons name the type, which the member SeasonInfo hides inside this class.
    return Post<pb::Season>({GameUrl::SeasonRank, "获取赛季排行榜", true}, pb::Empty(),
                            [this](const pb::Season &season) { SeasonInfo = ::SeasonInfo::GetSeasonInfo(season, user.PlayerId); });
}

TeamManager::Outcome TeamManager::SeasonsRank()
{
    return Post<pb::Seasons>({GameUrl::SeasonsRank, "获取历史赛季排行榜", true}, pb::Empty(), [this](const pb::Seasons &reply) {
        // Cleared inside the reply step, so the old seasons stay visible until a readable reply
        // replaces them.
        SeasonsRankInfoList.clear();
        for(const pb::Season &season : reply.seasons())
            SeasonsRankInfoList.push_back(::SeasonInfo::GetSeasonInfo(season, user.PlayerId));
    });
}

// ---- analytics ----

void TeamManager::CheckTeamNameChange()
{
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    // The last reported name is kept in the settings, so an unchanged one is not sent again, even
    // after a restart. Without a club the comparison is skipped and the property is sent on each
    // call.
    if(user.TeamId != 0 && settings.ReadSetting(PlayerSettingEnum::TeamNameTemp) == MyTeamInfo.Name)
        return;
    AnalysisHelper::ChangeUserProperties(1, "team_name", MyTeamInfo.Name);
    settings.SaveSetting(PlayerSettingEnum::TeamNameTemp, MyTeamInfo.Name);
}

void TeamManager::TraceTeamChange(const char *reason) const
{
    AnalysisHelper::TraceEventWithData("team_change", {{"team_name", MyTeamInfo.Name}, {"change_reason", reason}});
}

// The name comes from MyTeamInfo, so it is filled only after a club reply, while both counts come
// from the user data.
void TeamManager::TraceTeamActive() const
{
    AnalysisHelper::TraceEventWithData("team_active",
                                       {{"team_name", MyTeamInfo.Name}, {"team_help", user.HelpCount}, {"team_ask", user.TeamAskCount()}});
}
