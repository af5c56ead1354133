/*
 * Hands the engine the names of Character's fields and holds the definitions of its constructor,
 * destructor, start-up methods and attribute getters. The fields named here are the state that the
 * hero's other source files share: effects add to the modifiers and later subtract from them, the
 * equipment slots are read to count effects, and the sizes of inventory and equiped decide the
 * luck of the bag.
 */
#include "game/heroes/character.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/constants.h"

// Names must be spelled as in the class, odd spellings such as uo_ressurectChar, specialClassPoins
// and _attIntelegence included. The list is not the hero's whole state: _passiveSkills and the two
// maps that count equipment visuals are used by other methods but are not named here. Some fields
// follow rules that their names do not show. For example, blockAttacksCounter and
// blockAttacksCounterExpl are -1 once their effect has ended, and while it runs they count from 0
// or from 1000. The eff_ modifiers that buffs change are running sums, so code that assigns one
// outright would spoil the later subtraction.
COMPONENT(Character, uo_ressurectChar, charLvlUpParticles, defaultPlayerMaterial,
          ghostPlayerMaterial, defaultPlayerColor, ghostPlayerColor, animatorNotRoot, realLvl,
          colorsInited, criticalChance, ImEffects, _attEndurance, _attStrength, _attAgility,
          _attIntelegence, Att_Endurance_Mod, Att_Strength_Mod, Att_Agility_Mod,
          Att_Intelegence_Mod, HeadSprite, HeadSprite_Hair, HeadSprite_Helmet, BodySprite,
          BodySprite_Armor, UpperArm_R, UpperArm_Equip_R, UpperArm_L, UpperArm_Equip_L, ForeArm_R,
          ForeArm_L, Hand_R, Hand_L, RightHandSprite, LeftHandSprite, Leg_R, Leg_L, LegLine_R,
          LegLine_L, _bodyParts_ArcherQuiver, _bodyParts_ArcherArrowInHand, _bodyParts_bowstring,
          _archerArrowSpriteDefault, HeadDefault, BodyDefault, UpperArmR_Default, UpperArmL_Default,
          RightHandDefault, LeftHandDefault, Head, Body, Shield, ShieldTemp, Weapon, ShieldWeapon,
          Ring1, Ring2, inventory, equiped, bonusChestActive, Art1, Art2, Art3, usables, invSize,
          usablesSize, inv_mod, targetSources, charClass, weaponType, specialClassPoins,
          specialClassPoinsMax, specialClassPointsTimer, stayTimer, _serializedUnlocks, ViewMod,
          ViewModReducePercent, PC, xp_cur, xp_max, xp_localCounter, defaultMP, helpID,
          killedMobs_normal, killedMobs_upper, killedMobs_elite, killedMobs_champions,
          killedMobs_bosses, availableOneTimeBonuses, perksRerollCounter, _perksCounter,
          _clearCounterProgress, defAttackDamage, curUsableIndex, coinsVel, ringAuraOnMe_antiUndead,
          ringAuraOnMe_antiHumanoid, ringEff_smokeSpheres1, ringEff_smokeSpheres2,
          zombieStenchDebuff, terrorDebuff, slowDebuff, nextFireAura, cursePulseOnDebuffPercent,
          cursePulseOnDebuffRadius, cursePulseOnDebuffNextProcTime, ringEff_fireAuraMirrorGo,
          ringEff_shieldAddHP_Go, OnDestroyShieldParticles, rollCustomParticle,
          eff_bloodsucker_visual, ringEff_fireAuraMirrorSound, eff_bloodsucker, art_spheresMod_hp,
          art_spheresMod_mp, art_armorSpeedAnti, art_moveSpeed, art_rangeMod, art_fightSpeed,
          ringEff_coinsMagnetCount, ringEff_qualityChance, ringEff_hpShieldsCount, armor_defGhost,
          followTargetProjectilesPower, summonsLvlModifier, art_itemDropChanceMod, art_hpRegMod,
          art_mpRegMod, attackDistanceMod, critChanceMod, mpRegIfFullHP, debuffTimerReduce,
          lessMpOnLowHp, healthEffectsMod, perk_dmgDelayTimer, art_Minimap, art_compass,
          art_autoCharge, eff_ignoreShield, eff_devouring, eff_murderer, eff_paralysis, eff_bum,
          eff_speedOutOfBattle, eff_speedInBattle, eff_arrow_protection, eff_arrow_mirror,
          eff_weaponTypeDmg_dagger, eff_weaponTypeDmg_sword, eff_weaponTypeDmg_axe,
          eff_weaponTypeDmg_bow, eff_weaponTypeDmg_staff, eff_weaponTypeDmg_wand, skillDiscountMod,
          debuff_missAttackChance, debuff_stunChanceOnDmg, debuff_getCritChance,
          debuff_shadowChance, debuff_bleedOnDamage, blockAttacksCounter, blockAttacksCounterExpl,
          ringEff_ignoreMechanisms, ringEff_disableMinMaxWeapDamage, tempSpawner, rollType,
          ring_chanceToIgnoreDamage, ring_chanceToRessurectShadow, ring_chanceToRessurectShadowLive,
          ring_additionalHP, ring_additionalHP_max, ring_shieldRestoreTime,
          perk_autoBlockDeathDmgTimer, perk_bersAdrenalineSurviveTimer, perk_bonusHP,
          perk_bonusHP_bonesCloak, perk_war_blockThunderTimer, ring_xpPercentMod,
          ring_restoreHpPercentMod, ring_restoreMpPercentMod, ring_pushAttackPercentMod,
          ring_maxWeaponDmgChance, ring_maxHpPercentMod, ring_maxMpPercentMod,
          ring_maxDamagePercentMod, ring_resistPoisAndPert, ring_mirrorFireDamage,
          ring_statBonus_STR, ring_statBonus_INT, ring_statBonus_END, ring_defMod,
          ring_slowModForArmor, ring_dmgModForSkillPoint, ring_defModForSkillPoint,
          ring_minAndMaxWeapDmgMod, ring_Aura_enemiesSlow, ring_defModForArmor,
          ring_Aura_dmgPercentForUndead, ring_Aura_dmgPercentForHumanoid, nextAuraTick,
          wasUsedBastardGrip)

Character::Character() = default;

// Defaulted here and not in the class, so the code that destroys the members is generated in this
// file. The complete types of what the members own are therefore needed here, while other files
// can do with forward declarations.
Character::~Character() = default;

void Character::created() { UNBUILT(); }

void Character::started() { UNBUILT(); }

void Character::OnSceneLoadedHandler() { UNBUILT(); }

void Character::InitializeStats(int end, int str, int agl, int intel, int lvl, float hp, float st,
                                float damage, float defence) {
  UNBUILT();
}

int Character::Att_Endurance() const { return UNBUILT(); }

int Character::Att_Strength() const { return UNBUILT(); }

int Character::Att_Agility() const { return UNBUILT(); }

int Character::Att_Intelegence() const { return UNBUILT(); }

// An empty result is allowed for: bestLuck then works out the luck from the hero itself instead of
// asking the controller.
engine::Ref<CharacterNetController> Character::NetEntityCharacter() { return UNBUILT(); }

bool Character::IsBerserkerAdrenalineActive() const { return UNBUILT(); }
