/*
 * Collects log messages from any thread and lists the chosen kinds in the console. The listener
 * hands each message to AddLogCallback, which masks and shortens it and stores it under the mutex.
 * Draw, called on the steps in which the log page is open, copies the matching messages under the
 * same mutex and builds the rows after releasing it. The flags changed and filterChanged tell Draw
 * whether there is anything new, so an idle log costs little.
 */
#include "tools/console/CheatLogInfo.h"
#include "engine/base/WallClock.h"
#include "ui/GuiConsole/UI_CheatLine.h"
#include "ui/GuiConsole/UI_CheatWindow.h"
#include <cstdio>

using namespace GuiConsole;

// In the order of LogType, whose values Bind uses as indices here.
static constexpr const char *logTypes[] = {"Error", "Assert", "Warning", "Log", "Exception"};

// The place of a catch is tested first, so a caught exception is listed as Exception whatever its
// level.
static LogType TypeOf(const Log::Message &message)
{
    return !message.caughtIn.empty()              ? LogType::Exception
           : message.level == Log::Level::Error   ? LogType::Error
           : message.level == Log::Level::Warning ? LogType::Warning
                                                  : LogType::Log;
}

static Color ChangeColor(LogType type)
{
    return type == LogType::Log ? Color{1, 1, 1, 1} : type == LogType::Warning ? Color{1, 0.92156863f, 0.015686275f, 1} : Color{1, 0, 0, 1};
}

// Masks the word after "token", and every long word with a digit in it. Nothing should log a secret; this is the safety net for
// screenshots.
static std::string MaskTokens(std::string_view text)
{
    constexpr std::size_t longWord = 32;
    // Takes an unsigned char because isalnum is undefined for negative values, which the bytes of
    // UTF-8 text can be as plain char.
    const auto isPart = [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '-' || c == '_'; };
    std::string masked;
    bool afterToken = false;
    for(auto at = text.begin(); at != text.end();)
    {
        const auto begin = std::find_if(at, text.end(), isPart), end = std::find_if_not(begin, text.end(), isPart);
        const std::string word(begin, end);
        // In \"token=abc1\" the second word is masked for the word before it, giving
        // \"token=***\". Elsewhere a word needs 32 characters and a digit, so long plain names
        // stay readable.
        const bool secret = afterToken || (word.size() >= longWord && word.find_first_of("0123456789") != word.npos);
        // What lies between the words is kept as it is. The word is empty when the text ends in
        // separators, and then no stars are added.
        masked.append(at, begin).append(secret && !word.empty() ? "***" : word);
        // An underscore is part of a word, so \"access_token\" counts as well. The flag covers
        // just the one word that follows.
        afterToken = ToLower(word).ends_with("token");
        at = end;
    }
    return masked;
}

static std::string LocalTime(const WallClock &clock)
{
    const long long utc = static_cast<long long>(clock.Utc());
    // Reduces the local time to the seconds of the day: 86390 with an offset of 3600 gives 89990,
    // then 3590, shown as 00:59:50.
    const int seconds = int((utc + clock.ZoneOffset(utc)) % 86400);
    char text[32];
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}

CheatLogInfo::CheatLogInfo(const WallClock &clock)
    : clock(clock), listener([this](const Log::Message &message) { AddLogCallback(message.text, message.caughtIn, TypeOf(message)); })
{
}

void CheatLogInfo::AddLogCallback(std::string_view condition, std::string_view stackTrace, LogType logType)
{
    // Masks before cutting, since a cut could leave a piece of a token too short to be recognised.
    // The cut counts characters, not bytes, so it splits no UTF-8 sequence. All this happens
    // before the lock to hold it briefly.
    LogData data{ToUtf8(ToCharacters(MaskTokens(condition)).substr(0, longestMessage)), MaskTokens(stackTrace), logType, LocalTime(clock)};
    const std::lock_guard lock(mutex);
    logDatas.push_back(std::move(data));
    if(logDatas.size() > mostMessages)
        logDatas.pop_front();
    // Dropping an old message does not lower its count: after 510 messages 500 are kept but 510
    // are counted, until Clear.
    ++logCountDic[int(logType)];
    changed = true;
}

int CheatLogInfo::GetCount(LogType type) const
{
    // The mutex is not recursive, so this must not be called by code that holds it. Draw releases
    // it before refreshing the toggles, which show these counts.
    const std::lock_guard lock(mutex);
    return logCountDic[int(type)];
}

void CheatLogInfo::Clear()
{
    const std::lock_guard lock(mutex);
    logDatas.clear();
    logCountDic = {};
    changed = true;
}

void CheatLogInfo::Bind(UI_CheatWindow &window)
{
    window.m_Clear.OnClick([this] { Clear(); });
    window.m_Details.OnClick([this] {
        showDetail = !showDetail;
        filterChanged = true;
    });
    window.m_Types.Show<UI_CheatButton>(int(std::size(logTypes)), [this](int index, UI_CheatButton &toggle) {
        const LogType type = LogType(index);
        toggle.SetSize({200, 64});
        toggle.m_title.SetWords(Format("{0}[{1}] ", logTypes[index], GetCount(type)));
        toggle.m_Chosen.SetVisible(displayLogs.contains(type));
        toggle.OnClick([this, type] {
            // erase returns how many it removed, so a type that was not chosen gives 0 and is
            // added instead.
            if(!displayLogs.erase(type))
                displayLogs.insert(type);
            filterChanged = true;
        });
    });
}

void CheatLogInfo::Draw(UI_CheatWindow &window)
{
    std::vector<LogData> listed;
    {
        const std::lock_guard lock(mutex); // released before drawing, which may log
        if(!changed && !filterChanged)
            return;
        // Reset under the lock together with the copy. A message that arrives afterwards sets
        // changed again and is drawn next time.
        changed = filterChanged = false;
        std::copy_if(logDatas.begin(), logDatas.end(), std::back_inserter(listed),
                     [this](const LogData &data) { return displayLogs.contains(data.logType); });
    }
    window.m_Details.m_Chosen.SetVisible(showDetail);
    window.m_Types.Refresh();
    // No kind is chosen at the start, so the page first shows this hint.
    if(displayLogs.empty())
        return window.m_Log.Show<UI_CheatLine>(1, [](int, UI_CheatLine &row) {
            row.m_Text.SetWords("Choose the kinds of messages to list");
            row.m_Text.SetColor(ChangeColor(LogType::Warning));
        });
    const int count = int(listed.size());
    // Has to be asked before Show replaces the rows. The list then follows new messages only if
    // the reader was at its end, and otherwise does not jump there.
    const bool follow = window.m_Log.AtEnd();
    window.m_Log.Show<UI_CheatLine>(count, [this, listed = std::move(listed)](int index, UI_CheatLine &row) {
        const LogData &data = listed[index];
        const bool detail = showDetail && !data.stackTrace.empty();
        row.m_Text.SetWords(Format(detail ? "{0} [{1}] stackTrace: [{2}] " : "{0} [{1}] ", data.time, data.condition, data.stackTrace));
        row.m_Text.SetColor(ChangeColor(data.logType));
        // The height depends on the wrapped text and so is measured after the words are set.
        row.m_Text.SetHeight(row.m_Text.TextSize().y + 14);
        row.SetHeight(row.m_Text.Height());
    });
    if(follow && count)
        window.m_Log.ScrollToRow(count - 1);
}
