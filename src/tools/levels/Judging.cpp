/*
 * Plays a level many times with simulated players and turns the games into rates. A game is fixed
 * by its trial, its number and the player, so different players face the same luck. Each game
 * records its taps, which allows a lost one to be repeated up to half-time in a new Game and
 * finished by a careful player. Judge combines these results with measurements of the front goods.
 */
#include "tools/levels/Judging.h"
#include "engine/base/Random.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include "tools/levels/Workshop.h"
#include <algorithm>
#include <optional>

namespace
{
// One game, which can be played again up to any tap.
class Game
{
public:
    // Every map has a million seeds of its own: game 3 of map 12 uses 12,000,003.
    Game(const Trial &trial, int number)
        : trial(trial), luck(1'000'000ull * trial.levelInfo.mapDataIndex + number), mind(luck.Next()),
          level(trial.map, trial.levelInfo, trial.rules, {}, luck, nobody)
    {
    }

    // Needs a new game with the same trial and number. It does not touch `mind`, as the choices
    // are already made.
    void Repeat(const Game &other, std::size_t taps) // until then, both games are equal
    {
        for(std::size_t i = 0; i < taps; ++i)
            Tap(other.taps[i].seconds, other.taps[i].good);
    }

    // Returns whether the game was won.
    bool Finish(const PlayerModel &player, std::uint64_t thoughts = 0)
    {
        // Without a time limit, waiting at a belt might never end.
        constexpr double endless = 3600;
        const double end = trial.levelInfo.gameTime > 0 ? trial.levelInfo.gameTime : endless;
        // Other thoughts change only the choices of the player, not the luck of the level. After
        // the same repeated taps, `thoughts` is all that tells one attempt from another.
        mind.Seed(mind.Next() + thoughts);
        while(!level.isGameOver && seconds < end)
        {
            level.RunBelt(seconds);
            Block *const good = ChooseTap(player, level, mind);
            if(!good && !level.belt) // a belt may still bring a useful good
                break;
            Tap(player.secondsPerTap, good ? std::optional(*good) : std::nullopt);
        }
        return level.IsWon();
    }

    double seconds = 0;
    int fullestTray = 0;

    struct Step
    {
        float seconds;
        std::optional<Block> good; // a copy; none: waited
    };
    std::vector<Step> taps;

private:
    // The belt is brought up to the current time before the good is looked up, so a repeated tap
    // meets the same situation. Waiting is recorded too, since it also takes time.
    void Tap(float duration, const std::optional<Block> &good)
    {
        level.RunBelt(seconds);
        if(good)
            if(Block *const same = Find(*good))
                level.BlockClick(*same);
        fullestTray = std::max(fullestTray, level.tray.GetBottomBlockNum());
        seconds += duration;
        taps.push_back({duration, good});
    }
    // The good may be a copy from another game, whose pointers mean nothing in this level, so it
    // is recognised by its kind and rectangle.
    Block *Find(const Block &good)
    {
        const auto isSame = [&](const Block *one) { return one->blockId == good.blockId && one->ract == good.ract; };
        for(const Goods &place : {level.board.FrontGoods(), level.belt ? level.belt->conveyorblocks : Goods()})
            if(const auto found = std::ranges::find_if(place, isSame); found != place.end())
                return *found;
        return nullptr;
    }

    // Members are initialised in this order: `mind` takes its seed from `luck` before the level is
    // built, and the level needs both `luck` and `nobody`.
    const Trial &trial;
    Random luck, mind;
    LevelListener nobody;
    Level level;
};

// Tries three times from the middle of the lost game; one win is enough. Of 41 recorded steps,
// waits included, 20 are repeated.
bool CanBeTurned(const Trial &trial, int number, const Game &lost)
{
    for(std::uint64_t thoughts = 1; thoughts <= 3; ++thoughts)
    {
        Game again(trial, number);
        again.Repeat(lost, lost.taps.size() / 2);
        if(again.Finish(carefulPlayer, thoughts))
            return true;
    }
    return false;
}

// Takes the median width, the upper one of the two middle values for an even number, and converts
// columns to millimetres: 4 columns of 29 are 4 * 57 / 29, or about 7.9 mm. The fixed seed keeps
// the result the same on every call.
void MeasureFront(const Trial &trial, LevelRates &rates)
{
    constexpr float boardWidth = 57; // mm that all boards take on such a phone, whatever their columns
    std::vector<float> widths;
    Random luck(1);
    LevelListener nobody;
    const Level level(trial.map, trial.levelInfo, trial.rules, {}, luck, nobody);
    for(const Block *good : level.board.FrontGoods())
        if(good->Row() < level.board.GetClickedHeightByMapSize())
            widths.push_back(good->ract.width);
    std::ranges::sort(widths);
    rates.front = int(widths.size());
    rates.width = widths.empty() ? 0 : widths[widths.size() / 2] * boardWidth / trial.map.mapSize.x;
}
}

// `times` must be above zero, or the division gives no number.
float FirstTriesWon(const Trial &trial, const PlayerModel &player, int times)
{
    int won = 0;
    for(int number = 0; number < times; ++number)
        won += Game(trial, number).Finish(player);
    return 100 * float(won) / float(times);
}

std::array<int, 8> FullestTrays(const Trial &trial, const PlayerModel &player, int times)
{
    std::array<int, 8> games{};
    for(int number = 0; number < times; ++number)
    {
        Game game(trial, number);
        game.Finish(player);
        // A tray with more than seven goods makes at() throw.
        ++games.at(game.fullestTray);
    }
    return games;
}

LevelRates Judge(const Trial &trial, int times)
{
    constexpr int lostGames = 40; // replayed at most
    LevelRates rates{.id = trial.levelInfo.mapDataIndex};
    rates.careless = FirstTriesWon(trial, carelessPlayer, times);
    rates.careful = FirstTriesWon(trial, carefulPlayer, times);
    int won = 0, hopeless = 0;
    double seconds = 0;
    for(int number = 0; number < times; ++number)
    {
        Game game(trial, number);
        if(game.Finish(averagePlayer))
            ++won, seconds += game.seconds;
        else if(rates.lost < lostGames)
            ++rates.lost, hopeless += !CanBeTurned(trial, number, game);
    }
    rates.average = 100 * float(won) / float(times);
    rates.seconds = won ? int(seconds / won) : 0;
    rates.hopeless = rates.lost ? 100 * float(hopeless) / float(rates.lost) : 0;
    MeasureFront(trial, rates);
    return rates;
}
