/*
 * Log messages pass through Publish, which writes a line to the spdlog logger, calls the listeners
 * and adds warnings and errors to the watches. Both lists hold plain pointers that the objects
 * enter and remove themselves, under one mutex. SetFile adds a file to the terminal output and
 * installs the handlers for crashes, which write to that file directly, past the logger.
 */
#include "engine/base/Log.h"
#include "engine/base/LogListener.h"
#include <algorithm>
#include <csignal>
#include <cstring>
#include <execinfo.h>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <spdlog/sinks/basic_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>
#include <unistd.h>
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
    // The order must match that of Log::Level, whose value is the index.
    return std::array{spdlog::level::debug, spdlog::level::info, spdlog::level::warn, spdlog::level::err}[int(level)];
}

static void Publish(const Log::Message &message)
{
    const std::string line = message.caughtIn.empty() ? std::string(message.text) : Format("{0}: {1}", message.caughtIn, message.text);
    // The line is passed as an argument, so braces in it are not taken for placeholders.
    Logger().log(ToSpdlog(message.level), "{}", line);
    // Held while the handlers run, so no listener can disappear under its own call. A handler that
    // creates or destroys a Watch or Listener would therefore lock up.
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
        // An exception_ptr can only be examined by throwing it again, so it must not be null.
        // Publishing inside the catch keeps the text of what() alive.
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

// ---- sudden ends ----

static int crashFile = -1; // the log's, for signal handlers, which may not use the logger

static void WriteToCrashFile(std::string_view text) { (void)!write(crashFile, text.data(), text.size()); }

static void OnSignal(int signal)
{
    WriteToCrashFile("The game has crashed: ");
    WriteToCrashFile(sigdescr_np(signal));
    WriteToCrashFile(". The calls that led to it (c++filt makes them readable):\n");
    void *calls[64];
    backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), crashFile);
    // SA_RESETHAND has restored the default action. The signal is blocked while this handler runs,
    // so it ends the process on return.
    std::raise(signal); // now without this handler
}

static void OnTerminate()
{
    if(const std::exception_ptr error = std::current_exception())
        Log::Exception("nobody caught", error);
    // Raises SIGABRT, so OnSignal adds the calls after the exception's message.
    std::abort();
}

static void CatchCrashes(const std::string &path)
{
    // Opened without O_CREAT, so the logger must have created the file already. O_APPEND puts the
    // crash text behind the lines written so far.
    crashFile = open(path.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
    void *call = nullptr;
    backtrace(&call, 1); // loads what it needs, which a signal handler may not do
    std::set_terminate(OnTerminate);
    static char ownStack[1 << 16]; // the usual one may have overflowed
    const stack_t stack{.ss_sp = ownStack, .ss_flags = 0, .ss_size = sizeof ownStack};
    // Applies only to the calling thread; the others keep handling signals on their usual stack.
    sigaltstack(&stack, nullptr);
    struct sigaction action
    {
    };
    action.sa_handler = OnSignal;
    action.sa_flags = int(SA_ONSTACK | SA_RESETHAND);
    for(const int signal : {SIGABRT, SIGSEGV, SIGBUS, SIGFPE, SIGILL})
        sigaction(signal, &action, nullptr);
}

// Takes the place of the C library's function, which writes only to the terminal.
extern "C" void __assert_fail(const char *assertion, const char *file, unsigned line, const char *function) noexcept
{
    Log::Error("{0}:{1}: {2}: the assertion \"{3}\" has failed", file, line, function ? function : "", assertion);
    std::abort();
}

void Log::SetFile(const std::string &path)
{
    std::error_code none;
    // Must come before the new sink, which empties the file at this path. On a first run there is
    // nothing to rename, and the error is ignored.
    std::filesystem::rename(path, path + ".old", none);
    auto file = std::make_shared<spdlog::sinks::basic_file_sink_mt>(path, true);
    file->set_pattern("%Y-%m-%d %H:%M:%S.%e %L %v");
    Logger().sinks().front()->set_level(spdlog::level::warn);
    Logger().sinks().push_back(file);
    Logger().flush_on(spdlog::level::info); // the lines before a crash matter most
    CatchCrashes(path);
}

// Limits only what the logger writes; listeners and watches still receive lower levels as Publish
// describes.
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
    // Waits for a handler running on another thread, so none is called after this.
    const std::lock_guard lock(mutex);
    std::erase(listeners, this);
}
