#pragma once
#include "engine/assets/Bundle.h"
#include "frame/TimeComponent.h"
#include "net/NetManager.h"
#include "server/Server.h"
#include "tests/support/PlayTest.h"

// Noon UTC of a day, for TestGame::Options::now. build/generated/tables/server/schedule.csv says which periods run then.
inline double Noon(int year, int month, int day)
{
    return double(TimeComponent::GetUniversalDateStamp({.year = year, .month = month, .day = day, .hour = 12}));
}

// The first base of ServerPlayTest: the server and the save folder, which outlive a restart of the game.
struct EmbeddedServer
{
    explicit EmbeddedServer(const TestGame::Options &options) : firstOptions(options)
    {
        if(options.updates)
            options.updates(serverFolder / "updates");
        StartServer(options.now);
    }

    void StartServer(double now, const std::string &content = CONTENT_DIR "/server.bundle")
    {
        server.reset();
        server = std::make_unique<Server>(Server::Options{.state = serverFolder / "server.db",
                                                          .key = serverFolder / "server.key",
                                                          .content = content,
                                                          .updates = serverFolder / "updates",
                                                          .time = std::int64_t(now)});
        url = server->Url();
    }
    TestGame::Options Connected(TestGame::Options options) const
    {
        options.server = url;
        options.serverKey = serverFolder / "server.key";
        options.folder = saveFolder.path.string();
        return options;
    }

    const TestGame::Options firstOptions;
    TemporaryFolder serverFolder, saveFolder;
    std::unique_ptr<Server> server; // reset it to take the server away; StartServer and Restart bring it back
    std::string url;
};

// The whole game against the real server. The server's clock follows the game's, and every frame waits for the replies to the requests
// before it, so a test needs no real-time waits: game.Pass and WaitFor are enough.
//
//   struct RaceTest : ServerPlayTest
//   {
//       RaceTest() : ServerPlayTest({.level = 30, .now = Noon(2026, 1, 13), .activities = {ActivityType::Race}}) { game.Start(); }
//   };
struct ServerPlayTest : EmbeddedServer, PlayTest
{
    explicit ServerPlayTest(const TestGame::Options &options) : EmbeddedServer(options), PlayTest(Connected(options)) { KeepInStep(); }

    // Moves both clocks forward while the game is open, and lets the once-a-second checks notice it.
    void SkipTo(double utc)
    {
        game.device.Pass(utc - game.device.utc);
        game.Pass(1.2);
    }
    void Skip(double seconds) { SkipTo(game.device.utc + seconds); }

    // Kills the game and starts it again at that time with the same save. Call game.Start() next. References into the old game are invalid.
    void RelaunchAt(double utc)
    {
        TestGame::Options options = Connected(firstOptions);
        options.now = utc;
        options.level = 1; // keeps the saved level
        std::destroy_at(&player);
        std::destroy_at(&hand);
        std::destroy_at(&game);
        std::construct_at(&game, options);
        std::construct_at(&hand, game.app, "pictures");
        std::construct_at(&player, game.app, "pictures");
        KeepInStep();
    }
    // The same, and continues to the home screen.
    bool RestartAt(double utc)
    {
        RelaunchAt(utc);
        return game.Start();
    }
    bool Restart() { return RestartAt(game.device.utc + 60); }

    // The server starts again with another calendar: in schedule.csv, each first text is replaced by the second.
    void ChangeCalendar(const std::vector<std::pair<std::string, std::string>> &changes)
    {
        auto content = Bundle::Load(CONTENT_DIR "/server.bundle")->Files();
        Bytes &schedule = content["schedule.csv"];
        std::string text(schedule.begin(), schedule.end());
        for(const auto &[period, changed] : changes)
            text.replace(text.find(period), period.size(), changed);
        schedule.assign(text.begin(), text.end());
        const Bytes bundle = Bundle::Pack(content);
        const std::string file = serverFolder / "changed.bundle";
        ASSERT_TRUE(WriteFile(file, bundle.data(), bundle.size()));
        StartServer(game.device.utc, file);
        GameEntry::NetManager().GameUrl.rootUrl = url + "/vantrelle2";
    }
    // The race and the season pass of January 13th 2026 get two more days.
    void GiveMoreTime() { ChangeCalendar({{"2026,1,13,0\",72", "2026,1,13,0\",120"}, {"2026,1,1,0\",744", "2026,1,1,0\",792"}}); }

    bool waitsForReplies = true; // switch it off around Faults::Kind::Silent, which would stall every frame

private:
    void KeepInStep()
    {
        const auto synchronise = [this](float) {
            if(server)
                server->SetTime(std::int64_t(game.device.utc));
            if(waitsForReplies)
                GameEntry::NetManager().WaitForReplies();
        };
        synchronise(0);
        game.app.stepped.Add(this, synchronise);
    }
};
