/*
 * Opens the server's database, creates its tables, reads the schedule and fills an empty database
 * with simulated clubs; afterwards it answers who is in a club and how many levels someone won.
 * The constructor's order matters, because new people are stamped with the shifted clock, which
 * must be set first. Simulated people are stored with a starting level and a pace, and their
 * present level is computed from the clock at each reading, never written back. Players have pace
 * 0, and their wins are summed from rows.
 */
#include "server/World.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/base/WallClock.h"
#include <algorithm>
#include <chrono>
#include <stdexcept>

// A token is only kept as its hash.
static const char *const tables[] = {
    "CREATE TABLE IF NOT EXISTS players(id INTEGER PRIMARY KEY, name TEXT, level INTEGER DEFAULT 1, created INTEGER, pace REAL DEFAULT 0, "
    "club INTEGER DEFAULT 0, joined INTEGER DEFAULT 0, given INTEGER DEFAULT 0, asked INTEGER DEFAULT 0, "
    "token TEXT UNIQUE, device TEXT UNIQUE, data TEXT DEFAULT '', uploaded INTEGER DEFAULT 0, modified INTEGER DEFAULT 0, "
    "campaign TEXT DEFAULT '', n1 INTEGER DEFAULT 0)",
    "CREATE INDEX IF NOT EXISTS members ON players(club)",
    "CREATE TABLE IF NOT EXISTS wins(player INTEGER, at INTEGER, count INTEGER, club INTEGER)",
    "CREATE INDEX IF NOT EXISTS winners ON wins(player, at)",
    "CREATE TABLE IF NOT EXISTS peaks(player INTEGER PRIMARY KEY, level INTEGER)", // the highest level ever reported
    "CREATE TABLE IF NOT EXISTS countries(player INTEGER PRIMARY KEY, country TEXT)",
    "CREATE TABLE IF NOT EXISTS clubs(id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT UNIQUE, photo INTEGER, motto TEXT, entry INTEGER, "
    "leader INTEGER, "
    "helps INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS rows(id INTEGER PRIMARY KEY AUTOINCREMENT, club INTEGER, type INTEGER, player INTEGER, name TEXT, content "
    "TEXT, seq INTEGER, "
    "previous INTEGER, at INTEGER)",
    "CREATE INDEX IF NOT EXISTS club_rows ON rows(club, id)",
    "CREATE INDEX IF NOT EXISTS sent_rows ON rows(club, player, seq)",
    "CREATE INDEX IF NOT EXISTS club_row_types ON rows(club, type)",
    "CREATE TABLE IF NOT EXISTS gifts(ask INTEGER, giver INTEGER, at INTEGER, PRIMARY KEY(ask, giver))",
    "CREATE TABLE IF NOT EXISTS lives(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, helper TEXT)",
    "CREATE TABLE IF NOT EXISTS progress(player INTEGER, event TEXT, finished INTEGER, data TEXT, PRIMARY KEY(player, event))",
    "CREATE TABLE IF NOT EXISTS begun(player INTEGER, type INTEGER, event TEXT, category INTEGER, start INTEGER, until INTEGER, "
    "show_ad INTEGER, cost_heart INTEGER, PRIMARY KEY(player, type))",
    "CREATE TABLE IF NOT EXISTS chests(player INTEGER, cycle INTEGER, chest INTEGER, PRIMARY KEY(player, cycle, chest))",
    ("CREATE TABLE IF NOT EXISTS purchases(receipt TEXT PRIMARY KEY, player INTEGER, product TEXT, price REAL, at INTEGER, "
     "granted INTEGER DEFAULT 0)"),
    "CREATE TABLE IF NOT EXISTS pushes(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, channel TEXT, content TEXT)",
    "CREATE TABLE IF NOT EXISTS clock(id INTEGER PRIMARY KEY, shift INTEGER)", // one row
    "CREATE TABLE IF NOT EXISTS answers(player INTEGER, ts INTEGER, path TEXT, body TEXT, at INTEGER, PRIMARY KEY(player, ts, path))",
};

// Fields of a comma-separated line; one in quotes may hold commas.
static std::vector<std::string> Fields(const std::string &line)
{
    // Starting with one empty field gives n + 1 fields for n commas outside quotes: a,"b,c",d
    // becomes a / b,c / d. The quotes themselves are dropped, and so is a carriage return, which
    // would otherwise stick to the last field.
    std::vector<std::string> fields(1);
    bool quoted = false;
    for(const char c : line)
        if(c == '"')
            quoted = !quoted;
        else if(c == ',' && !quoted)
            fields.emplace_back();
        else if(c != '\r')
            fields.back() += c;
    return fields;
}

