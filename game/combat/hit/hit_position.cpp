// Stages of a hit: the direction and distance from which it comes.
#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/hit.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"

using engine::as;
using engine::Ref;
using engine::Vec2;
using Perks = PerkEffectTypes;

namespace {

// Returns the hit's source if it has a position.
Ref<engine::Component> strikerInScene(const Hit& hit) { return as<engine::Component>(hit.source); }

Vec2 offsetToStriker(const Creature& victim, const engine::Component& striker) {
  return Vec2(striker.object().position()) - Vec2(victim.object().position());
}

// Returns the direction of the attacker. Other players' games notice a trap's shot late, when it
// has often passed the victim, so its flight direction is used instead.
Vec2 directionToStriker(const Creature& victim, const engine::Component& striker) {
  const auto* shot = dynamic_cast<const ArrowForTrap*>(&striker);
  return shot && shot->rotate ? -shot->object().forward() : offsetToStriker(victim, striker);
}

}  // namespace

// --- Direction ---

// Seen from the victim: 180 degrees means stabbed in the back.
float facingFactor(float degreesOffFront) {
  if (degreesOffFront > 140) return 1.5f;
  return degreesOffFront > 80 ? 1.25f : 1;
}

HitStep facing(Creature& victim, Hit& hit) {
  const auto striker = strikerInScene(hit);
  if (!striker) return HitStep::Go;
  const Vec2 way = directionToStriker(victim, *striker);
  if (way.squaredLength() == 0) return HitStep::Go;  // same position, so there is no direction
  hit.damage.Multiply(
      facingFactor(std::abs(engine::turnBetween(victim.object().angle(), way.angle()))));
  return HitStep::Go;
}

Vec2 directionToShooter(const Creature& victim, const Hit& hit) {
  if (hit.arrowSource->dir != Vec2()) return -hit.arrowSource->dir;
  return hit.attacker ? offsetToStriker(victim, *hit.attacker).unit() : victim.object().forward();
}

// --- Distance ---

float rangeFactor(float squaredDistance, float penaltyRelief) {
  if (squaredDistance < 4) return 1.15f;
  return squaredDistance > 49 ? 1 - 0.4f * (1 - penaltyRelief) : 1;
}

namespace {

void applyNearShotBonus(Creature& victim, Hit& hit, const Ref<Character>& shooter) {
  const float stun = valueOf(shooter, Perks::stats_arrowShortDist_Stun);
  if (stun > 0 && victim.stuning && engine::random().percentChance(stun))
    victim.AddEffect(victim.stuning);
  hit.damage.Multiply(rangeFactor(0, 0) +
                      0.01f * valueOf(shooter, Perks::stats_arrowShortDist_Dmg));
  const float more = valueOf(shooter, Perks::stats_arrowShortDist_ThrowTargets);
  if (more > 0) hit.arrowSource->AddMaxTargets(static_cast<int>(more));
}

void applyFarShotPenalty(Hit& hit, const Ref<Character>& shooter, float squaredDistance) {
  if (hit.hero && hit.hero->eff_arrow_protection >= 1)
    hit.damage.Multiply(1 - 0.01f * static_cast<float>(hit.hero->eff_arrow_protection));
  const float relief = 0.01f * valueOf(shooter, Perks::stats_arrowLongDistPenaltyReduce);
  hit.damage.Multiply(rangeFactor(squaredDistance, relief));
  if (squaredDistance > 49) hit.critical += valueOf(shooter, Perks::stats_arrowLongDistCritChance);
  hit.damage.Multiply(1 - 0.01f * valueOf(hit.companion, Perks::stats_DefArrowsDist));
}

}  // namespace

HitStep projectileRange(Creature& victim, Hit& hit) {
  const auto striker = strikerInScene(hit);
  if (!hit.arrowSource || !striker) return HitStep::Go;
  const auto player = as<PlayerController>(hit.arrowSource->GetSource());
  const auto shooter = player ? as<Character>(player->_creature) : Ref<Character>();
  const float squaredDistance = offsetToStriker(victim, *striker).squaredLength();
  if (squaredDistance < 4)
    applyNearShotBonus(victim, hit, shooter);
  else if (hit.ignoreDefencePersent < 100)
    applyFarShotPenalty(hit, shooter, squaredDistance);
  return HitStep::Go;
}
