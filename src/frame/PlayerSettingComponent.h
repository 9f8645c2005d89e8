#pragma once
#include "frame/GameEntry.h"
#include "frame/PlayerSettingEnum.h"

class Preferences;

// Everything that the game keeps on the device, read and written by its PlayerSettingEnum entry. What one frame writes reaches the disk
// together or not at all.
//
//   if(GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsMusicOn)) ...
class PlayerSettingComponent
{
public:
    explicit PlayerSettingComponent(Preferences &store) : store(store) {}

    bool ReadSetting(const PlayerSetting<bool> &setting) const;
    int ReadSetting(const PlayerSetting<int> &setting) const;
    std::int64_t ReadSetting(const PlayerSetting<std::int64_t> &setting) const;
    std::string ReadSetting(const PlayerSetting<std::string> &setting) const;

    template <class T> void SaveSetting(const PlayerSetting<T> &setting, const std::type_identity_t<T> &value) { Save(setting.key, value); }
    template <class T> void DeleteSetting(const PlayerSetting<T> &setting) { Delete(setting.key); } // its default holds again

    // For what has no entry of its own, such as the copy of a record that could not be read.
    void Save(std::string_view key, const std::string &value);

private:
    void Save(std::string_view key, bool value);
    void Save(std::string_view key, int value);
    void Save(std::string_view key, std::int64_t value);
    void Delete(std::string_view key);

    Preferences &store;
    GameEntry::Registered<PlayerSettingComponent> registered{*this};
};
