#include "frame/SoundComponent.h"
#include "tests/frame/SmallUI.h"
#include <cstdlib>
#include <cstring>
#include <filesystem>

// What the player hears, as samples of the left and the right side in turn: the sounds go to a file instead of a loudspeaker.
static std::vector<short> Hear(const std::function<void(SoundComponent &)> &play)
{
    const std::string file = "heard.raw", driver = std::getenv("SDL_AUDIODRIVER");
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    {
        const SmallUI game(CONTENT_DIR);
        SoundComponent sound{[](SoundType) { return "click_goods"; }};
        play(sound);
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
    }
    setenv("SDL_AUDIODRIVER", driver.c_str(), 1);
    Bytes bytes;
    EXPECT_TRUE(ReadFile(file, bytes));
    std::filesystem::remove(file);
    std::vector<short> samples(bytes.size() / sizeof(short));
    std::memcpy(samples.data(), bytes.data(), samples.size() * sizeof(short));
    return samples;
}

TEST(Sound, ManyAtOnceAreLoudButNeverClip)
{
    int peak = 0;
    for(int sample : Hear([](SoundComponent &sound) {
            for(int i = 0; i < 5; ++i)
                sound.PlaySound(SoundType::click_goods);
        }))
        peak = std::max(peak, std::abs(sample));
    EXPECT_GT(peak, 30000);
    EXPECT_LT(peak, 32767);
}

TEST(Sound, TheSameRecordingIsNeverPlayedTwiceInARow)
{
    const auto samples = Hear([](SoundComponent &sound) {
        for(int i = 0; i < 4; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(200)))
            sound.PlaySound(SoundType::click_goods);
    });
    std::vector<std::vector<short>> takes;
    const auto isHeard = [](int sample) { return sample != 0; };
    constexpr int length = 4000; // of the beginning that is compared
    for(auto at = samples.begin(); (at = std::find_if(at, samples.end(), isHeard)) + length < samples.end(); at += 3 * length)
        takes.emplace_back(at, at + length);
    EXPECT_EQ(takes.size(), 4u);
    EXPECT_EQ(std::adjacent_find(takes.begin(), takes.end()), takes.end());
}
