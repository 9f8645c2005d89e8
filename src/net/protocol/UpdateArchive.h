#pragma once
#include <map>
#include <string>

// Reads the tables and levels of an update archive (tar.gz), by names such as "LevelInfo" or "12". Throws with the reason if it contains
// anything but small plain files with plain names; then nothing of the archive is used.
std::map<std::string, std::string> ReadUpdateArchive(const std::string &bytes);

std::string WriteUpdateArchive(const std::map<std::string, std::string> &files); // an archive that ReadUpdateArchive accepts

// Whether the name denotes one file in one folder on every operating system.
bool IsPlainFileName(const std::string &name);
