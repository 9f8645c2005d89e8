// Packs the calendar, the clubs and the names that the server uses into one bundle.
#include "packer/Cache.h"
#include <cstdio>

int main(int, char **arguments)
try
{
    const std::string content = arguments[1], target = std::string(arguments[2]) + "/server.bundle";
    std::map<std::string, Bytes> files;
    // The calendar comes from the folder in the third argument, the other two tables from the
    // content folder in the first.
    const std::string schedule = std::string(arguments[3]) + "/tables/server/schedule.csv";
    for(const std::string &path : {schedule, content + "/server/clubs.csv", content + "/tables/RandomPlayerName.csv"})
    {
        const std::string text = ReadText(path);
        // The key is what follows the last slash, such as clubs.csv, so a second path with the
        // same file name would replace the entry.
        files[path.substr(path.rfind('/') + 1)] = {text.begin(), text.end()};
    }
    const Bytes bundle = Bundle::Pack(files);
    return WriteFile(target, bundle.data(), bundle.size()) ? 0 : 1;
}
catch(const std::exception &error)
{
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
