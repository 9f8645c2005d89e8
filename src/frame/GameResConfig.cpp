#include "frame/GameResConfig.h"
#include <iterator>

namespace
{
struct Row
{
    std::string_view member, file;
};
}

// In the order of ResBundleEnum. Those from GUIDungeon on hold the UI package of the same name.
// clang-format off
static constexpr Row rows[] = {
    {"sounds", "sounds"},
    {"fonts", "fonts"},
    {"particleeffect", "particleeffect"},
    {"prefabs", "prefabs"},
    {"goods", "goods"},
    {"background", "uibackground"},
    {"backgroundmodel", "backgroundmodel"},
    {"shelfmodel", "shelfmodel"},
    {"GUIDungeon", "uidungeon"},
    {"GUIDungeonAutumn", "uidungeonautumn"},
    {"GUIDungeonChristmas", "uidungeonchristmas"},
    {"GUIDungeonGreen", "uidungeongreen"},
    {"GUIDungeonHalloween", "uidungeonhalloween"},
    {"GuiAcceptLives", "uiacceptlives"},
    {"GuiActivityADWelfareBundle", "uiactivityadwelfarebundle"},
    {"GuiActivityBreakIceBundle", "uiactivitybreakicebundle"},
    {"GuiActivityChest", "uiactivitychest"},
    {"GuiActivityCollect", "uiactivitycollect"},
    {"GuiActivityCrossRiver", "uiactivitycrossriver"},
    {"GuiActivityDaily", "uiactivitydaily"},
    {"GuiActivityDayOfWeek", "uiactivitydayofweek"},
    {"GuiActivityEndlessTreasure", "uiactivityendlesstreasure"},
    {"GuiActivityEndlessTreasure2", "uiactivityendlesstreasure2"},
    {"GuiActivityEndlessTreasureCommon", "uiactivityendlesstreasurecommon"},
    {"GuiActivityEndlessTreasureNew", "uiactivityendlesstreasurenew"},
    {"GuiActivityFestivalBundle", "uiactivityfestivalbundle"},
    {"GuiActivityJumpOverCave", "uiactivityjumpovercave"},
    {"GuiActivityLimitGift", "uiactivitylimitgift"},
    {"GuiActivityLittlePig", "uiactivitylittlepig"},
    {"GuiActivityModeRace", "uiactivitymoderace"},
    {"GuiActivityNewPlayerBundle", "uiactivitynewplayerbundle"},
    {"GuiActivityNoAd", "uiactivitynoad"},
    {"GuiActivityPreroundAD", "uiactivitypreroundad"},
    {"GuiActivityRace", "uiactivityrace"},
    {"GuiActivityReturnReward", "uiactivityreturnreward"},
    {"GuiActivitySignIn", "uiactivitysignin"},
    {"GuiActivityStreakClimb", "uiactivitystreakclimb"},
    {"GuiActivityStreakRank", "uiactivitystreakrank"},
    {"GuiActivitySurpriseBundle", "uiactivitysurprisebundle"},
    {"GuiActivityTeamShopping", "uiactivityteamshopping"},
    {"GuiActivityTreasureHunting", "uiactivitytreasurehunting"},
    {"GuiActivityTurnTable", "uiactivityturntable"},
    {"GuiActivityWatchAds", "uiactivitywatchads"},
    {"GuiAnnouncement", "uiannouncement"},
    {"GuiCardCollect", "uicardcollect"},
    {"GuiChangeScene", "uichangescene"},
    {"GuiChangeSceneCommon", "uichangescenecommon"},
    {"GuiCollect", "uicollect"},
    {"GuiFacebook", "uifacebook"},
    {"GuiFailedUI", "uifailedui"},
    {"GuiFonts", "uifonts"},
    {"GuiGainUI", "uigainui"},
    {"GuiGameStage", "gamestage"},
    {"GuiInGame", "uiingame"},
    {"GuiInGameCommon", "uiingamecommon"},
    {"GuiInstance", "uiinstance"},
    {"GuiLevelOverBox", "uileveloverbox"},
    {"GuiMainMenu", "uimainmenu"},
    {"GuiModel", "uimodel"},
    {"GuiOpenChest", "uiopenchest"},
    {"GuiRank", "uirank"},
    {"GuiSettingUI", "uisettingui"},
    {"GuiShop", "uishop"},
    {"GuiTeam", "uiteam"},
    {"GuiTeamIcon", "uiteamicon"},
    {"GuiActivityBattlePass", "uiactivitybattlepass"},
    {"GuiActivityBattlePassNormal", "uiactivitybattlepassnormal"},
    {"GuiActivityBattlePassHalloween", "uiactivitybattlepasshalloween"},
    {"GuiActivityBattlePassChristmas", "uiactivitybattlepasschristmas"},
    {"GuiActivityBattlePassCamping", "uiactivitybattlepasscamping"},
    {"GuiActivityBattlePassSeaside", "uiactivitybattlepassseaside"},
};
// clang-format on
static_assert(std::size(rows) == std::size_t(ResBundleEnum::GuiActivityBattlePassSeaside) + 1);

std::string_view GameResConfig::ResBundlePackage(ResBundleEnum bundle) { return rows[int(bundle)].file; }

std::string_view GameResConfig::BundleGUIPackageDic(ResBundleEnum bundle)
{
    return bundle >= ResBundleEnum::GUIDungeon ? rows[int(bundle)].member : "";
}

std::string_view GameResConfig::GUIBundleDic(std::string_view package)
{
    if(package == "GuiLoading") // the package of the loading screen has no enumerator
        return "uiloading";
    for(int i = int(ResBundleEnum::GUIDungeon); i < int(std::size(rows)); ++i)
        if(rows[i].member == package)
            return rows[i].file;
    return "";
}
