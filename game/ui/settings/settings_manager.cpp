#include "game/ui/settings/settings_manager.h"

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/platform/device.h"
#include "engine/platform/locale.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/slider.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/input/pc_platform_input.h"
#include "game/input/player_input_manager.h"
#include "game/ui/hud/control_tips.h"

COMPONENT(SettingsManager, _tab, tabs_buttons, tabs_objects, _main_language, inp_gamepadIconsType,
          inp_types, inp_typeScreens, vid_resolutions, vid_screenRatios, warningGo,
          inp_keyBindingScreen, controlMapper, controlMapperDefault, destr_scroll, def_settings,
          cursorSizeRow, _main_autoTarget, _main_countFPS, _main_autoGetDrop, _main_blood,
          _main_autoEquip, _main_destrWithoutWarn, _main_hidePassEffs, _main_showMapAndPets,
          _main_targetSelection, _main_autoSave, _main_vibration, _main_vibration_UI,
          _inp_gamepadVibrIntens, _inp_toggleMinUI, _inp_showTips, _inp_forcedLockOn,
          _inp_stickFloat, _inp_stickRun, _inp_altStickMod, _inp_viewWithStick,
          _inp_gamepadManualSprint, _inp_cursorSystem, _inp_cursorSize, _inp_cursorMod,
          _inp_autoSwitchGamepad, _inp_stickSens, _inp_arrowsSize, _vid_brightness, _vid_fps,
          _vid_fullscreen, _vid_vsync, _vid_light, _vid_otherLight, _vid_shadows, _vid_hdr,
          _vid_blur, _vid_efPoisn, _vid_efDmg, _vid_popups, _vid_showLegs, _vid_otherEffects,
          _vid_pixelPerfect, _vid_destrContainer, _vid_deadBodies, _cam_speed, _cam_offset,
          _cam_offset_sprint, _cam_shake, _sound_volSound, _sound_volMusic, _sound_toggleSound,
          _sound_toggleMusic, _destr_enableFilters, _destr_filtEquip, _destr_equipQuality,
          _destr_equipPrice, _destr_filtEquipIfBad, _destr_filtEquipIfNotDuplicate,
          _destr_equipRings, _destr_unusedArts, _destr_filtUnused, _destr_unusedGems,
          _destr_unusedIngots)

engine::Ref<SettingsManager> SettingsManager::Instance;

namespace {

constexpr std::string_view languages[] = {"en", "ru", "uk", "pt-BR", "de"};  // as they are stored

bool flag(const char* key, bool fallback) { return FileBasedPrefs::GetInt(key, fallback) == 1; }

// One of a list that ends with `last`.
template <class Choice>
Choice choice(const char* key, Choice last) {
  return Choice(std::clamp(FileBasedPrefs::GetInt(key, 0), 0, int(last)));
}

// Stick, arrows, and what both need.
void showTouchControls(InputTypes type) {
  if (!GameManager::Instance) return;
  const auto& panels = GameManager::Instance->inputGO;
  const bool shown[] = {type == InputTypes::STICK, type == InputTypes::ARROWS,
                        type == InputTypes::STICK || type == InputTypes::ARROWS};
  for (std::size_t i = 0; i < std::min(std::size(shown), panels.size()); ++i)
    if (panels[i]) panels[i]->setActive(shown[i]);
}

}  // namespace

SettingsManager::SettingsManager() = default;

SettingsManager::~SettingsManager() = default;

bool SettingsManager::NeedVibration(bool UI) { return UI ? main_vibration_UI() : main_vibration(); }

bool SettingsManager::IsMusicEnabled() {
  return Instance && sound_toggleMusic() && sound_volMusic() > 0;
}

bool SettingsManager::IsSoundEnabled() {
  return Instance && sound_toggleSound() && sound_volSound() > 0;
}

bool SettingsManager::AutoLockOn() {
  return main_autoTarget() || (input_type() == InputTypes::GAMEPAD && inp_forcedLockOn());
}

