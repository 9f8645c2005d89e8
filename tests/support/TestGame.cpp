/*
 * Builds a complete game without a window and moves it forward in fixed frames, so that a test
 * decides how much time passes. The constructor first writes the player's saved state into the
 * app's preferences and chooses the pop-up steps to skip, and only then creates the game. After
 * that, time moves through Pass, which advances the clock, steps the app and may take a picture
 * for the film. The film and the skipped steps are shared by all games of the process.
 */
#include "tests/support/TestGame.h"
#include "engine/base/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "game/guides/Guides.h"
#include "tests/support/BasicActivities.h"
#include "tests/support/Drawing.h"
#include "tests/support/Sheet.h"
#include "ui/screens/home/PopupQueue.h"

static SettableClock At(double utc)
{
    SettableClock clock;
    clock.utc = utc;
    clock.sinceBoot += std::max(0., utc - TestGame::defaultNow); // when a test restarts the game, the device has stayed on
    return clock;
}

// The pop-up steps of no activity that run in every test, if they are due. Tests add others by name, so that a new window does not affect
// existing tests.
static const std::set<PopupOrder> basicPopups = {PopupOrder::ForcedUpdate,     PopupOrder::Announcement,   PopupOrder::ReturningPlayer,
                                                 PopupOrder::LevelCoins,       PopupOrder::CollectedGoods, PopupOrder::Tallies,
                                                 PopupOrder::FirstWinReward,   PopupOrder::CoinFlight,     PopupOrder::CardPacks,
                                                 PopupOrder::CollectionUnlock, PopupOrder::Review,         PopupOrder::CardGuide};

// BasicActivities run in every test, but their windows open only in tests that name them.
static std::set<PopupOrder> StepsExcept(const std::set<PopupOrder> &wanted)
{
    // The loop passes over the steps of activities, so these two are entered by hand. Wanted steps
    // are erased last, which lets a test bring back these as well.
    std::set<PopupOrder> skipped = {PopupOrder::SignIn, PopupOrder::WatchAds};
    for(const auto &[order, step] : PopupQueue::Steps())
        if(!step.ofActivity && !basicPopups.contains(order))
            skipped.insert(order);
    std::erase_if(skipped, [&](PopupOrder order) { return wanted.contains(order); });
    return skipped;
}

// Returns the app so that the call can stand in the initializer of the game, which makes sure that
// the preferences are written before the game is constructed.
static App &Prepared(App &app, const TestGame::Options &options)
{
    if(const char *language = std::getenv("SPEAK"))
        app.preferences.SetInteger("ClientLanguage", std::atoi(language));
    // Level 1 writes nothing: a new folder stays that of a player who never played, and an
    // existing one keeps its saved level.
    if(options.level > 1)
        app.preferences.SetText("LevelData", Format(R"({"levelIndex":{0},"showingLevelIndex":{0}})", options.level));
    if(options.groups)
        app.preferences.SetText("ClassifyData", Format(R"({"N1":{0}})", options.groups));
    PopupQueue::skippedSteps = options.allPopups ? std::set<PopupOrder>() : StepsExcept(options.popups);
    return app;
}

// The members are initialized in the order of their declaration: the temporary folder, the clock,
// the app, then the game that uses all three. A start 60 seconds after defaultNow gives the seed
// 61, and any earlier start gives 1.
TestGame::TestGame(const Options &options)
    : device(At(options.now)), app(OffScreen(), options.folder.empty() ? "" : options.folder + "/player.db", device),
      game(Prepared(app, options), {.content = options.content,
                                    .data = options.folder.empty() ? data.path.string() : options.folder,
                                    .server = options.server,
                                    .serverKey = options.serverKey,
                                    .serverFailed = options.serverFailed,
                                    .setServerTime = options.setServerTime,
                                    .updates = bool(options.updates),
                                    .services = options.services,
                                    .notch = std::getenv("NOTCH") ? std::atoi(std::getenv("NOTCH")) : options.notch,
                                    .seed = 1 + std::uint64_t(std::max(0., options.now - defaultNow)), // a later start deals anew
                                    .stepped = true,
                                    .level = options.opens,
                                    .accessCode = options.accessCode,
                                    .activities = ActivityFilter(options.activities, options.allActivities)})
{
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, true); // disables the question for a rating
    for(int guide = 1; guide <= 18 && !options.withGuides; ++guide)
        Guides::MakeGuideTypeGuideOver(Guide(guide));
}

// ---- a film of the test, to judge motions ----

static std::vector<Picture> film;

static void SaveFilm()
{
    // The number keeps counting across games, so a later test in the same process does not
    // overwrite the sheets of an earlier one.
    static int sheets = 0;
    if(!film.empty())
        Sheet(film).SavePng(Format("pictures/film-{0}.png", ++sheets));
    film.clear();
}

static void Shoot(App &app)
{
    static const double every = std::getenv("FILM") ? std::atof(std::getenv("FILM")) : 0;
    static double wait = 0;
    // The remainder is kept when the interval is added below, so the average rate holds even if
    // frames do not divide it. With frames of 0.02 seconds and FILM=0.1, every fifth frame is
    // taken.
    if(every <= 0 || (wait -= Hand::frame) > 0)
        return;
    wait += every;
    app.Draw();
    Picture picture = Picture::WithSmaller(app.window.Read(), 1).back();
    // Fifteen pictures fill three rows of a sheet. A change of size starts a new sheet too, since
    // Sheet copies every picture with the measures of the first.
    if(film.size() == 15 || (!film.empty() && (film[0].width != picture.width || film[0].height != picture.height)))
        SaveFilm();
    film.push_back(std::move(picture));
}

void TestGame::Pass(double seconds)
{
    // Time passes in whole frames, so the last one may go beyond the wanted seconds, and Pass(0)
    // does nothing.
    for(double passed = 0; passed < seconds; passed += Hand::frame)
    {
        device.Pass(Hand::frame);
        app.Step(Hand::frame);
        Shoot(app);
    }
}

bool TestGame::Start(double atMost)
{
    for(double passed = 0; passed < atMost && !game.Started(); passed += Hand::frame)
        Pass(Hand::frame);
    return game.Started() && GameEntry::UIManager().GetShowingUI(UISortingOrder::MainMenu_UIView);
}

// Without this, the pictures left over would open the film of the next game.
TestGame::~TestGame() { SaveFilm(); }
