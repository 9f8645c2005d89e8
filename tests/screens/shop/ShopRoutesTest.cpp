/*
 * Follows the ways into the shop and out again when coins or lives run short. NoCoinsTest crosses
 * six wishes with three outcomes of the free video: Arrive sets the scene, AskForWhatCostsCoins
 * makes the wish, and Windows names what is open afterwards so that it can be compared with a
 * table. The tests after it cover boosters, the window for missing lives, lives from the bank, and
 * coins that fly to the counter after a purchase.
 */
#include "data/player/GameConfigData.h"
#include "data/player/RegionData.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/ui/UISortingOrder.h"
#include "net/protocol/Messages.pb.h"
#include "platform/store/PlayerDataManager.h"
#include "tests/support/ShopTest.h"
#include "tests/support/StandInActivity.h"
#include "tests/support/WithServer.h"
#include "ui/screens/home/UIController.h"

static constexpr UISortingOrder props = UISortingOrder::PurchasePropUIWin_UIView;

// ---- no coins ----

namespace
{
// The order matters: the value is the index into the table of expected windows in
// LeadsToCoinsAndBack, so a new wish needs its row at the same place.
enum class Want
{
    Plus,
    Booster,
    LivesAtHome,
    PropInLevel,
    Rescue,
    LivesForRetry
};
enum class Video
{
    Watched,
    Declined,
    NoneLeft
};

struct NoCoinsTest : ShopTest, testing::WithParamInterface<std::tuple<Want, Video>>
{
    const Want want = std::get<Want>(GetParam());
    const Video video = std::get<Video>(GetParam());
    // Must stay below want, since members are initialised in the order of their declaration.
    const bool atHome = want == Want::Plus || want == Want::Booster || want == Want::LivesAtHome;

    void Arrive()
    {
        if(atHome)
            ASSERT_TRUE(GoHome(24));
        else if(want == Want::PropInLevel)
            Enter(21);
        else if(want == Want::Rescue)
            LoseALevel();
        else
            LoseTheLastLife();
    }
    // Plus and Rescue need a single press and return at once. The others go through a window for
    // props or lives, whose buy button is pressed at the end. For LivesForRetry nothing is opened
    // here, because losing the last life has already brought up the window.
    void AskForWhatCostsCoins()
    {
        if(want == Want::Plus)
            return Press(home, "Btn_PlayerGold");
        if(want == Want::Rescue)
            return Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
        if(want == Want::Booster)
            GameEntry::UIManager().OpenUI(before);
        if(want == Want::Booster || want == Want::PropInLevel)
            GameEntry::UIManager().OpenUI(props, atHome ? PropType::PreMagnet : PropType::Tip);
        if(want == Want::LivesAtHome)
        {
            // Comes before the press, so that the window opens with lives missing and has
            // something to refill.
            UseUpLives();
            Press(home, "Btn_PlayerHp");
        }
        game.Pass(0.5);
        Shows(props) ? Press(props, "PurchasePropCom.Btn_Purchase") : Press(lives, "PurchaseLivesCom.Btn_Refill");
    }
    // Describes the screen as one text: the page of the home screen or "level", then the open
    // windows in the fixed order of the table and not in the order in which they were opened. A
    // failed level gives "level failed", the lives window at home "home-page lives".
    std::string Windows()
    {
        std::string open = Shows(home) ? Shows(home)->GetRootGcom()->FindController("MenuType")->PageName() + "-page" : "level";
        const std::pair<UISortingOrder, const char *> windows[] = {{failed, " failed"}, {before, " before"},   {props, " props"},
                                                                   {lives, " lives"},   {freeCoins, " video"}, {shop, " shop"}};
        for(const auto &[screen, name] : windows)
            open += Shows(screen) ? name : "";
        return open;
    }
};
}

