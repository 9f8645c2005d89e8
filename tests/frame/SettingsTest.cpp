/*
 * Checks that settings have defaults, keep their stored form and survive a sudden end of the
 * program. For the last, a child process saves two settings in every frame until it is killed, and
 * the parent then opens the same file to see whether the two still match.
 */
#include "tests/frame/SmallGame.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace PlayerSettingEnum;

TEST(Settings, HaveDefaultsAndKeepTheirStoredForm)
{
    SmallGame game;
    auto &settings = game.settings;
    EXPECT_TRUE(settings.ReadSetting(IsMusicOn));
    EXPECT_EQ(settings.ReadSetting(ClientLanguage), -1);
    EXPECT_EQ(settings.ReadSetting(SystemOpenTime), -1);
    EXPECT_EQ(settings.ReadSetting(PlayerInfoToken), "StringNew");

    settings.SaveSetting(IsMusicOn, false);
    settings.SaveSetting(LastTeamAskTimeSpan, -25);
    settings.SaveSetting(ClientLanguage, 3);
    EXPECT_FALSE(settings.ReadSetting(IsMusicOn));
    EXPECT_EQ(settings.ReadSetting(LastTeamAskTimeSpan), -25);
    EXPECT_EQ(game.preferences.GetText("IsMusicOn"), "false");
    EXPECT_EQ(game.preferences.GetText("LastTeamAskTimeSpan"), "-25");
    EXPECT_EQ(game.preferences.GetInteger("ClientLanguage"), 3);

    settings.DeleteSetting(ClientLanguage);
    EXPECT_EQ(settings.ReadSetting(ClientLanguage), -1);
}

// Every frame moves a coin from one setting to another. Whenever the game is killed, no coin is lost or doubled.
TEST(Settings, SurviveAKillAtAnyMoment)
{
    const std::string file = std::filesystem::temp_directory_path() / ("settings" + std::to_string(getpid()));
    // A round waits 700 microseconds longer than the one before, from 0 to 7700, so that the kills
    // strike at different points of a save.
    for(int kill = 0; kill < 12; ++kill)
    {
        std::filesystem::remove(file);
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        const pid_t child = fork();
        if(child == 0)
        {
            SmallGame game(file);
            for(int coin = 0;; ++coin)
            {
                // Both values change before the frame saves them together: coin 20 gives 99,980
                // and 20. A save between the two would let a kill break the sum.
                game.settings.SaveSetting(LastGameState, 100'000 - coin);
                game.settings.SaveSetting(WinStreakCount, coin);
                game.Frame();
                // Tells the parent that 21 frames have been saved, so the stored count is above 0
                // whenever the kill comes.
                if(coin == 20 && write(pipes[1], "x", 1) != 1)
                    _exit(1);
            }
        }
        char ready;
        ASSERT_EQ(read(pipes[0], &ready, 1), 1);
        usleep(kill * 700);
        ::kill(child, SIGKILL);
        // The child must be gone before the file is opened, or it could still be writing.
        waitpid(child, nullptr, 0);
        close(pipes[0]);
        close(pipes[1]);

        SmallGame game(file);
        EXPECT_GT(game.settings.ReadSetting(WinStreakCount), 0);
        EXPECT_EQ(game.settings.ReadSetting(LastGameState) + game.settings.ReadSetting(WinStreakCount), 100'000);
    }
    std::filesystem::remove(file);
}
