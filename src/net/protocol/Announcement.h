#pragma once
#include <string_view>

// The members of a pushed announcement that carry a gift, in display order. The others are "title" and "content".
inline constexpr std::string_view announcedGifts[] = {"coins",    "hearts",  "heart_time", "magnet", "magnet_time",
                                                      "onemore1", "refresh", "undo",       "hint",   "onemore2"};
