/*
 * Rewrites the status labels from the current state of the manager, the system and the main camera
 * whenever frame() runs. It stores nothing between calls, so there is nothing to notify when the
 * map changes. Without an open map, only the file label is updated and the others keep their last
 * text.
 */
#include "game/editor/core/status_line.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/maps/model/map_model.h"

COMPONENT(InEditor_StatusLine, file, cell, counts, zoom, mapTitle)

namespace texts = engine::texts;

// The translation itself is the pattern into which the values are put, so each language can order
// them differently.
static std::string describe(const char* term, std::initializer_list<engine::Argument> values) {
  return texts::format(texts::translate(term), values);
}

// Ignores inactive things, which belong to undone steps.
static int countPlaced(const engine::SceneObject& root) {
  // Counts direct children only. Parts of a placed thing are not counted separately.
  int count = 0;
  for (const engine::SceneObject* thing : root.children()) count += thing->isActive();
  return count;
}

void InEditor_StatusLine::frame() {
  const auto manager = InEditor_Manager::Instance;
  const auto system = InEditor_System::Instance;
  const auto camera = engine::CameraView::main();
  if (!manager->CurrentMap) return file->text(texts::translate("UI/MapEditor/NoMap"));
  mapTitle->text(engine::plainText(manager->MapManifestTitle));
  file->text(system->wasMapSavedBefore() ? engine::plainText(InEditor_System::GetFileNameFromPath(
                                               system->currentMapPath(), true))
                                         : texts::translate("UI/MapEditor/Unsaved"));
  const engine::Vec2 mouse = camera->toWorld(engine::input::mouse());
  // Rounding to the nearest number means that cells are centred on whole coordinates: 2.6 belongs
  // to cell 3, and 2.4 to cell 2.
  cell->text(describe("UI/MapEditor/Cell",
                      {engine::toIntNearest(mouse.x), engine::toIntNearest(mouse.y)}));
  counts->text(describe("UI/MapEditor/Counts", {countPlaced(*manager->ObjectsParent),
                                                countPlaced(*manager->CreaturesParent)}));
  constexpr float usual = 5;  // half the view's height in the game, in cells
  // A larger view means a smaller zoom: a camera size of 5 gives 100, 10 gives 50 and 2.5 gives
  // 200.
  zoom->text(describe("UI/MapEditor/Zoom", {engine::toIntNearest(100 * usual / camera->size)}));
}
