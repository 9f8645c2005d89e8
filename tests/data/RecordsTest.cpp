/*
 * Checks how records are stored as JSON and what becomes of them when the stored text is damaged.
 * The Json tests write and read plain structs whose static Members functions pair names with
 * member pointers. The Records tests prepare preferences, a content folder or parts before
 * PlayerGame loads, then compare the loaded data, the backups and the log. A log watch has to
 * exist before the game, because loading happens in the game's constructor.
 */
#include "data/tables/RewardSetInfo.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "tests/data/PlayerGame.h"
#include "tests/support/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace
{
// The gap between the values shows that the number is stored and not the position: Blue is written
// as 7.
enum class Colour
{
    Red = 1,
    Blue = 7
};

struct Inner
{
    std::string name = "inner";
    float part = 0.5f;

    static void Members(auto &&member)
    {
        member("name", &Inner::name);
        member("part", &Inner::part);
    }
    // Lets whole lists of Inner be compared below. Sample has no such operator, so its members are
    // compared one by one.
    bool operator==(const Inner &) const = default;
};

struct Sample
{
    int number = 5;
    std::int64_t large = 0;
    bool yes = false;
    Colour colour = Colour::Red;
    std::vector<Inner> list;
    std::map<Colour, int> map;
    RewardSetInfo row;

    static void Members(auto &&member)
    {
        member("number", &Sample::number);
        member("large", &Sample::large);
        member("yes", &Sample::yes);
        member("colour", &Sample::colour);
        member("list", &Sample::list);
        member("map", &Sample::map);
        member("row", &Sample::row);
    }
};
}

TEST(Json, KeepsEveryKindOfMember)
{
    // The first list entry has quotes, a line break, a backslash and a letter outside ASCII; the
    // second is left at its defaults.
    Sample sample{-7, 1'700'000'000'000, true, Colour::Blue, {{"a \"quoted\"\n\\ Käse", 0.1f}, {}}, {{Colour::Blue, 3}}, {}};
    sample.row.ModelUnlock = {101, 102};
    const std::string text = Json::Write(sample);
    EXPECT_TRUE(text.starts_with(
        R"({"number":-7,"large":1700000000000,"yes":true,"colour":7,"list":[{"name":"a \"quoted\"\u000a\\ Käse","part":0.1})"))
        << text;
    Sample read;
    EXPECT_TRUE(Json::Read(text, read).empty());
    EXPECT_EQ(read.large, sample.large);
    EXPECT_EQ(read.list, sample.list);
    EXPECT_EQ(read.map, sample.map);
    EXPECT_EQ(read.row.ModelUnlock, sample.row.ModelUnlock);
    // Writing the copy again covers the members that are not compared above.
    EXPECT_EQ(Json::Write(read), text);
}

TEST(Json, AMemberThatDoesNotFitKeepsItsValue)
{
    // An unknown member and a null are no misfits. 4000000000 is one, because it exceeds the
    // largest int, 2147483647.
    const struct
    {
        const char *text, *misfit;
    } cases[] = {
        {R"({"large":3,"unknown":[1],"list":null})", ""},
        {R"({"large":3,"number":"4"})", "number: a whole number is expected"},
        {R"({"large":3,"number":4000000000})", "number: a number from -2147483648 to 2147483647 is expected"},
        {R"({"large":3,"map":{"red":1}})", "map: a number is expected, not \"red\""},
        {R"({"large":3,"list":[{"part":"x"}]})", "part: a number is expected"},
    };
    for(const auto &[text, misfit] : cases)
    {
        Sample sample;
        const auto misfits = Json::Read(text, sample);
        EXPECT_EQ(misfits.empty() ? "" : misfits[0], misfit) << text;
        EXPECT_EQ(sample.number, 5);
        EXPECT_EQ(sample.large, 3);
    }
    // Text that holds no JSON object throws instead of returning misfits, even the valid number 3.
    Sample sample;
    for(const char *text : {"StringNew", "", "{", "3"})
        EXPECT_THROW(Json::Read(text, sample), std::runtime_error) << text;
}

