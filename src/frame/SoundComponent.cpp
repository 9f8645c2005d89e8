#include "frame/SoundComponent.h"
#include "engine/audio/Audio.h"
#include "engine/gui/Button.h"
#include "frame/AssetBundleManager.h"
#include "frame/PlayerSettingComponent.h"
#include <algorithm>

SoundComponent::SoundComponent(std::function<File(SoundType)> files) : files(std::move(files)), musicSource(std::make_unique<AudioSource>())
{
    musicSource->SetLoop(true);
}

SoundComponent::~SoundComponent() { gui::Button::SetSoundPlayer({}); }

void SoundComponent::Init()
{
    gui::Button::SetSoundPlayer([this](const std::string &name, float volume) {
        if(IsSoundOn())
            PlayFile(name.empty() ? files(SoundType::click).name : name, volume);
    });
}

// ---- switches ----

bool SoundComponent::IsMusicOn() const { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsMusicOn); }
bool SoundComponent::IsSoundOn() const { return GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsSoundOn); }

void SoundComponent::SetMusicOn(bool on)
{
    if(on == IsMusicOn())
        return;
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsMusicOn, on);
    on ? PlayMusic() : PauseMusic();
}

void SoundComponent::SetSoundOn(bool on)
{
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsSoundOn, on);
    PlaySound(SoundType::click);
}

// ---- music ----

void SoundComponent::PlayMusic(SoundType music) { changingMusic = ChangeMusic(files(music)); }

// Choosing another one meanwhile ends this.
Task<> SoundComponent::ChangeMusic(File file)
{
    auto &resource = GameEntry::Resource();
    const auto bundle = co_await resource.LoadABAsync(ToLower(file.name));
    const Bytes *bytes = bundle ? bundle->Find(file.name) : nullptr;
    if(!bytes)
        co_return;
    if(!musicSource->Clip() || musicSource->name != file.name)
        musicSource->SetClip(AudioClip::Read(*bytes, AudioClip::Kind::Music, file.name));
    musicSource->name = file.name;
    PlayMusic();
}

void SoundComponent::PlayMusic()
{
    if(IsMusicOn())
        musicSource->Play();
}

void SoundComponent::PauseMusic() { musicSource->Stop(); }
void SoundComponent::MuteMusic(bool mute) { musicSource->SetMuted(mute); }

void SoundComponent::PlayGameMusic(bool isDaily, int gamesPlayed)
{
    PlayMusic(isDaily ? SoundType::bgm_daily : gamesPlayed % 2 == 0 ? SoundType::bgm_play_2 : SoundType::bgm_play_4);
}

// ---- effects ----

void SoundComponent::PlaySound(SoundType sound)
{
    if(IsSoundOn())
        PlayFile(files(sound).name);
}

void SoundComponent::PlaySoundLoop(SoundType sound)
{
    if(!IsSoundOn())
        return;
    if(AudioSource *source = PlayFile(files(sound).name))
        source->SetLoop(true);
}

AudioSource *SoundComponent::PlayFile(const std::string &file, float volume)
{
    auto [at, first] = effects.try_emplace(file);
    if(first)
        if(const auto bytes = GameEntry::Resource().FindFile(ResBundleEnum::sounds, file))
            at->second = AudioClip::Read(*bytes, AudioClip::Kind::Effect, file);
    if(!at->second)
        return nullptr;
    AudioSource &source = GetObjectFormPool();
    source.name = file;
    source.SetClip(at->second);
    source.SetLoop(false);
    source.SetVolume(volume);
    source.Play();
    return &source;
}

// A source that has nothing more to say; another one when all are busy.
AudioSource &SoundComponent::GetObjectFormPool()
{
    const auto free = std::ranges::find_if(soundObjects, [](const auto &source) { return !source->IsPlaying(); });
    return free != soundObjects.end() ? **free : *soundObjects.emplace_back(std::make_unique<AudioSource>());
}

void SoundComponent::StopSound(SoundType sound)
{
    for(const auto &source : soundObjects)
        if(source->name == files(sound).name)
            source->Stop();
}

void SoundComponent::StopSoundLoop(SoundType sound)
{
    for(const auto &source : soundObjects)
        if(source->name == files(sound).name)
            source->SetLoop(false);
}
