/*
 * Turns the stored preferences into option values, supplying a fallback for a missing key and, for
 * many options, a limit on the range. The getters keep no copy, so a change in the prefs shows at
 * the next call, and they work without the window, except that music and sound count as off until
 * Instance is set. Toggles come from the one list SETTINGS_TOGGLES, which is expanded here for
 * registration, for the reset and for the getters. The functions that follow the device or its
 * language, and the reset, write to the same prefs. Controls are not touched here, so an open
 * window has to be loaded again to show what these functions stored.
 */
#include "game/ui/settings/settings_manager.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/platform/device.h"
#include "engine/platform/locale.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/pc_platform_input.h"
#include "game/input/player_input_manager.h"

// Both macros end in a comma because their output is placed straight before the next name in the
// list below.
#define CONTROL(name, ...) _##name,
#define HANDLER(name, key, whenNew, afterReset, handler, ...) handler,

// Toggles and their handlers enter through SETTINGS_TOGGLES, while the other controls and handlers
// have to be added by hand.
COMPONENT(SettingsManager, SETTINGS_TOGGLES(CONTROL) SETTINGS_TOGGLES(HANDLER) SettingsGO, _tab,
          tabs_buttons, tabs_objects, _main_language, inp_gamepadIconsType, inp_types,
          inp_typeScreens, vid_resolutions, vid_screenRatios, warningGo, inp_keyBindingScreen,
          controlMapper, controlMapperDefault, destr_scroll, def_settings, cursorSizeRow,
          inp_keyBindingButton, inp_stickButSettings, onlyOnPC, notOnPC, sfx_onChangeTab,
          _main_showMapAndPets, _inp_gamepadVibrIntens, _inp_toggleMinUI, _inp_showTips,
          _inp_cursorSize, _inp_cursorMod, _inp_stickSens, _inp_arrowsSize, _vid_brightness,
          _vid_fps, _vid_otherLight, _cam_speed, _sound_volSound, _sound_volMusic,
          _destr_equipQuality, _destr_equipPrice, destr_equipPriceValue, destr_changeIfEquip,
          destr_changeIfUnused, login_gpgs, login_CloudSync, login_autosaveCloud,
          login_autosaveLocal, login_autosaveGameServices, login_inAccount, login_noAccount,
          login_buttonChangeName, login_buttonChangeNameFinish, login_buttonSignUp,
          login_fieldNewNickname, login_onChangeNicknameWarning, txt_link_deleteAccount,
          txt_link_privacy, txt_link_eula, loadingWindow, img_loadingScreenBG, img_loadingArrow,
          color_loadingArrow_save, color_loadingArrow_load, txt_panelTitle_Left,
          txt_panelTitle_Right, txt_panelText_Left, txt_panelText_Right, txt_description,
          txt_btn_loadConfirm, sfx_onShowLoadingWindow, sfx_onConfirmLoading, sfx_onCancelLoading,
          Btn_Close, SelectTab, ResetAllSettings, WarningConfirm, WarningClose, ConfirmLoading,
          HideLoadingScreen, Inp_ButKeyBinding, Inp_CloseKeyBinding, Inp_StickPosSettings,
          Inp_ResetBindingButton, Main_OnChangeLang, Main_OnChangeShowMapAndPets, Inp_SetInputType,
          Inp_GamepadUI_min, Inp_ControlTips, Inp_GamepadVibrIntens, Inp_StickSensivity,
          Inp_ArrowsSize, Inp_GamepadIconsType, Inp_CursorSize, Inp_OnUpdateCursorMod,
          Vid_OnScreenRatioChanged, Vid_SetResolution, Vid_Brigtness, Vid_SetFPS, Vid_SetOtherLight,
          Cam_OnChangeSpeed, Sound_ChangeVolumeMusic, Sound_ChangeVolumeSound,
          Destr_DropdownEquipQuality, Destr_SliderEquipPrice, Destr_InputEquipPrice,
          Login_OnChangeGPGS, Login_OnChange_AutosaveLocal, Login_OnChange_AutosaveCloud,
          Login_OnChange_CloudSync, Login_OnChange_SaveGameServices, LoginButton_SignUp,
          LoginButton_ChangeNickname, LoginInputField_OnChangeNickname,
          LoginButton_ChangeNicknameFinish, LoginButton_ChangeNicknameCancel)

engine::Ref<SettingsManager> SettingsManager::Instance;

