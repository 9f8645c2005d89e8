#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>

enum class ResBundleEnum : int;

// Static facts about the bundles: file names, UI packages and when they are loaded.
namespace GameResConfig
{
extern const std::array<ResBundleEnum, 4> AB_AlwaysLoadedBundle;
extern const std::array<ResBundleEnum, 4> AB_PostLoadedBundle; // loaded after the home screen opens

std::string_view ResBundlePackage(ResBundleEnum bundle);    // the bundle's file name
std::string_view BundleGUIPackageDic(ResBundleEnum bundle); // the UI package in it; "" when it has none
std::string_view GUIBundleDic(std::string_view package);    // the bundle file of a UI package; "" for an unknown package
std::optional<ResBundleEnum> FindBundle(std::string_view file);
}

// Identifies a bundle by enumerator or by file name. Music and large pictures have bundles of their own, named after the asset.
struct BundleName
{
    BundleName(ResBundleEnum bundle) : file(GameResConfig::ResBundlePackage(bundle)) {}
    BundleName(std::string file) : file(std::move(file)) {}
    BundleName(const char *file) : file(file) {}
    std::string file;
};
