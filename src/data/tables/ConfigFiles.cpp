/*
 * Looks up a file first among the updated copies and then in a packed bundle, decrypts it and
 * hands the text to the caller. Bundles are opened on first use and kept per folder.
 */
#include "data/tables/ConfigFiles.h"
#include "data/tables/EncryptUtils.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"

ConfigFiles::ConfigFiles(std::string folder) : path(std::move(folder)) {}

std::optional<std::string> ConfigFiles::Packaged(const std::string &folder, const std::string &name)
{
    const auto [entry, first] = bundles.try_emplace(folder);
    auto &bundle = entry->second;
    // A null result is kept too, so a missing bundle is not looked for again.
    if(first)
        bundle = Bundle::Load(path + (folder == "Jsons" ? "/tables.bundle" : folder == "Calendar" ? "/calendar.bundle" : "/levels.bundle"));
    const auto file = bundle ? bundle->Find(folder + "/" + name) : nullptr;
    return file ? std::optional(std::string(file->begin(), file->end())) : std::nullopt;
}

// True only means that a copy exists; Read may still refuse it.
bool ConfigFiles::Has(const std::string &folder, const std::string &name) { return (updated && updated(name)) || Packaged(folder, name); }

// `take` can run twice, so it must cope with leftovers of a failed first call.
void ConfigFiles::Read(const std::string &folder, const std::string &name, const std::function<void(const std::string &text)> &take)
{
    std::string reason = "was not found";
    const auto use = [&](const std::optional<std::string> &file, const char *place) {
        if(!file)
            return false;
        try
        {
            take(EncryptUtils::AESDecrypt(*file));
            return true;
        }
        catch(const std::exception &error)
        {
            reason = error.what();
            Log::Error("{0}/{1}: the {2} copy is refused: {3}", folder, name, place, reason);
            return false;
        }
    };
    if(!use(updated ? updated(name) : std::nullopt, "updated") && !use(Packaged(folder, name), "packaged"))
        throw std::runtime_error(folder + "\\" + name + ": " + reason);
}
