/*
 * Checks that saved values survive what can happen to a player's file: a killed process, another
 * reader, damage, a full disk or missing rights. Most tests write through one Preferences object,
 * let it end, and read the result through a fresh one, because the destructor also saves. Two
 * tests fork a child that saves without pause and reports each finished save through a pipe, so
 * the parent knows what must be in the file at the least.
 */
#include "engine/assets/Preferences.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Database.h"
#include "engine/base/Log.h"
#include "tests/support/FullDisk.h"
#include "tests/support/TemporaryFolder.h"
#include <chrono>
#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <optional>
#include <sys/fsuid.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

TEST(Preferences, KeepEachKindUnderItsKey)
{
    const TemporaryFolder folder;
    {
        Preferences player(folder / "player.db");
        player.SetText("name", "Zoë; DROP TABLE preferences");
        player.SetInteger("ticks", 1LL << 60);
        player.SetFloat("whole", 2);
        player.SetInteger("gone", 1);
        player.Save();
        // Deleted after the last explicit Save, so only the end of the scope can bring this to the
        // file.
        player.Delete("gone");
    }
    const Preferences player(folder / "player.db");
    EXPECT_EQ(player.GetText("name"), "Zoë; DROP TABLE preferences");
    EXPECT_EQ(player.GetInteger("ticks"), 1LL << 60);
    EXPECT_EQ(player.GetFloat("whole"), 2);
    EXPECT_EQ(player.GetInteger("whole", -1), -1) << "another kind";
    EXPECT_FALSE(player.Has("gone"));
    const auto everyone = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
    // The object is still open, so files that the database keeps beside its own are checked as
    // well.
    for(const auto &file : std::filesystem::directory_iterator(folder.path))
        EXPECT_EQ(file.status().permissions() & everyone, std::filesystem::perms::none) << file;
}

// A process that earns and spends until it is killed. It exits by itself when saving fails.
[[noreturn]] static void Play(const std::string &file, int report)
{
    // Ends the process after 30 seconds if nobody kills it, also when the loop below waits for a
    // save that never succeeds.
    alarm(30);
    Preferences player(file);
    // Goes on from the stored number, so the rounds of a test build on each other.
    for(long long i = player.GetInteger("earned") + 1;; ++i)
    {
        // The three values belong together. The note's first letter follows from the number, 27
        // gives b, so a mix of two saves can be told.
        player.SetInteger("earned", i);
        player.SetText("note", std::string(3000, char('a' + i % 26)));
        player.SetInteger("spent", i);
        // A call of Save alone does not prove that anything was written; only a higher count does,
        // and only then may the number be reported.
        for(const unsigned before = player.SaveCount(); player.SaveCount() == before;)
            player.Save();
        if(write(report, &i, sizeof i) < 0)
            _exit(1);
    }
}

TEST(Preferences, LoseNothingWhereverTheGameIsKilled)
{
    const TemporaryFolder folder;
    for(int round = 0; round < 12; ++round)
    {
        int reports[2];
        ASSERT_EQ(pipe(reports), 0);
        const pid_t game = fork();
        if(game == 0)
            Play(folder / "player.db", reports[1]);
        // While the parent held this end open, the reads after the kill would wait for ever
        // instead of meeting the end of the pipe.
        close(reports[1]);
        long long saved = 0, seen = 0;
        // Each round kills later, after 5 reports in the first and 5 + 37 * 11 = 412 in the last,
        // to meet different moments of saving.
        for(int i = 0; i < 5 + 37 * round && read(reports[0], &seen, sizeof seen) == sizeof seen; ++i)
            saved = seen;
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        // Reports may still be in the pipe from before the kill; they count as promised too.
        while(read(reports[0], &seen, sizeof seen) == sizeof seen)
            saved = seen;
        close(reports[0]);

        const Preferences player(folder / "player.db");
        // May be more than reported, since the kill can fall between a save and its report.
        EXPECT_GE(player.GetInteger("earned"), saved);
        EXPECT_EQ(player.GetInteger("earned"), player.GetInteger("spent"));
        EXPECT_EQ(player.GetText("note")[0], 'a' + player.GetInteger("earned") % 26);
    }
}

