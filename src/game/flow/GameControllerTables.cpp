/*
 * Chooses the table rows that decide how a level is played and what it rewards. Prepare calls
 * ReadLevelInfo, which copies the row for the current mode into game.levelInfo, where later steps
 * may change it. Daily levels are found by date beforehand, through GetLevelId. In the normal mode
 * a first play can use a replacement row, and its reward id is kept in the game for
 * GetDisposableLevelRewardInfo.
 */
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/InstanceLevel.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/Record.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Log.h"
#include "game/flow/FestivalRoom.h"
#include "game/flow/GameController.h"

// The table rows by which levels are played.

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
    // Reset first, so that the reward of an earlier main level does not carry over into another
    // mode.
    game.disposableLevelRewardID = 0;
    switch(game.entry.mode)
    {
    case GameMode::daily:
        game.levelInfo = CloneAs<GameInfo>(config.dailyLevelInfoDic[game.entry.row]);
        break;
    case GameMode::dungeon:
        game.levelInfo = CloneAs<GameInfo>(config.dungeonLevelInfoDic[game.entry.row]);
        break;
    case GameMode::instance:
        game.levelInfo = CloneAs<GameInfo>(config.InstanceLevelDic[game.entry.row]);
        break;
    case GameMode::normal:
        const LevelInfo *first = FirstPlayOf(mainLevel);
        // Without a first-play row the level's regular row is used. mainLevel can be lower than
        // game.entry.id when Prepare falls back to an earlier level.
        game.levelInfo = CloneAs<GameInfo>(first ? *first : config.GetLevelInfoByPlayerLevel(mainLevel, true));
        game.disposableLevelRewardID = first ? first->disposableLevelrewardID : 0;
        // The festival room follows the player's progress, not mainLevel, so a level played in
        // place of another keeps the same room.
        if(const std::string room = FestivalRoom::GetFestivalBgModelName(GameEntry::DataManager().LevelData.levelIndex); !room.empty())
            FestivalRoom::Furnish(game.levelInfo, room);
    }
}

// The table holds an even and an odd year, which repeat.
int GameController::GetLevelId(const DateTime &day)
{
    for(const auto &[id, row] : *GameEntry::ConfigManager().dailyLevelInfoDic)
    {
        const std::vector<std::string> date = Split(row.Day, '/');
        // The date is written day/month/year, and only the parity of the year counts: a row
        // 15/3/2024 also serves 15 March 2026, but not 2025. Rows without three parts are skipped.
        if(date.size() == 3 && ToInteger(date[0]) == day.day && ToInteger(date[1]) == day.month && ToInteger(date[2]) % 2 == day.year % 2)
        {
            Log::Debug("进入每日关卡{0}", row.Day);
            return id;
        }
    }
    // Callers take 0 as "no level", so no row may use it as its id.
    return 0;
}

bool GameController::IsSameDay(const DateTime &one, const DateTime &other)
{
    return one.year == other.year && one.month == other.month && one.day == other.day;
}

const RewardSetInfo *GameController::GetDisposableLevelRewardInfo(int index, bool isInGame) const
{
    const LevelInfo *first = isInGame ? nullptr : FirstPlayOf(index);
    // During a game the id stored by ReadLevelInfo is used, since EnterLevel has recorded the
    // level by then and asking FirstPlayOf again could give another answer.
    const int reward = isInGame ? game.disposableLevelRewardID : first ? first->disposableLevelrewardID : 0;
    return reward ? GameEntry::ConfigManager().rewardSetInfoDic->Find(reward) : nullptr;
}

int GameController::GetCollectMaxNum(int currentLevel)
{
    int next = 0;
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(row.isCanShow == 1 && level >= currentLevel && (!next || level < next))
            next = level;
    return next;
}

int GameController::GetLastMaxNum(int currentLevel)
{
    int last = 0;
    for(const auto &[level, row] : *GameEntry::ConfigManager().unlockModesInfoDic)
        if(row.isCanShow == 1 && level < currentLevel)
            last = std::max(last, level);
    return last;
}
