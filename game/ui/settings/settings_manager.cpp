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

COMPONENT(
    SettingsManager, SettingsGO, _tab, tabs_buttons, tabs_objects, _main_language,
    inp_gamepadIconsType, inp_types, inp_typeScreens, vid_resolutions, vid_screenRatios, warningGo,
    inp_keyBindingScreen, controlMapper, controlMapperDefault, destr_scroll, def_settings,
    cursorSizeRow, inp_keyBindingButton, inp_stickButSettings, onlyOnPC, notOnPC, sfx_onChangeTab,
    _main_autoTarget, _main_countFPS, _main_autoGetDrop, _main_blood, _main_autoEquip,
    _main_destrWithoutWarn, _main_hidePassEffs, _main_showMapAndPets, _main_targetSelection,
    _main_autoSave, _main_halfInventory, _main_vibration, _main_vibration_UI,
    _inp_gamepadVibrIntens, _inp_toggleMinUI, _inp_showTips, _inp_forcedLockOn, _inp_stickFloat,
    _inp_stickRun, _inp_altStickMod, _inp_viewWithStick, _inp_gamepadManualSprint,
    _inp_cursorSystem, _inp_cursorSize, _inp_cursorMod, _inp_autoSwitchGamepad, _inp_stickSens,
    _inp_arrowsSize, _vid_brightness, _vid_fps, _vid_fullscreen, _vid_vsync, _vid_light,
    _vid_otherLight, _vid_shadows, _vid_hdr, _vid_blur, _vid_efPoisn, _vid_efDmg, _vid_popups,
    _vid_showLegs, _vid_otherEffects, _vid_pixelPerfect, _vid_destrContainer, _vid_deadBodies,
    _cam_speed, _cam_offset, _cam_offset_sprint, _cam_shake, _sound_volSound, _sound_volMusic,
    _sound_toggleSound, _sound_toggleMusic, _destr_enableFilters, _destr_filtEquip,
    _destr_equipQuality, _destr_equipPrice, _destr_filtEquipIfBad, _destr_filtEquipIfNotDuplicate,
    _destr_equipRings, _destr_unusedArts, _destr_filtUnused, _destr_unusedGems, _destr_unusedIngots,
    destr_equipPriceValue, destr_changeIfEquip, destr_changeIfUnused, login_gpgs, login_CloudSync,
    login_autosaveCloud, login_autosaveLocal, login_autosaveGameServices, login_inAccount,
    login_noAccount, login_buttonChangeName, login_buttonChangeNameFinish, login_buttonSignUp,
    login_fieldNewNickname, login_onChangeNicknameWarning, txt_link_deleteAccount, txt_link_privacy,
    txt_link_eula, loadingWindow, img_loadingScreenBG, img_loadingArrow, color_loadingArrow_save,
    color_loadingArrow_load, txt_panelTitle_Left, txt_panelTitle_Right, txt_panelText_Left,
    txt_panelText_Right, txt_description, txt_btn_loadConfirm, sfx_onShowLoadingWindow,
    sfx_onConfirmLoading, sfx_onCancelLoading, Btn_Close, SelectTab, ResetAllSettings,
    WarningConfirm, WarningClose, ConfirmLoading, HideLoadingScreen, Inp_ButKeyBinding,
    Inp_CloseKeyBinding, Inp_StickPosSettings, Inp_ResetBindingButton, Main_OnChangeLang,
    Main_OnChangeAutotarget, Main_OnChangeFPSCounter, Main_OnChangeHidePassEffs, Main_OnChangeBlood,
    Main_OnChangeAutoloot, Main_OnChangeAutoSave, Main_OnChangeAutoEquip,
    Main_OnChangeDestroyWithoutWarning, Main_OnChangeCursorSelection, Main_OnChangeShowMapAndPets,
    Main_OnChangeHalfInventory, Inp_SetInputType, Inp_GamepadUI_min, Inp_ControlTips, Inp_Vibration,
    Inp_VibrationUI, Inp_GamepadVibrIntens, Inp_StickFloat, Inp_StickRun, Inp_AltStickMod,
    Inp_StickSensivity, Inp_ArrowsSize, Inp_GamepadIconsType, Inp_GamepadAutoSprint,
    Inp_ToggleAutoSwitchGamepad, Inp_GamepadViewWithStick, Inp_ForcedLockOnGamepad, Inp_CursorSize,
    Inp_OnUpdateCursorMod, Inp_OnUpdateCursorSystem, Vid_OnScreenRatioChanged, Vid_SetResolution,
    Vid_Brigtness, Vid_SetFPS, Vid_SetFullscreen, Vid_VSync, Vid_SetLight, Vid_SetOtherLight,
    Vid_SetCreaturesShadows, Vid_Blur, Vid_EfPois, Vid_EfDmg, Vid_OtherEffects, Vid_Popups, Vid_HDR,
    Vid_ShowLegs, Vid_DestrContainer, Vid_DeadBodies, Vid_PixelPerfect, Cam_OnChangeSpeed,
    Cam_FollowDirection, Cam_FollowDirectionSprint, Cam_Shake, Sound_EnableMusic, Sound_EnableSFX,
    Sound_ChangeVolumeMusic, Sound_ChangeVolumeSound, Destr_EnableFilters, Destr_EquipToggle,
    Destr_UnusedToggle, Destr_DropdownEquipQuality, Destr_SliderEquipPrice, Destr_InputEquipPrice,
    Destr_EquipIfBad, Destr_EquipIfNotDuplicate, Destr_FiltRings, Destr_UnusedArtifacts,
    Destr_UnusedGems, Destr_UnusedIngots, Login_OnChangeGPGS, Login_OnChange_AutosaveLocal,
    Login_OnChange_AutosaveCloud, Login_OnChange_CloudSync, Login_OnChange_SaveGameServices,
    LoginButton_SignUp, LoginButton_ChangeNickname, LoginInputField_OnChangeNickname,
    LoginButton_ChangeNicknameFinish, LoginButton_ChangeNicknameCancel)

