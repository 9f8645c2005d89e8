/*
 * Flies goods into the tray, keeps them turning there and merges them in threes.
 * SetBottomAnimationClasss adds new goods to bottomGoodQueue and records the triples; AimAll then
 * derives each target from the order of the queue. On each update a good waits, moves or rests,
 * and a triple merges once its three goods have arrived. A slot of 0 or more is a place in the
 * tray, -1 to -3 one in a hint. Triples point to entries of the queue, so these must keep their
 * address while others come and go.
 */
#include "game/view/LogicAnimationController.h"
#include "engine/base/Log.h"
#include "frame/EffectConfig.h"
#include "game/play/Level.h"
#include "game/view/LevelViews.h"
#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <map>

namespace
{
constexpr float rotationSpeed = 10; // of goods in the tray, in degrees a second
constexpr float mergeTime = 0.14f, remindTime = 0.2f, burstTime = 0.54f;
constexpr float apartTime = 0.4f; // until the goods of a hint collide
}

void LogicAnimationController::Start(LevelViews *ofLevel)
{
    views = ofLevel;
    // The shadows are not destroyed here. They are children of the scene's root, which
    // LevelScene::Clear empties afterwards.
    bottomGoodQueue.clear();
    eliminateAnimations.clear();
    gameRunTime = gapCloses = 0;
}

bool LogicAnimationController::Settled() const
{
    // Waiting goods count as moving, because Aim sets moving before it returns early.
    return eliminateAnimations.empty() && std::ranges::none_of(bottomGoodQueue, &BottomGoodAnimationData::moving);
}

// How the goods in the tray, which all turn together, stand at this time of the level. They are drawn anew when they have moved by half a
// pixel.
Quat LogicAnimationController::Turned(float time) const
{
    // On a screen 1800 pixels high a step is 0.5 degrees, which makes 20 steps a second. At 1.23
    // s, 12.3 degrees are rounded down to 12.
    const float step = 900 / views->stage.camera.screen.y; // degrees
    return FromEuler(Vec3(0, 180 + std::floor(time * rotationSpeed / step) * step, 0));
}

LogicAnimationController::BottomGoodAnimationData *LogicAnimationController::GetGoodAnimationDataInQueue(const Block &block)
{
    const auto good =
        std::find_if(bottomGoodQueue.begin(), bottomGoodQueue.end(), [&](const BottomGoodAnimationData &g) { return g.block == &block; });
    return good == bottomGoodQueue.end() ? nullptr : &*good;
}

// Behind the last good of its kind that is not about to vanish, or at the end.
int LogicAnimationController::GetAnimationDataInsertIndex(int blockId) const
{
    // same / 3 * 3 goods already form full triples and are skipped. In A A A B A C a new A finds
    // same = 4, skips three and goes to index 5, behind the fourth A. In A A A B it goes to the
    // end.
    const int same = int(std::count_if(bottomGoodQueue.begin(), bottomGoodQueue.end(),
                                       [&](const BottomGoodAnimationData &g) { return g.block->blockId == blockId; }));
    int place = 0, found = int(bottomGoodQueue.size()), nth = 0;
    for(const BottomGoodAnimationData &good : bottomGoodQueue)
    {
        ++place;
        if(good.block->blockId == blockId && nth++ >= same / 3 * 3)
            found = place;
    }
    return found;
}

