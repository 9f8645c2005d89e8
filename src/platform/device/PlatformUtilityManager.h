#pragma once
#include <string>

// What the device is and can do.
class PlatformUtilityManager
{
public:
    static std::string GetDeviceId();     // by which the server knows a player who has no token: a secret
    static int GetDeviceLevel();          // 1: low quality
    static int GetNetworkState();         // above 0: there is one
    static std::string GetLanguageCode(); // upper case; may be empty
    static std::string GetRegionCode();   // upper case
    static int GetNotchHeight();          // pixels
    static std::string GetAppVersion();

    static void NativeSaveOperate(const std::string &keyName, float value);
    static void OpenFeedbackEmail();
    static bool OpenNativeUrl(const std::string &url); // false: it is no page of the web or of a store, and is not opened

    static bool IsVibrator(); // the player's setting
    static void SetVibrator(bool on);
    static void Vibrator(double seconds = 0.001, int repeat = -1);
};
