#pragma once

struct Block;
struct GoodView;
struct LevelStage;

// Displays what covers a good: golden foil, ice and bombs.
namespace Covers
{
void Refresh(const LevelStage &stage, const Block &block, GoodView &view); // updates the covers from the rules
void Tint(GoodView &view);                                                 // gives the covers the same light as their good

void PlayIceShake(const LevelStage &stage, GoodView &view);
void PlayBombShakeAnimation(const LevelStage &stage, GoodView &view);
void BombWarningAnimation(GoodView &view, float seconds); // at the last count the bomb hops and glows
}
