// InEditor_System: lines along the walls.
#include "engine/physics/collider.h"
#include "engine/render/tilemap.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"

// Only shows or hides the lines. While they are off refreshWallsBorders does nothing, and the next
// call after switching on catches up if the walls have changed.
void InEditor_System::Btn_SwitchWallsBorders() {
  wallsBorders = !wallsBorders;
  showToggle(btn_WallsBorders, wallsBorders);
  bordersContainer->setActive(wallsBorders);
}

void InEditor_System::refreshWallsBorders() {
  const auto walls = InEditor_Manager::Instance->tilemap_Walls;
  // The stored version avoids rebuilding the lines while the tilemap is unchanged.
  if (!wallsBorders || walls->version() == borderedVersion) return;
  borderedVersion = walls->version();
  const auto paths = walls->object().get<engine::CompositeCollider>()->paths();
  engine::destroyChildren(*bordersContainer, int(paths.size()));
  // Existing lines are reused by index: with 3 lines and 5 paths, 0 to 2 get new points and 3 and
  // 4 are spawned.
  for (int i = 0; i < int(paths.size()); ++i) {
    const auto border = i < bordersContainer->childCount()
                            ? bordersContainer->child(i)
                            : engine::spawn(prefab_wallBorder, bordersContainer);
    border->get<engine::Line>()->points = paths[std::size_t(i)];
  }
}
