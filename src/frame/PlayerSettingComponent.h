#pragma once
#include "frame/GameEntry.h"
#include "frame/PlayerSettingEnum.h"

class Preferences;

// Reads and writes everything that is stored on the device, by its PlayerSettingEnum entry. All writes of one frame are saved in one
// transaction.
//
//   if(GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsMusicOn)) ...
class PlayerSettingComponent
{
public:
    explicit PlayerSettingComponent(Preferences &store); // which is PreferenceData's too
    ~PlayerSettingComponent();

    bool ReadSetting(const PlayerSetting<bool> &setting) const;
    int ReadSetting(const PlayerSetting<int> &setting) const;
    std::int64_t ReadSetting(const PlayerSetting<std::int64_t> &setting) const;
    std::string ReadSetting(const PlayerSetting<std::string> &setting) const;

    template <class T> void SaveSetting(const PlayerSetting<T> &setting, const std::type_identity_t<T> &value) { Save(setting.key, value); }
    template <class T> void DeleteSetting(const PlayerSetting<T> &setting) { Delete(setting.key); } // restores the default

    // Access by key, for values without an entry such as the backup of an unreadable record.
    void Save(std::string_view key, const std::string &value);
    std::string Read(std::string_view key) const; // "" if nothing is stored

    // Ends once everything written so far is in the file: normally in the next frame, later if the disk is full. Await it before
    // telling a server or the store something that cannot be taken back.
    Task<> WaitUntilSaved() const;

private:
    void Save(std::string_view key, bool value);
    void Save(std::string_view key, int value);
    void Save(std::string_view key, std::int64_t value);
    void Delete(std::string_view key);

    Preferences &store;
    GameEntry::Registered<PlayerSettingComponent> registered{*this};
};
