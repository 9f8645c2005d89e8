/*
 * Plays the home screen with simulated activities and checks which buttons stand in its two
 * columns, what they show, how guides point at them and how the frame around the page behaves.
 * Most tests call Plan, which rewrites the table of positions and makes the fakes, then change a
 * fake's face or the player's data, let game time pass and read the gui objects. The table, the
 * player's data and the screens belong to one running game reached through GameEntry, so a later
 * step of a test starts from what the earlier ones left. Time has to pass between a change and its
 * check, because the page gathers changes before it refreshes.
 */
#include "ui/screens/home/HomePage.h"
#include "activities/album/CollectionData.h"
#include "activities/chests/ActivityLoopChest.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RegionData.h"
#include "data/tables/Activity_UIPositionInfo.h"
#include "data/tables/BGCollectionInfo.h"
#include "engine/graphics/Effect.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/FakeActivity.h"
#include "tests/support/PlayTest.h"
#include "tools/play/HomeCheats.h"
#include "ui/GuiGameStage/UI_GuideCover.h"
#include "ui/screens/home/ActivityLook.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/PopupQueue.h"
#include <fstream>
#include <list>

using Type = ActivityType;
using Types = std::vector<ActivityType>;
using Screens = UISortingOrder;

// The home page with simulated activities.
struct HomePageTest : PlayTest
{
    // At level 24 TreasureHunting has no button yet, so tests that need it, or anything else that
    // waits for a level, raise the level themselves.
    explicit HomePageTest(int notch = 0) : PlayTest({.level = 24, .notch = notch}) {}
    void SetUp() override
    {
        // A failure here ends SetUp, and gtest then skips the body of the test, which could do
        // nothing without a running game.
        ASSERT_TRUE(game.Start());
        game.Pass(1);
    }

    DataManager &Data() { return GameEntry::DataManager(); }
    // The main menu has to be showing, since the pointer is used as it comes. It is looked up at
    // each call, so a test that closes and opens the screen gets the new one, while references
    // kept from before belong to the old.
    MainMenu_UIView &Menu() { return *GameEntry::UIManager().GetShowingUI<MainMenu_UIView>(); }
    GuiGameStage::UI_MainMenu &Frame() { return static_cast<GuiGameStage::UI_MainMenu &>(*Menu().GetRootGcom()); }
    HomePage &Home() { return Menu().Middle(); }
    // Throws instead of returning null, so a missing button fails the test with the name of its
    // type.
    ActivityButtons::Button &Button(Type type)
    {
        if(auto *button = Home().buttons.GetButtonByType(type))
            return *button;
        throw std::runtime_error("no button for " + std::string(ToName(type)));
    }
    // Side 0 is the left column and 1 the right, and rows count from 0 at the top: the fourth
    // place on the left is ActivitySlot03.
    ActivityButtons::Button &Slot(int side, int row)
    {
        return *Home().page.Find<ActivityButtons::Button>(Format("ActivitySlot{0}{1}", side, row));
    }
    Types Column(int side)
    {
        Types types;
        // The page number of the slot's controller is the number of the activity type, and 0 marks
        // an empty slot. Reading stops at the first empty one, so the buttons are expected to
        // stand without gaps, and a full column ends after seven rows.
        for(int row = 0; row < 7 && Slot(side, row).m_ActType.Page(); ++row)
            types.push_back(Type(Slot(side, row).m_ActType.Page()));
        return types;
    }
    void Refresh()
    {
        // The event alone is not enough: the refresh comes a moment later, once for however many
        // events have been fired, so a little time passes before anything is read.
        GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
        game.Pass(0.05);
    }

