#include "engine/graphics/ChangedAreas.h"
#include <algorithm>
#include <cstring>
#include <iterator>
#include <limits>

PixelArea PixelArea::Cut(const PixelArea &b) const
{
    return {std::max(left, b.left), std::max(bottom, b.bottom), std::min(right, b.right), std::min(top, b.top)};
}

PixelArea PixelArea::Union(const PixelArea &b) const
{
    return {std::min(left, b.left), std::min(bottom, b.bottom), std::max(right, b.right), std::max(top, b.top)};
}

// Adds an area to a list, and joins areas where that hardly enlarges them, or where the list would become too long.
static void Join(std::vector<PixelArea> &areas, PixelArea added)
{
    constexpr std::size_t most = 12;
    constexpr double growth = 1.15;
    const auto growthWith = [&](const PixelArea &other) {
        return double(added.Union(other).Pixels()) / double(added.Pixels() + other.Pixels());
    };
    while(!areas.empty())
    {
        const auto nearest = std::ranges::min_element(areas, {}, growthWith);
        if(growthWith(*nearest) > growth && areas.size() < most)
            break;
        added = added.Union(*nearest);
        *nearest = areas.back();
        areas.pop_back();
    }
    areas.push_back(added);
}

std::vector<PixelArea> ChangedAreas::Update()
{
    std::ranges::sort(drawings);
    std::vector<Drawing> changed;
    std::ranges::set_symmetric_difference(before, drawings, std::back_inserter(changed));
    before.swap(drawings);
    drawings.clear();
    std::vector<PixelArea> areas;
    for(const Drawing &drawing : changed)
        if(!drawing.area.Empty())
            Join(areas, drawing.area);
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
        hash ^= hash >> 32;
    }
    return hash;
}
