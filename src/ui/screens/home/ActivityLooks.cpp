/*
 * Describes each activity's home-screen button in one constant table and opens the right screen
 * when it is tapped. A row names parts of the button and points at small functions that copy
 * values from the activity's face into it; fields a row leaves out keep the defaults of the
 * struct. A tap goes from Find to Open, which first offers it to the activity itself and otherwise
 * asks ScreenFor for the window. The break-ice offer is a shared condition: it changes both the
 * look of the "no ads" button and the screen that ScreenFor picks.
 */
#include "ui/screens/home/ActivityLooks.h"
#include "activities/core/Activity.h"
#include "data/config/GameConfigData.h"
#include "data/player/AdData.h"
#include "frame/GameUtils.h"
#include "frame/SharedNames.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/common/TimeLeft.h"
#include <algorithm>

using Button = ActivityLook::Button;
using Face = const ActivityFace &;
using Type = ActivityType;
using enum UISortingOrder;

// Rank 3 gives "3". Zero or less gives an empty text, which matches the rows that hide the rank's
// background unless the rank is above 0.
static std::string Rank(Face face) { return face.rank > 0 ? ToText(face.rank) : ""; }
// A count of 2 and a limit of 5 give "2/5".
static std::string CountOfLimit(Face face) { return Format("{0}/{1}", face.count, face.limit); }

// The personal offer has no button of its own. While it runs, it replaces the "no ads" button.
static const ActivityBase *BreakIceGift()
{
    // Looked up again on each call, so callers follow the offer's state at that moment. Null
    // stands both for an offer that does not exist and for one that is not ready.
    const ActivityBase *gift = ActivityBase::Find(Type::ActivityBreakIce);
    return gift && gift->Face().ready ? gift : nullptr;
}

// Runs as `show`, so the number and the signs of a full pig change only when the activity's data
// does.
static void UpdateLittlePigActivityUI(Button &button, Face face)
{
    // Full means that the two numbers are equal: 19 of 20 hides the bubble, the text and the bar,
    // and 20 of 20 shows them.
    const bool full = face.count == face.limit;
    button.m_Text_NumInPig.SetText(ToText(face.count));
    button.m_PigIcon.m_Tex_Bubble.SetVisible(full);
    button.m_PigIcon.m_Text_Full.SetVisible(full);
    button.m_LittlePigPB.SetVisible(full);
    button.m_LittlePigPB.m_title.SetVisible(false);
    // The bar is visible only when the pig is full, so it can stay at its own maximum and needs no
    // limit from the face.
    button.m_LittlePigPB.SetValue(button.m_LittlePigPB.Maximum());
}

// Ignores its own face, because the countdown belongs to another activity. It runs as `tick`, so
// the button also changes when the offer starts or ends without any news about the "no ads"
// activity.
static void UpdateActivityNoADUI(Button &button, Face)
{
    const ActivityBase *gift = BreakIceGift();
    button.m_NoAdIcon.m_button_type.Select(gift ? "ice" : "ads");
    // Both branches write to the same text, so the one without an offer has to replace the last
    // countdown.
    if(gift)
        button.m_Text_InNoAd.SetText(TimeLeft(gift->Face().endTime));
    else
        GameUtils::SetLang(button.m_Text_InNoAd);
}

static void UpdateNewPlayerBundleActivityUI(Button &button, Face)
{
    // The percentage comes from the game configuration and not from the face: 60 is shown as
    // "60%".
    button.m_NewPlayerBundleIcon.m_OffTag.SetTitle(Format("{0}%", GameEntry::DataManager().GameConfigData.NewPlayerBundlePriceOff));
}

static void UpdateBattlePassActivityUI(Button &button, Face face)
{
    // Rewards alone are not enough: the button's lock must already be on its "unlocked" page. Set
    // the lock before calling this, or the dot follows the old state.
    const bool red = face.waiting != 0 && button.m_IsLock.PageName() == "unlocked";
    button.m_RedDotBG.SetVisible(red);
    button.m_RedDotNum.SetVisible(red);
    button.m_RedDotNum.SetText(ToText(face.waiting));
}

static void UpdateDayOfWeekActivityUI(Button &button, Face face)
{
    // The button and the two icons inside it have separate controllers for the same theme. All
    // three must change together.
    for(gui::Controller *day : {&button.m_DayOfWeekType, &button.m_TuesdayIcon.m_DayOfWeekType, &button.m_ThursdayIcon.m_DayOfWeekType})
        day->Select(face.theme);
}

static void UpdateTeamShoppingActivityUI(Button &button, Face face)
{
    button.m_TeamShoppingIcon.m_hasReward.Select(face.waiting > 0 ? "yes" : "no");
    // Depends on the button's place: with a parent 1080 wide, x = 900 selects "right", while 540
    // or less selects "left". A button that moves afterwards keeps the old side until this runs
    // again.
    button.m_TeamShoppingIcon.m_leftOrRight.Select(button.X() > button.Parent()->Width() / 2 ? "right" : "left");
}

