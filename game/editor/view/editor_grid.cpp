/*
 * Cycles the editor grid through its display modes, fits its mesh to the map and draws the border
 * of the usable area. A press of the button changes the mode, and applyGrid then passes it on to
 * the mesh's material through refreshGrid. That method also eases two line multipliers towards
 * values that depend on the camera's zoom, so they settle over repeated calls, and it keeps the
 * last zoom in gridZoom to measure the speed of zooming.
 */
#include "game/editor/view/editor_grid.h"

#include <algorithm>
#include <cmath>

#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/maps/model/map_model.h"

// --- Values for the shader ---

EditorGridShaderUtility::Layers EditorGridShaderUtility::GetLayerMultipliers(
    EditorGridDisplayMode mode) {
  using enum EditorGridDisplayMode;
  // Denser modes include the coarser layers, so CoarseAndMedium gives 1, 1, 0. Any value not
  // listed shows all the layers.
  switch (mode) {
    case Off:
      return {0, 0, 0};
    case CoarseOnly:
      return {1, 0, 0};
    case CoarseAndMedium:
      return {1, 1, 0};
    case AllDensities:
      break;
  }
  return {1, 1, 1};
}

void EditorGridShaderUtility::ApplyShaderModeToPropertyBlock(engine::Material& block,
                                                             EditorGridDisplayMode mode,
                                                             float major5Mul, float major10Mul) {
  const Layers layers = GetLayerMultipliers(mode);
  block.number("_Major5Mul", major5Mul);
  block.number("_Major10Mul", major10Mul);
  block.number("_LayerCoarse", layers.coarse);
  block.number("_LayerMedium", layers.medium);
  block.number("_LayerFine", layers.fine);
}

// --- InEditor_System: the grid ---

void InEditor_System::Btn_SwitchGrid() {
  // From AllDensities, (3 + 1) % 4 gives 0, which is Off again.
  constexpr int modes = int(EditorGridDisplayMode::AllDensities) + 1;
  _gridDisplayMode = EditorGridDisplayMode((int(_gridDisplayMode) + 1) % modes);
  showToggle(btn_Grid, showGrid());
  applyGrid();
}

void InEditor_System::applyGrid() {
  // Hiding happens here, because refreshGrid returns early when the mode is Off.
  gridObject->setActive(showGrid());
  refreshGrid();
  Grid_CreateBorders();
}

void InEditor_System::Grid_UpdateSize(int sizeX, int sizeY) {
  // The mesh is a square with sides of 5 units. Its texture coordinates are cells.
  constexpr float side = 5;
  const auto width = float(sizeX), height = float(sizeY);
  // For 40 cells the scale is 40 / 5 = 8, so the mesh spans 40 units and its texture coordinates
  // run from 0 to 40.
  gridObject->localScale({width / side, height / side});
  for (const auto& mesh :
       gridObject->getAllInChildren<engine::Mesh>(engine::SceneObject::Inactive::Include)) {
    mesh->vertices = {{0, 0, 0}, {side, 0, 0}, {side, side, 0}, {0, side, 0}};
    mesh->uv = {{0, 0}, {width, 0}, {width, height}, {0, height}};
    mesh->triangles = {0, 1, 2, 0, 2, 3};
  }
  refreshGrid();
}

// Draws a line around the part of the map that can be used.
void InEditor_System::Grid_CreateBorders() {
  const auto map = InEditor_Manager::Instance->CurrentMap;
  if (!map || !map->isInitialized()) return;
  const auto line = gridObject->getInChildren<engine::Line>(engine::SceneObject::Inactive::Include);
  constexpr float edge = QuarrydeepMap::Borders + 0.5f;
  const float right = float(map->SizeX()) - edge, top = float(map->SizeY()) - edge;
  line->points = {{edge, edge}, {edge, top}, {right, top}, {right, edge}};
}

// Main lines become thinner when zoomed out, and while zooming fast.
void InEditor_System::refreshGrid() {
  const auto camera = engine::CameraView::main();
  if (!showGrid() || !camera) return;
  const float seconds = engine::time::unscaledDelta();
  // Without an earlier zoom the current one is taken, so the first speed is 0.
  if (gridZoom <= 0) gridZoom = camera->size;
  // The lower limit avoids a division by zero when no time has passed.
  const float speed = std::abs(camera->size - gridZoom) / std::max(seconds, 0.0001f);
  gridZoom = camera->size;
  // The stronger effect wins: size 9 gives 0 and size 20 gives 1, while a speed of 2 gives 0 and 8
  // gives 1.
  const float fade =
      std::max(std::clamp((gridZoom - 9) / 11, 0.f, 1.f), std::clamp((speed - 2) / 6, 0.f, 1.f));
  // The limit of 1 keeps a long frame from overshooting the goals, which at full fade are 0.55 and
  // 0.3.
  const float share = std::clamp(seconds * 14, 0.f, 1.f);
  major5Mul += (1 - 0.45f * fade - major5Mul) * share;
  major10Mul += (1 - 0.7f * fade - major10Mul) * share;
  if (const auto mesh = gridObject->getInChildren<engine::Mesh>())
    EditorGridShaderUtility::ApplyShaderModeToPropertyBlock(mesh->ownMaterial(), _gridDisplayMode,
                                                            major5Mul, major10Mul);
}
