#include "engine/base/Text.h"
#include "server/Routes.h"
#include <algorithm>
#include <numeric>
#include <optional>
#include <set>

static constexpr long long longestPeriod = 366 * 86400; // bounds what a game can name; the calendar's periods may last longer
static constexpr long long clockError = 86400;          // a begun period is kept if a correction of the clock puts its start ahead by less

// ---- the periods of a player ----
// A player who has begun a period keeps it to its own end, whatever a newer calendar says, unless that one gives it more time. The next one
// of its kind begins after it, unless more than half of it is over by then: nobody shall buy a season that ends tomorrow, or play the same
// map again for a day.

static const Period *InCalendar(const World &world, const std::string &id)
{
    const auto period = std::ranges::find(world.calendar, id, &Period::id);
    return period == world.calendar.end() ? nullptr : &*period;
}

// The terms of the period as the player's game remembers them. Its id consists of kind and start. The game's clock may be a second off.
static Period ToPeriod(const World &world, const pb::Event &begun)
{
    const long long start = std::clamp(ToInteger(begun.id().substr(begun.id().find('-') + 1)), 0LL, world.Now() + clockError);
    const long long left = std::clamp<long long>(begun.remaining_seconds(), -longestPeriod, longestPeriod);
    const long long end = (world.Now() + left + 30) / 60 * 60;
    return {begun.id(),      int(begun.type()), int(begun.category()), start, std::min(end, start + longestPeriod),
            begun.show_ad(), begun.cost_heart()};
}

// Remembers the latest period of each kind. One with another id or a later start cannot exist.
static void Remember(World &world, const Person &who, const Period &begun)
{
    if(begun.id == Format("{0}-{1}", begun.type, begun.start))
        world.db.Do("INSERT INTO begun VALUES(?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET event = excluded.event, "
                    "category = excluded.category, start = excluded.start, until = excluded.until, show_ad = excluded.show_ad, "
                    "cost_heart = excluded.cost_heart WHERE event <> excluded.event",
                    who.id, begun.type, begun.id, begun.category, begun.start, begun.end, begun.showAd, begun.costHeart);
}

static std::vector<Period> Begun(World &world, const Person &who)
{
    std::vector<Period> periods;
    for(auto row =
            world.db.Ask("SELECT event, type, category, start, until, show_ad, cost_heart FROM begun WHERE player = ? AND start <= ?",
                         who.id, world.Now() + clockError);
        row.Next();)
    {
        const Period *listed = InCalendar(world, row.Text(0));
        periods.push_back({row.Text(0), int(row.Integer(1)), int(row.Integer(2)), row.Integer(3), row.Integer(4), row.Integer(5) != 0,
                           row.Integer(6) != 0, listed ? listed->exclude : std::vector<std::string>()});
    }
    return periods;
}

static std::optional<Period> Find(World &world, const Person &who, const std::string &id)
{
    const std::vector<Period> begun = Begun(world, who);
    if(const auto period = std::ranges::find(begun, id, &Period::id); period != begun.end())
        return *period;
    const Period *period = InCalendar(world, id);
    return period ? std::optional(*period) : std::nullopt;
}

static std::vector<Period> RunningPeriods(World &world, const Person &who)
{
    const auto isRunning = [now = world.Now()](const Period &period) { return period.start <= now && now < period.end; };
    std::vector<Period> running;
    std::ranges::copy_if(world.calendar, std::back_inserter(running), isRunning);
    for(const Period &period : running) // one that was made longer is so for all, and stays so
        world.db.Do("UPDATE begun SET until = ?1 WHERE player = ?2 AND event = ?3 AND until < ?1", period.end, who.id, period.id);
    for(const Period &begun : Begun(world, who))
    {
        const bool goesOn = world.Now() < begun.end;
        std::erase_if(running, [&](const Period &period) {
            const bool isRest = begun.end > std::midpoint(period.start, period.end);
            return period.id == begun.id || (period.type == begun.type && (goesOn || isRest));
        });
        if(goesOn)
            running.push_back(begun);
    }
    return running;
}

// ---- requests ----

static void Describe(const World &world, const Period &period, pb::Event &event)
{
    event.set_id(period.id);
    event.set_type(period.type);
    event.set_category(period.category);
    event.set_remaining_seconds(std::max(0LL, period.end - world.Now()));
    event.set_show_ad(period.showAd);
    event.set_cost_heart(period.costHeart);
    for(const std::string &version : period.exclude)
        event.add_exclude(version);
}

// The request names the periods that the player has begun.
static pb::Events Running(World &world, const Person &who, const pb::Events &request)
{
    std::set<long long> kinds; // that can still be named: each once
    for(const Period &period : world.calendar)
        kinds.insert(period.type);
    kinds.erase(clubTreasure); // it belongs to the club, so it follows the calendar
    for(const pb::Event &begun : request.events())
        if(kinds.erase(begun.type()) > 0)
            Remember(world, who, ToPeriod(world, begun));
    pb::Events events;
    for(const Period &period : RunningPeriods(world, who))
        Describe(world, period, *events.add_events());
    return events;
}

// The player's progress at the game's last upload.
static pb::Events Stored(World &world, const Person &who, const pb::EventRequest &)
{
    pb::Events events;
    for(auto row = world.db.Ask("SELECT event, finished, data FROM progress WHERE player = ?", who.id); row.Next();)
    {
        const std::optional<Period> period = Find(world, who, row.Text(0));
        if(!period)
            continue;
        pb::Event &event = *events.add_events();
        Describe(world, *period, event);
        event.set_finished(row.Integer(1) != 0);
        event.set_data(row.Text(2));
    }
    return events;
}

static pb::Events Progress(World &world, const Person &who, const pb::Event &request)
{
    if(request.data().size() > 1 << 18)
        throw Refusal{400, pb::Err::BadRequest, "data"};
    if(request.finished() && request.data().empty())
        world.db.Do("DELETE FROM progress WHERE player = ? AND event = ?", who.id, request.id());
    else if(Find(world, who, request.id()))
        world.db.Do("INSERT OR REPLACE INTO progress VALUES(?, ?, ?, ?)", who.id, request.id(), request.finished(), request.data());
    return Running(world, who, {});
}

const Routes activityRoutes = {
    {"/event/a", Answer(Running)},
    {"/event/a/info", Answer(Stored)},
    {"/event/a/progress", Answer(Progress)},
};
