/*
 * Drives the game by taps on its visible screens, from one level to the next and back home.
 * Outside of levels, Go repeats one small step until a condition holds: close an unknown window,
 * or tap a reward, a button of the route or a guide. Inside a level, PlayToEnd does the same with
 * windows and guides first, then asks a callback for the next good; winning and losing differ just
 * in that callback. Both loops look at the screen again before each step and throw with a picture
 * when a limit is passed.
 */
#include "tools/play/SelfPlay.h"
#include "engine/app/App.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/gui/Component.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/view/LevelScene.h"
#include "tools/levels/SimulatedPlayers.h"
#include "tools/play/WindowCloser.h"
#include <algorithm>
#include <cstdio>
#include <functional>
#include <span>
#include <stdexcept>

namespace
{
// One possible tap: a control, given by its path, on a screen. In the tables below the order is
// the priority, because TapOneOf stops at the first control that can be reached.
struct Button
{
    UISortingOrder screen;
    const char *button; // null: a tap anywhere
};
}

// Rewards and questions that appear on any route.
static constexpr Button rewardButtons[] = {
    {UISortingOrder::GameWinCollectUI_UIView, "GameWinCollectUICom.ClaimBtn"},
    {UISortingOrder::SignInUI_UIView, "SignInCom.ReceiveBtn"},
    {UISortingOrder::ReviewUIWin_UIView, "ReviewUICom.Btn_reject"},
    {UISortingOrder::OpenChestUI_UIView, nullptr},
    {UISortingOrder::GetCollectUI_UIView, nullptr},
    {UISortingOrder::FullSCreenRewardUI_UIView, nullptr},
    {UISortingOrder::CardDrewUI_UIView, nullptr},
    {UISortingOrder::CollectUnLockUI_UIView, "OKBtn"},
};
static constexpr Button toTheNextLevel[] = {
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.BtnNext"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessCompletedBtn"},
    {UISortingOrder::GainUI_UIView, "GainUICom.PlayBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.Btn_Continue"},
    {UISortingOrder::MainMenu_UIView, "Main"},
};
// The main menu is absent here, so this route never starts a level from it.
static constexpr Button home[] = {
    {UISortingOrder::GainUI_UIView, "GainUICom.CloseBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.BtnBackHome"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessHomeBtn"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.Btn_Continue"},
    {UISortingOrder::LevelSuccessUIWin_UIView, "LevelSuccessCom.SuccessCompletedBtn"},
};

