/*
 * Keeps the player's values in memory and saves the changed ones to an SQLite table. The
 * constructor loads the table, the getters and setters touch only the map in Store, and Save
 * writes all changed keys in one transaction. DiskWriter then flushes the log from its own thread
 * and empties it when it has grown large. Both threads share the mutex "saving": Save skips its
 * turn while the log is being emptied. After a failure the changes stay marked, and tryAgain sets
 * when the next attempt may start.
 */
#include "engine/assets/Preferences.h"
#include "engine/assets/Database.h"
#include "engine/base/Log.h"
#include <chrono>
#include <condition_variable>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <optional>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>
#include <unordered_map>
#include <utility>

namespace
{
using Clock = std::chrono::steady_clock;

// A saved change is first in SQLite's log file, which the system may still hold in memory: it survives a crash of the game, but not a
// power cut. This thread flushes it to the disk once a second, so that no frame has to wait for the disk.
class DiskWriter
{
public:
    DiskWriter(std::string file, std::mutex &saving) : file(std::move(file)), saving(saving), thread([this] { Work(); }) {}
    ~DiskWriter()
    {
        {
            const std::lock_guard lock(mutex);
            ending = true;
        }
        wake.notify_one();
        thread.join();
    }
    void Changed()
    {
        {
            const std::lock_guard lock(mutex);
            // Already marked, so the thread has been woken and will include this change.
            if(std::exchange(changed, true))
                return;
        }
        wake.notify_one();
    }

private:
    static constexpr off_t largest = 4 << 20; // size of the log file at which it is written to the database

    void Work()
    {
        std::unique_lock lock(mutex);
        while(!ending)
        {
            // Sleeps until something changes, then another 700 ms to gather further changes into
            // one flush. Only the end of the program cuts this short.
            wake.wait(lock, [this] { return changed || ending; });
            wake.wait_for(lock, std::chrono::milliseconds(700), [this] { return ending; });
            // Cleared before writing, so that a change arriving meanwhile causes another round.
            // The lock is released for the write, or Changed would have to wait for the disk.
            changed = false;
            lock.unlock();
            Write();
            lock.lock();
        }
    }
    void Write() const
    {
        // fdatasync flushes the file's data whichever descriptor wrote it, so a read-only one of
        // its own is enough.
        const int log = open((file + "-wal").c_str(), O_RDONLY | O_CLOEXEC);
        if(log < 0)
            return;
        struct stat info
        {
        };
        fstat(log, &info);
        fdatasync(log);
        close(log);
        if(info.st_size < largest)
            return;
        try
        {
            // A connection of its own, because the one in Store belongs to the saving thread and
            // is opened without SQLite's mutex.
            Database database(file);
            database.Run("PRAGMA busy_timeout = 100");      // other programs may be reading
            database.Run("PRAGMA wal_checkpoint(PASSIVE)"); // does most of the work while the game goes on saving
            const std::lock_guard pause(saving);            // or the log might never be empty
            database.Run("PRAGMA wal_checkpoint(TRUNCATE)");
        }
        catch(const Database::Error &) // the next Save reports it
        {
        }
    }

    const std::string file;
    std::mutex &saving;
    std::mutex mutex;
    std::condition_variable wake;
    bool changed = false, ending = false;
    std::thread thread; // declared last, because it uses the others
};

// Being transparent, it lets the map look up a string_view without building a string.
struct Hash
{
    using is_transparent = void;
    std::size_t operator()(std::string_view key) const { return std::hash<std::string_view>()(key); }
};
}

struct Preferences::Store
{
    struct Entry
    {
        Database::Value value; // none: deleted
        // True exactly while the key is in the list below, so that no key is listed twice.
        bool changed = false;
    };
    std::unordered_map<std::string, Entry, Hash, std::equal_to<>> entries;
    std::vector<std::string> changed;

    std::string file;
    std::optional<Database> database;
    std::mutex saving; // held while changes are written, and while the log is emptied
    // Declared after the mutex and thus destroyed before it: its thread has ended by the time the
    // mutex goes.
    std::optional<DiskWriter> writer;
    // The zero time point means that the last attempt succeeded; SaveFailed relies on this.
    Clock::time_point tryAgain; // after a failure
    unsigned saveCount = 0;

    // Null if the key is unknown, deleted or holds another type: after SetFloat, GetInteger
    // returns its fallback.
    template <class T> const T *Find(std::string_view key) const
    {
        const auto entry = entries.find(key);
        return entry == entries.end() ? nullptr : std::get_if<T>(&entry->second.value);
    }

    void Set(std::string_view key, Database::Value value)
    {
        const auto known = entries.find(key);
        Entry &entry = known != entries.end() ? known->second : entries[std::string(key)];
        // Setting the same value again costs no write. Going from 5 to 6 and back to 5 between two
        // saves lists the key once and writes 5.
        if(entry.value == value)
            return;
        entry.value = std::move(value);
        if(!std::exchange(entry.changed, true))
            changed.emplace_back(key);
    }

