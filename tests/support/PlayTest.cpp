/*
 * Plays levels for tests in two ways: by taps through SelfPlay, or by direct calls that end the
 * level at once. Both share one course: enter the next level, end it, and go home. Waiting means
 * running game frames, so every wait is bounded in game time, not real time.
 */
#include "tests/support/PlayTest.h"
#include "frame/ui/UISortingOrder.h"

PlayTest::PlayTest() = default;
PlayTest::PlayTest(const TestGame::Options &options) : game(options) {}
PlayTest::~PlayTest() = default;

BaseUIView *PlayTest::Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

gui::Object &PlayTest::Part(UISortingOrder screen, const std::string &path)
{
    gui::Object *part = Shows(screen) ? Shows(screen)->GetRootGcom()->Find(path) : nullptr;
    if(!part)
        throw std::runtime_error("nothing there to see: " + path);
    return *part;
}

void PlayTest::Press(UISortingOrder screen, const std::string &path)
{
    // The part may be destroyed while the frames below run; the weak reference then turns empty
    // and nothing is tapped.
    const Weak<gui::Object> part = Part(screen, path);
    WaitFor([] { return !gui::InputLock::Held(); }, 1); // a window that has opened by itself takes no touch at first
    if(part)
        hand.Tap(*part);
}

bool PlayTest::WaitFor(const std::function<bool()> &condition, double atMost)
{
    // The condition is checked before the first frame, so one that already holds costs no time. It
    // is asked once more at the end and must therefore bear repeated calls.
    for(double passed = 0; passed < atMost && !condition(); passed += Hand::frame)
        game.Pass(Hand::frame);
    return condition();
}

// ---- from home and back ----

// The failure window of a player's first loss offers nothing but a free revive.
static void SkipFreeRevive() { GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true); }

void PlayTest::WinLevel(StopAt stopAt)
{
    player.EnterNextLevel();
    ClearLevel();
    ReturnHome(stopAt);
}

void PlayTest::LoseLevel(StopAt stopAt)
{
    player.EnterNextLevel();
    // Comes before the loss, so that the setting is in place when the failure window opens.
    SkipFreeRevive();
    FailLevel();
    ReturnHome(stopAt);
}

void PlayTest::WinLevelByTouch(StopAt stopAt)
{
    player.EnterNextLevel();
    Win();
    ReturnHome(stopAt);
}

void PlayTest::LoseLevelByTouch(StopAt stopAt)
{
    player.EnterNextLevel();
    SkipFreeRevive();
    Lose();
    ReturnHome(stopAt);
}

void PlayTest::ReturnHome(StopAt stopAt)
{
    // Without stopAt the condition is always false and the way leads home.
    player.GoHome([&] { return stopAt && Shows(*stopAt); });
    if(stopAt && !Shows(*stopAt))
        throw std::runtime_error(Format("The window with UISortingOrder {0} did not open on the way home. "
                                        "If it is an activity's: is that registered, and do the test's `activities` name it?",
                                        int(*stopAt)));
}

// ---- in a level ----

static Level &RunningLevel()
{
    if(Level *level = GameEntry::GameController().GetLevel())
        return *level;
    throw std::runtime_error("No level is running");
}

void PlayTest::Tap(const Block &block) { player.Take(block); }
Block *PlayTest::Next() { return SelfPlay::ChooseGood(RunningLevel()); }

void PlayTest::Win()
{
    // A lost level marks the test as failed but does not end it, so the caller still goes on.
    if(!player.PlayLevel({}, SelfPlay::Help::FreeHints))
        ADD_FAILURE() << "The level was lost: " << hand.TakePicture("lost-by-accident");
}

void PlayTest::Lose()
{
    player.LoseLevel();
    EXPECT_FALSE(RunningLevel().IsWon()) << "The level has too few kinds to fill the tray";
}

void PlayTest::ClearLevel()
{
    const auto isOver = [this] { return !Levels().GetLevel() || Levels().GetLevel()->isGameOver; }; // it may close meanwhile
    Levels().GetGuides().Stop();
    // The order of the checks matters: RunningLevel throws once the level has closed. At most 500
    // triples of 0.05 seconds take 25 seconds of game time.
    for(int triples = 0; triples < 500 && !isOver() && RunningLevel().MagnetBlock(false); ++triples)
        game.Pass(0.05);
    if(Levels().GetLevel() && !Levels().GetLevel()->IsWon()) // only locked shelves are left
        Levels().GetLevel()->Skip();
}

void PlayTest::FailLevel() { RunningLevel().Fail(FailedType::out_of_space); }

void PlayTest::Enter(int level)
{
    // A new level is opened only from a settled state: no scene change, and either a level that is
    // over or takes input, or the home screen.
    const auto rests = [this] {
        if(Shows(UISortingOrder::ChangeSceneUI_UIView))
            return false;
        const Level *before = Levels().GetLevel();
        return before ? before->isGameOver || Levels().CanPropClick() : Shows(UISortingOrder::MainMenu_UIView) != nullptr;
    };
    // On failure this leaves only Enter; the calling test continues.
    ASSERT_TRUE(WaitFor(rests, 30));
    GameEntry::DataManager().LevelData.SetLevelIndex(level);
    GameEntry::DataManager().PlayerHpData.hp = 5;
    Levels().Open({});
    // When the same level is entered again, the old one could still meet the condition below, so
    // the game gets a second to replace it.
    game.Pass(1);
    ASSERT_TRUE(WaitFor([&] { return Levels().GetPlayLevelIndex() == level && Levels().CanPropClick(); }));
}
