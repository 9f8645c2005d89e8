/*
 * Runs the HTTP side of the game's server on the local machine and offers the operator commands.
 * Listen registers the routes and starts a thread; Post decrypts a request, lets Carry run its
 * handler under the lock and in a transaction, and encrypts the reply, while Get serves signed
 * addresses from the published updates. Spoil can then damage a finished response to imitate a bad
 * network. Carry stores replies of requests that changed something, so a repeated request gets the
 * same reply without a second effect. Operator commands that touch the database take the same lock
 * as requests.
 */
#include "server/Server.h"
#include "engine/base/Log.h"
#include "engine/base/WallClock.h"
#include "net/protocol/ServerKey.h"
#include "net/protocol/SignedAddress.h"
#include "server/BoundedHttpServer.h"
#include "server/Chat.h"
#include "server/Routes.h"
#include "server/Updates.h"
#include <condition_variable>
#include <ctime>
#include <stdexcept>

static constexpr const char *root = "/vantrelle2";
static constexpr const char *binary = "application/octet-stream";
static constexpr std::size_t maxBody = 2 << 20; // twice the largest save that is taken
static constexpr long long answersKept = 30 * 86400;

using Query = std::map<std::string, std::string>;

// Members are built in the order in which they are declared. Chat is given the world, the key, the
// faults and the lock, so these have to stand before it.
struct Server::State
{
    State(Options options, Faults &faults)
        : key(ServerKey::LoadOrMake(options.key)), world(options.state, options.content, options.seed, options.time),
          updates(options.updates), faults(faults), chat(world, key, faults, lock, options.port ? options.port + 1 : 0)
    {
        // Has to come last, since requests may arrive as soon as the thread runs.
        Listen(options.port);
    }
    // A handler held by a Silent fault waits for this flag. Without it the handler would never
    // return, and the join would wait forever for the server thread to end. The flag is set under
    // the lock, so that a handler about to wait cannot miss the notification.
    ~State()
    {
        {
            const std::lock_guard guard(lock);
            stopping = true;
        }
        wakeUp.notify_all();
        http.stop();
        thread.join();
    }

    void Listen(int wanted);
    void Post(const std::string &path, const Route &route);
    void Get(const std::string &path, std::function<std::string(Query &)> answer, bool sealed);
    void Spoil(httplib::Response &response, Faults::Kind fault);
    std::pair<int, std::string> Carry(const Route &route, const std::string &path, const std::string &body);

    const ServerKey key;
    World world;
    const Updates updates;
    Faults &faults;
    std::mutex lock; // one request at a time may use the world
    Chat chat;

    BoundedHttpServer http{maxBody};
    int port = 0;
    std::thread thread;
    std::condition_variable wakeUp;
    bool stopping = false;
};

// Passing faults on is possible because the class declares it before state, so it exists by then
// and outlives the State.
Server::Server(Options options) : state(std::make_unique<State>(std::move(options), faults)) {}
// Defined here because unique_ptr can delete a State only where the type is complete.
Server::~Server() = default;
std::string Server::Url() const { return Format("http://127.0.0.1:{0}", state->port); }

// The library applies the size limit only to plain bodies of a declared length. The game sends no others.
static httplib::Server::HandlerResponse RefuseUnboundedBody(const httplib::Request &request, httplib::Response &response)
{
    // A POST without Content-Length gets 411, whereas a GET without one is let through.
    const bool hasBody = request.method != "GET" && request.method != "HEAD";
    if(request.has_header("Content-Encoding"))
        response.status = 415;
    else if(request.has_header("Transfer-Encoding") || (hasBody && !request.has_header("Content-Length")))
        response.status = 411;
    else
        return httplib::Server::HandlerResponse::Unhandled;
    // The body has not been read. On a connection that stays open, its bytes would be taken for
    // the next request.
    response.set_header("Connection", "close");
    return httplib::Server::HandlerResponse::Handled;
}

// The library's default is SO_REUSEPORT, which would let a second server share the port and take some of the requests.
static void ReuseAddressOnly(int socket)
{
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
}

