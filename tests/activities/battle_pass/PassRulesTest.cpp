/*
 * Checks the rules of the pass without touching its windows: keys and levels, claims, purchases,
 * and the settlement of a season that is over. Tests add keys straight to Pass(), move the clock
 * with SkipTo or a restart, and call the steps of the settlement themselves, AddUnclaimedReward
 * before CheckEndPeriod. The expected coins are added up before the settlement, from the present
 * balance and the reward table, so a prize that is lost or paid twice shows as a difference.
 */
#include "activities/core/ActivityManager.h"
#include "data/config/ConfigManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_BPLvlInfo.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "tests/activities/battle_pass/PassTest.h"
#include "ui/screens/home/PopupQueue.h"

using PassRules = PassTest;
using enum PassSide;

// The keys of a win gather in BattlePassCnt, apart from the season's progress. The count is
// cleared first so that the result is this win's alone, and read right after FireNow, which must
// have run the handlers by then.
template <class Event> static int KeysFrom(const Event &win)
{
    RewardGetData &earned = GameEntry::DataManager().RewardGetData;
    earned.Set(&RewardGetData::BattlePassCnt, 0);
    GameEntry::Event().FireNow(win);
    return earned.BattlePassCnt;
}

TEST_F(PassRules, KeysClimbTheLevelsThenFillTheVaultUpToItsCap)
{
    const auto &season = Pass().Data();
    EXPECT_EQ(season.CurrentChestID, 1);
    EXPECT_EQ(KeysFrom(LevelCompleteEventArg{{.levelHard = 2}}), Pass().BattlePassValue().at(2));
    EXPECT_EQ(KeysFrom(DungeonLevelCompleteEventArg{}), GameEntry::DataManager().GameConfigData.DungeonAddBattlePassNum);
    Pass().AddProgress(KeysToReach(4) + 2);
    EXPECT_EQ(std::pair(season.CurrentChestID, season.CurrentProgress), std::pair(4, 2));

    const int last = Pass().GetFinalRewardRowIndex();
    // Past the last level, one filling of the bar puts 50 coins into the vault. Two fillings and
    // one key give 100 coins and a progress of 1.
    Pass().AddProgress(KeysToReach(last) + 2 * Pass().GetMaxCntByID(last) + 1);
    EXPECT_EQ(std::pair(season.CurTotalCoinCnt, season.CurrentProgress), std::pair(100, 1));
    EXPECT_EQ(KeysFrom(DungeonLevelCompleteEventArg{}), 0);

    // The progress already holds 1, so a plain sum with the largest int would overflow. The vault
    // must stop at 3000, which is 60 fillings.
    Pass().AddProgress(std::numeric_limits<int>::max());
    EXPECT_EQ(season.CurTotalCoinCnt, 3000);
    EXPECT_EQ(KeysFrom(LevelCompleteEventArg{}), 0);
}

TEST_F(PassRules, OnlyAReachedUnlockedRewardIsPaidAndOnlyOnce)
{
    const int before = Coins();
    EXPECT_FALSE(Pass().SetHasGetReward(1, Free));
    EXPECT_FALSE(Pass().SetHasGetReward(-1, Free));
    EXPECT_FALSE(Pass().SetHasGetReward(0, Vip));
    EXPECT_TRUE(Pass().SetHasGetReward(0, Free));
    EXPECT_FALSE(Pass().SetHasGetReward(0, Free));

    // Levels 0, 1 and 2 are now passed and 0 Free is taken, which leaves two. The purchase pays 0
    // Vip at once, so the first entry becomes 11, both sides taken, and it opens 1 and 2 on the
    // Vip side: four.
    Pass().AddProgress(KeysToReach(3));
    EXPECT_EQ(Pass().GetCanClaimCnt(), 2);
    Pass().PurchaseBattlePassVip();
    EXPECT_EQ(Pass().Data().RewardGetList[0], 11);
    EXPECT_EQ(Pass().GetCanClaimCnt(), 4);
    EXPECT_EQ(Coins() - before, CoinsOfLevels(0, 0, Free) + CoinsOfLevels(0, 0, Vip));
}

