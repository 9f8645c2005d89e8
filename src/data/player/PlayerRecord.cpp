#include "data/player/PlayerRecord.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingComponent.h"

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
    const std::string second = std::string(setting.key) + ".unreadable";
    Log::Error("{0} cannot be read: {1}. Its text is kept as {2}.", setting.key, reason, second);
    GameEntry::PlayerSettingComponent().Save(second, text);
}
