#pragma once
#include "engine/assets/Bundle.h"
#include <memory>
#include <string>

class AudioSource;
class AudioDevice;

// A sound that sources can play, made from an Ogg Vorbis file. A short one is decoded once, a long one, such as music, while it plays.
class AudioClip
{
public:
    // Nothing, and a line in the log that names the sound, when it is damaged.
    static std::shared_ptr<const AudioClip> Read(const Bytes &file, const std::string &name);
    ~AudioClip();
    AudioClip(const AudioClip &) = delete;

private:
    friend class AudioSource;
    AudioClip();
    struct Sound;
    std::unique_ptr<Sound> sound;
};

// Plays one clip at a time. Any number of sources play short clips at once, but only one plays a long one: another ends it. A machine
// without sound stays silent, and there every sound has ended at once.
class AudioSource
{
public:
    AudioSource();
    ~AudioSource(); // silent from then on
    AudioSource(const AudioSource &) = delete;

    std::string name;                                     // free for whoever uses the source
    void SetClip(std::shared_ptr<const AudioClip> value); // ends the one that plays
    const std::shared_ptr<const AudioClip> &Clip() const { return clip; }
    void SetLoop(bool value);         // while it plays: on begins it anew, off lets a short clip end
    void SetVolume(float value);      // 0 to 1
    void SetMuted(bool value);        // goes on playing without being heard
    void Play(float fadeSeconds = 0); // from the beginning
    void Stop(float fadeSeconds = 0);
    bool IsPlaying() const;

    static void PauseAll(bool value); // while the player is elsewhere

private:
    void ApplyVolume() const;

    std::shared_ptr<AudioDevice> device;
    std::shared_ptr<const AudioClip> clip;
    float volume = 1;
    bool loop = false, muted = false;
    int channel = -1;
    unsigned begin = 0; // when it began, in milliseconds
};
