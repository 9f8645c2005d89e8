/*
 * Connects the game with its server: time, login, requests and the copy of the player's state. Ask
 * and the tasks from DoTaskPB put an envelope with token and time before the message and go
 * through Send to Post, which seals the request and opens the reply. If the server answers 401,
 * Send logs in again and repeats the request once with the new token. Signed downloads go through
 * GetSigned instead. Without a server, requests fail as NotSent in the next frame, so callers need
 * no separate case.
 */
#include "net/NetManager.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "frame/Device.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "net/UserInfo.h"
#include "net/protocol/Messages.pb.h"
#include "net/protocol/ServerKey.h"
#include "net/protocol/SignedAddress.h"
#include <algorithm>
#include <nlohmann/json.hpp>

using Failure = HttpReply::Failure;

// Uploads are repeated after 0.5, 1, 2, 4 seconds and so on up to 60. At least 10 seconds lie
// between two starts of a login by LogInAgain.
static constexpr double loginTimeout = 5, loginPause = 10, firstPause = 0.5, longestPause = 60; // seconds
static constexpr PlayerSetting<std::string> readPushes{"ReadPushes"};
static constexpr std::size_t rememberedPushes = 100;
static constexpr const char *storeId = "desktop";

NetManager::NetManager(UserInfo &user, std::string address, std::shared_ptr<const ServerKey> key)
    : user(user), address(std::move(address)), key(std::move(key))
{
    // Stays empty if there is no server, which GetUnixTime tests. The other two are never empty
    // because of their paths.
    GameUrl.timeUrl = this->address;
    GameUrl.rootUrl = this->address + "/vantrelle2";
    GameUrl.purchaseUrl = this->address + "/inapp/v1";
}

// The routines use this object, so they are stopped before its members go.
NetManager::~NetManager() { routines.Cancel(); }

// ---- requests ----

std::string NetManager::Envelope(std::int64_t ts) const
{
    // Serialized protobuf messages can be joined: a parser reads the bytes as one message with the
    // fields of both. That is why the envelope is simply put in front.
    pb::EventRequest begin;
    begin.set_token(user.UserToken());
    begin.set_ts(ts);
    return begin.SerializeAsString();
}

Task<ServerReply> NetManager::Send(std::string url, std::string message)
{
    const ServerReply reply = co_await Post(url, message);
    // A new player has no token to renew. The login itself is left out because it also comes
    // through here and would wait for itself.
    if(reply.StatusCode != 401 || user.NewPlayer() || url == GameUrl.rootUrl + "/sync")
        co_return reply;
    pb::EventRequest begin, envelope;
    begin.ParseFromString(message);
    // Builds the old envelope again just for its length. If it took 40 bytes, substr(40) is the
    // message without it.
    envelope.set_token(begin.token());
    envelope.set_ts(begin.ts());
    // If the token is already another one, a different request has logged in meanwhile and no
    // login is needed.
    if(begin.token() == user.UserToken())
        co_await LogInAgain();
    // The login brought no new token, so repeating the request would be refused again.
    if(begin.token() == user.UserToken() || user.NewPlayer())
        co_return reply;
    co_return co_await Post(url, Envelope(begin.ts()) + message.substr(envelope.ByteSizeLong()));
}

// Requests that are refused at the same time share one login.
Task<> NetManager::LogInAgain()
{
    const double now = Scheduler::Current().RealNow();
    // Starts a login only if none is running and the pause is over: one begun at second 100 blocks
    // the next until 110. Otherwise the caller waits for the running login or returns at once.
    if(loggingIn.Done() && now >= nextLogin)
    {
        nextLogin = now + loginPause;
        loggingIn = Login();
    }
    while(!loggingIn.Done())
        co_await NextFrame();
}

Task<ServerReply> NetManager::Post(std::string url, std::string message)
{
    ServerReply reply;
    if(!HasServer())
    {
        co_await NextFrame();
        reply.failure = Failure::NotSent;
        co_return reply;
    }
    const HttpReply http = co_await this->http.Post(url, key->Seal(message));
    reply.StatusCode = http.status;
    reply.failure = http.failure;
    // Stores the opened text and tests it in one step. An empty body is not opened, so DataAsBytes
    // stays unset.
    if(!http.body.empty() && !(reply.DataAsBytes = key->Open(http.body)))
    {
        Log::Warning("{0}: a reply that cannot be read", url);
        // Counts as NoAnswer rather than NotSent, because the server may have carried out the
        // request.
        reply = {0, std::nullopt, Failure::NoAnswer};
    }
    co_return reply;
}

Task<ServerReply> NetManager::Ask(const std::string &url, const google::protobuf::MessageLite &message)
{
    return Send(url, Envelope(user.SyncTs()) + message.SerializeAsString());
}

