/*
 * Refuses a recipe that cannot become a playable map, by running it through a table of named
 * rules. Each entry pairs a test with the words for the exception, and RequireDrawable goes
 * through them from top to bottom. The order counts: the board, the rows and the boards in each
 * row are checked before the later rules that call PlacesOf.
 */
#include "tools/levels/RecipeRules.h"
#include "engine/base/Text.h"
#include "tools/levels/BoardPlaces.h"
#include "tools/levels/LevelRecipe.h"
#include <algorithm>
#include <numeric>
#include <stdexcept>

namespace
{
using R = const LevelRecipe &;

// Leaves out places in rows from r.rows on. With 5 rows, rows 0 to 4 count and row 5 does not.
int BoardsInSight(R r)
{
    const std::vector<BoardPlace> places = PlacesOf(r);
    return int(std::ranges::count_if(places, [&](const BoardPlace &place) { return place.row < r.rows; }));
}
// Each lock, link and curtain takes a shelf of its own, so 2 locks, 1 link and 1 curtain need 4
// boards in sight.
int SpecialShelves(R r) { return int(r.locks.size()) + r.links + r.curtains; }

constexpr struct
{
    const char *name;
    // True if the recipe keeps the rule. A plain pointer is enough because the lambdas capture
    // nothing.
    bool (*holds)(R);
    const char *text;
} rules[] = {
    {"KnownBoard", [](R r) { return r.board == "shelf" || r.board == "drop" || r.board == "belt"; }, "the board is shelf, drop or belt"},
    {"SomeShelves", [](R r) { return r.rows > 0 && r.above >= 0 && !r.perRow.empty() && std::ranges::min(r.perRow) > 0 && r.layers > 0; },
     "it needs rows, boards and layers"},
    {"CountsAddUp",
     [](R r) {
         const std::size_t widths = std::size(LevelRecipe::Widths);
         // The sizes come first, as tuning later uses one index for the widths, counts and kinds.
         return r.counts.size() == widths && r.kinds.size() == widths && std::accumulate(r.counts.begin(), r.counts.end(), 0) == r.goods;
     },
     "counts and kinds have a number for each width, and the counts add up to the goods"},
    {"TowersFall", [](R r) { return r.above == 0 || r.board == "drop"; }, "only falling shelves come down from above the screen"},
    {"TowersFillTheScreen", [](R r) { return r.above == 0 || r.rows >= (r.columns >= 36 ? 6 : 5); },
     "above a lower cupboard, unseen goods would count as in reach"},
    {"FunctionsHang", [](R r) { return SpecialShelves(r) == 0 || r.board == "drop"; }, "locks, ties and curtains need falling shelves"},
    {"OneFunctionAShelf", [](R r) { return SpecialShelves(r) <= BoardsInSight(r); }, "there are more special shelves than shelves"},
    {"BoxesStand", [](R r) { return r.boxes == 0 || r.board != "drop"; }, "shelves would fall onto the boxes"},
    {"BoxesHoldGoods", [](R r) { return r.boxes <= r.boxGoods && r.boxGoods <= r.goods && (r.boxes > 0 || r.boxGoods == 0); },
     "each box needs a good, and box goods need a box"},
    {"WishesRideTheBelt", [](R r) { return (r.targets > 0) == (r.board == "belt"); }, "a belt needs wishes, and wishes need a belt"},
    {"TrayLocksLeaveRoom", [](R r) { return r.trayLocks <= 3 && (r.trayLocks == 0 || r.targets == 0); },
     "three places at most are locked, and none beside a belt, where every wish would lock one"},
    {"KnotsHaveFixedKinds",
     [](R r) {
         const std::vector<BoardPlace> places = PlacesOf(r);
         // With difficulty 0 knots are welcome; with another one, a single knot breaks the rule.
         return r.difficulty == 0 || std::ranges::none_of(places, &BoardPlace::isKnot);
     },
     "a difficulty would deal the goods of a knot anew"},
    {"OneCoverAGood", [](R r) { return r.ice + r.bombs + r.gold <= r.goods - r.boxGoods; }, "there are more covers than goods"},
};
}

void RequireDrawable(const LevelRecipe &recipe)
{
    // The names bind by position, so they must follow the order of the struct's fields.
    for(const auto &[name, holds, text] : rules)
        if(!holds(recipe))
            throw std::runtime_error(Format("map {0}: {1}: {2}", recipe.id, name, text));
}
