/*
 * Checks that starts under a wrong date and journeys between time zones neither cost progress nor
 * pay a prize twice. Where a restart matters, several LiveGame objects use one file in turn: the
 * first makes progress, the next runs under another date, and a later one is compared with the
 * first. Setting SystemOpenTime to -1 before the start makes the device's date count. Progress and
 * CoinsWithDueChests reduce the state of many activities to one text and one sum for this
 * comparison.
 */
#include "activities/chests/ActivityCollect.h"
#include "activities/cross_river/ActivityCrossRiver.h"
#include "activities/streak_climb/ActivityStreakClimb.h"
#include "activities/streak_rank/ActivityStreakRank.h"
#include "activities/treasure_chains/ActivityEndlessTreasure.h"
#include "activities/treasure_chains/ActivityNewTreasure.h"
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "activities/weekday/ActivityDayOfWeek.h"
#include "data/player/PlayerGameData.h"
#include "tests/support/LiveGame.h"

namespace
{
template <class T> T &Get() { return GameEntry::DataManager().Get<T>(); }

std::string Progress()
{
    const auto &cup = Get<ActivityStreakRank>();
    const auto &dig = Get<ActivityTreasureHunting>();
    const bool digs = dig.ActivityCanShow();
    // One text lets a single comparison cover all activities, and a failure shows which one
    // differs. A cup that was not joined and a dig that is not shown appear as 0 instead of being
    // read.
    return Format("river {0}, tower {1}, cup {2}, chains {3} and {4}, dig {5} with {6} hammers, golden goods {7} in chest {8}, weekday {9}",
                  Get<ActivityCrossRiver>().CrossRiverRound(), Get<ActivityStreakClimb>().GetCurrentProgress(),
                  cup.HasJoined() ? cup.GetPlayerInfo().Value : 0, Get<ActivityEndlessTreasure>().UnlockCount,
                  Get<ActivityNewTreasure>().UnlockCount, digs ? dig.RoundArea : 0, digs ? dig.CurrentProgress : 0,
                  Get<ActivityCollect>().TotalGold, Get<ActivityCollect>().CurrentChestID, Get<ActivityDayOfWeek>().RealProgress);
}

int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }

int CoinsWithDueChests()
{
    auto &tower = Get<ActivityStreakClimb>();
    // Tower chests may have been paid under the wrong date or may still be waiting. Opening the
    // waiting ones makes both cases give the same sum.
    for(const Activity_StreakClimbInfo &chest : tower.GetActivityInfoWithRewardNeedRecieve())
        tower.OpenChestReward(chest);
    return Coins();
}

void Play(LiveGame &live)
{
    // Cup and river are entered first, so that the four wins find them begun.
    Get<ActivityStreakRank>().AutoPop();
    Get<ActivityCrossRiver>().InitActivity();
    for(int win = 0; win < 4; ++win)
        live.Win(3, 5);
    Get<ActivityCollect>().Take(&RewardGetData::CollectActivityCnt);
    for(TreasureChain *chain : ActivityBase::FindAll<TreasureChain>())
        if(chain->ActivityCanShow())
            chain->GetRewardNow();
    if(auto &dig = Get<ActivityTreasureHunting>(); dig.ActivityCanShow())
    {
        dig.SetGuild();
        dig.OnClick(3);
    }
    live.game.Pass(1.1);
}

std::set<ActivityType> Calendar()
{
    using enum ActivityType;
    return {CrossRiver, ActivityStreakClimb, StreakRank, EndlessTreasure, NewTreasure, TreasureHunting, DayOfWeek};
}

}