TEST_F(PassRules, ARewardWithoutItsSetWaitsForIt)
{
    auto &levels = GameEntry::ConfigManager().activity_BattlePassLevelInfoDic.Change();
    auto &first = levels[Pass().GetCurLevelInfoByChestId(0)->id];
    // Points the level at a set id that is expected to have no entry. The refused claim must not
    // mark the reward as taken, or the claim after the old id is back would fail.
    const int set = std::exchange(first.NormalRewardSetID, 99'999);
    EXPECT_FALSE(Pass().SetHasGetReward(0, Free));
    EXPECT_EQ(Pass().GetCanClaimCnt(), 0);
    first.NormalRewardSetID = set;
    EXPECT_TRUE(Pass().SetHasGetReward(0, Free));
}

TEST_F(PassRules, AKillAtEachStepOfTheSettlementLosesNothingAndPaysNothingTwice)
{
    Pass().PurchaseBattlePassVip();
    const int last = Pass().GetFinalRewardRowIndex();
    Pass().AddProgress(KeysToReach(last));
    GameEntry::DataManager().RewardGetData.Set(&RewardGetData::BattlePassCnt, Pass().GetMaxCntByID(last)); // not yet brought home
    // The purchase has already paid level 0 of the Vip side, so that sum starts at 1. The 50 are
    // one filling of the vault, from keys that still wait in BattlePassCnt.
    const int due = Coins() + 50 + CoinsOfLevels(0, last - 1, Free) + CoinsOfLevels(1, last - 1, Vip);
    SkipTo(Noon(2026, 2, 1));
    EXPECT_FALSE(Pass().SetHasGetReward(1, Free));

    // The first round is cut off after the chest, the second after the unclaimed rewards.
    // GainFinalReward returns 50 both times, but the balance may grow by it once.
    for(int step = 0; step < 2; ++step)
    {
        ASSERT_TRUE(Restart());
        ASSERT_TRUE(WaitFor([&] { return Shows(end); }));
        EXPECT_EQ(Pass().GainFinalReward(), 50) << "the chest is shown again, but not paid again";
        if(step == 1)
            Pass().AddUnclaimedReward();
        game.Pass(0.1);
    }
    ASSERT_TRUE(Restart());
    EXPECT_TRUE(WaitFor([&] { return Pass().ActivityCanOpen(); }));
    EXPECT_EQ(Coins(), due);
    EXPECT_FALSE(Pass().HasBuyVip());
}

namespace
{
struct PassInJune : PassTest, testing::WithParamInterface<int>
{
    static constexpr double day = 86400;
    const double june = Noon(2027, 6, 5);

    // The date is written out again because the base is constructed before the member june has a
    // value.
    PassInJune() : PassTest(12, Noon(2027, 6, 5)) {}
    void StartAt(double utc)
    {
        RelaunchAt(utc);
        PopupQueue::skippedSteps.insert(PopupOrder::ReturningPlayer); // its gift would change the coins
        ASSERT_TRUE(game.Start());
        game.Pass(0.2);
        // Settles without windows: the vault, the unclaimed rewards, then the change of season.
        // The calls are made after every start, so they must leave a season that still runs open.
        Pass().GainFinalReward(); // of a season that is over
        Pass().AddUnclaimedReward();
        Pass().CheckEndPeriod();
        game.Pass(0.1);
    }
};
}

TEST_P(PassInJune, GoesOnAfterAStartWithAWrongDateAndPaysNothingTwice)
{
    Pass().PurchaseBattlePassVip();
    Pass().AddProgress(KeysToReach(9) + 1);
    EXPECT_TRUE(Pass().SetHasGetReward(0, Free) && Pass().SetHasGetReward(3, Vip));
    // Level 0 is paid on both sides by now, so the sums run from 1 to 8, and 3 Vip, claimed above,
    // is taken out again.
    const int due = Coins() + CoinsOfLevels(1, 8, Free) + CoinsOfLevels(1, 8, Vip) - CoinsOfLevels(3, 3, Vip);
    game.Pass(0.1);

    StartAt(june + GetParam() * day);
    const bool isEarlier = GetParam() < 0; // then the season that the wrong date has opened has the pass, too
    EXPECT_EQ(Pass().HasBuyVip(), isEarlier);
    // The season opened under the wrong date is settled in turn on the way back and pays its own
    // level 0.
    const int firstPrize = CoinsOfLevels(0, 0, Free) + (isEarlier ? CoinsOfLevels(0, 0, Vip) : 0);
    StartAt(june + 0.5 * day);
    EXPECT_TRUE(Pass().HasBuyVip());
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hpMax, 8);
    EXPECT_EQ(std::pair(Pass().Data().CurrentChestID, Pass().Data().CurrentProgress), std::pair(9, 1));
    EXPECT_EQ(Pass().GetCanClaimCnt(), 0) << "the early end has paid them";
    EXPECT_EQ(Coins(), due + firstPrize);
}
// Days from June 5th: 9 back is in May, 40 back in April, 400 back in the year before, and 27
// ahead in July.
INSTANTIATE_TEST_SUITE_P(Days, PassInJune, testing::Values(-9, -40, -400, 27));

