#pragma once
#include "engine/assets/Bundle.h"
#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

// What the packing programs share.

// Identifies content: equal texts have equal prints.
std::string Fingerprint(std::string_view content);

// Keeps what is expensive to make under a print of what it was made of, from one build to the next. Serves several threads.
class Cache
{
public:
    explicit Cache(std::string folder);
    Bytes Get(const std::string &print, const std::function<Bytes()> &make);
    void Sweep(); // removes what nobody asked for since the start
    int made = 0;

private:
    std::string folder;
    std::mutex mutex;
    std::set<std::string> used;
};

// Runs the work for 0 to count - 1 on all cores; the first exception is thrown on.
void ForAll(std::size_t count, const std::function<void(std::size_t)> &work);

// Writes a file only if that changes it, so that nothing which depends on it is built again. An exception says when it cannot.
bool WriteChanged(const std::string &path, const void *data, std::size_t size);
bool WriteChanged(const std::string &path, const std::string &text);
