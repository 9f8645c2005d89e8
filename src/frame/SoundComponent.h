#pragma once
#include "frame/GameEntry.h"
#include "frame/SoundType.h"
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class AudioClip;
class AudioSource;

// Plays one piece of music at a time and any number of effects. The table SoundInfo maps each SoundType to its clip.
class SoundComponent
{
public:
    explicit SoundComponent(std::function<std::string(SoundType)> files); // returns the clip name of a sound
    ~SoundComponent();
    void Init(); // enables the buttons' click sound

    // The player's settings
    bool IsMusicOn() const;
    bool IsSoundOn() const;
    void SetMusicOn(bool on); // restarts the last selected music
    void SetSoundOn(bool on);

    void PlayMusic(SoundType music); // remembered even while music is off
    void PlayMusic();
    void PauseMusic();
    void MuteMusic(bool mute); // for example during an ad
    void PlayGameMusic(bool isDaily, int gamesPlayed);

    void PlaySound(SoundType sound);
    void PlaySoundLoop(SoundType sound);
    void StopSound(SoundType sound);
    void StopSoundLoop(SoundType sound); // lets the current repetition finish

private:
    std::string FileOf(SoundType sound) const;
    Task<> ChangeMusic(std::string name);
    AudioSource *PlayFile(const std::string &file);
    AudioSource &GetObjectFormPool();

    const std::function<std::string(SoundType)> files;
    std::unordered_map<std::string, std::shared_ptr<const AudioClip>> effects;
    std::vector<std::unique_ptr<AudioSource>> soundObjects;
    std::unique_ptr<AudioSource> musicSource;
    Task<> changingMusic;
    GameEntry::Registered<SoundComponent> registered{*this};
};
