#pragma once
#include "data/config/GameConfig.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Weak.h"
#include <string>
#include <vector>

struct MapData;
struct LevelInfo;
struct LevelStartEventArg;

// How far the player has come on the main road, and how hard it was. What that means for the next level, DynamicDifficulty works out.
class LevelData : public Trackable
{
public:
    int levelIndex = GameConfig::DefaultLevelIndex;        // played next
    int showingLevelIndex = GameConfig::DefaultLevelIndex; // on the home screen
    std::vector<int> LevelIndexPlayed;                     // ever entered
    bool firstTimeEnterGame = GameConfig::FirstEnterPlay;
    int totalGameCnt = 0;                   // started levels of all kinds
    int disposableLevelrewardID = 0;        // a first win that has not been paid yet; 0: none
    int failedTimesSinceLastLvl = 0;        // given up since the last win
    int failedTimesSinceLastLvlOrAdapt = 0; // and since the level was last made easier
    std::vector<int> LevelFailedTimesList;  // given up before each win
    int LastTwentyLevelVictoryRate = -1;    // percent, as last told to analytics; -1 before twenty wins
    std::vector<int> diffAdaptId;           // rows of LevelAdaptInfo that made the next level easier, as often as each did

    std::string levelAdapterDebugInfo; // for developers: why the last level is as hard as it is

    void SubscribeEvents();
    void SaveToLocal() const;

    void SetLevelIndex(int index); // tells the server too
    bool DoFirstEnterPlay() const { return firstTimeEnterGame && levelIndex == GameConfig::DefaultLevelIndex; }
    void SetFirstEnterPlay(bool b);
    void EnterLevel(int index);
    bool HasEntered(int index) const;
    bool SettleLastLevel(); // once the player is out of it: one that the game died in counts as given up. True: it was won
    void ResetPlayedLevelRecord();
    void SetDisposableLevelRewardID(int id);
    void ClearDisposableLevelrewardID() { SetDisposableLevelRewardID(0); }

    float GetLastTwentyLvlVictoryRate() const; // percent of tries; -1 before twenty wins

    // Decides how hard the level is: the row's DynamicDifficult, moved by the rules that hold for the player. Asked for each try.
    void ModDynamicDifficultyLevel(const MapData &map, LevelInfo &gameInfo);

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
        member("LastTwentyLevelVictoryRate", &LevelData::LastTwentyLevelVictoryRate);
        member("diffAdaptId", &LevelData::diffAdaptId);
    }

private:
    enum class LastGameState // as it is saved
    {
        None = 0,
        InLevel = 1,
        Won = 2
    };
    static void SetLastGameState(LastGameState state);
    void OnLevelStart(const LevelStartEventArg &level);
    void OnLevelComplete();
    void OnLevelFailed();
    void ToNextLevel();
    void CheckVictoryRate();
};
