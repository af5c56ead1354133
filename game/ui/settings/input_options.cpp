// SettingsManager: the options on the input tab.
#include "engine/input/devices.h"
#include "engine/input/touch_stick.h"
#include "engine/platform/device.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/input/key_binding.h"
#include "game/input/pc_platform_input.h"
#include "game/input/player_input_manager.h"
#include "game/input/touch.h"
#include "game/ui/hud/control_tips.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

using controls::setSilently, controls::store;
using engine::Ref;
using Inactive = engine::SceneObject::Inactive;

namespace {

// Positions in TouchLayout::inputGO.
enum Panel : std::size_t { Stick, Arrows, TouchButtons, ReducedPC, ReducedGamepad };

// Both touch kinds come before the others in InputTypes. Other code depends on this order, such as
// the subtraction of 2 in Inp_SetInputType.
bool isTouch(InputTypes type) { return type == InputTypes::STICK || type == InputTypes::ARROWS; }

// One object can be used for several panels.
void showPanels(std::initializer_list<Panel> wanted) {
  if (!TouchLayout::Instance) return;
  const auto& panels = TouchLayout::Instance->inputGO;
  // Compares objects, not positions. If positions 3 and 4 hold the same object and only 3 is
  // wanted, a check by position would show it at 3 and hide it again at 4.
  for (const auto& panel : panels)
    display::show(panel, std::ranges::any_of(wanted, [&](Panel which) {
                    // A layout may have fewer panels than the enum has names. Positions beyond its
                    // end match nothing.
                    return which < panels.size() && panels[which] == panel;
                  }));
}

// Also finds controls on panels that are hidden while another device is used.
template <class Control>
Ref<Control> touchControl(Panel panel) {
  // The result is empty if the layout, the position or the panel is missing, so callers test it
  // before use.
  const auto layout = TouchLayout::Instance;
  if (!layout || panel >= layout->inputGO.size() || !layout->inputGO[panel]) return {};
  return layout->inputGO[panel]->getInChildren<Control>(Inactive::Include);
}

// Gamepad and PC each have a toggle for the same option.
void storeTwins(const char* key, const std::vector<Ref<engine::Toggle>>& twins, int index) {
  // The cast turns a negative index into a huge one, so this single test rejects both ends of the
  // range.
  if (std::size_t(index) >= twins.size()) return;
  store(key, twins[std::size_t(index)]);
  // The twin that was not clicked must follow, or it would show the old value and store that when
  // it is used next.
  setSilently(twins, twins[std::size_t(index)]->value());
}

}  // namespace

// --- Kind of input ---

void SettingsManager::showInputType(int index) {
  // Changes only what the tab shows and stores nothing. The chosen icon is white and the others
  // are dimmed.
  for (int i = 0; i < std::ssize(inp_types); ++i)
    inp_types[i]->get<engine::Image>()->colour =
        i == index ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.6f, 0.6f, 0.5f, 1};
  for (int i = 0; i < std::ssize(inp_typeScreens); ++i)
    display::show(inp_typeScreens[i], i == index);
  display::show(inp_keyBindingButton, !isTouch(InputTypes(index)));
  display::show(inp_stickButSettings, isTouch(InputTypes(index)) && GameManager::Instance);
}

// Order matters here: the old kind is needed for the sound, the new one must be stored before the
// panels are updated, and the handlers called in between run in silent mode.
void SettingsManager::Inp_SetInputType(int index) {
  const auto type = InputTypes(index);
  showInputType(index);
  // This has to precede the storing of the new kind, or the comparison would find no change and
  // the sound would never play.
  if (type != input_type() && initialized && display::isShown(SettingsGO) &&
      SFXController::Instance)
    SFXController::Instance->PlaySFX(sfx_onChangeTab, 1);
  // The previous mode is kept and put back at the end, so a caller that was already silent stays
  // silent.
  const bool wasSilent = std::exchange(silentMode, true);

  // Remembers the last touch kind separately. Switching to a gamepad or keyboard leaves it as it
  // was.
  if (isTouch(type)) storeOption(keys::inp_sensType, index);
  // On a PC, the type changes whenever another device is used, which must not affect aiming.
  if (!PcPlatformInput::IsActive() && FileBasedPrefs::GetInt(keys::input, 0) != index)
    storeOption(keys::autoTarget, int(type != InputTypes::PC));
  // The handler called next stores whatever the toggle shows. Without this update, it would
  // overwrite the new option with the old state.
  setSilently(_main_autoTarget, main_autoTarget());
  Main_OnChangeAutotarget();
  // From here on, input_type() gives the new kind, which GamepadUI_hide relies on when
  // ChangeInputType calls it.
  storeOption(keys::input, index);

  for (const auto& hint : engine::findAll<ActiveIfGamepad>()) hint->enabled();
  if (KeyBinding::Instance) KeyBinding::Instance->ForcedEnableGamepad(type == InputTypes::GAMEPAD);
  ChangeInputType(index);
  if (PlayerInputManager::Instance) PlayerInputManager::Instance->UpdateSlots(0);
  // The twin toggles count from 0 without the touch kinds, so kind 2 uses twin 0 and kind 3 uses
  // twin 1.
  if (!isTouch(type))
    Inp_ControlTips(index - 2);
  else if (ControlTips::Instance)
    ControlTips::Instance->UpdateWithSettings();
  // On a PC, the keyboard stays enabled, so that pressing a key switches back from a gamepad.
  if (engine::platform::hasTouchScreen() && !PcPlatformInput::IsActive() &&
      !KeyBinding::isSplitScreen())
    KeyBinding::GetPlayer(0)->usesKeyboard = type == InputTypes::PC;
  silentMode = wasSilent;
}

