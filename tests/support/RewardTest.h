/*
 * Starts each test at home and gives it the steps of a reward: Earn books it, ComeHome opens the
 * home screen anew, SeeCards passes a card window, and ExpectPeace waits for the end.
 */
#pragma once
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "ui/GuiGameStage/UI_HomeUI.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/screens/common/AnimationController.h"

// A player on the home screen, with no pending rewards.
struct RewardTest : PlayTest
{
    static constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView, chest = UISortingOrder::OpenChestUI_UIView,
                                    goal = UISortingOrder::GetCollectUI_UIView, cards = UISortingOrder::CardDrewUI_UIView;

    RewardTest() : PlayTest({.level = 24}) {}
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        game.Pass(1);
    }

    static DataManager &Data() { return GameEntry::DataManager(); }
    static UIManager &Screens() { return GameEntry::UIManager(); }
    static AnimationController &Flights() { return GameEntry::AnimationController(); }
    GuiGameStage::UI_MainMenu &Home() { return static_cast<GuiGameStage::UI_MainMenu &>(*Shows(home)->GetRootGcom()); }
    GuiGameStage::UI_HomeUI &Page() { return static_cast<GuiGameStage::UI_HomeUI &>(*Home().m_MenuList.RowAt(2)); }
    static int Coins() { return Data().PlayerGameData.GoldCnt; }
    // The label must show plain digits, because std::stoi stops at the first other character.
    int ShownCoins() { return std::stoi(Home().m_Btn_PlayerGold.m_Text_Cnt.GetText()); }

    static void Earn(int RewardGetData::*tally, int count) { Data().RewardGetData.Set(tally, count); }
    static void ComeHome()
    {
        Screens().HideUI(home);
        Screens().ShowUI(home);
    }
    void TapAnywhere() { hand.Tap({540, 900}); }
    // The card screen must already be open, as Part throws otherwise. Another card window may
    // follow at once on the same screen, so the old content is remembered, and its replacement
    // counts as closing too.
    void SeeCards()
    {
        WaitFor([&] { return Part(cards, "ContinueText").Visible(); });
        const Weak<gui::Component> window = Shows(cards)->GetRootGcom();
        TapAnywhere();
        WaitFor([&] { return !Shows(cards) || Shows(cards)->GetRootGcom() != window.Get(); }, 2);
        game.Pass(0.1);
    }

    bool PlayAnswers() { return !gui::InputLock::Held() && Page().m_Main.m_Play.PageName() == "answers"; }
    // Expects that all rewards have arrived and input is possible.
    void ExpectPeace()
    {
        // The shown coins are compared only after the flights have ended, since the label can lag
        // behind the data until then.
        EXPECT_TRUE(WaitFor([&] { return !Flights().sky.Count() && !Flights().GoldFlying() && PlayAnswers(); }, 10));
        EXPECT_EQ(ShownCoins(), Coins());
        EXPECT_TRUE(Data().PlayerHpData.UpdateHp);
    }
};
