#include "activities/core/ActivityBase.h"
#include "activities/core/LevelHosts.h"
#include "data/config/ConfigManager.h"
#include "data/config/FestivalManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/InstanceLevel.h"
#include "data/tables/Record.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/start/ChangeSceneUIPram.h"
#include "frame/ui/UIManager.h"
#include "game/flow/FestivalRoom.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "game/flow/LevelAds.h"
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

// Waits for the curtain, which would hide the message.
static Task<> TellRefusal()
{
    using enum UISortingOrder;
    UIManager &ui = GameEntry::UIManager();
    do
        co_await NextFrame();
    while(ui.GetShowingUI(ChangeSceneUI_UIView) || ui.GetShowingUI(DungeonChangeSceneUI_UIView) || ui.GetShowingUI(LoadingUI_UIView));
    ui.OpenUI(TipUI_UIView, GameEntry::LanguageData().GetLocalization("This level cannot be opened"));
}

static void LogRefusal(const LevelEntry &wanted, const std::string &reason)
{
    Log::Error("level {0} of mode {1} cannot be played: {2}", wanted.id, int(wanted.mode), reason);
}

// levelId: the main level whose difficulty is shown; 0: none
static ChangeSceneUIPram Curtain(const LevelEntry &level, int levelId)
{
    ChangeSceneUIPram curtain;
    if(levelId && level.mode == GameMode::normal)
        curtain.changeType = GameEntry::ConfigManager().GetLevelInfoByPlayerLevel(levelId, true).levelHard;
    if(const FestivalInfo *festival = GameEntry::FestivalManager().GetFestivalInfoByModeType(ModeType::ChangeScene))
        curtain.Festival = festival->ChangeScene;
    curtain.IsActIns = level.mode == GameMode::instance;
    curtain.ActInsDifficulty = level.difficulty;
    curtain.dungeonLookType = level.mode == GameMode::dungeon ? level.GetUiContorllerIndex() + 1 : 0;
    return curtain;
}

// True if the level must be built at once, because the screen is covered already. The loading screen stays until the first level is there,
// and the windows of a dungeon or an instance map lower a curtain themselves and open the level from its close action.
static bool IsCovered(GameMode mode)
{
    using enum UISortingOrder;
    const UIManager &ui = GameEntry::UIManager();
    return ui.GetShowingUI(LoadingUI_UIView) || (mode == GameMode::dungeon && ui.GetShowingUI(DungeonChangeSceneUI_UIView)) ||
           (mode == GameMode::instance && ui.GetShowingUI(ChangeSceneUI_UIView));
}

static Task<> Do(std::function<void()> work)
{
    work();
    co_return;
}

// If the curtain cannot be shown, the scene changes without it.
static void Change(UISortingOrder screen, const ChangeSceneUIPram &curtain)
{
    if(GameEntry::UIManager().OpenUI(screen, curtain))
        return;
    for(const ChangeSceneUIPram::Action &action : {curtain.openAction, curtain.closeAction})
        if(action)
            GameEntry::Run(action());
    GameEntry::Event().Fire(ChangeSceneEndEventArg{});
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
    if(GameEntry::DataManager().PlayerGameData.DailyNoAd || IsSameDay(dateTime, TimeComponent::Now()) ||
       ActivityBase::Ask<DailyHost>().IsWatchAd(dateTime))
    {
        Log::Debug("不看广告");
        return Open(wanted);
    }
    if(!CanPay(wanted))
        return false;
    LevelAds::OnOpenDailyWatchVideo([self = Weak<GameController>(this), wanted] {
        if(!self)
            return;
        ActivityBase::Ask<DailyHost>().SetWatchAd(wanted.currentDateTime);
        self->Open(wanted);
    });
    return true;
}

