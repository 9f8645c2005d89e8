/*
 * Starts a game with the fair as its one listed activity and gives the tests short window names
 * and direct reads of the fair's state.
 */
#pragma once
#include "activities/instance/ServerActivityInstance.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_InstanceLvlInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/ServerPlayTest.h"

// A player in the fair that ends on January 12th. The next one, with the second map, runs from January 26th.
struct FairTest : ServerPlayTest
{
    using enum UISortingOrder;
    static constexpr UISortingOrder home = MainMenu_UIView, start = ActInsStartWin_UIView, map = ActivityInstanceUI_UIView,
                                    rules = ActInsTipUI_UIView, choice = ActInsChanllengeLevelWin_UIView,
                                    tickets = ActInsGetMoreTicketsWin_UIView, chest = OpenChestUI_UIView, leave = ActInsPauseUIWin_UIView,
                                    survey = ActInsFeedbackWin_UIView, thanks = ActInsThanksWin_UIView, end = ActInsEndWin_UIView;

    explicit FairTest(int level = 40)
        : ServerPlayTest({.level = level, .now = Noon(2026, 1, 8), .activities = {ActivityType::ActivityInstance}})
    {
        // Fatal assertions do not compile in a constructor, so a failed start is recorded and the
        // constructor goes on.
        EXPECT_TRUE(game.Start());
        game.Pass(0.2);
    }

    // Looks the fair up on each call instead of keeping a reference, so the helpers also work
    // after a test has restarted the game.
    static ServerActivityInstance &Fair() { return GameEntry::DataManager().Get<ServerActivityInstance>(); }
    static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
    static int Tickets() { return Fair().Data().TicketsCount; }
    // The difficulty picks one of the level's two reward sets; the level is looked up in the fair
    // as it stands now.
    static int CoinsOf(int level, bool hard)
    {
        const Activity_InstanceLvlInfo &row = Fair().GetLevelInfo(level);
        return GameEntry::ConfigManager().rewardSetInfoDic[hard ? row.DifficultRewardSetID : row.NormalRewardSetID].GoldCnt;
    }
};
