#pragma once
#include <string>
#include <vector>

// Results of automatic runs of one level, and their line in the report.
class LevelTestData
{
public:
    void Add(float completion) { curLevelCompeletePercentList.push_back(completion); } // 1: won
    int Runs() const { return int(curLevelCompeletePercentList.size()); }
    int Passed() const;
    float PassRate() const; // in percent

    static std::string Head(int levelTable); // two lines
    std::string ToLine(int level, int mapDataIndex) const;

private:
    std::vector<float> curLevelCompeletePercentList;
};
