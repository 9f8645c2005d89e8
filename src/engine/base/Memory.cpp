#include "engine/base/Memory.h"
#include <cstdlib> // defines __GLIBC__
#ifdef __GLIBC__
#include <malloc.h>

void Memory::KeepFreed()
{
    mallopt(M_MMAP_THRESHOLD, 32 << 20); // the largest value that it accepts
    mallopt(M_TRIM_THRESHOLD, 512 << 20);
}

// By default glibc raises its mmap threshold whenever a mapped block is freed, and then no longer returns the memory of freed pictures. The
// fixed thresholds are high enough for the buffers that a software driver allocates in every frame; mapping those each time would be slow.
void Memory::ReturnFreed()
{
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
    malloc_trim(0); // returns what is already free
}
#else
void Memory::KeepFreed() {}
void Memory::ReturnFreed() {}
#endif
