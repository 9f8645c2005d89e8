/*
 * Turns the JSON parts of a good into two surfaces, a fine and a coarse one. BuildParts passes
 * each part to AddPart, which picks a builder by the field that is present, builds the shape in
 * local coordinates at both levels of detail, and appends its copies to the matching solid. Round
 * shapes and tubes lay out their points through Net. Builders must supply normals that point
 * outwards, because Append orders the corners of each triangle by them.
 */
#include "packer/goods/Shapes.h"
#include "packer/goods/Labels.h"
#include <functional>
#include <glm/ext/matrix_transform.hpp>
#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

using glm::vec2;
static constexpr float pi = glm::pi<float>();

namespace
{
// A part under construction: its surface in local coordinates, and the position of its label.
struct Shape
{
    Solid surface{};
    vec2 size = vec2(1); // of the label: half its width, and its full height
    bool wrap = false;   // the label repeats its centre at both ends, which are on the sides
};

// A closed grid of points. The function determines its shape.
struct Net
{
    int rows, columns;
    // AddTo also asks for column `columns`, which must give the place of column 0 so that the ring
    // closes. Rows must run so that the cross product of "around" and "along" points outwards.
    std::function<Vec3(int row, int column)> at;
    std::function<vec2(int row, int column, Vec3 place)> label;

    // Adds rows * (columns + 1) points, with the first column stored twice. Each point has a
    // single normal, so a sharp corner of the grid is shaded as if it were bent.
    void AddTo(Solid &solid) const
    {
        const std::uint32_t first = solid.points.size();
        for(int i = 0; i < rows; ++i)
            for(int j = 0; j <= columns; ++j)
            {
                const Vec3 place = at(i, j);
                // The normal comes from the neighbours on both sides. The first and last rows have
                // only one and use themselves instead. Around the ring, adding `columns` before
                // the remainder keeps the number from becoming negative.
                const Vec3 along = at(std::min(i + 1, rows - 1), j) - at(std::max(i - 1, 0), j);
                const Vec3 around = at(i, (j + 1) % columns) - at(i, (j + columns - 1) % columns);
                const vec2 uv = label(i, j, place);
                solid.points.push_back({.at = place, .normal = glm::normalize(glm::cross(around, along)), .u = uv.x, .v = uv.y});
            }
        for(int i = 0; i + 1 < rows; ++i)
            for(int j = 0; j < columns; ++j)
            {
                const std::uint32_t a = first + i * (columns + 1) + j, b = a + columns + 1;
                solid.corners.insert(solid.corners.end(), {a, a + 1, b, b, a + 1, b + 1});
            }
    }
};
}

// An outline with rounded corners, given as [radius, y] or [radius, y, rounding].
static std::vector<vec2> RoundedOutline(const std::vector<std::vector<float>> &corners, float rounding, bool fine)
{
    std::vector<vec2> line;
    for(std::size_t i = 0; i < corners.size(); ++i)
    {
        const vec2 corner(corners[i][0], corners[i][1]);
        const float cut = corners[i].size() > 2 ? corners[i][2] : rounding;
        if(i == 0 || i + 1 == corners.size() || cut <= 0)
        {
            line.push_back(corner);
            continue;
        }
        vec2 before = vec2(corners[i - 1][0], corners[i - 1][1]) - corner, after = vec2(corners[i + 1][0], corners[i + 1][1]) - corner;
        // Each curve takes at most half of an edge, so that the curves of neighbouring corners
        // cannot cross: on an edge of 0.2 a cut of 0.15 becomes 0.1.
        before *= std::min(cut / glm::length(before), 0.5f);
        after *= std::min(cut / glm::length(after), 0.5f);
        const int steps = fine ? 4 : 3;
        for(int k = 0; k <= steps; ++k)
        {
            const float t = float(k) / steps;
            // A quadratic curve with the corner as its control point. At t = 0.5 it is the corner
            // plus a quarter of `before` and of `after`.
            line.push_back(corner + before * (1 - t) * (1 - t) + after * t * t);
        }
    }
    const auto same = [](vec2 a, vec2 b) { return glm::distance(a, b) < 1e-4f; };
    line.erase(std::unique(line.begin(), line.end(), same), line.end());
    return line;
}

