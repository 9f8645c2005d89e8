/*
 * Tests the server from its operator's side. The first tests pass command lines to Obey and
 * compare the answers, beside a game that has logged in as the one real player. The others start
 * the server program itself as a child process and check how it treats signals, an input that ends
 * at once, and a terminal in which it runs first behind and then in front.
 */
#include "server/Console.h"
#include "tests/net/Client.h"
#include <csignal>
#include <cstdio>
#include <pty.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
struct OperatorTest : testing::Test
{
    OperatorTest() { game.Finish(game.net.LoginIEnumrator()); } // as player 1001
    // The colons are needed, since this method hides the function of the same name.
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
    // Gives the level a known value, so that the last line of the test can show that no slip has
    // changed it. Reading "3O", with a letter O, as 3 would show there too.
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
    // Returns what follows the comma in the time at the start, then the answer to a shift from its
    // comma on. Without a comma find gives npos, and npos + 1 is 0, so the whole text is taken. A
    // fresh start therefore gives "" + ", 100 seconds ahead", and the next one " 100 seconds
    // ahead" + ", 200 seconds ahead". With a given time the stored shift does not count, and the
    // sum begins at 100 again.
    const auto ahead = [&](long long stoppedAt) {
        Server::Options options = TestServer::Options(folder, 0);
        options.state = folder / "other.db";
        options.time = stoppedAt;
        Server server(options);
        const std::string atStart = server.ShiftedTime(), answer = server.Shift(100);
        return atStart.substr(atStart.find(',') + 1) + answer.substr(answer.find(','));
    };
    EXPECT_EQ(ahead(0), ", 100 seconds ahead");
    EXPECT_EQ(ahead(0), " 100 seconds ahead, 200 seconds ahead");
    EXPECT_EQ(ahead(1'800'000'000), ", 100 seconds ahead");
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
            // The path is relative, so the test depends on its working directory. If the program
            // cannot be started, the child ends with 9.
            execl("server/game_server", "game_server", "--state", state.c_str(), "--port", "0", nullptr);
            _exit(9);
        }
        for(int i = 0; i < 1000 && !std::filesystem::exists(database); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        // Gives the program time to meet the end of its input; a waitpid of 0 then means that it
        // still runs.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        int result = -1;
        EXPECT_EQ(waitpid(server, &result, WNOHANG), 0) << "the end of the input ends nothing";
        kill(server, signal);
        EXPECT_EQ(waitpid(server, &result, 0), server);
        // A status of 0 means that the program ended by itself with success; a death by the signal
        // would leave the signal's number here.
        EXPECT_EQ(result, 0);
        EXPECT_TRUE(std::filesystem::exists(database));
        // SQLite removes this file when the last connection closes properly, so everything is in
        // the database itself.
        EXPECT_FALSE(std::filesystem::exists(database + "-wal"));
    }
}

TEST(ServerProgram, GoesOnInTheBackgroundOfATerminalAndTakesCommandsInFront)
{
    const TemporaryFolder folder;
    const std::string state = folder / "state";
    int terminal = -1;
    const pid_t shell = forkpty(&terminal, nullptr, nullptr, nullptr);
    if(shell == 0)
    {
        alarm(60);
        const pid_t server = fork();
        // Parent and child both run this, so the new group exists whichever comes first; in the
        // child, server is 0 and means itself. The server is now in the background, where reading
        // from the terminal would stop it by default.
        setpgid(server, 0);
        if(server == 0)
        {
            execl("server/game_server", "game_server", "--state", state.c_str(), "--port", "0", nullptr);
            _exit(9);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1500)); // meanwhile somebody types
        tcsetpgrp(STDIN_FILENO, server);
        int result = -1;
        // WUNTRACED makes a stopped server count as a result too, reported as 8, instead of
        // waiting on.
        waitpid(server, &result, WUNTRACED);
        kill(server, SIGKILL);
        _exit(WIFSTOPPED(result) ? 8 : WEXITSTATUS(result));
    }
    std::string printed;
    const auto hasPrinted = [&](const char *words) {
        char bytes[1000];
        // Searches all that has been printed so far, because the words may be split between two
        // reads. The loop also ends when the terminal closes.
        for(ssize_t size; printed.find(words) == printed.npos && (size = read(terminal, bytes, sizeof bytes)) > 0;)
            printed.append(bytes, std::size_t(size));
        return printed.find(words) != printed.npos;
    };
    EXPECT_TRUE(hasPrinted("Start games with"));
    EXPECT_EQ(write(terminal, "shift 5\n", 8), 8);
    // The terminal echoes what is typed, so the test waits for words that only the answer
    // contains.
    EXPECT_TRUE(hasPrinted("5 seconds ahead"));
    EXPECT_EQ(write(terminal, "quit\n", 5), 5);
    int result = -1;
    EXPECT_EQ(waitpid(shell, &result, 0), shell);
    EXPECT_EQ(result, 0);
    close(terminal);
}
