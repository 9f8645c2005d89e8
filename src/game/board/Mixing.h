#pragma once
#include "game/board/Block.h"

class Board;
class Random;

// Moves all goods in layers and boxes to new places. Each shelf and box keeps its number of goods as far as they fit. Returns the visible
// goods, for the landing animation.
Goods RemapNormalBlockNew3(Board &board, Random &random);

// The same for hanging shelves: goods are swapped with goods of the same width. Ice and bombs keep their place; gold moves with its good.
// Unless `all` is set, only shelves in the first ten rows take part.
Goods RemapNormalBlockNew1(Board &board, Random &random, bool all);
