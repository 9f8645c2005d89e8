/*
 * Builds the console's information pages as plain values: a function reads the current state once,
 * formats it as lines, and returns it with any buttons, whose lambdas run later. The lines are a
 * snapshot, so new values appear only when the page is built again. Details of memory, processor
 * and card ids come from Linux system files through one small reader, which answers "unknown" for
 * what it cannot find, so a page can still be shown on a machine that lacks them.
 */
#include "tools/console/InfoPages.h"
#include "data/tables/ToolTexts.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/graphics/Quality.h"
#include "frame/AssetBundleManager.h"
#include "frame/Device.h"
#include <fstream>
#include <malloc.h>
#include <sys/utsname.h>
#include <thread>

static constexpr const char *unknown = "unknown";

// The rest of the first line of a system file that starts with the key, without the colon and blanks before it.
static std::string ReadSystemFile(const std::string &path, std::string_view key = "")
{
    // A file that cannot be opened yields no lines, so it ends in "unknown" just like a missing
    // key.
    std::ifstream file(path);
    // The empty default key matches the first line, which suits files with a single value. For the
    // key "VmRSS", the line "VmRSS:   2048 kB" gives "2048 kB". If only blanks follow the key, the
    // search returns npos, and the minimum turns that into an empty string where substr would
    // throw.
    for(std::string line; std::getline(file, line);)
        if(line.starts_with(key))
            return line.substr(std::min(line.size(), line.find_first_not_of(" \t:", key.size())));
    return unknown;
}

static std::string Megabytes(const std::string &amount, long long unitsPerMegabyte)
{
    // The division drops the remainder: 2047 units at 1024 per megabyte show as 1MB.
    return amount == unknown ? unknown : Format("{0}MB", ToInteger(amount) / unitsPerMegabyte);
}

// There is no garbage collector: the second button returns the heap's free pages to the system.
InfoPage CheatMemoryInfo()
{
    return {"Memory Information",
            {"Resident: " + Megabytes(ReadSystemFile("/proc/self/status", "VmRSS"), 1024)},
            {{"卸载未使用的资源", [] { GameEntry::Resource().UnloadUnusedAssets(); }}, {"使用GC垃圾回收", [] { malloc_trim(0); }}}};
}

InfoPage CheatSystemInfo(const App &app)
{
    // Only the card that the system numbers 0 is looked up here. Its memory size is in bytes,
    // hence the divisor 1 << 20, while the files under /proc count in kB.
    const std::string card = "/sys/class/drm/card0/device/";
    const Window::Hardware hardware = app.window.Describe();
    // Zeroed first, so the names are empty strings if uname fails.
    utsname system{};
    uname(&system);
    return {"System Information",
            {Format("操作系统：{0} {1}", system.sysname, system.release),
             "系统内存：" + Megabytes(ReadSystemFile("/proc/meminfo", "MemTotal"), 1024),
             "处理器：" + ReadSystemFile("/proc/cpuinfo", "model name"), Format("处理器数量：{0}", std::thread::hardware_concurrency()),
             "显卡：" + hardware.renderer, "显卡类型：" + hardware.api,
             "显存：" + Megabytes(ReadSystemFile(card + "mem_info_vram_total"), 1 << 20), "显卡标识：" + ReadSystemFile(card + "device"),
             "显卡供应商：" + hardware.vendor, "显卡供应商标识码：" + ReadSystemFile(card + "vendor"),
             "设备模式：" + ReadSystemFile("/sys/class/dmi/id/product_name"), Format("设备名称：{0}", system.nodename), "设备类型：Desktop",
             "设备标识：" + GameEntry::Device().GetShownId()}, // the whole id is the key to the player's account
            {}};
}

InfoPage CheatScreenInfo(App &app)
{
    // The button's lambda refers to the App's window itself, not to this local name, so it works
    // after the return for as long as the App lives. It reads the mode when pressed, so each press
    // flips it.
    Window &window = app.window;
    const Window::Hardware hardware = window.Describe();
    return {"Screen Information",
            {Format("DPI：{0}", std::lround(hardware.dpi)),
             Format("分辨率：{0} x {1} @ {2}Hz", window.Width(), window.Height(), hardware.refreshRate)},
            {{"全屏", [&window] { window.SetFullScreen(!window.FullScreen()); }}}};
}

InfoPage CheatQualityInfo()
{
    // Both buttons keep this level by value. A page built at level 2 asks for 1 or 3 however often
    // it is pressed, so it has to be built again before the next step.
    const int level = Quality::Level();
    return {
        "Quality Information",
        {Format("图形质量：{0}{1}", Quality::names[level],
                level == 0                  ? English(" [最低]")
                : level == Quality::highest ? English(" [最高]")
                                            : "")},
        {{"降低一级图形质量", [level] { Quality::SetLevel(level - 1); }}, {"提升一级图形质量", [level] { Quality::SetLevel(level + 1); }}}};
}

InfoPage CheatEnvironmentInfo(App &app)
{
    // One version text serves both the project line and the engine line; __VERSION__ is the
    // compiler's own description of itself.
    const std::string version = GameEntry::Device().GetAppVersion();
    return {"Environment Information",
            {"项目名称：Corner Shop", "项目版本：" + version, Format("Engine版本：{0} (compiler {1})", version, __VERSION__),
             "公司名称：Corner Shop contributors"},
            {{"退出程序", [&app] { app.Close(); }}}};
}
