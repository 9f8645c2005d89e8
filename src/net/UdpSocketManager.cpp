/*
 * Keeps the club's chat in step with the chat server over a socket that may lose messages.
 * CheckConnection runs once a second: it keeps the connection alive, fetches the server's time
 * when needed and repeats the oldest unconfirmed text. What arrives goes through Receive to
 * Handle, which replaces the whole list, adds a single row or passes on pushes. newestRow links
 * these paths: if it differs from what the server names, rows were missed and the list is
 * requested until it comes. Texts wait in unconfirmed, which is also saved, until their own row
 * comes back.
 */
#include "net/UdpSocketManager.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "net/ChatSocket.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "net/protocol/Messages.pb.h"
#include <algorithm>
#include <nlohmann/json.hpp>

using nlohmann::json;

static constexpr PlayerSetting<std::string> unconfirmedTexts{"UnconfirmedTexts"};
static constexpr double aliveEvery = 4, silence = 15, latestPause = 1; // seconds
static constexpr int maxAttempts = 30, livesPerAsk = 5;
static constexpr std::size_t longestText = 2000; // bytes
static constexpr std::size_t mostRows = 500;

UdpSocketManager::UdpSocketManager(NetManager &net) : net(net) { LoadUnconfirmed(); }
UdpSocketManager::~UdpSocketManager() = default;

void UdpSocketManager::InitUdpSocket()
{
    if(net.User().SocketAdd.empty())
        return Log::Info("未获取Socket地址");
    Log::Info("Init Udp Socket");
    // Texts saved for another club must not be sent after a change of club, so they are dropped
    // before the first round of CheckConnection.
    if(std::erase_if(unconfirmed, [this](const Unconfirmed &text) { return text.club != net.User().TeamId; }))
        SaveUnconfirmed();
    checking = CheckConnection();
}

void UdpSocketManager::Open()
{
    socket.reset();
    try
    {
        // The message is handled by the scheduler that is current here, not inside the socket's
        // callback. The manager may be gone by the time the posted work runs; the weak pointer
        // then has expired and the message is discarded.
        const auto deliver = [this, &scheduler = Scheduler::Current(), self = std::weak_ptr(alive)](std::string sealed, std::string plain) {
            scheduler.Post([=, this] {
                if(!self.expired())
                    Receive(sealed, plain);
            });
        };
        socket = std::make_shared<ChatSocket>(net.User().SocketAdd, net.Key(), deliver);
    }
    catch(const std::exception &error)
    {
        // The socket stays null after a failure, and Send then does nothing.
        Log::Warning("{0}", error.what());
    }
}

// Called once a second. A server that does not answer may only have another time than the game.
Task<> UdpSocketManager::CheckConnection()
{
    Open();
    IsConnected = false;
    double askTime = Scheduler::Current().RealNow() + silence;
    for(;; co_await RealSeconds(1))
    {
        const double now = Scheduler::Current().RealNow();
        if(IsConnected && now - heardAt > silence)
            IsConnected = false;
        // Without the server's time nothing can be sent, so it is requested in every round until
        // it is known. Otherwise a silent server leads to a new request only every 15 seconds.
        if(!IsConnected && (net.User().ServerTime() == 0 || now >= askTime))
        {
            askTime = now + silence;
            co_await net.GetUnixTime();
        }
        // Any accepted message counts as a sign of life. If the last came at second 0, Alive goes
        // out in each round from second 4 on, and only after second 15 without a reply is the
        // connection taken as lost.
        if(!IsConnected || now - heardAt >= aliveEvery)
        {
            pb::Message alive;
            alive.set_type(pb::Message::Alive);
            Send(alive);
        }
        SayNext();
    }
}

void UdpSocketManager::Send(pb::Message &message)
{
    // A message that cannot go out now is not queued. The callers make up for this by sending
    // again in a later round.
    if(!socket || net.User().ServerTime() == 0)
        return;
    message.set_token(net.User().UserToken());
    message.set_ts(net.User().SyncTs());
    socket->Send(message.SerializeAsString());
}

// Each text has a number, by which the server recognises a repetition and the game its own text.
void UdpSocketManager::SendUdpMessage(MsgType type, const std::string &content)
{
    if(!IsConnected || type != Chat || content.empty() || content.size() > longestText)
        return;
    // Numbers must keep rising even if the clock stands still or goes back: after 1000, a time of
    // 1000 gives 1001, while a time of 5000 gives 5000.
    lastSeq = std::max<std::int64_t>(lastSeq + 1, TimeComponent::Ts());
    unconfirmed.push_back({lastSeq, net.User().TeamId, content});
    SaveUnconfirmed();
    // With more than one text waiting, the first is still under way, and this one's turn comes
    // when that is confirmed or dropped.
    if(unconfirmed.size() == 1)
        SayNext();
}

