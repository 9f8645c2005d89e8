/*
 * Turns a description into notes whose times are in seconds. Arranger does all its work in its
 * constructor: it follows the song's form, reads a section's chords and its players' texts as
 * patterns in beats, repeats the patterns until the chords end, and makes notes of their steps. A
 * running count of beats tells where the next section begins; times become seconds just before
 * they are stored. ReadScore then adds the single strokes, whose times are in seconds already.
 */
#include "packer/sounds/Score.h"
#include "packer/sounds/Harmony.h"
#include <algorithm>
#include <cmath>

using Json = nlohmann::json;

namespace
{
// One word of a pattern. Its place is given in beats from the pattern's start.
struct Step
{
    std::string word;
    double start, length;
};

struct Pattern
{
    std::vector<Step> steps;
    double length = 0;
};

// "C4 . E4 - | G4": the words of a bar share it evenly, and a dot holds the word before it.
Pattern ReadPattern(const Json &text, double beats)
{
    Pattern pattern;
    for(const Json &line : text.is_array() ? text : Json::array({text}))
        for(const std::string &bar : ReadWords(line.get<std::string>(), '|'))
        {
            const auto words = ReadWords(bar);
            const double length = beats / double(words.size());
            for(std::size_t i = 0; i < words.size(); i++)
            {
                // With 4 beats to a bar, "C4 . E4 - | G4" gives C4 at 0 for 2 beats, E4 at 2 for
                // 1, a rest at 3, and G4 at 4 for 4. The steps of all bars share one list, so a
                // dot that opens a bar lengthens the last word of the bar before.
                if(words[i] != ".")
                    pattern.steps.push_back({words[i], pattern.length + double(i) * length, length});
                else if(!pattern.steps.empty())
                    pattern.steps.back().length += length;
            }
            pattern.length += beats;
        }
    return pattern;
}

// Slight deviations make the music sound played by people. Between -1 and 1, always the same for the same number.
double Unevenness(std::size_t number)
{
    const double x = 43758.5453 * std::sin(12.9898 * double(number));
    return 2 * (x - std::floor(x)) - 1;
}

class Arranger
{
public:
    explicit Arranger(const Description &theSong) : song(theSong)
    {
        for(const std::string &name : ReadWords(song.form))
        {
            score.sections.push_back(Seconds(now));
            AddSection(name);
        }
        score.seconds = Seconds(now);
    }
    Score score;

private:
    // A section that is "like" another inherits what it does not define itself.
    std::map<std::string, Json> Section(const std::string &name, int depth = 0) const
    {
        if(!song.sections.contains(name) || depth > 9)
            Refuse("there is no section \"" + name + "\"");
        auto section = song.sections.at(name);
        // Merging adds just the keys that are not there yet, so the section's own parts win. The
        // depth ends a circle of sections that are like each other.
        if(section.contains("like"))
            section.merge(Section(section["like"], depth + 1));
        return section;
    }

    void AddSection(const std::string &name)
    {
        const auto section = Section(name);
        if(!section.contains("chords"))
            Refuse("section \"" + name + "\" has no chords");
        const Pattern harmony = ReadPattern(section.at("chords"), song.beats);
        for(const auto &[part, text] : section)
        {
            // An empty text silences a player that would otherwise be inherited.
            if(part == "chords" || part == "like" || text == "")
                continue;
            if(!song.players.contains(part))
                Refuse("section \"" + name + "\" has an unknown player \"" + part + "\"");
            const Pattern pattern = ReadPattern(text, song.beats);
            // A pattern has to fit a whole number of times: 4 beats fit twice into 8, but 8 beats
            // do not fit into 12. An empty pattern is refused too, as the remainder is then not a
            // number; the loop below would never end with it.
            if(std::fmod(harmony.length, pattern.length) != 0)
                Refuse("section \"" + name + "\": the bars of \"" + part + "\" do not fit the chords");
            for(double again = 0; again < harmony.length; again += pattern.length)
                for(const auto &[word, start, length] : pattern.steps)
                    AddStep({word, again + start, length}, song.players.at(part), harmony);
        }
        // All players of a section start at the same beat, so this moves on after the last of
        // them.
        now += harmony.length;
    }

    void AddStep(Step step, const Player &player, const Pattern &harmony)
    {
        if(step.word == "-")
            return;
        double force = std::fmod(step.start, 1) == 0 ? 1 : 0.88;
        if(step.word.ends_with('!') || step.word.ends_with('?'))
        {
            force *= step.word.ends_with('!') ? 1.3 : 0.6;
            step.word.pop_back();
        }
        std::size_t chord = 0;
        // Finds the last chord that begins no later than the step. With chords at 0 and 4, a step
        // at 3.5 takes the first, even if it is held beyond 4.
        while(chord + 1 < harmony.steps.size() && harmony.steps[chord + 1].start <= step.start)
            chord++;
        // Swing makes the halves of a beat unequal, so a length in seconds depends on where it
        // lies and is the difference of two times.
        const double start = Seconds(now + step.start), seconds = Seconds(now + step.start + step.length) - start;
        double delay = 0;
        for(int pitch : ReadPitches(step.word, player, ReadChord(harmony.steps.at(chord).word)))
        {
            // The count of notes so far gives each note its own deviation: 0 to 8 milliseconds
            // late, never early, and up to 8 percent louder or softer. The 7 keeps the force from
            // following the delay.
            const std::size_t number = score.notes.size();
            const double late = 0.004 * (1 + Unevenness(number)), stress = 1 + 0.08 * Unevenness(number + 7);
            score.notes.push_back({start + delay + late, seconds, pitch, force * stress, player});
            if(step.word == "D" || step.word == "U")
                delay += player.strum;
        }
    }

    // Swing lengthens the first half of each beat.
    double Seconds(double beat) const
    {
        // At tempo 120 and swing 0.6, beat 1.5 falls on 0.5 * (1 + 0.6) = 0.8 seconds instead of
        // 0.75. A swing of 0.5 is even.
        const double whole = std::floor(beat), half = 2 * (beat - whole);
        return 60 / song.tempo * (whole + (half < 1 ? half * song.swing : song.swing + (half - 1) * (1 - song.swing)));
    }

    const Description &song;
    double now = 0; // in beats
};

}

Score ReadScore(const Description &description)
{
    Score score = Arranger(description).score;
    for(const Stroke &stroke : description.notes)
    {
        const Player player{stroke.play, "", stroke.pitch, stroke.level, stroke.pan, stroke.room};
        score.notes.push_back({stroke.at, stroke.hold, ReadPitch(stroke.pitch), stroke.force, player});
        // Render takes the length of the mix from this, so the score must last until its longest
        // stroke ends.
        score.seconds = std::max(score.seconds, stroke.at + stroke.hold);
    }
    return score;
}
