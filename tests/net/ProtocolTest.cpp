/*
 * Tests the protocol from its smallest parts up to a running server. The first tests take sealing,
 * signed addresses and the check for repeated datagrams by themselves. ServerTest then sends
 * requests from a logged-in game, and the ServerStart tests construct servers of their own to try
 * ports, damaged files, clocks and connections that raw sockets fill with silent, broken or
 * oversized requests. Many checks first show that a proper request works, so that a refusal has
 * only one possible reason.
 */
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "net/protocol/Freshness.h"
#include "net/protocol/Messages.pb.h"
#include "net/protocol/SignedAddress.h"
#include "tests/net/Client.h"
#include <arpa/inet.h>
#include <set>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

TEST(Protocol, OnlyWhoHasTheKeyCanReadOrChangeAMessage)
{
    const TemporaryFolder folder;
    const ServerKey key = ServerKey::LoadOrMake(folder / "key"), same = ServerKey::LoadOrMake(folder / "key"),
                    other = ServerKey::LoadOrMake(folder / "other");
    // Load must not make a missing key, as LoadOrMake does.
    EXPECT_ANY_THROW(ServerKey::Load(folder / "none"));
    struct stat info;
    ASSERT_EQ(stat((folder / "key").c_str(), &info), 0);
    EXPECT_EQ(info.st_mode & 0777, 0600u);

    for(const std::string text : {"", "a", "something longer, with \0 zeros"})
    {
        const std::string sealed = key.Seal(text);
        EXPECT_EQ(same.Open(sealed), text);
        // Sealing the same text twice gives different bytes, so equal messages cannot be
        // recognised from outside.
        EXPECT_NE(key.Seal(text), sealed);
        EXPECT_FALSE(other.Open(sealed));
        // Flips one bit in each byte in turn, so no part of the sealed text may go unchecked.
        for(std::size_t i = 0; i < sealed.size(); ++i)
        {
            std::string changed = sealed;
            changed[i] ^= 1;
            EXPECT_FALSE(key.Open(changed));
        }
        EXPECT_FALSE(key.Open(sealed.substr(1)));
    }
    EXPECT_FALSE(key.Open(""));
}

TEST(Protocol, ASignedAddressHoldsForItselfAndForAWhile)
{
    const TemporaryFolder folder;
    const ServerKey key = ServerKey::LoadOrMake(folder / "key");
    const std::string address = SignedAddress(key, "/a", {{"x", "1&y=2"}, {"ts", "1000"}});
    // The signature is the last parameter, so it begins after the last equals sign, even though
    // the value of x contains one too.
    const std::string sign = address.substr(address.rfind('=') + 1);
    // At 1500 the address is 500 seconds old and still holds; at 1601 it is 601 seconds old and
    // does not.
    EXPECT_TRUE(IsSigned(key, "/a", {{"x", "1&y=2"}, {"ts", "1000"}, {"sign", sign}}, 1500));
    EXPECT_FALSE(IsSigned(key, "/a", {{"x", "1&y=2"}, {"ts", "1000"}, {"sign", sign}}, 1601));
    EXPECT_FALSE(IsSigned(key, "/b", {{"x", "1&y=2"}, {"ts", "1000"}, {"sign", sign}}, 1000));
    // Joined without escaping, x = "1&y=2" and the pair x = 1, y = 2 would be the same text. They
    // must not share a signature.
    EXPECT_FALSE(IsSigned(key, "/a", {{"x", "1"}, {"y", "2"}, {"ts", "1000"}, {"sign", sign}}, 1000));
    EXPECT_FALSE(IsSigned(key, "/a", {{"x", "1&y=2"}, {"ts", "1000"}}, 1000));
}

