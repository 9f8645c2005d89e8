/*
 * Finds the parts of the screen to redraw by comparing two frames. Add collects hashed drawings,
 * Update matches them with the sorted list of the last frame, and Join gathers the areas of the
 * differences into at most 16 rectangles. Update then keeps the current list for the next
 * comparison, so it has to be called once for each frame.
 */
#include "engine/graphics/ChangedAreas.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <tuple>

PixelArea PixelArea::Around(float left, float bottom, float right, float top)
{
    // Converting a float beyond the range of int is undefined, so places are limited first.
    constexpr float most = 1e6f;
    const auto pixel = [&](float place) { return int(std::clamp(place, -most, most)); };
    return {pixel(std::floor(left)), pixel(std::floor(bottom)), pixel(std::ceil(right)), pixel(std::ceil(top))};
}

PixelArea PixelArea::Cut(const PixelArea &b) const
{
    return {std::max(left, b.left), std::max(bottom, b.bottom), std::min(right, b.right), std::min(top, b.top)};
}

PixelArea PixelArea::Union(const PixelArea &b) const
{
    return {std::min(left, b.left), std::min(bottom, b.bottom), std::max(right, b.right), std::max(top, b.top)};
}

// Cuts off what the other area covers, if a rectangle is left.
static PixelArea Without(PixelArea a, const PixelArea &b)
{
    if(!a.Touches(b))
        return a;
    // The full width is covered: a height of 0 to 10 without 0 to 4 leaves 4 to 10. Total cover
    // leaves an empty area; a hole or a corner is not cut.
    if(b.left <= a.left && b.right >= a.right)
    {
        if(b.bottom <= a.bottom)
            a.bottom = b.top;
        else if(b.top >= a.top)
            a.top = b.bottom;
    }
    else if(b.bottom <= a.bottom && b.top >= a.top)
    {
        if(b.left <= a.left)
            a.left = b.right;
        else if(b.right >= a.right)
            a.right = b.left;
    }
    return a;
}

void Join(std::vector<PixelArea> &areas, PixelArea added)
{
    for(const PixelArea &other : areas)
        added = Without(added, other);
    constexpr std::size_t most = 16;
    constexpr long cheap = 500; // pixels that cost less than another area
    const auto growth = [&](const PixelArea &other) {
        // Separate areas never give less than 0, so -1 puts overlapping ones first.
        return added.Touches(other) ? -1 : added.Union(other).Pixels() - added.Pixels() - other.Pixels();
    };
    // The joined area can touch others, so the search runs again. Two 10 x 10 squares side by
    // side, 10 apart, grow by 300 - 200 = 100 and are joined.
    while(!added.Empty() && !areas.empty())
    {
        const auto nearest = std::ranges::min_element(areas, {}, growth);
        if(growth(*nearest) > cheap && areas.size() < most)
            break;
        added = added.Union(*nearest);
        *nearest = areas.back();
        areas.pop_back();
    }
    if(!added.Empty())
        areas.push_back(added);
}

void ChangedAreas::Add(std::uint64_t look, const PixelArea &area)
{
    if(!area.Empty())
        drawings.push_back({look, area, drawings.size()});
}

std::vector<PixelArea> ChangedAreas::Update()
{
    struct Match
    {
        const PixelArea *area = nullptr;
        std::size_t before = 0; // the place of the same drawing in the last frame, from 1; 0: it is new
    };
    std::vector<Match> matches(drawings.size()); // in the order of drawing
    std::vector<PixelArea> areas;
    std::ranges::sort(drawings);
    auto old = before.begin();
    const auto key = [](const Drawing &drawing) { return std::tie(drawing.look, drawing.area); };
    for(const Drawing &drawing : drawings)
    {
        for(; old != before.end() && key(*old) < key(drawing); ++old)
            Join(areas, old->area);
        const bool known = old != before.end() && key(*old) == key(drawing);
        // The old position advances with each match, so two equal drawings need two equal old ones
        // to be known.
        matches[drawing.order] = {&drawing.area, known ? 1 + old++->order : 0};
    }
    for(; old != before.end(); ++old)
        Join(areas, old->area);

    // With A B C before and B A C now, the places are 2, 1, 3: only A is joined, and its area
    // includes the overlap with B.
    std::size_t highest = 0;
    for(const auto &[area, place] : matches)
        if(place > highest)
            highest = place;
        else // new, or behind something that was behind it
            Join(areas, *area);
    before.swap(drawings);
    drawings.clear();
    return areas;
}

std::uint64_t HashOf(std::span<const std::byte> data, std::uint64_t hash)
{
    while(!data.empty())
    {
        std::uint64_t word = 0;
        const std::size_t size = std::min(sizeof word, data.size());
        std::memcpy(&word, data.data(), size);
        data = data.subspan(size);
        hash = (hash ^ word) * 0x9e3779b97f4a7c15u;
        // Multiplication carries bits only upwards; this brings the high ones back down.
        hash ^= hash >> 32;
    }
    return hash;
}
