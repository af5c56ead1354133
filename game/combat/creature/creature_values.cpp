// Creature: values calculated from its level, equipment, perks and effects.
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/percent.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"

namespace {

using Perks = PerkEffectTypes;

const Character* heroOf(const Creature& creature) {
  return dynamic_cast<const Character*>(&creature);
}

bool isCaster(const Character& hero) {
  return hero.charClass == CharacterClasses::WIZARD || hero.charClass == CharacterClasses::NECROM;
}

// Sums up a hero's perks or a companion's skills.
int perkValue(const Creature& creature, Perks type) {
  if (const Character* hero = heroOf(creature)) return hero->GetPassiveParam(type);
  const auto* companion = dynamic_cast<const MobPet*>(&creature);
  return companion && companion->petSkillsSystem ? companion->petSkillsSystem->GetValue(type) : 0;
}

float resistPerks(const Creature& creature, Perks type) {
  return static_cast<float>(perkValue(creature, type) +
                            perkValue(creature, Perks::stats_resist_ALL));
}

// Regeneration is faster outside of battle.
float outOfBattleFactor(const Character& hero, Perks type) {
  int value = 0;
  if (!GameManager::Instance || !hero.HasPassiveParam(type, value)) return 1;
  const engine::Ref<Creature> self(const_cast<Character*>(&hero));
  return GameManager::Instance->InBattle(self) ? 1 : 1 + shareOf(value);
}

bool isOf(c::ArmorTypes type, const auto& item) {
  return item.ArmorType_main == type || item.ArmorType_alt == type;
}

// Returns the factor by which heavy and medium armour raise the price of an attack.
float armourBurden(const Character& hero) {
  float factor = 1;
  if (hero.Body && isOf(c::ArmorTypes::Heavy, *hero.Body))
    factor = 1.12f;
  else if (hero.Body && isOf(c::ArmorTypes::Medium, *hero.Body))
    factor = 1.07f;
  if (hero.Head && isOf(c::ArmorTypes::Heavy, *hero.Head))
    factor += 0.12f;
  else if (hero.Head && isOf(c::ArmorTypes::Medium, *hero.Head))
    factor += 0.07f;

  if (int relief = 0; hero.HasPassiveParam(Perks::params_reduceHeavyArmorPenalty_MP, relief)) {
    const float relieved = factor - (factor - 1) * shareOf(relief);
    factor = relieved < 1 ? 1 : std::min(factor, relieved);
  }
  return factor * (1 + shareOf(hero.GetPassiveParam(Perks::penalties_heavyArmor)));
}

float cheaperWhenWeak(const Character& hero, float price) {
  return hero.lessMpOnLowHp > 0 && hero.HP_persent() < 30 ? price / hero.lessMpOnLowHp : price;
}

}  // namespace

// --- Health and stamina ---

float Creature::HP_max() const {
  const Character* hero = heroOf(*this);
  float health = hpMax;
  if (OwnsHealth()) {  // otherwise, they are included already
    health += hpMod + hpMod_companion;
    if (hero) {
      const float endurance = static_cast<float>(hero->Att_Endurance()) *
                              (hero->charClass == CharacterClasses::WARRIOR ? 1.5f : 1);
      health += endurance * (1 + shareOf(hero->ring_statBonus_END)) +
                static_cast<float>(hero->GetPassiveParam(Perks::stats_HP));
    }
  }
  return std::max(hero ? health * (1 + shareOf(hero->ring_maxHpPercentMod)) : health, 1.f);
}

void Creature::HP_max(float value) { hpMax = value; }

float Creature::hpMax_GetReal() const { return hpMax; }

float Creature::HP_cur() const { return HP; }

void Creature::HP_cur(float value) { HP = std::clamp(value, 0.f, HP_max()); }

float Creature::HP_persent() const { return HP / HP_max() * 100; }

