#pragma once
#include "data/config/GameConfig.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Weak.h"
#include <string>
#include <vector>

struct MapData;
struct LevelInfo;
struct LevelStartEventArg;

// The player's progress through the main levels, and the history that drives the dynamic difficulty.
class LevelData : public Trackable
{
public:
    int levelIndex = GameConfig::DefaultLevelIndex;        // played next
    int showingLevelIndex = GameConfig::DefaultLevelIndex; // on the home screen
    std::vector<int> LevelIndexPlayed;                     // ever entered
    bool firstTimeEnterGame = GameConfig::FirstEnterPlay;
    int totalGameCnt = 0;                            // started levels of all kinds
    int disposableLevelrewardID = 0;                 // the unpaid reward set of a first win; 0: none
    int failedTimesSinceLastLvl = 0;                 // give-ups since the last win
    int failedTimesSinceLastLvlOrAdapt = 0;          // give-ups since the last win or difficulty change
    std::vector<int> LevelFailedTimesList;           // give-ups before each win
    int WindowLeftIndex = -1, WindowRightIndex = -1; // its last twenty entries; -1: too few
    int LastTwentyLevelVictoryRate = -1;             // percent, as last reported; -1 before twenty wins
    std::vector<int> diffAdaptId;                    // LevelAdaptInfo rows applied since the last win, with repeats

    std::string levelAdapterDebugInfo; // for developers: explains the last difficulty decision

    void SubscribeEvents();
    void SaveToLocal() const;

    int GetLevelIndex() const { return levelIndex; } // Reserved: nothing calls this. The game reads levelIndex itself.
    int GetShowingLevelIndex() const { return showingLevelIndex; }
    void SetLevelIndex(int index); // also uploads the level once it is saved
    bool DoFirstEnterPlay() const { return firstTimeEnterGame && levelIndex == GameConfig::DefaultLevelIndex; }
    void SetFirstEnterPlay(bool b);
    void EnterLevel(int index);
    bool HasEntered(int index) const;
    bool SettleLastLevel(); // counts an unfinished level as given up; returns true if the last level was won
    void ResetPlayedLevelRecord();
    void AddTotalPlayCnt(int cnt);
    bool IsDisposableLevelNeedReward() const { return disposableLevelrewardID != 0; } // a first win is still to be paid
    int GetDisposableLevelRewardID() const { return disposableLevelrewardID; }
    void SetDisposableLevelRewardID(int id);
    void ClearDisposableLevelrewardID() { SetDisposableLevelRewardID(0); }

    float GetLastTwentyLvlVictoryRate() const; // percent of tries; -1 before twenty wins

    // Adjusts gameInfo.DynamicDifficult by the rules that match the player. Call it once per attempt.
    void ModDynamicDifficultyLevel(const MapData &map, LevelInfo &gameInfo);
    const std::string &GetDebuInfo() const { return levelAdapterDebugInfo; }

    // Conditions of those rules. An empty text and -1 match everything.
    static bool Judge_StringType(const std::string &playerVal, const std::string &range) { return range.empty() || playerVal == range; }
    static bool Judge_IntType(int playerVal, int range) { return range == -1 || playerVal == range; }
    static bool Judge_IntAreaType(int playerVal, int max) { return max == -1 || playerVal < max; }

    void ClampValues();
    static void Members(auto &&member)
    {
        member("levelIndex", &LevelData::levelIndex);
        member("showingLevelIndex", &LevelData::showingLevelIndex);
        member("LevelIndexPlayed", &LevelData::LevelIndexPlayed);
        member("firstTimeEnterGame", &LevelData::firstTimeEnterGame);
        member("totalGameCnt", &LevelData::totalGameCnt);
        member("disposableLevelrewardID", &LevelData::disposableLevelrewardID);
        member("failedTimesSinceLastLvl", &LevelData::failedTimesSinceLastLvl);
        member("failedTimesSinceLastLvlOrAdapt", &LevelData::failedTimesSinceLastLvlOrAdapt);
        member("LevelFailedTimesList", &LevelData::LevelFailedTimesList);
        member("WindowLeftIndex", &LevelData::WindowLeftIndex);
        member("WindowRightIndex", &LevelData::WindowRightIndex);
        member("LastTwentyLevelVictoryRate", &LevelData::LastTwentyLevelVictoryRate);
        member("diffAdaptId", &LevelData::diffAdaptId);
        member("levelAdapterDebugInfo", &LevelData::levelAdapterDebugInfo);
    }

private:
    enum class LastGameState // the values are stored
    {
        None = 0,
        InLevel = 1,
        Won = 2
    };
    static void SetLastGameState(LastGameState state);
    void OnLevelStart(const LevelStartEventArg &level);
    void OnLevelComplete();
    void OnLevelFailed();
    void UpdateWindow();
    void ToNextLevel();
    void CheckVictoryRate();

    // The level for which the running one counts. If a login has replaced the player's progress meanwhile, a win changes no level.
    int playedLevel = 0;
};
