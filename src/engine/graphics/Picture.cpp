#include "engine/graphics/Picture.h"
#include <algorithm>
#include <png.h>

void Picture::SavePng(const std::string &path) const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGBA;
    std::vector<std::uint8_t> plain = pixels;
    for(std::size_t i = 0; i < plain.size(); i += 4)
        if(const int a = plain[i + 3]; a > 0 && a < 255)
            for(int k = 0; k < 3; ++k)
                plain[i + k] = std::uint8_t(std::min(255, (plain[i + k] * 255 + a / 2) / a));
    png_image_write_to_file(&image, path.c_str(), 0, plain.data(), 0, nullptr);
}