    struct Place
    {
        Type type;
        // Side is 0 for left, 1 for right and 2 for neither. The lower rank stands higher in its
        // column.
        int side, rank;
    };
    // These and no others have a place.
    void Plan(const std::vector<Place> &places)
    {
        // Emptied before the search below, so that a type planned again gets a new fake with a
        // fresh face and no taps counted.
        fakes.clear();
        auto &table = GameEntry::ConfigManager().activity_UIPositionInfoDic.Change();
        // Takes the rows of the loaded table and of earlier plans off both sides. Without this
        // their activities could still claim a slot.
        for(auto &[id, row] : table)
            row.leftRight = 2;
        for(const auto &[type, side, rank] : places)
        {
            table[int(type)].leftRight = side;
            table[int(type)].Rank = rank;
            // An activity that is already there is kept. This is how a test can make its own
            // FakeActivity with a prepared face and only have it placed here.
            if(!Activity::Find(type))
                fakes.emplace_back(type);
        }
        Refresh();
    }
    // Throws std::bad_cast if the activity of this type is not a fake. There has to be one of this
    // type, so plan it first.
    FakeActivity &Fake(Type type) { return dynamic_cast<FakeActivity &>(*Activity::Find(type)); }
    bool Reported(const std::string &words)
    {
        // The whole file is read at each call and searched as plain text, so a report from any
        // earlier moment of the test counts too. If the file cannot be opened, the text is empty
        // and no words are found in it.
        std::ifstream file(game.data / "analytics.jsonl");
        return std::string(std::istreambuf_iterator<char>(file), {}).find(words) != std::string::npos;
    }

    GuiGameStage::UI_GuideCover *Guide() // null if none shows
    {
        // The cover can exist without being on the screen, so finding it is not enough.
        auto *guide = Frame().Find<GuiGameStage::UI_GuideCover>("GuideCover");
        return guide && guide->OnScreen() ? guide : nullptr;
    }

    // A list, because its elements keep their address when more are added, and Activity::Find
    // hands out pointers to them.
    std::list<FakeActivity> fakes;
};

// All that is seen of an object, as words.
static std::string Describe(gui::Object &object)
{
    // Something hidden gives no words and its children are not visited, so a change inside it does
    // not count as a difference.
    if(!object.OnScreen())
        return "";
    // Parents come before their children and children in their drawing order. Two descriptions are
    // equal only if the same objects are seen in the same order with the same position, height,
    // sorting order and text. Scale and colour are not among the words.
    std::string words = Format("{0} {1} {2} {3} {4}", object.Name(), object.X(), object.Y(), object.Height(), object.SortingOrder());
    if(auto *text = dynamic_cast<gui::Text *>(&object))
        words += text->GetText();
    if(auto *component = dynamic_cast<gui::Component *>(&object))
        for(int i = 0; i < component->ChildCount(); ++i)
            words += Describe(component->ChildAt(i));
    return words + "\n";
}

// ---- who stands where ----

TEST_F(HomePageTest, ButtonsStandBySideRankAndLevel)
{
    using enum ActivityType;
    // The order in the braces is not the order expected. With equal ranks NoAd stands before
    // LittlePig though it is named later, and BattlePass goes below Race and DayOfWeek at the same
    // rank 1. In the case of nine, seven rows take ranks 1 to 7, so DailyChallenge with 8 and
    // BattlePass with 9 get no slot. A type on side 2, one whose level has not come and one
    // without a look leave no gap behind.
    const struct
    {
        const char *what;
        std::vector<Place> places;
        Types left, right;
    } cases[] = {
        {"by rank", {{LittlePig, 0, 3}, {NoAd, 0, 1}, {DayOfWeek, 0, 2}, {Race, 1, 9}}, {NoAd, DayOfWeek, LittlePig}, {Race}},
        {"equal ranks", {{LittlePig, 1, 2}, {NoAd, 1, 2}, {DayOfWeek, 1, 1}}, {}, {DayOfWeek, NoAd, LittlePig}},
        {"the server's come last", {{BattlePass, 0, 1}, {Race, 0, 1}, {DayOfWeek, 0, 1}}, {DayOfWeek, Race, BattlePass}, {}},
        {"on no side", {{LittlePig, 2, 1}, {StarChest, 0, 1}}, {StarChest}, {}},
        {"not to be seen before level 28", {{TreasureHunting, 0, 1}}, {}, {}},
        {"the bundle stands for no ads", {{NoAd, 1, 1}, {NoAdBundle, 1, 2}}, {}, {NoAdBundle}},
        {"a kind without a look", {{ActivitySurprise, 0, 1}}, {}, {}},
        {"nine",
         {{StarChest, 0, 1},
          {LittlePig, 0, 2},
          {NoAd, 0, 3},
          {Race, 0, 4},
          {NewPlayerBundle, 0, 5},
          {LimitedGifts, 0, 6},
          {BattlePass, 0, 9},
          {DailyChallenge, 0, 8},
          {DayOfWeek, 0, 7}},
         {StarChest, LittlePig, NoAd, Race, NewPlayerBundle, LimitedGifts, DayOfWeek},
         {}},
    };
    for(const auto &one : cases)
    {
        Plan(one.places);
        EXPECT_EQ(Column(0), one.left) << one.what;
        EXPECT_EQ(Column(1), one.right) << one.what;
    }
    // The last case planned BattlePass on the left, but it found no room there. The answer goes by
    // the slots that are filled, not by the table, and -1 means neither side.
    EXPECT_EQ(Home().buttons.GetLeftOrRightByActivityType(BattlePass), -1);

    // Seven keep above the start button, also where there is less room
    Home().page.m_Main.SetY(Slot(0, 0).Y() + 627);
    Refresh();
    // The start button has moved up, so seven buttons have to shrink to half their size to stay
    // above it.
    EXPECT_FLOAT_EQ(Slot(0, 6).Scale().x, 0.5f);
    EXPECT_LT(Slot(0, 6).Y(), Home().page.m_Main.Y());
    // One button fits into the same small room at full size. The scale depends on how many there
    // are and has to return to 1 when the others leave.
    Plan({{StarChest, 0, 1}});
    EXPECT_EQ(Slot(0, 0).Scale().x, 1);
}

