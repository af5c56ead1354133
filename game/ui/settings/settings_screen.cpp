// SettingsManager: the window with its tabs and questions.
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/input/rebinding.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"

using display::isShown;
using engine::Ref;
using engine::SceneObject;
using engine::texts::translate;
namespace selection = engine::selection;

namespace {

// The countdown shows one less than the seconds left, so 10 gives the texts 9 down to 0.
constexpr int secondsToKeep = 10;

// Finds the label among inactive objects too, so the text can be written whether or not the
// question is on screen. Without warningGo it does nothing.
void writeWarning(const SettingsManager& settings, const std::string& text) {
  if (!settings.warningGo) return;
  display::write(settings.warningGo->getInChildren<engine::Label>(SceneObject::Inactive::Include),
                 text);
}

// The number of a tab is its place in tabs_buttons. A tab beyond the end of that list gives null
// instead of reading past it.
Ref<SceneObject> buttonOf(const SettingsManager& settings, SettingsManager::tabs tab) {
  const auto index = std::size_t(tab);
  return index < settings.tabs_buttons.size() ? &settings.tabs_buttons[index]->object() : nullptr;
}

Ref<KeyBinding_UI> keyList(const SettingsManager& settings) {
  if (!settings.inp_keyBindingScreen) return {};
  return settings.inp_keyBindingScreen->getInChildren<KeyBinding_UI>(
      SceneObject::Inactive::Include);
}

// True while the field for a new nickname is open. Btn_Close and SelectTab then cancel that entry
// first.
bool isNaming(const SettingsManager& settings) {
  return settings.login_fieldNewNickname && settings.login_fieldNewNickname->object().isActive();
}

// Moves the bar by up to 2 per second in unscaled time, so the speed doesn't depend on the frame
// rate: a stick at 0.5 for 0.1 s adds 0.1.
void scrollFilters(SettingsManager& settings) {
  if (settings._tab != SettingsManager::tabs::destroyFilters || !settings.destr_scroll ||
      !KeyBinding::Instance)
    return;
  const float stick = KeyBinding::Instance->InputData().rotateDirection.y;
  if (stick == 0) return;
  engine::ScrollBar& bar = *settings.destr_scroll;
  bar.value(bar.value() + stick * 2 * engine::time::unscaledDelta());
}

}  // namespace

// The first instance becomes the shared one. A later one returns before any setup, and started()
// skips it as well.
void SettingsManager::created() {
  if (Instance) return;
  Instance = this;
  CustomCursorManager::ensureInstance();
  Initialize();
  initialized = false;  // so that opening the first tab makes no sound
  SelectTab(tabs::main);
  initialized = true;
}

// Applies the input type, which a run that has just started doesn't know yet.
void SettingsManager::started() {
  if (Instance == this) ChangeInputType(int(input_type()));
}

// Stays silent until created() has finished, so handlers that run during the setup make no sound.
void SettingsManager::click() const {
  if (initialized && !silentMode) show::click();
}

// --- Window and tabs ---

void SettingsManager::ShowSettings(bool show) {
  if (!show) {  // next time, the window opens with its tabs
    // Leaving with an open question counts as a refusal. For a resolution, this stops the
    // countdown and brings the old one back.
    if (!closed) WarningClose();
    display::show(inp_keyBindingScreen, false);
  }
  display::show(SettingsGO, show);
  if (show) OnShowMethod();
}

void SettingsManager::OnShowMethod() {
  loadControls();  // options can also change outside this window
  showInputType(int(input_type()));
  // The main tab starts at its default control, any other tab at its own button.
  selection::set(_tab == tabs::main ? def_settings : buttonOf(*this, _tab));
}

// Closes one thing per call: an open nickname entry is cancelled and the window stays. During a
// run, GameManager closes the window, as it has its own ShowSettings.
void SettingsManager::Btn_Close() {
  if (isNaming(*this))
    LoginButton_ChangeNicknameCancel();
  else if (GameManager::Instance)
    GameManager::Instance->ShowSettings(false);
  else
    ShowSettings(false);
}

// Only the top window handles the buttons.
bool SettingsManager::ReadButtons(const InputDataTriggers& pressed) {
  // The order of the branches is the order of the layers: question, key list, controlMapper, then
  // the window itself. The result is true only if B was pressed with none of the upper ones shown,
  // so a B that closes a question doesn't close the window too.
  const bool back = pressed.Btn_B.triggered(), reset = pressed.Btn_Y.triggered();
  if (isShown(warningGo)) {
    if (pressed.Btn_A.triggered()) WarningConfirm();
    if (back) WarningClose();
  } else if (isShown(inp_keyBindingScreen)) {
    if (back) Inp_CloseKeyBinding();
    if (reset) Inp_ResetBindingButton();
  } else if (isShown(controlMapper)) {
    // B doesn't close this one, it just moves the selection to its default control.
    if (back) selection::set(controlMapperDefault);
  } else {
    if (reset) ResetAllSettings();
    scrollFilters(*this);
    return back;
  }
  return false;
}