// Turns the outline around the y axis, beginning at the front and going towards +x. The outer side
// of the outline must run upwards, or the normals would point inwards. `stretch` acts last, so
// Ball can pass a unit arc together with its radii.
static Shape Turned(const Fields &part, const std::vector<vec2> &outline, Vec3 stretch, bool flatLabel, bool fine)
{
    const auto ribs = part.Get<std::vector<float>>("ribs", {0, 0, 0}); // number, depth and twist
    if(ribs.size() != 3)
        part.Refuse("\"ribs\" has not 3 numbers");
    float radius = 0, low = INFINITY, high = -INFINITY;
    for(const vec2 &point : outline)
    {
        radius = std::max(radius, point.x);
        low = std::min(low, point.y);
        high = std::max(high, point.y);
    }
    // Without ribs the number is a multiple of four, so columns lie exactly at the sides, where
    // the label turns back. A radius of 1 gives 4 * (4 + 3) = 28 columns in the fine version and 4
    // * (3 + 3) = 24 in the coarse one.
    int columns =
        4 * glm::clamp(int(radius * stretch.x * (fine ? 4.7f : 3.2f)) + 3, 3, fine ? 12 : 9); // small parts need only a few triangles
    if(ribs[0] > 0)
        columns = fine ? 64 : glm::clamp(int(ribs[0]) * 6, 24, 60);
    // A label that is not flat lies around the front half, whose arc is pi * radius long; this is
    // half of that.
    const float half = flatLabel ? radius * stretch.x : radius * pi / 2;

    Shape shape{.size = vec2(half, (high - low) * stretch.y)};
    Net net{int(outline.size()), columns, {}, {}};
    net.at = [&](int i, int j) {
        const float angle = 2 * pi * float(j % columns) / columns; // the last point equals the first
        // The outline's radius is kept above zero because the points of a ring on the axis would
        // coincide and leave no direction for the normal. A rib depth of 0.05 varies the radius by
        // 5 percent. The waves close only if the number of ribs is whole.
        const float r = std::max(outline[i].x, 1e-3f) * (1 + ribs[1] * std::cos(ribs[0] * angle + ribs[2] * outline[i].y));
        return Vec3(r * std::sin(angle), outline[i].y, r * std::cos(angle)) * stretch;
    };
    net.label = [&](int i, int j, Vec3 place) {
        float angle = 2 * pi * j / columns; // the back mirrors the front
        // Angles behind the sides are folded to the front: 135 degrees becomes 45, which gives u =
        // 0.75, and 225 becomes -135 and then -45, which gives 0.25.
        if(angle > pi)
            angle -= 2 * pi;
        if(std::abs(angle) > pi / 2)
            angle = (angle > 0 ? pi : -pi) - angle;
        return vec2(flatLabel ? place.x / half / 2 + 0.5f : angle / pi + 0.5f, (outline[i].y - low) / (high - low));
    };
    net.AddTo(shape.surface);
    return shape;
}

static std::vector<std::vector<float>> ReadOutline(const Fields &part, const char *word)
{
    const auto corners = part.Get<std::vector<std::vector<float>>>(word);
    const bool good =
        corners.size() > 1 && std::all_of(corners.begin(), corners.end(), [](const auto &corner) { return corner.size() > 1; });
    if(!good)
        part.Refuse(std::string("\"") + word + "\" needs two corners of two numbers");
    return corners;
}

static Shape Lathe(const Fields &part, bool fine)
{
    const auto outline = RoundedOutline(ReadOutline(part, "lathe"), part.Get("round", 0.15f), fine);
    Shape shape = Turned(part, outline, Vec3(1, 1, part.Get("deep", 1.f)), false, fine);
    shape.wrap = part.Get("wrap", false);
    return shape;
}