// Skips the header and empty lines. Every row returned has exactly the given number of columns, so
// callers may index them without a check. The text is cut into lines before quotes are looked at,
// so a quoted field cannot hold a line break.
static std::vector<std::vector<std::string>> Table(const Bundle &content, const std::string &file, std::size_t columns)
{
    const auto bytes = content.Find(file);
    if(!bytes)
        throw std::runtime_error("server content: no " + file);
    std::vector<std::vector<std::string>> rows;
    int number = 0;
    for(const std::string &line : Split({reinterpret_cast<const char *>(bytes->data()), bytes->size()}, '\n'))
        if(++number > 1 && !line.empty())
            if(rows.push_back(Fields(line)); rows.back().size() != columns)
                throw std::runtime_error(Format("{0}, line {1}: {2} fields, not {3}", file, number, rows.back().size(), columns));
    return rows;
}

// The result is in UTC. "2026,1,31,0" is day 20484 since 1970, so 20484 * 86400 = 1769817600. The
// hour is added without a range check: 24 means the next midnight.
static long long ToUnixTime(const std::string &date) // "2026,1,31,0": year, month, day, hour
{
    const auto parts = Split(date, ',');
    if(parts.size() != 4)
        throw std::runtime_error("schedule.csv: no date: " + date);
    const auto number = [&](int i) { return int(ToInteger(parts[i])); };
    const std::chrono::year_month_day day{std::chrono::year(number(0)), std::chrono::month(number(1)), std::chrono::day(number(2))};
    // Without this check the conversion would carry an impossible day over: 2026,2,30 would become
    // 2 March.
    if(!day.ok())
        throw std::runtime_error("schedule.csv: no date: " + date);
    return std::chrono::sys_days(day).time_since_epoch().count() * 86400LL + number(3) * 3600;
}

// A damaged database is renamed and a new one started. Games then log in again and upload their saves.
static Store OpenOrReplace(const std::string &file)
{
    try
    {
        // The store is local to this block, so it is already closed when the handler renames the
        // file.
        Store store(file);
        store.CheckIntegrity();
        return store;
    }
    catch(const Database::Error &error)
    {
        // Other errors say nothing about the contents, so they must not cause a database to be put
        // aside.
        if(!error.damaged)
            throw;
        const std::string aside = PutAside(file);
        Log::Error("The server's database is damaged ({0}). It was kept as {1}, and a new one begins.", error.what(), aside);
        return Store(file);
    }
}

World::World(const std::string &file, const std::string &contentFile, unsigned seed, long long time)
    : stoppedAt(time), db(OpenOrReplace(file)), random(seed)
{
    // With these two settings a commit does not wait for the disk each time. A power failure may
    // cost the latest commits but does not damage the database.
    db.Do("PRAGMA journal_mode = WAL");
    db.Do("PRAGMA synchronous = NORMAL");
    // Runs at every start and leaves existing tables alone. A column added to a statement above
    // therefore does not reach a database that already has that table.
    for(const char *statement : tables)
        db.Do(statement);
    if(time == 0) // otherwise its game sets the clock
        shift = db.Number("SELECT shift FROM clock");
    const auto content = Bundle::Load(contentFile);
    if(!content)
        throw std::runtime_error(contentFile + ": the server has no content");

    // Columns: type, category, start, length in hours, showAd, costHeart and the excluded versions
    // separated by "|". The id is made of type and start, so it stays the same across restarts:
    // type 18 from 2026,1,31,0 for 48 hours becomes "18-1769817600" and ends at 1769990400. Two
    // rows with the same type and start would share an id.
    for(const auto &row : Table(*content, "schedule.csv", 7))
    {
        const auto number = [&](int column) { return int(ToInteger(row[column])); };
        const long long start = ToUnixTime(row[2]);
        calendar.push_back({row[0] + "-" + ToText(start), number(0), number(1), start, start + number(3) * 3600LL, number(4) != 0,
                            number(5) != 0, row[6].empty() ? std::vector<std::string>() : Split(row[6], '|')});
    }
    if(db.Number("SELECT COUNT(*) FROM clubs") == 0)
        Populate(*content);
}

