#pragma once
#include <array>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

// The structures of the descriptions in content/sounds, whose README explains them. Times are in seconds, levels in decibels.

// A frequency, or one that moves: [from, to, seconds].
struct Corner
{
    double from = 0, to = 0, seconds = 0;
    double At(double time) const { return time < seconds ? from * std::pow(to / from, time / seconds) : to; }
};

// One layer of an instrument.
struct Voice
{
    std::string wave = "sine";                   // sine, triangle, square, saw, string, bell, noise
    std::vector<std::array<double, 3>> partials; // instead of a wave: ratio, decibels, share of the ring
    double level = 0, pan = 0;
    double tune = 0, hertz = 0; // semitones from the played pitch, or a fixed frequency
    double attack = 0.002, ring = 0, release = 0.05;
    double pluck = 0.2;                    // where a string is plucked, as a share of its length
    std::array<double, 3> fm{3.5, 1, 0.3}; // a bell's ratio, depth, share of the ring
    std::array<double, 2> slide{0, 1};     // starts so many semitones off and is there after so many seconds
    std::array<double, 2> vibrato{0, 0};   // times a second, semitones
    std::array<double, 2> body{1, 0};      // the wood resounds at a frequency by so many decibels
    Corner low, high;                      // what passes: all below, all above
};
using Instruments = std::map<std::string, std::vector<Voice>>;

struct Player
{
    std::string instrument;
    std::string strings; // the pitches of the open strings, for words that follow the chords
    std::string pitch;   // of a drum, if it has one
    double level = 0, pan = 0, room = -12;
    double strum = 0.013; // seconds from string to string
};

// A single sound in an effect.
struct Stroke
{
    std::string play, pitch;
    double at = 0, hold = 0.1, force = 1, level = 0, pan = 0, room = -18;
};

struct Description
{
    std::string about;
    bool loop = false;
    double loudness = -25, peak = -6; // below full scale: a loop has a loudness, an effect a peak
    double reverb = 1;                // seconds
    Instruments instruments;          // of its own, beside the shared ones
    std::vector<Stroke> notes;        // an effect stroke by stroke, or a song:
    double tempo = 100, beats = 4, swing = 0.5;
    std::map<std::string, Player> players;
    std::map<std::string, std::map<std::string, nlohmann::json>> sections;
    std::string form;
};

// Throws an exception that names the error, also for a misspelt field.
Description ReadDescription(const std::string &text);
Instruments ReadInstruments(const std::string &text);
[[noreturn]] void Refuse(const std::string &reason);
