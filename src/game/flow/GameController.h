#pragma once
#include "data/tables/GameInfo.h"
#include "engine/base/Random.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include "frame/GameTypes.h"
#include "game/flow/LevelEntry.h"
#include "game/flow/LockBoardAd.h"
#include "game/flow/TargetCounting.h"
#include "game/guides/Guides.h"
#include "game/play/Level.h"
#include "game/play/LevelClock.h"
#include <functional>
#include <memory>

class App;
class Hud;
class LevelScene;
class Texture;
struct ChangeSceneEndEventArg;
struct InputEvent;
struct RewardSetInfo;
namespace scene
{
class Models;
class Portraits;
}

// How often the player was helped in a level.
struct LevelCounts
{
    int addTimeCount = 0, addSpaceCount = 0; // it went on: after a full tray the second, else the first
    int useHintCount = 0, useWithdrawCount = 0, useMessCount = 0, useFrozenCount = 0;
};

// The level that is played now, from the way in to the way out: builds it, hands it to the finger, the clock and the props, and settles how
// it ended. The rules are Level's, the picture is LevelScene's, the counters are the Hud's.
class GameController : public Trackable
{
public:
    explicit GameController(App &app);
    ~GameController();

    // The ways in, each with its curtain. False: the player has no life for it and is shown where to get one, or the day has no level.
    bool OpenGame(bool isReOpen, int id, int winStreakCount, int magnetPropState, int eliminatePropState); // as in LevelEntry
    bool OpenDailyGame(DateTime dateTime, bool isReOpen); // a day that has passed only after a video
    bool OpenDungeonGame(int index, bool isReOpen);
    void OpenInstanceGame(int number, int levelID, bool isReOpen); // its tickets are paid
    bool Open(LevelEntry wanted);                                  // any level, without asking its activity
    static int GetLevelId(const DateTime &day);                    // row of the daily level; 0: there is none
    static bool IsSameDay(const DateTime &one, const DateTime &other);

    // The ways out
    void GiveUp();               // the level is lost for good, and still seen
    void GiveUpToRetry();        // the same for a running one of the main road, with its report
    void PopRestartGameUI();     // a dungeon asks whether to try again, an instance is left
    void LeaveGame(bool isQuit); // an ad may follow, then CloseGame; isQuit: it was not won, and is reported so
    // To the home screen, with the level's activity over it. id: the level whose difficulty the curtain shows.
    void CloseGame(std::function<void()> then = {}, int id = 0);
    void StopGame();

    // What the first win of a level pays besides: of the level that is played, or of one not entered yet. Nothing when there is none.
    const RewardSetInfo *GetDisposableLevelRewardInfo(int level, bool isInGame) const;
    bool HasDisposableLevelReward() const { return disposableLevelRewardID != 0; }
    void StartLevelInterstitialAd(std::function<void()> then = {}); // at most one a level; then always goes on

    // For the screens over a level
    void PauseGame() { ++pauses; } // each ends with its own StopPauseGame
    void StopPauseGame();
    bool IsUIPause() const;        // by a window or an ad
    bool IsUIPauseEx() const;      // by one that sells something over the level
    bool isAnimation() const;      // a magnet, a booster or a shuffle is at work
    bool CanPropClick() const;     // also decides whether goods can be tapped
    bool UseProp(PropType prop);   // false: not now, and it costs nothing
    void RemapNormalBlockCircle(); // a shuffle that first gathers all goods in rings; the prop uses the plain one
    void ReviveRevertBlock();      // after a full tray
    void TimeRestartGame();        // after the last second
    void LockBoardRestartGame();   // opens the shelf that was missed
    void BombRestartGame();        // the good that set it off goes back
    void FreeReviveReduceLevelFailedCount() { --levelFailedCount; } // the next one is no dearer

    static int GetCollectMaxNum(int currentLevel); // the next level that brings new goods, from this one on; 0: none
    static int GetLastMaxNum(int currentLevel);    // the last one before it