engine::Ref<SettingsManager> SettingsManager::Instance;

namespace {

constexpr std::string_view languages[] = {"en", "ru", "uk", "pt-BR", "de"};  // as they are stored

bool flag(const char* key, bool fallback) { return FileBasedPrefs::GetInt(key, fallback) == 1; }

// One of a list that ends with `last`.
template <class Choice>
Choice choice(const char* key, Choice last) {
  return Choice(std::clamp(FileBasedPrefs::GetInt(key, 0), 0, int(last)));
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

bool SettingsManager::AutoLockOn() { return PlayerInputManager::autoLockOn(0); }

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
                                                    {keys::set_vsync, 0},
                                                    {keys::set_otherLight, 0},
                                                    {keys::set_blur, 1},
                                                    {keys::autoloot, 1},
                                                    {keys::autoEquip, 0},
                                                    {"autoDestroy", 0},
                                                    {keys::cursorSelection, 0},
                                                    {keys::vibration, 1},
                                                    {"dirArrow", 1},
                                                    {"uiMobsC", 1},
                                                    {keys::fps, 0},
                                                    {keys::Autosave, 1},
                                                    {keys::hidePassEffs, 0},
                                                    {keys::set_destrFilters, 0},
                                                    {keys::set_destrFiltEquip, 0},
                                                    {keys::destr_filtEquipIfBad, 1},
                                                    {keys::set_destrFiltEquip_price, 50},
                                                    {keys::set_destrFiltEquip_quality, 0},
                                                    {keys::set_destrFiltUnused, 0},
                                                    {"set_destrFiltUnused_price", 50},
                                                    {keys::destrUnusedArts, 0},
                                                    {keys::stick, 1},
                                                    {keys::stickRun, 0},
                                                    {"uiHide", 0},
                                                    {keys::uiMin, 1},
                                                    {keys::showInpTips, 1},
                                                    {keys::set_fps, 1},
                                                    {keys::set_hdr, 1},
                                                    {keys::set_otherEffs, 1},
                                                    {keys::set_light, 1},
                                                    {keys::blood, 1},
                                                    {keys::set_fullscreen, 1},
                                                    {keys::set_efPoisn, 1},
                                                    {keys::set_efDmg, 1},
                                                    {keys::set_popups, 1},
                                                    {"set_popFloat", 1},
                                                    {keys::set_destrContainer, 1},
                                                    {keys::set_deadBodies, 1},
                                                    {keys::camSmart, 1},
                                                    {keys::camShake, 1},
                                                    {keys::camSmartSprint, 1}};
  constexpr std::pair<const char*, float> amounts[] = {
      {keys::sens, 4.2f},        {keys::arrows, 1},   {keys::set_brightness, 12},
      {keys::CamSmooth, 0.085f}, {keys::sound, 0.8f}, {keys::music, 0.65f}};
  for (const auto& [key, value] : values) storeOption(key, value);
  for (const auto& [key, value] : amounts) storeOption(key, value);
  // The switch keeps its position, but must have one: an AudioVolume takes none for "off".
  FileBasedPrefs::SetInt(keys::set_enblSound, sound_toggleSound());
  AutoSelectOptimalResolution();
  engine::log::info("RESETED");
  if (PcPlatformInput::IsActive() || !engine::platform::hasTouchScreen())
    FileBasedPrefs::SetInt(keys::input, int(InputTypes::PC));
}

