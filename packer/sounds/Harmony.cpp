/*
 * Translates the names of notes, chords and pattern words into numbers. ReadTone reads the letter
 * and accidentals for both ReadPitch and ReadChord. ReadPitches then combines a word with the
 * player's open strings and the current chord. Names that can't be read end in Refuse.
 */
#include "packer/sounds/Harmony.h"
#include "engine/base/Text.h"
#include <algorithm>

std::vector<std::string> ReadWords(const std::string &text, char between)
{
    std::vector<std::string> words = Split(text, between);
    std::erase(words, "");
    return words;
}

// Reads the letter and the accidentals that a name begins with. `end` is the place behind them.
static int ReadTone(const std::string &name, std::size_t &end)
{
    // The place of the letter in this text is its tone: D is at 2, F at 5. An empty name is looked
    // up as '?', which isn't found.
    const std::size_t letter = std::string("C D EF G A B").find(name.empty() ? '?' : name[0]);
    if(letter == std::string::npos)
        Refuse("\"" + name + "\" is neither a note nor a chord");
    int tone = int(letter);
    for(end = 1; end < name.size() && (name[end] == '#' || name[end] == 'b'); end++)
        tone += name[end] == '#' ? 1 : -1;
    // Adding 12 keeps a flat from going below zero: Cb is -1 and becomes 11.
    return (tone + 12) % 12;
}

int ReadPitch(const std::string &name)
{
    if(name.empty())
        return 0;
    std::size_t end = 0;
    const int tone = ReadTone(name, end);
    if(end + 1 != name.size() || name[end] < '0' || name[end] > '9')
        Refuse("\"" + name + "\" is not a note such as F#4");
    // C4 gives 12 * (4 + 1) + 0 = 60. Exactly one digit may follow the tone.
    return 12 * (name[end] - '0' + 1) + tone;
}

Chord ReadChord(const std::string &name)
{
    // Semitones above the root. The kinds 9 and m9 leave out the root itself.
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},          {"6", {0, 4, 7, 9}},   {"add9", {0, 2, 4, 7}},  {"maj7", {0, 4, 7, 11}},
        {"7", {0, 4, 7, 10}},     {"9", {2, 4, 7, 10}},  {"m", {0, 3, 7}},        {"m6", {0, 3, 7, 9}},
        {"m7", {0, 3, 7, 10}},    {"m9", {2, 3, 7, 10}}, {"m7b5", {0, 3, 6, 10}}, {"sus4", {0, 5, 7}},
        {"7sus4", {0, 5, 7, 10}}, {"dim", {0, 3, 6}},    {"dim7", {0, 3, 6, 9}},  {"aug", {0, 4, 8}}};
    const auto parts = Split(name, '/');
    std::size_t end = 0;
    const int root = ReadTone(parts.at(0), end);
    const auto kind = kinds.find(parts[0].substr(end));
    if(kind == kinds.end())
        Refuse("unknown chord \"" + name + "\"");
    // Without a slash the bass is the root; C/E has root 0 and bass 4. The kind was already cut
    // out above, so `end` may be overwritten.
    Chord chord{root, parts.size() > 1 ? ReadTone(parts[1], end) : root, {}};
    for(int tone : kind->second)
        chord.tones.push_back((root + tone) % 12);
    return chord;
}

// The first of these tones at or above an open string: where a finger would stop it.
static int Stop(int open, const std::vector<int> &tones)
{
    // The tones must hold at least one value from 0 to 11, or the search never ends. For C major
    // an open A2, 45, is stopped at 48, while E2, 40, stays open.
    while(std::find(tones.begin(), tones.end(), open % 12) == tones.end())
        open++;
    return open;
}

std::vector<int> ReadPitches(const std::string &word, const Player &player, const Chord &chord)
{
    // A drum without a pitch gets 0 here.
    if(word == "x")
        return {ReadPitch(player.pitch)};
    std::vector<int> strings, pitches;
    for(const std::string &open : ReadWords(player.strings))
        strings.push_back(Stop(ReadPitch(open), chord.tones));
    if(word == "D" && !strings.empty())
        return strings;
    if(word == "U" && !strings.empty())
        return {strings.rbegin(), strings.rend() - 1}; // on its way up the hand leaves one out
    for(const std::string &name : ReadWords(word, '+'))
    {
        // "1" is the first string listed. Longer names get an index that is out of range and so
        // fall through to the cases below.
        const std::size_t string = name.size() == 1 ? std::size_t(name[0] - '1') : strings.size();
        // R plays the bass of the chord on the first string listed, V the fifth above the root.
        // Without strings both are read as note names and refused.
        const bool isBass = (name == "R" || name == "V") && !strings.empty();
        if(string < strings.size())
            pitches.push_back(strings[string]);
        else if(isBass)
            pitches.push_back(Stop(ReadPitch(ReadWords(player.strings)[0]), {name == "R" ? chord.bass : (chord.root + 7) % 12}));
        else
            pitches.push_back(ReadPitch(name));
    }
    return pitches;
}