    void Open()
    {
        database.emplace(file);
        database->Run("PRAGMA journal_mode = WAL");
        // In WAL mode this commits without waiting for the disk, which leaves the flushing to
        // DiskWriter.
        database->Run("PRAGMA synchronous = NORMAL");
        database->Run("PRAGMA wal_autocheckpoint = 0"); // done by the writer
        database->Run("CREATE TABLE IF NOT EXISTS preferences(key TEXT PRIMARY KEY, value)");
        database->CheckIntegrity();
        // Keys changed while the file could not be opened keep their newer value; the rest come
        // from the table.
        for(Database::Row &row : database->Run("SELECT key, value FROM preferences"))
            if(auto *key = std::get_if<std::string>(&row[0]); key && !entries[*key].changed)
                entries[*key].value = std::move(row[1]);
        database->Run("PRAGMA busy_timeout = 10"); // a frame does not wait for other programs; Save tries again
        // Comes last, so that a writer exists only after a complete Open. Write tests for it and
        // otherwise starts over with a new connection.
        writer.emplace(file, saving);
    }

    void OpenOrReplace()
    {
        try
        {
            Open();
        }
        catch(const Database::Error &error)
        {
            // Other failures, such as a full disk, say nothing against the content, so the file
            // stays where it is.
            if(!error.damaged)
                throw;
            // The connection must be closed before its file is renamed, and values loaded so far
            // are dropped.
            database.reset();
            entries.clear();
            const std::string aside = PutAside(file);
            Log::Error("The saved game is damaged ({0}). It was kept as {1}, and a new one begins.", error.what(), aside);
            Open();
        }
    }

    void Write()
    {
        if(!writer) // the file could not be created at the start
            Open();
        // If a statement throws, this rolls back all of them, and the list of changed keys is
        // still complete for the next attempt.
        Database::Transaction together(*database);
        for(const std::string &key : changed)
            if(const Database::Value &value = entries.find(key)->second.value; value.index() == 0)
                database->Run("DELETE FROM preferences WHERE key = ?", {key});
            else
                database->Run("INSERT INTO preferences VALUES(?, ?) ON CONFLICT(key) DO UPDATE SET value = excluded.value", {key, value});
        together.Commit();
        writer->Changed();
    }

    void Save()
    {
        if(!changed.empty() && !file.empty())
        {
            // A failure at time t blocks further attempts until t + 500 ms, so that frames in
            // between lose no time.
            if(Clock::now() < tryAgain)
                return;
            try
            {
                Write();
                tryAgain = {};
            }
            catch(const Database::Error &error)
            {
                // Only the first failure in a row is logged.
                if(tryAgain == Clock::time_point())
                    Log::Error("The game cannot be saved now and tries again: {0}", error.what());
                tryAgain = Clock::now() + std::chrono::milliseconds(500);
                return;
            }
        }
        // Reached after a successful write, or when there was nothing to write or no file;
        // saveCount rises in each case.
        for(const std::string &key : changed)
            entries.find(key)->second.changed = false;
        changed.clear();
        ++saveCount;
    }
};

Preferences::Preferences(const std::string &file) : store(std::make_unique<Store>())
{
    store->file = file;
    if(file.empty())
        return;
    std::error_code missing;
    // On an error file_size returns the largest number, which is above 0 too, so the error code
    // decides. An empty file does not count as a save.
    const bool hasSave = std::filesystem::file_size(file, missing) > 0 && !missing;
    try
    {
        if(hasSave && access(file.c_str(), R_OK | W_OK) != 0)
            throw std::runtime_error(file + ": no permission to read and write it");
        store->OpenOrReplace();
    }
    catch(const std::exception &error)
    {
        // Going on without the existing save would look like lost progress, so this ends the
        // start. Without one, the game runs on in memory.
        if(hasSave)
            throw std::runtime_error(
                Format("The saved game cannot be opened. Check that the disk has free space and is writable. ({0})", error.what()));
        Log::Error("The game cannot be saved now and tries again: {0}", error.what());
        // Marks the failure for SaveFailed, yet lets the very next Save try again.
        store->tryAgain = Clock::now();
    }
}

Preferences::~Preferences()
{
    // Waits for the mutex, unlike Save, because this is the last chance. It is released before the
    // store is destroyed, whose thread may still need it to finish.
    const std::lock_guard turn(store->saving);
    // Cancels the rest of the 500 ms, which would make Save return without trying.
    if(SaveFailed())
        store->tryAgain = Clock::now();
    store->Save();
}

bool Preferences::Has(std::string_view key) const
{
    const auto entry = store->entries.find(key);
    // A deleted key stays in the map with an empty value, so finding it is not enough.
    return entry != store->entries.end() && entry->second.value.index() != 0;
}

std::string Preferences::GetText(std::string_view key, const std::string &fallback) const
{
    const auto *value = store->Find<std::string>(key);
    return value ? *value : fallback;
}

long long Preferences::GetInteger(std::string_view key, long long fallback) const
{
    const auto *value = store->Find<long long>(key);
    return value ? *value : fallback;
}

double Preferences::GetFloat(std::string_view key, double fallback) const
{
    const auto *value = store->Find<double>(key);
    return value ? *value : fallback;
}

void Preferences::SetText(std::string_view key, std::string value) { store->Set(key, std::move(value)); }
void Preferences::SetInteger(std::string_view key, long long value) { store->Set(key, value); }
void Preferences::SetFloat(std::string_view key, double value) { store->Set(key, value); }

void Preferences::Delete(std::string_view key)
{
    // The empty value makes Write delete the row. Unknown keys are skipped, or Set would add an
    // entry for them.
    if(Has(key))
        store->Set(key, nullptr);
}

void Preferences::Save()
{
    // If the log is being emptied, this returns at once, and the changes wait for the next call.
    if(const std::unique_lock turn(store->saving, std::try_to_lock); turn)
        store->Save();
}

bool Preferences::SaveFailed() const { return store->tryAgain != Clock::time_point(); }
unsigned Preferences::SaveCount() const { return store->saveCount; }
