#pragma once
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "engine/gui/Component.h"
#include "engine/gui/Stage.h"
#include "game/flow/GameController.h"
#include "tests/support/TestGame.h"
#include "tools/play/SelfPlay.h"
#include <gtest/gtest.h>
#include <set>

// A finger on the real screen, from the first start on.
struct PlayTest : testing::Test
{
    PlayTest() = default;
    explicit PlayTest(const TestGame::Options &options) : game(options) {}

    TestGame game;
    Hand hand{game.app, "pictures"};
    SelfPlay player{game.app, "pictures"};

    GameController &Levels() { return GameEntry::GameController(); }
    BaseUIView *Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }
    gui::Object &Part(UISortingOrder screen, const std::string &path)
    {
        gui::Object *part = Shows(screen) ? Shows(screen)->GetRootGcom()->Find(path) : nullptr;
        if(!part)
            throw std::runtime_error("nothing there to see: " + path);
        return *part;
    }
    void Press(UISortingOrder screen, const std::string &path) { hand.Tap(Part(screen, path)); }

    template <class Condition> bool WaitFor(Condition condition, double atMost = 20)
    {
        for(double passed = 0; passed < atMost && !condition(); passed += Hand::frame)
            game.Pass(Hand::frame);
        return condition();
    }
    void Tap(const Block &block) { player.Take(block); }
    Block *Next() { return SelfPlay::ChooseGood(*Levels().GetLevel()); }

    void Win()
    {
        while(Levels().GetLevel() && !Levels().GetLevel()->isGameOver)
        {
            Tap(*Next());
            game.Pass(0.1);
        }
        EXPECT_TRUE(Levels().GetLevel()->IsWon());
    }
    // One of each kind, until the tray is full.
    void Lose()
    {
        std::set<int> taken;
        for(const Block *block : Levels().GetLevel()->tray.bottomBlocks)
            taken.insert(block->blockId);
        while(!Levels().GetLevel()->isGameOver)
        {
            const Goods front = Levels().GetLevel()->board.FrontGoods();
            const auto other =
                std::find_if(front.begin(), front.end(), [&](const Block *block) { return !taken.contains(block->blockId); });
            Block &block = other == front.end() ? *front[0] : **other;
            taken.insert(block.blockId);
            Tap(block);
        }
        EXPECT_FALSE(Levels().GetLevel()->IsWon());
    }
    // From the first start into a level that the player would come to later.
    void Enter(int level)
    {
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
        GameEntry::DataManager().LevelData.SetLevelIndex(level);
        GameEntry::DataManager().PlayerHpData.hp = 5;
        Levels().Open({});
        game.Pass(1);
        ASSERT_TRUE(WaitFor([&] { return Levels().GetPlayLevelIndex() == level && Levels().CanPropClick(); }));
    }
};
