/*
 * Plays the card side of the album: packs that turn their cards, duplicates that become debris,
 * debris exchanged for new packs, books with a prize, and the merge with the server's copy. A test
 * puts cards or debris into CollectionData, drives the screens by taps, then compares what they
 * show with that data. The waits in between decide which moment of an animation is checked.
 */
#include "data/config/ConfigManager.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "tests/screens/album/AlbumTest.h"
#include "tests/support/FakeActivity.h"
#include "ui/GuiCardCollect/UI_CardDebrisUI.h"
#include "ui/GuiCardCollect/UI_CardDrewUI.h"
#include "ui/GuiCardCollect/UI_CardGroupUI.h"
#include "ui/GuiGameStage/UI_CardGroupBookitem.h"
#include "ui/screens/common/CardPacks.h"

using GuiCardCollect::UI_CardItem;

struct CardsTest : AlbumTest
{
    auto &Book(int index) { return RowOf<GuiGameStage::UI_CardGroupBookitem>(Album().m_CardsList, index); }
    auto &Group() { return Window<GuiCardCollect::UI_CardGroupUI>(CardGroupUI_UIView); }
    auto &Draw() { return Window<GuiCardCollect::UI_CardDrewUI>(cards); }
    UI_CardItem &Card(int index) { return RowOf<UI_CardItem>(Group().m_CardGroupCom.m_Cards, index); }
    bool Prompts()
    {
        return WaitFor([&] { return Draw().m_ContinueText.Visible(); });
    }
    // SetFirstGuide comes first so that the guide of the first test stays out of the way. The
    // cards go in before the album opens, so its first look already counts them.
    void OpenCardsWith(const std::vector<int> &owned)
    {
        Collection().SetFirstGuide();
        Collection().AddCards(owned);
        OpenAlbum(Album().m_CollectPage2);
    }
};

TEST_F(CardsTest, TheFirstCardLeadsThroughTheGuideOnce)
{
    Data().AddProp(RewardCounts{{RewardType::commonCard, 1}}, "test");
    ComeHome();
    ASSERT_TRUE(Opens(cards));
    SeeCards();
    auto &button = Home().m_BottomCom.m_Btn_Bottom1;
    EXPECT_EQ(button.m_redMark.PageName(), "yes");
    EXPECT_EQ(button.m_text_red.GetText(), "1");
    EXPECT_TRUE(Collection().newCardCountLst.empty());

    ASSERT_TRUE(WaitFor([&] { return Home().Find("GuideCover") && !gui::InputLock::Held(); }));
    TapAndWait(button);
    ASSERT_TRUE(Shows(CardHelpUI_UIView));
    hand.TakePicture("card-help");
    hand.Press(Key::Escape);
    game.Pass(0.6);
    hand.TakePicture("card-guide");
    // Neither the home button nor the first tab may react now. The two page names are joined, so
    // "albumcards" proves both at once: the menu stayed on the album and the album on its cards.
    TapAndWait(Home().m_BottomCom.m_Btn_Bottom2);
    TapAndWait(Album().m_CollectPage1);
    ASSERT_EQ(Home().m_MenuType.PageName() + Album().m_PageCtrl.PageName(), "albumcards") << "only the book takes a tap";

    TapAndWait(Book(0).m_BookItem);
    ASSERT_TRUE(Shows(CardGroupUI_UIView));
    EXPECT_TRUE(Collection().isFirstGetCardReward);
    EXPECT_EQ(Collection().newCard, 0);
    TapAndWait(Group().m_CardGroupCom.m_CloseBnt);
    TapAndWait(Home().m_BottomCom.m_Btn_Bottom2);
    EXPECT_EQ(Home().m_MenuType.PageName(), "home");
    TapAndWait(button);
    EXPECT_FALSE(Shows(CardHelpUI_UIView));
}

