/*
 * Drives the progress display of a level: a bar whose cart follows the number of goods taken, and
 * a panel of collect targets that flying goods count down. InitConveyorTargetUI has to run before
 * Present and the target updates can show anything, because it fills `targets`, and they return
 * early while that is empty. `targets` holds the displayed counts, and RefreshConveyorTarget
 * lowers them, whether it is called from outside or by a good that has landed. Row numbers are one
 * higher than target indices when the panel begins with the row for all goods.
 */
#include "ui/screens/level/hud/HudTargets.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_RevertAnimation.h"
#include "ui/GuiGameStage/UI_ShoppingBagAnimation.h"
#include "ui/screens/level/hud/HudSpace.h"
#include <algorithm>

using namespace GuiGameStage;
using gui::Ease;
using gui::Property;
using gui::Tween;

HudTargets::HudTargets(UI_GameStageUI &ui, const Hud::Look &look)
    : ui(ui), goodsNum(look.goods), goodsLeft(look.goods), withAllGoods(look.isBottomLockMode)
{
    // The upper limit is at least 1, so a level without goods does not give the bar an empty
    // range.
    ui.m_GameStageProgressBar.SetLimits(0, float(std::max(1, goodsNum)));
    ui.m_GameStageProgressBar.SetValue(0);
    PlaceCart();
    if(look.levelHard == 0) // without a difficulty tag below the title, the panel can be higher
        ui.m_TargetEliminateCom.SetY(ui.m_TargetEliminateCom.Y() - 30);
}

// ---- progress bar ----

void HudTargets::RefreshProgressBar(int left)
{
    // The exchange stores the new number and returns the old one, so a repeated number starts no
    // second animation.
    if(left == std::exchange(goodsLeft, left))
        return;
    // With 90 goods and 60 left the bar runs to 30; the cart is placed anew at each step to stay
    // with the filled end.
    Tween(ui.m_GameStageProgressBar, Property::Value, {.x = float(goodsNum - left)}).In(0.25f).OnStep([this](float) { PlaceCart(); });
    if(!withAllGoods || targets.empty())
        return;
    auto &all = Item(-1);
    all.m_TargetNum.SetText(ToText(left));
    all.m_t1.Play();
    all.m_IsClear.Select(left > 0 ? "no" : "yes");
}

// Places the cart at the end of the filled part, without covering the percentage.
void HudTargets::PlaceCart()
{
    auto &bar = ui.m_GameStageProgressBar;
    bar.m_n3.SetX(std::min(bar.m_bar.Width() - 56, 364.f));
}

// ---- target panel ----

// The good itself fills 90 % of its tile; its picture has margins.
static void ShowGood(UI_TargetEliminateItem &item, const std::string &model)
{
    GoodModels &goods = GameEntry::GoodModels();
    auto &picture = item.m_Loader;
    const Rect area = goods.GetPictureArea(model);
    // The area is given in parts of the picture, and the ratio turns its height into parts of the
    // width. For a square picture with an area of 0.5 by 0.6 in a tile 100 wide, the width is 90 /
    // 0.6 = 150, so the good measures 75 by 90.
    const float ratio = picture.Height() / picture.Width(), width = 0.9f * item.Width() / std::max(area.width, area.height * ratio);
    const Vec2 size = {width, width * ratio};
    picture.SetTexture(goods.GetPicture(model));
    picture.SetSize(size);
    picture.SetPosition(item.Size() / 2 - Vec2{area.Center().x * size.x, area.Center().y * size.y + 6});
}

void HudTargets::InitConveyorTargetUI(const std::vector<Hud::Target> &wanted)
{
    targets = wanted;
    auto &panel = ui.m_TargetEliminateCom;
    ui.m_GameType.Select("conveyor");
    panel.SetVisible(true);
    const int rows = int(targets.size()) + withAllGoods;
    panel.m_TargetList.Show<UI_TargetEliminateItem>(rows, [this](int row, UI_TargetEliminateItem &item) {
        // The bool counts as 0 or 1: with the row for all goods, row 0 gets index -1 and row 1
        // shows targets[0].
        const int index = row - withAllGoods;
        item.m_IsClear.Select("no");
        item.m_IsAllGoods.Select(index < 0 ? "yes" : "no");
        item.m_TargetNum.SetText(ToText(index < 0 ? goodsLeft : targets[index].count));
        if(index >= 0)
            ShowGood(item, targets[index].model);
    });
    panel.m_TargetList.SetRenderer({});

    // The board grows with the rows and stays centred: three rows give 3 * 143 + 41 = 470.
    const float width = float(rows) * 143 + 41;
    panel.m_Board.SetWidth(width);
    panel.m_Board.SetX((panel.Width() - width) / 2);
    panel.m_Tip.SetWidth(width - 60);
    panel.m_Tip.SetX(panel.m_Board.X() + 30);
}

