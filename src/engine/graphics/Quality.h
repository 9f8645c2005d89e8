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

// The level is chosen for the device at start-up and can be changed in the console. Low draws hard shadows and leaves out a third of the
// particles of every effect.
inline constexpr const char *names[] = {"Low", "High"};
inline constexpr int highest = 1;
int Level();
void SetLevel(int value);           // clamped
bool DrawsParticle(unsigned index); // always true for the first of an emitter
}
