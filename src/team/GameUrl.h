#pragma once

// The addresses of the club, lives, ranking and treasure requests, below the game server's root.
namespace GameUrl
{
inline constexpr const char *MyTeam = "/club/detail";
inline constexpr const char *Recommend = "/club/rcmd";
inline constexpr const char *Create = "/club/new";
inline constexpr const char *Search = "/club/qry";
inline constexpr const char *Chat = Search; // the server has one address for both
inline constexpr const char *Join = "/club/join";
inline constexpr const char *Leave = Join; // with club id 0
inline constexpr const char *Modify = "/club/mod";
inline constexpr const char *Transfer = Modify; // with a leader id
inline constexpr const char *Expel = "/club/evict";

inline constexpr const char *Ask = "/live/ask";
inline constexpr const char *Help = "/live/help";
inline constexpr const char *Box = "/live/get";
inline constexpr const char *Bank = "/live/bank";
inline constexpr const char *Use = "/live/use";

inline constexpr const char *LocalRank = "/rank/local";
inline constexpr const char *PlayerRank = "/rank/player";
inline constexpr const char *TeamRank = "/rank/club";
inline constexpr const char *SeasonRank = "/rank/season";
inline constexpr const char *SeasonsRank = "/rank/seasons";

inline constexpr const char *Treasure = "/event/treasure";
inline constexpr const char *TreasureReward = "/event/treasure/reward";
}
