#pragma once
#include "engine/base/Weak.h"
#include "net/HttpTaskPB.h"
#include "net/UdpSocketManager.h"
#include "team/TeamRecords.h"
#include <set>

namespace google::protobuf
{
class MessageLite;
}

// Holds what the game knows about clubs, the lives bank and the rankings, and sends their requests.
//
//   const bool joined = co_await GameEntry::Team().JoinTeam(id);
//
// A request runs to its end whether or not anybody still waits for it, and applies its reply, with all that it costs or pays, before the
// caller goes on. A refusal, a time-out and an unreadable reply all give false and change nothing.
class TeamManager : public Trackable
{
public:
    // Why the server said no, where the player can do something about it.
    enum class Refusal
    {
        None, // it did not answer, or the request succeeded
        NameTaken,
        ClubFull,
        LevelTooLow,
        Other
    };
    struct Result
    {
        bool succeeded;
        Refusal refusal = Refusal::None;
        operator bool() const { return succeeded; }
    };
    static Result ReadResult(const ServerReply &reply);
    using Outcome = Later<Result>;

    TeamManager(NetManager &net, UdpSocketManager &chat, DataManager &data);
    ~TeamManager();

    TeamInfo MyTeamInfo;     // TeamId 0 while the player is in no club, or it has not been fetched
    TeamInfo CreateTeamInfo; // what the player has entered to create or edit a club
    std::vector<TeamInfo> RecommendList, SearchList;
    std::vector<ChatInfo> &ChatInfoList;
    TotalRankInfo LocalRankInfo, PlayerRankInfo;
    std::vector<RankInfo> TeamRankInfoList;
    ::SeasonInfo SeasonInfo;
    std::vector<::SeasonInfo> SeasonsRankInfoList;
    std::vector<LifeInfo> &LivesBankList;

    UserInfo &User() const { return user; }
    void PostLoginCheck(); // fetches the club that the login named

    // If the login at the start of the game failed, the next request repeats it first. This fires when that has succeeded.
    Event<> LoggedInLate;

    // Shows the network wait overlay while at least one of these lives.
    class WaitOverlay
    {
    public:
        explicit WaitOverlay(bool show = true);
        ~WaitOverlay();
        WaitOverlay(const WaitOverlay &) = delete;

    private:
        Weak<TeamManager> team;
    };

    struct Request
    {
        const char *path; // from GameUrl
        const char *name; // for the log
        bool wait;        // shows the overlay
        std::function<void()> beforeSending{};
    };
    // Repeats the request until the server answers, after a restart too. The subscriber of NetManager::Answered applies the reply. The
    // outcome is false after a few seconds without an answer, but the request may still take effect.
    Outcome PostOnce(Request request, const google::protobuf::MessageLite &message);

    // ---- clubs ----

    struct Detail : Result
    {
        TeamInfo team;
    };
    Later<Detail> GetDetailTeamInfo(std::int64_t teamId);
    Outcome GetMyTeamInfo(bool refresh, bool wait); // refresh: fires UpdateTeamUIEventArg; wait: shows the overlay
    Outcome RecommendTeam();
    Outcome SearchTeam(const std::string &teamName);
    Outcome JoinTeam(std::int64_t teamId);
    Outcome LeaveTeam();
    Outcome CreateTeam(const std::string &name, int badgeId, const std::string &description, int requiredLevel, int price);
    Outcome ModifyTeam(const std::string &description, int requiredLevel);
    Outcome TransferTeam(std::int64_t playerId);
    Outcome ExpelTeam(std::int64_t playerId);

    void HandleMyTeamInfo(const pb::Club &club, bool refresh); // id 0: the player is in no club

    // ---- lives ----

    Outcome GetLivesBankInfo(bool wait = true);
    std::int64_t SecondsUntilNextRequest() const; // 0: the player may ask for lives
    static constexpr int giveLifeReward = 1;      // coins

    // These are repeated until the server answers, after a restart too, so nothing is lost or counted twice. They may still take effect
    // after a false.
    Outcome RequestLives();
    Outcome GiveLife(std::int64_t requestId); // pays giveLifeReward
    void GetBoxLives(int count);              // puts the lives of a reward into the bank
    Outcome UseLife(std::int64_t helpId);     // moves one from the bank to the player's lives

    // ---- rankings ----

    Outcome LocalRank();
    Outcome PlayerRank();
    Outcome TeamRank();
    Outcome SeasonRank();
    Outcome SeasonsRank();

    // Reserved: nothing in the game calls this.
    void HandleDismissMyTeam();

private:
    using ReplyStep = std::function<bool(const ServerReply &)>; // false: the body is not the expected message

    template <class Reply, class Apply> Outcome Post(Request request, const google::protobuf::MessageLite &message, Apply apply)
    {
        return Start(request, message, [apply](const ServerReply &reply) {
            Reply parsed;
            if(!reply.Read(parsed))
                return false;
            apply(parsed);
            return true;
        });
    }
    Outcome Start(Request request, const google::protobuf::MessageLite &message, ReplyStep step);
    Task<> Finish(Request request, std::string message, ReplyStep step, Outcome outcome);
    Task<> LogInLate();
    Outcome PostTeamChange(Request request, const google::protobuf::MessageLite &message, bool refresh, const char *reason);
    std::string Url(const char *path) const;

    void ClearMyTeam();
    void OnUpdateMyTeamInfo();
    void TakeOwnRole(const TeamInfo &team);
    void PayForCreation();
    void CheckTeamNameChange();
    void TraceTeamChange(const char *reason) const;
    void TraceTeamActive() const;

    void InitLivesBank();
    void HandleLivesBankInfo(std::vector<LifeInfo> lives);
    void UpdateChatListAskNow(std::int64_t askId);
    void UpdateChatListNow(std::int64_t requestId);
    Task<> PostGetBoxLives();
    void OnRequestLivesAnswered(const ServerReply &reply);
    void OnGiveLifeAnswered(const std::string &request, const ServerReply &reply);
    void OnBoxLifeAnswered(const ServerReply &reply);
    void OnUseLifeAnswered(const std::string &request, const ServerReply &reply);
    void ClaimOwedLives();

    NetManager &net;
    UdpSocketManager &chat;
    DataManager &data;
    UserInfo &user;
    int overlayUsers = 0;
    std::set<std::int64_t> usedLives; // a reply that was overtaken may still list them
    Task<> loggingIn;
    Scope routines;
    GameEntry::Registered<TeamManager> registered{*this};
};
