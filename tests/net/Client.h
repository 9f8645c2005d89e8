#pragma once
#include "net/NetManager.h"
#include "net/UdpSocketManager.h"
#include "net/UserInfo.h"
#include "net/protocol/ServerKey.h"
#include "platform/CrossPlatformManager.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/frame/SmallGame.h"
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

// A server with a folder of its own.
struct TestServer
{
    explicit TestServer(const TemporaryFolder &folder, int port = 0) : key(folder / "server.key"), server(Options(folder, port)) {}
    static Server::Options Options(const TemporaryFolder &folder, int port)
    {
        return {folder / "server.db", folder / "server.key", CONTENT_DIR "/server.bundle", folder / "updates", port};
    }
    std::string key;
    Server server;
};

struct TestDevice final : PlatformHelper
{
    explicit TestDevice(std::string id) : id(std::move(id)) {}
    std::string GetDeviceId() override { return id; }
    std::string id;
};

// A player's game as far as the network knows it. Its frames last as long as they really do, and a wait has an end.
struct Client : SmallGame
{
    Client(const std::string &url, const std::string &keyFile, const std::string &device, const std::string &file = "")
        : SmallGame(file), platform(std::make_unique<TestDevice>(device)),
          net(user, url, std::make_shared<ServerKey>(ServerKey::Load(keyFile)))
    {
        clock.StartTime();
        user.Saved.SetLevel([this] { return level; }, [this](int value) { level = value; });
        user.Saved.Add(
            "Coins", [this] { return coins; }, [this](int value) { coins = value; });
    }

    bool WaitFor(const std::function<bool()> &condition, double atMost = 10)
    {
        const auto begin = std::chrono::steady_clock::now();
        for(double seconds = 0, last = 0; seconds < atMost; last = seconds)
        {
            if(condition())
                return true;
            std::this_thread::sleep_for(std::chrono::microseconds(100));
            seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
            device.Pass(seconds - last);
            scheduler.Step(seconds - last);
            preferences.Save();
        }
        return false;
    }
    template <class T> T Get(Task<T> task)
    {
        std::optional<T> value;
        const Task<> waiting = Keep(std::move(task), &value);
        EXPECT_TRUE(WaitFor([&] { return waiting.Done(); }));
        return value.value_or(T());
    }
    template <class T> static Task<> Keep(Task<T> task, std::optional<T> *value) { *value = co_await task; }
    void Finish(Task<> task)
    {
        EXPECT_TRUE(WaitFor([&] { return task.Done(); }));
    }
    std::string Path(const char *path) const { return net.GameUrl.rootUrl + path; }

    int level = 1, coins = 100;
    CrossPlatformManager platform;
    UserInfo user{device};
    NetManager net;
    UdpSocketManager chat{net};
};
