#pragma once
#include "activities/cross_river/ActivityCrossRiver.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"

namespace GuiActivityJumpOverCave
{
class UI_JumpOverCaveAvatarCom;
}
using RiverAvatar = GuiActivityJumpOverCave::UI_JumpOverCaveAvatarCom;

// The run has two sets of screens, built from the same descriptions: rocks in a cave, which the activity opens, and rafts on open water.
struct RiverLook
{
    bool water; // the page of each description's Look controller
    UISortingOrder board, start, matching, result, rules;

    bool AnyShowing() const;
};

inline constexpr RiverLook CaveLook = {false,
                                       UISortingOrder::JumpOverCaveUI_UIView,
                                       UISortingOrder::JumpOverCaveStartUI_UIView,
                                       UISortingOrder::JumpOverCaveStartTipUI_UIView,
                                       UISortingOrder::JumpOverCaveEndTipUI_UIView,
                                       UISortingOrder::JumpOverCaveTipUI_UIView};
inline constexpr RiverLook WaterLook = {true,
                                        UISortingOrder::CrossRiverUI_UIView,
                                        UISortingOrder::CrossRiverStartUI_UIView,
                                        UISortingOrder::CrossRiverStartTipUI_UIView,
                                        UISortingOrder::CrossRiverEndTipUI_UIView,
                                        UISortingOrder::CrossRiverTipUI_UIView};

// What the result screen shows. The run has been settled and paid by then.
struct RiverResult
{
    int rewardGoldCnt = 0;
    ActivityCrossRiver::Entrants survivors;
};

ActivityCrossRiver &CrossRiver();

// Base of the screens of a set. It selects the set's look and keeps the activity's IsUIOpened true while any of them shows.
template <class UI> class RiverScreen : public ScreenOf<UI>
{
public:
    explicit RiverScreen(const RiverLook &look) : look(look) {}

protected:
    void OnEnable() override
    {
        this->ui().m_Look.SelectSilently(look.water, true);
        CrossRiver().SetUIState(true);
    }
    void OnDisable() override { CrossRiver().SetUIState(look.AnyShowing()); }

    const RiverLook &look;
};

// One screen class as a member of one set.
template <class View, const RiverLook &set> class InLook final : public View
{
public:
    InLook() : View(set) {}
};
