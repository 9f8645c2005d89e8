/*
 * Fits a frame model to the width of a shelf and changes its look during play. The constructor
 * stretches and moves the pieces, then records the finished materials in surfaces. SetMaterial and
 * SetModelColor overwrite what is displayed, and RefreshMaterial brings the recorded materials
 * back.
 */
#include "game/view/DropLine.h"
#include "game/play/Level.h"
#include "game/view/Digits.h"
#include "game/view/LevelStage.h"

using scene::Node;

// The frame is created below body, so body has to be initialised before it. An unknown look falls
// back to the full frame.
DropLine::DropLine(const LevelStage &stage, const ShelfLine &line, Node &board, const std::string &look)
    : body(*board.Find("LeftBottom")), stage(stage), line(line),
      frame(stage.Create(stage.models.Find(look) ? look : "xialuo_full", *body.Find("ModelContaner")))
{
    const float width = float(line.width);
    for(const char *name : {"tfRightDown", "tfRight", "tfRightUp"}) // the frame is rotated by 180 degrees
    {
        Node &piece = *frame.Find(name);
        piece.SetPosition(Vec3(-width, piece.Position().y, piece.Position().z));
    }
    for(const char *name : {"tfUp", "tfDown", "tfBack"})
        frame.Find(name)->SetScale(Vec3(width, 1, 1));
    scene::Material &wall = frame.Find("tfBack")->material;
    if(line.isMultiLayer)
        wall = frame.Find("matBlue")->material;
    // This has to follow the change to blue, which replaces the whole material with its tiling,
    // and precede the recording below, so that a restored wall is tiled correctly.
    wall.tiling.x *= width; // keeps the size of the wallpaper independent of the shelf's width
    for(const char *name : {"tfBack", "tfBack/floor", "tfUp", "tfDown", "tfLeft", "tfRight", "tfRightUp", "tfLeftDown", "tfRightDown"})
        surfaces.emplace_back(frame.Find(name), frame.Find(name)->material);
    RefreshLayerCount();
}

void DropLine::SetThickness(float thickness, float time)
{
    for(const char *name : {"tfLeftDown", "tfRightDown", "tfDown"})
    {
        Node &piece = *frame.Find(name);
        stage.tweens.TweenScaleFunction(piece, Vec3(piece.Scale().x, thickness, piece.Scale().z), time);
    }
    Node &badge = *frame.Find("tfLayer"); // on the ground, it must stay above the tray
    stage.tweens.TweenPositionFunction(badge, Vec3(badge.Position().x, thickness > 1 ? 1.6f : 0.2f, badge.Position().z), time);
}

void DropLine::RefreshLayerCount()
{
    Node &badge = *frame.Find("tfLayer");
    // The number is hidden when no layer is left behind the first, and while the shelf is above
    // the rows that can be clicked.
    badge.SetActive(line.isMultiLayer && !line.layerDepth.empty() && line.y < stage.level.board.GetClickedHeightByMapSize());
    RefreshMyFont(stage.models, *badge.Find("tfMyUIFont"), int(line.layerDepth.size()), "小数-");
}

void DropLine::SetMaterial(const scene::Material &wood, const scene::Material &wall)
{
    // The wall goes to the back piece alone; the other surfaces, its floor included, get the wood.
    for(const auto &[node, own] : surfaces)
        node->material = node->name == "tfBack" ? wall : wood;
}

void DropLine::RefreshMaterial()
{
    for(const auto &[node, own] : surfaces)
        node->material = own;
}

void DropLine::SetModelColor(Color color)
{
    for(const auto &[node, own] : surfaces)
        node->material.color = color;
}
