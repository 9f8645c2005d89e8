/*
 * Turns level events into the player's progress and a history of give-ups per win. Give-ups are
 * counted until a win moves the count into LevelFailedTimesList, from which the victory rate is
 * worked out. The state of the last level is kept in a setting of its own, so that SettleLastLevel
 * can find a level that was never finished. SubscribeEvents has to run before that, or the give-up
 * it fires does not reach this object.
 */
#include "data/player/LevelData.h"
#include "data/player/Countdown.h"
#include "frame/EffectConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "net/NetManager.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/device/PlatformUtilityManager.h"
#include <algorithm>
#include <numeric>

static constexpr int window = 20; // the victory rate covers this many wins

void LevelData::SubscribeEvents()
{
    EventComponent &events = GameEntry::Event();
    events.Subscribe(*this, &LevelData::OnLevelStart);
    events.Subscribe<LevelCompleteEventArg>(*this, &LevelData::OnLevelComplete);
    events.Subscribe<LevelGiveUpEventArg>(*this, &LevelData::OnLevelFailed);
}

void LevelData::SaveToLocal() const { SaveJson(PlayerSettingEnum::LevelData, *this); }

void LevelData::ClampValues()
{
    ClampTo(levelIndex, 1, MaxStoredCount);
    // The stored value is overridden, as is the stored window below.
    showingLevelIndex = levelIndex;
    ClampCount(totalGameCnt, failedTimesSinceLastLvl, failedTimesSinceLastLvlOrAdapt);
    // A negative entry could bring the divisor in GetLastTwentyLvlVictoryRate to zero.
    for(int &giveUps : LevelFailedTimesList)
        ClampCount(giveUps);
    UpdateWindow();
}

void LevelData::OnLevelStart(const LevelStartEventArg &level)
{
    AddTotalPlayCnt(1);
    // Other modes add to the total but leave playedLevel and the stored state alone.
    if(level.GameMode != GameMode::normal)
        return;
    playedLevel = levelIndex;
    SetLastGameState(LastGameState::InLevel);
}

void LevelData::OnLevelComplete()
{
    SetLastGameState(LastGameState::Won);
    // Must come before the counter is reset, as this is the number of give-ups that the win took.
    LevelFailedTimesList.push_back(failedTimesSinceLastLvl);
    UpdateWindow();
    failedTimesSinceLastLvl = failedTimesSinceLastLvlOrAdapt = 0;
    diffAdaptId.clear();
    // 0 means that no start of a normal level was noted, and the win still advances. If level 12
    // was started and levelIndex is now 30, it stays 30.
    if(const int played = std::exchange(playedLevel, 0); played == 0 || played == levelIndex)
        ToNextLevel();
    CheckVictoryRate();
}

void LevelData::UpdateWindow()
{
    const int wins = int(LevelFailedTimesList.size());
    // 25 wins give the window 5 to 24, both included; 10 wins give -1 to 9.
    WindowLeftIndex = std::max(wins - window, -1);
    WindowRightIndex = wins - 1;
}

void LevelData::OnLevelFailed()
{
    SetLastGameState(LastGameState::None);
    ++failedTimesSinceLastLvl;
    ++failedTimesSinceLastLvlOrAdapt;
    SaveToLocal();
    // A give-up enters the list only with the next win, so it does not lower the rate yet.
    CheckVictoryRate();
}

void LevelData::SetLastGameState(LastGameState state)
{
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::LastGameState, int(state));
}

bool LevelData::SettleLastLevel()
{
    const auto state = LastGameState(GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::LastGameState));
    if(state == LastGameState::InLevel)
        GameEntry::Event().Fire(LevelGiveUpEventArg{});
    SetLastGameState(LastGameState::None);
    // Uses the state read before it was cleared, so a win is reported by one call only.
    return state == LastGameState::Won;
}

// If the server knew a level that the save does not, the next login would restore the server's older copy of the wallet.
static Task<> UploadLevelOnceSaved()
{
    co_await GameEntry::PlayerSettingComponent().WaitUntilSaved();
    GameEntry::NetManager().AsyncUploadPlayerLevel();
}

void LevelData::SetLevelIndex(int index)
{
    levelIndex = showingLevelIndex = std::clamp(index, 1, MaxStoredCount);
    // Requested before the upload task starts, so that its wait covers this level.
    SaveToLocal();
    PlatformUtilityManager::NativeSaveOperate("LevelIndex", float(levelIndex));
    GameEntry::Run(UploadLevelOnceSaved());
}

void LevelData::ToNextLevel()
{
    SetLevelIndex(levelIndex + 1);
    // Reads levelIndex after the step, so the new level is reported.
    AnalysisHelper::ChangeUserProperties(1, "level", levelIndex);
    GameEntry::Event().Fire(ADGroupCheckEventArg{});
}

void LevelData::SetFirstEnterPlay(bool b)
{
    firstTimeEnterGame = b;
    SaveToLocal();
}

bool LevelData::HasEntered(int index) const
{
    return std::find(LevelIndexPlayed.begin(), LevelIndexPlayed.end(), index) != LevelIndexPlayed.end();
}

void LevelData::EnterLevel(int index)
{
    if(HasEntered(index))
        return;
    LevelIndexPlayed.push_back(index);
    SaveToLocal();
}

void LevelData::ResetPlayedLevelRecord()
{
    LevelIndexPlayed.clear();
    SaveToLocal();
}

void LevelData::AddTotalPlayCnt(int cnt)
{
    totalGameCnt = AddUp(totalGameCnt, cnt);
    SaveToLocal();
}

void LevelData::SetDisposableLevelRewardID(int id)
{
    disposableLevelrewardID = id;
    SaveToLocal();
}

float LevelData::GetLastTwentyLvlVictoryRate() const
{
    // The configured rate replaces the real one, even before twenty wins.
    if(EffectConfig::VictoryRateSwitch.Value() == 1)
        return float(EffectConfig::VictoryRate.Value());
    if(std::ssize(LevelFailedTimesList) < window)
        return -1;
    const int givenUp = std::accumulate(LevelFailedTimesList.end() - window, LevelFailedTimesList.end(), 0);
    // Tries are the wins plus the give-ups before them: with 5 give-ups, 100 * 20 / 25 = 80.
    return 100.f * window / (window + givenUp);
}

void LevelData::CheckVictoryRate()
{
    // Compared in whole percent: 7 give-ups give 74.07, kept as 74. An unchanged rate is neither
    // saved nor reported.
    const int rate = int(GetLastTwentyLvlVictoryRate());
    if(rate == LastTwentyLevelVictoryRate)
        return;
    LastTwentyLevelVictoryRate = rate;
    SaveToLocal();
    AnalysisHelper::ChangeUserProperties(1, "victory_rate", rate);
}
