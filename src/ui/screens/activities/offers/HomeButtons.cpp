/*
 * Registers the home buttons of six offers, each with a static RegisterLook that pairs an activity
 * type with a screen and optional hooks. The hooks write into the Button they are given and keep
 * no state of their own; what they show comes from the activity's face, the game configuration or
 * the running personal offer. Both ad-removal entries ask the same function for a substitute
 * screen, so both name the personal offer's screen while that offer is ready.
 */
#include "activities/core/ActivityBase.h"
#include "data/player/GameConfigData.h"
#include "engine/base/Text.h"
#include "frame/GameUtils.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/ActivityLook.h"

using Button = ActivityLook::Button;
using enum UISortingOrder;

// ---- no ads ----

// The personal offer has no button of its own. While it runs, it replaces the "no ads" button.
static const ActivityBase *BreakIceGift()
{
    // An activity that is missing and one whose face is not ready are treated alike: both give
    // null, which the callers take as "keep the ordinary ad offer".
    const ActivityBase *gift = ActivityBase::Find(ActivityType::ActivityBreakIce);
    return gift && gift->Face().ready ? gift : nullptr;
}

// An empty result means no substitute, so the entry's own `screen` stands. It is worked out at
// each call, not at registration, and so follows the current state of the offer.
static std::optional<UISortingOrder> BreakIceScreen() { return BreakIceGift() ? std::optional(BreakIceUI_UIView) : std::nullopt; }

static void ShowNoAdOrBreakIce(Button &button, const ActivityFace &)
{
    // The face passed in is ignored, because the end time shown below comes from the gift's own
    // face.
    const ActivityBase *gift = BreakIceGift();
    button.m_NoAdIcon.m_button_type.Select(gift ? "ice" : "ads");
    // Both branches write the same text field. Without the second one, the last count-down would
    // stay on the button after the offer has ended.
    if(gift)
        button.m_Text_InNoAd.SetText(TimeLeft(gift->Face().endTime));
    else
        GameUtils::SetLang(button.m_Text_InNoAd);
}

static const RegisterLook noAd({.type = ActivityType::NoAd,
                                .screen = RemoveAdWin_UIView,
                                .instead = BreakIceScreen,
                                .tick = ShowNoAdOrBreakIce,
                                .motions = {"NoAdIcon.Ef_Text", "NoAdIcon.loader.Ef_Light"}});
// Without a tick hook, only the screen is substituted here; the picture and text of this button
// stay as they are.
static const RegisterLook noAdBundle({.type = ActivityType::NoAdBundle,
                                      .screen = NoAdBundleUIWin_UIView,
                                      .instead = BreakIceScreen,
                                      .motions = {"NoAdBundleIcon.Ef_Chest"}});

// ---- gifts ----

static void ShowNewPlayerDiscount(Button &button, const ActivityFace &)
{
    // The discount is a number from the configuration, so the percent sign is added here: 30
    // becomes "30%". The two offers below take a text from the face and show it unchanged.
    button.m_NewPlayerBundleIcon.m_OffTag.SetTitle(Format("{0}%", GameEntry::DataManager().GameConfigData.NewPlayerBundlePriceOff));
}
static void ShowLimitedGiftsDiscount(Button &button, const ActivityFace &face) { button.m_Text_LimitGiftsPriceOff.SetText(face.discount); }
static void ShowFestival(Button &button, const ActivityFace &face) { button.m_FestivalGiftIcon.m_FestivalType.Select(face.theme); }
static void ShowFestivalDiscount(Button &button, const ActivityFace &face) { button.m_FestivalGiftIcon.m_OffTag.SetTitle(face.discount); }

static const RegisterLook newPlayerBundle({.type = ActivityType::NewPlayerBundle,
                                           .screen = NewPlayerBundleUIWin_UIView,
                                           .time = "Text_InNewPlayerBundle",
                                           .show = ShowNewPlayerDiscount,
                                           .motions = {"NewPlayerBundleIcon.Ef_Jump", "NewPlayerBundleIcon.OffTag.Ef_TagScale"}});
static const RegisterLook limitedGifts({.type = ActivityType::LimitedGifts,
                                        .screen = LimitGiftUI_UIView,
                                        .time = "Text_InLimitGift",
                                        .tick = ShowLimitedGiftsDiscount,
                                        .motions = {"LimitGiftIcon.Ef_Jump", "Ef_TagScale"}});
// The theme is set by the show hook and the discount by the tick hook, so a new discount reaches
// the button with a tick.
static const RegisterLook festival({.type = ActivityType::ActivityFestival,
                                    .screen = ActivityFestivalUI_UIView,
                                    .time = "Text_InFes",
                                    .show = ShowFestival,
                                    .tick = ShowFestivalDiscount,
                                    .motions = {"FestivalGiftIcon.Ef_Jump", "FestivalGiftIcon.OffTag.Ef_TagScale"}});
static const RegisterLook preroundBuff({.type = ActivityType::ActivityPreroundBuff,
                                        .screen = PreroundBuffWin_UIView,
                                        .adPosition = OfferName::Boosters,
                                        .time = "Text_PreBuff"});
