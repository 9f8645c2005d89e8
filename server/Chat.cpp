/*
 * Runs the club chat over a UDP socket on the loopback address and plays the simulated club
 * members. One thread waits up to a quarter of a second for a datagram, handles it, and then lets
 * the simulated members act at most once per second of the world's clock. Each datagram and each
 * simulated club is handled under the shared lock in a transaction of its own. Messages made
 * meanwhile are sealed into a queue, which goes out after the commit and is dropped if an
 * exception ends the step. Say is the way into the chat for club and life requests too, and it
 * fills the same queue.
 */
#include "server/Chat.h"
#include "engine/base/Log.h"
#include "net/protocol/Words.h"
#include "server/Lives.h"
#include "server/Routes.h"
#include <arpa/inet.h>
#include <poll.h>
#include <set>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

// Both limits count bytes, not letters. A UDP datagram over IPv4 carries at most 65,507 bytes, so
// maxDatagram stays below that.
static constexpr std::size_t maxText = 2000, maxDatagram = 60'000;
static constexpr int latestRows = 50;
static constexpr long long keptFor = 8 * 86400; // seconds
static constexpr long long forgottenAfter = 30, giftEvery = 20, askEvery = 180, firstLineAfter = 3, firstAskAfter = 10;

Chat::Chat(World &world, const ServerKey &key, Faults &faults, std::mutex &lock, int wanted)
    : world(world), key(key), faults(faults), lock(lock)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    address.sin_port = htons(std::uint16_t(wanted));
    // With 0 as the wanted port this first attempt already takes any free one. If the wanted port
    // is taken, the same socket is bound again with port 0.
    bool isBound = socket >= 0 && bind(socket, reinterpret_cast<sockaddr *>(&address), size) == 0;
    address.sin_port = 0;
    isBound = isBound || (socket >= 0 && bind(socket, reinterpret_cast<sockaddr *>(&address), size) == 0);
    // The system may have chosen the port, so it has to be read back before Address can name it.
    if(!isBound || getsockname(socket, reinterpret_cast<sockaddr *>(&address), &size) != 0)
        throw std::runtime_error("no socket for the chat");
    port = ntohs(address.sin_port);
    closing = eventfd(0, EFD_CLOEXEC);
    // The thread starts last because it uses the socket, the event and, through GiveLife,
    // world.chat.
    world.chat = this;
    thread = std::jthread([this](std::stop_token stop) { Run(stop); });
}

Chat::~Chat()
{
    // The stop request comes before the event, so that the woken thread sees it and leaves its
    // loop. Both descriptors stay open until the thread has ended, as it may still be polling
    // them.
    thread.request_stop();
    eventfd_write(closing, 1);
    thread.join();
    close(socket);
    close(closing);
}

std::string Chat::Address() const { return Format("127.0.0.1:{0}", port); }

void Chat::Run(std::stop_token stop)
{
    // The rows of a failed transaction do not exist, so nobody may hear of them.
    const auto dropUnsent = [this] {
        // The exception has already unwound the guard of Receive or SimulateMembers here. Taking
        // the lock inside them again would block, as std::mutex is not recursive.
        const std::lock_guard guard(lock);
        SendNone();
    };
    while(!stop.stop_requested())
    {
        // The second entry only ends the wait at shutdown. The timeout keeps the simulated members
        // going when no datagram arrives.
        pollfd waiting[] = {{socket, POLLIN, 0}, {closing, POLLIN, 0}};
        const bool something = poll(waiting, 2, 250) > 0 && waiting[0].revents;
        try
        {
            if(something)
                Receive();
            SimulateMembers();
        }
        catch(const Refusal &) // another player was faster: the request for lives is complete
        {
            dropUnsent();
        }
        catch(...)
        {
            Log::Exception("chat server", std::current_exception());
            dropUnsent();
        }
    }
}

