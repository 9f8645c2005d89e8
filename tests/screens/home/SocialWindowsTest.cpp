/*
 * Walks through the login strip and the logout question, with a network that accepts the login.
 */
#include "frame/ui/UISortingOrder.h"
#include "platform/social/FacebookManager.h"
#include "tests/support/PlayTest.h"

struct SocialWindowsTest : PlayTest
{
    SocialWindowsTest() : PlayTest({.level = 9, .services = "login=yes"}) {}
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        // The flag is static and may be left over from another test, so it is cleared here and
        // again in TearDown.
        FacebookManager::IsLogin = false;
        game.Pass(1);
    }
    void TearDown() override { FacebookManager::IsLogin = false; }
};

TEST_F(SocialWindowsTest, TheStripLogsInAndCloses)
{
    static constexpr UISortingOrder strip = UISortingOrder::FacebookLoginUI_UIView;
    GameEntry::UIManager().OpenUI(strip);
    game.Pass(1);
    Press(strip, "Com.Btn");
    EXPECT_TRUE(WaitFor([&] { return FacebookManager::IsLogin && !Shows(strip); }));
}

TEST_F(SocialWindowsTest, TheFirstLogoutStepLeadsToTheQuestion)
{
    static constexpr UISortingOrder social = UISortingOrder::FacebookActionUI_UIView;
    // Opened directly at the logout step, without a login before it. The first button must lead to
    // the question, and "no" must then close the whole window.
    GameEntry::UIManager().OpenUI(social, FacebookActionUIEnum::LogOut);
    game.Pass(1);
    Press(social, "FacebookLoginNormalCom.n13");
    game.Pass(1);
    ASSERT_TRUE(Part(social, "FacebookLogoutSureCom").OnScreen());
    Press(social, "FacebookLogoutSureCom.NoBtn");
    EXPECT_TRUE(WaitFor([&] { return !Shows(social); }, 1));
}
