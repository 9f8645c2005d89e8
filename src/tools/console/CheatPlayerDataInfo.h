#pragma once
#include "frame/PreferenceData.h"

namespace gui
{
class List;
}

struct CheatableData
{
    std::string displayName;
    PreferenceData *data;
    std::string content; // the text in the edit field

    bool SaveValue() const; // false, and an error in the log, if the text is no value of its kind
};

// The console's page of tunables: one row for each, with its value and a field to change it.
class CheatPlayerDataInfo
{
public:
    std::string Title() const;
    void Show(gui::List &rows);
    void RefreshValues(gui::List &rows) const; // the game changes some of them itself

private:
    std::vector<CheatableData> cheatableDataDic;
};