float HudTargets::Present()
{
    if(targets.empty())
        return 0;
    constexpr float wait = 1.6f, room = 612; // between the counters of stars and gold
    auto &panel = ui.m_TargetEliminateCom;
    // The resting place must be read before the tweens start to move the panel.
    const float home = panel.Y(), middle = ui.Height() / 2 - 125, width = panel.m_Board.Width();
    panel.SetHeight(250);
    panel.SetScale(std::min(1.3f, 1040 / width));
    panel.SetAlpha(0);
    panel.m_Tip.SetAlpha(1);
    ui.m_Mask.SetVisible(true);
    Tween(panel, Property::Y, {.x = middle}).From({.x = middle - 200}).In(0.8f, Ease::BackOut);
    Tween(panel, Property::Alpha, {.x = 1}).In(0.8f);

    Tween(panel, Property::Y, {.x = home}).After(wait).In(0.5f);
    Tween(panel, Property::Height, {.x = 160}).After(wait).In(0.5f);
    // A board 470 wide rests at 0.85; one of 899, for six rows, shrinks to 612 / 899, about 0.68.
    Tween(panel, Property::Scale, {.x = std::min(0.85f, room / width)}).After(wait).In(0.5f);
    Tween(panel.m_Tip, Property::Alpha, {.x = 0}).After(wait).In(0.01f);
    Tween(ui.m_Mask, Property::Alpha, {.x = 0}).After(wait).In(0.5f).Then([&mask = ui.m_Mask] { mask.SetVisible(false); });
    return wait;
}

// The row is used unchecked, so pass an index that Has accepts, or -1 if withAllGoods is set.
UI_TargetEliminateItem &HudTargets::Item(int index) const
{
    return static_cast<UI_TargetEliminateItem &>(*ui.m_TargetEliminateCom.m_TargetList.RowAt(index + withAllGoods));
}

Vec2 HudTargets::PlaceOf(int index) const { return ui.FromStage(Has(index) ? Item(index).Center() : ui.m_TargetEliminateCom.Center()); }

// Counts can only decrease, so goods that are still flying cannot undo what a magnet has counted.
void HudTargets::RefreshConveyorTarget(int index, int left)
{
    left = std::max(0, left);
    // Has comes first because it guards the access to `targets`. A count that is already 0 also
    // ends here, so the clear mark and its sound come once per target.
    if(!Has(index) || left >= targets[index].count)
        return;
    targets[index].count = left;
    auto &item = Item(index);
    item.m_TargetNum.SetText(ToText(left));
    item.m_t0.Play();
    gui::PlayEffect(item.m_EffectLoader, "ConveyorEffect");
    if(left > 0)
        return;
    item.m_IsClear.Select("yes");
    item.m_Found.Play();
    GameEntry::SoundComponent().PlaySound(SoundType::target);
}

// Three goods fly to their number one after the other, and each lowers it by one.
void HudTargets::PlayConveyorEliminateAnimation(Vec2 place, int index, int left)
{
    // With `left` = 6 the copies carry 8, 7 and 6, so the last to land shows the final count.
    for(int copy = 0; copy < 3 && Has(index); ++copy)
        flights.Run(FlyGood(place, index, copy, left + 2 - copy));
}

Task<> HudTargets::FlyGood(Vec2 start, int index, int copy, int left)
{
    // Copy 2 starts 0.4 s late and flies 0.4 s less than targetFlightTime, so it lands just as
    // that time ends.
    constexpr float apart = 0.2f, time = Hud::targetFlightTime - 2 * apart;
    co_await Seconds(apart * float(copy));
    // Read after the pause, so the good aims at where the panel is when it takes off.
    const Vec2 end = ui.FromStage(Item(index).m_Loader.Center());
    auto &good = PutInto<UI_RevertAnimation>(ui, start);
    good.m_Loader.SetTexture(GameEntry::GoodModels().GetPicture(targets[index].model));
    Tween(good, Property::Position, {.x = end.x, .y = end.y}).In(time, Ease::BackIn);
    Tween(good, Property::Scale, {.x = ui.m_TargetEliminateCom.Scale().x}).From({.x = 1.3f}).In(time, Ease::QuadIn);
    Tween(good.m_Loader, Property::X, {.x = 100 - 50 * float(copy)}).In(time / 2).Repeat(1, true);
    co_await Seconds(time);
    good.RemoveFromParent();
    RefreshConveyorTarget(index, left);
}

// The bag flies to the progress bar's cart, or to the panel where that replaces the bar.
void HudTargets::PlayClearConveyorAnimation(Vec2 place)
{
    auto &bag = PutInto<UI_ShoppingBagAnimation>(ui, place);
    const Vec2 end = ui.FromStage(targets.empty() ? ui.m_GameStageProgressBar.m_n3.Center() : ui.m_TargetEliminateCom.Center());
    // The path bends away from the straight line: from (100, 800) to (500, 200) the middle is
    // (300, 500) and the bend (500, 550).
    const Vec2 bend = (bag.Position() + end) / 2 + Vec2{200, 50};
    Tween(bag, Property::Position, {.x = end.x, .y = end.y}).Through({bend}).In(0.6f, Ease::Linear).Then([&bag] {
        bag.RemoveFromParent();
    });
}
