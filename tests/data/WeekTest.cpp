/*
 * Plays two random weeks of sessions, each ended by a kill, and compares the game with a ledger
 * kept beside it. Play starts a game from the files the last one left, corrects its clock, does
 * random deeds and checks the results. Kill copies the files for the next session, and Away lets
 * time pass in between. The true time is in now, which the device's clock may contradict. Whenever
 * the preferences are saved, the ledger in them must match the records, or a kill would separate
 * the two.
 */
#include "engine/base/Random.h"
#include "tests/data/PlayerGame.h"
#include "tests/support/TemporaryFolder.h"
#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>

// Computes what the player should own from the true time, independently of the game's records. Saved in the same frame as they are.
namespace
{
// The defaults are what a new player owns. The times are in seconds of Week::now, so they do not
// follow the device's clock.
struct Ledger
{
    int coins = 100, hints = 3, level = 1;
    double livesFull = 0, livesFree = 0, magnetsFree = 0; // until then

    static void Members(auto &&member)
    {
        member("coins", &Ledger::coins);
        member("hints", &Ledger::hints);
        member("level", &Ledger::level);
        member("livesFull", &Ledger::livesFull);
        member("livesFree", &Ledger::livesFree);
        member("magnetsFree", &Ledger::magnetsFree);
    }
};

// A week of a player who changes the device's clock and always kills the game.
class Week
{
public:
    explicit Week(std::uint64_t seed) : random(seed) {}

    void Live()
    {
        device.zoneOffset = 3600;
        device.utc = start + 26 * 3600; // wrong, until the server is asked
        for(int session = 0; now < 7 * 86400; ++session)
        {
            Play(session == 0);
            Away();
            // A wrong state would be carried into the later sessions, so the week ends at the
            // first failure.
            if(::testing::Test::HasFailure())
                return;
        }
        EXPECT_GT(ledger.level, 50);
    }

private:
    static constexpr double start = 1'774'500'000; // March 26th 2026; summer time begins on the 29th

    void Play(bool first)
    {
        PlayerGame game(Disk(), [this](PlayerGame &game) {
            game.device = device;
            game.device.summerBegins = 1'774'746'000;
            game.device.summerEnds = 1'792'890'000;
        });
        running = &game;
        // Later sessions read the ledger from the same storage as the records, so a deed lost in
        // the kill is missing from both.
        if(first)
            ledger = {};
        else
            Json::Read(game.preferences.GetText("ledger"), ledger);
        Pass(random.Range(1, 5));
        // These lives are lost while the clock is still 26 hours ahead, and must come back on time
        // after the correction.
        for(int i = 0; first && i < 3; ++i)
            PlayLevel(false);
        game.clock.CorrectTime(std::int64_t(start + now));
        Pass(2);
        Check("after the start");

        for(int deeds = random.Range(first ? 3 : 0, 12); deeds > 0; --deeds)
        {
            Do(random.Range(0, 10));
            // Leaves without Save, so the last deed may be lost; the next session replaces the
            // ledger in memory with the saved one.
            if(deeds == 1 && random.Chance(0.7f))
                break; // killed within the frame
            Save();
            Pass(random.Range(1, 4));
            Check("while playing");
        }
        Kill();
    }

    void Do(int deed)
    {
        PlayerGame &game = *running;
        switch(deed)
        {
        case 0: // a gift
            game.data.AddProp({{RewardType::GoldCnt, 30}, {RewardType::TipCnt, 1}}, "gift");
            ledger.coins += 30;
            ++ledger.hints;
            break;
        case 1:
            if(game.wallet.CostGold(50))
                ledger.coins -= 50;
            break;
        case 2:
            game.data.AddProp({{RewardType::InfiniteHpTime, 30}, {RewardType::AutoClearTime, 20}}, "gift");
            // The gift also fills up the lives, so none is still to return.
            ledger.livesFull = now;
            // 30 minutes are 1800 seconds. They are added to the free time left, or to now if
            // there is none.
            ledger.livesFree = std::max(ledger.livesFree, now) + 1800;
            ledger.magnetsFree = std::max(ledger.magnetsFree, now) + 1200;
            break;
        case 3: // another app
        {
            const double seconds = random.Range(1, 4000);
            game.device.Pass(seconds);
            now += seconds;
            game.events.FireNow(ReFocusEventArg{});
            break;
        }
        case 4: // the player turns the clock
            // The true time does not move when the clock is turned, so now stays as it is.
            game.device.utc += random.Range(-3, 4) * 86400;
            break;
        default:
            PlayLevel(random.Chance(0.8f));
            break;
        }
    }

