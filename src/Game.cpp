/*
 * Builds the game from its components and brings it up. Parts constructs them in the order of its
 * members, connects them in its constructor and starts the loading coroutine, to which Steps
 * supplies the work: clock, tables, records, login and then what depends on the login. A login
 * that succeeds later repeats that last portion through OnLateLogin. Game only owns the Parts and
 * disconnects them from the app before they are destroyed.
 */
#include "Game.h"
#include "activities/album/CollectionData.h"
#include "activities/core/Activities.h"
#include "activities/core/ActivityManager.h"
#include "data/config/ConfigManager.h"
#include "data/config/Deployment.h"
#include "data/config/FestivalManager.h"
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RegionData.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/GameConfigInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/SoundInfo.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "engine/graphics/Effect.h"
#include "engine/graphics/Quality.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Transition.h"
#include "frame/AssetBundleManager.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ResBundleEnum.h"
#include "frame/SoundComponent.h"
#include "frame/TimeComponent.h"
#include "frame/start/ProcedureLoading.h"
#include "frame/ui/UIManager.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "net/HotFixComponent.h"
#include "net/NetManager.h"
#include "net/UdpSocketManager.h"
#include "net/UserInfo.h"
#include "net/protocol/ServerKey.h"
#include "platform/ads/AdHelper.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/device/CrossPlatformManager.h"
#include "platform/device/DesktopPlatformHelper.h"
#include "platform/device/PlatformUtilityManager.h"
#include "platform/device/SimulationPanelUI.h"
#include "platform/social/FacebookManager.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "platform/store/PlayerDataManager.h"
#include "team/TeamManager.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/BackKey.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/UIController.h"

// The components in order of construction. GameEntry comes last.
struct Game::Parts
{
    Parts(App &app, const Options &options);
    ~Parts() { ui.ClearAll(true); } // while the components that the screens use still exist
    std::vector<ProcedureLoading::Step> Steps();
    Task<> UpdateBundles();
    Task<bool> OpenFirstLevel(int wanted);
    Task<> LoadEffects();
    Task<> LoadHomeBackground();
    Task<> WatchSaving();
    Task<> TellMissingServer();
    void StartClock();
    void OnLateLogin();
    void CheckTables() const;

    App &app;
    // May be empty; StartClock then leaves out everything that concerns it.
    const std::function<void(std::int64_t)> setServerTime;
    // Must stay before platform, whose helper may receive a pointer to it.
    SimulationPanelUI panel;
    CrossPlatformManager platform;
    AssetBundleManager resource;
    EventComponent events;

    PlayerSettingComponent settings;
    LanguageDataComponent language;
    UIManager ui;
    // The functions given to language and sound read this member. language is constructed earlier,
    // so it must not look up a text before config exists.
    ConfigManager config;
    UserInfo user;
    NetManager net;
    PlayerDataManager playerData;
    TimeComponent time;
    SoundComponent sound;
    HotFixComponent updates;
    UdpSocketManager chat;
    DataManager data;
    // Must stay after net, chat and data, which are handed to its constructor.
    TeamManager team{net, chat, data};
    FestivalManager festivals;
    InAppPurchaseComponent shop;
    GoodModels goods;
    GameController levels;
    AnimationController flights;
    UIController uiController;

    GameEntry entry;
    ProcedureLoading loading;
    // Declared last and so destroyed first, because these coroutines use the components above.
    Task<> starting, watchingSaves;
};

// Without a server there is no key: the result is null and no key file is read.
static std::shared_ptr<ServerKey> LoadKey(const Game::Options &options)
{
    return options.server.empty() ? nullptr : std::make_shared<ServerKey>(ServerKey::Load(options.serverKey));
}

// The panel may be null, as it is for a window that is off screen. Only the language can be
// overridden by an option here; version, device id and region come from GameConfig.
static std::unique_ptr<PlatformHelper> MakeDevice(const Game::Options &options, SimulationPanel *panel)
{
    DesktopPlatformHelper::Options device;
    device.folder = options.data;
    device.version = GameConfig::AppVersion;
    device.deviceId = GameConfig::EditorPlayerId;
    device.language = options.language.empty() ? GameConfig::DefaultLanguage : options.language;
    device.region = GameConfig::DefaultRegion;
    device.notch = options.notch;
    device.simulation = Simulation::Read(options.services);
    device.feedbackAddress = GameConfig::FeedbackAddress;
    device.panel = panel;
    return std::make_unique<DesktopPlatformHelper>(std::move(device));
}

