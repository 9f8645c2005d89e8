#include "engine/base/Log.h"
#include <algorithm>
#include <mutex>
#include <spdlog/sinks/basic_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>
#include <vector>

static std::mutex mutex;
static std::vector<Log::Watch *> watches;

static spdlog::logger &Logger()
{
    static const auto logger = [] {
        auto made = std::make_shared<spdlog::logger>("game", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
        made->set_pattern("%H:%M:%S.%e %^%L%$ %v");
        made->flush_on(spdlog::level::warn);
        return made;
    }();
    return *logger;
}

static spdlog::level::level_enum ToSpdlog(Log::Level level)
{
    return std::array{spdlog::level::debug, spdlog::level::info, spdlog::level::warn, spdlog::level::err}[int(level)];
}

void Log::Write(Level level, const std::string &text)
{
    Logger().log(ToSpdlog(level), "{}", text);
    if(level < Level::Warning)
        return;
    const std::lock_guard lock(mutex);
    for(Watch *watch : watches)
    {
        ++(level == Level::Error ? watch->errors : watch->warnings);
        watch->text += text + '\n';
    }
}

void Log::Exception(std::string_view where, const std::exception_ptr &error)
{
    try
    {
        std::rethrow_exception(error);
    }
    catch(const std::exception &e)
    {
        Error("{0}: {1}", where, e.what());
    }
    catch(...)
    {
        Error("{0}: unknown error", where);
    }
}

void Log::SetFile(const std::string &path)
{
    auto file = std::make_shared<spdlog::sinks::basic_file_sink_mt>(path, true);
    file->set_pattern("%Y-%m-%d %H:%M:%S.%e %L %v");
    Logger().sinks().front()->set_level(spdlog::level::warn);
    Logger().sinks().push_back(file);
}

void Log::SetLevel(Level atLeast) { Logger().set_level(ToSpdlog(atLeast)); }

Log::Watch::Watch()
{
    const std::lock_guard lock(mutex);
    watches.push_back(this);
}

Log::Watch::~Watch()
{
    const std::lock_guard lock(mutex);
    std::erase(watches, this);
}
