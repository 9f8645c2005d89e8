/*
 * Opens one window after another over the home screen and presses Escape until it is gone, so the
 * back key has to do what a tap would. The table pairs each window with a function that opens it
 * with the data it needs. The same game serves all windows, so each must be closed before the next
 * one opens.
 */
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "ui/screens/activities/cross_river/RiverScreen.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/home/chests/FullSCreenRewardUIPram.h"
#include "ui/screens/home/chests/OpenedChest.h"

struct BackKeyTest : PlayTest
{
    BackKeyTest() : PlayTest({.level = 30, .allActivities = true}) {}
};

TEST_F(BackKeyTest, ContinuesWhereATapAnywhereDoes)
{
    using enum UISortingOrder;
    using Window = std::pair<UISortingOrder, std::function<void()>>;
    const auto opens = [](UISortingOrder window, auto... data) {
        // Captures by copy, because the function runs long after this call has returned and its
        // arguments are gone.
        return Window(window, [=] { GameEntry::UIManager().OpenUI(window, data...); });
    };
    const Window windows[] = {
        opens(OpenChestUI_UIView, OpenedChest{.rewards = {{RewardType::GoldCnt, 50}}}),
        opens(GetCollectUI_UIView, 1),
        opens(CardDrewUI_UIView, CardDraw{{RewardType::rareCard, {}}, {9, 6, -4, 1, 2}}),
        opens(CollectUnLockUI_UIView, 2), // has only a button
        opens(FullSCreenRewardUI_UIView, FullSCreenRewardUIPram{.RewardId = 101}),
        opens(TurnTableGetRewardUI_UIView, 1),
        opens(BattlePassGainUnclaimedUI_UIView),
        opens(JumpOverCaveStartTipUI_UIView),
        opens(JumpOverCaveEndTipUI_UIView, RiverResult{}),
        opens(CardHelpUI_UIView),
        opens(WinStreakTipUI_UIView),
        opens(RaceTipUI_UIView),
    };
    ASSERT_TRUE(game.Start());
    player.GoHome();
    for(const auto &[window, open] : windows)
    {
        open();
        ASSERT_TRUE(Shows(window)) << int(window);
        // Some windows need several presses, such as a pack of five cards, which turns four at a
        // time. Forty presses, or 20 seconds, are the limit.
        for(int presses = 0; presses < 40 && Shows(window); ++presses)
        {
            hand.Press(Key::Escape);
            game.Pass(0.5);
        }
        EXPECT_FALSE(Shows(window)) << int(window);
        GameEntry::UIManager().CloseUI(JumpOverCaveUI_UIView); // the matching leads to it
    }
}
