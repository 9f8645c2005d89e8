#pragma once

class Level;
class Random;
struct Block;

// A guess at how people play. Null: nothing to tap now.
Block *TapWithCare(const Level &level, Random &random);    // finishes triples, else digs where most comes to light
Block *TapLikeAPlayer(const Level &level, Random &random); // the same, but one tap in ten is thoughtless