// Tells in the log that all components exist.
static void LogComponents()
{
    Log::Info("GameEntry InitCustomComponents");
    // The names are plain text and not taken from the members of Parts, so a new component appears
    // in the log only if it is added here, too.
    for(const char *name :
        {"PlayerSettingComponent", "UIManager", "LanguageDataComponent", "ConfigManager", "NetManager", "PlayerDataManager",
         "TimeComponent", "SoundComponent", "HotFixComponent", "TeamManager", "UdpSocketManager", "GameController", "AnimationController",
         "DataManager", "UIController", "ActivityManager", "FestivalManager", "InAppPurchaseComponent"})
        Log::Info("GameEntry InitCustomComponents {0}", name);
}

static void SetQuality()
{
    // Device level 1 gets quality 0, every other level gets quality 1. The message below reports
    // the quality level now in use.
    Quality::SetLevel(PlatformUtilityManager::GetDeviceLevel() == 1 ? 0 : 1);
    Log::Debug("当前图像质量等级: {0}", Quality::Level());
}

// The initializers run in the order of the members, whatever their order here. Steps can be called
// among them because its functions only capture the pointer to the Parts and are run later. A
// stepped game lets resource work immediately instead of in the background.
Game::Parts::Parts(App &app, const Options &options)
    : app(app), setServerTime(options.setServerTime), panel(app.stage),
      platform(MakeDevice(options, app.window.OffScreen() ? nullptr : &panel)),
      resource(options.content, options.stepped ? Worker::Mode::Immediate : Worker::Mode::Background), settings(app.preferences),
      language([this](const std::string &key, Language to) { return config.FindText(key, to); }), ui(app.stage), config(options.content),
      user(app.clock), net(user, options.server, LoadKey(options)), time(app.clock),
      sound([this](SoundType type) { return config.soundInfoDic[int(type)].filePath; }), updates(net, options.data, options.content),
      chat(net), levels(app), flights(app.stage), loading(Steps())
{
    // Must happen before the loading starts below, because one of its steps initializes data.
    Activities::AddTo(data, options.activities);
    // The pointer to the Parts is the key under which this and the next handler are registered;
    // the destructor of Game removes them with the same key.
    app.focusChanged.Add(this, [this](bool gained) { entry.OnFocus(gained); });
    app.input.Add(this, [](const InputEvent &event) {
        if(event.kind == InputEvent::Kind::KeyDown && event.key == Key::Escape)
            GoBack();
    });
    levels.random.Seed(options.seed);
    data.GameConfigData.AllowClientTest(options.accessCode);
    data.GameConfigData.BannerSwitch = AdHelper::CanPlayBannerAD;
    Activities::ConnectStore(playerData.inAppPurchaseInfo);
    time.CorssDay = [this] { playerData.OnCrossDay(); };
    net.HotfixSwitch = options.updates;
    // The separate address for the time only belongs to the built-in server. With another server
    // the address that net has already chosen stays in force.
    if(*GameConfig::TimeUrl && options.server == GameConfig::NetUrl)
        net.GameUrl.timeUrl = GameConfig::TimeUrl;
    // Without updates, resource is not given a download folder. The clean-up comes first, so that
    // it is done before resource learns of the folder.
    if(options.updates)
    {
        updates.DropOtherVersions();
        resource.SetHotUpdate(updates.DownloadFolder());
    }
    config.files.updated = [this](const std::string &name) { return updates.LoadHotFixRes(name); };
    // The level is copied into the function because the options are only a reference and may be
    // gone when the loading calls it.
    loading.openFirstLevel = [this, level = options.level] { return OpenFirstLevel(level); };
    // Two ways to a late login, one handler: team reports the first, net the second.
    team.LoggedInLate.Add(this, [this] { OnLateLogin(); });
    net.LoggedInAgain.Add(this, [this] { OnLateLogin(); });
    LogComponents();
    if(!resource.LoadAB(ResBundleEnum::fonts)) // the loading screen needs them to show an error
        throw std::runtime_error("Some files of the game are damaged. Please install it again.");
    language.SetLanguage();
    AnalysisHelper::SetCustomerUserId(Sha256(PlatformUtilityManager::GetDeviceId())); // the id itself is a credential
    watchingSaves = WatchSaving();
    // Must be assigned before TellMissingServer is run, as that waits until this task is done.
    starting = loading.Run();
    if(options.serverFailed)
        entry.Run(TellMissingServer());
}