InputTypes SettingsManager::input_type() {
  return InputTypes(PcPlatformInput::ResolveInputType(int(choice(keys::input, InputTypes::PC))));
}

int SettingsManager::main_language() { return FileBasedPrefs::GetInt(keys::lang, 0); }

void SettingsManager::UpdateCurrentLocalization() {
  const int language = main_language();
  const bool known = language >= 0 && language < std::ssize(languages);
  engine::texts::language(languages[known ? language : 0]);
}

std::optional<int> SettingsManager::SystemLanguage() {
  for (const std::string& wanted : engine::platform::languages())
    for (int i = 0; i < std::ssize(languages); ++i)
      if (wanted.substr(0, 2) == languages[i].substr(0, 2)) return i;
  return std::nullopt;
}

void SettingsManager::FollowSystemLanguage() {
  if (const auto language = SystemLanguage(); language && !FileBasedPrefs::HasKey(keys::lang))
    FileBasedPrefs::SetInt(keys::lang, *language);
  UpdateCurrentLocalization();
}

void SettingsManager::StaticResetAllSettings() {
  constexpr std::pair<const char*, int> values[] = {{keys::autoTarget, 1},
                                                    {keys::input, 0},
                                                    {"set_vsync", 0},
                                                    {"set_otherLight", 0},
                                                    {"set_blur", 1},
                                                    {"autoloot", 1},
                                                    {"autoEquip", 0},
                                                    {"autoDestroy", 0},
                                                    {keys::cursorSelection, 0},
                                                    {keys::vibration, 1},
                                                    {"dirArrow", 1},
                                                    {"uiMobsC", 1},
                                                    {"fps", 0},
                                                    {"Autosave", 1},
                                                    {"hidePassEffs", 0},
                                                    {"set_destrFilters", 0},
                                                    {"set_destrFiltEquip", 0},
                                                    {"destr_filtEquipIfBad", 1},
                                                    {"set_destrFiltEquip_price", 50},
                                                    {"set_destrFiltEquip_quality", 0},
                                                    {"set_destrFiltUnused", 0},
                                                    {"set_destrFiltUnused_price", 50},
                                                    {"destrUnusedArts", 0},
                                                    {"stick", 1},
                                                    {"stickRun", 0},
                                                    {"uiHide", 0},
                                                    {keys::uiMin, 1},
                                                    {"showInpTips", 1},
                                                    {"set_fps", 1},
                                                    {"set_hdr", 1},
                                                    {"set_otherEffs", 1},
                                                    {"set_light", 1},
                                                    {"blood", 1},
                                                    {"set_fullscreen", 1},
                                                    {"set_efPoisn", 1},
                                                    {"set_efDmg", 1},
                                                    {"set_popups", 1},
                                                    {"set_popFloat", 1},
                                                    {"set_destrContainer", 1},
                                                    {"set_deadBodies", 1},
                                                    {"camSmart", 1},
                                                    {"camShake", 1},
                                                    {"camSmartSprint", 1}};
  constexpr std::pair<const char*, float> amounts[] = {
      {"sens", 4.2f},        {"arrows", 1},       {"set_brightness", 12},
      {"CamSmooth", 0.085f}, {keys::sound, 0.8f}, {keys::music, 0.65f}};
  for (const auto& [key, value] : values) FileBasedPrefs::SetInt(key, value);
  for (const auto& [key, value] : amounts) FileBasedPrefs::SetFloat(key, value);
  // The switch keeps its position, but must have one: an AudioVolume takes none for "off".
  FileBasedPrefs::SetInt(keys::set_enblSound, sound_toggleSound());
  AutoSelectOptimalResolution();
  engine::log::info("RESETED");
  if (PcPlatformInput::IsActive() || !engine::platform::hasTouchScreen())
    FileBasedPrefs::SetInt(keys::input, int(InputTypes::PC));
}

