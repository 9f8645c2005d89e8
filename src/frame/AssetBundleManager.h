#pragma once
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "engine/base/Worker.h"
#include "frame/GameEntry.h"
#include "frame/GameResConfig.h"
#include <set>
#include <typeindex>
#include <unordered_map>

class Texture;

// Loads bundles and caches the assets in them. Downloaded bundles take precedence over shipped ones. Unused assets and bundles are released
// periodically.
class AssetBundleManager
{
public:
    explicit AssetBundleManager(std::string folder, Worker::Mode mode = Worker::Mode::Background);

    void SetHotUpdate(std::string downloads) { hotUpdateFolder = std::move(downloads); } // folder of downloaded bundles; "" for none

    Task<> Load();        // the always-loaded bundles
    Task<> LoadPostRes(); // the bundles that levels need
    bool IsInited() const { return LoadedProgress() == 1; }
    float LoadedProgress() const; // of the always-loaded bundles, from 0 to 1
    void UnloadUnusedAssets();    // releases everything that nobody holds now, instead of after a while

    using BundlePointer = std::shared_ptr<const Bundle>;
    bool HasBundle(const BundleName &bundle) const;          // loaded or available on disk
    BundlePointer GetBundle(const BundleName &bundle) const; // null if it is not loaded
    Task<BundlePointer> LoadABAsync(BundleName bundle);      // logs and returns null if it is missing or damaged
    BundlePointer LoadAB(const BundleName &bundle);          // the same, but blocks the frame

    // Like LoadAB, for a caller that copies all it needs: the bundle is not cached, and not preloaded again.
    BundlePointer TakeBundle(const BundleName &bundle);

    // Returns an asset, created on first use by T::Read(const Bytes &, const std::string &name). Logs and returns null if it is missing.
    // Blocks to load the bundle if necessary, so preload it where a hitch would be visible.
    template <class T> std::shared_ptr<const T> LoadResource(const BundleName &bundle, const std::string &name)
    {
        Asset &asset = assets[bundle.file + '/' + name + '/' + typeid(T).name()];
        asset.used = true;
        if(!asset.object)
            if(const auto bytes = FindFile(bundle, name))
                asset.object = T::Read(*bytes, name);
        return std::static_pointer_cast<const T>(asset.object);
    }
    template <class T> std::shared_ptr<const T> LoadSingleResource(const std::string &name) { return LoadResource<T>(ToLower(name), name); }

    // Loads a large picture from its own bundle and decodes it in the background.
    Task<std::shared_ptr<const Texture>> LoadTexture(std::string name);

    std::shared_ptr<const Bytes> FindFile(const BundleName &bundle, std::string_view name);

private:
    struct Asset
    {
        std::shared_ptr<const void> object;
        bool used = false; // since the last release pass
    };
    BundlePointer Read(const std::string &file) const;
    Task<> LoadInBackground(std::string file);
    Task<> LoadAll(std::vector<ResBundleEnum> list);
    Task<> ReleasePeriodically();
    void ReleaseIdle();

    std::set<std::string> taken;
    std::string folder, hotUpdateFolder;
    std::unordered_map<std::string, BundlePointer> bundles;
    std::unordered_map<std::string, std::vector<Later<BundlePointer>>> loading;
    std::unordered_map<std::string, Asset> assets;
    Worker worker;
    Scope routines;
    GameEntry::Registered<AssetBundleManager> registered{*this};
};
