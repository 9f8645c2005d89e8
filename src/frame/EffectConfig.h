#pragma once
#include "frame/PreferenceData.h"

// What developers may tune, most of it the motions of a level. Times are seconds, lengths units of the board, angles degrees.
namespace EffectConfig
{
inline FloatData RedTime{"RedTime", 0.5f, 0.01f};      // one fade of the last half minute's alarm
inline FloatData MoveScale{"MoveScale", 0.75f};        // of a good that starts for the tray
inline FloatData RemoveOffsetX{"RemoveOffsetX", 0.3f}; // where the stars of a hint appear
inline FloatData RemoveOffsetY{"RemoveOffsetY", 0.5f};
inline FloatData Angle1{"Angle1", 16};                        // by which the outer goods of a hint lean
inline FloatData DropDuration{"DropDuration", 0.22f, 0.01f};  // of a shelf that falls
inline FloatData RowInterval{"RowInterval", 0.1f};            // the opening: between rows of shelves,
inline FloatData ColumnInterval{"ColumnInterval", 0.025f};    // between the shelves of a row,
inline FloatData DropInterval{"DropInterval", 0.4f, 0.01f};   // of one shelf on its way down,
inline FloatData ShowBoxDelay{"ShowBoxDelay", 0.1f};          // from the last row to the boxes,
inline FloatData ShowGameStageDelay{"ShowGameStageDelay", 0}; // until the counters come
inline IntData LongestFailCount{"LongestFailCount", 0};       // levels lost in a row
inline IntData VictoryRateSwitch{"VictoryRateSwitch", 0};     // 1: the next one counts in place of the player's own rate
inline IntData VictoryRate{"VictoryRate", -1};                // percent
}