TEST_F(CardsTest, APackShowsItsCardsInFoursAndDuplicatesBecomeDebris)
{
    // Cards turn four at a time: 9, 6, -4, 1, then -9 and 2, which is why the counter reads x2
    // after the first four. A negative number is a duplicate of that card and ends as debris. The
    // amount is not the number itself: -9 gives +10.
    Screens().OpenUI(cards, CardDraw{{RewardType::rareCard, Home().m_Btn_Setting}, {9, 6, -4, 1, -9, 2}});
    game.Pass(0.2);
    EXPECT_FALSE(Home().m_Btn_Setting.Visible()) << "the pack has left its place";
    TapAnywhere(); // too early to count
    ASSERT_TRUE(WaitFor([&] { return Draw().m_Card2.m_Face.PageName() == "front"; })) << "a duplicate shows its face first";
    hand.TakePicture("cards-turning");
    ASSERT_TRUE(Prompts());
    game.Pass(1);
    hand.TakePicture("cards-turned");
    EXPECT_EQ(Draw().m_Card2.m_Face.PageName(), "piece");
    EXPECT_EQ(Draw().m_Card2.m_Pieces.GetText(), "+4");
    EXPECT_EQ(Draw().m_CardCount.GetText(), "x2");

    TapAnywhere();
    game.Pass(0.1);
    ASSERT_TRUE(Prompts());
    EXPECT_EQ(Draw().m_Card0.m_Pieces.GetText(), "+10");
    TapAnywhere();
    game.Pass(0.35);
    hand.TakePicture("cards-flying");
    // The wait ends when the card hides, and its centre then tells where it landed: within 1 of
    // the album button.
    ASSERT_TRUE(WaitFor([&] { return !Draw().m_Card0.Visible(); }, 0.4));
    EXPECT_LT((Draw().m_Card0.Center() - Home().m_BottomCom.m_Btn_Bottom1.Center()).Length(), 1);
    EXPECT_TRUE(WaitFor([&] { return !Shows(cards); }, 1));
    EXPECT_TRUE(Home().m_Btn_Setting.Visible());
    ExpectPeace();
}

TEST_F(CardsTest, EveryTwoHundredDebrisAreExchangedWhileTheAlbumShows)
{
    OpenCardsWith({1, 9});
    // One short of the 200 a pack costs, so two seconds pass without an exchange.
    Collection().AddCardDebris(199);
    game.Pass(2);
    hand.TakePicture("album-cards");
    EXPECT_FALSE(Shows(cards));
    EXPECT_EQ(Album().m_CardsNum.GetText(), "1/4");
    TapAndWait(Album().m_CardBar);
    ASSERT_TRUE(Shows(CardDebrisUI_UIView));
    hand.TakePicture("card-debris");
    TapAndWait(Window<GuiCardCollect::UI_CardDebrisUI>(CardDebrisUI_UIView).m_Com.m_closeBtn);

    // 199 + 251 = 450, which pays for two packs and leaves 50. The first brings the missing 8; the
    // second repeats a card, whose 8 or 10 debris make 58 or 60.
    Collection().AddCardDebris(251);
    for(int pack = 0; pack < 2; ++pack)
    {
        ASSERT_TRUE(Opens(cards));
        // Each exchange runs the bar down to about zero, whatever is left over. The remainder is
        // only checked on the bar after the last pack.
        EXPECT_NEAR(Album().m_CardBar.Value(), 0, 10);
        SeeCards();
    }
    game.Pass(2);
    EXPECT_FALSE(Shows(cards));
    EXPECT_TRUE(Collection().IsHaveCard(8)) << "the missing one of the best cards comes first";
    EXPECT_TRUE(Collection().CardDebris == 58 || Collection().CardDebris == 60) << "the second card was a duplicate";
    EXPECT_EQ(Album().m_CardBar.Value(), Collection().CardDebris);
    EXPECT_TRUE(Album().m_CardBar.m_Pack.Visible());
    ExpectPeace();
}

