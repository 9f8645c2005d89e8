#pragma once
#include "server/Faults.h"
#include <memory>
#include <string>

// All servers of the game in one program, for a single computer: accounts, clubs, chat, ranks, activities, purchases, time and updates.
// Only programs on this computer that know the key can use it.
class Server
{
public:
    struct Options
    {
        std::string state;     // the database file; "" keeps it in memory
        std::string key;       // file of the key that it shares with its games
        std::string content;   // bundle with the calendar, the clubs and the names
        std::string updates{}; // folder of published updates; "": none
        int port = 0;          // 0: any free one
        unsigned seed = 1;
        long long time = 0; // stops its clock at these Unix seconds until SetTime or Follow is called; 0: the computer's clock
    };

    explicit Server(Options options); // throws if it cannot start
    ~Server();
    std::string Url() const;

    Faults faults;

    long long CountPlayers() const;
    std::string ShiftedTime() const;     // says its time if Shift has set its clock; else ""
    void WriteBack();                    // completes the database file, so that a copy of it is whole
    void SetTime(long long unixSeconds); // stops its clock at that time
    void Follow(long long unixSeconds);  // sets its clock, which then goes on by itself and ignores the computer's date

    // Operator commands. They return a line that says what has changed, and throw std::invalid_argument if there is no such player.
    std::string Shift(long long seconds); // sets its clock forward, also for its next runs
    std::string Push(long long player, const std::string &channel, const std::string &content);
    std::string SetLevel(long long player, long long level); // also makes the game adopt it
    std::string SetCampaign(long long player, const std::string &campaign);

private:
    struct State;
    std::unique_ptr<State> state;
};
