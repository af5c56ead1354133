/*
 * Stands in for a secret chest until it is revealed. On creation the marker gives itself to the
 * floor's location script, if there is one, so that the script can reach it later. Heroes who
 * enter its trigger get a hint, and unveil() replaces it with the real chest in the one game that
 * decides.
 */
#include "game/dungeon/places/veiled_chest.h"

#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/saveable.h"
#include "game/net/custom_network.h"

COMPONENT(VeiledChest, chest, effect, hint)

using engine::Ref;
using engine::SceneObject;

void VeiledChest::created() {
  const auto script = GameManager::Instance ? GameManager::Instance->locationManager : nullptr;
  if (script) script->secretChest = &object();
}

void VeiledChest::triggerEntered(engine::Collider& other) {
  const auto hero = other.get<Character>();
  // Only the game that decides for this hero shows the hint.
  if (hero && engine::net::decides(hero->object()))
    show::answer(object().position(), hint.text(), {0.66f, 1, 0.7f, 1});
}

Ref<SceneObject> VeiledChest::unveil() {
  // Done before the check below, so in the other games too. The marker exists for another half
  // second, and a save made then should not keep it.
  get<SavingObject>()->active = false;
  if (!engine::net::decides(object())) return &object();
  const engine::Vec3 place = object().position();
  if (const auto wisps = CustomNetwork::Instantiate(effect, place)) engine::destroy(wisps, 3);
  engine::destroy(Ref(&object()), 0.5);  // later, as others look here when they are told
  return engine::spawn(chest, {place});
}
