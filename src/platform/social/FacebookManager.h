#pragma once
#include <string>

// The player's account at the social network.
class FacebookManager
{
public:
    enum LoginType
    {
        ByHand = 1,
        Silent = 2 // at start-up, for players who logged in before
    };
    static void Login(LoginType type);
    static void LogOut();
    static void Like();
    static void JumpFacebookPage();

    static inline bool IsLogin = false;
    static inline std::string FacebookId;
};

// What FacebookActionUI_UIView shows.
enum class FacebookActionUIEnum
{
    LoginNormal = 0,
    LoginReward = 1,
    Like = 2,
    LogOut = 3,
    LogOutSure = 4,
    LogOutSueccess = 5
};