// There are two limits: the button is missing at level 24, stands locked at 29 and opens at 30.
// While it is locked its look leads to the preview screen, and afterwards to the real one.
TEST_F(HomePageTest, AButtonIsLockedUntilItsLevel)
{
    Plan({{Type::TreasureHunting, 0, 1}});
    const ActivityLook &look = *ActivityLook::Find(Type::TreasureHunting);
    Data().LevelData.SetLevelIndex(29);
    Refresh();
    EXPECT_TRUE(Button(look.type).m_Text_Lock.OnScreen());
    EXPECT_EQ(Button(look.type).m_Text_Lock.GetText(), "Level 30");
    EXPECT_EQ(look.ScreenFor(Fake(look.type)), Screens::PreviewTreasureHuntingUI_UIView);
    hand.Tap(Button(look.type));
    EXPECT_EQ(Fake(look.type).taps, 1) << "it tells what there will be";
    Data().LevelData.SetLevelIndex(30);
    Refresh();
    EXPECT_FALSE(Button(look.type).m_Text_Lock.OnScreen());
    EXPECT_EQ(look.ScreenFor(Fake(look.type)), Screens::TreasureHuntingUI_UIView);
}

TEST_F(HomePageTest, ManyChangesMakeOneRefreshAndASecondChangesNothing)
{
    // Counts how often the page asks whether the activity can be shown, which tells how many
    // refreshes were made. It is used without Plan, so its side and rank come from the loaded
    // table.
    struct Asked : FakeActivity
    {
        using FakeActivity::FakeActivity;
        // The comma counts first and then returns true. The counter is mutable because the method
        // is const.
        bool ActivityCanShow() const override { return ++times, true; }
        mutable int times = 0;
    } race(Type::Race);
    Refresh();
    const std::string once = Describe(Home().page);
    // The first refresh has asked already, so counting starts again for the burst of events below.
    race.times = 0;
    for(int i = 0; i < 20; ++i)
        GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
    // An event of another kind has to join the same refresh as the twenty before it.
    GameEntry::Event().Fire(ActivityEndEventArg{Type::LittlePig});
    game.Pass(0.05);
    EXPECT_LE(race.times, 2) << "one refresh and at most one check for unannounced changes";
    // Opening the screen that already shows has to leave everything seen on the page as it was.
    GameEntry::UIManager().OpenUI(Screens::MainMenu_UIView);
    EXPECT_EQ(Describe(Home().page), once);
    hand.Tap(Button(Type::Race));
    EXPECT_EQ(race.taps, 1);
}

TEST_F(HomePageTest, AnActivityThatBeginsOrEndsUnannouncedGetsOrLosesItsButton)
{
    Plan({{Type::DayOfWeek, 0, 1}});
    // Goes away first and comes back second, so both directions are seen on a button that stood
    // there at the start.
    for(const bool shows : {false, true})
    {
        Fake(Type::DayOfWeek).shows = shows;
        // No event is fired here. The page has to notice by its own check, which gets a whole
        // second instead of the 0.05 that follow an event.
        game.Pass(1);
        EXPECT_EQ(Column(0), shows ? Types{Type::DayOfWeek} : Types{});
    }
}

// ---- what they show ----

