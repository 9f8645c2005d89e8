/*
 * Checks what the sound component really plays by looking at the samples it puts out. SDL writes
 * them to a file as raw 16-bit stereo; a test plays something, waits for the file to grow and then
 * examines the samples. Heard ends the component, so it comes after all playing.
 */
#include "frame/SoundComponent.h"
#include "tests/frame/SmallUI.h"
#include <cstdlib>
#include <cstring>
#include <filesystem>

namespace
{
// The sounds go to a file instead of a loudspeaker.
struct Sound : testing::Test
{
    const std::string file = "heard.raw", driver = std::getenv("SDL_AUDIODRIVER");
    SmallUI game{CONTENT_DIR};
    std::optional<SoundComponent> sound;

    Sound()
    {
        // SDL reads these variables when audio starts, so they must be set before the component is
        // built. That is why the component is optional and made here.
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
        sound.emplace([](SoundType type) {
            return type == SoundType::click_goods ? "click_goods" : type == SoundType::bgm_home ? "bgm_home" : "bgm_daily";
        });
    }
    ~Sound() override
    {
        setenv("SDL_AUDIODRIVER", driver.c_str(), 1);
        std::filesystem::remove(file);
    }

    void Listen(double seconds) const
    {
        // One second takes 44100 * 2 * 2 = 176400 bytes, so 0.15 seconds take 26460. The loop
        // gives up if the file stops growing.
        const auto end = std::filesystem::file_size(file) + std::uintmax_t(seconds * 44100 * 2 * sizeof(short));
        for(int i = 0; i < 10000 && std::filesystem::file_size(file) < end; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    std::vector<short> Heard() // left and right in turn
    {
        // Closes the output first, so that the file is complete when it is read.
        sound.reset();
        Bytes bytes;
        EXPECT_TRUE(ReadFile(file, bytes));
        std::vector<short> samples(bytes.size() / sizeof(short));
        std::memcpy(samples.data(), bytes.data(), samples.size() * sizeof(short));
        return samples;
    }
};
}

TEST_F(Sound, ManyAtOnceAreLoudButNeverClip)
{
    for(int i = 0; i < 5; ++i)
        sound->PlaySound(SoundType::click_goods);
    Listen(0.15);
    int peak = 0;
    for(int sample : Heard())
        peak = std::max(peak, std::abs(sample));
    EXPECT_GT(peak, 30000);
    // 32767 is the largest sample, and a clipped sum would reach it.
    EXPECT_LT(peak, 32767);
}

TEST_F(Sound, TheSameRecordingIsNeverPlayedTwiceInARow)
{
    for(int i = 0; i < 4; ++i)
    {
        sound->PlaySound(SoundType::click_goods);
        Listen(0.2);
    }
    const auto samples = Heard();
    std::vector<std::vector<short>> takes;
    constexpr std::size_t length = 4000; // of the beginning that is compared
    // A take begins at the first sample that is not 0. The search then skips 12000 samples, fewer
    // than the 17640 of 0.2 seconds, so it does not jump over the next take.
    for(std::size_t at = 0; at + length < samples.size(); ++at)
        if(samples[at] != 0)
        {
            takes.emplace_back(&samples[at], &samples[at + length]);
            at += 3 * length; // to the pause behind it
        }
    EXPECT_EQ(takes.size(), 4u);
    EXPECT_EQ(std::adjacent_find(takes.begin(), takes.end()), takes.end());
}

TEST_F(Sound, ASongGoesOnWhereItWasLeft)
{
    std::vector<std::uintmax_t> begins;
    for(const SoundType song : {SoundType::bgm_home, SoundType::bgm_daily, SoundType::bgm_home})
    {
        // The place where the song begins, counted in samples so that it can index what Heard
        // returns.
        begins.push_back(std::filesystem::file_size(file) / sizeof(short));
        sound->PlayMusic(song);
        game.Pass(0.1);
        Listen(0.5);
        sound->PauseMusic();
        Listen(0.1);
    }
    const auto samples = Heard();
    const auto opening = std::find_if(samples.begin() + long(begins[0]), samples.end(), [](short sample) { return sample != 0; });
    // The search below reads the opening up to sample 20000.
    ASSERT_GT(samples.end() - opening, 20000);
    // Songs that go on fade in, so a later part of the opening is looked for.
    EXPECT_EQ(std::search(samples.begin() + long(begins[2]), samples.end(), opening + 10000, opening + 20000), samples.end());
}
