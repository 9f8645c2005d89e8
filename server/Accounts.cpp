#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "net/protocol/ServerKey.h"
#include "net/protocol/Words.h"
#include "server/Chat.h"
#include "server/Lives.h"
#include "server/Routes.h"
#include <algorithm>

// In milliseconds. An upload that is older than the last one by less was overtaken on its way; one that is older still is accepted, because
// the game's clock was corrected.
static constexpr long long reorderWindow = 600'000;

// Test groups 5 and 6: easier levels for players who are stuck, and a chest that fills with won levels.
static constexpr int groupsOfEverybody = 1 << 4 | 1 << 5;

// Values of the column "modified": an operator has changed the level, and a login has told the game so.
static constexpr int changed = 1, told = 2;

static pb::Player Welcome(World &world, long long id)
{
    // This is another run of the game, whose clock may be a little behind.
    world.db.Do("UPDATE players SET uploaded = 0, modified = IIF(modified = ?, ?, modified) WHERE id = ?", changed, told, id);
    auto row = world.db.Ask("SELECT id, name, level, given, data, created, club, asked, n1, modified FROM players WHERE id = ?", id);
    row.Next();
    pb::Player player;
    player.set_id(row.Integer(0));
    player.set_name(row.Text(1));
    player.set_level(row.Integer(2));
    player.set_help_count(row.Integer(3));
    player.set_data(row.Text(4));
    player.mutable_create_time()->set_seconds(row.Integer(5));
    player.set_club_id(row.Integer(6));
    player.set_club_leader(world.db.Number("SELECT leader FROM clubs WHERE id = ?", player.club_id()) == id);
    player.mutable_last_ask_time()->set_seconds(row.Integer(7));
    player.set_n1(int(row.Integer(8)));
    player.set_modified(row.Integer(9) != 0);
    player.set_chat_addr(world.chat->Address());
    *player.mutable_bank() = BankOf(world, id).helps();
    return player;
}

// Counts the levels above the highest one that the player has ever reported as won now. The first report only sets the mark: those
// levels were won before the server knew the player.
static void CountWins(World &world, const Person &who, long long level)
{
    const long long peak = world.db.Number("SELECT level FROM peaks WHERE player = ?", who.id), mark = std::max(peak, who.level);
    if(peak > 0 && level > mark)
        world.db.Do("INSERT INTO wins VALUES(?, ?, ?, ?)", who.id, world.Now(), level - mark, who.club);
    world.db.Do("INSERT OR REPLACE INTO peaks VALUES(?, ?)", who.id, std::max(mark, level));
}

static void SetLevel(World &world, const Person &who, long long level)
{
    if(level < 1 || level > maxLevel)
        return;
    CountWins(world, who, level);
    world.db.Do("UPDATE players SET level = ? WHERE id = ?", level, who.id);
}

// What a player is called until the rename window has asked: "Player" in the country's language, and the number.
static std::string FirstName(const std::string &country, long long id)
{
    static constexpr std::pair<std::string_view, const char *> words[] = {
        {"FR", "Joueur"},  {"DE", "Spieler"},   {"AT", "Spieler"}, {"JP", "プレイヤー"}, {"KR", "플레이어"},
        {"RU", "Игрок"},   {"IT", "Giocatore"}, {"TW", "玩家"},    {"HK", "玩家"},       {"ES", "Jugador"},
        {"MX", "Jugador"}, {"AR", "Jugador"},   {"BR", "Jogador"}, {"PT", "Jogador"}};
    const auto word = std::ranges::find(words, country, &std::pair<std::string_view, const char *>::first);
    return (word == std::end(words) ? "Player" : word->second) + ToText(id);
}

static void SetCountry(World &world, long long id, const std::string &country)
{
    if(!country.empty() && country.size() <= 8)
        world.db.Do("INSERT OR REPLACE INTO countries VALUES(?, ?)", id, country);
}

// Lets the operator find players who write to support: they know their name and the ID in their settings. Names can be logged, because they
// are one line and every player sees them.
static void LogLogin(const pb::Player &player, const std::string &device)
{
    Log::Info("server: login of {0}, {1}, ID:{2}", player.id(), player.name(), ShownId(device));
}

