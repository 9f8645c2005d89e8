/*
 * Takes the player into a level and back out. The public openers fill a LevelEntry and pass it to
 * Open, which checks the lives and, unless a curtain already covers the screen, gives up the last
 * level and lowers one. Behind it Prepare builds the level, and EnterLevel then clears the windows
 * and charges boosters, using game.level to tell whether building succeeded. On the way out
 * LeaveGame reports, gives up and offers an ad before CloseGame lowers the curtain for ReturnHome.
 * The flag isOpenEnded links both halves: Prepare sets it and GiveUp clears it.
 */
#include "activities/core/ActivityBase.h"
#include "activities/core/LevelHosts.h"
#include "data/config/ConfigManager.h"
#include "data/levels/MapData.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "game/flow/LevelAds.h"
#include "game/flow/LevelBuilding.h"
#include "game/flow/LevelCurtain.h"
#include "game/flow/LevelDisplay.h"
#include "game/flow/LevelReports.h"
#include "platform/ads/AdManager.h"

// Entering and leaving a level, for each mode.

// Opens the window for lives if the player has none.
static bool CanPay(const LevelEntry &wanted)
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    if(!wanted.CostsHp() || lives.hp > 0 || lives.IsInfiniteHP())
        return true;
    GameEntry::UIManager().OpenUI(UISortingOrder::PurchaseLivesUIWin_UIView);
    return false;
}

static Task<> TellRefusal()
{
    // Windows opened while a curtain is still up would not be seen, so the message waits for the
    // last one to go.
    co_await LevelCurtain::Opened();
    GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, GameEntry::LanguageData().GetLocalization("This level cannot be opened"));
}

static void LogRefusal(const LevelEntry &wanted, const std::string &reason)
{
    Log::Error("level {0} of mode {1} cannot be played: {2}", wanted.id, int(wanted.mode), reason);
}

// ---- entering ----

bool GameController::OpenGame(bool isReOpen, int id, int winStreakCount, int magnetPropState, int eliminatePropState)
{
    return Open({.id = id,
                 .entryType = isReOpen,
                 .winStreakCount = winStreakCount,
                 .magnetPropState = magnetPropState,
                 .expandEliminateBarPropState = eliminatePropState});
}

bool GameController::OpenDailyGame(DateTime dateTime, bool isReOpen)
{
    const LevelEntry wanted = {.entryType = isReOpen, .mode = GameMode::daily, .row = GetLevelId(dateTime), .currentDateTime = dateTime};
    if(!wanted.row)
    {
        LogRefusal(wanted, Format("there is none for {0}/{1}/{2}", dateTime.day, dateTime.month, dateTime.year));
        GameEntry::Run(TellRefusal());
        return false;
    }
    // A past day needs a video unless the player is free of these ads or the video for that day
    // was already watched.
    if(GameEntry::DataManager().PlayerGameData.DailyNoAd || IsSameDay(dateTime, TimeComponent::Now()) ||
       ActivityBase::Ask<DailyHost>().IsWatchAd(dateTime))
    {
        Log::Debug("不看广告");
        return Open(wanted);
    }
    // Checked before the video, so that nobody watches one without a life to play with. Open
    // checks again afterwards, because the lives may have changed meanwhile.
    if(!CanPay(wanted))
        return false;
    // The video can outlast this controller, hence the weak pointer. The entry is captured by
    // value for the same reason.
    LevelAds::OnOpenDailyWatchVideo([self = Weak<GameController>(this), wanted] {
        if(!self)
            return;
        // Marked before opening, so that the day counts as watched even if Open then refuses for
        // want of a life.
        ActivityBase::Ask<DailyHost>().SetWatchAd(wanted.currentDateTime);
        self->Open(wanted);
    });
    // True means here that the video was requested, not that the level is open.
    return true;
}

bool GameController::OpenDungeonGame(int index, bool isReOpen)
{
    auto &dungeon = ActivityBase::Ask<DungeonHost>();
    const DungeonHost::Season season = dungeon.GetSeason();
    dungeon.SetCurentPlayLevelIndex(index);
    // The id is the index plus one: index 4 becomes id 5, and PopRestartGameUI subtracts one again
    // to get back to 4.
    return Open({.id = index + 1,
                 .entryType = isReOpen,
                 .mode = GameMode::dungeon,
                 .row = dungeon.GetLevelIdByIndex(index),
                 .costHp = season.costHeart,
                 .lookType = season.lookType,
                 .lookSmallType = season.lookSmallType});
}