void UdpSocketManager::LeaveClub()
{
    if(!unconfirmed.empty())
        Log::Info("The player has left the club before {0} chat texts arrived there", unconfirmed.size());
    unconfirmed.clear();
    SaveUnconfirmed();
    ChatInfoList.clear();
}

void UdpSocketManager::LoadUnconfirmed()
{
    const std::string saved = GameEntry::PlayerSettingComponent().ReadSetting(unconfirmedTexts);
    if(saved.empty())
        return;
    try
    {
        // The fields are read by position and must stay in the order in which SaveUnconfirmed
        // writes them: number, club, content.
        for(const json &text : json::parse(saved))
            unconfirmed.push_back({text.at(0), text.at(1), text.at(2)});
    }
    catch(const json::exception &error)
    {
        Log::Error("{0}: {1}", unconfirmedTexts.key, error.what());
    }
    // New texts must get higher numbers than the saved ones, or a confirmation could remove the
    // wrong text.
    for(const Unconfirmed &text : unconfirmed)
        lastSeq = std::max(lastSeq, text.seq);
}

void UdpSocketManager::SaveUnconfirmed() const
{
    json texts = json::array();
    for(const Unconfirmed &text : unconfirmed)
        texts.push_back({text.seq, text.club, text.content});
    // Content that is not valid UTF-8 gets replacement characters here; by default dump would
    // throw.
    GameEntry::PlayerSettingComponent().SaveSetting(unconfirmedTexts, texts.dump(-1, ' ', false, json::error_handler_t::replace));
}

// The next text waits until the server has this one, so they cannot overtake each other. A text outlives any failure of the server; it is
// only given up if the server answers and still does not take it.
void UdpSocketManager::SayNext()
{
    if(!unconfirmed.empty() && unconfirmed.front().attempts >= maxAttempts)
    {
        Log::Info("The chat server does not take a text; it is dropped");
        unconfirmed.erase(unconfirmed.begin());
        SaveUnconfirmed();
    }
    if(unconfirmed.empty())
        return;
    Unconfirmed &text = unconfirmed.front();
    // Only attempts during a connection count, and a lost connection starts the count again. After
    // 30 of them without a confirmation, the next call drops the text and sends the one behind it
    // at once.
    text.attempts = IsConnected ? text.attempts + 1 : 0;
    pb::Message message;
    message.set_type(pb::Message::Chat);
    message.set_seq(text.seq);
    message.set_club(text.club);
    message.set_content(text.content);
    Send(message);
}

void UdpSocketManager::SendLatest()
{
    if(repeating.Done())
        repeating = RepeatLatest();
}

Task<> UdpSocketManager::RepeatLatest()
{
    // Has no end of its own: Handle cancels it when the list arrives.
    for(;;)
    {
        pb::Message latest;
        latest.set_type(pb::Message::Latest);
        Send(latest);
        co_await RealSeconds(latestPause);
    }
}

void UdpSocketManager::Receive(const std::string &sealed, const std::string &plain)
{
    pb::Message message;
    // A message that is not accepted changes nothing, not even heardAt, so it cannot keep the
    // connection looking alive.
    if(!message.ParseFromString(plain) || !freshness.Accept(sealed, message.ts(), net.User().ServerTime()))
        return;
    heardAt = Scheduler::Current().RealNow();
    IsConnected = true;
    Handle(message);
}

static ChatInfo Read(const pb::Message &message)
{
    ChatInfo row;
    row.ChatId = message.id();
    row.PlayerID = message.player_id();
    row.Name = message.name();
    if(message.type() == pb::Message::Chat)
        row.ChatText = message.content();
    else if(message.type() == pb::Message::Ask)
    {
        row.Type = ChatInfo::Ask;
        row.LivesCount = message.gifts_size();
        for(const pb::Player &giver : message.gifts())
            row.MemberIdList.push_back(giver.id());
    }
    else
    {
        row.Type = ChatInfo::Notice;
        row.Joined = message.type() == pb::Message::Join;
        row.ChatText = Format("{0} {1} the team", message.name(), row.Joined ? "Join" : "Leave");
    }
    return row;
}