// Finds the player by the token or, without one, by the device id. An unknown device gets a new player. Logging in by device id issues a
// new token.
static pb::Player LogIn(World &world, const Person &, const pb::Player &request)
{
    if(!request.token().empty())
    {
        const long long id = world.db.Number("SELECT id FROM players WHERE token = ?", Sha256(request.token()));
        if(id == 0)
            throw Refusal{401, pb::Err::BadToken, "unknown token"};
        SetCountry(world, id, request.country());
        pb::Player player = Welcome(world, id);
        player.set_token(request.token());
        LogLogin(player, request.device_id());
        return player;
    }

    if(request.device_id().size() < 8 || request.device_id().size() > 200)
        throw Refusal{400, pb::Err::BadRequest, "device_id"};
    const std::string device = Sha256(request.device_id()), token = RandomToken();
    long long id = world.db.Number("SELECT id FROM players WHERE device = ?", device);
    if(id == 0)
    {
        id = std::max(firstPlayer, world.db.Number("SELECT MAX(id) + 1 FROM players"));
        world.db.Do("INSERT INTO players(id, name, created, device, n1) VALUES(?, ?, ?, ?, ?)", id, FirstName(request.country(), id),
                    world.Now(), device, groupsOfEverybody);
        SetLevel(world, world.Find(id), request.level());
    }
    SetCountry(world, id, request.country());
    world.db.Do("UPDATE players SET token = ? WHERE id = ?", Sha256(token), id);
    pb::Player player = Welcome(world, id);
    player.set_token(token);
    LogLogin(player, request.device_id());
    return player;
}

// Replaces the fields that were sent and keeps the others. An upload that arrives after a newer one is ignored, except for its name, which
// is sent only once. An operator's level stays until the game has taken it over.
static pb::Player Upload(World &world, const Person &who, const pb::Player &request)
{
    if(request.name().size() > 100 || request.data().size() > 1 << 20 || request.level() < 0 || request.level() > maxLevel)
        throw Refusal{400, pb::Err::BadRequest, "name, data or level"};
    if(!request.name().empty() && (!IsOneLine(request.name()) || Trimmed(request.name()).empty()))
        throw Refusal{400, pb::Err::BadRequest, "name"};
    if(!request.name().empty())
        world.db.Do("UPDATE players SET name = ? WHERE id = ?", request.name(), who.id);
    const long long last = world.db.Number("SELECT uploaded FROM players WHERE id = ?", who.id);
    if(request.ts() == 0 || request.ts() > last || request.ts() < last - reorderWindow)
    {
        const bool levelIsFixed = world.db.Number("SELECT modified FROM players WHERE id = ?", who.id) == changed;
        if(!levelIsFixed)
            SetLevel(world, who, request.level());
        if(!request.data().empty())
            world.db.Do("UPDATE players SET data = ? WHERE id = ?", request.data(), who.id);
        world.db.Do("UPDATE players SET uploaded = ?, modified = IIF(modified = ?, ?, 0) WHERE id = ?", request.ts(), changed, changed,
                    who.id);
    }
    pb::Player player;
    player.set_id(who.id);
    player.set_level(world.db.Number("SELECT level FROM players WHERE id = ?", who.id));
    return player;
}

static pb::Campaign TellCampaign(World &world, const Person &who, const pb::Campaign &)
{
    pb::Campaign reply;
    auto row = world.db.Ask("SELECT campaign FROM players WHERE id = ?", who.id);
    if(row.Next())
        reply.set_campaign(row.Text(0));
    return reply;
}

static pb::Empty TakeAsRead(World &world, const Person &who, const pb::CustomChannelMessages &request)
{
    if(request.ids_size() > 1000) // everybody else would wait
        throw Refusal{400, pb::Err::BadRequest, "too many ids"};
    for(const long long id : request.ids())
        world.db.Do("DELETE FROM pushes WHERE id = ? AND player = ?", id, who.id);
    return {};
}

const Routes accountRoutes = {
    {"/sync", Answer(LogIn), false},
    {"/async", Answer(Upload)},
    {"/other/campaign", Answer(TellCampaign)},
    {"/message/shushu/read", Answer(TakeAsRead)},
};
