#include "server/Console.h"
#include "tests/net/Client.h"
#include <csignal>
#include <cstdio>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
struct OperatorTest : testing::Test
{
    OperatorTest() { game.Finish(game.net.LoginIEnumrator()); } // as player 1001
    std::string Obey(const std::string &line) { return ::Obey(server.server, line); }

    TemporaryFolder folder;
    TestServer server{folder};
    Client game{server.server.Url(), server.key, "device-one"};
};
}

TEST_F(OperatorTest, SaysWhatHasChanged)
{
    EXPECT_EQ(Obey("level 1001 30"), "Player1001: level 1 -> 30");
    EXPECT_EQ(Obey(" level  1001 3 "), "Player1001: level 30 -> 3");
    EXPECT_EQ(Obey("campaign 1001 summer"), "Player1001: campaign summer");
    EXPECT_EQ(Obey("fault 3 0"), "The next 0 requests fail");
    EXPECT_EQ(Obey(""), "");
    EXPECT_NE(Obey("help").find(R"(announcement {"params":{"title")"), std::string::npos);
}

TEST_F(OperatorTest, RefusesWhatItDoesNotUnderstand)
{
    Obey("level 1001 30");
    for(const char *slip : {"level 1001 3O",
                            "level 1001 abc",
                            "level 1001 0",
                            "level 1001 3 0",
                            "level 1001",
                            "level Player1001 3",
                            "level 1 30", // a simulated person
                            "level 1002 30",
                            "campaign 1002 summer",
                            "shift 1d",
                            "shift",
                            "fault 7 1",
                            "fault 3 x",
                            "push 1001 announcement",
                            "push 1 announcement {\"params\":{\"coins\":50}}",
                            "push 1001 announcment {\"params\":{\"coins\":50}}",
                            "push 1001 announcement {\"params\":{\"coins\":50}",
                            "push 1001 announcement {\"coins\":50}",
                            "push 1001 announcement {\"params\":{\"reward\":\"1:50\"}}",
                            "push 1001 announcement {\"params\":{\"coins\":\"5O\"}}",
                            "push 1001 announcement {\"params\":{\"coins\":5000000}}",
                            "push 1001 interLevel {\"params\":{\"coins\":50}}"})
    {
        const std::string answer = Obey(slip);
        EXPECT_TRUE(answer.starts_with("Nothing has changed: ")) << slip << ": " << answer;
    }
    EXPECT_EQ(Obey("level 1001 30"), "Player1001: level 30 -> 30");
}

TEST_F(OperatorTest, ShiftedTimeOutlivesARestartButNotInsideAGame)
{
    const auto ahead = [&](long long stoppedAt) {
        Server::Options options = TestServer::Options(folder, 0);
        options.state = folder / "other.db";
        options.time = stoppedAt;
        Server server(options);
        const std::string answer = server.Shift(100);
        return answer.substr(answer.find("UTC, "));
    };
    EXPECT_EQ(ahead(0), "UTC, 100 seconds ahead");
    EXPECT_EQ(ahead(0), "UTC, 200 seconds ahead");
    EXPECT_EQ(ahead(1'800'000'000), "UTC, 100 seconds ahead");
}

TEST(ServerProgram, RunsWithoutInputAndLeavesOneWholeFileWhenASignalEndsIt)
{
    for(const int signal : {SIGTERM, SIGINT})
    {
        const TemporaryFolder folder;
        const std::string state = folder / "state", database = state + "/server.db";
        const pid_t server = fork();
        if(server == 0)
        {
            (void)!std::freopen("/dev/null", "r", stdin);
            (void)!std::freopen("/dev/null", "w", stdout);
            execl("server/game_server", "game_server", "--state", state.c_str(), "--port", "0", nullptr);
            _exit(9);
        }
        for(int i = 0; i < 1000 && !std::filesystem::exists(database); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        int result = -1;
        EXPECT_EQ(waitpid(server, &result, WNOHANG), 0) << "the end of the input ends nothing";
        kill(server, signal);
        EXPECT_EQ(waitpid(server, &result, 0), server);
        EXPECT_EQ(result, 0);
        EXPECT_TRUE(std::filesystem::exists(database));
        EXPECT_FALSE(std::filesystem::exists(database + "-wal"));
    }
}
