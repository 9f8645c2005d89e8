#include "data/player/PlayerRecord.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingComponent.h"
#include "net/UserInfo.h"

// The last member of a stored record. One that has changed on the disk counts as lost, so the server's copy replaces it at the next login.
// Records without a checksum are valid, too: delete it when you edit a saved game by hand.
static constexpr std::string_view checksumMember = ",\"checksum\":";

static std::string WithChecksum(std::string text)
{
    std::uint32_t sum = 2166136261; // FNV-1a
    for(const char c : text)
        sum = (sum ^ std::uint8_t(c)) * 16777619;
    text.insert(text.size() - 1, std::string(checksumMember) + ToText(sum));
    return text;
}

void SaveText(const PlayerSetting<std::string> &setting, const std::string &text)
{
    GameEntry::PlayerSettingComponent().SaveSetting(setting, text.size() > 2 && text.back() == '}' ? WithChecksum(text) : text);
}

std::string ReadText(const PlayerSetting<std::string> &setting)
{
    const std::string stored = GameEntry::PlayerSettingComponent().ReadSetting(setting);
    if(stored == PlayerSettingEnum::StringNew)
        return "";
    const std::size_t end = stored.rfind(checksumMember);
    if(end == stored.npos)
        return stored;
    const std::string text = stored.substr(0, end) + '}';
    if(stored != WithChecksum(text))
        KeepUnreadable(setting, stored, "its checksum differs");
    return text;
}

void KeepUnreadable(const PlayerSetting<std::string> &setting, const std::string &text, const std::string &reason)
{
    // Earlier backups are never overwritten: the first one may be the only copy of what the player owned.
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    std::string backup = Format("{0}.unreadable", setting.key);
    for(int i = 2; !settings.Read(backup).empty() && settings.Read(backup) != text; ++i)
        backup = Format("{0}.unreadable{1}", setting.key, i);
    Log::Error("{0} cannot be read: {1}. Its text is kept as {2}.", setting.key, reason, backup);
    UserInfo::AddLostRecord(setting.key);
    settings.Save(backup, text);
}
