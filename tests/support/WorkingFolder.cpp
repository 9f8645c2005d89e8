#include "engine/base/Log.h"
#include <cstdlib>
#include <filesystem>

// Runs before any test: paths are relative to the build folder, nothing plays aloud, and no display is needed.
[[gnu::constructor(101)]] static void EnterBuildFolder()
{
    std::filesystem::current_path(BUILD_DIR);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    if(!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
}

// The terminal shows failures, not the game's whole log.
[[maybe_unused]] static const bool quiet = (Log::SetLevel(Log::Level::Warning), true);
