/*
 * Tests how stars and golden goods fill chests, and that a filled chest pays its coins once.
 * Winning a level raises the counts in RewardGetData; Take moves such a count into its activity,
 * which goes from chest to chest, pays the filled ones into the wallet and lists them in
 * unopenedChests. PutCoins gives the first chests known amounts, so the wallet, which starts at
 * 100, tells which of them were paid. Tests that restart the game let several LiveGame objects use
 * one file in turn, each destroyed before the next is built.
 */
#include "activities/chests/ActivityCollect.h"
#include "activities/chests/ActivityLoopChest.h"
#include "activities/core/ActivityManager.h"
#include "activities/sign_in/ActivitySignIn.h"
#include "data/player/GameConfigData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/Activity_StarChestInfo.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/RewardSetInfo.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>

// Chests that hold 10 coins, and twice as many each time.
static void PutCoins(PlayerGame &game)
{
    // Both calls of fill share this amount, so it runs on from one table to the other: star chests
    // 1 to 3 hold 10, 20 and 40 coins, collect chests 1 to 3 hold 80, 160 and 320. Each amount
    // exceeds the sum of those before it, so a gain names the chests that were paid; 90 can only
    // be 10 + 80.
    int coins = 10;
    const auto fill = [&](auto &rows, int last) {
        for(auto &[id, row] : rows)
            if(id <= last)
            {
                RewardSetInfo reward;
                // The id derives from the coins and is therefore as unique as they are: 10 coins
                // give set 90010, 320 give 90320.
                reward.id = row.RewardSetID = 90'000 + coins; // chests of the table may share one
                reward.GoldCnt = coins;
                game.config.rewardSetInfoDic.Change()[reward.id] = reward;
                coins *= 2;
            }
    };
    fill(game.config.activity_StarChestInoDic.Change(), 3);
    fill(game.config.activity_CollectInfoDic.Change(), 3);
}

TEST(StarChest, OneAdditionFillsSeveralAndKeepsTheRest)
{
    LiveGame live({.level = 10}, PutCoins);
    auto &chest = live.game.data.Get<ActivityStarChest>();
    // The first chest takes 200 stars and the second 700, which leaves 5 for the third.
    live.Win(200 + 700 + 5);
    EXPECT_EQ(live.game.wallet.GoldCnt, 100) << "only the home screen counts them";
    // Take returns the whole count that it fetched, not what is left over. The second call below
    // finds nothing and must pay nothing.
    EXPECT_EQ(chest.Take(&RewardGetData::StarChestCnt), 905);
    EXPECT_EQ(chest.unopenedChests, (std::vector{1, 2}));
    EXPECT_EQ(live.game.wallet.GoldCnt, 130);
    EXPECT_EQ(chest.CurrentChestID, 3);
    EXPECT_EQ(chest.CurrentProgress, 5);
    EXPECT_EQ(chest.Take(&RewardGetData::StarChestCnt), 0);
    EXPECT_EQ(live.game.wallet.GoldCnt, 130);
}

TEST(StarChest, OnlyThoseAreToldAsFullThatWerePaidWhenTheFirstRaisesTheTargets)
{
    LiveGame live({.level = 10}, PutCoins);
    live.game.data.GameConfigData.StarChestAddTarget = 5;
    auto &chest = live.game.data.Get<ActivityStarChest>();
    // Chest 1 takes 200 and leaves 702. That would fill chest 2 at its plain target of 700 but not
    // at the raised one of 705, so the wallet gains 10 and not 30.
    live.Win(200 + 700 + 2);
    chest.Take(&RewardGetData::StarChestCnt);
    EXPECT_EQ(chest.unopenedChests.size(), 1u);
    EXPECT_EQ(live.game.wallet.GoldCnt, 110);
    EXPECT_EQ(chest.GetMaxCntByID(1), 200) << "never the first";
    EXPECT_EQ(chest.GetMaxCntByID(2), 705);
    // The total spans the chests: 200 in the filled one and 702 in the current one.
    EXPECT_EQ(chest.GetTotalStar(), 902);
}

