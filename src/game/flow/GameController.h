#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include "game/flow/ClockDisplay.h"
#include "game/flow/LevelTouch.h"
#include "game/flow/LockBoardAd.h"
#include "game/flow/PropUse.h"
#include "game/flow/TargetCounting.h"
#include "game/guides/Guides.h"
#include "game/view/RunningLevel.h"

class App;
struct CurtainOpensEventArg;
struct RewardSetInfo;

// Opens levels, runs them, and leaves them again. Level holds the rules, LevelScene displays them, and Hud shows the counters; the members
// below handle touch, props and the other subjects of a running level.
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

    // Leave a level
    void GiveUp();               // counts the level as lost; it stays visible
    void GiveUpToRetry();        // the same for a running main level, including its analytics event
    void PopRestartGameUI();     // in a dungeon, asks whether to try again; leaves an instance
    void LeaveGame(bool isQuit); // may show an ad, then calls CloseGame; isQuit: the level was not won and is reported as abandoned
    // Returns to the home screen and opens the level's activity there. id: the level whose difficulty the curtain shows.
    void CloseGame(std::function<void()> then = {}, int id = 0);
    void StopGame();
    void StartLevelInterstitialAd(std::function<void()> then = {}); // shows at most one ad per level, and always calls `then`

    // For the screens over a level
    void SetHud(Hud *shown); // called by the screen itself; null when it closes
    Hud &GetHud() const { return *game.hud; }
    void PauseGame() { ++pauses; } // each call needs its own StopPauseGame
    void StopPauseGame();
    bool IsUIPause() const;      // a window or an ad pauses the level
    bool IsUIPauseEx() const;    // a window that sells something pauses the level
    bool isAnimation() const;    // a magnet, booster or shuffle animation is running
    bool CanPropClick() const;   // whether props and goods can be tapped
    bool UseProp(PropType prop); // returns false, at no cost, if it cannot be used now
    void SkipGameLevel();        // for developers: wins the level immediately
    static bool HasBanner();     // the props are placed above it

    // Continue after a failure
    void ReviveRevertBlock();                                       // after a full tray
    void TimeRestartGame();                                         // after the time ran out
    void LockBoardRestartGame();                                    // by opening a locked shelf
    void BombRestartGame();                                         // after a bomb, whose trigger goes back to its place
    void FreeReviveReduceLevelFailedCount() { --levelFailedCount; } // keeps the price of the next revive

    // The level
    const RunningLevel &Running() const { return game; }
    Level *GetLevel() const { return game.level.get(); }
    const LevelEntry &Entry() const { return game.entry; }
    const LevelClock &Clock() const { return game.clock; }
    const Combo &GetCombo() const { return game.combo; }
    GameMode GetCurentGameMode() const { return game.entry.mode; }
    bool IsDailyMode() const { return game.entry.mode == GameMode::daily; }
    bool IsCostHp() const { return game.entry.CostsHp(); }
    int GetPlayLevelIndex() const { return game.entry.id; }
    int GetLevelHardIndex() const { return game.levelInfo.levelHard; }
    int GetMapDataIndex() const { return game.levelInfo.mapDataIndex; }
    bool UseDynamicDifficulty() const; // goods are dealt by regions
    int GetClearedPercent() const;
    bool AreTargetsCounted() const { return targets.Settled(); } // the latest goods have reached the counters of their collect targets
    int GetCollectGoldCount() const { return game.level ? game.level->collectGoldCount : 0; }    // goods in gold foil
    bool IsAddOneZonePropUsed() const { return game.level && game.level->isAddOneZonePropUsed; } // the tray has its eighth place
    int GetLevelFailedCount() const { return levelFailedCount; }
    FailedType GetFailedType() const { return failedType; } // the last failure; kept after its level, since offers follow it
    const DateTime &GetCurrentPlayDateTime() const { return currentDateTime; } // the day of the latest daily level
    Guides &GetGuides() { return guides; }
    const Guides &GetGuides() const { return guides; }

    const LevelScene &Picture() const { return *game.picture; }

    // Reserved: nothing calls these. The first three are operations of LevelScene.
    Vec2 GetBottomPosition(bool isOffset) const;
    Rect GetScreenRactByLogicRact(const Rect &ract) const;
    void PlayBottomUnLockAnimation();
    void RemapNormalBlockCircle(); // a shuffle that first gathers all goods in rings; the prop uses the plain one

    // Rows of the tables (GameControllerTables.cpp)
    static int GetLevelId(const DateTime &day); // the row of the daily level, or 0
    static bool IsSameDay(const DateTime &one, const DateTime &other);
    static int GetCollectMaxNum(int currentLevel); // the next level that unlocks goods, starting with this one; 0: none
    static int GetLastMaxNum(int currentLevel);    // the previous level that unlocked goods
    // The additional reward for winning a level for the first time: the running level, or one that has not been entered yet. Null if there
    // is none.
    const RewardSetInfo *GetDisposableLevelRewardInfo(int level, bool isInGame) const;

    Random random;

private:
    // Entering and leaving
    void Prepare(const LevelEntry &wanted);
    void ReadLevelInfo(int mainLevel);
    void InitGame();
    void EnterLevel();
    void ReturnHome();

    // The start
    void OnCurtainOpens(const CurtainOpensEventArg &curtain);
    void OnStartAnimationComplete();
    Task<> PlayOpeningAnimation();
    void ShowUI();
    Task<> PlayWinStreakAnimation();
    void OnGameStart();

    void Step(float seconds);
    void Draw();
    void FitPicture(); // fits the board into the screen, below the notch and the counters
    Task<> CheckGameOver();
    void Lose();
    void RestartGame();

    enum class Phase
    {
        Covered, // built, but still behind the curtain
        Opening, // goods and counters are moving in
        Running, // a lost level too, because it may be continued
        Over     // won, given up or gone; it may stay visible, but never runs again
    };

    App &app;
    RunningLevel game;
    Guides guides{game};
    TargetCounting targets{game};
    LockBoardAd lockBoardAd{*this};
    LevelTouch touch{game, guides, lockBoardAd};
    PropUse props{game};
    ClockDisplay clockDisplay{game};

    DateTime currentDateTime{};
    int pauses = 0;
    Phase phase = Phase::Over;
    bool isGameFailFire = false; // its win or failure has been announced
    bool isOpenEnded = false;    // a main level that is neither won nor given up
    bool isLeaving = false;      // only its ad and the curtain remain
    int levelFailedCount = 0;
    FailedType failedType = FailedType::out_of_space;

    Scope routines; // end with the level
    GameEntry::Registered<GameController> registered{*this};
};
