#include "frame/Device.h"
#include <algorithm>
#include <cctype>

std::string Device::GetShownId() const
{
    std::string id = GetDeviceId().substr(0, 8);
    std::ranges::transform(id, id.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    return id;
}
