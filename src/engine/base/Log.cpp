#include "engine/base/Log.h"
#include "engine/base/LogListener.h"
#include <algorithm>
#include <mutex>
#include <spdlog/sinks/basic_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>
#include <vector>

static std::mutex mutex;
static std::vector<Log::Watch *> watches;
static std::vector<Log::Listener *> listeners;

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

static void Publish(const Log::Message &message)
{
    const std::string line = message.caughtIn.empty() ? std::string(message.text) : Format("{0}: {1}", message.caughtIn, message.text);
    Logger().log(ToSpdlog(message.level), "{}", line);
    const std::lock_guard lock(mutex);
    for(const Log::Listener *listener : listeners)
        listener->handler(message);
    if(message.level < Log::Level::Warning)
        return;
    for(Log::Watch *watch : watches)
    {
        ++(message.level == Log::Level::Error ? watch->errors : watch->warnings);
        watch->text += line + '\n';
    }
}

void Log::Write(Level level, const std::string &text) { Publish({level, text, {}}); }

void Log::Exception(std::string_view where, const std::exception_ptr &error)
{
    try
    {
        std::rethrow_exception(error);
    }
    catch(const std::exception &e)
    {
        Publish({Level::Error, e.what(), where});
    }
    catch(...)
    {
        Publish({Level::Error, "unknown error", where});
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

Log::Listener::Listener(std::function<void(const Message &)> handler) : handler(std::move(handler))
{
    const std::lock_guard lock(mutex);
    listeners.push_back(this);
}

Log::Listener::~Listener()
{
    const std::lock_guard lock(mutex);
    std::erase(listeners, this);
}