// The start-up steps. Each may rely on the ones before it.
std::vector<ProcedureLoading::Step> Game::Parts::Steps()
{
    // The order carries the dependencies. The tables are checked before the player's records are
    // read, the country comes from those records, and the requests for activities, chat and club
    // follow the login. A step that returns a task can take several frames, the others finish at
    // once. The tables are the one step marked as required. The entries with AfterLoading have
    // that marker instead of a number.
    return {
        {10, "game clock", [this] { StartClock(); }},
        {20, "newer tables", [this] { return updates.StartHotFixTable(); }, 16},
        ProcedureLoading::Step(25, "tables", [this] { CheckTables(); }).Required(),
        {50, "bundles that are always needed", [this] { return resource.Load(); }},
        {52, "effects", [this] { return LoadEffects(); }},
        {55, "prices of the store", [this] { shop.Init(); }},
        {60, "festivals", [this] { festivals.InitFestivalManager(); }},
        {60, "player's records", [this] { data.InitDataManager(); }},
        {65, "sound", [this] { sound.Init(); }},
        {68, "country", [this] { user.Country = data.RegionData.CurRegionCode; }},
        {70, "login", [this] { return net.LoginIEnumrator(); }, 11},
        {75, "periods of the activities", [] { GameEntry::ActivityManager().RequestActivityInfo(); }},
        {75, "newer bundles", [this] { return UpdateBundles(); }, 60},
        {80, "day watcher", [this] { time.StartCheckDay(); }},
        {83, "chat", [this] { chat.InitUdpSocket(); }},
        {85, "club", [this] { team.PostLoginCheck(); }},
        {85, "what the login brought", [this] { data.PostLoginCheck(); }},
        {85, "report of the load time", [this] { loading.TraceFinshLoadTime("加载完成"); }},
        {85, "home background", [this] { return LoadHomeBackground(); }},

        {ProcedureLoading::AfterLoading, "first play", [this] { data.LevelData.SetFirstEnterPlay(false); }},
        {ProcedureLoading::AfterLoading, "campaign", [this] { net.PostCampaignInfo(); }},
        {ProcedureLoading::AfterLoading, "social login", [] { FacebookManager::Login(FacebookManager::Silent); }},
        {ProcedureLoading::AfterLoading, "install report", [] { AnalysisHelper::S2SReport(true); }},
        {ProcedureLoading::AfterLoading, "graphics quality", SetQuality},
    };
}

// Repeats the start-up steps that need a login. The login may also have restored the player's records.
void Game::Parts::OnLateLogin()
{
    // Keep these calls in line with the steps after the login in Steps: one that is added only
    // there would be missed by a player who logs in late.
    GameEntry::ActivityManager().RequestActivityInfo();
    chat.InitUdpSocket();
    team.PostLoginCheck();
    data.PostLoginCheck();
    net.PostCampaignInfo();
    // Fired last, so that listeners read the records after PostLoginCheck has dealt with them.
    events.Fire(UIInfoUpdatedEventArg());
}

// The server's answer corrects the clock whenever it arrives, usually before the records are loaded.
void Game::Parts::StartClock()
{
    time.StartTime();
    if(setServerTime)
    {
        // The correction comes before the first call of setServerTime, so that the uncorrected
        // time is never passed on.
        time.CorrectByDevice();
        setServerTime(TimeComponent::Ts());
        // Passes the game's time on again at every step, so the server's clock follows it.
        app.stepped.Add(this, [this](float) { setServerTime(TimeComponent::Ts()); });
    }
    // Run by entry and not awaited: this step ends at once, even if the server never answers.
    entry.Run(net.SyncTime());
}

