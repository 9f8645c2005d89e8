/*
 * Counts rewarded videos of one placement and pays coins for some of them. The daily count and
 * limit live in RewardAdConfigData, so this class stores only whether its window was shown.
 * AddProgress drives the flow: it records the video, works out the coins from the new count,
 * grants them and fires an event for the progress display. Load and ActivityCanShow both test for
 * the coin setting, so the activity stays hidden without it.
 */
#include "activities/video_coins/ActivityWatchAds.h"
#include "activities/core/Registry.h"
#include "data/player/RewardAdInfo.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include <algorithm>

static const RegisterActivity<ActivityWatchAds> activity(LoadOrder::WatchAds);

static constexpr RewardADType place = RewardADType::WatchAdsActivity;

static bool HasCoins() { return GameEntry::DataManager().RewardAdConfigData.Find(place, "WatchActivityCoinCount"); }

void ActivityWatchAds::Load()
{
    ReadJson(PlayerSettingEnum::ActivityWatchAds, *this);
    if(!HasCoins() || !RewardAdInfo::IsInTable(place))
        Log::Error(
            "The video coins are hidden: they need WatchActivityCoinCount in RewardADConfig and a row of type 17 in RewardADController");
}

bool ActivityWatchAds::ActivityCanShow() const
{
    return Activity::ActivityCanShow() && HasCoins() && GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(place);
}

// The videos start again at local midnight, but the days on which they are offered are those of the calendar, in UTC.
ActivityFace ActivityWatchAds::Face() const
{
    // Whichever comes first ends the countdown: the daily restart or the end of the activity
    // itself.
    return {.endTime = std::min(TimeComponent::GetTimeStampOfNextDay(), Activity::Face().endTime),
            .count = watchProgress(),
            .limit = DailyMax()};
}

void ActivityWatchAds::SetPop()
{
    isPop = true;
    SaveToLocal();
}

int ActivityWatchAds::watchProgress() const { return GameEntry::DataManager().RewardAdConfigData.GetWatchedCount(place); }
int ActivityWatchAds::DailyMax() const { return GameEntry::DataManager().RewardAdConfigData.GetDailyMaxWatchCount(place); }
std::string ActivityWatchAds::GetActivitProgress() const { return Format("{0}/{1}", watchProgress(), DailyMax()); }
std::vector<int> ActivityWatchAds::CoinCount() const { return GameEntry::DataManager().RewardAdConfigData.WatchActivityCoinCount(); }

int ActivityWatchAds::GetCoinRewardCount() const
{
    // Odd counts pick the steps in order: 1 gives steps[0], 3 gives steps[1], 5 gives steps[2].
    // Even counts, and odd ones past the end of the list, give 0.
    const std::vector<int> steps = CoinCount();
    const std::size_t watched = std::size_t(watchProgress());
    return watched % 2 && watched / 2 < steps.size() ? steps[watched / 2] : 0;
}

int ActivityWatchAds::AddProgress()
{
    DataManager &data = GameEntry::DataManager();
    // The video is recorded before the coins are looked up, because GetCoinRewardCount goes by the
    // current count.
    data.RewardAdInfo.WatchRewardAd(place);
    const int coins = GetCoinRewardCount();
    if(coins > 0)
        data.AddProp(RewardCounts{{RewardType::GoldCnt, coins}}, "看广告给金币");
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{"ActivityWatchAdsProgressUp"});
    return coins;
}