// TEST_F works with this fixture because neither the test nor StartAt calls GetParam. The pass is
// bought on day 27, in July, and must hold in June (days 1 and 2) and in July (day 28), but not in
// May or August.
TEST_F(PassInJune, APassThatWasBoughtWithTheDateAheadCountsNowAndOnlyOnceMore)
{
    const auto expectAt = [&](int days, bool hasPass) {
        StartAt(june + days * day);
        EXPECT_TRUE(Pass().ActivityCanOpen()) << days;
        EXPECT_EQ(Pass().HasBuyVip(), hasPass) << days;
        EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hpMax, hasPass ? 8 : 5) << days;
    };
    Pass().AddProgress(KeysToReach(9));
    expectAt(27, false);
    Pass().PurchaseBattlePassVip();
    expectAt(1, true);
    EXPECT_EQ(Pass().Data().CurrentChestID, 9);
    expectAt(28, true);
    expectAt(2, true);
    expectAt(-30, false);
    expectAt(60, false);
}

TEST_F(PassRules, ASettlementThatTheRightDateCutsOffIsNotPaidAgain)
{
    Pass().AddProgress(KeysToReach(4));
    // Levels 0 to 3 are settled in December and level 4 in February. Paying the first four again
    // would push the balance above this sum.
    const int due = Coins() + CoinsOfLevels(0, 4, Free);
    game.Pass(0.1);
    ASSERT_TRUE(RestartAt(Noon(2025, 12, 1))); // without any season
    Pass().AddUnclaimedReward();
    game.Pass(0.1);

    ASSERT_TRUE(RestartAt(Noon(2026, 1, 11)));
    ASSERT_TRUE(WaitFor([&] { return Pass().ActivityCanOpen(); }));
    EXPECT_EQ(Pass().GetCanClaimCnt(), 0);
    Pass().AddProgress(KeysToReach(5));
    SkipTo(Noon(2026, 2, 1));
    Pass().AddUnclaimedReward();
    EXPECT_EQ(Coins(), due);
}

TEST_F(PassRules, APurchaseThatArrivesAfterTheEndGoesToTheNextSeason)
{
    SkipTo(Noon(2026, 2, 1));
    // The season is over but not settled, so the purchase has to wait. It takes effect when
    // CheckEndPeriod opens the next season.
    Pass().PurchaseBattlePassVip();
    EXPECT_FALSE(Pass().HasBuyVip());
    Pass().AddUnclaimedReward();
    Pass().CheckEndPeriod();
    EXPECT_TRUE(Pass().ActivityCanOpen());
    EXPECT_TRUE(Pass().HasBuyVip());
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hpMax, 8);
}

