/*
 * Draws the tower as a scrolling list and plays what has changed since it was last shown. OnOpen
 * reads the old floor, marks the new state as shown and starts one coroutine. That presents the
 * tower on a first visit, flies the helicopter up or down, redraws the floors and finally opens
 * the chests that are due. Follow is the single place that moves the helicopter's height and the
 * list together; Update then keeps the helicopter attached while the player scrolls.
 */
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityStreakClimb/UI_StreakClimbListBottomItem.h"
#include "ui/GuiActivityStreakClimb/UI_StreakClimbListItem.h"
#include "ui/GuiActivityStreakClimb/UI_StreakClimbListTopItem.h"
#include "ui/GuiActivityStreakClimb/UI_StreakClimbUI.h"
#include "ui/screens/activities/streak_climb/Tower.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include <cmath>

using namespace GuiActivityStreakClimb;
using gui::Ease, gui::Property, gui::Tween;

namespace
{
// The tower. On opening, the helicopter flies from the floor last shown to the floor reached, and the chests that are due are handed out.
// Heights are measured downwards from the top of the list's content.
class StreakClimbUI_UIView final : public ScreenOf<UI_StreakClimbUI>
{
public:
    void OnOpen();

private:
    void OnLanguage() override;
    void OnDisable() override { Tower().SetUIPoping(false); }
    void Update() override;
    void OnClickPlayBtn();

    void InitClimbList();
    void ClimbListItemRenderer(int index, gui::Component &row);
    template <class Row> void InitListItemInfo(Row &row, int level);
    template <class Row> void InitChest(Row &row, int level);
    void SyncUITransition(int level);
    void InitBGItemsMove();
    Task<> CloudMove(gui::Object *cloud, float speed);

    float GetHelicopterPositionY(int level) const;
    void Follow(float height);
    void UpdateHelicopterPosition();

    Task<> OpenUIAniCoroutine(int target, bool isFirstShowing);
    Task<> Animate(float seconds, Ease ease, std::function<void(float)> step);
    Task<> PresentTower();
    Task<> Climb(float to);
    Task<> Fall(float to);
    void OpenRewardChest();

    // Number of floors. Row 0 is the top one, so level = TowerHeightCount - index.
    int TowerHeightCount = 0;
    // The floor up to which the tower is lit. It lags behind the real progress until
    // SyncUITransition runs.
    int shownLevel = 1;
    // In coordinates of the list's content, not of the screen, so it stays valid while the list
    // scrolls.
    float helicopterHeight = 0;
    float previousOffset = 0;
    bool isHeadFaded = false;
    bool fadesBars = false; // set while floors are redrawn after a flight
};
}

static const Screen<StreakClimbUI_UIView> screen(UISortingOrder::StreakClimbUI_UIView);

void StreakClimbUI_UIView::OnOpen()
{
    // A repeated open must not restart the sequence that is already running.
    if(IsShowing())
        return;
    ActivityStreakClimb &tower = Tower();
    // This and ShowingProgress are read before the two calls below bring the stored state up to
    // date; later, the first visit and the old floor could not be told.
    const bool isFirstShowing = !tower.HasGuide;
    TowerHeightCount = tower.GetMaxLevel();
    shownLevel = tower.ShowingProgress;
    isHeadFaded = false;
    tower.SetHasGuide(true);
    tower.SyncShowingData();

    ui().m_SkinType.Select(tower.GetSkinType());
    ui().m_Btn_Close.OnClick([this] { Close(); });
    ui().m_Btn_Play.OnClick([this] { OnClickPlayBtn(); });
    ui().m_Com_Helicopter.SetVisible(TowerHeightCount > 0);
    InitBGItemsMove();
    // An empty tower keeps its moving sky but gets no list. GetHelicopterPositionY needs at least
    // one floor, since its clamp would otherwise have an upper bound of -1.
    if(TowerHeightCount < 1)
        return;
    InitClimbList();
    Follow(GetHelicopterPositionY(shownLevel));
    // A first visit starts at the roof, which PresentTower needs; the helicopter has already been
    // placed at its own floor.
    if(isFirstShowing)
        ui().m_List.SetOffset({0, 0});
    // Taken after the jumps above, so that the first Update does not mistake them for scrolling.
    previousOffset = ui().m_List.Offset().y;
    Run(OpenUIAniCoroutine(tower.CurrentProgress, isFirstShowing));
}

