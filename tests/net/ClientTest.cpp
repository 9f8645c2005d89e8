#include "tests/net/Client.h"
#include "engine/base/Log.h"
#include "net/protocol/Messages.pb.h"
#include <gtest/gtest.h>

namespace
{
struct ClientTest : testing::Test
{
    TemporaryFolder folder;
    TestServer server{folder};
    std::string url = server.server.Url();
};
}

TEST_F(ClientTest, WhatWasUploadedComesBackToAnEmptiedDevice)
{
    std::int64_t id = 0;
    {
        Client first(url, server.key, "device-one");
        first.Finish(first.net.LoginIEnumrator());
        id = first.user.PlayerId;
        EXPECT_GT(id, 1000);
        EXPECT_FALSE(first.user.NewPlayer());
        first.level = 7;
        first.coins = 345;
        bool stored = false;
        first.net.AsyncUploadPlayerData([&] { stored = true; });
        EXPECT_TRUE(first.WaitFor([&] { return stored; }));
        first.level = 8;
        stored = false;
        first.net.AsyncUploadPlayerLevel([&] { stored = true; }); // without the coins: they stay
        EXPECT_TRUE(first.WaitFor([&] { return stored; }));
    }
    Client emptied(url, server.key, "device-one");
    emptied.Finish(emptied.net.LoginIEnumrator());
    EXPECT_EQ(emptied.user.PlayerId, id);
    EXPECT_EQ(emptied.level, 8);
    EXPECT_EQ(emptied.coins, 345);

    emptied.coins = 1; // spent since the last upload: the device knows best
    emptied.Finish(emptied.net.LoginIEnumrator());
    EXPECT_EQ(emptied.coins, 1);
    server.server.SetLevel(id, 3); // unless the makers changed something
    emptied.Finish(emptied.net.LoginIEnumrator());
    EXPECT_EQ(emptied.level, 3);
    EXPECT_EQ(emptied.coins, 345);

    Client other(url, server.key, "device-two");
    other.Finish(other.net.LoginIEnumrator());
    EXPECT_NE(other.user.PlayerId, id);
    EXPECT_EQ(other.level, 1);
}
