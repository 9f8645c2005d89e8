#include "tools/play/SelfPlay.h"
#include "engine/app/App.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/gui/Component.h"
#include "frame/ui/UIManager.h"
#include "game/flow/GameController.h"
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
    const char *button; // null: a tap anywhere
};
}

// What comes by itself, wherever the player wants to go.
static constexpr Way presents[] = {
    {UISortingOrder::GameWinCollectUI_UIView, "GameWinCollectUICom.ClaimBtn"},
    {UISortingOrder::SignInUI_UIView, "SignInCom.ReceiveBtn"},
    {UISortingOrder::ReviewUIWin_UIView, "ReviewUICom.Btn_reject"},
    {UISortingOrder::OpenChestUI_UIView, nullptr},
    {UISortingOrder::GetCollectUI_UIView, nullptr},
    {UISortingOrder::FullSCreenRewardUI_UIView, nullptr},
    {UISortingOrder::CardDrewUI_UIView, nullptr},
    {UISortingOrder::CollectUnLockUI_UIView, "OKBtn"},
};
static constexpr Way toTheNextLevel[] = {
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.BtnNext"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessCompletedBtn"},
    {UISortingOrder::GainUI_UIView, "GainUICom.PlayBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.Btn_Continue"},
    {UISortingOrder::MainMenu_UIView, "Main"},
};
static constexpr Way home[] = {
    {UISortingOrder::GainUI_UIView, "GainUICom.CloseBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.BtnBackHome"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessHomeBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.Btn_Continue"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessCompletedBtn"},
};

static BaseUIView *Shown(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

static bool CanBeTapped(const gui::Object &button)
{
    const gui::Object *touched = button.OnScreen() ? gui::Stage::Current().ObjectAt(button.Center()) : nullptr;
    while(touched && touched != &button)
        touched = touched->Parent();
    return touched;
}

// Also in the rows of lists, which have no names.
static const gui::Object *Search(const gui::Component &component, const char *path)
{
    const gui::Object *found = component.Find(path);
    for(int i = 0; !found && i < component.ChildCount(); ++i)
        if(const auto *child = dynamic_cast<const gui::Component *>(&component.ChildAt(i)))
            found = Search(*child, path);
    return found;
}

static bool TakeOneOf(Hand &hand, std::span<const Way> ways)
{
    for(const auto &[screen, path] : ways)
    {
        const BaseUIView *view = Shown(screen);
        const gui::Object *button = !view ? nullptr : path ? Search(*view->GetRootGcom(), path) : view->GetRootGcom();
        if(button && CanBeTapped(*button))
        {
            hand.Tap(*button);
            return true;
        }
    }
    return false;
}

// Taps whatever leads on, where there is something, until it has arrived.
static void Go(Hand &hand, std::span<const Way> ways, const std::function<bool()> &arrived)
{
    constexpr double step = 0.5, patience = 90; // seconds of the game
    for(double passed = 0; !arrived(); passed += step)
    {
        if(passed > patience)
            throw std::runtime_error("The game stands still: " + hand.TakePicture("standstill"));
        if(!TakeOneOf(hand, presents))
            TakeOneOf(hand, ways);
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
    for(int won = 0; won < count; ++won)
    {
        EnterNextLevel();
        const int number = GameEntry::GameController().GetPlayLevelIndex();
        const std::string name = Format("level-{0}", number);
        if(!PlayLevel(name))
            throw std::runtime_error(Format("Level {0} was lost", number));
        std::printf("Level %d is won.\n", number);
        Go(hand, {}, [] { return Shown(UISortingOrder::LevelSuccessUIWin_UIView) || Shown(UISortingOrder::GameWinCollectUI_UIView); });
        hand.Wait(3);
        hand.TakePicture(name + "-won");
    }
    GoHome();
    hand.TakePicture("home");
}

void SelfPlay::EnterNextLevel()
{
    const GameController &game = GameEntry::GameController();
    Go(hand, toTheNextLevel, [&] { return game.CanPropClick() || game.GetGuides().HoldsAll(); });
}

void SelfPlay::GoHome(const std::function<bool()> &unless)
{
    int calm = 0; // looks in a row at which the home screen had nothing more to say
    Go(hand, home, [&] {
        const BaseUIView *view = Shown(UISortingOrder::MainMenu_UIView);
        calm = view && CanBeTapped(*view->GetRootGcom()) && !gui::InputLock::Held() ? calm + 1 : 0;
        return calm > 8 || (unless && unless());
    });
}

bool SelfPlay::PlayLevel(const std::string &picture)
{
    GameController &game = GameEntry::GameController();
    hand.Wait(1);
    if(!picture.empty())
        hand.TakePicture(picture);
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
            throw std::runtime_error(Format("Level {0} cannot be won: nothing more can be taken", game.GetPlayLevelIndex()));
        Take(*good);
        hand.Wait(0.1);
        if(taps == 5 && !picture.empty())
            hand.TakePicture(picture + "-played");
    }
    return game.GetLevel()->IsWon();
}
