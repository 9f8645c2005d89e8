/*
 * Synthesizes one note of one voice as a single channel of samples. PlayNote works out frequency,
 * ring and length, and lets AddNoise, AddBell or AddWave add the plain sound to a silent buffer.
 * Bend then resamples it if the pitch moves, Pass filters it, and the envelope comes last. Bending
 * before filtering keeps the corner frequencies independent of slides and vibrato.
 */
#include "packer/sounds/Instrument.h"
#include "packer/sounds/Filter.h"
#include <numbers>
#include <numeric>
#include <utility>

using std::numbers::pi;

// The factor from sample to sample of a sound that loses 60 decibels while it rings. Without a ring it stays.
static double Fading(double ring) { return ring > 0 ? std::pow(0.001, 1 / (ring * sampleRate)) : 1; }

static void AddPartial(Samples &out, double hertz, double level, double ring)
{
    const double turn = 2 * pi * hertz / sampleRate, fading = Fading(ring);
    const double last = 2 * fading * std::cos(turn), beforeLast = fading * fading; // a sine follows from its last two samples
    // After 1.6 rings a partial has lost 96 decibels, so the rest isn't computed.
    const std::size_t end = ring > 0 ? std::min(out.size(), std::size_t(1.6 * ring * sampleRate)) : out.size();
    // The recurrence needs the sample before the first one: a sine at minus one step, undone by
    // one step of fading. The sound thus starts at zero.
    double now = 0, before = -level * std::sin(turn) / fading;
    for(std::size_t i = 0; i < end; i++)
    {
        out[i] += float(now);
        before = std::exchange(now, last * now - beforeLast * before);
    }
}

static void AddBell(Samples &out, double hertz, double ring, const std::array<double, 3> &fm)
{
    // The modulation fades on its own, faster than the level if fm[2] is below 1, so a bright
    // strike mellows into a plain sine.
    const double turn = 2 * pi * hertz / sampleRate, fading = Fading(ring), calming = Fading(ring * fm[2]);
    double level = 1, depth = fm[1];
    for(std::size_t i = 0; i < out.size(); i++)
    {
        out[i] += float(level * std::sin(turn * double(i) + depth * std::sin(fm[0] * turn * double(i))));
        level *= fading;
        depth *= calming;
    }
}

static void AddNoise(Samples &out, double ring, std::uint32_t seed)
{
    const double fading = Fading(ring);
    double level = 0.5;
    for(float &sample : out)
    {
        // The unsigned product wraps at 32 bits, which gives the next pseudorandom number. The
        // same seed yields the same noise.
        seed = seed * 1664525 + 1013904223;
        sample += float(level * (seed / 2147483648.0 - 1));
        level *= fading;
    }
}

static void AddWave(Samples &out, const Voice &voice, double hertz, double ring)
{
    const auto add = [&](double ratio, double level, double share) {
        // The body boosts fully at its own frequency and by half of the extra gain a third above
        // it, where `away` is 1. At 0 decibels the factor is 1 for every partial.
        const double own = ratio * hertz, away = 3 * (own / voice.body[0] - 1);
        if(own < 16000 && level != 0)
            AddPartial(out, own, level * (1 + (Gain(voice.body[1]) - 1) / (1 + away * away)), ring * share);
    };
    for(const auto &[ratio, decibels, share] : voice.partials)
        add(ratio, Gain(decibels), share);
    // Given partials replace the wave, whose name is then not checked here.
    if(!voice.partials.empty())
        return;
    if(voice.wave == "sine")
        return add(1, 1, 1);
    for(int i = 1; i <= 40; i++)
    {
        // `odd` is 0 for even partials, and `add` skips a level of zero. A string plucked at 0.2
        // of its length practically loses every fifth partial, since sin(5 * 0.2 * pi) is zero.
        const double n = i, odd = i % 2;
        if(voice.wave == "triangle")
            add(n, odd * 0.8 / (n * n), 1);
        else if(voice.wave == "square")
            add(n, odd * std::exp(-0.1 * n) / n, 1);
        else if(voice.wave == "saw")
            add(n, 0.6 / n, 1);
        else if(voice.wave == "string") // a little stiff, and the high partials die first
            add(n * std::sqrt(1 + 6e-5 * n * n), std::sin(n * voice.pluck * pi) / n, 1 / (0.9 + 0.1 * n + 0.012 * n * n));
        else
            Refuse("unknown wave \"" + voice.wave + "\"");
    }
}

