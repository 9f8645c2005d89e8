#pragma once
#include <string>
#include <string_view>

namespace CultureUtils
{
// Reads a price as tables write it ("1,299.99"), whatever the device's locale. Logs and returns 0 if the text is not a number.
float ParsePrice(std::string_view text);
}
