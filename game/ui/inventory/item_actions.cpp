// Items that the hero throws away.
#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/ui/inventory/inventory_manager.h"

namespace {

// None in a dead end: then it stays where it is.
engine::Vec2 freeWay(engine::Vec2 from, float distance) {
  auto& random = engine::random();
  for (int tries = 0; tries < 10; ++tries) {
    const engine::Vec2 way =
        engine::Vec2::fromAngle(random.range(0.f, 360.f)) * (random.range(0.7f, 1.1f) * distance);
    if (!GameManager::Instance->ObstacleToTarget(from, from + way, 0.15f)) return way;
  }
  return {};
}

}  // namespace

void InventoryManager::DropNotInventory(engine::Ref<SO_Item> item) {
  if (const auto drop = item->CreateDrop(character->object().position(), false))
    DropFunction(drop, 0.2f);
}

void InventoryManager::DropFunction(engine::Ref<engine::SceneObject> drop,
                                    float dropDistanceModifier) {
  Character& hero = *character;
  const engine::Vec2 from = hero.object().position(), way = freeWay(from, dropDistanceModifier);
  if (way != engine::Vec2{}) drop->position(from + way);
  if (Controller::IsConnected()) drop = ItemDrop::Share(drop, drop->position());
  const auto thrown = drop->get<ItemDrop>();
  thrown->customDir = way;
  thrown->isPlayerDrop = true;
  thrown->Init(dropDistanceModifier);

  if (inited && isActiveAndEnabled()) {
    hero.EquipCheckDefaults();
    DisplayInventory(hero.inventory, {});
  }
  UpdateStats();
  UpdateSort();
  hero.UpdateAnimationState();
  if (const auto player = engine::as<PlayerController>(hero.ctrl)) player->LoadDefault(false);
}
