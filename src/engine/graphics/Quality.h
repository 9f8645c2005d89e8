#pragma once

// How much drawing may cost on this machine and in this window.
namespace Quality
{
// True when the current context draws on the processor. GRAPHICS=card in the environment selects a graphics card's settings anyway.
bool SoftwareDriver();

// Samples a pixel for 3D pictures. Multisampling more than doubles the cost of a frame on a software driver, so it gets none.
int Samples();

// True while the window shows the design at half its size or less. Textures are then uploaded without their largest level, which saves
// three quarters of their memory. Whoever does so must upload them again when this turns false.
bool HalfSize();
void SetPixelsPerUnit(float pixels);

// The level that a developer picks in the console. Each one below the highest leaves out a third of the particles of every effect.
inline constexpr const char *names[] = {"Low", "Medium", "High"};
inline constexpr int highest = 2;
int Level();
void SetLevel(int value);           // clamped
bool DrawsParticle(unsigned index); // always true for the first of an emitter
}