void Server::State::Listen(int wanted)
{
    for(const Routes &routes : {accountRoutes, clubRoutes, lifeRoutes, rankRoutes, activityRoutes, treasureRoutes})
        for(const Route &route : routes)
            Post(std::string(root) + route.path, route);
    // Addresses under /inapp go without the root: "/inapp/v1/payv" stays as it is, but
    // "/event/inapp" becomes "/vantrelle2/event/inapp".
    for(const Route &route : purchaseRoutes)
        Post((std::string_view(route.path).starts_with("/inapp") ? "" : std::string(root)) + route.path, route);

    // Answers in plain JSON, with neither a signature to check nor encryption.
    http.Post("/time", [this](const httplib::Request &, httplib::Response &response) {
        response.set_content(Format("{\"Delay\":0,\"Now\":{0}}", world.Now()), "application/json");
        Spoil(response, faults.OfRequest());
    });
    Get(
        "/orvanta/install", [](Query &) { return "{}"; }, true);
    Get(
        "/hotfix/tables", [this](Query &query) { return updates.Tables(ToInteger(query["version"])); }, true);
    Get(
        "/hotfix/bundles", [this](const auto &) { return updates.Bundles(); }, true);
    Get(
        "/hotfix/file", [this](Query &query) { return updates.File(query["name"]).value_or(""); }, false);

    http.set_tcp_nodelay(true);
    http.set_pre_routing_handler(RefuseUnboundedBody);
    int listener = -1;
    // The callback runs during the bind below. It also keeps the socket, which PrepareListener
    // needs afterwards.
    http.set_socket_options([&listener](int socket) { ReuseAddressOnly(listener = socket); });
    // The library reports success for a wanted port but the number for a free one. Both become a
    // port number here, or -1 on failure.
    port = wanted ? (http.bind_to_port("127.0.0.1", wanted) ? wanted : -1) : http.bind_to_any_port("127.0.0.1");
    // Must be thrown before the thread starts: the destructor of a half-built State does not run,
    // and destroying a thread that was not joined ends the program.
    if(port <= 0)
        throw std::runtime_error(Format("no server on port {0}: it is taken", wanted));
    BoundedHttpServer::PrepareListener(listener);
    thread = std::thread([this] { http.listen_after_bind(); });
    while(!http.is_running()) // it cannot be stopped before
        std::this_thread::sleep_for(std::chrono::microseconds(50));
}

// Requests and replies are encrypted, error replies included.
void Server::State::Post(const std::string &path, const Route &route)
{
    http.Post(path, [this, path, route](const httplib::Request &request, httplib::Response &response) {
        // Drawn before the work, because a lost request or an error must not reach the handler.
        // With ReplyLost the handler does run, so the game's repetition meets the stored answer.
        const Faults::Kind fault = faults.OfRequest();
        response.status = 500;
        if(fault != Faults::Kind::RequestLost && fault != Faults::Kind::Error)
        {
            const auto body = key.Open(request.body);
            // A body that cannot be opened gets status 400 and an encrypted empty reply.
            const auto [status, reply] = body ? Carry(route, path, *body) : std::pair{400, std::string()};
            response.status = status;
            response.set_content(key.Seal(reply), binary);
        }
        // Comes after Carry has released the lock. Silent takes that lock itself, and a late reply
        // should not hold up other requests.
        Spoil(response, fault);
    });
}

// What identifies a repeated request besides its time, which a new run of the game may use again: the game reads the server's clock in
// whole seconds. The beginning does not count, because a login in between changes the token.
static std::string Identify(const std::string &path, const std::string &body, const pb::EventRequest &begin)
{
    // Rebuilds just the token and the time to learn how many bytes they take at the start of the
    // body. The hash covers what follows, so the same request with a new token has the same
    // identity. The time is compared separately in Carry. The minimum keeps substr from throwing
    // when the body is shorter than the rebuilt beginning.
    pb::EventRequest envelope;
    envelope.set_token(begin.token());
    envelope.set_ts(begin.ts());
    return path + " " + Sha256(body.substr(std::min(body.size(), envelope.ByteSizeLong())));
}

