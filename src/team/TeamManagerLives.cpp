// Asking for lives, giving them, and the bank in which they wait.
#include "data/config/GameConfig.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "net/NetManager.h"
#include "net/protocol/Messages.pb.h"
#include "team/GameUrl.h"
#include "team/TeamManager.h"
#include <algorithm>

// Lives of rewards that reached neither the server nor the player, whose lives were full. Claimed after the next login.
static constexpr PlayerSetting<int> owedLives{"LivesOwedToBank"};
// Both the writer in OnBoxLifeAnswered and the reader in ClaimOwedLives apply this limit, so a
// damaged setting cannot start a flood of requests.
static constexpr int maxOwedLives = 100;
static constexpr double repeatTimeOut = 8; // seconds that a caller waits while the request is repeated

// Gives data.GetBoxLives a result without waiting: true means that the lives have been asked for,
// not that they have arrived.
static Task<bool> Accepted() { co_return true; }

// The effects of an answer hang on its address, not on the call that sent the request. They
// therefore also take place when the caller has stopped waiting, which PostOnce allows after
// repeatTimeOut.
void TeamManager::InitLivesBank()
{
    net.Answered(Url(GameUrl::Box)).Add(this, [this](const std::string &, const ServerReply &reply) { OnBoxLifeAnswered(reply); });
    // Using and giving need the request as well as the reply, because the id of the life or
    // message is read from what was sent.
    net.Answered(Url(GameUrl::Use)).Add(this, [this](const std::string &request, const ServerReply &reply) {
        OnUseLifeAnswered(request, reply);
    });
    net.Answered(Url(GameUrl::Ask)).Add(this, [this](const std::string &, const ServerReply &reply) { OnRequestLivesAnswered(reply); });
    net.Answered(Url(GameUrl::Help)).Add(this, [this](const std::string &request, const ServerReply &reply) {
        OnGiveLifeAnswered(request, reply);
    });
    chat.LifeReceived.Add(this, [this] { GetLivesBankInfo(false); });
    // Without a server, data.GetBoxLives keeps whatever it held before.
    if(net.HasServer())
        data.GetBoxLives = [this](int count) {
            GetBoxLives(count);
            return Accepted();
        };
}

// ---- requests that are repeated until they are answered ----

static Task<> Arrival(TeamManager::Outcome outcome)
{
    // Looks once per frame and returns at once if the value is already there. Copies of an Outcome
    // share one value, so this copy sees what Report sets.
    while(!outcome.Arrived())
        co_await NextFrame();
}

static Task<> LimitWaiting(TeamManager::Outcome outcome, bool showOverlay)
{
    // Held until this coroutine ends, that is until the answer arrives or the time is up. Without
    // a server no overlay is asked for.
    const TeamManager::WaitOverlay overlay(showOverlay && GameEntry::NetManager().HasServer());
    co_await Within(repeatTimeOut, Arrival(outcome));
    // After an answer in time this changes nothing. After 8 seconds it tells the caller false,
    // while Report goes on waiting for the reply.
    outcome.Set({false}); // only the first value counts
}

// The parameters are taken by value because the coroutine outlives the call to PostOnce that
// started it.
static Task<> Report(Task<ServerReply> pending, std::string name, TeamManager::Outcome outcome)
{
    const ServerReply reply = co_await pending;
    if(reply.StatusCode != 200)
        HandleErr(reply, name + "失败");
    outcome.Set(TeamManager::ReadResult(reply));
}

// Starts two routines on one Outcome: Report sets it from the reply, LimitWaiting sets it to false
// when the time is up, and the earlier one decides. The caller gets the Outcome back before either
// has to be finished. What an answer changes in the game is left to the handlers of InitLivesBank.
TeamManager::Outcome TeamManager::PostOnce(Request request, const google::protobuf::MessageLite &message)
{
    const Outcome outcome;
    routines.Run(Report(net.AskOnce(Url(request.path), message), request.name, outcome));
    routines.Run(LimitWaiting(outcome, request.wait));
    return outcome;
}

// ---- the bank ----

