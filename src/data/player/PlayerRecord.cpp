#include "data/player/PlayerRecord.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingComponent.h"
#include "net/UserInfo.h"

void SaveText(const PlayerSetting<std::string> &setting, const std::string &text)
{
    GameEntry::PlayerSettingComponent().SaveSetting(setting, text);
}

std::string ReadText(const PlayerSetting<std::string> &setting)
{
    std::string text = GameEntry::PlayerSettingComponent().ReadSetting(setting);
    return text == PlayerSettingEnum::StringNew ? "" : text;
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
