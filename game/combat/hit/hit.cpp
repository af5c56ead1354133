#include "game/combat/hit/hit.h"

#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/net/creature_net_controller.h"

namespace {

// The order matters: stages read what earlier ones have changed.
constexpr HitStage hitStages[] = {afterHitDefence,
                                  damageTakenPercent,
                                  facing,
                                  projectileRange,
                                  weaponEffects,
                                  limitArmourBypass,
                                  firstReaction,
                                  towerPoison,
                                  announce,
                                  boneCloakNotice,
                                  mirrorPassives,
                                  dodgeAndArmour,
                                  defenceIgnored,
                                  companionPiercing,
                                  emptyBowl,
                                  heroAttackerPowers,
                                  heroPercentages,
                                  darkWizardShield,
                                  monsterResistances,
                                  shieldBlock,
                                  vampireAttackers,
                                  stunningAttackers,
                                  heroOnHit,
                                  flatFactors,
                                  criticalHit,
                                  armour,
                                  elementalEffects,
                                  ghostsAndTraps,
                                  alertAndCounterShot,
                                  fullDefence,
                                  lastChance,
                                  damageSpread,
                                  stagger,
                                  reflections,
                                  heavyHitAchievement};

}  // namespace

HitStep passStages(Creature& victim, Hit& hit) {
  for (HitStage stage : hitStages)
    if (HitStep step = stage(victim, hit); step != HitStep::Go) return step;
  return HitStep::Go;
}

// --- Helpers of the stages ---

float valueOf(const engine::Ref<Character>& hero, PerkEffectTypes type) {
  return hero ? static_cast<float>(hero->GetPassiveParam(type)) : 0;
}

float valueOf(const engine::Ref<MobPet>& companion, PerkEffectTypes type) {
  if (!companion || !companion->petSkillsSystem) return 0;
  return static_cast<float>(companion->petSkillsSystem->GetValue(type));
}

float valueOf(const engine::Ref<MobPet>& companion, PetBonusTypes type) {
  if (!companion || !companion->petSkillsSystem) return 0;
  return static_cast<float>(companion->petSkillsSystem->GetValue(type));
}

bool isOfClass(const Creature* creature, MobClassess kind) {
  const auto* monster = dynamic_cast<const Mob*>(creature);
  return monster && monster->mobClass == kind;
}

void multiply(DamageStruct& damage, const GroupFactors& factors) {
  damage.dmg_phys_slash *= factors.physical;
  damage.dmg_phys_pierc *= factors.physical;
  damage.dmg_phys_bludge *= factors.physical;
  damage.dmg_magic_main *= factors.magical;
  damage.dmg_magic_light *= factors.magical;
  damage.dmg_magic_dark *= factors.magical;
  damage.dmg_element_fire *= factors.elemental;
  damage.dmg_element_ice *= factors.elemental;
  damage.dmg_element_electricity *= factors.elemental;
}

void addTimedEffect(Creature& creature, const engine::Ref<IEffect>& model, float seconds) {
  if (model) addTimedEffect(creature, model, seconds, model->value());
}

void addTimedEffect(Creature& creature, const engine::Ref<IEffect>& model, float seconds,
                    float value) {
  if (!model) return;
  const auto copy = engine::clone(model);
  copy->time(seconds);
  copy->timeReal(seconds);
  copy->value(value);
  creature.AddEffect(copy);
}

// --- Which game calculates the hit ---

void Creature::SetDamage(DamageStruct damage, const HitTerms& terms) {
  Hit hit = beginHit(*this, damage, terms);
  deal(*this, hit);
}

void deal(Creature& victim, Hit& hit) {
  victim.lastHitNegatedForEffects = true;
  const float amount = totalOf(hit.damage);
  if (amount > 0 && !victim.Immortal)
    victim.DamageReactionVisual(hit, amount > 0.4f * victim.HP || amount > 0.25f * victim.HP_max());
  const auto entity = GameManager::isOnline() ? victim.NetEntityCreature() : nullptr;
  if (!entity) return takeHit(victim, hit);  // unknown to other players' games

  // Normally, the attacker's game decides. Hits by traps, effects, falling walls or nobody are up
  // to the victim's game.
  const bool decides = hit.attacker && !hit.isDecidedByVictim
                           ? hit.attackerCreature && hit.attackerCreature->NetConfirm()
                           : entity->isAttached() && entity->isOwner();
  if (!decides) return;
  takeHit(victim, hit);
  if (entity) entity->SendEvent_GetDamage(hit);  // otherwise removed, which is sent anyway
}

bool Creature::CanReceiveDamage(engine::Ref<engine::Object> source) const {
  return alive && HP > 0 && (!Immortal || DamageBypassesImmortal(source));
}

bool Creature::DamageBypassesImmortal(engine::Ref<engine::Object> source) {
  const auto debuff = engine::as<Debuff>(source);
  if (!debuff) return false;
  switch (debuff->debuffType) {
    case DebuffTypes::Poison:
    case DebuffTypes::Pertification:
    case DebuffTypes::Bleeding:
    case DebuffTypes::JustDamage_Fire:
    case DebuffTypes::Frost:
    case DebuffTypes::AntiRegen:
    case DebuffTypes::FireEffect:
      return true;
    default:
      return false;
  }
}

// --- Steps of a hit ---

