#pragma once
#include "game/view/LevelScene.h"

class ClockDisplay;
class Guides;
class PropUse;
class TargetCounting;
struct RunningLevel;

// Connects the level's rules with its displays: each decision is passed to the scene first, then to the sounds and the HUD.
class LevelDisplay final : public LevelScene
{
public:
    LevelDisplay(RunningLevel &game, Guides &guides, TargetCounting &targets, PropUse &props, ClockDisplay &clock);

private:
    void OnBlockClick() override;
    void OnTriple(const Tray::Triple &triple) override;
    void OnProgress(int left) override;
    void OnPropsChanged() override;
    void OnTargetsChanged() override;
    void OnCover(Block &block, Cover cover, int left) override;
    void OnGoldCollected(Block &block, int count) override;
    void OnBombExplode(Block &block) override;
    void OnSpecialTake(Block &block) override;
    void GetComboAndStar(Vec2 pixel); // goods have vanished at this position

    RunningLevel &game;
    TargetCounting &targets;
    PropUse &props;
    ClockDisplay &clock;
};