TEST(StarChest, OneThatTheTableLacksBecomesTheStartOfTheRoundAtTheNextStart)
{
    TemporaryFolder disk;
    {
        LiveGame live({.file = disk / "player", .level = 10});
        live.game.data.Get<ActivityStarChest>().SetCurrentProgress(5000, 7);
        // Progress reaches the disk with a frame; without it the next start would know nothing of
        // chest 5000.
        live.game.Frame();
    }
    LiveGame live({.file = disk / "player"});
    const auto &chest = live.game.data.Get<ActivityStarChest>();
    // The 7 stars are kept and just the unknown id is replaced.
    EXPECT_EQ(std::pair(chest.ShowingChestID, chest.ShowingProgress), std::pair(100, 7));
}

TEST(StarChest, GoesRoundAfterTheLastOne)
{
    LiveGame live({.level = 10});
    auto &chest = live.game.data.Get<ActivityStarChest>();
    // The row count serves as the highest id, which holds as long as the ids run from 1 without
    // gaps.
    const int last = int(live.game.config.activity_StarChestInoDic->Size());
    EXPECT_EQ(chest.GetNextAvailID(last), 100);
    EXPECT_EQ(chest.GetRewardIDByID(last + 1), chest.GetRewardIDByID(100)) << "as screens count on";
}

TEST(StarChest, TheLevelThatOpensItCountsForNothing)
{
    LiveGame live({.level = 3});
    // These 20 stars belong to the win that opens the activity and are dropped; the same number
    // counts from the next win on.
    live.Win(20);
    EXPECT_EQ(live.game.data.RewardGetData.StarChestCnt, 0);
    live.Win(20);
    EXPECT_EQ(live.game.data.RewardGetData.StarChestCnt, 20);
}

// A level is won, the home screen counts the stars and the golden goods; the game ends without warning in some frame of it and goes on
// later.
TEST(Chests, PayOnceWhereverTheGameIsKilled)
{
    // With 0 the game ends before the win, with 1 to 5 right after the work of that step but
    // before its frame. There are five steps, one win and twice two takes, so with 6 and 7
    // everything is written.
    for(int killed = 0; killed < 8; ++killed)
    {
        TemporaryFolder disk;
        int frame = 0;
        const auto play = [&](int until) {
            LiveGame live({.file = disk / "player", .level = 20}, PutCoins);
            const auto step = [&](auto work) {
                if(frame >= until)
                    return;
                work();
                // The run with 100 stands for a game that is not killed, so each of its steps is
                // followed by a frame.
                if(++frame < until || until > 8) // the last one never reaches the disk
                    live.game.Frame();
            };
            // 210 stars fill the 200 of star chest 1, and the goods exceed collect chest 1 by one,
            // so one chest of each kind falls due.
            GameWinData win;
            win.starCount = 210;
            win.goldCollect = live.game.data.Get<ActivityCollect>().GetMaxCntByID(1) + 1;
            // The level index loaded from the disk tells whether the win was saved. If it was
            // lost, the level is won again; if it was saved, firing once more would bring the
            // stars twice.
            if(live.game.level.levelIndex == 20)
                step([&] { live.game.events.FireNow(LevelCompleteEventArg{win}); });
            for(int again = 0; again < 2; ++again) // the queue of the home screen may start anew at any time
            {
                step([&] { live.game.data.Get<ActivityCollect>().Take(&RewardGetData::CollectActivityCnt); });
                step([&] { live.game.data.Get<ActivityStarChest>().Take(&RewardGetData::StarChestCnt); });
            }
            return live.game.wallet.GoldCnt;
        };
        play(killed);
        frame = 0;
        EXPECT_EQ(play(100), 100 + 10 + 80) << "killed in frame " << killed;
    }
}

