/*
 * Plays two activities that live on winning streaks: a tower that is climbed one floor per win and
 * has chests on some floors, and a cup in which the player scores against rivals that progress
 * with the clock. A live game is set to a day of the month, wins and losses are played, and a
 * restart is a second live game on the same save file. Settlement, unclaimed rewards and damaged
 * records are checked across such restarts, mainly to see that a reward is paid once and is not
 * lost.
 */
#include "activities/streak_climb/ActivityStreakClimb.h"
#include "activities/streak_rank/ActivityStreakRank.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/Activity_StreakClimbMInfo.h"
#include "data/tables/Activity_StreakRankConfigInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/TimeComponent.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>
#include <numeric>

// Looked up on each call, because the objects belong to the live game of the moment and a test may
// go through several.
static ActivityStreakClimb &Tower() { return GameEntry::DataManager().Get<ActivityStreakClimb>(); }
static ActivityStreakRank &Cup() { return GameEntry::DataManager().Get<ActivityStreakRank>(); }
static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }

// Days of 2026. The tower has chests on floors 2, 5, 9, 14 and 20.
static constexpr int towerDay = 16, afterTower = 19, nextTowerDay = 30, cupDay = 8, afterCup = 12, nextCupDay = 22, afterNextCup = 26;

static LiveGame::Start On(double day, const std::string &file = "", int level = 60)
{
    return {.file = file, .day = day, .level = level, .activities = {ActivityType::ActivityStreakClimb, ActivityType::StreakRank}};
}

struct WithSaveFile : testing::Test
{
    // Must stay above the file, whose path is built from it: members are initialized in the order
    // of their declaration.
    TemporaryFolder folder;
    std::string file = folder / "player";
};
using StreakTower = WithSaveFile;
using StreakCup = WithSaveFile;

TEST_F(StreakTower, GivingUpDropsToTheLastChestFloor)
{
    // The climb starts on floor 1, so 3 wins lead to floor 4 and a loss drops to the chest on 2.
    // Floor 5 has a chest itself and is kept. 25 wins stop at the top, floor 20, from where the
    // fall goes to 1, as it does without check points.
    const struct
    {
        int wins, hasCheckPoint, from, to;
    } cases[] = {{0, 1, 1, 1}, {3, 1, 4, 2}, {4, 1, 5, 5}, {7, 1, 8, 5}, {25, 1, 20, 1}, {7, 0, 8, 1}};
    for(const auto &one : cases)
    {
        LiveGame live(On(towerDay));
        GameEntry::ConfigManager().activity_StreakClimbMainInfo.Change()[2].HasCheckPoint = one.hasCheckPoint;
        for(int win = 0; win < one.wins; ++win)
            live.Win(1);
        EXPECT_EQ(Tower().CurrentProgress, one.from);
        live.game.Lose();
        EXPECT_EQ(Tower().CurrentProgress, one.to);
        // The shown floor stays at the height before the loss, and the window is to open by itself
        // only if there was a real fall, so not for 5 to 5.
        EXPECT_EQ(Tower().ShowingProgress, one.from);
        EXPECT_EQ(Tower().LevelFailedAutoPop, one.to < one.from);
    }
}

TEST_F(StreakTower, TheWinThatUnlocksItDoesNotCount)
{
    LiveGame live(On(towerDay, "", 12));
    // -1 stands for a tower that is still locked at level 12.
    EXPECT_EQ(Tower().GetCurrentProgress(), -1);
    live.Win(1);
    EXPECT_EQ(Tower().GetCurrentProgress(), 1);
    live.Win(1);
    EXPECT_EQ(Tower().GetCurrentProgress(), 2);
}

