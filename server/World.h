#pragma once
#include "engine/base/Random.h"
#include "server/Store.h"
#include <atomic>
#include <map>
#include <string>
#include <vector>

class Bundle;
class Chat;

inline constexpr long long maxLevel = 1'000'000;
inline constexpr long long firstPlayer = 1001; // smaller ids belong to simulated people

// A player or a simulated person, with a name and a level.
struct Person
{
    long long id = 0;
    std::string name;
    long long level = 1, club = 0, given = 0; // given: lives given to others
    double pace = 0;                          // levels a day of a simulated person; 0: a player
};

inline constexpr int clubTreasure = 18; // its kind of activity

// One period of an activity in the server's schedule.
struct Period
{
    std::string id;
    int type = 0, category = 0;
    long long start = 0, end = 0;
    bool showAd = false, costHeart = false;
    std::vector<std::string> exclude{}; // versions of the game that must not take part
};

// A player or a club in a ranking.
struct RankEntry
{
    long long id = 0;
    std::string name;
    long long points = 0;
    std::string clubName{};
    int clubPhoto = 0;
};
struct RankList
{
    long long madeAt = 0;
    std::vector<RankEntry> entries{}; // the best first
};

// What all parts of the server share: the database, the clock, the people and the calendar. Must be used under the server's lock.
struct World
{
    World(const std::string &file, const std::string &content, unsigned seed, long long time);

    long long Now() const { return Milliseconds() / 1000; } // Unix seconds
    long long Milliseconds() const;
    // Either replaces the computer's clock if it is not 0.
    std::atomic<long long> stoppedAt;    // Unix seconds
    std::atomic<long long> bootedAt = 0; // Unix seconds at which the computer started; its date then no longer matters
    std::atomic<long long> shift = 0;    // seconds that the server's time is ahead of the computer's
    void SetShift(long long seconds);    // and remembers it

    std::vector<Person> People(long long club); // its members, the longest-standing first
    std::vector<Person> SimulatedPeople();
    Person Find(long long id); // with id 0 if there is none

    long long WonBy(const Person &person, long long from, long long to); // levels won between two moments

    Store db;
    Random random;
    std::vector<Period> calendar;
    std::map<std::string, RankList> rankLists; // those made in the last minute
    Chat *chat = nullptr;

private:
    void Populate(const Bundle &content);
};
