/*
 * Makes the rank lists of players, clubs and seasons by mixing simulated people with the players
 * in the database. Each handler supplies a score and a query; the longer Ranking overload turns
 * them into entries with club names, and the shorter one caches, sorts and numbers them. The cache
 * in world.rankLists is shared by all callers and keyed by the list's name, so whatever changes a
 * list's content for everybody must be part of that name. Clubs builds its own entries and uses
 * the shorter overload directly.
 */
#include "engine/base/Text.h"
#include "server/Routes.h"
#include <algorithm>
#include <map>
#include <numeric>

static constexpr std::size_t maxRows = 1000;
static constexpr long long seasonLength = 28 * 86400;
static constexpr long long seasonZero = 717; // season lengths from 1970 to December 2024
static constexpr int pastSeasons = 3;
static constexpr int simulatedCountries = 8; // one in so many simulated people lives in a player's country

using Score = std::function<long long(const Person &)>;
using Entries = std::vector<RankEntry>;

// Drops entries without points, puts the most points first and cuts the list to maxRows. Equal
// points are ordered by the lower id, so the order does not depend on where an entry came from.
static void KeepBest(Entries &entries)
{
    std::erase_if(entries, [](const RankEntry &entry) { return entry.points <= 0; });
    std::ranges::sort(entries, {}, [](const RankEntry &entry) { return std::pair(-entry.points, entry.id); });
    entries.resize(std::min(entries.size(), maxRows));
}

// A list is the same for everybody and takes long to make, so it is kept for a minute. Only the caller's own entry is always current.
static google::protobuf::RepeatedPtrField<pb::Rankable> Ranking(World &world, const std::string &name, const RankEntry &own,
                                                                const std::function<Entries()> &make)
{
    constexpr long long kept = 60;
    // A list made at 1000 is used until 1059 and made again at 1060. The absolute difference also
    // drops lists from the future after the clock was set back.
    std::erase_if(world.rankLists, [&](const auto &list) { return std::abs(world.Now() - list.second.madeAt) >= kept; });
    const auto [list, isNew] = world.rankLists.try_emplace(name);
    if(isNew)
    {
        list->second = {world.Now(), make()};
        KeepBest(list->second.entries);
    }
    Entries entries = list->second.entries;
    // The cached list may hold the caller with old points or not at all. The exchange is done in a
    // copy, so the shared list stays as it was made. KeepBest then drops the caller again if they
    // have no points or come after the last row.
    std::erase_if(entries, [&](const RankEntry &entry) { return entry.id == own.id; });
    entries.push_back(own);
    KeepBest(entries);

    google::protobuf::RepeatedPtrField<pb::Rankable> rows;
    for(const RankEntry &entry : entries)
    {
        pb::Rankable &row = *rows.Add();
        // The new row is already counted, so ranks begin at 1. Equal points still get different
        // ranks.
        row.set_rank(rows.size());
        row.set_id(entry.id);
        row.set_name(entry.name);
        row.set_level(entry.points);
        row.set_club_name(entry.clubName);
        row.set_club_photo(entry.clubPhoto);
    }
    return rows;
}

// Ranks the simulated people with `players`, whose columns are id, name, club and points.
static google::protobuf::RepeatedPtrField<pb::Rankable> Ranking(World &world, const std::string &name, const Person &who,
                                                                const Score &score, const std::function<Rows()> &players)
{
    RankEntry own{who.id, who.name, score(who)};
    if(auto club = world.db.Ask("SELECT name, photo FROM clubs WHERE id = ?", who.club); club.Next())
    {
        own.clubName = club.Text(0);
        own.clubPhoto = int(club.Integer(1));
    }
    return Ranking(world, name, own, [&] {
        std::map<long long, std::pair<std::string, int>> clubs;
        // Reads all clubs once, instead of asking the database for each person.
        for(auto row = world.db.Ask("SELECT id, name, photo FROM clubs"); row.Next();)
            clubs[row.Integer(0)] = {row.Text(1), int(row.Integer(2))};
        Entries entries;
        const auto add = [&](long long id, const std::string &person, long long club, long long points) {
            // An id that is not in the map gets an empty entry here, so people without a club are
            // listed with no club name.
            const auto &[clubName, photo] = clubs[club];
            entries.push_back({id, person, points, clubName, photo});
        };
        for(const Person &person : world.SimulatedPeople())
            add(person.id, person.name, person.club, score(person));
        for(Rows row = players(); row.Next();)
            add(row.Integer(0), row.Text(1), row.Integer(2), row.Integer(3));
        return entries;
    });
}

static pb::Rank Players(World &world, const Person &who, const pb::Empty &)
{
    const Score level = [](const Person &person) { return person.level; };
    pb::Rank rank;
    *rank.mutable_rkas() = Ranking(world, "players", who, level, [&] {
        // The order and the limit match KeepBest: a player behind 1000 better ones here cannot get
        // into the mixed list either.
        return world.db.Ask("SELECT id, name, club, level FROM players WHERE pace = 0 ORDER BY level DESC, id LIMIT ?", maxRows);
    });
    return rank;
}

