#pragma once
#include "data/tables/GameInfo.h"
#include "engine/base/Random.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include "frame/GameTypes.h"
#include "game/flow/LockBoardAd.h"
#include "game/flow/TargetCounting.h"
#include "game/guides/Guides.h"
#include "game/play/Level.h"
#include "game/play/LevelClock.h"
#include "game/view/LevelEntry.h"
#include <functional>
#include <memory>

class App;
class Hud;
class LevelScene;
struct ChangeSceneEndEventArg;
struct InputEvent;
struct RewardSetInfo;

// Counts the help that the player used in a level.
struct LevelCounts
{
    int addTimeCount = 0, addSpaceCount = 0; // revives: the second counts those after a full tray, the first all others
    int useHintCount = 0, useWithdrawCount = 0, useMessCount = 0, useFrozenCount = 0;
};

// Controls the running level from its opening to its end: builds it, handles taps, time and props, and settles the result. Level holds the
// rules, LevelScene displays them, and Hud shows the counters.
class GameController : public Trackable
{
public:
    explicit GameController(App &app);
    ~GameController();

    // Open a level behind the curtain. Return false if the player has no life left, which opens the window for lives, or if the day has no
    // level.
    bool OpenGame(bool isReOpen, int id, int winStreakCount, int magnetPropState, int eliminatePropState); // parameters as in LevelEntry
    bool OpenDailyGame(DateTime dateTime, bool isReOpen); // a past day requires a video first
    bool OpenDungeonGame(int index, bool isReOpen);
    void OpenInstanceGame(int number, int levelID, bool isReOpen); // the caller has taken the tickets
    bool Open(LevelEntry wanted);                                  // opens any level without asking its activity
    static int GetLevelId(const DateTime &day);                    // row of the daily level, or 0
    static bool IsSameDay(const DateTime &one, const DateTime &other);

    // Leave a level
    void GiveUp();               // counts the level as lost; it stays visible
    void GiveUpToRetry();        // the same for a running main level, including its analytics event
    void PopRestartGameUI();     // in a dungeon, asks whether to try again; leaves an instance
    void LeaveGame(bool isQuit); // may show an ad, then calls CloseGame; isQuit: the level was not won and is reported as abandoned
    // Returns to the home screen and opens the level's activity there. id: the level whose difficulty the curtain shows.
    void CloseGame(std::function<void()> then = {}, int id = 0);
    void StopGame();

    // The additional reward for winning a level for the first time: the running level, or one that has not been entered yet. Null if there
    // is none.
    const RewardSetInfo *GetDisposableLevelRewardInfo(int level, bool isInGame) const;
    bool HasDisposableLevelReward() const { return disposableLevelRewardID != 0; }
    void StartLevelInterstitialAd(std::function<void()> then = {}); // shows at most one ad per level, and always calls `then`

    // For the screens over a level
    void PauseGame() { ++pauses; } // each call needs its own StopPauseGame
    void StopPauseGame();
    bool IsUIPause() const;        // a window or an ad pauses the level
    bool IsUIPauseEx() const;      // a window that sells something pauses the level
    bool isAnimation() const;      // a magnet, booster or shuffle animation is running
    bool CanPropClick() const;     // whether props and goods can be tapped
    bool UseProp(PropType prop);   // returns false, at no cost, if it cannot be used now
    void RemapNormalBlockCircle(); // a shuffle that first gathers all goods in rings; the prop uses the plain one
    void ReviveRevertBlock();      // continues after a full tray
    void TimeRestartGame();        // continues after the time ran out
    void LockBoardRestartGame();   // continues by opening a locked shelf
    void BombRestartGame();        // continues after a bomb, whose trigger goes back to its place
    void FreeReviveReduceLevelFailedCount() { --levelFailedCount; } // keeps the price of the next revive

    static int GetCollectMaxNum(int currentLevel); // the next level that unlocks goods, starting with this one; 0: none
    static int GetLastMaxNum(int currentLevel);    // the previous level that unlocked goods

