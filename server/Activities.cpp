#include "server/Routes.h"
#include <algorithm>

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

static pb::Events Running(World &world, const Person &, const pb::EventRequest &)
{
    pb::Events events;
    for(const Period &period : world.calendar)
        if(period.start <= world.Now() && world.Now() < period.end)
            Describe(world, period, *events.add_events());
    return events;
}

// The player's progress at the game's last upload.
static pb::Events Stored(World &world, const Person &who, const pb::EventRequest &)
{
    pb::Events events;
    for(auto row = world.db.Ask("SELECT event, finished, data FROM progress WHERE player = ?", who.id); row.Next();)
    {
        const auto period =
            std::find_if(world.calendar.begin(), world.calendar.end(), [&](const Period &p) { return p.id == row.Text(0); });
        if(period == world.calendar.end())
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
    else if(std::any_of(world.calendar.begin(), world.calendar.end(), [&](const Period &period) { return period.id == request.id(); }))
        world.db.Do("INSERT OR REPLACE INTO progress VALUES(?, ?, ?, ?)", who.id, request.id(), request.finished(), request.data());
    return Running(world, who, {});
}

const Routes activityRoutes = {
    {"/event/a", Answer(Running)},
    {"/event/a/info", Answer(Stored)},
    {"/event/a/progress", Answer(Progress)},
};
