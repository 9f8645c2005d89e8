#pragma once
#include "engine/base/Geometry.h"
#include "frame/GameTypes.h"
#include <functional>
#include <optional>
#include <string>

// What a guide says, and what it points at: a place on the board, the one prop that can be tapped now, or the goods to be found.
struct GuideLook
{
    std::string tip; // the key of its words; empty: none
    std::optional<Vec2> place;
    std::optional<Rect> area; // on the board or the tray
    std::optional<PropType> prop;
    bool isDark = false; // but for what it points at
    bool showsTargets = false;
};

// What the guides ask of the screen. This one shows nothing. Places are pixels, as in Hud.
class GuideDisplay
{
public:
    virtual ~GuideDisplay() = default;

    virtual void ShowGuide(const GuideLook &) {}                   // in place of the one before
    virtual void HideGuide() {}                                    // and all that came with it
    virtual void SetUiOnClick(std::function<void()> /*tapped*/) {} // the next tap anywhere; nothing: whoever waited waits no longer
};