void StreakClimbUI_UIView::OnLanguage()
{
    ui().m_Text_SubTitle.SetText(GetLang(Tower().GetSubTitleText()));
    ui().m_Text_Desc.SetText(GetLang(Tower().GetDescText()));
    GameUtils::SetLangFormat(ui().m_Text_CurrentLevel, shownLevel);
}

// The title makes way while the tower scrolls.
void StreakClimbUI_UIView::Update()
{
    const float offset = ui().m_List.Offset().y;
    // The exchange stores the new offset and yields the old one. A finger resting on the list
    // counts as scrolling too.
    const bool scrolls = std::exchange(previousOffset, offset) != offset || ui().m_List.Dragging();
    // A tween starts only when the state flips; otherwise a new one would start every frame.
    if(std::exchange(isHeadFaded, scrolls) != scrolls)
        Tween(ui().m_Com_TitleHead, Property::Alpha, {.x = scrolls ? 0.f : 1.f}).In(0.1f);
    UpdateHelicopterPosition();
}

// Over a level that was given up, the pre-level window is already waiting below.
void StreakClimbUI_UIView::OnClickPlayBtn()
{
    if(!GameEntry::UIManager().GetShowingUI(UISortingOrder::GameStageUI_UIView))
        GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
    Close();
}

// ---- floors ----

void StreakClimbUI_UIView::InitClimbList()
{
    gui::List &list = ui().m_List;
    list.SetReversedOrder(true); // an awning hangs over the floor below
    // With 20 floors, row 0 is floor 20 and row 19 is floor 1. The top is tested first, so a tower
    // of one floor uses the top row. ClimbListItemRenderer casts without checking and must choose
    // in the same order.
    list.SetKinds([this](int index) {
        if(index == 0)
            return std::string(UI_StreakClimbListTopItem::URL);
        return std::string(index == TowerHeightCount - 1 ? UI_StreakClimbListBottomItem::URL : UI_StreakClimbListItem::URL);
    });
    list.SetRenderer([this](int index, gui::Component &row) { ClimbListItemRenderer(index, row); });
    // The count comes after the kinds and the renderer, because building rows depends on both.
    list.SetCount(TowerHeightCount);
    list.Scrolled().Set([this] { UpdateHelicopterPosition(); });
}

void StreakClimbUI_UIView::ClimbListItemRenderer(int index, gui::Component &row)
{
    const int level = TowerHeightCount - index;
    if(index == 0)
        InitListItemInfo(static_cast<UI_StreakClimbListTopItem &>(row), level);
    else if(level == 1)
        InitListItemInfo(static_cast<UI_StreakClimbListBottomItem &>(row), level);
    else
        InitListItemInfo(static_cast<UI_StreakClimbListItem &>(row), level);
}

static void ShowBar(UI_PB_StreakClimbVerticalReal &bar, bool isClimbed, bool fades)
{
    // A fade still running from an earlier draw would keep changing the alpha that is set below.
    bar.m_Ef_FadeIn.Stop();
    bar.m_Ef_FadeOut.Stop();
    // Fades only if the bar's visible state differs from the wanted one. A bar that is already
    // full and stays climbed is simply set to 1.
    if(fades && isClimbed != (bar.m_bar_v.Alpha() > 0))
        (isClimbed ? bar.m_Ef_FadeIn : bar.m_Ef_FadeOut).Play();
    else
        bar.m_bar_v.SetAlpha(isClimbed ? 1 : 0);
}

