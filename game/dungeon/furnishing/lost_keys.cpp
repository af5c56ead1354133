/*
 * Hides the keys of a new floor's shut doors in containers that heroes can reach before opening
 * any of them. hideKeys groups the doors by key, floods the floor from the heroes' start with
 * every shut door as a barrier, and gathers for each key the containers that pass canHoldKey and
 * lie far enough away. LostKey::hideIn then marks the chosen one and makes the key part of its
 * loot. The floor and the heroes' start must therefore be final before this runs.
 */
#include "game/dungeon/furnishing/lost_keys.h"

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/flood.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/cell_at.h"
#include "game/heroes/character.h"
#include "game/monsters/saveable.h"

COMPONENT(LostKey)

using engine::Int2;
using engine::Ref;
using engine::Vec2;

namespace {

Int2 cellOf(const engine::Component& thing) {
  const Vec2 at = thing.object().position();
  return cellAt(at);
}

// The key must be saved with the floor, so it needs a thing whose content is saved.
bool canHoldKey(const Container& thing) {
  // The LostKey check also works within one run of hideKeys: hideIn adds the marker at once, so a
  // second key goes elsewhere.
  return thing.get<SavingObject>() && !thing.object().getInChildren<UsableObject>() &&
         thing.ShowItemsSRs.empty() && !thing.get<LostKey>() && !thing.itemsList.empty() &&
         thing.explRange == 0;
}

}  // namespace

void LostKey::hideIn(engine::SceneObject& container, const std::string& key) {
  // The object must have a Container, because holder is used without a check.
  container.add<LostKey>().key = key;
  const auto holder = container.get<Container>();
  holder->TryAddGuaranteedLootDrop({.itemName = key});
  holder->NormalizeLootRPC();
}

void hideKeys(Generation& floor) {
  std::map<std::string, std::vector<Int2>> locks;  // by key
  std::set<Int2> shut;
  for (const auto& door : engine::findAll<UO_Door>()) {
    if (!door->needKey || door->opened) continue;
    // A door that needs a key but names none still blocks the flood, though no key is hidden for
    // it.
    shut.insert(cellOf(*door));
    if (!door->keyID.empty()) locks[door->keyID].push_back(cellOf(*door));
  }
  if (locks.empty()) return;

  const Int2 start = cellAt(floor.charPos);
  // All shut doors block together, so no key can lie behind a door that needs another key.
  const auto reached = flood(start, [&](Int2 cell) {
    return floor.floor->TileEquals(cell.x, cell.y, c::TileTypes::floor) && !shut.contains(cell);
  });
  for (const auto& [key, doors] : locks) {
    const auto brings = [&key](const auto& hero) { return hero->HasItem(key); };
    if (std::ranges::any_of(GameManager::Instance->Player_Local(), brings) ||
        !placing::dice().shareChance(0.75f))
      continue;
    // With offsets of 4 and 5 cells the distance is 6.4, too near; with 5 and 5 it is 7.07, far
    // enough.
    const auto isFarFrom = [&](Int2 cell, Int2 place) {
      constexpr float search = 7;
      return distance(Vec2(cell), Vec2(place)) >= search;
    };
    std::vector<Ref<Container>> places;
    for (const auto& thing : engine::findAll<Container>())
      if (const Int2 cell = cellOf(*thing);
          reached.contains(cell) && canHoldKey(*thing) && isFarFrom(cell, start) &&
          std::ranges::all_of(doors, [&](Int2 door) { return isFarFrom(cell, door); }))
        places.push_back(thing);
    // If no container qualifies, this key is not hidden at all.
    if (!places.empty()) LostKey::hideIn(placing::dice().pick(places)->object(), key);
  }
}