static BaseUIView *Shown(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

// Also in the rows of lists, which have no names.
static const gui::Object *Search(const gui::Component &component, const char *path)
{
    // The path is tried from this component first and then from its children, depth first, so the
    // match nearest to the root of a branch wins.
    const gui::Object *found = component.Find(path);
    for(int i = 0; !found && i < component.ChildCount(); ++i)
        if(const auto *child = dynamic_cast<const gui::Component *>(&component.ChildAt(i)))
            found = Search(*child, path);
    return found;
}

static bool TapOneOf(Hand &hand, std::span<const Button> buttons)
{
    // Entries whose screen is not showing, or whose control is hidden or covered, are passed over.
    // One call makes one tap at most, as that tap can change what is on the screen.
    for(const auto &[screen, path] : buttons)
    {
        const BaseUIView *view = Shown(screen);
        const gui::Object *button = !view ? nullptr : path ? Search(*view->GetRootGcom(), path) : view->GetRootGcom();
        if(const auto place = button ? PlaceToTap(*button) : std::nullopt)
        {
            hand.Tap(*place);
            return true;
        }
    }
    return false;
}

static bool IsOnHomePage()
{
    const BaseUIView *view = Shown(UISortingOrder::MainMenu_UIView);
    const auto canTap = [view](const char *button) {
        const gui::Object *found = Search(*view->GetRootGcom(), button);
        return found && PlaceToTap(*found);
    };
    // The test of view must come first, since canTap dereferences it.
    return view && canTap("Main") && canTap("Btn_Setting") && !WindowCloser::TopWindow(); // at first, only the play button answers
}

// Taps the only button that a guide leaves. False if none shows.
static bool FollowGuide(Hand &hand, UISortingOrder screen)
{
    const BaseUIView *view = Shown(screen);
    const gui::Object *guided = view ? FindGuidedButton(*view->GetRootGcom()) : nullptr;
    // PlaceToTap needs no check here: FindGuidedButton returns just those objects for which it
    // found a place.
    if(guided)
        hand.Tap(*PlaceToTap(*guided));
    return guided;
}

// Follows a guide of the home screen, or returns from another of its pages.
static void ShowHomePage(Hand &hand)
{
    static constexpr Button homeTab[] = {{UISortingOrder::MainMenu_UIView, "BottomCom.Btn_Bottom2"}};
    if(Shown(UISortingOrder::MainMenu_UIView) && !IsOnHomePage() && !FollowGuide(hand, UISortingOrder::MainMenu_UIView))
        TapOneOf(hand, homeTab);
}

// Taps whatever leads on until `arrived` is true. Windows that the route does not know are closed.
static void Go(Hand &hand, double step, std::span<const Button> buttons, const std::function<bool()> &arrived)
{
    constexpr double timeOut = 180; // seconds of game time
    WindowCloser closer(hand);
    // The condition is checked once before each step, so it may count its calls, as in GoHome.
    // With a step of 0.5, there are 361 rounds, at 0 to 180 seconds, before the next one throws.
    for(double passed = 0; !arrived(); passed += step)
    {
        if(passed > timeOut)
            throw std::runtime_error("The game stands still: " + hand.TakePicture("standstill"));
        const auto window = WindowCloser::TopWindow();
        // Dereferences the window, so it may be called only after the check that there is one.
        const auto isKnown = [window](std::span<const Button> known) { return std::ranges::count(known, *window, &Button::screen) > 0; };
        if(window && !isKnown(rewardButtons) && !isKnown(buttons))
            closer.TryToClose(*window);
        else if(!TapOneOf(hand, rewardButtons) && !TapOneOf(hand, buttons) && !FollowGuide(hand, UISortingOrder::GainUI_UIView) && !window)
            ShowHomePage(hand);
        hand.Wait(step);
    }
}

Block *SelfPlay::ChooseGood(const Level &level)
{
    Random random;
    return TapWithCare(level, random);
}

Vec2 SelfPlay::PlaceOf(const Block &block) const
{
    // The picture counts pixels from below and the stage counts units from above, so y is flipped
    // after scaling. With 2 pixels per unit and a stage 1920 high, a pixel y of 840 becomes 1920 -
    // 420 = 1500.
    const Vec2 pixel = GameEntry::GameController().Picture().ScreenPlace(block); // counted from below
    return {pixel.x / app.stage.PixelsPerUnit(), app.stage.Size().y - pixel.y / app.stage.PixelsPerUnit()};
}

void SelfPlay::Take(const Block &block) { hand.Tap(PlaceOf(block)); }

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
        // The route is empty because this just waits for a result screen. Go checks the condition
        // before it taps, so neither of the two screens is answered before its picture is taken.
        Go(hand, pace, {},
           [] { return Shown(UISortingOrder::LevelSuccessUIWin_UIView) || Shown(UISortingOrder::GameWinCollectUI_UIView); });
        hand.Wait(3);
        hand.TakePicture(name + "-won");
    }
    GoHome();
    hand.TakePicture("home");
}

void SelfPlay::EnterNextLevel()
{
    const GameController &game = GameEntry::GameController();
    // A guide that holds everything also counts as arrival, as PlayToEnd answers it; waiting for
    // the props alone could last until the time-out.
    Go(hand, pace, toTheNextLevel, [&] { return game.CanPropClick() || game.GetGuides().HoldsAll(); });
}

void SelfPlay::GoHome(const std::function<bool()> &unless)
{
    int calm = 0; // checks in a row at which nothing covered the home page
    Go(hand, pace, home, [&] {
        // One covered check starts the count again, so a window that opens late is still closed.
        // Nine calm checks in a row are needed, which is 4 seconds at the default pace. An empty
        // `unless` is tested first because calling it would throw.
        calm = IsOnHomePage() ? calm + 1 : 0;
        return calm > 8 || (unless && unless());
    });
}

