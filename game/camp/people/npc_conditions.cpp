/*
 * Decides whether a line suits the hero and the person who would say it. All parts of a condition
 * must hold together, and an empty list places no demand.
 */
#include "game/camp/people/npc_conditions.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/variable.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/monsters/companion.h"

RECORD(HardCondition, conditionVariables, conditionsMustBePerformed, mustHavePet, havePetInverse,
       mustHaveItem)
RECORD(NpcCondition, merhantHasNoItems)

using engine::Ref;

namespace {

// Compares kinds by creatureID, so any pet of that kind will do; empty entries and objects without
// a Creature are passed over.
bool isAmong(const std::vector<Ref<engine::SceneObject>>& pets, const MobPet& kind) {
  return std::ranges::any_of(pets, [&](const auto& pet) {
    const auto creature = pet ? pet->template get<Creature>() : Ref<Creature>();
    return creature && creature->creatureID == kind.creatureID;
  });
}

bool carries(const Character& hero, const SO_Item& wanted) {
  return std::ranges::any_of(hero.inventory,
                             [&](const auto& item) { return item && item->Name == wanted.Name; });
}

}  // namespace

bool HardCondition::Check(Ref<Character> character) const {
  if (!character) return false;
  // With conditionsMustBePerformed false, every variable must be unfulfilled, not just one.
  for (const auto& variable : conditionVariables)
    if (variable->IsPerformed() != conditionsMustBePerformed) return false;
  const auto& pets = character->get<Controller>()->Pets;
  // For a hero with pets, havePetInverse turns the demand round: a kind found among them gives
  // true == true and fails.
  for (const auto& kind : mustHavePet)
    if (pets.empty() || isAmong(pets, *kind) == havePetInverse) return false;
  return std::ranges::all_of(mustHaveItem,
                             [&](const auto& item) { return carries(*character, *item); });
}

bool NpcCondition::Check(const NPC& npc) const {
  const auto shop = npc.object().getInChildren<UO_Shop>(engine::SceneObject::Inactive::Include);
  // Without the flag or a shop there is nothing to check. A shop that is not initialized does not
  // count as sold out, since its goods may still come.
  return !merhantHasNoItems || !shop || (shop->initialized && shop->ItemsForTrade().empty());
}
