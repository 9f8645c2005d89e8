#pragma once
#include <chrono>
#include <string>
#include <string_view>
#include <vector>

class Preferences;

// A typed value with a default, stored under one key of the preferences. Nothing is cached, so a change applies at the next read.
// Without a store, every value reads as its default. Lists and dictionaries are in PreferenceCollections.h.
class PreferenceData
{
public:
    explicit PreferenceData(const char *key) : key(key) {}
    virtual ~PreferenceData() = default;

    virtual std::string ToString() const = 0;
    std::string DefaultText() const;                    // what ToString returns until a value is stored
    virtual bool ResetValue(std::string_view text) = 0; // returns false, and stores nothing, if the text is no value of this type

    const char *const key;
    static inline Preferences *store = nullptr;

protected:
    std::string ReadText(const std::string &fallback) const;
    void WriteText(std::string text) const;
};

// Reads are clamped to the range, whatever was stored.
class FloatData final : public PreferenceData
{
public:
    FloatData(const char *key, float defaultValue, float min = -1e9f, float max = 1e9f)
        : PreferenceData(key), defaultValue(defaultValue), min(min), max(max)
    {
    }
    float Value() const;
    void SetValue(float value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override;

private:
    const float defaultValue, min, max;
};

// Reads are clamped to the range, whatever was stored.
class IntData final : public PreferenceData
{
public:
    IntData(const char *key, int defaultValue, int min = -0x7fffffff - 1, int max = 0x7fffffff)
        : PreferenceData(key), defaultValue(defaultValue), min(min), max(max)
    {
    }
    int Value() const;
    void SetValue(int value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override;

private:
    const int defaultValue, min, max;
};

class BoolData final : public PreferenceData
{
public:
    BoolData(const char *key, bool defaultValue) : PreferenceData(key), defaultValue(defaultValue) {}
    bool Value() const;
    void SetValue(bool value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override; // "True", "False", "1" or "0"

private:
    const bool defaultValue;
};

// Stored as decimal text.
class LongData final : public PreferenceData
{
public:
    LongData(const char *key, long long defaultValue) : PreferenceData(key), defaultValue(defaultValue) {}
    long long Value() const;
    void SetValue(long long value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override;

private:
    const long long defaultValue;
};

class StringData final : public PreferenceData
{
public:
    StringData(const char *key, std::string defaultValue) : PreferenceData(key), defaultValue(std::move(defaultValue)) {}
    std::string Value() const { return ReadText(defaultValue); }
    void SetValue(std::string value) { WriteText(std::move(value)); }
    std::string ToString() const override { return Value(); }
    bool ResetValue(std::string_view text) override;

private:
    const std::string defaultValue;
};

// Stored as "31/12/2025 23:59:00". The time of day may be left out.
class DateTimeData final : public PreferenceData
{
public:
    DateTimeData(const char *key, std::string defaultValue) : PreferenceData(key), defaultValue(std::move(defaultValue)) {}
    std::chrono::sys_seconds Value() const;
    void SetValue(std::chrono::sys_seconds value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override;

private:
    const std::string defaultValue;
};

// Marks a value that the debug console lists and edits.
struct CheatableAttribute
{
    const char *displayName;
    PreferenceData *data;
};

struct CheatableGroup
{
    const char *displayName;
    std::vector<CheatableAttribute> values;
};
