#include "server/Routes.h"
#include <algorithm>
#include <map>
#include <numeric>

static constexpr std::size_t maxRows = 1000;
static constexpr long long seasonLength = 28 * 86400;
static constexpr long long seasonZero = 717; // season lengths from 1970 to December 2024
static constexpr int pastSeasons = 3;
static constexpr int simulatedCountries = 8; // one in so many simulated people lives in a player's country

namespace
{
struct Entry
{
    long long id = 0;
    std::string name;
    long long club = 0, points = 0;
};
}

using Score = std::function<long long(const Person &)>;

static void KeepBest(std::vector<Entry> &entries, std::size_t count)
{
    std::erase_if(entries, [](const Entry &entry) { return entry.points <= 0; });
    std::stable_sort(entries.begin(), entries.end(), [](const Entry &a, const Entry &b) { return a.points > b.points; });
    entries.resize(std::min(entries.size(), count));
}

// Merges the simulated people with `players`, whose columns are id, name, club and points.
static google::protobuf::RepeatedPtrField<pb::Rankable> Ranking(World &world, const Score &simulatedScore, Rows players)
{
    std::vector<Entry> entries;
    for(const Person &person : world.SimulatedPeople())
        entries.push_back({person.id, person.name, person.club, simulatedScore(person)});
    while(players.Next())
        entries.push_back({players.Integer(0), players.Text(1), players.Integer(2), players.Integer(3)});
    KeepBest(entries, maxRows);

    std::map<long long, std::pair<std::string, int>> clubs;
    for(auto row = world.db.Ask("SELECT id, name, photo FROM clubs"); row.Next();)
        clubs[row.Integer(0)] = {row.Text(1), int(row.Integer(2))};

    google::protobuf::RepeatedPtrField<pb::Rankable> rows;
    for(const Entry &entry : entries)
    {
        pb::Rankable &row = *rows.Add();
        row.set_rank(rows.size());
        row.set_id(entry.id);
        row.set_name(entry.name);
        row.set_level(entry.points);
        if(const auto club = clubs.find(entry.club); club != clubs.end())
        {
            row.set_club_name(club->second.first);
            row.set_club_photo(club->second.second);
        }
    }
    return rows;
}

static pb::Rank Players(World &world, const Person &, const pb::Empty &)
{
    const Score level = [](const Person &person) { return person.level; };
    pb::Rank rank;
    *rank.mutable_rkas() = Ranking(
        world, level, world.db.Ask("SELECT id, name, club, level FROM players WHERE pace = 0 ORDER BY level DESC, id LIMIT ?", maxRows));
    return rank;
}

// The players who logged in from the same country.
static pb::Rank LocalPlayers(World &world, const Person &who, const pb::Empty &)
{
    auto own = world.db.Ask("SELECT country FROM countries WHERE player = ?", who.id);
    const std::string country = own.Next() ? own.Text(0) : "";
    const long long share = std::accumulate(country.begin(), country.end(), 0LL);
    const Score level = [share](const Person &person) { return (person.id + share) % simulatedCountries == 0 ? person.level : 0; };
    pb::Rank rank;
    *rank.mutable_rkas() =
        Ranking(world, level,
                world.db.Ask("SELECT id, name, club, level FROM players LEFT JOIN countries ON player = id WHERE pace = 0 "
                             "AND IFNULL(country, '') = ? ORDER BY level DESC, id LIMIT ?",
                             country, maxRows));
    return rank;
}

static pb::Rank Clubs(World &world, const Person &, const pb::Empty &)
{
    std::map<long long, long long> levels;
    for(auto row = world.db.Ask("SELECT club, SUM(level) FROM players WHERE club > 0 AND pace = 0 GROUP BY club"); row.Next();)
        levels[row.Integer(0)] = row.Integer(1);
    for(const Person &person : world.SimulatedPeople())
        levels[person.club] += person.level;
    pb::Rank rank;
    for(auto row = world.db.Ask("SELECT id, name, photo FROM clubs"); row.Next();)
    {
        pb::Rankable &club = *rank.add_rkas();
        club.set_id(row.Integer(0));
        club.set_name(row.Text(1));
        club.set_club_photo(int(row.Integer(2)));
        club.set_level(levels[club.id()]);
    }
    std::stable_sort(rank.mutable_rkas()->begin(), rank.mutable_rkas()->end(),
                     [](const auto &a, const auto &b) { return a.level() > b.level(); });
    while(rank.rkas_size() > int(maxRows))
        rank.mutable_rkas()->RemoveLast();
    for(int i = 0; i < rank.rkas_size(); ++i)
        rank.mutable_rkas(i)->set_rank(i + 1);
    return rank;
}

// Simulated people have good and bad seasons, so the winners change. The factor of a season never changes.
static double Form(long long person, long long season)
{
    const double luck = Random(unsigned(person * 7919 + season * 104729)).Range(0.f, 1.f);
    return 0.5 + 3 * luck * luck * luck;
}

// Ranks players by the levels that they win in four weeks.
static pb::Season Describe(World &world, const Person &who, long long number)
{
    const long long start = number * seasonLength, end = start + seasonLength;
    const Score wins = [&](const Person &person) {
        return (long long)(double(world.WonBy(person, start, end)) * (person.pace > 0 ? Form(person.id, number) : 1));
    };
    pb::Season season;
    season.set_id(number - seasonZero);
    season.mutable_start_time()->set_seconds(start);
    season.mutable_end_time()->set_seconds(end);
    season.set_remaining_seconds(std::max(0LL, end - world.Now()));
    season.set_season_level(wins(who));
    *season.mutable_rkas() = Ranking(world, wins,
                                     world.db.Ask("SELECT id, name, players.club, SUM(count) FROM wins JOIN players ON id = player WHERE "
                                                  "at >= ? AND at < ? GROUP BY id ORDER BY 4 DESC, id LIMIT ?",
                                                  start, end, maxRows));
    return season;
}

static pb::Season ThisSeason(World &world, const Person &who, const pb::Empty &)
{
    return Describe(world, who, world.Now() / seasonLength);
}

static pb::Seasons PastSeasons(World &world, const Person &who, const pb::Empty &)
{
    pb::Seasons reply;
    for(int back = 1; back <= pastSeasons; ++back)
        *reply.add_seasons() = Describe(world, who, world.Now() / seasonLength - back);
    return reply;
}

const Routes rankRoutes = {
    {"/rank/local", Answer(LocalPlayers)}, {"/rank/player", Answer(Players)},      {"/rank/club", Answer(Clubs)},
    {"/rank/season", Answer(ThisSeason)},  {"/rank/seasons", Answer(PastSeasons)},
};
