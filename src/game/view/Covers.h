#pragma once

struct Block;
struct GoodView;
struct LevelStage;

// What goods wear: golden foil that peels off, ice that cracks, and bombs that count.
namespace Covers
{
void Refresh(const LevelStage &stage, const Block &block, GoodView &view); // as the rules have them now
void Tint(GoodView &view);                                                 // they stand in the same light as their good

void PlayIceShake(const LevelStage &stage, GoodView &view);
void PlayBombShakeAnimation(const LevelStage &stage, GoodView &view);
void BombWarningAnimation(GoodView &view, float seconds); // at the last count it hops and glows
}