void SettingsManager::AutoSelectOptimalResolution() { UNBUILT(); }

bool SettingsManager::ValidateAndFixAspectRatioSettings() { return UNBUILT(); }

bool SettingsManager::main_autoTarget() {
  return flag(keys::autoTarget, PcPlatformInput::IsActive());
}

bool SettingsManager::main_countFPS() { return flag("fps", false); }

bool SettingsManager::main_autoGetDrop() { return flag("autoloot", true); }

bool SettingsManager::main_blood() { return flag("blood", true); }

bool SettingsManager::main_autoEquip() { return flag("autoEquip", false); }

bool SettingsManager::main_destrWithoutWarn() { return flag("destrWithoutWarning", false); }

bool SettingsManager::main_hidePassEffs() { return flag("hidePassEffs", false); }

SettingsManager::ShowMapAndPetsState SettingsManager::main_showMapAndPets() {
  return choice("set_showMapAndPets", ShowMapAndPetsState::Down);
}

bool SettingsManager::main_targetSelection() { return flag(keys::cursorSelection, false); }

bool SettingsManager::main_autoSave() { return flag("Autosave", false); }

bool SettingsManager::main_vibration() { return flag(keys::gamepadVibration, true); }

bool SettingsManager::main_vibration_UI() { return flag(keys::gamepadVibrationUI, true); }

float SettingsManager::inp_gamepadVibrIntens() {
  return FileBasedPrefs::GetFloat("gamepadVibrIntens", 1);
}

bool SettingsManager::inp_toggleMinUI() { return flag(keys::uiMin, true); }

bool SettingsManager::inp_showTips() { return flag("showInpTips", true); }

bool SettingsManager::inp_forcedLockOn() { return flag("inp_forcedLockOn", true); }

bool SettingsManager::inp_stickFloat() { return flag("stick", true); }

bool SettingsManager::inp_stickRun() { return flag("stickRun", false); }

bool SettingsManager::inp_altStickMod() { return flag("inp_altStickMod", true); }

bool SettingsManager::inp_viewWithStick() { return flag("inp_viewWithStick", true); }

bool SettingsManager::inp_gamepadManualSprint() { return flag("inp_gamepadManualSprint", true); }

bool SettingsManager::inp_cursorSystem() { return flag("set_cursorSystem", false); }

float SettingsManager::inp_cursorSize() { return FileBasedPrefs::GetFloat("inp_cursorSize", 1); }

SettingsManager::CursorMods SettingsManager::inp_cursorMod() {
  return choice("set_cursorMod", CursorMods::Aim);
}

int SettingsManager::gamepadIconsType() {
  const bool isChosen = FileBasedPrefs::GetInt(keys::gamepadStyle_forced, -1) != -1;
  return choice(isChosen ? keys::gamepadStyle_forced : keys::gamepadStyle, 2);
}

bool SettingsManager::inp_autoSwitchGamepad() { return flag(keys::inp_autoSwitch, false); }

float SettingsManager::inp_stickSens() { return FileBasedPrefs::GetFloat("sens", 3); }

float SettingsManager::inp_arrowsSize() { return FileBasedPrefs::GetFloat("arrows", 1); }

float SettingsManager::vid_brightness() { return FileBasedPrefs::GetFloat("set_brightness", 9); }

float SettingsManager::BrightnessStrength() { return vid_brightness() / 10 + 2; }

int SettingsManager::vid_fps() { return choice("set_fps", 3); }

bool SettingsManager::vid_fullscreen() { return flag("set_fullscreen", true); }

bool SettingsManager::vid_vsync() { return flag("set_vsync", false); }

bool SettingsManager::vid_light() { return flag("set_light", false); }

bool SettingsManager::vid_otherLight() { return vid_light() && flag("set_otherLight", false); }

bool SettingsManager::vid_shadows() { return flag("set_shadows", true); }

