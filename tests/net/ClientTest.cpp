/*
 * Runs the game's network code against a server in the same process and checks what survives lost
 * requests, restarts and second logins. A test logs a Client in first; for chat it then sets the
 * club and opens the socket. Requests go through NetManager and chat through UdpSocketManager,
 * while the test advances the game until an answer shows. The temporary folder carries state from
 * one server or client to the next.
 */
#include "tests/net/Client.h"
#include "frame/GameEvents.h"
#include "net/protocol/Messages.pb.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <optional>
#include <sys/socket.h>
#include <unistd.h>

namespace
{
struct ClientTest : testing::Test
{
    // The folder is declared first, so it exists before the server and is removed after it.
    TemporaryFolder folder;
    TestServer server{folder};
    std::string url = server.server.Url();
};
}

TEST_F(ClientTest, WhatWasUploadedComesBackToAnEmptiedDevice)
{
    std::int64_t id = 0;
    {
        Client first(url, server.key, "device-one");
        first.Finish(first.net.LoginIEnumrator());
        id = first.user.PlayerId;
        EXPECT_GT(id, 1000);
        EXPECT_FALSE(first.user.NewPlayer());
        first.level = 7;
        first.coins = 345;
        bool stored = false;
        first.net.AsyncUploadPlayerData([&] { stored = true; });
        EXPECT_TRUE(first.WaitFor([&] { return stored; }));
        first.level = 8;
        stored = false;
        first.net.AsyncUploadPlayerLevel([&] { stored = true; }); // without the coins: they stay
        EXPECT_TRUE(first.WaitFor([&] { return stored; }));
    }
    // The same device without a save file: it starts with level 1 and 100 coins, which must give
    // way to the server's 8 and 345.
    Client emptied(url, server.key, "device-one");
    emptied.Finish(emptied.net.LoginIEnumrator());
    EXPECT_EQ(emptied.user.PlayerId, id);
    EXPECT_EQ(emptied.level, 8);
    EXPECT_EQ(emptied.coins, 345);

    emptied.coins = 1; // spent since the last upload: the device knows best
    emptied.user.SetTeamAskCount(2);
    emptied.Finish(emptied.net.LoginIEnumrator());
    EXPECT_EQ(emptied.coins, 1);
    EXPECT_EQ(emptied.user.TeamAskCount(), 2);
    // The operator's level 3 outlasts the upload of level 9, while the 400 coins of that upload
    // are accepted. The next login brings both back, and setting coins to 1 before it shows that
    // they come from the server.
    server.server.SetLevel(id, 3); // unless an operator changed the account
    emptied.level = 9;             // won before the game could know
    emptied.coins = 400;
    bool stored = false;
    emptied.net.AsyncUploadPlayerData([&] { stored = true; });
    EXPECT_TRUE(emptied.WaitFor([&] { return stored; }));
    emptied.coins = 1;
    emptied.Finish(emptied.net.LoginIEnumrator());
    EXPECT_EQ(emptied.level, 3);
    EXPECT_EQ(emptied.coins, 400);

    Client other(url, server.key, "device-two");
    other.Finish(other.net.LoginIEnumrator());
    EXPECT_NE(other.user.PlayerId, id);
    EXPECT_EQ(other.level, 1);
}

// Status and body as callers tell them apart
TEST_F(ClientTest, EachFailureEndsTheRequestAndSaysWhatItWas)
{
    Client game(url, server.key, "the-device");
    game.Finish(game.net.LoginIEnumrator());
    using Kind = Faults::Kind;
    using Failure = HttpReply::Failure;
    // Status 0 stands for no usable answer and comes with a failure. An error from the server is
    // an answer, so it has status 500 and no failure. Only status 200 has a body.
    struct Case
    {
        Kind fault;
        int status;
        Failure failure;
    } cases[] = {
        {Kind::RequestLost, 0, Failure::NoAnswer}, {Kind::ReplyLost, 0, Failure::NoAnswer}, {Kind::Garbled, 0, Failure::NoAnswer},
        {Kind::Error, 500, Failure::None},         {Kind::Late, 200, Failure::None},
    };
    for(const auto &[fault, status, failure] : cases)
    {
        server.server.faults.Next(fault, 1);
        const ServerReply reply = game.Get(game.net.Ask(game.Path("/live/bank"), pb::Empty()));
        EXPECT_EQ(reply.StatusCode, status) << int(fault);
        EXPECT_EQ(reply.failure, failure) << int(fault);
        EXPECT_EQ(reply.DataAsBytes.has_value(), status == 200) << int(fault);
    }

    // The request gets no answer and must end by itself between 14 and 16 seconds. An answer with
    // another status would add 100, so a count of 1 proves a single call with status 0.
    server.server.faults.Next(Kind::Silent, 1);
    int answers = 0;
    game.net
        .DoTaskPB(
            game.Path("/live/bank"), [&](HttpTaskPB &task) { answers += task.StatusCode == 0 ? 1 : 100; }, pb::Empty())
        ->SendPost();
    game.Pass(14);
    EXPECT_EQ(answers, 0);
    game.Pass(2);
    EXPECT_EQ(answers, 1);
}

