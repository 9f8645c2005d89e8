#pragma once
#include "engine/base/Event.h"
#include "frame/GameEntry.h"
#include "net/HttpTaskPB.h"
#include "net/Outbox.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

class ServerKey;
class UserInfo;
namespace google::protobuf
{
class MessageLite;
}

// Sends all requests to the servers. Every request completes or times out, and the game continues without a reply.
class NetManager
{
public:
    // The servers' address, and the key that they share with the game. Without an address nothing is ever sent.
    NetManager(UserInfo &user, std::string address, std::shared_ptr<const ServerKey> key);
    ~NetManager();

    struct
    {
        std::string timeUrl;     // of the clock's requests
        std::string rootUrl;     // of the game's requests
        std::string purchaseUrl; // of those about purchases
    } GameUrl;
    bool HasServer() const { return !address.empty() && key; }
    bool HotfixSwitch = false; // newer tables and bundles than the packaged ones may be fetched and used

    // The player's token and the server's time are added to every message.
    Task<ServerReply> Ask(const std::string &url, const google::protobuf::MessageLite &message);
    std::shared_ptr<HttpTaskPB> DoTaskPB(const std::string &url, HttpTaskPB::Callback callback,
                                         const google::protobuf::MessageLite &message);

    // For requests that must be carried out exactly once: repeated until the server answers, also after the next start. Only if the server
    // could not be reached at all (failure NotSent) it is dropped, and the caller must react.
    Task<ServerReply> AskOnce(const std::string &url, const google::protobuf::MessageLite &message);

    // Fires once for every AskOnce to this address that the server answers, also for one of an earlier run of the game. Rewards in the
    // reply must be granted here, not by the caller of AskOnce. Subscribe before the login.
    Outbox::Answer &Answered(const std::string &url);

    Task<bool> GetUnixTime(std::int64_t time = 0);
    Task<> SyncTime(); // the same, for callers that do not need the result
    Task<> LoginIEnumrator();
    bool HasWaitedInVain = false; // set by the step before the login, which then does not wait again, and clears it
    Event<> LoggedInAgain;        // the server no longer knew the token, because of a login on another device or a lost database

    void PostCampaignInfo();
    void AsyncUploadPlayerData(std::function<void()> callback = nullptr); // repeated until the server has it
    Task<> AsyncUploadPlayerDataCoroutine(std::function<void()> callback = nullptr);
    void AsyncUploadPlayerLevel(std::function<void()> callback = nullptr);
    void AsyncUploadPlayerName(std::function<void(bool stored)> callback, std::string name);

    // Acknowledges push messages. From then on they are not handled again, even if the acknowledgement is lost.
    void GetShuShuReadInfo(std::function<void()> successCallback, std::function<void()> errorCallback,
                           const std::vector<std::int64_t> &ids);
    bool IsRead(std::int64_t pushId) const;

    // Shared by the classes of this folder.
    UserInfo &User() { return user; }
    const std::shared_ptr<const ServerKey> &Key() const { return key; }
    const std::string &Address() const { return address; }
    void Run(Task<> routine) { routines.Run(std::move(routine)); }
    void WaitForReplies() { http.WaitForReplies(); }
    std::string Envelope(std::int64_t ts) const; // the fields with which every message begins
    // If the server refuses the token, the game logs in again and repeats the message.
    Task<ServerReply> Send(std::string url, std::string message);
    // An address whose parameters are readable: signed instead of encrypted.
    Task<HttpReply> GetSigned(std::string path, std::map<std::string, std::string> parameters, std::size_t limit,
                              double seconds = HttpClient::defaultTimeout);

private:
    Task<ServerReply> Post(std::string url, std::string message);
    Task<> LogInAgain();
    Task<> Login();
    Task<> UploadPlayerData(std::function<void()> callback);

    UserInfo &user;
    const std::string address;
    const std::shared_ptr<const ServerKey> key;
    HttpClient http;
    Outbox outbox{*this};
    int uploads = 0;
    double nextLogin = 0; // the earliest time of another one, so that two devices of a player do not log each other out all the time
    Task<> loggingIn;
    Scope routines;
    GameEntry::Registered<NetManager> registered{*this};
};
