/*
 * Plays the window that opens a chest, from the drop through the lid and the flight of the rewards
 * to its closing. The rewards go into the player's data right away, while the counters on the home
 * screen only follow as the flights land, so tests compare Coins() with ShownCoins(). Most cases
 * call Bring, OpenLid and then one more tap, in that order. ExpectPeace at the end checks that
 * nothing stays behind.
 */
#include "activities/album/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/RewardTest.h"
#include "ui/GuiGameStage/UI_NumFloat.h"
#include "ui/GuiGameStage/UI_OpenChestUI.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/home/chests/FullSCreenRewardUIPram.h"
#include "ui/screens/home/chests/OpenedChest.h"

using enum RewardType;

struct ChestWindowTest : RewardTest
{
    GuiGameStage::UI_OpenChestUI &Window() { return static_cast<GuiGameStage::UI_OpenChestUI &>(*Shows(chest)->GetRootGcom()); }
    bool LidIsUp() { return Window().m_Com_Chest.m_Loader_ChestOpen.Visible(); }
    bool Closes()
    {
        return WaitFor([&] { return !Shows(chest); }, 3);
    }

    // The window opens before the rewards are granted. Both orders must work.
    void Bring(const RewardCounts &rewards)
    {
        Screens().OpenUI(chest, OpenedChest{.rewards = rewards});
        Data().AddProp(rewards, "test");
    }
    void OpenLid()
    {
        TapAnywhere();
        game.Pass(1.3);
    }
    // Reads the kinds back from the page of each cell's type controller, in the order shown, so a
    // test can check both the order and what is still there.
    std::vector<RewardType> Cells()
    {
        std::vector<RewardType> types;
        for(int i = 0; i < Window().m_Rewards.ChildCount(); ++i)
            types.push_back(RewardType(static_cast<GuiGameStage::UI_RewardItemCom &>(Window().m_Rewards.ChildAt(i)).m_ItemType.Page()));
        return types;
    }
};

TEST_F(ChestWindowTest, OneTapOpensItAnotherSendsItOffAndNoOtherCounts)
{
    const int before = Coins();
    Bring({{GoldCnt, 500}, {InfiniteHpTime, 60}, {TipCnt, 2}});
    TapAnywhere(); // while it still drops
    game.Pass(0.3);
    EXPECT_TRUE(LidIsUp());
    TapAnywhere(); // while it opens
    game.Pass(10);
    ASSERT_TRUE(Shows(chest));
    EXPECT_EQ(Cells(), (std::vector{GoldCnt, InfiniteHpTime, TipCnt}));
    // The 500 coins are already owned, but the counter must hold the old number until the chest is
    // sent off.
    EXPECT_EQ(ShownCoins(), before);
    EXPECT_FALSE(Data().PlayerHpData.UpdateHp);

    TapAnywhere();
    game.Pass(0.5);
    hand.Tap(Page().m_Main); // while they fly
    EXPECT_TRUE(Shows(chest) && !Shows(UISortingOrder::GainUI_UIView));
    EXPECT_TRUE(Closes());
    ExpectPeace();
    EXPECT_EQ(Coins(), before + 500);
}

TEST_F(ChestWindowTest, LeftAloneItShakesAndOpensButNeverCloses)
{
    Bring({});
    game.Pass(1.2);
    EXPECT_TRUE(Window().m_Com_Chest.m_Ef_Idle.Playing());
    // At 4.9 seconds in all the lid is still down; ten seconds later it must have opened without a
    // tap.
    game.Pass(3.7);
    EXPECT_FALSE(LidIsUp());
    game.Pass(10);
    EXPECT_TRUE(LidIsUp());
    TapAnywhere();
    EXPECT_EQ(Flights().sky.Count(), 0) << "it was empty";
    EXPECT_TRUE(Closes());
}

