/*
 * Builds a curtain from two mirrored halves and moves them with tweens. SetOpen changes the state
 * and animates towards it, while Blink only plays an animation and leaves the state as it is.
 */
#include "game/view/CurtainView.h"
#include "game/view/LevelStage.h"

using scene::Node;

static constexpr float moveTime = 0.2f;

CurtainView::CurtainView(const LevelStage &stage, Node &board, int columns, bool open)
    : stage(stage), curtain(board.Add("Curtain")), width(float(columns)), isOpen(open)
{
    curtain.SetPosition(Vec3(0, 0, -0.9f));
    curtain.SetScale(Vec3(width, 7, 1));
    for(const bool right : {false, true})
    {
        Node &half = curtain.Add(right ? "rightBoard" : "leftBoard");
        // The right half starts at the right edge with a negative scale, so both halves grow
        // towards the middle.
        half.SetPosition(Vec3(right, 0, 0));
        half.SetScale(Vec3(right ? -0.5f : 0.5f, 1, 1));
        stage.Create("CurtainDoorBoard", half).name = "board";
        Node &handle = stage.Create("CurtainDoorHandle", half);
        handle.name = "boardHandle";
        // Cancels the stretching by the shelf's width, so handles look alike on all shelves.
        handle.SetScale(Vec3(11.2f / width, 1, 1));
    }
    stage.Create("CurtainValance", curtain);
    RefreshCurtainShelf(0, isOpen);
}

CurtainView::~CurtainView() { curtain.Destroy(); }

bool CurtainView::SetOpen(bool open)
{
    if(std::exchange(isOpen, open) == open)
        return false;
    RefreshCurtainShelf(moveTime, isOpen);
    return true;
}

bool CurtainView::Blink()
{
    // The second movement reads isOpen when it starts, so a curtain that was closed meanwhile
    // stays closed.
    if(isOpen)
        RefreshCurtainShelf(moveTime, false, [this] { RefreshCurtainShelf(moveTime, isOpen); });
    return isOpen;
}

void CurtainView::RefreshCurtainShelf(float time, bool open, std::function<void()> done)
{
    const float reach = open ? 0.56f / width : 1;
    for(const char *name : {"leftBoard", "rightBoard"})
    {
        Node &half = *curtain.Find(name);
        // The exchange gives the callback to the left half alone, so it runs once.
        stage.tweens.TweenScaleFunction(*half.Find("board"), Vec3(reach, 1, 1), time, Curve::smooth, std::exchange(done, {}));
        stage.tweens.TweenPositionFunction(*half.Find("boardHandle"), Vec3(reach, 0, 0), time);
    }
}
