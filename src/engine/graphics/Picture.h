#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Pixels in memory, rows from the top, four bytes each: red, green, blue, alpha; colours are premultiplied.
struct Picture
{
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    Picture() = default;
    Picture(int width, int height) : width(width), height(height), pixels(std::size_t(width) * height * 4) {}
    std::uint8_t *At(int x, int y) { return &pixels[(std::size_t(y) * width + x) * 4]; }
    const std::uint8_t *At(int x, int y) const { return &pixels[(std::size_t(y) * width + x) * 4]; }

    // Itself and its copies, each half as large as the one before: what a graphics card needs to draw it small.
    static std::vector<Picture> WithSmaller(Picture picture, int copies);

    // The form in which they lie in bundles: quick to unpack. False: damaged.
    std::vector<std::uint8_t> Pack() const;
    bool Unpack(const std::vector<std::uint8_t> &packed);

    void SavePng(const std::string &path) const; // to look at
};
