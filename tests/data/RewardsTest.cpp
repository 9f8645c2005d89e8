/*
 * Checks how the wallet pays, receives and counts time, and how rewards reach the player from
 * sets, lists and pushed messages. Each test builds a PlayerGame, so the expected numbers start
 * from a new player's 100 coins, 3 tips and 5 lives. Sleep lets time pass, and Frame lets events
 * and waiting tasks go on before the results are checked. Collector and Bank take the places where
 * other receivers of rewards can be plugged in.
 */
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "tests/data/PlayerGame.h"
#include <gtest/gtest.h>

TEST(Wallet, GivesNoMoreThanItHas)
{
    PlayerGame game;
    auto &wallet = game.wallet;
    EXPECT_FALSE(wallet.CostGold(101));
    // A negative price is refused too, or paying it would add coins. Refusals do not count in
    // GoldCostTimes.
    EXPECT_FALSE(wallet.CostGold(-5));
    EXPECT_EQ(wallet.GoldCostTimes, 0);
    EXPECT_TRUE(wallet.CostGold(100));
    EXPECT_EQ(wallet.GoldCnt, 0);
    EXPECT_TRUE(wallet.CostProp(PropType::Tip, 3));
    EXPECT_FALSE(wallet.CostProp(PropType::Tip, 1));
    EXPECT_EQ(wallet.TipCnt, 0);

    wallet.AddGold(-50);
    EXPECT_EQ(wallet.GoldCnt, 0);
    // The sum, 4,000,000,000, does not fit an int, so the count stops at the largest one instead
    // of turning negative.
    wallet.AddGold(2'000'000'000);
    wallet.AddGold(2'000'000'000);
    EXPECT_EQ(wallet.GoldCnt, 2'147'483'647);
}

TEST(Wallet, DeliversOnlyWhatIsPaidFor)
{
    PlayerGame game;
    const auto deliver = [&] { game.wallet.AddProp(PropType::Tip, 1); };
    // The refused 101 must not run deliver: the 3 tips at the start and the one paid for with 60
    // coins make 4.
    EXPECT_FALSE(game.wallet.Spend(101, "test", deliver));
    EXPECT_TRUE(game.wallet.Spend(60, "test", deliver));
    EXPECT_EQ(game.wallet.GoldCnt, 40);
    EXPECT_EQ(game.wallet.TipCnt, 4);
}

TEST(Wallet, TimeGoesOnWhileTheGameIsClosed)
{
    PlayerGame game;
    game.wallet.AddAutoClearTime(600);
    game.wallet.AddAutoClearTime(600);
    game.Sleep(1000);
    EXPECT_NEAR(double(game.wallet.AutoClearTime), 200, 2);
    // About 200 seconds are left and 300 pass, so the time stops at 0. The next 60 seconds count
    // from now, not from the end that lies 100 seconds back.
    game.Sleep(300);
    EXPECT_EQ(game.wallet.AutoClearTime, 0);
    game.wallet.AddAutoClearTime(60);
    EXPECT_EQ(game.wallet.AutoClearTime, 60) << "begins now";
}

TEST(Rewards, EveryKindReachesThePlayer)
{
    struct Collector final : RewardCollector
    {
        void DrawCard(int count, RewardType rarity, int activityId) override { drawn += Format("{0}x{1}@{2} ", count, rarity, activityId); }
        void GetActivityModels(const std::vector<int> &models) override { drawn += Format("{0} models ", models.size()); }
        std::string drawn;
    } collector;
    PlayerGame game;
    game.data.collector = &collector;
    RewardSetInfo reward;
    int value = 1;
    RewardSetInfo::Columns([&](const char *, auto column) {
        // Each int column gets a number of its own, 1, 2, 3 and so on, so that a reward booked to
        // the wrong counter is noticed. Columns of other types are skipped, which is why
        // ModelUnlock is filled by hand.
        if constexpr(std::is_same_v<decltype(column), int RewardSetInfo::*>)
            reward.*column = value++;
    });
    reward.ModelUnlock = {101, 102};
    // Two lost levels leave 3 of 5 lives; with all lives there, a reward of lives would change
    // nothing.
    game.Lose();
    game.Lose();
    const std::string before = Json::Write(game.wallet);
    game.data.AddProp(reward, "test", 12);

    const PlayerGameData &w = game.wallet;
    EXPECT_EQ(w.GoldCnt, 100 + reward.GoldCnt);
    EXPECT_EQ(w.AutoClearCnt, 3 + reward.AutoClearCnt);
    // Times are minutes in a reward and seconds in the wallet.
    EXPECT_EQ(w.AutoClearTime, 60 * reward.AutoClearTime);
    EXPECT_EQ(w.ClockCnt, 3 + reward.ClockCnt);
    EXPECT_EQ(w.ClockTime, 60 * reward.ClockTime);
    EXPECT_EQ(w.PreAddOneTileCnt, 3 + reward.PreAddOneTileCnt);
    EXPECT_EQ(w.RevertCnt, 3 + reward.RevertCnt);
    EXPECT_EQ(w.RefreshCnt, 3 + reward.RefreshCnt);
    EXPECT_EQ(w.TipCnt, 3 + reward.TipCnt);
    EXPECT_EQ(w.StopTimeCnt, 3 + reward.StopTimeCnt);
    EXPECT_EQ(w.AddOneTileCnt, 3 + reward.AddOneTileCnt);
    EXPECT_EQ(w.DoubleBuffTime, 60 * reward.DoubleCollectTime);
    EXPECT_TRUE(w.NoAd);
    EXPECT_EQ(game.lives.hp, 5);
    EXPECT_EQ(game.lives.infiniteHpTime, 60 * reward.InfiniteHpTime);
    EXPECT_EQ(collector.drawn, "2 models 17x17@12 18x18@12 19x19@12 ");

    const Log::Watch log;
    game.data.AddProp({{RewardType::GoldCnt, -1000}}, "a broken server");
    EXPECT_EQ(w.GoldCnt, 100 + reward.GoldCnt);
    EXPECT_EQ(log.errors, 1);
}

// The club's bank receives the lives. Without a bank, or if it does not answer, the player gets them at once.
TEST(Rewards, LivesGoThroughTheBankWhenThereIsOne)
{
    // Three lost levels leave 2 lives. The reward of 2 makes them 4, unless the bank takes it.
    const struct
    {
        bool bank, answers;
        int hp;
    } cases[] = {{false, false, 4}, {true, true, 2}, {true, false, 4}};
    for(const auto &[bank, answers, hp] : cases)
    {
        PlayerGame game;
        for(int i = 0; i < 3; ++i)
            game.Lose();
        const Later<bool> answer;
        struct Bank
        {
            // The answer is a parameter so that the coroutine's frame holds it. The captures of a
            // lambda coroutine would stay in the lambda object, which may be gone when the wait
            // ends.
            static Task<bool> Ask(Later<bool> answer) { co_return co_await answer; }
        };
        if(bank)
            game.data.GetBoxLives = [&](int) { return Bank::Ask(answer); };
        game.data.AddProp({{RewardType::HpCnt, 2}}, "test");
        game.Frame();
        EXPECT_EQ(game.lives.hp, bank ? 2 : 4);
        answer.Set(answers);
        game.Frame();
        EXPECT_EQ(game.lives.hp, hp);
    }
}

TEST(Rewards, ASetSaysWhatItHolds)
{
    PlayerGame game;
    EXPECT_EQ(DataManager::GetGoldCntByRewardSetId(101), 200);
    EXPECT_EQ(DataManager::GetGoldCntByRewardSetId(99999), 0);
    EXPECT_FALSE(DataManager::HasNoAdReward(99999));
    // A set with a single kind gives that kind and its count. Set 101 has 200 coins but other
    // kinds as well, so it gives a count of 0.
    EXPECT_EQ(DataManager::GetRewardInfoByRewardSetID(105), std::pair(RewardType::GoldCnt, 100));
    EXPECT_EQ(DataManager::GetRewardInfoByRewardSetID(101), std::pair(RewardType::GoldCnt, 0)) << "several kinds";
}

TEST(PushedMessages, OneThatCannotBeReadKeepsNobodyFromTheOthers)
{
    PlayerGame game;
    // Message 7 is kept: 5 comes after it but has a lower id, and 8 and 9 are refused for coins of
    // 1e9 and -100. A count may be a number or a text of digits.
    game.events.Fire(HandleShuShuPushEventArg{{
        {1, "no JSON", "announcement"},
        {2, R"({"params":{"level":"many"}})", "interLevel"},
        {3, R"({"params":{"level":30}})", "interLevel"},
        {7, R"({"params":{"title":"Hello","coins":"100","hint":2}})", "announcement"},
        {5, R"({"params":{"title":"Older","coins":"900"}})", "announcement"},
        {8, R"({"params":{"title":"Broken","coins":"1e9"}})", "announcement"},
        {9, R"({"params":{"coins":-100}})", "announcement"},
    }});
    game.Frame();
    game.Frame();
    EXPECT_FALSE(game.data.AdData.ShuShuCanInterAd());
    EXPECT_EQ(game.data.AdData.ShuShuInterAdLevel, 30);
    EXPECT_EQ(game.data.NoticeNReward.messageID, 7);
    EXPECT_EQ(game.data.NoticeNReward.ssData.title, "Hello");
    EXPECT_TRUE(game.data.NoticeNReward.needPop);

    // The 100 coins and 2 tips are added once; afterwards the id 0 stands for an empty notice.
    for(int i = 0; i < 2; ++i) // the second time there is nothing left
        game.events.Fire(NoticeNRewardGetRewardEventArg{});
    game.Frame();
    EXPECT_EQ(game.wallet.GoldCnt, 200);
    EXPECT_EQ(game.wallet.TipCnt, 5);
    EXPECT_EQ(game.data.NoticeNReward.messageID, 0);
}

TEST(Rewards, OnlyARewardSetGrantsNoAds)
{
    PlayerGame game;
    // NoAd is ignored in a plain list, while the coins beside it are still given.
    game.data.AddProp({{RewardType::NoAd, 1}, {RewardType::GoldCnt, 5}}, "test");
    EXPECT_FALSE(game.wallet.NoAd);
    EXPECT_EQ(game.wallet.GoldCnt, 105);
}

TEST(PushedMessages, ANoticeListsItsRewardsInDisplayOrder)
{
    PlayerGame game;
    game.data.NoticeNReward.ReceiveAnnouncement(1, {{"undo", "3"}, {"refresh", "2"}, {"onemore1", "1"}});
    const RewardCounts expected{{RewardType::PreAddOneTile, 1}, {RewardType::RefreshCnt, 2}, {RewardType::RevertCnt, 3}};
    EXPECT_EQ(game.data.NoticeNReward.GetRewardInfo(), expected);

    const Log::Watch log;
    game.data.NoticeNReward.ReceiveAnnouncement(2, {{"title", "Sorry"}, {"reward", "1:50"}});
    EXPECT_NE(log.text.find("\"reward\", which is no reward"), std::string::npos) << log.text;
}
