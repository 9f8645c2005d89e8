/*
 * Spares the packing programs work whose result is already on disk. Cache::Get looks for a file
 * named after the key, for which Fingerprint can supply a hash, and calls the given function only
 * if there is none. Sweep deletes the entries whose keys Get has not seen, so it has to come after
 * the last Get. ForAll spreads numbered work over threads; Get can be called from there, because
 * its set and counter change under a mutex. WriteChanged leaves a file alone if its bytes are the
 * same, and DeleteOldBundles uses it for the list that it compares in the next run.
 */
#include "packer/Cache.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <atomic>
#include <cstring>
#include <stdexcept>
#include <thread>

namespace fs = std::filesystem;

bool IsSource(const fs::path &file, std::string_view extension)
{
    return file.extension() == extension && !file.filename().string().starts_with('.');
}

std::string ReadText(const fs::path &file)
{
    Bytes bytes;
    if(!ReadFile(file, bytes))
        throw std::runtime_error(file.string() + ": cannot be read");
    std::string text(bytes.begin(), bytes.end());
    // The mark takes three bytes in UTF-8.
    if(text.starts_with("\ufeff"))
        text.erase(0, 3);
    std::erase(text, '\r');
    return text;
}

std::string Fingerprint(std::string_view content)
{
    std::uint64_t a = 0xcbf29ce484222325, b = 0x9e3779b97f4a7c15;
    std::size_t at = 0;
    for(; at + 8 <= content.size(); at += 8)
    {
        std::uint64_t word;
        // Copied instead of cast, because the content need not be aligned for 64-bit reads.
        // Content of 20 bytes takes two rounds here and four in the loop below.
        std::memcpy(&word, content.data() + at, 8);
        a = (a ^ word) * 0x100000001b3;
        a ^= a >> 29;
        b = (b + word) * 0xff51afd7ed558ccd;
        b ^= b >> 32;
    }
    for(; at < content.size(); ++at)
    {
        a = (a ^ std::uint8_t(content[at])) * 0x100000001b3;
        b = (b + std::uint8_t(content[at])) * 0xff51afd7ed558ccd;
        b ^= b >> 32;
    }
    char text[33];
    // Two numbers of 16 digits and the closing zero fill the 33 characters.
    std::snprintf(text, sizeof text, "%016llx%016llx", static_cast<unsigned long long>(a ^ content.size()),
                  static_cast<unsigned long long>(b));
    return text;
}

Cache::Cache(std::string folder) : folder(std::move(folder)) { fs::create_directories(this->folder); }

Bytes Cache::Get(const std::string &print, const std::function<Bytes()> &make)
{
    {
        // The key is noted before the file is looked for, so that Sweep also spares entries that
        // were found. The lock ends before make runs, so slow computations can overlap.
        const std::lock_guard lock(mutex);
        used.insert(print);
    }
    const std::string path = folder + "/" + print;
    Bytes bytes;
    if(ReadFile(path, bytes))
        return bytes;
    bytes = make();
    WriteFile(path, bytes.data(), bytes.size()); // if this fails, the next build only takes longer
    const std::lock_guard lock(mutex);
    ++made;
    return bytes;
}

void Cache::Sweep()
{
    // Takes the failure of a removal, which is ignored: an entry left behind costs only space.
    std::error_code error;
    for(const fs::directory_entry &file : fs::directory_iterator(folder))
        if(!used.contains(file.path().filename().string()))
            fs::remove(file, error);
}

void ForAll(std::size_t count, const std::function<void(std::size_t)> &work)
{
    std::atomic<std::size_t> next = 0;
    std::exception_ptr failure;
    std::mutex mutex;
    const auto run = [&] {
        // Each thread takes the next free number, so a slow item holds up only its own thread.
        // After an exception the remaining numbers are still worked off.
        for(std::size_t i; (i = next++) < count;)
            try
            {
                work(i);
            }
            catch(...)
            {
                const std::lock_guard lock(mutex);
                failure = failure ? failure : std::current_exception();
            }
    };
    std::vector<std::jthread> threads;
    // Starts at 1 because the calling thread works too: 3 items on 8 cores add two threads. If the
    // number of cores is unknown, it is 0 and the caller does everything.
    for(std::size_t i = 1; i < std::min<std::size_t>(count, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(run);
    run();
    // Destroying a jthread joins it, so failure is read only when nothing can change it.
    threads.clear();
    if(failure)
        std::rethrow_exception(failure);
}

bool WriteChanged(const std::string &path, const void *data, std::size_t size)
{
    Bytes before;
    if(ReadFile(path, before) && before.size() == size && std::memcmp(before.data(), data, size) == 0)
        return false;
    fs::create_directories(fs::path(path).parent_path());
    if(!WriteFile(path, data, size))
        throw std::runtime_error(path + ": cannot be written");
    return true;
}

bool WriteChanged(const std::string &path, const std::string &text) { return WriteChanged(path, text.data(), text.size()); }

void DeleteOldBundles(const std::string &folder, const std::string &program, const std::set<std::string> &written)
{
    const std::string list = folder + "/../packed/" + program + ".bundles";
    Bytes before;
    // The result is not checked, because the first run has no list yet.
    ReadFile(list, before);
    for(const std::string &name : Split(std::string(before.begin(), before.end()), '\n'))
        if(!name.empty() && !written.contains(name))
            fs::remove(folder + "/" + name + ".bundle");
    std::string names;
    for(const std::string &name : written)
        names += name + "\n";
    // Comes after the deletions: if one of them throws, the old names are still listed for the
    // next run.
    WriteChanged(list, names);
}