// The server gives each device its own token and forgets the one before.
TEST_F(ClientTest, ALoginOnAnotherDeviceCostsTheFirstOneNoRequest)
{
    Client game(url, server.key, "device-one");
    game.Finish(game.net.LoginIEnumrator());
    // A second login under the same device id, whose reply the client does not take in, so its own
    // token is out of date.
    pb::Player other;
    other.set_device_id("device-one");
    ASSERT_EQ(game.Get(game.net.Send(game.Path("/sync"), other.SerializeAsString())).StatusCode, 200);
    int again = 0;
    game.net.LoggedInAgain.Add(this, [&] { ++again; });
    pb::Bank bank;
    // The first request has to log in again and still succeed. The second uses the new token,
    // which is why LoggedInAgain fires once for both.
    EXPECT_EQ(game.Get(game.net.AskOnce(game.Path("/live/get"), pb::Empty())).StatusCode, 200);
    EXPECT_TRUE(game.Get(game.net.Ask(game.Path("/live/bank"), pb::Empty())).Read(bank));
    EXPECT_EQ(bank.helps_size(), 1) << "it was carried out once";
    EXPECT_EQ(again, 1);
}

// Binding to port 0 lets the system choose a free port, and getsockname reads it back. Tests that
// restart a server need a number known beforehand, so that the url stays the same.
static int FreePort()
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    const int probe = socket(AF_INET, SOCK_STREAM, 0);
    bind(probe, reinterpret_cast<sockaddr *>(&address), size);
    getsockname(probe, reinterpret_cast<sockaddr *>(&address), &size);
    close(probe);
    return ntohs(address.sin_port);
}

// Founds a club and returns its id. The reply is read into the message that was sent.
static std::int64_t Found(Client &game, const char *name)
{
    pb::Club club;
    club.set_name(name);
    const ServerReply reply = game.Get(game.net.Ask(game.Path("/club/new"), club));
    EXPECT_TRUE(reply.Read(club));
    return club.id();
}

// Returns a count and not just a yes, so that a text that was sent twice shows.
static auto Heard(const Client &game, const char *text) { return std::ranges::count(game.chat.ChatInfoList, text, &ChatInfo::ChatText); }

TEST(Chat, ATextThatHasNotArrivedIsSentOnceByTheNextRun)
{
    const TemporaryFolder folder;
    const int port = FreePort();
    std::optional<TestServer> server(std::in_place, folder, port);
    // Copies, because the server they come from is destroyed in the first run.
    const std::string url = server->server.Url(), key = server->key;
    for(int run = 0; run < 3; ++run)
    {
        Client game(url, key, "device-one", folder / "player.db");
        game.Finish(game.net.LoginIEnumrator());
        if(run == 0)
            game.user.TeamId = Found(game, "Alpha");
        game.chat.InitUdpSocket();
        ASSERT_TRUE(game.WaitFor([&] { return game.chat.IsConnected; }));
        if(run > 0)
        {
            // The second run sends the text that the first left in player.db. The third must still
            // find it once, which shows that it was not sent again.
            EXPECT_TRUE(game.WaitFor([&] { return Heard(game, "Good night") == 1; }));
            continue;
        }
        // With the server gone the text cannot arrive. The game gets one frame and is then
        // destroyed, so only the saved file can carry the text on.
        server.reset();
        game.chat.SendUdpMessage(UdpSocketManager::Chat, "Good night");
        game.Frame();
        server.emplace(folder, port);
    }
}

