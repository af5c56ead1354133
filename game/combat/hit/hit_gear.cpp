// Effects of the attacker's weapon and the victim's armour, and buffs growing with hits and kills.
#include "engine/core/random.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/dungeon/traps/trap.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/mob.h"
#include "game/skills/effects/injections.h"

using engine::Ref;

namespace {

bool hasRank(const Creature& creature, std::initializer_list<MobPriority> ranks) {
  const auto* monster = dynamic_cast<const Mob*>(&creature);
  return monster && std::ranges::find(ranks, monster->mobPriority) != ranks.end();
}

// Uses the percentage, like players see it.
bool isUnhurt(const Creature& creature) { return creature.HP_persent() >= 100; }

}  // namespace

// --- The attacker's weapon ---

namespace {

// Whether a weapon effect that only increases damage applies to this hit.
bool strengthens(WeaponEffects kind, const Creature& victim, const Hit& hit) {
  switch (kind) {
    case WeaponEffects::damageMod_Undead:
      return isOfClass(&victim, MobClassess::undead);
    case WeaponEffects::damageMod_Demons:
      return isOfClass(&victim, MobClassess::demon);
    case WeaponEffects::damageMod_Animals:
      return isOfClass(&victim, MobClassess::animal);
    case WeaponEffects::damageMod_Humanoids:
      return isOfClass(&victim, MobClassess::humanoid);
    case WeaponEffects::bossKilling:
      return hasRank(victim, {MobPriority::boss, MobPriority::miniBoss, MobPriority::hero});
    case WeaponEffects::hunter:
      return hasRank(victim, {MobPriority::upper, MobPriority::elite});
    case WeaponEffects::firstPunch:
      return isUnhurt(victim);
    case WeaponEffects::giantSlayer:
      return hit.player && hit.attackerCreature &&
             shownLevel(*hit.attackerCreature) < shownLevel(victim);
    case WeaponEffects::FullHpDmgMod:
      return hit.player && hit.attackerCreature && isUnhurt(*hit.attackerCreature);
    case WeaponEffects::DamageSummons:
      return victim.isSummoned;
    default:
      return false;
  }
}

void giveAfterKill(Hit& hit, const ItemEffectWeapon& effect, float seconds) {
  if (seconds <= 0 || !effect.effectBuff) return;
  const auto buff = engine::clone(effect.effectBuff);
  buff->time(seconds);
  buff->timeReal(seconds);
  hit.addBuffToSourceAfterKill.push_back(buff);
}

void applyWeaponEffect(Creature& victim, Hit& hit, const ItemEffectWeapon& effect, float value) {
  if (strengthens(effect.effect, victim, hit)) hit.damage.Multiply(1 + value / 100);
  auto* monster = dynamic_cast<Mob*>(&victim);
  switch (effect.effect) {
    case WeaponEffects::damagePoison:
      harm::fill(victim, harm::Meter::Poison, value);
      return;
    case WeaponEffects::Bloodletting:
      if (monster && monster->mobClass != MobClassess::undead)
        harm::fill(victim, harm::Meter::Bleeding, value);
      return;
    case WeaponEffects::reaper:
      return victim.WeaponEffect_Reaper(hit);
    case WeaponEffects::stunningChance:
      if (victim.stuning && engine::random().percentChance(value)) victim.AddEffect(victim.stuning);
      return;
    case WeaponEffects::IgnoreArmor:
      hit.ignoreDefencePersent += value;
      return;
    case WeaponEffects::Chisel:
      if (monster) injections::reduceArmourForGood(*monster, value);
      return;
    case WeaponEffects::Torture:
      hit.critDamageMod += value / 100;
      return;
    case WeaponEffects::_addBuffAfterKill_time:
      return giveAfterKill(hit, effect, value);
    default:
      return;
  }
}

float valueAt(const ItemEffect& effect, int level, float otherwise) {
  const auto& values = effect.customLvlValues;
  return level >= 0 && level < int(values.size()) ? float(values[std::size_t(level)]) : otherwise;
}

}  // namespace

void Creature::UseWeaponEffects(Hit& hit) {
  for (std::size_t i = 0; i < hit.effects.size(); ++i)
    if (const auto& effect = hit.effects[i])
      applyWeaponEffect(*this, hit, *effect, valueAt(*effect, hit.effectLevels.at(i), 0));
}

void Creature::WeaponEffect_Reaper(Hit& hit) {
  if (HP > HP_max() * 0.15f || !engine::random().percentChance(30)) return;
  hit.damage.SetDamage_MainType(HP_max());  // deadly even after resistances
  hit.ignoreDefencePersent = 100;
  hit.ignoreShield = true;
}

void Creature::WeaponEffect_PoisonDamage(float damage) {
  if (isOfClass(this, MobClassess::undead)) return;
  if (!tempDebuff_PoisonWeapon) {
    tempDebuff_PoisonWeapon = engine::makeAsset<Debuff>();
    tempDebuff_PoisonWeapon->debuffType = DebuffTypes::Poison;
    tempDebuff_PoisonWeapon->time(3);
    tempDebuff_PoisonWeapon->timeReal(3);
    tempDebuff_PoisonWeapon->value(damage);
  }
  AddPoison(tempDebuff_PoisonWeapon);
}

void Creature::WeaponEffect_UndeadDamage(DamageStruct& damage) {
  if (isOfClass(this, MobClassess::undead)) damage.Multiply(1.2f);
}

void Creature::WeaponEffect_DemonDamage(DamageStruct& damage) {
  if (isOfClass(this, MobClassess::demon)) damage.Multiply(1.2f);
}

void Creature::WeaponEffect_BossDamage(DamageStruct& damage) {
  if (hasRank(*this, {MobPriority::boss, MobPriority::miniBoss})) damage.Multiply(1.2f);
}

