#pragma once

// English names for the Chinese text keys and analytics values that several files use. The values are file formats and must not change.

namespace TextKey
{
inline constexpr const char *NetworkError = "网络错误提示";
inline constexpr const char *ActionFailed = "使用失败提示";
inline constexpr const char *NotEnoughCoins = "金币数不够";
inline constexpr const char *Play = "局前开始按钮";
inline constexpr const char *Restart = "确认重开按钮";
}

// The offers, as analytics know them.
namespace OfferName
{
inline constexpr const char *Boosters = "魔法增幅礼包";
inline constexpr const char *LimitedGift = "限时礼包";
inline constexpr const char *FestivalGift = "节日礼包";
inline constexpr const char *BreakIce = "破冰礼包";
inline constexpr const char *LostLevel = "失败常驻礼包"; // shown beside a lost level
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
