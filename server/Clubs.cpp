/*
 * Answers the requests about clubs: showing, suggesting, finding, founding, joining, changing and
 * expelling. A player's club is the club column of players, with 0 for none; Leave and Enter
 * change it and announce the change in the chat. The handlers make their checks before the first
 * write and refuse by throwing, so a refused request leaves the player where they were. The person
 * passed in is a snapshot from before the change, which is why replies are read again from the
 * database through Describe.
 */
#include "engine/base/Text.h"
#include "net/protocol/Words.h"
#include "server/Chat.h"
#include "server/Routes.h"
#include <algorithm>

static constexpr int maxMembers = 50, maxClubs = 20, badges = 50;
// Must stay shorter than the time for which the chat keeps its rows, eight days, or the weekly
// count would lose gifts.
static constexpr long long week = 7 * 86400;

// Everything that a club's page shows. An unknown id gives an empty club, which means "you are in no club".
static pb::Club Describe(World &world, long long id)
{
    pb::Club club;
    auto row = world.db.Ask("SELECT id, name, photo, motto, entry, leader, helps FROM clubs WHERE id = ?", id);
    if(id == 0 || !row.Next())
        return club;
    club.set_id(id);
    club.set_name(row.Text(1));
    club.set_photo(int(row.Integer(2)));
    club.set_motto(row.Text(3));
    club.set_entry_level(row.Integer(4));
    club.set_leader_id(row.Integer(5));
    // A gift knows only its request, so the join with rows finds the club. The stored helps are
    // added on top: 12 helps and 3 gifts within seven days give 15.
    const long long gifts =
        world.db.Number("SELECT COUNT(*) FROM rows JOIN gifts ON ask = rows.id WHERE club = ? AND type = ? AND gifts.at > ?", id,
                        int(pb::Message::Ask), world.Now() - week);
    club.set_help_count_weekly(row.Integer(6) + gifts);
    std::vector<Person> members = world.People(id);
    // Highest level first; the stable sort keeps members of equal level in the order in which
    // People returns them.
    std::stable_sort(members.begin(), members.end(), [](const Person &a, const Person &b) { return a.level > b.level; });
    for(const Person &person : members)
    {
        pb::Player &member = *club.add_members();
        member.set_id(person.id);
        member.set_name(person.name);
        member.set_level(person.level);
        member.set_help_count(person.given);
        member.set_club_id(id);
        member.set_club_leader(person.id == club.leader_id());
        // The club's level is the sum of its members' levels: 30, 20 and 5 give 55.
        club.set_level(club.level() + person.level);
    }
    club.set_member_count(club.members_size());
    club.set_max_member_count(maxMembers);
    return club;
}

static pb::Club Detail(World &world, const Person &who, const pb::Club &request)
{
    // Without an id the player's own club is meant; a player in no club then gets the empty one.
    return Describe(world, request.id() ? request.id() : who.club);
}

static pb::Clubs Recommend(World &world, const Person &who, const pb::Empty &)
{
    std::vector<long long> ids;
    // Leaves out clubs that are empty, full or above the player's level. All matches are collected
    // and shuffled before the list is cut to 20, so that the choice does not favour low ids.
    for(auto row =
            world.db.Ask("SELECT id FROM clubs WHERE entry <= ? AND (SELECT COUNT(*) FROM players WHERE club = clubs.id) BETWEEN 1 AND ?",
                         who.level, maxMembers - 1);
        row.Next();)
        ids.push_back(row.Integer(0));
    world.random.Shuffle(ids);
    ids.resize(std::min<std::size_t>(ids.size(), maxClubs));

    pb::Clubs reply;
    for(const long long id : ids)
    {
        // Only these four fields go into the list; the full page comes from Detail.
        const pb::Club whole = Describe(world, id);
        pb::Club &club = *reply.add_clubs();
        club.set_id(id);
        club.set_name(whole.name());
        club.set_photo(whole.photo());
        club.set_member_count(whole.member_count());
    }
    return reply;
}

static pb::Clubs Search(World &world, const Person &, const pb::Club &request)
{
    pb::Clubs reply;
    const std::string wanted = Lower(request.name()); // the database knows only the letters of English
    // Shorter names come first, so \"Tea\" is found before \"Tea Room\" and is not pushed out by
    // the limit. An empty name matches every club.
    for(auto row = world.db.Ask("SELECT id, name FROM clubs ORDER BY length(name), id"); reply.clubs_size() < maxClubs && row.Next();)
        if(Lower(row.Text(1)).find(wanted) != std::string::npos)
            *reply.add_clubs() = Describe(world, row.Integer(0));
    return reply;
}

// Lengths are in bytes. Change uses these checks too, so its name and photo must be valid although
// it does not store them.
static void CheckWords(const pb::Club &request)
{
    if(request.name().size() > 100 || !IsOneLine(request.name()) || request.motto().size() > 400 || !IsOneLine(request.motto()))
        throw Refusal{400, pb::Err::BadRequest, "name or motto"};
    if(request.entry_level() < 0 || request.entry_level() > maxLevel || request.photo() < 0 || request.photo() >= badges)
        throw Refusal{400, pb::Err::BadRequest, "photo or entry_level"};
}

