#pragma once
#include "engine/base/Weak.h"
#include <string>
#include <vector>

struct ADController;

// The test groups that the server has put the player into. Variants of prices, tables and rules hang on them.
class ClassifyData : public Trackable
{
public:
    int N1 = 0; // bit 0 is group 1, bit 30 group 31

    // Of this run only
    bool IsLogin = false, IsLoad = false; // N1 came from the server, from the device
    int LevelDifficulty = 0;              // for analytics
    int AdControllerID = 1;               // rules for ads, by the campaign that brought the player

    void SubscribeEvents();
    void SaveToLocal() const;
    void SetN1(int groups);

    bool IsClassifyType(int groups) const { return (N1 & groups) == groups; }
    bool IsN(int group) const { return group >= 1 && group <= 31 && IsClassifyType(1 << (group - 1)); }
    bool IsPropBuyVariation() const; // props are sold in packs
    bool IsRefreshPriceVariation() const { return IsN(3); }
    bool IsResurrectionPriceVariation() const { return IsN(4); }
    bool IsNewDynamicDifficulty() const { return IsN(5); }
    bool IsNormalInterAdVariation() const { return IsN(13); }

    // The variant for the player: `classifys` names one group or two, `indexs` has a number for members and one for others, or four:
    // member of both, of the first, of the second, of none. 1, the base table, where the row does not say.
    int GetClassifyIndex(const std::vector<std::string> &classifys, const std::vector<int> &indexs) const;

    void CheckAdControllerId(const std::string &campaign);
    const ADController *GetADControllerInfo() const; // null: no rules

    void LogClassifyDataInfo() const;
    std::string GetNLogStr() const; // "1+0+4"

    static void Members(auto &&member) { member("N1", &ClassifyData::N1); }

private:
    void OnCheckAdGroup();
};
