/*
 * Plays a whole story over real connections, once without and once with injected faults. The mate
 * runs in a forked process and the leader in the test itself, and they keep in step only through
 * what the server passes on: a greeting each way, an ask for lives, a gift and a thank-you.
 * Afterwards the leader starts again on an empty device and must get everything back, and finally
 * the server goes away and returns while an upload is waiting.
 */
#include "engine/base/Log.h"
#include "net/protocol/Messages.pb.h"
#include "tests/net/Client.h"
#include <csignal>
#include <ctime>
#include <sys/wait.h>
#include <unistd.h>

// Two games, each a process of its own as on two devices, and one server.

static constexpr const char *clubName = "Night Shelf";
static constexpr long long duringARace = 1768269600; // January 13th 2026, two in the morning

// For requests that change something. It has to end in 200 at the first call even with faults on,
// whereas See may try up to 50 times. The checks do not stop the test, so after a failure the
// caller gets an empty or partly filled reply.
template <class Reply> static Reply Once(Client &game, const char *path, const google::protobuf::MessageLite &message)
{
    Reply reply;
    const ServerReply answer = game.Get(game.net.AskOnce(game.Path(path), message));
    EXPECT_EQ(answer.StatusCode, 200) << path;
    EXPECT_TRUE(answer.Read(reply)) << path;
    return reply;
}

// Repeats a request that only reads until it succeeds.
template <class Reply> static Reply See(Client &game, const char *path, const google::protobuf::MessageLite &message = pb::Empty())
{
    Reply reply;
    for(int attempt = 0; attempt < 50; ++attempt)
        if(const ServerReply answer = game.Get(game.net.Ask(game.Path(path), message)); answer.StatusCode == 200 && answer.Read(reply))
            return reply;
    ADD_FAILURE() << path;
    return reply;
}

static void Start(Client &game)
{
    // With faults on a login may fail, so it is repeated until a player id has arrived.
    while(game.user.PlayerId == 0)
        game.Finish(game.net.LoginIEnumrator());
    game.chat.InitUdpSocket();
    EXPECT_TRUE(game.WaitFor([&] { return game.chat.IsConnected; }));
}

static int Heard(const Client &game, const std::string &text)
{
    return int(std::ranges::count_if(game.chat.ChatInfoList, [&](const ChatInfo &row) { return row.Type == 0 && row.ChatText == text; }));
}

static std::vector<std::string> Texts(const Client &game)
{
    std::vector<std::string> texts;
    for(const ChatInfo &row : game.chat.ChatInfoList)
        if(row.Type == 0)
            texts.push_back(row.ChatText);
    return texts;
}

// The pointer leads into the chat list, so use it before the game runs on and the list can change.
// Rows with the player's own name are skipped, because the gift must go to somebody else.
static const ChatInfo *FindAsk(const Client &game)
{
    for(const ChatInfo &row : game.chat.ChatInfoList)
        if(row.Type == 1 && row.Name != game.user.PlayerName)
            return &row;
    return nullptr;
}

static bool IsRanked(Client &game, const std::string &name)
{
    const auto rank = See<pb::Rank>(game, "/rank/player");
    return std::ranges::any_of(rank.rkas(), [&](const pb::Rankable &row) { return row.name() == name; });
}

// The second player: finds the club, joins, chats, and gives a life to whoever asks.
static void PlayTheMate(const std::string &url, const std::string &key)
{
    Client game(url, key, "device-of-the-mate");
    Start(game);
    pb::Club wanted;
    wanted.set_name("night sh");
    pb::Clubs found;
    // The leader may not have founded the club yet, so the search is repeated until it finds
    // exactly one. Part of the name in small letters is enough.
    EXPECT_TRUE(game.WaitFor([&] { return (found = See<pb::Clubs>(game, "/club/qry", wanted)).clubs_size() == 1; }));
    wanted.Clear();
    wanted.set_id(found.clubs(0).id());
    game.user.TeamId = Once<pb::Club>(game, "/club/join", wanted).id();

    game.chat.SendUdpMessage(UdpSocketManager::Chat, "Hello from the mate");
    EXPECT_TRUE(game.WaitFor([&] { return Heard(game, "Hello from the leader") && FindAsk(game); }, 30));
    pb::Message gift;
    gift.set_id(FindAsk(game)->ChatId);
    Once<pb::Message>(game, "/live/help", gift);
    EXPECT_TRUE(game.WaitFor([&] { return Heard(game, "Thank you") && Heard(game, "Hello from the mate"); }, 30));
    // By the time the thanks arrive both greetings have been through the faults. A count of 1
    // shows that none was listed twice.
    EXPECT_EQ(Heard(game, "Hello from the mate"), 1);
    EXPECT_EQ(Heard(game, "Hello from the leader"), 1);
    EXPECT_TRUE(IsRanked(game, game.user.PlayerName));
}

namespace
{
// The second player's game. It is forked before any thread starts, and reads the server's address from a pipe.
class Mate
{
public:
    Mate()
    {
        // The pipe must exist before the fork, so that both processes hold its ends.
        EXPECT_EQ(pipe(line), 0);
        process = fork();
        if(process == 0)
        {
            // The child waits in read until Play writes. It holds the writing end too, so it would
            // see no end of file if the test died; the alarm ends it after 100 seconds at the
            // latest.
            alarm(100);
            char address[200] = {}, *key = address;
            (void)!read(line[0], address, sizeof address - 1);
            // Splits "url key" at the first space: strsep puts a zero there, returns the start and
            // moves key behind it. One byte of the buffer stays unread, so the text is terminated.
            const std::string url = strsep(&key, " ");
            PlayTheMate(url, key);
            // Leaves without unwinding into the parent's test run or flushing its copied output.
            // The exit status, 0 or 1, is all that the parent learns.
            _exit(testing::Test::HasFailure());
        }
    }
    ~Mate()
    {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        close(line[0]);
        close(line[1]);
    }
    void Play(const std::string &url, const std::string &key) { EXPECT_GT(dprintf(line[1], "%s %s", url.c_str(), key.c_str()), 0); }
    // While the mate runs, waitpid returns 0. It reports the end only once, so ended remembers it.
    // After that, result is 0 only for a normal exit with status 0, not for a death by signal.
    bool HasEnded() { return ended || (ended = waitpid(process, &result, WNOHANG) == process); }
    bool WasContent() const { return ended && result == 0; }

private:
    pid_t process = 0;
    int line[2] = {}, result = 0;
    bool ended = false;
};

class EndToEnd : public testing::TestWithParam<float>
{
};
}

