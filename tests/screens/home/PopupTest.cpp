/*
 * Opens the player's own windows on the home screen, presses their buttons and compares what they
 * show with what the game has stored. The fixture leaves a level first, so a test starts on the
 * main menu with the curtain gone. Open then brings up a window and lets it settle, and Press and
 * Words work on its parts by their path. Settings, name and purse are those of the running game,
 * so a test sets the values it depends on itself.
 */
#include "activities/sign_in/ActivitySignIn.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "engine/app/Window.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "tests/support/PlayTest.h"
#include "ui/screens/common/AnimationController.h"

// The windows of the home screen that belong to the player rather than to a level.
struct PopupTest : PlayTest
{
    static constexpr UISortingOrder settings = UISortingOrder::SettingWin_UIView, rename = UISortingOrder::RenameTipUI_UIView;

    // Uses EXPECT throughout, as ASSERT cannot be used in a constructor. The level number is set
    // before the level closes, so the home screen already opens with it.
    PopupTest()
    {
        EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
        GameEntry::DataManager().LevelData.SetLevelIndex(11);
        Levels().CloseGame();
        EXPECT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
        // SPEAK holds the number of a language, for looking at the pictures in another one; text
        // that is no number counts as 0.
        if(const char *language = std::getenv("SPEAK"))
            GameEntry::LanguageData().OnChangeLanguage(Language(std::atoi(language)));
    }
    // The 1.5 seconds let the window finish opening before it is pressed. A failed ASSERT leaves
    // just this function, and the test goes on.
    template <class... Data> void Open(UISortingOrder screen, Data... data)
    {
        GameEntry::UIManager().OpenUI(screen, data...);
        game.Pass(1.5);
        ASSERT_TRUE(Shows(screen));
    }
    // The cast to a reference throws if the part is no text, so a wrong path cannot pass as an
    // empty word.
    std::string Words(UISortingOrder screen, const std::string &path) { return dynamic_cast<gui::Text &>(Part(screen, path)).GetText(); }
};

TEST_F(PopupTest, SwitchesAndLanguageHoldAtOnceAndAfterwards)
{
    Open(settings);
    hand.TakePicture("settings");
    // One press turns each switch off, so the three have to be on at the start.
    for(const char *button : {"Btn_Music", "Btn_Sound", "Btn__Vibrate"})
        Press(settings, std::string("SettingCom.") + button);
    EXPECT_FALSE(GameEntry::SoundComponent().IsMusicOn());
    EXPECT_FALSE(GameEntry::SoundComponent().IsSoundOn());
    EXPECT_FALSE(GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsVibrationOn));

    Press(settings, "SettingCom.Btn_Language");
    game.Pass(0.5);
    hand.TakePicture("languages");
    hand.Tap(*dynamic_cast<gui::List &>(Part(settings, "SettingCom.List_Language")).RowAt(2));
    EXPECT_EQ(GameEntry::LanguageData().CurLanguage(), Language::German);
    // The open window must change its words at once, without being opened again.
    EXPECT_EQ(Words(settings, "SettingCom.Text_SettingTitle"), "Optionen");
    Press(settings, "SettingCom.Btn_LangClose");
    game.Pass(0.5);
    hand.TakePicture("settings-german");
    Press(settings, "SettingCom.Btn_SettingClose");
    game.Pass(1);
    EXPECT_FALSE(Shows(settings));
    // Opened a second time to see that the choice outlives the window.
    Open(settings);
    EXPECT_EQ(Words(settings, "SettingCom.Btn_Language.n2"), "Deutsch");
}

TEST_F(PopupTest, ANameIsTakenOnlyWhenItIsOneAndTheServersHaveIt)
{
    // A reference to the stored name itself, so later checks see what the window has done to it.
    std::string &name = GameEntry::NetManager().User().PlayerName;
    name = "Mia";
    Open(rename);
    hand.TakePicture("rename");
    const auto enter = [&](const char *words) {
        Press(rename, "RenameTipCom.NameInput");
        // Without the selection the new words would be added to the old name instead of replacing
        // it.
        dynamic_cast<gui::TextInput &>(Part(rename, "RenameTipCom.NameInput")).SelectAll();
        hand.Type(words);
        Press(rename, "RenameTipCom.ConfirmBtn");
        game.Pass(1);
    };
    enter("Jo");
    EXPECT_TRUE(Shows(rename)) << "two characters are no name";
    enter("Joanna");
    EXPECT_TRUE(Shows(rename)) << "nobody has stored it";
    EXPECT_EQ(name, "Mia");
    enter("Mia");
    EXPECT_FALSE(Shows(rename)) << "nothing to change";

    Open(settings);
    Press(settings, "SettingCom.Btn_Edit");
    // The changed name is not stored here either, so leaving the field has to bring the old one
    // back.
    hand.Type("X");
    hand.TakePicture("settings-name");
    Press(settings, "SettingCom.Btn_Edit");
    EXPECT_EQ(Words(settings, "SettingCom.InputText_Name"), "Mia");
}