TEST_P(NoCoinsTest, LeadsToCoinsAndBack)
{
    static constexpr struct
    {
        const char *afterVideo, *afterShop;
    } ways[] = {{"home-page", "shop-page"},     {"home-page", "shop-page"},       {"home-page lives", "shop-page"},
                {"level props", "level props"}, {"level failed", "level failed"}, {"level lives", "level before"}}; // by Want
    ASSERT_NO_FATAL_FAILURE(Arrive());
    // Five coins are too few for any of the wishes and make the sums below easy to follow: 5 + 25
    // from the video is 30, and 5 + 200 from the shop is 205.
    Own(5);
    // Uses up the allowance of free videos, however large it is, so that the offer of a video is
    // skipped.
    while(video == Video::NoneLeft && GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::FreeCoinReceive))
        GameEntry::DataManager().RewardAdInfo.WatchRewardAd(RewardADType::FreeCoinReceive);
    AskForWhatCostsCoins();
    game.Pass(1);
    ASSERT_EQ(Shows(freeCoins) != nullptr, video != Video::NoneLeft);
    if(Shows(freeCoins))
        Press(freeCoins, video == Video::Watched ? "n0.BtnVideo" : "n0.BtnClose");
    game.Pass(2);

    if(video == Video::Watched)
    {
        EXPECT_EQ(Windows(), ways[int(want)].afterVideo);
        EXPECT_EQ(Wallet().GoldCnt, 30);
        EXPECT_EQ(Reported("open_inpur", "open_position"), "");
    }
    else
    {
        // Pressing plus is no lack of coins in itself, so with a declined video it is reported as
        // a visit from home only. With no video left it is reported as a shortage as well. Rescue
        // gives the shortage alone, as it is not at home.
        const bool wasShort = want != Want::Plus || video == Video::NoneLeft;
        EXPECT_EQ(Reported("open_inpur", "open_position"), std::string(wasShort ? "没钱弹出 " : "") + (atHome ? "主页内购 " : ""));
        // At home the shop is a page of the home screen, so the shop window must be open in a
        // level and nowhere else.
        ASSERT_EQ(Shows(shop) != nullptr, !atHome);
        hand.Tap(Row(2)); // 200 coins
        game.Pass(5);
        if(want == Want::Rescue) // there it waits for the player
        {
            Press(shop, "Btn_Close");
            game.Pass(1);
        }
        EXPECT_EQ(Windows(), ways[int(want)].afterShop);
        EXPECT_EQ(Wallet().GoldCnt, 205);
    }
    EXPECT_FALSE(gui::InputLock::Held());
    if(atHome)
    {
        EXPECT_EQ(ShownCoins(), ToText(Wallet().GoldCnt));
    }
    if(want == Want::PropInLevel)
    {
        // The window for props still holds the level. Had the video or the shop left a pause
        // behind, cancelling this window would not be enough to let the player tap again.
        EXPECT_FALSE(Levels().CanPropClick());
        Press(props, "PurchasePropCom.Btn_Cancel");
        EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 1)) << "each window has ended its own pause";
    }
}

INSTANTIATE_TEST_SUITE_P(
    Shop, NoCoinsTest,
    testing::Combine(testing::Values(Want::Plus, Want::Booster, Want::LivesAtHome, Want::PropInLevel, Want::Rescue, Want::LivesForRetry),
                     testing::Values(Video::Watched, Video::Declined, Video::NoneLeft)),
    [](const auto &test) { return Format("Want{0}Video{1}", std::get<Want>(test.param), std::get<Video>(test.param)); });

TEST_F(ShopTest, ThreeBoostersAreBoughtBeforeALevel)
{
    ASSERT_TRUE(GoHome(24));
    const int price = 3 * GameEntry::DataManager().GameConfigData.GainProp1Cost;
    // The seven coins on top are what must remain, so a wrong price shows in the counter.
    Own(price + 7);
    // Spends whatever boosters the player starts with: the selector then leads to the purchase
    // window, and the 3 below are exactly those bought.
    Wallet().CostProp(PropType::PreMagnet, Wallet().AutoClearCnt);
    GameEntry::UIManager().OpenUI(before);
    game.Pass(1);
    Press(before, "GainUICom.MagnetSelector");
    See("buy-booster");
    Press(props, "PurchasePropCom.Btn_Purchase");
    game.Pass(1);
    EXPECT_EQ(Wallet().AutoClearCnt, 3);
    EXPECT_EQ(ShownCoins(), "7");
    EXPECT_EQ(Reported("coin_consume", "change_amount"), Format("{0} ", price));
    EXPECT_EQ(Reported("coin_consume", "prop3"), "3 ") << "the report counts what was bought";
    EXPECT_EQ(static_cast<gui::Component &>(Part(before, "GainUICom.MagnetSelector")).FindController("State")->PageName(), "on");
}

// ---- no lives ----