    const LevelEntry &Entry() const { return entry; }
    const GameInfo &GetLevelInfo() const { return levelInfo; }
    const LevelCounts &Counts() const { return counts; }
    int GetMapDataIndex() const { return levelInfo.mapDataIndex; }
    bool UseDynamicDifficulty() const; // its goods are dealt by regions
    void SkipGameLevel();              // developers win at once
    GameMode GetCurentGameMode() const { return gameMode; }
    bool IsDailyMode() const { return gameMode == GameMode::daily; }
    const DateTime &GetCurrentPlayDateTime() const { return entry.currentDateTime; } // the day of a daily level
    int GetPlayLevelIndex() const { return levelIndex; }
    int GetLevelHardIndex() const { return levelInfo.levelHard; }
    int GetLevelFailedCount() const { return levelFailedCount; }
    FailedType GetFailedType() const { return failedType; } // of the last failure, also in an earlier level
    int GetReviveCount() const { return counts.addTimeCount + counts.addSpaceCount; }
    int GetClearedPercent() const;
    int GetCollectGoldCount() const { return level ? level->collectGoldCount : 0; }    // goods in gold foil
    bool IsAddOneZonePropUsed() const { return level && level->isAddOneZonePropUsed; } // the tray has its eighth place
    bool IsInfiniteHp() const { return isInfiniteHp; }                                 // it was entered without paying a life
    bool IsCostHp() const { return entry.CostsHp(); }
    Level *GetLevel() const { return level.get(); }
    const LevelClock &Clock() const { return clock; }
    const Combo &GetCombo() const { return combo; }
    Guides &GetGuides() { return guides; }
    const Guides &GetGuides() const { return guides; }
    Vec2 PlaceOf(const Block &block) const; // pixels, as in Hud
    int DrawCalls() const;                  // of the last picture of the board
    Rect AreaOf(const Goods &goods) const;  // all of them, from its lower left corner
    std::optional<Vec2> PlaceOfADIcon(const ShelfLine &locked) const;
    void PlayBottomUnLockAnimation();            // opens the rightmost lock of the tray
    Vec2 PlaceOfSlot(int slot) const;            // of the tray
    Vec2 GetBottomPosition(bool isOffset) const; // the middle of the board's lower edge; isOffset: seven rows higher

    Rect GetScreenRactByLogicRact(const Rect &ract) const; // of columns and rows of the board, as AreaOf

    const std::shared_ptr<const scene::Models> &Models();                   // of the goods; nothing when they cannot be read
    std::shared_ptr<const Texture> GetGoodPicture(const std::string &name); // of a good, for windows; nothing when there is none

    static bool HasBanner(); // props stand above it
    void SetHud(Hud *shown); // the screen says so itself; null: none any more
    Hud &GetHud() const { return *hud; }
    Random random;

private:
    class Picture;

    void Prepare(const LevelEntry &wanted);
    void ReadLevelInfo();
    void EnterLevel();
    void ReturnHome();
    void InitGame(int index, GameMode mode, const LevelEntry &entry);
    DealingRules MakeRules(const LevelEntry &entry);
    void OnStartAnimationComplete();
    Task<> PlayOpeningAnimation();
    void FitPicture(); // to the screen, below the notch and the counters
    void ShowUI();
    Task<> PlayWinStreakAnimation();
    void OnGameStart();
    void PlayStartAutoMagnetAnimation();
    Task<> PlayStartAddOneZoneAnimation();

    void TakeInput(const InputEvent &event);
    void TakeDeveloperKey(int key);
    void PutDown();
    bool TryProp(PropType prop);
    void FreezeStopWatch();
    bool AddOneZone(bool isBooster);
    void CountUndo();
    Task<> ShuffleThroughRings();
    Task<> PlayGainTimeAnimation(Vec2 pixel);
    void AddGameTime(float addTime);
    Task<> TweenTextValue(float time, int count, float startTime, float endTime);
    void Step(float seconds);
    void Draw();
    void UpdateFrost();
    void GetComboAndStar(Vec2 pixel);

    Task<> CheckGameOver();
    Task<> Win();
    Task<> WinActivityLevel();
    Task<> Celebrate();
    void Lose();
    void RestartGame();

    App &app;
    std::shared_ptr<const scene::Models> models; // of the goods, once somebody has asked for them
    std::unique_ptr<scene::Portraits> portraits;
    std::unique_ptr<Picture> picture;
    std::unique_ptr<Level> level;
    std::unique_ptr<Hud> noHud;
    Hud *hud;

    GameInfo levelInfo;
    LevelEntry entry;
    LevelClock clock;
    Combo combo;
    Guides guides{*this};
    TargetCounting targets{*this};
    LockBoardAd lockBoardAd{*this};
    GameMode gameMode = GameMode::normal;
    int disposableLevelRewardID = 0;
    int levelIndex = 0, pauses = 0;
    bool waitsForCurtain = false, running = false, isInfiniteHp = false, isGameFailFire = false;
    bool isOpenEnded = false;     // of the main road, and neither won nor given up yet
    bool isLeaving = false;       // only its ad and the curtain are still to come
    bool isPropAnimation = false; // the slot booster's token flies, or goods gather for a shuffle
    float stopWatchTime = 0;      // bonus seconds from stopwatch goods, in all levels so far
    Block *targetBlock = nullptr; // lifted by the finger

    int allGoods = 0, levelFailedCount = 0;
    FailedType failedType = FailedType::out_of_space;
    LevelCounts counts;

    Task<> TweenTextValueCoroutine; // writes the timer's text while it runs
    Scope routines;                 // of the level
    GameEntry::Registered<GameController> registered{*this};
};
