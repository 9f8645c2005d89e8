#pragma once
#include "engine/base/Weak.h"
#include <string>
#include <vector>

struct ADController;

// The test groups that the server assigned to the player. They select variants of prices, tables and rules.
class ClassifyData : public Trackable
{
public:
    int N1 = 0; // bit 0 is group 1, bit 30 group 31

    // Stored, but reset at every start
    bool IsLogin = false, IsLoad = false; // N1 came from the server; N1 was read from the save
    int LevelDifficulty = 0;              // for analytics
    int AdControllerID = 1;               // the ADController row of the player's campaign

    void Init(); // after loading: resets the values of the last run and subscribes to events
    void SaveToLocal() const;
    void SetN1(int groups);
    void SetDiff(int difficulty);
    void SetLogin(bool login) { IsLogin = login; }
    void SetLoad(bool load) { IsLoad = load; }
    void SetAdControllerID(int id);

    bool IsClassifyType(int groups) const { return (N1 & groups) == groups; }
    bool IsN(int group) const { return group >= 1 && group <= 31 && IsClassifyType(1 << (group - 1)); }
    bool IsPropBuyVariation() const; // props are sold in packs
    bool IsRefreshPriceVariation() const { return IsN(3); }
    bool IsResurrectionPriceVariation() const { return IsN(4); }
    bool IsNewDynamicDifficulty() const { return IsN(5); }
    bool IsNormalInterAdVariation() const { return IsN(13); }

    // Picks the player's variant. With one group in `classifys`, `indexs` is {member, non-member}; with two it is {both, first only, second
    // only, neither}. Returns 1, the base table, if the row is incomplete.
    int GetClassifyIndex(const std::vector<std::string> &classifys, const std::vector<int> &indexs) const;

    void CheckAdControllerId(const std::string &campaign);
    const ADController *GetADControllerInfo() const; // null: no rules

    void LogClassifyDataInfo() const;
    std::string GetNLogStr() const; // "1+0+4"

    static void Members(auto &&member)
    {
        member("IsLogin", &ClassifyData::IsLogin);
        member("IsLoad", &ClassifyData::IsLoad);
        member("N1", &ClassifyData::N1);
        member("LevelDifficulty", &ClassifyData::LevelDifficulty);
        member("AdControllerID", &ClassifyData::AdControllerID);
    }

private:
    void OnCheckAdGroup();
};
