#pragma once
#include "frame/PreferenceData.h"

// Values that developers tune in the debug console while the game runs. Times are in seconds, lengths in board units, angles in degrees.
// Each is written {key, default, minimum, maximum}.
namespace EffectConfig
{
inline FloatData RedTime{"RedTime", 0.5f, 0.01f, 60};      // one fade of the low-time warning
inline FloatData MoveScale{"MoveScale", 0.75f, 0.01f, 10}; // scale of a good as it starts its flight to the tray

// The hint
inline FloatData RemoveOffsetX{"RemoveOffsetX", 0.3f, -100, 100}; // offset of its stars
inline FloatData RemoveOffsetY{"RemoveOffsetY", 0.5f, -100, 100};
inline FloatData Angle1{"Angle1", 16, -360, 360}; // tilt of the two outer goods

// No effect reads these at present.
inline FloatData Angle2{"Angle2", 8, -360, 360};
inline FloatData Angle3{"Angle3", 6, -360, 360};
inline BoolData OpenBottom{"OpenBottom", true};
inline FloatData SpineClip6Timescale{"SpineClip6Timescale", 1, 0.01f, 100};
inline FloatData SpineClip6Scale{"SpineClip6Scale", 2, 0.01f, 100};
inline FloatData SpineClip6Width{"SpineClip6Width", 7, 0, 100};

// A falling shelf
inline FloatData Damping{"Damping", 0.28f, 0, 1}; // rebound factor of a drop that asks for a rebound
inline FloatData DropDuration{"DropDuration", 0.22f, 0.01f, 10};

// The opening of a level
inline FloatData RowInterval{"RowInterval", 0.1f, 0, 10};            // between two rows of shelves
inline FloatData ColumnInterval{"ColumnInterval", 0.025f, 0, 10};    // between the shelves of a row
inline FloatData DropInterval{"DropInterval", 0.4f, 0.01f, 10};      // one shelf's way down
inline FloatData ShowBoxDelay{"ShowBoxDelay", 0.1f, 0, 10};          // from the last row to the boxes
inline FloatData ShowGameStageDelay{"ShowGameStageDelay", 0, 0, 10}; // until the HUD shows

// The rings of the shuffle. The minimums leave every ring at least one place.
inline IntData RemapMaxCircleCount{"RemapMaxCircleCount", 3, 1, 100};   // ring sizes before they repeat
inline FloatData RemapPerAreaCount{"RemapPerAreaCount", 3, 0.32f, 100}; // ring k has (2k + 1) * pi times this many places
inline FloatData RemapRadiusInterval{"RemapRadiusInterval", 4, 0, 100};
inline FloatData RemapGoodsScale{"RemapGoodsScale", 0.6f, 0.01f, 10};
inline FloatData RemapGoodsOffsetX{"RemapGoodsOffsetX", -1.6f, -100, 100}; // of the centre, from the middle of the map
inline FloatData RemapGoodsOffsetY{"RemapGoodsOffsetY", 2, -100, 100};

// The dynamic difficulty
inline IntData LongestFailCount{"LongestFailCount", 0, 0, 1'000'000}; // levels lost in a row
inline IntData VictoryRateSwitch{"VictoryRateSwitch", 0};             // 1: VictoryRate replaces the player's win rate
inline IntData VictoryRate{"VictoryRate", -1, -1, 100};               // percent; -1: too few levels played

const CheatableGroup &Cheatable(); // all of the above, with the names that the console shows
}
