#pragma once

// English names for the Chinese text keys and analytics values that several files use. The values are file formats and must not change.

namespace TextKey
{
inline constexpr const char *NetworkError = "网络错误提示";
inline constexpr const char *ActionFailed = "使用失败提示";
inline constexpr const char *NotEnoughCoins = "金币数不够";
}

// The activity buttons of the home screen, as analytics know them.
namespace AdArea
{
inline constexpr const char *PiggyBank = "广告区小猪存钱罐";
inline constexpr const char *BattlePass = "广告区通行证";
inline constexpr const char *EndlessTreasure = "广告区无尽宝藏";
inline constexpr const char *WatchAds = "广告区看视频得金币";
}

// Values of "open_position" in the event "open_inpur".
namespace OpenPosition
{
inline constexpr const char *TreasureChain = "无尽宝藏";
}
