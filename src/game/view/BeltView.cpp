#include "game/view/BeltView.h"
#include "game/play/Level.h"
#include "game/view/GoodViews.h"
#include "game/view/LevelStage.h"
#include <algorithm>

BeltView::BeltView(const LevelStage &stage, GoodViews &goods, float conveyorTimeSpace)
    : stage(stage), goods(goods), belt(stage.Create("Conveyor", stage.container)), conveyorTimeSpace(conveyorTimeSpace)
{
    belt.SetPosition(stage.container.FromWorld(LevelStage::remapBoxPosition));
    belt.material.color = {0.92f, 1.02f, 1.08f}; // compensates for the warm shade of the cupboard; brighter values glare outside it
    scene::Node &gates = stage.Create("ConveyorGates", stage.container);
    gates.SetPosition(belt.Position());
    gates.SetScale(1 / stage.geometry.GetUnifyScale()); // they have the scale of the cupboard
}

Vec3 BeltView::GetConveyorOffset() const { return Vec3(-Belt::LeadOn(stage.camera.screen.x / stage.camera.screen.y), 0, 0); }

Vec3 BeltView::Beginning() const { return stage.container.FromWorld(LevelStage::remapBoxPosition + GetConveyorOffset()); }

Vec3 BeltView::GetConveyorBlockRealPosition(const Block &block) const
{
    return Beginning() + Vec3(stage.level.belt->Way(block, stage.level.BeltClock()), 0, 0);
}

void BeltView::InitConveyorBlockGameObject(Block &block)
{
    GoodView &view = goods.ViewOf(block);
    view.root->SetRotation(Vec3(0));
    view.root->SetPosition(GetConveyorBlockRealPosition(block));
}

void BeltView::PlayRevertConveyorBlockAnimation(Block &block)
{
    const GoodView view = goods.Release(block);
    const auto goal = [end = stage.container.ToWorld(Beginning())] { return end; };
    goods.FlyFromTray(*view.holder, goal, [view] { view.root->Destroy(); });
}

void BeltView::FitToScreen()
{
    constexpr float length = 55, repeats = 1.1f; // length of the model, repeats of its texture
    constexpr float atItsBack = 1.12f;           // the far edge is smaller, and has to reach the sides of the screen, too
    const float stretch = std::max(1.f, -2 * atItsBack * GetConveyorOffset().x / (length * stage.geometry.GetUnifyScale()));
    const float steps = float(stage.level.BeltClock() / conveyorTimeSpace);
    belt.SetScale(Vec3(stretch, 0.3f, 1));
    belt.material.tiling = Vec4(repeats * stretch, 1, repeats * (steps * Belt::Step / length - (stretch - 1) / 2), 0);
}

// Goods beyond the right edge are not drawn. They return if the window becomes wider.
void BeltView::UpdateConveyorBlockPosition()
{
    constexpr float beyond = 100; // pixels
    FitToScreen();
    for(Block *block : stage.level.belt->conveyorblocks)
        if(stage.Pixel(stage.container.ToWorld(GetConveyorBlockRealPosition(*block))).x > stage.camera.screen.x + beyond)
            goods.Destroy(*block);
        else
            InitConveyorBlockGameObject(*block);
}
