/*
 * Checks the way from stored tables to typed rows: encryption, JSON updates, CSV text and the
 * copying of a row into another type. ConfigTables reads a table at its first access and then
 * keeps it, so a test sets files.updated before that access and builds new ConfigTables for each
 * case. A readable update takes the place of the bundled table; a damaged one is logged, and the
 * bundled table serves.
 */
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/Csv.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/GameInfo.h"
#include "data/tables/LanguageInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/StoredTable.h"
#include "engine/base/Log.h"
#include <gtest/gtest.h>

TEST(EncryptUtils, GivesBackWhatItTookAndRefusesTheRest)
{
    const struct
    {
        std::string text;
        // The text is padded to whole blocks of 16 bytes and written as base64. 15 bytes fill one
        // block, which makes 24 letters; 16 bytes need a second block for the padding, and 32
        // bytes make 44 letters. The last text takes 12 bytes in UTF-8 and fits one block.
        std::size_t letters;
    } cases[] = {{"", 0}, {std::string(15, 'a'), 24}, {std::string(16, 'a'), 44}, {"Käse 关卡", 24}};
    for(const auto &[text, letters] : cases)
    {
        const std::string stored = EncryptUtils::AESEncrypt(text);
        EXPECT_EQ(stored.size(), letters) << text;
        EXPECT_EQ(EncryptUtils::AESDecrypt(stored), text);
    }
    std::string stored = EncryptUtils::AESEncrypt("{\"data\":[]}");
    EXPECT_EQ(EncryptUtils::AESDecrypt(stored.substr(0, 10) + "\r\n " + stored.substr(10)), "{\"data\":[]}");
    // The first is not base64, and the others have lengths that do not fit: 20 letters make 15
    // bytes, and four letters in front of the whole text make 19, neither a multiple of 16.
    for(const std::string &bad : {std::string("?!"), stored.substr(1), stored.substr(0, 20), "AAAA" + stored})
        EXPECT_THROW(EncryptUtils::AESDecrypt(bad), std::runtime_error) << bad;
}

TEST(Tables, AllAreReadable)
{
    const ConfigTables tables(CONTENT_DIR);
    const Log::Watch log;
    // A variant may lack a file because the base table then serves for it, as levelInfo7Dic shows
    // below.
    for(const ConfigTables::Info &table : tables.all)
        EXPECT_TRUE(table.variant || tables.files.Has("Jsons", table.file)) << table.name;

    EXPECT_EQ(tables.levelInfoDic[13].dropShelfName, "xialuo_fullGreenhouse");
    EXPECT_EQ(tables.activityUnlockInfoDic[1].name, "StarChest");
    EXPECT_EQ((*tables.activityUnlockInfoDic).begin()->first, 1) << "in the order of the file";
    EXPECT_EQ(tables.rewardSetInfoDic->Find(1000)->GoldCnt, 30) << "rows of RewardSetInfo.activities.csv";
    EXPECT_EQ(tables.languageInfoDic["Level"].French, "Niveau") << "keyed by the text";
    // The same address twice shows that the second access returns the kept table.
    EXPECT_EQ(&*tables.levelInfoDic, &*tables.levelInfoDic) << "read once";
    EXPECT_EQ(tables.levelInfo7Dic[13].mapDataIndex, 13) << "a variant without a file is the base table";
    EXPECT_THROW(tables.levelInfoDic[999], std::out_of_range);
    EXPECT_EQ(log.errors, 0) << log.text;
}

TEST(Tables, AnUpdateServesUnlessItIsDamaged)
{
    const auto stored = [](const char *json) { return EncryptUtils::AESEncrypt(json); };
    // An unknown column such as V99 is ignored, and of two rows with the same id the later one
    // counts. A single cell that does not fit refuses the whole update, even when it is in another
    // row, like 6000000000 in row 2.
    const struct
    {
        std::string update;
        // The bundled row has level 4, so a 4 here means that the update was refused.
        int level;
        const char *logged;
    } cases[] = {
        {stored(R"({"data":[{"K":1,"V1":"StarChest","V2":77,"V7":["RU","BY"],"V99":[{"a":[1]}]}]})"), 77, ""},
        {stored(R"({"data":[{"K":1,"V2":6},{"K":2},{"K":1,"V2":7}]})"), 7, "XlsxInfo.ActivityUnlockInfo_Json表里有重复的id：1"},
        {stored(R"({"data":[{"K":1,"V2":"six"}]})"), 4, "row 1, column level: cannot hold a text"},
        {stored(R"({"data":[{"K":1},{"K":2,"V2":6000000000}]})"), 4, "row 2, column level: cannot hold a number"},
        {stored(R"({"data":[{"K":1,"V6":"RU"}]})"), 4, "column closeCountry: cannot hold a single value"},
        {stored(R"({"data":[{"K":1,"V1":["RU"]}]})"), 4, "column name: cannot hold a list"},
        {stored(R"({"data":[{"K":1,"V1":{}}]})"), 4, "column name: cannot hold an object"},
        {stored(R"({"data":[{"K":1,)"), 4, "no JSON"},
        {stored("[1]"), 4, "no table"},
        {stored(" "), 4, "empty"},
        {"", 4, "empty"},
        {"AAAABBBBCCCC", 4, "damaged, or written with another key"},
        {"<html>", 4, "not base64"},
    };
    for(const auto &[update, level, logged] : cases)
    {
        const ConfigTables tables(CONTENT_DIR);
        tables.files.updated = [text = update](const std::string &name) {
            return name == "ActivityUnlockInfo(ASS)_Json" ? std::optional(text) : std::nullopt;
        };
        const Log::Watch log;
        EXPECT_EQ(tables.activityUnlockInfoDic[1].level, level) << logged;
        EXPECT_NE(log.text.find(logged), std::string::npos) << logged << " expected in: " << log.text;
    }
}