void GameController::OpenInstanceGame(int number, int levelID, bool isReOpen)
{
    Open({.id = number,
          .entryType = isReOpen,
          .mode = GameMode::instance,
          .row = levelID,
          .difficulty = ActivityBase::Ask<InstanceHost>().GetCurrentTry().difficulty});
}

bool GameController::Open(LevelEntry wanted)
{
    if(!CanPay(wanted))
        return false;
    DataManager &data = GameEntry::DataManager();
    // An id of 0 stands for the level the player has reached. It must be replaced before the
    // lambda below copies the entry.
    if(wanted.id == 0 && wanted.mode == GameMode::normal)
        wanted.id = data.LevelData.levelIndex;
    AdManager::HideBannerAd();
    // Clears the mark of a shown interstitial, so that the new level may show one of its own.
    LevelAds::OnLevelEntered();
    data.InPurchaseData.isBuyResident = false;
    data.AnalysisData.use_free.clear();

    // Captures the entry by value, because the curtain may call this after Open has returned.
    const auto enter = [this, wanted] {
        Prepare(wanted);
        EnterLevel();
    };
    if(LevelCurtain::IsCovered(wanted.mode))
        enter();
    else
    {
        GiveUp(); // the last level stays visible until the curtain is closed
        LevelCurtain::Enter(wanted, enter);
    }
    return true;
}

// Runs behind the curtain. The life is taken only after the level was built successfully.
void GameController::Prepare(const LevelEntry &wanted)
{
    StopGame();
    GameEntry::UIManager().CloseUI(UISortingOrder::GameStageUI_UIView);
    // Must precede ReadLevelInfo and InitGame, which take the mode, the row and the boosters from
    // game.entry. Its id stays the wanted one even if an earlier level is built in its place.
    game.entry = wanted;
    if(wanted.mode == GameMode::daily)
        currentDateTime = wanted.currentDateTime;
    game.isInfiniteHp = GameEntry::DataManager().PlayerHpData.IsInfiniteHP();
    // A faulty update must not end the main road: if a level cannot be built, one of those before it is played in its place.
    const int last = wanted.mode == GameMode::normal && !wanted.tested ? std::max(1, wanted.id - 5) : wanted.id;
    // Ends at the first level that is built. Without the models of the goods nothing is tried at
    // all, and the refusal below follows.
    for(int source = wanted.id; !game.level && source >= last && GameEntry::GoodModels().Get(); --source)
        try
        {
            ReadLevelInfo(source);
            InitGame();
        }
        catch(const std::exception &error)
        {
            LogRefusal(wanted, error.what());
            // Clears what the failed attempt left. An error after Build, for example while the
            // picture is shown, would otherwise leave game.level set and end the loop with a
            // half-prepared level.
            StopGame();
        }
    if(!game.level)
    {
        GameEntry::Run(TellRefusal());
        return;
    }
    // From here until GiveUp the level counts as unfinished. Tested levels and other modes never
    // get this mark, so GiveUp fires no event for them.
    isOpenEnded = wanted.mode == GameMode::normal && !wanted.tested;
    GameEntry::Event().FireNow(LevelStartEventArg{wanted.mode, wanted.CostsHp()});
    LevelReports(game).TraceStart();
}

void GameController::InitGame()
{
    const LevelEntry &entry = game.entry;
    // Created once and kept for later levels. It has to exist before Build, which dereferences it.
    if(!game.picture)
        game.picture = std::make_unique<LevelDisplay>(game, guides, targets, props, clockDisplay);
    const int dynamicDifficult = game.levelInfo.DynamicDifficult;
    // The callback captures locals by reference and creates game.level, so it must have run before
    // this call returns; the lines below use the level at once.
    MapData_Json::UseLogicMapData(GameEntry::ConfigManager().files, game.levelInfo.mapDataIndex, [&, this](MapData map) {
        // Starts from the value of the level's row whenever the callback runs, because Build can
        // leave -1 in this field.
        game.levelInfo.DynamicDifficult = dynamicDifficult;
        // Adapts the map before Build takes it over by move.
        LevelBuilding::AdaptDifficulty(game, map);
        LevelBuilding::Build(game, std::move(map), UseDynamicDifficulty());
    });
    FitPicture();
    game.picture->Show(*game.level, game.levelInfo,
                       {entry.mode, entry.GetLookType(), entry.difficulty, LockBoardAd::IsOffered(entry.mode)});
    game.clock.Start(game.levelInfo.gameTime);
    game.combo = {};
    game.counts = {};
    game.allGoods = game.level->GetCurrentAllBlockNum();
    if(entry.id == 1 && entry.mode == GameMode::normal)
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, false); // the first revive is free
    levelFailedCount = 0;
    phase = Phase::Covered;
}