float Creature::ST_max() const {
  const Character* hero = heroOf(*this);
  float stamina = stMax;
  if (OwnsHealth()) {  // otherwise, they are included already
    stamina += mpMod;
    if (hero) {
      if (isCaster(*hero) && hero->Shield) stamina += hero->Shield->Armor;
      const float intelligence =
          static_cast<float>(hero->Att_Intelegence()) * (isCaster(*hero) ? 1.5f : 1);
      stamina += intelligence * (1 + shareOf(hero->ring_statBonus_INT)) +
                 static_cast<float>(hero->GetPassiveParam(Perks::stats_MP));
    }
  }
  return std::max(hero ? stamina * (1 + shareOf(hero->ring_maxMpPercentMod)) : stamina, 0.f);
}

void Creature::ST_max(float value) { stMax = value; }

float Creature::stMax_GetReal() const { return stMax; }

float Creature::ST_cur() const { return ST; }

void Creature::ST_cur(float value) { ST = std::clamp(value, 0.f, ST_max()); }

float Creature::ST_persent() const { return ST / ST_max() * 100; }

float Creature::HP_reg() const {
  float regeneration = hp_reg;
  if (hp_reg_maxPercent != 0) regeneration += shareOf(hp_reg_maxPercent) * HP_max();
  const Character* hero = heroOf(*this);
  if (!hero) return regeneration * hpRegModSkills;

  regeneration += static_cast<float>(hero->Att_Endurance()) *
                      (hero->charClass == CharacterClasses::WARRIOR ? 0.02f : 0.01f) +
                  hero->art_hpRegMod;
  regeneration *= (1 + shareOf(hero->ring_restoreHpPercentMod)) * hpRegModSkills;
  return regeneration > 0
             ? regeneration * outOfBattleFactor(*hero, Perks::stats_outOfCombat_regenHP)
             : regeneration;
}

void Creature::HP_reg(float value) { hp_reg = std::max(value, 0.f); }

float Creature::ST_reg() const {
  const Character* hero = heroOf(*this);
  if (!hero) return st_reg * stRegModSkills;

  // Unlike with health, the ring's bonus is added to the factor of skills.
  const float own =
      st_reg + static_cast<float>(hero->Att_Intelegence()) * (isCaster(*hero) ? 0.03f : 0.02f) +
      hero->art_mpRegMod;
  const float regeneration = own * (stRegModSkills + shareOf(hero->ring_restoreMpPercentMod));
  return regeneration > 0
             ? regeneration * outOfBattleFactor(*hero, Perks::stats_outOfCombat_regenMP)
             : regeneration;
}

void Creature::ST_reg(float value) { st_reg = std::max(value, 0.f); }

float Creature::GetDefHpRegen() const { return _def_hp_reg; }

float Creature::GetDefStRegen() const { return _def_st_reg; }

void Creature::SetBaseStats(float hpMax, float stMax) {
  this->hpMax = hpMax;
  this->stMax = stMax;
}

void Creature::SetHP_afterLoad(float v) { HP = v; }

// --- Status meters ---

float Creature::BleedCur() const { return bleed; }

void Creature::BleedCur(float value) { bleed = std::clamp(value, 0.f, BleedMaxFull()); }

float Creature::PoisonCur() const { return pois; }

void Creature::PoisonCur(float value) { pois = std::clamp(value, 0.f, PoisonMaxFull()); }

float Creature::PertificationCur() const { return pert; }

void Creature::PertificationCur(float value) {
  pert = std::clamp(value, 0.f, PertificationMaxFull());
}

float Creature::BleedMaxFull() const {
  return BleedMax + bleedResistLevelBonus + resistPerks(*this, Perks::stats_resist_bleed);
}

float Creature::PoisonMaxFull() const {
  const float own = PoisonMax + buff_poisonResist;
  const float perks = resistPerks(*this, Perks::stats_resist_poison);
  const Character* hero = heroOf(*this);
  if (!hero) return own + poisonResistLevelBonus + perks;

  const bool agile =
      hero->charClass == CharacterClasses::ARCHER || hero->charClass == CharacterClasses::HUNTER;
  const float agility = static_cast<float>(hero->Att_Agility()) * (agile ? 1.5f : 1);
  const auto level =
      static_cast<float>(engine::toIntNearest(static_cast<float>(hero->realLvl) * 0.33f));
  return own + (agility + level) * (1 + shareOf(hero->ring_resistPoisAndPert)) + perks;
}

