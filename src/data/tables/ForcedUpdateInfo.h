/*
 * Describes a row with an id, two whole numbers and a text, which are stored as K and V1 to V3.
 */
#pragma once
#include <string>

// Whether players must or may update, and where.
struct ForcedUpdateInfo
{
    int id = 0;
    // These are Int columns, so their cells must hold numbers; true and false are refused.
    int ForcedUpdatePop = 0, ForcedUpdateBtn = 0;
    std::string ForcedUpdateURL{};

    static void Columns(auto &&column)
    {
        column("id", &ForcedUpdateInfo::id);
        column("ForcedUpdatePop", &ForcedUpdateInfo::ForcedUpdatePop);
        column("ForcedUpdateBtn", &ForcedUpdateInfo::ForcedUpdateBtn);
        column("ForcedUpdateURL", &ForcedUpdateInfo::ForcedUpdateURL);
    }
};