// An update may leave nothing but the header of a table, and be taken back.
TEST(Chests, TablesThatAreEmptyForOneStartSetNobodyBack)
{
    // A new player meets the empty tables at the very first start; the other one has progress to
    // lose.
    for(const bool isNew : {false, true})
    {
        TemporaryFolder disk;
        const auto empty = [](PlayerGame &game) {
            game.config.files.updated = [](const std::string &name) {
                const bool isEmpty =
                    name.find("ChestInfo") != name.npos || name.find("CollectInfo") != name.npos || name.find("SignInInfo") != name.npos;
                return isEmpty ? std::optional(EncryptUtils::AESEncrypt(R"({"data":[]})")) : std::nullopt;
            };
        };
        // The closing frame writes what play has changed, so each start goes on from the one
        // before. A nullptr for prepare means a start with the usual tables.
        const auto start = [&](const std::function<void(PlayerGame &)> &prepare, const auto &play) {
            LiveGame live({.file = disk / "player", .level = 20}, prepare);
            const DataManager &data = live.game.data;
            play(data.Get<ActivityStarChest>(), data.Get<ActivityLevelChest>(), data.Get<ActivityCollect>(), data.Get<ActivitySignIn>());
            live.game.Frame();
        };
        if(!isNew)
            start(nullptr, [](auto &stars, auto &levels, auto &goods, auto &gifts) {
                stars.SetCurrentProgress(8, 30);
                levels.SetCurrentProgress(9, 1);
                goods.SetCurrentProgress(2, 1);
                // 6 + 3 * 7 = 27 steps, at seven to a group, end as progress 6 in group 4, the
                // pair that is checked last.
                gifts.AddCurrentProgress(6);
                for(int week = 1; week < 4; ++week)
                    gifts.AddCurrentProgress(7);
            });
        start(empty, [](auto &stars, auto &levels, auto &goods, auto &gifts) {
            EXPECT_FALSE(stars.ActivityCanShow() || levels.ActivityCanShow() || goods.ActivityCanShow() || gifts.ActivityCanShow());
        });
        start(nullptr, [isNew](auto &stars, auto &levels, auto &goods, auto &gifts) {
            EXPECT_TRUE(stars.ActivityCanShow() && goods.ActivityCanShow() && gifts.ActivityCanShow());
            // A table without rows has no chest left to fill, which must not be remembered as
            // having completed them all.
            EXPECT_FALSE(levels.ActivityComplete);
            EXPECT_EQ(std::pair(stars.CurrentChestID, stars.CurrentProgress), isNew ? std::pair(1, 0) : std::pair(8, 30));
            EXPECT_EQ(std::pair(levels.CurrentChestID, levels.CurrentProgress), isNew ? std::pair(1, 0) : std::pair(9, 1));
            EXPECT_EQ(std::pair(goods.CurrentChestID, goods.CurrentProgress), isNew ? std::pair(1, 0) : std::pair(2, 1));
            EXPECT_EQ(std::pair(gifts.CurrentGroup, gifts.CurrentProgress), isNew ? std::pair(1, 0) : std::pair(4, 6));
        });
    }
}

