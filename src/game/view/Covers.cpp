/*
 * Builds, updates and removes the nodes and materials that cover a good. Refresh looks up the
 * block's counters in the board's three maps and hands each on as a pointer, where null means that
 * the good has no such cover. Ice, bomb and shine are found again by their names in the scene, so
 * no list of them is kept here. Tint comes last in Refresh, because new covers and a reset bomb do
 * not have the light of the good's layer yet.
 */
#include "game/view/Covers.h"
#include "engine/graphics/Effect.h"
#include "game/play/Level.h"
#include "game/view/Digits.h"
#include "game/view/GoodView.h"
#include "game/view/LevelStage.h"
#include <algorithm>

using scene::Node;

namespace
{
// The foil is a copy of the shared material and is rebuilt at each refresh. The number of its mask
// rises as the count falls: 4 gives 0, 3 gives 1 and 1 gives 3. Counts above 4 are clamped to mask
// 0.
void InitGoldGo(const LevelStage &stage, GoodView &view, const int *left)
{
    view.model->covers.clear();
    if(!left)
        return;
    scene::Material &foil = view.model->covers.emplace_back(*stage.models.FindMaterial("GoldMaterial"));
    foil.mask = stage.models.FindTexture("金皮收缩-" + std::to_string(std::clamp(4 - *left, 0, 3)));
}

void InitIceGo(const LevelStage &stage, const Block &block, GoodView &view, const int *left)
{
    Node *ice = view.model->Find("iceMode");
    if(!left && ice)
        ice->Destroy();
    if(!left)
        return;
    if(!ice)
    {
        ice = &stage.Create("bingkuai", *view.model);
        ice->name = "iceMode";
        ice->SetRotation(Vec3(-90, 0, 0));
        // The rotation by -90 degrees turns the ice's z axis upright, so the good's height belongs
        // in the third component.
        ice->SetScale(Vec3(block.ract.width - 0.05f, block.ract.width, block.ract.height - 0.05f));
    }
    static constexpr const char *masks[] = {"冰皮收缩-2", "冰皮收缩-1", "金皮收缩-0"};
    // A count of 1 takes the first mask, and counts of 3 and more share the last.
    ice->material.mask = stage.models.FindTexture(masks[std::clamp(*left - 1, 0, 2)]);
}

// Leaves at most one shine on a good. Ice takes precedence over gold, and the shine of the other
// kind is destroyed, or both if neither applies.
void SetShine(GoodView &view, bool gold, bool ice)
{
    const char *const name = ice ? "IceShine" : "GoldShine";
    for(const char *other : {"IceShine", "GoldShine"})
        if(Node *shine = view.root->Find(other); shine && (!(gold || ice) || shine->name != name))
            shine->Destroy();
    if((!gold && !ice) || view.root->Find(name))
        return;
    Node &shine = view.root->Add(name);
    shine.SetPosition(Vec3(0.5f, 0.5f, 0));
    shine.effect = std::make_unique<Effect>("GoldShine");
    if(ice)
        shine.effect->SetSkin("金皮光点-1");
}

// A glow of 1 at time 0 is the pose at rest: upright, untinted and without the alarm. Less glow
// reddens the squares and enlarges the alarm, up to 1.25 at zero.
void PoseBomb(Node &canvas, float time, float glow)
{
    const float swing = std::sin(time);
    canvas.SetPosition(Vec3(-0.1f * swing, 0.35f * std::abs(swing), 0));
    canvas.SetScale(Vec3(1, 1 + 0.05f * std::sin(2 * time), 1));
    canvas.Find("ScaleCenter")->SetRotation(Vec3(0, 0, 10 * swing));
    for(const char *part : {"ScaleCenter/Square", "ScaleCenter/Square (2)"})
        canvas.Find(part)->material.color = {1, glow, glow, 1};
    Node &alarm = *canvas.Find("alarm");
    alarm.SetActive(glow < 1);
    alarm.SetScale(1.25f - 0.4f * glow);
}

// Numbers show only in front: behind, another bomb could cover one digit.
void TintBomb(Node &part, const Color &light, bool inFront)
{
    part.material.color = {light.r, light.g, light.b, part.material.color.a};
    if(part.name == "MyUIFont")
        part.SetActive(inFront);
    // The alarm takes the light itself, but its children keep their colours.
    if(part.name != "alarm")
        for(int i = 0; i < part.ChildCount(); ++i)
            TintBomb(part.Child(i), light, inFront);
}

void InitBombGo(const LevelStage &stage, const Block &block, GoodView &view, const int *left)
{
    Node *bomb = view.holder->Find("Bomb");
    if(!left && bomb)
        bomb->Destroy();
    if(!left)
        return;
    if(!bomb)
    {
        bomb = &stage.Create("Bomb", *view.holder); // in front of the good's corner, with the same size for all goods
        const Vec3 size(block.ract.width, block.ract.height, block.ract.width);
        // Offsets and scale are divided by the good's size to cancel the scale of the parent. A
        // good of width 2 gets the x scale 2, one of width 1 gets 4.
        bomb->SetPosition(Vec3(1.1f / size.x - 0.5f, -0.7f / size.y, 0.51f + 0.6f / size.z));
        bomb->SetRotation(Vec3(0, 180, 0));
        bomb->SetScale(4.f / size);
    }
    RefreshMyFont(stage.models, *bomb->Find("MyCanvas/ScaleCenter/MyUIFont"), *left);

    Node &fuse = *bomb->Find("MyCanvas/ScaleCenter/Square (2)");
    // The effect is created once and kept while the count stays at 1. The pose is left alone in
    // that case, so that a refresh does not interrupt the hopping.
    if(*left == 1 && !fuse.effect)
    {
        fuse.effect = std::make_unique<Effect>("BombParticle");
        fuse.effect->scale *= 0.6f;
    }
    else if(*left != 1) // a shuffle may have brought a higher count
    {
        fuse.effect.reset();
        PoseBomb(*bomb->Find("MyCanvas"), 0, 1);
    }
}
}

