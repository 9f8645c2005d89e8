/*
 * Runs the wheel and the window that presents its prize. The main button spins at once if a spin
 * is free, and otherwise after a video. Spin takes the winning field from the record and passes it
 * to Turn, which works out the disc's path from IconIndex, plays it and opens the prize window
 * with the field's id. Events fired along the way tell listeners that time or info has changed.
 */
#include "activities/wheel/ActivityTurnTable.h"
#include "data/tables/Activity_TurnTableInfo.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/GuiGameStage/UI_ActivityTurnTableUI.h"
#include "ui/GuiGameStage/UI_TurnTableGetRewardUI.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/GuiExtension.h"
#include <cmath>

using gui::Ease;
using gui::Property;
using gui::Tween;

static constexpr const char *placement = "转盘"; // the video's place

// Serves one reward set in two ways: it loads the icon into the given loader and returns the text
// that goes with it.
static std::string PrizeText(const Activity_TurnTableInfo &field, gui::Loader &icon)
{
    const auto [type, count] = DataManager::GetRewardInfoByRewardSetID(field.RewardSetID);
    icon.SetUrl(GuiExtension::GetRewardItemUrl(type));
    return GuiExtension::GetRewardItemText(type, count, true);
}

// The lucky wheel. The prize is drawn and granted before the disc turns; the animation only shows it.
class ActivityTurnTableUI_UIView final : public ScreenOf<GuiGameStage::UI_ActivityTurnTableUI>
{
public:
    void OnOpen();

private:
    void OnDisable() override { GameEntry::Event().Fire(TimeUpdateEventArg{}); } // shows won lives if it closed during a spin
    void UpdateBySecond() override;
    void ShowSpins();
    void RefreshUI();
    void OnMainBtnClicked();
    void Spin();
    Task<> Turn(const Activity_TurnTableInfo *won);

    ActivityTurnTable &Wheel() const { return GameEntry::DataManager().Get<ActivityTurnTable>(); }

    bool isOpenDay = false; // by the calendar, when the window opened
    // Decides only how many turns the disc makes; the prize does not depend on it.
    Random random{std::uint64_t(TimeComponent::Ts())};
};

static const Screen<ActivityTurnTableUI_UIView> screen(UISortingOrder::ActivityTurnTableUI_UIView);

void ActivityTurnTableUI_UIView::OnOpen()
{
    isOpenDay = Wheel().Activity::ActivityCanShow();
    auto &window = ui().m_ActivityTurnTableWin;
    auto &disc = window.m_Com_TurnTable;
    GuiGameStage::UI_TurnTableCellCom *const cells[] = {&disc.m_Cell0, &disc.m_Cell1, &disc.m_Cell2, &disc.m_Cell3,
                                                        &disc.m_Cell4, &disc.m_Cell5, &disc.m_Cell6, &disc.m_Cell7};
    // An IconIndex outside 1 to 8 would reach beyond the cells array, so such a field is left out.
    for(const Activity_TurnTableInfo *field : Wheel().TurnTableGroup())
        if(field->IconIndex >= 1 && field->IconIndex <= 8)
        {
            // IconIndex counts from 1: field 3 fills cells[2], which is turned by 45 * 2 = 90
            // degrees.
            auto &cell = *cells[field->IconIndex - 1];
            cell.SetRotation(45.f * float(field->IconIndex - 1));
            cell.m_title.SetText(PrizeText(*field, cell.m_icon));
        }
    window.m_Btn_Close.OnClick([this] { Close(); });
    window.m_Btn_Main.OnClick([this] { OnMainBtnClicked(); });
    RefreshUI();
}

// Midnight brings new spins, or the end of the wheel's days.
void ActivityTurnTableUI_UIView::UpdateBySecond()
{
    if(isOpenDay && !Wheel().Activity::ActivityCanShow())
        Close();
    else
        ShowSpins();
}

void ActivityTurnTableUI_UIView::ShowSpins()
{
    auto &window = ui().m_ActivityTurnTableWin;
    const ActivityTurnTable &wheel = Wheel();
    // If the tries exceed the limit, the text stays at 0 instead of going negative.
    window.m_Text_RemainingCnt.SetText(ToText(std::max(0, wheel.DrawLimitCnt() - wheel.TryCnt())));
    window.m_Btn_Main.m_type.Select(wheel.IsFree() ? "free" : "video");
    window.m_Btn_Main.SetEnabled(!wheel.Complete());
}

