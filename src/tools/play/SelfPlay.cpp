#include "tools/play/SelfPlay.h"
#include "engine/app/App.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/gui/Component.h"
#include "frame/ui/UIManager.h"
#include "game/GameController.h"
#include "tools/levels/AveragePlayer.h"
#include <algorithm>
#include <cstdio>
#include <functional>
#include <span>
#include <stdexcept>

namespace
{
struct Way
{
    UISortingOrder screen;
    const char *button;
};
}

static constexpr Way toTheNextLevel[] = {
    {UISortingOrder::GameWinCollectUI_UIView, "GameWinCollectUICom.ClaimBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.BtnNext"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessCompletedBtn"},
    {UISortingOrder::GainUI_UIView, "GainUICom.PlayBtn"},
};
static constexpr Way home[] = {
    {UISortingOrder::GameWinCollectUI_UIView, "GameWinCollectUICom.ClaimBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.BtnBackHome"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessHomeBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.Btn_Continue"},
};

static BaseUIView *Shown(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

static bool CanBeTapped(const gui::Object &button)
{
    const gui::Object *touched = button.OnScreen() ? gui::Stage::Current().ObjectAt(button.Center()) : nullptr;
    while(touched && touched != &button)
        touched = touched->Parent();
    return touched;
}

// Taps whatever leads on, where there is something, until it has arrived.
static void Go(Hand &hand, std::span<const Way> ways, const std::function<bool()> &arrived)
{
    constexpr double step = 0.5, patience = 60; // seconds of the game
    for(double passed = 0; !arrived(); passed += step)
    {
        if(passed > patience)
            throw std::runtime_error("The game stands still: " + hand.TakePicture("standstill"));
        for(const auto &[screen, path] : ways)
        {
            const BaseUIView *view = Shown(screen);
            const gui::Object *button = view ? view->GetRootGcom()->Find(path) : nullptr;
            if(button && CanBeTapped(*button))
            {
                hand.Tap(*button);
                break;
            }
        }
        hand.Wait(step);
    }
}

Block *SelfPlay::ChooseGood(const Level &level)
{
    Random random;
    return TapWithCare(level, random);
}

void SelfPlay::Take(const Block &block)
{
    const Vec2 pixel = GameEntry::GameController().PlaceOf(block); // counted from below
    hand.Tap({pixel.x / app.stage.PixelsPerUnit(), app.stage.Size().y - pixel.y / app.stage.PixelsPerUnit()});
}

void SelfPlay::WinLevels(int count)
{
    GameController &game = GameEntry::GameController();
    for(int won = 0; won < count; ++won)
    {
        Go(hand, toTheNextLevel, [&] { return game.CanPropClick(); });
        WinLevel();
    }
    Go(hand, home, [] { return Shown(UISortingOrder::MainMenu_UIView) && !Shown(UISortingOrder::ChangeSceneUI_UIView); });
    hand.Wait(2);
    hand.TakePicture("home");
}

void SelfPlay::WinLevel()
{
    GameController &game = GameEntry::GameController();
    const int number = game.GetPlayLevelIndex();
    const std::string name = Format("level-{0}", number);
    hand.Wait(1);
    hand.TakePicture(name);
    int taps = 0;
    while(!game.GetLevel()->isGameOver)
    {
        if(game.GetGuides().HoldsAll())
        {
            hand.Tap({540, 1000});
            hand.Wait(0.5);
            continue;
        }
        if(const auto asked = game.GetGuides().AskedProp()) // a guide waits for it
        {
            hand.Tap(*Shown(UISortingOrder::GameStageUI_UIView)->GetRootGcom()->Find(Format("Prop{0}", int(*asked) + 1)));
            hand.Wait(1);
            continue;
        }
        const Block *asked = game.GetGuides().AskedGood(), *good = asked ? asked : ChooseGood(*game.GetLevel());
        if(!good || ++taps > 1000)
            throw std::runtime_error(Format("Level {0} cannot be won: nothing more can be taken", number));
        Take(*good);
        hand.Wait(0.1);
        if(taps == 5)
            hand.TakePicture(name + "-played");
    }
    if(!game.GetLevel()->IsWon())
        throw std::runtime_error(Format("Level {0} was lost after {1} taps", number, taps));
    std::printf("Level %d is won after %d taps.\n", number, taps);
    Go(hand, {}, [] { return Shown(UISortingOrder::LevelSuccessUIWin_UIView) || Shown(UISortingOrder::GameWinCollectUI_UIView); });
    hand.Wait(3);
    hand.TakePicture(name + "-won");
}
