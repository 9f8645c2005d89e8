/*
 * Sets planks and a numbered label before a locked shelf and breaks them as the number of locks
 * falls. RefreshLockBoardUI compares the new number with the planks left, hands the surplus to
 * their own animations and removes the label with the last one.
 */
#include "game/view/LockBoardView.h"
#include "game/view/Digits.h"
#include "game/view/LevelStage.h"
#include <algorithm>

using scene::Node;

namespace
{
constexpr float modelWidth = 9.5f, lockBoardHeight = 0.5f, opening = 7;
constexpr float breakTime = 0.55f;

// Starts to fade at half of the animation.
void SetMaterialFade(Node &node, float t)
{
    node.material.fade = t > 0.5f;
    // Opaque up to t = 0.5, half transparent at 0.75, gone at 1.
    node.material.color.a = std::min(1.f, 2 * (1 - t));
}
}

LockBoardView::LockBoardView(const LevelStage &stage, Node &board, int width, int locks, bool offersVideo)
    : stage(stage), label(&stage.Create("BoxLock", board))
{
    // Equal gaps below, between and above the planks. Three locks give (7 - 1.5) / 4 = 1.375, so
    // the planks stand at 1.375, 3.25 and 5.125.
    const float scaleX = float(width) / modelWidth, step = (opening - lockBoardHeight * float(locks)) / float(locks + 1);
    for(int i = 0; i < locks; ++i)
    {
        Node &piece = stage.Create("BoardBreakAnimation", board);
        piece.SetPosition(Vec3(0, step * float(i + 1) + lockBoardHeight * float(i), 0));
        piece.SetRotation(Vec3(0, 180, 0));
        piece.SetScale(Vec3(scaleX, 1, 1));
        lockBoardLines.push_back(&piece);
    }
    label->SetPosition(Vec3((float(width) - modelWidth) / 2, 0, 0));
    label->Find("MyCanvas/ADIcon")->SetActive(offersVideo);
    RefreshMyFont(stage.models, *label->Find("MyCanvas/MyUIFont"), locks);
}

const Node *LockBoardView::ADIcon() const
{
    const Node *icon = label ? label->Find("MyCanvas/ADIcon") : nullptr;
    return icon && icon->Active() ? icon : nullptr;
}

void LockBoardView::RefreshLockBoardUI(int left)
{
    // This also covers calls after the last plank, when label is null.
    if(left >= int(lockBoardLines.size()))
        return;
    // Breaks several planks if the number falls by more than one. Only the pointer is dropped
    // here; the node lives until its animation ends.
    for(; int(lockBoardLines.size()) > left; lockBoardLines.pop_back())
        PlayBreakBoareAnimation(*lockBoardLines.back());
    stage.sounded.Fire(SoundType::muban);

    Node &canvas = *label->Find("MyCanvas");
    RefreshMyFont(stage.models, *canvas.Find("MyUIFont"), left);
    if(left > 0) // the padlock rattles
        return stage.tweens.Motion(canvas, 0.4f, [&canvas](float t) { canvas.SetRotation(Vec3(0, 0, 16 * std::sin(16 * t) * (1 - t))); });
    canvas.Find("ADIcon")->SetActive(false);
    stage.world.Play("LockOpenEffect2", canvas.WorldPosition());
    // label becomes null at once, so ADIcon finds nothing while the label still shrinks.
    stage.tweens.TweenScaleFunction(canvas, Vec3(0.01f), 0.3f, Curve::easeInBack,
                                    [gone = std::exchange(label, nullptr)] { gone->Destroy(); });
}

// The plank breaks in the middle. Each half swings down around its nail and falls.
void LockBoardView::PlayBreakBoareAnimation(Node &piece)
{
    // The piece is turned by 180 degrees about y, so its middle lies at negative x.
    stage.world.Play("PlankEffect", piece.ToWorld(Vec3(-modelWidth / 2, lockBoardHeight / 2, 0.6f)));
    // Start positions are copied, because each pose is computed from them and not from the
    // previous frame.
    const auto pose = [&piece, left = piece.Child(0).Position(), right = piece.Child(1).Position()](float t) {
        const float swing = 38 * UseCurve(Curve::easeOutCubic, t), fall = 4 * UseCurve(Curve::easeInQuad, t);
        for(const int side : {0, 1})
        {
            Node &half = piece.Child(side);
            half.SetPosition((side ? right : left) + Vec3(0, -fall, 0.5f * t));
            half.SetRotation(Vec3(0, 0, side ? -swing : swing));
            SetMaterialFade(half, t);
        }
    };
    stage.tweens.Motion(piece, breakTime, pose, [&piece] { piece.Destroy(); });
}
