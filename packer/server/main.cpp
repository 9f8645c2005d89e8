// The calendar, the clubs and the names that the server brings to life, as one bundle.
#include "engine/assets/Bundle.h"
#include <cstdio>

int main(int, char **arguments)
{
    const std::string content = arguments[1], target = std::string(arguments[2]) + "/server.bundle";
    std::map<std::string, Bytes> files;
    for(const char *file : {"server/schedule.csv", "server/clubs.csv", "tables/RandomPlayerName.csv"})
        if(const std::string path = content + "/" + file; !ReadFile(path, files[path.substr(path.rfind('/') + 1)]))
        {
            std::fprintf(stderr, "%s: cannot be read\n", path.c_str());
            return 1;
        }
    const Bytes bundle = Bundle::Pack(files);
    return WriteFile(target, bundle.data(), bundle.size()) ? 0 : 1;
}
