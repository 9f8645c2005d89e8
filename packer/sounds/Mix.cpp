#include "packer/sounds/Mix.h"
#include "packer/sounds/Filter.h"
#include <algorithm>
#include <cmath>
#include <numbers>

using std::numbers::pi;

// Sounds that ring past the end of a loop continue at its start, so that it has no seam.
static void Add(Stereo &mix, const Samples &sound, double start, double gain, double pan)
{
    const double angle = (std::clamp(pan, -1.0, 1.0) + 1) * pi / 4;
    const float left = float(gain * std::cos(angle)), right = float(gain * std::sin(angle));
    std::size_t place = std::size_t(start * sampleRate) % mix.size();
    for(float sample : sound)
    {
        mix[place][0] += left * sample;
        mix[place][1] += right * sample;
        if(++place == mix.size())
            place = 0;
    }
}

namespace
{
class Delay
{
public:
    explicit Delay(double seconds) : line(std::size_t(seconds * sampleRate)) {}
    float Read() const { return line[place]; }
    void Write(float sample)
    {
        line[place] = sample;
        if(++place == line.size())
            place = 0;
    }
    float Smear(float sample) // spreads a sound in time without colouring it
    {
        const float echo = Read(), in = sample + 0.6f * echo;
        Write(in);
        return echo - 0.6f * in;
    }

private:
    Samples line;
    std::size_t place = 0;
};
}

// The reverb of a small wooden room: eight echoes that feed each other and lose their treble.
static void AddRoom(Stereo &mix, const Stereo &sent, double seconds, bool loop)
{
    constexpr std::array times{0.0297, 0.0361, 0.0419, 0.0487, 0.0553, 0.0631, 0.0709, 0.0797};
    std::array<float, times.size()> keep{}, dull{};
    std::vector<Delay> echoes, smears;
    for(std::size_t k = 0; k < times.size(); k++)
    {
        keep[k] = float(std::pow(0.001, times[k] / seconds));
        echoes.emplace_back(times[k]);
    }
    for(double time : {0.0047, 0.0036, 0.0127, 0.0093, 0.0051, 0.0033, 0.0119, 0.0099})
        smears.emplace_back(time);

    for(int round = loop ? 0 : 1; round < 2; round++) // the first round of a loop only fills the room
        for(std::size_t i = 0; i < sent.size(); i++)
        {
            std::array<float, 2> in = sent[i], out{};
            for(std::size_t k = 0; k < smears.size(); k++)
                in[k / 4] = smears[k].Smear(in[k / 4]);
            float sum = 0;
            for(std::size_t k = 0; k < times.size(); k++)
            {
                dull[k] += 0.45f * (keep[k] * echoes[k].Read() - dull[k]);
                out[k % 2] += k % 4 < 2 ? dull[k] : -dull[k];
                sum += dull[k];
            }
            for(std::size_t k = 0; k < times.size(); k++)
                echoes[k].Write(in[k % 2] + dull[k] - sum / 4);
            if(round == 1)
                mix[i][0] += out[0], mix[i][1] += out[1];
        }
}

// Raises the treble of a song by up to 3.5 decibels, so that soft instruments sound as open as a recorded band.
static void Brighten(Stereo &mix)
{
    for(std::size_t side : {0, 1})
    {
        Filter treble(1500);
        for(auto &frame : mix)
        {
            treble.Step(frame[side]);
            frame[side] += float(0.5 * treble.high);
        }
    }
}

// Decibels below full scale as the ear weighs them: bass counts little, treble a bit more.
static double Loudness(const Stereo &mix)
{
    double energy = 0;
    for(std::size_t side : {0, 1})
    {
        Filter bass(60), treble(1500);
        for(const auto &frame : mix)
        {
            bass.Step(frame[side]);
            treble.Step(bass.high);
            energy += std::pow(bass.high + 0.585 * treble.high, 2);
        }
    }
    return 10 * std::log10(energy / double(mix.size()) + 1e-12) - 0.4;
}

static double Peak(const Stereo &mix)
{
    float peak = 1e-9f;
    for(const auto &[left, right] : mix)
        peak = std::max({peak, std::abs(left), std::abs(right)});
    return 20 * std::log10(peak);
}

// Cuts off the silence at the end.
static void Trim(Stereo &mix)
{
    const auto isHeard = [](const auto &frame) { return std::abs(frame[0]) + std::abs(frame[1]) > 0.001; };
    mix.erase(std::find_if(mix.rbegin(), mix.rend(), isHeard).base(), mix.end());
    const std::size_t fade = std::min(mix.size(), std::size_t(0.01 * sampleRate));
    for(std::size_t i = 0; i < fade; i++)
        for(float &sample : mix[mix.size() - 1 - i])
            sample *= float(Ease(double(i) / double(fade)));
}

Stereo Render(const Description &description, const Instruments &shared)
{
    const Score score = ReadScore(description);
    if(score.notes.empty())
        Refuse("there is nothing to play");
    Instruments instruments = description.instruments;
    instruments.insert(shared.begin(), shared.end());

    const double echo = description.loop ? 0 : 4; // time for an effect to ring out
    Stereo mix(std::size_t(std::lround((score.seconds + echo) * sampleRate))), sent = mix;
    std::uint32_t seed = 0;
    for(const Note &note : score.notes)
    {
        const Player &player = note.player;
        if(!instruments.contains(player.instrument))
            Refuse("there is no instrument \"" + player.instrument + "\"; content/sounds/instruments.json lists them");
        for(const Voice &voice : instruments[player.instrument])
        {
            const Samples sound = PlayNote(voice, note, ++seed);
            Add(mix, sound, note.start, Gain(player.level), player.pan + voice.pan);
            Add(sent, sound, note.start, Gain(player.level + player.room), 0.6 * (player.pan + voice.pan));
        }
    }
    if(description.reverb > 0)
        AddRoom(mix, sent, description.reverb, description.loop);

    if(description.loop)
        Brighten(mix);

    const float gain = float(Gain(description.loop ? description.loudness - Loudness(mix) : description.peak - Peak(mix)));
    for(auto &frame : mix)
        for(float &sample : frame)
            sample *= gain;
    if(!description.loop)
        Trim(mix);
    return mix;
}