TEST(Collect, EachDayBeginsAnew)
{
    LiveGame live({.level = 20}, PutCoins);
    auto &collect = live.game.data.Get<ActivityCollect>();
    live.Win(0, collect.GetMaxCntByID(1) + 2);
    collect.Take(&RewardGetData::CollectActivityCnt);
    EXPECT_EQ(collect.CurrentChestID, 2);
    EXPECT_EQ(collect.CurrentProgress, 2);
    // This good is still untaken when the day changes. It fills no chest, so it lapses.
    live.Win(0, 1);
    live.GoTo(11);
    EXPECT_EQ(collect.CurrentChestID, 1);
    EXPECT_EQ(collect.CurrentProgress, 0);
    EXPECT_EQ(live.game.data.RewardGetData.CollectActivityCnt, 0) << "belonged to yesterday";

    // Enough to fill every chest. As no other follows the last one, its progress stops at the
    // target, the surplus is dropped and later wins no longer raise the count.
    live.Win(0, 10000);
    collect.Take(&RewardGetData::CollectActivityCnt);
    EXPECT_TRUE(collect.ActivityComplete);
    EXPECT_EQ(collect.CurrentProgress, collect.GetMaxCntByID(collect.CurrentChestID)) << "the last one stays full";
    live.Win(0, 5);
    EXPECT_EQ(live.game.data.RewardGetData.CollectActivityCnt, 0);
}

// In the evening, a player wins goods for two chests and does not come home.
TEST(Collect, WhatWasFoundBeforeMidnightIsPaidOnce)
{
    // A whole day number means noon UTC, so 10.5 is the midnight that ends day 10.
    constexpr double midnight = 10.5, hour = 1. / 24;
    struct Sitting
    {
        // The game starts at begin and runs until end; equal values close it again at once.
        double begin, end;
        int mark = 1; // in the table
    };
    // Each case is another way across midnight. Over all its sittings the goods must be paid
    // exactly once, even if the table's mark changes or the date jumps ahead to day 20 and back.
    const struct
    {
        const char *what;
        std::vector<Sitting> sittings;
    } cases[] = {
        {"the game stays open", {{midnight - hour, midnight + hour}}},
        {"it is closed over midnight", {{midnight - hour, midnight - hour}, {midnight + hour, midnight + hour}}},
        {"the table begins the goods anew", {{midnight - 2 * hour, midnight - 2 * hour}, {midnight - hour, midnight + hour, 2}}},
        {"the date is ahead for one start",
         {{midnight - 3 * hour, midnight - 3 * hour},
          {20, 20},
          {midnight - 2 * hour, midnight - hour},
          {midnight + hour, midnight + hour}}},
        {"the date was ahead", {{20, 20}, {midnight - hour, midnight + hour}, {20, 20}}},
    };
    for(const auto &[what, sittings] : cases)
    {
        TemporaryFolder disk;
        std::vector<int> chests;
        int coins = 0;
        for(const Sitting &sitting : sittings)
        {
            LiveGame live({.file = disk / "player", .day = sitting.begin, .level = 20}, [&](PlayerGame &game) {
                PutCoins(game);
                game.config.activity_CollectInfoDic.Change()[1].OverwriteFlag = sitting.mark;
                game.settings.SaveSetting(PlayerSettingEnum::SystemOpenTime, -1); // the device's date counts
            });
            const auto &collect = live.game.data.Get<ActivityCollect>();
            // Just the first sitting wins anything: enough for two chests and one good more.
            // Comparing addresses works because the loop refers to the elements instead of copying
            // them.
            if(&sitting == &sittings[0])
                live.Win(0, collect.GetMaxCntByID(1) + collect.GetMaxCntByID(2) + 1);
            live.GoTo(sitting.end);
            // Gathers the chests of all sittings, so that one opened twice would also appear
            // twice.
            std::ranges::copy(collect.unopenedChests, std::back_inserter(chests));
            coins = live.game.wallet.GoldCnt;
        }
        EXPECT_EQ(chests, (std::vector{1, 2})) << what;
        EXPECT_EQ(coins, 100 + 80 + 160) << what;
    }
}