TEST_P(EndToEnd, TwoPlayersAndAServerThatComesAndGoes)
{
    const float faults = GetParam();
    // Comes before the server, whose threads must not exist yet at the fork. The mate stays idle
    // until Play, by which time the clock and the faults are set.
    Mate mate;
    TemporaryFolder folder;
    auto server = std::make_unique<TestServer>(folder);
    const std::string url = server->server.Url();
    server->server.Shift(duringARace - std::time(nullptr));
    server->server.faults.Often(faults, 5);
    mate.Play(url, server->key);

    std::int64_t id = 0;
    {
        Client game(url, server->key, "device-of-the-leader", folder / "leader.db");
        Start(game);
        id = game.user.PlayerId;

        pb::Club club;
        club.set_name(clubName);
        game.user.TeamId = Once<pb::Club>(game, "/club/new", club).id();
        EXPECT_TRUE(game.WaitFor([&] { return Heard(game, "Hello from the mate"); }, 30));
        game.chat.SendUdpMessage(UdpSocketManager::Chat, "Hello from the leader");

        Once<pb::Message>(game, "/live/ask", pb::Empty());
        EXPECT_TRUE(game.WaitFor([&] { return See<pb::Bank>(game, "/live/bank").helps_size() == 1; }, 30));
        game.chat.SendUdpMessage(UdpSocketManager::Chat, "Thank you");
        for(int rewards = 0; rewards < 3; ++rewards)
            Once<pb::Bank>(game, "/live/get", pb::Empty());
        const auto bank = See<pb::Bank>(game, "/live/bank");
        // One life from the mate and three rewards make 4. Using one leaves 3, which the second
        // start must find again.
        ASSERT_EQ(bank.helps_size(), 4);
        EXPECT_EQ(bank.helps(0).helper_name().substr(0, 6), "Player");
        pb::Help used;
        used.set_id(bank.helps(0).id());
        EXPECT_EQ(Once<pb::Bank>(game, "/live/use", used).helps_size(), 3);

        EXPECT_TRUE(game.WaitFor([&] { return mate.HasEnded(); }, 60));
        EXPECT_TRUE(mate.WasContent());
        EXPECT_TRUE(game.WaitFor(
            [&] {
                return Texts(game) == std::vector<std::string>{"Hello from the mate", "Hello from the leader", "Thank you"};
            },
            30));

        // Levels, and how far the player came in the race
        game.level = 4;
        game.coins = 777;
        bool stored = false;
        game.net.AsyncUploadPlayerData([&] { stored = true; });
        EXPECT_TRUE(game.WaitFor([&] { return stored; }, 60));
        // The player began at level 1, so level 4 counts as 3 and level 6 at the end as 5.
        EXPECT_EQ(See<pb::Season>(game, "/rank/season").season_level(), 3);
        EXPECT_TRUE(IsRanked(game, game.user.PlayerName));
        pb::Event race;
        const auto running = See<pb::Events>(game, "/event/a");
        for(const pb::Event &event : running.events())
            if(event.type() == 8)
                race.set_id(event.id());
        EXPECT_FALSE(race.id().empty());
        race.set_data("{\"rank\":2}");
        Once<pb::Events>(game, "/event/a/progress", race);
    }

    // Another start on an emptied device
    Client game(url, server->key, "device-of-the-leader");
    Start(game);
    EXPECT_EQ(game.user.PlayerId, id);
    EXPECT_EQ(game.level, 4);
    EXPECT_EQ(game.coins, 777);
    EXPECT_EQ(game.user.LivesBank.size(), 3u);
    EXPECT_NE(game.user.TeamId, 0);
    const auto saved = See<pb::Events>(game, "/event/a/info");
    ASSERT_EQ(saved.events_size(), 1);
    EXPECT_EQ(saved.events(0).data(), "{\"rank\":2}");

    // The server is killed. What the player does meanwhile arrives when it is back.
    const int port = int(ToInteger(url.substr(url.rfind(':') + 1)));
    server.reset();
    EXPECT_NE(game.Get(game.net.Ask(game.Path("/live/bank"), pb::Empty())).StatusCode, 200);
    game.level = 6;
    bool stored = false;
    game.net.AsyncUploadPlayerData([&] { stored = true; });
    game.Pass(15);
    // The callback must wait for an answer from a server; 15 seconds of failed attempts neither
    // call it nor drop the upload.
    EXPECT_FALSE(stored);
    // The same folder brings back the stored state, and the same port is needed because the game
    // keeps its old address.
    server = std::make_unique<TestServer>(folder, port);
    EXPECT_TRUE(game.WaitFor([&] { return stored; }, 30));
    EXPECT_EQ(See<pb::Season>(game, "/rank/season").season_level(), 5);
}

INSTANTIATE_TEST_SUITE_P(Net, EndToEnd, testing::Values(0.f, 0.3f),
                         [](const auto &info) { return info.param > 0 ? "WithEveryFault" : "WithoutFaults"; });