TEST_F(ChestWindowTest, GoodsComeFirstAndStayWhileTheRestFlies)
{
    // Adds a set of its own to the table: two goods, 5 coins and 5 of another kind. The goods lead
    // the cells, and the tap that sends off the rest leaves just those two in place.
    RewardSetInfo &set = GameEntry::ConfigManager().rewardSetInfoDic.Change()[9000];
    set.id = 9000;
    set.GoldCnt = set.RevertCnt = 5;
    set.ModelUnlock = {101, 102};
    Data().AddProp(set, "test");
    Screens().OpenUI(chest, OpenedChest{.rewardId = 9000, .newChestType = 6});
    OpenLid();
    hand.TakePicture("chest-goods");
    EXPECT_EQ(Cells(), (std::vector{Model, Model, GoldCnt, RevertCnt}));
    TapAnywhere();
    EXPECT_EQ(Cells(), (std::vector{Model, Model}));
    EXPECT_TRUE(Closes());
    ExpectPeace();
}

TEST_F(ChestWindowTest, HoweverManyRewardsItHoldsAllAreSeen)
{
    for(const int count : {1, 2, 3, 4, 5, 6, 7, 12, 15})
    {
        RewardCounts rewards;
        for(int type = 1; type <= count; ++type)
            rewards.emplace_back(RewardType(type), 30);
        Screens().OpenUI(chest, OpenedChest{.rewards = rewards});
        OpenLid();
        ASSERT_EQ(int(Cells().size()), count);
        const gui::Component &cells = Window().m_Rewards;
        for(int i = 0; i < count; ++i)
        {
            const gui::Object &cell = cells.ChildAt(i);
            const float size = cell.Width() * cell.Scale().x;
            // The area where a cell's centre may lie, half a cell in from each side and above the
            // chest. With cells of 200 on a stage 1080 wide, x runs from 100 to 980, so no cell is
            // cut off at the edge.
            const Rect free = {size / 2, size / 2, game.app.stage.Size().x - size, Window().m_Com_Chest.ToStage({}).y - size};
            EXPECT_TRUE(free.Contains(cell.Center())) << i << " of " << count;
            // Centres more than one cell size apart keep two cells from covering each other.
            for(int other = 0; other < i; ++other)
                EXPECT_GT((cells.ChildAt(other).Center() - cell.Center()).Length(), size) << i << " of " << count;
        }
        Screens().CloseUI(chest);
    }
}

TEST_F(ChestWindowTest, EveryKindOfChestHasItsTwoPictures)
{
    std::vector<OpenedChest> kinds = {{.picture = "streak_4"}, {.chestType = 99}};
    for(int type = 0; type <= 16; ++type)
        kinds.push_back({.chestType = type});
    for(int type = 1; type <= 6; ++type)
        kinds.push_back({.newChestType = type});
    std::set<std::string> pictures;
    for(const OpenedChest &kind : kinds)
    {
        Screens().OpenUI(chest, kind);
        game.Pass(0.1);
        const auto &picture = Window().m_Com_Chest;
        EXPECT_FALSE(picture.m_Loader_Chest.Empty() || picture.m_Loader_ChestOpen.Empty()) << picture.m_Loader_Chest.PictureUrl();
        pictures.insert(picture.m_Loader_Chest.PictureUrl());
        Screens().CloseUI(chest);
    }
    // 25 chests are opened: 17 by type, six new ones that share three pictures, one named by its
    // picture, and type 99, which adds none. That makes 17 + 3 + 1 = 21.
    EXPECT_EQ(pictures.size(), 17u + 3 + 1) << "the new ones go in pairs, an unknown one looks like the last";
}

TEST_F(ChestWindowTest, ItStaysUntilEachPackOfCardsWasSeen)
{
    const auto &collection = Data().Get<CollectionData>();
    Bring({{commonCard, 2}, {rareCard, 1}});
    OpenLid();
    TapAnywhere();
    ASSERT_TRUE(Shows(cards));
    // With the first pack open only the rare one still waits, so the two common cards did not
    // queue as two packs. Seeing two packs is therefore enough to close the chest.
    EXPECT_EQ(collection.NextWaitingPack(), CardRewardType::rare);
    SeeCards();
    EXPECT_TRUE(Shows(chest) && Shows(cards) && !collection.NextWaitingPack());
    SeeCards();
    EXPECT_FALSE(Shows(chest) || Shows(cards));
}