// The players who logged in from the same country.
static pb::Rank LocalPlayers(World &world, const Person &who, const pb::Empty &)
{
    auto own = world.db.Ask("SELECT country FROM countries WHERE player = ?", who.id);
    // A caller without a row in countries gets the same fallback as IFNULL gives in the query
    // below, so such players are ranked among themselves.
    const std::string country = own.Next() ? own.Text(0) : "";
    // The sum of the character codes picks which simulated people belong to a country. "DE" gives
    // 68 + 69 = 137, so the ids 7, 15, 23 and so on match, as 7 + 137 = 144 is a multiple of 8.
    const long long share = std::accumulate(country.begin(), country.end(), 0LL);
    const Score level = [share](const Person &person) {
        // Everybody else scores 0, which KeepBest removes. The test of pace lets the caller, whose
        // own score comes from this function too, keep their level.
        return person.pace == 0 || (person.id + share) % simulatedCountries == 0 ? person.level : 0;
    };
    pb::Rank rank;
    *rank.mutable_rkas() = Ranking(world, "players of " + country, who, level, [&] {
        return world.db.Ask("SELECT id, name, club, level FROM players LEFT JOIN countries ON player = id WHERE pace = 0 "
                            "AND IFNULL(country, '') = ? ORDER BY level DESC, id LIMIT ?",
                            country, maxRows);
    });
    return rank;
}

static pb::Rank Clubs(World &world, const Person &who, const pb::Empty &)
{
    const auto entryOf = [](const Rows &club, long long level) {
        return RankEntry{club.Integer(0), club.Text(1), level, "", int(club.Integer(2))};
    };
    RankEntry own;
    if(auto club = world.db.Ask("SELECT id, name, photo FROM clubs WHERE id = ?", who.club); club.Next())
    {
        own = entryOf(club, 0);
        // Summed afresh for each request, so the caller's club is current even when the list is a
        // cached one.
        for(const Person &member : world.People(who.club))
            own.points += member.level;
    }
    pb::Rank rank;
    *rank.mutable_rkas() = Ranking(world, "clubs", own, [&] {
        std::map<long long, long long> levels;
        for(auto row = world.db.Ask("SELECT club, SUM(level) FROM players WHERE club > 0 AND pace = 0 GROUP BY club"); row.Next();)
            levels[row.Integer(0)] = row.Integer(1);
        for(const Person &person : world.SimulatedPeople())
            levels[person.club] += person.level;
        Entries entries;
        // A club without members gets 0 from the map and is dropped by KeepBest.
        for(auto club = world.db.Ask("SELECT id, name, photo FROM clubs"); club.Next();)
            entries.push_back(entryOf(club, levels[club.Integer(0)]));
        return entries;
    });
    return rank;
}

// Simulated people have good and bad seasons, so the winners change. The factor of a season never changes.
static double Form(long long person, long long season)
{
    const double luck = Random(unsigned(person * 7919 + season * 104729)).Range(0.f, 1.f);
    // Ranges from 0.5 to 3.5. The cube makes high factors rare: a luck of 0.5 gives only 0.875.
    // The seed depends on nothing but person and season, so the factor need not be stored.
    return 0.5 + 3 * luck * luck * luck;
}

// Ranks players by the levels that they win in four weeks.
static pb::Season Describe(World &world, const Person &who, long long number)
{
    const long long start = number * seasonLength, end = start + seasonLength;
    // Takes the person by value, because the pace is scaled for this season only and must not
    // change in the world.
    const Score wins = [&](Person person) {
        person.pace *= Form(person.id, number);
        return world.WonBy(person, start, end);
    };
    pb::Season season;
    // Season length number 718 since 1970 has the id 1.
    season.set_id(number - seasonZero);
    season.mutable_start_time()->set_seconds(start);
    season.mutable_end_time()->set_seconds(end);
    season.set_remaining_seconds(std::max(0LL, end - world.Now()));
    season.set_season_level(wins(who));
    *season.mutable_rkas() = Ranking(world, Format("season {0}", number), who, wins, [&] {
        // The end is excluded, so a win at the very moment of change counts for one season only.
        // ORDER BY 4 means the sum.
        return world.db.Ask("SELECT id, name, players.club, SUM(count) FROM wins JOIN players ON id = player WHERE "
                            "at >= ? AND at < ? GROUP BY id ORDER BY 4 DESC, id LIMIT ?",
                            start, end, maxRows);
    });
    return season;
}

static pb::Season ThisSeason(World &world, const Person &who, const pb::Empty &)
{
    return Describe(world, who, world.Now() / seasonLength);
}

static pb::Seasons PastSeasons(World &world, const Person &who, const pb::Empty &)
{
    pb::Seasons reply;
    // The season that ended last comes first.
    for(int back = 1; back <= pastSeasons; ++back)
        *reply.add_seasons() = Describe(world, who, world.Now() / seasonLength - back);
    return reply;
}

const Routes rankRoutes = {
    {"/rank/local", Answer(LocalPlayers)}, {"/rank/player", Answer(Players)},      {"/rank/club", Answer(Clubs)},
    {"/rank/season", Answer(ThisSeason)},  {"/rank/seasons", Answer(PastSeasons)},
};
