#include "activities/core/LevelHosts.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/Package.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "tests/support/StandInActivity.h"
#include "ui/GuiGameStage/UI_Com_FailedUIInfo.h"
#include "ui/GuiGameStage/UI_LimitGift4Item.h"
#include "ui/GuiGameStage/UI_LoseResCom.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardStrip.h"

// The rewards that a level offers, and those that are lost when the player leaves it.
struct RewardWidgetTest : PlayTest
{
    static constexpr UISortingOrder pause = UISortingOrder::PauseUIWin_UIView, failed = UISortingOrder::LevelFailedUIWin_UIView;

    // The cast is unchecked, so the strip may hold nothing but UI_LimitGift4Item cells. Each cell
    // ends in ", ", the last one too, and an empty strip gives an empty text.
    static std::string Read(const gui::Component &strip)
    {
        std::string cells;
        for(int slot = 0; slot < strip.ChildCount(); ++slot)
        {
            const auto &cell = static_cast<GuiGameStage::UI_LimitGift4Item &>(strip.ChildAt(slot));
            cells += Format("{0} {1}{2}, ", cell.m_ItemType.PageName(), cell.m_NumText.GetText(),
                            cell.m_showCross.PageName() == "yes" ? " crossed" : "");
        }
        return cells;
    }
    // The returned part belongs to the open pause window, so callers read it before they close
    // that window. The 0.6 seconds let the window arrive first.
    GuiGameStage::UI_Com_LoseResInfo &AskToLeave()
    {
        GameEntry::UIManager().OpenUI(pause, 1);
        game.Pass(0.6);
        return static_cast<GuiGameStage::UI_Com_LoseResInfo &>(Part(pause, "PauseCom.com_FailedUIInfo.com_LoseResInfo"));
    }
};

TEST_F(RewardWidgetTest, EveryRewardHasAPicture)
{
    // Counting starts at 1, so the value 0 needs no picture. A type added after legendaryCard
    // would not be reached by this loop.
    for(int type = 1; type <= int(RewardType::legendaryCard); ++type)
        if(RewardType(type) != RewardType::Model) // goods show themselves
        {
            EXPECT_TRUE(gui::Packages::FindPicture(GuiExtension::GetRewardItemUrl(RewardType(type)))) << type;
        }
}

TEST_F(RewardWidgetTest, AStripSpreadsItsCellsAndShrinksThemWhereTheyWouldTouch)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    RewardSetInfo prize;
    prize.GoldCnt = 100;
    prize.InfiniteHpTime = 90;
    // Two rewards come from the prize and two from the options, and the options' cells stay
    // uncrossed although showCross is set. Four cells in a width of 500 leave steps of 500 / (4 +
    // 1) = 100, hence the positions 100, 200, 300 and 400 below.
    const auto narrow = GetDisposableLevelRewardUI(prize, {500, 200}, {.showCross = true, .loseHeart = true, .collectGoldCount = 3});
    EXPECT_EQ(Read(*narrow), "GoldCnt 100 crossed, InfiniteHpTime 1h30m crossed, HpCnt x1, GoldSkin x3, ");
    for(int slot = 0; slot < 4; ++slot)
    {
        EXPECT_FLOAT_EQ(narrow->ChildAt(slot).X(), 100 * float(slot + 1));
        // The width after scaling has to stay under the step of 100, or neighbours would touch.
        EXPECT_LT(narrow->ChildAt(slot).Width() * narrow->ChildAt(slot).Scale().x, 100);
    }
    EXPECT_FLOAT_EQ(GetDisposableLevelRewardUI(prize, {900, 200})->ChildAt(0).Scale().x, 1) << "never larger than drawn";
    // Only the height differs from the strip before, 80 instead of 200, so the scale of a half
    // comes from the height alone.
    EXPECT_FLOAT_EQ(GetDisposableLevelRewardUI(prize, {900, 80})->ChildAt(0).Scale().x, 0.5f) << "nor higher than the strip";
    EXPECT_EQ(GetDisposableLevelRewardUI({}, {900, 80})->ChildCount(), 0);
}

TEST_F(RewardWidgetTest, WhoLeavesOrLosesSeesThePrizeCrossedOut)
{
    ASSERT_NO_FATAL_FAILURE(Enter(20));
    // The coins are read from the tables, at key 1020 for level 20, so the expected text follows a
    // change of that amount.
    const RewardSetInfo &gift =
        GameEntry::ConfigManager().rewardSetInfoDic[GameEntry::ConfigManager().levelInfoDic[1020].disposableLevelrewardID];
    const auto &leaving = AskToLeave();
    EXPECT_FALSE(leaving.m_LoseResList.OnScreen());
    EXPECT_EQ(Read(static_cast<gui::Component &>(leaving.m_WinningStreakCom.ChildAt(0))),
              Format("GoldCnt {0} crossed, RevertCnt x1 crossed, TipCnt x1 crossed, HpCnt x1, ", gift.GoldCnt));
    GameEntry::UIManager().CloseUI(pause);

    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    // Taps until the combo has earned a star, at most 20 times, so that there is something to
    // lose.
    for(int taps = 0; taps < 20 && !Levels().GetCombo().starCount; ++taps)
    {
        Tap(*Next());
        game.Pass(0.5);
    }
    Lose();
    ASSERT_TRUE(WaitFor([&] { return Shows(failed); }));
    game.Pass(2);
    hand.TakePicture("prize-lost");
    EXPECT_TRUE(Part(failed, "LevelFailedCom.Com_LevelFailed.Com_FailedUIInfo.com_LoseResInfo.WinningStreakCom").OnScreen());
}

TEST_F(RewardWidgetTest, TheLossesNameWhatTheActivitiesWouldHaveGot)
{
    ASSERT_NO_FATAL_FAILURE(Enter(21));
    // One object serves both rounds. It can always be shown, and only isUnlocked decides whether
    // it can be opened, which is what adds "x2" to the losses.
    struct : StandInActivity, CrossRiverRole, InstanceHost
    {
        bool isUnlocked = false;
        ActivityType GetActivityType() const override { return ActivityType::TreasureHunting; }
        bool ActivityCanShow() const override { return true; }
        bool ActivityCanOpen() const override { return isUnlocked; }
        int CrossRiverRound() const override { return 0; }
        int GetTicketsAtStake(int) const override { return 5; }
    } busy;
    for(const auto &[isUnlocked, losses] : {std::pair(false, "x1 0/7 x5 "), std::pair(true, "x1 x2 0/7 x5 ")})
    {
        busy.isUnlocked = isUnlocked;
        // Set before the window opens in each round, because time passes in the game between the
        // two.
        GameEntry::DataManager().PlayerGameData.DoubleBuffTime = 600;
        const gui::List &list = AskToLeave().m_LoseResList;
        hand.TakePicture("losses");
        std::string texts;
        for(int row = 0; row < list.Count(); ++row)
            texts += static_cast<GuiGameStage::UI_LoseResCom *>(list.RowAt(row))->m_NumText.GetText() + " ";
        EXPECT_EQ(texts, losses);
        GameEntry::UIManager().CloseUI(pause);
    }
}