// Slides and vibrato play the plain sound at a varying speed. Returns that speed for each sample.
static std::vector<double> Speeds(const Voice &voice, std::size_t count)
{
    std::vector<double> speeds(count);
    for(std::size_t i = 0; i < count; i++)
    {
        const double time = double(i) / sampleRate;
        // After slide[1] seconds about 2 percent of the slide is left, as exp(-4) is 0.018.
        const double slide = voice.slide[0] * std::exp(-4 * time / voice.slide[1]);
        // The vibrato grows over the first half second. An offset of 12 semitones doubles the
        // speed.
        speeds[i] = std::exp2((slide + voice.vibrato[1] * Ease(2 * time) * std::sin(2 * pi * voice.vibrato[0] * time)) / 12);
    }
    return speeds;
}

static Samples Bend(const Samples &straight, const std::vector<double> &speeds)
{
    Samples bent(speeds.size());
    // The curve below reads one sample before the place and two after it, hence the start at 1 and
    // the margin in the loop.
    double place = 1;
    for(std::size_t i = 0; i < bent.size() && place + 2 < double(straight.size()); i++)
    {
        const float *p = &straight[std::size_t(place)];
        // A cubic through p[0] and p[1] whose slopes at both ends come from the neighbours, so the
        // pieces join without a kink.
        const float x = float(place - std::floor(place)), slope = (p[1] - p[-1]) / 2, nextSlope = (p[2] - p[0]) / 2, rise = p[1] - p[0];
        bent[i] = p[0] + x * (slope + x * (3 * rise - 2 * slope - nextSlope + x * (slope + nextSlope - 2 * rise)));
        place += speeds[i];
    }
    return bent;
}

static void Pass(Samples &samples, double Filter::*side, const Corner &corner)
{
    // A corner of zero means no filter.
    if(corner.to == 0)
        return;
    Filter filter(corner.At(0));
    for(std::size_t i = 0; i < samples.size(); i++)
    {
        // Tuning costs a tangent, so a moving corner is followed every 32 samples, under a
        // millisecond apart. The state of the filter carries over.
        if(i % 32 == 0)
            filter.Tune(corner.At(double(i) / sampleRate));
        filter.Step(samples[i]);
        samples[i] = float(filter.*side);
    }
}

Samples PlayNote(const Voice &voice, const Note &note, std::uint32_t seed)
{
    const bool hasPitch = voice.hertz == 0 && voice.wave != "noise";
    if(hasPitch && note.pitch == 0)
        Refuse("\"" + note.player.instrument + "\" needs a pitch");
    // Pitch 69 is A4 at 440 Hz.
    const double hertz = hasPitch ? 440 * std::exp2((note.pitch + voice.tune - 69) / 12) : voice.hertz;
    // Two octaves above A4, at 1760 Hz, the ring is half as long.
    const double ring = hasPitch ? voice.ring * std::sqrt(440 / hertz) : voice.ring;
    // After 1.3 rings 78 decibels are gone, so a long note ends there and its release falls within
    // that time.
    const double length = ring > 0 ? std::min(note.seconds + voice.release, 1.3 * ring) : note.seconds + voice.release;
    const std::size_t count = std::size_t(length * sampleRate);

    const bool bends = voice.slide[0] != 0 || voice.vibrato[1] != 0;
    const auto speeds = bends ? Speeds(voice, count) : std::vector<double>();
    // Bending uses up as many plain samples as the speeds add up to; the 4 covers the start at 1
    // and the samples read ahead. It must be a double, or the sum would be cut to an integer at
    // each step.
    Samples sound(bends ? std::size_t(std::accumulate(speeds.begin(), speeds.end(), 4.0)) : count);
    if(voice.wave == "noise")
        AddNoise(sound, ring, seed);
    else if(voice.wave == "bell")
        AddBell(sound, hertz, ring, voice.fm);
    else
        AddWave(sound, voice, hertz, ring);
    if(bends)
        sound = Bend(sound, speeds);

    // At force 0.5 the low corner drops to about 62 percent.
    const double brightness = std::pow(note.force, 0.7);
    Pass(sound, &Filter::low, {voice.low.from * brightness, voice.low.to * brightness, voice.low.seconds});
    Pass(sound, &Filter::high, voice.high);
    for(std::size_t i = 0; i < count; i++)
    {
        const double time = double(i) / sampleRate;
        // Both eases reach zero at the ends of the note, so it starts and stops without a jump.
        sound[i] *= float(Gain(voice.level) * note.force * Ease(time / voice.attack) * Ease((length - time) / voice.release));
    }
    return sound;
}
