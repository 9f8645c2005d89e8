#pragma once
#include "engine/base/Geometry.h"
#include "frame/GameEntry.h"
#include <memory>
#include <string>

class Texture;
struct GoodModelInfo;
namespace scene
{
class Models;
class Portraits;
}

// The 3D models of the goods, and pictures of them for windows. They are loaded on first use.
class GoodModels
{
public:
    GoodModels();
    ~GoodModels();

    const std::shared_ptr<const scene::Models> &Get();                   // null if they cannot be loaded
    std::shared_ptr<const Texture> GetPicture(const std::string &model); // null if there is no such good
    Rect GetPictureArea(const std::string &model);                       // the part of the picture that the good fills

    // The row of a good that can be shown; null if the row or the model is missing, for example until an update has arrived completely.
    const GoodModelInfo *FindGood(int id);

    void Preload(); // call in every frame of the loading screen, which hides the long ones

private:
    std::shared_ptr<const scene::Models> models;
    std::unique_ptr<scene::Portraits> portraits;
    bool isPreloaded = false; // or has failed
    GameEntry::Registered<GoodModels> registered{*this};
};
