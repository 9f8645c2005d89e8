#pragma once
#include "engine/graphics/Effect.h"
#include "engine/gui/Picture.h"

namespace gui
{
// An effect in the UI, centred on a graph and drawn in the UI's order. When the graph moves, effects that leave a trail keep their
// particles in place.
class EffectGuest final : public Graph::Guest
{
public:
    EffectGuest(const Graph &host, std::string_view name);

    Effect effect;
    bool stays = false; // not removed at its end, so that it can be played again

    void Step(float seconds) override;
    void Draw(Canvas &canvas, const Graph &host) override;
    bool Over() const override { return !stays && effect.Over(); }

private:
    const Graph &host;
};

// In a graph it replaces the current content. In a component it plays at the centre, on top of everything.
EffectGuest &PlayEffect(Object &place, const std::string &name);
}