bool SettingsManager::main_autoTarget() {
  return flag(keys::autoTarget, PcPlatformInput::IsActive());
}

bool SettingsManager::main_countFPS() { return flag(keys::fps, false); }

bool SettingsManager::main_autoGetDrop() { return flag(keys::autoloot, true); }

bool SettingsManager::main_blood() { return flag(keys::blood, true); }

bool SettingsManager::main_autoEquip() { return flag(keys::autoEquip, false); }

bool SettingsManager::main_destrWithoutWarn() { return flag(keys::destrWithoutWarning, false); }

bool SettingsManager::main_hidePassEffs() { return flag(keys::hidePassEffs, false); }

SettingsManager::ShowMapAndPetsState SettingsManager::main_showMapAndPets() {
  return choice(keys::set_showMapAndPets, ShowMapAndPetsState::Down);
}

bool SettingsManager::main_targetSelection() { return flag(keys::cursorSelection, false); }

bool SettingsManager::main_autoSave() { return flag(keys::Autosave, false); }

bool SettingsManager::main_halfInventory() { return flag(keys::set_halfInventory, false); }

bool SettingsManager::main_vibration() { return flag(keys::gamepadVibration, true); }

bool SettingsManager::main_vibration_UI() { return flag(keys::gamepadVibrationUI, true); }

float SettingsManager::inp_gamepadVibrIntens() {
  return FileBasedPrefs::GetFloat(keys::gamepadVibrIntens, 1);
}

bool SettingsManager::inp_toggleMinUI() { return flag(keys::uiMin, true); }

bool SettingsManager::inp_showTips() { return flag(keys::showInpTips, true); }

bool SettingsManager::inp_forcedLockOn() { return flag(keys::inp_forcedLockOn, true); }

bool SettingsManager::inp_stickFloat() { return flag(keys::stick, true); }

bool SettingsManager::inp_stickRun() { return flag(keys::stickRun, false); }

bool SettingsManager::inp_altStickMod() { return flag(keys::inp_altStickMod, true); }

bool SettingsManager::inp_viewWithStick() { return flag(keys::inp_viewWithStick, true); }

bool SettingsManager::inp_gamepadManualSprint() {
  return flag(keys::inp_gamepadManualSprint, true);
}

// A PC has the system's arrow until the player chooses otherwise.
bool SettingsManager::inp_cursorSystem() {
  return flag(keys::set_cursorSystem, PcPlatformInput::IsActive());
}

float SettingsManager::inp_cursorSize() {
  return std::clamp(FileBasedPrefs::GetFloat(keys::inp_cursorSize, 1), 0.5f, 2.5f);
}

SettingsManager::CursorMods SettingsManager::inp_cursorMod() {
  if (PcPlatformInput::IsActive() && !FileBasedPrefs::HasKey(keys::set_cursorMod))
    return CursorMods::MainArrow;
  return choice(keys::set_cursorMod, CursorMods::Aim);
}

int SettingsManager::gamepadIconsType() {
  const bool isChosen = FileBasedPrefs::GetInt(keys::gamepadStyle_forced, -1) != -1;
  return choice(isChosen ? keys::gamepadStyle_forced : keys::gamepadStyle, 2);
}

