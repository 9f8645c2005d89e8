#pragma once
#include <string>
#include <string_view>

class Preferences;

// Numbers that developers turn while the game runs. Each is kept under its own key and looked up whenever it is read, so that a change
// holds at once; without a store all have their defaults.
class PreferenceData
{
public:
    explicit PreferenceData(const char *key) : key(key) {}
    virtual ~PreferenceData() = default;

    virtual std::string ToString() const = 0;
    virtual bool ResetValue(std::string_view text) = 0; // false, and nothing changed: no such value

    const char *const key;
    static inline Preferences *store = nullptr;
};

class FloatData final : public PreferenceData
{
public:
    FloatData(const char *key, float standard, float least = -1e9f) : PreferenceData(key), standard(standard), least(least) {}
    float Value() const;
    void SetValue(float value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override;

private:
    const float standard, least; // a smaller one counts as the least
};

class IntData final : public PreferenceData
{
public:
    IntData(const char *key, int standard) : PreferenceData(key), standard(standard) {}
    int Value() const;
    void SetValue(int value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override;

private:
    const int standard;
};

class BoolData final : public PreferenceData
{
public:
    BoolData(const char *key, bool standard) : PreferenceData(key), standard(standard) {}
    bool Value() const;
    void SetValue(bool value);
    std::string ToString() const override;
    bool ResetValue(std::string_view text) override; // "True", "False", "1" or "0"

private:
    const bool standard;
};
