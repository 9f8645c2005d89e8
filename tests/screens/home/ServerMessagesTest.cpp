#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/NoticeNRewardData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/ForcedUpdateInfo.h"
#include "engine/gui/List.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/device/CrossPlatformManager.h"
#include "platform/device/PlatformUtilityManager.h"
#include "platform/social/FacebookManager.h"
#include "tests/support/PlayTest.h"
#include "ui/screens/common/AnimationController.h"

namespace
{
constexpr UISortingOrder notice = UISortingOrder::NoticeNRewardUI_UIView, update = UISortingOrder::ForcedUpdateUI_UIView,
                         chest = UISortingOrder::OpenChestUI_UIView, social = UISortingOrder::FacebookActionUI_UIView,
                         settings = UISortingOrder::SettingWin_UIView;

// While it lives, the device only notes the links that it is asked to open.
struct Browser
{
    struct Device final : PlatformHelper
    {
        explicit Device(std::vector<std::string> &opened) : opened(opened) {}
        void OpenNativeUrl(const std::string &url) override { opened.push_back(url); }
        std::vector<std::string> &opened;
    };
    // Declared before the platform because members are built in this order and the device keeps a
    // reference to the list. On the way out the platform goes first, while the list still exists.
    std::vector<std::string> opened;
    CrossPlatformManager platform{std::make_unique<Device>(opened)};
};

// One run of the game, for a player who may come back.
struct Visit final : PlayTest
{
    // The folder comes from the caller and outlives the visit, so the next visit finds what this
    // one saved.
    explicit Visit(const TemporaryFolder &folder) : PlayTest({.level = 6, .folder = folder.path.string()}) { EXPECT_TRUE(game.Start()); }
    // Google Test leaves TestBody pure, and a visit is created by hand inside another test, so an
    // empty one is needed.
    void TestBody() override {}
};

int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
NoticeNRewardData &Notice() { return GameEntry::DataManager().NoticeNReward; }
}

TEST(Links, OnlyPagesOfTheWebAndOfStoresAreOpened)
{
    Browser browser;
    // Refused are an empty link, a scheme with nothing behind it, local paths, an option, a
    // script, and web addresses with a space or line break in or before them.
    for(const char *link : {"", "https://", "file:///etc/passwd", "/usr/bin/xterm", "--manual", "javascript:alert(1)", " https://a.example",
                            "https://a.example/ --new-window", "https://a.example/\nb"})
        EXPECT_FALSE(PlatformUtilityManager::OpenNativeUrl(link)) << link;
    const std::vector<std::string> good = {"https://a.example/?id=1&b=2", "http://a.example", "market://details?id=a", "itms-apps://a/b"};
    for(const std::string &link : good)
        PlatformUtilityManager::OpenNativeUrl(link);
    // Comparing the whole list also proves that none of the refused links reached the device.
    EXPECT_EQ(browser.opened, good);
}

// Announcements, the update prompt and the account windows.
struct ServerMessagesTest : PlayTest
{
    ServerMessagesTest() : PlayTest({.level = 6, .services = "login=yes"})
    {
        FacebookManager::IsLogin = false;
        EXPECT_TRUE(game.Start());
        game.Pass(1);
    }
    ~ServerMessagesTest() override { FacebookManager::IsLogin = false; }
    void Open(UISortingOrder screen)
    {
        GameEntry::UIManager().OpenUI(screen);
        game.Pass(0.5);
    }
    // Goes through the settings window each time, as a player would. An empty picture name means
    // that none is taken.
    void Ask(const std::string &button, const std::string &picture)
    {
        Open(settings);
        Press(settings, "SettingCom." + button);
        ASSERT_TRUE(WaitFor([&] { return Shows(social); }));
        game.Pass(0.5);
        if(!picture.empty())
            hand.TakePicture(picture);
    }
};

TEST_F(ServerMessagesTest, AnUpdateLeadsToTheStoreAndOnlyAnOptionalOneCloses)
{
    // With button 1 the prompt can be closed and its link is opened as given. With button 0 it
    // cannot be closed, and as its link is no web page, the store page is opened instead.
    struct Case
    {
        int button;
        std::string link, opened;
    } cases[] = {{1, "https://a.example/new", "https://a.example/new"}, {0, "file:///bin/sh", GameConfig::StorePage}};
    // The row is shared with the running game, so it is overwritten in place, and this has to
    // happen before the window opens and reads it.
    auto &row = const_cast<ForcedUpdateInfo &>(*GameEntry::ConfigManager().ForcedUpdateInfoDic->Find(1));
    for(const auto &[button, link, opened] : cases)
    {
        // A new browser per round starts with an empty list, so exactly one link is expected each
        // time.
        Browser browser;
        row = {1, 1, button, link};
        Open(update);
        hand.TakePicture(Format("update-{0}", button));
        EXPECT_EQ(Part(update, "com_UI.btn_Close").OnScreen(), button == 1);
        hand.Tap({540, 1800});
        Press(update, "com_UI.btn_Jump");
        game.Pass(0.5);
        EXPECT_EQ(browser.opened, std::vector{opened});
        EXPECT_EQ(!Shows(update), button == 1);
    }
}

