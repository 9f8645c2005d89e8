/*
 * Plays real clips from the content bundles and checks which sources sound, and for how long.
 * Effects may overlap and end by themselves, while music belongs to one source at a time. The
 * tests wait in real time, as playback does not follow a settable clock.
 */
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

// Gives null if the bundle or the name is missing.
static std::shared_ptr<const AudioClip> Load(const std::string &bundle, const std::string &name)
{
    const auto files = Bundle::Load(CONTENT_DIR "/" + bundle + ".bundle");
    const auto file = files ? files->Find(name) : nullptr;
    return file ? AudioClip::Read(*file, name) : nullptr;
}

static bool Ends(const AudioSource &source)
{
    // Waits at most 1000 times 10 ms, about ten seconds, so a sound that never ends fails the test
    // and does not hang it.
    for(int i = 0; i < 1000 && source.IsPlaying(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return !source.IsPlaying();
}

TEST(Audio, EffectsEndByThemselvesUnlessTheyLoop)
{
    const auto click = Load("sounds", "click");
    ASSERT_TRUE(click);
    AudioSource sources[40], looping; // more than there are channels at first
    looping.SetClip(click);
    looping.SetLoop(true);
    looping.Play();
    for(AudioSource &source : sources)
    {
        source.SetClip(click);
        source.Play();
        EXPECT_TRUE(source.IsPlaying());
    }
    for(AudioSource &source : sources)
        EXPECT_TRUE(Ends(source));
    EXPECT_TRUE(looping.IsPlaying());
    looping.SetLoop(false);
    EXPECT_TRUE(Ends(looping));
}

TEST(Audio, OnlyOneSourcePlaysMusic)
{
    AudioSource first, second;
    first.SetClip(Load("bgm_home", "bgm_home"));
    second.SetClip(Load("bgm_daily", "bgm_daily"));
    first.Play();
    EXPECT_TRUE(first.IsPlaying());
    second.Play(0.5);
    EXPECT_FALSE(first.IsPlaying());
    // The first source has already lost the music, so stopping it must not silence the second.
    first.Stop();
    EXPECT_TRUE(second.IsPlaying());
    second.SetClip(nullptr);
    EXPECT_FALSE(second.IsPlaying());
}

TEST(Audio, ADamagedSoundIsNamedAndSilent)
{
    const Log::Watch log;
    AudioSource source;
    // Bytes that are no sound must lead to a log entry with the clip's name, and Play must then do
    // nothing.
    source.SetClip(AudioClip::Read(Bytes(3000, 7), "bang"));
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_NE(log.text.find("bang"), std::string::npos);
}
