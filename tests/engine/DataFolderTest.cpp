/*
 * Opens the same data folder several times within one process, to see when DataFolder makes it,
 * refuses it or waits for it. The folder is held as long as the object lives, so scopes and a
 * thread decide when it is free.
 */
#include "engine/app/DataFolder.h"
#include "tests/support/TemporaryFolder.h"
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

// The folder is let go again before this returns; an empty string means that it could be opened.
static std::string Complaint(const std::string &path)
{
    try
    {
        const DataFolder data(path);
        return "";
    }
    catch(const std::exception &error)
    {
        return error.what();
    }
}

TEST(DataFolder, IsPrivateAndServesOneGameAtATime)
{
    const TemporaryFolder folder;
    const std::string path = folder / "some/where";
    {
        const DataFolder data(path);
        EXPECT_EQ(std::filesystem::status(path).permissions(), std::filesystem::perms::owner_all);
        EXPECT_NE(Complaint(path).find("already running"), std::string::npos);
        const DataFolder part(path, "part");
        EXPECT_EQ(part.Path(), path + "/part");
    }
    EXPECT_EQ(Complaint(path), "");
    // The holder lets go only after 300 ms, so the constructor has to wait for it instead of
    // refusing at once.
    auto closing = std::make_unique<DataFolder>(path);
    std::thread end([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        closing.reset();
    });
    EXPECT_EQ(Complaint(path), "") << "started again at once";
    end.join();

    std::ofstream(folder / "file") << "in the way";
    EXPECT_NE(Complaint(folder / "file/data").find("cannot keep its data in"), std::string::npos);
}
