/*
 * Feeds ChangedAreas whole frames of drawings and checks which areas it reports as different from
 * the frame before. The drawings of a frame go in through Add, and Update closes the frame and
 * hands out its changes. The other two tests use Join alone, the function that puts one more area
 * into a list while keeping that list short and free of overlaps.
 */
#include "engine/graphics/ChangedAreas.h"
#include <gtest/gtest.h>

static void PrintTo(const PixelArea &area, std::ostream *out)
{
    *out << area.left << " " << area.bottom << " " << area.right << " " << area.top;
}

TEST(ChangedAreas, CoverWhatCameWentMovedOrChangedPlacesWithItsNeighbour)
{
    struct Drawing
    {
        std::uint64_t look;
        PixelArea area;
    };
    const Drawing ground{1, {0, 0, 500, 900}}, left{2, {10, 10, 60, 60}}, right{3, {40, 10, 90, 60}}, far{4, {300, 700, 350, 750}};
    const Drawing moved{5, {302, 700, 352, 750}};
    struct Frame
    {
        std::vector<Drawing> drawings;
        std::vector<PixelArea> changed;
    } frames[] = {
        {{ground, left}, {ground.area}},
        {{ground, left}, {}},
        {{ground, left, far}, {far.area}},
        {{ground, left, moved}, {{300, 700, 352, 750}}},
        {{ground, left, right}, {right.area, moved.area}},
        {{ground, right, left}, {left.area}},
        {{ground, right, left, left}, {left.area}}, // twice, as a darker shadow
        {{ground, right}, {left.area}},
    };
    // One object lives through all the frames, since each expected list is relative to the frame
    // before it.
    ChangedAreas changes;
    for(int number = 0; auto &[drawings, changed] : frames)
    {
        for(const auto &[look, area] : drawings)
            changes.Add(look, area);
        std::vector<PixelArea> found = changes.Update();
        // Sorted on both sides, so the order of the reported areas does not matter.
        std::ranges::sort(found);
        std::ranges::sort(changed);
        EXPECT_EQ(found, changed) << "frame " << number++;
    }
}

TEST(ChangedAreas, StayFewAndApart)
{
    std::vector<PixelArea> areas;
    for(int i = 0; i < 200; ++i)
        Join(areas, {i * 37 % 500, i * 91 % 900, i * 37 % 500 + 12, i * 91 % 900 + 12});
    EXPECT_LE(areas.size(), 16u);
    for(const PixelArea &a : areas)
        for(const PixelArea &b : areas)
            EXPECT_TRUE(a == b || !a.Touches(b));
}

TEST(ChangedAreas, KeepTheirSizeWhenOneReachesIntoAnother)
{
    const PixelArea belt{0, 200, 540, 300};
    std::vector<PixelArea> areas;
    Join(areas, belt);
    Join(areas, {100, 280, 200, 400});
    // The belt ends at 300, so of 280 to 400 only 300 to 400 is added.
    EXPECT_EQ(areas, (std::vector<PixelArea>{belt, {100, 300, 200, 400}}));
    Join(areas, {150, 250, 250, 290});
    EXPECT_EQ(areas.size(), 2u) << "what is covered adds nothing";
}