// Deletes gifts before rows, because they are found through them. It does not touch the players,
// so it may only be called when the club has no member left.
static void Dissolve(World &world, long long club)
{
    world.db.Do("DELETE FROM gifts WHERE ask IN (SELECT id FROM rows WHERE club = ?)", club);
    world.db.Do("DELETE FROM rows WHERE club = ?", club);
    world.db.Do("DELETE FROM clubs WHERE id = ?", club);
}

// When the leader leaves, the longest-standing member takes over. When the last member leaves, the club is dissolved.
static void Leave(World &world, const Person &who)
{
    if(who.club == 0)
        return;
    // The player is taken out first, so that People returns only those who stay. The snapshot in
    // who still holds the former club, which the steps below need.
    world.db.Do("UPDATE players SET club = 0 WHERE id = ?", who.id);
    const std::vector<Person> rest = world.People(who.club);
    if(rest.empty())
        return Dissolve(world, who.club);
    // The condition on the leader makes this do nothing when an ordinary member leaves. Choosing
    // rest[0] relies on People returning the longest-standing member first.
    world.db.Do("UPDATE clubs SET leader = ? WHERE id = ? AND leader = ?", rest[0].id, who.club, who.id);
    world.chat->Say(who.club, pb::Message::Leave, who, "");
}

// Checks nothing and does not look after the former club. Leave has to run before it, or that club
// could keep a leader who is gone.
static void Enter(World &world, const Person &who, long long club)
{
    world.db.Do("UPDATE players SET club = ?, joined = ? WHERE id = ?", club, world.Now(), who.id);
    world.chat->Say(club, pb::Message::Join, who, "");
}

static pb::Club Create(World &world, const Person &who, const pb::Club &request)
{
    CheckWords(request);
    const std::string name = Trimmed(request.name());
    if(name.empty())
        throw Refusal{400, pb::Err::BadRequest, "name"};
    // Names are compared without regard to case, so \"Tea House\" and \"tea house\" count as the
    // same.
    for(auto row = world.db.Ask("SELECT name FROM clubs"); row.Next();)
        if(Lower(row.Text(0)) == Lower(name))
            throw Refusal{409, pb::Err::NameTaken, "a club has this name"};
    // Comes after the checks, because leaving may dissolve the former club.
    Leave(world, who);
    world.db.Do("INSERT INTO clubs(name, photo, motto, entry, leader) VALUES(?, ?, ?, ?, ?)", name, request.photo(), request.motto(),
                request.entry_level(), who.id);
    const long long club = world.db.LastId();
    Enter(world, who, club);
    return Describe(world, club);
}

// Id 0: the player is in no club.
static pb::Club Join(World &world, const Person &who, const pb::Club &request)
{
    // Joining the own club again must change nothing: Leave and Enter would reset the joining
    // time, and would dissolve the club if the player were its only member.
    if(request.id() == who.club)
        return Describe(world, who.club);
    if(request.id() == 0)
    {
        Leave(world, who);
        return {};
    }
    const pb::Club club = Describe(world, request.id());
    if(club.id() == 0)
        throw Refusal{404, pb::Err::NotFound, "no such club"};
    // The target is another club than the player's own here, so the count does not include the
    // player. With 49 members there is room for one more, with 50 there is none.
    if(club.member_count() >= maxMembers)
        throw Refusal{409, pb::Err::ClubFull, "the club is full"};
    if(who.level < club.entry_level())
        throw Refusal{403, pb::Err::LevelTooLow, "the club asks for a higher level"};
    Leave(world, who);
    Enter(world, who, club.id());
    return Describe(world, club.id());
}

static void CheckLeads(World &world, const Person &who)
{
    if(who.club == 0)
        throw Refusal{409, pb::Err::NoClub, "in no club"};
    if(world.db.Number("SELECT leader FROM clubs WHERE id = ?", who.club) != who.id)
        throw Refusal{403, pb::Err::NotLeader, "only the leader may do this"};
}

// Either hands the club over to another leader, or changes its texts and who may join.
static pb::Club Change(World &world, const Person &who, const pb::Club &request)
{
    CheckLeads(world, who);
    CheckWords(request);
    // A request that names a leader only hands the club over; its motto and entry level are
    // checked but not stored.
    if(request.leader_id() == 0)
        world.db.Do("UPDATE clubs SET motto = ?, entry = ? WHERE id = ?", request.motto(), request.entry_level(), who.club);
    else if(world.Find(request.leader_id()).club == who.club)
        world.db.Do("UPDATE clubs SET leader = ? WHERE id = ?", request.leader_id(), who.club);
    else
        throw Refusal{404, pb::Err::NotFound, "no such member"};
    return Describe(world, who.club);
}

static pb::Club Expel(World &world, const Person &who, const pb::Player &request)
{
    CheckLeads(world, who);
    const Person member = world.Find(request.id());
    // The leader cannot be expelled, so the club always keeps at least one member and its leader.
    // The expelled player goes through Leave, and the chat shows it like any other departure.
    if(member.club != who.club || member.id == who.id)
        throw Refusal{404, pb::Err::NotFound, "no such member"};
    Leave(world, member);
    return Describe(world, who.club);
}

const Routes clubRoutes = {
    {"/club/detail", Answer(Detail)}, {"/club/rcmd", Answer(Recommend)}, {"/club/qry", Answer(Search)},  {"/club/new", Answer(Create)},
    {"/club/join", Answer(Join)},     {"/club/mod", Answer(Change)},     {"/club/evict", Answer(Expel)},
};
