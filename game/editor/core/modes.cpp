// InEditor_Manager: the modes chosen on the toolbar.
#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/view/tool_looks.h"
#include "game/foundation/prefs.h"
#include "game/maps/model/map_model.h"
#include "game/monsters/mob.h"

// --- Shadows ---

void InEditor_Manager::RegenerateShadows() {
  if (CurrentMap) CurrentMap->GenerateShadows(shadowsParent, shadowPrefab);
}

void InEditor_Manager::UpdateMobsShadows() {
  for (const auto& mob : engine::findAll<Mob>())
    mob->EnableShadows(InEditor_System::Instance->autoupdateShadows);
}

void InEditor_Manager::ResetShadows() {
  if (CurrentMap) CurrentMap->RemoveShadows();
  DestroyChildsAfter(shadowsParent, 0);
  UpdateMobsShadows();
}

// --- Cursor and handles ---

void InEditor_Manager::EnableCursorMod() {
  DrawedObject = {};
  DrawedTile = nullptr;
  oldIndex = -1;
  showChoice(-1);
  SwitchBrushSize(int(BrushSizes::_disabled));
  ChangeSelectionMod(SelectionMods::_None);
}

void InEditor_Manager::UpdateCursorIndicator() {
  const auto system = InEditor_System::Instance;
  // The collider of the walls is only needed for placing things. Without it, drawing is faster.
  tilemap_Walls->object().get<engine::CompositeCollider>()->setEnabled(bool(DrawedObject));
  showTool(system->btn_enableCursor, CursorMod() ? system->btnColor_On : system->btnColor_Off,
           CursorMod());
  if (CursorMod()) return DestroyChildsAfter(brushParent, 0);
  ResetTilesSelection();  // otherwise, the selection's handle would block drawing
  clearSelection();       // even while Shift is held
  Cursor_SelectObject({});
}

void InEditor_Manager::ChangeSelectionMod(SelectionMods mod) {
  selectionMod = mod;
  UpdateAxisPosition();
}

// --- Drawing tiles ---

void InEditor_Manager::SwitchBrushSize(int index) {
  const auto system = InEditor_System::Instance;
  if (index >= 0 && index == int(_currentBrushSize)) return SelectTile(-1, false);
  for (int i = 0; i < std::ssize(brushButtons); ++i)
    showChosen(brushButtons[std::size_t(i)], i == index);
  _currentBrushSize = BrushSizes(index);
  if (index >= 0) {
    UpdateBrush(0);
    if (!DrawedTile) SelectTile(0, true);
    using enum InEditor_System::BrushTypes;
    if (index > 0 && system->BrushType() == Fill) system->Btn_ChangeBrushType(int(Brush));
  }
  system->UpdateBrushButtonsVisual();
}

void InEditor_Manager::ChangeTilesMod(int tileMod) {
  if (tileMod > int(TilesType::Walls)) tileMod = int(TilesType::Floor);
  _tilesMod = TilesType(tileMod);
  for (int i = 0; i < std::ssize(tileBtnMods); ++i)
    showChosen(tileBtnMods[std::size_t(i)], i == tileMod);
  const bool hasLayers = _tilesMod != TilesType::Walls;
  tileLayerBtnRoot->setActive(hasLayers);
  for (const auto& toggle : {tgl_drawOverWalls, tgl_drawOverOtherLayers})
    toggle->object().parent()->setActive(hasLayers);  // includes the label
  GenerateTileButtons();
  SelectTile(-1, false);
  FileBasedPrefs::SetInt("editor_tilesMod", tileMod);
}
