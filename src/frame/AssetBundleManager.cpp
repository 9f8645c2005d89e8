/*
 * Loads bundles and the textures in them, shares them among callers and lets go of what is no
 * longer used. A request looks in memory first, then in the hot update folder, then in the main
 * one. Asynchronous requests for one file join a single read on the worker thread, and the bundle
 * enters the map after that read returns. A pass every 30 seconds judges by reference counts, so
 * holding a pointer is what keeps an asset or a bundle here.
 */
#include "frame/AssetBundleManager.h"
#include "engine/base/Log.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <filesystem>

static constexpr double releaseInterval = 30; // seconds

AssetBundleManager::AssetBundleManager(std::string folder, Worker::Mode mode) : folder(std::move(folder)), worker(mode)
{
    routines.Run(ReleasePeriodically());
}

// ---- bundles ----

static std::string PathOf(const std::string &folder, const std::string &file) { return folder + '/' + file + ".bundle"; }

static bool Exists(const std::string &path)
{
    std::error_code error;
    // With an error code, a path that can't be examined counts as missing and throws nothing.
    return std::filesystem::exists(path, error);
}

// Also runs on the worker thread, so it must not use anything that changes after the start.
AssetBundleManager::BundlePointer AssetBundleManager::Read(const std::string &file) const
{
    // A hot update comes first, but if its file can't be loaded, the one in the main folder is
    // used.
    if(const std::string path = PathOf(hotUpdateFolder, file); !hotUpdateFolder.empty() && Exists(path))
        if(auto bundle = Bundle::Load(path))
        {
            Log::Info("load res in hotfix:{0}", file);
            return bundle;
        }
    return Bundle::Load(PathOf(folder, file));
}

AssetBundleManager::BundlePointer AssetBundleManager::GetBundle(const BundleName &bundle) const
{
    const auto at = bundles.find(bundle.file);
    return at == bundles.end() ? nullptr : at->second;
}

// This only looks for the file and doesn't open it, so loading can still fail after a true.
bool AssetBundleManager::HasBundle(const BundleName &bundle) const
{
    return GetBundle(bundle) || Exists(PathOf(folder, bundle.file)) ||
           (!hotUpdateFolder.empty() && Exists(PathOf(hotUpdateFolder, bundle.file)));
}

AssetBundleManager::BundlePointer AssetBundleManager::LoadAB(const BundleName &bundle)
{
    if(auto loaded = GetBundle(bundle))
        return loaded;
    auto read = Read(bundle.file);
    // A failure is not remembered, so the next call tries to read the file again.
    if(read)
        bundles[bundle.file] = read;
    return read;
}

AssetBundleManager::BundlePointer AssetBundleManager::TakeBundle(const BundleName &bundle)
{
    BundlePointer loaded = LoadAB(bundle);
    bundles.erase(bundle.file);
    // Keeps LoadAll from loading the bundle again. A direct request by LoadAB or LoadABAsync still
    // does.
    taken.insert(bundle.file);
    return loaded;
}

// The file is read by a routine of its own, which continues for other callers when one of them is cancelled.
Task<AssetBundleManager::BundlePointer> AssetBundleManager::LoadABAsync(BundleName bundle)
{
    if(auto loaded = GetBundle(bundle))
        co_return loaded;
    const Later<BundlePointer> answer;
    auto &waiting = loading[bundle.file];
    waiting.push_back(answer);
    // Only the first caller starts a read, so three callers at once cause one read and get three
    // answers. The list must not be touched after this, since the routine removes it when it
    // finishes.
    if(waiting.size() == 1)
        routines.Run(LoadInBackground(bundle.file));
    co_return co_await answer;
}

Task<> AssetBundleManager::LoadInBackground(std::string file)
{
    const Later<BundlePointer> reading = worker.Do<BundlePointer>([this, file] { return Read(file); });
    const BundlePointer read = co_await reading;
    // LoadAB may have loaded the same file in the meantime. Its bundle then stays, so that
    // everyone shares one object.
    if(read)
        bundles.try_emplace(file, read);
    // The list is taken out before anyone is answered. A caller that asks again as soon as it
    // continues then starts a new list and doesn't disturb this loop.
    const auto waiting = std::move(loading.extract(file).mapped());
    for(const Later<BundlePointer> &answer : waiting)
        answer.Set(GetBundle(file));
}

Task<> AssetBundleManager::LoadAll(std::vector<ResBundleEnum> list)
{
    // One after another, in the order of the list. Bundles without a file are skipped, and one
    // that fails to load doesn't stop the rest.
    for(const ResBundleEnum bundle : list)
        if(HasBundle(bundle) && !taken.contains(BundleName(bundle).file))
            co_await LoadABAsync(bundle);
}

