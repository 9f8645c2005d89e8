#pragma once
#include "packer/ui/Reader.h"

// Writes the C++ classes UI_<Component>, whose fields name what lies in each component, and what ties them to their packages.
void WriteClasses(const std::string &folder, const std::vector<const Component *> &components, const std::vector<PackageInfo> &packages);
