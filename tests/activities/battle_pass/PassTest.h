/*
 * Starts a game with a running season and computes what tests expect of it. The sums come from the
 * season's present state and its reward table, so take them before the step under test changes the
 * season.
 */
#pragma once
#include "activities/battle_pass/ServerActivityBattlePass.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/ServerPlayTest.h"

// A player in the January season, which ends on February 1st.
struct PassTest : ServerPlayTest
{
    static constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView, track = UISortingOrder::BattlePassActivityUI_UIView,
                                    rules = UISortingOrder::BattlePassTipUI_UIView, buy = UISortingOrder::PurchaseBattlePassCom_UIView,
                                    owned = UISortingOrder::PurchaseCom_UIView, end = UISortingOrder::BattlePassEndUI_UIView,
                                    unclaimed = UISortingOrder::BattlePassGainUnclaimedUI_UIView,
                                    chest = UISortingOrder::OpenChestUI_UIView;

    // The game runs before a derived constructor or the test begins. Google Test allows no ASSERT
    // in a constructor, hence EXPECT.
    explicit PassTest(int level = 12, double now = Noon(2026, 1, 10))
        : ServerPlayTest({.level = level, .now = now, .services = "store=yes", .activities = {ActivityType::BattlePass}})
    {
        EXPECT_TRUE(game.Start());
        game.Pass(0.2);
    }

    static ServerActivityBattlePass &Pass() { return GameEntry::DataManager().Get<ServerActivityBattlePass>(); }
    static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
    // At chest 1 with 3 keys, and with 5 keys needed for each level, level 3 takes -3 + 5 + 5 = 7.
    static int KeysToReach(int level)
    {
        int keys = -Pass().Data().CurrentProgress;
        for(int id = Pass().Data().CurrentChestID; id < level; ++id)
            keys += Pass().GetMaxCntByID(id);
        return keys;
    }
    // Both ends count. Each level in the range needs a reward set on that side, as the pointer is
    // used unchecked.
    static int CoinsOfLevels(int first, int last, PassSide side)
    {
        int coins = 0;
        for(int id = first; id <= last; ++id)
            coins += Pass().GetRewardSet(id, side)->GoldCnt;
        return coins;
    }
};