// Each name in the table of looks is found, and no look keeps the sample of its drawing.
TEST_F(HomePageTest, EveryKindCountsDownAndMoves)
{
    // High enough that TreasureHunting, for one, which opens at 30, shows its usual face and not
    // its lock.
    Data().LevelData.SetLevelIndex(100);
    for(const auto &[type, look] : ActivityLook::All())
    {
        SCOPED_TRACE(ToName(look.type));
        fakes.clear();
        // Made before Plan, which finds it and adds no fake of its own. It ends in three days and
        // half an hour, which reads \"3d 0h\": the minutes are left out, and the spare half hour
        // keeps the text from dropping to 2 days while the test runs.
        FakeActivity activity(look.type, {.endTime = TimeComponent::Ts() + 3 * 86400 + 1800, .count = 3, .limit = 4, .rank = 2});
        activity.face.rankChange = ActivityFace::UpdateType::Up;
        Plan({{look.type, 1, 1}});
        ActivityButtons::Button &button = Button(look.type);
        // The look names its parts by their path inside the button, and null means that this kind
        // has no such part.
        if(look.time)
        {
            const gui::Text &time = *button.Find<gui::Text>(look.time);
            EXPECT_TRUE(time.OnScreen());
            EXPECT_EQ(time.GetText(), "3d 0h");
            // An end five seconds ago has to read as zero and not as a negative time. The
            // countdown picks this up without any event.
            activity.face.endTime = TimeComponent::Ts() - 5;
            game.Pass(0.3);
            EXPECT_EQ(time.GetText(), "0m 00s");
        }
        if(look.bar)
        {
            // One side has to be a std::string for the plus to join the two, since the name in the
            // look is a plain pointer.
            EXPECT_EQ(button.Find<gui::Text>(look.bar + std::string(".title"))->GetText(), "3/4");
        }
        if(look.rankIcon)
        {
            // Fired at once, because the transition is checked without letting time pass. Both
            // events are sent so that the loop need not know which of them a kind listens to.
            GameEntry::Event().FireNow(RaceUpdateRankEventArg{});
            GameEntry::Event().FireNow(StreakRankUpdateRankEventArg{});
            EXPECT_TRUE(button.Find<gui::Component>(look.rankIcon)->FindTransition("Tr_ChangeUp")->Playing());
        }
    }
}

TEST_F(HomePageTest, RedDotsAndCountsFollowTheActivity)
{
    // Kept in a variable because the table below stores only a pointer to its characters.
    const std::string full = GameEntry::LanguageData().GetLocalization("Full");
    // A number of waiting things goes before the mark for ready: waiting 3 and ready shows \"3\",
    // ready alone shows \"!\", and neither hides the dot. The piggy bank is called full at 100 of
    // 100 but not at 99. Race without a rank has a text that is on the screen but empty, which is
    // not the same as hidden. The bundle shows \"60%\" even with an empty face.
    const struct
    {
        Type type;
        ActivityFace face;
        const char *text, *says; // null: it is not seen
    } cases[] = {
        {Type::BattlePass, {.waiting = 2}, "RedDotNum", "2"},
        {Type::BattlePass, {}, "RedDotNum", nullptr},
        {Type::TreasureHunting, {.waiting = 3, .ready = true}, "RedTip.n1", "3"},
        {Type::TreasureHunting, {.ready = true}, "RedTip.n1", "!"},
        {Type::TreasureHunting, {}, "RedTip.n1", nullptr},
        {Type::CrossRiver, {.ready = true}, "CrossRvierIcon.RedTip.n1", "!"},
        {Type::ActivityInstance, {}, "InstanceIconCom.InstanceRedTip.n1", nullptr},
        {Type::LittlePig, {.count = 99, .limit = 100}, "PigIcon.Text_Full", nullptr},
        {Type::LittlePig, {.count = 100, .limit = 100}, "PigIcon.Text_Full", full.c_str()},
        {Type::LittlePig, {.count = 100, .limit = 100}, "Text_NumInPig", "100"},
        {Type::Race, {}, "RaceIcon.Text_Rank", ""},
        {Type::StreakRank, {.rank = 7}, "StreakRankIcon.Text_Rank", "7"},
        {Type::LimitedGifts, {.discount = "70%"}, "Text_LimitGiftsPriceOff", "70%"},
        {Type::NewPlayerBundle, {}, "NewPlayerBundleIcon.OffTag.title", "60%"},
    };
    Data().LevelData.SetLevelIndex(100);
    for(const auto &one : cases)
    {
        Plan({{one.type, 0, 1}});
        // Plan has just made a new fake, so the face can only be set after it and needs a refresh
        // of its own.
        Fake(one.type).face = one.face;
        Refresh();
        const gui::Text &text = *Button(one.type).Find<gui::Text>(one.text);
        // The word stands for a text off the screen, so that a null in the table and an empty text
        // that is seen remain different.
        EXPECT_EQ(text.OnScreen() ? text.GetText() : "hidden", one.says ? one.says : "hidden") << one.text;
    }
}

