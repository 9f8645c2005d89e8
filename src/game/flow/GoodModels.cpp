/*
 * Loads the models of the goods on demand and makes pictures from them; the other methods go
 * through Get, which creates both members together.
 */
#include "game/flow/GoodModels.h"
#include "data/config/ConfigManager.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/scene/Portrait.h"
#include "frame/AssetBundleManager.h"
#include "frame/ResBundleEnum.h"

// Defined here because the header only declares scene::Portraits, which unique_ptr must know
// completely to delete.
GoodModels::GoodModels() = default;
GoodModels::~GoodModels() = default;

const std::shared_ptr<const scene::Models> &GoodModels::Get()
{
    if(models)
        return models;
    // A failed load leaves models null, so the next call tries again.
    if(auto goods = GameEntry::Resource().TakeBundle(ResBundleEnum::goods))
        models = scene::Models::Read(std::move(goods), "goods");
    if(models)
        portraits = std::make_unique<scene::Portraits>(models);
    return models;
}

std::shared_ptr<const Texture> GoodModels::GetPicture(const std::string &model) { return Get() ? portraits->Get(model) : nullptr; }

Rect GoodModels::GetPictureArea(const std::string &model) { return Get() ? portraits->Area(model) : Rect{0, 0, 1, 1}; }

const GoodModelInfo *GoodModels::FindGood(int id)
{
    const GoodModelInfo *good = GameEntry::ConfigManager().goodModelInfoDic->Find(id);
    return good && Get() && models->Find(good->modeName) ? good : nullptr;
}

void GoodModels::Preload()
{
    // Marked before loading, so a failure is not repeated in every frame.
    if(!std::exchange(isPreloaded, true))
        Get();
    if(models)
        portraits->WarmUp();
}
