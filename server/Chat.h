#pragma once
#include "net/protocol/Freshness.h"
#include "net/protocol/Messages.pb.h"
#include "net/protocol/ServerKey.h"
#include "server/Faults.h"
#include "server/World.h"
#include <map>
#include <netinet/in.h>
#include <stop_token>
#include <thread>

// Sends club chat and push messages as datagrams to the clients that were heard from recently. The simulated members
// answer, chat and ask for lives while a player listens.
class Chat
{
public:
    Chat(World &world, const ServerKey &key, Faults &faults, std::mutex &lock, int port); // any free port if it is 0 or taken
    ~Chat();
    std::string Address() const;

    // Adds a row to the club's chat and returns its id.
    long long Say(long long club, pb::Message::MsgType type, const Person &who, const std::string &content, long long seq = 0);

    // Queues messages until the current transaction is committed. If it is rolled back, they are dropped.
    void SendAll();
    void SendNone() { outgoing.clear(); }

private:
    struct Listener
    {
        sockaddr_in address{};
        long long heardAt = 0, club = 0; // when it was last heard from
    };

    void Run(std::stop_token stop);
    void Receive();
    void Handle(const pb::Message &message, const sockaddr_in &from);
    void AnswerAlive(const Person &who);
    void TakeText(const Person &who, const pb::Message &message);
    void Send(long long player, pb::Message message);
    void Tell(long long club, long long alsoTo, const pb::Message &message);
    void DeleteOldRows(long long club);
    pb::Message LatestRows(long long club);
    long long NewestRow(long long club);
    void Describe(const Rows &row, pb::Message &message);
    void SimulateMembers();
    void SimulateMembers(long long club);

    World &world;
    const ServerKey &key;
    Faults &faults;
    std::mutex &lock;
    Freshness freshness;
    int socket = -1, closing = -1, port = 0;
    std::map<long long, Listener> listeners; // by player
    std::vector<std::pair<sockaddr_in, std::string>> outgoing;

    struct Schedule
    {
        long long nextLine = 0, nextAsk = 0;
    };
    std::map<long long, Schedule> schedules; // by club
    long long simulatedUntil = 0;
    std::jthread thread;
};
