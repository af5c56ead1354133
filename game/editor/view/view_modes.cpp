// InEditor_System: toggles and modes of the toolbar, and their shortcuts.
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/placing/held_keys.h"
#include "game/editor/view/tool_looks.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/window_layer.h"

using Manager = InEditor_Manager;
using Prefs = FileBasedPrefs;

namespace {

// Preference keys
constexpr char gridModeKey[] = "editor_gridDisplayMode", oldGridKey[] = "editor_showGrid",
               shadowsKey[] = "editor_showShadows", lightKey[] = "editor_generateLight",
               bordersKey[] = "editor_wallsBorders", snapKey[] = "editor_snapToGrid",
               collisionsKey[] = "editor_checkColls", axisKey[] = "editor_axisMod";

// Callers need an existing manager, since the instance is not checked.
Manager& manager() { return *Manager::Instance; }

}  // namespace

// --- Stored settings ---

void InEditor_System::LoadEditorPrefs() {
  using enum EditorGridDisplayMode;
  // The default of -1 lies outside the modes, so a missing key and a bad number such as 7 both
  // lead to the older on/off key. If that is missing too, its default of 1 shows all the lines.
  const int mode = Prefs::GetInt(gridModeKey, -1);
  if (mode >= int(Off) && mode <= int(AllDensities))
    _gridDisplayMode = EditorGridDisplayMode(mode);
  else
    _gridDisplayMode = Prefs::GetInt(oldGridKey, 1) == 1 ? AllDensities : Off;
  // On a first start, shadows and collision checks are on, while light, wall borders and snapping
  // are off. Only a stored 1 counts as on.
  autoupdateShadows = Prefs::GetInt(shadowsKey, 1) == 1;
  generateLight = Prefs::GetInt(lightKey, 0) == 1;
  wallsBorders = Prefs::GetInt(bordersKey, 0) == 1;
  snapToGrid = Prefs::GetInt(snapKey, 0) == 1;
  checkObjColls = Prefs::GetInt(collisionsKey, 1) == 1;
}

void InEditor_System::SaveEditorPrefs() {
  // The older grid key is not written, as this one takes precedence when loading.
  Prefs::SetInt(gridModeKey, int(_gridDisplayMode));
  Prefs::SetInt(shadowsKey, autoupdateShadows);
  Prefs::SetInt(lightKey, generateLight);
  Prefs::SetInt(bordersKey, wallsBorders);
  Prefs::SetInt(snapKey, snapToGrid);
  Prefs::SetInt(collisionsKey, checkObjColls);
  // The selection mode belongs to the manager, so LoadEditorPrefs leaves it out and storedAxisMod
  // reads it separately.
  Prefs::SetInt(axisKey, int(manager().selectionMod));
}

int InEditor_System::storedAxisMod() { return Prefs::GetInt(axisKey, 0); }

// --- Toggles ---

void InEditor_System::showToggle(const Button& button, bool on) const {
  showTool(button, on ? btnColor_On : btnColor_Off, on);
}

void InEditor_System::showToggles() {
  showToggle(btn_Grid, showGrid());
  showToggle(btn_Shadows, autoupdateShadows);
  UpdateLightButtonVisual();
  showToggle(btn_WallsBorders, wallsBorders);
  showToggle(btn_SnapToGrid, snapToGrid);
  showToggle(btn_checkColls, checkObjColls);
}

// Shadows are rebuilt only when they become visible, but those of the mobs are updated in both
// cases.
void InEditor_System::showShadows() {
  manager().shadowsParent->setActive(autoupdateShadows);
  if (autoupdateShadows) manager().RegenerateShadows();
  manager().UpdateMobsShadows();
}

void InEditor_System::Btn_SwitchShadows() {
  autoupdateShadows = !autoupdateShadows;
  showToggle(btn_Shadows, autoupdateShadows);
  showShadows();
}

void InEditor_System::Btn_SwitchSnapToGrid() {
  snapToGrid = !snapToGrid;
  showToggle(btn_SnapToGrid, snapToGrid);
}

void InEditor_System::Btn_SwitchCheckColls() {
  checkObjColls = !checkObjColls;
  showToggle(btn_checkColls, checkObjColls);
}

// --- Modes ---