namespace {

// The prefs hold an index into this table, so reordering it would change the language of existing
// players. New languages belong at the end.
constexpr std::string_view languages[] = {"en", "ru", "uk", "pt-BR", "de"};  // as stored

// Just 1 counts as on: a stored 2 or -1 is off, even if the fallback is true.
bool flag(const char* key, bool fallback) { return FileBasedPrefs::GetInt(key, fallback) == 1; }

// Returns a stored choice, up to `last`.
template <class Choice>
Choice choice(const char* key, Choice last) {
  // A missing key gives 0, the first choice. With `last` at 3, a stored 7 becomes 3 and a stored
  // -1 becomes 0, so the cast cannot leave the range.
  return Choice(std::clamp(FileBasedPrefs::GetInt(key, 0), 0, int(last)));
}

}  // namespace

SettingsManager::SettingsManager() = default;

SettingsManager::~SettingsManager() = default;

bool SettingsManager::NeedVibration(bool UI) { return UI ? main_vibration_UI() : main_vibration(); }

// A volume of 0 counts as off, even with the toggle on.
bool SettingsManager::IsMusicEnabled() {
  return Instance && sound_toggleMusic() && sound_volMusic() > 0;
}

bool SettingsManager::IsSoundEnabled() {
  return Instance && sound_toggleSound() && sound_volSound() > 0;
}

bool SettingsManager::AutoLockOn() { return PlayerInputManager::autoLockOn(0); }

// PcPlatformInput has the last word, so the result can differ from the stored choice. FollowDevice
// reads the stored one instead.
InputTypes SettingsManager::input_type() {
  return InputTypes(PcPlatformInput::ResolveInputType(int(choice(keys::input, InputTypes::PC))));
}

InputTypes SettingsManager::touchType() { return choice(keys::inp_sensType, InputTypes::ARROWS); }

int SettingsManager::main_language() { return FileBasedPrefs::GetInt(keys::lang, 0); }

// An index outside the table, such as -1 or 7, falls back to English without changing the stored
// value.
void SettingsManager::UpdateCurrentLocalization() {
  const int language = main_language();
  const bool known = language >= 0 && language < std::ssize(languages);
  engine::texts::language(languages[known ? language : 0]);
}

// The order of the system's languages decides, not that of the table. Two letters are compared, so
// pt-PT finds pt-BR and gives 3, and a list of fr-FR, de-AT skips French and gives 4.
std::optional<int> SettingsManager::SystemLanguage() {
  for (const std::string& wanted : engine::platform::languages())
    for (int i = 0; i < std::ssize(languages); ++i)
      if (wanted.substr(0, 2) == languages[i].substr(0, 2)) return i;
  return std::nullopt;
}

// Once an index is stored the key exists, so later calls keep it even if the system language
// changes. With no supported language nothing is stored, and English is used.
void SettingsManager::FollowSystemLanguage() {
  if (const auto language = SystemLanguage(); language && !FileBasedPrefs::HasKey(keys::lang))
    FileBasedPrefs::SetInt(keys::lang, *language);
  UpdateCurrentLocalization();
}

void SettingsManager::FollowDevice() {
  using engine::platform::Device;
  const Device device = engine::platform::device();
  // Nothing happens until the prefs are used on another kind of device, so a gamepad chosen on
  // this phone survives the next start.
  if (choice(keys::playedOnDevice, Device::TV) == device) return;
  // Stored before the test below, so that a change of device is handled once even if the controls
  // can stay.
  storeOption(keys::playedOnDevice, int(device));
  if (device != Device::Phone || choice(keys::input, InputTypes::PC) < InputTypes::GAMEPAD) return;
  // Gamepad and PC input give way to the last touch type, and automatic targeting is switched on
  // with it.
  storeOption(keys::input, int(touchType()));
  storeOption(keys::autoTarget, 1);
}

