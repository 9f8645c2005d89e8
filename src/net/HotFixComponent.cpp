/*
 * Brings tables and bundles up to date from the server, with the packaged copies as the fallback.
 * Each update requests a sealed list, sorts out what is unsuitable, gets the files through Fetch,
 * which checks size and hash, and stores them in the player's folder. Small text files there
 * record what is installed or refused, and installed files are hashed again before their entry
 * counts. Tables are exchanged as a whole folder, bundles one by one. The server's time must be
 * known first: UpdateTables asks for it, while UpdateBundles gives up without it.
 */
#include "net/HotFixComponent.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "frame/Device.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameResConfig.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/SameParts.h"
#include "net/UserInfo.h"
#include "net/protocol/ServerKey.h"
#include "net/protocol/UpdateArchive.h"
#include <filesystem>
#include <nlohmann/json.hpp>

using nlohmann::json;
namespace fs = std::filesystem;

// The time request is part of UpdateTables, so it may use up 5 of the 15 seconds and leaves 10 for
// the list and the archive.
static constexpr double timeTimeout = 5, tableTimeout = 15, bundleTimeout = 20, fileTimeout = 600; // seconds
// 32 MiB, 256 MiB and 1 MiB. Sizes from a list are compared with these before a download starts.
static constexpr std::size_t largestArchive = 32 << 20, largestBundle = 256 << 20, largestList = 1 << 20;

HotFixComponent::HotFixComponent(NetManager &net, std::string folder, std::string appResPath)
    : AppResPath(std::move(appResPath)), net(net), folder(std::move(folder))
{
}

// Gives "" for a file that cannot be read, so callers cannot tell a missing file from an empty
// one.
static std::string ReadText(const std::string &path)
{
    Bytes bytes;
    return ReadFile(path, bytes) ? std::string(bytes.begin(), bytes.end()) : "";
}

std::optional<std::string> HotFixComponent::LoadHotFixRes(const std::string &name) const
{
    Bytes bytes;
    // The name is checked before it becomes part of a path, and the disk is read only if both
    // earlier tests pass. An empty result tells the caller to use the packaged copy.
    if(!net.HotfixSwitch || !IsPlainFileName(name) || !ReadFile(folder + "/HotFix/" + name + ".txt", bytes))
    {
        Log::Debug("read file in package:{0}", name);
        return std::nullopt;
    }
    Log::Info("read file in hotfix:{0}", name);
    return std::string(bytes.begin(), bytes.end());
}

void HotFixComponent::DropOtherVersions() const
{
    // The time of the latest packaged file is for developers, who do not raise the version with every change.
    std::error_code error;
    // Stays at this value if the folder is missing or empty, so the mark is still the same at each
    // start.
    fs::file_time_type latest = fs::file_time_type::min();
    for(const auto &file : fs::directory_iterator(AppResPath, error))
        latest = std::max(latest, file.last_write_time(error));
    const std::string mark = folder + "/app.txt",
                      app = Format("{0} {1}", GameEntry::Device().GetAppVersion(), latest.time_since_epoch().count());
    // The mark joins the app's version and the latest file time, so a change of either one drops
    // the downloads.
    if(ReadText(mark) == app)
        return;
    // The refusals go too, because a bundle that did not fit the earlier version may fit this one.
    for(const char *name : {"HotFix", "HotFix.old", "ver.txt", "HotFixRes", "res.txt", "refused.txt"})
        fs::remove_all(fs::path(folder) / name, error);
    // Written last: if the deletion is interrupted, the old mark remains and the next start
    // repeats it.
    WriteFile(mark, app.data(), app.size());
}

// ---- the server's lists ----

static json Parse(const HttpReply &reply, const ServerKey &key)
{
    // A failed request or a reply that the key does not open ends as a discarded JSON value, not
    // as an exception. Calling at() on that value throws a json::exception, which both callers
    // catch.
    const auto text = reply.status == 200 ? key.Open(reply.body) : std::nullopt;
    return json::parse(text.value_or(""), nullptr, false);
}

// The list comes sealed, so a file that matches its hash comes from the server.
Task<std::optional<std::string>> HotFixComponent::Fetch(File file)
{
    const std::map<std::string, std::string> query{{"name", file.name}};
    // The announced size is also the limit of the reply, so a longer one is broken off during the
    // transfer.
    HttpReply reply = co_await net.GetSigned("/hotfix/file", query, file.size, fileTimeout);
    // The size is compared first, so a body of the wrong length is not hashed.
    if(reply.status == 200 && reply.body.size() == file.size && Sha256(reply.body) == file.hash)
        co_return std::move(reply.body);
    Log::Warning("Update: {0} did not arrive as it should", file.name);
    co_return std::nullopt;
}