// Shared by three row types with different parts. Each `if constexpr` asks at compile time whether
// the row has a member, so a branch for a missing one is never instantiated.
template <class Row> void StreakClimbUI_UIView::InitListItemInfo(Row &row, int level)
{
    // Each skin has two awning pages that alternate by floor: on skin page 2, floor 7 selects page
    // 5 and floor 8 page 4.
    row.m_Body.m_Awning.Select(ui().m_SkinType.Page() * 2 + level % 2);
    row.m_Com_Jewel.m_Text_Index.SetText(ToText(level));
    row.m_Com_Jewel.m_type.Select(level <= shownLevel ? "reached" : "ahead");
    if constexpr(requires { row.m_CloudType; })
    {
        row.m_SkinType.Select(ui().m_SkinType.Page());
        // Every eighth floor gets a cloud, cycling through five kinds: floor 8 gives 2, floor 32
        // gives 5 and floor 40 gives 1. Other floors get page 0.
        row.m_CloudType.Select(level % 8 ? 0 : level / 8 % 5 + 1);
    }
    // The upper bar uses `<` and the lower one `<=`, so the line ends exactly at the lit floor.
    // With shownLevel = 5, floor 4 has both bars full and floor 5 only the lower one.
    if constexpr(requires { row.m_Pb_Up; })
        ShowBar(row.m_Pb_Up, level < shownLevel, fadesBars);
    if constexpr(requires { row.m_Pb_Down; })
    {
        ShowBar(row.m_Pb_Down, level <= shownLevel, fadesBars);
        InitChest(row, level);
    }
    else
        row.m_Body2.m_Awning.Select(ui().m_SkinType.Page() * 2);
}

template <class Row> void StreakClimbUI_UIView::InitChest(Row &row, int level)
{
    const Activity_StreakClimbInfo *chest = Tower().GetStreakClimbInfoByLevel(level);
    // The claim status is looked up only for floors that have a chest.
    const bool isClaimed = chest && Tower().RewardStatusDic.at(level);
    row.m_RewardType.Select(!chest ? "none" : isClaimed ? "claimed" : "closed");
    if(!chest)
        return;
    row.m_Loader_Chest.SetUrl(ChestUrl(*chest, isClaimed));
    // The handler keeps the claim status of this draw, so the list must be refreshed once a chest
    // has been handed out. A claimed chest does not respond.
    row.m_Loader_Chest.OnClick([this, &row, isClaimed, rewardSet = chest->RewardSetID] {
        if(!isClaimed)
            ShowRewardBubble(ui(), row.m_Loader_Chest, rewardSet);
    });
}

// Lights the floors up to `level` and darkens those above.
void StreakClimbUI_UIView::SyncUITransition(int level)
{
    // Compared before shownLevel is overwritten. A fall or an unchanged floor gets no coins.
    const bool hasClimbed = level > shownLevel;
    shownLevel = level;
    // The flag has to cover the whole refresh and nothing else: rows drawn later by scrolling must
    // show their bars without a fade.
    fadesBars = true;
    ui().m_List.Refresh();
    fadesBars = false;
    if(hasClimbed)
        gui::PlayEffect(ui().m_Com_Helicopter.m_PrefabPivot, "CoinFX");
}

// ---- the sky ----

void StreakClimbUI_UIView::InitBGItemsMove()
{
    Random random(std::uint64_t(TimeComponent::Ts()) + 1);
    for(const auto *group : {&ui().m_Sky1.m_Group_MovingItem, &ui().m_Sky2.m_Group_MovingItem, &ui().m_Sky3.m_Group_MovingItem})
        for(int i = 0; i < group->ChildCount(); ++i)
            Run(CloudMove(&group->ChildAt(i), random.Range(6.f, 12.f)));
}

