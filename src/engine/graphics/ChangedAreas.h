#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

// A part of the screen in pixels. The edges right and top are outside.
struct PixelArea
{
    int left = 0, bottom = 0, right = 0, top = 0;

    bool Empty() const { return left >= right || bottom >= top; }
    bool Touches(const PixelArea &b) const { return left < b.right && bottom < b.top && right > b.left && top > b.bottom; }
    long Pixels() const { return Empty() ? 0 : long(right - left) * (top - bottom); }
    PixelArea Cut(const PixelArea &b) const;
    PixelArea Union(const PixelArea &b) const;
    auto operator<=>(const PixelArea &) const = default;
};

// Compares what is drawn in a frame with the last frame, and finds the areas in which something has come, gone or changed.
class ChangedAreas
{
public:
    // `look` is a hash of everything that decides what the drawing looks like, its place included.
    void Add(std::uint64_t look, const PixelArea &area) { drawings.push_back({look, area}); }

    // Ends the frame. A few areas that cover all changes; they may overlap.
    std::vector<PixelArea> Update();

    void Forget() { before.clear(); } // the next Update reports everything that is drawn

private:
    struct Drawing
    {
        std::uint64_t look;
        PixelArea area;
        auto operator<=>(const Drawing &) const = default;
    };
    std::vector<Drawing> drawings, before;
};

// A quick hash of plain data without padding, to be continued with `start`.
std::uint64_t HashOf(std::span<const std::byte> data, std::uint64_t start = 0);
