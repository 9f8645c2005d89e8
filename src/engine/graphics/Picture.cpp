/*
 * Packs and unpacks pictures, shrinks them and writes them as PNG. Pack puts width and height,
 * four bytes each, before the zstd data; Unpack replaces the picture only when the data yields as
 * many bytes as that size needs. WithSmaller builds its chain by halving the last picture again
 * and again.
 */
#include "engine/graphics/Picture.h"
#include <algorithm>
#include <cstring>
#include <png.h>
#include <zstd.h>

static constexpr std::uint32_t largest = 1 << 14; // pixels a side

std::vector<std::uint8_t> Picture::Pack() const
{
    const std::uint32_t size[] = {std::uint32_t(width), std::uint32_t(height)};
    std::vector<std::uint8_t> packed(sizeof size + ZSTD_compressBound(pixels.size()));
    std::memcpy(packed.data(), size, sizeof size);
    packed.resize(sizeof size + ZSTD_compress(packed.data() + sizeof size, packed.size() - sizeof size, pixels.data(), pixels.size(), 9));
    return packed;
}

bool Picture::Unpack(const std::vector<std::uint8_t> &packed)
{
    std::uint32_t size[2];
    if(packed.size() < sizeof size)
        return false;
    std::memcpy(size, packed.data(), sizeof size);
    // Must come before the allocation, which these numbers determine: at most 16384 x 16384 x 4
    // bytes.
    if(size[0] > largest || size[1] > largest)
        return false;
    Picture fresh(size[0], size[1]);
    const std::size_t got =
        ZSTD_decompress(fresh.pixels.data(), fresh.pixels.size(), packed.data() + sizeof size, packed.size() - sizeof size);
    if(got != fresh.pixels.size()) // error codes are larger than any size
        return false;
    *this = std::move(fresh);
    return true;
}

static Picture Half(const Picture &whole)
{
    Picture half(std::max(1, whole.width / 2), std::max(1, whole.height / 2));
    // Byte offsets of the neighbours. Where a side is one pixel, the offset is 0 and the pixel
    // counts twice, so nothing beyond the edge is read. An odd side loses its last pixels: 5
    // becomes 2.
    const std::size_t right = whole.width > 1 ? 4 : 0, below = whole.height > 1 ? std::size_t(whole.width) * 4 : 0;
    for(int y = 0; y < half.height; ++y)
    {
        const std::uint8_t *from = whole.At(0, y * 2);
        std::uint8_t *to = half.At(0, y);
        for(int x = 0; x < half.width; ++x, from += 2 * right, to += 4)
            for(std::size_t k = 0; k < 4; ++k)
                to[k] = std::uint8_t((from[k] + from[k + right] + from[k + below] + from[k + right + below] + 2) / 4);
    }
    return half;
}

std::vector<Picture> Picture::WithSmaller(Picture picture, int copies)
{
    std::vector<Picture> all;
    all.push_back(std::move(picture));
    while(copies-- > 0 && (all.back().width > 1 || all.back().height > 1))
        all.push_back(Half(all.back()));
    return all;
}

void Picture::SavePng(const std::string &path) const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    std::vector<std::uint8_t> plain = pixels;
    // PNG wants colours that are not premultiplied: 64 at alpha 128 becomes (16320 + 64) / 128 =
    // 128. Alpha 0 would divide by zero.
    for(std::size_t i = 0; i < plain.size(); i += 4)
        if(const int a = plain[i + 3]; a > 0 && a < 255)
            for(int k = 0; k < 3; ++k)
                plain[i + k] = std::uint8_t(std::min(255, (plain[i + k] * 255 + a / 2) / a));
    png_image_write_to_file(&image, path.c_str(), 0, plain.data(), 0, nullptr);
}