TEST_F(HomePageTest, APersonalOfferTakesThePlaceOfNoAds)
{
    // The offer is on side 2 and gets no button. It only has to exist, since the button of NoAd
    // shows it.
    Plan({{Type::NoAd, 1, 1}, {Type::ActivityBreakIce, 2, 1}});
    // The offer has 90600 seconds left: 86400 make the day, 3600 the hour, and the last 600 are
    // spare, so the text stays \"1d 1h\" while the test waits.
    Fake(Type::ActivityBreakIce).face = {.endTime = TimeComponent::Ts() + 90000 + 600, .ready = true};
    game.Pass(0.3);
    EXPECT_EQ(Button(Type::NoAd).m_Text_InNoAd.GetText(), "1d 1h");
    EXPECT_EQ(ActivityLook::Find(Type::NoAd)->ScreenFor(Fake(Type::NoAd)), Screens::BreakIceUI_UIView);

    Fake(Type::ActivityBreakIce).face = {};
    // The tap below has to end in a real window, not only in a tap counted by the fake.
    Fake(Type::NoAd).hasOwnScreen = false;
    game.Pass(0.3);
    EXPECT_EQ(Button(Type::NoAd).m_Text_InNoAd.GetText(), "No ads");
    hand.Tap(Button(Type::NoAd));
    EXPECT_TRUE(Shows(Screens::RemoveAdWin_UIView));
}

TEST_F(HomePageTest, AnotherScreenLeadsToAnActivityByWayOfTheHomePage)
{
    Data().LevelData.SetLevelIndex(20);
    Data().RegionData.CurRegionCode = "RU"; // where videos empty the piggy bank, and such windows are reported
    Menu().GoToPage(MainMenu_UIView::Album);
    GameEntry::UIManager().OpenUI(Screens::CardGroupUI_UIView, 1);
    game.Pass(0.5);
    // The page changes at once, but the window waits until the card window has gone. That is why
    // the same window is checked right after the call and again half a second later.
    Menu().OpenActivityUI(Type::ActivityWatchAds);
    EXPECT_TRUE(Menu().IsHomePage());
    EXPECT_FALSE(Shows(Screens::WatchAdsWin_UIView));
    game.Pass(0.5);
    EXPECT_FALSE(Shows(Screens::CardGroupUI_UIView));
    EXPECT_TRUE(Shows(Screens::WatchAdsWin_UIView));
    // Compared byte by byte with the file, so the report has to hold these characters unescaped.
    EXPECT_TRUE(Reported("广告区看视频得金币"));
}

TEST_F(HomePageTest, IconsHopOneAfterTheOtherTheRightSideFirst)
{
    Plan({{Type::StarChest, 0, 1}, {Type::StreakRank, 1, 1}});
    Data().LevelData.SetLevelIndex(100);
    Refresh();
    // Windows that open by themselves would disturb the times measured below.
    Menu().Popups().StopAutoPopWindow();
    const Task<> icons = Home().buttons.ActivityIconAniCoroutine();
    const gui::Transition &light = Button(Type::StreakRank).m_StreakRankIcon.m_Com_Cup.m_Tr_Light;
    const gui::Transition &chest = Button(Type::StarChest).m_StarChestIcon.m_Ef_Chest;
    // Looks at three moments: after 6.4 seconds only the right icon moves, after 7.2 only the left
    // one, and after 18.4 the right one again, which shows that the round repeats.
    game.Pass(6.4);
    EXPECT_TRUE(light.Playing() && !chest.Playing());
    game.Pass(0.8);
    EXPECT_TRUE(!light.Playing() && chest.Playing());
    game.Pass(11.2);
    EXPECT_TRUE(light.Playing());
}

// ---- guides ----