void Chat::Receive()
{
    std::string sealed(maxDatagram, '\0');
    sockaddr_in from{};
    socklen_t size = sizeof from;
    // Poll can report a datagram that is gone by the time it is read, so the call must not block.
    const ssize_t received = recvfrom(socket, sealed.data(), sealed.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr *>(&from), &size);
    if(received <= 0 || faults.LosesDatagram())
        return;
    sealed.resize(received);
    const auto plain = key.Open(sealed);
    pb::Message message;
    // The order matters: only a datagram that opens with the key and parses reaches the freshness
    // check, which needs the time inside the message. Whatever fails is dropped without an answer.
    if(!plain || !message.ParseFromString(*plain) || !freshness.Accept(sealed, message.ts(), world.Milliseconds()))
        return;

    // The lock is held until the queue is sent, because other threads that call Say use the same
    // database, listeners and queue.
    const std::lock_guard guard(lock);
    Database::Transaction step(world.db);
    Handle(message, from);
    step.Commit();
    SendAll();
}

void Chat::Handle(const pb::Message &message, const sockaddr_in &from)
{
    const Person who = world.Find(world.db.Number("SELECT id FROM players WHERE token = ?", Sha256(message.token())));
    if(who.id == 0)
        return;
    // This has to come before the answers, since Send looks up the address here. Each message
    // renews the address, so a game whose port has changed is found again. Types not handled below
    // still count as a sign of life.
    listeners[who.id] = {from, world.Now(), who.club};

    if(message.type() == pb::Message::Alive)
        AnswerAlive(who);
    else if(message.type() == pb::Message::Latest)
        Send(who.id, LatestRows(who.club));
    else if(message.type() == pb::Message::Chat)
        TakeText(who, message);
}

// The answer lets the game notice that it has missed a row. The player's push messages follow.
void Chat::AnswerAlive(const Person &who)
{
    pb::Message answer;
    answer.set_type(pb::Message::Alive);
    answer.set_id(NewestRow(who.club));
    Send(who.id, answer);

    pb::Message push;
    push.set_type(pb::Message::Push);
    // Sending does not delete the rows: the ten oldest go out again with each Alive for as long as
    // they are in the table.
    for(auto row = world.db.Ask("SELECT id, content, channel FROM pushes WHERE player = ? ORDER BY id LIMIT 10", who.id); row.Next();)
    {
        pb::CustomChannelMessage &item = *push.add_pushes();
        item.set_id(row.Integer(0));
        item.set_content(row.Text(1));
        item.set_custom_channel(row.Text(2));
    }
    if(push.pushes_size())
        Send(who.id, push);
}

// The game repeats a text until it receives it back; a refused one comes back without a row. One that was on its way while the player
// changed clubs is for the former club only.
void Chat::TakeText(const Person &who, const pb::Message &message)
{
    // Club 0 in the message stands for the current club. After a move from club 3 to club 5, a
    // text marked 3 is refused, while 5 or 0 is accepted.
    const bool isForClub = who.club && (message.club() == 0 || message.club() == who.club);
    if(!isForClub || message.content().size() > maxText || !IsOneLine(message.content()) || Trimmed(message.content()).empty())
    {
        pb::Message refusal;
        refusal.set_type(pb::Message::Chat);
        refusal.set_player_id(who.id);
        refusal.set_seq(message.seq());
        return Send(who.id, refusal);
    }
    // The sequence number makes repeating harmless: a text that is already stored is sent again to
    // its author alone, while a new one goes through Say to the whole club.
    auto row = world.db.Ask("SELECT id, type, player, name, content, seq, previous FROM rows WHERE club = ? AND player = ? AND seq = ?",
                            who.club, who.id, message.seq());
    if(!row.Next())
    {
        Say(who.club, pb::Message::Chat, who, message.content(), message.seq());
        return;
    }
    pb::Message again;
    Describe(row, again);
    Send(who.id, again);
}

// Reads columns by position, so a query whose rows come here must select id, type, player, name,
// content, seq and previous in this order. A request for lives also gets its givers, earliest
// first.
void Chat::Describe(const Rows &row, pb::Message &message)
{
    message.set_id(row.Integer(0));
    message.set_type(pb::Message::MsgType(row.Integer(1)));
    message.set_player_id(row.Integer(2));
    message.set_name(row.Text(3));
    message.set_content(row.Text(4));
    message.set_seq(row.Integer(5));
    message.set_previous(row.Integer(6));
    if(message.type() == pb::Message::Ask)
        for(auto gift = world.db.Ask("SELECT giver FROM gifts WHERE ask = ? ORDER BY at", message.id()); gift.Next();)
            message.add_gifts()->set_id(gift.Integer(0));
}