int Creature::WeaponEffects_Contains(const std::vector<Ref<ItemEffectWeapon>>& effects,
                                     WeaponEffects eff) {
  return int(std::ranges::count_if(
      effects, [&](const Ref<ItemEffectWeapon>& one) { return one && one->effect == eff; }));
}

float Creature::WeaponEffects_Contains(const Character& character, WeaponEffects eff) {
  float sum = 0;
  for (const auto& weapon : {character.Weapon, character.ShieldWeapon}) {
    if (!weapon) continue;
    for (const auto& effect : weapon->effects) {
      if (!effect || effect->effect != eff) continue;
      const int* level = weapon->effectsLvl.find(effect);
      sum += valueAt(*effect, level ? *level : -1, float(effect->customValue));
    }
  }
  return sum;
}

// --- The victim's armour ---

namespace {

struct Blow {
  Creature& wearer;
  Hit& hit;
  const ItemEffectArmor& effect;
  float value;

  void soften() const { hit.damage.Multiply(1 - std::clamp(value, 0.f, 90.f) / 100); }
};

void protect(const Blow& blow) {
  const auto striker = blow.hit.attackerCreature;
  auto softenIf = [&](MobClassess kind) {
    if (isOfClass(striker.get(), kind)) blow.soften();
  };
  switch (blow.effect.effect) {
    case ArmorEffect::mirror:
      return harm::reflect(blow.wearer, striker, totalOf(blow.hit.damage) * blow.value / 100);
    case ArmorEffect::stoneForce:
      if (striker && blow.wearer.stuning && engine::random().percentChance(blow.value))
        striker->AddEffect(blow.wearer.stuning);
      return;
    case ArmorEffect::asceticism:
      if (blow.hit.damage > 0) blow.wearer.ST_cur(blow.wearer.ST + blow.value);
      return;
    case ArmorEffect::defence_undead:
      return softenIf(MobClassess::undead);
    case ArmorEffect::defence_demons:
      return softenIf(MobClassess::demon);
    case ArmorEffect::defence_animals:
      return softenIf(MobClassess::animal);
    case ArmorEffect::defence_humanoid:
      return softenIf(MobClassess::humanoid);
    case ArmorEffect::defence_traps_15:
      if (engine::is<TrapObject>(blow.hit.source)) blow.soften();
      return;
    case ArmorEffect::getBuff_onGetCrit_andReduceCritDmg:
      if (!blow.hit.isCritical) return;
      blow.soften();
      return blow.wearer.AddEffect(blow.effect.effectBuff);
    default:
      return;
  }
}

// The value of an effect whose level is unknown to the item.
float usualValue(ArmorEffect kind) {
  switch (kind) {
    case ArmorEffect::mirror:
      return 100;
    case ArmorEffect::stoneForce:
    case ArmorEffect::asceticism:
      return 2;
    case ArmorEffect::defence_traps_15:
      return 15;
    case ArmorEffect::getBuff_onGetCrit_andReduceCritDmg:
      return 20;
    default:
      return 10;
  }
}

void protectWith(Creature& wearer, Hit& hit, const auto& item) {
  if (!item) return;
  for (const auto& effect : item->effects) {
    if (!effect) continue;
    const int* level = item->effectsLvl.find(effect);
    protect(
        {wearer, hit, *effect, valueAt(*effect, level ? *level : -1, usualValue(effect->effect))});
  }
}

}  // namespace

void Creature::ArmorEffect_CheckEffects(Hit& hit) {
  const auto* hero = dynamic_cast<const Character*>(this);
  if (!hero || !OwnsHealth()) return;  // only the hero's own game knows the equipment
  protectWith(*this, hit, hero->Body);
  protectWith(*this, hit, hero->Head);
  protectWith(*this, hit, hero->Shield);
}

// --- Buffs that increase ---

void Creature::OnGetDamage_Rage() { ModifyEffect(BuffTypes::Rage, BuffTypes::damageModRage); }

void Creature::OnGetDamage_RageFightSpeed() {
  ModifyEffect(BuffTypes::Rage_FightSpeed, BuffTypes::FightSpeedRage);
}

void Creature::OnKillCreature_BersAuraVamp(Ref<Creature>) {
  const auto rapture = BuffsGet(BuffTypes::RaptureOfBattle);
  if (!rapture) return;
  AddHP(rapture->value());
  AddST(rapture->value());
}

void Creature::OnKillCreature_BersAura_RegHP(Ref<Creature> target) {
  if (!isOfClass(target.get(), MobClassess::undead) &&
      !isOfClass(target.get(), MobClassess::mechanism))
    ModifyEffect(BuffTypes::RaptureOfBattle_RegHP, BuffTypes::HPReg_Rapture);
}

void Creature::OnKillCreature_BersAura_OnFullHP_Crit(Ref<Creature>) {
  if (dynamic_cast<Character*>(this))
    ModifyEffect(BuffTypes::RaptureOfBattle_OnFullHP_Crit, BuffTypes::CritChance_Rapture);
}

void Creature::OnKillCreature_BersMad_AddDmg(Ref<Creature>) {
  ModifyEffect(BuffTypes::BattleMad, BuffTypes::damageModRage);
}

void Creature::OnKIllCreature_BersMad_AddDodgeChance(Ref<Creature>) {
  ModifyEffect(BuffTypes::BattleMad_DodgeChanceOnKIll, BuffTypes::DodgeChance_Mad);
}

void Creature::OnKIllCreature_BersMad_AddRange(Ref<Creature>) {
  if (dynamic_cast<Character*>(this))
    ModifyEffect(BuffTypes::BattleMad_AttackRangeOnKIll, BuffTypes::AttackRange_Mad);
}