static Shape Ball(const Fields &part, bool fine)
{
    const Vec3 radii = part.Vector("ball");
    const int steps = glm::clamp(int(std::max(radii.x, radii.y) * (fine ? 6.7f : 4)) + (fine ? 6 : 4), 5, fine ? 18 : 11);
    std::vector<vec2> arc;
    for(int i = 0; i <= steps; ++i)
        arc.emplace_back(std::sin(i * pi / steps), -std::cos(i * pi / steps));
    return Turned(part, arc, radii, true, fine);
}

// A moulding: the outline [z, y], with its outside to the right, extended to the right by "long" units. The ends are open.
static Shape Bar(const Fields &part, bool fine)
{
    const std::vector<vec2> outline = RoundedOutline(ReadOutline(part, "bar"), part.Get("round", 0.15f), fine);
    const float length = part.Get("long", 1.f);
    float low = INFINITY, high = -INFINITY;
    for(const vec2 &point : outline)
    {
        low = std::min(low, point.y);
        high = std::max(high, point.y);
    }
    Shape shape{.size = vec2(length / 2, high - low)};
    Solid &solid = shape.surface;
    for(std::size_t i = 0; i < outline.size(); ++i)
    {
        const vec2 along = outline[std::min(i + 1, outline.size() - 1)] - outline[i ? i - 1 : 0];
        // The outline's direction turned by a right angle: a piece that goes straight up faces +z,
        // so the front of a moulding must be listed from bottom to top.
        const Vec3 normal = glm::normalize(Vec3(0, -along.x, along.y));
        for(const float end : {0.f, 1.f})
            solid.points.push_back({.at = Vec3(end * length, outline[i].y, outline[i].x),
                                    .normal = normal,
                                    .u = end,
                                    .v = (outline[i].y - low) / shape.size.y});
        if(i)
        {
            const std::uint32_t k = solid.points.size() - 4;
            solid.corners.insert(solid.corners.end(), {k, k + 1, k + 2, k + 2, k + 1, k + 3});
        }
    }
    return shape;
}

// Each face is a grid of points that are denser near the rounded edges.
static Shape Box(const Fields &part, bool fine)
{
    const Vec3 half = part.Vector("box") / 2.f;
    // The rounding stays below the smallest half size, so that the inner box around which the
    // edges are bent keeps some extent in each direction.
    const float bend = std::min(part.Get("round", 0.18f), std::min({half.x, half.y, half.z}) * 0.98f);
    const Vec3 taper = part.Vector("taper", Vec3(1)); // width and depth of the top, relative to the bottom
    const float lean = part.Get("lean", 0.f);         // horizontal offset of the top
    const bool wrap = part.Get("wrap", false);
    const int across = bend < 0.06f ? 2 : (fine ? 4 : 3) + int(bend * 2), side = 2 * across; // points of a rounded edge, and of a side
    // Half of the points lie in each rounding, and one wide cell spans the middle. With to = 1,
    // bend = 0.18 and across = 4 they are -1, -0.94, -0.88, -0.82, 0.82, 0.88, 0.94 and 1.
    const auto line = [&](int i, float to) {
        return i < across ? -to + bend * i / (across - 1) : to - bend * (side - 1 - i) / (across - 1);
    };
    // Front and back show the whole label. The sides show its middle if it wraps; otherwise they continue its edges.
    const auto alongLabel = [&](int face, Vec3 point) {
        if(face % 3 != 0)
            return point.x / half.x / 2 + 0.5f;
        if(wrap)
            return point.z / std::max(half.x, half.z) / 2 + 0.5f;
        return face < 3 ? 0.995f : 0.005f;
    };

    Shape shape{.size = vec2(half.x, half.y * 2)};
    Solid &solid = shape.surface;
    // Faces 0 to 2 point towards +x, +y and +z, and 3 to 5 the opposite way. The corner order
    // below suits only the first three; Append reverses the others.
    for(int face = 0; face < 6; ++face)
    {
        const int a = face % 3, b = (a + 1) % 3, c = (a + 2) % 3;
        const std::uint32_t first = solid.points.size();
        for(int i = 0; i < side; ++i)
            for(int j = 0; j < side; ++j)
            {
                Vec3 place;
                place[a] = face < 3 ? half[a] : -half[a];
                place[b] = line(i, half[b]);
                place[c] = line(j, half[c]);
                // The point is pulled to the distance `bend` from the nearest point of the inner
                // box. This changes nothing in the flat middle and rounds the edges and corners,
                // and `out` is the normal before tapering and leaning.
                const Vec3 inner = glm::clamp(place, bend - half, half - bend), out = glm::normalize(place - inner);
                place = inner + out * bend;

                const float up = place.y / half.y / 2 + 0.5f;
                const vec2 width = glm::mix(vec2(1), vec2(taper), up), slope = (vec2(taper) - 1.f) / (2 * half.y);
                // Adding half.y puts the bottom of the box at y = 0 instead of centring it. The
                // lean grows from nothing there to its full value at the top.
                const Vec3 moved(place.x * width.x + lean * up, place.y + half.y, place.z * width.y);
                // Tapering and leaning tilt the sides, so the normal needs the inverse transpose
                // of that change. It divides by the width and depth factors, so the taper must
                // stay above 0.
                const Vec3 normal(out.x / width.x,
                                  out.y - out.x * (place.x * slope.x + lean / (2 * half.y)) / width.x - out.z * place.z * slope.y / width.y,
                                  out.z / width.y);
                solid.points.push_back({.at = moved, .normal = glm::normalize(normal), .u = alongLabel(face, moved), .v = up});
            }
        for(int i = 0; i + 1 < side; ++i)
            for(int j = 0; j + 1 < side; ++j)
            {
                const std::uint32_t k = first + i * side + j;
                solid.corners.insert(solid.corners.end(), {k, k + side, k + 1, k + 1, k + side, k + side + 1});
            }
    }
    return shape;
}

