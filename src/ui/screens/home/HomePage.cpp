/*
 * Fills the home page from the player's data and sends its taps on. InitHome sets up everything in
 * order, and the smaller methods repeat parts of that work when the data, the language, the time
 * or the background changes. Taps on activity buttons arrive through `clicked`, end a guide to
 * that activity and are then passed to its ActivityLook.
 */
#include "ui/screens/home/HomePage.h"
#include "activities/album/CollectionData.h"
#include "activities/chests/ActivityCollect.h"
#include "data/config/ConfigManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/LevelInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/AssetBundleManager.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/ActivityLook.h"
#include "ui/screens/home/UIController.h"

static constexpr float pictureHeight = 1920; // of a place

static DataManager &Data() { return GameEntry::DataManager(); }

HomePage::HomePage(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_HomeUI &page)
    : page(page), buttons(page), guides(screen, buttons), screen(screen)
{
    page.m_Main.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView); });
    page.m_Btn_PlayerGoal.OnClick([this] { OnGoalBtn(); });
    buttons.clicked.Set([this](ActivityType type) { OpenActivityUIByType(type); });
    gui::PlayEffect(page.m_BGEffectPivot.m_BGEffectPivot, "HomeFX");
}

// The notch comes before the background, because OnBGChange reads whether the mirror is visible.
void HomePage::InitHome()
{
    MaskAdaptNotchScreen();
    OnBGChange();
    const int hard = GameEntry::ConfigManager().GetLevelInfoByPlayerLevel(Data().LevelData.levelIndex, true).levelHard;
    // Only difficulties up to 2 have their own icon here; a 3 uses the icon of 0.
    page.m_Main.SetIcon(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, Format("按钮-关卡-难度{0}", hard <= 2 ? hard : 0)));
    page.m_HasPB.Select(Data().Get<ActivityCollect>().ActivityCanShow() ? "True" : "False");
    buttons.InitActivityPosition();
    UpdateActivitiesUIByShowingData();
    InitHomeUIButtons();
    SetTimeInfo();
}

// Draws the goal from the Showing values of its activity, then lets the other buttons do the same.
void HomePage::UpdateActivitiesUIByShowingData()
{
    const ActivityCollect &goal = Data().Get<ActivityCollect>();
    UpdateCollectActivityUI(goal.ShowingChestID);
    GoalBar().SetMaximum(float(goal.GetMaxCntByID(goal.ShowingChestID)));
    GoalBar().SetValue(float(goal.ShowingProgress));
    UpdateCollectCompleteType();
    buttons.UpdateActivitiesUIByShowingData();
}

// Repeats the steps that write texts from code, so that they appear in the new language.
void HomePage::OnLanguage()
{
    InitHomeUIButtons();
    buttons.InitActivitiesButtonLockLanguage();
    SetTimeInfo();
}

void HomePage::SetTimeInfo()
{
    const std::int64_t twice = Data().PlayerGameData.DoubleBuffTime;
    // Only hides the sign. Showing it is left to InitHomeUIButtons, which also checks that the
    // treasure hunt is shown.
    if(twice < 1)
        page.m_Main.m_DoubleCom.SetVisible(false);
    page.m_Main.m_Time_txt.SetText(TimeComponent::GetTimeStringLimitTime(double(twice)));
    buttons.SetTimeInfo();
    GoalBar().m_Text_TimeLimit.SetText(TimeLeft(Data().Get<ActivityCollect>().ActivityEndTime));
}

// ---- background ----

// Keeps the page below the notch while the background covers the whole screen. The background moves down with the counters, which would
// hide its sign, and the gap above it shows its mirrored sky.
void HomePage::MaskAdaptNotchScreen()
{
    const float notch = GameEntry::UIManager().adapterOffsetY;
    // Moves the top up by the notch and adds the same to the height, so the lower edge stays in
    // place: a notch of 80 on a page 1920 high gives y = -80 and a height of 2000.
    page.m_n55.SetY(-notch);
    page.m_n55.SetHeight(page.Height() + notch);
    page.m_BG.SetHeight(page.Height());
    page.m_BGMirror.SetHeight(page.Height());
    // The negative vertical scale turns the picture upside down.
    page.m_BGMirror.SetScale({1, -1});
    page.m_BGMirror.SetVisible(notch > 0);
}

// Null if the id is unknown or the bundle of its picture is not there. Bundles are looked up in
// lower case, while the table's name may have capitals.
const BGCollectionInfo *HomePage::FindPlace(int id)
{
    const BGCollectionInfo *place = GameEntry::ConfigManager().BGCollectionInfoDic->Find(id);
    return place && GameEntry::Resource().HasBundle(ToLower(place->bgName)) ? place : nullptr;
}

