#include "game/combat/creature.h"

#include "engine/core/unbuilt.h"

void Creature::destroyed() { UNBUILT(); }

void Creature::OnDie(engine::Ref<engine::Object> source) { UNBUILT(); }

void Creature::Death() {}

void Creature::OnDeath_Root() { UNBUILT(); }

void Creature::CreateDeadBody(engine::Ref<engine::Object> source) { UNBUILT(); }

void Creature::CreateBlood(bool forced, engine::Vec2 sourcePosition) { UNBUILT(); }

void Creature::SetAsShadow(engine::Ref<Mob> mob, bool friendly, float hpDamagePerSecond_temp) {
  UNBUILT();
}

void Creature::Debug_Kill() { UNBUILT(); }
