#pragma once
#include "engine/assets/Bundle.h"
#include <filesystem>
#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

// Helpers that the packing programs share.

// Whether it is an authored file with this extension. What editors and file managers hide beside one (".#duck.json") is none.
bool IsSource(const std::filesystem::path &file, std::string_view extension);

// The text of an authored file, without the mark and the carriage returns that programs on Windows add. Throws if it cannot be read.
std::string ReadText(const std::filesystem::path &file);

// A hash of the content.
std::string Fingerprint(std::string_view content);

// Keeps results that are expensive to compute between builds, by the hash of their input. Thread-safe.
class Cache
{
public:
    explicit Cache(std::string folder);
    Bytes Get(const std::string &print, const std::function<Bytes()> &make);
    void Sweep(); // removes the entries that were not used since the start
    int made = 0;

private:
    std::string folder;
    std::mutex mutex;
    std::set<std::string> used;
};

// Runs the work for 0 to count - 1 on all cores. Rethrows the first exception.
void ForAll(std::size_t count, const std::function<void(std::size_t)> &work);

// Writes a file only if its content changes, so that nothing which depends on it is rebuilt. Throws if it cannot be written.
bool WriteChanged(const std::string &path, const void *data, std::size_t size);
bool WriteChanged(const std::string &path, const std::string &text);

// Deletes the bundles that the last run of a packing program has written and this one has not, because their content was deleted.
void DeleteOldBundles(const std::string &folder, const std::string &program, const std::set<std::string> &written);
