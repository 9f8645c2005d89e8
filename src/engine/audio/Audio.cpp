/*
 * Plays clips through SDL_mixer. Clips and sources share one device, which closes when the last of
 * them is gone. Short clips are decoded into chunks and play on channels, long ones stream as the
 * mixer's single music. The device notes which source last used each channel and which one the
 * music, and a source checks these notes before it touches the mixer, so it cannot disturb a sound
 * that has taken its place.
 */
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <algorithm>
#include <cmath>
#include <span>
#include <utility>
#include <vector>

static constexpr int rate = 44100, bytesPerSecond = rate * 2 * 2;
static constexpr std::size_t longest = 200'000; // bytes; longer files, above about 15 seconds, are decoded while they play

// Sounds are added up at half their volume, which leaves room for many at once. This makes up for it, and bends the highest peaks,
// which would crackle if they were cut off at full scale.
static constexpr int headroom = 2;
// Runs on the mixer's audio thread for each finished buffer. Up to the knee, about 22937, a
// doubled sample passes unchanged: 10000 becomes 20000. Above it tanh squeezes the excess into the
// rest of the range: 16000 doubles to 32000 and comes out at about 30080.
static void Finish(void *, Uint8 *bytes, int length)
{
    constexpr float full = 32767, knee = 0.7f * full, rest = full - knee;
    for(Sint16 &sample : std::span(reinterpret_cast<Sint16 *>(bytes), std::size_t(length) / sizeof(Sint16)))
    {
        const float sum = float(headroom * sample), over = std::abs(sum) - knee;
        sample = Sint16(over > 0 ? std::copysign(knee + rest * std::tanh(over / rest), sum) : sum);
    }
}

