#pragma once
#include "server/Faults.h"
#include <memory>
#include <string>

struct World;

// All of the game's servers in one, for a single computer: accounts, clubs, chat, ranks, activities, purchases, time and updates. Only
// programs on this computer that know the key can talk to it.
class Server
{
public:
    struct Options
    {
        std::string state;   // file that it remembers everything in; "" for this run only
        std::string key;     // file of the key that it shares with its games
        std::string content; // bundle with the calendar, the clubs and the names
        std::string updates; // folder with what a running game can be updated with; "" when there is nothing
        int port = 0;        // 0: any free one
        unsigned seed = 1;
        long long time = 0; // Unix seconds at which its clock stands until SetTime moves it; 0: the computer's clock
    };

    explicit Server(Options options); // throws when it cannot start
    ~Server();
    std::string Url() const;

    Faults faults;

    // Operator commands.
    void Shift(long long seconds);       // its time runs ahead from now on
    void SetTime(long long unixSeconds); // stops its clock at that time
    void Push(long long player, const std::string &channel, const std::string &content);
    void SetLevel(long long player, long long level); // and has the game take it over
    void SetCampaign(long long player, const std::string &campaign);

private:
    struct State;
    std::unique_ptr<State> state;
};