// A smooth tube through the given points, with rounded ends.
static Shape Tube(const Fields &part, bool fine)
{
    const auto points = part.Get<std::vector<std::vector<float>>>("tube");
    const std::vector<float> radii = part.List<float>("r");
    if(points.size() < 2 || radii.empty())
        part.Refuse("\"tube\" needs two points and \"r\"");
    const float flat = part.Get("flat", 1.f); // below 1: flattened from front to back
    const int count = points.size();
    // Numbers beyond the ends give the end points, because the curve below asks for one neighbour
    // on each side. The radius is the fourth coordinate and is interpolated with the place; if
    // radii are missing, the last one is repeated.
    const auto knot = [&](int i) {
        i = glm::clamp(i, 0, count - 1);
        if(points[i].size() != 3)
            part.Refuse("\"tube\" has a point without three numbers");
        return Vec4(points[i][0], points[i][1], points[i][2], radii[std::min<std::size_t>(i, radii.size() - 1)]);
    };
    std::vector<Vec4> line;
    for(int i = 0; i + 1 < count; ++i)
    {
        const int steps = count < 3 ? 1 : (fine ? 5 : 3) + int(glm::distance(Vec3(knot(i)), Vec3(knot(i + 1))) / 2);
        // A piece leaves out its end, since the next piece begins with it. Only the last piece
        // adds it.
        for(int k = 0; k < steps + (i + 2 == count); ++k)
        {
            const float t = float(k) / steps;
            // A Catmull-Rom curve: it passes through b at t = 0 and through c at t = 1, while a
            // and d shape its direction there.
            const Vec4 a = knot(i - 1), b = knot(i), c = knot(i + 1), d = knot(i + 2);
            line.push_back((2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t + (3.f * b - a - 3.f * c + d) * t * t * t) /
                           2.f);
        }
    }
    const Vec4 start = line.front(), end = line.back();
    const Vec3 back = glm::normalize(Vec3(line[0] - line[1])), on = glm::normalize(Vec3(end - line[line.size() - 2]));
    line.erase(line.begin());
    line.pop_back();
    const int bends = fine ? 3 : 2;
    for(int k = 0; k <= bends; ++k)
    {
        // Each cap is a half sphere, so the tube grows by its radius at both ends. With 3 bends
        // the angles are 0, 30, 60 and 90 degrees: the first restores the ring removed above, and
        // the last keeps 1 percent of the radius so that its points do not coincide.
        const float angle = pi / 2 * k / bends, sine = std::sin(angle), width = std::max(std::cos(angle), 0.01f);
        line.insert(line.begin(), Vec4(Vec3(start) + back * start.w * sine, start.w * width));
        line.push_back(Vec4(Vec3(end) + on * end.w * sine, end.w * width));
    }

    std::vector<std::pair<Vec3, Vec3>> axes;
    // The first axis must not be parallel to the tube, or the projection below would leave nothing
    // of it.
    Vec3 side = std::abs(back.z) > 0.9f ? Vec3(1, 0, 0) : Vec3(0, 0, 1);
    for(std::size_t i = 0; i < line.size(); ++i)
    {
        const Vec3 along = glm::normalize(Vec3(line[std::min(i + 1, line.size() - 1)] - line[i ? i - 1 : 0]));
        // Each ring takes over the axis of the ring before and only makes it perpendicular again,
        // so the tube does not twist along its bends.
        side = glm::normalize(side - along * glm::dot(side, along));
        axes.emplace_back(side, glm::cross(along, side));
    }
    Shape shape;
    const int columns = fine ? 12 : 8;
    Net net{int(line.size()), columns, {}, [](int, int, Vec3) { return vec2(0); }};
    net.at = [&](int i, int j) {
        const float angle = 2 * pi * float(j % columns) / columns;
        return Vec3(line[i]) + line[i].w * (axes[i].first * std::cos(angle) * flat + axes[i].second * std::sin(angle));
    };
    net.AddTo(shape.surface);
    return shape;
}