// Touch needs two panels: the one for movement and the one with the buttons. For the other kinds,
// GamepadUI_hide decides.
void SettingsManager::ChangeInputType(int index) {
  if (!TouchLayout::Instance) return;
  const auto type = InputTypes(index);
  if (isTouch(type))
    showPanels({type == InputTypes::STICK ? Stick : Arrows, TouchButtons});
  else
    GamepadUI_hide();
  // Main_OnChangeAutotarget also sets this button, but in Inp_SetInputType it runs before the new
  // kind is stored, so the final state is set here.
  display::show(TouchLayout::Instance->sensChangeTargetButton, isTouch(type) && !main_autoTarget());
}

void SettingsManager::GamepadUI_hide() {
  // An empty list hides all panels, including those for touch. That is why both callers in this
  // class check for a touch kind first.
  if (!inp_toggleMinUI() || isTouch(input_type())) return showPanels({});
  showPanels({input_type() == InputTypes::PC ? ReducedPC : ReducedGamepad});
}

void SettingsManager::Inp_GamepadUI_min(int index) {
  click();
  storeTwins(keys::uiMin, _inp_toggleMinUI, index);
  if (!isTouch(input_type())) GamepadUI_hide();
}

void SettingsManager::Inp_ControlTips(int index) {
  click();
  storeTwins(keys::showInpTips, _inp_showTips, index);
  // OnChosen is for a choice by the player. Inp_SetInputType calls this method in silent mode and
  // so skips it.
  if (!silentMode) ControlTips::OnChosen();
  if (ControlTips::Instance) ControlTips::Instance->UpdateWithSettings();
}

// --- Touch ---

void SettingsManager::Inp_StickFloat() {
  click();
  store(keys::stick, _inp_stickFloat);
  // The panel may be missing, but the option is stored by then in any case. The stick is placed
  // again because its mode has changed.
  if (const auto stick = touchControl<engine::TouchStick>(Stick)) {
    stick->followsThumb = inp_stickFloat();
    stick->reposition();
  }
}

void SettingsManager::Inp_StickRun() {
  click();
  store(keys::stickRun, _inp_stickRun);
  if (const auto stick = touchControl<engine::TouchStick>(Stick))
    stick->runsByTilt = inp_stickRun();
}

void SettingsManager::Inp_StickSensivity() {
  store(keys::sens, _inp_stickSens);
  if (const auto stick = touchControl<engine::TouchStick>(Stick)) {
    // Limits only the factor in use: a stored 9 acts as 7, while the option itself stays 9.
    stick->radiusFactor = std::clamp(inp_stickSens(), 1.5f, 7.f);
    stick->reposition();
  }
}

void SettingsManager::Inp_ArrowsSize() {
  store(keys::arrows, _inp_arrowsSize);
  // Scales the whole object of the arrows, between half and one and a half times its size.
  if (const auto pad = touchControl<MovementArrows>(Arrows))
    pad->object().localScale(std::clamp(inp_arrowsSize(), 0.5f, 1.5f));
}

// --- Gamepad ---

void SettingsManager::Inp_Vibration() {
  click();
  store(keys::gamepadVibration, _main_vibration);
  // One intensity serves both kinds of vibration, so the slider stays usable until both are off.
  // Inp_VibrationUI repeats this rule for the other toggle.
  controls::allow(_inp_gamepadVibrIntens, main_vibration() || main_vibration_UI());
}

void SettingsManager::Inp_VibrationUI() {
  click();
  store(keys::gamepadVibrationUI, _main_vibration_UI);
  controls::allow(_inp_gamepadVibrIntens, main_vibration() || main_vibration_UI());
}

void SettingsManager::Inp_GamepadIconsType() {
  click();
  if (!KeyBinding::Instance) return;
  // Only the player's own choice is stored. A detected type would apply to all later gamepads.
  if (!isInitializing) store(keys::gamepadStyle_forced, inp_gamepadIconsType);
  // The type must be set before the icons are updated, as they are refreshed for the active
  // gamepad.
  KeyBinding::Instance->activeGamepadType = KeyBinding::GamepadType(gamepadIconsType());
  KeyBinding::Instance->ForcedUpdateAllIcons();
}

void SettingsManager::Inp_GamepadVibrIntens() {
  store(keys::gamepadVibrIntens, _inp_gamepadVibrIntens);
}

// --- Mouse ---

void SettingsManager::Inp_RotateToMouse() { click(); }

void SettingsManager::Inp_CursorSize() {
  // The slider counts in tenths: position 12 is stored as 1.2.
  if (_inp_cursorSize) storeOption(keys::inp_cursorSize, _inp_cursorSize->value() * 0.1f);
  if (CustomCursorManager::Instance) CustomCursorManager::Instance->UpdateSize();
}

void SettingsManager::Inp_OnUpdateCursorMod() {
  store(keys::set_cursorMod, _inp_cursorMod);
  Inp_OnChangeCursorMod();
}

void SettingsManager::Inp_OnUpdateCursorSystem() {
  store(keys::set_cursorSystem, _inp_cursorSystem);
  Inp_OnChangeCursorMod();
}

// Shared by both cursor toggles, which store their option first because the new state is read
// here. The row for the size is hidden while the system's cursor is used.
void SettingsManager::Inp_OnChangeCursorMod() {
  click();
  if (CustomCursorManager::Instance) CustomCursorManager::Instance->followOptions();
  display::show(cursorSizeRow, !inp_cursorSystem());
}
