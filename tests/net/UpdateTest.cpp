/*
 * Follows an update from the published folder to the player. A temporary folder holds what is
 * published under updates and what came with the game under packaged; a test server works on that
 * folder, and HotFixComponent fetches from it through a Client. StartHotFixTable brings in tables
 * and StartResHotFix bundles, then LoadHotFixRes, ContainRes and DownloadFolder show what the
 * player ends up with. Within a test the folder outlives each run, so leftovers of broken, damaged
 * or withdrawn updates take part in the next one. The archive reader is also tried alone, on
 * archives built in memory.
 */
#include "engine/assets/Bundle.h"
#include "engine/assets/Records.h"
#include "engine/base/Log.h"
#include "engine/gui/Data.h"
#include "engine/scene/Data.h"
#include "net/HotFixComponent.h"
#include "net/protocol/UpdateArchive.h"
#include "tests/net/Client.h"
#include <archive.h>
#include <archive_entry.h>

namespace
{
// One member of a test archive. For a plain file the text is its content, for a symbolic link it
// is the target.
struct Entry
{
    std::string name, text;
    int type = AE_IFREG;
};
}

// Builds a gzipped tar in memory and hands names and types on unchecked, so that a member such as
// ../LevelInfo can be made as easily as a good one.
static std::string Archive(const std::vector<Entry> &entries)
{
    // libarchive writes into this buffer and cannot enlarge it, so the whole compressed archive
    // has to fit into 1 MiB.
    std::string bytes(1 << 20, '\0');
    std::size_t used = 0;
    archive *writer = archive_write_new();
    archive_write_set_format_pax_restricted(writer);
    archive_write_add_filter_gzip(writer);
    archive_write_open_memory(writer, bytes.data(), bytes.size(), &used);
    for(const auto &[name, text, type] : entries)
    {
        archive_entry *entry = archive_entry_new();
        archive_entry_set_pathname(entry, name.c_str());
        archive_entry_set_filetype(entry, type);
        archive_entry_set_perm(entry, 0644);
        // The size belongs to the header, which is written before the data. Only plain files have
        // data; a link keeps its target in the header and counts as 0 bytes.
        archive_entry_set_size(entry, type == AE_IFREG ? text.size() : 0);
        if(type == AE_IFLNK)
            archive_entry_set_symlink(entry, text.c_str());
        archive_write_header(writer, entry);
        if(type == AE_IFREG)
            archive_write_data(writer, text.data(), text.size());
        archive_entry_free(entry);
    }
    // Closing writes the end of the tar and flushes gzip, so the count in used is final only after
    // this. The string may be cut to it only then, because libarchive holds a pointer into it
    // until the end.
    archive_write_close(writer);
    archive_write_free(writer);
    bytes.resize(used);
    return bytes;
}

// A failed ASSERT_TRUE leaves only this function: the test is marked as failed, but goes on. The
// macro also needs a function that returns void.
static void Write(const std::string &path, const std::string &text)
{
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    ASSERT_TRUE(WriteFile(path, text.data(), text.size()));
}

TEST(Update, AnArchiveHoldsPlainFilesOrIsRefusedWhole)
{
    // The ending .txt is dropped from the name of a table, while a name without an ending, such as
    // 12, stays as it is.
    EXPECT_EQ(ReadUpdateArchive(Archive({{"LevelInfo(ASS)_Json.txt", "a"}, {"12", "b"}})),
              (std::map<std::string, std::string>{{"LevelInfo(ASS)_Json", "a"}, {"12", "b"}}));
    // The good entry comes before the bad one, so a reader that kept what it had read up to the
    // mistake would return a map here instead of throwing.
    const Entry sound{"LevelInfo", "a"};
    // The first five have names that lead out of the folder, into a subfolder or nowhere; the last
    // three are no plain files. Only the first needs its type written, since the list takes its
    // element type from it.
    for(const Entry &bad : {Entry{"../LevelInfo", "x"},
                            {"/etc/passwd", "x"},
                            {"folder/LevelInfo", "x"},
                            {"..", "x"},
                            {"", "x"},
                            {"link", "/etc/passwd", AE_IFLNK},
                            {"folder", "", AE_IFDIR},
                            {"pipe", "", AE_IFIFO}})
        EXPECT_ANY_THROW(ReadUpdateArchive(Archive({sound, bad}))) << bad.name;
    const std::string whole = Archive({sound});
    // Half of the bytes is what a broken download leaves: the start is valid gzip, but the end is
    // missing.
    EXPECT_ANY_THROW(ReadUpdateArchive(whole.substr(0, whole.size() / 2)));
    EXPECT_ANY_THROW(ReadUpdateArchive("no archive"));
}