TEST_F(HomePageTest, AGuideFollowsItsButtonUntilItIsTapped)
{
    Plan({{Type::StarChest, 0, 1}, {Type::DailyChallenge, 0, 2}});
    const Task<> guide = Home().guides.PlayGuideTipAnimationByType(Type::DailyChallenge, "Every day brings a new level!");
    game.Pass(0.7);
    hand.TakePicture("home-guide");
    // Neither the start button nor another activity may react while the guide points elsewhere.
    // The check below wants all three false: no window of either and no finished guide.
    hand.Tap(Home().page.m_Main);
    hand.Tap(Button(Type::StarChest));
    EXPECT_FALSE(Shows(Screens::GainUI_UIView) || Shows(Screens::StarChestUIWin_UIView) || guide.Done());

    // The guided button changes sides while the guide runs, and Plan also puts a new fake behind
    // it. The guide has to find both again by the type.
    Plan({{Type::StarChest, 0, 1}, {Type::DailyChallenge, 1, 2}});
    // A tall, a wide and a usual upright screen, each of which lays the page out anew under the
    // running guide.
    for(const Vec2 screen : {Vec2{540, 1260}, Vec2{960, 540}, Vec2{540, 960}}) // in the middle of the hand's motion
    {
        game.app.stage.SetScreen(int(screen.x), int(screen.y));
        game.Pass(0.2);
        ASSERT_TRUE(Guide());
        // The hole has to sit on the button almost exactly, while the hand gets 100 units of room
        // because it moves to and fro.
        EXPECT_LT((Guide()->m_Mask.m_Hole.Center() - Button(Type::DailyChallenge).m_BG.Center()).Length(), 1) << screen.x;
        EXPECT_LT((Guide()->m_Hand.ToStage({}) - Button(Type::DailyChallenge).Center()).Length(), 100) << screen.x;
    }
    hand.Tap(Button(Type::DailyChallenge));
    game.Pass(0.05);
    // The tap that ends the guide also has to reach the activity, and only once.
    EXPECT_EQ(Fake(Type::DailyChallenge).taps, 1);
    EXPECT_TRUE(guide.Done());
    EXPECT_FALSE(Guide());
    EXPECT_TRUE(Reported("每日挑战第一步指引"));
}

TEST_F(HomePageTest, NoGuideOutlastsWhatItPointsAt)
{
    // Nothing has been planned yet. A guide without a button has to finish at once, or whoever
    // awaits it would wait forever.
    Task<> guide = Home().guides.PlayGuideTipAnimationByType(Type::BattlePass, "A new season full of prizes!");
    EXPECT_TRUE(guide.Done()) << "it has no button";
    // Each entry takes away something the guide depends on. They hold the guide by reference, so
    // Cancel acts on the one started in the current round.
    const std::pair<const char *, std::function<void()>> ends[] = {
        {"its time is over",
         [&] {
             Fake(Type::BattlePass).shows = false;
             GameEntry::Event().Fire(ActivityEndEventArg{Type::BattlePass});
         }},
        {"nobody waits for it any more", [&] { guide.Cancel(); }},
        {"the screen was away",
         [] {
             GameEntry::UIManager().HideUI(Screens::MainMenu_UIView);
             GameEntry::UIManager().ShowUI(Screens::MainMenu_UIView);
         }},
        {"the screen is a new one",
         [] {
             GameEntry::UIManager().CloseUI(Screens::MainMenu_UIView);
             GameEntry::UIManager().OpenUI(Screens::MainMenu_UIView);
         }},
    };
    for(const auto &[why, end] : ends)
    {
        // Puts right what the round before has ended: the fake is new and shows again, and after a
        // closed screen the button is made on the new one.
        Plan({{Type::BattlePass, 1, 1}});
        guide = Home().guides.PlayGuideTipAnimationByType(Type::BattlePass, "A new season full of prizes!");
        // Without a guide on the screen here, the checks after the end would pass without proving
        // anything.
        ASSERT_TRUE(Guide());
        end();
        game.Pass(0.1);
        // Both matter: the cover has to leave the screen, and the task has to finish so that its
        // caller goes on.
        EXPECT_TRUE(guide.Done()) << why;
        EXPECT_FALSE(Guide()) << why;
    }
}

