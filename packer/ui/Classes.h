#pragma once
#include "packer/ui/Reader.h"

// Writes the C++ classes UI_<Component>, with a field for each named element, and the code that registers them with their packages.
void WriteClasses(const std::string &folder, const std::vector<const Component *> &components, const std::vector<PackageInfo> &packages);

// Writes the list of the game's packages and their bundles, for ResBundleEnum.h and GameResConfig.cpp.
void WritePackageNames(const std::string &folder, const std::vector<PackageInfo> &packages);