TEST_F(StreakTower, AReachedChestSurvivesARestartAndTheEndOfThePeriod)
{
    int coins = 0;
    {
        LiveGame live(On(towerDay, file));
        // Four wins lead from floor 1 to 5, past the chests on 2 and 5. The one on 2 is taken, so
        // one waits after the restart.
        Tower().AddStreakCnt(4);
        EXPECT_TRUE(Tower().OpenChestReward(*Tower().GetStreakClimbInfoByLevel(2)));
        EXPECT_FALSE(Tower().OpenChestReward(*Tower().GetStreakClimbInfoByLevel(2)));
    }
    {
        LiveGame live(On(towerDay + 1, file));
        ASSERT_EQ(Tower().GetActivityInfoWithRewardNeedRecieve().size(), 1u);
        EXPECT_TRUE(Tower().CheckNeedReturnToMenu());
        // Now on floor 20 with the chests on 5, 9, 14 and 20 unclaimed. Their coins are added up
        // here, while they can still be listed.
        Tower().AddStreakCnt(15);
        coins = Coins();
        for(const Activity_StreakClimbInfo &chest : Tower().GetActivityInfoWithRewardNeedRecieve())
            coins += GameEntry::ConfigManager().rewardSetInfoDic[chest.RewardSetID].GoldCnt;
        // Makes sure that the chests hold coins at all; otherwise the comparison after the period
        // would prove nothing.
        ASSERT_GT(coins, Coins());
    }
    LiveGame live(On(afterTower, file));
    EXPECT_FALSE(Tower().ActivityCanShow());
    EXPECT_EQ(Coins(), coins);
    // A new period starts over on floor 1 with all five chests unclaimed, and the old ones are not
    // paid again.
    live.GoTo(nextTowerDay);
    live.game.Pass(1.1);
    EXPECT_EQ(Tower().GetCurrentProgress(), 1);
    EXPECT_EQ(Tower().GetSkinType(), 1);
    EXPECT_EQ(Tower().GetListOfRewardNotClaimedLevel().size(), 5u);
    EXPECT_EQ(Coins(), coins);
}

TEST_F(StreakTower, AChestWithoutItsRewardSetWaitsForIt)
{
    LiveGame live(On(towerDay));
    Tower().AddStreakCnt(1);
    auto &sets = GameEntry::ConfigManager().rewardSetInfoDic.Change();
    const int id = Tower().GetStreakClimbInfoByLevel(2)->RewardSetID;
    // A copy, since the entry is removed from the table next and has to be put back. The failed
    // opening in between must not mark the chest as taken.
    const RewardSetInfo set = sets[id];
    sets.Remove(id);
    EXPECT_TRUE(Tower().GetActivityInfoWithRewardNeedRecieve().empty()) << "it would open the tower at every visit";
    EXPECT_FALSE(Tower().OpenChestReward(*Tower().GetStreakClimbInfoByLevel(2)));
    sets[id] = set;
    EXPECT_TRUE(Tower().OpenChestReward(*Tower().GetStreakClimbInfoByLevel(2)));
}

TEST_F(StreakTower, WithoutASeasonItHides)
{
    LiveGame live(On(towerDay));
    GameEntry::ConfigManager().activity_StreakClimbMainInfo.Change() = {};
    // Makes the tower read the emptied table; the win after it must not move the floor.
    Tower().InitActivity();
    live.Win(1);
    EXPECT_FALSE(Tower().ActivityCanShow());
    EXPECT_FALSE(Tower().FallsFromTower());
    EXPECT_EQ(Tower().CurrentProgress, 1);
}

TEST(StreakRecords, DamageIsRepairedOnLoading)
{
    LiveGame live(On(towerDay), [](PlayerGame &game) {
        game.preferences.SetText(
            "ActivityStreakClimb",
            R"({"ActivityEndTime":1768780800,"CurrentProgress":999,"ShowingProgress":-4,"RewardStatusDic":{"77":true}})");
        // The record names player 70 but lists a single player, so it must not count as joined.
        // The tower's floors, 999 and -4, are brought back to 20 and 1.
        game.preferences.SetText("ActivityStreakRank", R"({"OpenActivityTimeStamp":5,"PlayerId":70,"PlayerList":[{"Id":1}]})");
    });
    EXPECT_EQ(Tower().CurrentProgress, 20);
    EXPECT_EQ(Tower().ShowingProgress, 1);
    EXPECT_EQ(Tower().GetMaxLevel(), 20);
    EXPECT_FALSE(Cup().HasJoined());
}

