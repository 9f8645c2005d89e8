#pragma once
#include "frame/ActivityType.h"
#include "frame/GameTypes.h"
#include "frame/ResBundleEnum.h"
#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

// Everything that parts of the game tell each other through EventComponent.
// clang-format off

// ---- the app ----

struct ReFocusEventArg {};                          // came to the front or left it; also once when the player's records are loaded
struct LangChangeEventArg {};
struct ChangeSceneStartAniEndEventArg {};           // the curtain is closed
struct ChangeSceneEndEventArg {};                   // the curtain has opened on the new scene
struct ActivityCrossDayEventArg {};                 // a new game day
struct GameConfigDataReplaceEventArg {};            // other tunables hold from now on
struct HotfixSingleResCompleteEventArg { ResBundleEnum ResType = ResBundleEnum::sounds; };      // downloaded
struct ADGroupCheckEventArg {};                     // a new level or a purchase: the player may belong to another group

// ---- levels ----

struct LevelStartEventArg { ::GameMode GameMode = ::GameMode::normal; bool CostHp = false; };   // CostHp: a life was taken
struct LevelCompleteEventArg { GameWinData gameWinData; ::GameMode GameMode = ::GameMode::normal; };
struct LevelGiveUpEventArg { ::GameMode GameMode = ::GameMode::normal; };                       // given up, lost, or left unfinished
struct DungeonLevelCompleteEventArg { bool AddHp = false; };                                    // AddHp: the life comes back
struct DailyLevelCompleteEventArg {};

// ---- what the player owns ----

struct UIInfoUpdatedEventArg { std::string UpdateReason; };     // a record or an activity changed; empty: a plain refresh
struct GoldUpdateEventArg {};
struct TimeUpdateEventArg {};                       // lives or timed rewards
struct UpdateGainCountdownEventArg {};              // each second while a timed prop runs, and when props were bought
struct UpdateGainSelectEventArg { PropType purchasePropType = PropType::Tip; };                 // bought: the pre-level screen selects it
struct InGameNoGoldEventArg {};                     // too few coins for something
struct UpdatePlayerNameEventArg {};
struct NoticeNRewardGetRewardEventArg {};           // taken from the notice
struct MainUIBGEventArg {};                         // another home background
struct MainUIGetModelEventArg {};                   // new goods in the collection

// ---- shop and ads ----

struct PurchaseEventArg
{
    int statusCode = 0;                             // 0 started, 1 its goods were granted
    int InPurchaseConfigID = 0, InPurchaseGoldCnt = 0;
    bool showTips = false;
    int trackEvent = 0;                             // 1 bought now, 0 restored
    std::string purchaseToken;
    std::vector<int> propsCountArray;
};
struct PurchaseSurRewardEventArg { int statusCode = 0, InPurchaseConfigID = 0, InPurchaseGoldCnt = 0; bool showTips = false; int trackEvent = 0; };
struct PurchaseFailEventArgs { int code = 0, goodId = 0; std::string msg; };
struct CloseGetRewardEventArg { int GiftIndex = 0; };           // a limited gift was bought, by this row of the shop
struct FestivalCloseGetRewardEventArg { int GiftIndex = 0; };
struct BreakIceCloseGetRewardEventArg { int GiftIndex = 0; };
struct EndlessTreasureInPurchaseSuccessEventArg {};
struct EndlessTreasureWatchAdSuccessEventArg {};
struct NewTreasureInPurchaseSuccessEventArg {};
struct LittlePigRewardAdSuccessEventArg {};         // these three: the number of ads watched changed
struct EndlessTreasureRewardAdSuccessEventArg {};
struct NewTreasureRewardAdSuccessEventArg {};
struct DailyNoAdSuccessEventArg {};                 // the daily challenge is free of ads from now on

// ---- activities ----

struct ActivityStartEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };           // Null: today's openings are known
struct ActivityEndEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };
struct ActivityInitEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };
struct OpenActivityEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };
struct ManualFinishedActivityEndEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };       // finished by the player's hand
struct RaceUpdateRankEventArg {};
struct StreakRankUpdateRankEventArg {};
struct StreakRankLeaveCloseEventArg {};             // the failed level goes on for coins
struct StreakRankSetPlayOnEventArg {};              // shop or free coins are open: "play on" works again
struct UpdateBattlePassUIEventArg {};
struct TreasureHuntingLevelCompleteEventArg {};
struct CrossRiverUIActionEventArg { int Stage = 0; };           // arrived: 1 own piece, 2 others, 3 those who are out, 4 level, 5 players
struct CrossRiverTimeoutRoundEventArg {};
struct CrossRiverGuideTipCloseEventArg {};

// ---- others: club, chat, social page ----

struct UpdateTeamEventArg {};                       // the player's own joining or leaving came back by chat
struct UpdateTeamUIEventArg {};
struct UpdateChatEventArg { bool Slide = false; };  // Slide: to the newest row
struct UpdateBadgeSelectEventArg {};
struct DoneChatEventArg {};                         // the keyboard was closed with its own key
struct StopLatestCoroutineEventArg {};              // the chat answered
struct HandleShuShuPushEventArg { std::vector<std::tuple<std::int64_t, std::string, std::string>> ShuShuMessageTuple; };  // id, content, channel
struct FacebookLoginEventArg {};
struct FacebookLikeEventArg {};

// ---- words that nobody fires yet ----

struct LevelGameEventArg { int levelId = 0; };
struct ChallengeGameEventArg {};
struct BackMainMenuEventArg { bool SelectLevel = false; };
struct GuildeClearSelectEventArg { std::vector<std::pair<int, int>> selects; };
struct GuildeClearEndEventArg { bool CanClear = false; };
struct PropChangeEventArg {};
struct DicInfoChangeEventArg {};
struct OnThemeChangeEventArg {};
struct MoneyUpdateEventArg {};
struct RedMarkUpdateEventArg {};
struct FreeAdUIInitDataEventArg {};
