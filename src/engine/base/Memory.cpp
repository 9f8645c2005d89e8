#include "engine/base/Memory.h"
#include <cstdlib> // defines __GLIBC__
#ifdef __GLIBC__
#include <cstring>
#include <malloc.h>
#include <optional>
#include <sys/mman.h>
#include <thread>

namespace
{
// A thread touches the memory of the first levels and windows while the game starts. Otherwise their first frames would do it, which makes
// them twice as long. It is quicker with huge pages.
class Reserve
{
public:
    Reserve() : block(std::aligned_alloc(hugePage, size)), touching([this] { Touch(); }) {}
    void Release()
    {
        if(!touching.joinable())
            return;
        touching.join();
        std::free(block);
    }

private:
    static constexpr std::size_t hugePage = 2 << 20, size = 24 * hugePage;

    void Touch()
    {
        madvise(block, size, MADV_HUGEPAGE);
        std::memset(block, 0, size);
    }

    void *const block;
    std::jthread touching;
};
std::optional<Reserve> reserve;
}

void Memory::KeepFreed()
{
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, 512 << 20);
    if(!reserve)
        reserve.emplace();
}

// By default glibc raises its mmap threshold whenever a mapped block is freed, and then no longer returns the memory of freed pictures. The
// fixed thresholds are high enough for the buffers that a software driver allocates in every frame; mapping those each time would be slow.
void Memory::ReturnFreed()
{
    mallopt(M_MMAP_MAX, 1 << 16);
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    malloc_trim(0); // returns what is already free
    if(reserve)
        reserve->Release();
}
#else
void Memory::KeepFreed() {}
void Memory::ReturnFreed() {}
#endif