namespace
{
// The members are built from top to bottom, and each needs the ones above it: the server works on
// the folder, the client needs the server's address and key, and the component needs the client.
// They go in the reverse order.
struct UpdateTest : testing::Test
{
    UpdateTest()
    {
        Write(folder / "updates/version", "3");
        Write(folder / "updates/tables.tar.gz", Archive({{"12", "newer"}}));
        // Of the two published bundles only uinew can be read. The packaged files of the same
        // names are plain words and no bundles, which must not keep a good update from being
        // accepted.
        const Bytes bundle = Bundle::Pack({{"file", {1, 2, 3}}});
        Write(folder / "updates/bundles/uinew.bundle", std::string(bundle.begin(), bundle.end()));
        Write(folder / "updates/bundles/broken.bundle", "no bundle");
        Write(folder / "packaged/uinew.bundle", "an older one");
        Write(folder / "packaged/broken.bundle", "an older one");
        // Without this switch LoadHotFixRes returns nothing even for an installed table, as the
        // end of the next test shows.
        game.net.HotfixSwitch = true;
    }
    TemporaryFolder folder;
    TestServer server{folder};
    Client game{server.server.Url(), server.key, "the-device"};
    HotFixComponent updates{game.net, folder / "", folder / "packaged"};
};
}

TEST_F(UpdateTest, TablesAndBundlesComeInWholeOrNotAtAll)
{
    EXPECT_FALSE(updates.LoadHotFixRes("12"));
    // Nine rounds, three faults with three numbers each, on the same component. What one round
    // installs is still there in the next, so after each round either no table or the complete new
    // one is right, but no damaged text.
    for(const Faults::Kind fault : {Faults::Kind::ReplyLost, Faults::Kind::Garbled, Faults::Kind::Error})
        for(int request = 1; request <= 3; ++request)
        {
            server.server.faults.Next(fault, request);
            game.Finish(updates.StartHotFixTable());
            game.Finish(updates.StartResHotFix());
            // Progress has to reach the end after a failed fetch too, or whatever waits for 100
            // would wait forever.
            EXPECT_GE(updates.Progress, 100);
            const auto table = updates.LoadHotFixRes("12");
            EXPECT_TRUE(!table || *table == "newer");
        }
    server.server.faults.Next(Faults::Kind::None, 0);
    game.Finish(updates.StartHotFixTable());
    EXPECT_EQ(updates.LoadHotFixRes("12"), "newer");
    std::filesystem::rename(folder / "HotFix", folder / "HotFix.old"); // killed while another version was being installed
    std::filesystem::remove(folder / "ver.txt");
    // The renamed folder still holds the table, but it is not read in place of the missing one.
    // The next run has to install the same version 3 again.
    EXPECT_FALSE(updates.LoadHotFixRes("12"));
    game.Finish(updates.StartHotFixTable());
    EXPECT_EQ(updates.LoadHotFixRes("12"), "newer");
    game.Finish(updates.StartResHotFix());
    EXPECT_TRUE(updates.ContainRes("uinew"));
    EXPECT_TRUE(Bundle::Load(updates.DownloadFolder() + "/uinew.bundle"));
    // The server delivers this file without a fault, but its content is no bundle, so arriving
    // complete is not enough.
    EXPECT_FALSE(updates.ContainRes("broken"));

    Write(folder / "HotFix/12.txt", ""); // by a power cut
    Write(updates.DownloadFolder() + "/uinew.bundle", "");
    // The published version is still 3, so comparing versions would find nothing to do. The run
    // has to notice that the files are empty and fetch them again.
    game.Finish(updates.StartHotFixTable());
    game.Finish(updates.StartResHotFix());
    EXPECT_EQ(updates.LoadHotFixRes("12"), "newer");
    EXPECT_TRUE(Bundle::Load(updates.DownloadFolder() + "/uinew.bundle"));

    // Table 12 lies in HotFix/12.txt, so this name would lead to HotFix/../ver.txt, a file outside
    // the folder of tables. Such a name gives nothing.
    EXPECT_FALSE(updates.LoadHotFixRes("../ver"));
    game.net.HotfixSwitch = false;
    EXPECT_FALSE(updates.LoadHotFixRes("12"));
}