bool GameController::OpenDungeonGame(int index, bool isReOpen)
{
    DungeonHost &dungeon = ActivityBase::Ask<DungeonHost>();
    const DungeonHost::Season season = dungeon.GetSeason();
    dungeon.SetCurentPlayLevelIndex(index);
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
    if(wanted.id == 0 && wanted.mode == GameMode::normal)
        wanted.id = data.LevelData.levelIndex;
    AdManager::HideBannerAd();
    LevelAds::OnLevelEntered();
    data.InPurchaseData.isBuyResident = false;
    data.AnalysisData.use_free.clear();

    if(IsCovered(wanted.mode))
    {
        Prepare(wanted);
        EnterLevel();
        return true;
    }
    GiveUp(); // the last level stays visible until the curtain is closed
    ChangeSceneUIPram curtain = Curtain(wanted, wanted.id);
    curtain.closeAction = [this, wanted] {
        return Do([this, wanted] {
            Prepare(wanted);
            EnterLevel();
        });
    };
    Change(UISortingOrder::ChangeSceneUI_UIView, curtain);
    return true;
}

// Runs behind the curtain. The life is taken only after the level was built successfully.
void GameController::Prepare(const LevelEntry &wanted)
{
    StopGame();
    GameEntry::UIManager().CloseUI(UISortingOrder::GameStageUI_UIView);
    entry = wanted;
    if(wanted.mode == GameMode::daily)
        currentDateTime = wanted.currentDateTime;
    isInfiniteHp = GameEntry::DataManager().PlayerHpData.IsInfiniteHP();
    // A faulty update must not end the main road: if a level cannot be built, one of those before it is played in its place.
    const int last = wanted.mode == GameMode::normal && !wanted.tested ? std::max(1, wanted.id - 5) : wanted.id;
    for(int source = wanted.id; !level && source >= last && GameEntry::GoodModels().Get(); --source)
        try
        {
            ReadLevelInfo(source);
            InitGame(wanted.id, wanted.mode, wanted);
        }
        catch(const std::exception &error)
        {
            LogRefusal(wanted, error.what());
            StopGame();
        }
    if(!level)
    {
        GameEntry::Run(TellRefusal());
        return;
    }
    isOpenEnded = wanted.mode == GameMode::normal && !wanted.tested;
    GameEntry::Event().FireNow(LevelStartEventArg{wanted.mode, wanted.CostsHp()});
    LevelReports(*this).TraceStart();
}

// The row that replaces a level, including its reward, when it is played for the first time. Null if there is none.
static const LevelInfo *FirstPlayOf(int id)
{
    ConfigManager &config = GameEntry::ConfigManager();
    const int first = config.GetLevelInfoByPlayerLevel(id, true).refLevelInfoId;
    return first && !GameEntry::DataManager().LevelData.HasEntered(id) ? &config.GetLevelInfoByPlayerLevel(first, false) : nullptr;
}

// mainLevel: whose row is used in the normal mode
void GameController::ReadLevelInfo(int mainLevel)
{
    ConfigManager &config = GameEntry::ConfigManager();
    disposableLevelRewardID = 0;
    switch(entry.mode)
    {
    case GameMode::daily:
        levelInfo = CloneAs<GameInfo>(config.dailyLevelInfoDic[entry.row]);
        break;
    case GameMode::dungeon:
        levelInfo = CloneAs<GameInfo>(config.dungeonLevelInfoDic[entry.row]);
        break;
    case GameMode::instance:
        levelInfo = CloneAs<GameInfo>(config.InstanceLevelDic[entry.row]);
        break;
    case GameMode::normal:
        const LevelInfo *first = FirstPlayOf(mainLevel);
        levelInfo = CloneAs<GameInfo>(first ? *first : config.GetLevelInfoByPlayerLevel(mainLevel, true));
        disposableLevelRewardID = first ? first->disposableLevelrewardID : 0;
        if(const std::string room = FestivalRoom::GetFestivalBgModelName(GameEntry::DataManager().LevelData.levelIndex); !room.empty())
            FestivalRoom::Furnish(levelInfo, room);
    }
}

// Closes all previous screens, so that nothing stands over the level, and takes the chosen boosters from the player's stock.
void GameController::EnterLevel()
{
    UIManager &ui = GameEntry::UIManager();
    if(!level)
    {
        ui.OpenUI(UISortingOrder::MainMenu_UIView);
        return;
    }
    ui.ClearAll();
    DataManager &data = GameEntry::DataManager();
    if(gameMode == GameMode::normal)
        data.LevelData.EnterLevel(entry.id);
    if(entry.magnetPropState == 1)
        data.PlayerGameData.CostProp(PropType::PreMagnet, 1);
    if(entry.expandEliminateBarPropState == 1)
        data.PlayerGameData.CostProp(PropType::PreAddOneTile, 1);
}

