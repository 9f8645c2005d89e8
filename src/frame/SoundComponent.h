#pragma once
#include "engine/base/Random.h"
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
    Task<> Prepare(std::vector<SoundType> sounds); // decodes one in each frame; otherwise a sound is decoded when it is first played

    // Reserved: nothing calls these.
    void PlaySoundLoop(SoundType sound);
    void StopSound(SoundType sound);
    void StopSoundLoop(SoundType sound); // lets the current repetition finish

private:
    using Clips = std::vector<std::shared_ptr<const AudioClip>>;
    struct Effect
    {
        Clips recordings;
        int last = 0; // the recording that was played
    };

    std::string FileOf(SoundType sound) const;
    Task<> ChangeMusic(std::string name);
    void LeaveMusic();
    static Clips LoadRecordings(const std::string &file); // an effect can have several: click_goods, click_goods_2 and so on
    Effect &Find(const std::string &file);
    AudioSource *PlayFile(const std::string &file);
    AudioSource &GetObjectFormPool();

    const std::function<std::string(SoundType)> files;
    std::unordered_map<std::string, Effect> effects;
    Random random;
    std::vector<std::unique_ptr<AudioSource>> soundObjects;
    std::unique_ptr<AudioSource> musicSource;
    std::string music;                            // the selected song
    std::unordered_map<std::string, int> started; // how often each song was selected
    std::unordered_map<std::string, double> left; // where each of its recordings was left, in seconds
    Task<> changingMusic;
    GameEntry::Registered<SoundComponent> registered{*this};
};
