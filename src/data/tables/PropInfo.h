/*
 * Ties an id and a type number to an icon text, stored as K, V1 and V2.
 */
#pragma once
#include <string>

// The icon of a prop.
struct PropInfo
{
    int id = 0;
    int type = 0;
    std::string icon;

    static void Columns(auto &&column)
    {
        column("id", &PropInfo::id);
        column("type", &PropInfo::type);
        column("icon", &PropInfo::icon);
    }
};
