#pragma once
#include "engine/base/Event.h"
#include "frame/GameEntry.h"
#include "net/protocol/Freshness.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class ChatSocket;
class NetManager;
namespace pb
{
class Message;
}

// A row of the club's chat.
struct ChatInfo
{
    enum Kind
    {
        Text = 0,
        Ask = 1,   // for lives
        Notice = 2 // a player joined or left
    };

    std::int64_t ChatId = 0;
    int Type = Text;
    std::int64_t PlayerID = 0;
    std::string Name, ChatText;
    int LivesCount = 0;                     // given to this ask so far
    std::vector<std::int64_t> MemberIdList; // who gave them
    bool Joined = false;                    // of a notice; false: left
};

// Carries club chat and push messages over UDP. Lost rows are detected and requested again.
class UdpSocketManager
{
public:
    enum MsgType
    {
        Chat = 6
    };

    explicit UdpSocketManager(NetManager &net);
    ~UdpSocketManager();

    void InitUdpSocket(); // connects to the address that the login returned; reconnects if called again
    bool IsConnected = false;

    void SendUdpMessage(MsgType type, const std::string &content); // nothing while there is no connection
    void SendLatest();                                             // asks for the latest rows
    void LeaveClub();                                              // drops the rows, and the player's texts that have not arrived

    Event<> LifeReceived;               // a club mate gave a life to the player's own ask
    std::vector<ChatInfo> ChatInfoList; // the oldest first

    // Adds a life to the row of an ask, and removes the row with the last one. False: no such row, or this giver is counted already.
    bool CountGift(std::int64_t ask, std::int64_t giver);

private:
    struct Unconfirmed // a text that the server has not confirmed yet; kept over the end of the game
    {
        std::int64_t seq = 0, club = 0;
        std::string content;
        int attempts = 0;
    };

    Task<> CheckConnection();
    Task<> RepeatLatest();
    void Open();
    void Send(pb::Message &message);
    void SayNext();
    void LoadUnconfirmed();
    void SaveUnconfirmed() const;
    void Receive(const std::string &sealed, const std::string &plain);
    void Handle(const pb::Message &message);
    void OnRow(const pb::Message &row);
    void OnPush(const pb::Message &push);

    NetManager &net;
    std::shared_ptr<ChatSocket> socket;
    Freshness freshness;
    double heardAt = 0;
    std::int64_t lastSeq = 0, newestRow = 0; // of the server's rows
    std::vector<Unconfirmed> unconfirmed;
    std::vector<std::int64_t> seenPushes;
    Task<> checking, repeating;
    std::shared_ptr<bool> alive = std::make_shared<bool>(true); // what the socket's thread has posted may outlive this
    GameEntry::Registered<UdpSocketManager> registered{*this};
};
