/*
 * Walks through the components of a screen and stretches the elements that span its upper edge
 * upward by the height of the notch.
 */
#include "engine/gui/SafeArea.h"
#include "engine/gui/Picture.h"

namespace gui
{
static void Reach(Component &screen, Component &part, float notch)
{
    for(int i = 0; i < part.ChildCount(); ++i)
    {
        Object &child = part.ChildAt(i);
        // A loader counts as a picture here: it is stretched itself, and its content is not
        // searched.
        if(auto *inner = dynamic_cast<Component *>(&child); inner && !dynamic_cast<Loader *>(inner))
        {
            Reach(screen, *inner, notch);
            continue;
        }
        const Vec2 first = child.ToOther(screen, {}), last = child.ToOther(screen, child.Size());
        // Compared in the screen's units, with a tolerance of 1. What already begins at -notch or
        // above is left alone.
        if(first.x < 1 && first.y < 1 && first.y > -notch && last.x > screen.Width() - 1 && last.y > 0 &&
           child.Width() != child.Height()) // rays and glows are square
        {
            child.SetY(child.Y() - notch);
            child.SetHeight(child.Height() + notch);
        }
    }
}

void ReachUnderNotch(Component &screen, float notch)
{
    if(notch > 0)
        Reach(screen, screen, notch);
}
}
