#pragma once

// Settings of a published game.
namespace GameConfig
{
// Raise it with every release. Downloads that were made for another version are deleted, and activities can exclude versions.
inline constexpr const char *AppVersion = "1.0.0";

// The public game server and the server that tells the time. While both are empty, the game starts a server of its own.
inline constexpr const char *NetUrl = "", *TimeUrl = "";

// The file of the key that the game server shares with its games. While it is empty, the key lies in the player's folder, where the game's
// own server keeps it.
inline constexpr const char *NetKeyFile = "";

// Desktop players. The device id opens an account, so while it is empty each player gets a random one.
inline constexpr const char *EditorPlayerId = "", *DefaultRegion = "US", *DefaultLanguage = "en";
}