Hit beginHit(Creature& victim, const DamageStruct& damage, const HitTerms& terms) {
  Hit hit{terms};
  hit.damage = hit.incoming = damage;
  hit.popupPosition = terms.customPopupPosition == engine::Vec2()
                          ? engine::Vec2(victim.object().position())
                          : terms.customPopupPosition;
  hit.hero = dynamic_cast<Character*>(&victim);
  hit.monster = dynamic_cast<Mob*>(&victim);
  hit.companion = dynamic_cast<MobPet*>(&victim);
  hit.attacker = engine::as<Controller>(terms.source);
  if (!hit.attacker) return hit;
  hit.player = engine::as<PlayerController>(hit.attacker);
  hit.attackerCreature = hit.attacker->_creature;
  hit.attackerHero = engine::as<Character>(hit.attackerCreature);
  hit.attackerCompanion = engine::as<MobPet>(hit.attackerCreature);
  return hit;
}

namespace {

// Counts a monster that is already dead but still on the floor, only once.
void countOverlookedDeath(Creature& dead) {
  if (dead.HP > 0 || dead.faction == c::Factions::Human || dead.wasCheckedInGM) return;
  const auto* monster = dynamic_cast<const Mob*>(&dead);
  if (GameManager::Instance)
    GameManager::Instance->CheckMobsOnFloor(&dead.object(), !monster || !monster->uncheckInGM,
                                            false);
  dead.wasCheckedInGM = true;
  dead.object().setActive(false);
}

bool sparesHeroes(const engine::Ref<Creature>& attacker) {
  const auto person = engine::as<NPC>(attacker);
  const auto ai = person ? engine::as<AIController>(person->ctrl) : engine::Ref<AIController>();
  return ai && ai->HasBehavior(BEHAVIORS::NOT_PLAYER_KILLER);
}

// Returns a source that still exists when the run's result names it, unlike a rune or shot.
engine::Ref<engine::Object> lastingSource(Character& hero,
                                          const engine::Ref<engine::Object>& source) {
  const auto trap = engine::as<TrapObject>(source);
  if (!trap) return source;
  const auto known = hero.get<TrapObject>();
  TrapObject& kept = known ? *known : hero.object().add<TrapObject>();
  kept.TrapID = trap->TrapID;
  kept.TrapIcon = trap->TrapIcon;
  return &kept;
}

bool tryKill(Creature& victim, const Hit& hit) {
  if (!hit.hero) {
    if (victim.HP >= 1) return false;
    victim.HP = 0;  // otherwise, friends' games would think that it has left, not died
    return true;
  }
  if (victim.HP < 1 && sparesHeroes(hit.attackerCreature)) {
    victim.HP_cur(1);
    return false;
  }
  if (victim.HP > 0) return false;
  hit.hero->DamageSource = lastingSource(*hit.hero, hit.source);
  victim.HP = 0;
  return true;
}

void onSurvived(Creature& victim, const Hit& hit) {
  if (hit.player && hit.attackerHero) {
    const auto perk = [&](PerkEffectTypes type) { return valueOf(hit.attackerHero, type); };
    if (const float value = perk(PerkEffectTypes::items_onAttackPoison); value >= 1)
      harm::fill(victim, harm::Meter::Poison, value);
    if (const float value = perk(PerkEffectTypes::items_onAttackPertification); value >= 1)
      harm::fill(victim, harm::Meter::Petrification, value);
    if (const float value = perk(PerkEffectTypes::items_onAttackBleeding); value >= 1)
      harm::fill(victim, harm::Meter::Bleeding, value);
  }
  if (hit.ignoreDefencePersent < 100 && !victim._defenceAfterDamage) {
    victim.stop(victim.DefenceAfterDamage);
    victim.DefenceAfterDamage = victim.start(victim.DefenceAfterDamageCoroutine());
  }
  if (victim.ctrl) {
    victim.ctrl->OnDamage();
    if (hit.attacker) victim.ctrl->ResetOnGetDamage();  // not for poison and fire
  }
  if (hit.monster) hit.monster->OnGetDamage();
}

void finish(Creature& victim, Hit& hit) {
  if (!victim.alive) return;  // killed by lightning from this very hit, and already counted
  // A hit of nothing or less can still heal.
  const bool heals = victim.canRegen && victim.regenSuppressPercent <= 99;
  if (static_cast<float>(hit.damage) <= 0 && !heals) return;
  victim.OnDamageWithParamsEvent(hit.damage);
  victim.DamageReaction(hit);
  if (tryKill(victim, hit)) return onKilled(victim, hit);
  onSurvived(victim, hit);
  const auto entity = victim.OwnsHealth() ? nullptr : victim.NetEntityCreature();
  if (entity && hit.attackerCreature && hit.attackerCreature->NetConfirm())
    entity->noteOwnHit(hit);  // the owner says if it was the last hit
}

}  // namespace

void Creature::SetDamageRPC(DamageStruct damage, const HitTerms& terms) {
  Hit hit = beginHit(*this, damage, terms);
  takeHit(*this, hit);
}

void takeHit(Creature& victim, Hit& hit) {
  victim.lastHitNegatedForEffects = true;
  if (victim.HP <= 0 && !victim.initialed) {
    // Monsters that come out of a dead one can be struck by the same hit. Bosses and heroes are
    // initialised elsewhere, in a moment.
    if (!hit.monster || victim.get<BossAI>()) return;
    victim.Init();
  }
  if (!victim.CanReceiveDamage(hit.source)) return countOverlookedDeath(victim);
  victim.lastHitNegatedForEffects = false;
  switch (passStages(victim, hit)) {
    case HitStep::Go:
      return finish(victim, hit);
    case HitStep::Negated:
      if (hit.arrowSource) hit.arrowSource->AddMaxTargets(1);
      victim.lastHitNegatedForEffects = true;
      return;
    case HitStep::Ended:
      return;
  }
}
