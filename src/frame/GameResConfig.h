#pragma once
#include "frame/ResBundleEnum.h"
#include <string>
#include <string_view>

// What is known of the bundles before they are loaded.
namespace GameResConfig
{
inline constexpr ResBundleEnum AB_AlwaysLoadedBundle[] = {ResBundleEnum::GuiGameStage, ResBundleEnum::GuiFonts, ResBundleEnum::GuiTeamIcon,
                                                          ResBundleEnum::GuiModel};
inline constexpr ResBundleEnum AB_PostLoadedBundle[] = {ResBundleEnum::goods, ResBundleEnum::backgroundmodel, ResBundleEnum::shelfmodel,
                                                        ResBundleEnum::prefabs}; // once the home screen is there

std::string_view ResBundlePackage(ResBundleEnum bundle);    // the name of its file
std::string_view BundleGUIPackageDic(ResBundleEnum bundle); // the UI package in it; "" when it has none
std::string_view GUIBundleDic(std::string_view package);    // the file in which a UI package lies; "" for what is none
}

// A bundle by its number, or by the name of its file. Music and large pictures lie in bundles of their own, named after them.
struct BundleName
{
    BundleName(ResBundleEnum bundle) : file(GameResConfig::ResBundlePackage(bundle)) {}
    BundleName(std::string file) : file(std::move(file)) {}
    BundleName(const char *file) : file(file) {}
    std::string file;
};