static std::vector<LifeInfo> ReadLives(const pb::Bank &bank)
{
    std::vector<LifeInfo> lives;
    for(const pb::Help &life : bank.helps())
        lives.push_back({life.id(), life.helper_name()});
    return lives;
}

// Every new state of the bank goes through here, so the list stays sorted by HelpId and without
// used lives.
void TeamManager::HandleLivesBankInfo(std::vector<LifeInfo> lives)
{
    // A reply may have been written before the server counted a use. With 7 in usedLives, a bank
    // of 9, 7 and 5 becomes 5 and 9, so a used life cannot come back.
    std::erase_if(lives, [this](const LifeInfo &life) { return usedLives.contains(life.HelpId); });
    std::ranges::sort(lives, {}, &LifeInfo::HelpId);
    LivesBankList = std::move(lives);
}

// Unlike the requests made with PostOnce, this one brings its own handler along, which replaces
// the whole list.
TeamManager::Outcome TeamManager::GetLivesBankInfo(bool wait)
{
    return Post<pb::Bank>({GameUrl::Bank, "获取体力银行", wait}, pb::Empty(),
                          [this](const pb::Bank &bank) { HandleLivesBankInfo(ReadLives(bank)); });
}

// The server adds one life for each request.
void TeamManager::GetBoxLives(int count)
{
    // A count of 3 starts three independent requests whose answers may come in any order; zero or
    // a negative count sends nothing.
    for(int life = 0; life < count; ++life)
        routines.Run(PostGetBoxLives());
}

// An answered request reaches OnBoxLifeAnswered through the subscription in InitLivesBank. Only
// status 0 is passed on by hand; doing so for other replies would handle them twice.
Task<> TeamManager::PostGetBoxLives()
{
    const pb::Empty nothing;
    const ServerReply reply = co_await net.AskOnce(Url(GameUrl::Box), nothing);
    if(reply.StatusCode == 0) // never sent, so never answered
        OnBoxLifeAnswered(reply);
}

void TeamManager::OnBoxLifeAnswered(const ServerReply &reply)
{
    if(reply.StatusCode == 200)
    {
        Log::Info("开箱获得体力成功");
        pb::Bank bank;
        // With 3 lives listed, a bank of 4 replaces the list, while one of 3 or fewer is ignored.
        if(reply.Read(bank) && bank.helps_size() > std::ssize(LivesBankList)) // a smaller bank means an outdated reply
            HandleLivesBankInfo(ReadLives(bank));
        return;
    }
    HandleErr(reply, "开箱获得体力失败");
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    // A life that the server did not bank is given to the player directly, or noted as owed if
    // there is no room. Clamping to 99 before adding one keeps the note between 1 and 100: a
    // stored 100 stays 100, and a stored -3 becomes 1.
    if(data.PlayerHpData.hp < data.PlayerHpData.hpMax)
        data.PlayerHpData.AddHp();
    else
        settings.SaveSetting(owedLives, std::clamp(settings.ReadSetting(owedLives), 0, maxOwedLives - 1) + 1);
}

void TeamManager::ClaimOwedLives()
{
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    const int count = std::min(settings.ReadSetting(owedLives), maxOwedLives);
    if(count <= 0)
        return;
    // Deleted before the requests start, because a request that fails may note its life under the
    // same key again, and a later deletion would lose it.
    settings.DeleteSetting(owedLives);
    GetBoxLives(count);
}

TeamManager::Outcome TeamManager::UseLife(std::int64_t helpId)
{
    pb::Help life;
    life.set_id(helpId);
    return PostOnce({GameUrl::Use, "使用体力", true}, life);
}

