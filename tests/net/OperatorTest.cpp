#include "server/Console.h"
#include "tests/net/Client.h"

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
                            "push 1001 interLevel {\"params\":{\"coins\":50}}"})
    {
        const std::string answer = Obey(slip);
        EXPECT_TRUE(answer.starts_with("Nothing has changed. ") || answer.starts_with("shift SECONDS")) << slip << ": " << answer;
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
