#pragma once

// Settings of a published game.
namespace GameConfig
{
// The public game server and the server that tells the time. While both are empty, the game starts a server of its own.
inline constexpr const char *NetUrl = "", *TimeUrl = "";

// Desktop players. The device id opens an account, so while it is empty each player gets a random one.
inline constexpr const char *EditorPlayerId = "", *DefaultRegion = "US", *DefaultLanguage = "en";
}
