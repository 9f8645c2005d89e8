/*
 * Plays the selected song on one looping source, and effects on a pool of sources that grows when
 * all are busy. A SoundType becomes a clip name, the name becomes loaded recordings, and the
 * source that plays one carries the name, by which it is found again. Songs are loaded in a
 * coroutine, and the position at which each recording was left is kept for its next start. The
 * switches are read from the settings whenever something is to start, so they must be saved before
 * anything is played.
 */
#include "frame/SoundComponent.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/gui/Button.h"
#include "frame/AssetBundleManager.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ResBundleEnum.h"
#include <algorithm>

SoundComponent::SoundComponent(std::function<std::string(SoundType)> files)
    : files(std::move(files)), musicSource(std::make_unique<AudioSource>())
{
    musicSource->SetLoop(true);
}

// The buttons' player captured this object, so it must not outlive it.
SoundComponent::~SoundComponent() { gui::Button::SetSoundPlayer({}); }

void SoundComponent::Init()
{
    gui::Button::SetSoundPlayer([this](const std::string &name) {
        // A button without a sound of its own passes an empty name and gets the common click.
        if(IsSoundOn())
            PlayFile(name.empty() ? FileOf(SoundType::click) : name);
    });
}

// A missing sound is logged and stays silent.
std::string SoundComponent::FileOf(SoundType sound) const
{
    try
    {
        return files(sound);
    }
    catch(...)
    {
        Log::Exception(Format("sound {0}", sound), std::current_exception());
        return "";
    }
}

// ---- switches ----

bool SoundComponent::IsMusicOn() const { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsMusicOn); }
bool SoundComponent::IsSoundOn() const { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsSoundOn); }

void SoundComponent::SetMusicOn(bool on)
{
    if(on == IsMusicOn())
        return;
    // Saved first, because PlayMusic reads the switch again and would stay silent.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsMusicOn, on);
    on ? PlayMusic() : PauseMusic();
}

void SoundComponent::SetSoundOn(bool on)
{
    // With the new value saved, switching on is confirmed by a click and switching off is silent.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsSoundOn, on);
    PlaySound(SoundType::click);
}

// ---- music ----

void SoundComponent::PlayMusic(SoundType music) { changingMusic = ChangeMusic(FileOf(music)); }

namespace
{
// The seconds at which the sections of a song begin.
struct Sections
{
    // In seconds and ascending, since PlayMusic searches them by bisection.
    std::vector<double> starts;

    static std::shared_ptr<const Sections> Read(const Bytes &file, const std::string &)
    {
        Sections sections;
        for(const std::string &start : Split(std::string(file.begin(), file.end()), ' '))
            sections.starts.push_back(ToNumber(start));
        return std::make_shared<const Sections>(std::move(sections));
    }
};
}

// A song can have a second recording, bgm_play_4_2; then they take turns. Cancelled when other music is selected meanwhile.
Task<> SoundComponent::ChangeMusic(std::string name)
{
    // A song that is already playing goes on undisturbed and is not counted as started. A paused
    // one passes and is started again.
    if(name.empty() || (name == music && musicSource->IsPlaying()))
        co_return;
    AssetBundleManager &resource = GameEntry::Resource();
    // The count before this start decides: 0 gives the first recording, 1 the second, 2 the first
    // again. Without a second bundle, it is the first every time.
    const std::string second = name + "_2", file = started[name]++ % 2 && resource.HasBundle(ToLower(second)) ? second : name;
    const auto bundle = co_await resource.LoadABAsync(ToLower(file));
    // Only now, as the old song plays on during loading. It must come before the source gets its
    // new name, under which the position would otherwise be stored.
    LeaveMusic();
    music = name;
    musicSource->name = file;
    // If the bundle failed to load, the clip is null and PlayMusic does nothing.
    musicSource->SetClip(bundle ? resource.LoadSingleResource<AudioClip>(file) : nullptr);
    PlayMusic();
}

// Goes on with the section after the one in which the song was left, so that it is heard as a whole over several levels.
void SoundComponent::PlayMusic()
{
    if(!IsMusicOn() || !musicSource->Clip())
        return;
    const auto sections = GameEntry::Resource().LoadResource<Sections>(ToLower(musicSource->name), "sections");
    const std::vector<double> starts = sections ? sections->starts : std::vector<double>();
    // With sections at 0, 30 and 60, a song left at 42 goes on at 60. One left at 70 finds no
    // later section and begins at 0, as does one that was never played.
    const auto next = std::ranges::lower_bound(starts, left[musicSource->name]);
    const double from = next == starts.end() ? 0 : *next;
    musicSource->Play(from > 0 ? 0.05f : 0, from); // the notes of the section before still sound, and would begin with a click
}

