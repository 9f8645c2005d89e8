#pragma once
#include "engine/base/Task.h"
#include <cassert>

class ActivityManager;
class AnimationController;
class AssetBundleManager;
class ConfigManager;
class DataManager;
class Device;
class EventComponent;
class FestivalManager;
class GameController;
class GoodModels;
class HotFixComponent;
class InAppPurchaseComponent;
class LanguageDataComponent;
class NetManager;
class PlayerDataManager;
class PlayerSettingComponent;
class SoundComponent;
class TeamManager;
class TimeComponent;
class UdpSocketManager;
class UIController;
class UIManager;

// The registry of the game's components. It does not create them: Game does, in order, and creates the GameEntry last. A component is
// reachable for as long as it lives, so a test may create only the ones it needs.
class GameEntry
{
public:
    GameEntry();
    ~GameEntry();
    GameEntry(const GameEntry &) = delete;

    static ::AssetBundleManager &Resource() { return Get<::AssetBundleManager>(); }
    static ::Device &Device() { return Get<::Device>(); }
    static ::EventComponent &Event() { return Get<::EventComponent>(); }

    static ::PlayerSettingComponent &PlayerSettingComponent() { return Get<::PlayerSettingComponent>(); }
    static ::UIManager &UIManager() { return Get<::UIManager>(); }
    static ::LanguageDataComponent &LanguageData() { return Get<::LanguageDataComponent>(); }
    static ::ConfigManager &ConfigManager() { return Get<::ConfigManager>(); }
    static ::NetManager &NetManager() { return Get<::NetManager>(); }
    static ::PlayerDataManager &PlayerDataManager() { return Get<::PlayerDataManager>(); }
    static ::TimeComponent &TimeComponent() { return Get<::TimeComponent>(); }
    static ::SoundComponent &SoundComponent() { return Get<::SoundComponent>(); }
    static ::HotFixComponent &HotFixComponent() { return Get<::HotFixComponent>(); }
    static ::TeamManager &Team() { return Get<::TeamManager>(); }
    static ::UdpSocketManager &UdpSocket() { return Get<::UdpSocketManager>(); }
    static ::GameController &GameController() { return Get<::GameController>(); }
    static ::GoodModels &GoodModels() { return Get<::GoodModels>(); }
    static ::AnimationController &AnimationController() { return Get<::AnimationController>(); }
    static ::DataManager &DataManager() { return Get<::DataManager>(); }
    static ::UIController &UIController() { return Get<::UIController>(); }
    static ::ActivityManager &ActivityManager() { return Get<::ActivityManager>(); }
    static ::FestivalManager &FestivalManager() { return Get<::FestivalManager>(); }
    static ::InAppPurchaseComponent &InAppPurchase() { return Get<::InAppPurchaseComponent>(); }

    // True once all components exist.
    static bool InitEnd() { return instance; }
    void OnFocus(bool gained); // called when the app gains or loses focus

    // Runs a routine that outlives its caller and ends with the game. It must refer to screens only through Weak.
    static void Run(Task<> routine);

    // Declare one as a member to register its owner: Registered<TimeComponent> registered{*this};
    template <class T> class Registered
    {
    public:
        explicit Registered(T &component) : component(&component) { current<T> = &component; }
        ~Registered()
        {
            if(current<T> == component)
                current<T> = nullptr;
        }
        Registered(const Registered &) = delete;

    private:
        T *component;
    };

private:
    template <class T> static inline T *current = nullptr;
    template <class T> static T &Get()
    {
        assert(current<T> && "this game has no such component");
        return *current<T>;
    }

    static GameEntry *instance;
    Scope routines;
};