Task<ServerReply> NetManager::AskOnce(const std::string &url, const google::protobuf::MessageLite &message)
{
    return outbox.Send(url.substr(address.size()), message.SerializeAsString()); // the address may be another one after the next start
}

// Must shorten the address in the same way as AskOnce, or the two would not use the same name. The
// URL has to begin with the address.
Outbox::Answer &NetManager::Answered(const std::string &url) { return outbox.Answered(url.substr(address.size())); }

std::shared_ptr<HttpTaskPB> NetManager::DoTaskPB(const std::string &url, HttpTaskPB::Callback callback,
                                                 const google::protobuf::MessageLite &message)
{
    // Token and time are fixed here and not in SendPost, so sending the task again repeats the
    // same bytes.
    return std::make_shared<HttpTaskPB>(*this, url, Envelope(user.SyncTs()) + message.SerializeAsString(), std::move(callback));
}

Task<HttpReply> NetManager::GetSigned(std::string path, std::map<std::string, std::string> parameters, std::size_t limit, double seconds)
{
    if(!HasServer())
    {
        co_await NextFrame();
        co_return HttpReply{0, "", Failure::NotSent};
    }
    // Milliseconds to seconds. It replaces a "ts" that the caller may have passed.
    parameters["ts"] = ToText(user.ServerTime() / 1000);
    const std::string url = address + SignedAddress(*key, path, parameters);
    co_return co_await http.Get(url, limit, seconds);
}

// ---- time and login ----

Task<bool> NetManager::GetUnixTime(std::int64_t)
{
    HttpReply reply;
    // Without a server the reply stays empty and fails the test below, one frame later.
    if(GameUrl.timeUrl.empty())
        co_await NextFrame();
    else
        reply = co_await http.Post(GameUrl.timeUrl + "/time", "");
    const auto info = nlohmann::json::parse(reply.body, nullptr, false); // ServerTimeInfo
    const auto now = info.is_object() ? info.find("Now") : info.end();
    // The upper limit turns down a time in milliseconds, such as 1,700,000,000,000, and keeps the
    // multiplication by 1000 within 64 bits.
    if(reply.status != 200 || now == info.end() || !now->is_number_integer() || *now <= 0 || *now > 1'000'000'000'000)
    {
        Log::Info("GetUnixTime failed");
        co_return false;
    }
    user.SetServerTime(now->get<std::int64_t>() * 1000);
    GameEntry::TimeComponent().SendServerTime(now->get<std::int64_t>() * 1000);
    GameEntry::TimeComponent().CorrectTime(now->get<std::int64_t>());
    Log::Info("GetUnixTime success ts is {0}", user.ServerTime());
    co_return true;
}

Task<> NetManager::SyncTime() { co_await GetUnixTime(); }

Task<> NetManager::LoginIEnumrator()
{
    bool answers = false;
    // The exchange resets the flag, so only the first login after a failed wait skips the time
    // request.
    if(!std::exchange(HasWaitedInVain, false))
        answers = co_await Within(loginTimeout, SyncTime());
    if(answers)
        co_await Within(loginTimeout, Login());
    else // the game need not wait for it any longer
        Run(LogInAgain());
}

// A server that has lost its database finds the player by the device id or creates a new one.
Task<> NetManager::Login()
{
    // The second attempt is only for a token that the server does not accept.
    for(int attempt = 0; attempt < 2; ++attempt)
    {
        pb::Player player;
        player.set_device_id(GameEntry::Device().GetDeviceId());
        if(!user.NewPlayer())
            player.set_token(user.UserToken());
        player.set_ts(user.SyncTs());
        player.set_level(user.Saved.Level());
        player.set_country(user.Country);
        const std::string url = GameUrl.rootUrl + "/sync", message = player.SerializeAsString();
        const ServerReply reply = co_await Send(url, message);
        if(reply.StatusCode == 200 && reply.DataAsBytes && user.HandleLoginPlayerInfo(*reply.DataAsBytes))
        {
            Log::Info("Logged in as player {0}, {1}, ID:{2}", user.PlayerId, user.PlayerName, GameEntry::Device().GetShownId());
            Run(outbox.SendRest());
            // True only for a login started by LogInAgain. The one awaited in LoginIEnumrator is
            // not held in `loggingIn` and fires nothing.
            if(!loggingIn.Done())
                LoggedInAgain.Fire();
            co_return;
        }
        HandleErr(reply, "Login failed");
        // Other failures say nothing about the token, so it is kept for the next login.
        if(reply.StatusCode != 401)
            co_return;
        user.ForgetToken();
    }
}

// ---- the copy on the server ----

void NetManager::AsyncUploadPlayerData(std::function<void()> callback) { Run(UploadPlayerData(std::move(callback))); }

