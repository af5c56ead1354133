#include "game/dungeon/objects/props.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/in_editor.h"
#include "game/items/drop.h"
#include "game/maps/play.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"

COMPONENT(ObjectBridge, leftBottom, rightTop, replaceTile, replaceTile_minimap, targetLayer,
          targetLayerEffect)
COMPONENT(AutoRotateObject, speed)
COMPONENT(AutoRotator, speed)
COMPONENT(CoinsMagnet, smoothTime, velocity)
COMPONENT(ArrowChangeZone, changeSpeed)
COMPONENT(AnimatorEvent_EnableObject, targetObject, ActivateEvent)
COMPONENT(AutoAddInGM, autoSetLvls, modifier)

using engine::Int2;
using engine::Ref;
using engine::Vec2;

namespace {

Int2 cellOf(const engine::SceneObject& object) {
  return {engine::toIntTowardZero(object.position().x),
          engine::toIntTowardZero(object.position().y)};
}

Int2 swappedIf(bool turned, Int2 corner) { return turned ? Int2{corner.y, corner.x} : corner; }

Ref<engine::Tilemap> layerOf(GridController& layers, QD_Tile::QD_TileType type) {
  if (type == QD_Tile::QD_TileType::movementObstacle) return layers.tilemap_movementObstacles();
  return type == QD_Tile::QD_TileType::water ? layers.tilemap_waterLayer() : nullptr;
}

// Players' maps have no generator, but their own grid.
Ref<GridController> layersOfFloor() {
  if (const auto generator = Generation::Instance) return generator->gridController;
  const auto map = CustomMapManager::Current();
  return map ? map->gridController : nullptr;
}

void turn(engine::SceneObject& object, float degrees) {
  object.localAngle(std::fmod(object.localAngle() + degrees, 360.f));
}

}  // namespace

// --- Bridges ---

void ObjectBridge::started() {
  const auto layers = layersOfFloor();
  if (isInEditor() || !layers) return;
  const auto layer = layerOf(*layers, targetLayer);
  if (!layer) return;
  bool turned = false;
  for (const Int2 cell : GetBridgeTiles(turned)) {
    if (!layer->has(cell)) continue;
    layer->set(cell, replaceTile);
    if (Generation::Instance) Generation::Instance->bridgeTiles.push_back(cell);
    if (replaceTile_minimap) layers->tilemap_minimapOverlay()->set(cell, replaceTile_minimap);
  }
  const Vec2 corner = Vec2(object().position()) + Vec2(swappedIf(turned, leftBottom));
  const Vec2 size = swappedIf(turned, rightTop - leftBottom);
  WorldGrid::RegenerateArea(engine::Rect{corner.x, corner.y, size.x, size.y});
}

std::vector<Int2> ObjectBridge::GetBridgeTiles(bool& isRotated) const {
  isRotated = IsRotated90DegreesZ(object().angle());
  const Int2 from = cellOf(object()) + swappedIf(isRotated, leftBottom);
  const Int2 to = cellOf(object()) + swappedIf(isRotated, rightTop);
  std::vector<Int2> cells;
  for (int x = from.x; x < to.x; ++x)
    for (int y = from.y; y < to.y; ++y) cells.push_back({x, y});
  return cells;
}

bool ObjectBridge::IsRotated90DegreesZ(float angleZ) {
  return std::abs(std::remainder(angleZ - 90, 180.f)) < 45;
}

void ObjectBridge::CollectSelectionGizmos(std::vector<engine::Rect>& shapes) const {
  bool turned = false;
  for (const Vec2 cell : GetBridgeTiles(turned))
    shapes.push_back({cell.x - 0.45f, cell.y - 0.45f, 0.9f, 0.9f});
}

// --- Small things ---

void AutoRotateObject::physicsStep() { turn(object(), speed); }

void AutoRotator::physicsStep() {
  if (!isInEditor()) turn(*myTransform, speed);
}

void CoinsMagnet::triggerStayed(engine::Collider& other) {
  engine::SceneObject& thing = other.object();
  engine::log::info("coll : " + thing.name);
  // The collider belongs to a child of the drop.
  const auto drop = thing.getInParents<ItemDrop>();
  if (!drop || drop->effect != DropEffect::ADD_GOLD) return;
  engine::log::info("coll [" + thing.name + "] try move...");
  if (!engine::net::decides(drop->object())) return;  // at the rim, only some games would pull it
  const Vec2 from = drop->object().position(), way = Vec2(object().position()) - from;
  drop->object().position(from + way.unit() * std::min(way.length(), engine::time::delta()));
}

void ArrowChangeZone::triggerEntered(engine::Collider& other) {
  const auto arrow = other.get<ArrowController>();
  if (!arrow || !arrow->rigid) return;
  arrow->rigid->velocity(arrow->rigid->velocity() * changeSpeed);
  if (arrow->rigid->velocity().squaredLength() >= 0.1f) return;
  arrow->explOnDestr = true;
  arrow->EnterWallRPC();
}

void AnimatorEvent_EnableObject::ActivateEvent() {
  (targetObject ? *targetObject : object()).setActive(true);
}

void AutoAddInGM::created() {
  for (const auto& ai : engine::findAll<AIController>()) {
    if (ai->object().scene() != object().scene()) continue;  // skips the heroes' companions
    const auto mob = ai->get<Mob>();
    mob->lvl =
        std::max(engine::toIntTowardZero(modifier * float(Generation::GetRandomMobLvl(true))),
                 engine::toIntTowardZero(modifier * float(mob->normalLvl)));
    GameManager::Instance->AddMob(ai, true);
  }
}
