#pragma once
#include "game/board/Block.h"

class Board;
class Random;

// Gives all goods of layers and boxes new places. Every board and box keeps as many as it had, as far as they fit. Returns those that are
// seen, which land anew.
Goods MixGoods(Board &board, Random &random);