// Twenty clubs of 5 to 45 simulated people, who win levels at their own pace.
void World::Populate(const Bundle &content)
{
    // All or nothing: the constructor populates only while there are no clubs, so a half-finished
    // attempt would never be completed.
    Database::Transaction step(db);
    auto names = Table(content, "RandomPlayerName.csv", 2);
    random.Shuffle(names);
    // Counts on across the clubs, so people get the ids 1, 2, 3 and so on. Twenty clubs of at most
    // 45 need at most 900, which stays below firstPlayer, the limit that SimulatedPeople relies
    // on.
    long long id = 0;
    for(const auto &club : Table(content, "clubs.csv", 4))
    {
        // The leader is the club's first member, whose row is only inserted in the loop below.
        const long long leader = id + 1, entry = ToInteger(club[3]);
        db.Do("INSERT INTO clubs(name, photo, motto, entry, leader, helps) VALUES(?, ?, ?, ?, ?, ?)", club[0], ToInteger(club[1]), club[2],
              entry, leader, random.Range(3, 60));
        const long long clubId = db.LastId();
        // When the names run out they are used again with a number: with 200 names, id 250 takes
        // name 50 and appends 10 + 250 % 90 = 80. Nobody starts below the club's entry level; for
        // entry 500 the random addition has a spread of 300, and from 700 upwards it stays at 100.
        for(int members = random.Range(5, 46); members > 0; --members, ++id)
            db.Do("INSERT INTO players(id, name, level, created, pace, club, joined, given) VALUES(?, ?, ?, ?, ?, ?, ?, ?)", id + 1,
                  names[std::size_t(id) % names.size()][1] + (std::size_t(id) < names.size() ? "" : ToText(10 + id % 90)),
                  std::max<long long>(20, entry) + random.Range(0, std::max(100, 800 - int(entry))), Now(),
                  double(random.Range(0.2f, 1.8f)), clubId, Now(), random.Range(0, 300));
    }
    step.Commit();
}

void World::SetShift(long long seconds)
{
    // Stored first: if this throws, the running clock is unchanged. The fixed id 1 keeps the table
    // at one row.
    db.Do("INSERT OR REPLACE INTO clock VALUES(1, ?)", seconds);
    shift = seconds;
}

// A stopped clock takes precedence over the time since the computer started, and that over the
// computer's date. The shift is added in each case: stopped at 1000 with a shift of 60 gives
// 1060000.
long long World::Milliseconds() const
{
    if(stoppedAt != 0)
        return (stoppedAt + shift) * 1000;
    if(bootedAt != 0)
        return (bootedAt + shift) * 1000 + (long long)(SystemClock().SinceBoot() * 1000);
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count() +
           shift * 1000;
}

// The columns must come in the order id, name, level, club, given, pace, created, as in the three
// queries below.
static Person Read(const Rows &row, long long now)
{
    Person person{row.Integer(0), row.Text(1), row.Integer(2), row.Integer(3), row.Integer(4), row.Float(5)};
    // Level 40 with pace 1.5, created three days ago, gives 40 + 4 = 44, as the fraction is cut
    // off. The maximum keeps a clock set back before the creation from lowering the level. Pace 0
    // adds nothing.
    person.level += (long long)(person.pace * double(std::max(0LL, now - row.Integer(6))) / 86400);
    return person;
}

std::vector<Person> World::People(long long club)
{
    std::vector<Person> people;
    // The id decides between members who joined in the same second, so the order is stable.
    auto rows = db.Ask("SELECT id, name, level, club, given, pace, created FROM players WHERE club = ? ORDER BY joined, id", club);
    while(rows.Next())
        people.push_back(Read(rows, Now()));
    return people;
}

Person World::Find(long long id)
{
    auto rows = db.Ask("SELECT id, name, level, club, given, pace, created FROM players WHERE id = ?", id);
    return rows.Next() ? Read(rows, Now()) : Person{};
}

// For simulated people the span ends now at the latest: pace 1.2 from two days ago until next week
// gives 2. For players a win exactly at "to" is left out, so of two adjoining spans only the later
// counts it.
long long World::WonBy(const Person &person, long long from, long long to)
{
    if(person.pace > 0)
        return (long long)(person.pace * double(std::max(0LL, std::min(to, Now()) - from)) / 86400);
    return db.Number("SELECT SUM(count) FROM wins WHERE player = ? AND at >= ? AND at < ?", person.id, from, to);
}

std::vector<Person> World::SimulatedPeople()
{
    std::vector<Person> people;
    for(auto rows = db.Ask("SELECT id, name, level, club, given, pace, created FROM players WHERE id < ? AND pace > 0", firstPlayer);
        rows.Next();)
        people.push_back(Read(rows, Now()));
    return people;
}