// A request that was carried out before is answered again, because its reply may have been lost, but not carried out again.
std::pair<int, std::string> Server::State::Carry(const Route &route, const std::string &path, const std::string &body)
{
    const std::lock_guard guard(lock);
    int status = 200;
    std::string reply;
    try
    {
        pb::EventRequest begin; // all requests begin with these fields
        Person who;
        if(!begin.ParseFromString(body))
            throw Refusal{400, pb::Err::BadRequest, "not a message"};
        // The table holds hashes of tokens, so the hash is what is looked up. Number gives 0 when
        // none matches, which leads to the refusal below.
        if(route.needsToken)
            who = world.Find(world.db.Number("SELECT id FROM players WHERE token = ?", Sha256(begin.token())));
        if(route.needsToken && who.id == 0)
            throw Refusal{401, pb::Err::BadToken, "unknown token"};

        const std::string request = Identify(path, body, begin);
        // Stored replies are those of handlers that returned normally, hence the 200. Refusals are
        // not stored, so a refused request is tried anew when it is repeated.
        if(auto before = world.db.Ask("SELECT body FROM answers WHERE player = ? AND ts = ? AND path = ?", who.id, begin.ts(), request);
           before.Next())
            return {200, before.Text(0)};

        // The handler's changes and the stored answer share one transaction. Otherwise a failure
        // between them could leave a change whose repetition is carried out twice.
        Database::Transaction step(world.db);
        const long long changes = world.db.Changes();
        reply = route.handler(world, who, body);
        // Only requests that changed rows are remembered. If the count is 120 before and after,
        // the request just read something, and its repetition should see current data. Without a
        // player or a time, a repetition could not be recognised.
        if(who.id && begin.ts() && world.db.Changes() != changes)
        {
            world.db.Do("INSERT INTO answers VALUES(?, ?, ?, ?, ?)", who.id, begin.ts(), request, reply, world.Now());
            world.db.Do("DELETE FROM answers WHERE player = ? AND at < ?", who.id, world.Now() - answersKept);
        }
        step.Commit();
        // Follows the commit, while both failure branches call SendNone, so chat does not announce
        // a change that was not stored.
        chat.SendAll();
    }
    catch(const Refusal &refusal)
    {
        pb::Err err;
        err.set_code(refusal.status);
        err.set_err_code(refusal.code);
        err.set_desc(refusal.reason);
        status = refusal.status;
        reply = err.SerializeAsString();
        chat.SendNone();
    }
    catch(const std::exception &error)
    {
        Log::Error("server, {0}: {1}", path, error.what());
        status = 500;
        // The handler may have filled the reply before a later step threw, such as the commit.
        reply.clear();
        chat.SendNone();
    }
    return {status, reply};
}

void Server::State::Get(const std::string &path, std::function<std::string(Query &)> answer, bool sealed)
{
    http.Get(path, [this, path, answer, sealed](const httplib::Request &request, httplib::Response &response) {
        // If a parameter is given twice, the map keeps the first value, and both the signature
        // check and the answer use that one.
        Query query(request.params.begin(), request.params.end());
        if(!IsSigned(key, path, query, world.Now()))
        {
            response.status = 403;
            return;
        }
        const std::string body = answer(query);
        response.set_content(sealed ? key.Seal(body) : body, binary);
        Spoil(response, faults.OfRequest());
    });
}

void Server::State::Spoil(httplib::Response &response, Faults::Kind fault)
{
    // Runs on a finished response, so each case except None and the delays replaces what the
    // handler has set.
    switch(fault)
    {
    case Faults::Kind::None:
        break;
    case Faults::Kind::Error:
        response.status = 500;
        response.set_content("", binary);
        break;
    case Faults::Kind::Garbled:
        // This text is not sealed with the key, so it is no valid encrypted reply.
        response.set_content(RandomToken(), binary);
        break;
    case Faults::Kind::Late:
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        break;
    case Faults::Kind::Silent: {
        std::unique_lock guard(lock);
        // Waiting releases the lock, so other requests go on while this one hangs until the server
        // stops.
        wakeUp.wait(guard, [this] { return stopping; });
        break;
    }
    case Faults::Kind::RequestLost:
    case Faults::Kind::ReplyLost: // the connection breaks before the promised bytes have come
        response.body.clear();
        response.set_content_provider(100, binary, [](std::size_t, std::size_t, httplib::DataSink &) { return false; });
        break;
    }
}