TEST_F(PopupTest, ThreePropsAreBoughtForCoinsOrNone)
{
    const UISortingOrder shop = UISortingOrder::PurchasePropUIWin_UIView;
    PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    // Goes through the props by number, up to and including PreAddOneTile.
    for(int prop = 0; prop <= int(PropType::PreAddOneTile); ++prop)
    {
        // Filled up for each prop, so earlier purchases cannot make a later one fail.
        wallet.GoldCnt = 1000;
        const int before = wallet.GetProp(PropType(prop));
        Open(shop, PropType(prop));
        if(prop == 0 || prop == 6)
            hand.TakePicture("buy-prop-" + std::to_string(prop));
        Press(shop, "PurchasePropCom.Btn_Purchase");
        game.Pass(1);
        EXPECT_FALSE(Shows(shop));
        EXPECT_EQ(wallet.GetProp(PropType(prop)), before + 3);
        // The price is left open on purpose of the table; it just has to cost something.
        EXPECT_LT(wallet.GoldCnt, 1000);
    }
    // Too little for the three tips: neither the purse nor the tips may change.
    wallet.GoldCnt = 10;
    const int before = wallet.TipCnt;
    Open(shop, PropType::Tip);
    Press(shop, "PurchasePropCom.Btn_Purchase");
    EXPECT_EQ(wallet.TipCnt, before);
    EXPECT_EQ(wallet.GoldCnt, 10);
}

TEST_F(PopupTest, TodaysPresentIsOwnedWithTheTapAndGivenOnce)
{
    const UISortingOrder signIn = UISortingOrder::SignInUI_UIView;
    ActivitySignIn &days = GameEntry::DataManager().Get<ActivitySignIn>();
    const int &coins = GameEntry::DataManager().PlayerGameData.GoldCnt;
    // The first day, one in the middle and the last of seven, after which the count starts again:
    // (6 + 1) % 7 is 0.
    for(const int collected : {0, 3, 6})
    {
        days.CurrentProgress = collected;
        // Makes a present due again after the one taken in the round before.
        days.lastSignInDay = 0;
        const int before = coins;
        int due = 0;
        const RewardCounts today = days.GetRewardList().at(std::size_t(collected));
        // Adds up the gold alone, as the checks below look at coins; a day without gold gives 0.
        for(const auto &[type, count] : today)
            due += type == RewardType::GoldCnt ? count : 0;

        Open(signIn);
        // A tap beside the window closes it, and the present must still be due afterwards.
        hand.Tap({540, 1850});
        game.Pass(0.5);
        EXPECT_TRUE(!Shows(signIn) && days.CanPopWindow()) << "closed without taking it";

        Open(signIn);
        hand.TakePicture("sign-in-" + std::to_string(collected));
        Press(signIn, "SignInCom.ReceiveBtn");
        // The coins are owned with the tap, while the counter keeps the old sum until they have
        // flown there.
        EXPECT_EQ(coins, before + due);
        EXPECT_EQ(GameEntry::AnimationController().ShownGold(), before) << "counted before they have flown";
        // A second tap during the flight. The counter's final sum, before + due, would betray a
        // present given twice.
        Press(signIn, "SignInCom.ReceiveBtn");
        EXPECT_TRUE(WaitFor([&] { return !Shows(signIn); }));
        game.Pass(1);
        EXPECT_EQ(GameEntry::AnimationController().ShownGold(), before + due);
        EXPECT_EQ(days.CurrentProgress, (collected + 1) % 7);
    }
}

TEST_F(PopupTest, TheOthersCanBeSeenAndClosed)
{
    // Both windows need no reward to open, and each must close by its own button.
    Open(UISortingOrder::StarChestUIWin_UIView);
    hand.TakePicture("star-chest");
    Press(UISortingOrder::StarChestUIWin_UIView, "StarChestUICom.Btn_Continue");
    game.Pass(1);
    EXPECT_FALSE(Shows(UISortingOrder::StarChestUIWin_UIView));
    Open(UISortingOrder::ReviewUIWin_UIView);
    hand.TakePicture("rating");
    Press(UISortingOrder::ReviewUIWin_UIView, "ReviewUICom.Btn_reject");
    game.Pass(1);
    EXPECT_FALSE(Shows(UISortingOrder::ReviewUIWin_UIView));
}
