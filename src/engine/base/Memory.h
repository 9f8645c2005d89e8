#pragma once

// What happens to large blocks of memory after they are freed. Memory that the system has just handed out is slow to touch for the first
// time.
namespace Memory
{
// They stay in the process and are used again. For a phase with many large blocks that live briefly, such as the start.
void KeepFreed();

// They go back to the system, also those that are free already, except for a reserve for the next frames. The default of every App.
void ReturnFreed();
}
