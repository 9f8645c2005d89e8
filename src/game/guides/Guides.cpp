/*
 * Drives the tutorial through one entry, GuideUser: a moment of the level either marks the running
 * step as over or, if the level has no guide yet, begins the first due lesson that has something
 * to show. Step, which has to run every frame, moves on to the next step, refreshes the display
 * and finishes the lesson. The lesson, its look and its marks are cleared by Stop, while
 * currentGuideType outlives them and keeps the level reserved until OnGameStart.
 */
#include "game/guides/Guides.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/view/Hud.h"
#include "game/view/RunningLevel.h"
#include "platform/analytics/AnalysisHelper.h"

// Guides from Tip to Box have a saved flag, at their number minus one. For others this is null, so
// they never count as shown and marking them does nothing.
static const PlayerSetting<bool> *SettingOf(Guide guide)
{
    return guide >= Guide::Tip && guide <= Guide::Box ? &PlayerSettingEnum::isPropGuide[int(guide) - 1] : nullptr;
}

bool Guides::IsGuideTypeGuideOver(Guide guide)
{
    return SettingOf(guide) && GameEntry::PlayerSettingComponent().ReadSetting(*SettingOf(guide));
}

void Guides::MakeGuideTypeGuideOver(Guide guide)
{
    if(SettingOf(guide))
        GameEntry::PlayerSettingComponent().SaveSetting(*SettingOf(guide), true);
}

void Guides::TraceGuide(const std::string &name)
{
    const PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    AnalysisHelper::TraceEventWithData("click_guide", {{"click_type", name},
                                                       {"frozen_amount", wallet.StopTimeCnt},
                                                       {"hint_amount", wallet.TipCnt},
                                                       {"withdraw_amount", wallet.RevertCnt},
                                                       {"mess_amount", wallet.RefreshCnt}});
}

// ---- what happens in the level ----

void Guides::OnGameStart()
{
    // Comes before the reset below, because Stop needs the old currentGuideType to close the
    // window of the box guide.
    Stop();
    currentGuideType = Guide::None;
    if(game.entry.expandEliminateBarPropState > 0)
        GuideUser(GuideTimeType::OnPropUsed);
    GuideUser(GuideTimeType::OnGameStart);
    GuideUser(GuideTimeType::OnNotNormalBlockGuide);
}

void Guides::OnTake(const Block &block)
{
    if(game.entry.mode == GameMode::normal && game.entry.id == 1)
        GuideUser(GuideTimeType::OnFirstLevelGoodClick);
    if(block.blockType != BlockType::normalBlock)
        GuideUser(GuideTimeType::OnNotNormalBlockClick);
    GuideUser(GuideTimeType::OnNotNormalBlockGuide);
}

void Guides::OnPropUsed(PropType prop)
{
    GuideUser(GuideTimeType::OnPropUsed);
    if(prop == PropType::Tip)
        GuideUser(GuideTimeType::OnGameStart);
    if(prop == PropType::Refresh)
        GuideUser(GuideTimeType::OnNotNormalBlockGuide);
    const bool isSoldForVideos = prop == PropType::Tip || prop == PropType::Revert || prop == PropType::Refresh;
    // Zero for other props, so that Step skips the check for the video guide.
    spentPrice = isSoldForVideos ? GameEntry::DataManager().GameConfigData.GetPropCost(prop) : 0;
}

// Explains the video if the player has used the last prop and cannot afford another.
void Guides::StartGuideWatchAD(int propPrice)
{
    if(GameEntry::DataManager().PlayerGameData.GoldCnt < propPrice)
        GuideUser(GuideTimeType::OnGameStart);
}

void Guides::GuideUser(GuideTimeType stage)
{
    const Level *level = game.level.get();
    if(!level)
        return;
    if(stage == GuideTimeType::OnFirstLevelGoodClick && level->board.Count() == 0)
        TraceGuide("新手游戏指引");
    // A later moment in the same frame must not clear the mark, hence the |=. A step without until
    // matches no moment and ends through isOver.
    if(Runs())
        isStepOver |= lesson.steps.front().until == stage;
    if(Runs() || currentGuideType != Guide::None || level->isGameOver)
        return;

    const bool hasEighthPlace = level->isAddOneZonePropUsed || game.entry.expandEliminateBarPropState > 0;
    // IsCurrentGuideType is tested last because it reserves the level, which only a guide that
    // passed the other tests may do.
    if(stage == GuideTimeType::OnPropUsed && hasEighthPlace && !IsGuideTypeGuideOver(Guide::EliminateBarExtend) &&
       Curriculum::LevelIndex(game) == GameEntry::DataManager().GameConfigData.EliminateBarExtendLevel &&
       IsCurrentGuideType(Guide::EliminateBarExtend))
        MakeGuideTypeGuideOver(Guide::EliminateBarExtend);
    for(const Curriculum::Entry &entry : Curriculum::DueAt(stage, game))
        if(!Runs() && !IsGuideTypeGuideOver(entry.guide))
            Begin(entry);
}

bool Guides::IsCurrentGuideType(Guide guide)
{
    if(currentGuideType == Guide::None)
        currentGuideType = guide;
    return currentGuideType == guide;
}

// ---- running a lesson ----

void Guides::Begin(const Curriculum::Entry &entry)
{
    // Making a lesson can already change the level, for example move goods. An empty lesson leaves
    // the level unreserved, so the loop in GuideUser can try the next entry.
    lesson = entry.make();
    if(!Runs())
        return;
    currentGuideType = entry.guide;
    if(!lesson.countsAtItsEnd)
        Count();
    ShowStep();
}

void Guides::Count() const
{
    MakeGuideTypeGuideOver(currentGuideType);
    if(!lesson.traced.empty())
        TraceGuide(lesson.traced);
}

void Guides::ShowStep()
{
    const GuideStep &step = lesson.steps.front();
    GuideDisplay &display = game.hud->GetGuideDisplay();
    display.ShowGuide(shown = step.look());
    if(step.tap != GuideStep::Tap::Never)
        display.SetUiOnClick(*step.until, step.tap == GuideStep::Tap::WhenTyped);
}

void Guides::Step()
{
    if(spentPrice > 0) // the stock has already been reduced
        StartGuideWatchAD(std::exchange(spentPrice, 0));
    if(!Runs())
        return;
    const GuideStep &step = lesson.steps.front();
    if(!std::exchange(isStepOver, false) && !(step.isOver && step.isOver()))
    {
        GuideDisplay &display = game.hud->GetGuideDisplay();
        // The look is computed anew each time because what it points at can move. The display is
        // called only if something differs.
        if(const GuideLook look = step.look(); look != shown || display.HasMoved())
            display.ShowGuide(shown = look);
        return;
    }
    if(lesson.steps.size() > 1)
    {
        lesson.steps.pop_front();
        ShowStep();
    }
    else
    {
        // Must come before Stop, which empties the lesson. A lesson that is cut short is therefore
        // not counted and can be shown again.
        if(lesson.countsAtItsEnd)
            Count();
        Stop();
    }
}

void Guides::Stop()
{
    if(Runs())
        game.hud->GetGuideDisplay().HideGuide();
    if(Runs() && currentGuideType == Guide::Box)
        if(BaseUIView *window = GameEntry::UIManager().GetShowingUI(UISortingOrder::GameplayGuideCom_UIView))
            window->Close();
    lesson = {};
    shown = {};
    isStepOver = false;
    spentPrice = 0;
}
