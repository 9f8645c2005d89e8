#pragma once
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "engine/base/Worker.h"
#include "frame/GameEntry.h"
#include "frame/GameResConfig.h"
#include <typeindex>
#include <unordered_map>

class Texture;

// Finds bundles, in the folder of downloaded ones before that of the game, and hands out what lies in them. What nobody uses any more
// is let go after a while.
class AssetBundleManager
{
public:
    explicit AssetBundleManager(std::string folder, Worker::Mode mode = Worker::Mode::Aside);

    void SetHotUpdate(std::string downloads) { hotUpdateFolder = std::move(downloads); } // a folder of newer bundles; "": there is none

    Task<> Load();        // what is needed all the time
    Task<> LoadPostRes(); // what the first level will need
    bool IsInited() const;
    void UnloadUnusedAssets(); // releases everything that nobody holds now, instead of after a while

    using BundlePointer = std::shared_ptr<const Bundle>;
    bool HasBundle(const BundleName &bundle) const;          // loaded, or there to be loaded
    BundlePointer GetBundle(const BundleName &bundle) const; // nothing when it is not loaded
    Task<BundlePointer> LoadABAsync(BundleName bundle);      // nothing, and a line in the log, when there is no sound copy of it
    BundlePointer LoadAB(const BundleName &bundle);          // the same at once: the frame waits

    // One thing of a bundle, made by T::Read(const Bytes &, const std::string &name) when it is first asked for. Nothing, and a line in the
    // log, when there is none. The bundle is loaded at once if it is not there yet: where a pause would be seen, load it beforehand.
    template <class T> std::shared_ptr<const T> LoadResource(const BundleName &bundle, const std::string &name)
    {
        Asset &asset = assets[bundle.file + '/' + name + '/' + typeid(T).name()];
        asset.used = true;
        if(!asset.thing)
            if(const auto bytes = FindFile(bundle, name))
                asset.thing = T::Read(*bytes, name);
        return std::static_pointer_cast<const T>(asset.thing);
    }
    template <class T> std::shared_ptr<const T> LoadSingleResource(const std::string &name) { return LoadResource<T>(ToLower(name), name); }

    // A large picture that has a bundle of its own, unpacked beside the frames.
    Task<std::shared_ptr<const Texture>> LoadTexture(std::string name);

    std::shared_ptr<const Bytes> FindFile(const BundleName &bundle, std::string_view name);

private:
    struct Asset
    {
        std::shared_ptr<const void> thing;
        bool used = false; // since the last tidying
    };
    BundlePointer Read(const std::string &file) const;
    Task<> LoadAside(std::string file);
    Task<> LoadAll(std::vector<ResBundleEnum> list);
    Task<> Tidy();
    void ReleaseIdle();

    std::string folder, hotUpdateFolder;
    std::unordered_map<std::string, BundlePointer> bundles;
    std::unordered_map<std::string, std::vector<Later<BundlePointer>>> loading;
    std::unordered_map<std::string, Asset> assets;
    Worker worker;
    Scope routines;
    GameEntry::Registered<AssetBundleManager> registered{*this};
};
