/*
 * Starts a game against the test's server and gives short ways to find, tap and read what is on
 * its screens. While it runs, a hook on each step carries the game's time to the shared clock and
 * to the server, and by default waits for open replies. The lookups go from a screen down a path
 * and throw when nothing is there, while Tap and Press also settle the game afterwards. As they
 * ask the static GameEntry, they speak of the game that is running, so players should live one
 * after the other.
 */
#pragma once
#include "data/player/PlayerGameData.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "tests/support/PlayTest.h"
#include "tests/support/WithServer.h"
#include <chrono>
#include <thread>

// A whole game that is logged in to a test's server and stands on the home screen, with a finger to play it.
class ClubPlayer
{
public:
    static constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView;

    // The same folder is the same player in a later run of the game.
    ClubPlayer(TestServer &server, const TemporaryFolder &folder, int level = 24, std::set<ActivityType> activities = {})
        : game({.level = level,
                .now = clock += 120,
                .server = server.server.Url(),
                .serverKey = server.key,
                .folder = folder.path.string(),
                .activities = std::move(activities)})
    {
        // Holds on to `server` by reference, so the server must outlive the player.
        const auto keepInStep = [this, &server](float) {
            clock = game.device.utc;
            server.server.SetTime(std::int64_t(clock));
            if(waitsForReplies)
                GameEntry::NetManager().WaitForReplies();
        };
        // Called once by hand, so that the server already has the game's time when the login
        // reaches it.
        keepInStep(0);
        game.app.stepped.Add(this, keepInStep);
        EXPECT_TRUE(game.Start());
        game.Pass(3);
        EXPECT_NE(Team().User().PlayerId, 0);
    }

    static TeamManager &Team() { return GameEntry::Team(); }
    static int &Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
    static PlayerHpData &Lives() { return GameEntry::DataManager().PlayerHpData; }
    static BaseUIView *Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

    // Takes a null parent as well, so a result of RowWith or Shows can be handed on unchecked. A
    // missing row and a wrong path end in the same exception.
    template <class T = gui::Object> static T &In(gui::Component *parent, const std::string &path)
    {
        T *part = parent ? parent->Find<T>(path) : nullptr;
        if(!part)
            throw std::runtime_error("nothing there to see: " + path);
        return *part;
    }
    template <class T = gui::Object> static T &Part(UISortingOrder screen, const std::string &path)
    {
        return In<T>(Shows(screen) ? Shows(screen)->GetRootGcom() : nullptr, path);
    }
    template <class T = gui::Object> static T &Club(const std::string &path)
    {
        // The pages of the home screen are rows of one list: row 3 is the club, row 4 the ranks.
        return In<T>(Part<gui::List>(home, "MenuList").RowAt(3), path);
    }
    template <class T = gui::Object> static T &Ranks(const std::string &path)
    {
        return In<T>(Part<gui::List>(home, "MenuList").RowAt(4), path);
    }
    static std::string Words(gui::Component *parent, const std::string &path) { return In<gui::Text>(parent, path).GetText(); }

    // The visible row of a list in which a text says `words`, or nothing.
    static gui::Component *RowWith(gui::List &list, const std::string &text, const std::string &words)
    {
        // The first match wins. Rows without a component are passed over, and so are rows where
        // the text is hidden. A row that lacks the part altogether makes In throw.
        for(int index = 0; index < list.Count(); ++index)
            if(gui::Component *row = list.RowAt(index); row && In(row, text).OnScreen() && Words(row, text) == words)
                return row;
        return nullptr;
    }

    // The chat arrives in real time.
    bool WaitFor(const std::function<bool()> &condition)
    {
        using namespace std::chrono;
        // The limit is real time, while the game moves on one frame per turn. The short sleep
        // leaves the sockets time to deliver.
        const auto deadline = steady_clock::now() + 60s;
        while(!condition() && steady_clock::now() < deadline)
        {
            std::this_thread::sleep_for(2ms);
            game.Pass(Hand::frame);
        }
        return condition();
    }
    void Settle()
    {
        // A tap made while this overlay is up would be swallowed, so every Tap ends by waiting
        // until it is gone.
        EXPECT_TRUE(WaitFor([] { return !Shows(UISortingOrder::WaitNetUI_UIView); }));
        game.Pass(0.5);
    }
    void Tap(gui::Object &object)
    {
        EXPECT_TRUE(object.OnScreen()) << object.Name();
        hand.Tap(object);
        Settle();
    }
    void Press(UISortingOrder screen, const std::string &path) { Tap(Part(screen, path)); }
    void Write(gui::Object &input, const std::string &text)
    {
        // Does not settle: the typing follows the tap at once and goes to the field that it has
        // focused.
        hand.Tap(input);
        hand.Type(text);
    }
    void OpenClub() { Press(home, "BottomCom.Btn_Bottom3"); }
    void OpenRanks() { Press(home, "BottomCom.Btn_Bottom4"); }
    void See(const std::string &name) { hand.TakePicture("club-" + name); }

    static inline double clock = TestGame::Options().now; // every run starts later than the one before
    bool waitsForReplies = true;                          // each frame does; switch it off while the server is silent
    TestGame game;
    // Must stay below `game`: members are built in the order they are declared, and this one needs
    // `game.app`.
    Hand hand{game.app, "pictures"};
};
