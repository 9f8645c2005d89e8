#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

// A value stored on the device: its key and its default.
template <class T> struct PlayerSetting
{
    std::string_view key;
    std::conditional_t<std::is_same_v<T, std::string>, std::string_view, T> fallback = {};
};

// The settings that are used in several places. An activity declares its own in the same namespace, beside its class. The keys appear in
// saved games, so their spelling must not change. Do not reuse the retired keys Deacrations, DeacrationFinished, HomeUIDecorateGuide,
// DecorateGuide and DecorationAdUnlock.
// clang-format off
namespace PlayerSettingEnum
{
using Bool = PlayerSetting<bool>;
using Int = PlayerSetting<int>;
using Long = PlayerSetting<std::int64_t>;
using Text = PlayerSetting<std::string>;
inline constexpr std::string_view StringNew = "StringNew";      // marks a record that was never saved; not JSON
constexpr Text Record(std::string_view key) { return {key, StringNew}; }

// The app
inline constexpr Int  IsNewInstalled{"IsNewInstalled", 1};      // 0 after the first start
inline constexpr Int  ClientLaunchTimes{"ClientLaunchTimes"};
inline constexpr Bool IsMusicOn{"IsMusicOn", true};
inline constexpr Bool IsSoundOn{"IsSoundOn", true};
inline constexpr Bool IsVibrationOn{"IsVibrationOn", true};
inline constexpr Bool IsOutLineTipOn{"IsOutLineTipOn", true};
inline constexpr Int  ClientLanguage{"ClientLanguage", -1};     // a Language; -1: the device's
inline constexpr Bool ClientTestMode{"ClientTestMode"};

// The game clock
inline constexpr Int  TimeDay{"TimeDay", -1};                   // number of the last day seen
inline constexpr Long SystemOpenTime{"SystemOpenTime", -1};
inline constexpr Long SystemElapsedTime{"SystemElapsedTime", -1};
inline constexpr Text SystemBootId{"SystemBootId"};
inline constexpr Int  UserTimeZone{"UserTimeZone"};             // whole hours

// Login and test groups
inline constexpr Text PlayerInfoToken{"PlayerInfoToken", StringNew};        // never to be logged
inline constexpr Int  LevelType{"LevelType", -1};
inline constexpr Int  RewardType{"RewardType", -1};
inline constexpr Int  UnlockInfoType{"UnlockInfoType", -1};
inline constexpr Int  PlayerInfoADGroup{"PlayerInfoADGroup", 1};
inline constexpr Int  ADGroupId{"ADGroupId", 1};
inline constexpr Bool IsFacebookLogined{"IsFacebookLogined"};
inline constexpr Bool IsFacebookliked{"IsFacebookliked"};

// Records of the player, as JSON
inline constexpr Text PlayerHpData{"PlayerHpData", StringNew};
inline constexpr Text PlayerGameData{"PlayerGameData", StringNew};
inline constexpr Text CollectionData{"CollectionData", StringNew};
inline constexpr Text LevelData{"LevelData", StringNew};
inline constexpr Text InPurchaseData{"InPurchaseData", StringNew};
inline constexpr Text RewardGetData{"RewardGetData", StringNew};
inline constexpr Text AnalysisData{"AnalysisData", StringNew};
inline constexpr Text RegionData{"RegionData", StringNew};
inline constexpr Text AdData{"AdData", StringNew};
inline constexpr Text RewardAdData{"RewardAdData", StringNew};
inline constexpr Text ClassifyData{"ClassifyData", StringNew};
inline constexpr Text NoticeNRewardData{"NoticeNRewardData", StringNew};

// The calendar of activities
inline constexpr Text ActivityTimeInfos{"ActivityTimeInfos"};               // a list
inline constexpr Text ActivityLevelUnlockInfos{"ActivityLevelUnlockInfos"}; // a map

// One-time flags and counters
inline constexpr Bool ReviewTipPropted{"ReviewTipPropted"};
inline constexpr Bool RenameTipPrompted{"RenameTipPrompted"};
inline constexpr Bool TeamTipPrompted{"TeamTipPrompted"};
inline constexpr Bool RaceTipPropted{"RaceTipPropted"};
inline constexpr Bool ModeRaceTipPropted{"ModeRaceTipPropted"};
inline constexpr Bool IsWinStreakAniPlayed{"IsWinStreakAniPlayed"};
inline constexpr Bool AdWelfareCheckCloseFlag{"AdWelfareCheckCloseFlag"};
inline constexpr Bool HasShowInterstitialAd{"HasShowInterstitialAd"};
inline constexpr Bool IDFA{"IDFA"};
inline constexpr Int  WinStreakCount{"WinStreakCount"};         // in old saves; not used
inline constexpr Int  LastGameState{"LastGameState"};           // 1: left inside a level
inline constexpr Text TeamNameTemp{"TeamNameTemp", StringNew};
inline constexpr Bool isPropGuide[18] = {                       // the guide of prop 1 is the first
    {"isProp1Guide"}, {"isProp2Guide"}, {"isProp3Guide"}, {"isProp4Guide"}, {"isProp5Guide"}, {"isProp6Guide"},
    {"isProp7Guide"}, {"isProp8Guide"}, {"isProp9Guide"}, {"isProp10Guide"}, {"isProp11Guide"}, {"isProp12Guide"},
    {"isProp13Guide"}, {"isProp14Guide"}, {"isProp15Guide"}, {"isProp16Guide"}, {"isProp17Guide"}, {"isProp18Guide"}};
inline constexpr Bool isNewPlayerFreeRevived{"isNewPlayerFreeRevived", true};
inline constexpr Bool isNewPlayerFreeBombRevived{"isNewPlayerFreeBombRevived"};
inline constexpr Int  lastFestivalChangeBgModeId{"lastFestivalChangeBgModeId"};
inline constexpr Int  currentFestivalChangeBgModeCount{"currentFestivalChangeBgModeCount"};

// Timestamps, in seconds of the game clock
inline constexpr Long LastTeamAskTimeSpan{"LastTeamAskTimeSpan", -1};
inline constexpr Long LastRaceStartTime{"LastRaceStartTime", -1};
inline constexpr Long LastModeRaceStartTime{"LastModeRaceStartTime", -1};
inline constexpr Long LastLimitGiftPopUpTime{"LastLimitGiftPopUpTime", -1};
inline constexpr Long LastFestivalPopUpTime{"LastFestivalPopUpTime", -1};
inline constexpr Long LastADWelfarePopUpTime{"LastADWelfarePopUpTime", -1};
inline constexpr Int  LevelFailedResidentGiftId{"LevelFailedResidentGiftId", -1};
inline constexpr Long LevelFailedResidentGiftTime{"LevelFailedResidentGiftTime", -1};
inline constexpr Int  LevelFailedResidentGiftProgress{"LevelFailedResidentGiftProgress", -1};

// Milestones that have been reported
inline constexpr Int  S2SReportNum{"S2SReportNum", -1};
inline constexpr Bool isApplovin_cpe_20Fire{"isApplovin_cpe_20Fire"};
inline constexpr Bool isApplovin_cpe_30Fire{"isApplovin_cpe_30Fire"};
inline constexpr Bool isApplovin_cpe_40Fire{"isApplovin_cpe_40Fire"};
inline constexpr Bool isad_75per{"isad_75per"};
inline constexpr Bool isad_50per{"isad_50per"};
inline constexpr Bool isad_25per{"isad_25per"};
inline constexpr Bool ispasslv_75per{"ispasslv_75per"};
inline constexpr Bool ispasslv_50per{"ispasslv_50per"};
inline constexpr Bool ispasslv_25per{"ispasslv_25per"};
inline constexpr Bool isconsume_75per{"isconsume_75per"};
inline constexpr Bool isconsume_50per{"isconsume_50per"};
inline constexpr Bool isconsume_25per{"isconsume_25per"};
}
