#include "ui/screens/home/HomePage.h"
#include "activities/ActivityCollect.h"
#include "activities/CollectionData.h"
#include "data/ConfigManager.h"
#include "data/LevelData.h"
#include "data/PlayerGameData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/LevelInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "frame/GameUtils.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "ui/screens/GuiExtension.h"
#include <algorithm>

static DataManager &Data() { return GameEntry::DataManager(); }

HomePage::HomePage(GuiGameStage::UI_HomeUI &page) : page(page), buttons(page)
{
    page.m_Main.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView); });
    page.m_Btn_PlayerGoal.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::CollectActivityUI_UIView); });
    gui::PlayEffect(page.m_BGEffectPivot.m_BGEffectPivot, "HomeFX");
}

void HomePage::InitHome()
{
    OnBGChange();
    const int hard = GameEntry::ConfigManager().GetLevelInfoByPlayerLevel(Data().LevelData.levelIndex, true).levelHard;
    page.m_Main.SetIcon(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, Format("按钮-关卡-难度{0}", hard <= 2 ? hard : 0)));

    const ActivityCollect &goal = Data().Get<ActivityCollect>();
    page.m_HasPB.Select(goal.ActivityCanShow() ? "True" : "False");
    UpdateCollectActivityUI(goal.ShowingChestID);
    GoalBar().SetMaximum(float(goal.GetMaxCntByID(goal.ShowingChestID)));
    GoalBar().SetValue(float(goal.ShowingProgress));
    GoalBar().m_Complete.Select(goal.ActivityComplete ? "yes" : "no");

    buttons.InitActivityPosition();
    buttons.UpdateActivitiesUIByShowingData();
    InitHomeUIButtons();
    SetTimeInfo();
}

void HomePage::InitHomeUIButtons()
{
    const LevelData &level = Data().LevelData;
    page.m_Main.SetTitle(Format("{0} {1}", GameEntry::LanguageData().GetLocalization("关卡等级标题"), level.showingLevelIndex));
    const LevelInfo &next = GameEntry::ConfigManager().GetLevelInfoByPlayerLevel(level.levelIndex, true);
    page.m_Main.m_crown.SetVisible(next.disposableLevelrewardID && !level.HasEntered(level.levelIndex));
}

void HomePage::OnLanguage()
{
    InitHomeUIButtons();
    buttons.InitActivitiesButtonLockLanguage();
}

void HomePage::SetTimeInfo()
{
    const std::int64_t twice = Data().PlayerGameData.DoubleBuffTime;
    page.m_Main.m_DoubleCom.SetVisible(twice > 0);
    page.m_Main.m_Time_txt.SetText(TimeComponent::GetTimeStringLimitTime(double(twice)));
    const std::int64_t left = Data().Get<ActivityCollect>().ActivityEndTime - TimeComponent::Ts();
    GoalBar().m_Text_TimeLimit.SetText(TimeComponent::GetTimeStringLimitTime(double(std::max<std::int64_t>(left, 0))));
}

void HomePage::OnBGChange()
{
    const auto &places = *GameEntry::ConfigManager().BGCollectionInfoDic;
    const BGCollectionInfo *place = places.Find(Data().Get<CollectionData>().GetSelectBGID());
    if(!place) // it has left the table
        place = &places.begin()->second;
    page.m_BG.SetUrl(place->bgName);
    const Vec2 screen = gui::Stage::Current().Size();
    if(screen.y <= screen.x * 1.5f)
        page.m_BG.SetY(float(place->WideScreenOffset));
}

void HomePage::UpdateCollectActivityUI(int chestId)
{
    const Activity_CollectInfo *goal = Data().Get<ActivityCollect>().GetInfoByChestId(chestId);
    if(!goal)
        return;
    GoalBar().m_CollectedItem.SetUrl(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, goal->CollectItemIcon));
    GoalBar().m_RewardItem.m_RewardItem.SetUrl(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, goal->RewardIcon));
}