TEST(Protocol, ADatagramIsTakenOnceAndSoon)
{
    Freshness freshness;
    const long long now = 10'000'000;
    // The arguments are the datagram, the time it was sent and the time it arrives, in
    // milliseconds. The first nonce is refused after 59 seconds as a repeat, while a new one of
    // the same age passes. After 61 seconds age alone is reason enough, so a nonce need not be
    // remembered for longer. A time 200 seconds ahead is refused as well.
    EXPECT_TRUE(freshness.Accept("nonce-----1 rest", now, now));
    EXPECT_FALSE(freshness.Accept("nonce-----1 rest", now, now + 59'000));
    EXPECT_TRUE(freshness.Accept("nonce-----2 rest", now, now + 59'000));
    EXPECT_FALSE(freshness.Accept("nonce-----1 rest", now, now + 61'000));
    EXPECT_FALSE(freshness.Accept("nonce-----3 rest", now + 200'000, now));
}

namespace
{
struct ServerTest : testing::Test
{
    ServerReply Ask(const char *path, const google::protobuf::MessageLite &message)
    {
        return game.Get(game.net.Ask(game.Path(path), message));
    }
    // For requests that must fail: expects a status from 400 up and a body that can be read as
    // Err, and returns its code.
    pb::Err::ErrCode Refused(const char *path, const google::protobuf::MessageLite &message)
    {
        pb::Err err;
        const ServerReply reply = Ask(path, message);
        EXPECT_GE(reply.StatusCode, 400) << path;
        EXPECT_TRUE(reply.Read(err)) << path;
        return err.err_code();
    }
    ServerTest() { game.Finish(game.net.LoginIEnumrator()); }
    TemporaryFolder folder;
    TestServer server{folder};
    Client game{server.server.Url(), server.key, "device-one"};
};
}

TEST_F(ServerTest, AClubKeepsItsRules)
{
    pb::Club club;
    pb::Clubs clubs;
    club.set_name("GRAND");
    ASSERT_TRUE(Ask("/club/qry", club).Read(clubs));
    ASSERT_EQ(clubs.clubs_size(), 1);
    club.Clear();
    // No player has founded a club here, so this one came with the server. The new player's level
    // is below what it asks for.
    club.set_id(clubs.clubs(0).id());
    EXPECT_EQ(Refused("/club/join", club), pb::Err::LevelTooLow);
    club.set_id(99999);
    EXPECT_EQ(Refused("/club/join", club), pb::Err::NotFound);
    EXPECT_EQ(Refused("/club/mod", club), pb::Err::NoClub);

    club.Clear();
    club.set_name("honey LANE");
    EXPECT_EQ(Refused("/club/new", club), pb::Err::NameTaken);
    // The quote and the semicolon must arrive as part of a name and not as SQL.
    club.set_name("'; DROP TABLE clubs; --");
    ASSERT_TRUE(Ask("/club/new", club).Read(club));
    EXPECT_EQ(club.members_size(), 1);
    EXPECT_TRUE(club.members(0).club_leader());

    club.Clear(); // id 0: leave. The answer is a club in which nothing is set
    const ServerReply left = Ask("/club/join", club);
    EXPECT_EQ(left.StatusCode, 200);
    EXPECT_EQ(left.DataAsBytes, "");
}

TEST_F(ServerTest, ARepeatedRequestIsAnsweredAgainAndAnotherOneOfTheSameTimeIsCarriedOut)
{
    const std::int64_t time = game.user.SyncTs();
    const auto found = [&](const char *name) {
        pb::Club club;
        club.set_name(name);
        // Send takes an envelope made by the test, so several requests can carry the same time.
        const ServerReply reply = game.Get(game.net.Send(game.Path("/club/new"), game.net.Envelope(time) + club.SerializeAsString()));
        EXPECT_EQ(reply.StatusCode, 200);
        EXPECT_TRUE(reply.Read(club));
        EXPECT_EQ(club.name(), name);
    };
    found("First Friends");
    found("First Friends");                                   // a new request would be refused
    EXPECT_EQ(Ask("/club/join", pb::Club()).StatusCode, 200); // leaves it
    // Same time but another body: had the server compared only the time, it would have answered
    // with the first club again.
    found("Second Friends");
}

// What a game says that its player has begun costs the server little, whatever it is.
TEST_F(ServerTest, BelievesOnlyBegunPeriodsThatCanExist)
{
    // Tells the server which periods the player has begun and returns the ids of those it then
    // lists as running.
    const auto list = [&](const pb::Events &begun) {
        pb::Events running;
        EXPECT_TRUE(Ask("/event/a", begun).Read(running));
        std::set<std::string> ids;
        for(const pb::Event &event : running.events())
            ids.insert(event.id());
        return ids;
    };
    const auto name = [](pb::Events &begun, const std::string &id, int type) {
        pb::Event &event = *begun.add_events();
        event.set_id(id);
        event.set_type(type);
        event.set_remaining_seconds(1000);
    };
    const std::set<std::string> usual = list({});
    // An id is a kind, a dash and the start in seconds. This start is a day ago, so the periods
    // below fail for their kind and not for their time.
    const std::string start = "-" + ToText(game.user.ServerTime() / 1000 - 86400);
    pb::Events invented;
    // That makes 29,900 kinds, followed by starts at the edge of 64 bits, a start far ahead, an id
    // without a start and an empty one. The list must stay as it was.
    for(int kind = 100; kind < 30'000; ++kind)
        name(invented, ToText(kind) + start, kind);
    for(const char *id : {"8-9223372036854775807", "8--9223372036854775807", "8-99999999999", "8", ""})
        name(invented, id, 8);
    // The id says 12 and the type 16. The same id with type 12 is accepted at the end, so it is
    // the contradiction that is refused.
    name(invented, "12" + start, 16);
    EXPECT_EQ(list(invented), usual);
    const auto begin = std::chrono::steady_clock::now();
    EXPECT_EQ(list({}), usual);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(500)) << "nothing of it is kept";

    pb::Events begun;
    name(begun, "12" + start, 12);
    EXPECT_TRUE(list(begun).contains("12" + start));
}

TEST_F(ServerTest, StrangersAreTurnedAway)
{
    Client stranger(server.server.Url(), server.key, "device-two");
    const ServerReply reply = stranger.Get(stranger.net.Ask(stranger.Path("/live/bank"), pb::Empty()));
    // This client has the right key but has not logged in.
    EXPECT_EQ(reply.StatusCode, 401);

    ServerKey::LoadOrMake(folder / "wrong.key");
    Client wrong(server.server.Url(), folder / "wrong.key", "device-one");
    wrong.Finish(wrong.net.LoginIEnumrator());
    // The login ends without a player, because the two sides cannot read each other's messages.
    EXPECT_EQ(wrong.user.PlayerId, 0);
}

static Server::Options OptionsIn(const TemporaryFolder &folder)
{
    // No port is named here, so the tests read it from the server's address afterwards.
    return {.state = folder / "server.db",
            .key = folder / "server.key",
            .content = CONTENT_DIR "/server.bundle",
            .updates = folder / "updates"};
}

static int PortOf(const Server &server) { return std::stoi(server.Url().substr(server.Url().rfind(':') + 1)); }

static int Connect(const Server &server)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(PortOf(server)));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
    // A server that never answers makes recv fail after 60 seconds instead of holding up the test
    // for good. The caller closes the connection.
    const timeval timeout{60, 0};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof(timeout));
    connect(connection, reinterpret_cast<const sockaddr *>(&address), sizeof(address));
    return connection;
}

// Sends a request's header without any body and returns the status of the answer.
static int StatusOf(const Server &server, const std::string &headers)
{
    // Each line in headers must end with \r\n; the one added here makes the empty line that ends
    // the header. The status stands at positions 9 to 11 of "HTTP/1.1 200". If no answer comes,
    // the spaces remain and cannot be taken for 200.
    const int connection = Connect(server);
    const std::string request = "POST /time HTTP/1.1\r\n" + headers + "\r\n";
    std::string answer(12, ' '); // "HTTP/1.1 200"
    // Without MSG_NOSIGNAL, sending to a connection that the server has closed would end the whole
    // test program.
    if(send(connection, request.data(), request.size(), MSG_NOSIGNAL) > 0)
        recv(connection, answer.data(), answer.size(), MSG_WAITALL);
    close(connection);
    return int(ToInteger(answer.substr(9)));
}

TEST(ServerStart, RefusesBodiesOfUnknownSizeBeforeReadingThem)
{
    const TemporaryFolder folder;
    const Server server(OptionsIn(folder));
    // No body is ever sent, so each answer has to come from the header alone. Chunked encoding is
    // refused even beside a length, and its name in small letters must be recognised too.
    EXPECT_EQ(StatusOf(server, "Content-Length: 0\r\n"), 200);
    EXPECT_EQ(StatusOf(server, "Content-Length: 5\r\ntransfer-encoding: chunked\r\n"), 411);
    EXPECT_EQ(StatusOf(server, "Content-Length: 900\r\nContent-Encoding: gzip\r\n"), 415);
    EXPECT_EQ(StatusOf(server, ""), 411);
}

TEST(ServerStart, StopsReadingOversizedHeaders)
{
    const TemporaryFolder folder;
    const Server server(OptionsIn(folder));
    std::string headers = "Content-Length: 0\r\n";
    // Each line has 1010 bytes, 101,000 in all. The proper request afterwards shows that the
    // server has survived them.
    for(int line = 0; line < 100; ++line)
        headers += "Filler: " + std::string(1000, 'a') + "\r\n";
    EXPECT_NE(StatusOf(server, headers), 200);
    EXPECT_EQ(StatusOf(server, "Content-Length: 0\r\n"), 200);
}

TEST(ServerStart, ConnectionsThatSendNothingOrLittleKeepNobodyWaiting)
{
    const TemporaryFolder folder;
    const Server server(OptionsIn(folder));
    std::vector<int> connections;
    for(int i = 0; i < 200; ++i)
    {
        connections.push_back(Connect(server));
        // Every second connection stops in the middle of a header's name; the others stay silent.
        if(i % 2)
            send(connections.back(), "POST /time HTTP/1.1\r\nContent", 27, MSG_NOSIGNAL);
    }
    const auto begin = std::chrono::steady_clock::now();
    EXPECT_EQ(StatusOf(server, "Content-Length: 0\r\n"), 200);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(3));
    for(const int connection : connections)
        close(connection);
}

// The server may open 64 files, and takes half of them for connections.
TEST(ServerStart, AnswersEveryWholeRequestWhenManyConnectAtOnce)
{
    const TemporaryFolder folder;
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // The limit holds for the whole process, test and server alike. It is low only while the
    // server is constructed, because the test itself opens 500 sockets below. The hard limit stays
    // as it is, since a lowered one could not be raised again without privileges.
    const rlimit few{64, files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &few);
    const Server server(OptionsIn(folder));
    setrlimit(RLIMIT_NOFILE, &files);

    // Connects all before it sends anything, so the server faces the whole number at once. An
    // empty text sends nothing and leaves the connections silent.
    const auto open = [&](int count, const std::string &text) {
        std::vector<int> connections;
        for(int i = 0; i < count; ++i)
            connections.push_back(Connect(server));
        for(const int connection : connections)
            send(connection, text.data(), text.size(), MSG_NOSIGNAL);
        return connections;
    };
    // These announce 2,000,000 bytes and send 70,000, so the server cannot finish reading them.
    // With the silent ones, 200 connections compete with the whole requests, far more than the 64
    // files allow.
    std::vector<int> others = open(100, "POST /time HTTP/1.1\r\nContent-Length: 2000000\r\n\r\n" + std::string(70'000, 'a'));
    for(const int silent : open(100, ""))
        others.push_back(silent);

    const auto begin = std::chrono::steady_clock::now();
    int answered = 0;
    // The answers are read in the order of connecting, and each of the 300 has to be a 200; a
    // connection closed without an answer is not counted.
    for(const int connection : open(300, "POST /time HTTP/1.1\r\nContent-Length: 3\r\n\r\nabc"))
    {
        char answer[12] = {};
        recv(connection, answer, sizeof answer, MSG_WAITALL);
        answered += std::string_view(answer, sizeof answer) == "HTTP/1.1 200";
        close(connection);
    }
    EXPECT_EQ(answered, 300);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
    for(const int connection : others)
        close(connection);
}

TEST(ServerStart, KeepsItsTimeWhileItsGameStandsStill)
{
    const TemporaryFolder folder;
    Server server(OptionsIn(folder));
    Client game(server.Url(), folder / "server.key", "device-one");
    // Follow is called once and not again. The clock must run on by itself during the 2.1 seconds,
    // so anything from 1.5 to 3.5 seconds later is accepted.
    server.Follow(1'800'000'000);
    std::this_thread::sleep_for(std::chrono::milliseconds(2100));
    game.Finish(game.net.SyncTime());
    EXPECT_NEAR(double(game.user.ServerTime()) / 1000, 1'800'000'002.5, 1);
}

TEST(ServerStart, FailsOnAPortThatAnotherServerUses)
{
    const TemporaryFolder folder, other;
    const Server first(OptionsIn(folder));
    // A folder of its own leaves the port as the only thing that the two servers share.
    Server::Options second = OptionsIn(other);
    second.port = PortOf(first);
    EXPECT_THROW(Server{second}, std::runtime_error);
}

TEST(ServerStart, ReplacesADamagedDatabaseOrKey)
{
    struct Case
    {
        const char *file;
        std::size_t from, length; // overwritten; a length of 0 empties the file
    } cases[] = {{"server.db", 0, 100}, {"server.db", 8192, 20000}, {"server.key", 0, 0}};
    // The first case destroys the header of the database, the second leaves it whole and damages
    // what lies from byte 8192 to 28,191, and the third empties the key.
    for(const auto &[file, from, length] : cases)
    {
        const TemporaryFolder folder;
        // This server makes the files and is gone at the end of the line, so nothing has them open
        // when they are damaged.
        Server{OptionsIn(folder)}.Url();
        Bytes bytes, kept;
        ASSERT_TRUE(ReadFile(folder / file, bytes));
        ASSERT_GE(bytes.size(), from + length);
        std::fill_n(bytes.begin() + long(from), length, 'x');
        bytes.resize(length ? bytes.size() : 0);
        ASSERT_TRUE(WriteFile(folder / file, bytes.data(), bytes.size()));

        // Begins after the preparation, so the one expected error belongs to the start with the
        // damaged file.
        const Log::Watch log;
        EXPECT_NO_THROW(Server{OptionsIn(folder)}) << file;
        EXPECT_EQ(log.errors, 1) << log.text;
        // The damaged file is kept under another name, byte for byte, and not thrown away.
        EXPECT_TRUE(ReadFile(folder / file + ".damaged", kept));
        EXPECT_EQ(kept, bytes);
    }
}

TEST(ServerStart, SchedulesActivitiesToTheEndOf2040)
{
    const TemporaryFolder folder;
    Server::Options options = OptionsIn(folder);
    options.time = 2'240'049'600; // Christmas Day 2040, noon
    // With the time given in the options the server starts in that year at once, so its calendar
    // must reach that far.
    const Server server(options);
    Client game(server.Url(), options.key, "device-one");
    game.Finish(game.net.LoginIEnumrator());
    pb::Events events;
    ASSERT_TRUE(game.Get(game.net.Ask(game.Path("/event/a"), pb::EventRequest())).Read(events));
    EXPECT_GE(events.events_size(), 3);
}

// A datagram that somebody caught and sends again, from another place, must not bring them the club's chat.
TEST_F(ServerTest, ACaughtDatagramIsWorthNothing)
{
    const int thief = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(ToInteger(game.user.SocketAdd.substr(game.user.SocketAdd.find(':') + 1))));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // Connecting a UDP socket sends nothing; it sets where send goes and lets in only what comes
    // from the server.
    ASSERT_EQ(connect(thief, reinterpret_cast<sockaddr *>(&address), sizeof address), 0);
    // Sends from the second socket and keeps the game running for up to 0.3 seconds while it looks
    // for an answer there. Silence counts as refused.
    const auto answers = [&](const std::string &datagram) {
        char answer[1000];
        EXPECT_GT(send(thief, datagram.data(), datagram.size(), 0), 0);
        return game.WaitFor([&] { return recv(thief, answer, sizeof answer, MSG_DONTWAIT) > 0; }, 0.3);
    };

    pb::Message alive;
    alive.set_type(pb::Message::Alive);
    alive.set_token(game.user.UserToken());
    alive.set_ts(game.user.SyncTs());
    const std::string first = game.net.Key()->Seal(alive.SerializeAsString());
    // The first one is answered, so its form is right and each later silence has its own reason:
    // the same bytes again, a time 100 seconds back, a foreign token, and no seal. The middle two
    // are sealed anew, so they are not refused as repeats.
    EXPECT_TRUE(answers(first));
    EXPECT_FALSE(answers(first));
    alive.set_ts(game.user.SyncTs() - 100'000);
    EXPECT_FALSE(answers(game.net.Key()->Seal(alive.SerializeAsString())));
    alive.set_ts(game.user.SyncTs());
    alive.set_token("somebody else");
    EXPECT_FALSE(answers(game.net.Key()->Seal(alive.SerializeAsString())));
    EXPECT_FALSE(answers(alive.SerializeAsString()));
    close(thief);
}
