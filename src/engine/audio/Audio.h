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
    // Logs and returns null if it is damaged.
    static std::shared_ptr<const AudioClip> Read(const Bytes &file, const std::string &name);
    ~AudioClip();
    AudioClip(const AudioClip &) = delete;

private:
    friend class AudioSource;
    AudioClip();
    struct Sound;
    std::unique_ptr<Sound> sound;
};

// Plays one clip at a time. Any number of sources can play short clips at once, but only one a long clip: starting another stops it. On a
// machine without sound every clip ends at once.
class AudioSource
{
public:
    AudioSource();
    ~AudioSource(); // stops the sound
    AudioSource(const AudioSource &) = delete;

    std::string name;                                     // for the code that uses the source
    void SetClip(std::shared_ptr<const AudioClip> value); // stops the current one
    const std::shared_ptr<const AudioClip> &Clip() const { return clip; }
    void SetLoop(bool value);                          // while it plays: true restarts it, false lets a short clip finish
    void SetMuted(bool value);                         // continues silently
    void Play(float fadeSeconds = 0, double from = 0); // a short clip always plays from its beginning
    void Stop(float fadeSeconds = 0);
    bool IsPlaying() const;
    double Position() const; // seconds into a long clip that is playing, otherwise 0

    static void PauseAll(bool value); // while the window has no focus

private:
    void ApplyVolume() const;

    std::shared_ptr<AudioDevice> device;
    std::shared_ptr<const AudioClip> clip;
    bool loop = false, muted = false;
    int channel = -1;
    unsigned begin = 0; // when it began, in milliseconds
};
