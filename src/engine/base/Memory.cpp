#include "engine/base/Memory.h"
#include <cstdlib> // defines __GLIBC__
#ifdef __GLIBC__
#include <cstring>
#include <malloc.h>
#include <sys/mman.h>
#include <thread>

// A thread touches the memory of the first levels and windows while the game starts. Otherwise their first frames would do it, which makes
// them twice as long. It is quicker with huge pages.
static constexpr std::size_t hugePage = 2 << 20, reserveSize = 24 * hugePage;
static void *reserve = nullptr;
static std::jthread touching;

static void TouchReserve()
{
    madvise(reserve, reserveSize, MADV_HUGEPAGE);
    std::memset(reserve, 0, reserveSize);
}

void Memory::KeepFreed()
{
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, 512 << 20);
    if(reserve) // once is enough
        return;
    reserve = std::aligned_alloc(hugePage, reserveSize);
    if(reserve)
        touching = std::jthread(TouchReserve);
}

// By default glibc raises its mmap threshold whenever a mapped block is freed, and then no longer returns the memory of freed pictures. The
// fixed thresholds are high enough for the buffers that a software driver allocates in every frame; mapping those each time would be slow.
void Memory::ReturnFreed()
{
    mallopt(M_MMAP_MAX, 1 << 16);
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    malloc_trim(0); // returns what is already free
    if(!touching.joinable())
        return;
    touching.join();
    std::free(reserve); // last, so that it stays in the process
}
#else
void Memory::KeepFreed() {}
void Memory::ReturnFreed() {}
#endif