TEST_F(HomePageTest, TheGuideToTheCardsLeavesOnlyTheWayToTheAlbum)
{
    Data().Get<CollectionData>().AddCards({1});
    Refresh();
    Home().guides.PlayCardGuideAnimation();
    game.Pass(0.3);
    hand.TakePicture("home-card-guide");
    // The drag, the settings and the shop button would each lead away from the guide, so none of
    // them may work. Only the second button of the bar stays open.
    hand.Drag({900, 1000}, {200, 1000});
    hand.Tap(Frame().m_Btn_Setting);
    hand.Tap(Frame().m_BottomCom.m_Btn_Bottom0);
    EXPECT_TRUE(Menu().IsHomePage() && !Shows(Screens::SettingWin_UIView));
    hand.Tap(Frame().m_BottomCom.m_Btn_Bottom1);
    game.Pass(0.5);
    EXPECT_EQ(Frame().m_MenuType.PageName(), "album");
    // On the album page the button it points at has already been used, so no cover may appear. The
    // same drag as before now turns the page, which shows that nothing holds the input any longer.
    Home().guides.PlayCardGuideAnimation();
    EXPECT_FALSE(Guide()) << "nothing could end it there";
    hand.Drag({900, 1000}, {200, 1000});
    EXPECT_TRUE(Menu().IsHomePage());
}

// ---- the frame ----

TEST_F(HomePageTest, TheLivesButtonShowsWhatHasArrivedAndAlwaysLeadsSomewhere)
{
    auto &lives = Frame().m_Btn_PlayerHp;
    // Watches from here on, so errors logged while the game started do not count.
    const Log::Watch log;
    hand.Tap(lives);
    EXPECT_TRUE(Shows(UISortingOrder::TeamTipUI_UIView));
    GameEntry::UIManager().CloseUI(UISortingOrder::TeamTipUI_UIView);
    EXPECT_EQ(log.errors, 0) << log.text;
    // Adding the prop does not switch the button. A second later it still reads full, and only the
    // time event sent by hand below makes it infinite.
    Data().AddProp(RewardCounts{{RewardType::InfiniteHpTime, 30}}, "test");
    game.Pass(1);
    EXPECT_EQ(lives.m_HpType.PageName(), "full") << "the heart is still in the air";
    GameEntry::Event().FireNow(TimeUpdateEventArg{});
    EXPECT_EQ(lives.m_HpType.PageName(), "infinite");
}

TEST_F(HomePageTest, OnlyDevelopersHaveKeysAndChooseTheirLevel)
{
    auto &field = Home().page.m_InputField_LevelID;
    field.SetText("12");
    hand.Press('c');
    EXPECT_FALSE(field.OnScreen() || Guide());
    // The field holds 12, yet the answer is 0, which means that no level was chosen.
    EXPECT_EQ(Menu().GetLevelId(), 0);

    // From here to the end of the test the field is seen and the keys work.
    const HomeCheats cheats(game.app);
    // The whole text has to be a number, so \"12a\" does not count as 12, and a negative one falls
    // back to 0 like an empty field.
    for(const auto &[typed, level] : {std::pair{"", 0}, {"abc", 0}, {"12a", 0}, {"-3", 0}, {"12", 12}})
    {
        field.SetText(typed);
        EXPECT_EQ(Menu().GetLevelId(), level) << typed;
    }
    hand.TakePicture("home-developer");
    hand.Press('c');
    EXPECT_TRUE(Guide());
    hand.Press('x');
    // The tap puts the cursor into the field, so the next c is a letter of the text and not a
    // command. The x before it has taken the guide away.
    hand.Tap(field);
    hand.Press('c');
    EXPECT_FALSE(Guide()) << "who writes presses no keys";
}

TEST_F(HomePageTest, ALevelThatWasLeftIsGivenUpOnceWhoeverNoticesIt)
{
    // The counter is set once, before the rounds, and goes on from 1 to 2. In the second round the
    // level reports the loss itself and is then closed as well, which together may add only one.
    for(int left = 1; const bool toldByTheLevel : {false, true})
    {
        Levels().Open({});
        game.Pass(1);
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
        if(toldByTheLevel)
            Levels().GiveUp();
        Levels().CloseGame();
        ASSERT_TRUE(WaitFor([&] { return Shows(Screens::MainMenu_UIView) && !Shows(Screens::ChangeSceneUI_UIView); }));
        EXPECT_EQ(Data().LevelData.failedTimesSinceLastLvl, left++);
        EXPECT_FALSE(Home().LastGameStateUseByLimitGift);
    }
}

