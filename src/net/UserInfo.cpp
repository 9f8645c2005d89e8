/*
 * Holds the logged-in player's account, the server's clock and the list of records to fetch back.
 * A login reply is parsed and checked, its token and fields are stored, and then the saved data
 * takes either the server's whole copy or just the lost records; LoggedIn fires last. The token,
 * the ask count and the lost records live in the player settings, while the clock is in members
 * and stays 0 until SetServerTime is called.
 */
#include "net/UserInfo.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/base/WallClock.h"
#include "frame/PlayerSettingComponent.h"
#include "net/protocol/Messages.pb.h"
#include <algorithm>
#include <limits>

// A token setting with this value means that there is no token; NewPlayer and AddLostRecord
// compare with it.
static constexpr const char *noToken = "StringNew";
static constexpr PlayerSetting<int> teamAskCount{"TeamAskCount"};
static constexpr PlayerSetting<std::string> lostRecords{"LostRecords"}; // separated by spaces

UserInfo::UserInfo(const WallClock &clock) : clock(clock)
{
    Saved.Add(
        "TeamAskCount", [this] { return TeamAskCount(); }, [this](int count) { SetTeamAskCount(count); });
    // The callbacks refer to the elements of isPropGuide and do not copy them, so that array must
    // outlive Saved.
    for(const PlayerSetting<bool> &guide : PlayerSettingEnum::isPropGuide)
        Saved.Add(
            std::string(guide.key), [&guide] { return GameEntry::PlayerSettingComponent().ReadSetting(guide); },
            [&guide](bool seen) { GameEntry::PlayerSettingComponent().SaveSetting(guide, seen); });
}

std::string UserInfo::UserToken() const { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::PlayerInfoToken); }
bool UserInfo::NewPlayer() const { return UserToken() == noToken; }
void UserInfo::ForgetToken() { GameEntry::PlayerSettingComponent().DeleteSetting(PlayerSettingEnum::PlayerInfoToken); }

int UserInfo::TeamAskCount() const { return GameEntry::PlayerSettingComponent().ReadSetting(teamAskCount); }
void UserInfo::SetTeamAskCount(int count) { GameEntry::PlayerSettingComponent().SaveSetting(teamAskCount, count); }

void UserInfo::SetServerTime(std::int64_t milliseconds)
{
    // Both values belong together: ServerTime adds the seconds passed since readAt to this time.
    serverTime = milliseconds;
    readAt = clock.SinceBoot();
}

// With 1,000,000 set at 20.0 seconds, a call at 22.5 seconds returns 1,002,500.
std::int64_t UserInfo::ServerTime() const { return serverTime ? serverTime + std::int64_t((clock.SinceBoot() - readAt) * 1000) : 0; }
// Two calls within a millisecond return, say, 5000 and 5001. If the server's time is set back, the
// result still grows by one per call until the clock has caught up.
std::int64_t UserInfo::SyncTs() const { return serverTime ? lastTs = std::max(lastTs + 1, ServerTime()) : 0; }

static std::vector<std::string> LostRecords()
{
    // A space follows each key, so "a b " ends in an empty piece, which is dropped. Split must
    // return at least one piece, even for an empty setting.
    std::vector<std::string> keys = Split(GameEntry::PlayerSettingComponent().ReadSetting(lostRecords), ' ');
    keys.pop_back(); // behind the last space
    return keys;
}

void UserInfo::AddLostRecord(std::string_view key)
{
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    const std::vector<std::string> known = LostRecords();
    // Without a token there is no server copy to restore from, so nothing is noted. A key must not
    // contain a space, which would split it in two.
    const bool hasServerCopy = settings.ReadSetting(PlayerSettingEnum::PlayerInfoToken) != noToken;
    if(hasServerCopy && std::ranges::find(known, key) == known.end())
        settings.SaveSetting(lostRecords, settings.ReadSetting(lostRecords) + std::string(key) + ' ');
}

bool UserInfo::HasLostRecords() { return !GameEntry::PlayerSettingComponent().ReadSetting(lostRecords).empty(); }

bool UserInfo::HandleLoginPlayerInfo(const std::string &bytes)
{
    pb::Player player;
    // This test comes before any change, so a refused reply leaves the current login as it was.
    if(!player.ParseFromString(bytes) || player.token().empty() || player.id() <= 0)
        return false;
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::PlayerInfoToken, player.token());
    PlayerId = player.id();
    PlayerName = player.name();
    TeamId = player.club_id();
    TeamLeader = player.club_leader();
    HelpCount = player.help_count();
    SocketAdd = player.chat_addr();
    CreateTime = player.create_time().seconds();
    N1 = player.n1();
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    // The later of the two times stays, so a login cannot move the last ask back.
    settings.SaveSetting(PlayerSettingEnum::LastTeamAskTimeSpan,
                         std::max(settings.ReadSetting(PlayerSettingEnum::LastTeamAskTimeSpan), player.last_ask_time().seconds()));
    // The reply brings the bank anew; without clearing, a second login would list its lives twice.
    LivesBank.clear();
    for(const pb::Help &life : player.bank())
        LivesBank.push_back({life.id(), life.helper_name()});

    // Local data wins unless the server's level is higher or an operator changed the account.
    if(Saved.Level() < player.level() || player.modified())
    {
        Log::Info("The server's copy of the player, at level {0}, replaces level {1}", player.level(), Saved.Level());
        // The level is limited before it is narrowed to int: 0 becomes 1, and a value beyond int
        // becomes its maximum.
        Saved.Take(int(std::clamp<std::int64_t>(player.level(), 1, std::numeric_limits<int>::max())), player.data());
    }
    else
        Saved.TakeRecords(LostRecords(), player.data());
    // Must follow TakeRecords, whose argument is read from this setting, and precede LoggedIn, so
    // that listeners find no lost records.
    GameEntry::PlayerSettingComponent().DeleteSetting(lostRecords);
    LoggedIn.Fire();
    return true;
}

void UserInfo::HandleCampaignInfo(const std::string &bytes)
{
    pb::Campaign reply;
    // An unreadable reply or an empty campaign fires nothing.
    if(reply.ParseFromString(bytes) && !reply.campaign().empty())
        CampaignKnown.Fire(reply.campaign());
}
