/*
 * Checks how bundles are found, loaded, shared and released, using small files in a temporary
 * folder. The tests put a manager on that folder, and the text in a box tells the packaged file
 * from the downloaded one. In immediate mode the answer is there when the call returns; the test
 * with several waiting routines uses the default mode and must let frames pass.
 */
#include "engine/base/Log.h"
#include "frame/AssetBundleManager.h"
#include "frame/ResBundleEnum.h"
#include "tests/frame/SmallGame.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace
{
struct Word // something that a bundle may hold
{
    std::string text;
    // Counts the readings, so that a test can tell a kept object from one that was read again.
    static inline int read = 0;
    static std::shared_ptr<const Word> Read(const Bytes &bytes, const std::string &)
    {
        ++read;
        return std::make_shared<Word>(Word{std::string(bytes.begin(), bytes.end())});
    }
};

Bytes ToBytes(std::string_view text) { return Bytes(text.begin(), text.end()); }

struct Resources : testing::Test
{
    // The process number keeps test programs that run side by side out of each other's folder.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("resources" + std::to_string(getpid()));
    const std::filesystem::path downloads = folder / "HotFixRes";
    SmallGame game;

    Resources()
    {
        std::filesystem::create_directories(downloads);
        // The counter is static and would carry over from an earlier test.
        Word::read = 0;
    }
    ~Resources() override { std::filesystem::remove_all(folder); }

    static void Write(const std::filesystem::path &path, const Bytes &bytes) { WriteFile(path, bytes.data(), bytes.size()); }
    void Put(const std::string &file, const std::string &text) { Write(folder / file, Bundle::Pack({{"Box", ToBytes(text)}})); }
};
}

TEST_F(Resources, AreReadOnceAndLetGoWhenNobodyUsesThem)
{
    Put("prefabs.bundle", "packaged");
    AssetBundleManager resource(folder, Worker::Mode::Immediate);
    // Asking for a bundle does not load it; LoadResource does.
    EXPECT_FALSE(resource.GetBundle(ResBundleEnum::prefabs));
    auto box = resource.LoadResource<Word>(ResBundleEnum::prefabs, "Box");
    ASSERT_TRUE(box);
    EXPECT_EQ(box->text, "packaged");
    EXPECT_EQ(resource.LoadResource<Word>(ResBundleEnum::prefabs, "Box"), box);

    // A hundred seconds in steps of one. The object stays available because box still holds it.
    game.Pass(100, 1);
    EXPECT_EQ(resource.LoadResource<Word>(ResBundleEnum::prefabs, "Box"), box);
    EXPECT_EQ(Word::read, 1);
    box.reset();
    // Nobody holds the object now, so the same time lets the bundle go, and the next request reads
    // it again.
    game.Pass(100, 1);
    EXPECT_FALSE(resource.GetBundle(ResBundleEnum::prefabs));
    EXPECT_TRUE(resource.LoadResource<Word>(ResBundleEnum::prefabs, "Box"));
    EXPECT_EQ(Word::read, 2);

    Log::Watch log;
    EXPECT_FALSE(resource.LoadResource<Word>(ResBundleEnum::prefabs, "Crate"));
    EXPECT_NE(log.text.find("Resource not found prefabs/Crate"), std::string::npos);
}

TEST_F(Resources, DownloadsGoFirstUnlessDamaged)
{
    Put("uishop.bundle", "packaged");
    Put("HotFixRes/uishop.bundle", "downloaded");
    {
        AssetBundleManager resource(folder, Worker::Mode::Immediate);
        EXPECT_EQ(resource.LoadResource<Word>(ResBundleEnum::GuiShop, "Box")->text, "packaged");
    }
    {
        // A new manager, since one that has already loaded the bundle could answer from memory.
        AssetBundleManager resource(folder, Worker::Mode::Immediate);
        resource.SetHotUpdate(downloads);
        EXPECT_EQ(resource.LoadResource<Word>(ResBundleEnum::GuiShop, "Box")->text, "downloaded");
    }
    // This is no readable bundle, so the packaged one must step in although a download exists.
    Write(downloads / "uishop.bundle", ToBytes("half of a download"));
    AssetBundleManager resource(folder, Worker::Mode::Immediate);
    resource.SetHotUpdate(downloads);
    EXPECT_EQ(resource.LoadResource<Word>(ResBundleEnum::GuiShop, "Box")->text, "packaged");
}

TEST_F(Resources, KnowWhatCanBeLoaded)
{
    Put("uishop.bundle", "packaged");
    Put("HotFixRes/uiteam.bundle", "downloaded");
    AssetBundleManager resource(folder);
    resource.SetHotUpdate(downloads);
    EXPECT_TRUE(resource.HasBundle(ResBundleEnum::GuiShop));
    EXPECT_TRUE(resource.HasBundle(ResBundleEnum::GuiTeam));
    EXPECT_FALSE(resource.HasBundle(ResBundleEnum::GuiInstance));
}

// The routine keeps both pointers while it waits, so their targets must outlive it.
static Task<> Ask(AssetBundleManager *resource, std::vector<std::string> *answers)
{
    const auto bundle = co_await resource->LoadABAsync("uishop");
    answers->push_back(bundle ? "shop" : "nothing");
}

// Several routines wait for one bundle, and the first is cancelled before it arrives. A missing bundle must end the waiting as well.
TEST_F(Resources, AnswerEverybodyWhoWaits)
{
    AssetBundleManager resource(folder);
    // The first round finds no file. It is written at the end of that round, so the second one
    // shows that a failure is not remembered.
    for(const char *expected : {"nothing", "shop"})
    {
        std::vector<std::string> answers;
        Task<> first = Ask(&resource, &answers), second = Ask(&resource, &answers), third = Ask(&resource, &answers);
        first.Cancel();
        EXPECT_TRUE(answers.empty());
        // The sleep gives the loading real time, and the frame lets the routines go on. After 5000
        // rounds the loop gives up, and the check below fails.
        for(int i = 0; i < 5000 && !(second.Done() && third.Done()); ++i)
        {
            usleep(1000);
            game.Frame();
        }
        // Two answers, not three, because the cancelled routine stays silent.
        EXPECT_EQ(answers, std::vector<std::string>(2, expected));
        Put("uishop.bundle", "there now");
    }
}
