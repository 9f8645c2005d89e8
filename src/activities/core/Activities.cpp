#include "activities/core/Activities.h"
#include "activities/chests/ActivityCollect.h"
#include "activities/chests/ActivityLoopChest.h"
#include "activities/collection/CollectionData.h"
#include "activities/core/ActivityManager.h"
#include "activities/sign_in/ActivitySignIn.h"
#include "activities/video_coins/ActivityWatchAds.h"
#include "activities/wheel/ActivityTurnTable.h"
#include "data/player/LevelData.h"

// The calendar hears of a won level before the activities do, so that one can open with the level that unlocks it.
template <class T> static T &Add(DataManager &data) { return data.Add(std::make_unique<T>()); }

static DataManager &WithCalendar(DataManager &data)
{
    Add<ActivityManager>(data);
    data.collector = &Add<CollectionData>(data);
    return data;
}

Activities::Activities(DataManager &player)
    : data(WithCalendar(player)), levelChest(Add<ActivityLevelChest>(player)), starChest(Add<ActivityStarChest>(player)),
      collect(Add<ActivityCollect>(player))
{
    Add<ActivitySignIn>(player);
    Add<ActivityTurnTable>(player);
    Add<ActivityWatchAds>(player);
    player.activities = this;
}

bool Activities::CollectsGoods() const { return !collect.ActivityComplete && collect.ActivityCanShow(); }
bool Activities::FillsStarChest() const { return starChest.ActivityCanShow(); }
bool Activities::FillsLevelChest() const { return levelChest.ActivityCanShow(); }

bool Activities::NeedReturnToMainMenu(int stars, int levels) const
{
    return starChest.GetLevelUpCount(stars) > 0 || levelChest.GetLevelUpCount(levels) > 0 || data.LevelData.disposableLevelrewardID != 0;
}
