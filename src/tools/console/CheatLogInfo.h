#pragma once
#include "engine/base/LogListener.h"
#include <array>
#include <deque>
#include <mutex>
#include <set>

class WallClock;
namespace GuiConsole
{
class UI_CheatWindow;
}

enum class LogType
{
    Error,
    Assert, // a failed assertion ends the program, so none is ever listed
    Warning,
    Log,
    Exception
};

struct LogData
{
    std::string condition, stackTrace; // the trace is the place where an exception was caught
    LogType logType;
    std::string time;
};

// The console's log page. It keeps the latest messages, with anything that looks like a token masked, and counts all of them.
class CheatLogInfo
{
public:
    static constexpr std::size_t mostMessages = 500, longestMessage = 400; // characters

    explicit CheatLogInfo(const WallClock &clock);

    void AddLogCallback(std::string_view condition, std::string_view stackTrace, LogType logType); // from any thread
    int GetCount(LogType type) const;
    void Clear();

    void Bind(GuiConsole::UI_CheatWindow &window);
    void Draw(GuiConsole::UI_CheatWindow &window); // does nothing unless something has changed

private:
    const WallClock &clock;
    mutable std::mutex mutex; // guards the next three
    std::deque<LogData> logDatas;
    std::array<int, 5> logCountDic{};
    bool changed = true;

    std::set<LogType> displayLogs;
    bool showDetail = false, filterChanged = false;
    Log::Listener listener; // last, so that it stops first
};
