#pragma once
#include <map>
#include <string>

class Bundle;

// Reads the tables and levels of an update archive (tar.gz), by names such as "LevelInfo" or "12". Throws with the reason if it contains
// anything but small plain files with plain names; then nothing of the archive is used.
std::map<std::string, std::string> ReadUpdateArchive(const std::string &bytes);

std::string WriteUpdateArchive(const std::map<std::string, std::string> &files); // an archive that ReadUpdateArchive accepts

// Whether the game's code works with a newer copy of its bundle. It addresses the parts of a screen by number, so pictures, places and
// texts may change, but not the parts themselves. Models may be added, but not removed, and the formats must be those of this version.
bool HasSameParts(const Bundle &packaged, const Bundle &newer);

// Whether the name denotes one file in one folder on every operating system.
bool IsPlainFileName(const std::string &name);