void SoundComponent::LeaveMusic()
{
    // A stopped source keeps the position noted when it was paused.
    if(musicSource->IsPlaying())
        left[musicSource->name] = musicSource->Position();
}

void SoundComponent::PauseMusic()
{
    // The position must be read before the source is stopped.
    LeaveMusic();
    musicSource->Stop();
}
void SoundComponent::MuteMusic(bool mute) { musicSource->SetMuted(mute); }

void SoundComponent::PlayGameMusic(bool isDaily, int gamesPlayed)
{
    // Games without the daily music alternate: an even count gives bgm_play_2, an odd one
    // bgm_play_4.
    PlayMusic(isDaily ? SoundType::bgm_daily : gamesPlayed % 2 == 0 ? SoundType::bgm_play_2 : SoundType::bgm_play_4);
}

// ---- effects ----

void SoundComponent::PlaySound(SoundType sound)
{
    if(IsSoundOn())
        PlayFile(FileOf(sound));
}

Task<> SoundComponent::Prepare(std::vector<SoundType> sounds)
{
    for(const SoundType sound : sounds)
    {
        co_await NextFrame();
        const std::string file = FileOf(sound);
        // The switch is read anew for each sound, so nothing more is decoded once sound is off.
        if(IsSoundOn() && !file.empty())
            Find(file);
    }
}

void SoundComponent::PlaySoundLoop(SoundType sound)
{
    if(!IsSoundOn())
        return;
    if(AudioSource *source = PlayFile(FileOf(sound)))
        source->SetLoop(true);
}

SoundComponent::Clips SoundComponent::LoadRecordings(const std::string &file)
{
    AssetBundleManager &resource = GameEntry::Resource();
    if(resource.HasBundle(ToLower(file))) // music has a bundle of its own
        return {resource.LoadSingleResource<AudioClip>(file)};
    Clips clips{resource.LoadResource<AudioClip>(ResBundleEnum::sounds, file)};
    const auto bundle = resource.LoadAB(ResBundleEnum::sounds);
    // The numbers must be without gaps: without click_goods_2, a click_goods_3 is not found.
    for(int number = 2; bundle && bundle->Has(Format("{0}_{1}", file, number)); ++number)
        clips.push_back(resource.LoadResource<AudioClip>(ResBundleEnum::sounds, Format("{0}_{1}", file, number)));
    return clips;
}

SoundComponent::Effect &SoundComponent::Find(const std::string &file)
{
    const auto [at, first] = effects.try_emplace(file);
    // Loaded once and then kept, even if the clip is missing.
    if(first)
        at->second.recordings = LoadRecordings(file);
    return at->second;
}

AudioSource *SoundComponent::PlayFile(const std::string &file)
{
    if(file.empty())
        return nullptr;
    auto &[recordings, last] = Find(file);
    const int count = int(recordings.size());
    // A step from 1 to count - 1 ends on another recording: of three, 2 and a step of 2 give 4 % 3
    // = 1. With a single one, the remainder is 0 whatever the step.
    last = (last + random.Range(1, count)) % count; // not the same twice in a row
    if(!recordings[last])
        return nullptr;
    AudioSource &source = GetObjectFormPool();
    source.name = file;
    source.SetClip(recordings[last]);
    // The source may have looped for an earlier effect.
    source.SetLoop(false);
    source.Play();
    return &source;
}

// Returns an idle source, or a new one if all are playing.
AudioSource &SoundComponent::GetObjectFormPool()
{
    const auto free = std::ranges::find_if(soundObjects, [](const auto &source) { return !source->IsPlaying(); });
    // The pool holds pointers, so that a source stays in place when the vector grows.
    return free != soundObjects.end() ? **free : *soundObjects.emplace_back(std::make_unique<AudioSource>());
}

void SoundComponent::StopSound(SoundType sound)
{
    // Several sources can play the same effect, and all of them are stopped.
    for(const auto &source : soundObjects)
        if(source->name == FileOf(sound))
            source->Stop();
}

void SoundComponent::StopSoundLoop(SoundType sound)
{
    for(const auto &source : soundObjects)
        if(source->name == FileOf(sound))
            source->SetLoop(false);
}
