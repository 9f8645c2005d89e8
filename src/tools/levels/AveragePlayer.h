#pragma once

class Level;
class Random;
struct Block;

// Two models of how people play. Both return null if no good should be tapped now.
Block *TapWithCare(const Level &level, Random &random);    // completes triples, otherwise reveals as many goods as possible
Block *TapLikeAPlayer(const Level &level, Random &random); // the same, but one tap in ten is random
