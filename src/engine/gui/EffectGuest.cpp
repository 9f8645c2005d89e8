/*
 * Draws an effect inside the UI, hosted by a graph. PlayEffect finds or creates that graph and
 * gives it an EffectGuest, whose Step advances the effect and whose Draw turns the graph's place
 * into a matrix. Effects that move are handled in stage coordinates, others relative to the
 * graph's middle.
 */
#include "engine/gui/EffectGuest.h"
#include "engine/graphics/Canvas.h"
#include "engine/gui/Component.h"

namespace gui
{
EffectGuest::EffectGuest(const Graph &host, std::string_view name) : effect(name), host(host) {}

static Vec2 OnStage(const Graph &host)
{
    const Vec2 middle = host.ToStage(host.Size() / 2);
    // The effect's y axis points up, the stage's down: (200, 300) becomes (200, -300).
    return {middle.x, -middle.y};
}

void EffectGuest::Step(float seconds) { effect.Step(seconds, effect.Moves() ? OnStage(host) : Vec2()); }

void EffectGuest::Draw(Canvas &canvas, const Graph &)
{
    if(canvas.dry)
        return;
    // The effect's origin and axes in pixels
    const Canvas::Transform &t = canvas.transform;
    const Vec2 half = host.Size() / 2, start = effect.Moves() ? host.FromStage({0, 0}) : half;
    const Vec2 right = effect.Moves() ? host.FromStage({1, 0}) : half + Vec2{1, 0},
               up = effect.Moves() ? host.FromStage({0, -1}) : half - Vec2{0, 1};
    const Vec2 origin = t(start), x = t(right) - origin, y = t(up) - origin;
    // Maps pixels to the range -1 to 1 with y up: on an 800 x 600 canvas, (400, 300) becomes (0,
    // 0).
    const Vec2 pixel = Vec2{2, -2} / canvas.Size();
    const float matrix[] = {x.x * pixel.x,          x.y * pixel.y,          0, 0, // clang-format off
                            y.x * pixel.x,          y.y * pixel.y,          0, 0,
                            0,                      0,                      0, 0,
                            origin.x * pixel.x - 1, origin.y * pixel.y + 1, 0, 1}; // clang-format on
    canvas.Flush();
    effect.Draw(matrix, canvas.color.a);
}

EffectGuest &PlayEffect(Object &place, const std::string &name)
{
    Graph *graph = dynamic_cast<Graph *>(&place);
    if(!graph)
    {
        // Throws std::bad_cast if the place is neither a graph nor a component.
        Component &component = dynamic_cast<Component &>(place);
        graph = component.Find<Graph>(name);
        if(!graph)
        {
            graph = &component.AddNew(std::make_unique<Graph>());
            graph->SetName(name);
            graph->SetTouchable(false);
        }
        graph->SetSize(component.Size());
    }
    return graph->SetNewGuest(std::make_unique<EffectGuest>(*graph, name));
}
}
