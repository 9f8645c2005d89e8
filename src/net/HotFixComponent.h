#pragma once
#include "frame/GameEntry.h"
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

class NetManager;
struct HttpReply;

// Downloads the tables, levels and bundles that the server offers, checks them and stores them where the game looks first. The packaged
// copies are used again for what is invalid or no longer offered. Does nothing while NetManager::HotfixSwitch is off.
class HotFixComponent
{
public:
    HotFixComponent(NetManager &net, std::string folder, std::string appResPath); // the player's data, the packaged bundles

    const std::string AppResPath;
    float Progress = 0; // percent of StartResHotFix; 100 or more: the loading screen need not wait for it

    // Deletes what was downloaded for another version of the game: the packaged files of this one may be newer. Call it before the first
    // file is read.
    void DropOtherVersions() const;

    Task<> StartHotFixTable();
    Task<> StartResHotFix();

    std::optional<std::string> LoadHotFixRes(const std::string &name) const; // the newer copy of a table or level
    std::string DownloadFolder() const { return folder + "/HotFixRes"; }

    // Reserved: nothing in the game calls this.
    bool ContainRes(const std::string &name) const { return downloaded.contains(name); }

private:
    struct File
    {
        std::string name, hash;
        std::size_t size = 0;
    };
    Task<> UpdateTables();
    std::string InstalledVersion() const;
    void InstallTables(const std::string &archive, long long number) const;
    void DropTables() const;
    Task<> UpdateBundles();
    struct Updates
    {
        std::vector<File> missing, changed; // bundles that the game lacks, and other ones of those that it has
        std::set<std::string> offered;      // names of the files that take the place of packaged ones, downloaded or not
    };
    std::optional<Updates> ChooseUpdates(const HttpReply &offer) const;
    void DropDownload(const std::string &fileName);
    Task<> Download(std::vector<File> files, float from, float to);
    Task<std::optional<std::string>> Fetch(File file);
    using Hashes = std::map<std::string, std::string>; // by the bundle's name
    Hashes ReadHashes(const char *list) const;
    void WriteHashes(const char *list, const Hashes &hashes) const;
    bool IsPackaged(const File &file) const;
    bool IsUsable(const std::string &fileName, const std::string &bytes) const;

    NetManager &net;
    const std::string folder;
    Hashes downloaded, refused; // refused bundles do not fit this version of the game, so they are not requested again
    Scope routines;
    GameEntry::Registered<HotFixComponent> registered{*this};
};
