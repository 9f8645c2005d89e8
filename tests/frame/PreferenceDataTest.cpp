/*
 * Checks that typed preferences read text, clamp it to their range, refuse what they cannot read
 * and write changes to a store. They reach the store through one static pointer, so it is set
 * before use and cleared before the store goes.
 */
#include "frame/PreferenceData.h"
#include "engine/assets/Preferences.h"
#include "frame/PreferenceCollections.h"
#include <gtest/gtest.h>

TEST(PreferenceData, HoldsAtOnceAndRefusesWhatItCannotBe)
{
    FloatData speed{"Speed", 0.5f, 0.1f};
    BoolData open{"Open", true};
    EXPECT_FLOAT_EQ(speed.Value(), 0.5f); // without a store
    Preferences store("");
    PreferenceData::store = &store;
    EXPECT_TRUE(speed.ResetValue("1.25"));
    EXPECT_EQ(speed.ToString(), "1.25");
    EXPECT_FALSE(speed.ResetValue("fast"));
    EXPECT_FLOAT_EQ(speed.Value(), 1.25f);
    // Readable but below the minimum of 0.1, so it is accepted and raised. Unreadable text such as
    // "fast" leaves the value alone.
    EXPECT_TRUE(speed.ResetValue("-3"));
    EXPECT_FLOAT_EQ(speed.Value(), 0.1f) << "nobody divides by it";
    EXPECT_TRUE(open.ResetValue("False"));
    EXPECT_FALSE(open.Value());
    PreferenceData::store = nullptr;
}

struct StoredPreferences : testing::Test
{
    StoredPreferences() { PreferenceData::store = &store; }
    // Runs before the member store is destroyed, so no pointer to a dead store remains.
    ~StoredPreferences() override { PreferenceData::store = nullptr; }
    Preferences store{""};
};

TEST_F(StoredPreferences, EveryKindTakesItsOwnTextAndRefusesOthers)
{
    FloatData real{"Real", 0.3f, 0, 5};
    IntData whole{"Whole", 3, 1, 9};
    LongData large{"Large", 7};
    DateTimeData date{"Date", "01/02/2024"};
    ListData<int> list{"List"};
    DictionaryData<std::string, int> pairs{"Pairs"};
    // The refused text goes first and must leave the initial value. The typed one may be clamped:
    // 70 becomes 5 in the range 0 to 5, and 0 becomes 1 in the range 1 to 9. The refused large
    // number does not fit 64 bits, the typed one no longer fits 32. Dates put the day first, and
    // February 2024 has 29 days.
    const struct
    {
        PreferenceData &data;
        std::string initial, refused, typed, shown;
    } cases[] = {
        {real, "0.3", "1x", "70", "5"},
        {whole, "3", "2.5", " 0 ", "1"},
        {large, "7", "99999999999999999999", "5000000000", "5000000000"},
        {date, "01/02/2024 00:00:00", "30/02/2024", "29/02/2024 23:05:09", "29/02/2024 23:05:09"},
        {list, R"({"values":[]})", R"({"values":["a"]})", R"({"values":[1]})", R"({"values":[1]})"},
        {pairs, R"({"keys":[],"values":[]})", "[]", R"({"keys":["a"],"values":[1]})", R"({"keys":["a"],"values":[1]})"},
    };
    for(const auto &[data, initial, refused, typed, shown] : cases)
    {
        EXPECT_FALSE(data.ResetValue(refused)) << refused;
        EXPECT_EQ(data.ToString(), initial);
        EXPECT_TRUE(data.ResetValue(typed)) << typed;
        EXPECT_EQ(data.ToString(), shown);
    }
}

TEST_F(StoredPreferences, CollectionsWriteEveryChangeBack)
{
    ListData<int> list{"List", {1, 2, 1}};
    // Removes only the first 1, which leaves {2, 1}. The next steps make it {2, 1, 5} and {4, 1,
    // 5}.
    list.Remove(1);
    list.Add(5);
    list.Set(0, 4);
    EXPECT_EQ(store.GetText("List"), R"({"values":[4,1,5]})");
    EXPECT_TRUE(list.Contains(5));
    EXPECT_THROW(list[3], std::out_of_range);

    DictionaryData<std::string, int> pairs{"Pairs"};
    ASSERT_TRUE(pairs.ResetValue(R"({"keys":["a","b","c"],"values":[1,2]})"));
    // The key c came without a value and is dropped. Set puts a behind b, although a was there
    // before.
    pairs.Set("a", 3);
    EXPECT_EQ(pairs.Keys(), (std::vector<std::string>{"b", "a"}));
    EXPECT_THROW(pairs.Add("b", 9), std::invalid_argument);
    EXPECT_EQ(pairs["b"], 2);
    EXPECT_FALSE(pairs.ContainsValue(9));
    pairs.Remove("b");
    EXPECT_THROW(pairs["b"], std::out_of_range);
}