void HomePage::OnBGChange()
{
    const BGCollectionInfo *place = FindPlace(Data().Get<CollectionData>().GetSelectBGID());
    // If the selected place cannot be shown, the first one in the table that can be takes over.
    // Once a place is found, the remaining rounds do nothing.
    for(const auto &[id, row] : *GameEntry::ConfigManager().BGCollectionInfoDic)
        if(!place)
            place = FindPlace(id);
    // Keeps the present background when no place can be shown.
    if(!place)
        return;
    page.m_BG.SetUrl(place->bgName);
    const Vec2 screen = gui::Stage::Current().Size();
    // Wide means a height of at most one and a half widths: 1536 x 2048 is wide, as 2048 is below
    // 2304, but 1080 x 1920 is not, as 1920 is above 1620. Only wide screens use the place's
    // offset.
    const bool isWide = screen.y <= screen.x * 1.5f;
    page.m_BG.SetY(isWide ? float(place->WideScreenOffset) : 0);
    gui::PlayEffect(page.m_PlaceEffect, place->bgName);
    // The effects are made for a height of 1920, so a page 2160 high scales them by 1.125.
    page.m_PlaceEffect.SetScale(page.Height() / pictureHeight);
    // Includes the background's offset, so that the effect stays on its picture.
    page.m_PlaceEffect.SetPosition({page.Width() / 2, page.m_BG.Y() + page.Height() / 2});
    // One unit less than a full height above the background, so the two overlap slightly: with the
    // background at 0 and a height of 1920 this gives -1919.
    page.m_BGMirror.SetY(page.m_BG.Y() + 1 - page.Height());
    // Without a notch the mirror is hidden, and its picture is not set.
    if(page.m_BGMirror.Visible())
        page.m_BGMirror.SetUrl(place->bgName);
}

// ---- starting a level ----

void HomePage::InitHomeUIButtons()
{
    const int level = Data().LevelData.GetShowingLevelIndex();
    // The pattern is translated first and the number put in afterwards, since the text with {0} is
    // the key.
    page.m_Main.SetTitle(Format(GameEntry::LanguageData().GetLocalization("Level {0}"), level));
    page.m_Main.m_crown.SetVisible(GameEntry::GameController().GetDisposableLevelRewardInfo(level, false));
    const bool isDigging = ActivityBase::Shows(ActivityType::TreasureHunting); // the buff doubles its hammers
    page.m_Main.m_DoubleCom.SetVisible(Data().PlayerGameData.DoubleBuffTime >= 1 && isDigging);
}

// Counts reasons instead of storing a flag, so callers do not cancel each other: after two calls
// with true and one with false the button still rests. Each true needs exactly one false later.
void HomePage::LetPlayRest(bool value)
{
    reasonsToRest += value ? 1 : -1;
    const bool rests = reasonsToRest > 0;
    gui::Controller &play = page.m_Main.m_Play;
    gui::StopTweens(page.m_Main.m_Pale); // it may have begun to brighten in this frame
    play.SelectSilently(play.FindPage(rests ? "rests" : "answers"), rests);
}

bool HomePage::IsSelected() const { return screen.m_MenuType.PageName() == "home"; }

// Stricter than IsSelected: the stage must also confirm that the centre of the play button reaches
// that button.
bool HomePage::IsInFront() const { return IsSelected() && gui::Stage::Current().Reaches(page.m_Main.Center(), page.m_Main); }

int HomePage::GetLevelId() const
{
    const std::string typed = page.m_InputField_LevelID.GetText();
    // Accepts digits only, so "12a" or "-3" gives 0, as does a hidden field. An empty text passes
    // this test too.
    const bool isNumber = typed.find_first_not_of("0123456789") == typed.npos;
    return page.m_InputField_LevelID.Visible() && isNumber ? int(ToInteger(typed)) : 0;
}

// ---- activities ----

void HomePage::OpenActivityUIByType(ActivityType type)
{
    const ActivityLook *look = ActivityLook::Find(type);
    if(!look)
        return;
    // A tap on another activity leaves the guide as it is.
    if(guides.Guided() == type)
    {
        // Clears the guided type as well, which ends the task that is waiting in
        // PlayGuideTipAnimationByType.
        guides.StopGuideTipAnimation();
        if(look->guideStep)
            Guides::TraceGuide(look->guideStep);
    }
    look->Open();
}

// ---- daily goal ----

void HomePage::OnGoalBtn()
{
    GameEntry::UIManager().OpenUI(UISortingOrder::CollectActivityUI_UIView);
    // The rest runs in the client's test mode only.
    if(!Data().GameConfigData.ClientTestMode())
        return;
    Data().LevelData.ResetPlayedLevelRecord(); // the rewards for first wins can be earned again
    // The record decides about the crown on the play button, so the button is drawn again.
    InitHomeUIButtons();
}

void HomePage::UpdateCollectActivityUI(int chestId)
{
    const Activity_CollectInfo *goal = Data().Get<ActivityCollect>().GetInfoByChestId(chestId);
    // An id without a row keeps the present pictures. ShowCollectedGoods relies on this when it
    // asks for the chest after the last one.
    if(!goal)
        return;
    GoalBar().m_CollectedItem.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, goal->CollectItemIcon));
    UIController::SetRewardItem(GoalBar().m_RewardItem, *goal);
}

// Looks only at the activity. While ShowCollectedGoods runs, its ticker sets the same controller
// and holds back "yes" until the full chests are opened.
void HomePage::UpdateCollectCompleteType() { GoalBar().m_Complete.Select(Data().Get<ActivityCollect>().ActivityComplete ? "yes" : "no"); }
