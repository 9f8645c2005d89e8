#pragma once
#include "tests/net/Client.h"
#include "tests/support/TestGame.h"

// The first base class of tests whose game has a server.
struct WithServer
{
    TemporaryFolder folder;
    TestServer server{folder};

    // Waits in real time for the server's answer, without advancing the game's clock.
    static bool Hear(TestGame &game, const std::function<bool()> &answered)
    {
        for(int waits = 0; waits < 60'000 && !answered(); ++waits)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            game.app.Step(0);
        }
        return answered();
    }
};
