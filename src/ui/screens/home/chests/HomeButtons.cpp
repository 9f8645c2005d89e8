/*
 * Two static RegisterLook objects, built when the program starts, tie the star chest and level
 * chest activities to the screen, progress bar and icon effect that belong to them.
 */
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/ActivityLook.h"

static const RegisterLook stars({.type = ActivityType::StarChest,
                                 .screen = UISortingOrder::StarChestUIWin_UIView,
                                 .bar = "StarChestPB",
                                 .motions = {"StarChestIcon.Ef_Chest"}});
static const RegisterLook levels({.type = ActivityType::LevelChect,
                                  .screen = UISortingOrder::LevelChestUIWin_UIView,
                                  .bar = "LevelChestPB",
                                  .motions = {"LevelChestIcon.Ef_Chest"}});
