/*
 * Handles the lives that club mates give each other. Ask writes a request into the club's chat,
 * and the id of that row identifies it from then on. GiveLife serves both the players' requests
 * and the simulated members of the chat. A life is a row in lives until Use deletes it, and the
 * handlers that show or change the bank reply with its whole content.
 */
#include "server/Lives.h"
#include "engine/base/Text.h"
#include "server/Chat.h"
#include "server/Routes.h"

// In seconds of the world's clock.
static constexpr long long askPause = 4 * 3600;

pb::Bank BankOf(World &world, long long player)
{
    pb::Bank bank;
    for(auto row = world.db.Ask("SELECT id, helper FROM lives WHERE player = ? ORDER BY id", player); row.Next();)
    {
        pb::Help &life = *bank.add_helps();
        life.set_id(row.Integer(0));
        life.set_helper_name(row.Text(1));
    }
    return bank;
}

void GiveLife(World &world, const Person &giver, long long ask)
{
    auto row = world.db.Ask("SELECT player FROM rows WHERE id = ? AND club = ? AND type = ?", ask, giver.club, int(pb::Message::Ask));
    // The request must belong to the giver's present club, and the asker must still be in it. Next
    // has to succeed before the row is read.
    if(giver.club == 0 || !row.Next() || row.Integer(0) == giver.id || world.Find(row.Integer(0)).club != giver.club)
        throw Refusal{404, pb::Err::NotFound, "no such ask"};
    if(world.db.Number("SELECT COUNT(*) FROM gifts WHERE ask = ? AND giver = ?", ask, giver.id))
        throw Refusal{409, pb::Err::AlreadyGiven, "given before"};
    if(world.db.Number("SELECT COUNT(*) FROM gifts WHERE ask = ?", ask) >= livesPerAsk)
        throw Refusal{409, pb::Err::AlreadyGiven, "has all lives"};
    // These writes belong together and need the caller's transaction: the gift enforces the limits
    // above, the life is what the asker can use, and given is the giver's total. The life stores
    // the giver's name as text, not the id.
    world.db.Do("INSERT INTO gifts VALUES(?, ?, ?)", ask, giver.id, world.Now());
    world.db.Do("INSERT INTO lives(player, helper) VALUES(?, ?)", row.Integer(0), giver.name);
    world.db.Do("UPDATE players SET given = given + 1 WHERE id = ?", giver.id);
    // The row's content is the id of the request, which tells the games which one was answered.
    world.chat->Say(giver.club, pb::Message::Gift, giver, ToText(ask));
}

static pb::Message Ask(World &world, const Person &who, const pb::Empty &)
{
    if(who.club == 0)
        throw Refusal{409, pb::Err::NoClub, "in no club"};
    const long long since = world.Now() - world.db.Number("SELECT asked FROM players WHERE id = ?", who.id);
    // Asked at 1,000, the next request is refused up to 15,399 and accepted from 15,400.
    if(since >= 0 && since < askPause) // below 0: asked while the clock was ahead
        throw Refusal{429, pb::Err::Cooldown, "asked a short while ago"};
    world.db.Do("UPDATE players SET asked = ? WHERE id = ?", world.Now(), who.id);
    pb::Message reply;
    reply.set_id(world.chat->Say(who.club, pb::Message::Ask, who, ""));
    return reply;
}

static pb::Message Give(World &world, const Person &who, const pb::Message &request)
{
    GiveLife(world, who, request.id());
    pb::Message reply;
    reply.set_id(request.id());
    return reply;
}

static pb::Bank Bank(World &world, const Person &who, const pb::Empty &) { return BankOf(world, who.id); }

// A life that no club mate gave: a reward of the game.
static pb::Bank Reward(World &world, const Person &who, const pb::Empty &)
{
    world.db.Do("INSERT INTO lives(player, helper) VALUES(?, '')", who.id);
    return BankOf(world, who.id);
}

static pb::Bank Use(World &world, const Person &who, const pb::Help &request)
{
    // Checks that the life belongs to this player, so deleting by id alone is enough below. Using
    // the same life twice is refused, because the row is gone.
    if(!world.db.Number("SELECT COUNT(*) FROM lives WHERE id = ? AND player = ?", request.id(), who.id))
        throw Refusal{404, pb::Err::NotFound, "no such life"};
    world.db.Do("DELETE FROM lives WHERE id = ?", request.id());
    return BankOf(world, who.id);
}

const Routes lifeRoutes = {
    {"/live/ask", Answer(Ask)},    {"/live/help", Answer(Give)}, {"/live/bank", Answer(Bank)},
    {"/live/get", Answer(Reward)}, {"/live/use", Answer(Use)},
};
