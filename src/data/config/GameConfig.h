#pragma once

// Constants that no table overrides. Times are in seconds.
namespace GameConfig
{
// A new player
inline constexpr int DefaultLevelIndex = 1;
inline constexpr bool FirstEnterPlay = true; // the very first start opens level 1 instead of the home screen
inline constexpr int GoldCnt = 100;
inline constexpr int TipPropCnt = 3, RevertPropCnt = 3, RefreshPropCnt = 3, AddOneTilePropCnt = 3, PreAddOneTilePropCnt = 3,
                     StopTimePropCnt = 3;

// Lives
inline constexpr int HpMax = 5;
inline constexpr int HpRecoverTime = 900; // per life
inline constexpr int RefillHpGoldCost = 100;

// Unlock levels
inline constexpr int ReviewOpenLevelIndex = 8;
inline constexpr int TeamOpenLevel = 20;
inline constexpr int WinStreakOpenLevel = 25;
inline constexpr int ReturnOpenLevelIndex = 16; // from this level, a long absence marks a returning player
inline constexpr int ReturnIntervalSeconds = 1209600;

// Club
inline constexpr int MaxTeamMembersNumber = 50;
inline constexpr int TeamAskCountDownSeconds = 14400;

// Rewards
inline constexpr int GoldRewardPerLevel = 0;
inline constexpr int FreeWelfareCoinCount = 10, ADWelfareCoinCount = 40;
inline constexpr int StarChestLoopStartID = 100, LevelChestLoopStartID = 100;

// Season pass defaults for a missing table row
inline constexpr int BattlePassValue[] = {1, 2, 3}; // progress per won level, by difficulty
inline constexpr int VipHpMax = 8, AddCoinPerLevel = 50, MaxVaultCoins = 3000, VaultProgressPerLevel = 15;

// Offers
inline constexpr long long NewPlayerBundleCoinPopCD = 21600;
inline constexpr int LimitGiftsActivityTipCD = 1800, LimitAfterBuyLimitGiftsSeconds = 7200;
inline constexpr int LimitRefreshWaitingTime = 1800, LimitRefreshBeforeEnd = 86400;
// Not read: the table GameConfigInfo sets how long the new player's bundle lasts, and the calendar opens the bundle without ads.
inline constexpr int NewPlayerBundleLastTime = 172800;
inline constexpr int NoAdBundleFirstStageWaitTime = 259200, NoAdBundleFirstStageLastTime = 172800;
inline constexpr int NoAdBundleSecondStageWaitTime = 432000, NoAdBundleSecondStageLastTime = 172800;
inline constexpr int NoAdBundleThirdStageWaitTime = 604800, NoAdBundleThirdStageLastTime = 259200;
inline constexpr int InitStateOfLimitGifts = 0;
inline constexpr bool IsLimitGiftTest = false;
inline constexpr int TestLimitGiftID = 48;

// Reward flights and icon animations
inline constexpr float GoldFlyTime0 = 0.35f, GoldWaitTime = 0.35f, GoldFlyTime1 = 0.45f;
inline constexpr float ItemScaleTime = 0.7f, ItemFlyTime = 0.8f, CollectItemScaleTime = 0.6f, CollectItemFlyTime = 0.6f;
inline constexpr float IconAniWaitTime = 5, IconAniBetweenTime = 1, IconAniPlayBetweenTime = 10;

// The publisher's addresses
inline constexpr const char *PrivacyPage = "https://lumora.example/privacy";
inline constexpr const char *StorePage = "https://lumora.example/store?id=com.quorvel.lumora";
inline constexpr const char *SocialPage = "https://lumora.example/social";
inline constexpr const char *FeedbackAddress = "support@lumora.example";

// Regions where offers are unlocked by ads instead of money
inline constexpr const char *ADRegion[] = {"RU"};
}
