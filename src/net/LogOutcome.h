#pragma once
#include "engine/base/Log.h"

// Logs how a request ended, such as "OnJoinSuccess".
inline void LogOutcome(std::string_view step, bool succeeded) { Log::Info("{0}{1}", step, succeeded ? "Success" : "Failed"); }
