#include "engine/gui/Data.h"
#include "engine/assets/Records.h"

namespace gui
{
static constexpr std::uint32_t version = 7; // raise it with every change of the structures

std::vector<unsigned char> Write(PackageData &package) { return records::Write(version, package); }
bool Read(const std::vector<unsigned char> &bytes, PackageData &package) { return records::Read(bytes, version, package); }
}
