#pragma once
#include "engine/graphics/Effect.h"
#include "engine/gui/Picture.h"

namespace gui
{
// An effect at a graph's place, drawn in the order of the UI. Its middle is the graph's; those that leave a trail stay behind on the
// stage when the graph moves.
class EffectGuest final : public Graph::Guest
{
public:
    EffectGuest(const Graph &host, std::string_view name);

    Effect effect;
    bool stays = false; // also when it is over, to be played again

    void Step(float seconds) override;
    void Draw(Canvas &canvas, const Graph &host) override;
    bool Over() const override { return !stays && effect.Over(); }

private:
    const Graph &host;
};

// At a graph it takes the place of what was there; in a component it plays over all of it, at its middle.
EffectGuest &PlayEffect(Object &place, const std::string &name);
}
