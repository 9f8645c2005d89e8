#pragma once
#include "engine/base/Geometry.h"
#include "frame/GameTypes.h"
#include <optional>
#include <string>

// The moments of a level at which guides begin, go on and end.
enum class GuideTimeType
{
    OnGameStart = 0,
    OnFirstLevelGoodClick = 1,
    OnGoodEliminate = 2,
    OnPropUsed = 3,
    OnNotNormalBlockGuide = 4, // a booster's good may have come into sight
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

// What a guide says, and what it points at. Places are pixels, as in Hud.
struct GuideLook
{
    std::string tip;              // the key of its words; empty: none
    std::optional<Vec2> good;     // the hand taps it
    std::optional<Rect> area;     // on the board or the tray; the hand points down at it
    std::optional<Rect> band;     // stays bright from edge to edge, between its lower and its upper side
    std::optional<PropType> prop; // the only button that can be tapped
    bool showsTargets = false;    // the goods to be found
    bool isDark = true;           // but for what it points at

    bool operator==(const GuideLook &) const = default;
};

// What the guides ask of the screen. This one shows nothing.
class GuideDisplay
{
public:
    virtual ~GuideDisplay() = default;

    virtual void ShowGuide(const GuideLook &) {}                             // in place of the one before
    virtual void SetUiOnClick(GuideTimeType /*next*/, bool /*whenTyped*/) {} // the next tap tells the guides of this moment
    virtual void HideGuide() {}                                              // and all that came with it
};
