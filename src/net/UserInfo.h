#pragma once
#include "engine/base/Event.h"
#include "frame/GameEntry.h"
#include "net/AsyncPlayerData.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class WallClock;

// A life stored for the player.
struct LifeInfo
{
    std::int64_t HelpId = 0;
    std::string HelpName; // who gave it; empty: a reward
};

// The login state: the fields of the login reply, and the server's time that every request carries.
class UserInfo
{
public:
    explicit UserInfo(const WallClock &clock);

    std::string UserToken() const; // must never be logged
    bool NewPlayer() const;        // has never logged in
    std::int64_t SyncTs() const;   // the server's time in milliseconds, another one with each call; 0 before it is known
    void SetServerTime(std::int64_t milliseconds);
    std::int64_t ServerTime() const; // the same clock without counting the call

    std::int64_t PlayerId = 0, TeamId = 0, HelpCount = 0; // TeamId 0: in no club
    bool TeamLeader = false;
    std::string PlayerName;
    std::string Country;      // region code that the login reports, for the local ranking
    std::string SocketAdd;    // "host:port" of the chat; empty: none
    int TeamAskCount() const; // requests for lives that the player has made
    void SetTeamAskCount(int count);
    std::vector<LifeInfo> LivesBank; // kept up to date by TeamManager
    std::int64_t CreateTime = 0;     // of the account
    int N1 = 0;                      // bits of the player's test groups

    AsyncPlayerData Saved;

    // Records that this device has lost or cannot read. The next login takes them from the server's copy, which is not replaced
    // before. The list survives a restart.
    static void AddLostRecord(std::string_view key);
    static bool HasLostRecords();

    void HandleCampaignInfo(const std::string &bytes);
    bool HandleLoginPlayerInfo(const std::string &bytes); // false: not a login reply
    void ForgetToken();

    Event<> LoggedIn;                         // all that the reply said is known, and the records are restored
    Event<const std::string &> CampaignKnown; // that brought the player

private:
    const WallClock &clock;
    std::int64_t serverTime = 0; // at readAt
    double readAt = 0;
    mutable std::int64_t lastTs = 0;
    GameEntry::Registered<UserInfo> registered{*this};
};
