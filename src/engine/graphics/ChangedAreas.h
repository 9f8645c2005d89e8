#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

// A part of the screen in pixels, counted from the lower left corner. The right and top edges are outside.
struct PixelArea
{
    int left = 0, bottom = 0, right = 0, top = 0;

    bool Empty() const { return left >= right || bottom >= top; }
    bool Touches(const PixelArea &b) const { return left < b.right && bottom < b.top && right > b.left && top > b.bottom; }
    bool Contains(const PixelArea &b) const { return b.left >= left && b.bottom >= bottom && b.right <= right && b.top <= top; }
    long Pixels() const { return Empty() ? 0 : long(right - left) * (top - bottom); }
    static PixelArea Around(float left, float bottom, float right, float top); // all pixels that it touches
    PixelArea Cut(const PixelArea &b) const;
    PixelArea Union(const PixelArea &b) const;
    auto operator<=>(const PixelArea &) const = default;
};

// Adds an area to a short list of areas that do not overlap. Neighbours are joined, and the nearest ones when the list would become too
// long.
void Join(std::vector<PixelArea> &areas, PixelArea added);

// Compares what is drawn in a frame with the last frame, and finds the areas in which something has come, gone or changed.
class ChangedAreas
{
public:
    // `look` is a hash of everything that decides what the drawing looks like, its place included.
    void Add(std::uint64_t look, const PixelArea &area);

    // Ends the frame. The areas cover all changes.
    std::vector<PixelArea> Update();

    void Restart() { drawings.clear(); } // begins this frame again

private:
    struct Drawing
    {
        std::uint64_t look;
        PixelArea area;
        std::size_t order; // in its frame
        auto operator<=>(const Drawing &) const = default;
    };
    std::vector<Drawing> drawings, before; // `before` is sorted by look
};

// A quick hash of plain data without padding. To hash several pieces together, pass the hash of the previous one.
std::uint64_t HashOf(std::span<const std::byte> data, std::uint64_t previous = 0);
template <class T> std::uint64_t HashOf(const T &value, std::uint64_t previous = 0)
{
    return HashOf(std::as_bytes(std::span(&value, 1)), previous);
}