// The audio device. It is open while a clip or a source exists.
class AudioDevice
{
public:
    AudioDevice()
    {
        works = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
        if(works && Mix_OpenAudio(rate, AUDIO_S16SYS, 2, 512) != 0)
        {
            // Undone here, because the destructor skips its cleanup when works is false.
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
            works = false;
        }
        if(works)
        {
            players.resize(Mix_AllocateChannels(16));
            Mix_SetPostMix(Finish, nullptr);
        }
        else
            Log::Info("This machine plays no sound: {0}", SDL_GetError());
    }
    ~AudioDevice()
    {
        if(!works)
            return;
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    static std::shared_ptr<AudioDevice> Open()
    {
        std::shared_ptr<AudioDevice> device = open.lock();
        if(!device)
            open = device = std::make_shared<AudioDevice>();
        return device;
    }

    // Weak, so that this pointer does not itself keep the device open.
    static inline std::weak_ptr<AudioDevice> open;
    static inline bool paused = false;
    bool works = false;
    std::vector<const AudioSource *> players; // by channel, the last one that used it
    const AudioSource *musician = nullptr;
};

struct AudioClip::Sound
{
    std::shared_ptr<AudioDevice> device = AudioDevice::Open();
    Bytes file; // of a long one, which is read while it plays
    Mix_Chunk *effect = nullptr;
    Mix_Music *music = nullptr;
};

AudioClip::AudioClip() : sound(std::make_unique<Sound>()) {}

// Both are freed while sound still holds the device, since the mixer must be open for that.
AudioClip::~AudioClip()
{
    Mix_FreeChunk(sound->effect);
    Mix_FreeMusic(sound->music);
}

std::shared_ptr<const AudioClip> AudioClip::Read(const Bytes &file, const std::string &name)
{
    const std::shared_ptr<AudioClip> clip(new AudioClip());
    Sound &sound = *clip->sound;
    if(!sound.device->works)
        return clip;
    const bool isLong = file.size() > longest;
    if(isLong)
        sound.file = file;
    // The reader uses the bytes in place. A long clip therefore reads from its own file member,
    // while a short one is fully decoded before this function returns.
    SDL_RWops *reader = SDL_RWFromConstMem(isLong ? sound.file.data() : file.data(), int(file.size()));
    if(isLong)
        sound.music = Mix_LoadMUSType_RW(reader, MUS_OGG, 1);
    else
        sound.effect = Mix_LoadWAV_RW(reader, 1);
    if(sound.music || sound.effect)
        return clip;
    Log::Error("The sound {0} cannot be played: {1}", name, Mix_GetError());
    return nullptr;
}

AudioSource::AudioSource() : device(AudioDevice::Open()) {}

AudioSource::~AudioSource()
{
    Stop();
    if(device->musician == this)
        device->musician = nullptr;
    // The device holds plain pointers. One left behind could match a later source created at the
    // same address, which would then seem to own the channel.
    std::replace(device->players.begin(), device->players.end(), static_cast<const AudioSource *>(this),
                 static_cast<const AudioSource *>(nullptr));
}

bool AudioSource::IsPlaying() const
{
    if(device->musician == this)
        return Mix_PlayingMusic();
    // The channel number is kept after the sound ends, so another source may have taken the
    // channel since.
    return channel >= 0 && device->players[channel] == this && Mix_Playing(channel);
}

double AudioSource::Position() const
{
    return device->musician == this && IsPlaying() ? std::max(0.0, Mix_GetMusicPosition(clip->sound->music)) : 0;
}

void AudioSource::SetClip(std::shared_ptr<const AudioClip> value)
{
    Stop();
    clip = std::move(value);
}

void AudioSource::Play(float fadeSeconds, double from)
{
    Stop();
    if(!clip || !device->works)
        return;
    const int fade = int(fadeSeconds * 1000);
    if(Mix_Music *music = clip->sound->music)
    {
        device->musician = this;
        // Needs the musician set above, and comes before the start because the fade rises to the
        // volume set here.
        ApplyVolume();
        Mix_FadeInMusicPos(music, loop ? -1 : 1, fade, from);
        if(AudioDevice::paused)
            Mix_PauseMusic();
        return;
    }

    if(device->musician == this)
        device->musician = nullptr;
    // Takes the first idle channel. If all 16 are busy, channel ends at 16, the mixer grows to 32
    // and 16 is the first new one.
    channel = 0;
    while(channel < int(device->players.size()) && Mix_Playing(channel))
        ++channel;
    if(channel == int(device->players.size()))
        device->players.resize(Mix_AllocateChannels(channel * 2));
    device->players[channel] = this;
    begin = SDL_GetTicks();
    ApplyVolume();
    // This call counts repeats, so 0 plays once; the one for music counts plays and gets 1.
    Mix_FadeInChannel(channel, clip->sound->effect, loop ? -1 : 0, fade);
    if(AudioDevice::paused)
        Mix_Pause(channel);
}

void AudioSource::Stop(float fadeSeconds)
{
    if(!IsPlaying())
        return;
    // A fade makes no progress while paused, so the sound is cut off at once instead.
    const int fade = AudioDevice::paused ? 0 : int(fadeSeconds * 1000);
    if(device->musician == this)
        fade ? void(Mix_FadeOutMusic(fade)) : void(Mix_HaltMusic());
    else
        fade ? void(Mix_FadeOutChannel(channel, fade)) : void(Mix_HaltChannel(channel));
}

void AudioSource::SetLoop(bool value)
{
    if(loop == value)
        return;
    loop = value;
    // The number of repeats is fixed when a sound starts, so looping needs a new start.
    if(loop && IsPlaying())
        return Play();
    if(!IsPlaying() || device->musician == this)
        return;
    // A sound of 352800 bytes lasts 2000 ms. At 4500 ms after begin, 500 ms of the third round are
    // over and the channel expires in 1500 ms. The minimum of 1 prevents a division by zero.
    const unsigned length = std::max(1u, unsigned(clip->sound->effect->alen * 1000LL / bytesPerSecond));
    Mix_ExpireChannel(channel, int(length - (SDL_GetTicks() - begin) % length));
}

void AudioSource::SetMuted(bool value)
{
    muted = value;
    ApplyVolume();
}

void AudioSource::ApplyVolume() const
{
    const int loudness = muted ? 0 : MIX_MAX_VOLUME / headroom;
    if(device->musician == this)
        Mix_VolumeMusic(loudness);
    else if(channel >= 0 && device->players[channel] == this)
        Mix_Volume(channel, loudness);
}

void AudioSource::PauseAll(bool value)
{
    const auto device = AudioDevice::open.lock();
    // The flag changes even without a device, so that Play can pause what starts later.
    if(std::exchange(AudioDevice::paused, value) == value || !device || !device->works)
        return;
    value ? Mix_Pause(-1) : Mix_Resume(-1);
    value ? Mix_PauseMusic() : Mix_ResumeMusic();
}
