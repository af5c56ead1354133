/*
 * Reacts to what enters and leaves the trigger of a house. A player merely sets the hide flag, and
 * lateFrame then moves the roof's opacity towards it, with the shadows as its inverse. Other
 * creatures can be put on another sorting layer while inside; cachedLayers remembers the former
 * layer until they leave.
 */
#include "game/foundation/scenery/house.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/heroes/control/player_controller.h"

COMPONENT(House, alpha, hide, roofGo, changeCreaturesLayerOnEnter, changeCreaturesLayer,
          houseShadows)

namespace {

void sortInto(engine::SortingLayer layer, const Creature& creature) {
  for (const auto& sprite : creature.object().getAllInChildren<engine::Sprite>())
    sprite->sortingLayer = layer;
}

auto entryOf(House& house, const engine::Ref<Creature>& creature) {
  return std::find_if(house.cachedLayers.begin(), house.cachedLayers.end(),
                      [&](const auto& entry) { return entry.first == creature; });
}

}  // namespace

void House::enabled() {
  if (roofGo) roofSprites = roofGo->getAllInChildren<engine::Sprite>();
}

void House::lateFrame() {
  constexpr float fadesASecond = 6;
  // Stops once the limit is reached or slightly passed. A full fade takes 1/6 s, and reversing
  // hide midway continues from the current alpha.
  if (hide ? alpha <= 0 : alpha >= 1) return;
  alpha += engine::time::delta() * (hide ? -fadesASecond : fadesASecond);
  for (const auto& sprite : roofSprites) sprite->colour.a = alpha;
  for (const auto& sprite : houseShadows) sprite->colour.a = 1 - alpha;
}

void House::triggerEntered(engine::Collider& other) {
  if (other.get<PlayerController>()) {
    hide = true;
    return;
  }
  const auto creature = other.get<Creature>();
  // A creature already listed is not recorded again, or the layer used inside would be saved as
  // its former one.
  if (!changeCreaturesLayerOnEnter || !creature || entryOf(*this, creature) != cachedLayers.end())
    return;
  const auto first = creature->object().getInChildren<engine::Sprite>();
  if (!first) return;
  // The first sprite's layer stands for the whole creature: on leaving, all its sprites get this
  // one.
  cachedLayers.emplace_back(creature, first->sortingLayer);
  sortInto(changeCreaturesLayer, *creature);
}

void House::triggerLeft(engine::Collider& other) {
  if (other.get<PlayerController>()) {
    hide = false;
    return;
  }
  const auto creature = other.get<Creature>();
  const auto entry = entryOf(*this, creature);
  if (!changeCreaturesLayerOnEnter || !creature || entry == cachedLayers.end()) return;
  sortInto(entry->second, *creature);
  cachedLayers.erase(entry);
}
