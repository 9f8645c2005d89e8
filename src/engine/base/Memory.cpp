#include "engine/base/Memory.h"
#include <cstdlib> // defines __GLIBC__
#ifdef __GLIBC__
#include <malloc.h>

void Memory::KeepFreed()
{
    mallopt(M_MMAP_THRESHOLD, 32 << 20); // the largest value that it accepts
    mallopt(M_TRIM_THRESHOLD, 512 << 20);
}

// By default glibc raises its limit for separately mapped blocks with each one freed, and then keeps the memory of freed pictures. The
// fixed limits are high enough for the buffers that a software driver allocates in every frame, which would else be mapped each time.
void Memory::ReturnFreed()
{
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
    malloc_trim(0); // what was freed before
}
#else
void Memory::KeepFreed() {}
void Memory::ReturnFreed() {}
#endif
