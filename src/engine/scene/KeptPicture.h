#pragma once
#include "engine/graphics/ChangedAreas.h"
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

class KeptFrame;
class RenderTarget;

namespace scene
{
// The picture of everything in a scene that rests, with its depth, for a window that keeps its own picture. What moves is drawn over a copy
// of it. It is drawn again only where something begins to move or comes to rest, and finally with smooth edges, which would cost a software
// driver too much in every frame.
class KeptPicture
{
public:
    KeptPicture();
    ~KeptPicture();

    void Begin(int width, int height, std::uint64_t view); // a hash of what affects the whole picture

    // Takes a mesh if it has looked the same for a while and covers nothing that moves. Otherwise returns false, and the caller draws it in
    // every frame.
    bool Add(std::uint64_t look, const PixelArea &area, bool coversMoving);

    using Draws = std::function<void(const PixelArea &area)>;
    void End(KeptFrame &frame, const Draws &draw); // draws what it has taken in the area

    void DrawSmooth(const PixelArea &area, const Draws &draw); // into the current target, with smooth edges

private:
    struct Tile
    {
        PixelArea area;
        int wait; // frames
    };
    void AddRough(const PixelArea &area);
    void Smooth(const PixelArea &tile, const Draws &draw); // of the current target

    std::unique_ptr<RenderTarget> target, smooth; // `smooth` has the size of the largest tile
    PixelArea screen;
    std::uint64_t view = 0;
    ChangedAreas changes;
    bool fresh = true;                                         // nothing is known yet, so everything counts as at rest
    std::unordered_map<std::uint64_t, int> still, stillBefore; // by look: for how many frames
    std::vector<PixelArea> busy;                               // where something moves in this frame
    std::vector<Tile> rough;                                   // those that have no smooth edges yet
};
}
