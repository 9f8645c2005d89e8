/*
 * Answers how much drawing is affordable, from the name of the OpenGL renderer and from two stored
 * settings, the window's scale and the quality level.
 */
#include "engine/graphics/Quality.h"
#include <algorithm>
#include <cstdlib>
#include <epoxy/gl.h>
#include <string_view>

static float pixelsPerUnit = 1;

bool Quality::SoftwareDriver()
{
    static constexpr std::string_view drivers[] = {"llvmpipe", "softpipe", "SwiftShader"};
    const char *wanted = std::getenv("GRAPHICS"), *renderer = reinterpret_cast<const char *>(glGetString(GL_RENDERER));
    if(!renderer || (wanted && wanted == std::string_view("card")))
        return false;
    // The renderer's name may hold more than the driver's, so finding it anywhere is enough.
    return std::ranges::any_of(drivers, [name = std::string_view(renderer)](auto driver) { return name.find(driver) != name.npos; });
}

int Quality::Samples() { return SoftwareDriver() ? 1 : 4; }
bool Quality::HalfSize() { return pixelsPerUnit <= 0.5f; }
void Quality::SetPixelsPerUnit(float pixels) { pixelsPerUnit = pixels; }

static int level = Quality::highest;

int Quality::Level() { return level; }
void Quality::SetLevel(int value) { level = std::clamp(value, 0, highest); }
// On the low level, indices 2, 5, 8 and so on are left out.
bool Quality::DrawsParticle(unsigned index) { return level == highest || index % 3 < 2; }