TEST_F(ChestWindowTest, ChestsThatComeAtOnceWaitForTheirTurn)
{
    const int before = Coins();
    Bring({{GoldCnt, 10}});
    Bring({{GoldCnt, 200}, {TipCnt, 1}});
    OpenLid();
    EXPECT_EQ(Cells().size(), 1u);
    TapAnywhere();
    // Ends either when the chest is gone or when its lid is down again for the next one. The check
    // after it tells the two apart.
    ASSERT_TRUE(WaitFor([&] { return !Shows(chest) || !LidIsUp(); }));
    ASSERT_TRUE(Shows(chest)) << "whoever waits for it never sees it closed in between";
    OpenLid();
    EXPECT_EQ(Cells().size(), 2u);
    // All 210 coins are owned by now, but only the first chest's 10 have been sent to the counter.
    EXPECT_EQ(ShownCoins(), before + 10);
    TapAnywhere();
    EXPECT_TRUE(Closes());
    ExpectPeace();
}

TEST_F(ChestWindowTest, ClosedFromOutsideAtAnyMomentItLeavesNothingBehind)
{
    for(int moment = 0; moment < 12; ++moment)
    {
        SCOPED_TRACE(moment);
        Bring({{GoldCnt, 10}, {InfiniteHpTime, 5}, {TipCnt, 1}});
        // Each round taps once more, every 0.15 seconds, so the window is closed at moments from 0
        // to 1.65 seconds after it came.
        for(int i = 0; i < moment; ++i)
        {
            TapAnywhere();
            game.Pass(0.15);
        }
        Screens().CloseUI(chest);
        game.Pass(0.05);
        ExpectPeace();
    }
}

namespace
{
struct Host final : ScreenOf<GuiGameStage::UI_NumFloat>, ChestHost
{
    void AfterRewardAnimation() override { ++told; }
    // Static, because the window system creates the screen and the test holds no instance to ask.
    // Each case sets it back to 0.
    static inline int told = 0;
};
}

TEST_F(ChestWindowTest, OverAnActivityNothingFliesUnlessCardsLeadHome)
{
    using enum UISortingOrder;
    // Over an activity the coins are counted at once, the host is told once and stays open. A card
    // pack turns all of that round: the host closes, the rewards fly, and the host is never told.
    const struct
    {
        UISortingOrder host;
        RewardType second;
        bool flies;
    } cases[] = {{BattlePassActivityUI_UIView, TipCnt, false},
                 {ActivityInstanceUI_UIView, TipCnt, false},
                 {BattlePassActivityUI_UIView, rareCard, true}};
    for(const auto &[host, second, flies] : cases)
    {
        const Screen<Host> known(host);
        Host::told = 0;
        Screens().OpenUI(host);
        Bring({{GoldCnt, 40}, {second, 1}});
        game.Pass(0.4); // or the first tap would belong to the previous window
        OpenLid();
        TapAnywhere();
        game.Pass(0.05);
        EXPECT_EQ(Flights().sky.Count() > 0, flies);
        EXPECT_EQ(ShownCoins() == Coins(), !flies);
        EXPECT_EQ(Host::told, !flies);
        EXPECT_EQ(!Shows(host), flies);
        if(flies && WaitFor([&] { return Shows(cards); }))
            SeeCards();
        EXPECT_TRUE(Closes());
        Screens().CloseUI(host);
        ExpectPeace();
    }
}

TEST_F(ChestWindowTest, AFullScreenOfRewardsIsGivenOnceAndOneThatIsUnknownStillCloses)
{
    static constexpr UISortingOrder gift = UISortingOrder::FullSCreenRewardUI_UIView;
    for(const auto &[id, coins] : {std::pair{101, 200}, {98765, 0}})
    {
        const int before = Coins();
        // The gift is opened twice but must pay once: 200 coins for 101, nothing for the unknown
        // id. With nothing to fly, the unknown one has only 0.3 seconds to close instead of 2.
        for(int again = 0; again < 2; ++again)
            Screens().OpenUI(gift, FullSCreenRewardUIPram{.RewardId = id, .TipText = "回归介绍", .AnalyseText = "gift"});
        EXPECT_EQ(Coins(), before + coins);
        game.Pass(1);
        EXPECT_EQ(ShownCoins(), before);
        TapAnywhere();
        TapAnywhere();
        EXPECT_TRUE(WaitFor([&] { return !Shows(gift); }, coins ? 2 : 0.3));
        ExpectPeace();
        EXPECT_EQ(Coins(), before + coins);
    }
}
