/*
 * Tests small widgets on the home screen: a row of rewards, the bubble that explains a prize, the
 * button that names an unlock level, and the opening of card packs. One mixed prize serves both
 * the row and the bubble. The widgets are added to the home screen itself, so their effect is seen
 * in its children and positions.
 */
#include "data/config/ConfigManager.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/ActivityType.h"
#include "tests/support/RewardTest.h"
#include "ui/GuiGameStage/UI_PreviewButton.h"
#include "ui/GuiGameStage/UI_PropItemCom.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/activities/battle_pass/CardRewards.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/home/UIController.h"

using SharedWidgetTest = RewardTest;

static RewardSetInfo MixedPrize()
{
    RewardSetInfo prize;
    prize.ModelUnlock = {506};
    prize.GoldCnt = 100;
    prize.InfiniteHpTime = 90;
    prize.TipCnt = 2;
    return prize;
}

TEST_F(SharedWidgetTest, ARewardRowShowsGoodsFirstAndThenAmounts)
{
    // Four rewards share a width of 500, which gives steps of 500 / (4 + 1) = 100.
    const auto row = UIController::GetRewardShowUI(MixedPrize(), {500, 200});
    std::string cells;
    for(int i = 0; i < row->ChildCount(); ++i)
    {
        const auto &cell = static_cast<GuiGameStage::UI_PropItemCom &>(row->ChildAt(i));
        // Page 0 of the count controller means that the cell shows no amount, as with goods, and
        // is written as "-".
        cells += Format("{0} {1}, ", cell.m_Ctrl_Prop.PageName(), cell.m_Ctrl_Count.Page() ? cell.m_Txt_FZ.GetText() : "-");
        EXPECT_FLOAT_EQ(cell.X(), 100 * float(i + 1));
    }
    EXPECT_EQ(cells, "Model -, GoldCnt 100, InfiniteHpTime 1h30m, TipCnt x2, ");
}

TEST_F(SharedWidgetTest, ABubbleStaysOnTheScreenAndGoesAtTheNextTouch)
{
    // One box lies near the left edge, the other ends at 900 + 170 = 1070, so the bubble is tried
    // at both sides.
    for(const Vec2 place : {Vec2{40, 100}, Vec2{900, 1000}})
    {
        auto &box = Home().AddNew(GuiGameStage::UI_PreviewButton::CreateInstance());
        box.SetSize({170, 170});
        box.SetPosition(place);
        box.OnClick([&] { ShowRewardBubble(Home(), box, MixedPrize()); });
        // Counted after the box was added, so one bubble makes exactly one child more.
        const int children = Home().ChildCount();
        // The second tap both dismisses the open bubble and asks for a new one, and must not leave
        // two of them.
        for(int tap = 0; tap < 2; ++tap)
        {
            hand.Tap(box);
            game.Pass(0.5);
        }
        ASSERT_EQ(Home().ChildCount(), children + 1) << "the second bubble replaces the first";
        const gui::Object &bubble = Part(home, "RewardBubble");
        hand.TakePicture(Format("reward-bubble-{0}", place.x));
        EXPECT_GE(std::min(bubble.X(), bubble.Y()), 0);
        EXPECT_LE(bubble.X() + bubble.Width(), Home().Width());
        hand.Tap({540, 700});
        game.Pass(0.1);
        EXPECT_FALSE(Home().Find("RewardBubble"));
    }
}

TEST_F(SharedWidgetTest, APreviewButtonNamesTheUnlockLevel)
{
    auto &holder = Home().AddNew(GuiGameStage::UI_PreviewButton::CreateInstance());
    UIController::PreViewBtnLanguage(holder, ActivityType::Race);
    EXPECT_EQ(holder.Title(), Format("Level {0}", GameEntry::ConfigManager().GetActivityUnlockLevel(ActivityType::Race)));
}

TEST_F(SharedWidgetTest, CardPacksOpenInTurn)
{
    RewardSetInfo prize;
    prize.GoldCnt = 10;
    prize.commonCard = prize.rareCard = 1;
    Data().AddProp(prize, "test");
    auto &coins = Home().AddNew(GuiGameStage::UI_RewardItemCom::CreateInstance());
    auto &pack = Home().AddNew(GuiGameStage::UI_RewardItemCom::CreateInstance());
    const Task<> opening = PlayCardAnimation(GetCardsDic(GetRewardTypeCnt(prize), {&coins, &pack}));
    EXPECT_TRUE(Shows(cards));
    EXPECT_TRUE(coins.m_icon.Visible());
    // The icon of the pack is hidden while its cards are being shown, but that of the coins stays.
    EXPECT_FALSE(pack.m_icon.Visible());
    // The limit of six windows turns an opening that never ends into a failure instead of an
    // endless loop.
    for(int window = 0; window < 6 && !opening.Done(); ++window)
        SeeCards();
    EXPECT_TRUE(opening.Done());
}
