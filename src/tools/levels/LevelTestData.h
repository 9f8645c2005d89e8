#pragma once
#include <string>
#include <vector>

// What automatic runs of one level showed, and its line in the report.
class LevelTestData
{
public:
    void Add(float completion) { curLevelCompeletePercentList.push_back(completion); } // 1: won
    int Runs() const { return int(curLevelCompeletePercentList.size()); }
    int Passed() const;
    float PassRate() const; // percent

    static std::string Head(int levelTable); // two lines
    std::string ToLine(int level, int mapDataIndex) const;

private:
    std::vector<float> curLevelCompeletePercentList;
};
