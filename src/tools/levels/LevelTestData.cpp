/*
 * Condenses the completion of all runs of a level into one comma-separated line with counts, the
 * pass rate and two averages, the second without the runs that were won.
 */
#include "tools/levels/LevelTestData.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <charconv>
#include <numeric>

// The comparison is exact: a run with 0.999 counts as failed.
int LevelTestData::Passed() const { return int(std::count(curLevelCompeletePercentList.begin(), curLevelCompeletePercentList.end(), 1.f)); }

float LevelTestData::PassRate() const { return Runs() ? float(Passed()) * 100 / Runs() : 0; }

std::string LevelTestData::Head(int levelTable)
{
    return Format("关卡表：LevelInfo{0}\n关卡编号,关卡文件,测试次数,通过次数,通关率,平均完成进度,仅失败时的平均完成进度\n", levelTable);
}

static float Mean(const std::vector<float> &values)
{
    return values.empty() ? 0 : std::accumulate(values.begin(), values.end(), 0.f) / values.size();
}

// to_chars ignores the locale, so a decimal comma cannot split a column.
static std::string Percent(float value)
{
    char text[32];
    return std::string(text, std::to_chars(text, std::end(text), value, std::chars_format::fixed, 2).ptr) + "%";
}

std::string LevelTestData::ToLine(int level, int mapDataIndex) const
{
    // If every run was won, this list is empty and its average is shown as 0.00%.
    std::vector<float> failed = curLevelCompeletePercentList;
    std::erase(failed, 1.f);
    return Format("{0},{1},{2},{3},{4},{5},{6}\n", level, mapDataIndex, Runs(), Passed(), Percent(PassRate()),
                  Percent(Mean(curLevelCompeletePercentList) * 100), Percent(Mean(failed) * 100));
}
