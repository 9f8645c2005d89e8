#include "frame/Device.h"

std::string Device::GetShownId() const { return GetDeviceId().substr(0, 8); }
