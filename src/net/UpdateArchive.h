#pragma once
#include <map>
#include <string>

// The tables and levels of an update archive (tar.gz) by their names, such as "LevelInfo" or "12". Throws, with the reason, when anything
// in it is more than a plain small file with a plain name: nothing of such an archive is used.
std::map<std::string, std::string> ReadUpdateArchive(const std::string &bytes);

// A name that stands for one file in one folder, whatever the system makes of it.
bool IsPlainFileName(const std::string &name);