// The table holds an even and an odd year, which repeat.
int GameController::GetLevelId(const DateTime &day)
{
    for(const auto &[id, row] : *GameEntry::ConfigManager().dailyLevelInfoDic)
    {
        const std::vector<std::string> date = Split(row.Day, '/');
        if(date.size() == 3 && ToInteger(date[0]) == day.day && ToInteger(date[1]) == day.month && ToInteger(date[2]) % 2 == day.year % 2)
        {
            Log::Debug("进入每日关卡{0}", row.Day);
            return id;
        }
    }
    return 0;
}

bool GameController::IsSameDay(const DateTime &one, const DateTime &other)
{
    return one.year == other.year && one.month == other.month && one.day == other.day;
}

const RewardSetInfo *GameController::GetDisposableLevelRewardInfo(int index, bool isInGame) const
{
    const LevelInfo *first = isInGame ? nullptr : FirstPlayOf(index);
    const int reward = isInGame ? disposableLevelRewardID : first ? first->disposableLevelrewardID : 0;
    return reward ? GameEntry::ConfigManager().rewardSetInfoDic->Find(reward) : nullptr;
}

// ---- leaving ----

void GameController::StartLevelInterstitialAd(std::function<void()> then) { LevelAds::StartInterstitialAd(gameMode, std::move(then)); }

// Reported once for each main level that is left unfinished, however the player leaves it.
void GameController::GiveUp()
{
    running = false;
    isGivenUp = true;
    guides.Stop();
    if(!std::exchange(isOpenEnded, false))
        return;
    if(level)
        LevelReports(*this).FireHelpUsed();
    GameEntry::Event().FireNow(LevelGiveUpEventArg{gameMode});
}

void GameController::GiveUpToRetry()
{
    if(isOpenEnded)
        LevelReports(*this).TraceEnd(LevelReports::End::retry);
    GiveUp();
}

void GameController::PopRestartGameUI()
{
    if(gameMode != GameMode::dungeon && gameMode != GameMode::instance)
        return;
    GiveUp();
    DungeonHost &dungeon = ActivityBase::Ask<DungeonHost>();
    if(gameMode == GameMode::instance || dungeon.GetSeason().isTimeOver || !dungeon.OpenPlayPopUI(entry.id - 1))
        LeaveGame(true);
}

void GameController::LeaveGame(bool isQuit)
{
    if(!level || std::exchange(isLeaving, true))
        return;
    const bool isReported = gameMode == GameMode::normal ? !isOpenEnded : level->IsWon();
    if(isQuit && !isReported)
        LevelReports(*this).TraceEnd(LevelReports::End::quit);
    GiveUp();
    StartLevelInterstitialAd([self = Weak<GameController>(this)] {
        if(self)
            self->CloseGame({}, self->levelIndex);
    });
}

void GameController::CloseGame(std::function<void()> then, int id)
{
    running = false;
    AdManager::HideBannerAd();
    ChangeSceneUIPram curtain = Curtain(entry, id);
    curtain.closeAction = [this, then] {
        return Do([this, then] {
            ReturnHome();
            if(then)
                then();
        });
    };
    const bool isDungeon = entry.mode == GameMode::dungeon;
    Change(isDungeon ? UISortingOrder::DungeonChangeSceneUI_UIView : UISortingOrder::ChangeSceneUI_UIView, curtain);
}

// The maps open before the home screen, whose own windows wait for them.
void GameController::ReturnHome()
{
    StopGame();
    if(gameMode == GameMode::dungeon)
        ActivityBase::Ask<DungeonHost>().OpenDungeonUI();
    else if(gameMode == GameMode::instance)
        ActivityBase::Ask<InstanceHost>().PopWindow();
    GameEntry::UIManager().OpenUI(UISortingOrder::MainMenu_UIView);
    GameEntry::UIManager().CloseUI(UISortingOrder::GameStageUI_UIView);
    if(IsDailyMode())
        ActivityBase::Ask<DailyHost>().OpenCalendar();
}
