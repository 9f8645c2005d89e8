#pragma once
#include "frame/ResBundleEnum.h"
#include <string>
#include <string_view>

// Static facts about the bundles: file names, UI packages and when they are loaded.
namespace GameResConfig
{
inline constexpr ResBundleEnum AB_AlwaysLoadedBundle[] = {ResBundleEnum::GuiGameStage, ResBundleEnum::GuiFonts, ResBundleEnum::GuiTeamIcon,
                                                          ResBundleEnum::GuiModel};
inline constexpr ResBundleEnum AB_PostLoadedBundle[] = {ResBundleEnum::goods, ResBundleEnum::backgroundmodel, ResBundleEnum::shelfmodel,
                                                        ResBundleEnum::prefabs}; // loaded after the home screen opens

std::string_view ResBundlePackage(ResBundleEnum bundle);    // the bundle's file name
std::string_view BundleGUIPackageDic(ResBundleEnum bundle); // the UI package in it; "" when it has none
std::string_view GUIBundleDic(std::string_view package);    // the bundle file of a UI package; "" for an unknown package
}

// Identifies a bundle by enumerator or by file name. Music and large pictures have bundles of their own, named after the asset.
struct BundleName
{
    BundleName(ResBundleEnum bundle) : file(GameResConfig::ResBundlePackage(bundle)) {}
    BundleName(std::string file) : file(std::move(file)) {}
    BundleName(const char *file) : file(file) {}
    std::string file;
};