TEST_F(ShopTest, WhoDeclinesLivesAtHomeIsOfferedBundlesAndTheTreasureByTurns)
{
    static constexpr UISortingOrder gift = UISortingOrder::RemoveAdWin_UIView,
                                    treasure = UISortingOrder::StarChestUIWin_UIView; // any will do
    ASSERT_TRUE(GoHome(24));
    GameEntry::DataManager().RegionData.CurRegionCode = "RU"; // where videos empty the piggy bank, and such windows are reported
    StandInSeller gifts(ActivityType::LimitedGifts, gift), treasures(ActivityType::EndlessTreasure, treasure);
    // Opens the window for lives, turns it down and tells which offer followed. Both offers are
    // closed before it returns, so each call starts from the same screen.
    const auto decline = [&](bool byTheCross = true) -> std::string {
        GameEntry::UIController().OpenHpWinUI();
        game.Pass(0.5);
        byTheCross ? Press(lives, "PurchaseLivesCom.Btn_Cancel") : hand.Tap({540, 200});
        game.Pass(0.5);
        const char *const offered = Shows(gift) ? "gift" : Shows(treasure) ? "treasure" : "";
        GameEntry::UIManager().CloseUI(gift);
        GameEntry::UIManager().CloseUI(treasure);
        game.Pass(0.1);
        return offered;
    };
    EXPECT_EQ(decline(), "") << "there are lives left";
    UseUpLives();
    EXPECT_EQ(decline(false), "") << "a tap beside the window is no answer";
    for(const char *expected : {"gift", "treasure", "gift"})
        EXPECT_EQ(decline(), expected);
    // One value after three offers: the treasure was reported once, and the gifts are not part of
    // this report.
    EXPECT_EQ(Reported("adactivity_click", "act_positon"), "广告区无尽宝藏 ");
    // It would be the treasure's turn now, after the last gift.
    treasures.screen.reset();
    EXPECT_EQ(decline(), "gift") << "where one has nothing, the other steps in";
    treasures.screen = treasure;
    gifts.screen.reset();
    EXPECT_EQ(decline(), "treasure");
}

TEST_F(ShopTest, NobodyPaysForLivesThatAreNotMissing)
{
    ASSERT_TRUE(GoHome(24));
    Own(100);
    GameEntry::UIController().OpenHpWinUI();
    game.Pass(0.5);
    // Arrives while the window is already open, so the button still shows although there is
    // nothing left to refill. The press must then cost nothing.
    GameEntry::DataManager().AddProp({{RewardType::InfiniteHpTime, 30}}, "gift");
    Press(lives, "PurchaseLivesCom.Btn_Refill");
    game.Pass(0.5);
    EXPECT_EQ(Wallet().GoldCnt, 100);
    GameEntry::UIController().OpenHpWinUI();
    EXPECT_FALSE(Shows(lives));
}

TEST_F(ShopTest, WhoHasNoFreeLivesAtHomeIsShownWhereTheyComeFrom)
{
    ASSERT_TRUE(GoHome(21));
    // Counts errors from here on, so those logged while the game starts do not matter.
    const Log::Watch log;
    Press(home, "Btn_PlayerHp");
    game.Pass(0.5);
    See("lives-friends");
    Press(lives, "PurchaseLivesCom.Btn_FreeLives");
    See("lives-club");
    Press(UISortingOrder::TeamTipUI_UIView, "TeamTipCom.JoinBtn");
    EXPECT_FALSE(Shows(lives));
    EXPECT_EQ(Shows(home)->GetRootGcom()->FindController("MenuType")->PageName(), "club");
    EXPECT_EQ(log.errors, 0) << log.text;
}

TEST_F(ShopTest, FreeLivesLeadToTheInvitationAlsoBeforeThereAreClubs)
{
    constexpr UISortingOrder invitation = UISortingOrder::TeamTipUI_UIView;
    ASSERT_TRUE(GoHome(2));
    Press(home, "Btn_PlayerHp");
    See("lives-without-clubs");
    Press(lives, "PurchaseLivesCom.Btn_FreeLives");
    See("lives-clubs-later");
    EXPECT_FALSE(Shows(lives));
    Press(invitation, "TeamTipCom.CloseBtn");
    game.Pass(0.5);
    EXPECT_FALSE(Shows(invitation) || gui::InputLock::Held());
}

