/*
 * Runs the settings window against a test server, with a social network whose login fails. Names
 * are typed as a player would and then compared in three places: the user's data, the text field
 * and, after another login, what the server has kept. Short messages are read from the toast and
 * compared with the localized texts. The access code is typed into the same field as a name but
 * must lead to the test mode instead.
 */
#include "data/player/GameConfigData.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/social/FacebookManager.h"
#include "tests/support/PlayTest.h"
#include "tests/support/WithServer.h"

// Settings that need the server, the store or the social network.
struct SettingsTest : WithServer, PlayTest
{
    static constexpr UISortingOrder settings = UISortingOrder::SettingWin_UIView, toast = UISortingOrder::TipUI_UIView,
                                    wait = UISortingOrder::WaitUI_UIView;

    // WithServer is the first base, so its server and key already exist when they are passed to
    // PlayTest.
    SettingsTest()
        : PlayTest(
              {.level = 2, .server = server.server.Url(), .serverKey = server.key, .services = "login=fail,300", .accessCode = "sesame"})
    {
        EXPECT_TRUE(game.Start());
        LogIn();
        Open();
    }
    void LogIn()
    {
        // The task is held here while the game runs on, because the loop asks it whether the login
        // is done.
        const Task<> login = GameEntry::NetManager().LoginIEnumrator();
        EXPECT_TRUE(Hear(game, [&] { return login.Done(); }));
    }
    void Open()
    {
        GameEntry::UIManager().OpenUI(settings);
        game.Pass(0.5);
    }
    // The same button starts the editing and confirms it, so typing has to happen between the two
    // presses.
    void Enter(const std::string &name)
    {
        Press(settings, "SettingCom.Btn_Edit");
        hand.Type(name);
        Press(settings, "SettingCom.Btn_Edit");
    }
    std::string &Name() { return GameEntry::NetManager().User().PlayerName; }
    std::string ShownName() { return dynamic_cast<gui::Text &>(Part(settings, "SettingCom.InputText_Name")).GetText(); }
    std::string Told() // the first line of the toast, once it is gone
    {
        game.Pass(2.5);
        return Shows(toast) ? dynamic_cast<gui::List &>(Part(toast, "List")).RowAt(0)->Find<gui::Text>("TipContent1")->GetText() : "";
    }
    static std::string Lang(const char *key) { return GameEntry::LanguageData().GetLocalization(key); }
};

TEST_F(SettingsTest, TheServerKeepsANameEvenIfTheWindowDoesNotWait)
{
    // The second name has 17 characters and is cut to 15. Characters are counted, not bytes: the
    // 15 that remain take 28 bytes in UTF-8.
    const std::pair<std::string, std::string> cases[] = {{"小さな店", "小さな店"}, {"Очень длинное имя", "Очень длинное и"}};
    for(const auto &names : cases)
    {
        Enter(names.first);
        // Closed before the answer arrives, so the renaming must not depend on the window.
        GameEntry::UIManager().CloseUI(settings);
        ASSERT_TRUE(Hear(game, [&] { return Name() == names.second; })) << Name();
        EXPECT_EQ(Told(), Lang("Rename succeed"));
        // Emptying the local name first makes sure that the one seen after the login came from the
        // server.
        Name().clear();
        LogIn();
        Open();
        EXPECT_EQ(ShownName(), names.second);
    }
}

TEST_F(SettingsTest, TheServersAnswerLeavesTheNextNameThatIsBeingTyped)
{
    Enter("First");
    // The editing starts again before the answer to "First" has been heard, and that answer must
    // not overwrite the field.
    Press(settings, "SettingCom.Btn_Edit");
    hand.Type("Second");
    ASSERT_TRUE(Hear(game, [&] { return Name() == "First"; }));
    game.Pass(0.5);
    EXPECT_EQ(ShownName(), "Second");
}

TEST_F(SettingsTest, TheAccessCodeIsNoNameAndLeadsToTheTestMode)
{
    GameConfigData &config = GameEntry::DataManager().GameConfigData;
    const std::string name = Name();
    Enter("sesame");
    EXPECT_EQ(ShownName(), name);
    // The mode is still off before each of the five taps and on after the fifth.
    for(int tap = 0; tap < 5; ++tap)
    {
        EXPECT_FALSE(config.ClientTestMode());
        config.OnCountTap();
    }
    EXPECT_TRUE(config.ClientTestMode());
    Enter("sesame");
    EXPECT_EQ(Told(), "Already In Test Mode");
    // A new login fetches the name again and so proves that the code was not stored as one.
    LogIn();
    EXPECT_EQ(Name(), name);
}

TEST_F(SettingsTest, WhatBringsNothingSaysSoAndLeavesNobodyWaiting)
{
    const std::pair<std::string, std::string> cases[] = {{"Btn_Facebook", Lang("Login Failed:") + Lang("no connection")},
                                                         {"Btn_LeaveView", Lang("Nothing to restore")},
                                                         {"Btn_PlayerID", Lang("The device ID has been copied")}};
    for(const auto &[button, words] : cases)
    {
        Press(settings, "SettingCom." + button);
        EXPECT_EQ(Told(), words);
        EXPECT_FALSE(Shows(wait)) << button;
    }
    EXPECT_FALSE(FacebookManager::IsLogin);
    EXPECT_FALSE(GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsFacebookLogined)) << "the gift is still to be had";
}