// The newest rows that fit into one datagram, in chronological order. Requests for lives that are complete, replaced or from a
// player who has left are not among them.
pb::Message Chat::LatestRows(long long club)
{
    std::vector<pb::Message> rows;
    std::set<long long> askers;
    std::size_t size = 0;
    for(auto row = world.db.Ask(
            "SELECT id, type, player, name, content, seq, previous FROM rows WHERE club = ? AND type <> ? ORDER BY id DESC LIMIT ?", club,
            int(pb::Message::Gift), latestRows);
        row.Next();)
    {
        pb::Message message;
        Describe(row, message);
        // Rows come newest first, so the first request seen of a player is the latest, and it
        // hides the older ones even if it is complete itself. With requests 40 and 70 of one
        // player and five gifts for 70, neither is listed.
        if(message.type() == pb::Message::Ask && (!askers.insert(message.player_id()).second || message.gifts_size() >= livesPerAsk ||
                                                  world.Find(message.player_id()).club != club))
            continue;
        // The 8 bytes leave room for the tag and length that protobuf puts before each nested
        // message.
        size += message.ByteSizeLong() + 8;
        if(size > maxDatagram - 200)
            break;
        rows.push_back(std::move(message));
    }
    pb::Message latest;
    latest.set_type(pb::Message::Latest);
    // This counts gift rows too, so it can be higher than the id of the last row listed.
    latest.set_id(NewestRow(club));
    latest.mutable_rows()->Add(rows.rbegin(), rows.rend());
    return latest;
}

// Must run under the lock and inside the caller's transaction, and the caller sends the queue
// after its commit. NewestRow is read before the insert, so previous links each row to the one
// before it in the same club: after rows 10 and 14, row 17 gets 14.
long long Chat::Say(long long club, pb::Message::MsgType type, const Person &who, const std::string &content, long long seq)
{
    world.db.Do("INSERT INTO rows(club, type, player, name, content, seq, previous, at) VALUES(?, ?, ?, ?, ?, ?, ?, ?)", club, int(type),
                who.id, who.name, content, seq, NewestRow(club), world.Now());
    auto row = world.db.Ask("SELECT id, type, player, name, content, seq, previous FROM rows WHERE id = ?", world.db.LastId());
    row.Next();
    pb::Message message;
    Describe(row, message);
    Tell(club, who.id, message);
    DeleteOldRows(club);
    return message.id();
}

// Keeps what the games show, and what counts for the club's gifts of the week.
void Chat::DeleteOldRows(long long club)
{
    // The smallest id among the latest 50 rows that are not gifts. A row is deleted only if it is
    // older than this one and also older than eight days.
    const long long oldest =
        world.db.Number("SELECT MIN(id) FROM (SELECT id FROM rows WHERE club = ? AND type <> ? ORDER BY id DESC LIMIT ?)", club,
                        int(pb::Message::Gift), latestRows);
    const long long from = world.Now() - keptFor;
    // Gifts are found through their rows, so they have to go first.
    world.db.Do("DELETE FROM gifts WHERE ask IN (SELECT id FROM rows WHERE club = ? AND id < ? AND at < ?)", club, oldest, from);
    world.db.Do("DELETE FROM rows WHERE club = ? AND id < ? AND at < ?", club, oldest, from);
}

long long Chat::NewestRow(long long club) { return world.db.Number("SELECT MAX(id) FROM rows WHERE club = ?", club); }

void Chat::Tell(long long club, long long alsoTo, const pb::Message &message)
{
    // The author is added because a player who has just left is no longer among the members. The
    // set keeps a member who is also the author from being told twice.
    std::set<long long> players = {alsoTo};
    for(auto member = world.db.Ask("SELECT id FROM players WHERE club = ?", club); member.Next();)
        players.insert(member.Integer(0));
    for(const long long player : players)
        if(listeners.contains(player))
            Send(player, message);
}