TEST(Collect, ALoginThatReplacesTheDataBringsBackCoinsAndGoodsTogether)
{
    LiveGame live({.level = 20}, PutCoins);
    auto &collect = live.game.data.Get<ActivityCollect>();
    live.Win(0, collect.GetMaxCntByID(1));
    // This text holds 100 coins together with unpaid goods for chest 1. Each midnight pays 80 for
    // them, then the login puts the text back, so coins fall to 100 and the goods return to be
    // paid at the next midnight. If the goods stayed away, day 12 would end at 100.
    const std::string evening = live.game.user.Saved.ToJson();
    for(const double day : {11, 12})
    {
        live.GoTo(day);
        EXPECT_EQ(live.game.wallet.GoldCnt, 100 + 80);
        live.game.user.Saved.Take(40, evening);
        EXPECT_EQ(live.game.wallet.GoldCnt, 100);
    }
}

TEST(Collect, ANewMarkInTheTableBeginsItAnewWithinTheDay)
{
    TemporaryFolder disk;
    // The expected chest is the one found before the win. The first start fills chest 1, the
    // second has the same mark and finds chest 2, and the third, with mark 2 on the same day, is
    // back at chest 1.
    for(const auto &[mark, chest] : {std::pair{1, 1}, {1, 2}, {2, 1}})
    {
        const int flag = mark;
        LiveGame live({.file = disk / "player", .level = 20},
                      [flag](PlayerGame &game) { game.config.activity_CollectInfoDic.Change()[1].OverwriteFlag = flag; });
        auto &collect = live.game.data.Get<ActivityCollect>();
        EXPECT_EQ(collect.CurrentChestID, chest);
        live.game.Frame();
        live.Win(0, collect.GetMaxCntByID(1));
        collect.Take(&RewardGetData::CollectActivityCnt);
        live.game.Frame();
    }
}

TEST(Collect, WhatAnUpdateMakesTooMuchForOneChestCountsForTheNext)
{
    for(const int found : {0, 1})
    {
        LiveGame live({.level = 20}, [](PlayerGame &game) {
            // The record is placed before the start reads it, and its end time lies far ahead so
            // that its day is not over. Its 6 goods meet new targets of 4 and 5: chest 1 opens and
            // hands 6 - 4 = 2 on to chest 2.
            game.preferences.SetText("ActivityCollect",
                                     R"({"CurrentChestID":1,"CurrentProgress":6,"ActivityEndTime":99999999999,"OverwriteFlag":1})");
            PutCoins(game);
            auto &chests = game.config.activity_CollectInfoDic.Change();
            chests[1].CollectCnt = 4;
            chests[2].CollectCnt = 5;
        });
        auto &collect = live.game.data.Get<ActivityCollect>();
        EXPECT_EQ(collect.ShowingProgress, 4) << "full";
        live.Win(0, found);
        // Even when nothing was found and Take returns 0, the first return has to open the full
        // chest; the second must not open it again.
        for(int returns = 0; returns < 2; ++returns)
            EXPECT_EQ(collect.Take(&RewardGetData::CollectActivityCnt), returns ? 0 : found);
        EXPECT_EQ(std::pair(collect.CurrentChestID, collect.CurrentProgress), std::pair(2, 2 + found));
        EXPECT_EQ(collect.unopenedChests, std::vector{1});
        EXPECT_EQ(live.game.wallet.GoldCnt, 100 + 80);
    }
}

TEST(Collect, ADamagedRecordIsRepairedAtTheStart)
{
    LiveGame live({.level = 20}, [](PlayerGame &game) {
        // Negative numbers become 0. The shown chest 99 falls back to the current chest 2 with
        // that chest's progress, so the stored 5 is given up.
        game.preferences.SetText("ActivityCollect", R"({"CurrentChestID":2,"CurrentProgress":-7,"ShowingChestID":99,"ShowingProgress":5,)"
                                                    R"("ActivityEndTime":99999999999,"TotalGold":-1,"OverwriteFlag":1})");
    });
    const auto &collect = live.game.data.Get<ActivityCollect>();
    EXPECT_TRUE(collect.ActivityCanShow());
    EXPECT_EQ(std::pair(collect.ShowingChestID, collect.ShowingProgress), std::pair(2, 0));
    EXPECT_EQ(collect.TotalGold, 0);
}
