#pragma once
#include <string>

// Properties and functions of the device.
class PlatformUtilityManager
{
public:
    static std::string GetDeviceId();   // identifies a player without a token to the server, so it is a secret
    static int GetDeviceLevel();        // 1: low quality
    static std::string GetRegionCode(); // upper case
    static std::string GetAppVersion();

    static void NativeSaveOperate(const std::string &keyName, float value);
    static void OpenFeedbackEmail();
    static bool OpenNativeUrl(const std::string &url); // returns false and opens nothing unless it is a web or store page

    static bool IsVibrator(); // the player's setting
    static void SetVibrator(bool on);
    static void Vibrator(double seconds = 0.001, int repeat = -1);

    // Reserved: nothing calls these. The game asks GameEntry::Device().
    static int GetNetworkState();         // above 0: there is one
    static std::string GetLanguageCode(); // upper case; may be empty
    static int GetNotchHeight();          // pixels
};