// The message is taken by value because it gets its own time before it is sealed. The player must
// be in listeners, or at() throws.
void Chat::Send(long long player, pb::Message message)
{
    message.set_ts(world.Milliseconds());
    outgoing.emplace_back(listeners.at(player).address, key.Seal(message.SerializeAsString()));
}

void Chat::SendAll()
{
    // A datagram that is lost or cannot be sent at once is not tried again. The queue is emptied
    // in either case.
    for(const auto &[address, sealed] : outgoing)
        if(!faults.LosesDatagram())
            sendto(socket, sealed.data(), sealed.size(), MSG_DONTWAIT, reinterpret_cast<const sockaddr *>(&address), sizeof address);
    outgoing.clear();
}

// ---- simulated members ----

static const char *const lines[] = {
    "Hello everybody!",         "Stuck again, tomorrow is another day", "Three in a row today",      "Who else loves the tea shelf?",
    "Thank you for the lives!", "That was close: one second left",      "Good morning, shopkeepers", "Almost got the big chest",
    "New here, hello!",         "Somebody ate all the cookies",
};

void Chat::SimulateMembers()
{
    // Compares for equality, so the members also carry on after the clock has been set back.
    if(world.Now() == simulatedUntil)
        return;
    simulatedUntil = world.Now();
    const std::lock_guard guard(lock);
    std::erase_if(listeners, [&](const auto &entry) { return entry.second.heardAt < world.Now() - forgottenAfter; });
    std::set<long long> clubs;
    for(const auto &[player, listener] : listeners)
        clubs.insert(listener.club);
    for(const long long club : clubs)
        if(club)
        {
            // With one transaction per club, a failure in one club does not undo what clubs before
            // it have already committed and sent.
            Database::Transaction step(world.db);
            SimulateMembers(club);
            step.Commit();
            SendAll();
        }
}

void Chat::SimulateMembers(long long club)
{
    std::vector<Person> mates = world.People(club);
    // Pace 0 marks the real players; the others are simulated.
    std::erase_if(mates, [](const Person &person) { return person.pace == 0; });
    if(mates.empty())
        return;
    const long long now = world.Now();
    // Only a club seen for the first time gets these starting times; try_emplace leaves an
    // existing schedule alone. The next times are counted from now, so a long pause is followed by
    // one line, not by all that were missed.
    Schedule &schedule = schedules.try_emplace(club, Schedule{now + firstLineAfter, now + firstAskAfter}).first->second;
    if(now >= schedule.nextLine)
    {
        Say(club, pb::Message::Chat, world.random.Pick(mates), lines[world.random.Range(0, int(std::size(lines)))]);
        schedule.nextLine = now + world.random.Range(60, 240);
    }
    if(now >= schedule.nextAsk)
    {
        Say(club, pb::Message::Ask, world.random.Pick(mates), "");
        schedule.nextAsk = now + askEvery;
    }

    // Every twenty seconds, each player who has asked gets a life.
    std::vector<long long> open;
    // The later of the request and its newest gift must be at least 20 seconds old: asked at 100,
    // the first life comes at 120 and the next at 140. The ids are collected first because
    // GiveLife writes to the tables read here.
    for(auto row = world.db.Ask(
            "SELECT rows.id FROM rows JOIN players ON players.id = player WHERE rows.club = ? AND type = ? AND pace = 0 AND at > ? AND "
            "MAX(at, (SELECT IFNULL(MAX(gifts.at), 0) FROM gifts WHERE ask = rows.id)) <= ?",
            club, int(pb::Message::Ask), now - 86400, now - giftEvery);
        row.Next();)
        open.push_back(row.Integer(0));
    for(const long long ask : open)
        if(const Person &mate = world.random.Pick(mates);
           world.db.Number("SELECT COUNT(*) FROM gifts WHERE ask = ?", ask) < livesPerAsk &&
           !world.db.Number("SELECT COUNT(*) FROM gifts WHERE ask = ? AND giver = ?", ask, mate.id))
            GiveLife(world, mate, ask);
}
