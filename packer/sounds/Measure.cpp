/*
 * Measures a finished mix and its score, and prints the figures as a row of a table that marks
 * those out of range. Measure splits the mix into two sides, takes loudness from a weighted copy
 * and the other sound figures from the plain one, and reads the semitone clashes from the notes.
 * PrintHeading and Judge walk the same table of columns, so a new figure needs an entry there to
 * be shown and judged.
 */
#include "packer/sounds/Measure.h"
#include "packer/sounds/Instrument.h"
#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdio>
#include <numbers>

using std::numbers::pi;

namespace
{
using Signal = std::vector<double>;
// Both sides must have the same length, as loops over the left one also index the right.
struct Sides
{
    Signal left, right;
};
// Takes a power, so an amplitude has to be squared first: 0.5 gives 0.25 and about -6. The small
// addend turns silence into -120 instead of minus infinity.
double Decibels(double power) { return 10 * std::log10(power + 1e-12); }

// A second-order filter, given by its gain far above, at and far below a frequency.
Signal Pass(Signal samples, double hertz, double q, double above, double at, double below)
{
    const double k = std::tan(pi * hertz / sampleRate), scale = 1 / (1 + k / q + k * k);
    // Gains of 1, 0, 0 make a high-pass, 0, 0, 1 a low-pass.
    const double in0 = (above + at * k / q + below * k * k) * scale, in2 = (above - at * k / q + below * k * k) * scale;
    const double in1 = 2 * (below * k * k - above) * scale;
    const double out1 = 2 * (k * k - 1) * scale, out2 = (1 - k / q + k * k) * scale;
    double first = 0, second = 0;
    for(double &sample : samples)
    {
        const double out = in0 * sample + first;
        // `first` needs the old value of `second`, so the order of these two lines matters.
        first = in1 * sample - out1 * out + second;
        second = in2 * sample - out2 * out;
        sample = out;
    }
    return samples;
}

// The power of each stretch of a sound, four stretches to a length.
Signal Powers(const Sides &sound, double seconds)
{
    // A sound shorter than a stretch is measured whole but still divided by the full time below:
    // 0.1 seconds in a stretch of 0.2 count with half their power.
    const std::size_t length = std::min(std::size_t(seconds * sampleRate), sound.left.size());
    // Running sums, one more than there are samples, so the energy of a stretch is a single
    // subtraction.
    Signal sums{0}, powers;
    for(std::size_t i = 0; i < sound.left.size(); i++)
        sums.push_back(sums.back() + sound.left[i] * sound.left[i] + sound.right[i] * sound.right[i]);
    // The step is at least 1 so that the loop moves on. Even an empty sound yields one stretch,
    // with power 0.
    for(std::size_t i = 0; i + length < sums.size(); i += std::max<std::size_t>(length / 4, 1))
        powers.push_back((sums[i + length] - sums[i]) / (seconds * sampleRate));
    return powers;
}

double MeanAbove(const Signal &powers, double floor)
{
    double sum = 0, count = 0;
    for(double power : powers)
        if(power > floor)
            sum += power, count++;
    // If nothing lies above the floor, the result is 0 and not a division by zero.
    return sum / std::max(count, 1.0);
}

// ITU-R BS.1770: the ear's weighting, then the mean without the pauses.
Sides Weigh(const Sides &sound)
{
    // A shelf that lifts the range above 1682 Hz by 4 decibels, then a high-pass at 38.1 Hz
    // against rumble.
    const auto weigh = [](const Signal &samples) { return Pass(Pass(samples, 1682, 0.707, 1.585, 1.259, 1), 38.1, 0.5, 1, 0, 0); };
    return {weigh(sound.left), weigh(sound.right)};
}
double SongLoudness(const Sides &weighed)
{
    const Signal powers = Powers(weighed, 0.4);
    // The inner mean skips stretches below about -70 decibels, the outer one those more than 10
    // decibels under that mean.
    return Decibels(MeanAbove(powers, 0.1 * MeanAbove(powers, 1.2e-7))) - 0.7;
}
double EffectLoudness(const Sides &weighed)
{
    const Signal powers = Powers(weighed, 0.2);
    // The loudest stretch counts, so a long quiet tail doesn't make an effect seem softer.
    return Decibels(*std::max_element(powers.begin(), powers.end())) - 0.7;
}

// The share of a sound between 2 and 5 kHz, where the ear tires first.
double Harshness(const Sides &sound)
{
    const auto cut = [](Signal samples) {
        // Two passes with these values of q form a fourth-order Butterworth filter, 24 decibels
        // per octave at each end of the band.
        for(double q : {0.541, 1.307})
            samples = Pass(Pass(samples, 2000, q, 1, 0, 0), 5000, q, 0, 0, 1);
        return samples;
    };
    const Sides band{cut(sound.left), cut(sound.right)};
    return Decibels(MeanAbove(Powers(band, 0.05), 0) / MeanAbove(Powers(sound, 0.05), 0));
}

// Milliseconds until a sound is within 12 decibels of its peak.
double Wait(const Sides &sound, double peak)
{
    std::size_t i = 0;
    // A quarter of the peak is 12 decibels below it. For silence the peak is 0 and the loop stops
    // at once.
    while(i < sound.left.size() && std::max(std::abs(sound.left[i]), std::abs(sound.right[i])) < peak / 4)
        i++;
    return 1000 * double(i) / sampleRate;
}

// The level at which a sound starts and ends. A jump from or to silence is heard as a click.
double Edge(const Sides &sound)
{
    // The sound must not be empty, since its first and last samples are read.
    double edge = 0;
    for(const Signal *side : {&sound.left, &sound.right})
        edge = std::max({edge, std::abs(side->front()), std::abs(side->back())});
    return Decibels(edge * edge);
}

double PowerAt(const Signal &samples, std::size_t from, std::size_t length, double hertz)
{
    std::complex<double> sum = 0, turn = 1;
    const std::complex<double> step = std::polar(1.0, -2 * pi * hertz / sampleRate);
    // Correlates the stretch with one frequency under a Hann window, which keeps the cut ends from
    // blurring the result. The sum isn't scaled, so it can be compared just between calls of the
    // same length. The caller ensures that the stretch lies within the samples.
    for(std::size_t i = 0; i < length; i++, turn *= step)
        sum += samples[from + i] * turn * (1 - std::cos(2 * pi * double(i) / double(length)));
    return std::norm(sum);
}

// Cents that a typical note is away from its pitch, taken from at most a hundred long notes that stand out.
double Detuning(const Sides &sound, const std::vector<Note> &notes)
{
    Signal cents;
    // 250 notes give a step of 3 and thus 84 notes.
    for(std::size_t i = 0; i < notes.size(); i += notes.size() / 100 + 1)
    {
        const Note &note = notes[i];
        // The last 0.2 seconds of the note at most, so that a long note is judged behind its
        // attack.
        const std::size_t length = std::size_t(std::min(note.seconds, 0.2) * sampleRate),
                          from = std::size_t((note.start + note.seconds) * sampleRate) - length;
        if(note.pitch == 0 || note.seconds < 0.1 || from + length > sound.left.size())
            continue;
        const auto power = [&](double offset) {
            return PowerAt(sound.left, from, length, 440 * std::exp2((note.pitch - 69 + offset / 100) / 12));
        };
        double best = -60;
        // Tries offsets of up to 60 cents in steps of 3 and keeps the strongest.
        for(double offset = -60; offset <= 60; offset += 3)
            if(power(offset) > power(best))
                best = offset;
        // A best value at the border means that no peak was found within the range, so the note is
        // left out.
        if(std::abs(best) < 60)
            cents.push_back(std::abs(best));
    }
    if(cents.empty())
        return 0;
    // The median, so a few notes masked by others don't spoil the figure. Only the middle element
    // needs to be in its place.
    std::nth_element(cents.begin(), cents.begin() + long(cents.size() / 2), cents.end());
    return cents[cents.size() / 2];
}

// Percentage of the time in which two notes are a semitone apart, in the same octave or the next.
double Rub(const std::vector<Note> &notes, double seconds)
{
    double rubbing = 0;
    for(const Note &a : notes)
        for(const Note &b : notes)
        {
            // The difference has a sign, so each pair counts in one order only. Together with
            // a.pitch > 0 this leaves out notes without a pitch.
            const double apart = b.pitch - a.pitch;
            const double together = std::min(a.start + a.seconds, b.start + b.seconds) - std::max(a.start, b.start);
            if(a.pitch > 0 && (apart == 1 || apart == 13) && together > 0.1)
                rubbing += together;
        }
    // Overlaps of different pairs add up, so several clashes at once count several times.
    return 100 * rubbing / seconds;
}

}

