#pragma once
#include <string>

// A sound or a piece of music. The id is its SoundType.
struct SoundInfo
{
    int id = 0;
    std::string filePath;
    bool isMusic = false;

    static void Columns(auto &&column)
    {
        column("id", &SoundInfo::id);
        column("filePath", &SoundInfo::filePath);
        column("isMusic", &SoundInfo::isMusic);
    }
};