// Throws if a table that the home screen or every level needs is missing or damaged. Runs before the player's records are loaded, so they
// stay untouched.
void Game::Parts::CheckTables() const
{
    // These four must also contain rows; the tables further down may be empty.
    if(config.levelInfoDic->Empty() || config.goodModelInfoDic->Empty() || config.gameConfigInfoDic->Empty() ||
       config.rewardSetInfoDic->Empty())
        throw std::runtime_error("an essential table is empty");
    // Dereferencing a table is enough to make a missing or damaged one throw here. The value
    // itself is not needed, hence the cast to void.
    const auto read = [](const auto &...tables) { (void(*tables), ...); };
    read(config.activityUnlockInfoDic, config.activity_UIPositionInfoDic, config.activity_CollectInfoDic, config.activity_SignInInfo,
         config.activity_TurnTableInfoDic, config.BGCollectionInfoDic, config.CardCcollectGroupInfoDic, config.dayOfWeekInfoDic,
         config.unlockModesInfoDic, config.inPurchaseConfigDic, config.shopRevealInfoDic, config.AdControllerInfo);
}

// Preloads the picture, so that the home screen does not open without it.
Task<> Game::Parts::LoadHomeBackground()
{
    // The chosen background is part of the player's records, so this can only run after they are
    // loaded. An id that the table does not know gives null, and nothing is preloaded.
    const BGCollectionInfo *background = config.BGCollectionInfoDic->Find(data.Get<CollectionData>().GetSelectBGID());
    if(background)
        co_await resource.LoadTexture(background->bgName);
}

// Warns the player every half minute for as long as the save cannot be written.
Task<> Game::Parts::WatchSaving()
{
    // Never ends by itself; it lives as long as the task in watchingSaves.
    for(;;)
    {
        // The wait comes before the check because this coroutine is created before starting is
        // assigned.
        co_await RealSeconds(1);
        // A failure during the start is not forgotten: it is looked at again every second and
        // shown once the start is done.
        if(!app.preferences.SaveFailed() || !starting.Done())
            continue;
        TipUI_UIView::Tip(language.GetLocalization("The game cannot be saved. Please free some storage."));
        co_await RealSeconds(30);
    }
}

Task<> Game::Parts::TellMissingServer()
{
    // The loading is given time to finish first, so the tip does not appear in the middle of it.
    while(!starting.Done())
        co_await NextFrame();
    TipUI_UIView::Tip(language.GetLocalization("Clubs and seasons could not be started. Please restart the game."));
}

Task<> Game::Parts::LoadEffects()
{
    // The bundle has to be there before Effect can load from it, and only then are transitions
    // given the function that plays effects.
    const auto bundle = co_await resource.LoadABAsync(ResBundleEnum::particleeffect);
    Effect::Load(bundle);
    gui::Transition::SetEffectPlayer(gui::PlayEffect);
}

// A wanted level above 0 is always opened: 12 sets the level index to 12 and opens it. With 0 the
// records decide through DoFirstEnterPlay. False means that no level was opened and that the lives
// were left as they are.
Task<bool> Game::Parts::OpenFirstLevel(int wanted)
{
    if(wanted > 0)
        data.LevelData.SetLevelIndex(wanted);
    else if(!data.LevelData.DoFirstEnterPlay())
        co_return false;
    data.PlayerHpData.RefillHpToFull(); // a start that was closed before the level showed has taken a life
    co_return levels.Open({});
}

// After the time-out, downloads continue in the background.
Task<> Game::Parts::UpdateBundles()
{
    Log::Debug("start hotfix");
    const double begin = app.scheduler.RealNow();
    // Handed to entry instead of being awaited, so the download does not belong to this step and
    // goes on when the step is given up.
    entry.Run(updates.StartResHotFix());
    // Only the progress ends this wait, so StartResHotFix has to bring it to 100 even if there is
    // nothing to download.
    while(updates.Progress < 100)
        co_await NextFrame();
    Log::Debug("hotfix total times : {0}", int(app.scheduler.RealNow() - begin));
}

Game::Game(App &app, const Options &options) : parts(std::make_unique<Parts>(app, options)) {}
// The handlers hold a pointer to the Parts, so they must be gone before the Parts are destroyed,
// and the app has to outlive the game. The signals of team and net need no such care, as they are
// destroyed together with the Parts. The handler for stepped exists only if setServerTime was
// given.
Game::~Game()
{
    parts->app.focusChanged.Remove(parts.get());
    parts->app.input.Remove(parts.get());
    parts->app.stepped.Remove(parts.get());
}
bool Game::Started() const { return parts->starting.Done(); }