float Creature::PertificationMaxFull() const {
  const float own = PertificationMax + buff_stoneResist;
  const float perks = resistPerks(*this, Perks::stats_resist_pertif);
  const Character* hero = heroOf(*this);
  if (!hero) return own + petrifResistLevelBonus + perks;

  const float strength = static_cast<float>(hero->Att_Strength()) *
                         (hero->charClass == CharacterClasses::BERSERKER ? 1.5f : 1);
  const float level = static_cast<float>(hero->realLvl) / 3;
  return (1 + shareOf(hero->ring_resistPoisAndPert)) * (own + level + strength) + perks;
}

float Creature::GetStatusResistLevelBonus(float baseResist, MobPriority priority, int level) {
  const float factor =
      priority < MobPriority::hero ? StatusResistLevelK_Normal : StatusResistLevelK_Boss;
  return factor * baseResist * std::sqrt(static_cast<float>(std::max(level, 0)));
}

void Creature::RefreshStatusResistLevelBonuses() {
  const auto* monster = dynamic_cast<const Mob*>(this);
  const auto bonus = [&](float base) {
    return monster ? GetStatusResistLevelBonus(base, monster->mobPriority, lvl) : 0;
  };
  bleedResistLevelBonus = bonus(BleedMax);
  poisonResistLevelBonus = bonus(PoisonMax);
  petrifResistLevelBonus = bonus(PertificationMax);
}

// --- Attack ---

float Creature::AttackSpeed() const {
  float own = ctrl ? ctrl->attackSpeedMod : 1;
  // The animator of common monsters is already slowed down or sped up as a whole.
  if (ctrl && (!engine::is<AIController>(ctrl) || engine::is<BossAI>(ctrl)))
    own *= ctrl->animSpeed * ctrl->animSpeedSlowly;
  return std::clamp(own * (1 + shareOf(fightSpeedMod)), 0.3f, 2.7f);
}

DamageStruct Creature::Damage() const {
  DamageStruct damage(attackDamageType, damageMod_Value + attackDamage * (damageMod + 1));
  damage.Multiply(damageMod + 1 + shareOf(damageModPersent + damageMod_companion));
  if (replaceDmg_Holy >= 1)
    damage.SpreadDamagePart(c::DamageTypes::Light, shareOf(replaceDmg_Holy));
  return damage;
}

DamageStruct Creature::DamageFull() const { return Damage(); }

float Creature::GetAttackPrice(float modifier) const {
  float price = attackSTPrice * modifier;
  if (const Character* hero = heroOf(*this)) {
    price = cheaperWhenWeak(*hero, price);
    int relief = 0;
    if (ctrl && ctrl->Direction().squaredLength() < 0.1f &&
        hero->HasPassiveParam(Perks::special_onStay_mpPriceReduce, relief))
      price *= 1 - shareOf(relief);
    price *= armourBurden(*hero) * (1 - shareOf(hero->skillDiscountMod));
  }
  return std::max(price, 0.f);
}

float Creature::GetManaPrice(float value) const {
  const Character* hero = heroOf(*this);
  return std::max(hero ? cheaperWhenWeak(*hero, value) * armourBurden(*hero) : value, 0.f);
}

Creature::StatsAtLvl Creature::GetMobStatsAtLvl(int lvl, float healthShare) const {
  StatsAtLvl stats;
  Mob::ScaleCombatStatsForLevel(HP_max() * healthShare, attackDamage, ST_max(), lvl, stats.hpMax,
                                stats.attackDamage, stats.stMax);
  return stats;
}

void Creature::SetExplDamage(DamageStruct damage) { explDamage = damage; }