void ActivityTurnTableUI_UIView::RefreshUI()
{
    ShowSpins();
    GameEntry::Event().Fire(TimeUpdateEventArg{});
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void ActivityTurnTableUI_UIView::OnMainBtnClicked()
{
    if(Wheel().IsFree())
        return Spin();
    if(Wheel().Complete())
        return;
    PlayRewardedVideo({.placement = placement, .traceRequest = false}, [self = Weak<ActivityTurnTableUI_UIView>(*this)] {
        if(self)
            return self->Spin();
        // Without a window there is no member Wheel() to call, so the record is fetched directly.
        GameEntry::DataManager().Get<ActivityTurnTable>().Spin(); // the window has closed, but the video was watched
        GameEntry::Event().Fire(TimeUpdateEventArg{});            // no animation releases the lives
    });
}

void ActivityTurnTableUI_UIView::Spin()
{
    // A null result means that there is nothing to show, and the disc stays still.
    if(const Activity_TurnTableInfo *won = Wheel().Spin())
        Run(Turn(won));
}

// The rotation, in degrees, that brings slot 1 to 8 under the pointer.
static float GetRotationByIndex(int index)
{
    Log::Debug("抽中的index为: {0}", index);
    // Slot n sits at 45 * (n - 1) degrees on the disc, and adding this result always gives 360, a
    // full turn. Slot 1 needs 360, slot 3 needs 270 and slot 8 needs 45.
    return 405 - 45 * float(index);
}

// Accelerates for six to eight turns from where the disc stands, brakes evenly over as many again, overshoots and settles.
Task<> ActivityTurnTableUI_UIView::Turn(const Activity_TurnTableInfo *won)
{
    static constexpr float speedUpTime = 3, overshoot = 2;
    const InputLock lock(*this);
    const AnimationController::GoldInAir notYetShown(GameEntry::AnimationController(),
                                                     {DataManager::GetRewardInfoByRewardSetID(won->RewardSetID)});
    gui::Object &disc = ui().m_ActivityTurnTableWin.m_Com_TurnTable;
    // The last spin's settling tween runs for a second, but Turn waits for only half of it, so it
    // can still be moving the disc. It has to stop before the rotation is read.
    gui::StopTweens(disc, true);
    const float start = std::fmod(disc.Rotation(), 360.f), turns = 360 * float(random.Range(6, 9));
    // With even acceleration the top speed is twice the average. From 90 degrees to six turns,
    // 2160, in 3 seconds the disc covers 2070 degrees and reaches 1380 a second.
    const float end = turns + GetRotationByIndex(won->IconIndex), topSpeed = 2 * (turns - start) / speedUpTime;

    disc.SetRotation(start);
    Tween faster(disc, Property::Rotation, {.x = turns});
    co_await faster.In(speedUpTime, Ease::QuadIn).Done();
    // turns is a multiple of 360, so the disc looks the same at 0 and the braking distance can be
    // measured from there.
    disc.SetRotation(0);
    Tween slower(disc, Property::Rotation, {.x = end + overshoot});
    // Even braking takes twice the distance divided by the starting speed, which joins both phases
    // without a jerk. For slot 3 after six turns that is 2 * (2430 + 2) / 1380, about 3.5 seconds.
    co_await slower.In(2 * (end + overshoot) / topSpeed, Ease::QuadOut).Done();
    // The swing back over the last 2 degrees is not awaited; the prize opens halfway through its
    // second.
    Tween(disc, Property::Rotation, {.x = end}).In(1, Ease::BackOut);
    co_await Seconds(0.5);

    GameEntry::SoundComponent().PlaySound(SoundType::award);
    GameEntry::UIManager().OpenUI(UISortingOrder::TurnTableGetRewardUI_UIView, won->id);
    RefreshUI();
}

// Shows the wheel's prize. A tap anywhere closes it.
class TurnTableGetRewardUI_UIView final : public ScreenOf<GuiGameStage::UI_TurnTableGetRewardUI>
{
public:
    // The id is looked up again in the wheel's current group. If no field has it, text and icon
    // stay as the layout set them.
    void OnOpen(int id)
    {
        ui().SetOpaque(true);
        ui().OnClick([this] { Close(); });
        for(const Activity_TurnTableInfo *field : GameEntry::DataManager().Get<ActivityTurnTable>().TurnTableGroup())
            if(field->id == id)
                ui().m_Text_RewardCnt.SetText(PrizeText(*field, ui().m_Loader_RewardIcon));
    }
};

static const Screen<TurnTableGetRewardUI_UIView> prizeScreen(UISortingOrder::TurnTableGetRewardUI_UIView);