// Both lists are indexed by the number of the tab, so their order has to match the enum. Buttons
// of other tabs are dimmed to half brightness.
void SettingsManager::SelectTab(tabs tab) {
  if (isNaming(*this)) LoginButton_ChangeNicknameCancel();
  for (std::size_t i = 0; i < tabs_buttons.size(); ++i)
    tabs_buttons[i]->colour =
        tabs(i) == tab ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
  for (std::size_t i = 0; i < tabs_objects.size(); ++i)
    display::show(tabs_objects[i], tabs(i) == tab);
  // _tab still holds the previous tab here, so selecting the same tab again is silent. The
  // assignment has to stay below this check.
  if (tab != _tab && initialized && SFXController::Instance)
    SFXController::Instance->PlaySFX(sfx_onChangeTab, 1);
  _tab = tab;
  if (tab == tabs::destroyFilters && !qualityWasCalled) start(UpdDestQuality());
  if (tab == tabs::account) Login_UpdateLinks();
}

// --- Keys and touch controls ---

void SettingsManager::Inp_ButKeyBinding() {
  click();
  display::show(inp_keyBindingScreen, true);
  // The list is looked up among inactive objects too, and is prepared after its screen has been
  // shown.
  if (const auto list = keyList(*this)) list->RemapperInitialize();
}

void SettingsManager::Inp_CloseKeyBinding() {
  click();
  display::show(inp_keyBindingScreen, false);
  if (inp_keyBindingButton) selection::set(inp_keyBindingButton);
}

void SettingsManager::Inp_ResetKeyBinding() {
  click();
  if (KeyBinding::Instance) KeyBinding::Instance->Button_RemoveBinding();
  // Comes after the bindings are removed, so that the list is set up from the new state.
  if (const auto list = keyList(*this)) list->Initialize();
}

void SettingsManager::SetKeyBindingSelectedObject() { selection::set(cachedSelectedObj); }

void SettingsManager::Inp_StickPosSettings() {
  if (TouchLayout::Instance)
    TouchLayout::Instance->StickSettings(true);
  else
    display::show(inp_stickButSettings, false);
}

// --- Warning ---

// While a question is open, its type must not change, as the answer depends on it.
void SettingsManager::Inp_ResetBindingButton() {
  if (!closed) return;
  curWarnType = warningType::input_reset;
  WarningShow();
}

void SettingsManager::ResetAllSettings() {
  if (!closed) return;
  curWarnType = warningType::main_reset;
  WarningShow();
}

// Callers set curWarnType first, as it decides the text here and the action in WarningConfirm and
// WarningClose. A second question is ignored while one is open.
void SettingsManager::WarningShow() {
  if (!initialized || !closed) return;
  closed = false;
  // Remembered so that a refused reset, or a confirmed reset of the keys, can return to the
  // control that was selected before.
  cachedSelectedObj = selection::last();
  display::show(warningGo, true);
  switch (curWarnType) {
    case warningType::main_reset:
      return writeWarning(*this, translate("Settings/Warning/ResetSettings"));
    case warningType::input_reset:
      return writeWarning(*this, translate("Settings/KeyBinding/ResetWarningText"));
    case warningType::resolution:
      // An earlier countdown must not go on beside the new one, or it would answer the new
      // question too early.
      stop(tempCoroutine);
      tempCoroutine = start(countDown());
  }
}

engine::Routine SettingsManager::countDown() {
  // The test sees 10 and the body 9, so ten texts from 9 to 0 are shown for a real second each.
  // With no answer by then, the resolution is reverted.
  for (int left = secondsToKeep; left-- > 0;) {
    writeWarning(
        *this, translate("Settings/Warning/SaveSettings") + "\n(" + std::to_string(left) + "...)");
    co_await engine::realSeconds(1);
  }
  // WarningClose stops tempCoroutine, which is this very routine. Clearing the handle first keeps
  // the routine from stopping itself halfway through the call.
  tempCoroutine = {};
  WarningClose();
}

void SettingsManager::WarningConfirm() {
  if (!WindowLayer::wasRead()) return;
  display::show(warningGo, false);  // first, so that controls below can be selected again
  closed = true;
  switch (curWarnType) {
    case warningType::main_reset:
      // The options are reset before Initialize, so that the window is set up again from the reset
      // values.
      StaticResetAllSettings();
      Initialize();
      return selection::set(def_settings);
    case warningType::input_reset:
      Inp_ResetKeyBinding();
      return SetKeyBindingSelectedObject();
    case warningType::resolution:
      // Without this, the countdown would go on and revert the resolution that has just been
      // accepted.
      stop(tempCoroutine);
      keepResolution();
      return selection::set(buttonOf(*this, tabs::video));
  }
}

// Refusing a reset changes no option, while refusing a resolution reverts it. curWarnType keeps
// its last value after an answer, so call this only while a question is open, as ShowSettings
// checks with closed.
void SettingsManager::WarningClose() {
  display::show(warningGo, false);
  closed = true;
  switch (curWarnType) {
    case warningType::main_reset:
    case warningType::input_reset:
      return SetKeyBindingSelectedObject();
    case warningType::resolution:
      stop(tempCoroutine);
      revertResolution();
      return selection::set(buttonOf(*this, tabs::video));
  }
}