// Closes all previous screens, so that nothing stands over the level, and takes the chosen boosters from the player's stock.
void GameController::EnterLevel()
{
    UIManager &ui = GameEntry::UIManager();
    // Prepare has already arranged the message about the refusal. Returning here also means that
    // no booster is charged for a level that was not built.
    if(!game.level)
    {
        ui.OpenUI(UISortingOrder::MainMenu_UIView);
        return;
    }
    ui.ClearAll();
    using enum SoundType;
    GameEntry::Run(GameEntry::SoundComponent().Prepare({click_goods, eliminate, combo1, combo2, combo3, levelsuccess, fail}));
    DataManager &data = GameEntry::DataManager();
    // Recorded only now, after ReadLevelInfo has asked HasEntered whether this is the first play.
    if(game.entry.mode == GameMode::normal)
        data.LevelData.EnterLevel(game.entry.id);
    // Only a state of exactly 1 costs a booster, whereas MakeRules deals the magnets for any state
    // above 0.
    if(game.entry.magnetPropState == 1)
        data.PlayerGameData.CostProp(PropType::PreMagnet, 1);
    if(game.entry.expandEliminateBarPropState == 1)
        data.PlayerGameData.CostProp(PropType::PreAddOneTile, 1);
}

// ---- leaving ----

void GameController::StartLevelInterstitialAd(std::function<void()> then)
{
    LevelAds::StartInterstitialAd(game.entry.mode, std::move(then));
}

// Reported once for each main level that is left unfinished, however the player leaves it.
void GameController::GiveUp()
{
    phase = Phase::Over;
    guides.Stop();
    // The exchange makes a second call harmless: the event below is fired once, although several
    // ways of leaving come through here.
    if(!std::exchange(isOpenEnded, false))
        return;
    if(game.level)
        LevelReports(game).FireHelpUsed();
    GameEntry::Event().FireNow(LevelGiveUpEventArg{game.entry.mode});
}

void GameController::GiveUpToRetry()
{
    // Has to come before GiveUp, which clears the flag tested here.
    if(isOpenEnded)
        LevelReports(game).TraceEnd(LevelReports::End::retry);
    GiveUp();
}

void GameController::PopRestartGameUI()
{
    const GameMode mode = game.entry.mode;
    if(mode != GameMode::dungeon && mode != GameMode::instance)
        return;
    GiveUp();
    auto &dungeon = ActivityBase::Ask<DungeonHost>();
    // A dungeon offers its own window for another try. If the season is over or that window does
    // not open, the player leaves, as always in an instance.
    if(mode == GameMode::instance || dungeon.GetSeason().isTimeOver || !dungeon.OpenPlayPopUI(game.entry.id - 1))
        LeaveGame(true);
}

void GameController::LeaveGame(bool isQuit)
{
    // Ignores further taps while the ad or the curtain is still running.
    if(!game.level || std::exchange(isLeaving, true))
        return;
    // In the normal mode a cleared isOpenEnded tells that the end was dealt with; other modes do
    // not use that flag, so a win decides. Read before GiveUp changes it.
    const bool isReported = game.entry.mode == GameMode::normal ? !isOpenEnded : game.level->IsWon();
    if(isQuit && !isReported)
        LevelReports(game).TraceEnd(LevelReports::End::quit);
    GiveUp();
    StartLevelInterstitialAd([self = Weak<GameController>(this)] {
        if(self)
            self->CloseGame({}, self->game.entry.id);
    });
}

void GameController::CloseGame(std::function<void()> then, int id)
{
    phase = Phase::Over;
    AdManager::HideBannerAd();
    // The id goes to the curtain, which in the normal mode takes its look from the difficulty of
    // that level.
    LevelCurtain::Leave(game.entry, id, [this, then] {
        ReturnHome();
        if(then)
            then();
    });
}

// The maps open before the home screen, whose own windows wait for them.
void GameController::ReturnHome()
{
    // The branches below still read game.entry, so StopGame must leave it intact.
    StopGame();
    if(game.entry.mode == GameMode::dungeon)
        ActivityBase::Ask<DungeonHost>().OpenDungeonUI();
    else if(game.entry.mode == GameMode::instance)
        ActivityBase::Ask<InstanceHost>().PopWindow();
    GameEntry::UIManager().OpenUI(UISortingOrder::MainMenu_UIView);
    GameEntry::UIManager().CloseUI(UISortingOrder::GameStageUI_UIView);
    // Unlike the maps, the calendar is opened after the home screen.
    if(IsDailyMode())
        ActivityBase::Ask<DailyHost>().OpenCalendar();
}