TEST_F(ShopTest, ALifeOfTheBankThatCannotBeFetchedLeavesAWayOn)
{
    GameEntry::NetManager().User().LivesBank = {{7, "Mia"}};
    ASSERT_NO_FATAL_FAILURE(LoseTheLastLife());
    game.Pass(0.5);
    Press(lives, "PurchaseLivesCom.Btn_FreeLives");
    EXPECT_TRUE(WaitFor([&] { return Shows(before); }));
    EXPECT_EQ(Lives().hp, 0);
    // The life stays in the bank and hp stays 0: a failed fetch must neither use up the gift nor
    // hand it out.
    EXPECT_EQ(GameEntry::NetManager().User().LivesBank.size(), 1u);
}

namespace
{
// WithServer has to be the first base, because bases are built in order and ShopTest is given the
// address and key of a server that must already exist.
struct BankTest : WithServer, ShopTest
{
    BankTest() : ShopTest({.server = server.server.Url(), .serverKey = server.key}) {}
};

// Asks for lives one after the other, each awaited before the next, which gives them a definite
// age. The second login brings the user's data up to date, after which the test finds the lives in
// the bank.
Task<> LogInWithLives(int count)
{
    NetManager &net = GameEntry::NetManager();
    co_await net.LoginIEnumrator();
    const pb::Empty nothing;
    for(int life = 0; life < count; ++life)
        co_await net.AskOnce(net.GameUrl.rootUrl + "/live/get", nothing);
    co_await net.LoginIEnumrator();
}
}

TEST_F(BankTest, OverALevelGivesAsManyLivesAsAreMissingAndTheOldestFirst)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    // The task is kept in a variable because it is asked whether it is done while Hear lets game
    // and server run.
    const Task<> login = LogInWithLives(7);
    ASSERT_TRUE(Hear(game, [&] { return login.Done(); }));
    // A reference, so the later checks see the bank as it is after the lives were taken.
    const std::vector<LifeInfo> &bank = GameEntry::NetManager().User().LivesBank;
    ASSERT_EQ(bank.size(), 7u);
    const std::int64_t sixth = bank[5].HelpId;

    ASSERT_NO_FATAL_FAILURE(LoseTheLastLife());
    See("lives-bank");
    Part(lives, "PurchaseLivesCom.Btn_FreeLives").Click();
    ASSERT_TRUE(Hear(game, [&] { return Lives().hp == 5; }));
    ASSERT_EQ(bank.size(), 2u);
    // Five lives fill up from 0 and leave 2 of 7. If the oldest went first, the former sixth now
    // heads the list.
    EXPECT_EQ(bank[0].HelpId, sixth);
}

// ---- bought ----

TEST_F(ShopTest, WhatActivitiesSellFliesToWhereThePlayerIs)
{
    static constexpr UISortingOrder purse = UISortingOrder::RewardFlyUIWin_UIView;
    ASSERT_NO_FATAL_FAILURE(LoseALevel());
    InAppPurchaseInfo &store = GameEntry::PlayerDataManager().inAppPurchaseInfo;
    RewardSetInfo bundle;
    bundle.GoldCnt = 100;
    Own(100);
    store.LittlePigBuyOver.Fire(100);
    EXPECT_TRUE(Shows(purse));
    EXPECT_TRUE(WaitFor([&] { return !Shows(purse); }));

    ASSERT_TRUE(GoHome(24));
    // Four ways in which bought coins are handed over, each worth 100, so that one loop can hold
    // them all to the same rule.
    const std::function<void()> handOvers[] = {[&] { store.LittlePigBuyOver.Fire(100); }, [&] { store.ShopNoAdOver.Fire(bundle); },
                                               [&] { store.ShopNewPlayerOver.Fire(bundle); },
                                               [] { GameEntry::UIController().CrossRiverGetGold(100); }};
    for(const auto &handOver : handOvers)
    {
        // The wallet is credited first, because a handover is just the flight. The counter must
        // therefore lag behind by 100 until the coins land.
        Wallet().AddGold(100);
        handOver();
        game.Pass(0.3);
        EXPECT_EQ(ShownCoins(), ToText(Wallet().GoldCnt - 100)) << "still in the air";
        game.Pass(3);
        EXPECT_EQ(ShownCoins(), ToText(Wallet().GoldCnt));
    }
}