TEST_F(UpdateTest, ANewVersionOfTheGameUsesItsOwnFiles)
{
    // The first call meets a folder without downloads, the second one finds fresh downloads and
    // must keep them, because the packaged files are the same as before.
    updates.DropOtherVersions();
    game.Finish(updates.StartHotFixTable());
    game.Finish(updates.StartResHotFix());
    updates.DropOtherVersions();
    EXPECT_TRUE(updates.LoadHotFixRes("12"));
    Write(folder / "packaged/uinew.bundle", "a newer one");
    // An hour's difference keeps the test independent of how finely the file system records times:
    // a file rewritten at once could carry nearly the same time as before.
    std::filesystem::last_write_time(folder / "packaged/uinew.bundle",
                                     std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    updates.DropOtherVersions();
    // One changed packaged file ends the whole download, the table as well as the bundles.
    EXPECT_FALSE(updates.LoadHotFixRes("12"));
    EXPECT_FALSE(std::filesystem::exists(updates.DownloadFolder()));
}

TEST_F(UpdateTest, AScreenMayMoveItsPartsButHasToKeepThem)
{
    // Packs a screen with the single component ShopUI, so that two files differ only in the
    // elements passed in.
    const auto write = [&](const std::string &name, const std::vector<gui::ElementData> &elements) {
        gui::PackageData package{.name = "GuiShop", .components = {{.name = "ShopUI", .size = {}, .elements = elements}}};
        const Bytes bundle = Bundle::Pack({{"package", gui::Write(package)}});
        Write(folder / name, std::string(bundle.begin(), bundle.end()));
    };
    // The two texts agree in kind and name and differ in position alone. The icon has no name,
    // only a picture.
    const gui::ElementData price{.kind = gui::Kind::Text, .name = "Price"},
        moved{.kind = gui::Kind::Text, .name = "Price", .position = {5, 5}}, icon{.kind = gui::Kind::Image, .source = "coin"};
    write("packaged/uimoved.bundle", {icon, price});
    write("updates/bundles/uimoved.bundle", {icon, moved});
    // The update lacks the icon. It is refused although that part has no name.
    write("packaged/uifewer.bundle", {icon, price});
    write("updates/bundles/uifewer.bundle", {price});
    game.Finish(updates.StartHotFixTable()); // also reads the server's clock
    game.Finish(updates.StartResHotFix());
    EXPECT_TRUE(updates.ContainRes("uimoved"));
    EXPECT_FALSE(updates.ContainRes("uifewer"));

    const auto writeModels = [&](const std::string &name, std::uint32_t version, const std::vector<std::string> &names) {
        scene::ModelsData models;
        for(const std::string &model : names)
            models.models.emplace_back().node.name = model;
        const Bytes bundle = Bundle::Pack({{"models", records::Write(version, models)}});
        Write(folder / name, std::string(bundle.begin(), bundle.end()));
    };
    // Compared with the packaged duck and shelf: newformat has the same models in a format one
    // version too high, lesswood has lost the shelf, and newgood adds a swan. Only an addition in
    // the known format is accepted.
    const struct
    {
        const char *name;
        std::uint32_t version;
        std::vector<std::string> models;
    } goods[] = {{"newformat", scene::modelsVersion + 1, {"duck", "shelf"}},
                 {"lesswood", scene::modelsVersion, {"duck"}},
                 {"newgood", scene::modelsVersion, {"duck", "shelf", "swan"}}};
    for(const auto &[name, version, models] : goods)
    {
        writeModels(Format("packaged/{0}.bundle", name), scene::modelsVersion, {"duck", "shelf"});
        writeModels(Format("updates/bundles/{0}.bundle", name), version, models);
    }
    game.Finish(updates.StartResHotFix());
    for(const auto &[name, version, models] : goods)
        EXPECT_EQ(updates.ContainRes(name), std::string_view(name) == "newgood") << name;

    write("updates/bundles/uimoved.bundle", {icon}); // a later update, which is refused, also ends the earlier one
    game.Finish(updates.StartResHotFix());
    EXPECT_FALSE(updates.ContainRes("uimoved"));
    EXPECT_FALSE(std::filesystem::exists(updates.DownloadFolder() + "/uimoved.bundle"));

    write("packaged/uifewer.bundle", {moved}); // the refused file would fit now, but it is not requested again
    game.Finish(updates.StartResHotFix());
    EXPECT_FALSE(updates.ContainRes("uifewer"));
}

TEST_F(UpdateTest, ASilentServerHoldsNobodyUp)
{
    server.server.faults.Next(Faults::Kind::Silent, 100);
    const Task<> tables = updates.StartHotFixTable();
    // Pass, unlike Finish, lets a limited time go by, so a task that waited for an answer without
    // end would fail the check below instead of stopping the test.
    game.Pass(16);
    EXPECT_TRUE(tables.Done());
    const Task<> bundles = updates.StartResHotFix();
    game.Pass(40);
    EXPECT_TRUE(bundles.Done());
    EXPECT_GE(updates.Progress, 100);
}

// Players who have an update, who skipped it and who are new end with the same content, whatever was published before.
TEST(UpdateHistory, WhatWasPublishedCanBeTakenBackFromEverybody)
{
    const TemporaryFolder folder;
    const TestServer server(folder);
    const auto bundle = [](unsigned char content) {
        const Bytes bytes = Bundle::Pack({{"file", {content}}});
        return std::string(bytes.begin(), bytes.end());
    };
    const std::string packaged = bundle(0);
    Write(folder / "packaged/uishop.bundle", packaged);

    // What a player sees in the end. The defaulted comparison also brings the == that EXPECT_EQ
    // needs.
    struct Content
    {
        std::string table, screen;
        auto operator<=>(const Content &) const = default;
    };
    // Replaces the whole published folder. An empty version removes only the version file, so
    // tables and screens of the last update stay on the server.
    const auto publish = [&](const char *version, const Content &content) {
        std::filesystem::remove_all(folder / (*version ? "updates" : "updates/version"));
        if(!*version)
            return;
        Write(folder / "updates/version", version);
        Write(folder / "updates/tables.tar.gz", Archive({{"12", content.table}}));
        Write(folder / "updates/bundles/uishop.bundle", content.screen);
    };
    // Plays one start of the game. Client and component are new each time, but the player's folder
    // stays, so downloads carry over from one row of the history to the next. Where no screen was
    // downloaded the packaged one counts, and a missing table counts as empty.
    const auto start = [&](const std::string &player) {
        std::filesystem::create_directories(folder / player);
        Client game(server.server.Url(), server.key, player);
        HotFixComponent updates(game.net, folder / player, folder / "packaged");
        game.net.HotfixSwitch = true;
        game.Finish(updates.StartHotFixTable());
        game.Finish(updates.StartResHotFix());
        Bytes screen;
        if(!ReadFile(updates.DownloadFolder() + "/uishop.bundle", screen))
            screen.assign(packaged.begin(), packaged.end());
        return Content{updates.LoadHotFixRes("12").value_or(""), {screen.begin(), screen.end()}};
    };

    const Content original{"original", packaged}, first{"first", bundle(1)}, second{"second", bundle(2)};
    // The versions do not only rise: 2 follows 4, so a different version has to count as news, not
    // just a higher one. The player who skips the taking back goes from 1 to 3 and from there
    // straight to the second 2. In the last row everybody has to return to the packaged screen,
    // though uishop.bundle is still published.
    const struct
    {
        const char *version;
        Content content;
        std::vector<const char *> players;
    } history[] = {{"1", first, {"faithful", "skips the taking back"}},
                   {"2", original, {"faithful", "new"}},
                   {"3", first, {"faithful", "skips the taking back", "new"}},
                   {"4", second, {"faithful"}},
                   {"2", original, {"faithful", "skips the taking back", "new"}}, // an older copy of the folder is put back
                   {"5", first, {"faithful", "new"}},
                   {"", {"", packaged}, {"faithful", "skips the taking back", "new"}}}; // the version is deleted, but not the screens
    for(const auto &[version, content, players] : history)
    {
        publish(version, content);
        for(const char *player : players)
            EXPECT_EQ(start(player), content) << "version " << version << ", " << player;
    }
}
