#pragma once
#include <string>

namespace scene
{
class Models;
class Node;
}

// Shows a number of up to two digits on a display in the scene. The names of the digit textures start with `prefix`.
void RefreshMyFont(const scene::Models &models, scene::Node &font, int number, const std::string &prefix = "数字-");