// The mix must hold at least one sample. The score must be the one the mix was made from, as
// Detuning looks up its notes by their times.
Figures Measure(const Stereo &mix, const Score &score, bool isSong)
{
    Sides sound;
    double peak = 0;
    for(const auto &[left, right] : mix)
    {
        sound.left.push_back(left);
        sound.right.push_back(right);
        peak = std::max({peak, std::abs(double(left)), std::abs(double(right))});
    }
    const Sides weighed = Weigh(sound);
    const double seconds = double(mix.size()) / sampleRate;
    return {.seconds = seconds,
            .peak = Decibels(peak * peak),
            .loudness = isSong ? SongLoudness(weighed) : EffectLoudness(weighed),
            .wait = Wait(sound, peak),
            .edge = Edge(sound),
            .harsh = Harshness(sound),
            .tuning = Detuning(sound, score.notes),
            .rub = Rub(score.notes, seconds)};
}

namespace
{
struct Range
{
    double low, high;
};
// The pointer to a member lets one loop read every figure. `digits` is the number of decimals
// printed.
struct Column
{
    const char *name;
    int digits;
    double Figures::*figure;
    Range effects, music;
};
// Stands for an open end of a range.
constexpr double any = 999;
constexpr Column columns[] = {
    {"seconds", 3, &Figures::seconds, {0, 4}, {60, 180}},        {"peak", 1, &Figures::peak, {-14.5, -3}, {-12, -6}},
    {"loudness", 1, &Figures::loudness, {-24, -13}, {-26, -24}}, {"wait", 0, &Figures::wait, {0, 450}, {0, 50}},
    {"edge", 0, &Figures::edge, {-any, -60}, {-any, -50}},       {"harsh", 1, &Figures::harsh, {-any, -6}, {-any, -12}},
    {"tuning", 0, &Figures::tuning, {0, 15}, {0, 10}},           {"rub", 1, &Figures::rub, {0, 1}, {0, 1}},
};
// These ranges replace the usual one for a single figure, whether the sound is a song or an
// effect.
const struct
{
    std::string sound; // also its further recordings
    double Figures::*figure;
    Range range;
} exceptions[] = {
    {"click", &Figures::seconds, {0, 0.12}},   {"gefangzhi", &Figures::seconds, {0, 0.12}},  {"magnet", &Figures::tuning, {0, 50}},
    {"bullion1", &Figures::seconds, {0, 180}}, {"bullion1", &Figures::loudness, {-31, -27}}, {"bullion1", &Figures::harsh, {-any, -6}},
    {"bullion1", &Figures::peak, {-16, -6}},   {"switch1", &Figures::peak, {-16, -3}},
};
}

void PrintHeading()
{
    std::printf("%-15s", "");
    // Nine characters a column, matching the eight digits and the mark that Judge prints.
    for(const Column &column : columns)
        std::printf("%9s", column.name);
    std::printf("\n");
}

int Judge(const std::string &name, const Figures &figures, bool isSong)
{
    int marks = 0;
    std::printf("%-15s", name.c_str());
    for(const Column &column : columns)
    {
        Range range = isSong ? column.music : column.effects;
        // Names match by their beginning, so "click" also covers "click2". If several entries fit,
        // the last one wins.
        for(const auto &exception : exceptions)
            if(name.starts_with(exception.sound) && exception.figure == column.figure)
                range = exception.range;
        const double value = figures.*column.figure;
        // The bounds themselves are still allowed.
        const bool bad = value < range.low || value > range.high;
        marks += bad;
        std::printf("%8.*f%c", column.digits, value, bad ? '!' : ' ');
    }
    std::printf("\n");
    // The number of figures out of range; 0 means that the sound passes.
    return marks;
}
