#pragma once
#include "engine/graphics/ChangedAreas.h"
#include <functional>
#include <memory>
#include <vector>

class KeptFrame;
class RenderTarget;

namespace scene
{
// The picture of a scene, for a window that keeps its own. Only areas that have changed are drawn again. What has come to rest is drawn
// once more with smooth edges, which would cost a software driver too much in every frame.
class KeptPicture
{
public:
    KeptPicture();
    ~KeptPicture();

    void Begin(int width, int height, std::uint64_t view);                              // a hash of what affects the whole picture
    void Add(std::uint64_t look, const PixelArea &area) { changes.Add(look, area); }    // a mesh
    void End(KeptFrame &frame, const std::function<void(const PixelArea &area)> &draw); // draws what touches the area
    const RenderTarget &Target() const { return *target; }                              // with its depth

private:
    void Smooth(const PixelArea &tile, const std::function<void(const PixelArea &area)> &draw);

    std::unique_ptr<RenderTarget> target, smooth; // `smooth` has the size of a tile
    PixelArea screen;
    std::uint64_t view = 0;
    ChangedAreas changes;
    std::vector<int> rough; // for each tile: the frames until it gets smooth edges; 0: it has them
};
}
