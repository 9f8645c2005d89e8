/*
 * Reads and writes single typed values through one shared store pointer, and converts them to text
 * and back. While the pointer is null, reads give the default and writes do nothing. ResetValue
 * parses first and stores only a valid text, so a refused one leaves the saved value as it was.
 */
#include "frame/PreferenceData.h"
#include "engine/assets/Preferences.h"
#include "engine/base/Parse.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace std::chrono;

// Only the main thread reads settings, so nobody else notices that the store is gone for a moment.
std::string PreferenceData::DefaultText() const
{
    // Without a store, ToString takes its fallback path, which yields the default in the type's
    // own text format and leaves the saved value alone.
    Preferences *const kept = std::exchange(store, nullptr);
    std::string text = ToString();
    store = kept;
    return text;
}

std::string PreferenceData::ReadText(const std::string &fallback) const { return store ? store->GetText(key, fallback) : fallback; }

void PreferenceData::WriteText(std::string text) const
{
    if(store)
        store->SetText(key, std::move(text));
}

template <class Data, class Value> static bool SetIfParsed(Data &data, const std::optional<Value> &value)
{
    if(value)
        data.SetValue(*value);
    return value.has_value();
}

// The limits apply on reading, not in SetValue: with a range of 0 to 1, a stored 1.5 stays stored
// but reads as 1.
float FloatData::Value() const { return std::clamp(store ? float(store->GetFloat(key, defaultValue)) : defaultValue, min, max); }

void FloatData::SetValue(float value)
{
    if(store)
        store->SetFloat(key, value);
}

std::string FloatData::ToString() const
{
    char text[32];
    // to_chars writes the shortest text that parses back to the same float and adds no terminating
    // zero, hence the pair of pointers.
    return {text, std::to_chars(text, std::end(text), Value()).ptr};
}

bool FloatData::ResetValue(std::string_view text)
{
    const auto value = Parse<float>(text);
    // NaN has no place in the clamp of Value, so it is refused here together with the infinities.
    return value && std::isfinite(*value) && SetIfParsed(*this, value);
}

// Clamped as long long before the cast, so a stored 3000000000 reads as max instead of wrapping to
// another int.
int IntData::Value() const { return int(std::clamp<long long>(store ? store->GetInteger(key, defaultValue) : defaultValue, min, max)); }

void IntData::SetValue(int value)
{
    if(store)
        store->SetInteger(key, value);
}

std::string IntData::ToString() const { return ToText(Value()); }
bool IntData::ResetValue(std::string_view text) { return SetIfParsed(*this, Parse<int>(text)); }

bool BoolData::Value() const { return store ? store->GetInteger(key, defaultValue) > 0 : defaultValue; }

void BoolData::SetValue(bool value)
{
    if(store)
        store->SetInteger(key, value);
}

std::string BoolData::ToString() const { return Value() ? "True" : "False"; }

bool BoolData::ResetValue(std::string_view text)
{
    // Ignoring case lets the "True" and "False" of ToString be read back.
    const std::string word = ToLower(std::string(text));
    const bool yes = word == "true" || word == "1";
    if(!yes && word != "false" && word != "0")
        return false;
    SetValue(yes);
    return true;
}

long long LongData::Value() const { return Parse<long long>(ReadText("")).value_or(defaultValue); }
void LongData::SetValue(long long value) { WriteText(ToText(value)); }
std::string LongData::ToString() const { return ToText(Value()); }
bool LongData::ResetValue(std::string_view text) { return SetIfParsed(*this, Parse<long long>(text)); }

bool StringData::ResetValue(std::string_view text)
{
    SetValue(std::string(text));
    return true;
}

static std::optional<sys_seconds> ParseDate(const std::string &text)
{
    unsigned d = 0, m = 0, y = 0, h = 0, min = 0, s = 0;
    int length = 0;
    // Each %n records how far the text has matched. "05/03/2024" gives 10, its full length, and
    // means midnight; "05/03/2024 12" also stops at 10 but has 13 characters, so it is refused
    // below.
    std::sscanf(text.c_str(), "%2u/%2u/%4u%n %2u:%2u:%2u%n", &d, &m, &y, &length, &h, &min, &s, &length);
    const year_month_day date = year(int(y)) / month(m) / day(d);
    if(length != int(text.size()) || !date.ok() || h > 23 || min > 59 || s > 59)
        return std::nullopt;
    return sys_days(date) + hours(h) + minutes(min) + seconds(s);
}

static std::string FormatDate(sys_seconds moment)
{
    // floor rounds towards the past, so the time of day is not negative before 1970: one second
    // before it is 31/12/1969 23:59:59.
    const sys_days midnight = floor<days>(moment);
    const year_month_day date(midnight);
    const int time = int((moment - midnight).count());
    char text[64];
    std::snprintf(text, sizeof text, "%02u/%02u/%04d %02d:%02d:%02d", unsigned(date.day()), unsigned(date.month()), int(date.year()),
                  time / 3600, time / 60 % 60, time % 60);
    return text;
}

// Tries the stored text, then the default's text, and ends at 1 January 1970, 00:00:00.
sys_seconds DateTimeData::Value() const { return ParseDate(ReadText("")).value_or(ParseDate(defaultValue).value_or(sys_seconds())); }
void DateTimeData::SetValue(sys_seconds value) { WriteText(FormatDate(value)); }
std::string DateTimeData::ToString() const { return FormatDate(Value()); }
bool DateTimeData::ResetValue(std::string_view text) { return SetIfParsed(*this, ParseDate(std::string(text))); }
