#pragma once

namespace scene
{
// 1 draws soft shadows. 0, for weak devices, draws hard ones.
inline int qualityLevel = 1;
}
