#include "server/Routes.h"
#include <algorithm>

static constexpr int stages[] = {30, 80, 150};   // levels that the club must win together
static constexpr long long keptFor = 14 * 86400; // for so long after its end, chests can still be opened

// A club fills its treasure while the activity runs. Afterwards it stays as it is until the next one begins.
static const Period *Cycle(const World &world)
{
    const Period *latest = nullptr;
    for(const Period &period : world.calendar)
        if(period.type == clubTreasure && period.start <= world.Now() && world.Now() < period.end + keptFor &&
           (!latest || period.start > latest->start))
            latest = &period;
    return latest;
}

namespace
{
struct Contribution
{
    long long club = 0, points = 0;
};
}

// A player's first win in a club binds them to that club for the cycle. Wins outside it count for no treasure.
static Contribution ContributionOf(World &world, const Person &person, const Period &cycle)
{
    if(person.pace > 0)
        return {person.club, world.WonBy(person, cycle.start, cycle.end)};
    auto row = world.db.Ask("SELECT club, SUM(count) FROM wins WHERE player = ? AND club <> 0 AND at >= ? AND at < ? GROUP BY club "
                            "ORDER BY MIN(rowid) LIMIT 1",
                            person.id, cycle.start, cycle.end);
    return row.Next() ? Contribution{row.Integer(0), row.Integer(1)} : Contribution{person.club, 0};
}

// Lists the club's members and those who contributed and left, the most points first. A member who is bound to another club comes last,
// with that club's id and no points.
static void AddMembers(World &world, long long club, const Period &cycle, pb::Treasure &treasure)
{
    std::vector<Person> people = world.People(club);
    for(auto row = world.db.Ask("SELECT DISTINCT player FROM wins JOIN players ON id = player WHERE wins.club = ?1 AND players.club <> ?1 "
                                "AND at >= ?2 AND at < ?3",
                                club, cycle.start, cycle.end);
        row.Next();)
        people.push_back(world.Find(row.Integer(0)));

    const long long leader = world.db.Number("SELECT leader FROM clubs WHERE id = ?", club);
    for(const Person &person : people)
    {
        const Contribution given = ContributionOf(world, person, cycle);
        if(given.club != club && person.club != club)
            continue;
        pb::Player &member = *treasure.add_members();
        member.set_id(person.id);
        member.set_name(person.name);
        member.set_club_id(given.club);
        member.set_club_leader(person.id == leader);
        member.set_level(given.club == club ? given.points : 0);
        member.set_help_count(person.given);
        treasure.set_level(treasure.level() + member.level());
    }
    std::stable_sort(treasure.mutable_members()->begin(), treasure.mutable_members()->end(),
                     [club](const pb::Player &a, const pb::Player &b) {
                         return std::pair(a.level(), a.club_id() == club) > std::pair(b.level(), b.club_id() == club);
                     });
}

static pb::Treasure Show(World &world, const Person &who, const pb::Treasure &)
{
    pb::Treasure treasure;
    const Period *const cycle = Cycle(world);
    if(!cycle)
        return treasure;
    treasure.set_id(cycle->start);
    treasure.set_remaining_seconds(std::max(0LL, cycle->end - world.Now()));
    if(who.club)
        AddMembers(world, who.club, *cycle, treasure);

    for(int chest = 0; chest < int(std::size(stages)); ++chest)
    {
        treasure.add_stages(stages[chest]);
        treasure.add_rewards(cycle->category + chest);
        const bool opened =
            world.db.Number("SELECT COUNT(*) FROM chests WHERE player = ? AND cycle = ? AND chest = ?", who.id, cycle->start, chest);
        treasure.add_reward_status(opened ? pb::OPENED : treasure.level() >= stages[chest] ? pb::UNLOCKED : pb::LOCKED);
    }
    return treasure;
}

// The game pays on status 200, so every claim that opens nothing is refused.
static pb::Treasure Open(World &world, const Person &who, const pb::Treasure &request)
{
    const Period *const cycle = Cycle(world);
    const pb::Treasure treasure = Show(world, who, {});
    if(!cycle || request.id() != treasure.id() || request.reward_status_size() != treasure.reward_status_size())
        throw Refusal{404, pb::Err::NotFound, "no such treasure"};
    if(const Contribution given = ContributionOf(world, who, *cycle); given.points == 0 || given.club != who.club)
        throw Refusal{403, pb::Err::BadRequest, "only for members who contributed"};

    bool opened = false;
    for(int chest = 0; chest < treasure.reward_status_size(); ++chest)
        if(request.reward_status(chest) == pb::OPENED && treasure.reward_status(chest) != pb::OPENED)
        {
            if(treasure.reward_status(chest) == pb::LOCKED)
                throw Refusal{403, pb::Err::BadRequest, "the chest is locked"};
            world.db.Do("INSERT INTO chests VALUES(?, ?, ?)", who.id, treasure.id(), chest);
            opened = true;
        }
    if(!opened)
        throw Refusal{409, pb::Err::AlreadyGiven, "opened before"};
    return Show(world, who, {});
}

const Routes treasureRoutes = {
    {"/event/treasure", Answer(Show)},
    {"/event/treasure/reward", Answer(Open)},
};