// An upright picture, centred at the part's position.
static Shape Drawing(const Fields &part, const Labels::Drawing &drawing)
{
    const Vec3 size = part.Vector("size", Vec3(1));
    Shape shape;
    Solid &solid = shape.surface;
    // Each cell has a label of its own, numbered row by row from the top, so neighbouring cells
    // cannot share points. With 2 columns and a width of 1, column 0 reaches from x = -0.5 to 0.
    for(int row = 0; row < drawing.rows; ++row)
        for(int column = 0; column < drawing.columns; ++column)
        {
            const std::uint32_t first = solid.points.size();
            for(const auto &[x, y] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}})
                solid.points.push_back({.at = Vec3((float(column + x) / drawing.columns - 0.5f) * size.x,
                                                   (0.5f - float(row + 1 - y) / drawing.rows) * size.y, 0),
                                        .normal = Vec3(0, 0, 1),
                                        .u = float(x),
                                        .v = float(y),
                                        .label = drawing.first + row * drawing.columns + column});
            solid.corners.insert(solid.corners.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        }
    return shape;
}

// Copies the piece behind the points that the solid already has, which is why its corners are
// raised by `first`. Normals are turned by the same matrix; that holds for rotations and
// mirroring, but not for uneven scaling.
static void Append(Solid &solid, const Solid &piece, const Matrix &place)
{
    const glm::mat3 turn(place);
    const std::uint32_t first = solid.points.size();
    for(Solid::Point point : piece.points)
    {
        point.at = Vec3(place * Vec4(point.at, 1));
        point.normal = glm::normalize(turn * point.normal);
        solid.points.push_back(point);
    }
    for(std::size_t i = 0; i < piece.corners.size(); i += 3)
    {
        const std::uint32_t a = first + piece.corners[i], b = first + piece.corners[i + 1], c = first + piece.corners[i + 2];
        const Solid::Point &p = solid.points[a], &q = solid.points[b], &r = solid.points[c];
        const Vec3 face = glm::cross(q.at - p.at, r.at - p.at);
        if(glm::dot(face, face) < 1e-12f) // a degenerate triangle at the tip of a lathed shape
            continue;
        // A mirrored copy has its corners the wrong way round, while its normals still point
        // outwards, so they decide the order.
        const bool outwards = glm::dot(face, p.normal + q.normal + r.normal) > 0;
        solid.corners.insert(solid.corners.end(), {a, outwards ? b : c, outwards ? c : b});
    }
}

