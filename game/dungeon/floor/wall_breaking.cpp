#include "engine/core/unbuilt.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"
#include "game/ui/hud/minimap.h"

void Generation::UpdateShadow() {
  const auto run = GameManager::Instance;
  if (ResacnPathOnStart && !wasUpdateShadow && sizeX > 0 && sizeY > 0 && run && run->WG)
    run->WG->GenerateFullGrid(sizeX, sizeY);

  if (!compositeCollider) {  // a place without generated walls
    wasUpdateShadow = true;
    return;
  }
  const auto paths = compositeCollider->paths();
  for (int i = 0; i < int(paths.size()); ++i) {
    auto child = i < shadowsContainer->childCount() ? shadowsContainer->child(i)
                                                    : engine::Ref<engine::SceneObject>();
    if (!child || !child->get<engine::ShadowCaster>()) {
      child = engine::createObject("child " + std::to_string(i), shadowsContainer);
      child->add<engine::ShadowCaster>();
    }
    auto outline = paths[std::size_t(i)];
    for (engine::Vec2& corner : outline) corner += compositeCollider->offset();
    child->get<engine::ShadowCaster>()->shapes({std::move(outline)});
  }
  if (!wasUpdateShadow && MinimapFowController::Instance && run &&
      run->locationType == LocationTypes::generatedDungeon)
    MinimapFowController::Instance->LoadMinimap();
  wasUpdateShadow = true;
}

void Generation::StartDelayUpdateShadow() { UNBUILT(); }

engine::Routine Generation::DelayUpdateShadow() { return UNBUILT(); }

void Generation::AddShadowsData(int x, int y, engine::Ref<engine::SceneObject> wall) { UNBUILT(); }

engine::Ref<engine::SceneObject> Generation::GetShadowTemplate(int x, int y, bool useRandomShadow,
                                                               engine::Vec3& rotation) {
  return UNBUILT();
}

std::vector<RoomSides> Generation::GetNeighbourFloor(int x, int y) const { return UNBUILT(); }

void Generation::TryCreateShadowInPoint(int x, int y) { UNBUILT(); }

void Generation::DestroyTile(int x, int y) { UNBUILT(); }

void Generation::DestroyTileFunction(int x, int y, bool& secretRoom) { UNBUILT(); }

void Generation::DestroyTile_Shadow(int x, int y) { UNBUILT(); }
