/*
 * Switches between a layout with one digit and one with two, then sets the digit textures. 37
 * shows 3 and 7; from 100 on, only the last two digits appear.
 */
#include "game/view/Digits.h"
#include "engine/scene/Models.h"
#include "engine/scene/Node.h"

void RefreshMyFont(const scene::Models &models, scene::Node &font, int number, const std::string &prefix)
{
    const auto show = [&](scene::Node &digit, int value) { digit.material.texture = models.FindTexture(prefix + std::to_string(value)); };
    scene::Node &units = *font.Find("units"), &tens = *font.Find("tens");
    units.SetActive(number < 10);
    tens.SetActive(number >= 10);
    if(number < 10)
        return show(*units.Find("units"), number);
    show(*tens.Find("tens"), number / 10 % 10);
    show(*tens.Find("units"), number % 10);
}