static void Join(LiveGame &live)
{
    // The invitation has to come first, since a win before it does not join. A failed assertion
    // leaves only this function, not the calling test.
    Cup().AutoPop();
    live.Win(1);
    ASSERT_TRUE(Cup().HasJoined());
}

TEST_F(StreakCup, AWinJoinsAfterTheInvitationAndLongerStreaksScoreMore)
{
    LiveGame live(On(cupDay));
    live.Win(1);
    EXPECT_EQ(Cup().GetPlayerRank(), 0);
    EXPECT_TRUE(Cup().AutoPop());
    // Successive wins bring 10, 15, 20, 25, 30 and again 30 points. After a loss the next win
    // brings 10, hence the 140 below.
    for(const int score : {10, 25, 45, 70, 100, 130})
    {
        live.Win(1);
        EXPECT_EQ(Cup().GetPlayerInfo().Value, score);
    }
    EXPECT_TRUE(Cup().LosesStreakOnLeaving());
    live.game.Lose();
    EXPECT_FALSE(Cup().LosesStreakOnLeaving());
    live.Win(1);
    EXPECT_EQ(Cup().TakeButtonProgress().count, 140);
    // Taking the progress uses it up, so the second call returns 0.
    EXPECT_EQ(Cup().TakeButtonProgress().count, 0);
    Cup().SortPlayerList();
    EXPECT_EQ(Cup().GetPlayerRank(), 1);
    live.GoTo(cupDay + 1);
    EXPECT_FALSE(Cup().AutoPop());
}

static int AllPoints()
{
    return std::accumulate(Cup().PlayerList.begin(), Cup().PlayerList.end(), 0, [](int sum, const auto &one) { return sum + one.Value; });
}

TEST_F(StreakCup, RivalsPlayWhileTheGameIsClosedButGainNothingFromRestarts)
{
    int points = 0;
    {
        LiveGame live(On(cupDay, file));
        Join(live);
        points = AllPoints();
    }
    {
        LiveGame live(On(cupDay + 1, file));
        // A round takes 5 minutes: 288 in a day, plus the one begun on joining.
        EXPECT_NEAR(Cup().RandomizedCount, 289, 1);
        // Four rivals play per round, so 288 * 4 / 2 is 576 wins, at about 14.7 points each
        // roughly 8467. The tolerance covers chance.
        EXPECT_NEAR(AllPoints() - points, 288 * 4 / 2 * 14.7, 2000) << "half of their levels are wins";
        EXPECT_EQ(Cup().GetPlayerInfo().Value, 10);
        points = AllPoints();
    }
    LiveGame live(On(cupDay + 1, file));
    EXPECT_EQ(AllPoints(), points);
}

TEST_F(StreakCup, EachPickedRivalFinishesWhenDueAlsoAfterARestart)
{
    // Holds copies, because the first game and its list are gone when the due times are compared.
    // A time of 0 marks a rival that is not playing.
    std::vector<ActivityStreakRankPlayer> playing;
    {
        LiveGame live(On(cupDay, file));
        Join(live);
        std::ranges::copy_if(Cup().PlayerList, std::back_inserter(playing), [](const auto &one) { return one.UpdateTimeStamp != 0; });
    }
    ASSERT_EQ(playing.size(), 4u);
    LiveGame live(On(cupDay, file));
    // 29 steps of 10 seconds are 290, just short of the next round at 300. The 12 seconds after
    // the loop cross it, and the count becomes 2.
    for(int step = 0; step < 29; ++step)
    {
        live.game.Pass(10);
        Cup().CheckInfo();
        for(const ActivityStreakRankPlayer &rival : playing)
            EXPECT_EQ(Cup().PlayerList[std::size_t(rival.Id - 1)].UpdateTimeStamp == 0, rival.UpdateTimeStamp < TimeComponent::Ts());
    }
    EXPECT_EQ(Cup().RandomizedCount, 1);
    live.game.Pass(12);
    EXPECT_EQ(Cup().RandomizedCount, 2);
}

