/*
 * Reads an SVG transform into one matrix and carries it over to an element's position, scale and
 * rotation. Matrix::Of multiplies the operations together in their written order, and Apply splits
 * the result again, because an element stores these parts separately.
 */
#include "packer/ui/Matrix.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cmath>
#include <numbers>

// The product applies m first and then this matrix. Moving by 10 times scaling by 2 takes x = 5 to
// 10 and then to 20.
Matrix Matrix::operator*(const Matrix &m) const
{
    const Vec2 at = (*this)({m.x, m.y});
    return {a * m.a + c * m.b, b * m.a + d * m.b, a * m.c + c * m.d, b * m.c + d * m.d, at.x, at.y};
}

float Matrix::Scale() const { return std::max(std::hypot(a, b), std::hypot(c, d)); }

// The toolkit turns and scales about the pivot.
void Matrix::Apply(gui::ElementData &element) const
{
    // The pivot has to land where the matrix puts it, so the position is found from there. With
    // size 100 by 40, pivot 0.5 0.5 and scale(2), the pivot goes from 50 20 to 100 40 and the
    // position becomes 50 20.
    const Vec2 arm = element.pivot * element.size;
    element.position = (*this)(element.position + arm) - arm;
    if(OnlyMoves())
        return;
    const float across = std::hypot(a, b), down = std::hypot(c, d);
    // A negative determinant means mirrored. The mirroring goes into the horizontal scale and is
    // taken out of the angle, so scale(-1 1) gives no turn, while scale(1 -1) gives a mirrored
    // width and half a turn.
    const bool mirrored = a * d < b * c;
    element.scale = element.scale * Vec2{mirrored ? -across : across, down};
    element.rotation += std::atan2(mirrored ? -b : b, mirrored ? -a : a) * 180 / std::numbers::pi_v<float>;
}

static Matrix Moved(Vec2 way) { return {1, 0, 0, 1, way.x, way.y}; }

static Matrix Turned(float degrees)
{
    const float angle = degrees * std::numbers::pi_v<float> / 180, s = std::sin(angle), c = std::cos(angle);
    return {c, s, -s, c};
}

Matrix Matrix::Of(const Node &node)
{
    Matrix matrix;
    std::string text = node.Text("transform");
    // Each round takes one operation off the front of the text. Without a transform the matrix
    // stays the identity.
    while(text.find_first_not_of(" ,") != std::string::npos)
    {
        const std::size_t open = text.find('('), close = text.find(')');
        const std::vector<std::string> name = SplitWords(text.substr(0, open));
        if(open == std::string::npos || close == std::string::npos || close < open || name.size() != 1)
            node.Fail(Format("transform=\"{0}\": expected such as \"translate(90 560) scale(1.2) rotate(12)\"", node.Text("transform")));
        std::string list = text.substr(open + 1, close - open - 1);
        std::replace(list.begin(), list.end(), ',', ' ');
        std::vector<float> n;
        for(const std::string &word : SplitWords(list))
            n.push_back(float(ToNumber(word)));
        // A single number for translate moves only sideways; a single one for scale counts for
        // both directions, as n.back() is then also n[0].
        if(name[0] == "translate" && (n.size() == 1 || n.size() == 2))
            matrix = matrix * Moved({n[0], n.size() == 2 ? n[1] : 0});
        else if(name[0] == "scale" && (n.size() == 1 || n.size() == 2))
            matrix = matrix * Matrix{n[0], 0, 0, n.back()};
        else if(name[0] == "rotate" && n.size() == 1)
            matrix = matrix * Turned(n[0]);
        else if(name[0] == "rotate" && n.size() == 3)
            matrix = matrix * Moved({n[1], n[2]}) * Turned(n[0]) * Moved({-n[1], -n[2]});
        else
            node.Fail(Format("transform=\"{0}\": expected translate, scale or rotate", node.Text("transform")));
        text = text.substr(close + 1);
    }
    return matrix;
}
