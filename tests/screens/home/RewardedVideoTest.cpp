/*
 * Asks for a rewarded video twice in a row for several answers of the ad service, each in a game
 * of its own, and checks how often the reward was paid and whether a toast appeared.
 */
#include "platform/ads/RewardedVideo.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/TestGame.h"
#include <gtest/gtest.h>

TEST(RewardedVideo, PaysAtMostOnceAndSaysWhenThereIsNoVideo)
{
    struct Case
    {
        const char *ads;
        bool grantIfShowFails;
        int rewards;
        bool toast;
    } cases[] = {{"ads=yes,200", true, 1, false},
                 {"ads=no,200", true, 0, false},
                 {"ads=fail", true, 0, true},
                 {"ads=crash,200", true, 1, false},
                 {"ads=crash,200", false, 0, true}};
    for(const Case &test : cases)
    {
        TestGame game({.level = 5, .services = test.ads});
        ASSERT_TRUE(game.Start());
        int rewards = 0;
        // No game time passes between the two calls, so the second meets the first still under
        // way. A count of 1 then proves that a double tap pays once.
        for(int tap = 0; tap < 2; ++tap)
            PlayRewardedVideo({.placement = "test", .grantIfShowFails = test.grantIfShowFails}, [&] { ++rewards; });
        game.Pass(0.6);
        EXPECT_EQ(rewards, test.rewards) << test.ads;
        EXPECT_EQ(GameEntry::UIManager().GetShowingUI(UISortingOrder::TipUI_UIView) != nullptr, test.toast) << test.ads;
    }
}