TEST(Tables, AMissingOneIsTriedAgain)
{
    const ConfigTables tables("/nowhere");
    // A failed read is not remembered, so the next access tries again and finds the update set in
    // between.
    EXPECT_THROW(*tables.levelInfoDic, std::runtime_error);
    tables.files.updated = [](const std::string &) { return EncryptUtils::AESEncrypt(R"({"data":[{"K":3}]})"); };
    EXPECT_EQ(tables.levelInfoDic->Size(), 1u);
}

TEST(Tables, AWrongCellIsNamed)
{
    const std::string header = "id,name,level,LevelPreview,dataLife,autoFinish,closeCountry,openCountry\n";
    // Quoted cells may hold commas and doubled quotes, and | separates the entries of a list. A
    // byte order mark, Windows line ends and a line of empty cells are accepted. The byte e9 is a
    // letter in Latin-1 but is not valid UTF-8 here.
    const struct
    {
        std::string text, finding;
    } cases[] = {
        {header + "1,\"a, \"\"b\"\"\",4,4,0,1,RU|BY,\r\n", ""},
        {header + "7,a,four,4,0,1,,\n", "A.csv:2: row 7: level: a whole number is expected, not \"four\""},
        {header + "7,a,4.5,4,0,1,,\n", "A.csv:2: row 7: level: a whole number is expected, not \"4.5\""},
        {header + "7,a,99999999999,4,0,1,,\n", "A.csv:2: row 7: level: a whole number is expected, not \"99999999999\""},
        {header + "7,a,4,4,0,yes,,\n", "A.csv:2: row 7: autoFinish: 0 or 1 is expected, not \"yes\""},
        {header + "7,a,4,4,0,1,\n", "A.csv:2: row 7: 8 cells are expected, 7 found"},
        {"id,name,level,LevelPreview,dataLife,autoFinish,closeCountry,open\n", "A.csv: the record has no column open"},
        {"", "A.csv: the column id is expected once"},
        {"\ufeff" + header + "1,\"a, \"\"b\"\"\",4,4,0,1,RU|BY,\r\n,,,,,,,\r\n", ""},
        {"id;name;level\r\n1;a;4\r\n", "A.csv: the columns are separated by semicolons; save it with commas between them"},
        {header + "1,caf\xe9,4,4,0,1,,\n", "A.csv: some letters are damaged or not in UTF-8; save it as \"CSV UTF-8\""},
    };
    for(const auto &[text, finding] : cases)
    {
        std::vector<std::string> findings;
        const auto rows = Csv::Read<ActivityUnlockInfo>("A.csv", text, findings);
        EXPECT_EQ(findings.empty() ? "" : findings[0], finding);
        if(finding.empty())
        {
            EXPECT_EQ(rows.at(0).name, "a, \"b\"");
            // The outer parentheses keep the preprocessor from taking the comma between the braces
            // for one between macro arguments.
            EXPECT_EQ(rows.at(0).closeCountry, (std::vector<std::string>{"RU", "BY"}));
        }
    }
}

TEST(GameInfo, TakesWhatALevelTableHas)
{
    DailyLevelInfo daily;
    daily.id = 5;
    daily.gameTime = 240;
    daily.modeSeries = {1, 2};
    // CloneAs carries over the members that both types share; DynamicDifficult, which is not set
    // here, is 0.
    const auto info = CloneAs<GameInfo>(daily);
    EXPECT_EQ(info.id, 5);
    EXPECT_EQ(info.gameTime, 240);
    EXPECT_EQ(info.modeSeries, daily.modeSeries);
    EXPECT_EQ(info.DynamicDifficult, 0);
}
