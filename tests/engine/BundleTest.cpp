/*
 * Checks that packed bundles and pictures come back unchanged, and that damaged ones are refused
 * instead of giving wrong content. Bundles are read from memory or from a file, and a refusal is a
 * null result with the name in the log. Pictures report it through the result of Unpack.
 */
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/Picture.h"
#include "tests/support/TemporaryFolder.h"
#include <filesystem>
#include <gtest/gtest.h>

TEST(Bundle, ComesBackWholeAndIsRefusedWhenDamaged)
{
    const std::map<std::string, Bytes> files = {{"背景-3", Bytes(100000, 7)}, {"folder/empty", {}}, {"small", {1, 2, 3}}};
    const Bytes container = Bundle::Pack(files);
    const auto bundle = Bundle::Read(container, "good");
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Files().size(), files.size());
    for(const auto &[name, bytes] : files)
        EXPECT_EQ(*bundle->Find(name), bytes) << name;
    EXPECT_FALSE(bundle->Find("missing"));

    Log::Watch log;
    Bytes cut = container, plain = container;
    // Damages the container in separate ways: half of it missing, a changed first byte, no bytes
    // at all, and a file that does not exist.
    cut.resize(cut.size() / 2);
    plain[0] = ~plain[0];
    EXPECT_FALSE(Bundle::Read(cut, "cut.bundle"));
    EXPECT_FALSE(Bundle::Read(plain, "plain.bundle"));
    EXPECT_FALSE(Bundle::Read({}, "empty.bundle"));
    EXPECT_FALSE(Bundle::Load("/nowhere/missing.bundle"));
    for(const char *name : {"cut.bundle", "plain.bundle", "empty.bundle", "missing.bundle"})
        EXPECT_NE(log.text.find(name), std::string::npos) << name;
}

TEST(Bundle, IsNamedWhenItsFileIsShortenedWhileItIsOpen)
{
    const TemporaryFolder folder;
    const std::string path = folder / "shelves.bundle";
    const Bytes content(30000, 7), container = Bundle::Pack({{"first", {1, 2, 3}}, {"last", content}});
    ASSERT_TRUE(WriteFile(path, container.data(), container.size()));
    const auto bundle = Bundle::Load(path);
    ASSERT_TRUE(bundle);
    EXPECT_EQ(*bundle->Find("first"), (Bytes{1, 2, 3}));
    EXPECT_EQ(*bundle->Find("last"), content);

    const Log::Watch log;
    // The same entry was found whole a moment ago, so Find has to go back to the file and notice
    // that it now ends after 40 bytes. The log must name both the bundle and the entry.
    std::filesystem::resize_file(path, 40);
    EXPECT_FALSE(bundle->Find("last"));
    EXPECT_NE(log.text.find("shelves.bundle: last is damaged"), std::string::npos) << log.text;
}

TEST(Bundle, NeverYieldsChangedContentAfterAFlippedBit)
{
    Bytes noise(600); // incompressible, so only a checksum can notice a change
    for(std::size_t i = 0; i < noise.size(); ++i)
        noise[i] = std::uint8_t((i * i * i * 2654435761u) >> 13);
    const std::map<std::string, Bytes> files = {{"noise", noise}, {"quiet", {1}}};
    const Bytes container = Bundle::Pack(files);
    const Log::Watch log;
    for(std::size_t i = 0; i < container.size(); ++i)
    {
        Bytes damaged = container;
        // Flips one bit in each byte in turn, starting from a fresh copy every time.
        damaged[i] ^= 4;
        const auto bundle = Bundle::Read(damaged, "damaged");
        // Refusing the bundle is fine, and so is a flip that does no harm. What must not happen is
        // a bundle that opens with other content.
        EXPECT_TRUE(!bundle || bundle->Files() == files) << "byte " << i;
    }
}

TEST(Picture, ComesBackWholeAndIsRefusedWhenDamaged)
{
    Picture picture(300, 200);
    for(std::size_t i = 0; i < picture.pixels.size(); ++i)
        picture.pixels[i] = std::uint8_t(i * i / 7);
    const std::vector<std::uint8_t> packed = picture.Pack();
    Picture back;
    ASSERT_TRUE(back.Unpack(packed));
    EXPECT_EQ(back.width, 300);
    EXPECT_EQ(back.height, 200);
    EXPECT_EQ(back.pixels, picture.pixels);

    std::vector<std::uint8_t> cut = packed, huge = packed;
    cut.resize(cut.size() / 2);
    huge[3] = 0xff;
    EXPECT_FALSE(back.Unpack(cut));
    EXPECT_FALSE(back.Unpack(huge));
    EXPECT_FALSE(back.Unpack({}));
    // A refused Unpack leaves the picture as it was, so the pixels of the last good one are still
    // there.
    EXPECT_EQ(back.pixels, picture.pixels);
}