TEST(Chat, ARefusedTextHoldsUpNoOther)
{
    const TemporaryFolder folder;
    TestServer server(folder);
    Client game(server.server.Url(), server.key, "device-one");
    game.Finish(game.net.LoginIEnumrator());
    game.user.TeamId = Found(game, "Alpha");
    game.chat.InitUdpSocket();
    ASSERT_TRUE(game.WaitFor([&] { return game.chat.IsConnected; }));
    // A text of nothing but wide spaces and one with a line separator are refused. The limit of
    // five seconds below shows that the third does not wait for them to be tried again.
    for(const char *text : {"　　", "two\u2028lines", "a good text"})
        game.chat.SendUdpMessage(UdpSocketManager::Chat, text);
    const double begin = game.device.utc;
    EXPECT_TRUE(game.WaitFor([&] { return Heard(game, "a good text") == 1; }));
    EXPECT_LT(game.device.utc - begin, 5);
}

TEST(Chat, ComesBackWithARestartedServerAndKeepsATextInItsClub)
{
    const TemporaryFolder folder;
    const int port = FreePort();
    std::optional<TestServer> server(std::in_place, folder, port);
    Client game(server->server.Url(), server->key, "device-one");
    game.Finish(game.net.LoginIEnumrator());
    game.user.TeamId = Found(game, "Alpha");
    game.chat.InitUdpSocket();
    ASSERT_TRUE(game.WaitFor([&] { return game.chat.IsConnected; }));

    server.reset();
    game.chat.SendUdpMessage(UdpSocketManager::Chat, "said before the game noticed");
    // Long enough for the game to notice that the connection is lost.
    game.Pass(60);
    EXPECT_FALSE(game.chat.IsConnected);
    server.emplace(folder, port);
    EXPECT_TRUE(game.WaitFor([&] { return Heard(game, "said before the game noticed") == 1; }));

    // The player now belongs to Beta on the server, while TeamId still names Alpha. A text written
    // in between must not turn up in Beta.
    const std::int64_t beta = Found(game, "Beta"); // the game learns it later
    game.chat.SendUdpMessage(UdpSocketManager::Chat, "only for Alpha");
    game.Pass(3);
    game.chat.LeaveClub();
    game.user.TeamId = beta;
    game.chat.SendUdpMessage(UdpSocketManager::Chat, "for Beta");
    EXPECT_TRUE(game.WaitFor([&] { return Heard(game, "for Beta"); }));
    // Fetches what the server has stored. Waiting for a second entry makes sure that the list has
    // come before the absence of the text is checked.
    game.chat.SendLatest();
    EXPECT_TRUE(game.WaitFor([&] { return game.chat.ChatInfoList.size() > 1; })) << "her arrival and the text";
    EXPECT_FALSE(Heard(game, "only for Alpha"));
}

TEST(Http, TheGameTalksToNobodyInTheClearButToThisComputer)
{
    SmallGame game;
    HttpClient http;
    for(const char *address : {"http://example.org/", "http://127.0.0.1.example.org/", "http://127.0.0.1@example.org/",
                               "file:///etc/passwd", "ftp://127.0.0.1/", "http://localhost.example.org/", "", "no address"})
    {
        const HttpReply reply = game.Get(http.Get(address));
        EXPECT_EQ(reply.failure, HttpReply::Failure::Refused) << address;
    }
}

// A push message is handled once, however often it comes.
TEST_F(ClientTest, APushedMessageIsHandledOnceAndThenTheServerKnows)
{
    // Lives through both starts, so a message that is handled again would be in the list twice.
    struct Listener : Trackable
    {
        void OnPush(const HandleShuShuPushEventArg &event)
        {
            for(const auto &[id, content, channel] : event.ShuShuMessageTuple)
                messages.push_back(channel + content);
            GameEntry::NetManager().GetShuShuReadInfo(nullptr, nullptr, {std::get<0>(event.ShuShuMessageTuple[0])});
        }
        std::vector<std::string> messages;
    } listener;
    for(int start = 0; start < 2; ++start)
    {
        // Both starts share player.db, the only place on the device that can remember the message.
        Client game(url, server.key, "the-device", folder / "player.db");
        game.events.Subscribe(listener, &Listener::OnPush);
        game.Finish(game.net.LoginIEnumrator());
        if(start == 0)
            server.server.Push(game.user.PlayerId, "announcement", "{}");
        server.server.faults.Next(Faults::Kind::RequestLost, start == 0 ? 1000 : 0); // it does not hear that the message was read
        game.chat.InitUdpSocket();
        EXPECT_TRUE(game.WaitFor([&] { return !listener.messages.empty(); }));
        // The condition is never true, so this waits its full 0.2 and gives a second delivery time
        // to come. In the second start the wait above ends at once, because the list is already
        // filled.
        game.WaitFor([] { return false; }, 0.2);
    }
    EXPECT_EQ(listener.messages, std::vector<std::string>{"announcement{}"});
}