Task<> AssetBundleManager::Load()
{
    return LoadAll({std::begin(GameResConfig::AB_AlwaysLoadedBundle), std::end(GameResConfig::AB_AlwaysLoadedBundle)});
}

Task<> AssetBundleManager::LoadPostRes()
{
    return LoadAll({std::begin(GameResConfig::AB_PostLoadedBundle), std::end(GameResConfig::AB_PostLoadedBundle)});
}

// The share of the always needed bundles that are in memory now, such as 0.25 for 3 of 12.
float AssetBundleManager::LoadedProgress() const
{
    const auto &needed = GameResConfig::AB_AlwaysLoadedBundle;
    const auto loaded = std::ranges::count_if(needed, [&](ResBundleEnum bundle) { return GetBundle(bundle) != nullptr; });
    return float(loaded) / float(std::size(needed));
}

// ---- assets ----

static bool IsNeededAlways(const std::string &file)
{
    return std::ranges::any_of(GameResConfig::AB_AlwaysLoadedBundle,
                               [&](ResBundleEnum bundle) { return GameResConfig::ResBundlePackage(bundle) == file; });
}

std::shared_ptr<const Bytes> AssetBundleManager::FindFile(const BundleName &bundle, std::string_view name)
{
    const BundlePointer loaded = LoadAB(bundle);
    if(auto bytes = loaded ? loaded->Find(name) : nullptr)
        return bytes;
    Log::Error("Resource not found {0}/{1}", bundle.file, name);
    return nullptr;
}

Task<std::shared_ptr<const Texture>> AssetBundleManager::LoadTexture(std::string name)
{
    // Read once, because the setting could change during the waits below, and the key, the pixels
    // and the texture must agree.
    const bool halved = Quality::HalfSize();
    // The bundle is named in lower case and the picture inside it as given: "Sofa" becomes
    // "sofa/Sofa". The suffix keeps both sizes apart in the cache.
    const std::string path = ToLower(name) + '/' + name + (halved ? " (half size)" : "");
    if(const auto known = assets.find(path); known != assets.end() && known->second.object)
    {
        known->second.used = true;
        co_return std::static_pointer_cast<const Texture>(known->second.object);
    }
    const BundlePointer bundle = co_await LoadABAsync(ToLower(name));
    const auto bytes = bundle ? FindFile(ToLower(name), name) : nullptr;
    if(!bytes)
        co_return nullptr;

    using Pixels = std::shared_ptr<const std::vector<Picture>>;
    // Only the unpacking happens on the worker; the texture is made after the wait. The function
    // shares ownership of the bytes, so they last until it is done.
    const Later<Pixels> unpacking = worker.Do<Pixels>([bytes, halved]() -> Pixels {
        Picture picture;
        return picture.Unpack(*bytes) ? std::make_shared<std::vector<Picture>>(Picture::WithSmaller(std::move(picture), halved)) : nullptr;
    });
    const Pixels pixels = co_await unpacking;
    if(!pixels)
    {
        Log::Error("{0}: not a picture, or damaged", path);
        co_return nullptr;
    }
    const auto texture = std::make_shared<const Texture>(*pixels, halved); // no mipmaps: it is drawn at about its own size
    assets[path] = {texture, true};
    co_return texture;
}

// Releases assets that nobody holds or has requested since the last pass, and bundles of which nothing is held.
Task<> AssetBundleManager::ReleasePeriodically()
{
    for(;;)
    {
        co_await RealSeconds(releaseInterval);
        ReleaseIdle();
    }
}

void AssetBundleManager::ReleaseIdle()
{
    // A count of 1 means that only this cache holds the asset.
    std::erase_if(assets, [](const auto &entry) { return !entry.second.used && entry.second.object.use_count() <= 1; });
    // A request thus protects an asset for one pass. If requested at second 10 and held by nobody,
    // it survives the pass at 30, loses its mark and goes at 60.
    for(auto &[path, asset] : assets)
        asset.used = false;
    // The always needed bundles stay even if nobody holds them, as LoadedProgress counts them.
    std::erase_if(bundles, [](const auto &entry) { return entry.second.use_count() == 1 && !IsNeededAlways(entry.first); });
}

void AssetBundleManager::UnloadUnusedAssets()
{
    // Clearing the marks first lets this pass also release assets that were requested a moment ago
    // but are not held.
    for(auto &[path, asset] : assets)
        asset.used = false;
    ReleaseIdle();
}
