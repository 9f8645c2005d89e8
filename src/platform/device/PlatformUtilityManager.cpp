/*
 * Gives the game static access to the device helper. On the way it puts the region code in upper
 * case, filters links and respects the player's vibration setting.
 */
#include "platform/device/PlatformUtilityManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "platform/device/CrossPlatformManager.h"
#include <algorithm>

static PlatformHelper &Device() { return CrossPlatformManager::Helper(); }

std::string PlatformUtilityManager::GetDeviceId() { return Device().GetDeviceId(); }
int PlatformUtilityManager::GetDeviceLevel() { return Device().GetDeviceLevel(); }
int PlatformUtilityManager::GetNetworkState() { return Device().GetNetworkState(); }
std::string PlatformUtilityManager::GetLanguageCode() { return Device().GetLanguageCode(); }
std::string PlatformUtilityManager::GetRegionCode() { return ToUpper(Device().GetRegionCode()); }
int PlatformUtilityManager::GetNotchHeight() { return Device().GetNotchHeight(); }
std::string PlatformUtilityManager::GetAppVersion() { return Device().GetAppVersion(); }
void PlatformUtilityManager::NativeSaveOperate(const std::string &keyName, float value) { Device().NativeSaveOperate(keyName, value); }
void PlatformUtilityManager::OpenFeedbackEmail() { Device().OpenFeedbackEmail(); }

// Links may come from downloaded tables, so they must not open files or programs.
bool PlatformUtilityManager::OpenNativeUrl(const std::string &url)
{
    static constexpr std::string_view schemes[] = {"https://", "http://", "market://", "itms-apps://"};
    const bool known = std::ranges::any_of(schemes, [&](std::string_view scheme) { return url.starts_with(scheme) && url != scheme; });
    // Spaces and control characters are refused anywhere in the link. The letter is unsigned
    // because a plain char may be negative for bytes from 128 on, which would then count as
    // smaller than a space.
    if(!known || std::ranges::any_of(url, [](unsigned char letter) { return letter <= ' '; }))
    {
        Log::Warning("This link is not opened: {0}", url);
        return false;
    }
    Device().OpenNativeUrl(url);
    return true;
}

bool PlatformUtilityManager::IsVibrator() { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsVibrationOn); }
void PlatformUtilityManager::SetVibrator(bool on) { GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsVibrationOn, on); }

void PlatformUtilityManager::Vibrator(double seconds, int repeat)
{
    // The setting is read at each call, so a change made by SetVibrator counts from the next
    // vibration on.
    if(IsVibrator())
        Device().Vibrate(seconds, repeat);
}