// No button leads to this window, so the test opens it.
TEST_F(CardsTest, BothButtonsOfTheConvertWindowOnlyCloseIt)
{
    OpenCardsWith({1});
    Collection().AddCardDebris(50);
    for(const char *button : {"Com.CloseBtn", "Com.useBtn"})
    {
        ASSERT_TRUE(GameEntry::UIManager().OpenUI(CardConvertUI_UIView));
        game.Pass(0.7);
        hand.TakePicture("card-convert");
        TapAndWait(Part(CardConvertUI_UIView, button));
        EXPECT_FALSE(Shows(CardConvertUI_UIView)) << button;
    }
    EXPECT_EQ(Collection().CardDebris, 50);
    ExpectPeace();
}

TEST_F(CardsTest, AnInterruptedExchangeCostsNothing)
{
    OpenCardsWith({1});
    Collection().AddCardDebris(200);
    // 200 debris start an exchange, and the held lock shows that it is under way. Closing home now
    // must free the lock, bring no pack and leave the 200 whole.
    game.Pass(0.7);
    ASSERT_TRUE(gui::InputLock::Held());
    Screens().CloseUI(home);
    game.Pass(2);
    EXPECT_FALSE(gui::InputLock::Held() || Shows(cards));
    EXPECT_EQ(Collection().CardDebris, 200);
}

TEST_F(CardsTest, ABookShowsItsCardsByStarsAndLeadsToTheOthers)
{
    Data().LevelData.SetLevelIndex(60);
    FakeActivity pass(ActivityType::BattlePass); // the third book leads there; the daily challenge of the second is not on
    OpenCardsWith({1, 2, 4, 5, 6, 7, 9, 10});
    TapAndWait(Book(3).m_BookItem);
    EXPECT_FALSE(Shows(CardGroupUI_UIView)) << "it is locked";
    TapAndWait(Book(0).m_BookItem);
    EXPECT_EQ(Card(0).m_title.GetText() + ", " + Card(2).m_title.GetText(), "The Golden Till, Captain Duck");
    // The first book holds cards 1 to 9. Opening it takes its own cards off the list of new ones,
    // so only 10, from another book, remains.
    EXPECT_EQ(Collection().newCardsThisTimeLst, std::vector{10});

    TapAndWait(Card(1));
    EXPECT_TRUE(Group().m_TipsCom.Visible() && !Shows(CardLookUI_UIView));
    hand.TakePicture("album-book");
    TapAndWait(Card(0));
    ASSERT_TRUE(Shows(CardLookUI_UIView));
    hand.TakePicture("card-look");
    // This tap falls on the same spot while the card is enlarged, and puts it back. Its cell must
    // be opaque again, and only this card counts as seen: "no" for it, "yes" for the third cell.
    TapAndWait(Card(0));
    EXPECT_FALSE(Shows(CardLookUI_UIView) || Group().m_TipsCom.Visible());
    EXPECT_EQ(Card(0).Alpha(), 1);
    EXPECT_EQ(Card(0).m_isNew.PageName() + Card(2).m_isNew.PageName(), "noyes");
    EXPECT_TRUE(Collection().IsViewCard(9) && !Collection().IsViewCard(6));

    auto &window = Group().m_CardGroupCom;
    // The arrows lead from the first book to the third. The first has no left arrow, and the third
    // no right one, although a fourth, locked book exists.
    EXPECT_FALSE(window.m_LBtn.Visible() || window.m_GoBtn.OnScreen());
    TapAndWait(window.m_RBtn);
    TapAndWait(Card(7));
    EXPECT_FALSE(window.m_GoBtn.OnScreen());
    TapAndWait(window.m_RBtn);
    hand.TakePicture("album-third-book");
    EXPECT_FALSE(window.m_ActivityIcon.Empty());
    EXPECT_EQ(window.m_title1.GetText(), "Harbour Days");
    EXPECT_FALSE(window.m_RBtn.Visible());
    TapAndWait(window.m_GoBtn);
    EXPECT_FALSE(Shows(CardGroupUI_UIView));
    EXPECT_EQ(Home().m_MenuType.PageName(), "home");
    EXPECT_EQ(pass.taps, 1);
}

