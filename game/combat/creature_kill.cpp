#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"
#include "game/combat/creature.h"

void killed(Creature& victim, Hit& hit) { UNBUILT(); }

void Creature::SetAsKilledByPlayer(engine::Ref<Character> character) { UNBUILT(); }

void Creature::CheckDamageEffects_OnKill(const DamageStruct& damage, const ArmorStruct& armor,
                                         engine::Ref<Controller> source) {
  UNBUILT();
}