TEST_F(ServerMessagesTest, ALongNoticeWithoutAGiftIsScrolledAndOpensNoChest)
{
    std::string words;
    // Eight repetitions make the text longer than the page. The braces and square brackets are
    // there because the game's own texts use such marks for formatting.
    for(int i = 0; i < 8; ++i)
        words += "Fresh bread, {buns=2} and [b]cakes[/b] wait on the shelves. ";
    Notice().ReceiveAnnouncement(1, {{"title", "The bakery is open"}, {"content", words}});
    Open(notice);
    auto &page = dynamic_cast<gui::List &>(Part(notice, "com_NoticeNReward.tag_Desc"));
    // Remembered before the drag. The finger moves up by 150 and the text has to follow by more
    // than 50.
    const float top = page.RowAt(0)->Center().y;
    hand.TakePicture("notice-long");
    hand.Drag(page.Center(), page.Center() - Vec2{0, 150});
    game.Pass(1);
    EXPECT_LT(page.RowAt(0)->Center().y, top - 50);
    Press(notice, "com_NoticeNReward.btn_Get");
    game.Pass(0.5);
    EXPECT_FALSE(Shows(notice) || Shows(chest));
    EXPECT_FALSE(Notice().needPop);
}

TEST(Notice, ItsGiftIsOwnedOnceWhereverTheGameEnds)
{
    const TemporaryFolder folder;
    // Kept outside the visits, since all later amounts are compared with what the player owned in
    // the first one.
    int coins = 0;
    {
        Visit first(folder);
        coins = Coins();
        Notice().ReceiveAnnouncement(1, {{"title", "Sorry"}, {"coins", "30"}});
        // The same announcement, number 2, arrives twice but counts once: 30 + 200 = 230 coins are
        // owed, not 430.
        for(int again = 0; again < 2; ++again)
            Notice().ReceiveAnnouncement(2, {{"title", "News"}, {"content", "The bakery is open!"}, {"coins", "200"}, {"hint", "2"}});
        first.game.Pass(0.1);
    }
    // The first return leaves the gift untouched, the second takes it. On both the coins are still
    // the old ones when the notice shows, so the gift survives a run in which nobody took it.
    for(const bool takes : {false, true})
    {
        Visit next(folder);
        ASSERT_TRUE(next.WaitFor([&] { return next.Shows(notice); })) << "the gift is out of reach";
        next.game.Pass(0.8);
        EXPECT_EQ(Coins(), coins);
        if(!takes)
            continue;
        next.hand.TakePicture("notice");
        // The second press falls on a notice that has already been answered and must not add
        // another 200 or 30.
        for(int tap = 0; tap < 2; ++tap)
            next.Press(notice, "com_NoticeNReward.btn_Get");
        EXPECT_TRUE(next.Shows(chest));
    }
    Visit last(folder);
    last.game.Pass(2);
    EXPECT_FALSE(last.Shows(notice));
    EXPECT_EQ(Coins(), coins + 230);
}

TEST_F(ServerMessagesTest, OnlyTheFirstLoginPaysHoweverItsWindowIsClosed)
{
    const int coins = Coins();
    Ask("Btn_Facebook", "social-reward");
    // The coins are owned as soon as the window shows, while the counter still has the old amount.
    // It catches up after the window has been closed, here by a tap rather than by a button.
    EXPECT_EQ(Coins(), coins + 100);
    EXPECT_EQ(GameEntry::AnimationController().ShownGold(), coins);
    hand.Tap({540, 1850});
    game.Pass(3);
    EXPECT_FALSE(Shows(social) || Shows(settings));
    EXPECT_EQ(GameEntry::AnimationController().ShownGold(), coins + 100);

    // The player is logged in by now, so the same button leads to the question about logging out.
    Ask("Btn_Facebook", "social-logout");
    Press(social, "FacebookLogoutSureCom.NoBtn");
    game.Pass(0.5);
    EXPECT_TRUE(FacebookManager::IsLogin);
    Ask("Btn_Facebook", "");
    Press(social, "FacebookLogoutSureCom.YesBtn");
    game.Pass(2);
    EXPECT_FALSE(FacebookManager::IsLogin);
    hand.TakePicture("social-out");
    Press(social, "FacebookLoginNormalCom.n13");
    game.Pass(0.5);

    Ask("Btn_Facebook", "social-in");
    Press(social, "FacebookLoginNormalCom.n13");
    game.Pass(0.5);
    EXPECT_FALSE(Shows(social) || Shows(UISortingOrder::WaitUI_UIView));
    // Still the 100 coins of the first login, after the logout and another visit to the window.
    EXPECT_EQ(Coins(), coins + 100);
}

TEST_F(ServerMessagesTest, OnlyTheFirstLikePaysAndLaterOnesLeadToThePage)
{
    Browser browser;
    // Rounds seconds to the nearest minute, so the few seconds that pass do not matter: 3597 + 30
    // = 3627, and 3627 / 60 gives 60 in whole numbers.
    const auto minutes = [] { return (GameEntry::DataManager().PlayerHpData.infiniteHpTime + 30) / 60; };
    Ask("Btn_Like", "social-like");
    Press(social, "FacebookLikeCom.CloseBtn");
    game.Pass(0.5);
    EXPECT_EQ(minutes(), 0);
    Ask("Btn_Like", "");
    Press(social, "FacebookLikeCom.OpenBtn");
    // Neither of these presses opens the page. The one link in the browser comes from OpenBtn.
    for(int tap = 0; tap < 2; ++tap)
        Press(social, "FacebookLikeCom.LikeBtn");
    EXPECT_EQ(browser.opened.size(), 1u) << "only the link opens the page";
    game.Pass(3);
    Open(settings);
    EXPECT_FALSE(Part(settings, "SettingCom.Btn_Like.n7").OnScreen());
    // Once the reward has been paid, the button skips the window and opens the page directly,
    // which makes the second link.
    Press(settings, "SettingCom.Btn_Like");
    EXPECT_FALSE(Shows(social));
    EXPECT_EQ(minutes(), 60);
    EXPECT_EQ(browser.opened.size(), 2u);
}
