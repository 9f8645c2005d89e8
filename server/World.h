#pragma once
#include "engine/base/Random.h"
#include "server/Store.h"
#include <atomic>
#include <string>
#include <vector>

class Bundle;
class Chat;

inline constexpr long long maxLevel = 1'000'000;

// Somebody with a name and a level: a player, or one of the simulated people who keep them company.
struct Person
{
    long long id = 0;
    std::string name;
    long long level = 1, club = 0, given = 0; // given: lives, to others
    double pace = 0;                          // levels a day, of a simulated one; 0: a player
};

// One period of an activity in the server's schedule.
struct Period
{
    std::string id;
    int type = 0, category = 0;
    long long start = 0, end = 0;
    bool showAd = false, costHeart = false;
    std::vector<std::string> exclude; // versions of the game that must not take part
};

// What all parts of the server share: its memory, its time, the people and the calendar. Used under the server's lock.
struct World
{
    World(const std::string &file, const std::string &content, unsigned seed, long long time);

    long long Now() const { return Milliseconds() / 1000; } // Unix seconds
    long long Milliseconds() const;
    std::atomic<long long> stoppedAt; // Unix seconds that stand in for the computer's clock; 0: none
    std::atomic<long long> shift = 0; // seconds that the server's time is ahead of the computer's

    std::vector<Person> People(long long club); // its members, the longest-standing first
    std::vector<Person> SimulatedPeople();
    Person Find(long long id); // id 0 when there is nobody

    long long WonBy(const Person &person, long long from, long long to); // levels won between two moments

    Store db;
    Random random;
    std::vector<Period> calendar;
    Chat *chat = nullptr;

private:
    void Populate(const Bundle &content);
};
