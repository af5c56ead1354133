#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"
#include "game/combat/creature.h"

HitStep elementalEffects(Creature& victim, Hit& hit) {
  victim.CheckDamageEffects(hit.damage, hit.armor, hit.attacker);
  return HitStep::Go;
}

void Creature::CheckDamageEffects(DamageStruct& damage, const ArmorStruct& armor,
                                  engine::Ref<Controller> source) {
  UNBUILT();
}
