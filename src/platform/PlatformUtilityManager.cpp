/*
 * Static access to the device for code that holds no helper of its own. Calls go straight to the
 * current platform helper and nothing is cached here; the vibration switch is the exception, as it
 * is a saved player setting.
 */
#include "platform/PlatformUtilityManager.h"
#include "frame/PlayerSettingComponent.h"
#include "platform/CrossPlatformManager.h"

// Looked up again at each call, because the helper changes when a CrossPlatformManager is created
// or destroyed.
static PlatformHelper &Device() { return CrossPlatformManager::Helper(); }

std::string PlatformUtilityManager::GetDeviceId() { return Device().GetDeviceId(); }
int PlatformUtilityManager::GetDeviceLevel() { return Device().GetDeviceLevel(); }
int PlatformUtilityManager::GetNetworkState() { return Device().GetNetworkState(); }
std::string PlatformUtilityManager::GetLanguageCode() { return Device().GetLanguageCode(); }
std::string PlatformUtilityManager::GetRegionCode() { return Device().GetRegionCode(); }
int PlatformUtilityManager::GetNotchHeight() { return Device().GetNotchHeight(); }
std::string PlatformUtilityManager::GetAppVersion() { return Device().GetAppVersion(); }
void PlatformUtilityManager::NativeSaveOperate(const std::string &keyName, float value) { Device().NativeSaveOperate(keyName, value); }
void PlatformUtilityManager::OpenFeedbackEmail() { Device().OpenFeedbackEmail(); }
void PlatformUtilityManager::OpenNativeUrl(const std::string &url) { Device().OpenNativeUrl(url); }

bool PlatformUtilityManager::IsVibrator() { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsVibrationOn); }
void PlatformUtilityManager::SetVibrator(bool on) { GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsVibrationOn, on); }

// The player's switch is checked here, so callers need not ask IsVibrator first. With the switch
// off the call has no effect.
void PlatformUtilityManager::Vibrator(double seconds, int repeat)
{
    if(IsVibrator())
        Device().Vibrate(seconds, repeat);
}
