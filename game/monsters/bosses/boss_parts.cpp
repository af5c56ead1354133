#include "game/monsters/bosses/boss_parts.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/combat/damage.h"

COMPONENT(BodyPartGetDamage, parentAI, getMaxDamageTrigger, minAttacks, _curAttacks, partHP, _curHP,
          hpReg, damageToParentPercent, particlesOnDamage, particlesOnStun, sfx_getCriticalDamage,
          coll, nextDamageTimer)

void BodyPartGetDamage::SetDamage(const DamageStruct& damage, engine::Ref<engine::Object> source) {
  UNBUILT();
}

bool BodyPartGetDamage::SetDamageFromArrow(const DamageStruct& damage,
                                           engine::Ref<engine::Object> source,
                                           engine::Ref<Creature>& parentCreature) {
  return UNBUILT();
}