// ---- tables and levels ----

Task<> HotFixComponent::StartHotFixTable()
{
    if(net.HotfixSwitch)
        co_await Within(tableTimeout, UpdateTables());
}

// Of all installed tables with their names.
static std::string HashOf(const fs::path &tables)
{
    std::error_code error;
    // A directory lists its files in no fixed order. The map sorts them by name, so the same files
    // give the same hash.
    std::map<std::string, std::string> hashes;
    for(const auto &file : fs::directory_iterator(tables, error))
        hashes[file.path().filename()] = Sha256(ReadText(file.path()));
    std::string all;
    for(const auto &[name, hash] : hashes)
        all += name + " " + hash + "\n";
    return Sha256(all);
}

// "" if there are none or if they were damaged on the disk, so that they are downloaded again.
std::string HotFixComponent::InstalledVersion() const
{
    // With "7 abc" in the file the result is "7", but only while the folder's hash is still "abc".
    const std::vector<std::string> words = Split(ReadText(folder + "/ver.txt"), ' ');
    return words.size() == 2 && words[1] == HashOf(folder + "/HotFix") ? words[0] : "";
}

// Asks for the time, the list and the archive in turn. A step that fails ends the update and
// leaves the installed tables in place.
Task<> HotFixComponent::UpdateTables()
{
    // The result is kept for LoginIEnumrator, which then skips its own wait for the time, so the
    // player does not wait twice for a silent server.
    net.HasWaitedInVain = !co_await Within(timeTimeout, net.SyncTime());
    if(net.User().ServerTime() == 0)
        co_return;
    const std::map<std::string, std::string> query{{"app", GameEntry::Device().GetAppVersion()}, {"version", InstalledVersion()}};
    const HttpReply reply = co_await net.GetSigned("/hotfix/tables", query, largestList);
    if(reply.status != 200)
        co_return;
    const json offer = Parse(reply, *net.Key());
    File file;
    long long number = 0;
    try
    {
        // An empty offer changes nothing, unlike version 0, which withdraws the tables.
        if(offer.empty())
            co_return;
        number = offer.at("version");
        // Tested before the other fields are read, because an offer without tables need not have a
        // name, hash or size, and at() would throw.
        if(number == 0)
            co_return DropTables();
        file = {offer.at("name"), offer.at("sha256"), offer.at("size")};
    }
    catch(const json::exception &problem)
    {
        Log::Warning("Update of the tables: {0}", problem.what());
        co_return;
    }
    // Fetch uses this size as its download limit, so it has to be checked before the call.
    if(file.size > largestArchive)
        co_return;
    const std::optional<std::string> archive = co_await Fetch(file);
    if(archive)
        InstallTables(*archive, number);
}

// The server offers no tables any more, so the packaged ones are used again.
void HotFixComponent::DropTables() const
{
    const fs::path tables = folder + "/HotFix", old = folder + "/HotFix.old";
    std::error_code error;
    if(!fs::exists(tables, error))
        return;
    // Clears what an interrupted run has left: a folder cannot be renamed to one that still has
    // files in it.
    fs::remove_all(old, error);
    fs::rename(tables, old, error); // all in one step
    fs::remove_all(old, error);
    fs::remove(folder + "/ver.txt", error);
    Log::Info("Tables are the packaged ones again");
}

// "ver.txt" holds the version of the tables in the folder and their hash. It is deleted first and written last, so an interrupted update is
// repeated. The folder changes in one step, so the game never reads tables of two versions.
void HotFixComponent::InstallTables(const std::string &archive, long long number) const
{
    const fs::path tables = folder + "/HotFix", fresh = folder + "/HotFix.new", old = folder + "/HotFix.old", version = folder + "/ver.txt";
    try
    {
        fs::remove_all(fresh);
        fs::remove_all(old);
        fs::create_directories(fresh);
        // Everything is unpacked next to the tables in use, so a write that fails here leaves them
        // and "ver.txt" untouched.
        for(const auto &[name, text] : ReadUpdateArchive(archive))
            if(!WriteFile(fresh / (name + ".txt"), text.data(), text.size()))
                throw std::runtime_error("cannot write " + name);
        // From here until the new "ver.txt" is written, InstalledVersion returns "". If the game
        // ends between the two renames there is no "HotFix" folder, and the packaged tables serve
        // until the next update.
        fs::remove(version);
        if(fs::exists(tables))
            fs::rename(tables, old);
        fs::rename(fresh, tables);
        // Hashed after the rename from the files on the disk, in the same way as InstalledVersion
        // does it later.
        const std::string text = Format("{0} {1}", number, HashOf(tables));
        WriteFile(version, text.data(), text.size());
        fs::remove_all(old);
        Log::Info("Tables are updated to {0}", number);
    }
    catch(const std::exception &problem)
    {
        Log::Warning("Update of the tables: {0}", problem.what());
        std::error_code error;
        // The overload with an error code does not throw, so a second failure cannot leave the
        // handler as an exception.
        fs::remove_all(fresh, error);
    }
}

