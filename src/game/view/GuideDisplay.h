#pragma once
#include "engine/base/Geometry.h"
#include "frame/GameTypes.h"
#include <optional>
#include <string>

// The moments at which guides start, continue and end.
enum class GuideTimeType
{
    OnGameStart = 0,
    OnFirstLevelGoodClick = 1,
    OnGoodEliminate = 2,
    OnPropUsed = 3,
    OnNotNormalBlockGuide = 4, // a booster's good may have become visible
    OnNotNormalBlockClick = 5,
    OnConveyorModeGuideOver = 6,
    OnBottomLockModeGuideOver = 7,
    OnLinkBoardGuideOver = 8,
    OnIceBlockGuideOver = 9,
    OnFirstLevelGuideOver = 10,
    OnCurtainBoardGuideOver = 11,
    OnBombBlockGuideOver = 12,
    OnLockBoardGuideOver = 13,
    OnLockBoardNormalGuideOver = 14,
    OnBoxGuideOver = 15,
    OnWatchAD = 16
};

// The content of a guide: its text and what it highlights. Positions are in pixels, as in Hud.
struct GuideLook
{
    std::string tip{};              // text key; empty: no text
    std::optional<Vec2> good{};     // the hand taps here
    std::optional<Rect> area{};     // on the board or the tray; the arrow points down at it, unless there is a prop
    std::optional<Rect> band{};     // a strip across the whole screen that stays bright
    std::optional<PropType> prop{}; // the only button that can be tapped
    bool showsTargets = false;      // highlights the collect targets
    bool isDark = true;             // dims everything that is not highlighted

    bool operator==(const GuideLook &) const = default;
};

// The interface through which guides are displayed. This base class shows nothing.
class GuideDisplay
{
public:
    virtual ~GuideDisplay() = default;

    virtual void ShowGuide(const GuideLook &) {}                             // replaces the previous guide
    virtual void SetUiOnClick(GuideTimeType /*next*/, bool /*whenTyped*/) {} // the next tap reports this moment to the guides
    virtual void HideGuide() {}                                              // removes the guide and all its parts
    virtual bool HasMoved() const { return false; } // the screen has another size, so the guide must be shown again
};