void LogicAnimationController::SetBottomAnimationClasss(const Goods &bottomBlocks, const std::vector<Tray::Triple> &triples,
                                                        bool placesMoved, bool isRemind)
{
    // Only adds. A good that is no longer in bottomBlocks stays until its triple has merged or
    // RemoveBlockAnimation takes it out.
    for(Block *block : bottomBlocks)
        if(!GetGoodAnimationDataInQueue(*block))
        {
            bottomGoodQueue.insert(std::next(bottomGoodQueue.begin(), GetAnimationDataInsertIndex(block->blockId)),
                                   BottomGoodAnimationData{.block = block, .canPlayScale = true});
            // A new good ends an open gap early; otherwise AimAll below would return without
            // giving it a target.
            gapCloses = 0;
        }
    for(const Tray::Triple &triple : triples)
    {
        EliminateAnimation &next = eliminateAnimations.emplace_back();
        next.isRemind = isRemind;
        for(int i = 0; i < 3; ++i)
            next.eliminateBlockGroup[i] = GetGoodAnimationDataInQueue(*triple[i]);
        // A triple is kept only if all three goods are in the queue, since Merge uses them without
        // a check.
        if(std::find(next.eliminateBlockGroup.begin(), next.eliminateBlockGroup.end(), nullptr) != next.eliminateBlockGroup.end())
            eliminateAnimations.pop_back();
    }
    // AimAll skips goods whose slot number is unchanged, so they are aimed here when the places
    // themselves have moved. Merging goods are left out, as their path is already fixed.
    for(BottomGoodAnimationData &good : bottomGoodQueue)
        if(placesMoved && good.slot >= 0 && !IsMerging(good))
            Aim(good, good.slot, good.canPlayScale);
    AimAll();
}

bool LogicAnimationController::IsMerging(const BottomGoodAnimationData &good) const
{
    return std::ranges::any_of(eliminateAnimations,
                               [&](const EliminateAnimation &v) { return v.started && std::ranges::count(v.eliminateBlockGroup, &good); });
}

// Goods of a hint meet in front of the middle of the screen instead.
void LogicAnimationController::AimAll()
{
    // While a gap is held open, targets stay as they are. UpdateLogicAnimations calls again when
    // the time is up.
    if(gameRunTime < gapCloses)
        return;
    int slot = views->frame.Locked();
    for(BottomGoodAnimationData &good : bottomGoodQueue)
    {
        const auto hint = std::find_if(eliminateAnimations.begin(), eliminateAnimations.end(), [&](const EliminateAnimation &v) {
            return v.isRemind &&
                   std::find(v.eliminateBlockGroup.begin(), v.eliminateBlockGroup.end(), &good) != v.eliminateBlockGroup.end();
        });
        if(hint != eliminateAnimations.end())
        {
            // The first, second and third good of the hint get -1, -2 and -3. They use up no slot,
            // so the goods behind them close ranks.
            const int place = -1 - int(std::find(hint->eliminateBlockGroup.begin(), hint->eliminateBlockGroup.end(), &good) -
                                       hint->eliminateBlockGroup.begin());
            if(good.slot != place)
                Aim(good, place, true);
            continue;
        }
        // A good that keeps its slot is not aimed again, which would restart its flight.
        if(good.slot != slot)
            Aim(good, slot, good.canPlayScale);
        ++slot;
    }
}

