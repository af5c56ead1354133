// SettingsManager: loading the options into the controls, and applying them to the game.
#include "engine/input/devices.h"
#include "engine/platform/device.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/graphic.h"
#include "engine/ui/slider.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/pc_platform_input.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

using controls::setSilently;
using display::show;
using engine::Ref;

namespace {

// `value` is an index into `terms`, so their order must follow the enum behind the option. The
// list is filled before the value is set, so that the index has an entry to point at.
void fillChoices(const Ref<engine::Dropdown>& list, int value,
                 std::initializer_list<const char*> terms) {
  if (!list) return;
  list->options.clear();
  for (const char* term : terms) list->options.push_back(engine::texts::translate(term));
  list->setSilent(value);
}

// Old versions had a single option for vibration.
void migrateVibration() {
  constexpr char done[] = "1.32.1_resetVibr";
  if (FileBasedPrefs::HasKey(done)) return;
  // A missing key counts as 1, so the two gamepad options are switched off just for players who
  // had turned vibration off. Otherwise they are left alone.
  if (FileBasedPrefs::GetInt(keys::vibration, 1) == 0) {
    FileBasedPrefs::SetInt(keys::gamepadVibration, 0);
    FileBasedPrefs::SetInt(keys::gamepadVibrationUI, 0);
  }
  // Set for everyone on the first run, whatever the vibration option was.
  FileBasedPrefs::SetInt(keys::uiMin, 1);
  FileBasedPrefs::SetInt(done, 1);
}

// Where PcPlatformInput is not active the marker is not written either, so the change still
// happens if the same prefs are later used where it is.
void migrateAutoTarget() {
  constexpr char done[] = "gpg_pc_autoTargetMigrated";
  if (!PcPlatformInput::IsActive() || FileBasedPrefs::GetInt(done) != 0) return;
  FileBasedPrefs::SetInt(keys::autoTarget, 1);
  FileBasedPrefs::SetInt(done, 1);
}

}  // namespace

// The migrations come first because loadControls reads the options they change. The controls are
// then filled, and CallAllFunctions applies the options while both flags still say that loading is
// going on.
void SettingsManager::Initialize() {
  initialized = false;
  isInitializing = true;
  migrateVibration();
  migrateAutoTarget();
  // The tab has index 5, so a window with fewer than six tab buttons skips this. Otherwise the
  // button shows once bld_landfill is above 0.
  if (const auto tab = std::size_t(tabs::destroyFilters); tab < tabs_buttons.size())
    tabs_buttons[tab]->object().setActive(FileBasedPrefs::GetInt(keys::bld_landfill) > 0);
  for (const auto& part : onlyOnPC) show(part, PcPlatformInput::IsActive());
  for (const auto& part : notOnPC) show(part, !PcPlatformInput::IsActive());
  loadControls();
  loadResolutions();
  loadAccount();
  CallAllFunctions();
  show(warningGo, false);
  show(inp_keyBindingScreen, false);
  initialized = true;
  isInitializing = false;
  hideSaveWindow();
}

void SettingsManager::translateChoices() {
  // The terms stand in the order of ShowMapAndPetsState: 0 disabled, 1 left, 2 down.
  fillChoices(_main_showMapAndPets, int(main_showMapAndPets()),
              {"UI/Words/DisableShort", "UI/Words/Left", "UI/Words/Down"});
  fillChoices(_inp_cursorMod, int(inp_cursorMod()),
              {"Settings/Input/CursorMods/Auto", "Settings/Input/CursorMods/MainArrow",
               "Settings/Input/CursorMods/Aim"});
  Destr_Init();
}

// Fills the controls without applying anything. Within Initialize `initialized` is still false, so
// showFullScreen is called there only if keepsWindow is set.
void SettingsManager::loadControls() {
  translateChoices();
#define LOAD(name, ...) setSilently(_##name, name());
  SETTINGS_TOGGLES(LOAD)
  if (keepsWindow || initialized) showFullScreen();
  setSilently(_main_language, main_language());

  setSilently(_inp_gamepadVibrIntens, inp_gamepadVibrIntens());
  setSilently(_inp_toggleMinUI, inp_toggleMinUI());
  setSilently(_inp_showTips, inp_showTips());
  setSilently(_inp_stickSens, inp_stickSens());
  setSilently(_inp_arrowsSize, inp_arrowsSize());
  setSilently(inp_gamepadIconsType, gamepadIconsType());
  // The slider counts in tenths: the option's range of 0.5 to 2.5 becomes 5 to 25, and the default
  // of 1 becomes 10.
  setSilently(_inp_cursorSize, inp_cursorSize() * 10);
  show(cursorSizeRow, !inp_cursorSystem());

  setSilently(_vid_brightness, vid_brightness());
  setSilently(_vid_fps, vid_fps());
  setSilently(_vid_otherLight, vid_otherLight());

  setSilently(_cam_speed, cam_speed());
  setSilently(_sound_volSound, sound_volSound());
  setSilently(_sound_volMusic, sound_volMusic());

  setSilently(_destr_equipPrice, destr_equipPrice());
}

// All other options are read where they are needed.
void SettingsManager::CallAllFunctions() {
  Main_OnChangeLang();
  Main_OnChangeAutotarget();
  Main_OnChangeFPSCounter();
  Main_OnChangeHidePassEffs();
  Main_OnChangeHalfInventory();
  Destr_EnableFilters();
  Destr_EquipToggle();
  Destr_DropdownEquipQuality();
  Destr_SliderEquipPrice();
  Destr_InputEquipPrice();
  Destr_EquipChangePrice();
  Destr_UnusedToggle();
  // A local copy, so the fallback to touch below can replace it before Inp_SetInputType gets it.
  InputTypes type = input_type();
  const bool isPhone = engine::platform::device() == engine::platform::Device::Phone;
  if (isPhone && type == InputTypes::GAMEPAD && engine::input::gamepads().empty())
    type = touchType();  // no gamepad is connected any more, or the player has only opened its page
  Inp_SetInputType(int(type));
  // Index 0 is the gamepad and 1 the PC, as in _inp_toggleMinUI. Touch types come before GAMEPAD
  // and have no such control.
  if (type >= InputTypes::GAMEPAD) Inp_GamepadUI_min(type == InputTypes::GAMEPAD ? 0 : 1);
  Inp_Vibration();
  Inp_RotateToMouse();
  Inp_StickFloat();
  Inp_StickRun();
  Inp_AltStickMod();
  Inp_StickSensivity();
  Inp_ArrowsSize();
  Inp_GamepadVibrIntens();
  Inp_CursorSize();
  Inp_GamepadIconsType();
  Vid_Brigtness();
  Vid_SetFPS();
  Vid_SetFullscreen();
  Vid_VSync();
  Vid_SetLight();
  Vid_SetOtherLight();
  Vid_SetCreaturesShadows();
  Vid_Blur();
  Vid_EfPois();
  Vid_EfDmg();
  Vid_Popups();
  Vid_OtherEffects();
  Cam_OnChangeSpeed();
  Cam_FollowDirection();
  Cam_Shake();
  Sound_EnableMusic();
  Sound_EnableSFX();
  SetScreenResolution();
}
