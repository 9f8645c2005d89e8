/*
 * Checks the daily sign-in present in a live game: one claim a day, no loss for days away, and the
 * handling of a broken table or stored record. The preparing functions change the table or the
 * saved text before the activity loads.
 */
#include "activities/sign_in/ActivitySignIn.h"
#include "data/tables/Activity_SignInInfo.h"
#include "engine/base/Log.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>

TEST(SignIn, GivesOnePresentADayAndWaitsForWhoStaysAway)
{
    LiveGame live({.level = 10});
    auto &signIn = live.game.data.Get<ActivitySignIn>();
    EXPECT_TRUE(signIn.ActivityCanOpen());
    std::vector<int> taken;
    for(const double day : {10., 11., 12., 15., 16., 17., 18., 19.})
    {
        live.GoTo(day);
        ASSERT_TRUE(signIn.CanPopWindow()) << "day " << day;
        EXPECT_EQ(signIn.GetRewardList().size(), 7);
        signIn.ReceiveSignReward();
        // The second claim on the same day must do nothing, or the progress below would rise by
        // two.
        signIn.ReceiveSignReward();
        taken.push_back(signIn.CurrentGroup * 10 + signIn.CurrentProgress);
        live.GoTo(day + 0.49);
        EXPECT_FALSE(signIn.CanPopWindow());
    }
    // Group times ten plus progress. The seventh claim completes group 1 and moves on to group 2
    // with progress 0, hence 20 after 16.
    EXPECT_EQ(taken, (std::vector<int>{11, 12, 13, 14, 15, 16, 20, 21}));
    live.GoTo(19.51);
    EXPECT_TRUE(signIn.CanPopWindow()) << "midnight has passed";
}

TEST(SignIn, AGroupWithAMissingGiftIsReportedAndHiddenAndUsesUpNoDay)
{
    Log::Watch log;
    LiveGame live({.level = 10}, [](PlayerGame &game) { game.config.activity_SignInInfo.Change().Remove(1); });
    auto &signIn = live.game.data.Get<ActivitySignIn>();
    EXPECT_NE(log.text.find("Activity_SignInInfo: group 1 "), std::string::npos) << log.text;
    EXPECT_FALSE(signIn.ActivityCanShow());
    // A claim on the hidden group must not count as today's.
    signIn.ReceiveSignReward();
    EXPECT_TRUE(signIn.CanPopWindow());
}

TEST(SignIn, AStoredGroupThatTheTableLacksBecomesTheLastOne)
{
    LiveGame live({.level = 10},
                  [](PlayerGame &game) { game.preferences.SetText("ActivitySignIn", R"({"CurrentGroup":99,"CurrentProgress":-3})"); });
    const auto &signIn = live.game.data.Get<ActivitySignIn>();
    EXPECT_TRUE(signIn.ActivityCanShow());
    EXPECT_EQ(std::pair(signIn.CurrentGroup, signIn.CurrentProgress), std::pair(signIn.GetMaxGroupCnt(), 0));
}
