/*
 * Puts a player in front of the shop with an exact number of coins or no lives, and reads back
 * what a purchase did. The helpers press buttons or change the game's own data, then pass game
 * time until the expected screen shows. The helpers for losing build on each other and stop with
 * fatal assertions, which only leave the helper itself, so a caller has to wrap them in
 * ASSERT_NO_FATAL_FAILURE to stop as well.
 */
#pragma once
#include "data/player/PlayerGameData.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include <fstream>
#include <nlohmann/json.hpp>

// A player with access to the shop, and helpers to check purchases.
struct ShopTest : PlayTest
{
    static constexpr UISortingOrder lives = UISortingOrder::PurchaseLivesUIWin_UIView, shop = UISortingOrder::ShopUI_UIView,
                                    freeCoins = UISortingOrder::FreeCoinWin_UIView, before = UISortingOrder::GainUI_UIView,
                                    failed = UISortingOrder::LevelFailedUIWin_UIView, home = UISortingOrder::MainMenu_UIView;

    // Options from a test replace the default as a whole, so a test that passes its own must name
    // the store and the ads again if it needs them.
    explicit ShopTest(const TestGame::Options &options = {.services = "store=yes ads=yes"}) : PlayTest(options) {}

    PlayerGameData &Wallet() { return GameEntry::DataManager().PlayerGameData; }
    PlayerHpData &Lives() { return GameEntry::DataManager().PlayerHpData; }
    void Own(int coins)
    {
        // From 500 coins to 200, this pays 300 and the next step adds 0; from 100 to 200, only the
        // next step changes the balance.
        if(coins < Wallet().GoldCnt)
            Wallet().CostGold(Wallet().GoldCnt - coins);
        Wallet().AddGold(coins - Wallet().GoldCnt);
    }
    void See(const std::string &picture)
    {
        game.Pass(1);
        hand.TakePicture(picture);
    }
    std::string ShownCoins() { return static_cast<gui::Text &>(Part(home, "Btn_PlayerGold.Text_Cnt")).GetText(); }
    bool GoHome(int level)
    {
        WaitFor([&] { return Levels().CanPropClick(); }, 30);
        GameEntry::DataManager().LevelData.SetLevelIndex(level);
        Levels().CloseGame();
        const bool there = WaitFor([&] { return Shows(home) && !Shows(UISortingOrder::ChangeSceneUI_UIView); });
        game.Pass(3);
        return there;
    }
    void LoseALevel()
    {
        ASSERT_NO_FATAL_FAILURE(Enter(21));
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
        Lose();
        ASSERT_TRUE(WaitFor([&] { return Shows(failed); }));
        game.Pass(2);
    }
    void UseUpLives()
    {
        while(Lives().hp)
            Lives().CostHp();
    }
    // Loses a level and gives it up, with no life left for another try.
    void LoseTheLastLife()
    {
        ASSERT_NO_FATAL_FAILURE(LoseALevel());
        UseUpLives();
        Press(failed, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
        ASSERT_TRUE(WaitFor([&] { return Shows(before); }));
        game.Pass(1);
        Press(before, "GainUICom.PlayBtn");
        ASSERT_TRUE(WaitFor([&] { return Shows(lives); }));
    }

    // The product list of the shop window, or of the home page if no window is open.
    gui::List &Shelf()
    {
        gui::Component *page = Shows(shop) ? Shows(shop)->GetRootGcom() : static_cast<gui::List &>(Part(home, "MenuList")).RowAt(0);
        return static_cast<GuiGameStage::UI_ShopUI *>(page)->m_List_ShopItem;
    }
    gui::Component &Row(int index)
    {
        // Scrolling and a moment of game time come first, because the result of RowAt is
        // dereferenced without a test for null.
        Shelf().ScrollToRow(index);
        game.Pass(0.1);
        return *Shelf().RowAt(index);
    }
    // The values of a property in all events with this name, in order: "a b ".
    std::string Reported(const std::string &event, const std::string &property)
    {
        std::string values;
        std::ifstream file(game.data / "analytics.jsonl");
        for(std::string line; std::getline(file, line);)
            if(auto report = nlohmann::json::parse(line); report["name"] == event)
            {
                // Strings are added without quotes and other values as JSON, so "gold" and 5 give
                // "gold 5 ". An event that lacks the property adds "null ".
                const nlohmann::json &value = report["properties"][property];
                values += (value.is_string() ? value.get<std::string>() : value.dump()) + " ";
            }
        return values;
    }
};
