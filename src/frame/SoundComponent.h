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

// Plays one piece of music at a time and any number of effects. What each SoundType sounds like says the table of sounds.
class SoundComponent
{
public:
    explicit SoundComponent(std::function<std::string(SoundType)> files); // the name of each one's clip
    ~SoundComponent();
    void Init(); // buttons click from here on

    // The player's switches
    bool IsMusicOn() const;
    bool IsSoundOn() const;
    void SetMusicOn(bool on); // the music chosen last begins anew
    void SetSoundOn(bool on);

    void PlayMusic(SoundType music); // chosen also while music is off
    void PlayMusic();
    void PauseMusic();
    void MuteMusic(bool mute); // while somebody else is to be heard
    void PlayGameMusic(bool isDaily, int gamesPlayed);

    void PlaySound(SoundType sound);
    void PlaySoundLoop(SoundType sound);
    void StopSound(SoundType sound);
    void StopSoundLoop(SoundType sound); // it still plays to its end

private:
    std::string FileOf(SoundType sound) const;
    Task<> ChangeMusic(std::string name);
    AudioSource *PlayFile(const std::string &file, float volume = 1);
    AudioSource &GetObjectFormPool();

    const std::function<std::string(SoundType)> files;
    std::unordered_map<std::string, std::shared_ptr<const AudioClip>> effects;
    std::vector<std::unique_ptr<AudioSource>> soundObjects;
    std::unique_ptr<AudioSource> musicSource;
    Task<> changingMusic;
    GameEntry::Registered<SoundComponent> registered{*this};
};
