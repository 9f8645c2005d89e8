/*
 * Finds or creates a data folder and claims it for one process through a lock on a file inside it.
 * An empty path goes through UsualPlace, then Create makes the folder and Lock claims it. The
 * descriptor stays open as long as the object lives, because closing it gives up the claim.
 */
#include "engine/app/DataFolder.h"
#include "engine/base/Text.h"
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

static std::string UsualPlace()
{
    const auto variable = [](const char *name) { return std::string(std::getenv(name) ? std::getenv(name) : ""); };
    const std::string data = variable("XDG_DATA_HOME"), home = variable("HOME");
    // A relative XDG_DATA_HOME is ignored, as the XDG rules ask.
    if(data.starts_with('/'))
        return data + "/corner-shop";
    if(home.empty())
        throw std::runtime_error("There is no home folder to keep the game's data in; name one with --data");
    return home + "/.local/share/corner-shop";
}

// A game that has just been closed may need a moment to end.
static bool Lock(int file)
{
    // Twenty tries, 100 ms apart, give about two seconds.
    for(int attempt = 0; attempt < 20; ++attempt)
    {
        if(flock(file, LOCK_EX | LOCK_NB) == 0)
            return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return false;
}

static std::string Create(const std::string &path)
{
    namespace fs = std::filesystem;
    std::error_code error;
    // True only for a newly made folder, so an existing one keeps its permissions. Errors surface
    // when the lock file is opened.
    if(fs::create_directories(path, error))
        fs::permissions(path, fs::perms::owner_all, error);
    return path;
}

DataFolder::DataFolder(const std::string &whole, const std::string &part)
    : DataFolder(Create(whole.empty() ? UsualPlace() : whole) + "/" + part)
{
}

DataFolder::DataFolder(const std::string &wanted) : path(Create(wanted.empty() ? UsualPlace() : wanted))
{
    lock = open((path + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if(lock < 0)
        throw std::runtime_error(Format("The game cannot keep its data in {0}: {1}", path, std::strerror(errno)));
    if(Lock(lock))
        return;
    // The destructor does not run after a throw here.
    close(lock);
    throw std::runtime_error(Format("The game or its server is already running with the data in {0}", path));
}

DataFolder::~DataFolder() { close(lock); }
