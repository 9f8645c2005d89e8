#pragma once
#include "packer/sounds/Description.h"

// Notes and chords by their names. Pitches count semitones: 60 is the middle C, C4, and 0 has no pitch. Tones are pitches without their
// octave: 0 is C, 11 is B.

struct Chord
{
    int root, bass;
    std::vector<int> tones;
};

int ReadPitch(const std::string &name);
Chord ReadChord(const std::string &name);

// The notes that a word of a pattern stands for, in the order in which they are struck.
std::vector<int> ReadPitches(const std::string &word, const Player &player, const Chord &chord);

std::vector<std::string> ReadWords(const std::string &text, char between = ' '); // without the empty ones
