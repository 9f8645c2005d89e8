/*
 * Plays the album's other two tabs, places and goods. The tests go from a tab to a tile, from the
 * tile to the window of its series and on to the viewer of a single good, and check on the way
 * which marks for new things vanish and which prizes are paid.
 */
#include "engine/scene/Showcase.h"
#include "tests/screens/album/AlbumTest.h"
#include "ui/GuiGameStage/UI_CollectModeShowUI.h"
#include "ui/GuiGameStage/UI_CollectSeriousUI.h"
#include "ui/GuiGameStage/UI_ListTileButton.h"
#include "ui/GuiGameStage/UI_TileItemButton.h"

struct GoodsTest : AlbumTest
{
    auto &Tile(int index) { return RowOf<GuiGameStage::UI_ListTileButton>(Album().m_TilesList, index); }
    auto &Series() { return Window<GuiGameStage::UI_CollectSeriousUI>(CollectSeriousUI_UIView); }
    // Takes the lock's page name, "yes" or "no", and searches the open series from the top. It
    // throws if nothing matches, since a reference cannot stand for "none".
    GuiGameStage::UI_TileItemButton &FirstGood(const std::string &locked)
    {
        const gui::List &list = Series().m_PiggyBankCom.m_ItemList;
        for(int i = 0; i < list.Count(); ++i)
            if(auto &item = RowOf<GuiGameStage::UI_TileItemButton>(list, i); item.m_Lock.PageName() == locked)
                return item;
        throw std::runtime_error("the series has no such good");
    }
};

TEST_F(GoodsTest, OnlyAnUnlockedPlaceCanBeChosen)
{
    OpenAlbum(Album().m_CollectPage1);
    hand.TakePicture("album-places");
    TapAndWait(*Album().m_BgList.RowAt(1));
    EXPECT_EQ(Collection().GetSelectBGID(), 2);
    hand.Tap({790, 1630});
    EXPECT_EQ(Collection().GetSelectBGID(), 2);
}

TEST_F(GoodsTest, ACompleteSeriesPaysOnceAndTheTotalsExplainThemselves)
{
    OpenAlbum(Album().m_CollectPage3);
    hand.TakePicture("album-goods");
    TapAndWait(Album().m_ModelsTop);
    EXPECT_TRUE(Album().m_ModelTipCom.m_TipsText.GetText().ends_with(" goods found"));
    hand.TakePicture("album-total-tip");

    const int before = Coins();
    constexpr int garden = 2;
    // The first tap on a complete series collects its 50 coins and holds the input until they have
    // arrived. Only the second tap opens the series, and it pays nothing more.
    hand.Tap(Tile(garden));
    EXPECT_TRUE(gui::InputLock::Held());
    EXPECT_FALSE(Album().m_ModelTipCom.Visible());
    game.Pass(3);
    ExpectPeace();
    TapAndWait(Tile(garden));
    EXPECT_TRUE(Shows(CollectSeriousUI_UIView));
    EXPECT_EQ(Coins(), before + 50);
}

TEST_F(GoodsTest, AGoodTurnsInTheViewerAndClosingItsSeriesMarksAllAsViewed)
{
    Collection().viewedModels.clear();
    OpenAlbum(Album().m_CollectPage1);
    EXPECT_TRUE(Album().m_GoodsNew.Visible() && !Album().m_CardsNew.Visible());
    TapAndWait(Album().m_CollectPage3);
    EXPECT_FALSE(Album().m_GoodsNew.Visible());
    // Looks for the first open tile among the first five. If there is none, the check below meets
    // the sixth tile.
    int open = 0;
    while(open < 5 && Tile(open).m_State.PageName() != "open")
        ++open;
    ASSERT_EQ(Tile(open).m_isNew.PageName(), "yes");
    Tile(open).Click();
    game.Pass(1);
    TapAndWait(FirstGood("yes"));
    EXPECT_TRUE(Series().m_ModelTipCom.m_TipsText.GetText().starts_with("Opens at level "));
    hand.TakePicture("album-series");

    TapAndWait(FirstGood("no"));
    auto &viewer = Window<GuiGameStage::UI_CollectModeShowUI>(CollectModeShowUI_UIView);
    hand.TakePicture("goods-viewer");
    const auto &good = dynamic_cast<scene::Showcase &>(*viewer.m_ModePosition.GetGuest());
    // The good has already turned by itself while the viewer opened. The drag of 500 to the right
    // takes 100 off, a fifth of its length, and the tolerance of 2 leaves no room for it to turn
    // on in the second that follows.
    const float turned = good.Turned();
    EXPECT_GT(turned, 10);
    hand.Drag({300, 900}, {800, 900});
    game.Pass(1);
    EXPECT_NEAR(good.Turned(), turned - 100, 2);
    TapAndWait(viewer.m_CloseBtn);
    EXPECT_FALSE(Shows(CollectModeShowUI_UIView));

    TapAndWait(Series().m_PiggyBankCom.m_Btn_Cancel);
    EXPECT_EQ(Tile(open).m_isNew.PageName(), "no");
    EXPECT_FALSE(Collection().GetUnViewedModeIds().empty());
    TapAndWait(Home().m_BottomCom.m_Btn_Bottom2);
    EXPECT_TRUE(Collection().GetUnViewedModeIds().empty()) << "leaving the album marks the other series too";
}
