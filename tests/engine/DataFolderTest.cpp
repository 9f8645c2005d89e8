#include "engine/app/DataFolder.h"
#include "tests/support/TemporaryFolder.h"
#include <fstream>
#include <gtest/gtest.h>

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
    }
    EXPECT_EQ(Complaint(path), "");

    std::ofstream(folder / "file") << "in the way";
    EXPECT_NE(Complaint(folder / "file/data").find("cannot keep its data in"), std::string::npos);
}