// Such as a database viewer or a backup. The last one to close the file deletes its log.
TEST(Preferences, LoseNothingAfterAnotherProgramHasReadTheFile)
{
    const TemporaryFolder folder;
    const std::string file = folder / "player.db";
    int reports[2];
    ASSERT_EQ(pipe(reports), 0);
    const pid_t game = fork();
    if(game == 0)
        Play(file, reports[1]);
    close(reports[1]);
    long long saved = 0, seen = 0;
    const auto playUntil = [&](auto &&reached) {
        using Clock = std::chrono::steady_clock;
        for(const auto end = Clock::now() + std::chrono::seconds(30); Clock::now() < end;)
        {
            // This blocks, so the time limit is looked at only between reports. If none come, the
            // child's alarm closes the pipe and ends the wait.
            if(read(reports[0], &seen, sizeof seen) != sizeof seen)
                return false;
            saved = seen;
            // Throws if the log file is missing, so the test also fails if the other reader takes
            // the log away from the running game.
            if(reached(std::filesystem::file_size(file + "-wal")))
                return true;
        }
        return false;
    };
    EXPECT_TRUE(playUntil([](std::uintmax_t log) { return log > 4u << 20; }));
    // The other program: it opens the file, reads it and closes it again within this statement,
    // while the game goes on saving.
    EXPECT_FALSE(Database(file).Run("SELECT key FROM preferences").empty());
    EXPECT_TRUE(playUntil([](std::uintmax_t log) { return log < 1u << 20; })) << "the log shrinks again";
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
    while(read(reports[0], &seen, sizeof seen) == sizeof seen)
        saved = seen;
    close(reports[0]);
    EXPECT_GE(Preferences(file).GetInteger("earned"), saved);
}

TEST(Preferences, KeepADamagedFileAsideAndBeginAgain)
{
    const TemporaryFolder folder;
    const std::string file = folder / "player.db", damage(2000, 'x');
    // The errors are counted while the object is still open; its destructor saves the text and
    // closes the file for the next call.
    const auto play = [&](int errors) {
        const Log::Watch log;
        Preferences player(file);
        player.SetText("name", std::string(9000, 'n'));
        EXPECT_EQ(log.errors, errors) << log.text;
    };
    play(0);
    play(0);
    Bytes bytes;
    ASSERT_TRUE(ReadFile(file, bytes));
    bytes.resize(bytes.size() / 2); // cut off
    ASSERT_TRUE(WriteFile(file, bytes.data(), bytes.size()));
    play(1);
    ASSERT_TRUE(WriteFile(file, damage.data(), damage.size())); // something else
    play(1);
    play(0);
    Bytes aside;
    EXPECT_TRUE(ReadFile(file + ".damaged", aside));
    EXPECT_EQ(aside, bytes);
    // The second damaged file gets a name of its own and does not replace the first.
    EXPECT_TRUE(ReadFile(file + ".damaged2", aside));
    EXPECT_EQ(aside, Bytes(damage.begin(), damage.end()));
}

TEST(Preferences, GoOnInMemoryWhereNothingCanBeWritten)
{
    const Log::Watch log;
    Preferences player("/nowhere/player.db");
    EXPECT_EQ(log.errors, 1);
    EXPECT_NE(log.text.find("/nowhere/player.db"), std::string::npos);
    player.SetInteger("coins", 5);
    player.Save();
    EXPECT_EQ(player.GetInteger("coins"), 5);
    // Still the one error from opening: the Save above must not complain again.
    EXPECT_EQ(log.errors, 1);
}

TEST(Preferences, RefuseToHideASaveThatCannotBeOpened)
{
    const TemporaryFolder folder;
    Preferences(folder / "player.db").SetInteger("coins", 730);
    {
        const FullDisk full;
        // Beginning with an empty store here would look to the player like a lost save, so opening
        // has to throw.
        EXPECT_THROW(Preferences(folder / "player.db"), std::runtime_error);
    }
    EXPECT_EQ(Preferences(folder / "player.db").GetInteger("coins"), 730);
}

TEST(Preferences, RefuseASaveThatCannotBeWritten)
{
    const TemporaryFolder folder;
    const std::string file = folder / "player.db";
    Preferences(file).SetInteger("coins", 730);
    // The file becomes read-only, and the folder can be entered by other users but not written by
    // them. Both calls return 0 on success, hence the sum.
    ASSERT_EQ(chmod(file.c_str(), 0444) + chmod(folder.path.c_str(), 0755), 0);
    // Changes the user for file access only and returns the one before, which is needed to go
    // back. Without root it sets the same user again, whom the mode 0444 stops already.
    const int user = setfsuid(geteuid() == 0 ? 65534 : geteuid()); // root could write it
    // Braces, because Preferences(file) as a statement would declare a variable named file.
    EXPECT_THROW(Preferences{file}, std::runtime_error);
    setfsuid(uid_t(user));
    chmod(file.c_str(), 0600);
    EXPECT_EQ(Preferences(file).GetInteger("coins"), 730);
}

TEST(Preferences, SaveAFirstSittingWhenRoomComesBack)
{
    const TemporaryFolder folder;
    const Log::Watch log;
    // Both are optionals so that the test can choose their ends: room comes back first, then the
    // object is destroyed and saves once more.
    std::optional<FullDisk> full(std::in_place);
    // No save exists yet, so there is nothing to hide and opening must not throw, unlike with an
    // existing file.
    std::optional<Preferences> player(folder / "player.db");
    player->SetInteger("coins", 5);
    player->Save();
    full.reset();
    EXPECT_TRUE(player->SaveFailed());
    EXPECT_EQ(player->SaveCount(), 0u);
    player.reset();
    EXPECT_EQ(Preferences(folder / "player.db").GetInteger("coins"), 5);
}
