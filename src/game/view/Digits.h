#pragma once
#include <string>

namespace scene
{
class Models;
class Node;
}

// A number of up to two digits on a display of the scene; its digits are pictures whose names begin with the prefix.
void RefreshMyFont(const scene::Models &models, scene::Node &font, int number, const std::string &prefix = "数字-");
