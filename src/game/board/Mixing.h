#pragma once
#include "game/board/Block.h"

class Board;
class Random;

// Gives all goods of layers and boxes new places. Every board and box keeps as many as it had, as far as they fit. Returns those that are
// seen, which land anew.
Goods RemapNormalBlockNew3(Board &board, Random &random);

// The same where shelves hang by themselves: goods change places with others as wide as they are. Ice and bombs stay where they are, gold
// goes with its good. Without `all`, only shelves of the first ten rows take part.
Goods RemapNormalBlockNew1(Board &board, Random &random, bool all);
