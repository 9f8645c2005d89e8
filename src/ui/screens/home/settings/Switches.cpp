/*
 * Ties toggle buttons to stored settings: a button first takes the current value, then hands each
 * later change to the setter of its setting.
 */
#include "ui/screens/home/settings/Switches.h"
#include "engine/gui/Button.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "platform/device/PlatformUtilityManager.h"

static void OnClickMusicBtn(bool on) { GameEntry::SoundComponent().SetMusicOn(on); }
static void OnClickSoundBtn(bool on) { GameEntry::SoundComponent().SetSoundOn(on); }
static void OnClickOutLineTipBtn(bool on) { GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::IsOutLineTipOn, on); }

static void OnClickVibrateBtn(bool on)
{
    // The setting comes first, so the trial vibration already follows the new value.
    PlatformUtilityManager::SetVibrator(on);
    PlatformUtilityManager::Vibrator(); // only has an effect if vibration is on
}

static void Bind(gui::Button &button, bool on, void (*set)(bool))
{
    // Set before the handler is attached, so the handler does not run for the initial value.
    button.SetSelected(on);
    // The handler keeps a reference to the button, which must therefore outlive it.
    button.Changed().Set([&button, set] { set(button.Selected()); });
}

void BindSwitches(gui::Button &musicBtn, gui::Button &soundBtn, gui::Button &vibrateBtn, gui::Button &outLineTipBtn)
{
    Bind(musicBtn, GameEntry::SoundComponent().IsMusicOn(), OnClickMusicBtn);
    Bind(soundBtn, GameEntry::SoundComponent().IsSoundOn(), OnClickSoundBtn);
    Bind(vibrateBtn, PlatformUtilityManager::IsVibrator(), OnClickVibrateBtn);
    Bind(outLineTipBtn, GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsOutLineTipOn), OnClickOutLineTipBtn);
}
