#pragma once
#include "frame/ActivityType.h"
#include "frame/GameTypes.h"
#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

enum class ResBundleEnum : int;

// The events that several parts of the game send or receive through EventComponent. An activity declares its own beside its class.
// clang-format off

// ---- the app ----

struct ReFocusEventArg {};                          // focus gained or lost; also fired once after the records are loaded
struct LangChangeEventArg {};
struct ChangeSceneStartAniEndEventArg {};           // the curtain is closed
struct ChangeSceneEndEventArg {};                   // the curtain has opened on the new scene
struct ActivityCrossDayEventArg {};                 // a new game day
struct GameConfigDataReplaceEventArg {};            // the tunables were reloaded from another table variant
struct HotfixSingleResCompleteEventArg { ResBundleEnum ResType = {}; };      // downloaded
struct ADGroupCheckEventArg {};                     // a new level or a purchase may change the player's ad group

// ---- levels ----

struct LevelStartEventArg { ::GameMode GameMode = ::GameMode::normal; bool CostHp = false; };   // CostHp: a life was taken
struct LevelCompleteEventArg { GameWinData gameWinData; ::GameMode GameMode = ::GameMode::normal; };
struct LevelGiveUpEventArg { ::GameMode GameMode = ::GameMode::normal; };                       // given up, lost, or left unfinished
// Fired right before the two above, for a main level that was not abandoned by quitting the game.
struct LevelHelpEventArg
{
    int props = 0;                                  // hints, undos, shuffles and the extra slot
    bool revived = false;                           // after a full tray
};
struct DungeonLevelCompleteEventArg { bool AddHp = false; };                                    // AddHp: the life comes back
struct DailyLevelCompleteEventArg {};

// ---- what the player owns ----

struct UIInfoUpdatedEventArg { std::string UpdateReason; };     // a record or an activity changed; empty: a plain refresh
struct GoldUpdateEventArg {};
struct TimeUpdateEventArg {};                       // lives or timed rewards
struct UpdateGainCountdownEventArg {};              // each second while a timed prop runs, and when props were bought
struct UpdateGainSelectEventArg { PropType purchasePropType = PropType::Tip; };                 // bought: the pre-level screen selects it
struct InGameNoGoldEventArg {};                     // the player lacks coins for something
struct UpdatePlayerNameEventArg {};
struct NoticeNRewardGetRewardEventArg {};           // the player claimed the notice's gift
struct MainUIBGEventArg {};                         // the home background changed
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
struct InterstitialAdHiddenEventArg {};             // closed by the player; what the ad interrupted goes on afterwards
struct LittlePigRewardAdSuccessEventArg {};         // these three: the number of ads watched changed
struct EndlessTreasureRewardAdSuccessEventArg {};
struct NewTreasureRewardAdSuccessEventArg {};
struct DailyNoAdSuccessEventArg {};                 // the daily challenge is free of ads from now on

// ---- activities ----

struct ActivityStartEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };           // Null: today's openings were computed
struct ActivityEndEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };
struct ActivityInitEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };
struct OpenActivityEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };
struct ManualFinishedActivityEndEventArg { ::ActivityType ActivityType = ::ActivityType::Null; };       // the player finished it manually
struct RaceUpdateRankEventArg {};
struct StreakRankUpdateRankEventArg {};
struct StreakRankLeaveCloseEventArg {};             // the lost level goes on
struct StreakRankSetPlayOnEventArg {};              // shop or free coins are open: "play on" works again

// ---- others: club, chat, social page ----

struct UpdateTeamEventArg {};                       // the chat confirmed that the player joined or left
struct UpdateTeamUIEventArg {};
struct UpdateChatEventArg { bool Slide = false; };  // Slide: to the newest row
struct UpdateBadgeSelectEventArg {};
struct DoneChatEventArg {};                         // the keyboard was closed with its own key
struct StopLatestCoroutineEventArg {};              // the chat answered
struct HandleShuShuPushEventArg { std::vector<std::tuple<std::int64_t, std::string, std::string>> ShuShuMessageTuple; };  // id, content, channel
struct FacebookLoginEventArg {};
struct FacebookLikeEventArg {};

// ---- reserved: nothing fires or receives these ----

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
