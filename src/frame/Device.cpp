/*
 * Derives a short device id: the first eight characters, in capitals.
 */
#include "frame/Device.h"
#include "frame/CultureUtils.h"

std::string Device::GetShownId() const { return CultureUtils::ToUpper(GetDeviceId().substr(0, 8)); }
