#pragma once

// The bundles that code refers to by enumerator: eight with assets, and one for each UI package in content/ui/packages.csv. Headers declare
// `enum class ResBundleEnum : int;` instead of including this one, so that a new package compiles little again.
enum class ResBundleEnum : int
{
    sounds,
    fonts,
    particleeffect,
    prefabs,
    goods,
    background,
    backgroundmodel,
    shelfmodel,
#include "ui/PackageNames.inc"
};