TEST_F(CardsTest, ACompleteBookPaysOnceInAChest)
{
    OpenCardsWith({1, 2, 3, 4, 5, 6, 7, 8});
    const int before = Coins();
    TapAndWait(Book(0).m_RewardBtn);
    EXPECT_TRUE(Album().m_RewardTipCom.Visible());
    hand.TakePicture("album-prize-tip");

    Collection().AddCards({9});
    TapAndWait(Book(0).m_BookItem);
    ASSERT_TRUE(Shows(CardGroupUI_UIView)) << "it can be read without claiming it";
    TapAndWait(Group().m_CardGroupCom.m_CloseBnt);
    EXPECT_EQ(Coins(), before);

    // Two claims in a row, one by the hand and one sent straight to the button, must pay the 200
    // once.
    hand.Tap(Book(0).m_RewardBtn);
    Book(0).m_RewardBtn.Click();
    EXPECT_EQ(Coins(), before + 200);
    EXPECT_EQ(Home().m_MenuType.PageName(), "home");
    ASSERT_TRUE(Shows(chest));
    // The limit of 20 taps lets the test fail instead of hanging if the chest will not close.
    for(int tap = 0; tap < 20 && Shows(chest); ++tap)
        TapAndWait(*Shows(chest)->GetRootGcom());
    ExpectPeace();
    OpenAlbum(Album().m_CollectPage2);
    hand.TakePicture("album-book-claimed");
    EXPECT_TRUE(Book(0).m_FinishDesc.OnScreen() && !Book(0).m_RewardBtn.OnScreen());
}

TEST_F(CardsTest, APrizeOfOneKindShowsItselfAndFliesFromTheBook)
{
    // Rewrites the loaded table in place, before the album opens. A prize of a single kind takes
    // another path than the one above: no tip while cards are missing, and no chest when it is
    // claimed.
    const_cast<CardCcollectGroupInfo *>(CollectionData::CardGroups().front())->Reward = 201; // 30 coins
    OpenCardsWith({1, 2, 3, 4, 5, 6, 7, 8});
    const int before = Coins();
    TapAndWait(Book(0).m_RewardBtn);
    EXPECT_FALSE(Album().m_RewardTipCom.Visible());
    hand.TakePicture("album-one-prize");

    Collection().AddCards({9});
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
    game.Pass(0.1);
    hand.Tap(Book(0).m_RewardBtn);
    Book(0).m_RewardBtn.Click();
    EXPECT_EQ(Coins(), before + 30);
    EXPECT_FALSE(Shows(chest));
    ExpectPeace();
}

TEST_F(CardsTest, TheServersCopyReplacesTheCardsExceptWhereItIsDamaged)
{
    Collection().AddCards({1, 2});
    // A string where a list belongs is skipped, so 1 and 2 stay, but the good field beside it is
    // still taken and debris becomes 7.
    Collection().SyncToLocal(R"({"haveCardLis":"1","CardDebris":7})");
    EXPECT_EQ(Collection().haveCardLis, (std::vector{1, 2}));
    EXPECT_EQ(Collection().CardDebris, 7);
    // A proper list replaces the cards outright. unViewCard is not in this text and keeps 1 and 2,
    // while viewedModels is merged.
    Collection().SyncToLocal(R"({"haveCardLis":[3],"viewedModels":[9000]})");
    EXPECT_EQ(Collection().haveCardLis, std::vector{3});
    EXPECT_EQ(Collection().unViewCard, (std::vector{1, 2}));
    EXPECT_GT(Collection().viewedModels.size(), 1u) << "what was viewed here stays viewed";
}

TEST_F(CardsTest, DamagedDebrisDoesNotMeanPacksWithoutEnd)
{
    Collection().SyncToLocal(R"({"CardDebris":1000000000})");
    // Debris is capped when it is read: with 200 to a pack, a billion shrinks to 10000 at most,
    // enough for 50 packs.
    EXPECT_LE(Collection().CardDebris, 50 * CollectionData::DebrisForCard);
}