// The days are those of 2026. On each, other activities of the calendar are open.
TEST(WrongDate, OneStartCostsNoProgressInTheCalendarsActivities)
{
    // Five days with four wrong dates each make 20 runs. For day 8 the earliest wrong date is -6,
    // which lies before the new year.
    for(const double day : {8, 14, 16, 24, 45})
        for(const double wrong : {day + 20, day + 29, day - 7, day - 14})
        {
            const TemporaryFolder disk;
            const auto start = [&](double at) {
                return LiveGame::Start{.file = disk / "player", .day = at, .level = 60, .activities = Calendar()};
            };
            const auto believe = [](PlayerGame &game) { game.settings.SaveSetting(PlayerSettingEnum::SystemOpenTime, -1); };
            std::string progress;
            int due = 0;
            {
                LiveGame live(start(day), believe);
                Play(live);
                progress = Progress();
                // Coins in hand and the contents of tower chests that are earned but unopened,
                // matching what CoinsWithDueChests reaches later.
                due = Coins();
                for(const Activity_StreakClimbInfo &chest : Get<ActivityStreakClimb>().GetActivityInfoWithRewardNeedRecieve())
                    due += DataManager::GetGoldCntByRewardSetId(chest.RewardSetID);
            }
            {
                LiveGame live(start(wrong), believe);
                live.game.Pass(2.2);
                // Under the wrong date the dig may be over and take its leave. Even if the player
                // has confirmed this, it must be there again on the right day.
                if(Get<ActivityTreasureHunting>().IsSayGoodBye())
                    Get<ActivityTreasureHunting>().SetSayGoodBye();
                live.game.Pass(1.1);
            }
            // 0.2 days are 4.8 hours after noon, still the same day, so the golden goods must be
            // left as well.
            LiveGame live(start(day + 0.2), believe);
            live.game.Pass(2.2);
            // Progress is compared first, because CoinsWithDueChests opens chests of the tower.
            EXPECT_EQ(Progress(), progress) << "day " << day << ", then day " << wrong;
            EXPECT_EQ(CoinsWithDueChests(), due) << "day " << day << ", then day " << wrong;
        }
}

// The records are loaded before the server tells the time.
TEST(WrongDate, AStreakCupGoesOnWhenTheDateIsCorrectedWhileTheGameRuns)
{
    constexpr double day = 8;
    const auto believe = [](PlayerGame &game) { game.settings.SaveSetting(PlayerSettingEnum::SystemOpenTime, -1); };
    // The cup is claimed or left alone under the wrong date, and after the correction either a win
    // or AutoPop comes first. All four ways must lead back to the cup of day 8.
    for(const bool isSettled : {true, false}) // under the wrong date
        for(const bool winsFirst : {true, false})
        {
            const TemporaryFolder disk;
            const auto start = [&](double at) {
                return LiveGame::Start{.file = disk / "player", .day = at, .level = 60, .activities = Calendar()};
            };
            int points = 0;
            {
                LiveGame live(start(day));
                Play(live);
                points = Get<ActivityStreakRank>().GetPlayerInfo().Value;
            }
            {
                LiveGame live(start(day + 20), believe);
                live.game.Pass(1.1);
                if(isSettled)
                    Get<ActivityStreakRank>().ClaimReward();
                live.Win(3);
                live.game.Pass(1.1);
            }
            LiveGame live(start(day + 20), believe);
            live.game.Pass(1.1);
            // The records were loaded under day 28. As newYear is day number 0.5, adding 7.6 days
            // gives 8.1, a little more than two hours after the first start.
            GameEntry::TimeComponent().CorrectTime(std::int64_t(LiveGame::newYear + (day - 0.4) * TimeComponent::day));
            live.game.Pass(1.1);
            auto &cup = Get<ActivityStreakRank>();
            if(winsFirst)
                live.Win(3);
            else
                cup.AutoPop();
            ASSERT_TRUE(cup.HasJoined());
            // The win under the wrong date must not count for this cup: without a new win, its
            // points are exactly the old ones.
            EXPECT_TRUE(winsFirst ? cup.GetPlayerInfo().Value > points : cup.GetPlayerInfo().Value == points)
                << cup.GetPlayerInfo().Value << " after " << points;
        }
}