static void AddPart(std::array<Solid, 2> &solids, const Fields &part, Labels &labels, const Matrix &good)
{
    static constexpr std::pair<const char *, Shape (*)(const Fields &, bool)> shapes[] = {
        {"lathe", Lathe}, {"ball", Ball}, {"box", Box}, {"tube", Tube}, {"bar", Bar}};
    const auto kind = std::find_if(std::begin(shapes), std::end(shapes), [&](const auto &shape) { return part.Has(shape.first); });
    const bool drawn = part.Has("drawing");
    if(kind == std::end(shapes) && !drawn)
        part.Refuse("has no shape");
    const Color color = part.Colour("c");
    const float gloss = part.Get("gloss", part.Has("box") ? 0.4f : 0.5f);
    const Vec3 at = part.Vector("at"), degrees = part.Vector("rot");
    const auto repeat = part.Get<std::vector<float>>("repeat", {1, 0, 0, 0}); // number and distances
    if(repeat.size() != 4)
        part.Refuse("\"repeat\" has not 4 numbers");
    const int sides = part.Get("mirror", false) ? 2 : 1;
    const int around = part.Get("around", 1); // copies at equal angles around the y axis

    constexpr float edge = 2.f / scene::textureSize; // of a label, which would mix with the opposite one because textures repeat
    int label = -1;
    // The fine version comes first because the label is painted for its size; the coarse version
    // reuses the number.
    for(const bool fine : {true, false})
    {
        Shape shape = drawn ? Drawing(part, labels.FindDrawing(part.Get<std::string>("drawing"), part)) : kind->second(part, fine);
        if(part.Has("paint") && fine)
            label = labels.Paint(*part.Find("paint"), part, shape.size.x, shape.size.y, shape.wrap);
        for(Solid::Point &point : shape.surface.points)
        {
            point.color = color;
            point.gloss = gloss;
            if(drawn || label < 0)
                continue;
            point.label = label;
            point.u = glm::mix(edge, 1 - edge, point.u);
            point.v = glm::mix(edge, 1 - edge, point.v);
        }
        for(int k = 0; k < int(repeat[0]); ++k)
            for(int copy = 0; copy < sides * around; ++copy)
            {
                // Each call multiplies from the right, so a point passes them in reverse: rotated
                // about z, x and y, moved, mirrored, then turned around the axis and with the
                // whole good. With "mirror" and 3 around, copies 0 to 5 are turned by 0, 0, 120,
                // 120, 240 and 240 degrees, and the odd ones are mirrored.
                Matrix place = glm::rotate(good, 2 * pi * float(copy / sides) / float(around), Vec3(0, 1, 0));
                place = glm::scale(place, Vec3(copy % sides ? -1 : 1, 1, 1));
                place = glm::translate(place, at + Vec3(repeat[1], repeat[2], repeat[3]) * float(k));
                place = glm::rotate(place, glm::radians(degrees.y), Vec3(0, 1, 0));
                place = glm::rotate(place, glm::radians(degrees.x), Vec3(1, 0, 0));
                place = glm::rotate(place, glm::radians(degrees.z), Vec3(0, 0, 1));
                Append(solids[fine ? 0 : 1], shape.surface, place);
            }
    }
    part.Done();
}

std::array<Solid, 2> BuildParts(const Json &parts, const std::string &where, Labels &labels, float turn)
{
    std::array<Solid, 2> solids;
    const Matrix good = glm::rotate(Matrix(1), glm::radians(turn), Vec3(0, 1, 0));
    int number = 0;
    for(const Json &part : parts)
        AddPart(solids, Fields(part, where + ", part " + std::to_string(++number)), labels, good);
    return solids;
}