Task<> NetManager::AsyncUploadPlayerDataCoroutine(std::function<void()> callback)
{
    co_await Seconds(0.1);
    AsyncUploadPlayerData(std::move(callback));
}

// Always uploads the current state; a later upload replaces one that is still being repeated.
Task<> NetManager::UploadPlayerData(std::function<void()> callback)
{
    // Each upload takes a number. When upload 5 starts, the loop of upload 4 sees the difference
    // at its next turn and ends.
    const int mine = ++uploads;
    for(double pause = firstPause; mine == uploads && !user.NewPlayer(); pause = std::min(2 * pause, longestPause))
    {
        // Uploading now could replace the good copy on the server with a state that lacks records.
        // The loop waits until they are back.
        if(HasServer() && UserInfo::HasLostRecords()) // the copy is needed first
        {
            co_await RealSeconds(pause);
            continue;
        }
        // Built anew in each turn, so a repeated upload carries the state of that moment.
        pb::Player player;
        player.set_level(user.Saved.Level());
        player.set_data(user.Saved.ToJson());
        const ServerReply reply = co_await Ask(GameUrl.rootUrl + "/async", player);
        if(reply.StatusCode == 200 && callback)
            callback();
        // An answer below 500 is final, even a refusal such as 400, and then the callback is not
        // called. No answer or a server error such as 503 leads to another attempt.
        if((reply.StatusCode != 0 && reply.StatusCode < 500) || address.empty())
            co_return;
        co_await RealSeconds(pause);
    }
}

// Faster than the full upload, which follows if this one is lost.
void NetManager::AsyncUploadPlayerLevel(std::function<void()> callback)
{
    pb::Player player;
    player.set_level(user.Saved.Level());
    // Passes the callback on to the full upload, so it still runs if only that one succeeds.
    const auto onReply = [this, callback](HttpTaskPB &task) {
        if(task.StatusCode != 200)
            AsyncUploadPlayerData(callback);
        else if(callback)
            callback();
    };
    DoTaskPB(GameUrl.rootUrl + "/async", onReply, player)->SendPost();
}

void NetManager::AsyncUploadPlayerName(std::function<void(bool)> callback, std::string name)
{
    pb::Player player;
    player.set_level(user.Saved.Level());
    player.set_name(name);
    const auto onReply = [this, callback, name](HttpTaskPB &task) {
        // The name in the game changes only after the server has accepted it. The callback is told
        // the result in both cases.
        const bool stored = task.StatusCode == 200;
        if(stored)
            user.PlayerName = name;
        if(callback)
            callback(stored);
    };
    DoTaskPB(GameUrl.rootUrl + "/async", onReply, player)->SendPost();
}

void NetManager::PostCampaignInfo()
{
    pb::Campaign campaign;
    campaign.set_storeid(storeId);
    const auto onReply = [this](HttpTaskPB &task) {
        if(task.StatusCode == 200 && task.DataAsBytes)
            user.HandleCampaignInfo(*task.DataAsBytes);
    };
    DoTaskPB(GameUrl.rootUrl + "/other/campaign", onReply, campaign)->SendPost();
}

// ---- pushed messages ----

void NetManager::GetShuShuReadInfo(std::function<void()> successCallback, std::function<void()> errorCallback,
                                   const std::vector<std::int64_t> &ids)
{
    pb::CustomChannelMessages read;
    read.mutable_ids()->Add(ids.begin(), ids.end());
    // The setting holds the ids as one text, separated by spaces, with the latest at the end.
    std::vector<std::string> known = Split(GameEntry::PlayerSettingComponent().ReadSetting(readPushes), ' ');
    for(const std::int64_t id : ids)
        if(!IsRead(id))
            known.push_back(ToText(id));
    std::string text;
    // Keeps the last 100: of 103 entries it starts at index 3, of 40 at index 0.
    for(std::size_t i = known.size() - std::min(known.size(), rememberedPushes); i < known.size(); ++i)
        text += (text.empty() ? "" : " ") + known[i];
    // Saved before the server is asked, so the messages count as read here even if the request
    // fails.
    GameEntry::PlayerSettingComponent().SaveSetting(readPushes, text);

    const auto onReply = [successCallback, errorCallback](HttpTaskPB &task) {
        if(const auto &callback = task.StatusCode == 200 ? successCallback : errorCallback)
            callback();
    };
    DoTaskPB(GameUrl.rootUrl + "/message/shushu/read", onReply, read)->SendPost();
}

bool NetManager::IsRead(std::int64_t pushId) const
{
    const std::vector<std::string> known = Split(GameEntry::PlayerSettingComponent().ReadSetting(readPushes), ' ');
    // Compares whole entries, so 12 is not found in 123. An id that has dropped out of the
    // remembered 100 counts as unread again.
    return std::find(known.begin(), known.end(), ToText(pushId)) != known.end();
}
