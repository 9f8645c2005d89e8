#include "frame/PreferenceData.h"
#include "engine/assets/Preferences.h"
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
    EXPECT_TRUE(speed.ResetValue("-3"));
    EXPECT_FLOAT_EQ(speed.Value(), 0.1f) << "nobody divides by it";
    EXPECT_TRUE(open.ResetValue("False"));
    EXPECT_FALSE(open.Value());
    PreferenceData::store = nullptr;
}