    const LevelEntry &Entry() const { return entry; }
    const GameInfo &GetLevelInfo() const { return levelInfo; }
    const LevelCounts &Counts() const { return counts; }
    int GetMapDataIndex() const { return levelInfo.mapDataIndex; }
    bool UseDynamicDifficulty() const; // goods are dealt by regions
    void SkipGameLevel();              // for developers: wins the level immediately
    GameMode GetCurentGameMode() const { return gameMode; }
    bool IsDailyMode() const { return gameMode == GameMode::daily; }
    const DateTime &GetCurrentPlayDateTime() const { return currentDateTime; } // the day of the latest daily level
    int GetPlayLevelIndex() const { return levelIndex; }
    int GetLevelHardIndex() const { return levelInfo.levelHard; }
    int GetLevelFailedCount() const { return levelFailedCount; }
    FailedType GetFailedType() const { return failedType; } // the last failure; kept after its level, since offers follow it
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
    int DrawCalls() const;                  // in the last frame
    Rect AreaOf(const Goods &goods) const;  // the bounding box of all of them, with its origin at the lower left
    std::optional<Vec2> PlaceOfADIcon(const ShelfLine &locked) const;
    void PlayBottomUnLockAnimation();            // opens the rightmost lock of the tray
    Vec2 PlaceOfSlot(int slot) const;            // of the tray
    Vec2 GetBottomPosition(bool isOffset) const; // the middle of the board's lower edge; isOffset: seven rows higher

    Rect GetScreenRactByLogicRact(const Rect &ract) const; // of columns and rows of the board, as AreaOf

    static bool HasBanner(); // the props are placed above it
    void SetHud(Hud *shown); // called by the screen itself; null when it closes
    Hud &GetHud() const { return *hud; }
    Random random;

private:
    class Picture;

    void Prepare(const LevelEntry &wanted);
    void ReadLevelInfo(int mainLevel);
    void EnterLevel();
    void ReturnHome();
    void InitGame(int index, GameMode mode, const LevelEntry &entry);
    void BuildLevel(MapData map, const LevelEntry &entry);
    DealingRules MakeRules(const LevelEntry &entry);
    void OnStartAnimationComplete();
    Task<> PlayOpeningAnimation();
    void FitPicture(); // fits the board into the screen, below the notch and the counters
    void ShowUI();
    Task<> PlayWinStreakAnimation();
    void OnGameStart();
    void PlayStartAutoMagnetAnimation();
    Task<> PlayStartAddOneZoneAnimation();

    void TakeInput(const InputEvent &event);
    void TakeDeveloperKey(int key);
    bool IsUnderFinger() const; // the finger has not left the good; a moving shelf or belt does not count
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
    std::unique_ptr<Picture> picture;
    std::unique_ptr<Level> level;
    std::unique_ptr<Hud> noHud;
    Hud *hud;

    GameInfo levelInfo;
    LevelEntry entry;
    DateTime currentDateTime{};
    LevelClock clock;
    Combo combo;
    Guides guides{*this};
    TargetCounting targets{*this};
    LockBoardAd lockBoardAd{*this};
    GameMode gameMode = GameMode::normal;
    int disposableLevelRewardID = 0;
    int levelIndex = 0, pauses = 0;
    bool waitsForCurtain = false, running = false, isInfiniteHp = false, isGameFailFire = false;
    bool isOpenEnded = false;     // a main level that is neither won nor given up
    bool isGivenUp = false;       // the level stays visible, but never runs again
    bool isLeaving = false;       // only its ad and the curtain remain
    bool isPropAnimation = false; // the slot booster's token is flying, or goods gather for a shuffle
    float stopWatchTime = 0;      // total bonus seconds from stopwatch goods, over all levels
    Block *targetBlock = nullptr; // the good under the finger
    Vec2 finger{};                // last position of the finger in pixels
    Vec2 pressedPlace{};          // where that good was when the finger came down

    int allGoods = 0, levelFailedCount = 0;
    FailedType failedType = FailedType::out_of_space;
    LevelCounts counts;

    Task<> TweenTextValueCoroutine; // writes the timer's text
    Scope routines;                 // end with the level
    GameEntry::Registered<GameController> registered{*this};
};
