/*
 * Writes a debug log line for a new day and changes no state.
 */
#include "platform/store/PlayerDataManager.h"
#include "engine/base/Log.h"

void PlayerDataManager::OnCrossDay() const { Log::Debug("oncross day"); }