// Does what a running guide waits for, except taking a good. False: no guide waits.
static bool AnswerGuide(Hand &hand, const Guides &guides)
{
    // Names of props count from 1 and the values from 0, so the value 2 is tapped as "Prop3".
    if(guides.HoldsAll())
        hand.Tap({540, 1000});
    else if(const auto prop = guides.AskedProp())
        hand.Tap(*Shown(UISortingOrder::GameStageUI_UIView)->GetRootGcom()->Find(Format("Prop{0}", int(*prop) + 1)));
    else
        return false;
    return true;
}

// `choose` gives the next good to take, or null to wait.
void SelfPlay::PlayToEnd(const std::function<const Block *(Level &)> &choose)
{
    GameController &game = GameEntry::GameController();
    if(!game.GetLevel())
        throw std::runtime_error("No level is running: " + hand.TakePicture("standstill"));
    // A turn without a good waits 0.3 seconds, so 1500 turns allow up to 450 seconds and 6000 up
    // to 1800.
    const int maxTurns = game.GetLevel()->belt ? 6000 : 1500; // a belt may take minutes to bring the missing good
    WindowCloser closer(hand);
    // The level is fetched again on each turn, because closing a window may end it and leave null.
    for(int turn = 0; game.GetLevel() && !game.GetLevel()->isGameOver; ++turn)
    {
        if(turn == maxTurns)
            throw std::runtime_error(Format("Level {0} does not end: {1}", game.GetPlayLevelIndex(), hand.TakePicture("standstill")));
        // Order matters: a window comes before the board, and AnswerGuide makes its own tap, after
        // which no good is taken in the same turn. A good that the guide asks for overrides the
        // callback.
        if(const auto window = WindowCloser::TopWindow())
            closer.TryToClose(*window);
        else if(!AnswerGuide(hand, game.GetGuides()) && game.CanPropClick())
            if(const Block *asked = game.GetGuides().AskedGood(), *good = asked ? asked : choose(*game.GetLevel()); good)
            {
                Take(*good);
                hand.Wait(0.1);
                continue;
            }
        hand.Wait(0.3);
    }
}

bool SelfPlay::PlayLevel(const std::string &picture, Help help)
{
    hand.Wait(1);
    if(!picture.empty())
        hand.TakePicture(picture);
    int taps = 0;
    PlayToEnd([&](Level &level) -> const Block * {
        if(taps++ == 5 && !picture.empty())
            hand.TakePicture(picture + "-played");
        // Slots that are still free, less the goods on their way to the tray. With a limit of 7, 1
        // on its way and 4 in the tray, room is 2: a good with one linked good is taken, one with
        // two calls for the hint instead.
        const int room = level.GetGameOverNum() - level.GetUnCollectedGoodLogicNum() - level.tray.GetBottomBlockNum();
        Block *const good = ChooseGood(level);
        const bool isCovered = good && app.stage.ObjectAt(PlaceOf(*good)); // on a shelf that has yet to fall from behind the counters
        if(help == Help::None || (good && !isCovered && room > int(level.functions->Linked(*good).size())))
            return good;
        // The hint is the move of this turn, so null makes PlayToEnd wait and look again.
        level.MagnetBlock(false);
        return nullptr;
    });
    // A level that is already closed, for example after giving up in a failure window, counts as
    // lost.
    const Level *level = GameEntry::GameController().GetLevel();
    return level && level->IsWon();
}

void SelfPlay::LoseLevel()
{
    PlayToEnd([](Level &level) -> const Block * {
        Goods goods = level.board.FrontGoods();
        std::erase_if(goods, [&](const Block *good) { return good->blockType != BlockType::normalBlock || !level.CanLift(*good); });
        const auto inTray = [&](const Block *good) { return std::ranges::count(level.tray.bottomBlocks, good->blockId, &Block::blockId); };
        // Takes the good whose kind is rarest in the tray, so that triples are avoided while
        // another kind is in reach. With A, A, B in the tray and A, B, C in front, the counts are
        // 2, 1 and 0, and C is taken. The minimum of an empty list is undefined, hence the check.
        return goods.empty() ? nullptr : std::ranges::min(goods, {}, inTray);
    });
}