bool SettingsManager::vid_hdr() { return flag("set_hdr", false); }

bool SettingsManager::vid_blur() { return flag("set_blur", true); }

bool SettingsManager::vid_efPoisn() { return flag("set_efPoisn", true); }

bool SettingsManager::vid_efDmg() { return flag("set_efDmg", true); }

bool SettingsManager::vid_popups() { return flag("set_popups", true); }

bool SettingsManager::vid_showLegs() { return flag("set_showLegs", false); }

bool SettingsManager::vid_otherEffects() { return flag("set_otherEffs", true); }

bool SettingsManager::vid_pixelPerfect() { return flag("set_pixelPerfect", false); }

bool SettingsManager::vid_destrContainer() { return flag("set_destrContainer", true); }

bool SettingsManager::vid_deadBodies() { return flag("set_deadBodies", true); }

float SettingsManager::cam_speed() {
  return std::clamp(FileBasedPrefs::GetFloat("CamSmooth", 0.085f), 0.2f, 1.f);
}

bool SettingsManager::cam_offset() { return flag("camSmart", true); }

bool SettingsManager::cam_offset_sprint() { return flag("camSmartSprint", true); }

bool SettingsManager::cam_shake() { return flag("camShake", true); }

float SettingsManager::sound_volSound() { return FileBasedPrefs::GetFloat(keys::sound, 1); }

float SettingsManager::sound_volMusic() { return FileBasedPrefs::GetFloat(keys::music, 0.8f); }

bool SettingsManager::sound_toggleSound() { return flag(keys::set_enblSound, true); }

bool SettingsManager::sound_toggleMusic() { return flag(keys::set_enblMusic, true); }

bool SettingsManager::destr_enableFilters() { return flag("set_destrFilters", false); }

bool SettingsManager::destr_filtEquip() { return flag("set_destrFiltEquip", false); }

int SettingsManager::destr_equipQuality() { return choice("set_destrFiltEquip_quality", 3); }

int SettingsManager::destr_equipPrice() {
  return std::clamp(FileBasedPrefs::GetInt("set_destrFiltEquip_price", 50), 50, 1000);
}

bool SettingsManager::destr_filtEquipIfBad() { return flag("destr_filtEquipIfBad", true); }

bool SettingsManager::destr_filtEquipIfNotDuplicate() {
  return flag("destr_filtEquipIfNotDuplicate", false);
}

bool SettingsManager::destr_equipRings() { return flag("destr_equipRings", false); }

bool SettingsManager::destr_unusedArts() { return flag("destrUnusedArts", false); }

bool SettingsManager::destr_filtUnused() { return flag("set_destrFiltUnused", false); }

bool SettingsManager::destr_unusedGems() { return flag("destrUnusedGems", false); }

bool SettingsManager::destr_unusedIngots() { return flag("destrUnusedIngots", false); }

void SettingsManager::created() {
  if (Instance) return;
  Instance = this;
  Initialize();
  initialized = false;  // the first tab opens without a sound
  SelectTab(tabs::main);
  initialized = true;
}

void SettingsManager::started() {
  if (Instance == this) showTouchControls(input_type());
}

engine::Ref<::BackendLogin> SettingsManager::BackendAccount() { return UNBUILT(); }

void SettingsManager::OnShowMethod() { UNBUILT(); }

void SettingsManager::SelectTab(tabs tab) { UNBUILT(); }

void SettingsManager::Inp_SetInputType(int index) {
  FileBasedPrefs::SetInt(keys::input, index);
  if (KeyBinding::Instance)
    KeyBinding::Instance->ForcedEnableGamepad(index == int(InputTypes::GAMEPAD));
  showTouchControls(InputTypes(index));
  if (PlayerInputManager::Instance) PlayerInputManager::Instance->UpdateSlots(0);
  if (ControlTips::Instance) ControlTips::Instance->UpdateWithSettings();
  UNBUILT();
}