TEST(Records, WhatCannotBeReadIsKeptAndTheOthersStay)
{
    const auto damage = [](PlayerGame &game) {
        // This text breaks off, so the whole wallet falls back to its defaults and the text is
        // kept under a second key. LevelData below is valid JSON with one wrong member and loses
        // only that.
        game.preferences.SetText("PlayerGameData", "{\"GoldCnt\":900");
        game.preferences.SetText("LevelData", R"({"levelIndex":37,"LevelIndexPlayed":"?"})");
        game.preferences.SetText("RegionData", R"({"CurRegionCode":"DE"})");
    };
    const Log::Watch log;
    PlayerGame game("", damage);
    EXPECT_EQ(game.wallet.GoldCnt, 100);
    EXPECT_EQ(game.preferences.GetText("PlayerGameData.unreadable"), "{\"GoldCnt\":900");
    EXPECT_EQ(game.level.levelIndex, 37) << "one damaged member does not cost the rest";
    EXPECT_NE(log.text.find("LevelData cannot be read: LevelIndexPlayed: a list is expected"), std::string::npos) << log.text;
    EXPECT_EQ(game.data.RegionData.CurRegionCode, "DE");
    EXPECT_EQ(log.errors, 2) << "nothing is said of records that were never saved";
}

TEST(Records, ASecondDamageDoesNotOverwriteTheFirstBackup)
{
    const Log::Watch log;
    PlayerGame game("", [](PlayerGame &game) {
        game.preferences.SetText("PlayerGameData.unreadable", "{\"GoldCnt\":900");
        game.preferences.SetText("PlayerGameData", "{\"Gold");
    });
    EXPECT_EQ(game.preferences.GetText("PlayerGameData.unreadable"), "{\"GoldCnt\":900");
    EXPECT_EQ(game.preferences.GetText("PlayerGameData.unreadable2"), "{\"Gold");
}

// Stored levels below 1 count as level 1, so 0 and -5 both lead to 2. The largest int cannot grow
// any more and ends at MaxStoredCount.
TEST(Records, AWinMovesOnFromAnyStoredLevel)
{
    for(const auto &[stored, afterWin] : {std::pair(0, 2), std::pair(-5, 2), std::pair(2147483647, MaxStoredCount)})
    {
        const std::string text = Format(R"({"levelIndex":{0}})", stored);
        PlayerGame game("", [&](PlayerGame &game) { game.preferences.SetText("LevelData", text); });
        game.Win();
        EXPECT_EQ(game.level.levelIndex, afterWin) << stored;
    }
}

// Without any table the game still starts, and the player keeps everything.
TEST(Records, OutliveADamagedBundle)
{
    const TemporaryFolder folder;
    Bytes bundle;
    ASSERT_TRUE(ReadFile(CONTENT_DIR "/tables.bundle", bundle));
    std::fill(bundle.begin() + bundle.size() / 2, bundle.end(), 0);
    ASSERT_TRUE(WriteFile(folder / "tables.bundle", bundle.data(), bundle.size()));
    const auto owned = [](PlayerGame &game) {
        game.preferences.SetText("PlayerGameData", R"({"GoldCnt":900})");
        game.preferences.SetText("LevelData", R"({"levelIndex":37})");
    };
    const Log::Watch log;
    PlayerGame game("", owned, folder.path);
    EXPECT_NE(log.text.find("tables.bundle: not a bundle, or damaged"), std::string::npos);
    game.Win();
    EXPECT_EQ(game.wallet.GoldCnt, 900);
    EXPECT_EQ(game.level.levelIndex, 38);
    EXPECT_EQ(game.data.GameConfigData.TipPropCost, 50);
}

// A part that fails to load is skipped, and the game starts.
TEST(Records, PartsLoadInOrder)
{
    // Static, because the member functions of a local class cannot use the automatic variables of
    // the function around it.
    static std::string order;
    struct Part : PlayerPart
    {
        explicit Part(char name) : name(name) {}
        void Load() override
        {
            order += name;
            if(name == 'b')
                throw std::runtime_error("damaged");
        }
        const char name;
    };
    // A type of its own, so that Get can tell it from the two plain Parts.
    struct Other final : Part
    {
        using Part::Part;
    };
    order.clear();
    PlayerGame game("", [](PlayerGame &game) {
        game.data.Add(std::make_unique<Part>('a'));
        game.data.Add(std::make_unique<Part>('b'));
        game.data.Add(std::make_unique<Other>('c'));
    });
    // The part b notes its name before it throws, and c is still loaded after it.
    EXPECT_EQ(order, "abc");
    EXPECT_EQ(game.data.Get<Other>().name, 'c');
}
