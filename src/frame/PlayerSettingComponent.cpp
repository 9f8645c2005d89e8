/*
 * Maps typed settings to text and integer entries of the store; each Save overload must write the
 * form that the ReadSetting of its type expects. The constructor also lends the store to
 * PreferenceData through a shared pointer, and the destructor clears it, after which those values
 * read as their defaults.
 */
#include "frame/PlayerSettingComponent.h"
#include "engine/assets/Preferences.h"
#include "engine/base/Text.h"
#include "frame/PreferenceData.h"

PlayerSettingComponent::PlayerSettingComponent(Preferences &store) : store(store) { PreferenceData::store = &store; }
PlayerSettingComponent::~PlayerSettingComponent() { PreferenceData::store = nullptr; }

// Booleans and 64-bit integers are stored as text. This is the format of saved games, so it must not change.

bool PlayerSettingComponent::ReadSetting(const PlayerSetting<bool> &setting) const
{
    // Only a missing key gives the fallback. A stored text other than exactly "true" reads as
    // false, even where the fallback is true.
    return store.Has(setting.key) ? store.GetText(setting.key) == "true" : setting.fallback;
}

int PlayerSettingComponent::ReadSetting(const PlayerSetting<int> &setting) const
{
    return int(store.GetInteger(setting.key, setting.fallback));
}

std::int64_t PlayerSettingComponent::ReadSetting(const PlayerSetting<std::int64_t> &setting) const
{
    return ToInteger(store.GetText(setting.key), setting.fallback);
}

std::string PlayerSettingComponent::ReadSetting(const PlayerSetting<std::string> &setting) const
{
    return store.GetText(setting.key, std::string(setting.fallback));
}

void PlayerSettingComponent::Save(std::string_view key, bool value) { store.SetText(key, ToText(value)); }
void PlayerSettingComponent::Save(std::string_view key, int value) { store.SetInteger(key, value); }
void PlayerSettingComponent::Save(std::string_view key, std::int64_t value) { store.SetText(key, ToText(value)); }
void PlayerSettingComponent::Save(std::string_view key, const std::string &value) { store.SetText(key, value); }
void PlayerSettingComponent::Delete(std::string_view key) { store.Delete(key); }
std::string PlayerSettingComponent::Read(std::string_view key) const { return store.GetText(key); }

Task<> PlayerSettingComponent::WaitUntilSaved() const
{
    // Taken before the first wait, so a save that finishes during it counts. If it is 7, the loop
    // checks once a frame until the count is no longer 7.
    const unsigned before = store.SaveCount();
    while(store.SaveCount() == before)
        co_await NextFrame();
}