TEST_F(StreakCup, Rank30IsPaidOnceAndRank31IsNot)
{
    for(const int rank : {30, 31})
    {
        const std::string save = file + ToText(rank);
        int prize = 0;
        {
            LiveGame live(On(cupDay, save));
            Join(live);
            int place = 0;
            // The first rank - 1 rivals get more than the player and the rest 0. For 30 that puts
            // 29 ahead. The player does not advance the counter.
            for(ActivityStreakRankPlayer &one : Cup().PlayerList)
                one.Value = one.Id == Cup().PlayerId ? 50'000 : ++place < rank ? 100'000 : 0;
            live.GoTo(afterCup);
            live.game.Pass(1.1);
            prize = Cup().FinishRewardId;
            EXPECT_EQ(prize != 0, rank == 30);
            const int points = AllPoints();
            live.game.Pass(5);
            live.Win(1);
            EXPECT_EQ(AllPoints(), points) << "it is settled once";
            if(prize)
            {
                auto &sets = GameEntry::ConfigManager().rewardSetInfoDic.Change();
                const RewardSetInfo set = sets[prize];
                sets.Remove(prize);
                EXPECT_FALSE(Cup().AutoPop());
                EXPECT_EQ(Cup().ClaimReward(), 0) << "it waits for its reward set";
                sets[prize] = set;
            }
        }
        // The prize was left unclaimed, so it has to survive both the restart and the start of the
        // next period's dates.
        LiveGame live(On(nextCupDay, save));
        live.game.Pass(2.2);
        const int coins = Coins();
        EXPECT_EQ(Cup().AutoPop(), prize != 0);
        EXPECT_EQ(Cup().ClaimReward(), prize);
        EXPECT_EQ(Cup().ClaimReward(), 0);
        EXPECT_EQ(Coins() - coins, prize ? GameEntry::ConfigManager().rewardSetInfoDic[prize].GoldCnt : 0);
        live.game.Pass(2.2);
        EXPECT_EQ(Cup().GetPlayerRank(), 0) << "the next period is open";
        live.Win(1);
        EXPECT_TRUE(Cup().HasJoined());
    }
}

TEST_F(StreakCup, PlayedToItsEndWithTheDateAheadGoesOnWhenItComesAndIsPaidOnce)
{
    const auto believe = [](PlayerGame &game) { game.settings.SaveSetting(PlayerSettingEnum::SystemOpenTime, -1); }; // the device's date
    const auto playToTheEnd = [](LiveGame &live) {
        Cup().PlayerList[std::size_t(Cup().PlayerId - 1)].Value = 1'000'000;
        live.GoTo(afterNextCup);
    };
    // Whether the prize is claimed while the date is ahead or only when the cup is played out
    // again, the two chances together must pay once.
    for(const bool claimsEarly : {false, true})
    {
        const std::string save = file + ToText(int(claimsEarly));
        int prizes = 0;
        {
            LiveGame live(On(nextCupDay, save), believe);
            Join(live);
            playToTheEnd(live);
            EXPECT_TRUE(Cup().IsPrizeDue());
            if(claimsEarly)
                prizes += Cup().ClaimReward() != 0;
            live.game.Pass(1.1);
        }
        {
            // The date is set back to before the cup; this launch must not discard the progress
            // made in it.
            LiveGame live(On(cupDay, save), believe);
            live.game.Pass(1.1);
        }
        LiveGame live(On(nextCupDay, save), believe);
        live.game.Pass(1.1);
        ASSERT_TRUE(Cup().HasJoined());
        EXPECT_EQ(Cup().FinishRewardId, 0) << "it has just begun";
        live.Win(1);
        // More than the million set earlier shows that the same cup goes on and the win was added
        // to it.
        EXPECT_GT(Cup().GetPlayerInfo().Value, 1'000'000);
        playToTheEnd(live);
        prizes += Cup().ClaimReward() != 0;
        EXPECT_EQ(prizes, 1) << claimsEarly;
    }
}
