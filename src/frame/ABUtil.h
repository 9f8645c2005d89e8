#pragma once
#include "engine/assets/Bundle.h"

// Reserved: nothing uses this file. A bundle and the names of its assets, for inspection in a debugger or tool.
struct ABUtil
{
    std::string Name;
    std::vector<std::string> IncludeAssets;
    std::shared_ptr<const ::Bundle> Bundle;

    void LoadAssets(std::string name, std::shared_ptr<const ::Bundle> bundle)
    {
        *this = {std::move(name), {}, std::move(bundle)};
        for(const auto &[asset, bytes] : Bundle->Files())
            IncludeAssets.push_back(asset);
    }
};

// Where one asset comes from.
struct ABResUtil
{
    std::string Name, Path, ABName;
};
