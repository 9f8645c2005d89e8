/*
 * Sets up a server and players' network layers in one process. TestServer keeps its database and
 * key in the given folder, and a Client loads that key and talks to the server's url. A server
 * built again on the same folder and port can go on with clients that exist already.
 */
#pragma once
#include "net/NetManager.h"
#include "net/UdpSocketManager.h"
#include "net/UserInfo.h"
#include "net/protocol/ServerKey.h"
#include "platform/device/CrossPlatformManager.h"
#include "server/Server.h"
#include "tests/frame/SmallGame.h"
#include "tests/support/TemporaryFolder.h"
#include <gtest/gtest.h>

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
    std::string GetDeviceId() const override { return id; }
    std::string id;
};

// A player's game as far as the network knows it.
struct Client : SmallGame
{
    Client(const std::string &url, const std::string &keyFile, const std::string &device, const std::string &file = "")
        : SmallGame(file), platform(std::make_unique<TestDevice>(device)),
          net(user, url, std::make_shared<ServerKey>(ServerKey::Load(keyFile)))
    {
        clock.StartTime();
        // Each pair reads a value for an upload and writes what a login brings back.
        user.Saved.SetLevel([this] { return level; }, [this](int value) { level = value; });
        user.Saved.Add(
            "Coins", [this] { return coins; }, [this](int value) { coins = value; });
    }

    std::string Path(const char *path) const { return net.GameUrl.rootUrl + path; }

    int level = 1, coins = 100;
    CrossPlatformManager platform;
    UserInfo user{device};
    // Members are built in this order: net needs user, and chat needs net.
    NetManager net;
    UdpSocketManager chat{net};
};