    void PlayLevel(bool win)
    {
        PlayerGame &game = *running;
        if(game.lives.hp == 0)
            return;
        const bool costs = ledger.livesFree <= now;
        game.events.FireNow(LevelStartEventArg{.CostHp = true});
        // Lives return one after the other, 900 seconds each. With all lives at second 1000 this
        // gives 1900; with livesFull already at 1500 it gives 2400.
        if(costs)
            ledger.livesFull = std::max(ledger.livesFull, now) + 900;
        // Pass saves the preferences, so the life just paid has to be in the ledger first.
        Save();
        Pass(random.Range(20, 200));
        if(!win)
            return game.events.FireNow(LevelGiveUpEventArg{});
        game.events.FireNow(LevelCompleteEventArg{});
        // A win gives a life back, which takes 900 seconds off the wait, but not to a moment
        // before now.
        ledger.livesFull = std::max(ledger.livesFull - 900, now);
        ++ledger.level;
    }

    // Time passes while the game is closed. After a reboot, the clock may show any time in the past.
    void Away()
    {
        const double seconds = random.Range(10, 30000);
        now += seconds;
        device.utc += seconds;
        device.sinceBoot += seconds;
        if(random.Chance(0.4f))
        {
            device.sinceBoot = random.Range(0, int(seconds));
            ++device.boots;
            device.utc = start + now - (random.Chance(0.3f) ? random.Range(1, 4) * 86400 : 0);
        }
    }

    void Check(const char *when)
    {
        const PlayerGame &game = *running;
        const std::string at = Format("{0}, after {1} hours", when, now / 3600);
        EXPECT_EQ(game.wallet.GoldCnt, ledger.coins) << at;
        EXPECT_EQ(game.wallet.TipCnt, ledger.hints) << at;
        EXPECT_EQ(game.level.levelIndex, ledger.level) << at;

        static constexpr double play = 15; // each start and each correction may cost a second
        // Each 900 seconds begun stand for one life: 1000 seconds before livesFull, 1000 / 900
        // rounds up to 2, and 3 lives are there.
        const auto lives = [&](double moment) { return 5 - int(std::ceil(std::max(ledger.livesFull - moment, 0.) / 900)); };
        // Close to the return of a life either count may be right, so the bounds are taken 15
        // seconds before and after.
        EXPECT_GE(game.lives.hp, lives(now - play)) << at;
        EXPECT_LE(game.lives.hp, lives(now + play)) << at;
        EXPECT_NEAR(double(game.lives.infiniteHpTime), std::max(ledger.livesFree - now, 0.), play) << at;
        EXPECT_NEAR(double(game.wallet.AutoClearTime), std::max(ledger.magnetsFree - now, 0.), play) << at;
    }

    void Save()
    {
        running->settings.Save("ledger", Json::Write(ledger));
        running->preferences.Save();
    }
    void Pass(double seconds)
    {
        for(double passed = 0; passed < seconds; ++passed, ++now)
        {
            running->device.Pass(1);
            running->scheduler.Step(1);
        }
        running->preferences.Save();
    }

    // Keeps only what has reached the disk. The old game continues to write to other files.
    void Kill()
    {
        const std::string last = Disk();
        ++kills;
        // Recent writes may still be in the -wal file, so it has to go along with the main one.
        for(const char *part : {"", "-wal"})
            if(std::filesystem::exists(last + part))
                std::filesystem::copy_file(last + part, Disk() + part);
        // The game worked on its own copy of the clock, and the next session goes on from that
        // state.
        device = running->device;
        running = nullptr;
    }
    std::string Disk() const { return folder / ("player" + std::to_string(kills)); }

    const TemporaryFolder folder;
    Random random;
    SettableClock device;
    PlayerGame *running = nullptr;
    Ledger ledger;
    double now = 0; // true seconds since the start
    int kills = 0;
};
}

TEST(Week, LeavesThePlayerWithWhatWasEarned)
{
    for(std::uint64_t seed = 1; seed <= 2; ++seed)
    {
        SCOPED_TRACE(seed);
        Week(seed).Live();
    }
}
