/*
 * Runs login, logout and the "like" of the social network and shows their results. Login and
 * LogOut start a routine that waits for the device helper, updates the static login state, fires
 * an event and then opens a window. The waiting window is opened by the starting method and closed
 * by the routine, so every path started by hand must reach that CloseUI. Two saved settings
 * remember the first login and the like.
 */
#include "platform/social/FacebookManager.h"
#include "data/config/GameConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/device/CrossPlatformManager.h"
#include "platform/device/PlatformUtilityManager.h"

static constexpr const PlayerSetting<bool> &wasHere = PlayerSettingEnum::IsFacebookLogined; // logged in before, and was rewarded for it

static void Show(FacebookActionUIEnum face) { GameEntry::UIManager().OpenUI(UISortingOrder::FacebookActionUI_UIView, face); }

// The reason comes from the network. One that has no translation is shown as it is.
static void TellFailure(const char *key, const std::string &reason)
{
    const LanguageDataComponent &language = GameEntry::LanguageData();
    GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, language.GetLocalization(key) + language.GetLocalization(reason));
}

static Task<> LogIn(bool byHand)
{
    // A silent login is the opposite of one by hand, hence the negation.
    const PlatformHelper::LoginResult result = co_await CrossPlatformManager::Helper().Login(!byHand);
    FacebookManager::IsLogin = result.error.empty();
    FacebookManager::FacebookId = result.id;
    // The event is fired after the state is set, so listeners read the new values. It comes after
    // failed and silent logins too.
    GameEntry::Event().Fire(FacebookLoginEventArg{});
    // No waiting window was opened for a silent login, and its result is not shown.
    if(!byHand)
        co_return;
    GameEntry::UIManager().CloseUI(UISortingOrder::WaitUI_UIView);
    auto &settings = GameEntry::PlayerSettingComponent();
    if(!result.error.empty())
        TellFailure("Login Failed:", result.error);
    else if(settings.ReadSetting(wasHere))
        Show(FacebookActionUIEnum::LoginNormal);
    else
    {
        Show(FacebookActionUIEnum::LoginReward);
        // From now on a login by hand shows LoginNormal, and Login lets the silent attempt at
        // start-up through.
        settings.SaveSetting(wasHere, true);
    }
}

void FacebookManager::Login(LoginType type)
{
    // Players without an earlier login are not bothered: nothing is asked and no event is fired.
    if(type == Silent && !GameEntry::PlayerSettingComponent().ReadSetting(wasHere))
        return;
    if(type == ByHand)
        GameEntry::UIManager().OpenUI(UISortingOrder::WaitUI_UIView);
    GameEntry::Run(LogIn(type == ByHand));
}

static Task<> EndLogin()
{
    const std::string error = co_await CrossPlatformManager::Helper().Logout();
    // A failed logout leaves the state as it was: true with an error stays true, true without an
    // error becomes false, and false stays false.
    FacebookManager::IsLogin = FacebookManager::IsLogin && !error.empty();
    GameEntry::Event().Fire(FacebookLoginEventArg{});
    GameEntry::UIManager().CloseUI(UISortingOrder::WaitUI_UIView);
    if(!error.empty())
    {
        TellFailure("Logout Failed:", error);
        co_return;
    }
    Show(FacebookActionUIEnum::LogOutSueccess);
}

void FacebookManager::LogOut()
{
    GameEntry::UIManager().OpenUI(UISortingOrder::WaitUI_UIView);
    GameEntry::Run(EndLogin());
}

void FacebookManager::Like()
{
    // The first time, only the window is shown; the setting is saved by JumpFacebookPage and not
    // here.
    if(!GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsFacebookliked))
        return Show(FacebookActionUIEnum::Like);
    JumpFacebookPage();
    PlatformUtilityManager::OpenNativeUrl(GameConfig::SocialPage); // the window with the links is not shown again
}

void FacebookManager::JumpFacebookPage()
{
    // This records the like and tells the listeners, but opens no page. Like opens the page itself
    // after this call.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsFacebookliked, true);
    GameEntry::Event().Fire(FacebookLikeEventArg{});
}