void UdpSocketManager::Handle(const pb::Message &message)
{
    switch(message.type())
    {
    case pb::Message::Alive:
        // Alive carries the id of the server's newest row. A different one here means that rows
        // were missed, which matters only to a player in a club.
        if(message.id() != newestRow && net.User().TeamId)
            SendLatest();
        break;
    case pb::Message::Latest:
        repeating.Cancel();
        newestRow = message.id();
        ChatInfoList.clear();
        for(const pb::Message &row : message.rows())
            ChatInfoList.push_back(Read(row));
        if(newestRow == 0 && net.User().TeamId != 0) // every club has rows, so the notice of an expulsion was lost
            GameEntry::Event().Fire(UpdateTeamEventArg{});
        GameEntry::Event().Fire(StopLatestCoroutineEventArg{});
        GameEntry::Event().Fire(UpdateChatEventArg{true});
        break;
    case pb::Message::Push:
        OnPush(message);
        break;
    case pb::Message::Chat:
    case pb::Message::Ask:
    case pb::Message::Join:
    case pb::Message::Leave:
    case pb::Message::Gift:
        OnRow(message);
        break;
    default:
        break;
    }
}

void UdpSocketManager::OnRow(const pb::Message &row)
{
    const bool own = row.player_id() == net.User().PlayerId;
    // This comes before the check of the row's id, because a repeated row that is already in the
    // list still confirms the text. A refusal has the id 0 and also removes the text, so that it
    // does not block those behind it.
    if(own && row.type() == pb::Message::Chat && std::erase_if(unconfirmed, [&](const Unconfirmed &text) { return text.seq == row.seq(); }))
    {
        if(row.id() == 0)
            Log::Warning("The chat server has refused a text");
        SaveUnconfirmed();
        SayNext();
    }
    if(row.id() <= newestRow)
        return;
    // Each row names its predecessor. If 7 is the newest here and row 10 names 9, something in
    // between was lost; row 10 is still handled now, and the requested list later replaces
    // everything.
    if(row.previous() != newestRow)
        SendLatest();
    newestRow = row.id();

    if(own && (row.type() == pb::Message::Join || row.type() == pb::Message::Leave))
        return GameEntry::Event().Fire(UpdateTeamEventArg{});
    if(row.type() == pb::Message::Gift)
    {
        const std::int64_t askId = ToInteger(row.content());
        // Must be looked up before CountGift, which removes an ask with its last life.
        const auto ask = std::ranges::find(ChatInfoList, askId, &ChatInfo::ChatId);
        if(ask != ChatInfoList.end() && ask->PlayerID == net.User().PlayerId)
            LifeReceived.Fire();
        if(CountGift(askId, row.player_id()))
            GameEntry::Event().Fire(UpdateChatEventArg{false});
        return;
    }
    // Whoever has left gets no more lives, and a new request replaces the last one.
    if(row.type() == pb::Message::Leave || row.type() == pb::Message::Ask)
        std::erase_if(ChatInfoList, [&](const ChatInfo &info) {
            // An entry with this row's own id is kept; the check below then prevents a second one.
            return info.Type == ChatInfo::Ask && info.PlayerID == row.player_id() && info.ChatId != row.id();
        });
    // The player's own ask may be there already, from the answer to the request.
    if(std::any_of(ChatInfoList.begin(), ChatInfoList.end(), [&](const ChatInfo &info) { return info.ChatId == row.id(); }))
        return;
    ChatInfoList.push_back(Read(row));
    // One row goes for each that is added: the 501st pushes out the oldest.
    if(ChatInfoList.size() > mostRows)
        ChatInfoList.erase(ChatInfoList.begin());
    GameEntry::Event().Fire(UpdateChatEventArg{true});
}

// Returns whether the list has changed. An unknown ask or a giver who is already counted changes
// nothing.
bool UdpSocketManager::CountGift(std::int64_t ask, std::int64_t giver)
{
    const auto row = std::find_if(ChatInfoList.begin(), ChatInfoList.end(),
                                  [&](const ChatInfo &info) { return info.Type == ChatInfo::Ask && info.ChatId == ask; });
    if(row == ChatInfoList.end() || std::count(row->MemberIdList.begin(), row->MemberIdList.end(), giver))
        return false;
    // With 4 lives counted, the fifth completes the ask and its row disappears.
    if(row->LivesCount + 1 >= livesPerAsk)
        ChatInfoList.erase(row);
    else
    {
        ++row->LivesCount;
        row->MemberIdList.push_back(giver);
    }
    return true;
}

// The server repeats a message until it knows that it was read.
void UdpSocketManager::OnPush(const pb::Message &push)
{
    HandleShuShuPushEventArg event;
    std::vector<std::int64_t> read;
    for(const pb::CustomChannelMessage &message : push.pushes())
        if(net.IsRead(message.id()))
            read.push_back(message.id());
        else if(!std::count(seenPushes.begin(), seenPushes.end(), message.id()))
        {
            seenPushes.push_back(message.id());
            event.ShuShuMessageTuple.emplace_back(message.id(), message.content(), message.custom_channel());
        }
    if(!read.empty())
        net.GetShuShuReadInfo(nullptr, nullptr, read);
    if(!event.ShuShuMessageTuple.empty())
        GameEntry::Event().Fire(event);
}
