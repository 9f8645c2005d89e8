/*
 * Finds the running season's pass and the look that belongs to it; one number, the skin type from
 * Page(), picks the row of art, the page of the windows' skin controllers and the text key of the
 * name.
 */
#include "ui/screens/activities/battle_pass/BattlePassSkin.h"
#include "engine/base/Text.h"
#include "frame/LanguageDataComponent.h"

// In the order of EBattlePassSkinType.
static constexpr BattlePassSkin skins[] = {
    {"GuiActivityBattlePassNormal/BattlePassTitleComNormal", "GuiActivityBattlePassNormal/Com_EndLabel"},
    {"GuiActivityBattlePassHalloween/Com_BattlePassTitle", "GuiActivityBattlePassHalloween/Com_BattlePassLabel"},
    {"GuiActivityBattlePassChristmas/Com_BattlePassTitle", "GuiActivityBattlePassChristmas/Com_BattlePassLabel"},
    {"GuiActivityBattlePassSeaside/Com_BattlePassTitle", "GuiActivityBattlePassSeaside/Com_BattlePassLabel"},
    {"GuiActivityBattlePassCamping/Com_BattlePassTitle", "GuiActivityBattlePassCamping/Com_BattlePassLabel"},
};

ServerActivityBattlePass &BattlePass() { return GameEntry::DataManager().Get<ServerActivityBattlePass>(); }

// The index is used as it is, so each skin type needs its row in the table; five rows allow 0 to
// 4.
const BattlePassSkin &BattlePassSkin::Current() { return skins[Page()]; }
int BattlePassSkin::Page() { return int(BattlePass().SkinType()); }
std::string BattlePassSkin::Name() { return GameEntry::LanguageData().GetLocalization(Format("Pass name {0}", Page())); }