// ---- bundles ----

static constexpr std::string_view ending = ".bundle";
// The hash lists and maps use the bare name, the disk and the server the full one: "forest"
// becomes "forest.bundle".
static std::string FileName(const std::string &bundle) { return bundle + std::string(ending); }

// One "name hash" a line.
HotFixComponent::Hashes HotFixComponent::ReadHashes(const char *list) const
{
    Hashes hashes;
    // Lines without exactly two words are skipped, including the empty rest after the last line
    // break. If a name occurs twice, the later line counts.
    for(const std::string &line : Split(ReadText(folder + "/" + list), '\n'))
        if(const auto words = Split(line, ' '); words.size() == 2 && IsPlainFileName(words[0]))
            hashes[words[0]] = words[1];
    return hashes;
}

void HotFixComponent::WriteHashes(const char *list, const Hashes &hashes) const
{
    // The list is written as a whole each time, in the form that ReadHashes expects.
    std::string text;
    for(const auto &[name, hash] : hashes)
        text += name + " " + hash + "\n";
    WriteFile(folder + "/" + list, text.data(), text.size());
}

bool HotFixComponent::IsPackaged(const File &file) const
{
    const std::string path = AppResPath + "/" + FileName(file.name);
    std::error_code error;
    // The size is compared first, so a packaged file of another size is not read and hashed. A
    // missing file sets the error and counts as not packaged.
    return fs::file_size(path, error) == file.size && !error && Sha256(ReadText(path)) == file.hash;
}

bool HotFixComponent::IsUsable(const std::string &fileName, const std::string &bytes) const
{
    const auto newer = Bundle::Read(Bytes(bytes.begin(), bytes.end()), fileName);
    const std::string path = AppResPath + "/" + fileName;
    // Without a packaged bundle to compare with, any bundle that can be read passes.
    const auto packaged = newer && fs::exists(path) ? Bundle::Load(path) : nullptr;
    const bool fits = newer && (!packaged || HasSameParts(*packaged, *newer));
    // Only a bundle that can be read but has other parts is reported here. An unreadable one is
    // turned down as well, without this message.
    if(newer && !fits)
        Log::Error("Update: {0} was made for another version of the game", fileName);
    return fits;
}

Task<> HotFixComponent::StartResHotFix()
{
    Progress = 0;
    if(net.HotfixSwitch)
        co_await UpdateBundles();
    // Set on every path, also if the switch is off or the update gave up, so the loading screen
    // does not wait for ever.
    Progress = 101;
}

// Runs beside the download of changed bundles. After 20 seconds it reports 100, so the loading
// screen can go on while the download continues. The pointer must stay valid until then.
static Task<> Pass(float *progress)
{
    co_await RealSeconds(bundleTimeout);
    *progress = 100;
}

// Divides the offered bundles into missing and changed ones. A list that cannot be read gives
// nullopt, not an empty result: UpdateBundles would take an empty one as an offer of nothing and
// delete all downloads.
std::optional<HotFixComponent::Updates> HotFixComponent::ChooseUpdates(const HttpReply &offer) const
{
    const json list = Parse(offer, *net.Key());
    Updates updates;
    try
    {
        for(const json &item : list.at("bundles"))
        {
            File file{item.at("name"), item.at("sha256"), item.at("size")};
            if(!file.name.ends_with(ending))
                continue;
            // "forest.bundle" has 13 characters and the ending 7, so the 6 of "forest" remain.
            file.name.resize(file.name.size() - ending.size());
            const auto isIn = [&file](const Hashes &hashes) {
                const auto known = hashes.find(file.name);
                return known != hashes.end() && known->second == file.hash;
            };
            // These bundles do not get into `offered`, so UpdateBundles also deletes an earlier
            // download of the same name and the packaged copy is used.
            if(!IsPlainFileName(file.name) || file.size > largestBundle || isIn(refused) || IsPackaged(file))
                continue;
            updates.offered.insert(FileName(file.name));
            // Already there with the same hash: it stays in `offered`, which keeps the file, but
            // is not requested again.
            if(isIn(downloaded))
                continue;
            const bool isKnown = downloaded.contains(file.name) || fs::exists(AppResPath + "/" + FileName(file.name));
            (isKnown ? updates.changed : updates.missing).push_back(file);
        }
    }
    catch(const json::exception &problem)
    {
        Log::Warning("Update of the bundles: {0}", problem.what());
        return std::nullopt;
    }
    return updates;
}

