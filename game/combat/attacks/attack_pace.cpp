/*
 * Reads and stores a creature's own pace: without the component the factor counts as 1, and
 * setting it adds the component when needed.
 */
#include "game/combat/attacks/attack_pace.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"

COMPONENT(AttackPace, factor)

float AttackPace::of(const Creature& creature) {
  const auto own = creature.get<AttackPace>();
  return own ? own->factor : 1;
}

void AttackPace::set(Creature& creature, float factor) {
  const auto own = creature.get<AttackPace>();
  (own ? *own : creature.object().add<AttackPace>()).factor = factor;
}