TEST_F(PassRules, MoreTimeForASeasonIsForThePaidPassToo)
{
    // Noon less twelve hours: the season ends at the midnight that begins February 1st. The lives
    // of the pass must move by the same two days as the season.
    const double end = Noon(2026, 2, 1) - 43200;
    const auto expectMore = [&](const char *when) {
        const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
        EXPECT_TRUE(Pass().ActivityCanOpen() && Pass().HasBuyVip()) << when;
        EXPECT_NEAR(double(Pass().GetActivityEndTime()), end + 2 * 86400, 2) << when;
        EXPECT_NEAR(double(lives.VipHpEndTimestamp), end + 2 * 86400, 2) << when;
        EXPECT_EQ(lives.hpMax, 8) << when;
    };
    Pass().PurchaseBattlePassVip();
    game.Pass(0.2);
    GiveMoreTime();
    Skip(10);
    Pass().SaveToServer();
    game.Pass(0.2);
    expectMore("running");
    // An hour past the old end, so the season is open here only if the extension was remembered.
    ASSERT_TRUE(RestartAt(end + 3600));
    game.Pass(0.2);
    expectMore("restarted");
}

TEST_F(PassRules, ASeasonIsSettledWhenTheServerListsNoNextOne)
{
    const int due = Coins() + CoinsOfLevels(0, 0, Free);
    ASSERT_TRUE(RestartAt(Noon(2060, 1, 1)));
    ASSERT_TRUE(WaitFor([&] { return Shows(end); }));
    Pass().AddUnclaimedReward();
    Pass().CheckEndPeriod();
    EXPECT_FALSE(Pass().IsTimeOver());
    EXPECT_EQ(Coins(), due);
}

TEST_F(PassRules, AnOldSaveIsTakenOverOnce)
{
    const ActivityTimeInfo window = {ActivityType::BattlePass, std::int64_t(Noon(2026, 1, 1)), std::int64_t(Noon(2026, 2, 1))};
    SaveJson(PlayerSettingEnum::ActivityTimeInfos, std::vector{window});
    // Level 3 is reached, so 0 to 2 are passed. 11 means that both sides of level 0 are taken and
    // 10 one side of level 1, which leaves 1 + 2 = 3 to claim. VipPurchaseTime lies inside the
    // window above, so the Vip side counts.
    SaveText(PlayerSettingEnum::ActivityBattlePass,
             R"({"CurrentChestID":3,"CurrentProgress":2,"GroupID":9,"VipPurchaseTime":1767300000,"RewardGetList":[11,10]})");
    game.Pass(0.1);
    ASSERT_TRUE(Restart());
    ASSERT_TRUE(WaitFor([&] { return Pass().ActivityCanOpen(); }));
    EXPECT_EQ(std::pair(Pass().Data().CurrentChestID, Pass().Data().CurrentProgress), std::pair(3, 2));
    EXPECT_EQ(Pass().GetCanClaimCnt(), 3);
    EXPECT_TRUE(Pass().SetHasGetReward(2, Vip));
    // The old text is emptied once it is taken over, so a later start finds nothing to apply
    // again.
    EXPECT_EQ(ReadText(PlayerSettingEnum::ActivityBattlePass), "");
}

TEST_F(PassRules, ADamagedRecordIsBroughtBackIntoTheTable)
{
    auto &season = Pass().Data();
    season.CurrentChestID = 999;
    season.ShowingChestID = -4;
    season.CurTotalCoinCnt = -7;
    // With these marks level 0 must count as taken, while a level beyond the end of the short
    // list, such as 30, can still be claimed.
    season.RewardGetList = {25, -3};
    Pass().SaveToLocal();
    game.Pass(0.1);
    ASSERT_TRUE(Restart());
    game.Pass(0.2);
    EXPECT_EQ(Pass().Data().CurrentChestID, Pass().GetFinalRewardRowIndex());
    EXPECT_EQ(Pass().Data().CurTotalCoinCnt, 0);
    EXPECT_FALSE(Pass().SetHasGetReward(0, Free));
    EXPECT_TRUE(Pass().SetHasGetReward(30, Free));
}

TEST_F(PassRules, AListOfRewardsDoesNotRemoveAdsButARewardSetDoes)
{
    DataManager &data = GameEntry::DataManager();
    RewardSetInfo noAds;
    noAds.NoAd = 1;
    // GetRewardTypeCnt turns the set into a list of rewards, and NoAd must take no effect on that
    // path.
    data.AddProp(GetRewardTypeCnt(noAds), "test");
    EXPECT_FALSE(data.PlayerGameData.NoAd);
    data.AddProp(noAds, "test");
    EXPECT_TRUE(data.PlayerGameData.NoAd);
}