static void UpdateStreakClimbActivityUI(Button &button, Face face)
{
    button.m_StreakClimbIcon.m_Jewel.m_Text_Index.SetText(ToText(face.count));
    button.m_StreakClimbIcon.m_SkinType.Select(face.theme);
}

static void UpdateTreasureHuntingActivityUI(Button &button, Face face)
{
    // Three waiting rewards show "3". With none waiting, a ready activity shows "!". If neither
    // holds, the mark is hidden and its text does not matter.
    button.m_RedTip.SetVisible(face.waiting > 0 || face.ready);
    button.m_RedTip.m_n1.SetText(face.waiting > 0 ? ToText(face.waiting) : "!");
}

// clang-format off
static const ActivityLook looks[] = {
    {.type = Type::StarChest, .screen = StarChestUIWin_UIView,
     .bar = "StarChestPB", .motions = {"StarChestIcon.Ef_Chest"}},
    {.type = Type::LevelChect, .screen = LevelChestUIWin_UIView,
     .bar = "LevelChestPB", .motions = {"LevelChestIcon.Ef_Chest"}},
    {.type = Type::LittlePig, .screen = PiggyBankUIWin_UIView, .openedWith = 1, .adPosition = AdArea::PiggyBank,
     .show = UpdateLittlePigActivityUI, .motions = {"PigIcon.Ef_Light", "PigIcon.loader.Ef_Light"}},
    {.type = Type::NoAd, .screen = RemoveAdWin_UIView,
     .tick = UpdateActivityNoADUI, .motions = {"NoAdIcon.Ef_Text", "NoAdIcon.loader.Ef_Light"}},
    {.type = Type::NoAdBundle, .screen = NoAdBundleUIWin_UIView,
     .motions = {"NoAdBundleIcon.Ef_Chest", "Ef_TagScale"}},
    {.type = Type::Race,
     .time = "Text_RaceTime", .tick = [](Button &b, Face f) { b.m_RaceIcon.m_Text_Rank.SetText(Rank(f)); b.m_RaceIcon.m_RankBG.SetVisible(f.rank > 0); },
     .rankIcon = "RaceIcon"},
    {.type = Type::NewPlayerBundle, .screen = NewPlayerBundleUIWin_UIView, .openedWith = 3,
     .time = "Text_InNewPlayerBundle", .show = UpdateNewPlayerBundleActivityUI, .motions = {"NewPlayerBundleIcon.Ef_Jump", "Ef_TagScale"}},
    {.type = Type::LimitedGifts, .screen = LimitGiftUI_UIView,
     .time = "Text_InLimitGift", .tick = [](Button &b, Face f) { b.m_Text_LimitGiftsPriceOff.SetText(f.discount); },
     .motions = {"LimitGiftIcon.Ef_Jump", "Ef_TagScale"}},
    {.type = Type::BattlePass, .screen = BattlePassActivityUI_UIView, .preview = BattlePassStartUI_UIView, .adPosition = AdArea::BattlePass,
     .time = "Text_InBattlePass", .show = UpdateBattlePassActivityUI},
    {.type = Type::DailyChallenge, .screen = DailyActivityUI_UIView, .guideStep = "每日挑战第一步指引"},
    {.type = Type::DayOfWeek, .screen = DayOfWeekActivityUI_UIView,
     .time = "Text_InDayOfWeek", .show = UpdateDayOfWeekActivityUI, .motions = {"TuesdayIcon.t0", "ThursdayIcon.t0"}},
    {.type = Type::EndlessTreasure, .screen = EndlessTreasureUI_UIView, .adPosition = AdArea::EndlessTreasure,
     .time = "Text_EndlessTreasureTime", .show = [](Button &b, Face f) { b.m_EndlessTreasureIcon.m_Ctrl_Festival.Select(f.theme); }},
    {.type = Type::ActivityDungeon, .screen = DungeonUI_UIView, .preview = DungeonPopUI_UIView,
     .time = "Text_InActivityDungeon", .show = [](Button &b, Face f) { b.m_ActivityDungeonIcon.m_DungeonType.Select(f.theme); }},
    {.type = Type::ActivityModeRace,
     .time = "Text_ModeRaceTime", .motions = {"ModeRaceIcon.Ef_Chest"}},
    {.type = Type::ActivityTeamShopping,
     .time = "Text_TeamShopping", .show = UpdateTeamShoppingActivityUI, .motions = {"TeamShoppingIcon.Ef_Jump", "TeamShoppingIcon.Tag.Ef_Move"}},
    {.type = Type::ActivityStreakClimb, .screen = StreakClimbUI_UIView, .preview = PreviewStreakClimbUI_UIView,
     .time = "Text_StreakClimb", .show = UpdateStreakClimbActivityUI},
    {.type = Type::StreakRank,
     .time = "Text_StreakRank", .tick = [](Button &b, Face f) { b.m_StreakRankIcon.m_Text_Rank.SetText(Rank(f)); b.m_StreakRankIcon.m_RankBG.SetVisible(f.rank > 0); },
     .rankIcon = "StreakRankIcon", .motions = {"StreakRankIcon.Tr_CupJump"}},
    {.type = Type::ActivityFestival, .screen = ActivityFestivalUI_UIView,
     .time = "Text_InFes", .show = [](Button &b, Face f) { b.m_FestivalGiftIcon.m_FestivalType.Select(f.theme); },
     .tick = [](Button &b, Face f) { b.m_FestivalGiftIcon.m_OffTag.SetTitle(f.discount); }, .motions = {"FestivalGiftIcon.Ef_Jump"}},
    {.type = Type::ActivityWatchAds, .screen = WatchAdsWin_UIView, .adPosition = AdArea::WatchAds,
     .time = "Text_InWatchAds", .tick = [](Button &b, Face f) { b.m_Text_Progress.SetText(CountOfLimit(f)); }},
    {.type = Type::ActivityPreroundBuff, .screen = PreroundBuffWin_UIView, .adPosition = OfferName::Boosters,
     .time = "Text_PreBuff"},
    {.type = Type::TreasureHunting, .screen = TreasureHuntingUI_UIView, .preview = PreviewTreasureHuntingUI_UIView,
     .time = "Text_TreasureHunting", .show = UpdateTreasureHuntingActivityUI},
    {.type = Type::NewTreasure, .screen = NewTreasureUI_UIView, .adPosition = "广告区新宝藏",
     .time = "Text_NewTreasureTime", .show = [](Button &b, Face f) { b.m_NewTreasureIcon.m_Ctrl_Theme.Select(f.theme); }},
    {.type = Type::CrossRiver,
     .time = "Text_CrossRiver", .tick = [](Button &b, Face f) { b.m_CrossRvierIcon.m_Ctrl_RedTip.Select(f.ready ? "yes" : "no"); }},
    {.type = Type::ActivityInstance,
     .time = "Text_Instance", .show = [](Button &b, Face f) { b.m_InstanceIconCom.m_InstanceRedTip.SetVisible(f.ready); }},
    {.type = Type::ActivityTurnTable, .screen = ActivityTurnTableUI_UIView,
     .tick = [](Button &b, Face f) { b.m_Text_TurnTable.SetText(CountOfLimit(f)); }},
};
// clang-format on