void Covers::Refresh(const LevelStage &stage, const Block &block, GoodView &view)
{
    const Board &board = stage.level.board;
    // The maps have non-const pointers as keys. The cast serves the lookup only, and the block is
    // not changed.
    Block *const key = const_cast<Block *>(&block);
    const int *const gold = board.goldBlocks.Find(key), *const ice = board.iceBlocks.Find(key);
    const bool inFront = view.layer == 0;
    InitGoldGo(stage, view, gold);
    InitIceGo(stage, block, view, ice);
    InitBombGo(stage, block, view, board.bombBlocks.Find(key));
    SetShine(view, gold && inFront, ice && inFront);
    Tint(view);
}

void Covers::Tint(GoodView &view)
{
    const Color &light = view.model->material.color;
    for(scene::Material &foil : view.model->covers)
        foil.color = light;
    if(Node *ice = view.model->Find("iceMode")) // as dark as the good's layer, with a blue tint
        ice->material.color = {light.g * light.r, light.g * std::sqrt(light.r), light.r, ice->material.color.a};
    if(Node *bomb = view.holder->Find("Bomb/MyCanvas/ScaleCenter"))
        TintBomb(*bomb, light, view.layer == 0);
}

void Covers::PlayIceShake(const LevelStage &stage, GoodView &view)
{
    Node &model = *view.model;
    // The factor 1 - t lets the swing fade, and brings the model back to its origin at t = 1.
    stage.tweens.Motion(model, 0.25f, [&model](float t) { model.SetPosition(Vec3(0.05f * std::sin(25 * t) * (1 - t), 0, 0)); });
}

void Covers::PlayBombShakeAnimation(const LevelStage &stage, GoodView &view)
{
    if(Node *bomb = view.holder->Find("Bomb/MyCanvas/ScaleCenter"))
        stage.tweens.TweenScaleFunction(*bomb, Vec3(1.2f, 1.2f, 1), 0.1f, Curve::smooth,
                                        [&stage, bomb] { stage.tweens.TweenScaleFunction(*bomb, Vec3(1), 0.1f); });
}

void Covers::BombWarningAnimation(GoodView &view, float seconds)
{
    constexpr float speed = 8;
    // Glow and hop share one sine: the bomb is reddest as it touches the ground and has its normal
    // colour at the top of the hop.
    if(Node *canvas = view.holder->Find("Bomb/MyCanvas"))
        PoseBomb(*canvas, speed * seconds, std::abs(std::sin(speed * seconds)));
}
