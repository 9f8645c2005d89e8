#include "activities/wheel/ActivityTurnTable.h"
#include "data/tables/Activity_TurnTableInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/GuiGameStage/UI_ActivityTurnTableUI.h"
#include "ui/GuiGameStage/UI_TurnTableGetRewardUI.h"
#include "ui/screens/common/GuiExtension.h"

using gui::Ease;
using gui::Property;
using gui::Tween;

static constexpr const char *placement = "转盘"; // the video's place

static std::string PrizeText(const Activity_TurnTableInfo &field, gui::Loader &icon)
{
    const auto [type, count] = DataManager::GetRewardInfoByRewardSetID(field.RewardSetID);
    icon.SetUrl(GuiExtension::GetRewardItemUrl(type));
    return GuiExtension::GetRewardItemText(type, count);
}

// The lucky wheel. What it stops at was decided, and given, before it turned.
class ActivityTurnTableUI_UIView final : public ScreenOf<GuiGameStage::UI_ActivityTurnTableUI>
{
public:
    void OnOpen();

private:
    void RefreshUI();
    void OnMainBtnClicked();
    void Spin();
    Task<> Turn(const Activity_TurnTableInfo *won);

    ActivityTurnTable &Wheel() const { return GameEntry::DataManager().Get<ActivityTurnTable>(); }
};

static const Screen<ActivityTurnTableUI_UIView> screen(UISortingOrder::ActivityTurnTableUI_UIView);

void ActivityTurnTableUI_UIView::OnOpen()
{
    auto &window = ui().m_ActivityTurnTableWin;
    auto &disc = window.m_Com_TurnTable;
    GuiGameStage::UI_TurnTableCellCom *const cells[] = {&disc.m_Cell0, &disc.m_Cell1, &disc.m_Cell2, &disc.m_Cell3,
                                                        &disc.m_Cell4, &disc.m_Cell5, &disc.m_Cell6, &disc.m_Cell7};
    for(const Activity_TurnTableInfo *field : Wheel().TurnTableGroup())
        if(field->IconIndex >= 1 && field->IconIndex <= 8)
        {
            auto &cell = *cells[field->IconIndex - 1];
            cell.SetRotation(45.f * float(field->IconIndex - 1));
            cell.m_title.SetText(PrizeText(*field, cell.m_icon));
        }
    window.m_Btn_Close.OnClick([this] { Close(); });
    window.m_Btn_Main.OnClick([this] { OnMainBtnClicked(); });
    RefreshUI();
}

void ActivityTurnTableUI_UIView::RefreshUI()
{
    auto &window = ui().m_ActivityTurnTableWin;
    const ActivityTurnTable &wheel = Wheel();
    window.m_Text_RemainingCnt.SetText(ToText(std::max(0, wheel.DrawLimitCnt() - wheel.TryCnt())));
    window.m_Btn_Main.m_type.Select(wheel.HistoryTotalTryCnt ? "video" : "free");
    window.m_Btn_Main.SetEnabled(!wheel.Complete());
    GameEntry::Event().Fire(GoldUpdateEventArg{});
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
            self->Spin();
        else // The window has closed, but the video was watched.
            GameEntry::DataManager().Get<ActivityTurnTable>().Spin();
    });
}

void ActivityTurnTableUI_UIView::Spin()
{
    if(const Activity_TurnTableInfo *won = Wheel().Spin())
        Run(Turn(won));
}

// Whole turns, faster and faster, then slower until the field lies under the pointer.
Task<> ActivityTurnTableUI_UIView::Turn(const Activity_TurnTableInfo *won)
{
    {
        const InputLock lock(*this);
        gui::Object &disc = ui().m_ActivityTurnTableWin.m_Com_TurnTable;
        const float end = 360 * 7 + 405.f - 45 * float(won->IconIndex);
        disc.SetRotation(0);
        Tween faster(disc, Property::Rotation, {.x = 720});
        co_await faster.In(1.2f, Ease::QuadIn).Done();
        Tween slower(disc, Property::Rotation, {.x = end + 2});
        co_await slower.In(3, Ease::QuadOut).Done();
        Tween back(disc, Property::Rotation, {.x = end});
        co_await back.In(0.4f, Ease::BackOut).Done();
        GameEntry::SoundComponent().PlaySound(SoundType::award);
    }
    GameEntry::UIManager().OpenUI(UISortingOrder::TurnTableGetRewardUI_UIView, won->id);
    RefreshUI();
}

// What the wheel has given. A tap anywhere closes it.
class TurnTableGetRewardUI_UIView final : public ScreenOf<GuiGameStage::UI_TurnTableGetRewardUI>
{
public:
    void OnOpen(int id)
    {
        for(const Activity_TurnTableInfo *field : GameEntry::DataManager().Get<ActivityTurnTable>().TurnTableGroup())
            if(field->id == id)
                ui().m_Text_RewardCnt.SetText(PrizeText(*field, ui().m_Loader_RewardIcon));
    }
};

static const Screen<TurnTableGetRewardUI_UIView> prizeScreen(UISortingOrder::TurnTableGetRewardUI_UIView);