// Takes the life out of the bank on 200 and 404, but raises the hp only on 200. After other
// failures the life stays listed and can be used again.
void TeamManager::OnUseLifeAnswered(const std::string &request, const ServerReply &reply)
{
    pb::Help life;
    if(!life.ParseFromString(request) || (reply.StatusCode != 200 && reply.StatusCode != 404)) // 404: the server no longer has it
        return;
    // Must come before HandleLivesBankInfo, which filters by this set.
    usedLives.insert(life.id());
    pb::Bank bank;
    // Without a readable bank in the reply, the present list is passed through the filter again,
    // which removes just the used life.
    HandleLivesBankInfo(reply.StatusCode == 200 && reply.Read(bank) ? ReadLives(bank) : LivesBankList);
    if(reply.StatusCode != 200)
        return;
    Log::Info("使用体力成功");
    if(data.PlayerHpData.hp < data.PlayerHpData.hpMax)
        data.PlayerHpData.AddHp();
    else
        GetBoxLives(1); // the lives filled up before the answer came: this one goes back
}

// ---- asking and giving ----

std::int64_t TeamManager::SecondsUntilNextRequest() const
{
    constexpr std::int64_t pause = GameConfig::TeamAskCountDownSeconds;
    const std::int64_t now = TimeComponent::Ts();
    const std::int64_t asked = GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::LastTeamAskTimeSpan);
    // The clamp keeps the result between 0 and pause. If pause were 600 and now 10000, asking at
    // 9900 would leave 500 seconds and a missing time of 0 would leave none. A time in the future,
    // as after the clock was set back, counts as now and gives the full 600.
    return std::clamp(asked, now - pause, now) + pause - now;
}

TeamManager::Outcome TeamManager::RequestLives() { return PostOnce({GameUrl::Ask, "请求体力", false}, pb::Empty()); }

void TeamManager::OnRequestLivesAnswered(const ServerReply &reply)
{
    pb::Message ask;
    // A reply that cannot be read is dropped like a failure, since the chat row needs the id from
    // it.
    if(reply.StatusCode != 200 || !reply.Read(ask))
        return;
    Log::Info("请求体力成功");
    Log::Info("Ask message id {0}", ask.id());
    // The pause counts from the answer, so a request that fails does not start one.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::LastTeamAskTimeSpan, TimeComponent::Ts());
    user.SetTeamAskCount(user.TeamAskCount() + 1);
    data.AnalysisData.SaveTotalHelps();
    UpdateChatListAskNow(ask.id());
    TraceTeamActive();
}

// Leaves the player one open request, the new one. The chat socket may have delivered its row already.
void TeamManager::UpdateChatListAskNow(std::int64_t askId)
{
    // If the player has rows 4 and 9 and askId is 9, row 4 goes. Requests of others and the
    // player's other kinds of rows stay.
    std::erase_if(ChatInfoList,
                  [&](const ChatInfo &row) { return row.Type == ChatInfo::Ask && row.PlayerID == user.PlayerId && row.ChatId != askId; });
    // Adding the row without this check would list the request twice when the socket was faster
    // than the reply.
    if(std::ranges::count(ChatInfoList, askId, &ChatInfo::ChatId) == 0)
        ChatInfoList.push_back({askId, ChatInfo::Ask, user.PlayerId, user.PlayerName, "", 0, {}});
    GameEntry::Event().Fire(UpdateChatEventArg{true});
}

TeamManager::Outcome TeamManager::GiveLife(std::int64_t requestId)
{
    pb::Message gift;
    gift.set_id(requestId);
    return PostOnce({GameUrl::Help, "赠送体力", false}, gift);
}

// The reward and the help count depend on status 200, so a failed gift earns nothing. The id comes
// from the request, and UpdateChatListNow uses it to count the gift on the right chat row.
void TeamManager::OnGiveLifeAnswered(const std::string &request, const ServerReply &reply)
{
    pb::Message gift;
    if(reply.StatusCode != 200 || !gift.ParseFromString(request))
        return;
    Log::Info("赠送体力成功");
    Log::Info("Help message id {0}", gift.id());
    data.AddProp({{RewardType::GoldCnt, giveLifeReward}}, "team_help");
    GameEntry::Event().Fire(GoldUpdateEventArg());
    ++user.HelpCount;
    TraceTeamActive();
    UpdateChatListNow(gift.id());
}

void TeamManager::UpdateChatListNow(std::int64_t requestId)
{
    chat.CountGift(requestId, user.PlayerId);
    GameEntry::Event().Fire(UpdateChatEventArg{false});
}