void LogicAnimationController::Aim(BottomGoodAnimationData &good, int slot, bool canPlayScale)
{
    const scene::Camera &camera = views->stage.camera;
    good.slot = slot;
    good.canPlayScale = canPlayScale;
    // True for a good that gets a new target in mid-flight. Move then changes its height evenly,
    // where a slow start would make it hover. This has to be read before moving and waits are
    // overwritten.
    good.isOnClick = good.moving && !good.waits && (good.isOnClick || gameRunTime > good.startTime);
    good.moving = true;
    // While a wait holds, UpdateLogicAnimations calls Aim again each frame, and the flight starts
    // from wherever the good is then.
    good.waits = views->shelves.IsUntying(good.block->shelfLine);
    if(good.waits)
        return;

    const GoodView &view = views->goods.Loosen(*good.block);
    // Goods on their way to a hint do not wait for the end of the lift.
    good.waits = slot >= 0 && view.liftEndsIn > 0;
    if(good.waits)
        return;
    // A tween left running would set the holder's place against Move.
    views->stage.tweens.StopTween(*view.holder);
    const float w = good.block->ract.width, h = good.block->ract.height;
    const bool eight = views->stage.level.isAddOneZonePropUsed;
    const float depth = camera.ToScreen(views->frame.GetBottomGameObjectWorldPosition(0)).z;

    Vec3 end;
    // The longer side sets the size, and square goods are reduced further. A 2 x 4 good gets 1.3 /
    // 4 = 0.325, a 3 x 3 good 1.3 / 3 * 0.75 = 0.325 and a 4 x 4 good 0.26, each times 0.875 with
    // the eighth slot.
    float size = 1.3f / std::max(w, h) * (w != h ? 1 : w == 3 ? 0.75f : w == 4 ? 0.8f : w / 6) * (eight ? 0.875f : 1);
    if(slot >= 0)
        end = views->frame.GetBottomGameObjectWorldPosition(slot) + Vec3(0, -0.5f, 0);
    else // in front of the middle: left, raised in the middle, right
    {
        const int i = -1 - slot;
        // i is 0, 1 or 2 and gives x offsets of -2, 0 and 2. The middle one is 2 higher and 2
        // nearer to the camera.
        end = camera.FromScreen(Vec3(camera.screen.x / 2, camera.screen.y / 2, depth)) + Vec3(2 * i - 2, 2 * (i % 2) - 0.5f, -2 * (i % 2));
        size *= 2;
    }

    const Vec3 now = view.holder->WorldPosition(), pixel = camera.ToScreen(now), goal = camera.ToScreen(end);
    good.startTime = gameRunTime;
    // The start is shifted along the line of sight to the depth of the tray, so the good stays at
    // the same pixel.
    good.from = views->frame.FromWorld(camera.FromScreen(Vec3(pixel.x, pixel.y, depth)));
    good.to = views->frame.FromWorld(end);
    // Grows with the root of the distance, measured as on a screen 1080 wide: 400 pixels take 0.18
    // s, 1600 take 0.36 s.
    good.time = slot < 0 ? remindTime : std::sqrt(std::hypot(pixel.x - goal.x, pixel.y - goal.y) * 1080 / camera.screen.x) / 110;
    good.toScale = size;
    const float nearer = std::clamp((pixel.z - depth) / pixel.z, 0.f, 1.f); // keeps its apparent size at the depth of the tray
    const float scale = view.holder->Scale().y;
    // With the good at depth 120 and the tray at 60, nearer is 0.5 and the flight starts halfway
    // between present and final size, times MoveScale. A good already at the tray's depth keeps
    // its present scale.
    good.fromScale = pixel.z > depth + 1 ? (scale + (size - scale) * nearer) * EffectConfig::MoveScale.Value() : scale;
    good.fromRotation = view.holder->WorldRotation();
    if(good.shadow)
        good.shadow->SetActive(false);
}

void LogicAnimationController::Move(BottomGoodAnimationData &good)
{
    const GoodView &view = views->goods.ViewOf(*good.block);
    // A good that is already at its goal has a time of 0 and arrives at once, without a division
    // by zero.
    const float t = good.time > 0 ? std::min(1.f, (gameRunTime - good.startTime) / good.time) : 1;
    const float up = UseCurve(good.slot < 0 ? Curve::easeInQuad : good.isOnClick ? Curve::Linear : Curve::easeInCubic, t);
    const Vec3 way = good.to - good.from;
    view.holder->SetWorldPosition(views->frame.ToWorld(good.from + Vec3(way.x * t, way.y * up, way.z * t)));
    view.holder->SetScale(good.fromScale + (good.toScale - good.fromScale) * UseCurve(Curve::smooth, t));
    // Turns only in the last third of the way: 0 up to t = 0.66, half at 0.83.
    const float turn = UseCurve(Curve::smooth, std::clamp((t - 0.66f) / 0.34f, 0.f, 1.f));
    // Aims at the rotation the tray will have at the moment of landing, so that Rest can take over
    // without a jump.
    const Quat toRotation = good.slot < 0 ? FromEuler(Vec3(0, 180, 0)) : Turned(good.startTime + good.time);
    view.holder->SetWorldRotation(glm::normalize(glm::slerp(good.fromRotation, toRotation, turn)));
    if(t < 1)
        return;
    // Only a good with canPlayScale is squashed on landing. The flag is then cleared, so that
    // moving up to close a gap does not squash it again.
    if(good.canPlayScale)
        good.landTime = gameRunTime;
    good.moving = good.canPlayScale = false;
    if(good.slot < 0)
        return;
    // Created at the first landing and reused afterwards; Aim hides it during a flight.
    if(!good.shadow && (good.shadow = views->stage.models.Create("Shadow", views->stage.world.root)))
    {
        good.shadow->material.color.a = 0.7f;
        good.shadow->material.order = 7; // drawn after the tray's frame
    }
    if(good.shadow)
    {
        const float width = good.block->ract.width * good.toScale * views->stage.geometry.GetUnifyScale();
        good.shadow->SetActive(true);
        good.shadow->SetScale(Vec3(width * 0.55f, 1, 0.22f));
    }
}

