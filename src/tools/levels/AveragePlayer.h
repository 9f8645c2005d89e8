#pragma once

class Level;
class Random;
struct Block;

// A guess at how people play: they finish triples that they see, else dig where most comes to light and where a box still holds much. One
// tap in ten is thoughtless.
Block *TapLikeAPlayer(const Level &level, Random &random); // null: nothing to tap now
