#include "frame/ui/UISortingOrder.h"
#include "ui/screens/level/LevelFailedUIWin_UIView.h"

// A plainer failure window for dungeon levels: coins or an undo, without videos and offers. The level flow opens the common window instead.
class DungeonFailedUI_UIView final : public LevelFailedUIWin_UIView
{
public:
    DungeonFailedUI_UIView()
        : LevelFailedUIWin_UIView(
              {.hasVideo = false, .showsProgress = false, .opensLock = false, .offersWhenFull = false, .offersWhenTimeIsUp = false})
    {
    }
};

static const Screen<DungeonFailedUI_UIView> screen(UISortingOrder::DungeonFailedUI_UIView);