// Moves by whole pixels, because each step is drawn.
Task<> StreakClimbUI_UIView::CloudMove(gui::Object *cloud, float speed)
{
    // The size of one pixel in layout units: at 2 pixels per unit it is 0.5, and a speed of 10
    // then means a step every 0.05 seconds. The screen's left edge is converted to the coordinates
    // of the cloud's parent.
    const float pixel = 1 / gui::Stage::Current().PixelsPerUnit(), screenLeft = ui().ToOther(*cloud->Parent(), {0, 0}).x;
    for(;;)
    {
        co_await Seconds(pixel / speed);
        const bool hasLeft = cloud->X() > screenLeft + ui().Width();
        // Re-enters from just outside the left edge, using the scaled width: 200 units at scale
        // 1.5 start 300 units to the left.
        cloud->SetX(hasLeft ? screenLeft - cloud->Width() * cloud->Scale().x : cloud->X() + pixel);
    }
}

// ---- the helicopter ----

// A floor's centre lies half a storey below the row's top, except in the top row, which begins with the roof.
float StreakClimbUI_UIView::GetHelicopterPositionY(int level) const
{
    static constexpr float halfStorey = 150;
    // Levels outside the tower land on its nearest end. With 20 floors, level 0 would give index
    // 20 and is held at 19, the bottom row.
    const int index = std::clamp(TowerHeightCount - level, 0, TowerHeightCount - 1);
    const Rect row = ui().m_List.PlaceOf(index);
    // A normal row at 1000 gives 1150. A top row at 0 with height 500 gives 350, measured from its
    // lower edge to skip the roof.
    return index == 0 ? row.y + row.height - halfStorey : row.y + halfStorey;
}

// Moves the helicopter and keeps it in the middle of the space below the title, as far as the tower can scroll.
void StreakClimbUI_UIView::Follow(float height)
{
    helicopterHeight = height;
    // With a list 1600 high and the title ending at 400, the middle of the free space is at 1000.
    // A height of 2500 therefore needs an offset of 1500.
    ui().m_List.SetOffset({0, height - (ui().m_List.Height() + ui().m_HeadBottomPivot.Y()) / 2});
    UpdateHelicopterPosition();
}

void StreakClimbUI_UIView::UpdateHelicopterPosition()
{
    static constexpr float skyHeight = 3300;
    auto &helicopter = ui().m_Com_Helicopter;
    // Converts from the list's content to the screen, then moves up by half the helicopter's
    // height to centre it.
    helicopter.SetY(ui().m_List.Content().ToOther(ui(), {0, helicopterHeight}).y - helicopter.Height() / 2);
    // The background scrolls more slowly than the tower. On a screen 1920 high it travels from 0
    // to -1380, which brings its lower end to the screen's bottom. The min keeps it at 0 on
    // screens taller than the sky.
    ui().m_List_MainBG.SetY(ui().m_List.Fraction().y * std::min(ui().Height() - skyHeight, 0.f));
}

// ---- the opening sequence ----

Task<> StreakClimbUI_UIView::OpenUIAniCoroutine(int target, bool isFirstShowing)
{
    // Held until the coroutine ends, so the player can neither scroll nor press a button during
    // the flight.
    const InputLock lock(*this);
    ui().m_Btn_Play.SetVisible(false);
    ui().m_Btn_Close.SetVisible(!isFirstShowing);
    co_await Seconds(ui().m_Open.Length());
    if(isFirstShowing)
        co_await PresentTower();
    ui().m_Btn_Close.SetVisible(true);
    ui().m_Btn_Play.SetVisible(true);
    ui().m_ShowPlay.Play();

    // The direction is decided against the old floor, so this has to come before SyncUITransition,
    // which overwrites it.
    if(target > shownLevel)
        co_await Climb(GetHelicopterPositionY(target));
    else if(target < shownLevel)
        co_await Fall(GetHelicopterPositionY(target));
    SyncUITransition(target);
    // With no chest due, the sequence ends here and the tower stays open.
    if(Tower().GetActivityInfoWithRewardNeedRecieve().empty())
        co_return;
    co_await Seconds(0.4); // the bars fill before a chest covers them
    OpenRewardChest();
}