std::span<const ActivityLook> ActivityLook::All() { return looks; }

// The result points into the static table, so callers may keep it and must not free it.
const ActivityLook *ActivityLook::Find(ActivityType type)
{
    // Searches from the top, so the first row would win if a type were listed twice.
    const auto look = std::find_if(std::begin(looks), std::end(looks), [type](const ActivityLook &one) { return one.type == type; });
    return look == std::end(looks) ? nullptr : look;
}

// A locked activity can be opened too, and shows a preview.
std::optional<UISortingOrder> ActivityLook::ScreenFor(const ActivityBase &activity) const
{
    // The offer goes before the screens of both activities, locked or not, although only the NoAd
    // row has a function that changes its button.
    if((type == Type::NoAd || type == Type::NoAdBundle) && BreakIceGift())
        return BreakIceUI_UIView;
    // A locked activity without a preview still gets its normal screen. A row with neither, such
    // as Race, gives an empty result, and Open then shows no window.
    return preview && !activity.ActivityCanOpen() ? preview : screen;
}

void ActivityLook::Open() const
{
    // Without an activity nothing opens and nothing is reported.
    ActivityBase *activity = ActivityBase::Find(type);
    if(!activity)
        return;
    // SelectOpenUI must come first, since true means that the activity has dealt with the tap.
    // ScreenFor is not even called then.
    const std::optional<UISortingOrder> next = activity->SelectOpenUI() ? std::nullopt : ScreenFor(*activity);
    // Only the row's normal screen receives the argument, for example 1 for LittlePig; a preview
    // is opened without it. `next` is tested first because two empty optionals compare as equal.
    if(next && next == screen && openedWith)
        GameEntry::UIManager().OpenUI(*next, *openedWith);
    else if(next)
        GameEntry::UIManager().OpenUI(*next);
    // Counts the tap even if the activity handled it itself or no window was opened.
    if(adPosition)
        GameEntry::DataManager().AdData.TraceAdAdactivity(true, adPosition);
}
