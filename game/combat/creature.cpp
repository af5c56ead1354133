#include "game/combat/creature.h"

#include <algorithm>
#include <cmath>

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/combat/effect_asset.h"
#include "game/monsters/kinds.h"

COMPONENT(Creature, creatureID, creatureLocalizedName, lvl, normalLvl, stuning, stuningParticles,
          lockAsTarget, icon, hpMax, HP, stMax, ST, bleed, pois, pert, bleedResistLevelBonus,
          poisonResistLevelBonus, petrifResistLevelBonus, BleedMax, PoisonMax, poisonDamageMod,
          PertificationMax, faction, hp_reg, hp_reg_maxPercent, _def_hp_reg, st_reg, _def_st_reg,
          hpRegModSkills, stRegModSkills, StepsParticles, _stepParticlesCounter, ResistStruct,
          mobPrice, FullHP, checkPet, checkPetTempResCounter, attackDistance, attackRange, attackCD,
          attackDamage, attackDamageType, attackDamageContainers, immortalCD, blockMod,
          attackSTPrice, Immortal, lastHitNegatedForEffects, bloodType, bloodParticle,
          bloodParticleDirected, dieAltParticles, deadParticles, ctrl, NormalMaterial,
          DamagedMaterial, ressurectedSekeltonOnDie, _armor, stunningMod, DefenceOnStart,
          hpDamagePerSecond, hpDamagePerSecond_temp, currentFloorType, StepsSound,
          AltStepsSounds_water, AltStepsSounds_bones, AltStepsSounds_snow, HitSound, BowSound,
          GetDamageSound, DeathSound, deathSFX_volume, ExplosionSound, ShieldHit, WizShieldSound,
          WizHealSound, MagicCastSounds, WizCntrlSound, FireCoroutineSound, LevelUpSFX, _light,
          _lightAlternative, torch, hasTorchWeapon, _torchHandVisual, canRegen,
          regenSuppressPercent, ShieldEffectTemplate, coll, customPreviewSprite,
          preview_deadScreen_rot, preview_deadScreen_size, preview_bestiary_rot,
          preview_bestiary_size, preview_bestiaryDet_rot, preview_bestiaryDet_size, deadBodySprites,
          deadBody_randomFlip, deadBodyStunParticles, deadBodyStunParticlesOffset,
          underWater_spritesHide, headSprite, customBodySprites, archer_bowstring, _defColor,
          explDamage, warSpec1, warSpec2, warSpec3, wizSpec3, initialed, isSleeping, isSummoned,
          nextAliveMiracle, nextTargetChange, wasCheckedInGM, activeColor, colorChangedEffect,
          _defenceAfterDamage, alive, bloodTimer, isShadow, nextPoison, nextBleeding, hpMod,
          damageMod, mpMod, xpMod, debuffDamagePoison, debuffDamageBleeding, debuffGetDamageMod,
          necrBloodHpRes, armorMod_phys, armorMod_magic, armorMod_elem, damageResist,
          reduceDefenceOnHitPersent, antiRegen, debuffDamage_isPoison, maxDefence, rageDamageMod,
          combatMadness, battleHPonKill, necroLife, necroRessurection, monsterRessurection,
          explOnDie, zombieStench, rageKilledCount, combatMadKilledCount, terrorValue,
          terrorHitsCount, damageModPersent, getDamageModPersent, critChanceDefenceMod,
          chanceInvertDamage, reduceTrapsDmg, emptyBowl_max, emptyBowl_count, emptyBowl_mod,
          emptyBowl_dmgCounter, fightSpeedMod, hpMod_companion, hpReg_mod, stReg_mod,
          getGoldModEffect, defenceMod, rangeMod, mirrorDamageMod, damageMod_Value,
          mirrorDamageArrows, buff_itemsPriceMod, buff_poisonResist, buff_stoneResist,
          ignoreDefence_phys, ignoreDefence_magic, ignoreDefence_elemental, moveSpeedMod,
          damageMod_fire, damageMod_ice, damageMod_electr, damageMod_magic, damageMod_dark,
          damageMod_light, damageMod_companion, getDamageMod_companion, defenceMod_companion,
          coinsPrice, bonfireRegEffects, armorDamage, replaceDmg_Holy, chargeSpeedMod, GetGoldNow,
          shield_AddDamage, shield_heal, ghostIgnore, Debug_Kill)

engine::Event<engine::Ref<Creature>, engine::Ref<engine::Object>> Creature::OnAnyCreatureDiedEvent;