// A good in the tray turns all the time, and is squashed for a moment when it lands.
void LogicAnimationController::Rest(const BottomGoodAnimationData &good)
{
    constexpr float squashTime = 0.16f;
    // Half a sine wave: after 0.08 s the good is 10 percent wider and flatter, and after 0.16 s it
    // has its shape back.
    const float squash = 0.1f * std::sin(3.1416f * std::clamp((gameRunTime - good.landTime) / squashTime, 0.f, 1.f));
    scene::Node &holder = *views->goods.ViewOf(*good.block).holder;
    const Vec3 place = views->frame.ToWorld(good.to);
    if(good.shadow)
        good.shadow->SetPosition(place + Vec3(0.04f, -0.01f, 0));
    holder.SetWorldPosition(place);
    holder.SetWorldRotation(Turned(gameRunTime));
    holder.SetScale(good.toScale * Vec3(1 + squash, 1 - squash, 1 + squash));
}

void LogicAnimationController::StartMerge(EliminateAnimation &triple)
{
    triple.started = true;
    triple.startTime = gameRunTime;
    for(int i = 0; i < 3; ++i)
    {
        triple.from[i] = views->frame.FromWorld(views->goods.ViewOf(*triple.eliminateBlockGroup[i]->block).holder->WorldPosition());
        if(triple.eliminateBlockGroup[i]->shadow)
            triple.eliminateBlockGroup[i]->shadow->SetActive(false);
    }
    triple.center3D = triple.from[1];
    // The goods of a hint meet at 60 percent of the way up from the outer to the middle one: with
    // heights of -0.5 and 1.5 at 0.7.
    if(triple.isRemind)
        triple.center3D.y = glm::mix(triple.from[2].y, triple.from[1].y, 0.6f);
    merging.Fire();
}

// In the tray, the outer goods slide into the middle one. Those of a hint first lean apart and then collide. All swell as they meet.
void LogicAnimationController::PoseMerge(const EliminateAnimation &triple, float passed)
{
    // Progress of one stage, held at 0 before it and at 1 after it, so that stages can overlap or
    // follow each other.
    const auto eased = [passed](Curve curve, float from, float time) {
        return UseCurve(curve, std::clamp((passed - from) / time, 0.f, 1.f));
    };
    for(int i = 0; i < 3; ++i)
    {
        scene::Node &holder = *views->goods.ViewOf(*triple.eliminateBlockGroup[i]->block).holder;
        holder.SetScale(triple.eliminateBlockGroup[i]->toScale *
                        (1 + 0.25f * eased(Curve::easeInQuad, triple.isRemind ? apartTime : 0, mergeTime)));
        if(!triple.isRemind)
        {
            holder.SetWorldPosition(views->frame.ToWorld(glm::mix(triple.from[i], triple.center3D, eased(Curve::smooth, 0, mergeTime))));
            continue;
        }
        const float side = float(i - 1);
        const Vec3 apart = triple.from[i] + Vec3(0.5f * side, i == 1 ? 0.3f : -0.3f, 0) * eased(Curve::easeOutQuad, 0, apartTime);
        // The collision starts at 0.4 s. The middle good needs 0.1 s and the outer ones 0.14 s, so
        // all are together at burstTime.
        const float clash = i == 1 ? eased(Curve::easeInQuad, apartTime, 0.1f) : eased(Curve::easeInSine, apartTime, mergeTime);
        holder.SetWorldPosition(views->frame.ToWorld(glm::mix(apart, triple.center3D, clash)));
        holder.SetWorldRotation(FromEuler(Vec3(0, 180, side * EffectConfig::Angle1.Value() * eased(Curve::Linear, 0, 0.3f))));
    }
}

