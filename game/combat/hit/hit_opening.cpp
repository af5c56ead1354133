// The first stages of a hit: early changes of its damage, and how the victim turns to the attacker.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/hit.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"

using engine::as;
using engine::Ref;

HitStep afterHitDefence(Creature& victim, Hit& hit) {
  if (hit.ignoreDefencePersent < 100 && victim._defenceAfterDamage)
    hit.damage.Multiply(hit.hero ? 0.25f : 0.5f);
  return HitStep::Go;
}

HitStep damageTakenPercent(Creature& victim, Hit& hit) {
  hit.damage.Multiply(
      1 + 0.01f * static_cast<float>(victim.getDamageModPersent + victim.getDamageMod_companion));
  return HitStep::Go;
}

// --- The attacker's weapon ---

namespace {

// Returns -1 if no weapon has the effect. The main weapon comes first.
int effectLevel(const Character& hero, const Ref<ItemEffectWeapon>& effect) {
  if (hero.Weapon)
    if (const int* level = hero.Weapon->effectsLvl.find(effect)) return *level;
  if (hero.ShieldWeapon)
    if (const int* level = hero.ShieldWeapon->effectsLvl.find(effect)) return *level;
  return -1;
}

}  // namespace

HitStep weaponEffects(Creature& victim, Hit& hit) {
  if (hit.effects.empty() || !hit.player || !hit.attackerHero) return HitStep::Go;
  for (const auto& effect : hit.effects)
    hit.effectLevels.push_back(effectLevel(*hit.attackerHero, effect));
  victim.UseWeaponEffects(hit);
  return HitStep::Go;
}

HitStep limitArmourBypass(Creature& victim, Hit& hit) {
  hit.ignoreDefencePersent = std::clamp(hit.ignoreDefencePersent, 0.f, 100.f);
  return HitStep::Go;
}

// --- The first reaction ---

namespace {

HitStep ringDodge(const Hit& hit) {
  if (!hit.hero || hit.hero->ring_chanceToIgnoreDamage <= 0 ||
      !engine::random().percentChance(hit.hero->ring_chanceToIgnoreDamage))
    return HitStep::Go;
  show::dodge(hit.popupPosition);
  if (SFXController::Instance)
    show::sound(hit.popupPosition, SFXController::Instance->creaturesSFX.dodgeSound);
  return HitStep::Negated;
}

void turnTo(AIController& ai, const Controller& attacker) {
  ai._target = &attacker.object();
  ai.OnFirstTargetFounded();
}

// Monsters without a target are surprised and take more damage.
void surprise(AIController& ai, Hit& hit) {
  if (hit.notPlayerDamage || ai.HasTarget()) return;
  hit.damage.Multiply(1.35f);
  if (hit.attacker) turnTo(ai, *hit.attacker);
}

void switchTarget(Creature& victim, AIController& ai, const Hit& hit) {
  const auto now = engine::time::nowSeconds();
  const float aggression =
      1 + 0.01f * (engine::is<AIController>(hit.attacker)
                       ? valueOf(hit.attackerCompanion, PetBonusTypes::GetAggro_mod)
                       : 0);
  if (ai._target &&
      (now <= victim.nextTargetChange || !engine::random().percentChance(40 * aggression)))
    return;
  if (!hit.attackerCreature || hit.attackerCreature->faction == victim.faction) return;
  if (engine::is<BossAI>(victim.ctrl) && !hit.player &&
      !engine::random().percentChance(15 * aggression))
    return;
  turnTo(ai, *hit.attacker);
  victim.nextTargetChange = now + (aggression > 1 ? 5.f : aggression < 1 ? 3.f : 4.f);
}

}  // namespace

HitStep firstReaction(Creature& victim, Hit& hit) {
  const auto ai = as<AIController>(victim.ctrl);
  if (!ai) return ringDodge(hit);
  surprise(*ai, hit);
  switchTarget(victim, *ai, hit);
  return HitStep::Go;
}

// --- Poisoned attacks in hard runs ---

namespace {

float poisonTier(int depth) {
  const struct {
    int above;
    float tier;
  } steps[] = {{100, 12}, {75, 10}, {50, 8}, {25, 7}, {15, 6}, {10, 5}, {5, 4}};
  for (auto [above, tier] : steps)
    if (depth > above) return tier;
  return 3;
}

}  // namespace

HitStep towerPoison(Creature& victim, Hit& hit) {
  const auto run = GameManager::Instance;
  if (!hit.hero || !run || !(hit.damage > 0) || !hit.source || engine::is<IEffect>(hit.source) ||
      !engine::random().percentChance(40) || !TowerMod::isActive(TowerMod::ModTypes::PoisonAttacks))
    return HitStep::Go;
  const float tier = poisonTier(run->curDungLvl);
  if (engine::random().percentChance(50))
    victim.AddPoison(run->debuff_PoisonDeafult, tier * 10);
  else
    victim.AddPetrification(run->debuff_PertDeafult, tier);
  return HitStep::Go;
}

HitStep announce(Creature& victim, Hit& hit) {
  victim.OnDamageEvent();
  return HitStep::Go;
}
