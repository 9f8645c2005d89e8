#pragma once
#include <csignal>
#include <sys/resource.h>

// While it exists, this process cannot write to any file.
class FullDisk
{
public:
    FullDisk() : handler(std::signal(SIGXFSZ, SIG_IGN))
    {
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit none{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
    }
    FullDisk(const FullDisk &) = delete;

private:
    void (*handler)(int);
    rlimit before{};
};
