/*
 * Ends the running game by throwing Kill out of its frame callback, restarts it from what was
 * saved, and compares the player's coins with those that the recorded events explain.
 * PlayUntilKilled picks the moments and DoSomething supplies the play between them; the difference
 * measured before the first kill must stay the same after each one.
 */
#include "tests/life/LongLife.h"

struct Kill
{
};

// Kills the game at random moments while a player uses every activity, often just after the clock has passed midnight. No kill may lose a
// coin or leave the game unable to start. The environment variable SEED chooses other moments, and KILLS their number.
struct KillTest : LongLife
{
    void PlayUntilKilled()
    {
        const double toMidnight = double(TimeComponent::GetUnixTimeStampOfNextDay()) - game.device.utc;
        // Half of the leaps end up to 3 seconds before midnight, so the day changes during play:
        // with 14,400 seconds left, the leap is between 14,397 and 14,400.
        const double leap = random.Chance(0.5f) ? toMidnight - random.Range(0.f, 3.f) : day * random.Range(0.f, 3.f);
        const int lastFrame = random.Range(20, 2500), leapFrame = random.Range(1, lastFrame);
        // After the kill the count is past both frames, so the callback does nothing more if it is
        // stepped again.
        game.app.stepped.Add(this, [this, leap, leapFrame, lastFrame, frame = 0](float) mutable {
            if(++frame == leapFrame)
                game.device.Pass(leap);
            if(frame == lastFrame)
                throw Kill();
        });
        try
        {
            // Only an exception ends this loop. Others than Kill are not caught here and fail the
            // test.
            for(;;)
                DoSomething();
        }
        catch(const Kill &)
        {
        }
    }
    void DoSomething()
    {
        const std::vector<ActivityType> types = Home().buttons.currentActivities;
        if(!types.empty() && random.Chance(0.3f))
            return Visit(types[std::size_t(random.Range(0, int(types.size())))]);
        // Quitting can cost lives, so one is added before each level.
        Data().PlayerHpData.AddHp();
        player.EnterNextLevel();
        random.Chance(0.2f) ? Quit() : WinAtAHumanPace();
        ComeHome();
    }
};

TEST_F(KillTest, NoMomentLosesACoin)
{
    Log::SetLevel(Log::Level::Error);
    constexpr int allUnlocked = 66;
    player.WinLevels(2);
    Data().LevelData.SetLevelIndex(allUnlocked);
    ASSERT_TRUE(Restart());
    ComeHome();
    const auto unexplained = [this] {
        ledger.ReadEvents(saveFolder / "analytics.jsonl");
        // Coins still waiting to be collected count as owned. With 100 in the wallet, 20 waiting
        // and 120 in the ledger the result is 0; it need not be 0, only constant.
        return Data().PlayerGameData.GoldCnt + Data().RewardGetData.CoinGet - ledger.Coins(Data().LevelData.levelIndex);
    };
    const int before = unexplained();
    const char *kills = std::getenv("KILLS");
    for(int kill = 0, count = kills ? std::atoi(kills) : 15; kill < count; ++kill)
    {
        PlayUntilKilled();
        const auto window = WindowCloser::TopWindow();
        const std::string place = window ? Shows(*window)->GetRootGcom()->Url() : "no window";
        ASSERT_TRUE(Restart()) << "after kill " << kill << " with " << place;
        ComeHome();
        ASSERT_EQ(unexplained(), before) << "after kill " << kill << " with " << place;
    }
    EXPECT_EQ(log.errors, 0) << log.text;
}
