/*
 * Plays the game past midnight, once inside a level and once on the win window, and checks that
 * goods earned before it pay their chest right away and not a second time at home. The fixture
 * sums the coins that DataManager::Granted reports for this one reason.
 */
#include "activities/chests/ActivityCollect.h"
#include "data/player/RewardGetData.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"

namespace
{
struct Midnight : PlayTest
{
    Midnight() : PlayTest({.level = 20})
    {
        DataManager::Granted.Add(this, [this](RewardType type, int count, const std::string &reason) {
            if(type == RewardType::GoldCnt && reason == "收集活动")
                coins += count;
        });
    }
    // Granted is static and outlives the fixture, whose address the listener holds, so it has to
    // be removed here.
    ~Midnight() override { DataManager::Granted.Remove(this); }

    void PassMidnight()
    {
        // Moves the device's clock exactly to the next day; the seconds after it let the running
        // game notice.
        game.device.Pass(double(TimeComponent::GetTimeStampOfNextDay()) - game.device.utc);
        game.Pass(2.2);
    }

    int coins = 0; // that golden goods have paid
};
}

TEST_F(Midnight, ChestsThatWereFilledBeforeItOpenAtTheNextReturnHome)
{
    ASSERT_TRUE(game.Start());
    auto &collect = GameEntry::DataManager().Get<ActivityCollect>();
    auto &earned = GameEntry::DataManager().RewardGetData;
    for(const bool levelIsWon : {false, true})
    {
        SCOPED_TRACE(levelIsWon ? "on the win window" : "in a level");
        player.EnterNextLevel();
        if(levelIsWon)
        {
            ClearLevel();
            ReturnHome(UISortingOrder::LevelSuccessUIWin_UIView);
        }
        coins = 0;
        earned.Set(&RewardGetData::CollectActivityCnt, collect.GetMaxCntByID(1));
        PassMidnight();
        EXPECT_EQ(collect.TotalGold, 0);
        EXPECT_EQ(coins, DataManager::GetGoldCntByRewardSetId(collect.GetRewardIDByID(1)));
        if(!levelIsWon)
            ClearLevel();
        earned.Set(&RewardGetData::CollectActivityCnt, 0); // what this level has brought
        ReturnHome(UISortingOrder::GetCollectUI_UIView);
        ReturnHome();
        EXPECT_EQ(coins, DataManager::GetGoldCntByRewardSetId(collect.GetRewardIDByID(1)));
    }
}
