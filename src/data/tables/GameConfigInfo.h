/*
 * Pairs a text with a whole number; a stored table keeps id, FieldName and LevelNum as K, V1 and
 * V2.
 */
#pragma once
#include <string>

// A named number for GameConfigData.
struct GameConfigInfo
{
    int id = 0;
    std::string FieldName;
    int LevelNum = 0;

    static void Columns(auto &&column)
    {
        column("id", &GameConfigInfo::id);
        column("FieldName", &GameConfigInfo::FieldName);
        column("LevelNum", &GameConfigInfo::LevelNum);
    }
};