Creature::Creature() = default;

Creature::~Creature() = default;

void Creature::created() { UNBUILT(); }

void Creature::enabled() { UNBUILT(); }

void Creature::started() { UNBUILT(); }

void Creature::Init() { UNBUILT(); }

void Creature::LoadPrefs() { UNBUILT(); }

float Creature::GetStatusResistLevelBonus(float baseResist, MobPriority priority, int level) {
  const float factor =
      priority < MobPriority::hero ? StatusResistLevelK_Normal : StatusResistLevelK_Boss;
  return factor * baseResist * std::sqrt(static_cast<float>(std::max(level, 0)));
}

bool Creature::IsAlivedCreature() const { return UNBUILT(); }

engine::Ref<CreatureNetController> Creature::NetEntityCreature() { return UNBUILT(); }

void Creature::NetEntityCreature(engine::Ref<CreatureNetController> entity) { _netEntity = entity; }

bool Creature::NetConfirm() { return UNBUILT(true); }

engine::Ref<PlayerInputManager> Creature::PIM() { return UNBUILT(); }

engine::Vec2 Creature::Direction() const { return UNBUILT(); }

float Creature::HP_max() const { return UNBUILT(std::max(hpMax, 1.f)); }

void Creature::HP_max(float value) { hpMax = value; }

float Creature::hpMax_GetReal() const { return hpMax; }

float Creature::HP_cur() const { return HP; }

void Creature::HP_cur(float value) { HP = std::clamp(value, 0.f, HP_max()); }

float Creature::HP_persent() const { return HP / HP_max() * 100; }

float Creature::ST_max() const { return UNBUILT(std::max(stMax, 0.f)); }

void Creature::ST_max(float value) { stMax = value; }

float Creature::stMax_GetReal() const { return stMax; }

float Creature::ST_cur() const { return ST; }

void Creature::ST_cur(float value) { ST = std::clamp(value, 0.f, ST_max()); }

float Creature::ST_persent() const { return ST / ST_max() * 100; }

float Creature::HP_reg() const { return UNBUILT(hp_reg); }

void Creature::HP_reg(float value) { hp_reg = std::max(value, 0.f); }

float Creature::ST_reg() const { return UNBUILT(st_reg); }

void Creature::ST_reg(float value) { st_reg = std::max(value, 0.f); }

float Creature::GetDefHpRegen() const { return _def_hp_reg; }

float Creature::GetDefStRegen() const { return _def_st_reg; }

void Creature::SetBaseStats(float hpMax, float stMax) {
  this->hpMax = hpMax;
  this->stMax = stMax;
}

void Creature::SetHP_afterLoad(float v) { HP = v; }

float Creature::BleedCur() const { return bleed; }

void Creature::BleedCur(float value) { bleed = std::clamp(value, 0.f, BleedMaxFull()); }

float Creature::PoisonCur() const { return pois; }

void Creature::PoisonCur(float value) { pois = std::clamp(value, 0.f, PoisonMaxFull()); }

float Creature::PertificationCur() const { return pert; }

void Creature::PertificationCur(float value) {
  pert = std::clamp(value, 0.f, PertificationMaxFull());
}

float Creature::BleedMaxFull() const { return UNBUILT(BleedMax); }

float Creature::PoisonMaxFull() const { return UNBUILT(PoisonMax); }

float Creature::PertificationMaxFull() const { return UNBUILT(PertificationMax); }

void Creature::RefreshStatusResistLevelBonuses() { UNBUILT(); }

float Creature::AttackSpeed() const { return UNBUILT(1.f); }

DamageStruct Creature::Damage() const { return UNBUILT(DamageStruct(attackDamageType, attackDamage)); }

DamageStruct Creature::DamageFull() const { return Damage(); }

float Creature::GetAttackPrice(float modifier) const {
  return UNBUILT(std::max(attackSTPrice * modifier, 0.f));
}

float Creature::GetManaPrice(float value) const { return UNBUILT(std::max(value, 0.f)); }

Creature::StatsAtLvl Creature::GetMobStatsAtLvl(int lvl) const { return UNBUILT(); }

void Creature::SetExplDamage(DamageStruct damage) { explDamage = damage; }

engine::Ref<engine::Sprite> Creature::heroSprite() { return UNBUILT(); }

engine::Ref<engine::SceneObject> Creature::heroSpriteTransform() { return UNBUILT(); }

void Creature::GetCustomBodySprites() { UNBUILT(); }
