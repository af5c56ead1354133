#include "game/combat/hit.h"

#include <algorithm>

#include "engine/core/unbuilt.h"

HitStep afterHitDefence(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep damageTakenPercent(Creature& victim, Hit& hit) {
  hit.damage.Multiply(
      1 + 0.01f * static_cast<float>(victim.getDamageModPersent + victim.getDamageMod_companion));
  return HitStep::Go;
}

HitStep facing(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep projectileRange(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep weaponEffects(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep limitArmourBypass(Creature& victim, Hit& hit) {
  hit.ignoreDefencePersent = std::clamp(hit.ignoreDefencePersent, 0.f, 100.f);
  return HitStep::Go;
}

HitStep firstReaction(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep towerPoison(Creature& victim, Hit& hit) { return UNBUILT(HitStep::Go); }

HitStep announce(Creature& victim, Hit& hit) {
  victim.OnDamageEvent();
  return HitStep::Go;
}