// Calls `step` with 0 to 1. The tween changes nothing itself; it ties the calls to the life of this screen.
Task<> StreakClimbUI_UIView::Animate(float seconds, Ease ease, std::function<void(float)> step)
{
    return Tween(ui().m_List, Property::Alpha, {.x = 1}).In(seconds, ease).OnStep(std::move(step)).Done();
}

// Shows what the top chest holds, then scrolls down to the helicopter.
Task<> StreakClimbUI_UIView::PresentTower()
{
    static constexpr float acceleration = 3600; // units per second squared
    gui::List &list = ui().m_List;
    // Simulates a tap, so the bubble comes from the same handler the player would use. The row may
    // be missing, and the chest may show no bubble, which is why both are tested.
    if(auto *top = static_cast<UI_StreakClimbListTopItem *>(list.RowAt(0)))
        top->m_Loader_Chest.Click();
    co_await Seconds(1);
    if(gui::Object *bubble = ui().Find("RewardBubble"))
        bubble->SetVisible(false);
    const auto scroll = [&list](float part) { list.SetFraction({0, part}); };
    // Speeding up over the first half and braking over the second takes 2 * sqrt(distance /
    // acceleration), which is the motion QuadInOut describes. A range of 14400 takes 4 seconds.
    co_await Animate(2 * std::sqrt(list.Range().y / acceleration), Ease::QuadInOut, scroll);
}

Task<> StreakClimbUI_UIView::Climb(float to)
{
    static constexpr float moveSpeed = 900;
    // Kept in a local because Follow changes helicopterHeight at every step.
    const float from = helicopterHeight;
    const auto fly = [this, from, to](float part) { Follow(std::lerp(from, to, part)); };
    co_await ui().m_Com_Helicopter.m_Ef_GoUp.Played();
    // Heights grow downwards, so from - to is positive on the way up: 1800 units take 2 seconds.
    co_await Animate((from - to) / moveSpeed, Ease::Linear, fly);
    co_await ui().m_Com_Helicopter.m_Ef_GoUpReverse.Played();
}

Task<> StreakClimbUI_UIView::Fall(float to)
{
    static constexpr float speed = 1000, gravity = 3000;
    const float from = helicopterHeight;
    // Solves distance = speed * t + gravity / 2 * t² for t. A drop of 2500 gives (4000 - 1000) /
    // 3000 = 1 second, and indeed 1000 + 1500 = 2500.
    const float seconds = (std::sqrt(speed * speed + 2 * gravity * (to - from)) - speed) / gravity;
    const auto fall = [this, from, seconds](float part) {
        const float time = part * seconds;
        Follow(from + speed * time + gravity / 2 * time * time);
    };
    co_await ui().m_Com_Helicopter.m_Ef_GoDown.Played();
    // Linear, because the formula in `fall` already contains the acceleration; another easing
    // would distort it.
    co_await Animate(seconds, Ease::Linear, fall);
    co_await ui().m_Com_Helicopter.m_Ef_GoDownReverse.Played();
}

// The chest window shows them one after the other, and the tower closes behind it.
void StreakClimbUI_UIView::OpenRewardChest()
{
    // A chest's window is opened only if OpenChestReward reports success.
    for(const Activity_StreakClimbInfo &chest : Tower().GetActivityInfoWithRewardNeedRecieve())
        if(Tower().OpenChestReward(chest))
            GameEntry::UIManager().OpenUI(
                UISortingOrder::OpenChestUI_UIView,
                OpenedChest{.rewardId = chest.RewardSetID, .chestType = ChestType::Streak, .picture = "streak_" + chest.RewardChestIcon});
    // Redraws the rows, whose chests and click handlers still hold the status from before the
    // rewards were given.
    ui().m_List.Refresh();
    Close();
}