void InEditor_System::showAxisMod(int index) {
  const Button buttons[] = {btn_axisMove, btn_axisRotate, btn_axisScale};
  // Index 0 has no button here, so it clears all three. Index 2 marks btn_axisRotate, which is at
  // position 1.
  for (int i = 0; i < 3; ++i) showChosen(buttons[i], i + 1 == index);
}

void InEditor_System::Btn_ChangeAxisMod(int index) {
  // Choosing the active mode again switches it off: with mode 2 active, index 2 becomes 0.
  if (Manager::SelectionMods(index) == manager().selectionMod) index = 0;
  showAxisMod(index);
  manager().EnableCursorMod();  // otherwise, clicks would place things instead of selecting them
  manager().ChangeSelectionMod(Manager::SelectionMods(index));
  manager().UpdateCursorIndicator();
  // Changing from one axis mode to another keeps the selected tiles, and only going back to 0
  // drops them.
  if (index == 0) manager().ResetTilesSelection();
}

void InEditor_System::Btn_EnableCursorMod() {
  showAxisMod(0);
  manager().EnableCursorMod();
  manager().UpdateCursorIndicator();
}

void InEditor_System::Btn_ChangeBrushType(int index) {
  _brushType = BrushTypes(index);
  manager().ResetTilesSelection();
  const auto size = manager().GetBrushSize();
  // Fill works with size one only, so a larger brush shrinks when Fill is chosen. A disabled size
  // also becomes one, whatever the brush type.
  if (size == Manager::BrushSizes::_disabled ||
      (size > Manager::BrushSizes::one && _brushType == BrushTypes::Fill))
    manager().SwitchBrushSize(int(Manager::BrushSizes::one));
  // Comes last so that the buttons reflect a size changed just above.
  UpdateBrushButtonsVisual();
}

void InEditor_System::UpdateBrushButtonsVisual() {
  // Outside tile drawing no brush button is lit, although _brushType keeps its value.
  const bool draws = manager().IsTileDrawModeActive();
  showToggle(btn_brushBase, draws && _brushType == BrushTypes::Brush);
  showToggle(btn_brushEraser, draws && _brushType == BrushTypes::Eraser);
  showToggle(btn_brushFill, draws && _brushType == BrushTypes::Fill);
}

// --- Keys ---

void InEditor_System::readHotkeys() {
  const auto keyReleased = editorToolKeyReleased;
  if (keyReleased("G")) Btn_SwitchGrid();
  if (keyReleased("L")) Btn_SwitchLight();
  if (keyReleased("T")) Btn_SwitchCheckColls();
  if (manager().CurrentTab() == Manager::Tabs::Tiles) {
    // Keys count from 1 and sizes from 0, so "4" selects size 3.
    const char* const sizes[] = {"1", "2", "3", "4"};
    for (int i = 0; i < 4; ++i)
      if (keyReleased(sizes[i])) manager().SwitchBrushSize(i);
    // Combinations of Ctrl with these letters must not change the brush or the tile mode.
    const bool ctrl = editorCtrlHeld();
    if (keyReleased("B") && !ctrl) Btn_ChangeBrushType(int(BrushTypes::Brush));
    if (keyReleased("V") && !ctrl) Btn_ChangeBrushType(int(BrushTypes::Eraser));
    if (keyReleased("F") && !ctrl) Btn_ChangeBrushType(int(BrushTypes::Fill));
    if (keyReleased("C") && !ctrl) manager().ChangeTilesMod(int(manager().GetTilesMod()) + 1);
  }
  // The position is the mode: Q is 0, W is 1, E is 2 and R is 3. Pressing the key of the active
  // mode again returns to 0, through Btn_ChangeAxisMod.
  const char* const axes[] = {"Q", "W", "E", "R"};
  const int count = manager().DrawedObject ? 3 : 4;  // R rotates what will be placed
  for (int i = 0; i < count; ++i)
    if (keyReleased(axes[i])) Btn_ChangeAxisMod(i);
  // The editor cannot be used with a gamepad, but a player who has only that can leave it.
  const auto& pressed = KeyBinding::Instance->InputData().WasPressed;
  // An open window has its own use for B, so leaving the editor is possible only when no window
  // layer is open.
  if (!WindowLayer::innermost() && (pressed.Btn_B.triggered() || pressed.Btn_Start.triggered()))
    Btn_ExitEditor();
}