// Does without the fixture, because the game has to end and start again within one test. The
// folder outlives all three games and carries the saved data from one to the next.
TEST(HomeScreen, ALevelThatTheGameDiedInIsGivenUpOnce)
{
    TemporaryFolder disk;
    {
        // The block ends while the level is open, so the game goes away without CloseGame or
        // GiveUp.
        TestGame game({.level = 24, .folder = disk.path.string()});
        ASSERT_TRUE(game.Start());
        GameEntry::GameController().Open({});
        game.Pass(4);
        ASSERT_TRUE(GameEntry::GameController().GetLevel());
    }
    // The first start has to count the lost level, and the second has to find it already counted:
    // the number is 1 both times.
    for(int start = 0; start < 2; ++start)
    {
        TestGame game({.folder = disk.path.string()});
        ASSERT_TRUE(game.Start());
        GameEntry::UIManager().OpenUI(Screens::MainMenu_UIView);
        game.Pass(0.5);
        EXPECT_EQ(GameEntry::DataManager().LevelData.failedTimesSinceLastLvl, 1);
    }
}

TEST_F(HomePageTest, EveryPlaceHasMotionsOfItsOwn)
{
    // Goes through the table itself, so a place added there is checked too: it needs an effect
    // named like its bgName.
    for(const auto &[id, place] : *GameEntry::ConfigManager().BGCollectionInfoDic)
    {
        Data().Get<CollectionData>().SelectBgID = id;
        Home().OnBGChange();
        EXPECT_TRUE(Effect::Exists(place.bgName)) << place.bgName;
        game.Pass(11);
        hand.TakePicture("place-" + place.bgName);
    }
}

struct HomeWithNotchTest : HomePageTest
{
    HomeWithNotchTest() : HomePageTest(40) {}
};

// As full as it can be. SCREEN=640x960 or 432x1056 shows it on other screens.
TEST_F(HomeWithNotchTest, ThePlaceReachesBehindTheNotchAndNothingElseDoes)
{
    using enum ActivityType;
    // One level before TreasureHunting opens, so the full page also has a locked button on it.
    Data().LevelData.SetLevelIndex(29);
    Plan({{StarChest, 0, 1},
          {DayOfWeek, 0, 2},
          {LittlePig, 0, 3},
          {BattlePass, 0, 4},
          {ActivityTeamShopping, 0, 5},
          {EndlessTreasure, 0, 6},
          {NewPlayerBundle, 0, 7},
          {LimitedGifts, 1, 1},
          {NoAd, 1, 2},
          {DailyChallenge, 1, 3},
          {Race, 1, 4},
          {ActivityTurnTable, 1, 5},
          {ActivityStreakClimb, 1, 6},
          {TreasureHunting, 1, 7}});
    // The time left grows with the number of the type, so the countdowns differ from each other in
    // the picture.
    for(FakeActivity &fake : fakes)
        fake.face = {.endTime = TimeComponent::Ts() + 19000 * int(fake.type), .count = 45, .waiting = 2, .rank = 2, .discount = "60%"};
    Data().AddProp(RewardCounts{{RewardType::DoubleCollectTime, 25}}, "test");
    Refresh();
    Refresh();
    hand.TakePicture("home-full");
    auto &page = Home().page;
    EXPECT_TRUE(page.m_Main.m_DoubleCom.OnScreen());
    // The place has to span the stage from its upper edge at 0 to its lower edge, with the 40
    // units of the notch included.
    EXPECT_NEAR(page.m_n55.ToStage({}).y, 0, 0.1);
    EXPECT_NEAR(page.m_n55.ToStage(page.m_n55.Size()).y, gui::Stage::Current().Size().y, 0.1);
    EXPECT_FALSE(page.m_BGMirror.Empty());
    EXPECT_NEAR(page.m_BGMirror.ToStage({}).y, page.m_BG.ToStage({}).y, 1.5) << "the sky has no seam";
    // The frame keeps out of the strip that the notch takes, which is the offset held by the
    // UIManager.
    EXPECT_GT(Frame().m_Btn_PlayerHp.ToStage({}).y, GameEntry::UIManager().adapterOffsetY);
    for(const auto &[other, name] : {std::pair{MainMenu_UIView::Club, "home-notch-club"}, {MainMenu_UIView::Ranks, "home-notch-ranks"}})
    {
        Menu().GoToPage(other);
        game.Pass(0.5);
        hand.TakePicture(name);
    }
}
