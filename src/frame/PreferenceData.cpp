#include "frame/PreferenceData.h"
#include "engine/assets/Preferences.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cmath>
#include <limits>

float FloatData::Value() const { return std::max(least, store ? float(store->GetFloat(key, standard)) : standard); }
std::string FloatData::ToString() const { return ToText(Value()); }
void FloatData::SetValue(float value)
{
    if(store)
        store->SetFloat(key, value);
}
bool FloatData::ResetValue(std::string_view text)
{
    const double value = ToNumber(text, std::numeric_limits<double>::quiet_NaN());
    if(!std::isfinite(value))
        return false;
    SetValue(float(value));
    return true;
}

int IntData::Value() const { return store ? int(store->GetInteger(key, standard)) : standard; }
std::string IntData::ToString() const { return ToText(Value()); }
void IntData::SetValue(int value)
{
    if(store)
        store->SetInteger(key, value);
}
bool IntData::ResetValue(std::string_view text)
{
    constexpr long long none = std::numeric_limits<long long>::min();
    const long long value = ToInteger(text, none);
    if(value < std::numeric_limits<int>::min() || value > std::numeric_limits<int>::max())
        return false;
    SetValue(int(value));
    return true;
}

bool BoolData::Value() const { return store ? store->GetInteger(key, standard) > 0 : standard; }
std::string BoolData::ToString() const { return Value() ? "True" : "False"; }
void BoolData::SetValue(bool value)
{
    if(store)
        store->SetInteger(key, value);
}
bool BoolData::ResetValue(std::string_view text)
{
    const std::string word = ToLower(std::string(text));
    const bool yes = word == "true" || word == "1";
    if(!yes && word != "false" && word != "0")
        return false;
    SetValue(yes);
    return true;
}
