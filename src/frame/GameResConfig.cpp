/*
 * Maps bundle enumerators to file names and UI packages, and back, through one constant table. An
 * enumerator's value is its row's index, so the table and the enum must change together.
 */
#include "frame/GameResConfig.h"
#include "frame/ResBundleEnum.h"
#include <algorithm>

using enum ResBundleEnum;

const std::array<ResBundleEnum, 4> GameResConfig::AB_AlwaysLoadedBundle = {GuiGameStage, GuiFonts, GuiTeamIcon, GuiModel};
const std::array<ResBundleEnum, 4> GameResConfig::AB_PostLoadedBundle = {goods, backgroundmodel, shelfmodel, prefabs};

namespace
{
// The two names can differ: the member "background" has the file "uibackground".
struct Row
{
    std::string_view member, file;
};
}

// In the order of ResBundleEnum. Those from GUIDungeon on hold the UI package of the same name.
static constexpr Row rows[] = {
    {"sounds", "sounds"},
    {"fonts", "fonts"},
    {"particleeffect", "particleeffect"},
    {"prefabs", "prefabs"},
    {"goods", "goods"},
    {"background", "uibackground"},
    {"backgroundmodel", "backgroundmodel"},
    {"shelfmodel", "shelfmodel"},
#include "ui/PackageRows.inc"
};

// The index is not checked, so the enumerator must have a row.
std::string_view GameResConfig::ResBundlePackage(ResBundleEnum bundle) { return rows[int(bundle)].file; }

std::string_view GameResConfig::BundleGUIPackageDic(ResBundleEnum bundle) { return bundle >= GUIDungeon ? rows[int(bundle)].member : ""; }

std::string_view GameResConfig::GUIBundleDic(std::string_view package)
{
    // Starting at GUIDungeon keeps the plain asset bundles from being taken for UI packages.
    for(int i = int(GUIDungeon); i < int(std::size(rows)); ++i)
        if(rows[i].member == package)
            return rows[i].file;
    return "";
}

std::optional<ResBundleEnum> GameResConfig::FindBundle(std::string_view file)
{
    const auto row = std::ranges::find(rows, file, &Row::file);
    // The row's position becomes the enumerator again: "fonts" is in row 1 and gives
    // ResBundleEnum(1).
    return row == std::end(rows) ? std::nullopt : std::optional(ResBundleEnum(row - rows));
}