long long Server::CountPlayers() const
{
    const std::lock_guard guard(state->lock);
    // Ids below firstPlayer belong to simulated people.
    return state->world.db.Number("SELECT COUNT(*) FROM players WHERE id >= ?", firstPlayer);
}

void Server::WriteBack()
{
    const std::lock_guard guard(state->lock);
    try
    {
        // Asks SQLite to move its write-ahead log into the database file and to empty the log.
        state->world.db.Do("PRAGMA wal_checkpoint(TRUNCATE)");
    }
    catch(const Database::Error &error) // such as a full disk: the log still holds everything
    {
        Log::Error("server: {0}", error.what());
    }
}

void Server::SetTime(long long unixSeconds) { state->world.stoppedAt = unixSeconds; }

// The game's time has whole seconds, so a difference of one second is no correction.
void Server::Follow(long long unixSeconds)
{
    World &world = state->world;
    // The clock is kept as the moment of boot plus the time since then. At 1000000 with 400
    // seconds since boot this gives 999600; a later result of 999601 is ignored, 999602 is
    // adopted.
    const long long bootedAt = unixSeconds - (long long)SystemClock().SinceBoot();
    if(std::abs(bootedAt - world.bootedAt) > 1)
        world.bootedAt = bootedAt;
    // Comes last, so that a stopped clock is not released before bootedAt is right.
    world.stoppedAt = 0;
}

// ---- operator commands ----

static Person FindPlayer(World &world, long long number)
{
    Person player = world.Find(number);
    // Covers both failures: an unknown number comes back with the id 0, a simulated person with an
    // id below firstPlayer.
    if(player.id < firstPlayer)
        throw std::invalid_argument(Format(player.id ? "{0} is a simulated person" : "there is no player {0}", number));
    return player;
}

static std::string DescribeTime(const World &world)
{
    const std::time_t now = world.Now();
    char text[32] = "";
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", std::gmtime(&now));
    return Format("Time: {0} UTC, {1} seconds ahead", text, world.shift.load());
}

std::string Server::ShiftedTime() const { return state->world.shift == 0 ? "" : DescribeTime(state->world); }

std::string Server::Shift(long long seconds)
{
    const std::lock_guard guard(state->lock);
    // Adds to the present shift: 3600 and then 600 seconds make 4200.
    state->world.SetShift(state->world.shift + seconds);
    return DescribeTime(state->world);
}

std::string Server::Push(long long player, const std::string &channel, const std::string &content)
{
    const std::lock_guard guard(state->lock);
    World &world = state->world;
    const Person person = FindPlayer(world, player);
    // Games ignore a message whose number they have seen, so numbers go on rising if a backup takes the database's place.
    const long long id = std::max(world.Now(), world.db.Number("SELECT seq + 1 FROM sqlite_sequence WHERE name = 'pushes'"));
    // Two messages in one second still differ: with the clock and the last number both at 5000,
    // the id is 5001. Before the first message Number gives 0, so the clock decides.
    world.db.Do("INSERT INTO pushes VALUES(?, ?, ?, ?)", id, player, channel, content);
    return Format("{0}: message {1} on the channel {2}", person.name, id, channel);
}

std::string Server::SetLevel(long long player, long long level)
{
    const std::lock_guard guard(state->lock);
    // Read before the update, because the answer names the old level.
    const Person person = FindPlayer(state->world, player);
    state->world.db.Do("UPDATE players SET level = ?, modified = 1 WHERE id = ?", level, player);
    return Format("{0}: level {1} -> {2}", person.name, person.level, level);
}

std::string Server::SetCampaign(long long player, const std::string &campaign)
{
    const std::lock_guard guard(state->lock);
    // Needed even though only the name is used: for an unknown number the update would change no
    // row and still be reported as done.
    const Person person = FindPlayer(state->world, player);
    state->world.db.Do("UPDATE players SET campaign = ? WHERE id = ?", campaign, player);
    return Format("{0}: campaign {1}", person.name, campaign);
}