// Serves both for bundles that are no longer offered and for those that do not fit. It may be
// called for a file that was never stored; then only the list is written again.
void HotFixComponent::DropDownload(const std::string &fileName)
{
    std::error_code error;
    if(fs::remove(DownloadFolder() + "/" + fileName, error))
        Log::Info("Update: {0} is the packaged one again", fileName);
    downloaded.erase(fileName.substr(0, fileName.rfind('.')));
    WriteHashes("res.txt", downloaded);
}

Task<> HotFixComponent::UpdateBundles()
{
    // Both lists must be loaded before ChooseUpdates, which compares the offer with them.
    refused = ReadHashes("refused.txt");
    downloaded = ReadHashes("res.txt");
    // Forgets downloads that are missing or damaged on the disk, so they are requested again if
    // the server still offers them.
    std::erase_if(downloaded,
                  [this](const auto &entry) { return Sha256(ReadText(DownloadFolder() + "/" + FileName(entry.first))) != entry.second; });
    Progress = 20;
    if(net.User().ServerTime() == 0) // it did not answer before
        co_return;
    const HttpReply reply = co_await net.GetSigned("/hotfix/bundles", {}, largestList);
    Progress = 50;
    if(reply.status != 200)
        co_return;
    const std::optional<Updates> updates = ChooseUpdates(reply);
    if(!updates)
        co_return;
    std::error_code none;
    // With the error code, a folder that does not exist yet simply gives no files.
    for(const auto &file : fs::directory_iterator(DownloadFolder(), none)) // also those that "res.txt" does not know
        if(const std::string name = file.path().filename(); !updates->offered.contains(name))
            DropDownload(name);

    // Parts of the game stay closed until these are there. The player sees that something is loading and can continue without it.
    if(!updates->missing.empty())
    {
        Task<> downloading = Download(updates->missing, 50, 80);
        UIManager &ui = GameEntry::UIManager();
        ui.OpenUI(UISortingOrder::WaitNetUI_UIView);
        // Ends when the download is done or when the waiting window has been closed.
        while(!downloading.Done() && ui.GetShowingUI(UISortingOrder::WaitNetUI_UIView))
            co_await NextFrame();
        ui.CloseUI(UISortingOrder::WaitNetUI_UIView);
        // If the player did not wait, the rest of the download goes on in the Scope, side by side
        // with the changed bundles below.
        routines.Run(std::move(downloading));
    }
    Progress = 80;
    // Not awaited, so that it counts while the download runs. From and to are both 80 below, so
    // the progress stands still until the timer or the end of the update moves it.
    const Task<> timer = Pass(&Progress);
    co_await Download(updates->changed, 80, 80);
}

// Takes the list by value, because the routine can outlive the caller's vector once it has been
// handed to the Scope.
Task<> HotFixComponent::Download(std::vector<File> files, float from, float to)
{
    std::error_code error;
    fs::create_directories(DownloadFolder(), error);
    for(std::size_t i = 0; i < files.size(); ++i)
    {
        File request = files[i];
        request.name = FileName(request.name);
        // A file that did not arrive changes neither list, so the next update tries it again.
        const std::optional<std::string> bytes = co_await Fetch(request);
        if(bytes && !IsUsable(request.name, *bytes))
        {
            // The refusal is tied to the hash: this file is not requested again, but a corrected
            // one under the same name is.
            refused[files[i].name] = files[i].hash;
            WriteHashes("refused.txt", refused);
            DropDownload(request.name);
        }
        else if(bytes && WriteFile(DownloadFolder() + "/" + request.name, bytes->data(), bytes->size()))
        {
            // Recorded only after the file is written. If the game ends in between, the hash does
            // not match the file and the bundle is downloaded again.
            downloaded[files[i].name] = files[i].hash;
            WriteHashes("res.txt", downloaded);
            if(const auto bundle = GameResConfig::FindBundle(files[i].name))
                GameEntry::Event().Fire(HotfixSingleResCompleteEventArg{*bundle});
        }
        // With 50 to 80 and three files, the second one gives 50 + 30 * 2 / 3 = 70. The maximum
        // keeps the value from falling when two downloads overlap or the timer has already set
        // 100.
        Progress = std::max(Progress, from + (to - from) * float(i + 1) / float(files.size()));
    }
}
