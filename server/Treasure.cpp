#include "server/Routes.h"
#include <algorithm>

static constexpr int treasureActivity = 18;
static constexpr int stages[] = {30, 80, 150};   // levels that the club wins together
static constexpr long long keptFor = 14 * 86400; // after its end, for whoever has not opened a chest yet

// A club fills its treasure while the activity runs. Afterwards it stays as it is until the next one begins.
static const Period *Cycle(const World &world)
{
    const Period *latest = nullptr;
    for(const Period &period : world.calendar)
        if(period.type == treasureActivity && period.start <= world.Now() && world.Now() < period.end + keptFor &&
           (!latest || period.start > latest->start))
            latest = &period;
    return latest;
}

static pb::Treasure Show(World &world, const Person &who, const pb::Treasure &)
{
    pb::Treasure treasure;
    const Period *const cycle = Cycle(world);
    if(!cycle)
        return treasure;
    treasure.set_id(cycle->start);
    treasure.set_remaining_seconds(std::max(0LL, cycle->end - world.Now()));

    // Whoever has won levels for one club shares its treasure until the end, wherever they go.
    const World::Wins own = world.WonBy(who, cycle->start, cycle->end);
    const long long club = own.count ? own.club : who.club;
    if(club)
        for(const Person &person : world.People())
        {
            const World::Wins wins = world.WonBy(person, cycle->start, cycle->end);
            if((wins.count ? wins.club : person.club) != club)
                continue;
            pb::Player &member = *treasure.add_members();
            member.set_id(person.id);
            member.set_name(person.name);
            member.set_club_id(club);
            member.set_level(wins.count);
            member.set_help_count(person.given);
            treasure.set_level(treasure.level() + wins.count);
        }
    std::stable_sort(treasure.mutable_members()->begin(), treasure.mutable_members()->end(),
                     [](const pb::Player &a, const pb::Player &b) { return a.level() > b.level(); });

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

static pb::Treasure Open(World &world, const Person &who, const pb::Treasure &request)
{
    const pb::Treasure treasure = Show(world, who, {});
    if(request.id() != treasure.id() || request.reward_status_size() != treasure.reward_status_size())
        throw Refusal{404, pb::Err::NotFound, "no such treasure"};
    for(int chest = 0; chest < treasure.reward_status_size(); ++chest)
        if(request.reward_status(chest) == pb::OPENED && treasure.reward_status(chest) != pb::OPENED)
        {
            if(treasure.reward_status(chest) == pb::LOCKED)
                throw Refusal{403, pb::Err::BadRequest, "the chest is locked"};
            world.db.Do("INSERT INTO chests VALUES(?, ?, ?)", who.id, treasure.id(), chest);
        }
    return Show(world, who, {});
}

const Routes treasureRoutes = {
    {"/event/treasure", Answer(Show)},
    {"/event/treasure/reward", Answer(Open)},
};
