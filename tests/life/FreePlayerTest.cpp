/*
 * Simulates 42 days of a player without purchases or videos, to see whether coins pile up or a
 * level holds the player back. The levels are not lost by real play: the winning rates from a
 * table and a random number decide, and help paid with props or coins may still turn a loss into a
 * win. Each day runs through BeginDay, the visits with their levels, the activities and EndDay. At
 * the end the coins and the most tries on one level must stay within limits.
 */
#include "data/player/GameConfigData.h"
#include "tests/life/LongLife.h"

// Six weeks of somebody who buys nothing and watches no videos, but takes every gift, and help where a game would be lost. Prints the
// coins of each week, which content/tables/checks/economy.py foresees. MONTH=7 begins in July.

namespace
{
struct FreePlayer
{
    std::string name;              // a column of LevelRates.csv
    // Both lists need the same length, since a visit uses one index for both. The hours must rise
    // through the day.
    std::vector<int> hours, tries; // when the player comes, and for how many levels
    float help;                    // hints or shuffles that save a game which would be lost
};

std::map<int, float> ReadRates(const std::string &column)
{
    std::ifstream file(SOURCE_DIR "/content/levels/LevelRates.csv");
    std::string line;
    std::getline(file, line);
    const std::vector<std::string> columns = Split(line, ',');
    // An unknown name gives an index past the last column, and at() then throws on the first row
    // of data.
    const auto at = std::size_t(std::ranges::find(columns, column) - columns.begin());
    std::map<int, float> rates;
    while(std::getline(file, line))
    {
        const std::vector<std::string> cells = Split(line, ',');
        // The table holds percentages: 85 becomes 0.85.
        rates[std::stoi(cells.at(0))] = std::stof(cells.at(at)) / 100;
    }
    return rates;
}

struct WithoutPaying : LongLife, testing::WithParamInterface<FreePlayer>
{
    WithoutPaying() : LongLife("ads=no store=no", Setting("MONTH", 12)) {}

    void TryLevel()
    {
        // Without a life no level can be entered, so the player waits an hour first.
        if(Data().PlayerHpData.hp == 0 && !Data().PlayerHpData.IsInfiniteHP())
            Skip(hour);
        player.EnterNextLevel();
        if(IsLost(Levels().GetPlayLevelIndex()))
        {
            GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
            FailLevel();
            ++lost;
        }
        else
            WinAtAHumanPace();
        ComeHome();
    }
    bool IsLost(int level)
    {
        const GameConfigData &config = Data().GameConfigData;
        const int last = config.LevelLoopThreshold, loop = config.LevelLoopStartLevel;
        // Past the last level the rates repeat from the loop's start. With last 100 and loop 50,
        // level 101 uses the rate of 50, level 150 that of 99, and 151 that of 50 again.
        const float won = rates.at(level <= last ? level : loop + (level - last - 1) % (last - loop));
        // From the third try on, the chance of losing is halved: a rate of 0.7 gives 0.3 at first,
        // then 0.15. The count rises on every call, so IsLost may be asked only once per game.
        const bool isEasier = tries[level]++ >= 2;
        if(!random.Chance((1 - won) / (isEasier ? 2 : 1)))
            return false;
        ++threatened;
        // The fraction is the chance of one more: 1.5 means one or two helps, equally often, and 2
        // means exactly two.
        int help = int(GetParam().help) + random.Chance(GetParam().help - std::floor(GetParam().help));
        // Stops at the first help that cannot be had. What was used up until then stays spent,
        // although the game is lost.
        while(help > 0 && TakeHelp())
            --help;
        helped += help == 0;
        return help > 0;
    }
    bool TakeHelp()
    {
        PlayerGameData &wallet = Data().PlayerGameData;
        // Once the props run out, the cheaper of hint and shuffle is bought.
        const int price = std::min(Data().GameConfigData.TipPropCost, Data().GameConfigData.GetRefreshPropCost());
        for(const PropType prop : {PropType::Tip, PropType::Refresh, PropType::AddOneTile})
            if(wallet.CostProp(prop, 1))
                return true;
        if(!wallet.Spend(price, "hint"))
            return false;
        spent += price;
        return true;
    }

    const std::map<int, float> rates = ReadRates(GetParam().name); // of first tries that are won, by level
    std::map<int, int> tries;                                      // by level
    int spent = 0;
    int threatened = 0, helped = 0; // games that needed help, and that got it
};
}

TEST_P(WithoutPaying, CoinsHaveAUse)
{
    Log::SetLevel(Log::Level::Error);
    // Twelve hours after the start. All visits count from here: hour 8 of day 2 is 56 hours later.
    const double midnight = game.device.utc + 12 * hour;
    player.WinLevels(2);
    for(int today = 0; today < 42; ++today)
    {
        const std::vector<int> &hours = GetParam().hours;
        ASSERT_NO_FATAL_FAILURE(BeginDay(midnight + today * day + hours[0] * hour));
        if(today == 9)
            JoinAClub();
        for(std::size_t visit = 0; visit < hours.size(); ++visit)
        {
            // Play may run past the next planned hour; the maximum keeps the clock from being set
            // back.
            SkipTo(std::max(game.device.utc, midnight + today * day + hours[visit] * hour));
            for(int level = 0; level < GetParam().tries[visit]; ++level)
                TryLevel();
        }
        // Loops over a copy, so a visit may change the list of activities.
        for(const ActivityType type : std::vector(Home().buttons.currentActivities))
            Visit(type);
        ASSERT_NO_FATAL_FAILURE(EndDay(today));
        if(today % 7 == 6)
            std::printf("Week %d, level %d: %d coins, %d spent, %d of %d threatened games were helped\n", today / 7 + 1,
                        Data().LevelData.levelIndex, Data().PlayerGameData.GoldCnt, spent, helped, threatened);
    }
    EXPECT_EQ(log.errors, 0) << log.text;
    for(const auto &[reason, coins] : ledger.income)
        std::printf("%5d coins: %s\n", coins, reason.c_str());
    // Sorted so that the last entry is the largest.
    std::ranges::sort(windowsAtStarts);
    std::printf("Windows at a day's start: median %d, at most %d\n", Median(windowsAtStarts), windowsAtStarts.back());
    // The careful player may keep more coins than the others.
    EXPECT_LT(Data().PlayerGameData.GoldCnt, GetParam().name == "careful" ? 10000 : 4000);
    const auto hardest = std::ranges::max_element(tries, {}, &std::pair<const int, int>::second);
    EXPECT_LE(hardest->second, 10) << "level " << hardest->first;
}

// The others take longer: --gtest_also_run_disabled_tests
INSTANTIATE_TEST_SUITE_P(Average, WithoutPaying, testing::Values(FreePlayer{"average", {8, 13, 20}, {4, 4, 5}, 1.5f}));
// Same rates as the average player, but 23 levels a day instead of 13.
INSTANTIATE_TEST_SUITE_P(DISABLED_Keen, WithoutPaying, testing::Values(FreePlayer{"average", {8, 13, 20}, {8, 7, 8}, 1.5f}));
INSTANTIATE_TEST_SUITE_P(DISABLED_Careless, WithoutPaying, testing::Values(FreePlayer{"careless", {19}, {8}, 2}));
INSTANTIATE_TEST_SUITE_P(DISABLED_Careful, WithoutPaying,
                         testing::Values(FreePlayer{"careful", {7, 11, 14, 18, 21}, {5, 5, 5, 6, 6}, 1.2f}));