bool SettingsManager::inp_autoSwitchGamepad() { return flag(keys::inp_autoSwitch, false); }

float SettingsManager::inp_stickSens() { return FileBasedPrefs::GetFloat(keys::sens, 3); }

float SettingsManager::inp_arrowsSize() { return FileBasedPrefs::GetFloat(keys::arrows, 1); }

float SettingsManager::vid_brightness() {
  return std::clamp(FileBasedPrefs::GetFloat(keys::set_brightness, 9), 0.f, 25.f);
}

float SettingsManager::BrightnessStrength() { return vid_brightness() / 10 + 2; }

int SettingsManager::vid_fps() { return choice(keys::set_fps, 3); }

bool SettingsManager::vid_fullscreen() { return flag(keys::set_fullscreen, true); }

bool SettingsManager::vid_vsync() { return flag(keys::set_vsync, false); }

bool SettingsManager::vid_light() { return flag(keys::set_light, false); }

bool SettingsManager::vid_otherLight() { return vid_light() && flag(keys::set_otherLight, false); }

bool SettingsManager::vid_shadows() { return flag(keys::set_shadows, true); }

bool SettingsManager::vid_hdr() { return flag(keys::set_hdr, false); }

bool SettingsManager::vid_blur() { return flag(keys::set_blur, true); }

bool SettingsManager::vid_efPoisn() { return flag(keys::set_efPoisn, true); }

bool SettingsManager::vid_efDmg() { return flag(keys::set_efDmg, true); }

bool SettingsManager::vid_popups() { return flag(keys::set_popups, true); }

bool SettingsManager::vid_showLegs() { return flag(keys::set_showLegs, false); }

bool SettingsManager::vid_otherEffects() { return flag(keys::set_otherEffs, true); }

bool SettingsManager::vid_pixelPerfect() { return flag(keys::set_pixelPerfect, false); }

bool SettingsManager::vid_destrContainer() { return flag(keys::set_destrContainer, true); }

bool SettingsManager::vid_deadBodies() { return flag(keys::set_deadBodies, true); }

float SettingsManager::cam_speed() {
  return std::clamp(FileBasedPrefs::GetFloat(keys::CamSmooth, 0.085f), 0.2f, 1.f);
}

bool SettingsManager::cam_offset() { return flag(keys::camSmart, true); }

bool SettingsManager::cam_offset_sprint() { return flag(keys::camSmartSprint, true); }

bool SettingsManager::cam_shake() { return flag(keys::camShake, true); }

float SettingsManager::sound_volSound() { return FileBasedPrefs::GetFloat(keys::sound, 1); }

float SettingsManager::sound_volMusic() { return FileBasedPrefs::GetFloat(keys::music, 0.8f); }

bool SettingsManager::sound_toggleSound() { return flag(keys::set_enblSound, true); }

bool SettingsManager::sound_toggleMusic() { return flag(keys::set_enblMusic, true); }

bool SettingsManager::destr_enableFilters() { return flag(keys::set_destrFilters, false); }

bool SettingsManager::destr_filtEquip() { return flag(keys::set_destrFiltEquip, false); }

int SettingsManager::destr_equipQuality() { return choice(keys::set_destrFiltEquip_quality, 3); }

int SettingsManager::destr_equipPrice() {
  return std::clamp(FileBasedPrefs::GetInt(keys::set_destrFiltEquip_price, 50), 50, 1000);
}

bool SettingsManager::destr_filtEquipIfBad() { return flag(keys::destr_filtEquipIfBad, true); }

bool SettingsManager::destr_filtEquipIfNotDuplicate() {
  return flag(keys::destr_filtEquipIfNotDuplicate, false);
}

bool SettingsManager::destr_equipRings() { return flag(keys::destr_equipRings, false); }

bool SettingsManager::destr_unusedArts() { return flag(keys::destrUnusedArts, false); }

bool SettingsManager::destr_filtUnused() { return flag(keys::set_destrFiltUnused, false); }

bool SettingsManager::destr_unusedGems() { return flag(keys::destrUnusedGems, false); }

bool SettingsManager::destr_unusedIngots() { return flag(keys::destrUnusedIngots, false); }