void SettingsManager::Inp_GamepadUI_min(int index) { UNBUILT(); }

void SettingsManager::Inp_CloseKeyBinding() { UNBUILT(); }

void SettingsManager::Inp_ResetBindingButton() {
  curWarnType = warningType::input_reset;
  WarningShow();
}

void SettingsManager::ResetAllSettings() {
  curWarnType = warningType::main_reset;
  WarningShow();
}

void SettingsManager::Main_OnChangeAutotarget() { UNBUILT(); }

void SettingsManager::SetScreenResolution() { UNBUILT(); }

void SettingsManager::WarningShow() { UNBUILT(); }

void SettingsManager::WarningConfirm() { UNBUILT(); }

void SettingsManager::WarningClose() { UNBUILT(); }

void SettingsManager::Main_OnChangeLang() { UNBUILT(); }

void SettingsManager::Main_OnChangeFPSCounter() { UNBUILT(); }

void SettingsManager::Main_OnChangeHidePassEffs() { UNBUILT(); }

void SettingsManager::Destr_EnableFilters() { UNBUILT(); }

void SettingsManager::Destr_EquipToggle() { UNBUILT(); }

void SettingsManager::Destr_DropdownEquipQuality() { UNBUILT(); }

void SettingsManager::Destr_SliderEquipPrice() { UNBUILT(); }

void SettingsManager::Destr_InputEquipPrice() { UNBUILT(); }

void SettingsManager::Destr_EquipChangePrice() { UNBUILT(); }

void SettingsManager::Destr_UnusedToggle() { UNBUILT(); }

void SettingsManager::Inp_Vibration() { UNBUILT(); }

void SettingsManager::Inp_RotateToMouse() { UNBUILT(); }

void SettingsManager::Inp_StickFloat() { UNBUILT(); }

void SettingsManager::Inp_StickRun() { UNBUILT(); }

void SettingsManager::Inp_AltStickMod() { UNBUILT(); }

void SettingsManager::Inp_StickSensivity() { UNBUILT(); }

void SettingsManager::Inp_ArrowsSize() { UNBUILT(); }

void SettingsManager::Inp_GamepadVibrIntens() { UNBUILT(); }

void SettingsManager::Inp_CursorSize() { UNBUILT(); }

void SettingsManager::Inp_GamepadIconsType() { UNBUILT(); }

void SettingsManager::Vid_Brigtness() { UNBUILT(); }

void SettingsManager::Vid_SetFPS() { UNBUILT(); }

void SettingsManager::Vid_SetFullscreen() { UNBUILT(); }

void SettingsManager::Vid_VSync() { UNBUILT(); }

void SettingsManager::Vid_SetLight() { UNBUILT(); }

void SettingsManager::Vid_SetOtherLight() { UNBUILT(); }

void SettingsManager::Vid_SetCreaturesShadows() { UNBUILT(); }

void SettingsManager::Vid_Blur() { UNBUILT(); }

void SettingsManager::Vid_EfPois() { UNBUILT(); }

void SettingsManager::Vid_EfDmg() { UNBUILT(); }

void SettingsManager::Vid_Popups() { UNBUILT(); }

void SettingsManager::Vid_OtherEffects() { UNBUILT(); }

void SettingsManager::Cam_OnChangeSpeed() { UNBUILT(); }

void SettingsManager::Cam_FollowDirection() { UNBUILT(); }

void SettingsManager::Cam_Shake() { UNBUILT(); }

void SettingsManager::Sound_EnableMusic() { UNBUILT(); }

void SettingsManager::Sound_EnableSFX() { UNBUILT(); }

void SettingsManager::loadResolutions() { UNBUILT(); }

void SettingsManager::Destr_Init() { UNBUILT(); }

void SettingsManager::loadAccount() { UNBUILT(); }

void SettingsManager::hideSaveWindow() { UNBUILT(); }