// They are collected from one local midnight to the next.
TEST(WrongDate, GoldenGoodsHaveOneDayForTravellersAndWhenSummerTimeBegins)
{
    constexpr double hour = 1. / 24, noon = 10; // UTC
    // Zones are hours ahead of UTC, and end is the next local midnight. One hour ahead, that is
    // noon + 11 hours. After the flight to -5 it moves to noon + 17, so the goods are kept at noon
    // + 11.5. At 9 hours ahead midnight has already passed by then, so they are gone and the next
    // end is noon + 27.
    struct Case
    {
        const char *what;
        double begun;
        int zone, laterZone;
        double later;
        int goods;
        double end;
        bool summerBegins = false; // in the next night
    } cases[] = {
        {"at home", noon, 1, 1, noon + 10.5 * hour, 5, noon + 11 * hour},
        {"flown to the west", noon, 1, -5, noon + 11.5 * hour, 5, noon + 17 * hour},
        {"the day after", noon, 1, -5, noon + 17.5 * hour, 0, noon + 41 * hour},
        {"flown to the east", noon, 1, 9, noon + 11.5 * hour, 0, noon + 27 * hour},
        {"a day of 23 hours", noon + 10.5 * hour, 1, 1, noon + 11.5 * hour, 0, noon + 34 * hour, true},
    };
    for(const Case &one : cases)
    {
        LiveGame live({.day = one.begun, .level = 60}, [&](PlayerGame &game) {
            game.device.zoneOffset = one.zone * TimeComponent::hour;
            // One hour after the midnight that ends day 10, so that the local day from noon + 11
            // hours ends at noon + 34 instead of + 35. In the other cases summer ends at 0, before
            // it begins, and has no effect.
            game.device.summerBegins = std::llround(LiveGame::newYear) + 10 * TimeComponent::day + TimeComponent::hour;
            game.device.summerEnds = one.summerBegins ? game.device.summerBegins + 200 * TimeComponent::day : 0;
        });
        auto &collect = Get<ActivityCollect>();
        collect.AddProgress(5);
        live.game.device.zoneOffset = one.laterZone * TimeComponent::hour;
        live.GoTo(one.later);
        live.game.Pass(1.1);
        EXPECT_EQ(collect.TotalGold, one.goods) << one.what;
        // Turns the time stamp back into a day number, with newYear at 0.5. The tolerance is about
        // 86 seconds.
        EXPECT_NEAR((double(collect.ActivityEndTime) - LiveGame::newYear) / TimeComponent::day + 0.5, one.end, 0.001) << one.what;
    }
}

TEST(WrongDate, GoldenGoodsThatWereBegunWithTheDateAheadCountForOneMoreDay)
{
    const TemporaryFolder disk;
    constexpr int goods = 5;
    // The goods begin on day 20 and still count on day 10, whose date is earlier than theirs. They
    // must then end at the next midnight and not last until day 20.
    for(const double day : {20, 10, 11})
    {
        LiveGame live({.file = disk / "player", .day = day, .level = 60},
                      [](PlayerGame &game) { game.settings.SaveSetting(PlayerSettingEnum::SystemOpenTime, -1); });
        auto &collect = Get<ActivityCollect>();
        if(day == 20)
            collect.AddProgress(goods);
        EXPECT_EQ(collect.TotalGold, day == 11 ? 0 : goods) << day;
        live.game.Pass(1.1);
    }
}

// The days have a dig or a task each.
TEST(WrongDate, APrizeIsPaidOnceIfItsRunGoesOnUnderAnotherDate)
{
    for(const auto &[day, earlier] : {std::pair(42, 14), std::pair(15, 8)})
    {
        const TemporaryFolder disk;
        int due = 0;
        // The first start earns the prizes, the second goes back to the earlier date, and the
        // third returns to the first day.
        for(const int at : {day, earlier, day})
        {
            LiveGame live({.file = disk / "player", .day = double(at), .level = 60, .activities = Calendar()},
                          [](PlayerGame &game) { game.settings.SaveSetting(PlayerSettingEnum::SystemOpenTime, -1); });
            auto &dig = Get<ActivityTreasureHunting>();
            auto &task = Get<ActivityDayOfWeek>();
            live.game.Pass(1.1);
            // A due of 0 marks the first start. It adds the unclaimed prizes to the coins and
            // leaves by continue, so that they remain unclaimed on the disk.
            if(due == 0)
            {
                for(int cell = 0; dig.ActivityCanShow() && cell < int(dig.maps.size()); ++cell)
                    dig.OnClick(cell);
                if(task.ActivityCanShow())
                    task.UpdatePlayerProgress(task.TargetNum);
                due = Coins() + (task.ActivityCanShow() ? task.RewardCoinNum : 0) +
                      (dig.GetBoxNotClaimed() ? DataManager::GetGoldCntByRewardSetId(dig.GetReward(1)->id) : 0);
                // Without a waiting prize, the checks of the later starts would hold for no
                // reason.
                ASSERT_GT(due, Coins()) << day;
                live.game.Pass(1.1);
                continue;
            }
            if(dig.ActivityCanShow())
                EXPECT_EQ(dig.ActivityEndTime, dig.Face().endTime) << "it ends with the period";
            // Both later starts try to claim. The coins must equal due each time, so whichever
            // start pays first, the other must add nothing.
            dig.ClaimBox(1);
            if(task.ActivityCanShow())
                task.ClaimReward();
            EXPECT_EQ(Coins(), due) << day << " at " << at;
            live.game.Pass(1.1);
        }
    }
}