bool LogicAnimationController::Merge(EliminateAnimation &triple)
{
    // Asked only before the start, so a good that is aimed anew meanwhile does not hold up a
    // running merge.
    if(!triple.started && std::ranges::any_of(triple.eliminateBlockGroup, &BottomGoodAnimationData::moving))
        return false;
    if(!triple.started)
        StartMerge(triple);
    const float passed = gameRunTime - triple.startTime;
    PoseMerge(triple, passed);
    if(passed < (triple.isRemind ? burstTime : mergeTime))
        return false;
    const Vec3 offset =
        triple.isRemind ? Vec3(EffectConfig::RemoveOffsetX.Value(), EffectConfig::RemoveOffsetY.Value(), 0) : Vec3(0, 0.5f, 0);
    const Vec3 place = views->frame.ToWorld(triple.center3D) + offset, pixel = views->stage.camera.ToScreen(place);
    if(triple.isRemind)
        views->stage.world.Play(views->look.HintEffect(), place);
    // Read before the loop, which removes the entries that lead to the block.
    const int kind = triple.eliminateBlockGroup[0]->block->blockId;
    for(BottomGoodAnimationData *good : triple.eliminateBlockGroup)
    {
        views->goods.Destroy(*good->block);
        Remove(*good);
    }
    eliminated.Fire({pixel.x, pixel.y}, kind);
    // Tells the caller to erase the triple, whose pointers now lead to removed entries.
    return true;
}

void LogicAnimationController::Remove(BottomGoodAnimationData &good)
{
    if(good.shadow)
        good.shadow->Destroy();
    // Compares addresses, so exactly this entry goes, even if others have the same kind.
    bottomGoodQueue.remove_if([&](const BottomGoodAnimationData &g) { return &g == &good; });
}

void LogicAnimationController::RemoveBlockAnimation(const Block &block, float gapTime)
{
    // With a gap time of 0.3 at time 10, AimAll below returns at once and the gap closes at 10.3.
    // Without one it closes right away.
    gapCloses = gapTime > 0 ? gameRunTime + gapTime : 0;
    if(BottomGoodAnimationData *good = GetGoodAnimationDataInQueue(block))
    {
        Remove(*good);
        AimAll();
    }
}

void LogicAnimationController::DebugLogicAnimations() const
{
    std::map<std::string_view, std::vector<int>> stages; // the kinds of goods in each stage
    for(const BottomGoodAnimationData &good : bottomGoodQueue)
        if(good.moving)
            stages[good.slot < 0 ? "tweenRemindGoodPositionAnimation" : "tweenGoodPositionAnimation"].push_back(good.block->blockId);
    for(const EliminateAnimation &triple : eliminateAnimations)
        stages[triple.isRemind ? "eliminateRemindAnimation" : "eliminateAnimation"].push_back(
            triple.eliminateBlockGroup[0]->block->blockId);
    std::string lines;
    // The number runs on across the stages, which the map sorts by name.
    for(int number = 0; const auto &[stage, kinds] : stages)
    {
        lines += Format("\n动画类型:{0}", stage);
        for(const int kind : kinds)
            lines += Format("\n动画Id: {0} 块Id: {1}", ++number, kind);
    }
    if(!lines.empty())
        Log::Debug("LogicAnimations{0}", lines);
}

void LogicAnimationController::UpdateLogicAnimations(float seconds)
{
    gameRunTime += seconds;
    if(gapCloses > 0 && gameRunTime >= gapCloses)
    {
        gapCloses = 0;
        AimAll();
    }
    // A good of a hint that has arrived matches no branch and stays where it is until its triple
    // merges.
    for(BottomGoodAnimationData &good : bottomGoodQueue)
        if(good.waits)
            Aim(good, good.slot, good.canPlayScale);
        else if(good.moving)
            Move(good);
        else if(good.slot >= 0)
            Rest(good);
    // Runs after the goods, so the poses of a merge replace those that Rest has just set.
    for(auto triple = eliminateAnimations.begin(); triple != eliminateAnimations.end();)
        if(Merge(*triple))
        {
            // Erased before AimAll, which would otherwise search a triple with removed goods.
            triple = eliminateAnimations.erase(triple);
            AimAll(); // closes the gap
        }
        else
            ++triple;
}
