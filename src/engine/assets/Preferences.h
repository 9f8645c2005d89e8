#pragma once
#include <memory>
#include <string>
#include <string_view>

// The player's stored values by key, each a text, an integer or a float. Reading and writing only touch memory. Save writes everything that
// has changed since its last call into the file, in one transaction.
class Preferences
{
public:
    // "" keeps everything in memory. Throws if the file exists but cannot be read or written: playing on would hide the player's save.
    // A damaged file is renamed and a new one is started.
    explicit Preferences(const std::string &file);
    ~Preferences();

    bool Has(std::string_view key) const;
    std::string GetText(std::string_view key, const std::string &fallback = "") const;
    long long GetInteger(std::string_view key, long long fallback = 0) const;
    double GetFloat(std::string_view key, double fallback = 0) const;
    void SetText(std::string_view key, std::string value);
    void SetInteger(std::string_view key, long long value);
    void SetFloat(std::string_view key, double value);
    void Delete(std::string_view key);

    // The app calls it once a frame. It never waits for the disk or for other programs: what could not be written now is written by one of
    // the next calls, after a failure half a second later.
    void Save();
    bool SaveFailed() const;    // true while changes are waiting for such a retry
    unsigned SaveCount() const; // counts the calls of Save that left nothing unsaved

private:
    struct Store;
    std::unique_ptr<Store> store;
};
