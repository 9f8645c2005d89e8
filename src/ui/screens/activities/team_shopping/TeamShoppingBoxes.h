#pragma once
#include "engine/base/Task.h"
#include <vector>

// Claims boxes of the club treasure. A failure shows a toast.
Task<> ClaimTeamShoppingBoxes(std::vector<int> indexes);

// Shows the boxes that were paid and not shown yet, one after the other, and ends when the last chest window has closed.
Task<> ShowPaidTeamShoppingBoxes();
