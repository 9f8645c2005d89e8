/*
 * Assembles the game's services into one object that a test can create and destroy like a session
 * of the game. The simulated device is built from the folder and the services string, and user,
 * network, data and shop are set up around it. Construction ends by starting the clock and then
 * initialising the data.
 */
#pragma once
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "engine/gui/Stage.h"
#include "frame/LanguageDataComponent.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "platform/device/CrossPlatformManager.h"
#include "platform/device/DesktopPlatformHelper.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "platform/store/PlayerDataManager.h"
#include "tests/net/Client.h"

// A player with a wallet, a simulated store and ads. All state is saved in the folder, so the next customer with it continues there.
struct Customer : SmallGame
{
    // Without a url the network gets a null key; with one, the key is loaded from server.key in
    // the same folder.
    Customer(const TemporaryFolder &folder, const std::string &services, const std::string &url = "")
        : SmallGame(folder / "player.db"), platform(MakeDevice(folder, services)),
          net(user, url, url.empty() ? nullptr : std::make_shared<ServerKey>(ServerKey::Load(folder / "server.key")))
    {
        clock.StartTime();
        data.InitDataManager();
    }
    ~Customer() { ui.ClearAll(true); }
    static std::unique_ptr<PlatformHelper> MakeDevice(const TemporaryFolder &folder, const std::string &services)
    {
        return std::make_unique<DesktopPlatformHelper>(
            DesktopPlatformHelper::Options{.folder = folder.path, .simulation = Simulation::Read(services)});
    }

    // Members are built in this order and destroyed in reverse, so one that uses another stands
    // below it: language reads config, ui needs stage, and wallet refers into data.
    ConfigManager config{CONTENT_DIR};
    gui::Stage stage;
    LanguageDataComponent language{[this](const std::string &key, Language to) { return config.FindText(key, to); }};
    UIManager ui{stage};
    SoundComponent sound{[](SoundType) { return std::string(); }};
    CrossPlatformManager platform;
    UserInfo user{device};
    NetManager net;
    DataManager data;
    PlayerDataManager playerData;
    InAppPurchaseComponent shop;
    PlayerGameData &wallet = data.PlayerGameData;
    GameEntry last; // ends first
};
