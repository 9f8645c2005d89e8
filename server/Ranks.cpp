#include "server/Routes.h"
#include <algorithm>
#include <map>

static constexpr std::size_t simulatedRows = 100;
static constexpr long long seasonLength = 28 * 86400;
static constexpr int pastSeasons = 3;

using Score = std::function<long long(const Person &)>;

// The best of the simulated people and every player, the best first.
static std::vector<pb::Rankable> Rows(World &world, const Score &score)
{
    std::vector<std::pair<long long, Person>> people;
    for(const Person &person : world.People())
        if(const long long points = score(person); points > 0)
            people.emplace_back(points, person);
    std::stable_sort(people.begin(), people.end(), [](const auto &a, const auto &b) { return a.first > b.first; });

    std::map<long long, std::pair<std::string, int>> clubs;
    for(auto row = world.db.Ask("SELECT id, name, photo FROM clubs"); row.Next();)
        clubs[row.Integer(0)] = {row.Text(1), int(row.Integer(2))};

    std::vector<pb::Rankable> rows;
    std::size_t simulated = 0;
    for(const auto &[points, person] : people)
    {
        if(person.pace > 0 && ++simulated > simulatedRows)
            continue;
        pb::Rankable &row = rows.emplace_back();
        row.set_rank((long long)rows.size());
        row.set_id(person.id);
        row.set_name(person.name);
        row.set_level(points);
        if(const auto club = clubs.find(person.club); club != clubs.end())
        {
            row.set_club_name(club->second.first);
            row.set_club_photo(club->second.second);
        }
    }
    return rows;
}

static pb::Rank Players(World &world, const Person &, const pb::Empty &)
{
    const auto rows = Rows(world, [](const Person &person) { return person.level; });
    pb::Rank rank;
    rank.mutable_rkas()->Add(rows.begin(), rows.end());
    return rank;
}

static pb::Rank Clubs(World &world, const Person &, const pb::Empty &)
{
    std::map<long long, long long> levels;
    for(const Person &person : world.People())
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
    for(int i = 0; i < rank.rkas_size(); ++i)
        rank.mutable_rkas(i)->set_rank(i + 1);
    return rank;
}

// Whoever wins the most levels in four weeks.
static pb::Season Describe(World &world, const Person &who, long long number)
{
    const long long start = number * seasonLength, end = start + seasonLength;
    const auto rows = Rows(world, [&](const Person &person) { return world.WonBy(person, start, end).count; });
    pb::Season season;
    season.set_id(number);
    season.mutable_start_time()->set_seconds(start);
    season.mutable_end_time()->set_seconds(end);
    season.set_remaining_seconds(std::max(0LL, end - world.Now()));
    season.set_season_level(world.WonBy(who, start, end).count);
    season.mutable_rkas()->Add(rows.begin(), rows.end());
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
    {"/rank/local", Answer(Players)},     {"/rank/player", Answer(Players)},      {"/rank/club", Answer(Clubs)},
    {"/rank/season", Answer(ThisSeason)}, {"/rank/seasons", Answer(PastSeasons)},
};
