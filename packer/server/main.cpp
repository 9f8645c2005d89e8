// Packs the calendar, the clubs and the names that the server uses into one bundle.
#include "engine/assets/Bundle.h"
#include <cstdio>

int main(int, char **arguments)
{
    const std::string content = arguments[1], target = std::string(arguments[2]) + "/server.bundle";
    std::map<std::string, Bytes> files;
    const std::string schedule = std::string(arguments[3]) + "/tables/server/schedule.csv";
    for(const std::string &path : {schedule, content + "/server/clubs.csv", content + "/tables/RandomPlayerName.csv"})
        if(!ReadFile(path, files[path.substr(path.rfind('/') + 1)]))
        {
            std::fprintf(stderr, "%s: cannot be read\n", path.c_str());
            return 1;
        }
    const Bytes bundle = Bundle::Pack(files);
    return WriteFile(target, bundle.data(), bundle.size()) ? 0 : 1;
}