// Writes to the prefs without applying anything. The tables below do not name the language, so it
// stays as it is.
void SettingsManager::StaticResetAllSettings() {
  // `kept` is neither 0 nor 1, so RESET can tell a toggle that must keep its stored value from one
  // with a real default.
  constexpr int off = 0, on = 1, kept = -1;
  constexpr std::pair<const char*, int> values[] = {{keys::input, 0},
                                                    {keys::set_otherLight, 0},
                                                    {"autoDestroy", 0},
                                                    {keys::vibration, 1},
                                                    {"dirArrow", 1},
                                                    {"uiMobsC", 1},
                                                    {keys::set_destrFiltEquip_price, 50},
                                                    {keys::set_destrFiltEquip_quality, 0},
                                                    {"set_destrFiltUnused_price", 50},
                                                    {"uiHide", 0},
                                                    {keys::uiMin, 1},
                                                    {keys::showInpTips, 1},
                                                    {keys::controlTips, 0},
                                                    {keys::set_fps, 1},
                                                    {"set_popFloat", 1}};
  // Separate from the table above because these are read with GetFloat. They are not the fallbacks
  // of the getters: sens becomes 4.2 here, but inp_stickSens gives 3 for a missing key.
  constexpr std::pair<const char*, float> amounts[] = {
      {keys::sens, 4.2f},        {keys::arrows, 1},   {keys::set_brightness, 12},
      {keys::CamSmooth, 0.085f}, {keys::sound, 0.8f}, {keys::music, 0.65f}};
#define RESET(name, key, whenNew, afterReset, ...) \
  if (afterReset != kept) storeOption(key, afterReset);
  SETTINGS_TOGGLES(RESET)
  for (const auto& [key, value] : values) storeOption(key, value);
  for (const auto& [key, value] : amounts) storeOption(key, value);
  // Stored even if unchanged, as AudioVolume takes a missing value for "off".
  storeOption(keys::set_enblSound, int(sound_toggleSound()));
  AutoSelectOptimalResolution();
  engine::log::info("RESETED");
  // Must follow the loops, which have just stored 0 as the input type. On a touch device without
  // PcPlatformInput that 0 remains.
  if (PcPlatformInput::IsActive() || !engine::platform::hasTouchScreen())
    storeOption(keys::input, int(InputTypes::PC));
}

// Defines the getter of each toggle in the list; whenNew is its value as long as the key is
// missing.
#define QUESTION(name, key, whenNew, ...) \
  bool SettingsManager::name() { return flag(key, whenNew); }
SETTINGS_TOGGLES(QUESTION)

SettingsManager::ShowMapAndPetsState SettingsManager::main_showMapAndPets() {
  return choice(keys::set_showMapAndPets, ShowMapAndPetsState::Down);
}

float SettingsManager::inp_gamepadVibrIntens() {
  return FileBasedPrefs::GetFloat(keys::gamepadVibrIntens, 1);
}

bool SettingsManager::inp_toggleMinUI() { return flag(keys::uiMin, true); }

bool SettingsManager::inp_showTips() { return flag(keys::showInpTips, true); }

float SettingsManager::inp_cursorSize() {
  return std::clamp(FileBasedPrefs::GetFloat(keys::inp_cursorSize, 1), 0.5f, 2.5f);
}

// Tests for the key instead of the value, because a stored 0 is a real choice of Auto. Without a
// choice, PcPlatformInput gets MainArrow and other platforms get Auto.
SettingsManager::CursorMods SettingsManager::inp_cursorMod() {
  if (PcPlatformInput::IsActive() && !FileBasedPrefs::HasKey(keys::set_cursorMod))
    return CursorMods::MainArrow;
  return choice(keys::set_cursorMod, CursorMods::Aim);
}

// A forced style of -1, or none stored, means that the player has not chosen, and the other key is
// used. Either result is limited to 0 to 2.
int SettingsManager::gamepadIconsType() {
  const bool isChosen = FileBasedPrefs::GetInt(keys::gamepadStyle_forced, -1) != -1;
  return choice(isChosen ? keys::gamepadStyle_forced : keys::gamepadStyle, 2);
}

float SettingsManager::inp_stickSens() { return FileBasedPrefs::GetFloat(keys::sens, 3); }

float SettingsManager::inp_arrowsSize() { return FileBasedPrefs::GetFloat(keys::arrows, 1); }

float SettingsManager::vid_brightness() {
  return std::clamp(FileBasedPrefs::GetFloat(keys::set_brightness, 9), 0.f, 25.f);
}

float SettingsManager::BrightnessStrength() { return vid_brightness() / 10 + 2; }

// A missing key gives 0, the lowest limit, while a reset stores 1.
int SettingsManager::vid_fps() { return choice(keys::set_fps, 3); }

// Off whenever vid_light is off, but the stored choice remains and counts again once the light is
// back on.
bool SettingsManager::vid_otherLight() { return vid_light() && flag(keys::set_otherLight, false); }

float SettingsManager::cam_speed() {
  return std::clamp(FileBasedPrefs::GetFloat(keys::CamSmooth, 0.085f), 0.2f, 1.f);
}

float SettingsManager::sound_volSound() { return FileBasedPrefs::GetFloat(keys::sound, 1); }

float SettingsManager::sound_volMusic() { return FileBasedPrefs::GetFloat(keys::music, 0.8f); }

int SettingsManager::destr_equipQuality() { return choice(keys::set_destrFiltEquip_quality, 3); }

// Prices outside 50 to 1000 are pulled to the nearer end, so a stored 0 reads as 50.
int SettingsManager::destr_equipPrice() {
  return std::clamp(FileBasedPrefs::GetInt(keys::set_destrFiltEquip_price, 50), 50, 1000);
}
