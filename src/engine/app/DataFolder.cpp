#include "engine/app/DataFolder.h"
#include "engine/base/Text.h"
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <sys/file.h>
#include <unistd.h>

static std::string UsualPlace()
{
    const auto variable = [](const char *name) { return std::string(std::getenv(name) ? std::getenv(name) : ""); };
    const std::string data = variable("XDG_DATA_HOME"), home = variable("HOME");
    if(data.starts_with('/'))
        return data + "/corner-shop";
    if(home.empty())
        throw std::runtime_error("There is no home folder to keep the game's data in; name one with --data");
    return home + "/.local/share/corner-shop";
}

DataFolder::DataFolder(const std::string &wanted) : path(wanted.empty() ? UsualPlace() : wanted)
{
    namespace fs = std::filesystem;
    std::error_code error;
    if(fs::create_directories(path, error))
        fs::permissions(path, fs::perms::owner_all, error);
    lock = open((path + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if(lock < 0)
        throw std::runtime_error(Format("The game cannot keep its data in {0}: {1}", path, std::strerror(errno)));
    if(flock(lock, LOCK_EX | LOCK_NB) == 0)
        return;
    close(lock);
    throw std::runtime_error(Format("The game is already running with the data in {0}", path));
}

DataFolder::~DataFolder() { close(lock); }
