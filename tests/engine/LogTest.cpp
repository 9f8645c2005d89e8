/*
 * Ends a forked copy of the test in four ways, one for each case, and lets the parent read what
 * the log then says. Each child must die by a signal, having written its warning and the cause of
 * its end, and the log it replaced must survive beside it as .old.
 */
#include "engine/base/Log.h"
#include "engine/assets/Bundle.h"
#include "tests/support/TemporaryFolder.h"
#include <cassert>
#include <csignal>
#include <functional>
#include <gtest/gtest.h>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

static void Throw() { throw std::runtime_error("a box"); }
static int Overflow(int depth)
{
    volatile char frame[4096];
    frame[0] = char(depth);
    // Using frame[0] after the call keeps the recursion from being turned into a loop, so each
    // call takes another 4096 bytes until the stack ends.
    return depth ? Overflow(depth + 1) + frame[0] : 0;
}

TEST(Log, TellsWhatEndedTheGameAndKeepsTheLastFile)
{
    const struct
    {
        // The lambda that throws is noexcept, so its exception ends in std::terminate and does not
        // reach the test framework inside the child.
        std::function<void()> crash;
        const char *told;
    } cases[] = {
        {[] { assert(!"a shelf"); }, "\"!\"a shelf\"\" has failed"},
        {[]() noexcept { Throw(); }, "a box"},
        {[] { std::raise(SIGSEGV); }, "The game has crashed: Segmentation fault"},
        {[] { Overflow(1); }, "The game has crashed: Segmentation fault"},
    };
    const TemporaryFolder folder;
    const std::string file = folder / "game.log";
    const auto read = [](const std::string &path) {
        Bytes bytes;
        return ReadFile(path, bytes) ? std::string(bytes.begin(), bytes.end()) : "";
    };
    for(const auto &[crash, told] : cases)
    {
        // Empty in the first round, where neither file exists yet; later it is the log of the
        // child before, which must turn up in .old.
        const std::string before = read(file);
        const pid_t game = fork();
        if(game == 0)
        {
            Log::SetFile(file);
            Log::Warning("a sitting");
            crash();
            _exit(0);
        }
        int status = 0;
        waitpid(game, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status)) << told;
        EXPECT_NE(read(file).find("a sitting"), std::string::npos);
        EXPECT_NE(read(file).find(told), std::string::npos) << read(file);
        EXPECT_EQ(read(file + ".old"), before);
    }
}
