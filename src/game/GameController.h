#pragma once
#include "data/tables/GameInfo.h"
#include "engine/base/Random.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include "frame/GameTypes.h"
#include "frame/TimeComponent.h"
#include "game/Guides.h"
#include "game/TargetCounting.h"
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

// How a level is entered: which one, and what the player takes along.
struct LevelEntry
{
    int id = 0;                          // 0: the next one
    bool isReOpen = false;               // after a failure
    int winStreakCount = 0;              // magnets for wins in a row
    int magnetPropState = 0;             // 0 none, 1 one of the player's, 2 free for a while
    int expandEliminateBarPropState = 0; // the same for the eighth place

    // Levels off the main road
    GameMode mode = GameMode::normal;
    int row = 0;                          // of the mode's table
    bool costHp = true;                   // a dungeon may be free; instances always are
    DateTime currentDateTime;             // the day of a daily level
    int lookType = 0, lookSmallType = 0;  // of a dungeon, 1 to 5 each: its theme, and the words of its guides
    int difficulty = 0;                   // of an instance: 0 normal, 1 hard
    std::function<void(bool isWon)> left; // back on the home screen: the activity goes on from here

    std::function<void(bool runs)> tested; // hears of its start and end, or that it was closed; no window and no prize follows

    bool CostsHp() const { return mode != GameMode::instance && costHp; }
    int GetLookType() const { return mode == GameMode::dungeon ? lookType : mode == GameMode::instance ? 1 : 0; }
    int GetLookSmallType() const { return mode == GameMode::dungeon ? lookSmallType : 0; }
};

// The level that is played now, from the way in to the way out: builds it, hands it to the finger, the clock and the props, and settles how
// it ended. The rules are Level's, the picture is LevelScene's, the counters are the Hud's.
class GameController : public Trackable
{
public:
    explicit GameController(App &app);
    ~GameController();

    // The ways in and out. False: the player has no lives.
    Task<bool> OpenGame(LevelEntry entry);
    void Open(const LevelEntry &entry);              // the same, for who does not wait
    static int GetLevelId(const DateTime &day);      // row of the daily level; 0: there is none
    void CloseGame(std::function<void()> then = {}); // to the home screen
    void GiveUp(const std::string &reason = {});     // the level is lost for good, and still seen; reason: of a running one, for its report
    void StopGame();

    // What the first win of a level pays besides: of the level that is played, or of one not entered yet. Nothing when there is none.
    const RewardSetInfo *GetDisposableLevelRewardInfo(int level, bool isInGame) const;
    void StartLevelInterstitialAd(std::function<void()> then = {}); // at most one a level; then always goes on

    // For the screens over a level
    void PauseGame() { ++pauses; } // each ends with its own StopPauseGame
    void StopPauseGame();
    bool CanPropClick() const;
    bool UseProp(PropType prop);                                    // false: not now, and it costs nothing
    void ReviveRevertBlock();                                       // after a full tray
    void TimeRestartGame();                                         // after the last second
    void LockBoardRestartGame();                                    // opens the shelf that was missed
    void BombRestartGame();                                         // the good that set it off goes back
    void FreeReviveReduceLevelFailedCount() { --levelFailedCount; } // the next one is no dearer

    const LevelEntry &Entry() const { return entry; }
    int GetMapDataIndex() const { return levelInfo.mapDataIndex; }
    void SkipGameLevel(); // developers win at once
    GameMode GetCurentGameMode() const { return gameMode; }
    int GetPlayLevelIndex() const { return levelIndex; }
    int GetLevelHardIndex() const { return levelInfo.levelHard; }
    int GetLevelFailedCount() const { return levelFailedCount; }
    int GetReviveCount() const { return addTimeCount + addSpaceCount; }
    int GetClearedPercent() const;
    bool IsInfiniteHp() const { return isInfiniteHp; } // it was entered without paying a life
    bool IsCostHp() const { return entry.CostsHp(); }
    bool IsInitGame() const { return initializing; }
    Level *GetLevel() const { return level.get(); }
    const LevelClock &Clock() const { return clock; }
    const Combo &GetCombo() const { return combo; }
    const Guides &GetGuides() const { return guides; }
    Vec2 PlaceOf(const Block &block) const; // pixels, as in Hud
    int DrawCalls() const;                  // of the last picture of the board
    Rect AreaOf(const Goods &goods) const;  // all of them, from its lower left corner
    Vec2 PlaceOfSlot(int slot) const;       // of the tray

    const std::shared_ptr<const scene::Models> &Models();                   // of the goods; nothing when they cannot be read
    std::shared_ptr<const Texture> GetGoodPicture(const std::string &name); // of a good, for windows; nothing when there is none

    static bool HasBanner(); // props stand above it
    void SetHud(Hud *shown); // the screen says so itself; null: none any more
    Hud &GetHud() const { return *hud; }
    Random random;

private:
    class Picture;

    Task<> Prepare(LevelEntry entry);
    void ReadLevelInfo(const LevelEntry &wanted);
    Task<> EnterLevel(LevelEntry entry);
    void InitGame(int index, GameMode mode, const LevelEntry &entry);
    DealingRules MakeRules(const LevelEntry &entry) const;
    void Abandon(const std::string &reason); // could not be built: nothing is lost
    void OnStartAnimationComplete();
    Task<> PlayOpeningAnimation();
    void ShowUI();
    void OnGameStart();

    void TakeInput(const InputEvent &event);
    void PutDown();
    bool TryProp(PropType prop);
    void Step(float seconds);
    void Draw();
    void UpdateFrost();
    bool IsPaused() const;
    void GetComboAndStar(Vec2 pixel);

    Task<> CheckGameOver();
    Task<> Win();
    Task<> WinOffTheRoad();
    void Lose();
    void RestartGame();
    void TraceStart() const;
    void TraceEnd(const std::string &reason) const;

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
    GameMode gameMode = GameMode::normal;
    int disposableLevelRewardID = 0;
    int levelIndex = 0, pauses = 0;
    bool initializing = false, waitsForCurtain = false, running = false, isInfiniteHp = false, isGameFailFire = false;
    bool isOpenEnded = false;     // entered, and neither won nor given up yet
    Block *targetBlock = nullptr; // lifted by the finger

    // Of this level, for its report
    int allGoods = 0;
    int levelFailedCount = 0, addTimeCount = 0, addSpaceCount = 0;
    int useHintCount = 0, useWithdrawCount = 0, useMessCount = 0, useFrozenCount = 0;

    Scope routines; // of the level
    Task<> leaving;
    GameEntry::Registered<GameController> registered{*this};
};
